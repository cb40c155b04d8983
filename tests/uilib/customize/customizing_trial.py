#!/usr/bin/python3
"""Customizes toolbars, menus, keys, tools and images with a real mouse and keyboard.

Usage: dbus-run-session -- customizing_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import os
import pathlib
import subprocess
import sys
import tempfile
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import Trial, output, wait_for  # noqa: E402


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

    def sheet(self):
        return self.find(text="Customize")

    def open_sheet(self, page):
        self.xdotool("key", "alt+t", "c")
        wait_for("the sheet", self.sheet)
        # It comes up over the toolbars.
        sheet = self.sheet()
        self.xdotool("mousemove", sheet.x + 100, sheet.y + 10, "sleep", 0.2, "mousedown", 1)
        for _ in range(20):
            self.xdotool("mousemove_relative", 30, 20, "sleep", 0.02)
        self.xdotool("mouseup", 1)
        wait_for("the sheet's new place", lambda: self.sheet().x > 600)
        self.show_page(page)

    def page(self):
        return next((window.text for window in self.windows()
                     if window.kind == "#32770" and window.parent and window.parent.text == "Customize"
                     and "visible" in window.styles), None)

    def show_page(self, page):
        for _ in range(8):
            if self.page() == page:
                return
            self.xdotool("key", "ctrl+Next", "sleep", 0.1)
        self.fail("there is no page " + page)

    def close_sheet(self):
        self.click(self.find(text="Close", kind="Button"))
        wait_for("the sheet to go", lambda: not self.sheet())

    def control(self, number):
        """One of the sheet's, or of the dialog over it, that is seen."""
        return wait_for(f"control {number}", lambda: next(
            (window for window in self.windows() if window.id == str(number) and "visible" in window.styles
             and "visible" in window.parent.styles), None))

    def bar(self):
        return self.find(text="Standard", id="33501")

    def button(self, number):
        bar = self.bar()
        return bar.x + 20 + 22 * number, bar.y + 13

    def drag(self, start, *stops):
        words = ["mousemove", *start, "sleep", 0.1, "mousedown", 1, "sleep", 0.2]
        for x, y in stops:
            words += ["mousemove", x + 3, y, "sleep", 0.2, "mousemove", x, y, "sleep", 0.4]
        self.xdotool(*words, "mouseup", 1, "sleep", 0.3)

    def close_command(self):
        """The fourth command of the menu "File"."""
        commands = self.control(16602)
        return commands.x + 40, commands.y + 75

    def answer_yes(self):
        self.click(self.control(6))

    def test_a_command_goes_onto_a_toolbar_and_into_a_menu_and_off_again(self):
        before = self.bar().width
        self.open_sheet("Commands")
        self.drag(self.close_command(), self.button(0))
        wait_for("the button", lambda: self.bar().width > before)
        self.picture("dragged onto the toolbar")
        title = self.find(text="Menu Bar")
        edit = title.x + 58, title.y + 12
        self.drag(self.close_command(), edit, (edit[0] + 20, edit[1] + 26))
        self.picture("dragged into the menu")
        self.close_sheet()

        self.restart()
        self.assertGreater(self.bar().width, before)
        self.xdotool("key", "alt+e")
        self.accessible(name="Close", role="menu item")
        self.xdotool("key", "Escape", "Escape")

        self.open_sheet("Commands")
        self.drag(self.button(0), (600, 700))
        wait_for("the button to go", lambda: self.bar().width == before)
        self.xdotool("mousemove", *self.button(0), "sleep", 0.5, "mousedown", 1, "mousemove", 500, 400,
                     "mousemove", 600, 700, "sleep", 0.5, "key", "Escape", "sleep", 0.5, "mouseup", 1, "sleep", 0.3)
        self.assertEqual(self.bar().width, before, "Escape calls it off, also outside of the program")
        self.xdotool("mousemove", *self.button(0), "sleep", 0.5, "mousedown", 1, "mousemove", 500, 400,
                     "mousemove", 600, 700, "mouseup", 1)
        wait_for("the button that was flung away to go", lambda: self.bar().width < before)
        self.close_sheet()

    def test_an_entry_stays_when_its_drag_to_another_menu_is_called_off(self):
        self.open_sheet("Commands")
        title = self.find(text="Menu Bar")
        y = title.y + 12
        self.xdotool("mousemove", title.x + 58, y, "click", 1, "sleep", 0.4)
        self.picture("an open menu")
        self.xdotool("mousemove", title.x + 78, y + 26, "sleep", 0.2, "mousedown", 1, "sleep", 0.2,
                     "mousemove", title.x + 30, y, "sleep", 0.2, "mousemove", title.x + 25, y, "sleep", 0.4)
        self.picture("dragged to another menu")
        self.xdotool("key", "Escape", "sleep", 0.2, "mouseup", 1, "sleep", 0.3)
        self.close_sheet()
        self.xdotool("key", "alt+e")
        self.accessible(name="Undo", role="menu item")
        self.xdotool("key", "Escape", "Escape")

    def test_a_toolbar_is_made_and_all_is_reset(self):
        before = self.bar().width
        self.open_sheet("Toolbars")
        self.click(self.control(16615))
        self.control(16516)
        self.xdotool("type", "My own bar")
        self.xdotool("key", "Return")
        wait_for("the toolbar", lambda: self.find(text="My own bar"))
        self.drag(self.button(0), (600, 700))
        wait_for("the button to go", lambda: self.bar().width < before)
        self.picture("a new toolbar")
        self.click(self.control(16614))
        self.answer_yes()
        wait_for("the button to be back", lambda: self.bar().width == before)
        self.close_sheet()
        self.restart()
        self.assertTrue(self.find(text="My own bar"))

    def test_a_command_gets_a_key_and_loses_its_last_one(self):
        self.open_sheet("Keyboard")
        commands = self.control(16641)
        self.xdotool("mousemove", commands.x + 30, commands.y + 24, "click", 1)
        self.click(self.control(16644))
        self.xdotool("key", "ctrl+shift+F5")
        wait_for("the key's name", lambda: self.find(text="Ctrl+Shift+F5"))
        self.click(self.control(16645))
        self.picture("a new key")
        self.close_sheet()
        self.xdotool("key", "ctrl+shift+F5")
        wait_for("its command", lambda: self.find(text="Command 1: New"))

        self.restart()
        self.xdotool("key", "ctrl+shift+F5")
        wait_for("its command after a restart", lambda: self.find(text="Command 1: New"))
        self.open_sheet("Keyboard")
        for _ in range(2):
            self.xdotool("mousemove", commands.x + 30, commands.y + 24, "click", 1)
            keys = self.control(16643)
            self.xdotool("mousemove", keys.x + 30, keys.y + 9, "click", 1)
            self.click(self.control(16646))
        self.close_sheet()
        self.xdotool("key", "ctrl+shift+F5", "key", "ctrl+n", "sleep", 0.3)
        self.assertTrue(self.find(text="Command 1: New"))

    def test_keys_have_the_names_that_stand_on_the_keyboard(self):
        self.addCleanup(subprocess.run, ["setxkbmap", "us"], check=True)
        subprocess.run(["setxkbmap", "de"], check=True)
        self.open_sheet("Keyboard")
        self.click(self.control(16644))
        for key, name in ("ctrl+odiaeresis", "Ctrl+Ö"), ("ctrl+plus", "Ctrl++"), ("ctrl+minus", "Ctrl+-"):
            self.xdotool("key", key)
            wait_for("the name of " + name, lambda: self.find(text=name))
        self.xdotool("keydown", "shift", "keydown", "alt", "key", "k", "keyup", "alt", "keyup", "shift")
        wait_for("all keys that are held", lambda: self.find(text="Shift+Alt+K"))

    def test_a_tool_runs_and_nothing_else_does(self):
        folder = pathlib.Path(self.home.name)
        tool = folder / "my tool; touch one $(touch two)"
        tool.write_text(f'#!/bin/sh\nprintf "%s\\n" "$@" > "{folder}/words"\n')
        tool.chmod(0o700)
        self.open_sheet("Tools")
        self.click(next(window for window in self.windows()
                        if window.kind == "SysListView32" and "visible" in window.parent.styles))
        self.xdotool("key", "Insert", "sleep", 0.3)
        self.xdotool("type", "List; touch three")
        self.xdotool("key", "Return", "sleep", 0.3)
        for number, text in (16922, str(tool)), (16924, 'a "b c" ; touch four $(touch five)'), (16925, str(folder)):
            self.click(self.control(number))
            self.xdotool("type", "--delay", 5, text)
        self.picture("a tool")
        self.close_sheet()
        self.restart()
        self.xdotool("key", "alt+t", "sleep", 0.3)
        self.picture("the tool's item")
        self.xdotool("key", "Return")
        words = wait_for("the tool's words", lambda: (folder / "words").exists() and (folder / "words").read_text())
        self.assertEqual(words.splitlines(), ["a", "b c", ";", "touch", "four", "$(touch", "five)"])
        left = {"one", "two", "three", "four", "five"} & {file.name for file in folder.iterdir()}
        self.assertFalse(left)

    def picture_of_button(self):
        x, y = self.button(0)
        return output("import", "-window", "root", "-crop", f"16x16+{x - 8}+{y - 8}", "-depth", 8, "txt:-")

    def test_a_button_gets_an_image_of_the_users_own(self):
        before = self.picture_of_button()
        self.open_sheet("Commands")
        self.xdotool("mousemove", *self.button(0), "click", 3, "sleep", 0.3, "key", "b")
        self.click(self.control(16529))
        self.click(self.control(16509))
        area = self.control(16513)
        for row in range(6):
            self.drag((area.x + 20, area.y + 20 + 9 * row), (area.x + 80, area.y + 20 + 9 * row))
        self.picture("an image")
        self.click(self.control(1))
        self.picture("the appearance")
        wait_for("the editor to go", lambda: not self.find(text="Edit Button Image"))
        self.click(self.control(1))
        wait_for("the dialog to go", lambda: not self.find(text="Button Appearance"))
        self.close_sheet()
        self.xdotool("mousemove", 600, 700, "sleep", 0.3)
        drawn = self.picture_of_button()
        self.assertNotEqual(drawn, before)
        self.picture("before the restart")
        self.restart()
        self.xdotool("mousemove", 600, 700, "sleep", 0.3)
        self.picture("after the restart")
        self.assertEqual(self.picture_of_button(), drawn)


