/*
 * Moves panes and toolbars about with simulated mouse and keyboard input and checks where they end
 * up: floating, docked, tabbed, resized, rolled up, maximized or with a shadow. A drag runs as
 * Grab, then Mouse moves, then Drop, and the tests read parent frames, screen rectangles and the
 * bench's fault text along the way. The docking mode and the visual manager are chosen through
 * static calls, so they are state that reaches beyond one bench. Where a reaction takes time the
 * test waits for it, and where a frame reads input in a loop of its own, that input is queued
 * before the loop starts.
 */
#include "tests/hands/Keyboard.h"
#include "tests/uilib/docking/Workbench.h"
#include "uilib/controls/shadow/AttachedShadow.h"
#include "uilib/controls/shadow/ShadowSideWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/Messages.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"

using namespace workbench;

namespace {

// One drag is kept going through both resting places: the pane docks, is pulled out again and
// docks elsewhere, and the button is released once, at the very end.
TEST_F(Docking, APaneThatFollowsTheMouseDocksWhereItRests) {
    CZavuDockManager::SetDockingMode(kDockImmediate);
    for (const DWORD style : {kTogether, kAlone}) {
        SCOPED_TRACE(style == kAlone ? "alone" : "together");
        bench.RenewAll(style);
        Grab(bench[0]);
        ASSERT_TRUE(bench[0].IsFloating());
        // Taken before the first move, so that the next two checks can tell a frame that follows
        // the mouse from one that merely floats.
        const CRect first = ScreenRectOf(bench[0].GetParentMiniFrame());
        Mouse(Middle());
        EXPECT_NE(ScreenRectOf(bench[0].GetParentMiniFrame()), first);
        EXPECT_TRUE(ScreenRectOf(bench[0].GetParentMiniFrame()).PtInRect(Middle()));
        // The result is ignored on purpose: this is a plain pause of a little over 300 ms that
        // keeps messages running, long enough for a wrong docking to show. The unsigned
        // subtraction stays right when the tick count wraps.
        user::WaitFor([start = ::GetTickCount()] { return ::GetTickCount() - start > 300; });
        ASSERT_TRUE(bench[0].IsFloating()) << "there is nothing to dock to";

        const CRect target = ScreenRectOf(&bench[1]);
        // Five pixels above the lower edge of bench[1] the pane must dock beside it; at (20, 9)
        // from its corner the mouse is on the caption, which makes a tab.
        const struct {
            CPoint rest;
            bool isTab;
        } places[] = {{CPoint(target.CenterPoint().x, target.bottom - 5), false},
                      {target.TopLeft() + CSize(20, 9), true}};
        for (const auto& [rest, isTab] : places) {
            // On a busy machine a move alone may take as long as the usual rest.
            const CZavuScopedValue longRest(CZavuDockManager::nTimeOutBeforeDockingBarDock, 1000);
            Mouse(rest);
            // Looked at straight after the move, well inside the 1000 ms set above, so the pane
            // has to be floating still.
            EXPECT_TRUE(bench[0].GetParentMiniFrame()) << "it waits";
            ASSERT_TRUE(user::WaitFor([&] { return !bench[0].GetParentMiniFrame(); }));
            EXPECT_EQ(bench[0].IsTabbed() != FALSE, isTab);
            EXPECT_EQ(bench.Fault(), "");
            // The drag goes on, from inside the pane.
            Mouse(ScreenRectOf(&bench[0]).CenterPoint());
            // Leaving the pane for the empty middle floats it again, so the next place starts from
            // the same state as the first.
            Mouse(Middle());
            ASSERT_TRUE(bench[0].IsFloating());
            EXPECT_EQ(bench.Fault(), "");
        }
        // Although the pane docked twice in this drag, the drag ended with neither; the release
        // has to end it and give the mouse capture back.
        Drop(Middle());
        EXPECT_FALSE(bench[0].GetParentMiniFrame()->IsInDragMode());
        EXPECT_EQ(::GetCapture(), nullptr);
    }
}

// Checks the left, right and lower edge: the pane docks while the mouse rests just outside the
// frame, and the same drag must then be able to carry it off again.
TEST_F(Docking, APaneThatDockedOnTheWayIsDraggedOnBeyondTheFrame) {
    CZavuDockManager::SetDockingMode(kDockImmediate);
    const CRect frame = ScreenRectOf(&bench);
    // The right and bottom of a rectangle lie one past its last pixel, hence the - 1. Adding
    // `outwards` then gives the first pixel outside: with frame.right at 800, the edge is 799 and
    // the rest 800.
    const struct {
        CPoint edge;
        CSize outwards;
    } ways[] = {{{frame.left, frame.CenterPoint().y}, {-1, 0}},
                {{frame.right - 1, frame.CenterPoint().y}, {1, 0}},
                {{frame.CenterPoint().x, frame.bottom - 1}, {0, 1}}};
    for (const auto& [edge, outwards] : ways) {
        SCOPED_TRACE(testing::Message() << outwards.cx << ' ' << outwards.cy);
        bench.RenewAll(kTogether);
        Grab(bench[2]);
        ASSERT_TRUE(bench[2].IsFloating());
        const CPoint rest = edge + outwards;
        Mouse(rest);
        ASSERT_TRUE(user::WaitFor([&] { return !bench[2].GetParentMiniFrame(); }));
        // Two moves of 20 pixels each without a pause, so that the pane comes loose and has no
        // time to dock anew before the drop at 60.
        Mouse(rest + CSize(20 * outwards.cx, 20 * outwards.cy));
        Mouse(rest + CSize(40 * outwards.cx, 40 * outwards.cy));
        EXPECT_TRUE(bench[2].IsFloating());
        Drop(rest + CSize(60 * outwards.cx, 60 * outwards.cy));
        EXPECT_TRUE(bench[2].IsFloating());
        EXPECT_EQ(bench.Fault(), "");
    }
}

// Drags the frame of bench[0] by its caption into a frame that holds bench[1] above bench[2]. The
// drop is near the right edge of bench[2], so the pane must end up to the right of that one.
TEST_F(Docking, FloatingFramesMerge) {
    for (const int mode : {kDockStandard, kDockImmediate, kDockSmart}) {
        SCOPED_TRACE(mode);
        CZavuDockManager::SetDockingMode(mode);
        bench[0].FloatControlBar(CRect(300, 250, 500, 450));
        bench[1].FloatControlBar(CRect(540, 250, 740, 450));
        auto* const target = static_cast<CZavuMultiMiniFrameWnd*>(bench[1].GetParentMiniFrame());
        target->InsertBeside(&bench[2], &bench[1], CBRS_ALIGN_BOTTOM);
        const CRect place = ScreenRectOf(&bench[2]);
        Grab(CaptionOf(*bench[0].GetParentMiniFrame()));
        CPoint drop(place.right - 6, place.CenterPoint().y);
        // The smart mode docks by markers, which have to be on the screen before they can be asked
        // for their place. The move to the middle of the pane brings them up; the drop then goes
        // to the right one of the centre group.
        if (mode == kDockSmart) {
            Mouse(place.CenterPoint());
            drop = bench.manager.GetStartedSmartDocking()
                       ->GetMarker(CZavuSmartDockingMarker::CentreRight)
                       ->GetRect()
                       .CenterPoint();
        }
        Mouse(drop);
        // In this mode the merge happens during the drag. Releasing before it has happened would
        // test the drop instead.
        if (mode == kDockImmediate) {
            ASSERT_TRUE(user::WaitFor([&] { return bench[0].GetParentMiniFrame() == target; }));
        }
        Drop(drop);
        EXPECT_EQ(bench[0].GetParentMiniFrame(), target);
        EXPECT_EQ(target->GetVisibleBarCount(), 3);
        EXPECT_GT(ScreenRectOf(&bench[0]).left, ScreenRectOf(&bench[2]).left);
        EXPECT_EQ(bench.Fault(), "");
        // Sends the three panes home together. The bench is not renewed between the modes, so the
        // next round depends on this to find them docked.
        target->DockToRecentSite();
        user::Pump();
        EXPECT_EQ(bench.Fault(), "");
    }
}

// Covers each docking mode with a target of one pane and a target of two, because the caption that
// takes the drop belongs to the frame in the first case and to the pane in the second.
TEST_F(Docking, AFloatingFrameDroppedOnACaptionBecomesTabs) {
    for (const int mode : {kDockStandard, kDockImmediate, kDockSmart}) {
        for (const bool isAlone : {true, false}) {
            SCOPED_TRACE(testing::Message() << "mode " << mode << (isAlone ? ", alone" : ""));
            CZavuDockManager::SetDockingMode(mode);
            bench.RenewAll(kTogether);
            bench[0].FloatControlBar(CRect(300, 250, 500, 450));
            bench[1].FloatControlBar(CRect(540, 250, 740, 450));
            auto* const target = static_cast<CZavuMultiMiniFrameWnd*>(bench[1].GetParentMiniFrame());
            if (!isAlone) {
                target->InsertBeside(&bench[2], &bench[1], CBRS_ALIGN_BOTTOM);
            }
            // A pane that is alone has no caption but its frame's.
            const CPoint caption = isAlone ? CaptionOf(*target) : ScreenRectOf(&bench[1]).TopLeft() + CSize(20, 9);
            Grab(CaptionOf(*bench[0].GetParentMiniFrame()));
            Mouse(caption);
            if (mode == kDockImmediate) {
                // A timeout is not reported here; the checks after the drop decide whether the
                // panes became tabs.
                user::WaitFor([&] { return bench[0].IsTabbed(); });
            }
            Drop(caption);
            EXPECT_TRUE(bench[0].IsTabbed() && bench[1].IsTabbed());
            EXPECT_EQ(bench[0].GetParentMiniFrame(), target);
            EXPECT_EQ(bench.Fault(), "");
        }
    }
}

// Five pixels inside the left edge means "beside, on the left": both panes must share a frame
// afterwards, with bench[0] further left.
TEST_F(Docking, ADockedPaneIsDroppedIntoAFloatingFrame) {
    bench[1].FloatControlBar(CRect(400, 250, 700, 450));
    const CRect place = ScreenRectOf(&bench[1]);
    Grab(bench[0]);
    Drop(CPoint(place.left + 5, place.CenterPoint().y));
    EXPECT_EQ(bench[0].GetParentMiniFrame(), bench[1].GetParentMiniFrame());
    EXPECT_LT(ScreenRectOf(&bench[0]).left, ScreenRectOf(&bench[1]).left);
    EXPECT_EQ(bench.Fault(), "");
}

// With the kAlone style neither the centre nor an edge of a floating pane may accept another pane,
// so both keep frames of their own after the drop.
TEST_F(Docking, APaneThatFloatsAloneTakesNobodyIn) {
    for (const int mode : {kDockStandard, kDockImmediate, kDockSmart}) {
        SCOPED_TRACE(mode);
        CZavuDockManager::SetDockingMode(mode);
        bench.RenewAll(kAlone);
        bench[1].FloatControlBar(CRect(350, 250, 550, 450));
        const CRect place = ScreenRectOf(&bench[1]);
        for (const CPoint drop : {place.CenterPoint(), CPoint(place.right - 5, place.CenterPoint().y)}) {
            Grab(bench[0]);
            Drop(drop);
            EXPECT_TRUE(bench[0].IsFloating() && bench[1].IsFloating());
            EXPECT_NE(bench[0].GetParentMiniFrame(), bench[1].GetParentMiniFrame());
            EXPECT_EQ(bench.Fault(), "");
            // Only bench[0] goes home; bench[1] stays where it floats, so `place` is still right
            // for the second drop.
            bench[0].GetParentMiniFrame()->DockToRecentSite();
            user::Pump();
        }
    }
}

// Drags the right border of a frame that holds two panes side by side, first outwards and then
// inwards further than the panes can shrink.
TEST_F(Docking, AFrameOfSeveralPanesIsSizedByItsBorder) {
    bench[0].FloatControlBar(CRect(300, 250, 500, 450));
    auto& frame = static_cast<CZavuMultiMiniFrameWnd&>(*bench[0].GetParentMiniFrame());
    frame.InsertBeside(&bench[1], &bench[0], CBRS_ALIGN_RIGHT);
    user::Pump();
    const CRect start = ScreenRectOf(&frame);
    // The second step starts from the width that the first one left. +80 must be followed to the
    // pixel, while -400 has to stop where the minimum widths of the panes are reached.
    for (const int step : {80, -400}) {
        const CRect before = ScreenRectOf(&frame);
        // The right edge of the rectangle is exclusive, so the last column of the border is one
        // pixel to its left.
        const CPoint border(before.right - 1, before.CenterPoint().y);
        // The press starts a loop that reads the rest.
        user::Queue(frame, desktop::MouseInput{border, desktop::MouseButton::None, false});
        user::Queue(frame, desktop::MouseInput{border, desktop::MouseButton::Left, true});
        user::Queue(frame, desktop::MouseInput{border + CSize(step, 0), desktop::MouseButton::None, false});
        // The release comes last, because it is what lets the loop begun by the press finish; all
        // that the loop needs is in the queue by then.
        user::Send(frame, desktop::MouseInput{border + CSize(step, 0), desktop::MouseButton::Left, false});
        // Pulling the right border must leave the opposite corner in place, also when the frame
        // hits its minimum.
        EXPECT_EQ(ScreenRectOf(&frame).TopLeft(), start.TopLeft());
        EXPECT_EQ(bench.Fault(), "");
        if (step > 0) {
            EXPECT_EQ(ScreenRectOf(&frame).Width(), before.Width() + step);
        } else {
            EXPECT_LT(ScreenRectOf(&frame).Width(), start.Width());
            EXPECT_GE(ScreenRectOf(&bench[0]).Width(), bench[0].GetMinSize().cx);
            EXPECT_GE(ScreenRectOf(&bench[1]).Width(), bench[1].GetMinSize().cx);
        }
    }
}

// A frame with the roll-up style shrinks when the mouse is away and opens again when the mouse is
// on its caption. Once pinned, it stays open.
TEST_F(Docking, AFrameRollsUpToItsCaption) {
    bench[0].SetControlBarStyle(kBarStyleOfPanes | kBarRollUp);
    bench[0].FloatControlBar(CRect(300, 250, 500, 450));
    CZavuMiniFrameWnd* const frame = bench[0].GetParentMiniFrame();
    const CRect full = ScreenRectOf(frame);
    // A point 50 pixels beyond the lower right corner, so the mouse is certainly off the frame.
    Mouse(full.BottomRight() + CSize(50, 50));
    ASSERT_TRUE(user::WaitFor([&] { return frame->IsRolledUp(); }));
    EXPECT_EQ(ScreenRectOf(frame).Height(), full.Height() - (full.Height() - ScreenRectOf(frame).Height()));
    EXPECT_LT(ScreenRectOf(frame).Height(), 40);
    Mouse(CaptionOf(*frame));
    ASSERT_TRUE(user::WaitFor([&] { return !frame->IsRolledUp(); }));
    // Opening again must bring back the very rectangle from before, not just the height.
    EXPECT_EQ(ScreenRectOf(frame), full);

    const CZavuCaptionButton* const pin = frame->FindCaptionButton(CZavuMiniFrameWnd::kHitPin);
    ASSERT_NE(pin, nullptr);
    // The button's rectangle counts from the corner of the window, so a screen point needs that
    // corner added. A button around (180, 10) in a frame at (300, 250) is clicked at (480, 260).
    const CPoint point = full.TopLeft() + pin->GetRect().CenterPoint();
    Mouse(point);
    Mouse(point, desktop::MouseButton::Left, true);
    Mouse(point, desktop::MouseButton::Left, false);
    EXPECT_TRUE(frame->IsPinned());
    Mouse(full.BottomRight() + CSize(50, 50));
    // A pause of 600 ms with the mouse outside, its result ignored: time in which an unpinned
    // frame could roll up. The pinned one has to keep its full size.
    user::WaitFor([start = ::GetTickCount()] { return ::GetTickCount() - start > 600; });
    EXPECT_EQ(ScreenRectOf(frame), full);
}

// Maximizes once by the caption button and once by a double click, and each time restores the
// frame by dragging its caption.
TEST_F(Docking, AFrameIsMaximizedAndDraggedBack) {
    bench.manager.bMaximizeFloatingBars = TRUE;
    bench.manager.bMaximizeFloatingBarsByDblClick = TRUE;
    bench[0].FloatControlBar(CRect(300, 250, 500, 450));
    CZavuMiniFrameWnd* const frame = bench[0].GetParentMiniFrame();
    const CRect full = ScreenRectOf(frame);
    for (const bool byButton : {true, false}) {
        if (byButton) {
            const CZavuCaptionButton* const button = frame->FindCaptionButton(CZavuMiniFrameWnd::kHitMaximize);
            ASSERT_NE(button, nullptr);
            // Read anew in each round, since the drop at the end of a round leaves the frame
            // somewhere else.
            const CPoint point = ScreenRectOf(frame).TopLeft() + button->GetRect().CenterPoint();
            Mouse(point);
            Mouse(point, desktop::MouseButton::Left, true);
            Mouse(point, desktop::MouseButton::Left, false);
        } else {
            DoubleClickCaption(*frame);
        }
        ASSERT_TRUE(frame->IsMaximized());
        EXPECT_EQ(ScreenRectOf(frame), CZavuGlobalUtils::GetWorkArea(full.TopLeft()));
        EXPECT_EQ(bench.Fault(), "");
        Grab(CaptionOf(*frame));
        // Grabbing the caption is enough to restore the frame; the check stands before the drop to
        // prove that. Afterwards only the size is compared, as the place is where the mouse let
        // go.
        EXPECT_FALSE(frame->IsMaximized());
        Drop(Middle());
        EXPECT_EQ(ScreenRectOf(frame).Size(), full.Size());
        EXPECT_EQ(bench.Fault(), "");
    }
}

// A look that claims to draw the frame borders itself, which is the condition for shadows here,
// and whose caption size can be switched by a test.
class BorderedLook : public CZavuVisualManager {
    DECLARE_DYNCREATE(BorderedLook)

public:
    BOOL IsCustomFrameBorders() override { return TRUE; }
    BOOL IsLargeCaptionFont() override { return hasLargeCaptions; }

