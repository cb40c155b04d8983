#!/usr/bin/python3
"""The program of docs/program.md is at its next start as it was left, and what is typed into its notes stays there.

Usage: dbus-run-session -- frame_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import os
import pathlib
import signal
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[1] / "support"))
from session_manager import SessionManager  # noqa: E402
from trial import Trial, wait_for  # noqa: E402


class StockTrial(Trial):
    program_name = "example_frame"
    title = "Stock"

    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        os.environ["XDG_CONFIG_HOME"] = cls.folder  # what the program remembers

    def place(self, node):
        return node.queryComponent().getExtents(0)

    def text(self, node):
        return node.queryText().getText(0, -1)

    def click_on(self, node):
        place = self.place(node)
        self.xdotool("mousemove", place.x + place.width // 2, place.y + place.height // 2, "click", 1)

    def is_in(self, node, state):
        import pyatspi
        return node.getState().contains(getattr(pyatspi, "STATE_" + state))

    def notes(self):
        return next(child for child in self.accessible("Notes", "filler") if child.getRoleName() == "text")


class FloatingNotes(StockTrial):
    def test_the_rest_of_a_word_is_there(self):
        place = self.place(self.notes())
        self.double_click(place.x + 40, place.y - 10)
        wait_for("the notes to float", lambda: self.place(self.notes()).height < place.height)
        self.click_on(self.notes())
        self.xdotool("type", "nor")
        self.click_on(self.accessible("File", "menu item"))
        self.accessible("Exit", "menu item")
        self.xdotool("key", "Escape", "Escape")
        self.xdotool("type", "th")
        wait_for("half the word", lambda: self.text(self.notes()) == "north")

        window = self.xdotool("search", "--onlyvisible", "--name", self.title).split()[0]
        notes = self.notes()
        for rest, text in ("er", "norther"), ("n", "northern"):
            # A busy program would see both at once, and nothing would have happened to it.
            self.xdotool("windowminimize", "--sync", window)
            wait_for("the program to be minimized", lambda: not self.is_in(notes, "SHOWING"))
            self.xdotool("windowactivate", "--sync", window)
            wait_for("the keyboard", self.has_keyboard)
            self.accessible("Notes", "filler")
            self.xdotool("type", rest)
            wait_for("the rest of the word", lambda: self.text(self.notes()) == text)
            self.xdotool("key", "alt")  # the menus, in the main window

    def test_a_busy_program_learns_that_the_user_has_left_the_menus(self):
        self.click_on(self.notes())
        self.xdotool("type", "nor")
        wait_for("half the word", lambda: self.text(self.notes()) == "nor")
        self.xdotool("key", "alt")
        wait_for("the menus", lambda: self.is_in(self.accessible("File", "menu item"), "FOCUSED"))
        window = self.xdotool("getwindowfocus").strip()
        self.program.send_signal(signal.SIGSTOP)
        self.xdotool("windowminimize", "--sync", window, "windowactivate", "--sync", window)
        wait_for("the keyboard", self.has_keyboard)
        self.xdotool("type", "thern")
        self.program.send_signal(signal.SIGCONT)
        wait_for("the rest of the word", lambda: self.text(self.notes()) == "northern")


class Comeback(StockTrial):
    @classmethod
    def setUpClass(cls):
        super().setUpClass()
        cls.manager = SessionManager()
        cls.environment = {"SESSION_MANAGER": cls.manager.address}

    def has_keyboard(self):
        return self.manager.listen() and self.manager.has_agreed and super().has_keyboard()

    def close(self):
        self.xdotool("key", "alt+F4")
        self.program.wait()

    def log_out(self):
        self.manager.end_session()
        wait_for("the program's word", lambda: self.manager.listen() and self.manager.has_agreed)
        self.manager.dismiss()
        self.program.wait()

    def article(self, column=1):
        return self.accessible(f"Row 1, Column {column}", "table cell")

    def has_title(self, name):
        return name in self.xdotool("getactivewindow", "getwindowname")

    def test_everything_is_as_it_was_left(self):
        # An article is entered, and the list is saved.
        self.click_on(self.accessible("GridControl", "table"))
        self.xdotool("key", "Insert")
        wait_for("the article", self.article)
        self.xdotool("type", "Barley\t500\r")
        wait_for("the name", lambda: self.text(self.article()) == "Barley")
        wait_for("the count", lambda: self.text(self.article(2)) == "500")

        # A name is pasted where only a number can be.
        self.click_on(self.article())
        self.xdotool("key", "ctrl+c")
        self.click_on(self.article(2))
        self.xdotool("key", "ctrl+v")
        wait_for("the word about it", lambda: not self.has_title("List"))
        self.xdotool("key", "Return")
        wait_for("the frame", lambda: self.has_title("List"))
        self.assertEqual(self.text(self.article(2)), "500")

        # The header of the counts slips off the row of headers.
        count = self.place(self.article(2))
        x, y = count.x + count.width // 2, count.y - 10
        self.xdotool("mousemove", x, y, "sleep", 0.1, "mousedown", 1, "sleep", 0.1, "mousemove", x, y + 50,
                     "sleep", 0.1, "mousemove", x, y + 100, "sleep", 0.1, "mouseup", 1)

        # What can't be stored stops the save, and says so.
        self.click_on(self.article(2))
        self.xdotool("type", "12 pieces")
        self.xdotool("key", "ctrl+s")
        self.accessible("Please enter an integer.")
        self.xdotool("key", "ctrl+a", "minus")
        # Who doesn't look up goes on typing.
        self.xdotool("key", "ctrl+s", "5", "Return")
        wait_for("the whole number", lambda: self.text(self.article(2)) == "-5")
        self.xdotool("type", "12")
        self.xdotool("key", "ctrl+s")
        wait_for("the question for a name", lambda: not self.has_title("Stock"))
        self.xdotool("type", os.path.join(self.folder, "spring.stock") + "\r")
        wait_for("the saved list", lambda: self.has_title("spring"))

        # Something is noted, and the pane gets wider.
        self.click_on(self.notes())
        self.xdotool("type", "Call the harbour master")
        wait_for("the note", lambda: self.text(self.notes()) == "Call the harbour master")
        former = self.place(self.notes())
        edge = former.x - 2
        self.xdotool("mousemove", edge, 300, "sleep", 0.1, "mousedown", 1, "sleep", 0.1, "mousemove", edge - 50, 300,
                     "sleep", 0.1, "mousemove", edge - 100, 300, "sleep", 0.1, "mouseup", 1)
        wait_for("the wider pane", lambda: self.place(self.notes()).width > former.width + 50)
        self.picture("evening")
        place = self.place(self.notes())

        for leave in self.log_out, self.close:
            leave()
            self.manager.has_agreed, self.manager.is_ending = None, False
            self.setUp()
            wait_for("the list", lambda: self.has_title("spring"))
            self.picture("morning")
            self.assertEqual(self.text(self.article()), "Barley")
            self.assertEqual(self.text(self.article(2)), "12")
            self.assertEqual(self.text(self.notes()), "Call the harbour master")
            self.assertEqual(str(self.place(self.notes())), str(place))

        # A list that gets its file only while the program is being closed is there, too.
        self.xdotool("key", "ctrl+n")
        wait_for("a new list", lambda: self.has_title("List"))
        self.xdotool("key", "Insert", "alt+F4")
        self.accessible("Yes", "push button")
        self.xdotool("key", "Return")
        wait_for("the question for a name", lambda: not self.has_title("Stock"))
        self.xdotool("type", os.path.join(self.folder, "summer.stock") + "\r")
        self.program.wait()
        self.setUp()
        wait_for("the new list", lambda: self.has_title("summer"))

        # What is typed after an article was added is its name, also when the notes had the keyboard.
        self.click_on(self.notes())
        self.xdotool("key", "alt+e", "a")
        added = self.accessible("Row 2, Column 1", "table cell")
        self.xdotool("type", "Rye\r")
        wait_for("the second name", lambda: self.text(added) == "Rye")


if __name__ == "__main__":
    unittest.main()
