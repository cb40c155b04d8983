// What opens from the ribbon's buttons.

#include <random>
#include <ranges>

#include "tests/uilib/ribbon/Ribbon.h"
#include "uilib/docking/Places.h"
#include "uilib/frames/mdi/MDIChildWnd.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonCheckBox.h"
#include "uilib/ribbon/elements/RibbonSeparator.h"
#include "uilib/ribbon/galleries/RibbonColorButton.h"
#include "uilib/ribbon/popups/RibbonFloaty.h"

namespace {

// The commands of the tests are counted from here: sub-items add 1 to 3, and those of the inner
// menu 10 and 11.
constexpr UINT kButton = 1000;

// The helpers below work on the innermost open menu. Once a sub-menu has come, the same index
// means an item of that one, so a test that still needs the outer menu keeps a pointer to it.
class MenusTest : public RibbonTest {
protected:
    MenusTest() : panel(*AddCategory(u"&Home").AddPanel(u"Tools")) {}

    /// A button with the sub-items 1001 to 1003; the second has 1010 and 1011 of its own.
    CZavuRibbonButton& AddMenuButton(bool isSplit) {
        CZavuRibbonButton& button = AddButton(panel, kButton, u"Menu");
        button.bIsDefaultCommand = isSplit;
        for (const UINT id : {kButton + 1, kButton + 2, kButton + 3}) {
            CString text;
            // The last digit is the mnemonic: command 1002 becomes "Item &2" and can be chosen
            // with the key 2.
            text.Format(u"Item &%u", id % 10);
            button.AddSubItem(std::make_unique<CZavuRibbonButton>(id, text));
        }
        auto& inner = dynamic_cast<CZavuRibbonButton&>(*button.arSubItems[1]);
        // The second item then only opens its menu and runs nothing itself.
        inner.bIsDefaultCommand = FALSE;
        inner.AddSubItem(std::make_unique<CZavuRibbonButton>(kButton + 10, u"&First"));
        inner.AddSubItem(std::make_unique<CZavuRibbonButton>(kButton + 11, u"&Last"));
        return button;
    }

    static CZavuRibbonPanelMenu* Menu() { return dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu()); }
    // Needs an open menu, so tests assert that there is one before they use an index.
    static CZavuBaseRibbonElement& Item(int index) { return *Menu()->wndRibbonBar.GetPanel()->GetElement(index); }
    static void Hover(int index) { user::Mouse(Menu()->wndRibbonBar, Item(index).rect.CenterPoint()); }
    static void ClickItem(int index) { user::Click(Menu()->wndRibbonBar, Item(index).rect.CenterPoint()); }

    /// With the mouse beside it.
    CZavuRibbonFloaty* ShowFloaty(CZavuBaseRibbonElement& tool, CPoint screen) {
        // Three pixels up and to the left of the toolbar's corner, close enough that the distance
        // of the mouse does not make it fade away at once.
        CPoint beside = screen - CSize(3, 3);
        frame.ScreenToClient(&beside);
        user::Mouse(frame, beside);
        auto* const floaty = new CZavuRibbonFloaty(&ribbon, {&tool});
        return floaty->Show(&frame, screen) ? floaty : nullptr;
    }

    CZavuRibbonPanel& panel;
};

}  // namespace

TEST_F(MenusTest, APressOnTheTextOfAnEditDoesNothingOnTheItemWhereItIsLetGo) {
    CZavuRibbonButton& button = AddMenuButton(false);
    // The fourth item, at index 3 behind the three of the helper.
    button.AddSubItem(std::make_unique<CZavuRibbonEdit>(kButton + 4, 80));
    Show();
    user::Click(ribbon, button.rect.CenterPoint());
    ASSERT_TRUE(Menu());
    const auto& edit = dynamic_cast<const CZavuRibbonEdit&>(Item(3));
    // Only what happens from the press on counts.
    frame.commands.clear();
    // Goes to the edit's own window, while the release below goes to the menu. The first item saw
    // no press of its own, so it must not run; the full click afterwards shows that the menu still
    // works.
    user::Press(*edit.pWndEdit, CPoint(5, 5));
    Hover(0);
    user::Release(Menu()->wndRibbonBar, Item(0).rect.CenterPoint());
    EXPECT_TRUE(frame.commands.empty());
    ASSERT_TRUE(Menu());
    ClickItem(0);
    EXPECT_EQ(frame.commands.back(), kButton + 1);
}

