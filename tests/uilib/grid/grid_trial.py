#!/usr/bin/python3
"""Works the gallery's grids with real keys and mouse; the clipboard and the accessibility bus tell what happened.

Usage: dbus-run-session -- grid_trial.py FOLDER-WITH-PROGRAMS [FOLDER-FOR-PICTURES]
"""

import pathlib
import sys
import unittest

sys.path.append(str(pathlib.Path(__file__).parents[2] / "support"))
from trial import ScreenReader, Trial, wait_for  # noqa: E402
from virtual_display import clipboard  # noqa: E402

ROW_HEIGHT = 18


class GridTrial(Trial):
    program_name = "gallery"
    title = "Gallery"

    def open_page(self, name):
        self.accessible(name=name).queryAction().doAction(0)
        return wait_for("the grid", lambda: next((each for each in self.windows() if "ZAVUGridCtrl" in each.kind), None))

    def cell(self, table, row, column):
        """Behind the row's header."""
        return table[row][column + 1]

    def test_edit_and_copy_by_keys(self):
        grid = self.open_page("Grid: cells")
        table = self.accessible(name="GridControl", role="table")
        self.assertEqual([table[0].getRoleName(), table[0][0].getRoleName(), table[0][1].getRoleName()],
                         ["table row", "table row header", "table cell"])
        self.assertEqual(self.cell(table, 0, 1).description, "Town")

        reader = ScreenReader()
        self.addCleanup(reader.stop)
        # The corner selects everything, and gives the grid the keyboard.
        self.xdotool("mousemove", grid.x + 10, grid.y + 10, "click", 1)
        self.xdotool("key", "Home", "Left")
        wait_for("the reader to name the cell", lambda: reader.says("Row 1, Column 2"))
        self.xdotool("key", "Left", "Down")
        wait_for("the reader to name the next one", lambda: reader.says("Row 2, Column 1"))
        self.cell(table, 3, 1).queryComponent().grabFocus()
        wait_for("the cell that the reader goes to", lambda: reader.says("Row 4, Column 2"))
        self.xdotool("key", "Left", "Up", "Up")
        reader.forget()
        self.xdotool("type", "Rye")
        wait_for("the editor", lambda: (self.find(kind="Edit") or grid).text == "Rye")
        wait_for("the reader to name the editor", lambda: reader.says("Row 2, Column 1"))
        reader.forget()
        self.xdotool("key", "Return")
        wait_for("the reader to name the cell again", lambda: reader.says("Row 2, Column 1"))
        self.xdotool("key", "Home", "shift+Down", "shift+Right", "alt+c")
        wait_for("the text", lambda: clipboard().split() == ["Apples", "Aarhus", "Rye", "Delft"])
        self.assertIn("<TD>Rye</TD>", clipboard("text/html"))
        self.assertIn("ZAVUGridCtrlFmt2", clipboard("TARGETS"))
        self.picture("cells")

    def test_a_reader_hears_of_ticks_and_makes_them(self):
        self.open_page("Grid: cells")
        paid = self.cell(self.accessible(name="GridControl", role="table"), 2, 8)
        reader = ScreenReader()
        self.addCleanup(reader.stop)
        paid.queryComponent().grabFocus()
        wait_for("the cell", lambda: reader.says("Row 3, Column 9"))
        action = paid.queryAction()
        toggle = next(index for index in range(action.nActions) if action.getName(index).lower() == "toggle")
        for act, is_ticked in ((lambda: self.xdotool("key", "space"), True), (lambda: action.doAction(toggle), False)):
            reader.forget()
            act()
            wait_for("the reader to hear of it", lambda: reader.listen() or reader.ticks)
            self.assertEqual([ticked for _, ticked in reader.ticks], [is_ticked])

    def test_filter_popup_by_keys(self):
        self.open_page("Grid: filters")
        table = self.accessible(name="GridControl", role="table")
        self.click(self.find(text="&Values..."))
        wait_for("the popup", lambda: self.find(text="Cancel"))
        self.xdotool("type", "jam")
        self.picture("filter popup")
        self.xdotool("key", "Return")
        top = table[9].queryComponent()
        wait_for("the first jam to move up", lambda: top.getExtents(0).y < table.queryComponent().getExtents(0).y + 3 * ROW_HEIGHT)

    def test_columns_by_keys(self):
        """Sorted, hidden, brought back and grouped, all without a mouse."""
        self.open_page("Grid: filters")
        table = self.accessible(name="GridControl", role="table")

        def expect(description, row, column, text):
            wait_for(description, lambda: self.cell(table, row, column).queryText().getText(0, -1) == text)

        self.xdotool("key", "Tab", "Home", "Right", "alt+s")
        expect("towns in order", 0, 1, "Aarhus")
        self.xdotool("key", "alt+s")
        expect("the last town first", 0, 1, "Delft")
        self.xdotool("key", "alt+h")
        is_shown = lambda: self.cell(table, 0, 1).queryComponent().getExtents(0).width > 0
        wait_for("the towns to go", lambda: not is_shown())
        self.xdotool("key", "alt+c")
        wait_for("the chooser", lambda: self.find(text="Columns"))
        self.xdotool("key", "Down", "Return")
        wait_for("the towns to come back", is_shown)
        self.xdotool("key", "Home", "Right", "alt+g")
        wait_for("a heading", lambda: table[0].queryText().getText(0, -1) == "Town: Delft")
        self.picture("grouped by keys")

    def test_a_column_is_dragged_to_the_chooser(self):
        grid = self.open_page("Grid: groups")
        self.click(self.find(text="&Columns..."))
        chooser = wait_for("the chooser", lambda: self.find(text="Columns"))
        self.xdotool("mousemove", grid.x + 100, grid.y + 55, "mousedown", 1, "mousemove", grid.x + 300, grid.y + 150)
        self.xdotool("mousemove", *chooser.center())
        self.picture("column drag")
        self.xdotool("mouseup", 1)
        self.accessible(name="Goods", role="list item")


if __name__ == "__main__":
    unittest.main()
