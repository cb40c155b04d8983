#!/usr/bin/env python3
"""Loads the scripts of made backups into a database that refuses some of their statements.

  check_loading.py BAKDUMP BAKMAKE
"""
import pathlib
import subprocess
import sys
import tempfile

from scriptserver import CommitBatch, Database, Ending, load


def refusing(*beginnings):
    return lambda statement: statement.startswith(beginnings) and "[RecoverySteps]" not in statement[:40]


def rowsOf(database):
    return {name: table.rows for name, table in database.tables.items()}


class Loading:
    def __init__(self, folder):
        self.folder, self.wrong = folder, []
        self.whole = Database()
        load(self.whole, folder)

    def expect(self, what, found, expected):
        if found != expected:
            self.wrong.append(f"{what}: {found!r}, expected {expected!r}")

    def run(self, database, *beginnings, **options):
        sessions, isWhole = load(database, self.folder, refusing(*beginnings), **options)
        self.expect("comes to its end", isWhole, True)
        return sessions[-1].printed

    def refusedRows(self):
        """One statement is lost, and told; the next run adds nothing twice."""
        database = Database()
        expected = rowsOf(self.whole) | {"dbo.big": rowsOf(self.whole)["dbo.big"] - 250}
        for _ in range(2):
            printed = self.run(database, "INSERT INTO [dbo].[Big] ([ID], [Town], [Price], [Since]) VALUES\r\n(251,")
            self.expect("rows", rowsOf(database), expected)
            self.expect("printed", printed[:-1], ["Not complete: dbo.Big (250 rows are not loaded)"])

    def fullDisk(self):
        """Tables that got nothing are filled by the next run, but for those whose triggers would run."""
        database = Database()
        self.run(database, "INSERT INTO [dbo].", "BULK INSERT")
        self.expect("rows", sum(rowsOf(database).values()), 2)
        self.run(database)
        self.expect("rows", rowsOf(database), rowsOf(self.whole) | {"dbo.customers": 0})

    def otherScripts(self):
        """What another load has left behind says nothing about these scripts."""
        database = Database()
        self.run(database, "CREATE TABLE [dbo].[Even]")
        database.steps[-2][1] = "Recovered_BAK_other"
        before = rowsOf(database)
        sessions, isWhole = load(database, self.folder)
        self.expect("ends at once", (isWhole, len(sessions), rowsOf(database)), (False, 1, before))

    def foreignTable(self):
        """A table that was there before gets no row."""
        database = Database()
        load(database, self.folder)
        other = Database()
        other.tables["dbo.big"] = database.tables["dbo.big"]
        other.objects.add("dbo.Big")
        other.tables["dbo.big"].rows = 0
        printed = self.run(other)
        self.expect("rows", rowsOf(other), rowsOf(self.whole) | {"dbo.big": 0})
        self.expect("printed", printed[0], f"Not created: dbo.Big ({rowsOf(self.whole)['dbo.big']} rows are not loaded)")

    def refusedBulkFile(self):
        """It is loaded later, and then nothing is left to remember."""
        database = Database()
        printed = self.run(database, "BULK INSERT")
        self.expect("printed", printed[0], "Not complete: dbo.Documents (4 rows are not loaded)")
        self.expect("printed", self.run(database, isResumed=True), [])
        self.expect("rows", rowsOf(database), rowsOf(self.whole))
        self.expect("steps", database.steps, None)

    def refusedTable(self):
        """It costs itself and its own; a plainer form of it may be taken."""
        database = Database()
        printed = self.run(database, "CREATE TABLE [dbo].[Even]")
        self.expect("rows", rowsOf(database).keys(), rowsOf(self.whole).keys() - {"dbo.even"})
        self.expect("printed", printed[0], f"Not created: dbo.Even ({rowsOf(self.whole)['dbo.even']} rows are not loaded)")
        database = Database()
        printed = self.run(database, "CREATE TYPE [dbo].[PhoneNumber]")
        self.expect("rows", rowsOf(database), rowsOf(self.whole))
        self.expect("printed", [line.partition(",")[0] for line in printed[:-1]],
                    ["Not created: dbo.PhoneNumber", "Not created: dbo.Customers"])


    def runAgain(self, what, database):
        """It brings what is missing; where only the answer about the end was lost, it says that all was loaded before."""
        wasWhole = database == self.whole
        run = CommitBatch(database, self.folder)
        self.expect(what + ": exit code", run.run(["SERVER", "DATABASE"]), 2 if wasWhole else 0)
        self.expect(what + ": all is there", database == self.whole, True)
        return run

    # How a load can end before its time, and the exit code of the loading program then.
    ENDINGS = {"called off": -1073741510, "crashed": -1073741819, "connection lost": 1, "connection lost in silence": 0}

    def cutShort(self, step=1):
        """A second run makes up for whatever the first had not done, and says nothing of what is there."""
        whole = Ending()
        self.expect("exit code", CommitBatch(Database(), self.folder, ending=whole).run(["SERVER", "DATABASE"]), 0)
        for after in range(0, whole.count, step):
            for kind, code in self.ENDINGS.items():
                what = f"{kind} after statement {after}"
                database = Database()
                first = CommitBatch(database, self.folder, ending=Ending(after, code))
                isTold = first.run(["SERVER", "DATABASE"]) != 0 and "Done." not in first.shown
                self.expect(what + ": is told", isTold or database == self.whole, True)
                second = self.runAgain(what, database)
                self.expect(what + ": refused", [one for session in second.sessions for one in session.refused], [])
                if len(self.wrong) > 20:
                    return

    def refusedNotes(self):
        """What the server could not take note of is told as missing, and made up for. (Rows are not, where their table
        has got triggers meanwhile.)"""
        notes = []
        isNote = lambda statement: statement.startswith("INSERT INTO [dbo].[RecoverySteps]")
        CommitBatch(Database(), self.folder, lambda one: isNote(one) and notes.append(one)).run(["SERVER", "DATABASE"])
        for note in notes:
            if self.whole.guarded and "VALUES (1000000" in note:
                continue
            database, left = Database(), [note]
            first = CommitBatch(database, self.folder, lambda one: one in left and left.remove(one) is None)
            isTold = first.run(["SERVER", "DATABASE"]) != 0 and "Done." not in first.shown
            self.expect(f"{note[:90]}: is told", isTold or database == self.whole, True)
            self.runAgain(note[:90], database)

    def loadedTwice(self):
        """Who loads what was loaded hears so, and nothing else: neither are they loaded again, nor are they all there,
        when a table was dropped since."""
        database = Database()
        load(database, self.folder)
        second = CommitBatch(database, self.folder)
        self.expect("exit code", second.run(["SERVER", "DATABASE"]), 2)
        self.expect("says that it is done", "Done." in second.shown, False)
        self.expect("printed", [len(session.printed + session.refused) for session in second.sessions], [1])
        self.expect("all is there", database == self.whole, True)

    def loadedBeforeOthers(self):
        """The note of an earlier load says nothing once others have begun to load theirs."""
        database = Database()
        database.properties = set(self.whole.properties)
        database.steps = {-2: [1, "another mark", 0]}
        run = CommitBatch(database, self.folder)
        self.expect("exit code", run.run(["SERVER", "DATABASE"]), 1)
        self.expect("says that it is done", "Done." in run.shown, False)

    def loadedOnceEmptied(self):
        """Where nothing is left but the note of an earlier load, all comes in again."""
        database = Database()
        database.properties = set(self.whole.properties)
        self.expect("exit code", CommitBatch(database, self.folder).run(["SERVER", "DATABASE"]), 0)
        self.expect("all is there", database == self.whole, True)


# Each with its backup: a small shop has bulk files, a long table has none.
PARTS = {("shop",): ("refusedRows", "fullDisk", "otherScripts", "foreignTable", "refusedBulkFile", "refusedTable", "cutShort",
                     "refusedNotes", "loadedTwice", "loadedBeforeOthers", "loadedOnceEmptied"),
         ("orders", "--rows", "1100"): ("cutShort", "refusedNotes", "loadedTwice")}


def main():
    wrong = []
    for (kind, *options), parts in PARTS.items():
        with tempfile.TemporaryDirectory() as folder:
            backup = pathlib.Path(folder) / "made.bak"
            subprocess.run([sys.argv[2], kind, backup, *options], check=True)
            saved = subprocess.run([sys.argv[1], "save", folder, backup], capture_output=True, text=True, check=True)
            loading = Loading(pathlib.Path(saved.stdout.strip()))
            for part in parts:
                loading.wrong = []
                getattr(loading, part)()
                wrong += [f"{kind}, {part}: {line}" for line in loading.wrong]
    print("\n".join(wrong) or f"{sum(map(len, PARTS.values()))} passed")
    return bool(wrong)


if __name__ == "__main__":
    sys.exit(main())
