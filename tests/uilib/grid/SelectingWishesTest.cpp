// The cells that somebody selects are those that they meant, and only these are cleared.

#include <set>

#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

constexpr int kRows = 9;
constexpr int kColumns = 5;

using Cells = std::set<std::pair<int, int>>;

class SelectingWishes : public FixtureOf<WillingGrid> {
protected:
    SelectingWishes() {
        // Whole rows and columns are selected by dragging along their headers, so both kinds of
        // header have to react before Select can try those ways.
        grid.m_Options.rowHeader = true;
        grid.m_Options.headerFlags = CZavuGridOptions::HeaderSelect;
        Fill(grid, kRows, kColumns, 60);
    }

    static std::string NameOf(Id cell) { return std::to_string(cell.m_nRow) + "/" + std::to_string(cell.m_nColumn); }
    /// What lies between them on the screen.
    void Add(Cells& cells, Id from, Id to) {
        // A range covers what is seen between its corners, so columns are compared by their place
        // in the shown order and not by their index. With the order 1, 2, 0, 3, 4 a range from
        // column 0 to column 1 takes 1, 2 and 0.
        const std::vector<int>& order = grid.GetColumnsInfo().GetShownColumns();
        // The inner braces choose the overload that returns copies; the one for two arguments
        // would return references to iterators that are gone after this statement.
        const auto [left, right] =
            std::minmax({std::ranges::find(order, from.m_nColumn), std::ranges::find(order, to.m_nColumn)});
        for (int row = std::min(from.m_nRow, to.m_nRow); row <= std::max(from.m_nRow, to.m_nRow); ++row) {
            for (auto column = left; column <= right; ++column) {
                cells.emplace(row, *column);
            }
        }
    }
    // The point lies in the strip of row headers, at the height of the row's middle.
    CPoint RowHeader(int row) {
        return {grid.GetRowHeaderRect().CenterPoint().x, grid.GetRow(row)->GetRect().CenterPoint().y};
    }
    void DragFrom(CPoint from, CPoint to, bool adds) {
        // A single cell that was clicked on is being edited, and a drag in it would select some of its text.
        if (grid.GetEditedRow()) {
            user::Keys({VK_ESCAPE});
        }
        if (adds) {
            // Control is held as long as this object lives, so the whole drag has to stay within
            // its scope.
            const user::HeldKey held(VK_CONTROL);
            user::Drag(grid, from, to);
        } else {
            user::Drag(grid, from, to);
        }
    }

