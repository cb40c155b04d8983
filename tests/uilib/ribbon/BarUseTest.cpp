// What the bar does beside its commands: the wheel, help, minimizing, and what comes and goes around the tabs.

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/app/core/Ids.h"
#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/docking/Places.h"
#include "uilib/ribbon/bar/RibbonMinimizeButton.h"
#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonLabel.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"

namespace {

/// Three tabs with one panel each. The commands are 1000 for the first, 1010 for the second, 1020 for the third.
class BarUse : public RibbonTest {
protected:
    BarUse() {
        for (const LPCTSTR name : {u"Home", u"Insert", u"View"}) {
            // The id is taken from the count before AddCategory raises it, so the first tab gets
            // 1000 + 10 * 0. Counting after the call would shift each id by 10.
            const UINT id = 1000 + 10 * ribbon.GetCategoryCount();
            CZavuRibbonPanel& panel = *AddCategory(name).AddPanel(u"Panel");
            AddButton(panel, id, u"First");
            AddButton(panel, id + 1, u"Second");
        }
        Show();
    }
    // This reads the rectangle anew on each call, because hiding a tab, minimizing or mirroring
    // moves the tabs. A hidden tab gives an empty one.
    CRect PlaceOfTab(int index) { return ribbon.GetCategory(index)->tab.rect; }
    // The id must exist, since the result of FindByID is dereferenced without a check.
    CRect PlaceOf(UINT id) { return ribbon.FindByID(id, TRUE, TRUE)->rect; }
    int ActiveTab() { return ribbon.GetCategoryIndex(ribbon.GetActiveCategory()); }
};

}  // namespace

TEST_F(BarUse, TheWheelGoesFromTabToTab) {
    // The place comes in client coordinates of the ribbon and is turned into screen coordinates in
    // the lambda's own copy, so callers can use the same point again. The result is the tab that
    // is active after the turn.
    const auto turn = [&](int delta, CPoint place) {
        ribbon.ClientToScreen(&place);
        user::Send(ribbon, desktop::WheelInput{place, delta, false});
        return ActiveTab();
    };
    const CPoint inside = PlaceOf(1000).CenterPoint();
    // A negative delta goes to the next tab, a positive one to the tab before; 120 is one notch of
    // the wheel.
    EXPECT_EQ(turn(-120, inside), 1);
    EXPECT_EQ(turn(120, inside), 0);
    EXPECT_EQ(turn(120, inside), 0) << "there is none before it";
    ribbon.ShowCategory(1, FALSE);
    EXPECT_EQ(turn(-120, inside), 2) << "a hidden one is passed by";
    // Tab 2 is active and tab 1 hidden, so a turn that counted would end at 0. Staying at 2 shows
    // that it was ignored.
    EXPECT_EQ(turn(120, inside + CSize(0, 300)), 2) << "the mouse is not over the ribbon";

    ribbon.ToggleMinimize();
    user::Pump();
    EXPECT_EQ(turn(120, PlaceOfTab(0).CenterPoint()), 2) << "there is nothing to see";
    // The click is on the tab that is active already, so that the index stays 2 and a change by
    // the wheel would be seen.
    user::Click(ribbon, PlaceOfTab(2).CenterPoint());
    ASSERT_NE(CZavuPopupMenu::GetActiveMenu(), nullptr);
    EXPECT_EQ(turn(120, PlaceOfTab(0).CenterPoint()), 2) << "an open popup has the wheel";
    user::Keys({VK_ESCAPE});
}

TEST_F(BarUse, WhatComesAndGoesAroundTheTabsShowsByItself) {
    ribbon.AddToTabs(std::make_unique<CZavuRibbonButton>(1100, u"Help"));
    user::Pump();
    // The centre is kept as a point, because the button it comes from is gone after
    // RemoveAllFromTabs and the same spot is clicked again.
    const CPoint place = ribbon.tabElements.arButtons.front()->rect.CenterPoint();
    user::Click(ribbon, place);
    EXPECT_EQ(frame.commands, Commands{1100});
    ribbon.RemoveAllFromTabs();
    user::Click(ribbon, place);
    EXPECT_EQ(frame.commands, Commands{1100});

    // A copy from before the change, for comparing once the second tab is back. The test asks for
    // no layout itself; pumping messages has to be enough.
    const CRect third = PlaceOfTab(2);
    ribbon.ShowCategory(1, FALSE);
    user::Pump();
    EXPECT_TRUE(PlaceOfTab(1).IsRectEmpty());
    EXPECT_LT(PlaceOfTab(2).left, third.left);
    ribbon.ShowCategory(1);
    user::Pump();
    EXPECT_EQ(PlaceOfTab(2), third);
}

