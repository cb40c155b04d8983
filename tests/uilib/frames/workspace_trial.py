#!/usr/bin/python3
"""A frame that draws itself, its tab groups, and a bar at the screen's edge, under a window manager.

Usage: dbus-run-session -- workspace_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import pathlib
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import Trial, output, wait_for  # noqa: E402


class FrameTrial(Trial):
    program_name = "gallery"
    title = "Report 4 - Workspace"

    def frame(self):
        return self.find(kind="MDIClient").parent

    def drag(self, start, end):
        self.xdotool("mousemove", *start, "sleep", 0.1, "mousedown", 1, "sleep", 0.2, "mousemove", end[0] + 9, end[1],
                     "sleep", 0.2, "mousemove", *end, "sleep", 0.2, "mouseup", 1)

    def click_maximize(self):
        frame = self.frame()
        self.xdotool("mousemove", frame.x + frame.width - 56, frame.y + 14, "sleep", 0.2, "click", 1)


class Workspace(FrameTrial):
    arguments = ["--show", "Workspace: tab groups", "--look", "2007 blue"]

    def pull(self, start, what, is_done):
        """The window manager takes over after some steps, and tells the program only at the end."""
        self.xdotool("mousemove", *start, "sleep", 0.2, "mousedown", 1)
        for _ in range(20):
            self.xdotool("mousemove_relative", 4, 4, "sleep", 0.1)
        self.xdotool("mouseup", 1, "sleep", 0.5)
        wait_for(what, is_done)

    def test_the_frame_is_moved_sized_maximized_and_restored(self):
        first = self.frame()
        self.pull((first.x + 300, first.y + 14), "the move", lambda: self.frame().y > first.y)
        moved = self.frame()
        self.pull((moved.x + moved.width - 2, moved.y + 200), "the new size", lambda: self.frame().width > moved.width)
        sized = self.frame()
        self.click_maximize()
        wait_for("the whole screen", lambda: self.frame().width == 1280)
        self.click_maximize()
        wait_for("the former size", lambda: self.frame().width == sized.width)

    def test_a_splitter_and_a_tab_are_dragged(self):
        right = self.find(text="Report 4")
        self.drag((right.x - 5, right.y + 100), (right.x - 105, right.y + 100))
        wait_for("the wider group", lambda: self.find(text="Report 4").width > right.width + 80)
        left, right = self.find(text="Report 3"), self.find(text="Report 4")
        self.drag((right.x + 25, right.y - 12), (left.x + 60, left.y - 12))
        wait_for("one group", lambda: self.find(text="Report 4").x == left.x)

    def test_a_button_of_the_frame_wants_the_whole_click(self):
        frame = self.frame()
        close, maximize = ((frame.x + frame.width - inset, frame.y + 14) for inset in (22, 56))
        for start in self.find(text="Report 4").center(), maximize:
            self.drag(start, close)
            self.xdotool("sleep", 0.3)
            self.assertEqual(self.frame() and self.frame().width, frame.width)
        self.xdotool("mousemove", *close, "sleep", 0.2, "click", 1)
        wait_for("the end of the window", lambda: not self.find(kind="MDIClient"))


class Documents(FrameTrial):
    arguments = ["--show", "Workspace: windows and tabs", "--look", "2007 blue"]

    def test_clicks_arrive_after_the_last_tab_has_gone(self):
        frame = self.frame()
        for menu_or_item in (64, 38), (89, 82):  # View, Tabs
            self.xdotool("mousemove", frame.x + menu_or_item[0], frame.y + menu_or_item[1], "sleep", 0.2, "click", 1, "sleep", 0.3)
        for report in "Report 4", "Report 3", "Report 2", "Report 1":
            self.xdotool("mousemove", frame.x + 175, frame.y + 62, "sleep", 0.2, "click", 2)
            wait_for("the end of " + report, lambda: not self.find(text=report))
        self.click_maximize()
        wait_for("the whole screen", lambda: self.frame().width == 1280)


class DesktopsFrame(Trial):
    program_name = "gallery"
    arguments = ["--show", "Buttons"]
    title = "Gallery"

    def test_letting_go_over_its_close_button_does_not_close(self):
        window = self.find(text="Gallery")
        right, bottom = window.x + window.width, window.y + window.height
        self.xdotool("mousemove", right - 50, bottom - 50, "mousedown", 1, "sleep", 0.2, "mousemove", right - 12,
                     window.y + 14, "sleep", 0.2, "mouseup", 1, "sleep", 1)
        self.assertIsNone(self.program.poll())


class SideBar(Trial):
    program_name = "gallery"
    arguments = ["--show", "Workspace: bar at the screen's edge"]
    title = "Side bar"

    def test_it_takes_its_strip_and_gives_it_back(self):
        def has_work_area(area):
            return lambda: "= " + area in output("xprop", "-root", "_NET_WORKAREA")

        wait_for("the smaller work area", has_work_area("0, 0, 1160, 800"))
        self.xdotool("mousemove", 1220, 400, "mousedown", 1, "sleep", 0.2, "mousemove", 700, 400, "sleep", 0.2, "mouseup", 1)
        wait_for("the whole work area", has_work_area("0, 0, 1280, 800"))


if __name__ == "__main__":
    unittest.main()
