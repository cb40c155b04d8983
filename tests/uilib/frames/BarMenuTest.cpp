/*
 * Checks the menu that lists a frame's bars, and the commands that show or hide them. The tests
 * build a program, a frame and its bars, then ask the dock manager for the menu or send a bar's id
 * as a command, and look at which windows are visible. The id ties it all together: it is given
 * when a bar is created, appears as the menu item's id and comes back as the command. The bars
 * live on the stack, so the frame is destroyed while they still exist.
 */
#include <algorithm>
#include <array>

#include "platform/app/core/Handlers.h"
#include "tests/uilib/frames/Workspace.h"
#include "uilib/docking/bars/ReBar.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/frames/FrameWnd.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

using namespace docking;

/// A right click on a bar opens the menu of bars, in the frame for one document as in that for several.
TEST(BarMenuTest, OpensInEveryFrameThatHasOne) {
    const CWinApp program(u"Bars");
    for (const bool hasDocuments : {false, true}) {
        SCOPED_TRACE(hasDocuments);
        // The cast gives both branches one type, since the two frame classes are related only
        // through their base.
        CFrameWnd* const frame = hasDocuments ? static_cast<CFrameWnd*>(new CZavuMDIFrameWnd) : new CZavuFrameWnd;
        frame->Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
        // The dock manager is reached through CZavuDockSite, which both kinds of frame also are. A
        // frame that was none would make the cast throw and fail the test.
        auto& site = dynamic_cast<CZavuDockSite&>(*frame);
        site.GetDockManager()->EnableDocking(CBRS_ALIGN_ANY);
        site.GetDockManager()->EnableControlBarMenu(TRUE);
        CZavuToolBar bar;
        bar.Create(frame);
        bar.SetWindowText(u"Tools");
        bar.EnableDocking(CBRS_ALIGN_ANY);
        site.GetDockManager()->DockControlBar(&bar);
        user::Pump();

        // Given in the bar's client coordinates and turned into screen coordinates, which the menu
        // is opened with.
        CPoint point(3, 3);
        bar.ClientToScreen(&point);
        EXPECT_TRUE(bar.OnShowControlBarMenu(frame, point));
        user::Pump();
        EXPECT_NE(CZavuPopupMenu::GetActiveMenu(), nullptr);
        // The menu is closed before its frame goes, so that none is left active for the second
        // pass.
        user::Keys({VK_ESCAPE});
        frame->DestroyWindow();
    }
}

TEST(BarMenuTest, ListsTheToolbarsOfARebarWhereverThatLies) {
    const CWinApp program(u"Bars");
    for (const bool isDocked : {false, true}) {
        SCOPED_TRACE(isDocked);
        auto* const frame = new CZavuFrameWnd;
        frame->Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
        frame->EnableDocking(CBRS_ALIGN_ANY);
        CZavuDockManager& manager = *frame->GetDockManager();
        CZavuReBar rebar;
        rebar.Create(frame);
        if (isDocked) {
            // The rebar leaves the manager before its style changes and is then docked again as a
            // bar that may float and be closed.
            manager.RemoveControlBar(&rebar, FALSE, FALSE);
            rebar.SetControlBarStyle(kBarFloat | kBarClose);
            rebar.EnableDocking(CBRS_ALIGN_ANY);
            manager.DockControlBar(&rebar);
        }
        std::array<CZavuToolBar, 2> bars;
        for (UINT id = 300; CZavuToolBar & bar : bars) {
            bar.Create(frame, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_TOP, id);
            // The id is compared before it is raised, so the bars become 300 "Tools" and 301
            // "Search".
            bar.SetWindowText(id++ == 300 ? u"Tools" : u"Search");
            bar.InsertButtonCopy(CZavuToolbarButton(1, -1, u"Some text"));
            rebar.AddBar(&bar);
        }
        frame->RecalcLayout();
        CMenu menu;
        menu.CreatePopupMenu();
        manager.BuildControlBarsMenu(menu, FALSE);
        std::vector<UINT> listed;
        for (UINT item = 0; item < menu.GetMenuItemCount(); ++item) {
            listed.push_back(menu.GetMenuItemID(static_cast<int>(item)));
        }
        // The toolbars inside are listed, and the rebar that holds them is not.
        EXPECT_EQ(listed, (std::vector<UINT>{300, 301}));
        EXPECT_EQ(manager.FindBarByID(301, TRUE), &bars[1]);
        // From here on the manager's own list also has the toolbars that are bands of a rebar.
        manager.IncludeReBarBands();
        CZavuBarList all;
        manager.GetControlBarList(all);
        EXPECT_TRUE(all.Contains(&bars[1]));

        // Its band goes and comes with it.
        const int left = ScreenRectOf(&bars[1]).left;
        for (const bool isShown : {false, true}) {
            manager.BuildControlBarsMenu(menu, FALSE);
            EXPECT_TRUE(manager.ProcessBarCommand(300, CN_COMMAND, nullptr, nullptr));
            EXPECT_EQ(bars[0].IsWindowVisible() != FALSE, isShown);
            EXPECT_EQ(ScreenRectOf(&bars[1]).left < left, !isShown);
        }
        // A closed rebar comes back with any of its bars.
        rebar.ShowControlBar(FALSE, FALSE, FALSE);
        ASSERT_FALSE(bars[0].IsWindowVisible());
        manager.BuildControlBarsMenu(menu, FALSE);
        EXPECT_TRUE(manager.ProcessBarCommand(300, CN_COMMAND, nullptr, nullptr));
        EXPECT_TRUE(bars[0].IsWindowVisible());
        frame->DestroyWindow();
    }
}