TEST_F(BarUse, AButtonBesideTheTabsMinimizesTheRibbon) {
    // The button has no id to look for here, so it is found by its dynamic type among the extra
    // elements.
    const auto found = std::ranges::find_if(ribbon.arExtraElements, [](const auto& element) {
        return dynamic_cast<CZavuRibbonMinimizeButton*>(element.get()) != nullptr;
    });
    ASSERT_NE(found, ribbon.arExtraElements.end());
    CZavuBaseRibbonElement& button = **found;
    EXPECT_TRUE(button.rect.IsRectEmpty()) << "only looks with a tab as the application button have it";
    ribbon.SetMainButtonTabStyle();
    user::Pump();
    // The first pass starts with the ribbon expanded and minimizes it, the second expands it
    // again. The tip is checked before the click, so it names what the click will do.
    for (const auto& [tip, isMinimized] : {std::pair(u"Minimize the Ribbon", true), {u"Expand the Ribbon", false}}) {
        // After the first pass the mouse still rests on the button. Going to a tab first makes it
        // enter the button anew for the next tip.
        user::Mouse(ribbon, PlaceOfTab(0).CenterPoint());
        EXPECT_TRUE(user::WaitForTip(ribbon, button.rect.CenterPoint(), tip));
        user::Click(ribbon, button.rect.CenterPoint());
        EXPECT_EQ(ribbon.IsMinimized(), isMinimized);
    }
    // The loop above left the ribbon expanded, so the first Ctrl+F1 minimizes it and the second
    // brings it back.
    for (const bool isMinimized : {true, false}) {
        const user::HeldKey control(VK_CONTROL);
        user::HoldKey(VK_F1);
        EXPECT_EQ(ribbon.IsMinimized(), isMinimized);
    }
}

TEST_F(BarUse, OnlyARoundApplicationButtonClosesTheFrameByADoubleClick) {
    ribbon.SetApplicationButton(std::make_unique<CZavuRibbonMainButton>());
    ribbon.pMainButton->SetID(1200);
    ribbon.SetMainButtonTabStyle(TRUE);
    user::Pump();
    user::DoubleClick(ribbon, ribbon.pMainButton->rect.CenterPoint());
    // Both clicks of the double click arrive as commands, and the frame stays open for the second
    // half of the test.
    EXPECT_EQ(frame.commands, (Commands{1200, 1200})) << "as a tab it is a button like any other";
    ribbon.SetMainButtonTabStyle(FALSE);
    user::Pump();
    user::DoubleClick(ribbon, ribbon.pMainButton->rect.CenterPoint());
    EXPECT_FALSE(::IsWindow(frame.m_hWnd));
}

TEST_F(BarUse, APressIsGivenUpWhenAnotherWindowTakesTheMouse) {
    const CPoint place = PlaceOf(1000).CenterPoint();
    user::Press(ribbon, place);
    // WM_CANCELMODE comes between press and release at one and the same place, which would
    // otherwise make a complete click and send 1000.
    ribbon.SendMessage(WM_CANCELMODE);
    user::Release(ribbon, place);
    EXPECT_EQ(frame.commands, Commands{});
}

TEST_F(BarUse, APressIsOverWhereverTheButtonComesUp) {
    const CPoint place = PlaceOf(1000).CenterPoint();
    const CPoint below(400, 500);
    // First half: the press begins on the button and ends over the frame. The button must not stay
    // pressed, nor the mouse captured.
    user::Press(ribbon, place);
    user::Mouse(frame, below);
    user::Release(frame, below);
    EXPECT_FALSE(ribbon.FindByID(1000, TRUE, TRUE)->IsPressed());
    EXPECT_EQ(::GetCapture(), nullptr);
    user::Mouse(frame, below);
    // Second half, the other way round: the press begins on the frame and ends over the button,
    // which must not count as a click on it.
    user::Press(frame, below);
    user::Mouse(ribbon, place);
    user::Release(ribbon, place);
    EXPECT_EQ(frame.commands, Commands{});
    // A whole click still works afterwards, and the single entry shows that the halves before it
    // left no command behind.
    user::Click(ribbon, place);
    EXPECT_EQ(frame.commands, Commands{1000});
}

