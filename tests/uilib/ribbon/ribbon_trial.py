#!/usr/bin/python3
"""Works the gallery's drawing program by its ribbon, with a real keyboard, mouse and screen reader.

Usage: dbus-run-session -- ribbon_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import pathlib
import re
import sys
import unittest

ROOT = pathlib.Path(__file__).parents[3]
sys.path.append(str(ROOT / "tests/support"))
from trial import ScreenReader as Listener, Trial, color_at, wait_for  # noqa: E402

IDS = {"CLEAR": 0xE120, "COPY": 0xE122, "CUT": 0xE123, "PASTE": 0xE125, "SELECT_ALL": 0xE12A, "UNDO": 0xE12B,
       "SAVE": 0xE103, "REDO": 0xE12C}
IDS |= {name: int(number) for name, number in re.findall(
    r"#define ID_SKETCH_(\w+) (\d+)", (ROOT / "tools/gallery/exhibits/ribbon/resource.h").read_text())}

# What is typed behind Alt, and the command that it leads to. Before each, a shape is chosen.
KEY_TIPS = {
    "h c": "COPY", "h d": "DUPLICATE", "h 1": "BOLD", "h 2": "ITALIC", "h 3": "UNDERLINE",
    "h a l": "TEXT_LEFT", "h a c": "TEXT_CENTER", "h a r": "TEXT_RIGHT", "h f c Down Return": "TEXT_COLOR",
    "h l Return": "STYLES", "h g l": "ALIGN_LEFT", "h g c": "ALIGN_CENTER", "h g r": "ALIGN_RIGHT",
    "h g t": "ALIGN_TOP", "h g m": "ALIGN_MIDDLE", "h g b": "ALIGN_BOTTOM", "h t f": "FRONT", "h t b": "BACK",
    "h t s 2 0 Return": "TEXT_SIZE", "h t x a Return": "TEXT", "h y": "TIDY",
    "i h Return": "SHAPES", "i x": "TEXT_BOX", "i c Down Return": "PAGE_COLOR", "i p": "SAMPLE",
    "v n": "NO_GRID", "v d": "DOTS", "v l": "LINES", "v s": "SNAP", "v r": "RULERS", "v w": "ZOOM_FIT",
    "v m 9 0 Return": "ZOOM", "v a": "ZOOM_ACTUAL",
    "o f Down Return": "FILL", "o o Down Return": "OUTLINE", "o w 4 Return": "OUTLINE_WIDTH", "o m Return": "FORMS",
    "o l 9 Return": "LEFT", "o t 9 Return": "TOP", "o d 9 0 Return": "WIDTH", "o h 9 0 Return": "HEIGHT",
    "h x": "CUT", "h v p": "PASTE", "h e": "CLEAR", "1": "SAVE",
}


class RibbonTrial(Trial):
    program_name = "gallery"
    arguments = ["--show", "Ribbon: a drawing program", "--look", "2007 blue"]
    title = "Sketch"

    def setUp(self):
        super().setUp()
        self.come_to_front()
        # The window manager gives the keyboard before the program knows of it.
        wait_for("the first key", self.has_heard_alt)
        self.type("Escape")

    def come_to_front(self):
        pass

    def has_heard_alt(self):
        self.type("Alt_L")
        return any(0 < window.width < 80 for window in self.windows() if not window.parent)

    def last_command(self):
        """Its number in the row of commands, and its id."""
        texts = (re.fullmatch(r"Command (\d+): (\d+)", window.text) for window in self.windows())
        return next(((int(text[1]), int(text[2])) for text in texts if text), (0, 0))

    def expect(self, count, name, how):
        wait_for(f"{name} by {how}", lambda: self.last_command() == (count, IDS[name]))

    def type(self, *keys):
        for key in keys:
            self.xdotool("key", key, "sleep", 0.05)

    def choose_all(self):
        self.type("Alt_L", "h", "s", "a")

    def edit(self):
        """The box with the text of the chosen shape."""
        return wait_for("the edit", lambda: next(
            (window for window in self.windows() if window.id == str(IDS["TEXT"]) and window.width > 20), None))

    def page(self):
        """What the shapes are drawn on. It is called like the last command."""
        return next(window for window in self.windows() if window.id == str(0xE900))

    def place_of(self, name, role="push button"):
        import pyatspi
        place = self.accessible(name, role).queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
        return place.x + place.width // 2, place.y + place.height // 2

    def click_on(self, name, role="push button"):
        self.xdotool("mousemove", *self.place_of(name, role), "click", 1)


class Keyboard(RibbonTrial):
    def test_key_tips_lead_to_every_command(self):
        count = 0
        for keys, name in KEY_TIPS.items():
            self.choose_all()
            self.expect(count + 1, "SELECT_ALL", "key tips")
            self.type("Alt_L", *keys.split())
            self.expect(count + 2, name, keys)
            count += 2
            if name == "SAVE":
                self.type("Escape")  # it asks for a name

    def test_arrows_lead_through_the_tabs_and_panels(self):
        self.type("Alt_L", "Down", "Tab", "Return")
        self.expect(1, "CUT", "Tab")
        self.type("Alt_L", "Right", "Right", "Down", "Return")
        self.expect(2, "NO_GRID", "arrows")
        self.type("Alt_L", "Escape", "Delete")


class Edits(RibbonTrial):
    def test_each_way_out_sends_one_command(self):
        ways = {
            "Return": lambda: self.type("Return"),
            "Escape": lambda: self.type("Escape"),
            "a click on the page": lambda: self.xdotool("mousemove", 500, 600, "click", 1),
            "a click on another edit": lambda: self.xdotool("mousemove_relative", 80, 0, "click", 1),
        }
        for count, (how, leave) in enumerate(ways.items(), 1):
            self.click(self.edit())
            self.type("x")
            leave()
            self.expect(count, "TEXT", how)
            self.xdotool("sleep", 0.3)
            self.assertEqual(self.last_command()[0], count, how)


    def test_what_is_typed_belongs_to_the_shape_that_was_chosen_then(self):
        page = self.page()
        others = ((page.x + page.width * x // 8, page.y + page.height * y // 8) for y in (2, 4, 6) for x in range(1, 8))
        chosen = self.edit().text

        def choose(place):
            self.xdotool("mousemove", *place, "click", 1)
            return self.edit().text
        places = {choose(place): place for place in others}
        first, second = [text for text in places if text and text != chosen][:2]
        choose(places[first])
        self.click(self.edit())
        self.type("k", "i", "t", "c", "h", "e", "n")
        self.assertEqual(choose(places[second]), second)
        self.assertEqual(choose(places[first]), "kitchen")


class Mouse(RibbonTrial):
    def frame(self):
        return self.find(text=self.title, parent=None)

    def ribbon(self):
        return next(window for window in self.windows()
                    if "ControlBar" in window.kind and window.parent and window.parent.text == self.title)

    def drag_frame(self, start, distance, has_arrived):
        self.xdotool("mousemove", *start, "mousedown", 1)
        self.windows()  # The program answers when it has done everything else. Now the window manager has been asked.
        x, y = start[0] + distance[0], start[1] + distance[1]

        def follows():
            # It takes over when it gets to it, and sees only the moves from then on.
            self.xdotool("mousemove", x + 1, y, "mousemove", x, y)
            return has_arrived()
        wait_for("the frame to follow the mouse", follows)
        self.xdotool("mouseup", 1)

    def test_the_ribbon_is_the_caption_of_its_frame(self):
        before = self.frame()
        self.double_click(before.x + before.width // 2, before.y + 15)
        wait_for("it maximized", lambda: "maximized" in self.frame().styles and self.frame().width > before.width)
        self.double_click(before.x + before.width // 2, 10)
        wait_for("its former size", lambda: self.frame().width == before.width)
        self.drag_frame((before.x + before.width // 2, before.y + 15), (60, 40),
                        lambda: (self.frame().x, self.frame().y) == (before.x + 60, before.y + 40))

    def test_a_narrow_ribbon_keeps_its_commands(self):
        frame = self.frame()
        self.drag_frame((frame.x + frame.width - 2, frame.y + 300), (-500, 0),
                        lambda: self.ribbon().width < frame.width - 450)
        self.click_on("Editing")
        select_all = self.place_of("Select All")
        self.picture("narrow ribbon")
        self.xdotool("mousemove", *select_all, "click", 1)
        self.expect(1, "SELECT_ALL", "the panel's popup")

    def test_a_minimized_ribbon_opens_for_one_command(self):
        height = self.ribbon().height
        self.double_click(*self.place_of("Home", "page tab"))
        wait_for("only the tabs", lambda: self.ribbon().height < height / 2)
        self.click_on("Insert", "page tab")
        text_box = self.place_of("Text Box")
        self.picture("minimized ribbon")
        self.xdotool("mousemove", *text_box, "click", 1)
        self.expect(1, "TEXT_BOX", "the tab's popup")
        self.assertLess(self.ribbon().height, height / 2)


class DoubleSize(RibbonTrial):
    arguments = RibbonTrial.arguments + ["--scale", "200"]
    display_size = "2200x1600"

    def test_keys_clicks_edits_and_galleries(self):
        self.type("Alt_L", "h", "2")
        self.expect(1, "ITALIC", "a key tip")
        self.type("Alt_L", "Down", "Tab", "Return")
        self.expect(2, "CUT", "arrows")
        self.choose_all()
        self.expect(3, "SELECT_ALL", "key tips")
        self.click_on("Copy")
        self.expect(4, "COPY", "a click")
        self.click(self.edit())
        self.type("x", "Return")
        self.expect(5, "TEXT", "typing")
        self.type("Alt_L", "h", "l")
        gallery = wait_for("the gallery", lambda: next(
            (window for window in self.windows() if not window.parent and 200 < window.width < 900), None))
        self.picture("gallery at double size")
        self.xdotool("mousemove", gallery.x + gallery.width // 4, gallery.y + gallery.height // 2, "click", 1)
        self.expect(6, "STYLES", "a click in the gallery")


class SearchBox(RibbonTrial):
    def test_the_menu_keeps_its_colors(self):
        self.type("Alt_L", "f")
        menu = wait_for("the menu", lambda: next(
            (window for window in self.windows() if not window.parent and 300 < window.width < 900), None))
        ground = menu.x + menu.width * 3 // 4, menu.y + menu.height // 2
        before = color_at(*ground)
        self.xdotool("mousemove", menu.x + 40, menu.y + menu.height - 15, "click", 1)
        self.type("a", "l", "Escape")
        self.windows()  # it answers when it has done everything else
        wait_for("the former color", lambda: color_at(*ground) == before)
        self.picture("menu after a search")


class GuestTab(RibbonTrial):
    """A tab that the program takes away while its commands are open."""
    arguments = ["--show", "Workbench with a ribbon", "--look", "2007 blue"]
    title = ""  # it comes up slowly, and the gallery's own window may be in front of it

    def come_to_front(self):
        self.xdotool("search", "--sync", "--onlyvisible", "--name", "Workbench$", "windowactivate", "--sync")

    def diaries(self):
        return sum(window.text.startswith("Diary") for window in self.windows())

    def popups(self):
        return [window for window in self.windows()
                if not window.parent and "popup" in window.styles and "visible" in window.styles and window.width > 80]

    def tabs(self):
        return [tab.name for tab in self.accessible("Home", "page tab").parent]

    def test_its_popups_go_with_it(self):
        beside = self.accessible("View", "page tab").queryComponent().getExtents(0)
        self.double_click(*self.place_of("Home", "page tab"))  # now each tab opens as a popup
        for how, open_menu in {
            "keys": lambda: self.type("Alt_L", "g", "m"),
            "a click": lambda: self.xdotool("mousemove", beside.x + beside.width + 20, beside.y + 10, "click", 1),
        }.items():
            self.type("Alt_L", "v", "f")
            wait_for("the tab", lambda: "Guest" in self.tabs())
            open_menu()
            wait_for("the commands by " + how, self.popups)
            self.picture("guest tab by " + how)
            wait_for("them to go", lambda: not self.popups())
            self.assertEqual(self.tabs(), ["Home", "View"])

        self.type("Escape", "Escape")
        count = self.diaries()
        self.type("Alt_L", "h", "d")
        wait_for("a command to work as before", lambda: self.diaries() > count)


class ScreenReader(RibbonTrial):
    def test_it_finds_tabs_groups_and_buttons(self):
        for name, role in (("Home", "page tab"), ("Clipboard", "tool bar"), ("Cut", "push button")):
            self.accessible(name, role)
        insert = self.accessible("Insert", "page tab")
        insert.queryAction().doAction(0)
        self.accessible("Text Box", "push button")

    def test_it_hears_where_the_keys_lead(self):
        reader = Listener()
        self.addCleanup(reader.stop)
        on_the_bar = [("Alt_L", "Home"), ("Down", "Paste"), ("Tab", "Cut"), ("Up", "Home"), ("Escape", "")]
        in_a_menu = [("Alt_L", "Home"), ("h", ""), ("g", "Align Left"), ("Down", "Align Center")]
        for key, name in on_the_bar + in_a_menu:
            reader.forget()
            self.type(key)
            wait_for(f"{name!r} after {key}", lambda: not name or reader.says(name))


if __name__ == "__main__":
    unittest.main()