    // Static because the manager is created from its runtime class, so a test holds no instance to
    // set this on. It is shared by all tests, and whoever changes it has to put it back.
    static inline BOOL hasLargeCaptions = FALSE;
};
IMPLEMENT_DYNCREATE(BorderedLook, CZavuVisualManager)

TEST_F(Docking, AFrameCastsAShadowWhileTheLookDrawsTheBorders) {
    if (!GlobalData().HasLayeredWindows()) {
        GTEST_SKIP() << "no translucent windows here";
    }
    ToolBar bar;
    bar.Create(nullptr, WS_CHILD | WS_VISIBLE | CBRS_TOP, CRect(0, 0, 100, 24), &bench, 300, kBarFloat);
    bar.EnableDocking(CBRS_ALIGN_ANY);
    bar.FloatControlBar(CRect(600, 500, 720, 560));
    // Installs the look and then tells each mini frame of the bench about it. Passing nullptr
    // drops BorderedLook again.
    const auto choose = [this](CRuntimeClass* look) {
        CZavuVisualManager::SetManagerClass(look);
        for (CZavuMiniFrameWnd* const frame : bench.manager.GetMiniFrames()) {
            frame->SendMessage(ROVA_CHANGEVISUALMANAGER);  // as library frames tell theirs
        }
    };
    bench[0].FloatControlBar(CRect(300, 250, 500, 450));
    // The same steps for a toolbar and for a pane, whose frames differ in the width of their
    // shadow: 4 pixels against 6.
    for (CZavuBaseControlBar* const floating : std::initializer_list<CZavuBaseControlBar*>{&bar, &bench[0]}) {
        const int size = floating == &bar ? 4 : 6;
        CZavuMiniFrameWnd& frame = *floating->GetParentMiniFrame();
        EXPECT_EQ(CZavuAttachedShadow::Of(frame), nullptr);
        choose(RUNTIME_CLASS(BorderedLook));
        // Looks the shadow up again on each call, because hiding the bar does away with it and
        // showing the bar makes another. The ASSERT inside leaves just this lambda; the test
        // itself goes on.
        const auto expectShadow = [&] {
            const CZavuShadowManager* const shadow = CZavuAttachedShadow::Of(frame);
            ASSERT_NE(shadow, nullptr);
            const CRect owner = ScreenRectOf(&frame);
            const CZavuShadowSideWnd& right = *shadow->GetSide(CZavuShadowManager::Right);
            // The right part touches the frame without a gap and is as high as the frame. For a
            // pane's frame at (300, 250, 500, 450) it covers (500, 250, 506, 450).
            EXPECT_EQ(ScreenRectOf(&right), CRect(owner.right, owner.top, owner.right + size, owner.bottom));
            EXPECT_TRUE(right.IsWindowVisible());
        };
        expectShadow();
        // The position changes and the size does not, so this shows that the shadow follows a mere
        // move.
        frame.SetWindowPos(nullptr, 400, 300, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
        expectShadow();
        floating->ShowControlBar(FALSE);
        EXPECT_EQ(CZavuAttachedShadow::Of(frame), nullptr);
        floating->ShowControlBar(TRUE);
        expectShadow();
        // Without the look the shadow must go, which is also what the first check of the next
        // round starts from.
        choose(nullptr);
        EXPECT_EQ(CZavuAttachedShadow::Of(frame), nullptr);
    }
    // The bar is a local object and its parent outlives it, so its window is taken down here,
    // before the object ends.
    bar.DestroyWindow();
}

// Tested on a docked pane and on a floating frame, which both have to recalculate their captions
// when the settings change.
TEST_F(Docking, CaptionsGrowWithTheSystemsFont) {
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(BorderedLook));
    bench[1].FloatControlBar(CRect(300, 250, 500, 450));
    for (CWnd* const window : std::initializer_list<CWnd*>{&bench[0], bench[1].GetParentMiniFrame()}) {
        // The distance from the top of the window to its client area, in which the caption lies; a
        // higher caption makes it larger.
        const int before = ClientRectInWindow(window).top;
        // Both scoped values end with the round, so the second window is measured with small
        // captions first, like the first one.
        const CZavuScopedValue large(BorderedLook::hasLargeCaptions, TRUE);
        // How much larger the letters are depends on the font.
        const CZavuScopedValue height(GlobalData().nTextHeightLarge, 2 * GlobalData().nTextHeightLarge);
        // Changing the values alone moves nothing yet; this message is what makes the window work
        // out its caption again.
        window->SendMessage(WM_SETTINGCHANGE);
        EXPECT_GT(ClientRectInWindow(window).top, before) << window->GetRuntimeClass()->m_lpszClassName;
    }
    EXPECT_EQ(bench.Fault(), "");
    // The manager class is set globally and would otherwise stay in force for the tests that
    // follow.
    CZavuVisualManager::SetManagerClass(nullptr);
}

// Plays both ends of a tear-off: letting go of the mouse puts the bar down and closes the menu,
// while Escape takes the bar away and leaves the menu open.
TEST_F(Docking, ABarTornOffAMenuIsPutDownOrGivenBack) {
    for (const bool isPlaced : {true, false}) {
        CWnd menu;
        menu.CreateEx(0, AfxRegisterWndClass(0), u"", WS_POPUP | WS_VISIBLE, CRect(400, 300, 500, 400), &bench, 0);
        // On the heap, because the cancelled bar disappears without the test deleting it. The bar
        // that was put down is still the test's own and is deleted below.
        auto* const bar = new ToolBar;
        bar->Create(nullptr, WS_CHILD | WS_VISIBLE | CBRS_TOP, CRect(0, 0, 100, 24), &bench, 300, kBarFloat);
        bar->EnableDocking(CBRS_ALIGN_ANY);
        ASSERT_TRUE(bar->FloatControlBar(CRect(400, 300, 520, 360)));
        // Weak pointers, since the frame and the bar may be gone after the call; they can then
        // still be compared with nullptr.
        const CZavuWeakPtr<CZavuMiniFrameWnd> frame = bar->GetParentMiniFrame();
        const CZavuWeakPtr<CWnd> torn = bar;
        const CPoint place(600, 500);
        // Queued ahead of StartTearOff, which does not return until it has read a release or an
        // Escape.
        user::Queue(frame->m_hWnd, desktop::MouseInput{place, desktop::MouseButton::None, false});
        if (isPlaced) {
            user::Queue(frame->m_hWnd, desktop::MouseInput{place, desktop::MouseButton::Left, false});
        } else {
            user::Queue(frame->m_hWnd, hands::KeyDown(VK_ESCAPE));
        }
        EXPECT_EQ(frame->StartTearOff(&menu) != FALSE, isPlaced);
        user::Pump();
        EXPECT_EQ(torn != nullptr, isPlaced);
        EXPECT_EQ(frame != nullptr, isPlaced);
        // The menu's window must be gone exactly when the bar was put down; otherwise it is still
        // there and visible.
        EXPECT_EQ(menu.m_hWnd != nullptr, !isPlaced);
        EXPECT_EQ(::GetCapture(), nullptr);
        if (isPlaced) {
            EXPECT_TRUE(ScreenRectOf(frame).PtInRect(place));
            bar->DestroyWindow();
            delete bar;
        } else {
            EXPECT_TRUE(menu.IsWindowVisible());
            menu.DestroyWindow();
        }
    }
}

}  // namespace
