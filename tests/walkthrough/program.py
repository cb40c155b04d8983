"""The application as its users have it: seen through the accessibility bus, used with mouse and keys."""

import os
import subprocess

import pyatspi

from virtual_display import output, wait_for

PRODUCT = "Varnitek SQL Backup Zedaduvo"
WIZARD = "SQL Backup Zedaduvo"
# What may hold thousands of items is only looked through on purpose.
CONTAINERS = (pyatspi.ROLE_TREE, pyatspi.ROLE_LIST)


def is_in_state(node, state):
    return node.getState().contains(state)


def is_enabled(node):
    return is_in_state(node, pyatspi.STATE_ENABLED)


def is_checked(node):
    return is_in_state(node, pyatspi.STATE_CHECKED)


def is_shown(node):
    return is_in_state(node, pyatspi.STATE_SHOWING)


def text_of(node):
    text = node.queryText()
    return text.getText(0, text.characterCount)


class Program:
    def __init__(self, binary, folder, pictures, *arguments):
        self.pictures = pictures
        self.last_click = None
        self.process = subprocess.Popen([binary, *arguments], cwd=folder)
        self.application = wait_for("the program on the accessibility bus", self.on_the_bus)
        # Answers kept on this side would tell of windows as they were.
        self.application.set_cache_mask(0)

    def on_the_bus(self):
        desktop = pyatspi.Registry.getDesktop(0)
        desktop.clear_cache()
        return next((program for program in desktop
                     if program and program.get_process_id() == self.process.pid), None)

    # What is there.

    def windows(self):
        return [window for window in self.application if window and is_shown(window)]

    def window(self, title):
        return next((window for window in self.windows() if window.name == title), None)

    def wait_for_window(self, title):
        return wait_for(f'the window "{title}"', lambda: self.window(title))

    def search(self, node, role=None, name=None):
        """All that is shown below `node`, in the order of the screen's reader."""
        for child in node:
            if not child or not is_shown(child):
                continue
            if (role is None or child.getRole() == role) and (name is None or child.name == name):
                yield child
            if child.getRole() not in CONTAINERS:
                yield from self.search(child, role, name)

    def find(self, window, role, name=None):
        node = wait_for(f'"{name}" in "{window.name}"', lambda: next(self.search(window, role, name), None))
        return node

    def button(self, window, name):
        return self.find(window, pyatspi.ROLE_PUSH_BUTTON, name)

    def picture(self, name):
        subprocess.run(["import", "-window", "root", os.path.join(self.pictures, name + ".png")], check=True)

    # What the user does.

    def click(self, node, button=1):
        place = node.queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
        x, y = place.x + place.width // 2, place.y + place.height // 2
        # Two clicks at one place may count as a double click.
        x += 5 if self.last_click == (x, y) else 0
        self.last_click = x, y
        output("xdotool", "mousemove", x, y, "click", button)

    def press(self, window, name):
        self.click(self.button(window, name))

    @staticmethod
    def key(*keys):
        output("xdotool", "key", *keys)

    def focus(self, field):
        self.click(field)
        # The program knows at once where its keys go; the window manager takes its time to send them there.
        wait_for("the keyboard", lambda: is_in_state(field, pyatspi.STATE_FOCUSED) and
                 is_in_state(field, pyatspi.STATE_ACTIVE))

    def fill(self, field, text):
        """Types over what the field holds."""
        self.focus(field)
        self.key("ctrl+a", "BackSpace")
        output("xdotool", "type", "--delay", 1, text)
        wait_for("the typed text", lambda: text_of(field) == text)

    def message(self, text, answer="OK", picture=None):
        """Waits for a message with exactly this text, or one that fits a pattern, and answers it."""
        is_wanted = text.search if hasattr(text, "search") else text.__eq__

        def shown():
            for window in self.windows():
                if window.getRole() == pyatspi.ROLE_DIALOG and window.name == PRODUCT:
                    for label in self.search(window, pyatspi.ROLE_LABEL):
                        if is_wanted(label.name):
                            return window, label.name
            return None
        box, full_text = wait_for(f'the message "{text}"', shown)
        if picture:
            self.picture(picture)
        self.press(box, answer)
        wait_for("the end of the message", lambda: shown() is None)
        return full_text
