// Somebody drags a pane to a certain place, and it is there.

#include <optional>

#include "tests/hands/Wishes.h"
#include "tests/uilib/docking/Workbench.h"

using namespace workbench;

namespace {

class PlaceWishes : public Docking {
protected:
    PlaceWishes() { CZavuDockManager::SetDockingMode(kDockSmart); }

    static CZavuDockingControlBar& HolderOf(Pane& pane) {
        return pane.GetParentTabbedBar() ? *pane.GetParentTabbedBar() : pane;
    }
    /// Panes anywhere, as a user's earlier wishes have left them.
    static void Scatter(user::Wish& wish, Workbench& own) {
        for (int step = wish.Number(0, 6); step > 0; --step) {
            Pane& pane = own[static_cast<std::size_t>(wish.Number(0, 4))];
            Pane& target = HolderOf(own[static_cast<std::size_t>(wish.Number(0, 4))]);
            const DWORD side = wish.Pick(kSides);
            switch (wish.Number(1, 4)) {
                case 1:
                    wish.Note("has pane " + NameOf(pane) + " as a tab of " + NameOf(target));
                    pane.DockToPane(&target, kDockByCommand);
                    break;
                case 2:
                    wish.Note("has pane " + NameOf(pane) + " floating");
                    pane.FloatControlBar(CRect(CPoint(wish.Number(100, 500), wish.Number(80, 350)), CSize(220, 260)));
                    break;
                case 3:
                    wish.Note("has pane " + NameOf(pane) + " at edge " + std::to_string(side));
                    pane.DockToFrameWindow(side);
                    break;
                default:
                    wish.Note("has pane " + NameOf(pane) + " beside " + NameOf(target));
                    pane.DockNextToBar(&target, side);
            }
        }
        user::Pump();
    }
    static std::string NameOf(const CWnd& pane) { return std::to_string(pane.GetDlgCtrlID()); }

