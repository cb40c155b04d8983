#!/usr/bin/python3
"""Picks at random what somebody wants to have from a server's own backup, gets it the natural way, by mouse or by keys,
and compares what was saved with the wish.

Usage: dbus-run-session -- wishes.py FOLDER-WITH-PROGRAMS FOLDER-FOR-PICTURES FOLDER-WITH-KNOWN-BACKUPS [COUNT [FIRST]]
The same number is always the same wish. Exit status 77 when the backups are not there.
"""

import copy
import json
import pathlib
import random
import sys
import time

import pyatspi
from walkthrough import BAK_PATH, WIZARD, Session, place_of, run
from check_backups import Comparison
from program import is_checked, is_in_state
from scriptreader import Scripts
from virtual_display import double_click, output, wait_for

KNOWN = pathlib.Path(sys.argv[3])
COUNT = int(sys.argv[4]) if len(sys.argv) > 4 else 3
FIRST = int(sys.argv[5]) if len(sys.argv) > 5 else 1
CATEGORIES = {"view": "Views", "procedure": "Stored Procedures", "function": "Functions", "trigger": "Triggers"}
# What a table can be saved without: its folder in the tree, and where the known contents have it.
PARTS = {"Primary Keys": "keys", "Table Defaults": "defaults", "Constraints": "checks"}
SEARCH_ENDS = 1.5  # seconds after the last letter typed into the tree


def known_backups():
    """Each file with the contents of its last set, if that can be opened."""
    for file in sorted((KNOWN / "expected").glob("*.json")):
        known = json.loads(file.read_text(encoding="utf-8"))
        if known.get("databases") and "refused" not in known and "refused" not in known["databases"][-1]:
            yield KNOWN / "backups" / known["files"][0], known["databases"][-1]


