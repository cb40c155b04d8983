// What the program changes while the ribbon shows: it is laid out, and works, without more ado.

#include "platform/base/text/HostText.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/ribbon/bar/RibbonCmdUI.h"
#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonLabel.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

namespace {

class ChangesTest : public RibbonTest {
protected:
    ChangesTest() : home(AddCategory(u"Home")), panel(*home.AddPanel(u"Edit")) {}

    /// As an update handler does it.
    static void ChangeText(CWnd& bar, CZavuBaseRibbonElement& element, LPCTSTR text) {
        CZavuRibbonCmdUI update;
        update.m_pOther = &bar;
        update.pUpdated = &element;
        update.SetText(text);
        user::Pump();
    }
    /// Opens the menu there, and clicks its first item.
    static void ChooseFirstItem(const CWnd& bar, const CZavuBaseRibbonElement& button) {
        user::Click(bar, button.rect.CenterPoint());
        auto* const menu = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
        ASSERT_NE(menu, nullptr);
        user::Click(menu->wndRibbonBar, menu->wndRibbonBar.GetPanel()->GetElement(0)->rect.CenterPoint());
        user::Pump();
    }
    static std::unique_ptr<CZavuRibbonButton> MenuButton(UINT id) {
        auto button = std::make_unique<CZavuRibbonButton>(id, u"Menu");
        button->bIsDefaultCommand = FALSE;
        return button;
    }

    CZavuRibbonCategory& home;
    CZavuRibbonPanel& panel;
};

}  // namespace

// ---- sizes ----

TEST_F(ChangesTest, AChangedLabelShowsWhole) {
    CZavuRibbonButton& button = AddButton(panel, 1000, u"Start Server");
    Show();
    CClientDC dc(&ribbon);
    const CZavuSelectedFont font(&dc, ribbon);
    for (const LPCTSTR text : {u"Stop Server", u"Disconnect Now", u"Connect Now", u"Go", u"Start Server"}) {
        ChangeText(ribbon, button, text);
        EXPECT_TRUE(button.nWrapIndex < 0 || button.strText[button.nWrapIndex] == u' ') << ToUtf8(button.strText);
        EXPECT_EQ(button.rect.Width(), button.GetSize(&dc).cx) << ToUtf8(button.strText);
        EXPECT_GT(button.sizeTextTwoLines.cx, 0) << ToUtf8(button.strText);
    }
}

TEST_F(ChangesTest, TheStatusBarMakesRoomForALongerText) {
    Show();
    CZavuRibbonStatusBar status;
    status.Create(&frame);
    frame.AddControlBar(&status);
    CZavuBaseRibbonElement& place = *status.AddElement(std::make_unique<CZavuRibbonLabel>(u"Line 1"));
    const CZavuBaseRibbonElement& next = *status.AddElement(std::make_unique<CZavuRibbonLabel>(u"Words"));
    frame.RecalcLayout();
    user::Pump();
    ChangeText(status, place, u"Line 12345, column 678");
    CClientDC dc(&status);
    const CZavuSelectedFont font(&dc, status);
    EXPECT_GE(place.rect.Width(), dc.GetTextExtent(place.strText).cx);
    EXPECT_GE(next.rect.left, place.rect.right);
    status.DestroyWindow();
}

TEST_F(ChangesTest, ElementsAndPanelsComeAndGoByThemselvesAndWithAnyLayout) {
    AddButton(panel, 1000, u"Paste");
    Show();
    const CZavuRibbonButton& copy = AddButton(panel, 1001, u"Copy");
    ribbon.RecalcLayout();
    EXPECT_FALSE(copy.rect.IsRectEmpty());

    const CZavuRibbonButton& find = AddButton(*home.AddPanel(u"Find"), 1002, u"Find");
    const CZavuBaseRibbonElement& bold =
        *panel.AddNew<CZavuRibbonButtonsGroup>()->AddButton(std::make_unique<CZavuRibbonButton>(1003, u"Bold", 0));
    user::Pump();
    EXPECT_FALSE(find.rect.IsRectEmpty());
    EXPECT_FALSE(bold.rect.IsRectEmpty());
    const int left = find.rect.left;
    panel.RemoveAll();
    user::Pump();
    EXPECT_LT(find.rect.left, left);
}

