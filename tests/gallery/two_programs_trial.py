#!/usr/bin/python3
"""Two running programs meet: in one file, and by dragging from one to the other. Nothing is lost, and nothing doubled.

Usage: dbus-run-session -- two_programs_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import os
import pathlib
import signal
import subprocess
import sys
import unittest

import pyatspi

sys.path.append(str(pathlib.Path(__file__).parents[1] / "support"))
from trial import Trial, wait_for  # noqa: E402


class TwoPrograms(Trial):
    """`use` says which one is meant."""
    display_size = "2200x760"
    width = 1080  # of the room for each
    programs = 2

    def setUp(self):
        self.both = []
        for number in range(self.programs):
            self.environment = {"XDG_CONFIG_HOME": os.path.join(self.folder, f"{self.id()}-{number}")}
            super().setUp()
            window = self.xdotool("search", "--onlyvisible", "--pid", self.program.pid, "--name", self.title).split()[-1]
            self.xdotool("windowmove", "--sync", window, 5 + number * self.width, 30)
            self.both.append((self.program, window))

    def tearDown(self):
        for program, _ in self.both:
            program.kill()
            program.wait()

    def use(self, number):
        self.program, window = self.both[number]
        self.xdotool("windowactivate", "--sync", window)
        wait_for("the keyboard", self.has_keyboard)

    def end(self, number):
        program, _ = self.both[number]
        program.kill()
        program.wait()

    def place(self, name, number):
        """Of the last thing whose name or text has this in it, in one of the programs."""
        return wait_for(name, lambda: self.places(name, number))[-1]

    def places(self, name, number):
        pid = self.both[number][0].pid
        pyatspi.Registry.getDesktop(0).set_cache_mask(pyatspi.Atspi.Cache.NONE)

        def search(node):
            for child in filter(None, node):
                if name in self.text_of(child):
                    place = child.queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
                    yield place.x + min(place.width // 2, 60), place.y + place.height // 2
                elif child.getRole() != pyatspi.ROLE_TREE:  # the gallery's list of exhibits
                    yield from search(child)
        return [place for program in pyatspi.Registry.getDesktop(0) if program and program.get_process_id() == pid
                for place in search(program)]

    @staticmethod
    def text_of(node):
        try:
            return node.queryText().getText(0, -1)
        except NotImplementedError:
            return f"{node.name} {node.description}"

    def count(self, name):
        return tuple(len(self.places(name, number)) for number in range(self.programs))

    def expect_count(self, name, *counts):
        wait_for(f"{name} to be there {counts} times, not {self.count(name)}", lambda: self.count(name) == counts, 20)

    def drag(self, start, end, *last):
        """`last` comes while the button is down."""
        steps = []
        for part in range(1, 9):
            steps += ["mousemove", *(a + (b - a) * part // 8 for a, b in zip(start, end)), "sleep", 0.05]
        self.select(start)
        self.xdotool("mousedown", 1, "sleep", 0.1, *steps, "sleep", 0.3, *last, "mouseup", 1, "sleep", 0.1)

    def select(self, place):
        """Only what is selected is dragged; a click on what was selected before would open its text."""
        self.xdotool("mousemove", place[0], place[1] - 36, "click", 1, "sleep", 0.6, "mousemove", *place, "click", 1,
                     "sleep", 0.6)


class OneFile(TwoPrograms):
    program_name = "example_frame"
    title = "Stock"

    def has_title(self, name):
        return name in self.xdotool("getactivewindow", "getwindowname")

    def add(self, name):
        self.xdotool("key", "Insert")
        self.xdotool("type", name + "\r")
        wait_for("the article", lambda: self.places(name, self.both.index(next(
            entry for entry in self.both if entry[0] is self.program))))

    def test_each_keeps_its_version(self):
        path = os.path.join(self.folder, "spring.stock")
        self.use(0)
        self.add("Barley")
        self.xdotool("key", "ctrl+s")
        wait_for("the question for a name", lambda: not self.has_title("Stock"))
        self.xdotool("type", path + "\r")
        wait_for("the saved list", lambda: self.has_title("spring"))

        self.use(1)
        self.xdotool("key", "ctrl+o")
        wait_for("the question for a file", lambda: self.has_title("Open"))
        self.xdotool("type", path + "\r")
        wait_for("the same list", lambda: self.has_title("spring"))
        self.add("Rye")
        self.xdotool("key", "ctrl+s")
        theirs = wait_for("the second program's list", lambda: self.read(path) if b"R\0y\0e" in self.read(path) else None)

        self.use(0)
        self.add("Oats")
        self.xdotool("key", "ctrl+s")
        wait_for("the question", lambda: self.places("Another program has changed the file.", 0))
        self.picture("changed-file")
        self.xdotool("sleep", 0.6, "key", "Return")
        wait_for("the question for another name", lambda: self.has_title("Save As"))
        self.xdotool("key", "Return")
        wait_for("the other name", lambda: self.has_title("spring 2"))
        self.assertEqual(self.read(path), theirs)
        self.assertIn(b"O\0a\0t\0s", self.read(os.path.join(self.folder, "spring 2.stock")))

    @staticmethod
    def read(path):
        return pathlib.Path(path).read_bytes()


class Exhibits(TwoPrograms):
    program_name = "gallery"
    title = "Gallery"


class Rows(Exhibits):
    arguments = ["--show", "Grid: tree and dragged rows"]

    def test_each_row_is_in_one_place(self):
        other = self.place("Cork", 1)
        self.drag(self.place("Bergen", 0), other, "key", "Escape")
        self.expect_count("Bergen", 2, 2)
        self.drag(self.place("Bergen", 0), other)
        self.expect_count("Bergen", 1, 3)
        self.drag(self.place("Delft", 0), other, "keydown", "ctrl", "sleep", 0.1, "mousemove", other[0] + 5, other[1] + 18,
                  "sleep", 0.2)
        self.xdotool("keyup", "ctrl")
        self.expect_count("Delft", 2, 3)

        # The other window is in front, over our own grid.
        window = self.both[1][1]
        subprocess.run(["wmctrl", "-i", "-r", window, "-b", "add,above"], check=True)
        ours = self.place("Aarhus", 0)
        self.xdotool("windowmove", "--sync", window, ours[0] - 60, 30)
        start, theirs = self.places("Letters", 0)[0], self.places("Letters", 1)
        self.drag(start, (ours[0] - 20, ours[1]))  # into a list that takes no rows
        self.drag(start, self.places("Plans", 1)[1])
        wait_for("the row", lambda: len(self.places("Letters", 1)) == len(theirs) + 1)
        self.assertEqual(len(self.places("Aarhus", 0)), 2)

        # It ends with something above it.
        count = len(self.places("Plans", 0))
        program, _ = self.both[1]
        self.select(self.places("Plans", 0)[1])
        self.xdotool("mousedown", 1)
        self.xdotool("mousemove", *self.places("Plans", 1)[1], "sleep", 0.3, "mousemove_relative", 3, 3, "sleep", 0.3)
        self.end(1)
        self.xdotool("mouseup", 1)
        self.assertEqual(len(self.places("Plans", 0)), count)


class HangingReceiver(Exhibits):
    arguments = Rows.arguments
    display_size = "3300x760"
    programs = 3

    def drop_on_hanging(self):
        start, target = self.place("Delft", 0), self.place("Cork", 1)
        self.select(start)
        self.xdotool("mousedown", 1, "sleep", 0.1, "mousemove", *target, "sleep", 0.3, "mousemove_relative", 3, 3,
                     "sleep", 0.3)
        self.both[1][0].send_signal(signal.SIGSTOP)
        self.xdotool("mouseup", 1, "sleep", 0.3)

    def test_escape_ends_the_wait(self):
        self.drop_on_hanging()
        self.xdotool("windowactivate", "--sync", self.both[0][1], "key", "Escape", "sleep", 0.5)
        self.both[1][0].send_signal(signal.SIGCONT)
        self.expect_count("Delft", 2, 3, 2)

    def test_nothing_else_is_taken_meanwhile(self):
        ours, third = self.place("Cork", 0), self.place("Bergen", 2)
        self.drop_on_hanging()
        self.drag(third, ours)
        self.end(1)
        self.expect_count("Delft", 2, 0, 2)
        self.expect_count("Bergen", 2, 0, 2)


class Appointments(Exhibits):
    arguments = ["--show", "Planner: day"]

    def test_what_is_refused_stays(self):
        lunch = self.place("Omar", 0)
        there = lunch[0] + self.width, lunch[1] - 70
        self.xdotool("mousemove", *self.place("The owner refuses", 1), "click", 1)
        self.drag(lunch, there)
        wait_for("the owner's answer", lambda: self.places("Refused: ", 1))
        self.assertFalse(self.places("Removed: ", 0))
        self.xdotool("mousemove", *self.place("The owner refuses", 1), "click", 1)
        self.drag(lunch, there)
        wait_for("the lunch to go", lambda: self.places("Removed: ", 0))


if __name__ == "__main__":
    unittest.main()
