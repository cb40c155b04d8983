// Who presses something by a screen reader gets what a click on it brings.

#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/elements/RibbonLabel.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"

namespace {

// The values start at 1000 because the frame records commands from there on.
enum : UINT { kPaste = 1000, kMenu, kSize, kItem, kInner };

// Presses elements through their accessibility interface and compares what follows with what a
// mouse brings: menus, focus, commands and their order. The frame's list of commands is the
// record, and tests that press more than once empty it in between with std::exchange.
class PressesTest : public RibbonTest {
protected:
    static HRESULT Press(CZavuBaseRibbonElement& element) {
        const HRESULT result = element.accDoDefaultAction({.vt = VT_I4, .lVal = CHILDID_SELF});
        // A press does its work through the message queue, so the messages are handled before the
        // caller looks at menus or commands. The result was taken before that.
        user::Pump();
        return result;
    }
    static CString ActionOf(CZavuBaseRibbonElement& element) {
        CZavuAccessibilityData data;
        element.SetACCData(element.GetParentWnd(), data);
        return data.defaultAction;
    }
    // Null if no menu is open, and also if the active one is of another kind.
    static CZavuRibbonPanelMenu* Menu() { return dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu()); }
    /// Its command is never sent.
    static CZavuRibbonButton& AddMenu(CZavuRibbonPanel& panel) {
        CZavuRibbonButton& button = AddButton(panel, kMenu, u"Menu");
        button.bIsDefaultCommand = FALSE;
        // The item has a submenu of its own, so there are two levels to open, and only kInner at
        // the end is a command.
        auto item = std::make_unique<CZavuRibbonButton>(kItem, u"Item");
        item->bIsDefaultCommand = FALSE;
        item->AddSubItem(std::make_unique<CZavuRibbonButton>(kInner, u"Inner"));
        button.AddSubItem(std::move(item));
        return button;
    }
};

TEST_F(PressesTest, AMenuOpensByOnePressAndClosesByTheNext) {
    auto mainPanel = std::make_unique<CZavuRibbonMainPanel>();
    mainPanel->Add(std::make_unique<CZavuRibbonButton>(1100, u"Exit"));
    ribbon.AddMainCategory(u"Menu")->AddPanel(std::move(mainPanel));
    ribbon.SetApplicationButton(std::make_unique<CZavuRibbonMainButton>());
    CZavuRibbonCategory& home = AddCategory(u"Home");
    CZavuRibbonButton& menu = AddMenu(*home.AddPanel(u"Edit"));
    CZavuRibbonPanel& collapsed = *home.AddPanel(u"Look");
    AddButton(collapsed, kPaste, u"Paste");
    // Keeps the panel a single button even though the frame has room for it, so that
    // collapsedButton can be pressed.
    collapsed.bAlwaysCollapsed = TRUE;
    ribbon.SetQuickAccessCommands({kMenu});
    Show();
    // The toolbar holds its own element for kMenu, so the menu must belong to this copy and not to
    // the button on the tab.
    CZavuBaseRibbonElement& copy = *ribbon.quickAccessToolbar.arButtons.front();
    for (CZavuBaseRibbonElement* const opener : std::initializer_list<CZavuBaseRibbonElement*>{
             &menu, &copy, &collapsed.collapsedButton, ribbon.pMainButton.get()}) {
        EXPECT_EQ(Press(*opener), S_OK);
        // The parent element tells whose menu it is. An open menu alone could be one left by the
        // opener before.
        EXPECT_TRUE(Menu() && Menu()->pParentRibbonElement == opener) << ToUtf8(opener->strText);
        EXPECT_EQ(Press(*opener), S_OK);
        EXPECT_EQ(Menu(), nullptr) << ToUtf8(opener->strText);
    }
    EXPECT_EQ(ToUtf8(ActionOf(menu)), "Open");
    Press(menu);
    EXPECT_EQ(ToUtf8(ActionOf(menu)), "Close");
    // Remembered to tell the first menu from the submenu: pressing the item makes the submenu the
    // active one, and pressing it again must bring back this very popup.
    const CZavuPopupMenu* const popup = Menu();
    CZavuBaseRibbonElement& item = *Menu()->wndRibbonBar.GetPanel()->GetElement(0);
    Press(item);
    ASSERT_TRUE(Menu() && Menu() != popup);
    EXPECT_EQ(ToUtf8(ActionOf(item)), "Close");
    Press(item);
    EXPECT_EQ(Menu(), popup);
    // Opens the submenu again, so that the next press reaches kInner in it.
    Press(item);
    Press(*Menu()->wndRibbonBar.GetPanel()->GetElement(0));
    EXPECT_EQ(Menu(), nullptr);
    // The list was never emptied in this test, so it also shows that none of the presses on
    // openers sent a command.
    EXPECT_EQ(frame.commands, std::vector<UINT>{kInner});

    // With the ribbon minimized, a tab opens its category in a popup, and the same press closes
    // it.
    ribbon.ToggleMinimize();
    Press(home.tab);
    EXPECT_TRUE(Menu() && Menu()->wndRibbonBar.GetCategory());
    Press(home.tab);
    EXPECT_EQ(Menu(), nullptr);
}

