// Somebody drags a toolbar to a place at an edge, and it is there, however full that is.

#include <algorithm>
#include <array>

#include "tests/hands/Wishes.h"
#include "tests/uilib/toolbars/Frame.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/frames/FrameWnd.h"

namespace {

constexpr int kBars = 5;
constexpr DWORD kSides[] = {CBRS_ALIGN_TOP, CBRS_ALIGN_BOTTOM, CBRS_ALIGN_LEFT, CBRS_ALIGN_RIGHT};

class CrowdedEdgeWishes : public FrameTest<CZavuFrameWnd> {
protected:
    CrowdedEdgeWishes() {
        frame.MoveWindow(20, 20, 800, 600);
        frame.EnableDocking(CBRS_ALIGN_ANY);
        for (UINT id = 900; CZavuToolBar & bar : bars) {
            bar.Create(&frame, CZavuToolBar::kDefaultStyle, id++);
            bar.LoadToolBar(IDR_MAIN);
            for (UINT more = 0; more < 3 * (id - 900); ++more) {
                bar.InsertButtonCopy(CZavuToolbarButton(ID_NEW, 0));
            }
            bar.EnableDocking(CBRS_ALIGN_ANY);
            frame.DockControlBar(&bar);
        }
        user::Pump();
    }
    ~CrowdedEdgeWishes() override {
        for (CZavuToolBar& bar : bars) {
            bar.DestroyWindow();
        }
    }

    /// By its gripper, or by the caption of its floating frame.
    static CPoint GripOf(const CZavuToolBar& bar) {
        if (const CZavuMiniFrameWnd* const floating = bar.GetParentMiniFrame()) {
            return PlaceOf(*floating).TopLeft() + CSize(20, 8);
        }
        return PlaceOf(bar).TopLeft() + (bar.IsHorizontal() ? CSize(4, 10) : CSize(10, 4));
    }
    std::string Picture() const {
        std::string picture;
        for (const CZavuToolBar& bar : bars) {
            const CRect place = PlaceOf(bar);
            picture += (bar.IsFloating() ? "floating" : "docked") + std::string(" at ") + std::to_string(place.left) +
                       "-" + std::to_string(place.right) + ", " + std::to_string(place.top) + "-" +
                       std::to_string(place.bottom) + "; ";
        }
        return picture;
    }

    std::array<CZavuToolBar, kBars> bars;
};

TEST_F(CrowdedEdgeWishes, AToolbarStandsAtTheEdgeToWhichItWasDragged) {
    user::TryWishes([this](user::Wish& wish) {
        const UINT edges[] = {AFX_IDW_DOCKBAR_TOP, AFX_IDW_DOCKBAR_BOTTOM, AFX_IDW_DOCKBAR_LEFT, AFX_IDW_DOCKBAR_RIGHT};
        for (CZavuToolBar& bar : bars) {
            frame.DockControlBar(&bar, wish.Pick(edges));
        }
        user::Pump();
        for (int times = wish.Number(1, 4); times > 0; --times) {
            CZavuToolBar& bar = bars[static_cast<std::size_t>(wish.Number(0, kBars - 1))];
            const CZavuDockBar& side = *frame.GetDockManager()->FindDockBar(wish.Pick(kSides));
            const CRect place = PlaceOf(side);
            const bool isEmpty = place.Width() < 6 || place.Height() < 6;
            const bool isAway = wish.Maybe(4);
            if (!isAway && isEmpty) {
                continue;
            }
            const CPoint target = isAway ? PlaceOf(frame).CenterPoint()
                                         : CPoint(wish.Number(place.left + 2, place.right - 3),
                                                  wish.Number(place.top + 2, place.bottom - 3));
            wish.Note("sees " + Picture());
            wish.Note("drags bar " + std::to_string(bar.GetDlgCtrlID()) + " to " + std::to_string(target.x) + ", " +
                      std::to_string(target.y));
            const CPoint grip = GripOf(bar);
            // Another one that floats may lie over it, or over the edge.
            if (::GetAncestor(::WindowFromPoint(grip), GA_ROOT) != ::GetAncestor(bar, GA_ROOT)) {
                continue;
            }
            const int steps = wish.Number(1, 12);
            user::Press(nullptr, grip);
            for (int step = 1; step <= steps; ++step) {
                const CSize way = target - grip;
                const CPoint point = grip + CSize(way.cx * step / steps, way.cy * step / steps);
                const CWnd* const former = bar.GetParentDockBar();
                user::Mouse(nullptr, point);
                EXPECT_FALSE(former && PlaceOf(*former).PtInRect(point) && bar.IsFloating())
                    << "left an edge while it was dragged along that, at " << point.x << ", " << point.y;
            }
            // Where a row has gone with its last bar, the others have moved on, and the hand follows them. Near a
            // corner a bar stays at its former edge until it is dragged further.
            CPoint end = target;
            for (int moves = 0; !isAway && moves < 9; ++moves) {
                const CRect now = PlaceOf(side);
                const bool isStuck = bar.IsDocked() && bar.GetParentDockBar() != &side;
                if (now.PtInRect(end) && !isStuck) {
                    break;
                }
                const CSize rest = now.CenterPoint() - end;
                end += CSize(std::clamp<int>(rest.cx, -30, 30), std::clamp<int>(rest.cy, -30, 30));
                wish.Note("goes on to " + std::to_string(end.x) + ", " + std::to_string(end.y));
                user::Mouse(nullptr, end);
            }
            user::Release(nullptr, end);
            user::Pump();
            EXPECT_EQ(bar.IsFloating() != FALSE, isAway) << Picture();
            EXPECT_TRUE(isAway || bar.GetParentDockBar() == &side) << Picture();
        }
    });
}

}  // namespace
