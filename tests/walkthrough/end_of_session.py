#!/usr/bin/python3
"""The user logs out, whatever the application is doing.

Usage: dbus-run-session -- end_of_session.py FOLDER-WITH-PROGRAMS FOLDER-FOR-PICTURES
"""

import os

from walkthrough import PATIENCE, SAVING, Program, run, wait_for

from session_manager import SessionManager


class Member(Program):
    """Of a session with a manager, which greets it before it goes on."""

    manager = SessionManager()

    def on_the_bus(self):
        self.manager.listen()
        return super().on_the_bus()


def start(session):
    """Again, in a session with a manager."""
    session.program.process.terminate()
    session.program.process.wait()
    os.environ["SESSION_MANAGER"] = Member.manager.address
    restart(session)


def restart(session):
    manager = Member.manager
    manager.has_agreed, manager.is_ending = None, False
    session.program = Member(session.programs / "zedaduvo", session.folder / "start", session.program.pictures,
                             session.backups / "A.bak")
    # It greets each program with a first question, about nothing yet.
    wait_for("the program in the session", lambda: manager.listen() and manager.has_agreed)
    assert session.wizard


def expect_end(session):
    """Managers wait for a program, but not long; what it has taken out of backups must not lie about afterwards."""
    Member.manager.dismiss()
    assert session.program.process.wait(PATIENCE) == 0
    assert session.work_folders() == []


def log_out(session):
    manager = Member.manager
    manager.end_session()
    wait_for("the program's word", lambda: manager.listen() and manager.has_agreed is not None)
    assert manager.has_agreed
    expect_end(session)


def log_out_of_wizard(session):
    log_out(session)
    restart(session)


def log_out_of_database(session):
    session.open("A.bak", "Shop-Full")
    session.wait_until_idle()
    assert session.work_folders()
    log_out(session)
    restart(session)


def log_out_while_saving(session):
    program, manager = session.program, Member.manager
    session.open("A.bak", "Shop-Full")
    session.wait_until_idle()
    session.expand(session.items()[0][0])
    session.expand(session.below(session.items()[0][0])[0])
    session.toggle("Tables(7)")
    # A server that falls silent makes the save last as long as it takes to look at it.
    server = session.new_server()
    server.hang_at("INSERT INTO [dbo].[Even]")
    session.save_to(server)
    server.wait_until_it_hangs()
    assert program.wait_for_window(SAVING)

    manager.end_session()
    wait_for("the program's question", lambda: manager.listen() and len(program.windows()) == 3)
    program.message("Please stop the current process.")
    wait_for("the program's word", lambda: manager.listen() and manager.has_agreed is not None)
    assert not manager.has_agreed and program.wait_for_window(SAVING)
    # Now it is not asked.
    expect_end(session)


STEPS = [start, log_out_of_wizard, log_out_of_database, log_out_while_saving]

if __name__ == "__main__":
    run(STEPS)