TEST_F(BarUse, InThePopupOfAMinimizedRibbonAPressIsOverToo) {
    ribbon.ToggleMinimize();
    user::Pump();
    user::Click(ribbon, PlaceOfTab(0).CenterPoint());
    auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
    ASSERT_NE(popup, nullptr);
    CWnd& bar = popup->wndRibbonBar;
    // The search goes through the category of the popup's own bar, not through the ribbon, and is
    // repeated on each use so that the state read is the current one.
    const auto element = [popup](UINT id) { return popup->wndRibbonBar.GetCategory()->FindByID(id); };
    const CPoint first = element(1000)->rect.CenterPoint();
    const CPoint second = element(1001)->rect.CenterPoint();
    CRect client;
    bar.GetClientRect(&client);
    // Five pixels from the right edge at half height, a point inside the popup's bar but away from
    // the two buttons.
    const CPoint beside(client.right - 5, client.CenterPoint().y);
    user::Press(bar, first);
    ASSERT_TRUE(element(1000)->IsPressed());
    user::Mouse(bar, beside);
    user::Release(bar, beside);
    EXPECT_FALSE(element(1000)->IsPressed());
    // Pressing one button and letting go over another must send the command of neither.
    user::Press(bar, second);
    user::Mouse(bar, first);
    user::Release(bar, first);
    ASSERT_EQ(frame.commands, Commands{});

    // This clicks another mouse button at the first command while the left one is still held down.
    const auto click = [&](desktop::MouseButton button) {
        for (const bool isPress : {true, false}) {
            user::Mouse(bar, first, button, isPress);
        }
    };
    const std::function<void()> waysToCallOff[] = {
        [&] { click(desktop::MouseButton::Middle); },
        [&] { click(desktop::MouseButton::Right); },
        [] { user::Keys({VK_ESCAPE}); },
    };
    // Each way must end the press without closing the popup: the later release sends nothing, the
    // popup is still the active menu, and the other button lights up under the mouse again. The
    // last shows that the bar is not stuck in the old press.
    for (const auto& callOff : waysToCallOff) {
        user::Press(bar, first);
        callOff();
        EXPECT_TRUE(user::WaitFor([&] { return !element(1000)->IsPressed(); }));
        user::Release(bar, first);
        ASSERT_EQ(frame.commands, Commands{});
        // This has to be an ASSERT, because the next pass goes on using the popup and its bar.
        ASSERT_EQ(CZavuPopupMenu::GetActiveMenu(), popup);
        user::Mouse(bar, second);
        EXPECT_TRUE(element(1001)->IsHighlighted());
    }
    user::Press(bar, first);
    user::Mouse(frame, {400, 500});
    user::Release(frame, {400, 500});
    EXPECT_TRUE(user::WaitFor([&] { return !element(1000)->IsPressed(); })) << "let go outside of the popup";
    user::Click(bar, first);
    EXPECT_EQ(frame.commands, Commands{1000});
}

TEST_F(BarUse, HelpIsAboutTheCommandUnderTheMouse) {
    // Help is enabled with 1001 alone in the list, so 1000 serves as the counterexample in the
    // loop.
    ribbon.EnableHelp(TRUE, u"Press F1 for help", {1001});
    for (const UINT id : {1000, 1001}) {
        ribbon.FindByID(id, TRUE, TRUE)->SetToolTipText(u"A tip");
        user::Mouse(ribbon, {0, 0});
        ASSERT_TRUE(user::WaitForTip(ribbon, PlaceOf(id).CenterPoint(), u"A tip"));
        // The help command goes to the frame while the tip of the button is showing. The answer is
        // then taken from the frame's message queue: for 1001 it carries 0x10000 + 1001 = 66537,
        // for 1000 the value counts as 0 when there is no message.
        frame.SendMessage(WM_COMMAND, ID_HELP);
        MSG asked{};
        const BOOL hasHelp = ::PeekMessage(&asked, frame, WM_COMMANDHELP, WM_COMMANDHELP, PM_REMOVE);
        EXPECT_EQ(hasHelp ? asked.lParam : 0, id == 1001 ? 0x10000 + 1001 : 0);
    }
    // With tips off, the mouse goes to another button and rests there. Pumping after the sleep
    // lets a tip that was still due appear before the check.
    ribbon.EnableToolTips(FALSE);
    user::Mouse(ribbon, PlaceOf(1000).CenterPoint());
    ::Sleep(700);
    user::Pump();
    EXPECT_FALSE(ribbon.pToolTip->IsWindowVisible());
}

