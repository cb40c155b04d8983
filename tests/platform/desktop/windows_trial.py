#!/usr/bin/python3
"""Floating windows and documents in one frame, under a window manager and with real input.

Usage: dbus-run-session -- windows_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import os
import pathlib
import re
import subprocess
import sys
import time
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import PROGRAMS, Trial, color_at, output, wait_for  # noqa: E402

MENU, SHADOW, BAR, OWN_FRAME, FLASH, FIELD, HARBOUR, TOOL_FIELD = map(str, range(100, 108))


class Panes(Trial):
    program_name = "gallery"
    arguments = ["--show", "Docking"]
    title = "Docking"

    def test_the_outline_of_a_drag_follows_each_jump(self):
        """As remote desktops send them."""
        pane = self.find(text="Output")
        self.xdotool("mousemove", pane.x + 50, pane.y + 9, "mousedown", 1)
        for x, y in (420, 400), (560, 350), (450, 320), (500, 380):
            self.xdotool("mousemove", x, y)
            wait_for("the outline", lambda: color_at(x - 48, y + 62) == "#000000")
        self.xdotool("key", "Escape", "mouseup", 1)


class Floating(Trial):
    program_name = "gallery"
    arguments = ["--show", "Floating windows"]
    title = "Floating windows"

    def setUp(self):
        super().setUp()
        wait_for("the tool", lambda: self.xdotool("search", "--onlyvisible", "--name", "^Tool$"))
        # Once a key has arrived, the program has also heard all that the desktop said about its new windows.
        wait_for("a key", lambda: self.xdotool("type", "q") or self.control(FIELD).text)
        wait_for("the empty field", lambda: self.xdotool("key", "BackSpace") or not self.control(FIELD).text)

    def control(self, number):
        return next(window for window in self.windows()
                    if window.id == number and window.parent.text in (self.title, "Tool"))

    def top_on_display(self):
        return int(re.search(r"Absolute upper-left Y: +(\d+)", output("xwininfo", "-name", self.title))[1])

    def switch_frame(self):
        before = self.top_on_display()
        self.click(self.control(OWN_FRAME))
        wait_for("the other frame", lambda: self.top_on_display() != before)

    def tool(self):
        return self.find(text="Tool")

    def test_a_tool_hides_in_mid_drag_and_drags_on_outside_its_owner(self):
        tool, harbour = self.tool(), self.control(HARBOUR)
        ground = color_at(harbour.x + 2, harbour.y + 50)
        self.xdotool("mousemove", tool.x + 40, tool.y + 12, "mousedown", 1)
        for x, y, is_shown in ((*harbour.center(), False), (1100, 700, True), (*harbour.center(), False),
                               (tool.x + 70, tool.y + 32, True)):
            self.xdotool("mousemove", x - 3, y, "mousemove", x, y)
            wait_for("the tool to follow", lambda: (self.tool().x, self.tool().y) == (x - 40, y - 12))
            self.assertEqual("visible" in self.tool().styles, is_shown)
            wait_for("the landing frame", lambda: (color_at(harbour.x + 2, harbour.y + 50) == ground) == is_shown)
            self.picture("tool-shown" if is_shown else "tool-hidden")
        self.xdotool("mouseup", 1, "mousemove", 1000, 600)
        # The button is up and the pointer free again: clicks count.
        self.click(self.control(FIELD))
        self.xdotool("type", "x")
        wait_for("the text", lambda: self.control(FIELD).text == "x")
        self.assertEqual((self.tool().x, self.tool().y), (tool.x + 30, tool.y + 20))

    def test_a_tool_takes_typing_while_its_owner_stays_the_active_window(self):
        self.click(self.control(TOOL_FIELD))
        self.xdotool("type", "abc")
        wait_for("the text", lambda: self.control(TOOL_FIELD).text == "abc")
        self.assertIn(self.title, self.xdotool("getactivewindow", "getwindowname"))

    def test_a_menu_closes_at_a_press_on_the_caption_or_outside(self):
        frame = self.find(text=self.title)
        for x, y in ((frame.x + 300, frame.y + 14), (1200, 750)):
            self.click(self.control(MENU))
            wait_for("the menu", lambda: self.find(text="Own menu"))
            self.xdotool("mousemove", x, y, "click", 1)
            wait_for("the end of the menu", lambda: not self.find(text="Own menu"))

    def test_a_shadow_lies_behind_its_frame(self):
        frame = self.find(text=self.title)
        inside, beside = (frame.x + 280, frame.y + 200), (frame.x + frame.width + 12, frame.y + 200)
        before = color_at(*inside), color_at(*beside)
        self.click(self.control(SHADOW))
        wait_for("the shadow", lambda: color_at(*beside) != before[1])
        wait_for("the frame in front of it", lambda: color_at(*inside) == before[0])
        # The window manager's border is thinner than the one that the program counts with.
        self.assertEqual(color_at(frame.x + frame.width - 1, beside[1]), color_at(*beside))

    def test_a_maximized_frame_comes_back_from_the_task_bar_as_large_as_before(self):
        frame = self.find(text=self.title)
        caption = self.top_on_display() - frame.y

        def fills_screen():
            now = self.find(text=self.title)
            return now.width > 1280 and now.y + caption == self.top_on_display()

        self.double_click(frame.x + 300, frame.y + 14)
        wait_for("the maximized frame", fills_screen)
        window = self.xdotool("search", "--onlyvisible", "--name", self.title).strip()
        self.xdotool("windowminimize", window)
        wait_for("the minimized frame", lambda: "minimized" in self.find(text=self.title).styles)
        self.xdotool("windowactivate", window)
        wait_for("the frame as it was", fills_screen)

    def test_a_frame_that_changes_hands_keeps_its_tool_and_its_keyboard(self):
        spots = self.control(TOOL_FIELD).center(), self.control(FIELD).center()
        white = "#FFFFFF"
        for text in ("a", "ab"):
            self.switch_frame()
            self.xdotool("type", text[-1])
            wait_for("the text", lambda: self.control(FIELD).text == text)
            wait_for("both fields in their places", lambda: all(color_at(*spot) == white for spot in spots))
            self.picture("own-frame-" + text)

    def test_a_frame_is_moved_by_its_own_caption(self):
        self.switch_frame()
        frame = self.find(text=self.title)
        self.xdotool("mousemove", frame.x + 300, frame.y + 14, "mousedown", 1)
        wait_for("the move", lambda: self.xdotool("mousemove_relative", 2, 2) or self.top_on_display() > frame.y + 40)
        self.xdotool("mouseup", 1)
        wait_for("the program to know", lambda: self.find(text=self.title).y == self.top_on_display())

    def test_a_popup_is_seen_while_the_program_is_busy(self):
        self.click(self.control(FLASH))
        self.assertEqual(wait_for("the answer", lambda: self.control(FIELD).text), "The flash was seen")

    def test_a_window_that_gets_the_keyboard_only_stays_where_it_is(self):
        """So it is where the keyboard follows the pointer."""
        def order():
            return output("xprop", "-root", "_NET_CLIENT_LIST_STACKING")
        before = order()
        main = self.xdotool("search", "--onlyvisible", "--name", "^Gallery$").strip()
        self.xdotool("windowfocus", "--sync", main)
        time.sleep(0.5)
        self.assertEqual(order(), before)

    def test_a_desktop_bar_takes_its_strip_from_the_work_area(self):
        for area in ("0, 40, 1280, 760", "0, 0, 1280, 800"):
            self.click(self.control(BAR))
            wait_for("the work area", lambda: "= " + area in output("xprop", "-root", "_NET_WORKAREA"))


class Documents(Trial):
    program_name = "gallery"
    arguments = ["--show", "Documents"]
    title = "Documents"

    def sheets(self):
        return [window for window in self.windows() if window.parent and window.parent.kind == "MDIClient"]

    def choose(self, opening, letter):
        self.xdotool("key", opening)
        wait_for("the menu", lambda: self.find(kind="#32768"))
        self.xdotool("key", letter)
        wait_for("the end of the menu", lambda: not self.find(kind="#32768"))

    def test_children_are_tiled_maximized_minimized_and_closed_by_keyboard(self):
        client = self.find(kind="MDIClient")
        self.choose("alt+w", "v")
        wait_for("three tiles", lambda: sum(abs(3 * sheet.width - client.width) < 9 for sheet in self.sheets()) == 3)
        self.picture("tiled")
        self.choose("alt+minus", "x")
        wait_for("the maximized child", lambda: self.sheets()[0].width > client.width)
        self.xdotool("key", "ctrl+F4")
        wait_for("the next one to be maximized", lambda: len(self.sheets()) == 3 and self.sheets()[0].width > client.width)
        self.choose("alt+minus", "n")
        wait_for("two minimized children", lambda: sum(sheet.height < 50 for sheet in self.sheets()) == 2)
        self.picture("minimized")
        self.xdotool("key", "ctrl+F4", "ctrl+F4", "ctrl+F4")
        wait_for("the empty frame", lambda: not self.sheets())


class WithoutDisplay(unittest.TestCase):
    def test_the_program_says_one_line_and_ends(self):
        plain = {name: value for name, value in os.environ.items() if "DISPLAY" not in name and "QT_" not in name}
        for more in ({}, {"DISPLAY": ":4711"}, {"WAYLAND_DISPLAY": "nobody"}):
            result = subprocess.run([os.path.join(PROGRAMS, "zedaduvo")], env={**plain, **more}, text=True,
                                    capture_output=True)
            self.assertEqual(result.returncode, 1, more)
            self.assertRegex(result.stderr, r"\A[^\n]*needs a graphical desktop[^\n]*\n\Z")


if __name__ == "__main__":
    unittest.main()
