#include "tests/uilib/grid/GridFixture.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"

namespace {

TEST(GridRoom, GrowsWithTheLettersOnAFinerScreen) {
    const auto heights = [] {
        GridOwner owner;
        WillingGrid grid;
        grid.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 400, 300), &owner, 1);
        Fill(grid, 3, 2);
        grid.AdjustLayout();
        const std::pair result(grid.GetRowHeight(), grid.GetHeaderRect().Height());
        grid.DestroyWindow();
        return result;
    };
    const auto usual = heights();
    const int margin = CZavuGridItem::GetTextMargin();
    const CZavuScopedValue scale(GlobalData().dblDPIScale, 2 * GlobalData().dblDPIScale);
    const auto fine = heights();
    EXPECT_EQ(fine.first - usual.first, 4);
    EXPECT_EQ(fine.second - usual.second, 8);
    EXPECT_EQ(CZavuGridItem::GetTextMargin(), 2 * margin);
}

}  // namespace
