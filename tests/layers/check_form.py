"""Finds files that clang-format would write otherwise: check_form.py ROOT

Each version has its own taste, so only the one counts by which the files are written. Exit status 77: it isn't here.
"""

import pathlib
import re
import shutil
import subprocess
import sys

VERSION = 14


def formatter():
    for name in (f"clang-format-{VERSION}", "clang-format"):
        if program := shutil.which(name):
            told = subprocess.run([program, "--version"], capture_output=True, text=True, check=True).stdout
            if re.search(rf"version {VERSION}\.", told):
                return program
    sys.exit(77)


def files(root):
    for folder in sorted(path for path in root.iterdir() if path.is_dir() and path.name not in ("build", ".git")):
        yield from sorted(path for path in folder.rglob("*") if path.suffix in (".cpp", ".h"))


if __name__ == "__main__":
    root = pathlib.Path(sys.argv[1])
    check = subprocess.run([formatter(), "--dry-run", *map(str, files(root))], capture_output=True, text=True)
    sys.exit("\n".join(re.findall(r"^.+:\d+:\d+: .+$", check.stderr, re.MULTILINE)) or check.returncode)