TEST_F(MenusTest, ASplitButtonHasACommandAndAMenu) {
    CZavuRibbonButton& button = AddMenuButton(true);
    Show();
    ASSERT_FALSE(button.rectCommand.IsRectEmpty());
    user::Click(ribbon, button.rectCommand.CenterPoint());
    EXPECT_EQ(frame.commands, std::vector<UINT>{kButton});
    EXPECT_FALSE(Menu());

    // A press that is let go outside the button is taken back, so the count stays at one.
    user::Press(ribbon, button.rectCommand.CenterPoint());
    user::Release(ribbon, CPoint(800, 120));
    EXPECT_EQ(frame.commands.size(), 1u);

    user::Click(ribbon, button.rectMenu.CenterPoint());
    ASSERT_TRUE(Menu());
    EXPECT_TRUE(button.IsDroppedDown());
    // The item runs its own command and the button's is not sent again. Both the menu and the
    // pressed look of the button have to be gone afterwards.
    ClickItem(2);
    EXPECT_EQ(frame.commands, (std::vector<UINT>{kButton, kButton + 3}));
    EXPECT_FALSE(Menu());
    EXPECT_FALSE(button.IsDroppedDown());
}

TEST_F(MenusTest, AButtonMayHaveAnOrdinaryMenu) {
    CZavuRibbonButton& button = AddButton(panel, kButton, u"Menu");
    const HMENU menu = ::CreatePopupMenu();
    ::AppendMenu(menu, MF_STRING, kButton + 1, u"&One");
    ::AppendMenu(menu, MF_STRING, kButton + 2, u"&Two");
    button.SetMenu(menu, TRUE);
    button.bIsDefaultCommand = FALSE;
    Show();
    user::Click(ribbon, button.rect.CenterPoint());
    ASSERT_TRUE(CZavuPopupMenu::GetActiveMenu());
    EXPECT_TRUE(button.IsDroppedDown());
    // The mnemonic of "&Two", which is the second command.
    user::Keys({'T'});
    user::Pump();
    EXPECT_EQ(frame.commands, Commands{kButton + 2});
    EXPECT_FALSE(CZavuPopupMenu::GetActiveMenu());
    EXPECT_FALSE(button.IsDroppedDown());
}

TEST_F(MenusTest, ADoubledAmpersandIsNoMnemonic) {
    CZavuRibbonButton& button = AddMenuButton(false);
    // The first two ampersands stand for one that is shown, and the third marks the P. If the pair
    // were taken for the mark, the key P would find nothing.
    button.arSubItems[2]->SetText(u"Cut && &Paste");
    Show();
    user::Click(ribbon, button.rect.CenterPoint());
    ASSERT_TRUE(Menu());
    user::Keys({'P'});
    EXPECT_EQ(frame.commands, Commands{kButton + 3});
}

TEST_F(MenusTest, OnlySomeDisabledButtonsOpen) {
    CZavuRibbonButton& button = AddMenuButton(true);
    Show();
    // As long as the button has a command of its own, disabling it closes the way to its menu too.
    // When it only has the menu, that opens all the same, since the items may well be enabled.
    button.bDisabled = TRUE;
    user::Click(ribbon, button.rectMenu.CenterPoint());
    EXPECT_FALSE(Menu());
    button.bIsDefaultCommand = FALSE;
    user::Click(ribbon, button.rectMenu.CenterPoint());
    EXPECT_TRUE(Menu());
    button.ClosePopupMenu();
}

