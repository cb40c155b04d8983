#!/usr/bin/python3
"""A whole session with the application, from its first start to the cleaned-up end.

Usage: dbus-run-session -- walkthrough.py FOLDER-WITH-PROGRAMS FOLDER-FOR-PICTURES
"""

import contextlib
import functools
import os
import pathlib
import re
import select
import signal
import subprocess
import sys
import tempfile
import threading
import time

TESTS = pathlib.Path(__file__).resolve().parent.parent
sys.path[:0] = [str(TESTS / "support"), str(TESTS / "export")]

import pyatspi
from gi.repository import GLib
from program import PRODUCT, WIZARD, Program, is_checked, is_enabled, is_in_state, is_shown, text_of
from scriptreader import Recovered, Scripts
from virtual_display import PATIENCE, clipboard, output, start_display, wait_for

USER, PASSWORD = "sa", "s3cret;word"
BAK_PATH = "Select .BAK File:"
AUTO_DETECT = "Auto detect database version ( uncheck if you want to select manually )"
VERSIONS = ["SQL Server 2000 database", "SQL Server 2005 database", "SQL Server 2008, 2008 R2 database",
            "SQL Server 2012, 2014, 2016 ,2017 database"]
ADVANCED = 'Advanced Scan (Choose this option in case ,"Out of Memory" message appears'
READING, SAVING = " Please wait while the current process finishes…", "Please wait while the current process finishes…"
STOP_QUESTION = "Please confirm if you want to stop the current process?"
SHOP = "Shop-Full(SQL Server 2008R2)(05 May 2024 07:15:01 PM)"
OTHER = "Other(SQL Server 2017)(01 Jun 2024 03:00:00 AM)"


class SampleServer:
    """Accepts what is sent to it, keeps it, and refuses to make an object twice."""

    def __init__(self, program, log, milliseconds=0):
        self.log = log
        self.process = subprocess.Popen([program, USER, PASSWORD, log, str(milliseconds)], stdin=subprocess.PIPE,
                                        stdout=subprocess.PIPE, text=True)
        self.address = self.next_line()

    def next_line(self):
        assert select.select([self.process.stdout], [], [], PATIENCE)[0], "The server says nothing."
        return self.process.stdout.readline().strip()

    def hang_at(self, start):
        self.process.stdin.write(start + "\n")
        self.process.stdin.flush()
        assert self.next_line() == "ready"

    def wait_until_it_hangs(self):
        assert self.next_line() == "hangs"

    def database(self):
        recovered = Recovered()
        for batch in self.log.read_bytes().decode().split("\0")[:-1]:
            recovered.run(batch)
        return recovered

    def end(self):
        self.process.stdin.close()
        self.process.wait()


