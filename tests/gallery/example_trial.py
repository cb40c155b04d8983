#!/usr/bin/python3
"""The program of docs/library.md does what that page says.

Usage: dbus-run-session -- example_trial.py PROGRAM
"""

import contextlib
import pathlib
import subprocess
import sys

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parent.parent / "support"))

from virtual_display import PATIENCE, output, start_display, wait_for

with contextlib.ExitStack() as cleanup:
    start_display(cleanup.callback)
    program = subprocess.Popen([sys.argv[1]], stdout=subprocess.PIPE, text=True)
    cleanup.callback(program.kill)
    wait_for("the dialog", lambda: "Example" in output("xdotool", "getactivewindow", "getwindowname"))
    output("xdotool", "type", "Shop.bak\r")
    assert program.communicate(timeout=PATIENCE)[0] == "Shop.bak\n"