TEST_F(MenusTest, SubMenusOpenByRestingAndByKeysAndAllCloseWithTheCommand) {
    AddMenuButton(false);
    Show();
    for (const bool withKeys : {false, true}) {
        user::Click(ribbon, panel.GetElement(0)->rect.CenterPoint());
        CZavuRibbonPanelMenu* const outer = Menu();
        ASSERT_TRUE(outer);
        // True when a menu other than the first is the active one, that is, when the sub-menu has
        // opened.
        const auto isInside = [outer] { return Menu() && Menu() != outer; };
        if (withKeys) {
            // The first Down goes to the first item and the second to the one with the sub-menu.
            // Opened by Right, the sub-menu has its first item highlighted at once.
            for (const int key : {VK_DOWN, VK_DOWN, VK_RIGHT}) {
                user::Keys({key});
            }
            ASSERT_TRUE(isInside());
            EXPECT_TRUE(Item(0).IsHighlighted());
            // Left closes the inner menu only, and the outer one becomes active again.
            user::Keys({VK_LEFT});
            user::Pump();
            EXPECT_EQ(Menu(), outer);
            // The digit is the mnemonic of the item with the sub-menu, and L that of "&Last"
            // within it.
            user::Keys({'2'});
            ASSERT_TRUE(isInside());
            user::Keys({'L'});
        } else {
            // Resting on the item opens the sub-menu after a while. From then on index 1 means the
            // second item of the sub-menu, so both rounds end with the same command.
            Hover(1);
            ASSERT_TRUE(user::WaitFor(isInside));
            ClickItem(1);
        }
        user::Pump();
        EXPECT_EQ(frame.commands, std::vector<UINT>{kButton + 11});
        EXPECT_FALSE(Menu());
        frame.commands.clear();
    }
}

TEST_F(MenusTest, ASubMenuStaysForAMomentAfterTheMouseHasLeftIt) {
    AddMenuButton(false);
    Show();
    user::Click(ribbon, panel.GetElement(0)->rect.CenterPoint());
    CZavuRibbonPanelMenu* const outer = Menu();
    // Kept apart from the helpers, which turn to the sub-menu as soon as it is open.
    CZavuRibbonPanelMenuBar& items = outer->wndRibbonBar;
    Hover(1);
    ASSERT_TRUE(user::WaitFor([&] { return Menu() != outer; }));
    CZavuRibbonPanelMenu* const inner = Menu();
    const CPoint next = items.GetPanel()->GetElement(2)->rect.CenterPoint();
    // The mouse is on the item below for a moment and comes back to the one that the sub-menu
    // belongs to. That must not close it.
    MoveAcross(items, next, items, items.GetPanel()->GetElement(1)->rect.CenterPoint());
    EXPECT_EQ(Menu(), inner);
    // On the straight way into it the mouse crosses the next item.
    MoveAcross(items, next, inner->wndRibbonBar, inner->wndRibbonBar.GetPanel()->GetElement(1)->rect.CenterPoint());
    EXPECT_EQ(Menu(), inner);
    // When the mouse stays on the next item instead, the sub-menu does close, after a wait.
    user::Mouse(items, next);
    EXPECT_TRUE(user::WaitFor([&] { return Menu() == outer; }));
    user::Keys({VK_ESCAPE});
}

