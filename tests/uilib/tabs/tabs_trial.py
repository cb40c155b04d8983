#!/usr/bin/python3
"""Works tabs, navigation panes and property sheets without a mouse: each by its keys, while a screen reader listens, and
through the accessibility bus.

Usage: dbus-run-session -- tabs_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import contextlib
import pathlib
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import ScreenReader, Trial, wait_for  # noqa: E402


class KeyboardTrial(Trial):
    program_name = "gallery"

    def setUp(self):
        self.reader = ScreenReader()
        self.addCleanup(self.reader.stop)

    def tearDown(self):
        pass

    @contextlib.contextmanager
    def shown(self, exhibit, title=None, look="Classic"):
        self.arguments, self.title = ["--show", exhibit, "--look", look], title or exhibit
        self.xdotool("mousemove", 1279, 799)  # menus highlight what lies under it
        super().setUp()
        try:
            yield
        finally:
            super().tearDown()

    def press(self, *keys, hear):
        """Presses the keys; that has to lead to what is called so."""
        self.reader.forget()
        self.xdotool("key", "--delay", 30, *keys)
        self.expect(hear, " ".join(keys))

    def expect(self, name, after):
        try:
            wait_for(name, lambda: self.reader.says(name), patience=10)
        except AssertionError:
            self.fail(f"{after}: expected {name!r}, heard {self.reader.focused + self.reader.selected}")

    def act_on(self, name, role=None):
        self.accessible(name, role).queryAction().doAction(0)

    def wait_for_text(self, text):
        wait_for(f"a window that says {text!r}", lambda: self.find(text=text))

    def test_tabs_of_every_style(self):
        with self.shown("Tab windows", "Gallery"):
            self.press("Tab", hear="Tab windows")
            for _style in range(9):
                for second, third in ("Views", "Stored procedures"), ("Stored procedures", "Rules & defaults"):
                    self.xdotool("key", "Tab")
                    self.press("ctrl+Next", hear=second)
                    self.press("ctrl+Next", hear=third)
                    self.press("ctrl+Prior", hear=second)
            self.picture("tab windows")

    def test_navigation_pane(self):
        with self.shown("Outlook bars"):
            self.press("F6", hear="Tables")
            self.xdotool("key", "F6")
            self.press("F6", hear="Tables")
            self.press("Down", "Down", hear="Count the rows")
            self.press("ctrl+Next", hear="Views")
            self.press("Down", "Down", "Down", hear="Export")
            self.xdotool("key", "Return")
            self.wait_for_text("Export")
            # A page that has only a small button.
            strip = self.accessible("Tables", "page tab").parent
            self.assertNotIn("invalid", [child.getRoleName() for child in strip])
            self.press("ctrl+Next", hear="Procedures")
            self.press("Menu", hear="Show More Buttons")
            self.press("Up", hear="Navigation Pane Options...")
            self.press("Return", hear="Tables")
            self.press("alt+d", hear="Move Down")
            self.press("alt+b", hear="Tables")
            self.xdotool("key", "Return")
            wait_for("the dialog to close", lambda: not self.find(text="Navigation Pane Options"))
            self.act_on("Open", "push button")
            self.wait_for_text("Open")

    def test_toolbox_in_both_hosts(self):
        with self.shown("Toolboxes"):
            self.press("F6", hear="Toolbox with groups")
            self.press("Tab", "Tab", hear="Views")
            self.press("Right", "Right", hear="Count the rows")
            self.xdotool("key", "Return")
            self.wait_for_text("A tool was chosen")
            self.xdotool("key", "F6")
            self.press("F6", hear="Tables")
            self.press("Down", "Down", "Down", hear="Export")
            self.press("ctrl+Next", hear="Views")

    def test_tasks_with_groups_and_history(self):
        with self.shown("Tasks panes"):
            self.press("F6", hear="With a toolbar")
            self.press("Down", hear="Tables")
            self.press("Left", "Down", hear="Search")
            self.press("Up", "Right", "Down", hear="Open")
            self.press("Down", "Down", hear="Export")
            self.xdotool("key", "Return")
            self.wait_for_text("Export")
            self.press("ctrl+Next", hear="Views")
            self.reader.forget()
            self.act_on("Back")
            self.expect("Tables", "Back")

    def test_every_look_of_the_property_sheet(self):
        for look in ("the system's tabs", "the look's tabs", "large buttons", "a tree", "slanted tabs", "a list", "labels"):
            with self.subTest(look), self.shown("Sheet with " + look, "Restore"):
                has_tabs = "tabs" in look or look == "labels"
                self.press("alt+m" if has_tabs else "ctrl+Tab", hear="Quick: what the catalogue names")
                self.press("Tab", hear="Count the rows of each table")
                if look == "a tree":
                    self.act_on("Writing")  # opens it
                self.act_on("Start")
                self.accessible("Everything is ready. Press Finish to start.")

    def test_wizards(self):
        for look, button in ("an animated wizard", "< Back"), ("a wizard with an arrow", "Back"):
            with self.subTest(look), self.shown("Sheet as " + look, "File"):
                self.press("alt+n", hear="Quick: what the catalogue names")
                self.press("Tab", "Tab", hear=button)
                self.press("space", hear="Backup file:")

    def test_sheets_as_controls(self):
        with self.shown("Sheets as controls", "Gallery"):
            self.press("Tab", hear="Backup file:")
            self.press("ctrl+Next", hear="Method")

    def test_sheet_in_the_backstage(self):
        with self.shown("Ribbon: a drawing program", "Sketch", "2010 blue"):
            self.press("alt+f", hear="Popup")
            # It depends on the page that was open where the keyboard begins.
            for _step in range(9):
                self.xdotool("key", "Down", "sleep", 0.2)
                if self.reader.says("Options"):
                    break
            self.expect("Options", "Down")
            self.xdotool("key", "Return")
            self.accessible("Snap to the grid")
            self.press("Tab", hear="Snap to the grid")
            self.press("Tab", "Tab", hear="View")
            self.press("Down", hear="Grid")
            self.picture("sheet in the backstage")
            self.xdotool("key", "Escape")
            wait_for("the end of the backstage", lambda: not self.find(text="&Dots"))


if __name__ == "__main__":
    unittest.main()
