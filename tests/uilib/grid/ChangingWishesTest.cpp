// Somebody changes records of a table that they have sorted, grouped and filtered: what they meant is in the record
// that they saw, and all others are as they were.

#include <array>
#include <map>

#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

// Write walks from a column to kNote by counting up, and Arrange and Clear draw from ranges of
// these values, so kNote has to stay the last real column and kKey has to come before all that can
// be written.
enum { kKey, kTown, kCount, kNote, kColumns };
using Record = std::array<std::string, kColumns>;

// Each step is done twice: by hand in the grid, and by assignment in records. Since rows move,
// vanish behind a filter or are created anew, a row is tied to its record by the text of its key
// column and never by its position.
class ChangingWishes : public FixtureOf<WillingGrid> {
protected:
    // The second control lies below the grid, which ends at 560, so that a click on it takes the
    // focus without touching a cell. No row is added here; Reset does that for each wish.
    ChangingWishes() {
        grid.MoveWindow(0, 0, 600, 560);
        other.Create(WS_CHILD | WS_VISIBLE, CRect(0, 570, 100, 594), &owner, 8);
        grid.m_Options.groupByBox = true;
        Fill(grid, 0, kColumns, 120);
        grid.EnableFilterBar();
    }

    // One grid serves all wishes, so the filter, groups, sorting and layout direction that the
    // last one left are taken back before new records come in.
    void Reset(user::Wish& wish) {
        grid.ClearFilterBar();
        grid.RemoveAllRows();
        // Removing a group moves the others up, so the first one is taken until none is left.
        while (grid.GetColumnsInfo().GetGroupColumnCount() > 0) {
            grid.RemoveGroupByColumn(grid.GetColumnsInfo().GetGroupColumn(0));
        }
        grid.RemoveSortColumn(-1);
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        grid.m_Options.editOnFirstClick = wish.Maybe();
        records.clear();
        // Counting down gives unique keys in falling order: three rows are added as k3, k2, k1.
        // The map sorts them as text, with k10 before k2, so the two orders differ from the start.
        for (int rows = wish.Number(1, 12); rows > 0; --rows) {
            const std::string key = "k" + std::to_string(rows);
            const int count = wish.Number(1, 4);
            records[key] = {key, wish.Pick({"Ulm", "Bern", "York"}), std::to_string(count), wish.Pick({"", "x", "y"})};
            Add(records[key]);
        }
        grid.AdjustLayout();
        user::Pump();
    }
    // Both a new start and the reload in Write come through here, so a record that was cleared or
    // changed has to survive the way from text to cell.
    void Add(const Record& record) {
        const auto& [key, town, count, note] = record;
        CZavuGridRow* const row =
            AddRow(grid, {_variant_t(FromUtf8(key)), _variant_t(FromUtf8(town)),
                          _variant_t(LONG{std::atoi(count.c_str())}), _variant_t(FromUtf8(note))});
        // KeyOf relies on this text, so typing must not be able to change it.
        row->GetItem(kKey)->SetReadOnly();
        // atoi makes 0 of an empty text; without this, a cleared count would come back from a
        // reload as 0.
        if (count.empty()) {
            row->GetItem(kCount)->ClearValue();
        }
    }
    // Reads the records back as displayed text, keyed like the expected ones, so the order of rows
    // plays no part. Rows that a filter hides have to be among them, or the comparison in the test
    // fails.
    std::map<std::string, Record> Held() {
        std::map<std::string, Record> held;
        for (const CZavuGridRow* const row : grid.GetAllRows()) {
            Record& record = held[KeyOf(*row)];
            for (int column = 0; column < kColumns; ++column) {
                record[column] = ToUtf8(row->GetItem(column)->FormatItem());
            }
        }
        return held;
    }
    static std::string KeyOf(const CZavuGridRow& row) { return ToUtf8(row.GetItem(kKey)->FormatItem()); }
    /// What can be seen of the records, from above.
    std::vector<CZavuGridRow*> Seen() {
        // Group lines are left out because they hold no record, and a row cut off by the lower
        // edge because its middle may be out of reach for a click. The pointers are good only
        // until the rows are loaded anew.
        std::vector<CZavuGridRow*> rows;
        grid.ForEachRow(0, grid.CountShownRows() - 1, [&](CZavuGridRow& row) {
            if (!row.IsAutoGroup() && row.GetRect().bottom <= grid.GetListRect().bottom) {
                rows.push_back(&row);
            }
            return true;
        });
        return rows;
    }

