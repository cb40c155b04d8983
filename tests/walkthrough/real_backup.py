#!/usr/bin/python3
"""Opens every table, view, procedure, function and trigger of a server's own backup once.

Usage: dbus-run-session -- real_backup.py FOLDER-WITH-PROGRAMS FOLDER-FOR-PICTURES FOLDER-WITH-KNOWN-BACKUPS
Exit status 77 when the backup is not there.
"""

import json
import pathlib
import sys

from walkthrough import Session, run

KNOWN = pathlib.Path(sys.argv[3])
NAME = "pubs-2012"
CATEGORIES = {"view": "Views", "procedure": "Stored Procedures", "function": "Functions", "trigger": "Triggers"}


def open_backup(session: Session):
    (session.backups / "real.bak").symlink_to(KNOWN / "backups" / f"{NAME}.bak")
    session.type_path("real.bak")
    session.next()
    session.choose_sets(session.sets()[-1].name)
    session.next()
    session.program.press(session.wizard, "Finish")
    session.wait_until_idle()
    session.expand(session.items()[1][0])


def open_category(session, name, count):
    category = f"{name}({count})"
    session.expand(category)
    names = session.below(category)
    assert len(names) == count
    return names


def show_everything(session):
    known = json.loads((KNOWN / "expected" / f"{NAME}.json").read_text(encoding="utf-8"))["databases"][-1]
    rows = {table["name"]: table["rows"] for table in known["tables"] if not table["name"].endswith(".dtproperties")}
    for name in open_category(session, "Tables", len(rows)):
        session.show(name)
        shown = min(rows[name], 500)
        session.expect_rows(f"{shown} ({min(shown, 1)} - {shown}) Records, Page 1")
    session.program.picture("real-table")
    for kind, category in CATEGORIES.items():
        for name in open_category(session, category, len(known["objects"].get(kind, []))):
            session.show(name)
            script = session.script()
            assert "CREATE" in script.upper() and name.split(".", 1)[1].lower() in script.lower(), (name, script[:200])
    session.program.picture("real-script")


if __name__ == "__main__":
    if not (KNOWN / "backups" / f"{NAME}.bak").is_file():
        print("The backup is not here.")
        sys.exit(77)
    run([open_backup, show_everything])
