#!/usr/bin/python3
"""Docks panes with real input.

Usage: dbus-run-session -- docking_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import pathlib
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import Trial, wait_for  # noqa: E402


class DockingTrial(Trial):
    program_name = "gallery"
    arguments = ["--show", "Docking"]
    title = "Docking"

    def pane(self, number):
        return self.find(id=str(number), kind=self.find(text="Outline").kind)

    def grab(self, window):
        x, y = window.x + 30, window.y + 8
        self.xdotool("mousemove", x, y, "mousedown", 1, "sleep", 0.1, "mousemove", x + 20, y - 30, "sleep", 0.1)

    def drop(self, x, y):
        self.xdotool("mousemove", x + 2, y + 2, "sleep", 0.1, "mousemove", x, y, "sleep", 0.1)
        self.picture("before-drop")
        self.xdotool("mouseup", 1)

    def test_a_pane_floats_goes_home_and_becomes_a_tab(self):
        home = self.pane(103)
        self.picture("docking")
        self.grab(home)
        self.drop(home.x + 100, home.y - 150)
        wait_for("it to float", lambda: self.pane(103).parent.text == "Output")
        frame = self.pane(103).parent
        self.double_click(frame.x + 40, frame.y + 10)
        wait_for("it to be back", lambda: self.pane(103).y == home.y)

        self.grab(self.pane(104))
        self.xdotool("key", "Escape", "mouseup", 1)
        self.assertEqual(self.pane(104).parent.text, "Docking")

        self.grab(self.pane(102))
        self.drop(home.x + 60, home.y + 8)
        wait_for("the tab", lambda: self.pane(102).parent.handle == self.pane(103).parent.handle
                 and self.pane(103).parent.text != "Docking")

    def test_markers_dock_a_pane_and_a_pinned_off_one_slides_out(self):
        message = self.find(text="Caption Bar")
        self.xdotool("mousemove", message.x + 300, message.center()[1], "click", 1)
        x, y = self.find(text="Drag the panes by their captions or their tabs.").center()
        self.grab(self.pane(108).parent)
        self.xdotool("mousemove", x + 90, y + 60, "sleep", 0.2)
        self.drop(x - 30, y)
        wait_for("it to dock", lambda: self.pane(108).parent.text == "Docking")

        frame = self.find(text="Docking", parent=None)
        self.xdotool("mousemove", frame.x + 12, self.pane(108).y - 40)
        wait_for("the slide", lambda: "visible" in self.pane(105).styles and self.pane(105).x > frame.x + 12)
        self.picture("slid-out")

    def test_a_pane_docks_beside_another_and_is_pinned_off(self):
        target = self.find(text="Properties")
        self.grab(self.pane(103))
        self.drop(target.center()[0], target.y + target.height - 4)
        wait_for("it to stand below", lambda: self.pane(103).x == target.x and self.pane(103).y > target.y)
        self.picture("beside")

        beside = self.pane(103)
        pin = beside.x + beside.width - 26, beside.y + 9
        self.xdotool("mousemove", *pin, "click", 1)
        wait_for("it to hide", lambda: "visible" not in self.pane(103).styles)

    def test_a_toolbar_floats_and_docks_again(self):
        bar = self.find(id="30601")
        self.xdotool("mousemove", bar.x + 4, bar.y + 12, "mousedown", 1, "sleep", 0.1, "mousemove", bar.x + 9, bar.y + 16)
        self.drop(bar.x + 300, bar.y + 300)
        wait_for("it to float", lambda: self.find(id="30601").parent.text == "Tools")
        self.picture("toolbar")
        frame = self.find(id="30601").parent
        self.double_click(frame.x + 30, frame.y + 10)
        wait_for("it to be back", lambda: self.find(id="30601").y == bar.y)


class TrialWithoutCompositor(DockingTrial):
    compositor = False


if __name__ == "__main__":
    unittest.main()
