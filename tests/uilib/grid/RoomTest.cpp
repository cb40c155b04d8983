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

TEST(GridRoom, CaptionsStandAboveTheTextsOfTheirColumn) {
    constexpr int kBlackest = 0x60;
    GridOwner owner;
    WillingGrid grid;
    grid.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 400, 300), &owner, 1);
    Fill(grid, 1, 2);
    for (const int column : {0, 1}) {
        grid.GetRow(0)->GetItem(column)->SetValue(_variant_t(grid.GetColumnsInfo().GetColumnName(column)));
    }
    grid.GetColumnsInfo().GetColumn(1)->m_nAlign = HDF_RIGHT;
    grid.AdjustLayout();
    user::Pump();
    const CClientDC dc(&grid);
    // The first and last dark pixel between the lines.
    const auto inkOf = [&dc](const CRect& area) {
        std::pair ink(area.right, area.left);
        for (int x = area.left + 2; x < area.right - 2; ++x) {
            for (int y = area.top + 2; y < area.bottom - 2; ++y) {
                if (GetGValue(dc.GetPixel(x, y)) < kBlackest) {
                    ink = {std::min<LONG>(ink.first, x), std::max<LONG>(ink.second, x)};
                }
            }
        }
        return ink;
    };
    for (const int column : {0, 1}) {
        const CRect cell = grid.GetRow(0)->GetItem(column)->GetRect();
        const CRect header = grid.GetHeaderRect();
        EXPECT_EQ(inkOf(CRect(cell.left, header.top, cell.right, header.bottom)), inkOf(cell)) << column;
    }
    grid.DestroyWindow();
}

}  // namespace
