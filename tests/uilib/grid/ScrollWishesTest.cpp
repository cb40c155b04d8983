/*
 * Gives a grid of 1500 rows a varying size, describes its vertical scroll bar to simulated hands,
 * and lets them scroll until a wanted row comes first. The bar counts in pixels while wishes count
 * in rows, so its end and page are divided by the row height before they are handed over. The bar
 * is read after the resize and the pump, because its page depends on the height of the window.
 */
#include "tests/hands/ScrollBarHands.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

using ScrollingWishes = FixtureOf<CZavuGridCtrl>;

TEST_F(ScrollingWishes, TheRowIsSeenFirstThatWasWanted) {
    Fill(grid, 1500, 3);
    user::TryWishes([&](user::Wish& wish) {
        grid.MoveWindow(0, 0, wish.Number(200, 600), wish.Number(150, 500));
        user::Pump();
        CScrollBar& bar = *grid.GetScrollBarCtrl(SB_VERT);
        CRect place;
        bar.GetWindowRect(&place);
        SCROLLINFO info{};
        bar.GetScrollInfo(&info);
        const int height = grid.GetRowHeight();
        // A bar stops one page short of its range: with nMax 29999 and nPage 400 the last position
        // is 29600, which at 20 pixels a row makes 1480 the last row that can come first.
        const int end = info.nMax - static_cast<int>(info.nPage) + 1;
        constexpr int kNotch = 3;
        user::ScrollBarHands hands(wish, {.bar = place,
                                          .isUpright = true,
                                          .isFromRight = false,
                                          .thumb = RGB(205, 205, 205),
                                          .owner = owner,
                                          .number = [this] { return grid.GetFirstVisibleRow(); },
                                          .first = 0,
                                          .last = end / height,
                                          .span = static_cast<double>(end) / height,
                                          .page = static_cast<int>(info.nPage) / height,
                                          .notch = kNotch});
        const int wanted = wish.Number(0, end / height);
        wish.Note("wants to see row " + std::to_string(wanted) + " instead of " +
                  std::to_string(grid.GetFirstVisibleRow()));
        if (wish.Maybe(4)) {
            hands.ThinkBetterOfIt();
        }
        hands.Reach(wanted);
    });
}

}  // namespace
