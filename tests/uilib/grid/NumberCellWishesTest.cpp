#include <cmath>

#include "platform/app/controls/SpinButtonCtrl.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

class NumberCellWishes : public FixtureOf<CZavuGridCtrl> {};

TEST_F(NumberCellWishes, ACellTakesEveryNumberOfItsKindAsItIsWritten) {
    const std::pair<_variant_t, int> kinds[] = {
        {LONG{0}, 0}, {LONGLONG{0}, 0}, {0.0, 2}, {CY{0}, 4}, {DECIMAL{0, FALSE, 0, 0}, 6}};
    Fill(grid, 2, 2, 150);
    user::TryWishes([&](user::Wish& wish) {
        CZavuGridItem& cell = *grid.GetItem(Id(0, 0));
        const auto& [zero, decimals] = wish.Pick(kinds);
        cell.EmptyValue();
        cell.SetValue(zero);
        const int units = wish.Number(-2'000'000'000, 2'000'000'000) / wish.Pick({1, 1000, 1'000'000});
        const CString text = wish.Write(units, decimals, wish.Maybe());
        grid.SetFocus();
        grid.SetCurSel(Id(0, 0));
        if (wish.Maybe()) {
            wish.TypeWithSlips(text);
        } else {
            wish.Keys({VK_F2});
            wish.Enter(::GetFocus(), text);
        }
        if (wish.Maybe()) {
            wish.Keys({VK_RETURN});
        } else {
            wish.Click(grid, Middle(1, 1), "another cell");
        }
        EXPECT_EQ(cell.GetValue().vt, zero.vt);
        _variant_t number(cell.GetValue());
        number.ChangeType(VT_R8);
        EXPECT_DOUBLE_EQ(number.dblVal, units / std::pow(10.0, decimals)) << ToUtf8(text);
    });
}

TEST_F(NumberCellWishes, EachClickOnASpinButtonCounts) {
    Fill(grid, 1, 1, 150);
    CZavuGridItem& cell = *grid.GetItem(Id(0, 0));
    cell.SetItemFlags(CZavuGridItem::HasSpin);
    cell.ChangeSettings().spinMax = 1000;
    user::TryWishes(
        [&](user::Wish& wish) {
            const LONG before = wish.Number(10, 990);
            const LONG wanted = before + wish.Number(-8, 8);
            wish.Note("wants " + std::to_string(wanted) + " for " + std::to_string(before));
            cell.EmptyValue();
            cell.SetValue(before);
            grid.SetFocus();
            wish.Click(grid, Middle(0, 0), "the cell");
            for (LONG now = before; now != wanted; now += now < wanted ? 1 : -1) {
                const CWnd* const spin = cell.GetInPlaceSpin();
                ASSERT_NE(spin, nullptr);
                const CRect arrows = grid.GetChildRect(*spin);
                wish.Click(grid, {arrows.CenterPoint().x, now < wanted ? arrows.top + 2 : arrows.bottom - 3},
                           "an arrow");
            }
            wish.Keys({VK_RETURN});
            EXPECT_EQ(cell.GetValue().lVal, wanted);
        },
        50);
}

}  // namespace
