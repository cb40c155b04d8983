"""Runs a program on a virtual display, beside a screen reader: beside_reader.py PROGRAM [ARGUMENT]...

To be run below `dbus-run-session --`.
"""

import contextlib
import pathlib
import subprocess
import sys

sys.path.append(str(pathlib.Path(__file__).parents[2] / "tests" / "support"))
from virtual_display import start_display  # noqa: E402

with contextlib.ExitStack() as ends:
    start_display(ends.callback)
    sys.exit(subprocess.run(sys.argv[1:]).returncode)