class TabbedToolbarsTrial(Trial):
    program_name = "gallery"
    arguments = ["--show", "Toolbars in other states"]
    title = "Toolbars in other states"

    def visible_bar(self, name):
        return wait_for("the toolbar " + name, lambda: next(
            (window for window in self.windows() if window.text == name and "visible" in window.styles), None))

    def test_a_tab_opens_under_a_button_that_is_dragged_over_it(self):
        import pyatspi
        wait_for("the frame", lambda: self.find(text="No command yet"))
        self.xdotool("key", "alt+f", "u")
        sheet = wait_for("the sheet", lambda: self.find(text="Customize"))
        self.xdotool("mousemove", sheet.x + 100, sheet.y + 10, "mousedown", 1)
        for _ in range(20):
            self.xdotool("mousemove_relative", 30, 15, "sleep", 0.02)
        self.xdotool("mouseup", 1)
        wait_for("the sheet's new place", lambda: self.find(text="Customize").x > 600)

        bar = self.visible_bar("Draw")
        tab = self.accessible("Edit", "page tab").queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
        x, y = tab.x + tab.width // 2, tab.y + tab.height // 2
        self.xdotool("mousemove", bar.x + 12, bar.y + 12, "sleep", 0.1, "mousedown", 1, "sleep", 0.2,
                     "mousemove", x + 3, y, "sleep", 0.2, "mousemove", x, y)
        before = self.visible_bar("Edit")
        self.xdotool("mousemove", before.x + 22, before.y + 12, "sleep", 0.2,
                     "mousemove", before.x + 20, before.y + 12, "sleep", 0.3, "mouseup", 1)
        wait_for("the button on the other bar", lambda: self.visible_bar("Edit").width > before.width)
        self.picture("dragged over a tab")


if __name__ == "__main__":
    unittest.main()