TEST_F(ChangesTest, AScrolledRibbonStaysWhereItIs) {
    for (UINT id = 1000; id < 1012; ++id) {
        AddButton(*home.AddPanel(u"Clipboard"), id, u"Paste");
    }
    Show();
    Resize(320);
    ASSERT_TRUE(home.ScrollHorz(FALSE));
    const int offset = home.nScrollOffset;
    ChangeText(ribbon, *ribbon.FindByID(1003, FALSE), u"Something else");
    EXPECT_EQ(home.nScrollOffset, offset);
}

TEST_F(ChangesTest, WithoutAPlaceForToolsElementsWithoutACommandShowToo) {
    const CZavuUserToolsManager manager(0, 4000, 4010);
    const CZavuBaseRibbonElement& menu = *panel.AddNew<CZavuRibbonButton>(0, u"Menu", 0, 0);
    Show();
    EXPECT_FALSE(menu.rect.IsRectEmpty());
}

// ---- where an element belongs ----

TEST_F(ChangesTest, ItemsThatCameAfterTheirButtonSendTheirCommands) {
    Show();
    CZavuRibbonStatusBar status;
    status.Create(&frame);
    frame.AddControlBar(&status);
    ribbon.AddToTabs(MenuButton(1000));
    auto& inTabs = dynamic_cast<CZavuRibbonButton&>(*ribbon.tabElements.arButtons.front());
    auto& inStatusBar = dynamic_cast<CZavuRibbonButton&>(*status.AddElement(MenuButton(1001)));
    CZavuRibbonButton& inPanel = *panel.AddNew<CZavuRibbonButton>(1002, u"Menu");
    inPanel.bIsDefaultCommand = FALSE;
    UINT item = 1100;
    for (CZavuRibbonButton* const button : {&inTabs, &inStatusBar, &inPanel}) {
        button->AddSubItem(std::make_unique<CZavuRibbonButton>(item++, u"Item"));
    }
    frame.RecalcLayout();
    user::Pump();
    ChooseFirstItem(ribbon, inTabs);
    ChooseFirstItem(status, inStatusBar);
    ChooseFirstItem(ribbon, inPanel);
    EXPECT_EQ(frame.commands, (Commands{1100, 1101, 1102}));
    status.DestroyWindow();
}

TEST_F(ChangesTest, AReplacedElementWorksWhereverItIs) {
    ribbon.AddToTabs(std::make_unique<CZavuRibbonButton>(1000, u"Help"));
    auto menu = MenuButton(1001);
    menu->AddSubItem(std::make_unique<CZavuRibbonButton>(1002, u"Item"));
    ribbon.AddToTabs(std::move(menu));
    AddButton(panel, 1003, u"Paste");
    panel.AddNew<CZavuRibbonButtonsGroup>()->AddButton(std::make_unique<CZavuRibbonButton>(1004, u"Bold", 0));
    Show();
    for (const UINT id : {1000, 1002, 1003, 1004}) {
        const CZavuRibbonButton other(id, u"Other", 0, 0);
        EXPECT_TRUE(ribbon.ReplaceByID(id, other)) << id;
    }
    user::Pump();
    for (const UINT id : {1000, 1003, 1004}) {
        user::Click(ribbon, ribbon.FindByID(id, FALSE, TRUE)->rect.CenterPoint());
    }
    ChooseFirstItem(ribbon, *ribbon.FindByID(1001, FALSE, TRUE));
    EXPECT_EQ(frame.commands, (Commands{1000, 1003, 1004, 1002}));
}
