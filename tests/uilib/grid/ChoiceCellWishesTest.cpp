// Cells whose value is chosen instead of written.

#include "platform/app/controls/ComboBox.h"
#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"
#include "uilib/grid/items/GridCheckItem.h"
#include "uilib/grid/items/GridColorItem.h"

namespace {

constexpr int kRows = 4;
// Change treats all up to kWritten as cells with options, so the two have to stay in front.
enum { kChosen, kWritten, kPaid, kInk, kColumns };
// Names that begin alike are wanted here: typing "Apple pie" passes "Apple", which is an option
// too and comes later in the list, and "2 eggs" and "200 g" share their first digit. Picking the
// first match for the first letters would choose wrongly.
constexpr LPCTSTR kGoods[] = {u"Tea",   u"Eggs", u"Apples", u"Apple pie", u"Apple",
                              u"Olive", u"Salt", u"Umbra",  u"2 eggs",    u"200 g"};

// The expected texts are first read from the grid itself, then Change replaces the one it is about
// to alter and acts it out by mouse or keyboard. At the end all cells are compared, so a choice
// that lands in a neighbour is found as well.
class ChoiceCellWishes : public FixtureOf<CZavuGridCtrl> {
protected:
    ChoiceCellWishes() {
        other.Create(WS_CHILD | WS_VISIBLE, CRect(0, 300, 100, 324), &owner, 8);
        Fill(grid, kRows, kColumns, 140);
        for (int row = 0; row < kRows; ++row) {
            // Both columns offer the same goods in the same order and differ only in that the
            // first is read-only.
            for (const int column : {kChosen, kWritten}) {
                CZavuGridItem& item = *grid.GetItem(Id(row, column));
                for (const LPCTSTR option : kGoods) {
                    item.AddOption(option);
                }
                item.SetReadOnly(column == kChosen);
            }
            // Rows 1 and 3 get a label beside the box, rows 0 and 2 an empty one.
            grid.GetRow(row)->ReplaceItem(kPaid, new CZavuGridCheckItem(false, row % 2 ? u"Paid" : u""));
            grid.GetRow(row)->ReplaceItem(kInk, new CZavuGridColorItem(RGB(1, 2, 3)));
        }
    }

