#!/usr/bin/python3
"""From the start to saved files by keys alone. The accessibility bus is only looked at.

Usage: dbus-run-session -- without_mouse.py FOLDER-WITH-PROGRAMS FOLDER-FOR-PICTURES
"""

import subprocess
import time

from walkthrough import BAK_PATH, Scripts, is_checked, is_in_state, output, pyatspi, run, text_of, wait_for


def press(session, key, then_in):
    session.program.key(key)
    session.expect_keyboard_in(then_in)


def open_backup(session):
    program, wizard = session.program, session.wizard
    path = program.find(wizard, pyatspi.ROLE_TEXT, BAK_PATH)
    session.expect_keyboard_in(path)
    press(session, "Tab", program.button(wizard, "..."))
    program.key("space")
    name = program.find(program.wait_for_window("Select bak file to recover"), pyatspi.ROLE_TEXT, "File name:")
    session.expect_keyboard_in(name)
    output("xdotool", "type", "--delay", 1, session.backups / "A.bak")
    press(session, "Return", path)
    program.key("Return")
    first = wait_for("the sets", session.sets)[0]
    session.expect_keyboard_in(first.parent)
    program.key("Home")
    wait_for("the selected set", lambda: is_in_state(first, pyatspi.STATE_SELECTED))
    program.key("Return")
    assert "Shop-Full" in session.summary()
    program.key("Return")
    session.wait_until_idle()
    session.expect_keyboard_in(session.tree)


def look_around(session):
    program, tree = session.program, session.tree
    program.key("Home", "Down", "Right", "Down", "Right", "Down", "Return")
    session.expect_rows("500 (1 - 500) Records, Page 1")
    press(session, "F6", session.records)
    press(session, "shift+F6", tree)
    press(session, "Tab", session.records)
    forth = program.button(session.frame, ">>")
    press(session, "Tab", forth)
    program.key("Return")
    session.expect_rows("500 (501 - 1000) Records, Page 2")
    back = program.button(session.frame, "<<")
    press(session, "shift+Tab", back)

    # The keyboard comes back to where it was, after a dialog and after another program.
    program.key("alt+t", "Return")
    options = program.wait_for_window("Options")
    wait_for("the dialog's turn", lambda: is_in_state(options, pyatspi.STATE_ACTIVE))
    press(session, "Escape", back)
    press(session, "F6", tree)
    other = subprocess.Popen(["xev"], stdout=subprocess.DEVNULL)
    wait_for("the other program's turn", lambda: not is_in_state(tree, pyatspi.STATE_FOCUSED))
    other.terminate()
    other.wait()
    session.expect_keyboard_in(tree)

    program.key("Left", "Left", "Down", "Right", "Down", "Return")
    press(session, "F6", program.find(session.frame, pyatspi.ROLE_TEXT))
    assert "CREATE TYPE" in session.script()
    press(session, "Tab", tree)


def save(session):
    program = session.program
    program.key("space", "Up", "Up", "space")
    wait_for("the ticks", lambda: session.is_ticked("Tables(7)"))
    program.key("ctrl+s")
    server, files = (program.find(session.saving_mode, pyatspi.ROLE_RADIO_BUTTON, name)
                     for name in ("SQL Server", "Batch File"))
    session.expect_keyboard_in(server)
    press(session, "Down", files)
    assert is_checked(files)
    path = session.field("Saving Folder")
    press(session, "Tab", path)
    press(session, "Tab", program.button(session.saving_mode, "Browse"))
    program.key("space")
    name = program.find(program.wait_for_window("Browse For Folder"), pyatspi.ROLE_TEXT, "Folder:")
    session.expect_keyboard_in(name)
    output("xdotool", "type", "--delay", 1, session.output)
    press(session, "Return", path)
    program.key("Return")
    result = program.wait_for_window("Process Completed")
    assert text_of(program.find(result, pyatspi.ROLE_TEXT)) == "Saving Completed..."
    wait_for("the dialog's turn", lambda: is_in_state(result, pyatspi.STATE_ACTIVE))
    time.sleep(0.5)  # a key counts here after a pause
    press(session, "Return", session.tree)
    folder, = session.output.iterdir()
    assert len(Scripts(folder).tables["dbo.Big"]["rows"]) == 1237


run([open_backup, look_around, save])
