// Cells are filled one after the other, with Tab between them: each holds its text, and the former one if somebody has
// thought better of it.

#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

// Fills a random run of cells in reading order, by typing or through F2, and sometimes undoes the
// text before going on. A table of expected texts is kept alongside and compared with the whole
// grid at the end, so cells outside the run are checked too.
class FillingWishes : public FixtureOf<CZavuGridCtrl> {};

TEST_F(FillingWishes, TabLeadsFromCellToCell) {
    constexpr int kRows = 3;
    constexpr int kColumns = 3;
    Fill(grid, kRows, kColumns, 120);
    user::TryWishes([&](user::Wish& wish) {
        owner.isDialog = wish.Maybe();
        std::vector<Texts> cells(kRows, Texts(kColumns));
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                cells[row][column] = wish.Pick({"", "tea", "old text"});
                grid.GetItem(Id(row, column))->SetValue(_variant_t(FromUtf8(cells[row][column])));
            }
        }
        grid.SetFocus();
        const int first = wish.Number(0, kRows * kColumns - 1);
        grid.SetCurSel(Id(first / kColumns, first % kColumns));
        // Never before the first, so at least one cell is filled and Tab is not pressed on the
        // last one.
        const int last = wish.Number(first, kRows * kColumns - 1);
        for (int cell = first; cell <= last; ++cell) {
            // Cells are numbered row by row: with three columns, cell 5 is row 1, column 2.
            const Id id(cell / kColumns, cell % kColumns);
            EXPECT_EQ(grid.GetCurSelItemID(), id);
            const CString text(wish.Pick({u"Goods", u"3.3", u"x"}));
            if (wish.Maybe(4)) {
                wish.Keys({VK_F2});
                wish.Enter(::GetFocus(), text);
            } else {
                wish.TypeWithSlips(text);
            }
            if (wish.Maybe(4)) {
                // Undoes until the editor has nothing left to undo, with a limit of 20 steps. The
                // expected table is left alone, so the former text must come back.
                for (int steps = 0; ::SendMessage(::GetFocus(), EM_CANUNDO, 0, 0) && steps < 20; ++steps) {
                    wish.Keys({VK_CONTROL, 'Z'});
                }
            } else {
                cells[id.m_nRow][id.m_nColumn] = ToUtf8(text);
            }
            wish.Keys({cell < last ? VK_TAB : VK_RETURN});
        }
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                EXPECT_EQ(ToUtf8(grid.GetItem(Id(row, column))->FormatItem()), cells[row][column])
                    << row << "/" << column;
            }
        }
        // Leaves no open cell to the next round.
        grid.EndEdit(GridEndEdit::Cancelled, FALSE);
    });
}

}  // namespace