    /// Where the pane can be grabbed: its caption, its tab, or the frame in which it floats alone. None: it can't be
    /// seen there, since another lies over it.
    static std::optional<CPoint> GripOf(user::Wish& wish, Pane& pane) {
        // In a narrow caption there is hardly anything beside the buttons.
        constexpr int kLeastCaption = 80;
        const CRect caption = ScreenRectOf(&HolderOf(pane));
        const int inwards = wish.Number(6, 20);
        CPoint grip((pane.GetExStyle() & WS_EX_LAYOUTRTL) != 0 ? caption.right - inwards : caption.left + inwards,
                    caption.top + wish.Number(5, 12));
        // The only tab of a group doesn't show.
        CZavuBaseTabbedBar* const group = pane.GetParentTabbedBar();
        const bool hasTab = group && group->GetVisibleTabsNum() > 1;
        if (hasTab) {
            CRect tab;
            CZavuBaseTabWnd& tabs = *group->GetTabWnd();
            if (!tabs.GetTabRect(tabs.GetTabFromHwnd(pane), tab)) {
                return std::nullopt;
            }
            grip = ToScreen(&tabs, tab).CenterPoint();
            // In a group that is hardly more than its caption or its border, nobody can take hold of them.
            constexpr int kLeastTab = 12;
            if (tab.Width() < kLeastTab || !IsFree(pane, grip) || !ScreenRectOf(&tabs).PtInRect(grip)) {
                return std::nullopt;
            }
            // What moves as its page comes to the front is not held by the mouse.
            wish.Press(nullptr, grip, "the tab of pane " + NameOf(pane));
            tabs.GetTabRect(tabs.GetTabFromHwnd(pane), tab);
            grip = ToScreen(&tabs, tab).CenterPoint();
        } else if (CZavuMiniFrameWnd* const frame = pane.GetParentMiniFrame();
                   frame && frame->GetVisibleBarCount() == 1) {
            grip = CPoint(ScreenRectOf(frame).CenterPoint().x, ScreenRectOf(frame).top + wish.Number(6, 12));
        }
        const bool isThere = hasTab || (caption.Width() >= kLeastCaption && caption.Height() >= 18);
        return isThere && IsFree(pane, grip) ? std::optional(grip) : std::nullopt;
    }
    static bool IsFree(const CWnd& pane, CPoint point) {
        return ::GetAncestor(::WindowFromPoint(point), GA_ROOT) == ::GetAncestor(pane, GA_ROOT);
    }
};

TEST_F(PlaceWishes, APaneGoesWhereItIsDragged) {
    user::TryWishes(
        [](user::Wish& wish) {
            Workbench own(5, wish.ExStyle());
            Scatter(wish, own);
            Pane& pane = own[static_cast<std::size_t>(wish.Number(0, 4))];
            Pane& target = own[static_cast<std::size_t>(wish.Number(0, 4))];
            const std::optional<CPoint> grip = GripOf(wish, pane);
            CRect place = ScreenRectOf(&HolderOf(target));
            // Whoever wants something in a pane that is hardly more than its caption makes that larger first.
            constexpr int kLeast = 44;
            if (!grip || &HolderOf(pane) == &HolderOf(target) || !target.IsWindowVisible() || place.Width() < kLeast ||
                place.Height() < kLeast || !IsFree(target, place.CenterPoint())) {
                return;
            }
            using Marker = CZavuSmartDockingMarker;
            const int kind = wish.Pick({Marker::Left, Marker::Right, Marker::Top, Marker::Bottom, Marker::CentreLeft,
                                        Marker::CentreRight, Marker::CentreTop, Marker::CentreBottom, Marker::Centre});
            wish.Note("drags pane " + NameOf(pane) + " to marker " + std::to_string(kind) + " over " + NameOf(target));
            user::Press(nullptr, *grip);
            Mouse(*grip + CSize(wish.Number(-30, 30), wish.Number(40, 70)));
            // The pane has left room to the others.
            place = ScreenRectOf(&HolderOf(target));
            // A marker of the frame may lie over the middle of a pane at its edge until that pane shows its own.
            const CPoint entry(place.left + place.Width() / 5, place.CenterPoint().y);
            // Markers of a small pane lie over its neighbours, so whoever means one of those comes from elsewhere.
            Mouse(ScreenRectOf(&own).BottomRight() + CSize(200, 200));
            // A floating one may lie over the middle, now that the pane is larger.
            const bool isCovered = !IsFree(target, place.CenterPoint());
            Mouse(entry);
            Mouse(place.CenterPoint());
            const CZavuSmartDockingManager* const markers = own.manager.GetStartedSmartDocking();
            ASSERT_NE(markers, nullptr);
            const CPoint drop = markers->GetMarker(kind)->GetRect().CenterPoint();
            // At the middle of an edge the frame's own marker lies under those of a narrow pane.
            const auto crossOver = [](Pane& shown) {
                constexpr int kReach = 60;
                CRect cross(ScreenRectOf(&HolderOf(shown)).CenterPoint(), CSize());
                cross.InflateRect(kReach, kReach);
                return cross;
            };
            // And those of a floating pane lie over what is behind it.
            bool isCrowded = isCovered || !IsFree(target, entry);
            for (int edge = Marker::Left; edge <= Marker::Bottom; ++edge) {
                isCrowded = isCrowded || !(markers->GetMarker(edge)->GetRect() & crossOver(target)).IsRectEmpty();
            }
            // That pane shows them as soon as the mouse is there.
            for (std::size_t each = 0; each < 5 && kind <= Marker::Bottom; ++each) {
                const bool isThere = ScreenRectOf(&HolderOf(own[each])).PtInRect(drop) && own[each].IsWindowVisible();
                isCrowded = isCrowded || (isThere && crossOver(own[each]).PtInRect(drop));
            }
            if (isCrowded) {
                wish.Keys({VK_ESCAPE});
                user::Release(nullptr, place.CenterPoint());
                return;
            }
            for (int step = wish.Number(0, 4); step > 0; --step) {
                const CSize left = place.CenterPoint() - drop;
                Mouse(drop + CSize(left.cx / (step + 1), left.cy / (step + 1)));
            }
            Mouse(drop);
            user::Release(nullptr, drop);

            const CZavuDockingControlBar& other = HolderOf(target);
            const CRect there = ScreenRectOf(&HolderOf(pane));
            const CRect beside = ScreenRectOf(&other);
            EXPECT_EQ(pane.GetParentTabbedBar() && &HolderOf(pane) == &other, kind == Marker::Centre);
            EXPECT_TRUE(pane.IsWindowVisible());
            const int gap = CZavuSlider::GetDefaultWidth();
            if (kind == Marker::Left || kind == Marker::Right || kind == Marker::Top || kind == Marker::Bottom) {
                // The whole edge is its own.
                const CRect whole = ScreenRectOf(&own);
                EXPECT_EQ(there.left == whole.left, kind != Marker::Right);
                EXPECT_EQ(there.right == whole.right, kind != Marker::Left);
                EXPECT_EQ(there.top == whole.top, kind != Marker::Bottom);
                EXPECT_EQ(there.bottom == whole.bottom, kind != Marker::Top);
            } else if (kind == Marker::CentreLeft || kind == Marker::CentreRight) {
                const bool isLeft = kind == Marker::CentreLeft;
                EXPECT_EQ(isLeft ? beside.left - there.right : there.left - beside.right, gap);
                EXPECT_EQ(there.top, beside.top);
                EXPECT_EQ(there.bottom, beside.bottom);
            } else if (kind != Marker::Centre) {
                const bool isAbove = kind == Marker::CentreTop;
                EXPECT_EQ(isAbove ? beside.top - there.bottom : there.top - beside.bottom, gap);
                EXPECT_EQ(there.left, beside.left);
                EXPECT_EQ(there.right, beside.right);
            }
            EXPECT_EQ(own.Fault(), "");
        },
        100);
}

TEST_F(PlaceWishes, APaneFloatsHidesAndComesBackAsItIsTold) {
    user::TryWishes(
        [](user::Wish& wish) {
            Workbench own(5, wish.ExStyle());
            Scatter(wish, own);
            Pane& pane = own[static_cast<std::size_t>(wish.Number(0, 4))];
            const std::optional<CPoint> grip = GripOf(wish, pane);
            if (!grip || !pane.IsWindowVisible()) {
                return;
            }
            const std::string before = own.Picture();
            if (wish.Maybe()) {
                wish.Note("drags pane " + NameOf(pane) + " out of everything");
                const CRect client = ToScreen(&own, own.manager.GetClientAreaRect());
                const CPoint free = client.CenterPoint();
                // On the caption of another pane it would become a tab.
                if (!client.PtInRect(free + CSize(95, 95)) || !IsFree(own, free + CSize(80, 80))) {
                    return;
                }
                user::Press(nullptr, *grip);
                Mouse(*grip + CSize(25, 45));
                Mouse(free + CSize(wish.Number(70, 90), wish.Number(70, 90)));
                Mouse(free + CSize(80, 80));
                const CZavuSmartDockingManager* const markers = own.manager.GetStartedSmartDocking();
                ASSERT_NE(markers, nullptr);
                // Beside narrow documents the frame's own marker lies there.
                const bool isEscaped = markers->GetHighlightedMarker() >= 0 || wish.Maybe(3);
                if (isEscaped) {
                    wish.Keys({VK_ESCAPE});
                }
                user::Release(nullptr, free + CSize(80, 80));
                if (isEscaped) {
                    EXPECT_EQ(own.Picture(), before);
                } else {
                    EXPECT_TRUE(pane.GetParentMiniFrame() && pane.IsWindowVisible()) << own.Picture();
                }
            } else if (pane.CanAutoHide() && !pane.IsTabbed()) {
                const CZavuCaptionButton& pin = *pane.FindButtonByHitCode(Pane::kHitPin);
                const CPoint place = ScreenRectOf(&pane).TopLeft() + pin.GetRect().CenterPoint();
                if (pin.m_bInvisible || own.GetExStyle() & WS_EX_LAYOUTRTL || !IsFree(pane, place)) {
                    return;
                }
                wish.Click(nullptr, place, "the pin of pane " + NameOf(pane));
                EXPECT_TRUE(pane.IsAutoHideMode());
                wish.Note("takes it off the strip");
                pane.ToggleAutoHide();
                user::Pump();
                EXPECT_EQ(own.Picture(), before);
            }
            EXPECT_EQ(own.Fault(), "");
        },
        100);
}

}  // namespace