TEST_F(MenusTest, TheMouseMayTrembleWhenTheMenuComes) {
    AddMenuButton(false);
    Show();
    user::Click(ribbon, panel.GetElement(0)->rect.CenterPoint());
    CZavuRibbonPanelMenuBar& items = Menu()->wndRibbonBar;
    // As where it has no room below the button: it comes up under the mouse.
    const CPoint start = Item(0).rect.CenterPoint();
    CPoint shown = start;
    items.ClientToScreen(&shown);
    CRect place;
    Menu()->GetWindowRect(&place);
    // Shifts the window so that the middle of the first item lies where the mouse was when the
    // menu opened. With the mouse at 400, 200 and the item at 420, 260, it moves by -20, -60.
    place.OffsetRect(items.ptStartCursor - shown);
    Menu()->MoveWindow(place);
    // Nine pixels both ways are still taken for a tremble, though the straight distance is more
    // than twelve; ten in one direction are a real move. So each direction counts by itself.
    user::Mouse(items, start + CSize(9, 9));
    EXPECT_FALSE(Item(0).IsHighlighted());
    user::Mouse(items, start + CSize(10, 0));
    EXPECT_TRUE(Item(0).IsHighlighted());
    user::Keys({VK_ESCAPE});
}

TEST_F(MenusTest, ATipNeedsNoSecondMoveOfTheMouse) {
    AddMenuButton(false).arSubItems[2]->SetToolTipText(u"What it does");
    Show();
    user::Click(ribbon, panel.GetElement(0)->rect.CenterPoint());
    ASSERT_TRUE(Menu());
    // The mouse is already in the menu before it goes to the item with the tip, and that one move
    // has to be enough.
    Hover(0);
    Hover(2);
    // The window of the tip is found by its text. Before it exists the handle is null, which
    // counts as not visible, and the waiting goes on.
    EXPECT_TRUE(user::WaitFor([] { return ::IsWindowVisible(::FindWindow(nullptr, u"What it does")); }));
    user::Keys({VK_ESCAPE});
}

TEST_F(MenusTest, AMenuThatCannotOpenLeavesTheButtonClosed) {
    CZavuRibbonButton& button = AddButton(panel, kButton, u"Broken");
    button.bIsDefaultCommand = FALSE;
    // The handle is kept after the menu has been destroyed, so that the button gets one that no
    // longer names a menu.
    const HMENU gone = ::CreatePopupMenu();
    ::DestroyMenu(gone);
    button.SetMenu(gone);
    Show();
    user::Click(ribbon, button.rect.CenterPoint());
    EXPECT_FALSE(CZavuPopupMenu::GetActiveMenu());
    // The button must not stay pressed or keep a pointer to a popup that never came.
    EXPECT_FALSE(button.IsDroppedDown());
    EXPECT_FALSE(button.pPopupMenu);
}

TEST_F(MenusTest, ACopyKeepsTheMenuOfAButtonThatHasGone) {
    const HMENU menu = ::CreatePopupMenu();
    ::AppendMenu(menu, MF_STRING, kButton + 1, u"Item");
    auto original = std::make_unique<CZavuRibbonButton>(kButton, u"Menu");
    original->bIsDefaultCommand = FALSE;
    original->SetMenu(menu, TRUE);
    std::unique_ptr<CZavuBaseRibbonElement> copy = original->Clone();
    // The copy shares the menu, so it has to outlive the button that it was first given to.
    original.reset();
    EXPECT_TRUE(::IsMenu(menu));
    // Taken before the copy moves into the panel, which owns it from then on.
    CZavuBaseRibbonElement& button = *copy;
    panel.Add(std::move(copy));
    Show();
    user::Click(ribbon, button.rect.CenterPoint());
    EXPECT_TRUE(CZavuPopupMenu::GetActiveMenu());
    user::Keys({VK_ESCAPE});
    user::Pump();
    // With the last button that uses it the menu goes too. It was closed and the messages were
    // handled before, so nothing else still holds it.
    panel.RemoveAll();
    user::Pump();
    EXPECT_FALSE(::IsMenu(menu));
}

