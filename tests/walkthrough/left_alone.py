#!/usr/bin/python3
"""A message is open, and nobody reads it: the work goes on, ends, and takes the message along.

Usage: dbus-run-session -- left_alone.py FOLDER-WITH-PROGRAMS FOLDER-FOR-PICTURES [SECONDS]
SECONDS: about how long the save lasts that is left alone.
"""

import contextlib
import os
import pathlib
import re
import subprocess
import sys
import tempfile
import time

import pyatspi
from walkthrough import PRODUCT, READING, SAVING, STOP_QUESTION, is_in_state, output, run, wait_for

SECONDS = int(sys.argv[3]) if len(sys.argv) > 3 else 20
BUSY = "Please stop the current process."
PAUSE = 100  # milliseconds of the server for each statement
ROWS = 250   # in each of them
# While it is there, the program gets no thread for its work.
SHORTAGE = pathlib.Path(tempfile.gettempdir(), f"no-threads-{os.getpid()}")
# While it is there, the work doesn't come on.
DELAY = pathlib.Path(tempfile.gettempdir(), f"idle-threads-{os.getpid()}")


@contextlib.contextmanager
def present(sign):
    sign.touch()
    try:
        yield
    finally:
        sign.unlink()


def open_orders(session, seconds):
    subprocess.run([session.programs / "bakmake", "orders", session.backups / "orders.bak", "--rows",
                    str(seconds * 1000 // PAUSE * ROWS)], check=True)
    session.open("orders.bak", "Orders")
    session.wait_until_idle()
    session.expand(session.items()[0][0])
    session.expand(session.below(session.items()[0][0])[0])
    session.toggle("Tables(1)")


def begin_saving(session):
    server = session.new_server(PAUSE)
    session.save_to(server)
    session.program.wait_for_window(SAVING)
    return server


def statements(server):
    return server.log.read_bytes().count(b"INSERT INTO")


def expect_progress(server):
    before = statements(server)
    wait_for("the work to go on", lambda: statements(server) > before + 3)


def message(session, text):
    """The window that has it, while it is open."""
    return next((window for window in session.program.windows() if window.name == PRODUCT and any(
        session.program.search(window, pyatspi.ROLE_LABEL, text))), None)


def expect_on_top(session, text):
    """Where the user looks and types: no other window covers it."""
    box = wait_for(f'"{text}"', lambda: message(session, text))
    wait_for("its turn", lambda: is_in_state(box, pyatspi.STATE_ACTIVE))

    def is_in_front():
        stack = re.findall("0x[0-9a-f]+", output("xprop", "-root", "_NET_CLIENT_LIST_STACKING"))
        return int(stack[-1], 16) == int(output("xdotool", "getactivewindow"))
    wait_for("it in front", is_in_front)


def come_back(session, text):
    """The user minimizes the window with all that is open over it, and brings it back from the task bar."""
    session.minimize()
    wait_for("the message to go with it", lambda: not message(session, text))
    session.activate()
    expect_on_top(session, text)


def leave_message_open(session):
    open_orders(session, SECONDS)
    server = begin_saving(session)
    output("wmctrl", "-ic", session.frame_handle)
    expect_on_top(session, BUSY)
    expect_progress(server)
    come_back(session, BUSY)
    session.program.picture("50-left-open")
    expect_progress(server)
    started = time.monotonic()
    wait_for("the end of the save", lambda: session.program.window("Process Completed"), 60 + 2 * SECONDS)
    print(f"ended by itself after {time.monotonic() - started:.0f} s more, {statements(server)} statements", flush=True)
    assert not message(session, BUSY)
    assert session.result("51-ended-by-itself") == ["Saving Completed..."]


def leave_question_open(session):
    server = begin_saving(session)
    session.program.press(session.program.wait_for_window(SAVING), "Stop")
    expect_on_top(session, STOP_QUESTION)
    come_back(session, STOP_QUESTION)
    expect_progress(server)
    session.program.message(STOP_QUESTION, answer="No")
    session.program.press(session.program.wait_for_window(SAVING), "Stop")
    session.program.message(STOP_QUESTION, answer="Yes")
    assert session.result()[1] == "Process aborted."


def fail_to_begin(session):
    """Who is told that something went wrong can go on."""
    session.item("dbo.Orders").queryComponent().grabFocus()
    with present(SHORTAGE):
        session.program.key("Return")
        session.program.message(re.compile("Something went wrong"))
    time.sleep(1)  # longer than it takes until a slow search is told of
    assert not output("xdotool", "search", "--onlyvisible", "--name", f"^{READING}$")
    session.program.key("Return")
    wait_for("the rows", lambda: session.pane.name.startswith("500 (1 - 500) Records, Page 1"))


def leave_table_open(session):
    """A part of it is spoilt, so the whole file is searched for its rows."""
    with open(session.backups / "large.bak", "r+b") as file:
        file.seek(3 << 20)
        file.write(b"\x55" * 70_000)
    session.open("large.bak", "Sized")
    session.wait_until_idle()
    session.expand(session.items()[0][0])
    session.expand(session.below(session.items()[0][0])[0])
    session.expand("Tables(2)")
    session.item("dbo.Wide").queryComponent().grabFocus()

    def is_told():
        return output("xdotool", "search", "--onlyvisible", "--name", f"^{READING}$")

    with present(DELAY):
        session.program.key("Return")
        output("wmctrl", "-ic", session.frame_handle)
        expect_on_top(session, BUSY)
        time.sleep(1)  # longer than it takes until a slow search is told of
        expect_on_top(session, BUSY)
        session.program.message(BUSY)
        wait_for("the progress", is_told)
        output("wmctrl", "-ic", session.frame_handle)
        expect_on_top(session, BUSY)
    session.wait_until_idle()
    assert session.pane.name.startswith("500 (1 - 500) Records, Page 1"), session.pane.name


if __name__ == "__main__":
    # LD_PRELOAD can't have a blank in a path, but the folder may have one.
    os.environ.update(LD_LIBRARY_PATH=str(pathlib.Path(sys.argv[1]).resolve()), LD_PRELOAD="thread_shortage.so",
                      NO_THREADS=str(SHORTAGE), IDLE_THREADS=str(DELAY))
    run([leave_message_open, leave_question_open, leave_table_open, fail_to_begin])