    // ---- another arrangement ----

    void Arrange(user::Wish& wish) {
        const int column = wish.Number(kKey, kNote);
        // Two of the four numbers lead to the caption.
        switch (wish.Number(1, 4)) {
            case 1:
                wish.Note("groups by column " + std::to_string(column));
                if (!grid.GetColumnsInfo().IsGroupColumn(column)) {
                    grid.InsertGroupByColumn(0, column);
                    grid.AdjustLayout();
                    user::Pump();
                }
                break;
            case 2: {
                // The empty text stands twice among the five, so that filters also go away again.
                // The letter r occurs in Bern and York but not in Ulm.
                const CString text = wish.Pick({u"", u"", u"1", u"x", u"r"});
                wish.Note("filters column " + std::to_string(column));
                wish.Enter(*grid.GetColumnsInfo().GetColumnFilterEdit(column), text);
                break;
            }
            default:
                wish.Click(grid, Header(column).CenterPoint(), "the caption of column " + std::to_string(column));
        }
    }

    // ---- changes ----

    void GoTo(user::Wish& wish, const CZavuGridRow& row, int column) {
        const Id cell(row.GetRowId(), column);
        // Without a current cell the arrows have no place to start from, so then only the click is
        // left.
        if (wish.Maybe() || grid.GetCurSelItemID().IsNull()) {
            wish.Click(grid, Middle(cell.m_nRow, column), "column " + std::to_string(column) + " of " + KeyOf(row));
            return;
        }
        // In an editor the arrows would move the caret.
        if (grid.GetEditedRow()) {
            wish.Keys({VK_RETURN});
        }
        if (CWnd::GetFocus() != &grid && grid.IsChild(CWnd::GetFocus())) {
            wish.Keys({VK_DOWN});  // out of the filter
        } else {
            grid.SetFocus();
        }
        wish.Note("walks to column " + std::to_string(column) + " of " + KeyOf(row));
        // Rows come first, then columns: from row 2, column 1 to row 4, column 3 it takes two
        // Downs and two Rights, or two Lefts for somebody who reads from the right. The limit ends
        // the walk if the cell is never reached.
        for (int steps = 0; grid.GetCurSelItemID() != cell && steps < 60; ++steps) {
            const Id now = grid.GetCurSelItemID();
            user::Keys({now.m_nRow < cell.m_nRow                                ? VK_DOWN
                        : now.m_nRow > cell.m_nRow                              ? VK_UP
                        : (now.m_nColumn < column) != wish.Who().readsFromRight ? VK_RIGHT
                                                                                : VK_LEFT});
        }
    }
    /// A cell, and with Tab perhaps those behind it.
    void Write(user::Wish& wish, const CZavuGridRow& row) {
        // The record is looked up before anything is typed, because row is not to be used after
        // the reload below. A reference into the map stays good.
        Record& record = records[KeyOf(row)];
        int column = wish.Number(kTown, kNote);
        GoTo(wish, row, column);
        for (;; ++column) {
            const CString text =
                column == kCount ? wish.Write(wish.Number(0, 30)) : CString(wish.Pick({u"Ulm", u"Rom", u"a b"}));
            wish.Note("wants in column " + std::to_string(column) + " of " + record[kKey], text);
            // The editor may be open already, by F2, by a first click or by Tab, or typing itself
            // has to open it; the branches below cover both.
            if (wish.Maybe(3)) {
                wish.Keys({VK_F2});
            }
            if (grid.GetEditedRow()) {
                wish.Enter(::GetFocus(), text);
            } else if (wish.Maybe()) {
                wish.TypeWithSlips(text);
            } else {
                // The reload falls between the first letter and the rest: of "Ulm", the U comes
                // before and "lm" after. What has been begun must neither get lost nor land in
                // another record, though the rows return in the order of their keys.
                wish.Type(text.Left(1));
                wish.Note("sees the program load the records anew");
                const auto held = Held();
                grid.RemoveAllRows();
                std::ranges::for_each(held, [this](const auto& each) { Add(each.second); });
                user::Pump();
                wish.Type(text.Mid(1));
            }
            record[column] = ToUtf8(text);
            // Behind the last column Tab would leave the record, so writing ends there at the
            // latest.
            if (column == kNote || wish.Maybe()) {
                break;
            }
            wish.Keys({VK_TAB});
        }
        // With 4 nothing is done, and an editor may stay open into the next step.
        const int end = wish.Number(1, 4);
        if (end == 1) {
            wish.Click(other, user::MiddleOf(other), "another control");
        } else if (end == 2) {
            // Asked for anew, since what was written may have moved rows or put them behind the
            // filter.
            const CZavuGridRow& next = *wish.Pick(Seen());
            wish.Click(grid, Middle(next.GetRowId(), kKey), "record " + KeyOf(next));
        } else if (end == 3) {
            wish.Keys({VK_RETURN});
        }
    }
    // Needs at least one visible record, as the numbers are drawn up to size minus one.
    void Clear(user::Wish& wish) {
        const std::vector<CZavuGridRow*> seen = Seen();
        const int first = wish.Number(0, static_cast<int>(seen.size()) - 1);
        const int last = wish.Number(first, static_cast<int>(seen.size()) - 1);
        const int column = wish.Number(kTown, kNote);
        wish.Note("clears column " + std::to_string(column) + " from " + KeyOf(*seen[first]) + " to " +
                  KeyOf(*seen[last]));
        // The expectation is written down before the grid is touched, while the rows are still
        // those that were seen. Group lines in between are not among them and have no record to
        // change.
        for (int row = first; row <= last; ++row) {
            records[KeyOf(*seen[row])][column] = "";
        }
        GoTo(wish, *seen[first], column);
        // The click in GoTo may have opened an editor, where Shift with an arrow would select text
        // instead of cells.
        if (grid.GetEditedRow()) {
            wish.Keys({VK_ESCAPE});
        }
        const Id end(seen[last]->GetRowId(), column);
        if (first < last && wish.Maybe()) {
            // Shift is held for this block only.
            const user::HeldKey shift(VK_SHIFT);
            wish.Click(grid, Middle(end.m_nRow, column), "the last with Shift");
        } else {
            // With a single row the selection already ends there, and no key is pressed.
            for (int steps = 0; grid.GetLastSelItemID().m_nRow < end.m_nRow && steps < 40; ++steps) {
                wish.Keys({VK_SHIFT, VK_DOWN});
            }
        }
        grid.ClearSelectedItems();
    }

    CEdit other;
    // What the grid should hold, by key; Reset, Write and Clear keep it up to date.
    std::map<std::string, Record> records;
};

TEST_F(ChangingWishes, TheRecordHoldsWhatWasWrittenIntoItsLine) {
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        for (int steps = wish.Number(1, 6); steps > 0; --steps) {
            const std::vector<CZavuGridRow*> seen = Seen();
            // If the filter hides everything, only another arrangement can bring records back.
            if (seen.empty() || wish.Maybe(3)) {
                Arrange(wish);
            } else if (wish.Maybe(4)) {
                Clear(wish);
            } else {
                Write(wish, *wish.Pick(seen));
            }
        }
        // Takes the focus from an editor that is still open, so that its text is in the record
        // before the comparison.
        wish.Click(other, user::MiddleOf(other), "another control");
        // Comparing whole maps also finds records that were lost, and changes in those that nobody
        // touched.
        EXPECT_EQ(Held(), records);
    });
}

}  // namespace
