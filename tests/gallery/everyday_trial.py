#!/usr/bin/python3
"""Walks through the basic controls by the keys and clicks that people use without thinking. What all desktops agree on
is right here, too.

Usage: dbus-run-session -- everyday_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import signal
import subprocess
import unittest

import pyatspi

from gallery_pages import GalleryPages
from trial import ScreenReader, wait_for

START = "one two three four"
# What a field holds after these keys; the caret is behind the text at first.
FIELD_KEYS = [
    ("Home Delete", "ne two three four"),
    ("BackSpace", "one two three fou"),
    ("Left Left Delete", "one two three for"),
    ("ctrl+BackSpace", "one two three "),
    ("ctrl+Left ctrl+Left Delete", "one two hree four"),
    ("ctrl+Left ctrl+Left ctrl+Delete", "one two four"),
    ("Home ctrl+Right Delete", "one wo three four"),
    ("shift+Home Delete", ""),
    ("ctrl+shift+Left x", "one two three x"),
    ("Left Left shift+Left shift+Left x", "one two three xur"),
    ("ctrl+a x", "x"),
    ("ctrl+a ctrl+c End ctrl+v", START + START),
    ("ctrl+a ctrl+x ctrl+v ctrl+v", START + START),
    ("ctrl+shift+Left shift+Delete Home shift+Insert", "four" + "one two three "),
    ("ctrl+shift+Left ctrl+Insert Home shift+Insert", "four" + START),
    ("ctrl+a Delete ctrl+z", START),
    ("Home KP_Delete", "ne two three four"),
    ("Home Insert Escape x", "x" + START),
]
LINES_START = "first\nsecond\nthird"
LINES_KEYS = [
    ("ctrl+Home Delete", "irst\nsecond\nthird"),
    ("Up Home Delete", "first\necond\nthird"),
    ("Up End x", "first\nsecondx\nthird"),
    ("ctrl+Home Down Return", "first\n\nsecond\nthird"),
    ("Home BackSpace", "first\nsecondthird"),
    ("ctrl+Home End Delete", "firstsecond\nthird"),
    ("ctrl+Home shift+Down Delete", "second\nthird"),
    ("Home Up x", "first\nxsecond\nthird"),
    ("ctrl+End Home shift+Up Delete", "first\nthird"),
]


class EverydayTrial(GalleryPages):
    @staticmethod
    def text_of(item):
        try:
            return item.queryText().getText(0, -1).replace("\r", "")
        except NotImplementedError:
            return None  # a cell that is being edited

    def expect_shown(self, item, text, after):
        try:
            wait_for(repr(text), lambda: self.text_of(item) == text, patience=10)
        except AssertionError:
            self.fail(f"after {after}: {self.text_of(item)!r} in the place of {text!r}")

    def expect_key_results(self, field, start, table):
        for keys, text in table:
            with self.subTest(keys):
                field.queryEditableText().setTextContents(start.replace("\n", "\r\n"))
                self.key("ctrl+End", *keys.split())
                self.expect_shown(field, text, keys)

    def use_layout(self, name):
        subprocess.run(["setxkbmap", name], check=True)

    def test_a_field_of_one_line(self):
        self.show("Edits")
        self.key("alt+t")
        field = self.item("Text:", "text")
        self.expect_key_results(field, START, FIELD_KEYS)
        # The mouse: a word, and a drag over all.
        self.key("ctrl+a")
        self.xdotool("type", START)
        place = field.queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
        left, middle = place.x + 8, place.y + place.height // 2
        self.double_click(left, middle)
        self.key("Delete")
        self.expect_shown(field, " two three four", "a double click")
        self.xdotool("mousemove", left - 4, middle, "mousedown", 1, "mousemove_relative", 2, 0, "mousemove_relative", 3, 1,
                     "mousemove", place.x + place.width - 4, middle, "mouseup", 1)
        self.key("x")
        self.expect_shown(field, "x", "a drag over all")

    def test_many_lines(self):
        self.show("Edits")
        field = next(child for child in self.page if child.getRoleName() == "text" and
                     child.queryText().getText(0, 6) == "CREATE")
        self.click_on(field)
        self.expect_key_results(field, LINES_START, LINES_KEYS)
        # As in every dialog, Tab leaves it, and Shift with Tab comes back.
        self.key("ctrl+a", "Delete", "Tab", "shift+Tab", "x")
        self.expect_shown(field, "x", "leaving and coming back")

    def test_accents(self):
        self.show("Edits")
        self.addCleanup(self.use_layout, "us")
        self.use_layout("de")
        self.key("alt+t", "ctrl+a")
        self.key("dead_acute", "a", "dead_circumflex", "o", "ssharp")
        self.expect_shown(self.item("Text:", "text"), "áôß", "accents")
        # They come in their turn, also where the program was busy when they were typed.
        self.program.send_signal(signal.SIGSTOP)
        self.key("ctrl+a", "m", "dead_acute", "a", "s", "BackSpace", "x", "dead_acute", "e", "n")
        self.program.send_signal(signal.SIGCONT)
        self.expect_shown(self.item("Text:", "text"), "máxén", "a pause")

    def expect_choices(self, table):
        for keys, name in table:
            with self.subTest(keys):
                self.key(*keys.split())
                self.expect(self.item(name), pyatspi.STATE_SELECTED)

    def test_lists(self):
        self.show("List boxes")
        self.key("Tab")
        self.expect_choices([("Home", "Customers"), ("Down Down", "Invoices"), ("Up", "Employees"), ("End Home", "Customers"),
                             ("o", "Orders"), ("Home e", "Employees"), ("Next Prior", "Customers")])
        self.click_on(self.item("Employees"))
        self.expect(self.item("Employees"), pyatspi.STATE_SELECTED)

    def test_trees(self):
        self.show("Trees")
        self.key("Tab")
        self.expect_choices([("Home", "Orders.bak"), ("Down", "Tables"), ("Right", "Customers"), ("Left", "Tables"),
                             ("Left Down", "Views"), ("Up Right Right", "Customers"), ("BackSpace", "Tables"),
                             ("v", "Views"), ("KP_Add Down", "Sales by year"), ("Left KP_Subtract Down", "Bold"),
                             ("End Home", "Orders.bak")])
        self.double_click(*self.middle_of(self.item("Tables")))
        self.expect(self.item("Tables"), pyatspi.STATE_EXPANDED, False)

    def test_tabs(self):
        self.show("Tabs")
        self.key("Tab")
        self.expect_choices([("Right", "Views, procedures and functions"), ("Left Left", "General"), ("End Home", "General")])
        self.open("Properties")
        tabs = self.accessible("Options", "page tab").parent
        tabs.queryComponent().grabFocus()
        self.key("Right", "Right", "Left", "Right")
        # All the way by keys, past pages that have fields of their own.
        wait_for("the last tab", lambda: tabs[len(tabs) - 1].getState().contains(pyatspi.STATE_SELECTED))
        self.key("Escape")
        self.expect_closed("Properties")

    def test_combo_boxes(self):
        self.show("Combo boxes")
        combo = self.find(kind="ComboBox").handle
        self.key("alt+c")
        for keys, text in [("Home", "Customers"), ("Down", "Employees"), ("o", "Orders"), ("End", "Territories"),
                           ("F4 Up Up Return", "Shippers"), ("alt+Down Home Return", "Customers"),
                           ("F4 Down Escape", "Customers")]:
            with self.subTest(keys):
                self.key(*keys.split())
                wait_for(text, lambda: self.find(handle=combo).text == text, patience=10)
        self.xdotool("mousemove", *self.find(handle=combo).center(), "click", 5)
        wait_for("the wheel", lambda: self.find(handle=combo).text == "Employees")

    def test_numbers_and_sliders(self):
        self.show("Numbers and progress")
        number = self.item("Right:", "text")
        self.key("alt+r", "Up", "Up", "Down")
        self.expect_text(number, "1251")
        self.xdotool("mousemove", *self.middle_of(number), "click", 4)
        self.expect_text(number, "1252")
        slider = next(child for child in self.page if child.getRoleName() == "slider")
        slider.queryComponent().grabFocus()
        for keys, value in [("Home", 0), ("Right Right", 2), ("Left", 1), ("Next", 3), ("End", 10), ("Prior", 8)]:
            with self.subTest(keys):
                self.key(*keys.split())
                self.expect_shown(slider, str(value), keys)

    def test_dates(self):
        self.show("Dates and colours")
        reader = ScreenReader()
        self.addCleanup(reader.stop)
        field = self.accessible("Numbers", "panel")
        field.queryComponent().grabFocus()
        for keys, parts in [("1 2 3 1", ["Month 12", "Day 31", "Year 2024"]), ("Up", ["Month 12", "Day 31", "Year 2025"]),
                            ("Left Down", ["Month 12", "Day 30", "Year 2025"]),
                            ("F4 Left Return", ["Month 12", "Day 29", "Year 2025"]),
                            ("alt+Down Left Escape", ["Month 12", "Day 29", "Year 2025"])]:
            with self.subTest(keys):
                self.key(*keys.split())
                wait_for(", ".join(parts), lambda: [part.name for part in field][:3] == parts, patience=10)
        self.key("Right", "Right", "1", "2")
        wait_for("the next part to be read", lambda: reader.says("Day 29"))
        self.assertIn("Month 12", reader.new_names)

    def test_a_cell(self):
        self.show("Grid: cells")
        cell = self.accessible("GridControl", "table")[1][2]
        self.click_on(cell)
        self.key("Escape")  # the click has opened the editor
        self.expect_shown(cell, "Delft", "Escape")
        self.addCleanup(self.use_layout, "us")
        self.use_layout("de")
        for keys, text in [("Delete Return Escape", "Delft"), ("x y Return", "xy"), ("F2 End z Return", "xyz"),
                           ("F2 BackSpace Escape", "xyz"), ("dead_acute a b Return", "áb"), ("a dead_acute e Return", "aé")]:
            with self.subTest(keys):
                self.key(*keys.split())
                self.expect_shown(cell, text, keys)

    def test_menus(self):
        self.open("Frame")

        def expect_answer(how):
            wait_for("the answer to " + how, lambda: self.find(text="Open was chosen."))
            self.key("Return")
            wait_for("its end", lambda: not self.find(text="Open was chosen."))
            wait_for("the keyboard", lambda: "Frame" in self.xdotool("getactivewindow", "getwindowname"))

        self.key("alt+f", "o")
        expect_answer("letters")
        self.key("F10", "Down", "Escape", "Escape", "F10", "Down", "Return")
        expect_answer("arrows")
        self.key("alt+f")
        menu = wait_for("the menu", lambda: self.find(kind="#32768"))
        self.key("Escape", "Escape")
        wait_for("its end", lambda: not self.find(kind="#32768"))
        # Pressed on the bar, let go on the item.
        self.xdotool("mousemove", menu.x + 10, menu.y - 8, "mousedown", 1)
        wait_for("the menu", lambda: self.find(kind="#32768"))
        self.xdotool("mousemove", menu.x + 30, menu.y + 8, "mousemove", menu.x + 30, menu.y + 12, "mouseup", 1)
        expect_answer("a drag")
        self.key("alt+F4")
        self.expect_closed("Frame")


if __name__ == "__main__":
    unittest.main()
