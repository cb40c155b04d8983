// Somebody gives panes a size, and finds it again whatever they do then.

#include <functional>
#include <map>
#include <memory>

#include "tests/hands/Wishes.h"
#include "tests/uilib/docking/Workbench.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"

using namespace workbench;

namespace {

// Drawn sequences of user actions check that the sizes given to panes survive whatever follows.
// Each trial docks panes with Arrange, drags sliders with SetSizes and keeps the resulting Picture
// as the wanted one. Up to ten steps then resize the window, restart the program or send panes
// away, while a map remembers how each missing pane returns. At the end the remaining panes come
// back, the window gets this size, and the picture must equal the first. That one was taken before
// the window was moved, so the comparison needs a Workbench that starts at this size.
constexpr CSize kUsual{900, 700};

class SizeWishes : public Docking {
public:
    using Docking::DoubleClickCaption;
};

std::string Number(const CWnd& pane) {
    return std::to_string(pane.GetDlgCtrlID());
}

/// Two or three panes along each of some edges.
void Arrange(user::Wish& wish, Workbench& own) {
    for (const std::size_t index : {3U, 4U}) {
        Pane& target = own[static_cast<std::size_t>(wish.Number(0, 2))];
        wish.Note("has pane " + std::to_string(index) + " beside " + Number(target));
        own[index].DockNextToBar(&target, wish.Pick(kSides));
    }
    // Docking has to be finished here, since SetSizes finds the sliders by where they are on the
    // screen.
    user::Pump();
}

void SetSizes(user::Wish& wish, Workbench& own) {
    for (int drags = wish.Number(1, 4); drags > 0; --drags) {
        const CRect pane = ScreenRectOf(&own[static_cast<std::size_t>(wish.Number(0, 4))]);
        // Points two pixels outside the middle of each side, where a slider lies if the pane has a
        // neighbour there. For a pane that reaches from 304 to 513 across, the first two have x
        // 302 and 515.
        const CPoint edge =
            wish.Pick({CPoint(pane.left - 2, pane.CenterPoint().y), CPoint(pane.right + 2, pane.CenterPoint().y),
                       CPoint(pane.CenterPoint().x, pane.top - 2), CPoint(pane.CenterPoint().x, pane.bottom + 2)});
        // Where there is no slider, as at the outer edge of the frame, the cast gives null and
        // this turn drags nothing.
        if (dynamic_cast<CZavuSlider*>(CWnd::WindowFromPoint(edge))) {
            const int most = wish.Maybe(4) ? 500 : 60;
            const CSize way(wish.Number(-most, most), wish.Number(-most, most));
            wish.Note("drags a line by " + std::to_string(way.cx) + ", " + std::to_string(way.cy));
            user::Drag(nullptr, edge, edge + way);
        }
    }
}

/// The caption shows, with room beside its buttons.
bool CanBeHit(const Pane& pane) {
    // Both ends of the caption are tried, so one that is half covered by another window doesn't
    // count either. The double-click that follows is done with the mouse and would otherwise reach
    // that other window.
    const CRect place = ScreenRectOf(&pane);
    const CWnd* const atStart = CWnd::WindowFromPoint(place.TopLeft() + CSize(8, 9));
    const CWnd* const atEnd = CWnd::WindowFromPoint(CPoint(place.right - 8, place.top + 9));
    return place.Width() >= 80 && place.Height() >= 20 && atStart == &pane && atEnd == &pane;
}

/// The program ends and starts again, in the language of somebody who reads that way, at a screen of that scale.
void StartAnew(std::unique_ptr<Workbench>& own, DWORD exStyle, double scale) {
    ASSERT_TRUE(own->manager.SaveState(kProfile));
    // Set after the old state is saved and before the new window is built, so that the whole new
    // start runs at the new scale.
    GlobalData().dblDPIScale = scale;
    const CRect place = ScreenRectOf(own.get());
    // The new Workbench is built before the assignment destroys the old one. References to the old
    // panes dangle from here on.
    own = std::make_unique<Workbench>(5, exStyle);
    // The window has its former place before the layout is read, so a restart alone changes no
    // room.
    own->MoveWindow(place);
    ASSERT_TRUE(own->Restore());
}

TEST_F(SizeWishes, APaneKeepsTheSizeThatItWasGiven) {
    user::TryWishes(
        [](user::Wish& wish) {
            const double usualScale = GlobalData().dblDPIScale;
            // StartAnew writes the global scale directly. This puts the usual one back at the end
            // of the trial, also when an assertion leaves it early.
            const CZavuScopedValue scale(GlobalData().dblDPIScale, usualScale);
            auto own = std::make_unique<Workbench>(5, wish.ExStyle());
            Arrange(wish, *own);
            SetSizes(wish, *own);
            const std::string wanted = own->Picture();
            // Panes that are away for a while, and what brings each back.
            std::map<std::size_t, std::function<void(Pane&)>> away;
            // Takes an index and looks the pane up anew, since a restart may have replaced all
            // panes since it went away. The index must be in the map: extract would otherwise give
            // an empty node, which has no function to call.
            const auto comeBack = [&](std::size_t index) {
                wish.Note("has pane " + Number((*own)[index]) + " back");
                away.extract(index).mapped()((*own)[index]);
                user::Pump();
            };
            for (int steps = wish.Number(1, 10); steps > 0; --steps) {
                const auto index = static_cast<std::size_t>(wish.Number(0, 4));
                Pane& pane = (*own)[index];
                const CSize size(wish.Number(120, 1400), wish.Number(100, 900));
                const int what = wish.Number(1, 10);
                // Draws above 6 concern the pane itself. If it is away already, it comes back
                // instead, so a pane is never away in two ways: a closed pane that draws 9 is
                // shown again, not hidden at the edge.
                if (what > 6 && away.contains(index)) {
                    comeBack(index);
                    continue;
                }
                switch (what) {
                    case 1:
                    case 2:
                        wish.Note("makes the window " + std::to_string(size.cx) + " by " + std::to_string(size.cy));
                        own->MoveWindow(20, 20, size.cx, size.cy);
                        break;
                    case 3: {
                        const int how = wish.Pick({SW_MINIMIZE, SW_MAXIMIZE});
                        wish.Note(how == SW_MINIMIZE ? "minimizes it and gets it back"
                                                     : "maximizes it and restores it");
                        own->ShowWindow(how);
                        user::Pump();
                        own->ShowWindow(SW_RESTORE);
                        break;
                    }
                    case 4:
                        wish.Note("starts the program anew");
                        StartAnew(own, wish.ExStyle(), usualScale);
                        break;
                    case 5:
                        wish.Note("has it in a language of the other direction for a while");
                        // The exclusive or flips just the direction, so this works from
                        // left-to-right and from right-to-left alike.
                        StartAnew(own, wish.ExStyle() ^ WS_EX_LAYOUTRTL, usualScale);
                        EXPECT_EQ(own->Fault(), "");
                        StartAnew(own, wish.ExStyle(), usualScale);
                        break;
                    case 6:
                        wish.Note("has it at a screen of 200 % for a while, in a window of " + std::to_string(size.cx) +
                                  " by " + std::to_string(size.cy));
                        own->MoveWindow(20, 20, size.cx, size.cy);
                        StartAnew(own, wish.ExStyle(), 2 * usualScale);
                        EXPECT_EQ(own->Fault(), "");
                        StartAnew(own, wish.ExStyle(), usualScale);
                        break;
                    case 7:
                    case 8:
                        wish.Note("closes pane " + Number(pane));
                        pane.ShowControlBar(FALSE);
                        away[index] = [](Pane& closed) { closed.ShowControlBar(TRUE); };
                        break;
                    case 9:
                        wish.Note("has pane " + Number(pane) + " at the edge");
                        pane.ToggleAutoHide();
                        away[index] = [](Pane& hidden) { hidden.ToggleAutoHide(); };
                        break;
                    default:
                        if (!CanBeHit(pane)) {
                            break;
                        }
                        wish.Note("double-clicks the caption of pane " + Number(pane));
                        DoubleClickCaption(pane);
                        ASSERT_TRUE(pane.GetParentMiniFrame());
                        // Captures nothing and asks for the frame only when called, since both
                        // pane and frame may be other objects after a restart.
                        away[index] = [](Pane& floating) {
                            // Another one may lie over it.
                            floating.GetParentMiniFrame()->BringWindowToTop();
                            SizeWishes::DoubleClickCaption(*floating.GetParentMiniFrame());
                        };
                }
                user::Pump();
                EXPECT_EQ(own->Fault(), "");
            }
            // The panes return in a drawn order, which must not matter to the picture. The key is
            // passed by value, so it outlives the entry that comeBack removes.
            while (!away.empty()) {
                comeBack(std::next(away.begin(), wish.Number(0, static_cast<int>(away.size()) - 1))->first);
            }
            own->MoveWindow(20, 20, kUsual.cx, kUsual.cy);
            user::Pump();
            EXPECT_EQ(own->Picture(), wanted);
        },
        100);
}

}  // namespace
