#!/usr/bin/python3
"""Customizes toolbars, menus, keys, tools and images with a real mouse and keyboard.

Usage: dbus-run-session -- customizing_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import os
import pathlib
import sys
import tempfile
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import Trial, wait_for  # noqa: E402


class CustomizingTrial(Trial):
    program_name = "gallery"
    arguments = ["--show", "Customizing"]
    title = "Customizing"

    def setUp(self):
        if not hasattr(self, "home"):
            self.home = tempfile.TemporaryDirectory()
            self.addCleanup(self.home.cleanup)
            os.environ["XDG_CONFIG_HOME"] = self.home.name
        super().setUp()
        wait_for("the frame", lambda: self.find(text="No command yet"))

    def restart(self):
        """As a user does it: closes the window, which keeps everything, and starts the program again."""
        self.xdotool("key", "alt+f", "c")
        wait_for("the end of the frame", lambda: not self.find(text="Standard"))
        self.tearDown()
        self.setUp()

    def open_sheet(self, page):
        self.xdotool("key", "alt+t", "c")
        wait_for("the sheet", lambda: self.find(text="Customize"))
        self.show_page(page)

    def show_page(self, page):
        for _ in range(8):
            if self.page() == page:
                return
            self.xdotool("key", "ctrl+Next", "sleep", 0.1)
        self.fail("there is no page " + page)

    def page(self):
        sheet = self.find(text="Customize")
        return next((window.text for window in self.windows()
                     if window.parent and window.parent.handle == sheet.handle and window.kind == "#32770"
                     and "visible" in window.styles), None)

    def close_sheet(self):
        self.click(self.find(text="Close"))
        wait_for("the sheet to go", lambda: not self.find(text="Customize"))

    def drag(self, start, *stops):
        words = ["mousemove", *start, "sleep", 0.1, "mousedown", 1, "sleep", 0.2]
        for x, y in stops:
            words += ["mousemove", x + 3, y, "sleep", 0.2, "mousemove", x, y, "sleep", 0.4]
        self.xdotool(*words, "mouseup", 1, "sleep", 0.3)

    def test_it_opens(self):
        self.open_sheet("Commands")
        self.picture("commands")
        print("\n".join(f"{w.handle} {w.kind} {w.id} {w.text} {w.styles} {w.x},{w.y} {w.width}x{w.height}" for w in self.windows()))


if __name__ == "__main__":
    unittest.main()
