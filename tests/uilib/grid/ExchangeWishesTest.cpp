// Cells that somebody copies or moves in a table that they have arranged are where they want them, and no others have
// changed, whether these can be seen or not.

#include <algorithm>

#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

// Each round arranges a small grid at random, then copies or moves blocks of up to three by three
// cells, through the clipboard or by dragging the frame of the selection. The test works out the
// wanted table from a snapshot taken beforehand and compares it with the whole grid afterwards.
// Reset must come first, because it fills the list of shown columns through which Select, DragTo
// and the test turn seen places into column numbers. Held reads by column number instead, so a
// change in a hidden column is noticed too.
constexpr int kRows = 7;
constexpr int kColumns = 6;

class ExchangeWishes : public FixtureOf<WillingGrid> {
protected:
    ExchangeWishes() {
        grid.m_Options.editOnFirstClick = false;
        // DragTo takes hold of the frame of the selection, which needs this option.
        grid.m_Options.selectionBorderDragging = true;
        Fill(grid, kRows, kColumns, 70);
    }

    void Reset(user::Wish& wish) {
        grid.RemoveSortColumn(-1);
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        const auto rows = grid.GetAllRows();
        for (CZavuGridRow* const row : rows) {
            for (int column = 0; column < kColumns; ++column) {
                const std::string text = wish.Maybe(5) ? "" : std::to_string(wish.Number(0, 99)) + "x";
                text.empty() ? row->GetItem(column)->EmptyValue()
                             : row->GetItem(column)->SetValue(_variant_t(FromUtf8(text)));
            }
        }
        // Column 0 stays visible whatever is drawn, so at least one column is shown and the test
        // can draw a width from 1 upwards. Setting every column also brings back those that the
        // previous round has hidden.
        for (int column = 0; column < kColumns; ++column) {
            grid.SetColumnVisible(column, !wish.Maybe(5) || column == 0);
        }
        grid.GetColumnsInfo().SetColumnOrder(wish.Number(0, kColumns - 1), wish.Number(0, kColumns - 1));
        if (wish.Maybe()) {
            grid.SetSortColumn(wish.Number(0, kColumns - 1), wish.Maybe());
        }
        grid.AdjustLayout();
        user::Pump();
        // Read only after hiding, ordering and layout are done. With {2, 0, 5}, place 1 is column
        // 0.
        shown = grid.GetColumnsInfo().GetShownColumns();
        std::string columns;
        for (const int column : shown) {
            columns += std::to_string(column);
        }
        wish.Note("sees columns " + columns);
    }
    /// Whole rows from above, with what is hidden.
    std::vector<Texts> Held() {
        std::vector<Texts> cells;
        for (int row = 0; row < kRows; ++row) {
            cells.emplace_back();
            for (int column = 0; column < kColumns; ++column) {
                cells.back().push_back(ToUtf8(grid.GetRow(row)->GetItem(column)->FormatItem()));
            }
        }
        return cells;
    }

    /// By the places that are seen.
    struct Block {
        // The column is an index into the shown columns, not a column number of the grid; the row
        // is used as it is.
        int row, column, height, width;
    };
    // Selects a block either with the mouse from corner to corner, or with a click on its first
    // cell and Shift with the arrows.
    void Select(user::Wish& wish, const Block& block) {
        const auto middle = [&](int row, int column) { return Middle(row, shown[column]); };
        const int bottom = block.row + block.height - 1;
        const int end = block.column + block.width - 1;
        if (wish.Maybe()) {
            wish.Note("drags over them");
            const bool isBackward = wish.Maybe();
            const CPoint first = middle(block.row, block.column);
            const CPoint last = middle(bottom, end);
            // In a block of one cell both corners are the same point, and a click takes the place
            // of the drag.
            first == last ? user::Click(grid, first) : Drag(isBackward ? last : first, isBackward ? first : last);
            return;
        }
        wish.Click(grid, middle(block.row, block.column), "the first");
        // If the click has opened the cell, the arrows would go to its text instead of widening
        // the selection. A single cell needs no arrows and may stay open until DragTo or the test
        // closes it.
        if (block.height * block.width > 1 && grid.GetEditedRow()) {
            wish.Keys({VK_ESCAPE});
        }
        // The click has already taken the first row, so a height of 3 needs two steps.
        for (int row = block.row; row < bottom; ++row) {
            wish.Keys({VK_SHIFT, VK_DOWN});
        }
        for (int column = block.column; column < end; ++column) {
            wish.Keys({VK_SHIFT, wish.Who().readsFromRight ? VK_LEFT : VK_RIGHT});
        }
    }

