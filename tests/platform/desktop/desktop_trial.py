#!/usr/bin/python3
"""Programs among what else a desktop has: a distant display, a session manager, a keeper of the clipboard.

Usage: dbus-run-session -- desktop_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import os
import pathlib
import socket
import subprocess
import sys
import time
import unittest

SUPPORT = pathlib.Path(__file__).parents[2] / "support"
sys.path.append(str(SUPPORT))
from session_manager import SessionManager  # noqa: E402
from slow_line import SlowLine  # noqa: E402
from trial import PATIENCE, Trial, output, wait_for  # noqa: E402
from virtual_display import clipboard  # noqa: E402

FIELD, MENU = "100", "107"


class DistantDisplay(Trial):
    program_name = "windowtrial"
    title = "Window trial"
    compositor = False  # it would keep what lies below menus

    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.line = SlowLine(os.environ["DISPLAY"], round_trip=0.060)
        cls.addClassCleanup(cls.line.stop)
        # From elsewhere there is no common memory.
        cls.environment = {"DISPLAY": cls.line.name, "QT_XCB_NO_MITSHM": "1"}

    def looks(self, field):
        """Of its text on the display, with the caret and without."""
        area = f"{field.width}x{field.height}+{field.x}+{field.y}"
        looks = set()
        for _ in range(4):
            looks.add(output("import", "-window", "root", "-crop", area, "txt:-"))
            time.sleep(0.25)
        return looks

    def test_typed_letters_show_within_a_second(self):
        self.click(wait_for("the field", lambda: self.find(id=FIELD)))
        wait_for("the keyboard", lambda: self.xdotool("type", "x") or self.find(id=FIELD).text)
        self.xdotool("key", "ctrl+a", "BackSpace")
        time.sleep(1)
        asked = self.line.answers
        for letter in "slow lines ask first":
            self.xdotool("type", letter)
            time.sleep(0.1)
        field = self.find(id=FIELD)
        within_a_second = self.looks(field)
        self.assertTrue(field.text.endswith("slow lines ask first"))
        self.assertTrue(within_a_second & self.looks(field))
        self.assertEqual(self.line.answers, asked, "the program has asked the display and waited")

    def test_the_pointer_comes_and_goes_unquestioned(self):
        field = self.find(id=FIELD)
        self.click(field)
        time.sleep(1)
        asked = self.line.answers
        for _ in range(3):
            self.xdotool("mousemove", 1279, 799)
            time.sleep(0.3)
            self.xdotool("mousemove", field.x + 9, field.y + 9)
            time.sleep(0.3)
        self.assertEqual(self.line.answers, asked, "the program has asked the display and waited")

    def test_a_closed_menu_costs_its_own_place_only(self):
        self.click(self.find(id=MENU))
        wait_for("the menu", lambda: self.find(kind="#32768"))
        time.sleep(1)
        sent = self.line.sent
        self.xdotool("key", "Escape")
        wait_for("its end", lambda: not self.find(kind="#32768"))
        time.sleep(1)
        window = self.find(text=self.title)
        self.assertLess(self.line.sent - sent, window.width * window.height)


class EndOfSession(Trial):
    program_name = "windowtrial"
    title = "Window trial"

    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.manager = SessionManager()
        cls.environment = {"SESSION_MANAGER": cls.manager.address}

    def has_keyboard(self):
        # The manager greets each program with a first question, about nothing yet.
        return self.manager.listen() and self.manager.has_agreed and super().has_keyboard()

    def setUp(self):
        self.manager.has_agreed, self.manager.is_ending = None, False
        super().setUp()
        self.click(wait_for("the field", lambda: self.find(id=FIELD)))
        wait_for("the text", lambda: self.xdotool("type", "x") or self.find(id=FIELD).text)

    def ask(self):
        self.manager.end_session()
        wait_for("the question", lambda: self.manager.listen() and
                 "Question" in self.xdotool("getactivewindow", "getwindowname"))
        self.assertIsNone(self.manager.has_agreed)

    def answer(self, key):
        self.ask()
        self.xdotool("key", key)
        wait_for("the program's word", lambda: self.manager.listen() and self.manager.has_agreed is not None)
        return self.manager.has_agreed

    def test_the_user_is_asked_and_the_program_ends(self):
        self.assertFalse(self.answer("alt+F4"))
        self.assertIsNone(self.program.poll())
        self.assertTrue(self.answer("Return"))
        self.manager.dismiss()
        self.assertEqual(self.program.wait(PATIENCE), 0)

    def test_a_session_that_ends_unanswered_takes_the_question_along(self):
        self.ask()
        self.manager.dismiss()
        self.assertEqual(self.program.wait(PATIENCE), 0)


class SilentSessionManager(Trial):
    program_name = "windowtrial"
    title = "Window trial"

    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        path = os.path.join(cls.folder, "session")
        listener = socket.socket(socket.AF_UNIX)
        cls.addClassCleanup(listener.close)
        listener.bind(path)
        listener.listen()
        cls.environment = {"SESSION_MANAGER": f"local/{socket.gethostname()}:{path}"}

    def test_the_program_starts_all_the_same(self):
        self.assertTrue(self.find(id=FIELD))


class EndOfProgram(Trial):
    program_name = "gallery"
    arguments = ["--show", "Floating windows"]
    title = "Floating windows"

    def test_what_was_copied_stays_where_the_desktop_keeps_it(self):
        keeper = subprocess.Popen([sys.executable, SUPPORT / "clipboard_keeper.py"], stdout=subprocess.PIPE, text=True)
        self.addCleanup(keeper.communicate)
        self.addCleanup(keeper.terminate)
        self.assertEqual(keeper.stdout.readline(), "ready\n")
        field = self.find(kind="Edit")
        self.click(field)
        wait_for("the text", lambda: self.xdotool("type", "x") or self.find(handle=field.handle).text)
        self.xdotool("key", "ctrl+a", "ctrl+c")
        text = wait_for("the copy", clipboard)
        # The program ends with its main window. Only a call of its own types as the keyboard does.
        self.xdotool("search", "--onlyvisible", "--name", "^Gallery$", "windowactivate", "--sync")
        self.xdotool("key", "alt+F4")
        self.assertEqual(self.program.wait(PATIENCE), 0)
        self.assertEqual(clipboard(), text)


if __name__ == "__main__":
    unittest.main()