TEST_F(MenusTest, AnItemMayDeleteTheButtonItBelongsTo) {
    AddMenuButton(false);
    // Deletes the button, and with it the item whose command is just being handled. Whatever runs
    // after the handler must not touch either of them.
    frame.onCommand = [this](UINT) { panel.RemoveAll(); };
    Show();
    user::Click(ribbon, panel.GetElement(0)->rect.CenterPoint());
    ClickItem(0);
    EXPECT_EQ(frame.commands, std::vector<UINT>{kButton + 1});
    EXPECT_EQ(panel.GetCount(), 0);

    // The other way round: it goes while its menu is open.
    AddMenuButton(false);
    // The new button has no place before the layout is done, and the click needs one.
    frame.RecalcLayout();
    user::Click(ribbon, panel.GetElement(0)->rect.CenterPoint());
    panel.RemoveAll();
    // The menu may close with its button or stay open. Both are allowed, but a click in one that
    // stays must do no harm.
    if (Menu()) {
        ClickItem(0);
    }
    user::Pump();
    EXPECT_FALSE(Menu());
}

TEST_F(MenusTest, SubItemsAreFoundReplacedAndCopied) {
    CZavuRibbonButton& button = AddMenuButton(true);
    EXPECT_EQ(button.FindByID(kButton + 11),
              dynamic_cast<CZavuRibbonButton&>(*button.arSubItems[1]).arSubItems[1].get());
    CZavuRibbonElements all;
    button.GetElements(all);
    // The button itself, its three items and the two of the inner menu.
    EXPECT_EQ(all.size(), 6u);

    std::unique_ptr<CZavuBaseRibbonElement> check = std::make_unique<CZavuRibbonCheckBox>(0, u"");
    // Kept because a successful replacement takes the element out of the pointer that is passed
    // in.
    CZavuBaseRibbonElement* const placed = check.get();
    ASSERT_TRUE(button.ReplaceSubItemByID(kButton + 11, check, FALSE));
    EXPECT_EQ(button.FindByID(kButton + 11), placed);
    // The new element takes over the ID and the label of the one it replaces.
    EXPECT_EQ(placed->strText, u"&Last");
    check = std::make_unique<CZavuRibbonCheckBox>(0, u"");
    EXPECT_FALSE(button.ReplaceSubItemByID(9999, check, TRUE));
    // Without a match the element stays with the caller, who can go on using it.
    EXPECT_TRUE(check);

    // The list style decides what the copy becomes: here a check box that points back to the
    // button.
    button.nListStyle = CZavuRibbonButton::CheckBoxStyle;
    const std::unique_ptr<CZavuBaseRibbonElement> copy = button.CreateQuickAccessCopy();
    EXPECT_TRUE(dynamic_cast<CZavuRibbonCheckBox*>(copy.get()));
    EXPECT_EQ(copy->pOriginal, &button);
}

TEST(WindowsMenu, ListsDocumentsAndLeavesTheProgramsItemsAlone) {
    CWinApp program{u"Windows"};
    CZavuMDIFrameWnd frame;
    program.m_pMainWnd = &frame;
    controls::RegisterStandardControls();
    struct Frame : CZavuMDIFrameWnd {
        // The frame is a local variable, so it must not delete itself when its window is
        // destroyed, as frames otherwise do.
        void PostNcDestroy() override {}
        CZavuRibbonBar ribbon;
    } main;
    main.Create(nullptr, u"Windows", WS_OVERLAPPEDWINDOW, CRect(20, 20, 820, 620));
    main.ribbon.Create(&main);
    main.AddControlBar(&main.ribbon);
    auto* const button =
        main.ribbon.AddCategory(u"Home")->AddPanel(u"View")->AddNew<CZavuRibbonButton>(kButton, u"Windows");
    button->bIsWindowsMenu = TRUE;
    for (const LPCTSTR title : {u"Cats & Dogs", u"Second"}) {
        // The child windows do delete themselves when they are destroyed, so nothing here has to
        // free them.
        auto* const child = new CZavuMDIChildWnd;
        child->Create(nullptr, title, WS_CHILD | WS_VISIBLE | WS_OVERLAPPEDWINDOW, CRect(0, 0, 200, 200), &main);
    }
    const auto texts = [button] {
        std::vector<CString> all;
        for (const auto& item : button->arSubItems) {
            all.push_back(item->IsSeparator() ? u"-" : item->strText);
        }
        return all;
    };
    button->FillWindowsList();
    // The window created last is active and comes first. The ampersand in a title is doubled, so
    // that it is shown and not taken for a mnemonic.
    const std::vector<CString> windows = {u"-", u"&1 Second", u"&2 Cats && Dogs"};
    EXPECT_EQ(texts(), windows);
    EXPECT_TRUE(button->arSubItems[1]->IsChecked());
    EXPECT_FALSE(button->arSubItems[2]->IsChecked());
    EXPECT_TRUE(button->arSubItems[2]->NotifyCommand(FALSE));
    EXPECT_EQ(docking::TextOf(main.MDIGetActive()), u"Cats & Dogs");
    // Makes the second document active again, so that the list below comes in the same order as
    // before.
    EXPECT_TRUE(button->arSubItems[1]->NotifyCommand(FALSE));

    button->AddSubItem(std::make_unique<CZavuRibbonButton>(kButton + 1, u"Own"));
    // Filling the list again replaces the old window items and does not add to them. The program's
    // own item stays, although it was added behind them, and now stands before the separator.
    button->FillWindowsList();
    EXPECT_EQ(texts(), (std::vector<CString>{u"Own", u"-", u"&1 Second", u"&2 Cats && Dogs"}));
    // The program was declared before the frame and so lives longer. It must not keep a pointer to
    // a window that has gone.
    program.m_pMainWnd = nullptr;
    main.DestroyWindow();
    user::Pump();
}