TEST_F(PressesTest, AFieldGetsTheKeyboardAndGivesItsTextToTheNextPress) {
    CZavuRibbonPanel& panel = *AddCategory(u"Home").AddPanel(u"Edit");
    auto& size = *panel.AddNew<CZavuRibbonEdit>(kSize, 60, u"Size");
    CZavuRibbonButton& paste = AddButton(panel, kPaste, u"Paste");
    Show();
    EXPECT_EQ(Press(size), S_OK);
    EXPECT_EQ(CWnd::GetFocus(), size.pWndEdit.get());
    user::Type(u"12");
    CString told;
    // Reads the field at the moment the paste command runs, which shows that the text had arrived
    // by then and not only afterwards.
    frame.onCommand = [&](UINT id) {
        if (id == kPaste) {
            told = size.GetEditText();
        }
    };
    EXPECT_EQ(Press(paste), S_OK);
    // Leaving the field sends its own command first, then comes that of the pressed button.
    EXPECT_EQ(frame.commands, (std::vector<UINT>{kSize, kPaste}));
    EXPECT_EQ(ToUtf8(told), "12");
}

TEST_F(PressesTest, WhoIsAskedSomethingByAPressAnswersByMouseOrReader) {
    CZavuRibbonPanel& panel = *AddCategory(u"Home").AddPanel(u"Edit");
    CZavuRibbonButton& paste = AddButton(panel, kPaste, u"Paste");
    CZavuRibbonButton& answer = AddButton(panel, kItem, u"Answer");
    Show();
    // Another window is left by the press, and asks; or the command does.
    for (const UINT moment : {WM_MOUSEACTIVATE, WM_COMMAND}) {
        // Filled inside the handler, while the press on paste is still under way.
        std::vector<UINT> answers;
        bool isAsked = false;
        frame.onMessage = [&](UINT message, WPARAM) {
            // Only the first message of this kind gets through. The presses below bring such
            // messages too, and would otherwise start the handler again from within itself. The
            // order of the two tests matters: other messages must not set the flag.
            if (message != moment || std::exchange(isAsked, true)) {
                return;
            }
            user::Pump();
            Press(answer);
            user::Mouse(ribbon, paste.rect.CenterPoint());
            // The mouse must work as usual in here, although an outer press has not ended.
            EXPECT_TRUE(paste.IsHighlighted());
            user::Click(ribbon, answer.rect.CenterPoint());
            // Takes the inner commands out of the list, so that afterwards it holds only what the
            // outer press sent.
            answers = std::exchange(frame.commands, {});
        };
        Press(paste);
        // One kItem from the reader's press and one from the click.
        EXPECT_EQ(answers, (std::vector<UINT>{kItem, kItem})) << moment;
        EXPECT_EQ(std::exchange(frame.commands, {}), std::vector<UINT>{kPaste}) << moment;
        // The handler refers to locals of this loop, so it must go before they do.
        frame.onMessage = nullptr;
    }
    // One after the other, however quickly they come.
    for (CZavuRibbonButton* const button : {&paste, &answer, &paste}) {
        // Called directly, because Press would handle the messages after each one. Here three
        // presses wait together, and none may be lost or change its place.
        button->accDoDefaultAction({.vt = VT_I4, .lVal = CHILDID_SELF});
    }
    user::Pump();
    EXPECT_EQ(frame.commands, (std::vector<UINT>{kPaste, kItem, kPaste}));
}

TEST_F(PressesTest, WhatCanBePressedIsFoundAndNothingElse) {
    CZavuRibbonCategory& home = AddCategory(u"Home");
    CZavuRibbonPanel& panel = *home.AddPanel(u"Edit");
    auto& label = *panel.AddNew<CZavuRibbonLabel>(u"Edit");
    AddButton(panel, kPaste, u"Paste");
    CZavuRibbonButton& menu = AddMenu(panel);
    // Items 1101 to 1300 make 200 entries below the submenu, so that the last one lies beyond the
    // screen.
    constexpr UINT kLast = 1300;
    for (UINT id = 1101; id <= kLast; ++id) {
        menu.AddSubItem(std::make_unique<CZavuRibbonButton>(id, u"Item"));
    }
    CZavuRibbonCategory& other = AddCategory(u"Other");
    CZavuRibbonButton& hidden = AddButton(*other.AddPanel(u"Panel"), 2000, u"Hidden");
    frame.disabled = {kPaste};
    Show();
    // Asks the frame for the state of the commands now, so that paste is disabled before it is
    // pressed.
    ribbon.OnUpdateCmdUI(&frame, TRUE);
    for (CZavuBaseRibbonElement* const element :
         std::initializer_list<CZavuBaseRibbonElement*>{&label, ribbon.FindByID(kPaste)}) {
        EXPECT_EQ(Press(*element), S_FALSE) << ToUtf8(element->strText);
    }
    // A modal dialog disables its owner in the same way.
    frame.EnableWindow(FALSE);
    EXPECT_EQ(Press(menu), S_FALSE) << "behind a dialog";
    frame.EnableWindow(TRUE);
    EXPECT_EQ(Menu(), nullptr);
    EXPECT_EQ(frame.commands, std::vector<UINT>());
    // For programs, which need not see it. What lies at its place on this tab is not meant.
    for (CZavuRibbonCategory* const category : {&other, &home}) {
        // Visiting the other tab once and coming back lets its button be laid out, although
        // another tab now covers its place.
        ribbon.SetActiveCategory(category);
        user::Pump();
    }
    EXPECT_EQ(Press(hidden), S_OK);
    EXPECT_EQ(std::exchange(frame.commands, {}), std::vector<UINT>{2000});
    Press(menu);
    CZavuRibbonPanel& items = *Menu()->wndRibbonBar.GetPanel();
    EXPECT_EQ(Press(*items.GetElement(items.GetCount() - 1)), S_OK) << "far below the screen's edge";
    EXPECT_EQ(frame.commands, std::vector<UINT>{kLast});
}

}  // namespace