    /// Holds the selection by its frame.
    void DragTo(user::Wish& wish, const Block& from, const Block& to, bool isMoved) {
        if (grid.GetEditedRow()) {
            wish.Keys({VK_ESCAPE});
        }
        // Only the top and bottom edges are held, so the row is the first or the last of the
        // block. With a height of 1 both picks are 0.
        const int row = wish.Pick({0, from.height - 1});
        const int column = wish.Number(0, from.width - 1);
        const CPoint held = Middle(from.row + row, shown[from.column + column]);
        CRect frame;
        grid.GetRangeRect(frame, grid.GetSelectedRanges().back());
        // Between columns one would pull these wider.
        const CPoint edge(held.x, row == 0 ? frame.top + 1 : frame.bottom - 1);
        wish.Note("drags them by their frame at " + std::to_string(row) + "/" + std::to_string(column) +
                  (isMoved ? "" : ", with Ctrl"));
        const user::Spot start(grid, edge);
        // The drop is shifted by as much as the held cell lies inside the block. A block from row
        // 1, place 0, held at 1/2 and wanted at row 4, place 1, is dropped on row 5, place 3.
        const user::Spot end(grid, Middle(to.row + row, shown[to.column + column]));
        // The drag has a message loop of its own, so all of it is queued.
        user::Queue(grid, hands::MoveTo(start.place));
        user::Queue(grid, hands::ButtonDown(start.place));
        const auto move = [&](CPoint point) {
            user::Queue(grid, hands::MoveTo(point));
            user::Queue(grid, hands::KeyUp(VK_PAUSE));  // keeps the moves apart
        };
        move(CPoint(start.place) + CSize(12, 9));
        // Ctrl goes down after the button and the first move, and up only after the button is
        // released, so that it is held at the drop.
        if (!isMoved) {
            user::Queue(grid, hands::KeyDown(VK_CONTROL));
        }
        move(CPoint(end.place) + CSize(2, 0));
        move(end.place);
        user::Queue(grid, hands::ButtonUp(end.place));
        user::Queue(grid, hands::KeyUp(VK_CONTROL));
        user::Pump();
    }

    // Column numbers by seen place, from left to right or from right to left as the grid is read.
    // Reset renews it; nothing changes the columns within a round.
    std::vector<int> shown;
};

TEST_F(ExchangeWishes, CellsAreWhereTheyWereWantedAndNothingElseChanges) {
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        for (int times = wish.Number(1, 3); times > 0; --times) {
            const int columns = static_cast<int>(shown.size());
            const int height = wish.Number(1, 3);
            const int width = wish.Number(1, std::min(3, columns));
            // The upper limits keep both blocks inside the table: a height of 3 allows first rows
            // 0 to 4. Source and target may overlap.
            const Block from{wish.Number(0, kRows - height), wish.Number(0, columns - width), height, width};
            const Block to{wish.Number(0, kRows - height), wish.Number(0, columns - width), 1, 1};
            // Nobody wants a cell where it is, and a second click there would be for its text.
            if (height * width == 1 && from.row == to.row && from.column == to.column) {
                continue;
            }
            const bool isMoved = wish.Maybe(3);
            wish.Note((isMoved ? "moves " : "copies ") + std::to_string(height) + " by " + std::to_string(width) +
                      " from row " + std::to_string(from.row) + ", place " + std::to_string(from.column) + " to row " +
                      std::to_string(to.row) + ", place " + std::to_string(to.column));
            // Taken anew for each step, which starts from what the previous one has left.
            const std::vector<Texts> before = Held();
            std::vector<Texts> wanted = before;
            const auto forEach = [&](const auto& act) {
                for (int row = 0; row < height; ++row) {
                    for (int column = 0; column < width; ++column) {
                        act(row, column);
                    }
                }
            };
            // The source is emptied before the target is written. Moving a, b from rows 0 and 1 to
            // row 1 gives an empty row 0, then a, b; the other way round, the a in row 1 would be
            // lost.
            if (isMoved) {
                forEach([&](int row, int column) { wanted[from.row + row][shown[from.column + column]] = ""; });
            }
            // Reads from the snapshot, since with an overlap the wanted table may already hold new
            // text in a source cell.
            forEach([&](int row, int column) {
                wanted[to.row + row][shown[to.column + column]] = before[from.row + row][shown[from.column + column]];
            });
            Select(wish, from);
            if ((from.row != to.row || from.column != to.column) && wish.Maybe(3)) {
                DragTo(wish, from, to, isMoved);
            } else {
                EXPECT_TRUE(isMoved ? grid.Cut() : grid.Copy());
                // Only the first target cell is selected, and the paste has to spread over the
                // whole block from there.
                Select(wish, to);
                EXPECT_TRUE(grid.Paste());
            }
            // A second click on a cell has opened it.
            if (grid.GetEditedRow()) {
                wish.Keys({VK_RETURN});
            }
            const std::vector<Texts> there = Held();
            EXPECT_EQ(there, wanted);
            // Further steps would only build on a table that is already wrong.
            if (there != wanted) {
                return;
            }
        }
    });
}

}  // namespace
