// Toolbars stand where somebody has dragged them, and none hides another.

#include <deque>

#include "tests/hands/Wishes.h"
#include "tests/uilib/toolbars/Frame.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/frames/FrameWnd.h"

namespace {

constexpr int kBars = 3;
constexpr std::pair<DWORD, const char*> kSides[] = {
    {CBRS_ALIGN_TOP, "top"}, {CBRS_ALIGN_BOTTOM, "bottom"}, {CBRS_ALIGN_LEFT, "left"}, {CBRS_ALIGN_RIGHT, "right"}};

// The frame and its bars serve all rounds, so each round begins with Reset instead of new windows.
class BarPlaceWishes : public FrameTest<CZavuFrameWnd> {
protected:
    BarPlaceWishes() {
        frame.MoveWindow(20, 20, 800, 600);
        frame.EnableDocking(CBRS_ALIGN_ANY);
        for (UINT bar = 0; bar < kBars; ++bar) {
            // Growing a deque at its end leaves the earlier bars at their addresses, which have
            // been given to the frame; a vector would move them.
            CZavuToolBar& each = bars.emplace_back();
            each.Create(&frame, WS_CHILD | WS_VISIBLE | CBRS_TOP, 900 + bar);
            each.LoadToolBar(IDR_MAIN);
            each.EnableDocking(CBRS_ALIGN_ANY);
            frame.DockControlBar(&each);
        }
        frame.RecalcLayout();
        user::Pump();
    }
    // The windows go while the bar objects and the frame of the base class still exist.
    ~BarPlaceWishes() override {
        for (CZavuToolBar& bar : bars) {
            bar.DestroyWindow();
        }
    }

    // Docks floating bars again too, so no round depends on where the last one left them.
    void Reset() {
        for (CZavuToolBar& bar : bars) {
            frame.DockControlBar(&bar);
        }
        frame.RecalcLayout();
        user::Pump();
    }
    // In screen coordinates, as PlaceOf gives them, so that targets and the places of bars can be
    // compared directly.
    CRect Inside() const {
        CRect inside;
        frame.GetClientRect(&inside);
        frame.ClientToScreen(&inside);
        return inside;
    }
    // Where to take hold: on the mini frame if the bar floats, otherwise close to the left end of
    // a horizontal bar or the top end of a vertical one.
    static CPoint GripOf(const CZavuToolBar& bar) {
        const CRect place = PlaceOf(bar);
        if (const CZavuMiniFrameWnd* const floating = bar.GetParentMiniFrame()) {
            return PlaceOf(*floating).TopLeft() + CSize(20, 8);
        }
        return place.TopLeft() + (bar.IsHorizontal() ? CSize(4, 10) : CSize(10, 4));
    }
    static void Drag(user::Wish& wish, const CZavuToolBar& bar, CPoint to) {
        const CPoint from = GripOf(bar);
        const CSize way = to - from;
        user::Press(nullptr, from);
        for (int step = 1, steps = wish.Number(2, 12); step <= steps; ++step) {
            // Multiplying before dividing makes the last step end exactly at the target: a way of
            // 100 in three steps passes 33, 66 and 100.
            user::Mouse(nullptr, from + CSize(way.cx * step / steps, way.cy * step / steps));
        }
        user::Release(nullptr, to);
    }

    std::deque<CZavuToolBar> bars;
};

TEST_F(BarPlaceWishes, BarsStandWhereTheyWereDragged) {
    const auto fulfil = [&](user::Wish& wish) {
        Reset();
        for (int moves = wish.Number(1, 5); moves > 0; --moves) {
            const int number = wish.Number(0, kBars - 1);
            CZavuToolBar& bar = bars[static_cast<std::size_t>(number)];
            const CRect inside = Inside();
            // Roots are compared because the point may hit any child window. A docked bar has the
            // frame as its root, a floating one its mini frame. A covered bar uses up the move
            // without a drag.
            if (::GetAncestor(::WindowFromPoint(GripOf(bar)), GA_ROOT) != ::GetAncestor(bar, GA_ROOT)) {
                continue;  // another one lies over it
            }
            if (wish.Maybe(4)) {
                // At most 60 pixels from the centre of the frame, far from the edges where a bar
                // would dock.
                const CPoint place(inside.CenterPoint() + CSize(wish.Number(-60, 60), wish.Number(-60, 60)));
                wish.Note("wants bar " + std::to_string(number) + " floating");
                Drag(wish, bar, place);
                ASSERT_TRUE(bar.GetParentMiniFrame());
                CRect around = PlaceOf(*bar.GetParentMiniFrame());
                // Four pixels of slack, as the mini frame need not enclose the pointer exactly.
                around.InflateRect(4, 4);
                EXPECT_TRUE(around.PtInRect(place));
            } else {
                const auto& [side, name] = wish.Pick(kSides);
                wish.Note("wants bar " + std::to_string(number) + " at the " + name);
                // People push it against the edge.
                CPoint place = inside.CenterPoint();
                // Only one coordinate leaves the centre. Right and bottom of a rectangle lie just
                // outside it, hence the minus one.
                if (side == CBRS_ALIGN_TOP || side == CBRS_ALIGN_BOTTOM) {
                    place.y = side == CBRS_ALIGN_TOP ? inside.top : inside.bottom - 1;
                } else {
                    place.x = side == CBRS_ALIGN_LEFT ? inside.left : inside.right - 1;
                }
                Drag(wish, bar, place);
                EXPECT_FALSE(bar.GetParentMiniFrame());
                EXPECT_EQ(bar.GetCurrentAlignment() & CBRS_ALIGN_ANY, side);
            }
            // All bars are checked after each move, since docking one may push the others about.
            for (int one = 0; one < kBars; ++one) {
                const CRect place = PlaceOf(bars[static_cast<std::size_t>(one)]);
                EXPECT_TRUE(bars[static_cast<std::size_t>(one)].IsWindowVisible());
                // A docked bar must lie wholly in the client area: cutting it to that area may
                // take nothing away.
                EXPECT_TRUE(bars[static_cast<std::size_t>(one)].GetParentMiniFrame() || (place & inside) == place);
                // Going only up to one looks at each pair once and never compares a bar with
                // itself. Pairs with a floating bar are let off, as that may lie over anything.
                for (int other = 0; other < one; ++other) {
                    const bool isFloating = bars[static_cast<std::size_t>(one)].GetParentMiniFrame() ||
                                            bars[static_cast<std::size_t>(other)].GetParentMiniFrame();
                    EXPECT_TRUE(isFloating || (place & PlaceOf(bars[static_cast<std::size_t>(other)])).IsRectEmpty())
                        << one << " and " << other;
                }
            }
        }
    };
    user::TryWishes(fulfil, 100);
}

}  // namespace
