#!/usr/bin/python3
"""Keeps a diary with real mouse and keys. The planner's owner tells what it was asked; the clipboard, what is there.

Usage: dbus-run-session -- planner_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import datetime
import pathlib
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import ScreenReader, Trial, wait_for  # noqa: E402
from virtual_display import clipboard, put_on_clipboard  # noqa: E402

ROW = 18
FIRST_HOUR = 6
MONDAY = datetime.date.today() - datetime.timedelta(datetime.date.today().weekday())


def day(number):
    """As the planner writes the day so many days after Monday."""
    date = MONDAY + datetime.timedelta(number)
    return f"{date:%b} {date.day}"


class PlannerTrial(Trial):
    program_name = "gallery"
    title = "Gallery"

    def planners(self):
        return [window for window in self.windows() if window.kind.startswith("ZAVUPlannerManagerCtrl")]

    def expect(self, *parts, index=-1):
        """That an owner was asked this last."""
        def report():
            return [window.text for window in self.windows() if window.kind == "Static"][index]
        try:
            wait_for(str(parts), lambda: all(part in report() for part in parts))
        except AssertionError as vain:
            self.picture("vain")
            raise AssertionError(f"{vain}; the owner says {report()!r}") from None

    def click_at(self, place):
        self.xdotool("mousemove", *place, "sleep", 0.1, "click", 1)

    def drag(self, start, end, key=None):
        middle = (start[0] + end[0]) // 2, (start[1] + end[1]) // 2
        self.xdotool("mousemove", *start, "sleep", 0.1, "mousedown", 1, "sleep", 0.1, "mousemove", *middle, "sleep", 0.1,
                     "mousemove", end[0] + 1, end[1], *(["keydown", key] if key else []), "sleep", 0.1,
                     "mousemove", *end, "sleep", 0.2)
        self.picture(self.id().split(".", 1)[1] + " drag")
        self.xdotool("mouseup", 1, "sleep", 0.2, *(["keyup", key] if key else []))

    def enter_by_keys(self):
        import pyatspi
        before = self.accessible("Disabled")
        before.queryComponent().grabFocus()
        wait_for("the keyboard", lambda: before.getState().contains(pyatspi.STATE_FOCUSED))
        self.xdotool("key", "Tab")

    def tab_to(self, text):
        """Selects the appointment by keys."""
        def is_next():
            put_on_clipboard("nothing")
            self.xdotool("key", "Tab", "ctrl+c")
            return wait_for("a copy", lambda: (copied := clipboard()) != "nothing" and copied) == text
        wait_for(text, is_next)

    def type_over(self, text):
        wait_for("the edit box", lambda: self.find(kind="Edit", id="2"))
        self.xdotool("key", "ctrl+a")
        self.xdotool("type", text)
        self.xdotool("key", "Return")
        wait_for("the edit box to close", lambda: not self.find(kind="Edit", id="2"))

    def expect_at(self, place, text):
        """That an appointment is there; it is selected afterwards."""
        def copy():
            put_on_clipboard("nothing")
            self.click_at(self.free)  # a click on a selected one would edit it
            self.click_at(place)
            self.xdotool("key", "ctrl+c", "sleep", 0.1)
            return clipboard() == text
        wait_for(f"{text} at {place}", copy)


class HoursTrial(PlannerTrial):
    """Days with rows of half an hour."""

    arguments = ["--show", "Planner: day"]

    def setUp(self):
        super().setUp()
        self.free = self.at(7)

    def at(self, hour, across=0.3, planner=0):
        """The middle of a row."""
        window = self.planners()[planner]
        rows = [bar for bar in self.windows() if bar.kind == "ScrollBar" and bar.id == "1"][planner].y
        return int(window.x + window.width * across), int(rows + (hour - FIRST_HOUR) * 2 * ROW + ROW // 2)

    def bottom_of(self, hour):
        return self.at(hour)[0], self.at(hour)[1] + ROW // 2 - 2


class DayTrial(HoursTrial):
    def test_by_mouse(self):
        self.double_click(*self.at(13))
        self.expect("Added: ", day(2), "1:00PM - 1:30PM")
        self.type_over("Walk")
        self.expect("Changed: ", "Subject Walk.")
        self.drag(self.at(13), self.at(17))
        self.expect("Changed: ", "5:00PM - 5:30PM", "Walk")
        self.drag(self.bottom_of(17), self.at(18))
        self.expect("Changed: ", "5:00PM - 6:30PM", "Walk")
        self.expect_at(self.at(17.5), "Walk")
        self.click_at(self.at(17.5))
        self.type_over("Run")
        self.expect("Changed: ", "5:00PM - 6:30PM", "Run")
        self.xdotool("key", "Delete")
        self.expect("Removed: ", "Run")
        self.picture("day")

    def test_by_keys(self):
        self.enter_by_keys()
        self.xdotool("key", *["Down"] * 7, "F2")
        self.expect("Added: ", day(2), "1:00PM - 1:30PM")
        self.type_over("Walk")
        self.xdotool("key", "ctrl+plus", "ctrl+plus", "ctrl+minus")
        self.expect("Changed: ", "1:00PM - 2:00PM", "Walk")
        self.xdotool("key", "ctrl+x")
        self.expect("Removed: ", "Walk")
        self.xdotool("key", *["Down"] * 8, "ctrl+v")
        self.expect("Added: ", "5:00PM - 6:00PM", "Walk")
        self.tab_to("Walk")
        self.xdotool("key", "F2")
        self.type_over("Run")
        self.expect("Changed: ", "5:00PM - 6:00PM", "Run")
        self.xdotool("key", "Delete")
        self.expect("Removed: ", "Run")

    def test_what_a_screen_reader_hears(self):
        import pyatspi
        reader = ScreenReader()
        self.addCleanup(reader.stop)
        self.enter_by_keys()
        wait_for("the planner", lambda: reader.says("Calendar - Day View"))
        reader.forget()
        self.xdotool("key", "Down")
        wait_for("the next hour", lambda: "10:00AM - 10:30AM" in reader.last_value())
        self.tab_to("Lunch with Omar")
        wait_for("the appointment", lambda: reader.says("Appointment"))
        self.assertNotIn("Calendar - Day View", reader.focused)

        def appointment(subject):
            return next(child for child in self.accessible("Calendar - Day View")
                        if child.name == "Appointment" and f" Subject {subject}." in child.queryText().getText(0, -1))

        def has_keyboard(subject):
            return appointment(subject).getState().contains(pyatspi.STATE_FOCUSED)
        self.assertIn("12:00PM - 1:00PM. ", appointment("Lunch with Omar").queryText().getText(0, -1))
        self.assertTrue(has_keyboard("Lunch with Omar"))
        appointment("Dentist").queryComponent().grabFocus()
        wait_for("the reader's choice", lambda: has_keyboard("Dentist") and not has_keyboard("Lunch with Omar"))
        self.click_at(self.free)
        wait_for("the planner", lambda: reader.says("Calendar - Day View"))

    def test_an_owner_that_refuses(self):
        self.click(self.find(text="The owner refuses"))
        self.double_click(*self.at(13))
        self.expect("Refused: ", "1:00PM - 1:30PM")
        self.drag(self.at(12), self.at(17))
        self.expect("Refused: ", "5:00PM - 6:00PM", "Lunch with Omar")
        self.drag(self.bottom_of(12.5), self.at(13))
        self.expect("Refused: ", "12:00PM - 1:30PM", "Lunch with Omar")
        self.expect_at(self.at(12), "Lunch with Omar")
        self.click_at(self.at(12))
        self.type_over("Diet")
        self.expect("Refused: ", "Diet")
        self.xdotool("key", "Delete")
        self.expect("Refused: ", "Lunch with Omar")
        self.expect_at(self.at(12.5), "Lunch with Omar")
        self.picture("refused")


class CalendarTrial(HoursTrial):
    def day_at(self, row, column):
        """In the first month of the linked calendar."""
        calendar = next(window for window in self.windows() if window.kind.startswith("ZAVUCalendar"))
        return calendar.x + 30 + 17 * column, calendar.y + 43 + 15 * row

    def test_its_days_take_drops_and_are_shown(self):
        first = min(datetime.date.today(), MONDAY + datetime.timedelta(2)).replace(day=1)
        tuesday = first + datetime.timedelta(16 - first.isoweekday() % 7)
        self.drag(self.at(12), self.day_at(2, 2))
        self.expect("Changed: ", f"{tuesday:%b} {tuesday.day} ", "12:00PM - 1:00PM", "Lunch with Omar")
        self.accessible("Calendar")
        value = self.accessible("Calendar - Day View").queryText()
        wait_for("the planner to follow", lambda: value.getText(0, -1).startswith(f"{tuesday:%b} {tuesday.day} "))
        self.drag(self.day_at(2, 0), self.day_at(2, 6))
        self.accessible("Calendar - Week View")
        self.click_at(self.day_at(2, 3))
        self.accessible("Calendar - Day View")
        self.picture("calendar")


class ExchangeTrial(HoursTrial):
    """The second planner is mirrored. The first one shows Tuesday and Wednesday, it the days after."""

    arguments = ["--show", "Planners: exchange"]

    def test_drags_and_the_clipboard(self):
        self.drag(self.at(11, 0.2), self.at(15, 0.7, planner=1))
        self.expect("Removed: ", day(1), "Workshop with Northwind", index=-2)
        self.expect("Added: ", day(3), "3:00PM - 5:00PM", "Workshop with Northwind")
        self.expect_at(self.at(16, 0.7, planner=1), "Workshop with Northwind")

        self.drag(self.at(12, 0.8), self.at(18, 0.7, planner=1), key="ctrl")
        self.expect("Added: ", day(3), "6:00PM - 7:00PM", "Lunch with Omar")
        self.expect_at(self.at(12, 0.8), "Lunch with Omar")

        self.xdotool("key", "ctrl+x")
        self.expect("Removed: ", day(2), "Lunch with Omar", index=-2)
        self.click_at(self.at(8, 0.7, planner=1))
        self.xdotool("key", "ctrl+v")
        self.expect("Added: ", day(3), "8:00AM - 9:00AM", "Lunch with Omar")
        self.picture("exchange")


class WeeksTrial:
    """Days with lists of appointments."""

    def setUp(self):
        super().setUp()
        planner = self.planners()[0]
        self.area = planner.x + 1, planner.y + 1, planner.width - 18, planner.height - 2
        self.free = self.bottom_of(0)

    def entry(self, number, index, across=0.5):
        """The point so far across an entry of the day's list."""
        left, top, width, _ = self.cell(number)
        return int(left + across * width), top + ROW + 1 + index * (ROW + 2) + ROW // 2

    def bottom_of(self, number):
        left, top, width, height = self.cell(number)
        return left + width // 2, top + height - 8

    def test_by_mouse(self):
        self.double_click(*self.free)
        self.expect("Added: ", day(0))
        self.type_over("Walk")
        self.expect("Changed: ", "Subject Walk.")
        self.drag(self.entry(0, 0), self.bottom_of(3))
        self.expect("Changed: ", day(3), "Walk")
        edge = self.entry(3, 1, across=1)
        self.drag((edge[0] - 5, edge[1]), self.bottom_of(4))
        self.expect("Changed: ", day(3), day(4), "Walk")
        self.expect_at(self.entry(3, 1), "Walk")
        self.click_at(self.entry(3, 1))
        self.type_over("Run")
        self.expect("Changed: ", day(3), day(4), "Run")
        self.xdotool("key", "Delete")
        self.expect("Removed: ", "Run")
        self.picture(self.id().split(".", 1)[1])

    def test_by_keys(self):
        self.enter_by_keys()
        self.xdotool("key", "Up", "F2")
        self.expect("Added: ", day(self.above))
        self.type_over("Walk")
        self.xdotool("key", "ctrl+plus", "ctrl+plus", "ctrl+minus")
        self.expect("Changed: ", day(self.above), day(self.above + 1), "Walk")
        self.xdotool("key", "ctrl+x")
        self.expect("Removed: ", "Walk")
        self.xdotool("key", "Down", "ctrl+v")
        self.expect("Added: ", day(2), day(3), "Walk")
        self.tab_to("Walk")
        self.xdotool("key", "F2")
        self.type_over("Run")
        self.expect("Changed: ", day(2), "Run")
        self.xdotool("key", "Delete")
        self.expect("Removed: ", "Run")

    def test_an_owner_that_refuses(self):
        self.click(self.find(text="The owner refuses"))
        self.double_click(*self.free)
        self.expect("Refused: ", day(0))
        self.drag(self.entry(3, 1), self.bottom_of(0))
        self.expect("Refused: ", day(0), "Demo for Berglund")
        self.expect_at(self.entry(3, 1), "Demo for Berglund")
        self.xdotool("key", "Delete")
        self.expect("Refused: ", day(3), "Demo for Berglund")


class WeekTrial(WeeksTrial, PlannerTrial):
    arguments = ["--show", "Planner: week"]
    above = 1

    def cell(self, number):
        """Three days beside three; the weekend shares the last place."""
        left, top, width, height = self.area
        return left + number // 3 * width // 2, top + number % 3 * height // 3, width // 2, height // 3


class MonthTrial(WeeksTrial, PlannerTrial):
    arguments = ["--show", "Planner: month"]
    above = -5

    def cell(self, number):
        left, top, width, height = self.area
        wednesday = MONDAY + datetime.timedelta(2)
        first = wednesday.replace(day=1)
        row = min((MONDAY - first + datetime.timedelta(first.weekday())).days // 7, 4)
        height = (height - ROW) // 5
        return left + number * width // 6, top + ROW + row * height, width // 6, height


if __name__ == "__main__":
    unittest.main()