class Person:
    def __init__(self, session: Session, number):
        self.session, self.program, self.random = session, session.program, random.Random(number)
        self.steps = []

    def maybe(self, one_in=2):
        return self.random.randrange(one_in) == 0

    def key(self, *keys):
        self.steps.append("presses " + " ".join(keys))
        self.program.key(*keys)

    def confirm(self, window, button):
        self.key("Return") if self.maybe() else self.program.press(window, button)

    # In the tree.

    def scroll_to(self, find):
        """Answers the place of an item, or of a part of one, once the wheel has brought it into sight."""
        tree = place_of(self.session.tree)
        output("xdotool", "mousemove", tree.x + 60, tree.y + tree.height // 2)
        while True:
            place = place_of(find())
            middle = place.y + place.height // 2
            if tree.y + 4 <= middle <= tree.y + tree.height - 25:
                return place
            output("xdotool", "click", 4 if middle < tree.y + 4 else 5)
            wait_for("the wheel", lambda: place_of(find()).y != place.y)

    def click_at(self, x, place):
        output("xdotool", "mousemove", x, place.y + place.height // 2, "click", 1)

    def is_found_by_typing(self, name):
        if not name.isascii() or not self.maybe(3):
            return False
        tree = self.session.tree
        if not is_in_state(tree, pyatspi.STATE_FOCUSED):
            tree.queryComponent().grabFocus()
            self.session.expect_keyboard_in(tree)
        self.key("Home")
        self.steps.append("types " + name)
        output("xdotool", "type", "--delay", 5, name)
        time.sleep(SEARCH_ENDS)
        # Others may begin like it.
        return is_in_state(self.session.item(name), pyatspi.STATE_SELECTED)

    def click_box(self, find):
        place = self.scroll_to(lambda: find()[0])
        before = is_checked(find()[0])
        self.click_at(place.x + place.width // 2, place)
        wait_for("the check box", lambda: is_checked(find()[0]) != before)

    def toggle(self, name):
        before = self.session.is_ticked(name)
        self.steps.append("ticks or unticks " + name)
        if self.is_found_by_typing(name):
            self.key("space")
            wait_for("the check box", lambda: self.session.is_ticked(name) != before)
        else:
            self.click_box(lambda: self.session.item(name))

    def expand(self, name):
        def is_open():
            return is_in_state(self.session.item(name), pyatspi.STATE_EXPANDED)
        if is_open():
            return
        self.steps.append("opens " + name)
        if self.is_found_by_typing(name):
            self.key("Right")
        else:
            place = self.scroll_to(lambda: self.session.item(name))
            double_click(place.x + min(30, place.width // 2), place.y + place.height // 2)
        wait_for(f'"{name}" to open', is_open)

    def look_at(self, name, rows):
        self.steps.append("looks at " + name)
        place = self.scroll_to(lambda: self.session.item(name))
        self.click_at(place.x + min(40, place.width // 2), place)
        wait_for("the rows of " + name, lambda: self.session.pane.name.startswith(f"{min(rows, 500)} ("))
        self.session.wait_until_idle()

    def untick_part(self, table, part):
        """Answers whether there was anything to leave out."""
        self.expand(table)

        def folder():
            items = list(self.session.tree)
            start = next(place for place, item in enumerate(items) if item.name == table)
            return next(item for item in items[start + 1:] if item.name == part)
        if not is_checked(folder()[0]):
            return False
        self.steps.append(f"unticks {part} of {table}")
        self.click_box(folder)
        return True

    # The way to what is wanted.

    def open(self, backup):
        session, program = self.session, self.program
        self.steps.append(f"opens {backup.name}")
        if not program.window(WIZARD):
            self.random.choice([lambda: self.key("ctrl+o"), lambda: self.key("alt+f", "a")])()
        program.fill(program.find(session.wizard, pyatspi.ROLE_TEXT, BAK_PATH), str(backup))
        self.confirm(session.wizard, "Next >")
        newest = wait_for("the sets", session.sets)[-1]
        program.click(newest)
        wait_for("the selected set", lambda: is_in_state(newest, pyatspi.STATE_SELECTED))
        self.confirm(session.wizard, "Next >")
        wait_for("the last page", lambda: any(program.search(session.wizard, pyatspi.ROLE_TEXT, "Source Summary:")))
        self.confirm(session.wizard, "Finish")
        session.wait_until_idle()

    def choose_tables(self, known):
        """Leaves in the known contents what will be wanted of them."""
        session = self.session
        rows = {table["name"]: table["rows"] for table in known["tables"]}
        category = next(name for name, _ in session.items() if name.startswith("Tables("))
        self.expand(category)
        names = session.below(category)
        wanted = names if self.maybe(4) else self.random.sample(names, self.random.randint(1, min(4, len(names))))
        if wanted is names and self.maybe():
            self.toggle(category)
        else:
            for name in wanted:
                if self.maybe(5):
                    self.look_at(name, rows[name])
                self.toggle(name)
        part = self.random.choice([None, None, *PARTS])
        without = {name for name in wanted[:4] if part and self.untick_part(name, part)}
        known["tables"] = [table for table in known["tables"] if table["name"] in wanted]
        if without:
            known[PARTS[part]] = [entry for entry in known[PARTS[part]] if entry["table"] not in without or
                                  (part == "Primary Keys" and entry["kind"] != "primary")]

    def choose_objects(self, known):
        objects = {}
        for kind, title in CATEGORIES.items():
            if known["objects"].get(kind) and self.maybe(4):
                self.toggle(next(name for name, _ in self.session.items() if name.startswith(title + "(")))
                objects[kind] = known["objects"][kind]
        known["objects"] = objects

    def expect_success(self):
        result = self.session.result()
        assert result == ["Saving Completed..."], result

    def save(self):
        """Answers what a server has of it."""
        session, program = self.session, self.program
        if self.maybe(3):
            self.steps.append("saves to a server")
            server = session.new_server()
            session.save_to(server)
            self.expect_success()
            return server.database()
        before = set(session.output.iterdir())
        self.random.choice([lambda: self.key("ctrl+s"), lambda: self.key("alt+f", "s")])()
        session.choose_target("Batch File")
        program.fill(session.field("Saving Folder"), str(session.output))
        self.confirm(session.saving_mode, "OK")
        self.expect_success()
        folder, = set(session.output.iterdir()) - before
        return Scripts(folder)

    def fulfil(self):
        backup, contents = self.random.choice(list(known_backups()))
        known = copy.deepcopy(contents)
        self.open(backup)
        self.session.expand(self.session.items()[1][0])
        self.choose_tables(known)
        self.choose_objects(known)
        return Comparison(self.session.programs / "bakdump", backup, known, self.save()).run()


def wishes(session):
    missed = 0
    for number in range(FIRST, FIRST + COUNT):
        person = Person(session, number)
        try:
            differences = person.fulfil()
        except BaseException:
            print(f"wish {number}:", *person.steps, sep="\n  ", flush=True)
            raise
        if differences:
            missed += 1
            print(f"wish {number}:", *person.steps, "But:", *differences[:12], sep="\n  ", flush=True)
    assert missed == 0, f"{missed} of {COUNT} wishes were missed"


if __name__ == "__main__":
    if not (KNOWN / "expected").is_dir():
        print("The backups are not here.")
        sys.exit(77)
    run([wishes])
