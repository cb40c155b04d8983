#!/usr/bin/python3
"""Works the library's controls in the gallery as users do: by mouse, by keys, and through the accessibility bus.

Usage: dbus-run-session -- gallery_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import ctypes
import pathlib
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import ScreenReader, Trial, wait_for  # noqa: E402


class GalleryTrial(Trial):
    program_name = "gallery"
    title = "Gallery"

    def setUp(self):
        super().setUp()
        import pyatspi
        self.checked = pyatspi.STATE_CHECKED

    def open_page(self, name):
        self.accessible(name=name).queryAction().doAction(0)

    def is_checked(self, control):
        return control.getState().contains(self.checked)

    def test_shift_counts_that_was_pressed_elsewhere(self):
        """In another window, or by a screen keyboard: the display alone tells that it is held."""
        def hold_shift(held):
            x11 = ctypes.CDLL("libX11.so.6")
            x11.XOpenDisplay.restype = ctypes.c_void_p
            display = ctypes.c_void_p(x11.XOpenDisplay(None))
            x11.XkbLockModifiers(display, 0x100, 1, int(held))
            x11.XCloseDisplay(display)
        self.addCleanup(hold_shift, False)
        self.open_page("Edits")
        field = wait_for("the field", lambda: self.find(text="Some text"))
        self.click(field)
        self.xdotool("key", "End")
        hold_shift(True)
        self.xdotool("mousemove", field.x + 2, field.center()[1], "click", 1)
        hold_shift(False)
        self.xdotool("type", "x")
        wait_for("the text", lambda: self.find(handle=field.handle).text == "x")

    def test_a_held_key_counts_once(self):
        """The display repeats it, and a busy program hears late of that."""
        x11 = ctypes.CDLL("libX11.so.6")
        x11.XOpenDisplay.restype = ctypes.c_void_p
        display = ctypes.c_void_p(x11.XOpenDisplay(None))
        core_keyboard, first_after, then_every = 0x100, 100, 10
        x11.XkbSetAutoRepeatRate(display, core_keyboard, first_after, then_every)
        x11.XAutoRepeatOn(display)
        x11.XSync(display, 0)
        self.addCleanup(x11.XCloseDisplay, display)
        self.addCleanup(x11.XAutoRepeatOff, display)
        self.open_page("Library buttons")
        box = self.accessible(name="Clear")
        self.click(self.find(text="&Clear"))
        wait_for("the check by mouse", lambda: self.is_checked(box))
        for expected in False, True, False, True:
            self.xdotool("keydown", "space", "sleep", "0.5", "keyup", "space", "sleep", "0.2")
            self.assertEqual(self.is_checked(box), expected)

    def test_check_boxes_by_mouse_keys_and_bus(self):
        self.open_page("Library buttons")
        box = self.accessible(name="Clear")
        self.click(self.find(text="&Clear"))
        wait_for("the check by mouse", lambda: self.is_checked(box))
        self.xdotool("key", "space")
        wait_for("the keyboard to clear it", lambda: not self.is_checked(box))
        box.queryAction().doAction(0)
        wait_for("the check through the bus", lambda: self.is_checked(box))
        self.picture("check boxes")

    def test_a_reader_is_not_drowned_by_many_changes(self):
        """It knows the states of all rows, and one key changes them."""
        self.open_page("List views")
        rows = self.accessible(name="Table 1").parent
        for row in rows:
            row.getState()
        reader = ScreenReader()
        self.addCleanup(reader.stop)
        self.click(wait_for("the list", lambda: self.find(kind="SysListView32")))
        self.xdotool("key", "Home")
        wait_for("the first row", lambda: reader.says("Table 1"))
        reader.forget()
        self.xdotool("key", "ctrl+a")
        wait_for("a row in view", lambda: reader.says("Table 2"))
        self.assertLess(len(reader.selected), 60)
        self.assertNotIn("Table 400", reader.selected)
        self.assertEqual(rows[399].name, "Table 400")
        wait_for("the row that the reader came to", lambda: reader.says("Table 400"))

    def test_radio_group_by_arrows(self):
        self.open_page("Library buttons")
        one, three = self.accessible(name="One"), self.accessible(name="Three")
        self.click(self.find(text="&One"))
        self.xdotool("key", "Right", "Right")
        wait_for("the third one", lambda: self.is_checked(three) and not self.is_checked(one))
        self.xdotool("key", "Up", "Up")
        wait_for("the first one", lambda: self.is_checked(one) and not self.is_checked(three))

    def test_held_button_repeats(self):
        self.open_page("Library buttons")
        button = wait_for("the page", lambda: self.find(text="Repeats: 0"))
        self.xdotool("mousemove", *button.center(), "mousedown", 1)
        wait_for("repeated clicks", lambda: self.find(text="Repeats: 3"))
        self.xdotool("mouseup", 1)

    def test_scroll_bar_dragged_past_its_end(self):
        self.open_page("Library ranges")
        bar = wait_for("the page", lambda: self.find(text="Position"))
        position = self.accessible(name="Position").queryText()
        self.assertEqual(position.getText(0, -1), "30")
        x, y = bar.x + int(bar.width * 0.4), bar.center()[1]
        self.xdotool("mousemove", x, y, "mousedown", 1)
        self.xdotool("mousemove", x + 20, y)
        self.xdotool("mousemove", bar.x + bar.width + 200, y + 50)
        self.picture("dragged")
        self.xdotool("mouseup", 1)
        wait_for("the last position", lambda: position.getText(0, -1) == "81")

    def test_slider_by_mouse_and_keys(self):
        self.open_page("Library ranges")
        slider = wait_for("the page", lambda: self.find(text="Level"))
        level = self.accessible(name="Level").queryText()
        self.xdotool("mousemove", slider.x + slider.width - 10, slider.y + 18, "click", 1)
        wait_for("a page up", lambda: level.getText(0, -1) == "30")
        self.xdotool("key", "End", "Left")
        wait_for("the last but one", lambda: level.getText(0, -1) == "49")


if __name__ == "__main__":
    unittest.main()