TEST_F(BarUse, ArrowsGoRoundARowThatScrolls) {
    CZavuRibbonCategory& styles = AddCategory(u"Styles");
    // Six panels of three buttons each, with the ids 1100 to 1102, 1110 to 1112 and so on up to
    // 1150 to 1152. The last button of the row is therefore 1152.
    for (UINT id = 1100; id < 1160; id += 10) {
        CZavuRibbonPanel& panel = *styles.AddPanel(u"Panel");
        // Without this the panels could collapse in the narrow frame instead of making the row
        // scroll.
        panel.bNeverCollapse = TRUE;
        auto* const group = panel.AddNew<CZavuRibbonButtonsGroup>();
        for (UINT i = 0; i < 3; ++i) {
            group->AddButton(std::make_unique<CZavuRibbonButton>(id + i, u"Style", 0));
        }
        panel.AddNew<CZavuRibbonLabel>(u"of a text");
    }
    ribbon.SetActiveCategory(&styles);
    Resize(320);
    ASSERT_FALSE(styles.scrollRight.rect.IsRectEmpty());
    frame.SetFocus();
    // The result is the id of the element focused after the key, or 0 if there is none.
    const auto go = [&](int key) {
        user::Keys({key});
        const CZavuBaseRibbonElement* const focused = styles.GetFocused();
        return focused ? focused->nID : 0;
    };
    go(VK_MENU);
    ASSERT_EQ(go(VK_DOWN), 1100u);
    // Left from the first button goes round to the last one and scrolls it into view, so the right
    // scroll arrow disappears. Right goes back the same way and takes the left arrow away.
    EXPECT_EQ(go(VK_LEFT), 1152u);
    EXPECT_TRUE(styles.scrollRight.rect.IsRectEmpty());
    EXPECT_EQ(go(VK_RIGHT), 1100u);
    EXPECT_TRUE(styles.scrollLeft.rect.IsRectEmpty());
}

TEST_F(BarUse, AnArrowScrollsAsLongAsItIsHeld) {
    // Twelve more panels make the first tab too wide for the frame once it is narrowed below.
    for (int i = 0; i < 12; ++i) {
        AddButton(*ribbon.GetCategory(0)->AddPanel(u"Another panel"), 1100 + i, u"Command");
    }
    ribbon.ForceRecalcLayout();
    Resize(320);
    CZavuRibbonCategory& home = *ribbon.GetCategory(0);
    const CPoint arrow = home.scrollRight.rect.CenterPoint();
    user::Press(ribbon, arrow);
    // The press itself has scrolled already. This offset is the base for telling the scrolling
    // that follows while the button is held.
    const int first = home.nScrollOffset;
    EXPECT_GT(first, 0);
    // The mouse is put on the arrow again at each check, and no further press is sent, so the
    // extra 50 can only come from holding.
    EXPECT_TRUE(user::WaitFor([&] {
        user::Mouse(ribbon, arrow);
        return home.nScrollOffset > first + 50;
    }));
    user::Release(ribbon, arrow);
}

TEST_F(BarUse, ThePanelsOwnDialogOpensFromItsCorner) {
    CZavuRibbonPanel& panel = *ribbon.GetCategory(0)->GetPanel(0);
    panel.EnableLaunchButton(1100);
    panel.launchButton.SetToolTipText(u"Panel settings");
    ribbon.ForceRecalcLayout();
    user::Click(ribbon, panel.launchButton.rect.CenterPoint());
    EXPECT_EQ(frame.commands, Commands{1100});

    panel.bAlwaysCollapsed = TRUE;
    ribbon.ForceRecalcLayout();
    user::Click(ribbon, panel.collapsedButton.rect.CenterPoint());
    auto* const popup = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
    ASSERT_NE(popup, nullptr);
    // The popup shows a panel of its own, so the launch button is taken from there and not from
    // the panel in the ribbon. Its command must also close the popup.
    user::Click(popup->wndRibbonBar, popup->wndRibbonBar.GetPanel()->launchButton.rect.CenterPoint());
    EXPECT_EQ(frame.commands, (Commands{1100, 1100}));
    EXPECT_EQ(CZavuPopupMenu::GetActiveMenu(), nullptr);
    // On the quick access toolbar it needs a text.
    EXPECT_EQ(panel.launchButton.CreateLabeledCopy()->strText, u"Panel settings");
}

