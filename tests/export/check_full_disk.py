#!/usr/bin/env python3
"""Saves a made backup to disks that get full, each a little later, and loads what is there.

  check_full_disk.py BAKDUMP BAKMAKE
"""
import os
import pathlib
import subprocess
import sys
import tempfile

from scriptserver import Database, load

SKIPPED = 77
OWN_DISKS = ["unshare", "--user", "--map-root-user", "--mount"]


def rowsIn(scripts):
    """Of each table, once all that is there is loaded."""
    database = Database()
    _, isLoaded = load(database, scripts)
    assert isLoaded, "the scripts don't come to their end"
    return {name: table.rows for name, table in database.tables.items()}


def check(size, backup, whole):
    """Answers whether all had room."""
    folder = backup.parent / str(size)
    folder.mkdir()
    subprocess.run(["mount", "-t", "tmpfs", "-o", f"size={size}k", "tmpfs", folder], check=True)
    try:
        saved = subprocess.run([sys.argv[1], "save", folder, backup], capture_output=True, text=True)
        scripts = pathlib.Path(saved.stdout.strip())
        assert (scripts / "commit.bat").exists(), "nothing can be loaded"
        assert saved.returncode == 0 or (scripts / "ErrorLog.txt").read_text() == saved.stderr, "the log is not whole"
        for table, rows in rowsIn(scripts).items():
            assert rows in (0, whole[table]), f"{table} has {rows} rows"
        return saved.returncode == 0
    finally:
        subprocess.run(["umount", folder], check=True)


def isOutputMissed(backup):
    with open("/dev/full", "wb") as full:
        return subprocess.run([sys.argv[1], "rows", backup, "-t", "dbo.Big"], stdout=full, stderr=full).returncode == 1


def main():
    if "inside" not in sys.argv:
        if subprocess.run([*OWN_DISKS, "true"], capture_output=True).returncode != 0:
            return SKIPPED
        os.execvp(OWN_DISKS[0], [*OWN_DISKS, sys.executable, *sys.argv, "inside"])
    wrong = []
    with tempfile.TemporaryDirectory() as folder:
        backup = pathlib.Path(folder) / "made.bak"
        subprocess.run([sys.argv[2], "shop", backup], check=True)
        saved = subprocess.run([sys.argv[1], "save", folder, backup], capture_output=True, text=True, check=True)
        whole = rowsIn(pathlib.Path(saved.stdout.strip()))
        if not isOutputMissed(backup):
            wrong.append("rows that found no room count as written")
        smallest, largest, step = 80, 800, 12
        for size in range(smallest, largest, step):
            try:
                if check(size, backup, whole):
                    break
            except AssertionError as failure:
                wrong.append(f"{size} KB: {failure}")
        else:
            wrong.append(f"{largest} KB are too little")
    print("\n".join(wrong) or f"passed up to {size} KB")
    return bool(wrong)


if __name__ == "__main__":
    sys.exit(main())
