// Somebody gives panes a size, and finds it again whatever they do then.

#include <memory>

#include "tests/hands/Wishes.h"
#include "tests/uilib/docking/Workbench.h"

using namespace workbench;

namespace {

constexpr CSize kUsual{900, 700};

using SizeWishes = Docking;

std::string Number(const CWnd& pane) {
    return std::to_string(pane.GetDlgCtrlID());
}

TEST_F(SizeWishes, APaneKeepsTheSizeThatItWasGiven) {
    user::TryWishes(
        [](user::Wish& wish) {
            auto own = std::make_unique<Workbench>(5, wish.ExStyle());
            // Two or three panes along each of some edges.
            for (const std::size_t index : {3U, 4U}) {
                Pane& target = (*own)[static_cast<std::size_t>(wish.Number(0, 2))];
                wish.Note("has pane " + std::to_string(index) + " beside " + Number(target));
                (*own)[index].DockNextToBar(&target, wish.Pick(kSides));
            }
            user::Pump();
            for (int drags = wish.Number(1, 4); drags > 0; --drags) {
                const CRect pane = ScreenRectOf(&(*own)[static_cast<std::size_t>(wish.Number(0, 4))]);
                const CPoint edge = wish.Pick(
                    {CPoint(pane.left - 2, pane.CenterPoint().y), CPoint(pane.right + 2, pane.CenterPoint().y),
                     CPoint(pane.CenterPoint().x, pane.top - 2), CPoint(pane.CenterPoint().x, pane.bottom + 2)});
                if (dynamic_cast<CZavuSlider*>(CWnd::WindowFromPoint(edge))) {
                    const CSize way(wish.Number(-60, 60), wish.Number(-60, 60));
                    wish.Note("drags a line by " + std::to_string(way.cx) + ", " + std::to_string(way.cy));
                    user::Drag(nullptr, edge, edge + way);
                }
            }
            const std::string wanted = own->Picture();
            for (int steps = wish.Number(1, 8); steps > 0; --steps) {
                Pane& pane = (*own)[static_cast<std::size_t>(wish.Number(0, 4))];
                const CSize size(wish.Number(120, 1400), wish.Number(100, 900));
                switch (wish.Number(1, 6)) {
                    case 1:
                    case 2:
                        wish.Note("makes the window " + std::to_string(size.cx) + " by " + std::to_string(size.cy));
                        own->MoveWindow(20, 20, size.cx, size.cy);
                        break;
                    case 3:
                        wish.Note("minimizes it and gets it back");
                        own->ShowWindow(SW_MINIMIZE);
                        own->ShowWindow(SW_RESTORE);
                        break;
                    case 4:
                        wish.Note("closes pane " + Number(pane) + " and shows it again");
                        pane.ShowControlBar(FALSE);
                        pane.ShowControlBar(TRUE);
                        break;
                    case 5:
                        wish.Note("has pane " + Number(pane) + " at the edge for a while");
                        pane.ToggleAutoHide();
                        own->MoveWindow(20, 20, size.cx, size.cy);
                        pane.ToggleAutoHide();
                        break;
                    default: {
                        wish.Note("starts the program anew");
                        ASSERT_TRUE(own->manager.SaveState(kProfile));
                        const CRect place = ScreenRectOf(own.get());
                        own = std::make_unique<Workbench>(5, wish.ExStyle());
                        own->MoveWindow(place);
                        ASSERT_TRUE(own->Restore());
                    }
                }
                user::Pump();
                EXPECT_EQ(own->Fault(), "");
            }
            own->MoveWindow(20, 20, kUsual.cx, kUsual.cy);
            user::Pump();
            EXPECT_EQ(own->Picture(), wanted);
        },
        100);
}

}  // namespace