// ---- the mini toolbar ----

TEST_F(MenusTest, AMiniToolbarFadesAndGoesWithTheMouse) {
    CZavuRibbonButton& button = AddButton(panel, kButton, u"Tool");
    Show();
    struct Step {
        int distance;
        int alpha;
    };
    // Once the mouse has been in the toolbar it fades more slowly: at 50 pixels it is as faint as
    // at 25 before, and it vanishes at 170 instead of 40.
    for (const bool wasEntered : {false, true}) {
        CZavuRibbonFloaty* const floaty = ShowFloaty(button, CPoint(400, 300));
        ASSERT_TRUE(floaty);
        // Becomes null when the toolbar has been deleted, which a plain pointer could not show.
        const CZavuWeakPtr<CZavuPopupMenu> watched(floaty);
        floaty->bWasEntered = wasEntered;
        CRect place;
        floaty->GetWindowRect(&place);
        // The mouse is moved in client coordinates of the frame, so the place of the toolbar is
        // turned into these.
        frame.ScreenToClient(&place);
        const Step steps[] = {
            {10, 200}, {wasEntered ? 30 : 12, 100}, {wasEntered ? 50 : 25, 50}, {wasEntered ? 170 : 40, 0}};
        for (const Step& step : steps) {
            user::Mouse(frame, CPoint(place.right + step.distance, place.top + 3));
            // Sent directly, so that the toolbar looks at the mouse now and the test does not
            // depend on the pace of the timer.
            floaty->SendMessage(WM_TIMER, 1);
            EXPECT_EQ(floaty->nAlpha, step.alpha) << step.distance;
        }
        // A few pixels beyond the last step. There the toolbar was invisible but still existed;
        // here it closes for good.
        user::Mouse(frame, CPoint(place.right + (wasEntered ? 178 : 46), place.top + 3));
        floaty->SendMessage(WM_TIMER, 1);
        user::Pump();
        EXPECT_FALSE(watched);
    }
}