// The first pass hides a bar and saves, the second builds a new frame with the same ids and loads.
// The first never loads, so what an earlier run left under the profile does not matter.
TEST(BarMenuTest, WhatWasHiddenInARebarIsHiddenAtTheNextStart) {
    CWinApp program(u"Bars");
    program.SetRegistryKey(u"Component library tests");
    constexpr LPCTSTR kProfile = u"Rebar";
    for (const bool isRestarted : {false, true}) {
        auto* const frame = new CZavuFrameWnd;
        frame->Create(nullptr, u"Frame", WS_OVERLAPPEDWINDOW | WS_VISIBLE, CRect(20, 20, 620, 420));
        CZavuDockManager& manager = *frame->GetDockManager();
        CZavuReBar rebar;
        rebar.Create(frame);
        std::array<CZavuToolBar, 2> bars;
        for (UINT id = 300; CZavuToolBar & bar : bars) {
            bar.Create(frame, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_TOP, id++);
            rebar.AddBar(&bar);
        }
        if (isRestarted) {
            // The bars load their own state first, then the manager does, and SetDockState comes
            // last to apply what was loaded.
            std::ranges::for_each(bars, [](CZavuToolBar& bar) { bar.LoadState(kProfile); });
            manager.LoadState(kProfile);
            manager.SetDockState();
        } else {
            bars[0].ShowControlBar(FALSE, FALSE, FALSE);
            std::ranges::for_each(bars, [](CZavuToolBar& bar) { bar.SaveState(kProfile); });
            manager.SaveState(kProfile);
        }
        EXPECT_FALSE(bars[0].IsWindowVisible());
        EXPECT_TRUE(bars[1].IsWindowVisible());
        frame->DestroyWindow();
    }
}

/// A program with a command for each of its panes.
class FrameWithCommands : public CZavuFrameWnd {
    DECLARE_MESSAGE_MAP()
};
// The range covers the ids 100 and 101 that the test gives its panes. One entry carries out the
// command, the other sets the tick for it.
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
    // Laying the second pane onto the first makes them tabs in one place, so that just one can be
    // in front.
    panes[1].DockToPane(&panes[0], kDockByCommand);
    struct Ticks : CCmdUI {
        // Turns the state into a digit and appends it, so "01" means that pane 100 is not ticked
        // and pane 101 is.
        void SetCheck(int check) override { ticked += static_cast<char>('0' + check); }
        std::string ticked;
    };
    // Asks the frame as a menu would before it opens. A new Ticks for each call keeps earlier
    // answers out of the text.
    const auto ticked = [&] {
        Ticks ticks;
        for (const UINT id : {100, 101}) {
            ticks.m_nID = id;
            frame->OnCmdMsg(id, CN_UPDATE_COMMAND_UI, &ticks, nullptr);
        }
        return ticks.ticked;
    };
    // Both are ticked although one lies behind the other: the tick tells whether a pane is open,
    // not whether it is in front.
    EXPECT_EQ(ticked(), "11");
    frame->SendMessage(WM_COMMAND, 100);
    EXPECT_EQ(ticked(), "01");
    frame->SendMessage(WM_COMMAND, 100);
    EXPECT_EQ(ticked(), "11");
    // The ticks alone would not show this: the pane must also come back in front of the other tab.
    EXPECT_TRUE(panes[0].IsWindowVisible());
    frame->DestroyWindow();
}

}  // namespace