    // Ends with the cell selected, whether or not a click has opened its editor; the callers go on
    // from there.
    void GoTo(user::Wish& wish, Id cell) {
        // In the same cell, a click would only move the caret.
        if (grid.GetEditedRow()) {
            wish.Keys({VK_RETURN});
        }
        // What is typed twice without a pause would be one name.
        if (grid.GetCurSelItemID() == cell || wish.Maybe()) {
            wish.Click(grid, Middle(cell.m_nRow, cell.m_nColumn), "the cell");
            return;
        }
        // The focus may still be in the other control, where the arrows would not reach the grid.
        grid.SetFocus();
        // First to the row, then to the column; the limit keeps a selection that is stuck from
        // looping forever.
        for (int steps = 0; grid.GetCurSelItemID() != cell && steps < 60; ++steps) {
            const Id now = grid.GetCurSelItemID();
            wish.Keys({now.m_nRow < cell.m_nRow         ? VK_DOWN
                       : now.m_nRow > cell.m_nRow       ? VK_UP
                       : now.m_nColumn < cell.m_nColumn ? VK_RIGHT
                                                        : VK_LEFT});
        }
    }
    // The option is an index into kGoods and serves as an index into the list too, so the list has
    // to keep the order in which the options were added.
    void ChooseInList(user::Wish& wish, Id cell, int option) {
        GoTo(wish, cell);
        if (wish.Maybe()) {
            wish.Keys({VK_F4});
        } else {
            wish.Click(grid, grid.GetItem(cell)->GetButtonRect().CenterPoint(), "its arrow");
        }
        CComboBox* const list = grid.GetItem(cell)->GetInPlaceCombo();
        // A failed assertion leaves only this method; Change goes on after it.
        ASSERT_TRUE(list && list->GetDroppedState());
        if (wish.Maybe()) {
            // Without a selection GetCurSel gives -1, which is below every option, so the first
            // key is Down. Ten options are at most ten steps away.
            for (int steps = 0; list->GetCurSel() != option && steps < 30; ++steps) {
                wish.Keys({list->GetCurSel() < option ? VK_DOWN : VK_UP});
            }
            wish.Keys({VK_RETURN});
            return;
        }
        // The dropped list is a window of its own, and its handle comes from here. Windows wants
        // the size filled in before the call.
        COMBOBOXINFO info{};
        info.cbSize = sizeof info;
        list->GetComboBoxInfo(&info);
        CRect row;
        ::SendMessage(info.hwndList, LB_GETITEMRECT, static_cast<WPARAM>(option), reinterpret_cast<LPARAM>(&row));
        // The rectangle is in coordinates of the list window, so the click has to go there and not
        // to the grid.
        wish.Click(info.hwndList, row.CenterPoint(), "the option");
    }
    void Change(user::Wish& wish) {
        const Id cell(wish.Number(0, kRows - 1), wish.Number(0, kColumns - 1));
        // A reference, so each branch below writes its new text straight into the expectation.
        std::string& text = wanted[cell.m_nRow][cell.m_nColumn];
        if (cell.m_nColumn <= kWritten) {
            const int option = wish.Number(0, static_cast<int>(std::size(kGoods)) - 1);
            text = ToUtf8(CString(kGoods[option]));
            wish.Note("wants " + text + " in row " + std::to_string(cell.m_nRow));
            if (wish.Maybe()) {
                ChooseInList(wish, cell, option);
            } else {
                GoTo(wish, cell);
                wish.Type(kGoods[option]);
            }
        } else if (cell.m_nColumn == kPaid) {
            auto& item = dynamic_cast<CZavuGridCheckItem&>(*grid.GetItem(cell));
            // The same two texts that Held makes of a check box, so they can be compared and
            // turned over again.
            text = text == "1" ? "0" : "1";
            wish.Note("wants the other state in row " + std::to_string(cell.m_nRow));
            if (wish.Maybe()) {
                const CRect place = item.GetRect();
                // Eight pixels from the left edge is on the box, where a click in the middle could
                // meet the label.
                wish.Click(grid, {place.left + 8, place.CenterPoint().y}, "the check box");
            } else {
                // The second row's label would take the click.
                grid.SetFocus();
                // Selected directly, as a click on the way there might already change the state
                // that Space is to change.
                grid.SetCurSel(cell);
                wish.Keys({VK_SPACE});
            }
        } else {
            CString code;
            // Six digits with leading zeros: 255 becomes 0000FF.
            code.Format(u"%06X", wish.Number(0, 0xFFFFFF));
            text = ToUtf8(code);
            wish.Note("wants the color " + text + " in row " + std::to_string(cell.m_nRow));
            GoTo(wish, cell);
            if (wish.Maybe()) {
                wish.Keys({VK_F2});
                wish.Enter(::GetFocus(), code);
            } else {
                wish.TypeWithSlips(code);
            }
        }
        wish.Finish(other);
    }
    // Makes comparable text of every kind of cell: a check box has its state instead of its label,
    // and a color is put into capitals because Change writes its digits that way.
    std::string Held(int row, int column) {
        CZavuGridItem& item = *grid.GetItem(Id(row, column));
        if (column == kPaid) {
            return dynamic_cast<CZavuGridCheckItem&>(item).IsChecked() ? "1" : "0";
        }
        return ToUtf8(column == kInk ? item.FormatItem().MakeUpper() : item.FormatItem());
    }

    CEdit other;
    // By row, then column, as Held would return them.
    std::vector<Texts> wanted;
};

TEST_F(ChoiceCellWishes, ACellHoldsWhatWasChosen) {
    user::TryWishes([&](user::Wish& wish) {
        wanted.clear();
        for (int row = 0; row < kRows; ++row) {
            // Only this column gets a new start value; the others keep what the wish before has
            // left, which is then read as the starting point.
            grid.GetItem(Id(row, kChosen))->SetValue(_variant_t(wish.Pick(kGoods)));
            wanted.emplace_back();
            for (int column = 0; column < kColumns; ++column) {
                wanted.back().push_back(Held(row, column));
            }
        }
        for (int changes = wish.Number(1, 3); changes > 0; --changes) {
            Change(wish);
        }
        wish.Click(other, user::MiddleOf(other), "another control");
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                // All sixteen cells, not just the changed ones.
                EXPECT_EQ(Held(row, column), wanted[row][column]) << row << "/" << column;
            }
        }
        // Comes after the comparison, so it cannot hide anything; an editor that is still open
        // must not reach into the next wish.
        grid.EndEdit(GridEndEdit::Cancelled, FALSE);
    });
}

}  // namespace
