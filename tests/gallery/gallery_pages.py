"""The gallery as people use it: page by page, by keys and mouse."""

import pathlib
import sys

import pyatspi

sys.path.append(str(pathlib.Path(__file__).parents[1] / "support"))
from trial import Trial, wait_for  # noqa: E402


class GalleryPages(Trial):
    program_name = "gallery"
    title = "Gallery"
    program = None

    def setUp(self):
        """One program serves all tests, as long as none leaves a window open."""
        if not self.program:
            super().setUp()
            type(self).program, type(self).socket = self.program, self.socket

    def tearDown(self):
        if any(not window.parent and window.text != self.title and "visible" in window.styles and
               window.kind != "tooltips_class32" for window in self.windows()):
            super().tearDown()
            type(self).program = None

    @classmethod
    def tearDownClass(cls):
        if cls.program:
            cls.program.terminate()
            cls.program.wait()

    def key(self, *keys):
        self.xdotool("key", *keys)

    def show(self, page):
        cell = self.accessible(page, "table cell")
        cell.queryAction().doAction(0)  # brings it into view
        wait_for("the page", lambda: self.find(text=page))
        self.click_on(cell)
        self.page = self.accessible(page, "filler")

    def item(self, name, role=None):
        return self.accessible(name, role, self.page)

    def expect(self, item, state, is_set=True):
        wait_for(f"{item.name} to be{'' if is_set else ' no longer'} {pyatspi.stateToString(state)}",
                 lambda: item.getState().contains(state) == is_set)

    def expect_focus(self, item):
        self.expect(item, pyatspi.STATE_FOCUSED)

    def expect_text(self, item, text):
        wait_for(f"the text {text!r}", lambda: item.queryText().getText(0, -1) == text)

    def middle_of(self, item):
        place = item.queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
        return place.x + place.width // 2, place.y + place.height // 2

    def click_on(self, item):
        self.xdotool("mousemove", *self.middle_of(item), "click", 1)

    def top_window(self, text):
        return next((window for window in self.windows()
                     if window.text == text and not window.parent and "visible" in window.styles), None)

    def open(self, name):
        self.show("Dialogs and frames")
        self.click_on(self.item(name))
        wait_for("the window " + name, lambda: self.top_window(name))
        wait_for("the window manager to give the keyboard",
                 lambda: name in self.xdotool("getactivewindow", "getwindowname"))
        self.picture(name)

    def expect_closed(self, name):
        wait_for("the end of " + name, lambda: not self.top_window(name))
