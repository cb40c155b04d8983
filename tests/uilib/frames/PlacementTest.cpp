// Where the main window was is where it comes back. The tests run once more with a second screen beside the first.

#include "platform/base/resources/Resource.h"
#include "platform/windows/display/Metrics.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/settings/AppWorkspace.h"

namespace {

using FramePlacementTest = Workspace;

TEST_F(FramePlacementTest, IsKeptOnWhicheverScreen) {
    program.SetRegistryKey(u"Frame placement");
    CZavuAppWorkspace workspace;
    const int farthest = ::GetSystemMetrics(SM_XVIRTUALSCREEN) + ::GetSystemMetrics(SM_CXVIRTUALSCREEN);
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
            EXPECT_EQ(stored, place);
            EXPECT_EQ(showCommand == SW_SHOWMAXIMIZED, isMaximized);
        }
        frame->ShowWindow(SW_RESTORE);
    }
}

TEST_F(FramePlacementTest, LeavesTheCaptionInReachWhenAScreenHasGone) {
    program.SetRegistryKey(u"Frame placement");
    CZavuAppWorkspace workspace;
    const int farthest = ::GetSystemMetrics(SM_XVIRTUALSCREEN) + ::GetSystemMetrics(SM_CXVIRTUALSCREEN);
    const int lowest = CZavuGlobalUtils::GetWorkArea(CPoint(10, 10)).bottom;
    // They lay mostly on another screen: at the right, at the left, above and below.
    for (const CPoint corner :
         {CPoint(farthest - 3, 150), CPoint(-397, 150), CPoint(100, -290), CPoint(100, lowest - 3)}) {
        ASSERT_TRUE(workspace.StoreWindowPlacement(CRect(corner, CSize(400, 300)), 0, SW_SHOWNORMAL));
        CREATESTRUCT create{};
        create.hInstance = AfxGetInstanceHandle();
        frame->GetFrameImpl().RestorePosition(create);
        const CRect caption(create.x, create.y, create.x + create.cx, create.y + ::GetSystemMetrics(SM_CYCAPTION));
        const CRect work = CZavuGlobalUtils::GetWorkArea(caption.TopLeft());
        EXPECT_GE((caption & work).Width(), 40) << corner.x << " " << corner.y;
        EXPECT_EQ((caption & work).Height(), caption.Height()) << corner.x << " " << corner.y;
    }
}

TEST_F(FramePlacementTest, MovesNothingThatCanBeReached) {
    program.SetRegistryKey(u"Frame placement");
    CZavuAppWorkspace workspace;
    const CRect work = CZavuGlobalUtils::GetWorkArea(CPoint(10, 10));
    std::vector places{CRect(CPoint(100, work.bottom - 40), CSize(300, 40)), CRect(CPoint(-300, 0), CSize(400, 300))};
    if (::GetSystemMetrics(SM_CMONITORS) > 1) {
        places.emplace_back(CPoint(work.right - 8, 150), CSize(400, 300));
    }
    for (const CRect& place : places) {
        ASSERT_TRUE(workspace.StoreWindowPlacement(place, 0, SW_SHOWNORMAL));
        CREATESTRUCT create{};
        create.hInstance = AfxGetInstanceHandle();
        frame->GetFrameImpl().RestorePosition(create);
        EXPECT_EQ(CRect(CPoint(create.x, create.y), CSize(create.cx, create.cy)), place);
    }
}

}  // namespace