TEST_F(MenusTest, ThereIsOneMiniToolbarAndItRunsCommands) {
    CZavuRibbonButton& button = AddButton(panel, kButton, u"Tool");
    Show();
    const CZavuWeakPtr<CZavuPopupMenu> watched(ShowFloaty(button, CPoint(300, 300)));
    ASSERT_TRUE(watched);
    // Showing a second toolbar closes the first.
    CZavuRibbonFloaty* const second = ShowFloaty(button, CPoint(400, 300));
    user::Pump();
    EXPECT_FALSE(watched);
    ASSERT_EQ(CZavuRibbonFloaty::GetCurrent(), second);
    user::Click(second->wndRibbonBar, second->wndRibbonBar.GetPanel()->GetElement(0)->rect.CenterPoint());
    EXPECT_EQ(frame.commands, std::vector<UINT>{kButton});
    // Unlike a menu, the toolbar stays open after a command.
    ASSERT_EQ(CZavuRibbonFloaty::GetCurrent(), second);
    second->SendMessage(WM_CLOSE);
    EXPECT_FALSE(CZavuRibbonFloaty::GetCurrent());

    ASSERT_TRUE(ShowFloaty(button, CPoint(300, 300)));
    user::Send(frame, desktop::WheelInput{CPoint(300, 500), -120, false});
    EXPECT_FALSE(CZavuRibbonFloaty::GetCurrent()) << "what it belongs to scrolls away";
}

TEST_F(MenusTest, ArrowsScrollALongMenuBothWays) {
    CZavuRibbonButton& button = AddButton(panel, kButton, u"Menu");
    button.bIsDefaultCommand = FALSE;
    constexpr int kItems = 80;
    for (UINT item = 1; item <= kItems; ++item) {
        button.AddSubItem(std::make_unique<CZavuRibbonButton>(kButton + item, u"Item"));
    }
    Show();
    user::Click(ribbon, button.rect.CenterPoint());
    ASSERT_TRUE(Menu());
    // The number of the highlighted item, from 1 to 80.
    const auto highlighted = [] { return Menu()->wndRibbonBar.GetPanel()->GetHighlighted()->nID - kButton; };
    user::Keys({VK_END});
    ASSERT_EQ(highlighted(), UINT{kItems});
    // From 79 down to 1, with each key moving by exactly one item. A step that was lost or doubled
    // while the menu scrolls would show at once.
    for (UINT item = kItems - 1; item > 0; --item) {
        user::Keys({VK_UP});
        ASSERT_EQ(highlighted(), item);
    }
    user::Keys({VK_ESCAPE});
}

TEST_F(MenusTest, AButtonThatHasOnlyAMenuNeedsNoHandler) {
    CZavuRibbonButton& button = AddButton(panel, 900, u"Menu");  // which the frame does not know
    button.bIsDefaultCommand = FALSE;
    button.AddSubItem(std::make_unique<CZavuRibbonButton>(kButton + 1, u"Item"));
    const CZavuRibbonButton& unknown = AddButton(panel, 901, u"Unknown");
    Show();
    // Sends the update that otherwise comes when the program is idle. It disables buttons whose
    // command nobody handles, which the button without a menu confirms.
    frame.SendMessageToDescendants(WM_IDLEUPDATECMDUI, TRUE, 0, TRUE, TRUE);
    EXPECT_TRUE(unknown.IsDisabled());
    // The first button has no handler either, but it only opens a menu, and that must still work.
    user::Click(ribbon, button.rect.CenterPoint());
    ASSERT_TRUE(Menu());
    ClickItem(0);
    EXPECT_EQ(frame.commands, Commands{kButton + 1});
}

// ---- all that a popup has shows ----

namespace {

/// Edits, galleries of colours, buttons with and without labels, and groups of them, the same for each seed.
class RandomElements {
public:
    explicit RandomElements(unsigned seed) : m_random(seed) {}

