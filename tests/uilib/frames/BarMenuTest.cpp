#include "tests/uilib/frames/Workspace.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

/// A right click on a bar opens the menu of bars, in the frame for one document as in that for several.
TEST(BarMenuTest, OpensInEveryFrameThatHasOne) {
    const CWinApp program(u"Bars");
    for (const bool hasDocuments : {false, true}) {
        SCOPED_TRACE(hasDocuments);
        CFrameWnd* const frame = hasDocuments ? static_cast<CFrameWnd*>(new CZavuMDIFrameWnd) : new CZavuFrameWnd;
        frame->Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
        auto& site = dynamic_cast<CZavuDockSite&>(*frame);
        site.GetDockManager()->EnableDocking(CBRS_ALIGN_ANY);
        site.GetDockManager()->EnableControlBarMenu(TRUE);
        CZavuToolBar bar;
        bar.Create(frame);
        bar.SetWindowText(u"Tools");
        bar.EnableDocking(CBRS_ALIGN_ANY);
        site.GetDockManager()->DockControlBar(&bar);
        user::Pump();

        CPoint point(3, 3);
        bar.ClientToScreen(&point);
        EXPECT_TRUE(bar.OnShowControlBarMenu(frame, point));
        user::Pump();
        EXPECT_NE(CZavuPopupMenu::GetActiveMenu(), nullptr);
        user::Keys({VK_ESCAPE});
        frame->DestroyWindow();
    }
}

}  // namespace
