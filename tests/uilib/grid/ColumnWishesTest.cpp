// Columns stand in the order and have the widths that somebody gave them, and their cells stay below their captions.

#include <algorithm>
#include <numeric>

#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

constexpr int kColumns = 5;

class ColumnWishes : public FixtureOf<CZavuGridCtrl> {
protected:
    ColumnWishes() { Fill(grid, 3, kColumns); }

    void Reset(user::Wish& wish) {
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        CZavuGridColumnsInfo& columns = grid.GetColumnsInfo();
        for (int column = 0; column < kColumns; ++column) {
            columns.SetColumnOrder(column, column);
            // Narrow enough that all are in view when each change widens one.
            grid.SetColumnWidth(column, widths[column] = wish.Number(40, 60));
        }
        grid.AdjustLayout();
        user::Pump();
        order.resize(kColumns);
        std::iota(order.begin(), order.end(), 0);
    }
    void Move(user::Wish& wish) {
        const int from = wish.Number(0, kColumns - 1);
        const int target = wish.Number(0, kColumns - 1);
        if (from == target) {
            return;
        }
        wish.Note("drags caption " + std::to_string(from) + " to the place of " + std::to_string(target));
        const CRect place = Header(order[target]);
        const CPoint end(wish.Number(place.left + 8, place.right - 8), place.CenterPoint().y);
        Drag(Header(order[from]).CenterPoint(), end);
        const int moved = order[from];
        order.erase(order.begin() + from);
        order.insert(order.begin() + target, moved);
    }
    void Resize(user::Wish& wish) {
        const int column = order[wish.Number(0, kColumns - 1)];
        const int change = wish.Number(-30, 60);
        wish.Note("pulls column " + std::to_string(column) + " by " + std::to_string(change));
        const CRect place = Header(column);
        const CPoint edge(place.right, place.CenterPoint().y);
        Drag(edge, edge + CSize(change, 0));
        widths[column] = std::max(widths[column] + change, grid.GetColumnsInfo().GetMinColumnWidth(column));
    }

    std::vector<int> order;  ///< the columns from the start
    int widths[kColumns];
};

TEST_F(ColumnWishes, ColumnsAreWhereAndAsWideAsWasWanted) {
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        for (int changes = wish.Number(1, 4); changes > 0; --changes) {
            wish.Maybe() ? Move(wish) : Resize(wish);
        }
        EXPECT_EQ(grid.GetColumnsInfo().GetShownColumns(), order);
        for (int column = 0; column < kColumns; ++column) {
            EXPECT_EQ(grid.GetColumnsInfo().GetColumnWidth(column), widths[column]) << column;
            const CRect cell = grid.GetItem(Id(1, column))->GetRect();
            EXPECT_TRUE(Header(column).left <= cell.left && cell.right <= Header(column).right) << column;
        }
        EXPECT_EQ(grid.GetColumnsInfo().GetSortColumnCount(), 0) << "that was no click";
    });
}

}  // namespace
