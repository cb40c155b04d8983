// Where the main window was is where it comes back. The tests run once more with a second screen beside the first.

#include "platform/base/resources/Resource.h"
#include "platform/windows/display/Metrics.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/WindowPlacement.h"
#include "uilib/foundation/settings/AppWorkspace.h"

namespace {

using FramePlacementTest = Workspace;

// Stores the frame's place through the frame and reads it back through the workspace, both as a
// normal and as a maximized window.
TEST_F(FramePlacementTest, IsKeptOnWhicheverScreen) {
    program.SetRegistryKey(u"Frame placement");
    CZavuAppWorkspace workspace;
    // The right edge of all screens together. The origin has to be added, because it is negative
    // when a screen lies to the left of the main one.
    const int farthest = ::GetSystemMetrics(SM_XVIRTUALSCREEN) + ::GetSystemMetrics(SM_CXVIRTUALSCREEN);
    // One place near the left and one near the far edge. If the screens end at 1920, the second
    // window reaches from 1320 to 1720, which is on the second screen if there is one beside the
    // first.
    for (const int x : {60, farthest - 600}) {
        const CRect place(CPoint(x, 150), CSize(400, 300));
        frame->MoveWindow(place);
        user::Pump();
        for (const bool isMaximized : {false, true}) {
            frame->ShowWindow(isMaximized ? SW_SHOWMAXIMIZED : SW_RESTORE);
            user::Pump();
            frame->GetFrameImpl().StoreWindowPlacement();
            CRect stored;
            int flags = 0;
            int showCommand = 0;
            ASSERT_TRUE(workspace.LoadWindowPlacement(stored, flags, showCommand));
            // Also while maximized the normal rectangle is what is kept; the state itself is in
            // `showCommand` alone.
            EXPECT_EQ(stored, place);
            EXPECT_EQ(showCommand == SW_SHOWMAXIMIZED, isMaximized);
        }
        // Back to normal, so that the next `MoveWindow` sets a normal place and does not move a
        // maximized window.
        frame->ShowWindow(SW_RESTORE);
    }
}

/// Opens the frame as after a restart, and answers where.
CRect OpenAgain(CZavuMDIFrameWnd& frame) {
    // Hidden first, so that the frame is not itself on the screen while its place is being chosen.
    frame.ShowWindow(SW_HIDE);
    CREATESTRUCT create{};
    create.hInstance = AfxGetInstanceHandle();
    frame.GetFrameImpl().RestorePosition(create);
    const CRect place(CPoint(create.x, create.y), CSize(create.cx, create.cy));
    // `RestorePosition` just fills in the structure. A starting program would create its window
    // from it; here the existing window is moved there.
    frame.MoveWindow(place);
    frame.ShowWindow(SW_SHOW);
    user::Pump();
    return place;
}

TEST_F(FramePlacementTest, IsWhollyOnAScreenThatIsThereAndKeepsWhatItHadOnOthers) {
    program.SetRegistryKey(u"Frame placement");
    CZavuAppWorkspace workspace;
    const CRect work = CZavuGlobalUtils::GetWorkArea(CPoint(10, 10));
    const int farthest = ::GetSystemMetrics(SM_XVIRTUALSCREEN) + ::GetSystemMetrics(SM_CXVIRTUALSCREEN);
    // The last column of pixels belongs to the rightmost screen; with one screen this is the same
    // area as `work`.
    const CRect farWork = CZavuGlobalUtils::GetWorkArea(CPoint(farthest - 1, 150));
    const CSize size(400, 300);
    const CRect inSight(work.TopLeft() + CSize(60, 50), size);
    // A place out of sight is pushed in by the shortest way and keeps its size: from -390 a window
    // 400 wide would show 10 pixels, so it opens at `work.left`. One that is too large shrinks to
    // the work area in that direction: 5000 by 300 at (100, 50) becomes as wide as the area and
    // still reaches from 50 to 350.
    const struct {
        CRect saved;
        CRect opened;
    } cases[] = {
        {inSight, inSight},
        {CRect(CPoint(work.right - 2, work.bottom - 400), size),
         ::GetSystemMetrics(SM_CMONITORS) > 1 ? CRect(CPoint(work.right - 2, work.bottom - 400), size)
                                              : CRect(CPoint(work.right - 400, work.bottom - 400), size)},
        {CRect(CPoint(farthest + 3000, 150), size), CRect(CPoint(farWork.right - 400, 150), size)},
        {CRect(CPoint(-390, 150), size), CRect(CPoint(work.left, 150), size)},
        {CRect(CPoint(100, -290), size), CRect(CPoint(100, work.top), size)},
        {CRect(CPoint(100, work.bottom - 3), size), CRect(CPoint(100, work.bottom - 300), size)},
        {CRect(CPoint(100, 50), CSize(5000, 300)), CRect(work.left, 50, work.right, 350)},
        {CRect(CPoint(100, 50), CSize(5000, 4000)), work},
    };
    CRect saved;
    int flags = 0;
    int showCommand = 0;
    // Stores what the frame has now, as closing it would, and reads it back. Each call overwrites
    // `saved`.
    const auto close = [&] {
        frame->GetFrameImpl().StoreWindowPlacement();
        EXPECT_TRUE(workspace.LoadWindowPlacement(saved, flags, showCommand));
        return saved;
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        ASSERT_TRUE(workspace.StoreWindowPlacement(test.saved, 0, SW_SHOWNORMAL));
        const CRect opened = OpenAgain(*frame);
        // How the two cases that are 5000 wide open depends on the other screens, so their opened
        // place is compared on a single screen only.
        if (test.saved.Width() < 1000 || ::GetSystemMetrics(SM_CMONITORS) == 1) {
            EXPECT_EQ(opened, test.opened);
        }
        // Nobody has moved the window since it opened, so the corrected place must not replace the
        // saved one.
        EXPECT_EQ(close(), test.saved) << "for the day when that screen is back";
        // Who moves it here wants the place, and has not thought of the size.
        frame->MoveWindow(CRect(work.TopLeft() + CSize(1, 2), opened.Size()));
        // The window moved with the size it was opened with, so the old size is kept: 5000 by 300
        // is still stored although the window on the screen is narrower.
        EXPECT_EQ(close(), CRect(work.TopLeft() + CSize(1, 2), test.saved.Size()));
        // Now the size differs from the opened one, 390 by 290, and counts as the user's choice.
        frame->MoveWindow(CRect(work.TopLeft() + CSize(1, 2), size - CSize(10, 10)));
        EXPECT_EQ(close().Size(), size - CSize(10, 10));
    }
}

TEST_F(FramePlacementTest, ASecondWindowLeavesTheFirstOnesCaptionInSight) {
    program.SetRegistryKey(u"Frame placement");
    CZavuAppWorkspace workspace;
    const CRect work = CZavuGlobalUtils::GetWorkArea(CPoint(10, 10));
    // The second place fills the work area, which leaves no room to move a window of the same size
    // aside.
    for (const CRect& place : {CRect(work.TopLeft() + CSize(60, 50), CSize(400, 300)), work}) {
        frame->MoveWindow(place);
        ASSERT_TRUE(workspace.StoreWindowPlacement(place, 0, SW_SHOWNORMAL));
        CREATESTRUCT create{};
        create.hInstance = AfxGetInstanceHandle();
        // Has no window; it is merely asked where it would open while the first frame is visible
        // at `place`.
        CZavuMDIFrameWnd second;
        second.GetFrameImpl().RestorePosition(create);
        const CRect opened(CPoint(create.x, create.y), CSize(create.cx, create.cy));
        EXPECT_GT(opened.left, place.left);
        EXPECT_GT(opened.top, place.top + ::GetSystemMetrics(SM_CYCAPTION));
        // The intersection equals the rectangle only if it lies wholly inside the work area.
        EXPECT_EQ(opened & work, opened);
        // Beside a window that fills the area the second has to be smaller; otherwise the size is
        // kept.
        EXPECT_TRUE(place == work || opened.Size() == place.Size());
    }
    // Of however many windows, each has room for something.
    std::vector<CPoint> taken;
    // Each place is added to the taken ones, so later windows find the area more and more crowded.
    // They must still lie inside it and keep at least half of its width and height.
    for (int window = 0; window < 60; ++window) {
        const CRect opened = CZavuKeptPlace().Open(work, taken);
        ASSERT_EQ(opened & work, opened) << window;
        ASSERT_GE(2 * opened.Width(), work.Width()) << window;
        ASSERT_GE(2 * opened.Height(), work.Height()) << window;
        taken.push_back(opened.TopLeft());
    }
}

}  // namespace
