// Where the main window was is where it comes back. The tests run once more with a second screen beside the first.

#include "platform/windows/display/Metrics.h"
#include "tests/uilib/frames/Workspace.h"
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

}  // namespace
