#!/usr/bin/python3
"""Works a property sheet and the navigation panes as users do: by keys, and through the accessibility bus.

Usage: dbus-run-session -- tabs_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import pathlib
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import Trial, wait_for  # noqa: E402


class ExhibitTrial(Trial):
    program_name = "gallery"

    def act_on(self, name):
        self.accessible(name=name).queryAction().doAction(0)

    def wait_for_text(self, text):
        wait_for(f"a window that says {text!r}", lambda: self.find(text=text))


class SheetTrial(ExhibitTrial):
    arguments = ["--show", "Sheet with slanted tabs"]
    title = "Restore"

    def test_pages_by_keys_and_bus(self):
        self.xdotool("key", "ctrl+Tab")
        self.wait_for_text("&Count the rows of each table")
        self.act_on("Start")
        self.accessible(name="Everything is ready. Press Finish to start.")


class TasksTrial(ExhibitTrial):
    arguments = ["--show", "Tasks panes"]
    title = "Tasks panes"

    def test_task_by_bus(self):
        self.act_on("Count the rows")
        self.wait_for_text("Count the rows")


class OutlookTrial(ExhibitTrial):
    arguments = ["--show", "Outlook bars"]
    title = "Outlook bars"

    def test_button_by_bus(self):
        self.act_on("Export")
        self.wait_for_text("Export")


class ToolBoxTrial(ExhibitTrial):
    arguments = ["--show", "Toolboxes"]
    title = "Toolboxes"

    def test_tool_by_bus(self):
        self.act_on("Compare")
        self.wait_for_text("A tool was chosen")


if __name__ == "__main__":
    unittest.main()