class Session:
    def __init__(self, programs, folder, pictures):
        self.programs, self.folder = programs, folder
        self.backups, self.output, self.temp = folder / "backups", folder / "saved", folder / "temp"
        for new in (self.backups, self.output, self.temp, folder / "start"):
            new.mkdir()
        subprocess.run([programs / "bakmake", "walkthrough", self.backups], check=True)
        subprocess.run([programs / "bakmake", "sized", self.backups / "large.bak", "--size", "1G"], check=True)
        (self.temp / "letter.txt").write_text("Somebody else's.")
        os.environ.update(TMPDIR=str(self.temp), XDG_CONFIG_HOME=str(folder / "settings"))
        self.written_folders = [self.output, self.temp, folder / "settings", folder / "start"]
        self.servers = []
        # A desktop that knows no viewer for anything, and needs its time to find that out.
        opener = folder / "programs" / "xdg-open"
        opener.parent.mkdir()
        opener.write_text("#!/bin/sh\nsleep 2\nexit 3\n")
        opener.chmod(0o755)
        os.environ["PATH"] = f"{opener.parent}:{os.environ['PATH']}"
        self.program = Program(programs / "zedaduvo", folder / "start", pictures, self.backups / "A.bak")

    def work_folders(self):
        return list(self.temp.glob("**/VarnelBKTempData"))

    def end(self):
        self.program.process.terminate()
        self.program.process.wait()
        for server in self.servers:
            server.end()

    def new_server(self, milliseconds=0):
        """`milliseconds`: how long it takes for each batch."""
        server = SampleServer(self.programs / "sample_server", self.folder / f"batches{len(self.servers)}", milliseconds)
        self.servers.append(server)
        return server

    # The wizard.

    @property
    def wizard(self):
        return self.program.wait_for_window(WIZARD)

    def next(self):
        self.program.press(self.wizard, "Next >")

    def type_path(self, name):
        field = self.program.find(self.wizard, pyatspi.ROLE_TEXT, BAK_PATH)
        self.program.fill(field, str(self.backups / name))

    def tick(self, window, role, name, on=True):
        box = self.program.find(window, role, name)
        if is_checked(box) != on:
            self.program.click(box)
            wait_for(f'"{name}" to change', lambda: is_checked(box) == on)

    def sets(self):
        sets = self.program.find(self.wizard, pyatspi.ROLE_LIST)
        return [row for row in sets if row.getRole() == pyatspi.ROLE_LIST_ITEM]

    def choose_sets(self, *names):
        """On the second page, which must be there."""
        rows = wait_for("the list of sets", self.sets)
        for place, name in enumerate(names):
            row = next(row for row in rows if row.name == name)
            with self.key_held("ctrl") if place else contextlib.nullcontext():
                self.program.click(row)
            wait_for("the selected set", lambda: is_in_state(row, pyatspi.STATE_SELECTED))

    @contextlib.contextmanager
    def key_held(self, key):
        output("xdotool", "keydown", key)
        yield
        output("xdotool", "keyup", key)

    @contextlib.contextmanager
    def slowed(self):
        """Makes a fast machine slow, so that there is time to see what happens."""
        done = threading.Event()

        def hold():
            going_since = time.monotonic()
            while not done.wait(0.003):
                self.program.process.send_signal(signal.SIGSTOP)
                # On a busy machine it may have gone on for much longer than it should.
                time.sleep(30 * (time.monotonic() - going_since))
                going_since = time.monotonic()
                self.program.process.send_signal(signal.SIGCONT)
        thread = threading.Thread(target=hold)
        thread.start()
        try:
            yield
        finally:
            done.set()
            thread.join()

    def summary(self):
        return text_of(self.program.find(self.wizard, pyatspi.ROLE_TEXT, "Source Summary:"))

    def open(self, name, *sets):
        """From the main window to the filled tree, when nothing is in the way."""
        self.program.key("ctrl+o")
        self.type_path(name)
        self.next()
        self.choose_sets(*sets)
        self.next()
        self.program.press(self.wizard, "Finish")

    # The main window.

    @property
    def frame(self):
        return self.program.wait_for_window(PRODUCT)

    def activate(self):
        output("xdotool", "windowactivate", self.frame_handle)

    def minimize(self):
        output("xdotool", "windowminimize", self.frame_handle)

    def shown_windows(self):
        """Also those that the accessibility bus leaves out, like tips."""
        return output("xdotool", "search", "--onlyvisible", "--pid", self.program.process.pid, "--name", "").split()

    @functools.cached_property
    def frame_handle(self):
        return output("xdotool", "search", "--onlyvisible", "--pid", self.program.process.pid, "--name",
                      f"^{PRODUCT}$").split()[0]

    def is_idle(self):
        """Whether the user could go on: no dialog is in the way, and the tree takes keys."""
        return len(self.program.windows()) == 1 and is_enabled(self.tree)

    def wait_until_idle(self):
        wait_for("the end of the work", self.is_idle)

    def expect_keyboard_in(self, node):
        wait_for(f'the keyboard in "{node.name}"', lambda: is_in_state(node, pyatspi.STATE_FOCUSED) and
                 is_in_state(node, pyatspi.STATE_ACTIVE))

    def pixels(self):
        """A digest of what the main window shows."""
        return output("import", "-window", self.frame_handle, "-format", "%w %h %#", "info:-")

    def menu_with(self, item):
        menus = self.program.search(self.frame, pyatspi.ROLE_POPUP_MENU)
        return next((menu for menu in menus if any(self.program.search(menu, name=item))), None)

    @property
    def tree(self):
        return next(self.program.search(self.frame, pyatspi.ROLE_TREE))

    def item(self, name):
        return wait_for(f'"{name}" in the tree', lambda: next((item for item in self.tree if item.name == name), None))

    def items(self):
        """Names and levels, as far as the tree is open."""
        return [(item.name, int(text_of(item))) for item in self.tree]

    def below(self, name):
        """The names right below an open item."""
        items = self.items()
        start = next(place for place, item in enumerate(items) if item[0] == name)
        names = []
        for text, level in items[start + 1:]:
            if level <= items[start][1]:
                break
            if level == items[start][1] + 1:
                names.append(text)
        return names

    def expand(self, name):
        """Each of this name: a backup and its database may have the same one."""
        self.item(name)
        for place in [place for place, item in enumerate(self.tree) if item.name == name]:
            if not is_in_state(self.tree[place], pyatspi.STATE_EXPANDED):
                self.tree[place].queryAction().doAction(0)
                wait_for(f'"{name}" to open', lambda: is_in_state(self.tree[place], pyatspi.STATE_EXPANDED))

    def show(self, name):
        """Selects an item and has it shown, with the keyboard: it may be out of sight."""
        self.item(name).queryComponent().grabFocus()
        wait_for("the selected item", lambda: is_in_state(self.item(name), pyatspi.STATE_SELECTED))
        self.program.key("Return")
        self.wait_until_idle()

    def is_ticked(self, name):
        return is_checked(self.item(name)[0])

    def toggle(self, name):
        before = self.is_ticked(name)
        self.item(name)[0].queryAction().doAction(0)
        wait_for("the check box", lambda: self.is_ticked(name) != before)

    @property
    def pane(self):
        """The right half: its name tells which rows are shown."""
        return self.program.find(self.frame, pyatspi.ROLE_PUSH_BUTTON, ">>").parent

    def expect_rows(self, label):
        wait_for(f'"{label}"', lambda: self.pane.name == label)

    def expect_pager(self, back, forth):
        for name, wanted in (("<<", back), (">>", forth)):
            assert is_enabled(self.program.button(self.frame, name)) == wanted, name

    @property
    def records(self):
        return self.program.find(self.frame, pyatspi.ROLE_LIST, "Records")

    def rows(self):
        return [[cell.name for cell in row] for row in self.records if row.getRole() == pyatspi.ROLE_LIST_ITEM]

    def some_rows(self):
        """A few of many, from the first to the last: each cell takes its time."""
        records = self.records
        last = records.childCount - 2  # the header is the last child
        return [[cell.name for cell in records[place]] for place in (0, 1, last // 2, last)]

    def turn(self, button, label):
        self.program.press(self.frame, button)
        self.expect_rows(label)

    def script(self):
        box = next(self.program.search(self.frame, pyatspi.ROLE_TEXT))
        return text_of(box)

    # Saving.

    @property
    def saving_mode(self):
        return self.program.wait_for_window("Saving Mode")

    def field(self, name):
        return self.program.find(self.saving_mode, pyatspi.ROLE_TEXT, name)

    def type_password(self, password):
        field = self.program.find(self.saving_mode, pyatspi.ROLE_PASSWORD_TEXT, "Password")
        self.program.focus(field)
        self.program.key("ctrl+a")
        output("xdotool", "type", password)

    def connect(self):
        """The sample server's certificate is one that it made itself."""
        self.program.press(self.saving_mode, "OK")
        self.program.message(re.compile("can't prove who it is"), answer="Yes")

    def choose_target(self, name):
        self.tick(self.saving_mode, pyatspi.ROLE_RADIO_BUTTON, name)

    def save_to(self, server):
        """Begins it; the server decides how long it takes."""
        self.program.key("ctrl+s")
        self.choose_target("SQL Server")
        self.program.fill(self.field("Server Name"), server.address)
        self.program.fill(self.field("Database Name"), "Target")
        self.program.fill(self.field("User Name"), USER)
        self.type_password(PASSWORD)
        self.connect()

    def result(self, picture=None):
        """What the dialog at the end of a save says, line by line."""
        dialog = self.program.wait_for_window("Process Completed")
        if picture:
            self.program.picture(picture)
        text = text_of(self.program.find(dialog, pyatspi.ROLE_TEXT))
        self.program.press(dialog, "OK")
        self.wait_until_idle()
        return text.splitlines()

    def save_to_files(self):
        """Answers the new folder."""
        before = set(self.output.iterdir())
        self.program.key("ctrl+s")
        self.choose_target("Batch File")
        self.program.fill(self.field("Saving Folder"), str(self.output))
        self.program.press(self.saving_mode, "OK")
        assert self.result() == ["Saving Completed..."]
        return sorted(set(self.output.iterdir()) - before)


def place_of(node):
    return node.queryComponent().getExtents(pyatspi.DESKTOP_COORDS)


def start(session):
    program = session.program
    wait_for("the wizard on top", lambda: is_in_state(session.wizard, pyatspi.STATE_ACTIVE))
    wait_for("the maximised window", lambda: place_of(session.frame).width >= 1280)
    program.picture("01-start")

    second = Program(session.programs / "zedaduvo", session.folder, program.pictures)
    second.message("Varnitek SQL Backup Zedaduvo software is already running.", picture="02-second-start")
    second.process.wait(PATIENCE)
    assert program.process.poll() is None


def choose_file(session):
    program, wizard = session.program, session.wizard
    assert is_checked(program.find(wizard, pyatspi.ROLE_CHECK_BOX, AUTO_DETECT))
    assert not any(is_enabled(program.find(wizard, pyatspi.ROLE_RADIO_BUTTON, name)) for name in VERSIONS)
    assert not is_checked(program.find(wizard, pyatspi.ROLE_RADIO_BUTTON, ADVANCED))
    assert not is_enabled(program.button(wizard, "< Back"))

    path = program.find(wizard, pyatspi.ROLE_TEXT, BAK_PATH)
    assert text_of(path) == str(session.backups / "A.bak"), "the file that the program was started with"
    program.fill(path, "")
    session.next()
    program.message("Please provide a valid file path.", picture="04-no-path")
    session.type_path("nothing.bak")
    session.next()
    program.message("Please provide a valid file path.")

    session.tick(wizard, pyatspi.ROLE_CHECK_BOX, AUTO_DETECT, on=False)
    program.press(wizard, "...")
    browser = program.wait_for_window("Select bak file to recover")
    program.picture("05-browse")
    # It shows the folder of the path that was typed.
    program.fill(program.find(browser, pyatspi.ROLE_TEXT, "File name:"), "A.bak")
    program.key("Return")
    wait_for("the chosen path", lambda: text_of(path) == str(session.backups / "A.bak"))
    session.expect_keyboard_in(path)
    program.key("Return")
    program.message("Please select a SQL database version.")
    session.tick(wizard, pyatspi.ROLE_CHECK_BOX, AUTO_DETECT)


def stop_search(session):
    """For sets, in a file that would take minutes. The wizard stays."""
    program = session.program
    with open(session.backups / "endless.bak", "wb") as file:
        file.truncate(1 << 40)
    session.type_path("endless.bak")
    session.tick(session.wizard, pyatspi.ROLE_RADIO_BUTTON, ADVANCED)
    # While it searches, the program has little time for questions.
    button = program.button(session.wizard, "Next >")
    program.click(button)
    wait_for("the search", lambda: not is_enabled(button))
    program.key("Return")  # one too many
    program.picture("06-search")
    assert not is_enabled(button)
    program.key("Escape")
    wait_for("the end of the search", lambda: is_enabled(button))
    session.tick(session.wizard, pyatspi.ROLE_RADIO_BUTTON, "Quick scan(This repair the database in most of the "
                 "corruption cases and is quite  fast.)")


def choose_sets(session):
    program = session.program
    session.type_path("B.bak")
    session.next()
    program.message("This is not a SQL Server backup file, or its beginning is damaged. If it is one, choose the "
                    "Advanced scan, which searches the whole file.")
    # The choice that the message speaks of is still there.
    assert not is_checked(program.find(session.wizard, pyatspi.ROLE_RADIO_BUTTON, ADVANCED))

    # What is put in the place of a bad file is looked at anew.
    whole = (session.backups / "A.bak").read_bytes()
    (session.backups / "B.bak").write_bytes(whole)
    session.next()
    wait_for("the sets", session.sets)
    program.press(session.wizard, "< Back")

    # As file managers and shells copy it.
    path = program.find(session.wizard, pyatspi.ROLE_TEXT, BAK_PATH)
    program.fill(path, f"'{session.backups / 'A.bak'}'")
    session.next()
    rows = wait_for("the sets", session.sets)
    assert [[cell.name for cell in row] for row in rows] == [
        ["Shop-Full", "05 May 2024 07:15:01 PM", "Full BackUp"], ["Other", "01 Jun 2024 03:00:00 AM", "Full BackUp"]]

    session.choose_sets("Other")
    program.picture("07-sets")
    session.next()
    assert "SET Name: Other" in session.summary()
    program.press(session.wizard, "< Back")
    session.choose_sets("Shop-Full")
    session.next()
    assert session.summary().split() == "SET Name: Shop-Full SET Date: 05 May 2024 07:15:01 PM".split()
    program.picture("08-summary")


def fill_tree(session):
    program = session.program
    program.press(session.wizard, "Finish")
    session.wait_until_idle()
    session.expect_keyboard_in(session.tree)
    assert [window.name for window in program.application if is_in_state(window, pyatspi.STATE_ACTIVE)] == [PRODUCT]
    program.picture("10-tree")
    database = "Shop(SQL Server 2008R2)(05 May 2024 07:15:01 PM)"
    assert session.below(SHOP) == [database]
    session.expand(database)
    assert session.below(database) == ["Tables(7)", "User Data Types(1)", "Views(1)", "Stored Procedures(1)",
                                       "Defaults(0)", "Rules(0)", "Triggers(1)", "Functions(1)", "System Tables"]
    assert any("int" in row for row in session.rows())

    session.expand("Tables(7)")
    tables = session.below("Tables(7)")
    assert tables == sorted(tables, key=str.lower) and len(tables) == 7
    session.expand("dbo.Big")
    assert session.below("dbo.Big") == ["Primary Keys", "Unique Keys", "Constraints", "Table Defaults"]


def show_rows(session):
    program = session.program
    program.click(session.item("dbo.Big"))
    session.expect_rows("500 (1 - 500) Records, Page 1")
    session.expect_pager(back=False, forth=True)
    program.picture("12-rows")
    first = session.some_rows()
    assert [row[0] for row in first] == ["1", "2", "250", "500"], first
    session.turn(">>", "500 (501 - 1000) Records, Page 2")
    second = session.some_rows()
    session.turn(">>", "237 (1001 - 1237) Records, Page 3")
    session.expect_pager(back=True, forth=False)
    assert [row[0] for row in session.some_rows()] == ["1001", "1002", "1119", "1237"]
    session.turn("<<", "500 (501 - 1000) Records, Page 2")
    session.turn("<<", "500 (1 - 500) Records, Page 1")
    assert session.some_rows() == first
    session.turn(">>", "500 (501 - 1000) Records, Page 2")
    assert session.some_rows() == second

    session.show("dbo.Even")
    session.expect_rows("500 (1 - 500) Records, Page 1")
    session.expect_pager(back=False, forth=False)
    session.show("dbo.None")
    session.expect_rows("0 (0 - 0) Records, Page 1")

    session.show("dbo.Customers")
    session.expect_rows("4 (1 - 4) Records, Page 1")
    unsorted = session.rows()
    for direction in (False, True):
        program.click(next(column for column in session.records[-1] if column.name == "Email"))
        wait_for("the new order", lambda: session.rows() == sorted(unsorted, key=lambda row: row[3], reverse=direction))
    program.picture("16-sorted")


def turn_sorted_page(session):
    """The next page comes unsorted, so the same click sorts it upwards again."""
    program = session.program
    session.show("dbo.Big")
    for label in ("500 (501 - 1000) Records, Page 2", "237 (1001 - 1237) Records, Page 3"):
        program.click(next(column for column in session.records[-1] if column.name == "Town"))
        wait_for("the new order", lambda: [row[1] for row in session.some_rows()[:2]] == ["Aachen"] * 2)
        session.turn(">>", label)


def resize(session):
    program = session.program
    output("xdotool", "mousemove", 0, 0)
    session.tree.queryComponent().grabFocus()
    session.expect_keyboard_in(session.tree)
    # The window was opened in this size.
    wait_for("a picture at rest", lambda: session.pixels() == session.pixels())
    opened = session.pixels()
    output("wmctrl", "-ir", session.frame_handle, "-b", "remove,maximized_vert,maximized_horz")
    for width, height in ((1100, 600), (960, 420)):
        wait_for("the new size", lambda: output("xdotool", "windowsize", session.frame_handle, width, height) or
                 session.pixels().startswith(f"{width} {height} "))
    program.picture("16-small")
    output("wmctrl", "-ir", session.frame_handle, "-b", "add,maximized_vert,maximized_horz")
    wait_for("the same picture", lambda: session.pixels() == opened)

    def drag_splitter(to):
        pane = place_of(session.pane)
        output("xdotool", "mousemove", pane.x - 2, pane.y + 100, "mousedown", 1, "mousemove", to, pane.y + 100,
               "mouseup", 1)
        wait_for("the splitter", lambda: place_of(session.pane).x != pane.x)
        return pane.x - 2
    home = drag_splitter(1275)
    button = place_of(program.button(session.frame, ">>"))
    assert button.x + button.width <= 1280
    drag_splitter(home)


def hide_toolbar(session):
    program = session.program
    status = program.find(session.frame, pyatspi.ROLE_STATUS_BAR)
    for is_there in (False, True):
        program.click(status, button=3)
        menu = wait_for("the menu", lambda: session.menu_with("Standard"))
        program.picture("16-bars")
        program.click(next(program.search(menu, name="Standard")))
        wait_for("the toolbar", lambda: any(program.search(session.frame, pyatspi.ROLE_TOOL_BAR)) == is_there)


def show_scripts(session):
    program = session.program
    for category, name, part in (("Views(1)", "dbo.Prices", "CREATE VIEW dbo.Prices AS\nSELECT ID"),
                                 ("User Data Types(1)", "PhoneNumber", "CREATE TYPE"),
                                 ("Primary Keys", "dbo.PK_Big", "PRIMARY KEY"),
                                 ("Stored Procedures(1)", "dbo.FindCustomer", "-- Größe egal, auch 東京")):
        session.expand(category)
        session.item(name).queryAction().doAction(0)
        wait_for(f"the script of {name}", lambda: part in session.script().replace("\r\n", "\n"))
        session.wait_until_idle()
        assert session.pane.name == ""
    program.picture("17-script")
    program.click(next(program.search(session.frame, pyatspi.ROLE_TEXT)))
    program.key("ctrl+a", "ctrl+c")
    wait_for("the copy", lambda: "東京" in clipboard())

    session.show("Tables(7)")
    assert session.script() == ""


def use_menus(session):
    program = session.program
    session.show("dbo.Even")
    program.click(session.item("dbo.Even"), button=3)
    menu = wait_for("the menu", lambda: session.menu_with("Refresh"))
    program.picture("19-refresh")
    program.click(next(program.search(menu, name="Refresh")))
    session.expect_rows("500 (1 - 500) Records, Page 1")
    program.click(session.item("dbo.Big"), button=3)
    assert len(program.windows()) == 1

    # A wizard that is not finished changes nothing.
    program.key("ctrl+o")
    session.type_path("A.bak")
    session.next()
    wait_for("the sets", session.sets)
    program.press(session.wizard, "Cancel")
    session.wait_until_idle()
    session.show("dbo.Big")
    session.turn(">>", "500 (501 - 1000) Records, Page 2")
    session.turn(">>", "237 (1001 - 1237) Records, Page 3")

    program.key("alt+t", "Return")
    options = program.wait_for_window("Options")
    program.picture("21-options")
    identity = "Save the tables without usinging dentity property"
    boxes = list(program.search(options, pyatspi.ROLE_CHECK_BOX))
    assert [box.name for box in boxes] == [identity]
    session.tick(options, pyatspi.ROLE_CHECK_BOX, identity)
    program.press(options, "Cancel")
    session.wait_until_idle()
    program.key("alt+t", "Return")
    options = program.wait_for_window("Options")
    assert not is_checked(program.find(options, pyatspi.ROLE_CHECK_BOX, identity))
    program.press(options, "Cancel")
    session.wait_until_idle()


def save_to_files(session):
    program = session.program
    program.key("ctrl+s")
    program.message("Please choose object(s) to save.")
    session.toggle("dbo.PK_Big")
    program.key("ctrl+s")
    program.message(re.compile("^Please choose.*saved with their table", re.DOTALL))
    session.toggle("dbo.None")
    program.key("ctrl+s")
    session.choose_target("Batch File")
    program.fill(session.field("Saving Folder"), str(session.temp))
    program.press(session.saving_mode, "OK")
    assert session.result() == ["Not everything is saved:", "dbo.PK_Big:  Not saved: it goes with its table dbo.Big, "
                                "which has to be ticked, too."]
    session.toggle("dbo.None")
    session.toggle("dbo.PK_Big")
    session.toggle("Tables(7)")
    assert session.is_ticked("dbo.Big") and session.is_ticked("dbo.PK_Big") and session.is_ticked("dbo.None")
    session.toggle("dbo.PK_Big")
    assert session.is_ticked("dbo.Big") and not session.is_ticked("dbo.PK_Big")
    for category in ("User Data Types(1)", "Views(1)", "Stored Procedures(1)", "Triggers(1)", "Functions(1)"):
        session.toggle(category)

    program.key("ctrl+s")
    session.choose_target("Batch File")
    program.picture("24-saving-mode")
    assert not any(is_enabled(session.field(name)) for name in ("Server Name", "Database Name", "User Name"))
    for folder, problem in (("", "Please, enter a valid file path."),
                            ("\\\\host\\x", "Network path not allowed.\r\nPlease, enter a valid file path."),
                            (str(session.output / "missing"), "Please, enter a valid file path.")):
        program.fill(session.field("Saving Folder"), folder)
        program.press(session.saving_mode, "OK")
        program.message(problem)
    program.fill(session.field("Saving Folder"), session.output.as_uri())
    program.press(session.saving_mode, "OK")
    assert session.result("26-saved") == ["Saving Completed..."]

    first, = session.output.iterdir()
    assert first.name.startswith("Recovered_BAK")
    files = {path.name: path.read_bytes() for path in first.iterdir()}
    assert {"Schema.sql", "Data0.sql", "Object.sql", "commit.bat"} <= files.keys(), files.keys()

    program.key("ctrl+s")
    assert text_of(session.field("Saving Folder")) == f"{session.output}/"
    program.press(session.saving_mode, "OK")
    assert session.result() == ["Saving Completed..."]
    assert len(list(session.output.iterdir())) == 2
    assert files == {path.name: path.read_bytes() for path in first.iterdir()}

    # What the scripts give back in the order of commit.bat.
    check_recovered(Scripts(first))


def check_recovered(database):
    counts = {name: len(table["rows"]) for name, table in database.tables.items()}
    assert counts == {"dbo.Big": 1237, "dbo.Even": 500, "dbo.None": 0, "dbo.Customers": 4, "dbo.Documents": 4,
                      "dbo.Odd name's [table]": 3, "sales.Regions": 2}, counts
    assert "PK_Big" not in [key["name"] for key in database.keys]
    assert database.tables["dbo.Odd name's [table]"]["rows"][0] == {"a b": "1", "it's ]": "x'y", "select": "1"}
    texts = "\n".join(database.modules)
    assert all(name in texts for name in ("dbo.Gross", "dbo.Prices", "東京", "dbo.CustomersChanged"))


def save_to_server(session):
    program, server = session.program, session.new_server()
    program.key("ctrl+s")
    session.choose_target("SQL Server")
    program.fill(session.field("Server Name"), "")
    program.press(session.saving_mode, "OK")
    program.message("Please, enetr a valid Server Name.")
    program.fill(session.field("Server Name"), server.address)
    program.press(session.saving_mode, "OK")
    program.message("Please, enter a valid Database Name.")
    program.fill(session.field("Database Name"), "Target")
    program.fill(session.field("User Name"), USER)
    wrong = "wr0ng-word"
    session.type_password(wrong)
    program.press(session.saving_mode, "OK")
    program.message(re.compile("can't prove who it is"), answer="No", picture="29-certificate")
    assert not server.log.read_bytes()
    session.connect()
    refusal = program.message(re.compile("Login failed"), picture="30-refused")
    assert wrong not in refusal

    before = session.shown_windows()
    program.click(program.find(session.saving_mode, pyatspi.ROLE_LABEL, "About the database name"))
    wait_for("the balloon", lambda: len(session.shown_windows()) > len(before))
    program.picture("31-balloon")
    program.key("End")
    wait_for("the end of the balloon", lambda: session.shown_windows() == before)

    session.type_password(PASSWORD)
    session.connect()
    assert session.result() == ["Saving Completed..."]
    check_recovered(server.database())

    program.key("ctrl+s")
    session.connect()
    heading, *problems = session.result("33-problems")
    assert heading.startswith("Not everything is saved."), heading
    refused = [line.split(":  ")[0] for line in problems if "There is already an object named" in line]
    assert {"dbo.Big", "dbo.Prices", "dbo.FindCustomer"} <= set(refused) and len(refused) == len(set(refused)), refused
    assert "dbo.Big:  Its rows are not saved." in problems, problems


def stop_saving(session):
    program = session.program
    session.show("dbo.Big")
    # A server that falls silent makes the save last as long as it takes to look at it.
    server = session.new_server()
    server.hang_at("INSERT INTO [dbo].[Even]")
    session.save_to(server)
    server.wait_until_it_hangs()
    progress = program.wait_for_window(SAVING)
    program.find(progress, pyatspi.ROLE_LABEL, "Saving database objects")
    program.press(progress, "Stop")
    program.message(STOP_QUESTION, answer="No", picture="34-stop")
    assert is_shown(progress)

    # Nothing else starts meanwhile.
    session.expect_pager(back=False, forth=False)
    toolbar = program.find(session.frame, pyatspi.ROLE_TOOL_BAR)
    assert [is_enabled(button) for button in toolbar] == [False, False, False]
    session.activate()
    program.key("ctrl+o", "ctrl+s", "alt+f", "Escape")
    program.key("alt+F4")
    program.message("Please stop the current process.")
    assert [window.name for window in program.windows()] == [PRODUCT, SAVING]
    program.picture("35-saving")
    session.minimize()
    wait_for("the minimised window", lambda: not is_shown(progress))
    session.activate()
    wait_for("the window to come back", lambda: is_shown(progress))

    program.press(progress, "Stop")
    program.message(STOP_QUESTION, answer="Yes")
    heading, *problems = session.result("34-stopped")
    assert heading.startswith("Not everything is saved."), heading
    assert problems[0] == "Process aborted." and problems[1].startswith("dbo.Even:  None of its rows is saved"), problems
    session.expect_pager(back=False, forth=True)
    session.turn(">>", "500 (501 - 1000) Records, Page 2")


def open_both_sets(session):
    session.open("A.bak", "Shop-Full", "Other")
    session.wait_until_idle()
    assert [name for name, level in session.items() if level == 0] == [SHOP, OTHER]
    for caption in (SHOP, OTHER):
        session.expand(session.below(caption)[0])
    session.expand("Tables(7)")
    session.expand("Tables(1)")
    session.show("dbo.Shelves")
    session.expect_rows("3 (1 - 3) Records, Page 1")
    assert session.rows()[0] == ["A1", "12.5"]
    session.show("dbo.Customers")
    session.expect_rows("4 (1 - 4) Records, Page 1")
    session.program.picture("36-both-sets")
    session.toggle("dbo.Shelves")
    session.toggle("dbo.Customers")
    tables = [list(Scripts(folder).tables) for folder in session.save_to_files()]
    assert sorted(tables) == [["dbo.Customers"], ["dbo.Shelves"]], tables


def stop_opening(session):
    program = session.program
    program.key("ctrl+o")
    session.type_path("large.bak")
    session.tick(session.wizard, pyatspi.ROLE_RADIO_BUTTON, ADVANCED)
    session.next()
    session.choose_sets("Sized")
    session.next()
    # While it reads, the program has little time for questions: where "Stop" will be is known from the last time.
    stop = next(node for window in program.application if window.name == READING for node in window
                if node.name == "Stop").queryComponent().getExtents(pyatspi.DESKTOP_COORDS)
    # The work doesn't wait for the answer. So the display is asked, which is quick, and the answer is a key.
    def shown(name):
        return set(output("xdotool", "search", "--onlyvisible", "--name", f"^{name}$").split())

    with session.slowed():
        program.press(session.wizard, "Finish")
        wait_for("the progress", lambda: shown(READING))
        others = shown(PRODUCT)
        output("xdotool", "mousemove", stop.x + 20, stop.y + 10, "click", 1)
        question = wait_for("the question", lambda: shown(PRODUCT) - others)
        program.picture("37-reading")
        program.key("Return")
        # At full speed the rest may be read before the key arrives. The next message has the same name.
        wait_for("the answer", lambda: not question & shown(PRODUCT))
    program.message("User has aborted the process.")
    assert session.items() == [] and session.rows() == []
    program.key("ctrl+s")
    program.message("No database is opened.")


def open_damaged(session):
    """The file ends in the middle of the first set."""
    program = session.program
    session.open("C.bak", "Shop-Full")
    wait_for("an answer", lambda: session.is_idle() or any(
        window.getRole() == pyatspi.ROLE_DIALOG and window.name == PRODUCT for window in program.windows()))
    program.picture("38-damaged")
    if not session.is_idle():
        program.key("Return")
        session.wait_until_idle()


def open_without_version(session):
    """The start and the end of the file are lost, and what tells the server's version. Who is asked to choose it finds the
    rest as before."""
    program = session.program
    path = session.backups / "headless.bak"
    subprocess.run([session.programs / "bakmake", "shop", path, "--version", "661"], check=True)
    with open(path, "r+b") as file:
        file.write(b"\x55" * 120_000)
        file.seek(-100_000, os.SEEK_END)
        file.write(b"\x55" * 100_000)
    program.key("ctrl+o")
    session.type_path(path.name)
    session.tick(session.wizard, pyatspi.ROLE_RADIO_BUTTON, ADVANCED)
    session.next()
    session.choose_sets("Backup 1")
    session.next()
    program.press(session.wizard, "Finish")
    program.message(re.compile("Please manually choose the relevant SQL version"))
    assert text_of(program.find(session.wizard, pyatspi.ROLE_TEXT, BAK_PATH)) == str(path)
    assert is_checked(program.find(session.wizard, pyatspi.ROLE_RADIO_BUTTON, ADVANCED))
    session.tick(session.wizard, pyatspi.ROLE_CHECK_BOX, AUTO_DETECT, on=False)
    session.tick(session.wizard, pyatspi.ROLE_RADIO_BUTTON, VERSIONS[2])
    session.next()
    session.choose_sets("Backup 1")
    session.next()
    program.press(session.wizard, "Finish")
    program.message(re.compile("as you have chosen"), picture="38-chosen-version")
    session.wait_until_idle()
    session.expand(session.items()[1][0])
    assert "Tables(7)" in dict(session.items())


def browse_losses(session):
    """Two pages of one table are zeroed, in one of two sets."""
    program = session.program
    session.open("D.bak", "Holey", "Whole")
    session.wait_until_idle()
    holey, database, whole, _ = [name for name, _ in session.items()]
    session.expand(database)
    session.expand("Tables(2)")
    with announcements() as heard:
        session.show("dbo.Big")
        notice = program.find(session.frame, pyatspi.ROLE_ALERT)
        missing = int(re.match(r"(\d+) of 1237 rows are missing: 2 pages can't be read", notice.name)[1])
        wait_for("the announcement", lambda: notice.name in heard())
    program.picture("38-losses")
    session.turn(">>", f"{1237 - missing - 500} (501 - {1237 - missing}) Records, Page 2, {notice.name}")
    sentence = notice.name
    session.show("dbo.東京の한글")
    session.expect_rows("500 (1 - 500) Records, Page 1")
    assert not is_shown(notice)

    session.toggle("Tables(2)")
    session.toggle(whole)
    program.key("ctrl+s")
    session.choose_target("Batch File")
    program.press(session.saving_mode, "OK")
    assert session.result("38-losses-saved") == ["Not everything is saved:", f"{holey}:", f"dbo.Big:  {sentence}"]


@contextlib.contextmanager
def announcements():
    """Gives a function that answers the names of what has appeared since, as screen readers are told."""
    names = []

    def listen(event):
        if event.detail1:
            names.append(event.source.name)

    def heard():
        while GLib.MainContext.default().iteration(False):
            pass
        return names
    pyatspi.Registry.registerEventListener(listen, "object:state-changed:showing")
    yield heard
    pyatspi.Registry.deregisterEventListener(listen, "object:state-changed:showing")


def read_help(session):
    program = session.program
    program.key("F1")
    program.message(f"{PRODUCT}.pdf file does not exist. Please, reinstall the software.")
    program.key("ctrl+w")
    program.message(re.compile("^No program could be started to open.*example.invalid", re.DOTALL))
    program.key("alt+h", "a")
    about = program.wait_for_window(f"About {PRODUCT}")
    program.picture("39-about")
    links = [label.name for label in program.search(about, pyatspi.ROLE_LABEL) if "example.invalid" in label.name]
    assert len(links) == 3, links
    program.press(about, "OK")


def close(session):
    program = session.program
    question = " Please confirm if you want to close the application?"
    program.key("alt+F4")
    program.message(question, answer="No", picture="40-close")
    assert program.process.poll() is None and session.work_folders()
    # What was typed for the server was kept in memory alone.
    for file in (file for place in session.written_folders for file in place.rglob("*") if file.is_file()):
        content = file.read_bytes()
        assert PASSWORD.encode() not in content and PASSWORD.encode("utf-16le") not in content, file
    program.key("alt+F4")
    program.message(question, answer="Yes")
    assert program.process.wait(PATIENCE) == 0
    assert session.work_folders() == [] and (session.temp / "letter.txt").is_file()


STEPS = [start, choose_file, stop_search, choose_sets, fill_tree, show_rows, turn_sorted_page, resize,
         hide_toolbar, show_scripts, use_menus, save_to_files, save_to_server, stop_saving, open_both_sets,
         stop_opening, open_damaged, open_without_version, browse_losses, read_help, close]


def run(steps):
    programs, pictures = (pathlib.Path(argument).resolve() for argument in sys.argv[1:3])
    pictures.mkdir(parents=True, exist_ok=True)
    (pictures / "failed.png").unlink(missing_ok=True)
    with contextlib.ExitStack() as cleanup:
        folder = pathlib.Path(cleanup.enter_context(tempfile.TemporaryDirectory()))
        start_display(cleanup.callback)
        session = Session(programs, folder, pictures)
        cleanup.callback(session.end)
        for step in steps:
            started = time.monotonic()
            try:
                step(session)
            except BaseException:
                session.program.picture("failed")
                raise
            print(f"{step.__name__.replace('_', ' ')}: {time.monotonic() - started:.1f} s", flush=True)


if __name__ == "__main__":
    run(STEPS)
