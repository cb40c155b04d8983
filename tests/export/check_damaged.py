#!/usr/bin/env python3
"""Spoils copies of known backups, saves each as scripts, and loads these as a server would.

  check_damaged.py BAKDUMP FOLDER [COPIES [FIRST]]

A copy passes when no row, name or object stops the scripts, and the server refuses nothing of their tables and rows.
The same number always spoils the same backup in the same way. Exit status 77: the backups are not there.
"""
import concurrent.futures
import functools
import json
import os
import pathlib
import random
import re
import struct
import subprocess
import sys
import tempfile

import scriptserver

PAGE, SECTOR = 8192, 512
FLAGS, CHECKSUM_FLAG = 5, 2  # a byte of the page header, and its bit


def sectors(data):
    """Those in use on pages of tables, by the table that they belong to."""
    start = re.search(rb"\x01\x0f.{30}\0\0\0\0\x01\0", data, re.DOTALL).start()
    found = {}
    for at in range(start, len(data) - PAGE, PAGE):
        index, table, freeFrom, number = (struct.unpack_from(form, data, at + place)[0]
                                          for form, place in (("<H", 6), ("<I", 24), ("<H", 30), ("<I", 32)))
        if data[at] == 1 and data[at + 1] in (1, 2, 3, 4) and number % 8 == (at - start) // PAGE % 8:
            used = [*range(0, min(freeFrom, PAGE), SECTOR), PAGE - SECTOR]
            found.setdefault((index, table), []).extend(at + place for place in used)
    return start, found


def spoil(data, chance):
    """Flipped bits, or sectors that are zeroed or lie in each other's place: in the catalogue, or in rows."""
    start, byTable = sectors(data)
    isCatalogue = chance.random() < 0.5
    isSystem = lambda index, table: index < 256 and table < 100
    tables = [places for owner, places in sorted(byTable.items()) if isSystem(*owner) == isCatalogue] or \
        list(byTable.values())
    kind = chance.choice(("bits", "zeros", "misplaced"))
    # Databases can do without checksums. Then only what a page says tells that it is damaged.
    isUnguarded = chance.random() < 0.5
    for _ in range(chance.choice((1, 3, 10, 40))):
        sector, other = (chance.choice(chance.choice(tables)) for _ in range(2))
        if kind == "bits":
            data[sector + chance.randrange(SECTOR)] ^= 1 << chance.randrange(8)
        else:
            data[sector:sector + SECTOR] = data[other:other + SECTOR] if kind == "misplaced" else bytes(SECTOR)
        if isUnguarded:
            data[start + (sector - start) // PAGE * PAGE + FLAGS] &= ~CHECKSUM_FLAG
    return f"{kind} in {'catalogue' if isCatalogue else 'rows'}{', without checksums' if isUnguarded else ''}"


def check(bakdump, backups, number):
    """What was done, and what is wrong with the scripts: nothing, or a line each."""
    chance = random.Random(number)
    backup = chance.choice(backups)
    data = bytearray(backup.read_bytes())
    title = f"{number} {backup.stem}, {spoil(data, chance)}"
    with tempfile.TemporaryDirectory() as folder:
        copy = pathlib.Path(folder) / backup.name
        copy.write_bytes(data)
        saved = subprocess.run([bakdump, "save", "--advanced", folder, copy], capture_output=True, text=True,
                               errors="replace")
        if not saved.stdout.strip():
            isTold = saved.returncode == 1 and saved.stderr.startswith("bakdump: ")
            return title, [] if isTold else [f"exit status {saved.returncode}: {saved.stderr[-300:]}"]
        try:
            sessions, isWhole = scriptserver.load(scriptserver.Database(), pathlib.Path(saved.stdout.strip()))
        except Exception as error:  # what the judge doesn't know is a find, too
            return title, [f"{type(error).__name__}: {str(error)[:600]}"]
    wrong = [] if isWhole else ["stopped: " + "; ".join(sessions[-1].printed)]
    wrong += [f"{reason}: {batch!r}" for session in sessions for reason, batch in session.refused]
    return title, wrong


def main():
    bakdump, folder = sys.argv[1], pathlib.Path(sys.argv[2])
    count, first = (int(argument) for argument in (sys.argv[3:] + ["24", "1"][len(sys.argv) - 3:]))
    if not (folder / "expected").is_dir():
        print("The backups are not here.")
        return 77
    backups = []
    for file in sorted(folder.glob("**/expected/*.json")):
        document = json.loads(file.read_text(encoding="utf-8"))
        if "refused" not in document and "refused" not in document["databases"][-1]:
            backups.append(file.parent.parent / "backups" / document["files"][0])
    failed = 0
    with concurrent.futures.ProcessPoolExecutor(min(4, os.cpu_count())) as workers:
        for title, wrong in workers.map(functools.partial(check, bakdump, backups), range(first, first + count)):
            failed += bool(wrong)
            for line in [title, *("    " + line for line in wrong[:8])] if wrong else []:
                print(line)
    print(f"{count - failed} passed, {failed} failed")
    return failed > 0


if __name__ == "__main__":
    sys.exit(main())