    // From 0 to one less than the end, which therefore has to be at least 1.
    int Below(int end) { return std::uniform_int_distribution(0, end - 1)(m_random); }
    std::unique_ptr<CZavuBaseRibbonElement> Make(bool groupsOnly) {
        // Groups alone need no draw for the kind. Otherwise the five numbers give an edit, a
        // gallery of colours, two sorts of buttons and a group.
        const int kind = groupsOnly ? 4 : Below(5);
        if (kind == 0) {
            // Between 30 and 140 in steps of ten.
            return std::make_unique<CZavuRibbonEdit>(kButton, 30 + 10 * Below(12), u"Size");
        }
        if (kind == 1) {
            return std::make_unique<CZavuRibbonColorButton>(kButton, u"Color", 0);
        }
        if (kind < 4) {
            return std::make_unique<CZavuRibbonButton>(kButton, kind == 2 ? u"" : u"Label", 0);
        }
        auto group = std::make_unique<CZavuRibbonButtonsGroup>();
        // One to six buttons. The number is drawn once, when the loop starts.
        for (int buttons = 1 + Below(6); buttons > 0; --buttons) {
            group->AddButton(std::make_unique<CZavuRibbonButton>(kButton, u"Bold", 0));
        }
        return group;
    }

private:
    std::mt19937 m_random;
};

/// With --gtest_shuffle and a number for --gtest_random_seed others than usual.
std::ranges::iota_view<unsigned, unsigned> Seeds() {
    constexpr unsigned kCount = 500;
    // Without shuffling the seed of the run is 0, which gives 0 to 499. A seed of 3 gives 1500 to
    // 1999, so runs with different seeds have no number in common.
    const unsigned first = kCount * static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed());
    return {first, first + kCount};
}

/// How many elements do not show whole in the open popup.
int CountMissing() {
    auto* const menu = dynamic_cast<CZavuRibbonPanelMenu*>(CZavuPopupMenu::GetActiveMenu());
    if (!menu) {
        // Not zero, so that a popup that failed to open is not mistaken for one that shows
        // everything.
        return -1;
    }
    CRect client;
    menu->wndRibbonBar.GetClientRect(&client);
    return static_cast<int>(std::ranges::count_if(
        menu->wndRibbonBar.GetPanel()->arElements, [&](const std::unique_ptr<CZavuBaseRibbonElement>& element) {
            // An element is missing if it has no place at all or if a part of it lies outside the
            // client area.
            return element->rect.IsRectEmpty() || (element->rect & client) != element->rect;
        }));
}

}  // namespace

TEST_F(MenusTest, MiniToolbarsShowAllTheirCommands) {
    Show();
    for (const unsigned seed : Seeds()) {
        RandomElements random(seed);
        // Owns the elements, while the toolbar gets plain pointers. Hence the toolbar is closed at
        // the end of each round, before this goes.
        CZavuOwnRibbonElements own;
        CZavuRibbonElements elements;
        for (int count = 1 + random.Below(12); count > 0; --count) {
            own.push_back(random.Make(false));
            // These elements are in no panel from which they could learn their category, so they
            // are told.
            own.back()->SetParentCategory(ribbon.GetCategory(0));
            elements.push_back(own.back().get());
        }
        auto* const floaty = new CZavuRibbonFloaty(&ribbon, elements);
        ASSERT_TRUE(floaty->Show(&frame, CPoint(100, 300)));
        EXPECT_EQ(CountMissing(), 0) << "seed " << seed;
        floaty->SendMessage(WM_CLOSE);
    }
}

TEST_F(MenusTest, OpenedPanelsShowAllTheirCommands) {
    Show();
    for (const unsigned seed : Seeds()) {
        RandomElements random(seed);
        panel.RemoveAll();
        // Two to eight elements, which for even seeds are all groups.
        for (int count = 2 + random.Below(7); count > 0; --count) {
            panel.Add(random.Make(seed % 2 == 0));
        }
        // The elements have just been exchanged, so the ribbon has to lay them out before the
        // panel opens as a popup.
        ribbon.ForceRecalcLayout();
        ASSERT_TRUE(panel.ShowPopup());
        EXPECT_EQ(CountMissing(), 0) << "seed " << seed;
        CZavuPopupMenu::GetActiveMenu()->SendMessage(WM_CLOSE);
        // Lets the closing finish, so that no popup still shows the panel when the next round
        // empties it.
        user::Pump();
    }
}
