#!/usr/bin/python3
"""Uses the gallery's controls and windows as people do: by keys alone, by the mouse, and as screen readers do.

Usage: dbus-run-session -- gallery_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import unittest

import pyatspi

from gallery_pages import GalleryPages
from trial import ScreenReader, wait_for


class GalleryTrial(GalleryPages):
    def test_buttons(self):
        self.show("Buttons")
        self.key("Tab")
        self.expect_focus(self.item("Normal"))
        clear = self.item("Clear")
        self.key("alt+c")
        self.expect(clear, pyatspi.STATE_CHECKED)
        self.key("space")
        self.expect(clear, pyatspi.STATE_CHECKED, False)
        self.click_on(clear)
        self.expect(clear, pyatspi.STATE_CHECKED)
        clear.queryAction().doAction(0)
        self.expect(clear, pyatspi.STATE_CHECKED, False)

        self.key("alt+o", "Down")
        self.expect(self.item("Two"), pyatspi.STATE_CHECKED)
        self.expect(self.item("One"), pyatspi.STATE_CHECKED, False)
        self.click_on(self.item("Three"))
        self.expect(self.item("Two"), pyatspi.STATE_CHECKED, False)

    def test_edits(self):
        self.show("Edits")
        text, number = self.item("Text:", "text"), self.item("Number:", "text")
        self.key("alt+t")
        self.expect_focus(text)
        self.xdotool("type", "one two")
        self.expect_text(text, "one two")
        self.double_click(*self.middle_of(text))
        self.key("ctrl+a", "ctrl+c", "alt+l", "ctrl+v")
        self.expect_text(self.item("Long text:", "text"), "one two")
        self.key("ctrl+z")
        self.expect_text(self.item("Long text:", "text"), "A text that is much longer than its field")
        self.key("alt+n")
        self.xdotool("type", "1a2")
        self.expect_text(number, "12")
        number.queryEditableText().setTextContents("345")
        self.expect_text(number, "345")

    def test_list_boxes(self):
        self.show("List boxes")
        self.key("Tab", "Down")
        self.expect(self.item("Orders"), pyatspi.STATE_SELECTED)
        self.xdotool("type", "emp")
        self.expect(self.item("Employees"), pyatspi.STATE_SELECTED)
        self.click_on(self.item("Customers"))
        self.expect(self.item("Customers"), pyatspi.STATE_SELECTED)
        self.expect(self.item("Employees"), pyatspi.STATE_SELECTED, False)

    def test_combo_boxes(self):
        self.show("Combo boxes")
        combo = self.find(kind="ComboBox").handle

        def expect_choice(text):
            wait_for("the choice of " + text, lambda: self.find(handle=combo).text == text)

        self.key("alt+c", "Down")
        expect_choice("Order details and all their notes")
        self.key("alt+Down")
        self.key("Home", "Return")
        expect_choice("Customers")
        self.click(self.find(handle=combo))
        opened = wait_for("the list", lambda: next((window for window in self.windows() if window.kind == "ComboLBox"
                                                    and not window.parent and "visible" in window.styles), None))
        self.xdotool("mousemove", opened.x + 20, opened.y + 25, "click", 1)
        expect_choice("Employees")

    def test_numbers(self):
        self.show("Numbers and progress")
        number = self.item("Right:", "text")
        self.key("alt+r", "Up")
        self.expect_text(number, "1251")
        spin = self.find(kind="msctls_updown32")
        self.xdotool("mousemove", spin.center()[0], spin.y + spin.height - 4, "click", 1)
        self.expect_text(number, "1250")

    def test_tabs(self):
        self.show("Tabs")
        self.key("Tab", "Left")
        self.expect(self.item("General"), pyatspi.STATE_SELECTED)
        self.click_on(self.item("Tables"))
        self.expect(self.item("Tables"), pyatspi.STATE_SELECTED)
        self.item("General").queryAction().doAction(0)
        self.expect(self.item("General"), pyatspi.STATE_SELECTED)

    def test_trees(self):
        self.show("Trees")
        tables, views = self.item("Tables"), self.item("Views")
        self.key("Tab", "Left")
        self.expect(self.item("Tables"), pyatspi.STATE_EXPANDED, False)
        self.key("Right", "Right")
        self.expect(self.item("Customers"), pyatspi.STATE_SELECTED)
        self.double_click(*self.middle_of(self.item("Views")))
        self.expect(self.item("Views"), pyatspi.STATE_EXPANDED)

        # Screen readers remember names, and other rows come to stand in the place of those that are hidden.
        reader = ScreenReader()
        self.addCleanup(reader.stop)
        self.key("Home", "Down", "Left", "Down")
        wait_for("the new name", lambda: reader.says("Views") and "Views" in reader.new_names)

    def test_list_views(self):
        self.show("List views")
        self.key("Tab", "Down")
        self.expect(self.item("Order details of the year 3"), pyatspi.STATE_SELECTED)
        self.click_on(self.item("Table 5"))
        self.expect(self.item("Table 5"), pyatspi.STATE_SELECTED)
        self.key("End")
        self.expect(self.item("Table 500"), pyatspi.STATE_SELECTED)

    def test_what_a_reader_says_of_ticks_and_rows(self):
        reader = ScreenReader()
        self.addCleanup(reader.stop)

        def click_in(page, kind, number, row):
            control = [window for window in self.windows() if window.kind == kind and window.parent and window.parent.text == page][number]
            self.xdotool("mousemove", control.x + 110, control.y + 10 + 18 * row, "click", 1)

        def expect_tick(name, is_ticked):
            self.key("space")
            wait_for(f"the tick of {name}", lambda: reader.listen() or reader.ticks[-1:] == [(name, is_ticked)])

        self.show("Trees")
        click_in("Trees", "SysTreeView32", 2, 3)
        wait_for("the item", lambda: reader.says("Employees"))
        expect_tick("Employees", False)
        expect_tick("Employees", True)
        self.key("Left")
        wait_for("the item around it", lambda: reader.says("Tables"))
        expect_tick("Tables", True)

        self.show("List views")
        click_in("List views", "SysListView32", 2, 1)
        self.key("Down")
        wait_for("the row", lambda: reader.says("Table 2"))
        expect_tick("Table 2", True)
        self.assertEqual(self.accessible("Table 2").description,
                         "Rows: 137, Changed: 2024-12-24, A title that is too long: short")

    def test_tips(self):
        self.show("Tips and clips")
        place = self.item("Short").queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
        self.xdotool("mousemove", place.x + 5, place.y + 5, "mousemove", place.x + 20, place.y + 10)
        wait_for("the tip", lambda: self.top_window("Saves the objects"))
        self.picture("tip")

    def test_looks(self):
        for number, look in (2, "XP"), (1, "Classic"):
            self.key("alt+k", *["Down"] * number, "Return")
            wait_for("the look " + look, lambda: self.find(text="Loo&k: " + look))

    def test_dialog(self):
        self.open("Dialog")
        self.xdotool("type", "Products")
        wait_for("the name", lambda: self.find(text="Products"))
        keep = self.accessible("Keep these settings")
        self.key("alt+e")
        self.expect(keep, pyatspi.STATE_CHECKED, False)
        self.key("Return")
        self.expect_closed("Dialog")

    def test_dialog_locks_what_is_behind_it(self):
        """For screen readers, too."""
        self.open("Dialog")
        self.item("Wizard").queryAction().doAction(0)
        keep = self.accessible("Keep these settings")
        keep.queryAction().doAction(0)
        self.expect(keep, pyatspi.STATE_CHECKED, False)
        self.assertFalse(self.top_window("Wizard"))
        self.key("Escape")
        self.expect_closed("Dialog")

    def test_wizard(self):
        self.open("Wizard")
        self.key("Return")
        packed = self.accessible("Packed files")
        self.key("alt+k")
        self.expect(packed, pyatspi.STATE_CHECKED)
        self.key("alt+n")
        wait_for("the summary", lambda: any(window.kind == "Edit" and window.text.endswith("Packed files")
                                                for window in self.windows()))
        self.click_on(self.accessible("Finish"))
        self.expect_closed("Wizard")

    def test_frame(self):
        self.open("Frame")
        self.key("alt+f", "c")
        self.expect_closed("Frame")


if __name__ == "__main__":
    unittest.main()
