// On a finer screen the room around texts grows with the letters.

#include "platform/app/core/Ids.h"
#include "tests/hands/User.h"
#include "tests/uilib/controls/Host.h"
#include "tests/uilib/controls/res/resource.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/lists/EditListBox.h"
#include "uilib/controls/sheets/PropertySheet.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/tabs/panes/outlook/OutlookBarToolBar.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/tabs/panes/toolbox/ToolBoxPage.h"
#include "uilib/toolbars/menus/MenuBar.h"

namespace {

CSize SizeOfTab() {
    Host host;
    CZavuTabWnd tabs;
    CWnd page;
    tabs.Create(CZavuTabWnd::Style3D, CRect(0, 0, 400, 200), &host, 1, CZavuTabWnd::LocationTop, TRUE);
    page.Create(AfxRegisterWndClass(0), nullptr, WS_CHILD, CRect(), &tabs, 2);
    tabs.AddTab(&page, u"Report");
    CRect tab;
    tabs.GetTabRect(0, tab);
    tabs.DestroyWindow();
    return {tab.Width(), tabs.GetTabsHeight()};
}

int HeightOfTool() {
    Host host;
    CZavuToolBoxPage* const page = CZavuToolBoxPage::CreateIn(&host, u"Page", 1);
    page->SetWindowPos(nullptr, 0, 0, 200, 200, SWP_NOZORDER);
    page->AddTool(u"Open", 0);
    const int height = page->GetRequiredHeight();
    page->DestroyWindow();
    return height;
}

int BorderOfTabs() {
    Host host;
    CZavuTabWnd tabs;
    tabs.Create(CZavuTabWnd::Style3D, CRect(0, 0, 400, 200), &host, 1);
    const int border = tabs.GetTabBorderSize();
    tabs.DestroyWindow();
    return border;
}

int MarginsOfToolBar() {
    Host host;
    CZavuToolBar bar;
    bar.Create(&host);
    CRect inside;
    bar.CalcInsideRect(inside, TRUE);
    bar.DestroyWindow();
    return -inside.Height();
}

/// As wide as the place where the user gets hold of it.
int BorderOfFloatingFrame() {
    auto* const frame = new CZavuMiniFrameWnd;
    frame->CreateEx(0, u"", WS_POPUP | WS_VISIBLE, CRect(100, 100, 400, 400), nullptr);
    CRect client;
    frame->GetClientRect(&client);
    frame->ClientToScreen(&client);
    int border = 0;
    while (frame->HitTest(CPoint(100 + border, 250), FALSE) == HTLEFT) {
        ++border;
    }
    EXPECT_EQ(client.left, 100 + border);
    frame->DestroyWindow();
    return border;
}

TEST(Room, GrowsWithTheLetters) {
    const struct {
        const char* name;
        std::function<int()> measure;
        int room;  ///< at 100 %
    } cases[] = {
        {"tab", [] { return static_cast<int>(SizeOfTab().cx); }, 12},
        {"strip", [] { return static_cast<int>(SizeOfTab().cy); }, 7},
        {"toolbox", HeightOfTool, 12},
        {"tasks pane", [] { return CZavuTasksPane().GetMetric(CZavuTasksPane::HorzMargin); }, 12},
        {"page buttons", [] { return CZavuOutlookBarToolBar::GetHeightFor(CSize(16, 16)) + 2 - 16; }, 14},
        {"border of a tab window", [] { return BorderOfTabs(); }, 2},
        {"splitter", [] { return CZavuSlider::GetDefaultWidth(); }, 4},
        {"menu bar without a toolbar's sizes", [] { return CZavuMenuBar().GetRowHeight(); }, 20},
        {"margins of a toolbar", [] { return MarginsOfToolBar(); }, 3},
        {"border of a floating frame", [] { return BorderOfFloatingFrame(); }, 3},
    };
    for (const auto& [name, measure, room] : cases) {
        const int usual = measure();
        const CZavuScopedValue scale(GlobalData().dblDPIScale, 2 * GlobalData().dblDPIScale);
        EXPECT_EQ(measure() - usual, room) << name;
    }
}

TEST(Room, IsTheSameAroundTheButtonsOfASheet) {
    for (const int look :
         {CZavuPropertySheet::LookTabs, CZavuPropertySheet::LookSlantedTabs, CZavuPropertySheet::LookTree,
          CZavuPropertySheet::LookList, CZavuPropertySheet::LookWizard, CZavuPropertySheet::LookGlassWizard}) {
        CZavuPropertyPage page(IDD_FIRST);
        CZavuPropertySheet sheet;
        sheet.SetLook(look);
        sheet.AddPage(&page);
        ASSERT_TRUE(sheet.Create());
        user::Pump();
        CRect client;
        sheet.GetClientRect(&client);
        CRect content;
        page.GetWindowRect(&content);
        sheet.ScreenToClient(&content);
        const bool isWizard = look == CZavuPropertySheet::LookWizard || look == CZavuPropertySheet::LookGlassWizard;
        CRect button;
        sheet.GetDlgItem(isWizard ? IDCANCEL : ID_APPLY_NOW)->GetWindowRect(&button);
        sheet.ScreenToClient(&button);
        EXPECT_NEAR(client.right - button.right, 10, 1) << look;
        EXPECT_NEAR(client.bottom - button.bottom, 11, 1) << look;
        // The frame of the pages lies between them and the buttons.
        EXPECT_NEAR(button.top - content.bottom, client.bottom - button.bottom, 7) << look;
        sheet.DestroyWindow();
    }
}

TEST(Room, OfAnEditListIsAllForItsRows) {
    Host host;
    CZavuEditListBox list;
    list.Create(u"Servers", WS_CHILD | WS_VISIBLE, CRect(0, 0, 200, 100), &host, 1);
    list.CreateStandardButtons();
    const auto freeAtRight = [&] {
        CListCtrl& rows = *static_cast<CListCtrl*>(CWnd::FromHandle(list.GetListHwnd()));
        CRect client;
        rows.GetClientRect(&client);
        return client.Width() - rows.GetColumnWidth(0);
    };
    list.AddItem(u"sql01");
    EXPECT_EQ(freeAtRight(), 0);
    for (int index = 0; index < 20; ++index) {
        list.AddItem(u"more");
    }
    EXPECT_EQ(freeAtRight(), 0) << "beside a scroll bar";
}

}  // namespace