    /// One more range, or the only one.
    void Select(user::Wish& wish, Cells& cells, bool adds) {
        // The corners are drawn independently: they may coincide or lie in any direction from each
        // other, and Add puts them in order.
        const Id from(wish.Number(0, kRows - 1), wish.Number(0, kColumns - 1));
        const Id to(wish.Number(0, kRows - 1), wish.Number(0, kColumns - 1));
        const std::string manner = adds ? "adds " : "selects ";
        // A selection without Control replaces what was there, so what is expected starts anew as
        // well.
        if (!adds) {
            cells.clear();
        }
        switch (wish.Number(1, 5)) {
            case 1:
                wish.Note(manner + "rows " + std::to_string(from.m_nRow) + " to " + std::to_string(to.m_nRow));
                DragFrom(RowHeader(from.m_nRow), RowHeader(to.m_nRow), adds);
                // A whole row reaches from the first shown column to the last one, whatever their
                // indices are after a reordering.
                return Add(cells, Id(from.m_nRow, grid.GetColumnsInfo().GetFirstVisibleColumn()),
                           Id(to.m_nRow, grid.GetColumnsInfo().GetLastVisibleColumn()));
            case 2:
                wish.Note(manner + "columns " + std::to_string(from.m_nColumn) + " to " + std::to_string(to.m_nColumn));
                DragFrom(Header(from.m_nColumn).CenterPoint(), Header(to.m_nColumn).CenterPoint(), adds);
                return Add(cells, Id(0, from.m_nColumn), Id(kRows - 1, to.m_nColumn));
            case 3:
                // Shift extends one range from its start and is tried only for a new selection.
                // When a range is to be added, this case and the next fall through to the drag
                // with Control.
                if (!adds) {
                    wish.Note("clicks on " + NameOf(from) + ", and with Shift on " + NameOf(to));
                    user::Click(grid, Middle(from.m_nRow, from.m_nColumn));
                    const user::HeldKey held(VK_SHIFT);
                    user::Click(grid, Middle(to.m_nRow, to.m_nColumn));
                    return Add(cells, from, to);
                }
                [[fallthrough]];
            case 4:
                if (!adds) {
                    wish.Note("goes from " + NameOf(from) + " to " + NameOf(to) + " with Shift");
                    user::Click(grid, Middle(from.m_nRow, from.m_nColumn));
                    // The click has opened the cell for editing; without Escape the arrow keys
                    // would go to its text instead of moving the selection.
                    user::Keys({VK_ESCAPE});
                    const user::HeldKey held(VK_SHIFT);
                    // The farthest corners are 8 rows and 4 columns apart, which is 12 steps. The
                    // limit of 14 leaves room for these and ends the loop if the selection does
                    // not move.
                    for (int steps = 0; grid.GetLastSelItemID() != to && steps < kRows + kColumns; ++steps) {
                        const Id now = grid.GetLastSelItemID();
                        const CZavuGridColumnsInfo& columns = grid.GetColumnsInfo();
                        // Left and right depend on the shown order and on the reading direction. A
                        // target that comes later in the order takes the right arrow, but the left
                        // one when the window reads from the right. The row is settled first, so
                        // columns are compared only in the target's row.
                        const bool isBefore = columns.IndexToOrder(now.m_nColumn) < columns.IndexToOrder(to.m_nColumn);
                        user::Keys({now.m_nRow < to.m_nRow                  ? VK_DOWN
                                    : now.m_nRow > to.m_nRow                ? VK_UP
                                    : isBefore != wish.Who().readsFromRight ? VK_RIGHT
                                                                            : VK_LEFT});
                    }
                    return Add(cells, from, to);
                }
                [[fallthrough]];
            default:
                wish.Note(manner + NameOf(from) + " to " + NameOf(to));
                DragFrom(Middle(from.m_nRow, from.m_nColumn), Middle(to.m_nRow, to.m_nColumn), adds);
                return Add(cells, from, to);
        }
    }
};

TEST_F(SelectingWishes, CellsAreSelectedAndClearedAsWasWanted) {
    user::TryWishes([&](user::Wish& wish) {
        // The style is first taken away and then set as this wish has it, so that a mirrored
        // layout does not stay on from the wish before.
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        grid.GetColumnsInfo().SetColumnOrder(wish.Number(0, kColumns - 1), wish.Number(0, kColumns - 1));
        grid.AdjustLayout();
        for (int row = 0; row < kRows; ++row) {
            for (int column = 0; column < kColumns; ++column) {
                // The last wish has emptied the cells it selected, so each cell gets a text again;
                // otherwise an empty cell would not show that it was cleared this time.
                grid.GetItem(Id(row, column))->SetValue(_variant_t(u"x"));
            }
        }
        user::Pump();
        Cells wanted;
        Select(wish, wanted, false);
        for (int more = wish.Number(0, 3); more > 0; --more) {
            Select(wish, wanted, true);
        }
        // Gathers the cells for which a condition holds, in the same form as the wanted ones, so
        // that a failure names the cells that are too many or missing.
        const auto cellsWhere = [&](const auto& holds) {
            Cells cells;
            for (int row = 0; row < kRows; ++row) {
                for (int column = 0; column < kColumns; ++column) {
                    if (holds(Id(row, column))) {
                        cells.emplace(row, column);
                    }
                }
            }
            return cells;
        };
        EXPECT_EQ(cellsWhere([&](Id cell) { return grid.IsItemSelected(cell); }), wanted);
        // The last click may have left a cell in editing. It is cancelled first, so that clearing
        // works on the cells and not beside an open editor.
        grid.EndEdit(GridEndEdit::Cancelled, FALSE);
        grid.ClearSelectedItems(FALSE);
        // Equality checks both sides: a selected cell that kept its text fails, and so does
        // another cell that lost its own.
        EXPECT_EQ(cellsWhere([&](Id cell) { return grid.GetItem(cell)->FormatItem().IsEmpty(); }), wanted);
    });
}

}  // namespace
