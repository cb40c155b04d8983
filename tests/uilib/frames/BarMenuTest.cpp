#include "platform/app/core/Handlers.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/docking/panes/DockingControlBar.h"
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

/// A program with a command for each of its panes.
class FrameWithCommands : public CZavuFrameWnd {
    DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(FrameWithCommands, CZavuFrameWnd)
ON_COMMAND_EX_RANGE(100, 101, OnBarCheck)
ON_UPDATE_COMMAND_UI_RANGE(100, 101, OnUpdateControlBarMenu)
END_MESSAGE_MAP()

TEST(BarMenuTest, ACommandClosesAPaneAndBringsItBackAlsoBehindAnotherTab) {
    const CWinApp program(u"Panes");
    auto* const frame = new FrameWithCommands;
    frame->Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
    frame->EnableDocking(CBRS_ALIGN_ANY);
    std::array<CZavuDockingControlBar, 2> panes;
    for (UINT id = 100; CZavuDockingControlBar & pane : panes) {
        pane.CreatePane(u"Pane", frame, CRect(0, 0, 150, 150), TRUE, id++, WS_CHILD | WS_VISIBLE | CBRS_LEFT);
        pane.EnableDocking(CBRS_ALIGN_ANY);
    }
    frame->DockControlBar(&panes[0]);
    panes[1].DockToPane(&panes[0], kDockByCommand);
    struct Ticks : CCmdUI {
        void SetCheck(int check) override { ticked += static_cast<char>('0' + check); }
        std::string ticked;
    };
    const auto ticked = [&] {
        Ticks ticks;
        for (const UINT id : {100, 101}) {
            ticks.m_nID = id;
            frame->OnCmdMsg(id, CN_UPDATE_COMMAND_UI, &ticks, nullptr);
        }
        return ticks.ticked;
    };
    EXPECT_EQ(ticked(), "11");
    frame->SendMessage(WM_COMMAND, 100);
    EXPECT_EQ(ticked(), "01");
    frame->SendMessage(WM_COMMAND, 100);
    EXPECT_EQ(ticked(), "11");
    EXPECT_TRUE(panes[0].IsWindowVisible());
    frame->DestroyWindow();
}

}  // namespace
