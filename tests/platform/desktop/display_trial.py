#!/usr/bin/python3
"""Drives the trial window: what only a real display shows.

Usage: dbus-run-session -- display_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import os
import pathlib
import re
import subprocess
import sys
import time
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import PATIENCE, Trial, output, wait_for  # noqa: E402

FIELD, CHIP, DIALOG, POPUP, MENU, ANSWER, TICKER = "100", "101", "105", "106", "107", "110", "111"


class DisplayTrial(Trial):
    program_name = "windowtrial"
    title = "Window trial"

    def expect_answer(self, text):
        wait_for("the answer " + text, lambda: self.find(id=ANSWER).text == text)

    def test_typed_text_reaches_the_focused_child(self):
        self.click(self.find(id=FIELD))
        self.xdotool("type", "Hello, World!")
        self.xdotool("key", "BackSpace")
        self.xdotool("key", "ctrl+minus", "ctrl+semicolon", "period")  # commands, but for the last
        wait_for("the text", lambda: self.find(id=FIELD).text == "Hello, World.")
        self.picture("typed")

    def test_dialog_holds_its_owner_while_timers_go_on(self):
        self.click(self.find(id=DIALOG))
        dialog = wait_for("the dialog", lambda: self.find(text="Question"))
        self.assertIn("disabled", self.find(text="Window trial").styles)
        ticks = self.find(id=TICKER).text
        wait_for("the timer", lambda: self.find(id=TICKER).text != ticks)
        self.picture("dialog")
        # The owner gets neither the click nor the keys.
        self.click(self.find(id=FIELD))
        wait_for("the keyboard to come back",
                 lambda: "Question" in self.xdotool("getactivewindow", "getwindowname"))
        self.xdotool("key", "Return")
        self.expect_answer("Yes")
        self.assertEqual(self.find(id=FIELD).text, "")
        self.assertNotIn("disabled", self.find(text="Window trial").styles)
        self.assertIsNone(self.find(handle=dialog.handle))

    def test_keys_work_after_a_dialog_was_closed_by_alt_f4(self):
        self.click(self.find(id=DIALOG))
        wait_for("the dialog", lambda: "Question" in self.xdotool("getactivewindow", "getwindowname"))
        self.xdotool("key", "alt+F4")  # released while the dialog goes
        wait_for("the dialog's end", lambda: not self.find(text="Question"))
        self.click(self.find(id=FIELD))
        self.xdotool("type", "x")
        wait_for("the text", lambda: self.find(id=FIELD).text == "x")

    def test_the_desktop_keeps_the_smallest_size(self):
        def width():
            geometry = self.xdotool("getactivewindow", "getwindowgeometry", "--shell")
            return int(dict(line.split("=") for line in geometry.split())["WIDTH"])
        before = width()
        self.xdotool("getactivewindow", "windowsize", 10, 10)
        wait_for("the new size", lambda: width() < before)
        self.assertGreater(width(), 100)

    def test_popup_shows_outside_its_owner_and_leaves_the_focus(self):
        self.click(self.find(id=POPUP))
        popup = wait_for("the popup", lambda: self.find(text="Popup"))
        owner = self.find(text="Window trial")
        self.assertGreater(popup.x + popup.width, owner.x + owner.width)
        self.picture("popup")
        self.xdotool("mousemove", popup.x + popup.width - 20, popup.y + 20, "click", 1)
        self.assertIn("Window trial", self.xdotool("getactivewindow", "getwindowname"))

    def test_dragged_child_belongs_to_its_new_parent(self):
        chip = self.find(id=CHIP)
        self.assertEqual(chip.parent.text, "Inner")
        goal = self.find(text="Right").center()
        self.xdotool("mousemove", *chip.center(), "mousedown", 1)
        for step in range(1, 6):
            x, y = (start + (end - start) * step // 5 for start, end in zip(chip.center(), goal))
            self.xdotool("mousemove", x, y)
        self.xdotool("mouseup", 1)
        wait_for("the new parent", lambda: self.find(id=CHIP).parent.text == "Right")
        moved = self.find(id=CHIP)
        self.assertEqual(moved.handle, chip.handle)
        self.assertEqual(moved.center(), goal)
        self.picture("dragged")

    def open_menu(self):
        self.click(self.find(id=MENU))
        return wait_for("the menu", lambda: self.find(kind="#32768"))

    def test_menu_by_mouse_opens_the_submenu_and_chooses(self):
        menu = self.open_menu()
        self.xdotool("mousemove", menu.x + 30, menu.y + menu.height - 10)
        submenu = wait_for("the submenu", lambda: next(
            (window for window in self.windows() if window.kind == "#32768" and window.handle != menu.handle), None))
        self.xdotool("mousemove", submenu.x + 30, submenu.y + submenu.height - 10)
        self.picture("menu")
        self.xdotool("click", 1)
        self.expect_answer("Command 4")
        self.assertIsNone(self.find(kind="#32768"))

    def test_menu_by_keyboard(self):
        self.open_menu()
        self.xdotool("key", "Down", "Return")
        self.expect_answer("Command 1")
        self.open_menu()
        self.xdotool("key", "s", "l")
        self.expect_answer("Command 4")
        self.open_menu()
        self.xdotool("key", "Escape")
        wait_for("the end of the menu", lambda: not self.find(kind="#32768"))

    def test_a_slash_in_the_place_of_escape_is_a_slash(self):
        """Password managers and screen keyboards type with such keyboard maps."""
        def use(keymap):
            subprocess.run(["xkbcomp", "-w0", "-", os.environ["DISPLAY"]], input=keymap, text=True, check=True)
        keymap = output("xkbcomp", os.environ["DISPLAY"], "-")
        self.addCleanup(use, keymap)
        other = re.sub(r"(key +<ESC> *{ *\[ *)Escape", r"\1slash", keymap)
        self.assertNotEqual(other, keymap)
        use(other)
        self.open_menu()
        self.xdotool("key", "09")  # the number of that place
        self.xdotool("key", "Down", "Return")
        self.expect_answer("Command 1")

    def test_click_beside_the_menu_ends_it_and_counts(self):
        self.open_menu()
        self.click(self.find(id=FIELD))
        wait_for("the end of the menu", lambda: not self.find(kind="#32768"))
        self.xdotool("type", "x")
        wait_for("the text", lambda: self.find(id=FIELD).text == "x")
        # Also where another program, or nothing, is.
        self.open_menu()
        self.xdotool("mousemove", 1200, 700, "click", 1)
        wait_for("the end of the menu", lambda: not self.find(kind="#32768"))

    def test_closing_the_window_ends_the_program(self):
        self.xdotool("key", "alt+F4")
        self.assertEqual(self.program.wait(PATIENCE), 0)

    def test_waiting_costs_no_processor_time(self):
        def used():
            with open(f"/proc/{self.program.pid}/stat") as stat:
                fields = stat.read().rsplit(")", 1)[1].split()
            return (int(fields[11]) + int(fields[12])) / os.sysconf("SC_CLK_TCK")
        before = used()
        time.sleep(1)
        # The ticker repaints ten times and the inspection port looks in thirty times a second.
        self.assertLess(used() - before, 0.3)

    def test_screen_readers_see_and_use_the_windows(self):
        import pyatspi
        button = self.accessible("Popup")
        self.assertEqual(button.getRole(), pyatspi.ROLE_PUSH_BUTTON)
        place = button.queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
        shown = self.find(id=POPUP)
        self.assertEqual((place.x, place.y, place.width, place.height), (shown.x, shown.y, shown.width, shown.height))
        button.queryAction().doAction(0)
        wait_for("the popup", lambda: self.find(text="Popup"))

        self.open_menu()
        self.accessible("Copy").queryAction().doAction(0)
        self.expect_answer("Command 1")

        field = self.accessible("Text")
        self.assertTrue(field.getState().contains(pyatspi.STATE_EDITABLE))
        field.queryComponent().grabFocus()
        wait_for("the focus", lambda: field.getState().contains(pyatspi.STATE_FOCUSED))
        self.xdotool("type", "abc")
        wait_for("the text", lambda: field.queryText().getText(0, -1) == "abc")
        field.queryEditableText().setTextContents("from outside")
        wait_for("the new text", lambda: self.find(id=FIELD).text == "from outside")


if __name__ == "__main__":
    unittest.main()
