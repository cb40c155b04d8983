#!/usr/bin/python3
"""Works the library's controls in the gallery as users do: by mouse, by keys, and through the accessibility bus.

Usage: dbus-run-session -- gallery_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import ctypes
import os
import pathlib
import sys
import threading
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import PROGRAMS, ScreenReader, Trial, wait_for  # noqa: E402
from virtual_display import start  # noqa: E402


class KeyWatcher:
    """Screen readers and programs for shortcuts get each press first, and have the display go on with most."""

    def __init__(self, *names):
        x11 = ctypes.CDLL("libX11.so.6")
        x11.XOpenDisplay.restype = ctypes.c_void_p
        x11.XDefaultRootWindow.restype = ctypes.c_ulong
        display = ctypes.c_void_p(x11.XOpenDisplay(None))
        root = ctypes.c_ulong(x11.XDefaultRootWindow(display))
        no_modifiers, others_go_on, keys_wait, pass_on = 0, 1, 0, 5
        for name in names:
            key = x11.XKeysymToKeycode(display, ctypes.c_ulong(x11.XStringToKeysym(name.encode())))
            x11.XGrabKey(display, key, no_modifiers, root, True, others_go_on, keys_wait)
        x11.XSync(display, 0)
        self.heard = 0
        self.has_ended = threading.Event()

        def watch():
            event = (ctypes.c_long * 24)()
            while not self.has_ended.wait(0.002):
                while x11.XPending(display):
                    x11.XNextEvent(display, event)
                    x11.XAllowEvents(display, pass_on, ctypes.c_ulong(0))
                    self.heard += 1
            x11.XCloseDisplay(display)
        self.thread = threading.Thread(target=watch)
        self.thread.start()

    def stop(self):
        self.has_ended.set()
        self.thread.join()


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

    def let_keys_repeat(self):
        x11 = ctypes.CDLL("libX11.so.6")
        x11.XOpenDisplay.restype = ctypes.c_void_p
        display = ctypes.c_void_p(x11.XOpenDisplay(None))
        core_keyboard, first_after, then_every = 0x100, 100, 10
        x11.XkbSetAutoRepeatRate(display, core_keyboard, first_after, then_every)
        x11.XAutoRepeatOn(display)
        x11.XSync(display, 0)
        self.addCleanup(x11.XCloseDisplay, display)
        self.addCleanup(x11.XAutoRepeatOff, display)

    def test_a_key_that_is_held_since_another_program_types_nothing(self):
        """Nor does Enter answer a question here that has just answered one there."""
        self.let_keys_repeat()
        self.open_page("Edits")
        field = wait_for("the field", lambda: self.find(text="Some text"))
        self.click(field)
        self.xdotool("key", "End")
        gallery = self.xdotool("getactivewindow").strip()
        start(self.addCleanup, os.path.join(PROGRAMS, "example"))
        wait_for("the other program", lambda: self.xdotool("getwindowfocus", "getwindowname") == "Example\n")
        self.xdotool("keydown", "x", "sleep", "0.2")
        self.xdotool("windowactivate", "--sync", gallery, "sleep", "0.5", "keyup", "x", "type", "yx")
        wait_for("the text", lambda: self.find(handle=field.handle).text == "Some textyx")

    def test_a_key_that_is_held_since_the_keyboard_was_with_nobody_types(self):
        """As between two windows of the program, while the window manager thinks."""
        self.let_keys_repeat()
        self.open_page("Edits")
        field = wait_for("the field", lambda: self.find(text="Some text"))
        self.click(field)
        self.xdotool("key", "End")
        gallery = ctypes.c_ulong(int(self.xdotool("getactivewindow")))
        x11, xtest = ctypes.CDLL("libX11.so.6"), ctypes.CDLL("libXtst.so.6")
        x11.XOpenDisplay.restype = ctypes.c_void_p
        display = ctypes.c_void_p(x11.XOpenDisplay(None))
        self.addCleanup(x11.XCloseDisplay, display)
        key = x11.XKeysymToKeycode(display, ctypes.c_ulong(ord("x")))
        nobody, parent, now = ctypes.c_ulong(0), 2, ctypes.c_ulong(0)
        x11.XGrabServer(display)
        x11.XSetInputFocus(display, nobody, parent, now)
        xtest.XTestFakeKeyEvent(display, key, True, now)
        x11.XSetInputFocus(display, gallery, parent, now)
        x11.XUngrabServer(display)
        x11.XSync(display, False)
        wait_for("the text", lambda: self.find(handle=field.handle).text.startswith("Some textx"), 5)
        self.xdotool("keyup", "x")

    def test_what_a_watcher_of_keys_lets_pass_is_typed(self):
        """It takes the keyboard for each key, which is down when the keyboard comes back."""
        self.open_page("Edits")
        field = wait_for("the field", lambda: self.find(text="Some text"))
        self.click(field)
        self.xdotool("key", "End")
        watcher = KeyWatcher("x", "y")
        self.addCleanup(watcher.stop)
        self.xdotool("type", "xyxxy")
        wait_for("the text", lambda: self.find(handle=field.handle).text == "Some textxyxxy")
        self.assertEqual(watcher.heard, 5)

    def test_a_held_key_counts_once(self):
        """The display repeats it, and a busy program hears late of that."""
        self.let_keys_repeat()
        self.open_page("Library buttons")
        box = self.accessible(name="Clear")
        self.click(self.find(text="&Clear"))
        wait_for("the check by mouse", lambda: self.is_checked(box))
        for expected in False, True, False, True:
            self.xdotool("keydown", "space", "sleep", "0.5", "keyup", "space", "sleep", "0.2")
            self.assertEqual(self.is_checked(box), expected)

    def test_a_held_letter_goes_on_in_the_editor_that_it_has_opened(self):
        self.let_keys_repeat()
        self.open_page("Planner: day")
        planner = wait_for("the planner", lambda: next((window for window in self.windows()
                                                        if window.kind.startswith("ZAVUPlanner")), None))
        self.xdotool("mousemove", planner.center()[0], planner.y + planner.height - 30, "click", 1)
        self.xdotool("keydown", "x", "sleep", "0.5", "keyup", "x")
        wait_for("the new appointment's text", lambda: any(window.text.startswith("xxx") for window in self.windows()))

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
