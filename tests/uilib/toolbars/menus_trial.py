#!/usr/bin/python3
"""Works menus with a real mouse and keyboard.

Usage: dbus-run-session -- menus_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import os
import pathlib
import sys
import time
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import PROGRAMS, Trial, color_at, wait_for  # noqa: E402
from virtual_display import start  # noqa: E402


class MenusTrial(Trial):
    program_name = "gallery"
    arguments = ["--show", "Toolbars and menus"]
    title = "Toolbars"

    def menus(self):
        return [window for window in self.windows()
                if "ToolBar" in window.kind and not window.parent.parent and window.parent.text != self.title]

    def open_context_menu(self, report=None):
        report = report or wait_for("the frame", lambda: self.find(text="No command yet"))
        self.xdotool("mousemove", *report.center(), "click", 3)
        wait_for("the menu", self.menus)

    def test_keys_reach_the_third_level_and_a_screen_reader_follows(self):
        import pyatspi
        self.open_context_menu()
        self.xdotool("key", "d", "s", "Down")
        wait_for("three menus", lambda: len(self.menus()) == 3)
        self.picture("three levels")
        item = self.accessible(name="Circle", role="menu item")
        wait_for("the focus on it", lambda: item.getState().contains(pyatspi.STATE_FOCUSED))
        self.xdotool("key", "Return")
        wait_for("its command", lambda: self.find(text="Command 1: Circle") and not self.menus())

    def test_alt_and_f10_lead_into_the_menu_bar(self):
        wait_for("the frame", lambda: self.find(text="No command yet"))
        self.xdotool("key", "alt+e", "c")
        wait_for("the command of the mnemonics", lambda: self.find(text="Command 1: Copy"))
        self.xdotool("key", "F10", "Down", "Down", "Return")
        wait_for("the command of the arrows", lambda: self.find(text="Command 2: Open"))

    def test_a_press_outside_the_program_closes_the_menu(self):
        self.open_context_menu()
        width, height = map(int, self.xdotool("getdisplaygeometry").split())
        self.xdotool("mousemove", width - 2, height - 2, "click", 1)
        wait_for("the menu to close", lambda: not self.menus())

    def test_a_question_over_an_open_menu_is_answered(self):
        report = wait_for("the frame", lambda: self.find(text="No command yet"))
        self.xdotool("key", "alt+f", "a")
        self.open_context_menu(report)
        question = wait_for("the question", lambda: self.find(text="Save your changes?"))
        self.assertFalse(self.menus())
        self.assertIn("disabled", self.find(text=self.title).styles)
        self.xdotool("mousemove", *report.center(), "click", 1)
        self.assertTrue(self.find(text=question.text))
        self.xdotool("key", "Return")
        wait_for("the answer", lambda: self.find(text="Answer: yes"))

    def test_a_question_leaves_the_keyboard_to_another_program(self):
        wait_for("the frame", lambda: self.find(text="No command yet"))
        start(self.addCleanup, os.path.join(PROGRAMS, "example"))
        other = wait_for("the other program", lambda: self.xdotool("search", "--onlyvisible", "--name", "^Example$"))
        frame = self.xdotool("search", "--onlyvisible", "--name", self.title).strip()
        question = "Save your changes?"
        for leave in (), ("windowminimize", frame):
            def is_asked_after_leaving():
                self.xdotool("windowactivate", "--sync", frame, "key", "Escape", "alt+f", "a")
                self.xdotool(*leave, "windowactivate", "--sync", other.strip())
                return not self.find(text=question)  # a busy machine can take too long for that
            wait_for("somebody who leaves in time", is_asked_after_leaving)
            wait_for("the question", lambda: self.find(text=question))
            time.sleep(0.5)
            self.assertEqual(self.xdotool("getactivewindow", "getwindowname"), "Example\n", leave)
            self.click(self.find(text="&Yes"))
            wait_for("the answer", lambda: not self.find(text=question))

    def test_a_shadow_window_lies_behind_its_menu(self):
        report = wait_for("the frame", lambda: self.find(text="No command yet"))
        ground = color_at(report.x + 40, report.y + 200)
        self.xdotool("key", "alt+v", "m")
        shadow = wait_for("the shadow", lambda: self.find(parent=None, styles="popup visible disabled"))
        right, middle = shadow.x + shadow.width, shadow.y + shadow.height // 2
        wait_for("it beside the menu", lambda: color_at(right - 5, middle) != ground)
        self.picture("shadow")
        # Menus have the ground of the bars above the report.
        self.assertEqual(color_at(right - 12, middle), color_at(report.x + report.width - 10, report.y - 8))


if __name__ == "__main__":
    unittest.main()
