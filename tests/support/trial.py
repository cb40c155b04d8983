"""Drives one of the system's programs on a virtual X display: real mouse and keys, and the accessibility bus.

Tests derive from Trial and run inside dbus-run-session. What the program shows is read from its inspection port.
"""

import os
import re
import subprocess
import sys
import unittest

from virtual_display import PATIENCE, double_click, output, start_display, wait_for

PROGRAMS = sys.argv.pop(1)
PICTURES = sys.argv.pop(1) if len(sys.argv) > 1 and not sys.argv[1].startswith("-") else None

LINE = re.compile(r'^(?P<indent> *)(?P<handle>0x\w+) (?P<kind>\S+)(?: id=(?P<id>-?\d+))? "(?P<text>.*)" '
                  r'\[(?P<styles>.*)\] (?P<x>-?\d+),(?P<y>-?\d+) (?P<width>\d+)x(?P<height>\d+)$')


def color_at(x, y):
    return output("import", "-window", "root", "-crop", f"1x1+{x}+{y}", "-depth", "8", "txt:-").split()[-2]


class Window:
    def __init__(self, match, parent):
        self.__dict__.update(match.groupdict())
        self.parent = parent
        self.x, self.y, self.width, self.height = (int(match[name]) for name in ("x", "y", "width", "height"))

    def center(self):
        return self.x + self.width // 2, self.y + self.height // 2


class ScreenReader:
    """Hears what gets the keyboard, what is selected or ticked and the values that change, as screen readers do: from
    the accessibility bus."""

    EVENTS = ("object:state-changed:focused", "object:state-changed:selected", "object:state-changed:checked",
              "object:text-changed:insert", "object:property-change:accessible-name")

    def __init__(self):
        import pyatspi
        from gi.repository import GLib
        self.context = GLib.MainContext.default()
        self.focused, self.selected, self.values, self.new_names = [], [], [], []
        self.ticks = []
        self.listener = self.hear
        pyatspi.Registry.registerEventListener(self.listener, *self.EVENTS)

    def hear(self, event):
        if event.type.major == "text-changed":
            self.values.append(event.any_data)
        elif event.type.minor == "checked":
            self.ticks.append((event.source.name, bool(event.detail1)))
        elif event.type.major == "property-change":
            self.new_names.append(event.source.name)
        elif event.detail1 and event.source:
            (self.focused if event.type.minor == "focused" else self.selected).append(event.source.name)

    def listen(self):
        while self.context.iteration(False):
            pass

    def forget(self):
        self.listen()
        self.focused.clear()
        self.selected.clear()
        self.values.clear()
        self.new_names.clear()
        self.ticks.clear()

    def says(self, name):
        """Whether this has the keyboard now, or has been selected."""
        self.listen()
        return self.focused[-1:] == [name] or name in self.selected

    def last_value(self):
        self.listen()
        return self.values[-1] if self.values else ""

    def stop(self):
        import pyatspi
        pyatspi.Registry.deregisterEventListener(self.listener, *self.EVENTS)


class Trial(unittest.TestCase):
    program_name = None
    arguments = []
    compositor = True
    display_size = "1280x800"
    title = None  # of the program's first window
    environment = {}  # more of it, for the program alone
    language = "C.UTF-8"  # of the dates that it shows

    @classmethod
    def setUpClass(cls):
        cls.folder = start_display(cls.addClassCleanup, cls.display_size, cls.compositor)

    def setUp(self):
        self.socket = os.path.join(self.folder, self.id())
        self.program = subprocess.Popen([os.path.join(PROGRAMS, self.program_name), *self.arguments],
                                        env={**os.environ, "LC_ALL": self.language,
                                             "ZEDADUVO_INSPECT": self.socket, **self.environment})
        wait_for("the window manager to give the keyboard", self.has_keyboard)

    def has_keyboard(self):
        # Asked of the display: for a moment the window manager still names the window of the program that ended before,
        # and this one may have got the same number.
        owner, *title = self.xdotool("getwindowfocus", "getwindowpid", "getwindowname").splitlines() or [None]
        if owner == str(self.program.pid) and self.title in "\n".join(title):
            return True
        # While the machine is busy, a window that the program has opened before may come to the front after it.
        self.xdotool("search", "--onlyvisible", "--name", self.title, "windowactivate")
        return False

    def tearDown(self):
        self.program.terminate()
        self.program.wait()

    double_click = staticmethod(double_click)

    @staticmethod
    def xdotool(*words):
        return output("xdotool", *words)

    def windows(self):
        answer = output(os.path.join(PROGRAMS, "windowview"), self.socket, "tree")
        windows, parents = [], []
        for match in filter(None, map(LINE.match, answer.splitlines())):
            depth = len(match["indent"]) // 2
            window = Window(match, parents[depth - 1] if depth else None)
            parents[depth:] = [window]
            windows.append(window)
        return windows

    def find(self, **wanted):
        return next((window for window in self.windows()
                     if all(getattr(window, name) == value for name, value in wanted.items())), None)

    def click(self, window):
        self.xdotool("mousemove", *window.center(), "click", 1)

    def picture(self, name):
        if PICTURES:
            subprocess.run(["import", "-window", "root", os.path.join(PICTURES, name + ".png")], check=True)

    def accessible(self, name, role=None, among=None):
        """The first of this name, and of this kind where it matters, on the accessibility bus."""
        import pyatspi
        from gi.repository import GLib
        pyatspi.Registry.getDesktop(0).set_cache_mask(pyatspi.Atspi.Cache.NONE)
        # Desktops have the same numbers for kinds, but not the same names.
        kind = role and getattr(pyatspi, "ROLE_" + role.upper().replace(" ", "_"))

        def search(node):
            for child in node:
                if child and child.name == name and kind in (None, child.getRole()):
                    return child
                found = child and search(child)
                if found:
                    return found
            return None

        def search_program():
            while GLib.MainContext.default().iteration(False):
                pass  # programs that came and went
            programs = [among] if among else [program for program in pyatspi.Registry.getDesktop(0)
                                              if program and program.get_process_id() == self.program.pid]
            return next(filter(None, map(search, programs)), None)
        return wait_for(f"{role or 'something'} called {name!r} on the accessibility bus", search_program)