TEST_F(BarUse, ItCanBeMirroredWhileItShows) {
    const auto& edit = *ribbon.GetCategory(0)->GetPanel(0)->AddNew<CZavuRibbonEdit>(1100, 60);
    ribbon.SetQuickAccessCommands({1001});
    ribbon.ForceRecalcLayout();
    // The first pass mirrors the windows, the second turns them back. The XOR gives the style to
    // remove: nothing when WS_EX_LAYOUTRTL is added, WS_EX_LAYOUTRTL when nothing is.
    for (const DWORD added : {DWORD{WS_EX_LAYOUTRTL}, DWORD{0}}) {
        for (CWnd* const window : std::initializer_list<CWnd*>{&frame, &ribbon}) {
            window->ModifyStyleEx(WS_EX_LAYOUTRTL ^ added, added);
        }
        frame.RecalcLayout();
        user::Pump();
        ASSERT_TRUE(edit.pWndEdit);
        // The union of the two rectangles equals the element's own exactly when the edit window
        // lies within it.
        EXPECT_EQ(docking::RectInParent(edit.pWndEdit.get()) | edit.rect, edit.rect);
        user::Click(ribbon, PlaceOf(1000).CenterPoint());
        user::Click(ribbon, ribbon.GetQuickAccessToolbar().arButtons[0]->rect.CenterPoint());
    }
    EXPECT_EQ(frame.commands, (Commands{1000, 1001, 1000, 1001}));
}

TEST_F(BarUse, AMenuOfTheStatusBarIsNotItsCommand) {
    CZavuRibbonStatusBar status;
    status.Create(&frame);
    frame.AddControlBar(&status);
    auto menu = std::make_unique<CZavuRibbonButton>(1100, u"Zoom");
    menu->AddSubItem(std::make_unique<CZavuRibbonButton>(1101, u"Whole page"));
    menu->AddSubItem(std::make_unique<CZavuRibbonButton>(1102, u"Width"));
    const CZavuBaseRibbonElement* const zoom = status.AddElement(std::move(menu), u"Zoom");
    // The id 1102 now exists twice, as an item in the menu of 1100 and as an element of the bar.
    // Finding, hiding and removing it must concern the element.
    const CZavuBaseRibbonElement* const width =
        status.AddExtendedElement(std::make_unique<CZavuRibbonButton>(1102, u"Width"), u"Width");
    frame.RecalcLayout();
    EXPECT_EQ(status.FindElement(1101)->strText, u"Whole page");
    EXPECT_EQ(status.FindElement(1102), width);
    status.ShowElement(1102, FALSE);
    EXPECT_FALSE(zoom->rect.IsRectEmpty());
    EXPECT_TRUE(width->rect.IsRectEmpty());
    // 1101 can be found by its id but not removed, because it belongs to the menu and not to the
    // bar.
    EXPECT_FALSE(status.RemoveElement(1101));
    EXPECT_TRUE(status.RemoveElement(1102));
    EXPECT_EQ(status.FindElement(1100), zoom);
    // The bar is a local object and the frame outlives it, so its window is destroyed here, before
    // the object goes.
    status.DestroyWindow();
}

TEST_F(BarUse, AClickInTheRibbonEndsATextInTheStatusBar) {
    CZavuRibbonStatusBar status;
    status.Create(&frame);
    frame.AddControlBar(&status);
    const auto* const zoom =
        dynamic_cast<CZavuRibbonEdit*>(status.AddElement(std::make_unique<CZavuRibbonEdit>(1100, 60), u"Zoom"));
    frame.RecalcLayout();
    user::Click(*zoom->pWndEdit);
    user::Type(u"5");
    user::Click(ribbon, zoom->rect.CenterPoint());  // also at the place that the edit has in its own bar
    EXPECT_FALSE(zoom->IsEditActive());
    // The one command is that of the edit, sent as its text is finished. The click in the ribbon
    // adds none.
    EXPECT_EQ(frame.commands, Commands{1100});
    status.DestroyWindow();
}
