#!/usr/bin/python3
"""Works the pickers and lists in the gallery by keys alone, by the mouse, and as screen readers do.

Usage: dbus-run-session -- pickers_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import pathlib
import subprocess
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import Trial, wait_for  # noqa: E402


class ExhibitTrial(Trial):
    program_name = "gallery"
    title = "Gallery"

    def key(self, *keys):
        self.xdotool("key", *keys)

    def focus(self, name, role=None):
        import pyatspi
        item = self.accessible(name, role)
        item.queryComponent().grabFocus()
        wait_for(f"the keyboard in {name}", lambda: any(
            node.getState().contains(pyatspi.STATE_FOCUSED) for node in [item, *item]))
        return item

    def click_on(self, item):
        import pyatspi
        place = item.queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
        self.xdotool("mousemove", place.x + place.width // 2, place.y + place.height // 2, "click", 1)

    def popup(self):
        return next((window for window in self.windows() if not window.parent and window.text != self.title and
                     "visible" in window.styles and window.kind != "tooltips_class32"), None)

    def expect_popup(self, is_open=True):
        wait_for(f"the popup to {'open' if is_open else 'close'}", lambda: bool(self.popup()) == is_open)


class Dates(ExhibitTrial):
    arguments = ["--show", "Dates and colours"]

    def test_a_day_from_the_calendar_by_keys(self):
        field = self.focus("Within 2024", "panel")
        self.key("F4")
        self.expect_popup()
        self.picture("date field")
        self.key("Up", "Left", "Return")
        self.accessible("Day 21", among=field)
        self.expect_popup(False)


class Lists(ExhibitTrial):
    arguments = ["--show", "Library lists"]

    def test_a_check_by_keys(self):
        import pyatspi
        row = self.focus("Tables")[1]
        was_checked = row.getState().contains(pyatspi.STATE_CHECKED)
        self.key("Home", "Down", "space")
        wait_for("the other check", lambda: row.getState().contains(pyatspi.STATE_CHECKED) != was_checked)

    def test_a_row_of_the_edit_list_by_keys(self):
        self.focus("Servers")
        self.key("Home", "F2", "ctrl+a")
        self.xdotool("type", "Archive")
        self.key("Return")
        self.accessible("Archive")


class MaskedEdits(ExhibitTrial):
    arguments = ["--show", "Library masked edits"]

    def test_numbers_as_they_are_written_and_corrected(self):
        for name, typed, corrected, text in (
                ("Phone number:", "(732) 603", ["BackSpace"], "732602____"),
                ("Date:", "1.2.1985", ["Left", "BackSpace"], "01021975"),
                ("Signed amount:", "-5.2", ["shift+Left", "Delete"], "-5__7_")):
            self.focus(name, "text")
            self.key("ctrl+a")
            self.xdotool("type", "--", typed)
            self.key(*corrected)
            self.xdotool("type", "2" if name == "Phone number:" else "7")
            wait_for(text, lambda: self.find(text=text))
        self.picture("masked edits")


class DropDowns(ExhibitTrial):
    arguments = ["--show", "Drop-downs"]

    def test_proposals_and_calculator_by_keys(self):
        self.focus("Month", "text")
        self.xdotool("type", "ju")
        self.expect_popup()
        self.picture("proposals")
        self.key("Down", "Down", "Return")
        wait_for("the proposal", lambda: self.find(text="July"))
        self.key("Tab", "alt+Down")
        self.expect_popup()
        self.xdotool("type", "*2")
        self.picture("calculator")
        self.key("Return")
        wait_for("the result", lambda: self.find(text="24.6"))

        self.key("Tab", "alt+Down")
        self.expect_popup()
        self.picture("dialog")
        self.xdotool("type", "Letter")
        self.key("Return")
        self.expect_popup(False)
        wait_for("the dialog's text", lambda: self.find(text="Letter"))

    def test_a_colour_by_keys_and_a_click_beside(self):
        self.focus("Ink")
        self.key("space")
        self.expect_popup()
        self.picture("palette")
        self.key("Home", "Down", "Down", "Return")
        self.expect_popup(False)
        self.key("space")
        self.expect_popup()
        self.xdotool("mousemove", 2, 2, "click", 1)
        self.expect_popup(False)

    def test_a_toolbars_list_by_mouse(self):
        self.click_on(self.accessible("Zoom", "combo box"))
        self.expect_popup()
        self.picture("toolbar list")
        self.click(self.popup())
        self.expect_popup(False)

    def test_a_question_of_a_dialog_under_a_field_outlasts_another_program(self):
        field = wait_for("the field", lambda: self.find(text="A4"))
        self.click(field)
        self.key("alt+Down")
        self.expect_popup()
        self.key("ctrl+a", "Delete", "Return")
        question = wait_for("the question", lambda: self.find(text="A page needs a size. Take A4?"))
        other = subprocess.Popen([*self.program.args[:1], "--show", "Buttons"])
        self.addCleanup(other.wait)
        self.addCleanup(other.terminate)
        window = self.xdotool("search", "--sync", "--onlyvisible", "--pid", other.pid).split()[-1]
        self.xdotool("windowactivate", "--sync", window)
        self.assertTrue(self.find(text=question.text))
        other.terminate()
        self.click(self.find(text=question.text))
        self.picture("question of a popup")
        self.key("Return")
        wait_for("the answer in the popup", lambda: not self.find(text=question.text) and self.popup())
        self.key("Return")
        self.expect_popup(False)
        self.assertTrue(self.find(text="A4"))


class ColorDialog(ExhibitTrial):
    arguments = ["--show", "Library colour dialog"]
    title = "Colors"

    def test_a_colour_from_another_programs_window(self):
        other = subprocess.Popen(["display", "-title", "Other", "-geometry", "+0+0", "-size", "90x90", "xc:#12AB05"])
        self.addCleanup(other.wait)
        self.addCleanup(other.terminate)
        wait_for("the other window", lambda: "Other" in self.xdotool("getactivewindow", "getwindowname"))
        self.click_on(self.accessible("Select..."))
        self.expect_popup()
        self.xdotool("mousemove", 40, 70, "click", 1)
        self.expect_popup(False)
        self.click_on(self.accessible("Custom", "page tab"))
        for name, value in (("Red:", "18"), ("Green:", "171"), ("Blue:", "5")):
            self.assertEqual(self.accessible(name, "text").queryText().getText(0, -1), value)
        self.picture("picked")

    def popup(self):
        return next((window for window in self.windows() if not window.parent and
                     window.text not in ("Gallery", self.title) and "visible" in window.styles and
                     window.kind != "tooltips_class32"), None)


if __name__ == "__main__":
    unittest.main()
