/*
 * Drives the customization sheet over a live frame and checks what it does to bars, menus and
 * settings. A test usually opens the sheet, looks up a page by its title and works its controls,
 * either by real input or by setting a state and sending the matching notification. It then looks
 * at the bars, often again after closing the sheet. The open sheet is reached through
 * g_pActiveCustomizeSheet, which holds one at a time. Answers to dialogs have to be queued before
 * the click that opens them, because the click runs the dialog.
 */
#include "tests/uilib/customize/Sheet.h"

#include "platform/app/controls/CheckListBox.h"
#include "platform/app/frames/MultiDocTemplate.h"
#include "uilib/controls/lists/EditListBox.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/toolbars/commands/CommandManager.h"
#include "uilib/toolbars/commands/UserToolsManager.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"

namespace {

TEST_F(SheetTest, ThereIsOneAndOthersOnlyKnowNames) {
    {
        // A sheet that is never created still answers the names of commands, and its constructor
        // alone does not switch the customize mode on.
        const CZavuToolbarCustomize names(&frame, TRUE);
        EXPECT_EQ(CString(names.GetCommandName(ID_OPEN)), u"Open");
        EXPECT_EQ(names.GetCommandName(999), nullptr);
        EXPECT_FALSE(CZavuToolBar::bCustomizeMode);
    }
    Open();
    EXPECT_TRUE(CZavuToolBar::bCustomizeMode);
    CZavuToolbarCustomize second(&frame);
    EXPECT_FALSE(second.Create());
    EXPECT_NE(g_pActiveCustomizeSheet, &second);
    g_pActiveCustomizeSheet->SendMessage(WM_COMMAND, IDCANCEL);
    EXPECT_EQ(g_pActiveCustomizeSheet, nullptr);
    EXPECT_FALSE(CZavuToolBar::bCustomizeMode);
}

// The open sheet disables other controls of the frame, but not the toolbar, which the user has to
// reach. Closing enables just what the sheet disabled itself: a control that was disabled before
// stays so.
TEST_F(SheetTest, EnablesAgainWhatItHasDisabled) {
    CStatic enabled;
    CStatic disabled;
    enabled.Create(u"", WS_CHILD | WS_VISIBLE, CRect(), &frame, 1);
    disabled.Create(u"", WS_CHILD | WS_VISIBLE | WS_DISABLED, CRect(), &frame, 2);
    Open();
    EXPECT_FALSE(enabled.IsWindowEnabled());
    EXPECT_TRUE(bar.IsWindowEnabled());
    Close();
    EXPECT_TRUE(enabled.IsWindowEnabled());
    EXPECT_FALSE(disabled.IsWindowEnabled());
}

TEST_F(SheetTest, AfterwardsTheUserTypesOnWhereHeWas) {
    CEdit fields[2];
    for (CEdit& field : fields) {
        field.Create(WS_CHILD | WS_VISIBLE, CRect(0, 200, 100, 220), &frame, 1);
    }
    // Two rounds show that the focus is remembered anew each time the sheet opens. Moving it into
    // the sheet first gives the closing something to restore.
    for (const CEdit& field : fields) {
        ::SetFocus(field);
        Open().SetFocus();
        user::Keys({VK_ESCAPE});
        EXPECT_EQ(g_pActiveCustomizeSheet, nullptr);
        EXPECT_EQ(::GetFocus(), field.m_hWnd);
    }
}

TEST_F(SheetTest, ADialogOfAPageOutlivesAnAttemptToCloseTheFrame) {
    CZavuUserToolsManager tools(500, 501, 501);  // room for one
    // Takes the single id for a tool, so the item added on the page below is one too many and
    // brings up a message.
    tools.CreateNewTool();
    Open();
    auto& list = Control<CZavuEditListBox>(Page(u"Tools"), IDC_ZAVU_TOOL_LIST);
    // Opens an edit field that takes the focus, which is why the text goes to GetFocus() and
    // Return finishes it.
    list.CreateNewItem();
    ::SetWindowText(::GetFocus(), u"One too many");
    bool wasAsked = false;
    // Runs inside the Keys call below, while the message is up. The frame is disabled then, and a
    // request to close it must not take the dialog away from under the code that waits for it.
    InNextDialog([&](HWND question) {
        wasAsked = true;
        EXPECT_FALSE(frame.IsWindowEnabled());
        user::Send(frame, desktop::CloseRequested{});
        EXPECT_TRUE(::IsWindow(question));
        ::PostMessage(question, WM_COMMAND, IDOK, 0);
    });
    user::Keys({VK_RETURN});
    EXPECT_TRUE(wasAsked);
    EXPECT_EQ(list.GetCount(), 1);
    EXPECT_TRUE(frame.IsWindowEnabled());
    // Without this, tools would be destroyed before the fixture's destructor closes the sheet.
    Close();
}

TEST_F(SheetTest, ACommandIsDraggedOntoAToolbar) {
    Open();
    CPropertyPage& page = Page(u"Commands");
    ASSERT_TRUE(Choose<CListBox>(page, IDC_ZAVU_CATEGORY, u"All Commands"));
    auto& commands = Control<CListBox>(page, IDC_ZAVU_COMMANDS);
    const int row = commands.FindStringExact(-1, u"About");
    ASSERT_GE(row, 0);
    // Scrolled into view first, as the rectangle of a hidden row lies outside the list, where the
    // drag cannot start.
    commands.SetTopIndex(row);
    CRect line;
    commands.GetItemRect(row, &line);
    CPoint from = line.CenterPoint();
    // Eight pixels left of the middle is the left half of button 0, so the command is put before
    // it and becomes the new button 0.
    CPoint to = Middle(bar, 0) - CSize(8, 0);
    commands.ClientToScreen(&from);
    bar.ClientToScreen(&to);
    user::DragAlong(::GetAncestor(commands, GA_ROOT), {from, from + CSize(0, 40), to - CSize(1, 0), to});
    EXPECT_EQ(bar.GetButtonID(0), UINT{ID_ABOUT});
    EXPECT_EQ(bar.GetButtonText(0), u"About");
    Close();
    ClickButton(bar, 0);
    EXPECT_EQ(frame.commands, Commands{ID_ABOUT});
}

// A text that occurs once in a category is listed as it is. If several commands share it, the list
// label takes its place: the two Close in Mixed make the second one WindowClose, while the one in
// Single stays Close.
TEST_F(SheetTest, SameTextsAreToldApart) {
    CZavuToolbarCustomize sheet(&frame, TRUE);
    CZavuToolbarButton first(2001, -1, u"Close");
    first.strListLabel = u"FileClose";
    CZavuToolbarButton second(2002, -1, u"Close");
    second.strListLabel = u"WindowClose";
    sheet.AddCommandButton(u"Mixed", first);
    sheet.AddCommandButton(u"Mixed", second);
    sheet.AddCommandButton(u"Single", first);
    const CZavuButtonList& mixed = *sheet.GetCatalogue().FindCategory(u"Mixed");
    const CZavuButtonList& single = *sheet.GetCatalogue().FindCategory(u"Single");
    EXPECT_EQ(CZavuToolbarCustomize::CountCommandsWithText(u"Close", mixed), 2);
    EXPECT_EQ(sheet.GetNameInList(*mixed[1], mixed), u"WindowClose");
    EXPECT_EQ(sheet.GetNameInList(*single[0], single), u"Close");
}

TEST_F(SheetTest, AnAmpersandStaysInTheNameOfACommandAndOnItsButton) {
    CMenu popup;
    popup.CreatePopupMenu();
    // &F marks the mnemonic, && is one literal ampersand, and what follows the tab is the key,
    // which must not get into the names.
    popup.AppendMenu(MF_STRING, 2001, u"&Find && replace\tCtrl+H");
    CMenu menu;
    menu.CreateMenu();
    // Detach() hands the popup over to the menu, which destroys its submenus; otherwise it would
    // be destroyed twice.
    menu.AppendMenu(MF_POPUP, reinterpret_cast<UINT_PTR>(popup.Detach()), u"Look && &change");
    const struct {
        UINT flags;
        CString label;
        CString listed;
        CString listedAmongAll;
    } cases[] = {
        {0, u"Find && replace", u"Find & replace", u"Look&ChangeFind&Replace"},
        {CZavuToolbarCustomize::kKeepAmpersands, u"&Find && replace", u"&Find && replace",
         u"Look&&&change&Find&&Replace"},
    };
    // Without flags the mnemonic goes, the label keeps && for drawing, and the list shows a single
    // &. The name among all commands joins menu and item without spaces and with capitals:
    // Look&Change and Find&Replace. With kKeepAmpersands the signs stay as typed, and "change"
    // keeps its small letter because & stands before it.
    for (const auto& [flags, label, listed, listedAmongAll] : cases) {
        CZavuToolbarCustomize sheet(&frame, TRUE, flags);
        sheet.CollectMenuCommands(&menu, FALSE);
        const CZavuCommandCatalogue& catalogue = sheet.GetCatalogue();
        const CZavuButtonList* const category = catalogue.FindCategory(u"Look & change");
        ASSERT_TRUE(category);
        const CZavuToolbarButton& button = *category->front();
        EXPECT_EQ(button.strText, label);
        EXPECT_EQ(sheet.GetNameInList(button, *category), listed);
        EXPECT_EQ(catalogue.LabelOfListed(listed), label) << "as the list draws it";
        EXPECT_EQ(catalogue.ListedName(button.strListLabel), listedAmongAll);
    }
}

// ---- toolbars ----

TEST_F(SheetTest, ToolbarsAreMadeHiddenAndDeleted) {
    frame.InitUserToolbars(400, 402);
    Open();
    CPropertyPage& page = Page(u"Toolbars");
    auto& list = Control<CCheckListBox>(page, IDC_ZAVU_TOOLBAR_LIST);
    EXPECT_EQ(list.GetCount(), 2);
    // An empty name must not be accepted, so OK is enabled only once there is a text.
    InNextDialog([](HWND dialog) {
        EXPECT_FALSE(::IsWindowEnabled(::GetDlgItem(dialog, IDOK)));
        ::SetWindowText(::GetDlgItem(dialog, IDC_ZAVU_TOOLBAR_NAME), u"Mine");
        EXPECT_TRUE(::IsWindowEnabled(::GetDlgItem(dialog, IDOK)));
        ::PostMessage(dialog, WM_COMMAND, IDOK, 0);
    });
    // In the middle of the screen the sheet could easily cover a new floating bar; the two
    // rectangles compared below must not overlap.
    CPropertySheet& sheet = *page.GetParentSheet();
    sheet.SetWindowPos(nullptr, ::GetSystemMetrics(SM_CXSCREEN) / 2 - 50, ::GetSystemMetrics(SM_CYSCREEN) / 2 - 50, 0,
                       0, SWP_NOSIZE | SWP_NOZORDER);
    Click(page, IDC_ZAVU_TOOLBAR_NEW);
    const int row = list.FindStringExact(-1, u"Mine");
    ASSERT_EQ(row, list.GetCurSel());
    const auto* const mine = reinterpret_cast<const CZavuToolBar*>(list.GetItemData(row));
    EXPECT_TRUE(mine->IsVisible());
    EXPECT_TRUE((PlaceOf(*mine) & PlaceOf(sheet)).IsRectEmpty());
    // SetCheck() and SetCurSel() send no notification of their own, so the page is told by hand
    // here and below.
    list.SetCheck(row, BST_UNCHECKED);
    page.SendMessage(WM_COMMAND, MAKEWPARAM(IDC_ZAVU_TOOLBAR_LIST, CLBN_CHKCHANGE),
                     reinterpret_cast<LPARAM>(list.m_hWnd));
    EXPECT_FALSE(mine->IsVisible());

    // Without the menu bar there would be no way to bring it back.
    const int menus = list.FindStringExact(-1, menuBar.GetTitle());
    list.SetCurSel(menus);
    list.SetCheck(menus, BST_UNCHECKED);
    page.SendMessage(WM_COMMAND, MAKEWPARAM(IDC_ZAVU_TOOLBAR_LIST, CLBN_CHKCHANGE),
                     reinterpret_cast<LPARAM>(list.m_hWnd));
    EXPECT_TRUE(menuBar.IsVisible());
    EXPECT_EQ(list.GetCheck(menus), BST_CHECKED);

    list.SetCurSel(list.FindStringExact(-1, u"Mine"));
    page.SendMessage(WM_COMMAND, MAKEWPARAM(IDC_ZAVU_TOOLBAR_LIST, LBN_SELCHANGE),
                     reinterpret_cast<LPARAM>(list.m_hWnd));
    Answer(IDYES);
    Click(page, IDC_ZAVU_TOOLBAR_DELETE);
    EXPECT_EQ(list.FindStringExact(-1, u"Mine"), LB_ERR);
    // One that the program takes away leaves the list by itself.
    bar.DestroyWindow();
    // Three rows with Mine, less Mine and Standard, leave the menu bar.
    EXPECT_EQ(list.GetCount(), 1);
}

TEST_F(SheetTest, OneToolbarIsRenamedResetLabelledAndHidden) {
    frame.InitUserToolbars(400, 402);
    Open(CZavuToolbarCustomize::kTextLabels);
    CPropertyPage& page = Page(u"Toolbars");
    auto& list = Control<CCheckListBox>(page, IDC_ZAVU_TOOLBAR_LIST);
    // Queues the work for the next name dialog and checks what it suggests: nothing for a new bar,
    // the present name for one that is renamed.
    const auto name = [](LPCTSTR former, LPCTSTR text) {
        InNextDialog([=](HWND dialog) {
            const HWND edit = ::GetDlgItem(dialog, IDC_ZAVU_TOOLBAR_NAME);
            CString shown;
            CWnd::FromHandle(edit)->GetWindowText(shown);
            EXPECT_EQ(shown, former);
            ::SetWindowText(edit, text);
            ::PostMessage(dialog, WM_COMMAND, IDOK, 0);
        });
    };
    name(u"", u"Mine");
    Click(page, IDC_ZAVU_TOOLBAR_NEW);
    auto* const mine = reinterpret_cast<CZavuToolBar*>(list.GetItemData(list.GetCurSel()));
    name(u"Mine", u"A bar");
    Click(page, IDC_ZAVU_TOOLBAR_RENAME);
    EXPECT_EQ(list.FindStringExact(-1, u"Mine"), LB_ERR);
    ASSERT_EQ(list.FindStringExact(-1, u"A bar"), 0) << "it is sorted anew";
    EXPECT_EQ(list.GetCurSel(), 0);
    EXPECT_EQ(list.GetCheck(0), BST_CHECKED);
    for (const CWnd* const window : std::initializer_list<CWnd*>{mine, mine->GetParentMiniFrame()}) {
        CString text;
        window->GetWindowText(text);
        EXPECT_EQ(text, u"A bar");
    }
    EXPECT_FALSE(page.GetDlgItem(IDC_ZAVU_TOOLBAR_RESET)->IsWindowEnabled());

    ASSERT_TRUE(Choose<CCheckListBox>(page, IDC_ZAVU_TOOLBAR_LIST, u"Standard"));
    EXPECT_FALSE(page.GetDlgItem(IDC_ZAVU_TOOLBAR_RENAME)->IsWindowEnabled());
    const Commands original = CommandsOf(bar);
    bar.RemoveButton(0);
    const Commands changed = CommandsOf(bar);
    // No comes first, because Yes puts the removed button back and would leave nothing to refuse.
    for (const auto& [answer, expected] : {std::pair(IDNO, changed), std::pair(IDYES, original)}) {
        Answer(answer);
        Click(page, IDC_ZAVU_TOOLBAR_RESET);
        EXPECT_EQ(CommandsOf(bar), expected);
    }
    // The height serves as the sign of labels: it has to grow with them and return to exactly the
    // old value without them.
    const int withoutLabels = bar.GetButton(0)->rect.Height();
    Click(page, IDC_ZAVU_TEXT_LABELS);
    EXPECT_GT(bar.GetButton(0)->rect.Height(), withoutLabels);
    Click(page, IDC_ZAVU_TEXT_LABELS);
    EXPECT_EQ(bar.GetButton(0)->rect.Height(), withoutLabels);

    CRect row;
    list.GetItemRect(list.GetCurSel(), &row);
    // The bar is visible at first, so the first double click hides it and the second shows it; bar
    // and tick must agree each time.
    for (const bool isShown : {false, true}) {
        user::DoubleClick(list, row.CenterPoint());
        EXPECT_EQ(bar.IsVisible() != FALSE, isShown);
        EXPECT_EQ(list.GetCheck(list.GetCurSel()) == BST_CHECKED, isShown);
    }
}

TEST_F(SheetTest, ResetAllGivesEveryButtonBack) {
    const Commands original = CommandsOf(bar);
    bar.RemoveAllButtons();
    // Changes a second thing besides the buttons, to see that Reset All also gives the command its
    // menu image back.
    GetCommandManager()->SetMenuImageState(ID_OPEN, FALSE);
    Open();
    CPropertyPage& page = Page(u"Toolbars");
    Answer(IDNO);
    Click(page, IDC_ZAVU_TOOLBAR_RESET_ALL);
    EXPECT_EQ(bar.GetCount(), 0);
    Answer(IDYES);
    Click(page, IDC_ZAVU_TOOLBAR_RESET_ALL);
    EXPECT_EQ(CommandsOf(bar), original);
    EXPECT_FALSE(GetCommandManager()->IsMenuItemWithoutImage(ID_OPEN));
    EXPECT_EQ(LookupCommandImage(ID_NEW), bar.GetButton(0)->iImage);
}

// ---- menus ----

TEST_F(SheetTest, TheMenusOfDocumentsAreChangedAndResetToo) {
    auto* const letters = new CMultiDocTemplate(IDR_OTHER, nullptr, nullptr, nullptr);
    app.AddDocTemplate(letters);  // which owns it
    Open();
    EXPECT_TRUE(g_pActiveCustomizeSheet->GetCatalogue().FindCategory(u"Other"));
    CPropertyPage& page = Page(u"Menu");
    auto& menus = Control<CComboBox>(page, IDC_ZAVU_MENUS);
    ASSERT_EQ(menus.GetCount(), 2);
    EXPECT_EQ(menus.GetCurSel(), 1);
    menus.SetCurSel(0);
    page.SendMessage(WM_COMMAND, MAKEWPARAM(IDC_ZAVU_MENUS, CBN_SELCHANGE), reinterpret_cast<LPARAM>(menus.m_hWnd));
    EXPECT_EQ(menuBar.GetButtonText(0), u"&Other");
    // Puts About in front, so that &Other at position 0 after the reset proves that the change is
    // gone.
    menuBar.InsertButtonCopy(CZavuToolbarButton(ID_ABOUT, -1, u"About"), 0);
    // Kept to show that the reset destroys the old menu and gives the template and the bar the
    // same new one.
    const HMENU former = letters->m_hMenuShared;
    Answer(IDYES);
    Click(page, IDC_ZAVU_MENU_RESET);
    EXPECT_EQ(menuBar.GetButtonText(0), u"&Other");
    EXPECT_EQ(menuBar.hMenu, letters->m_hMenuShared);
    EXPECT_FALSE(::IsMenu(former));
    Close();
    EXPECT_EQ(menuBar.GetButtonText(0), u"&File");
}

// Both templates use the same resource id, so a menu that the user changes applies to both. What
// the program itself appended stays with its own kind until then.
TEST_F(SheetTest, KindsOfDocumentsShareOnlyWhatIsChangedInTheirMenu) {
    std::array<CMultiDocTemplate*, 2> kinds{};
    for (CMultiDocTemplate*& kind : kinds) {
        kind = new CMultiDocTemplate(IDR_OTHER, nullptr, nullptr, nullptr);
        app.AddDocTemplate(kind);  // which owns it
    }
    constexpr UINT kOfNobody = 3000;  // such a command is disabled
    ::AppendMenu(kinds[0]->m_hMenuShared, MF_STRING, kOfNobody, u"Address");
    ::AppendMenu(kinds[1]->m_hMenuShared, MF_STRING, kOfNobody, u"Sum");
    ::AppendMenu(kinds[1]->m_hMenuShared, MF_STRING, kOfNobody, u"Due");
    // Puts each menu on the bar for a moment to count its buttons, then returns to the default
    // menu.
    const auto countsOf = [&] {
        std::array<int, 2> counts{};
        for (const std::size_t kind : {0, 1}) {
            menuBar.CreateFromMenu(kinds[kind]->m_hMenuShared);
            counts[kind] = menuBar.GetCount();
        }
        menuBar.CreateFromMenu(menuBar.hDefaultMenu);
        return counts;
    };
    // Visits the menus of both kinds without changing them; the idle update and the opened menu
    // must not count as a change by the user. It ends on kind 0, where the changes of the caller
    // go.
    const auto look = [&] {
        Open();
        CPropertyPage& page = Page(u"Menu");
        for (const int menu : {0, 1, 0}) {
            auto& menus = Control<CComboBox>(page, IDC_ZAVU_MENUS);
            menus.SetCurSel(menu);
            page.SendMessage(WM_COMMAND, MAKEWPARAM(IDC_ZAVU_MENUS, CBN_SELCHANGE),
                             reinterpret_cast<LPARAM>(menus.m_hWnd));
            menuBar.SendMessage(WM_IDLEUPDATECMDUI, TRUE);
            user::Click(menuBar, Middle(menuBar, 0));  // opens the first menu
        }
        return &page;
    };
    // The resource has one menu: Address makes it 2 for the first kind, Sum and Due make it 3 for
    // the second.
    const std::array own{2, 3};
    for (const bool wereOpen : {false, true}) {
        look();
        Close();
        EXPECT_EQ(countsOf(), own) << wereOpen;
    }
    look();
    menuBar.InsertButtonCopy(CZavuToolbarButton(ID_CUT, -1, u"Cut"), 0);
    menuBar.InsertButtonCopy(CZavuToolbarButton(ID_COPY, -1, u"Copy"), 0);
    Close();
    // Two buttons added to the 2 of kind 0 make 4, and kind 1 takes over the same menu instead of
    // its own 3.
    EXPECT_EQ(countsOf(), (std::array{4, 4}));
    CPropertyPage* const page = look();
    Answer(IDYES);
    Click(*page, IDC_ZAVU_MENU_RESET);
    Close();
    // Reset goes back to the resource, so the appended menus are gone too and 1 is left for each
    // kind.
    EXPECT_EQ(countsOf(), (std::array{1, 1}));
}

TEST_F(SheetTest, MenusAreAnimatedAndHaveShadowsAsTheUserChose) {
    // These values are static; the scoped objects put them back at the end, also when an assertion
    // leaves the test early.
    const CZavuScopedValue animation(CZavuPopupMenu::animationType, int{CZavuPopupMenu::animNone});
    const CZavuScopedValue shadows(CZavuPopupMenu::bMenuShadows, TRUE);
    for (const auto& [name, kind] :
         {std::pair(u"Slide", int{CZavuPopupMenu::animSlide}), {u"[Default]", int{CZavuPopupMenu::animSystem}}}) {
        Open();
        ASSERT_TRUE(Choose<CComboBox>(Page(u"Menu"), IDC_ZAVU_ANIMATIONS, name));
        Close();
        EXPECT_EQ(CZavuPopupMenu::animationType, kind);
        EXPECT_TRUE(CZavuPopupMenu::bMenuShadows);
    }
}

TEST_F(SheetTest, AContextMenuIsChangedWhereItOpensAndReset) {
    CZavuContextMenuManager manager;
    ASSERT_TRUE(manager.AddMenu(u"Text", IDR_MAIN));
    const HMENU menu = manager.FindMenuByName(u"Text");
    // Counts the items that a user gets outside the sheet; 0 means that the menu did not open.
    const auto itemsWhenUsed = [&] {
        CZavuPopupMenu* const popup = manager.ShowPopupMenu(menu, 200, 200, &frame);
        const int count = popup ? popup->GetMenuItemCount() : 0;
        Type({VK_ESCAPE});
        return count;
    };
    const int usual = itemsWhenUsed();
    ASSERT_GT(usual, 1);

    Open();
    CPropertyPage& page = Page(u"Menu");
    ASSERT_TRUE(Choose<CComboBox>(page, IDC_ZAVU_CONTEXT_MENUS, u"Text"));
    user::Pump();
    ASSERT_TRUE(page.GetDlgItem(IDC_ZAVU_CONTEXT_RESET)->IsWindowEnabled());
    ASSERT_TRUE(Active());
    // Choosing the name has opened the menu itself for editing, and Active() answers it.
    Active()->GetMenuBar()->RemoveButton(0);
    auto& menus = Control<CComboBox>(page, IDC_ZAVU_CONTEXT_MENUS);
    // Row 0 stands for no menu: choosing it closes the popup, and the removal must outlast that.
    menus.SetCurSel(0);
    page.SendMessage(WM_COMMAND, MAKEWPARAM(IDC_ZAVU_CONTEXT_MENUS, CBN_SELCHANGE),
                     reinterpret_cast<LPARAM>(menus.m_hWnd));
    user::Pump();
    EXPECT_FALSE(Active());
    Close();
    EXPECT_EQ(itemsWhenUsed(), usual - 1);

    Open();
    CPropertyPage& again = Page(u"Menu");
    ASSERT_TRUE(Choose<CComboBox>(again, IDC_ZAVU_CONTEXT_MENUS, u"Text"));
    Answer(IDYES);
    Click(again, IDC_ZAVU_CONTEXT_RESET);
    // The user may also close it like any window.
    ASSERT_TRUE(Active());
    Active()->SendMessage(WM_CLOSE);
    user::Pump();
    // Closing the popup directly has to bring the page back to row 0 as well, with nothing left to
    // reset.
    EXPECT_EQ(Control<CComboBox>(again, IDC_ZAVU_CONTEXT_MENUS).GetCurSel(), 0);
    EXPECT_FALSE(again.GetDlgItem(IDC_ZAVU_CONTEXT_RESET)->IsWindowEnabled());
    Close();
    EXPECT_EQ(itemsWhenUsed(), usual);
}

TEST_F(SheetTest, HelpIsAboutThePageThatShows) {
    std::vector<int> pages;
    frame.onMessage = [&pages](UINT message, WPARAM page) {
        // The index of the page that shows arrives as wParam, for the Help button as well as for
        // F1.
        if (message == DOVAVUDAVE_CUSTOMIZEHELP) {
            pages.push_back(static_cast<int>(page));
        }
    };
    CZavuToolbarCustomize& sheet = Open();
    sheet.SetActivePage(2);
    user::Click(::GetDlgItem(sheet, IDHELP));
    sheet.SetActivePage(1);
    sheet.SetActiveWindow();
    user::Keys({VK_F1});
    EXPECT_EQ(pages, (std::vector{2, 1}));
}

TEST_F(SheetTest, ItsDialogsAreMirroredWholeInAMirroredProgram) {
    frame.ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    Open();
    bool isMirrored = false;
    InNextDialog([&](HWND dialog) {
        // Asks the field inside the dialog and not the dialog itself, since the controls have to
        // carry the style too.
        isMirrored = ::GetWindowLong(::GetDlgItem(dialog, IDC_ZAVU_TOOLBAR_NAME), GWL_EXSTYLE) & WS_EX_LAYOUTRTL;
        ::PostMessage(dialog, WM_COMMAND, IDCANCEL, 0);
    });
    Click(Page(u"Toolbars"), IDC_ZAVU_TOOLBAR_NEW);
    EXPECT_TRUE(isMirrored);
    Close();
}

/// The sheet over a frame with documents.
class DocumentsSheetTest : public FrameTest<CZavuMDIFrameWnd> {
protected:
    // Opens up the protected static helpers of SheetTest for a fixture with another frame; no
    // object of it is made.
    struct Sheet : SheetTest {
        using SheetTest::Click;
        using SheetTest::Close;
    };
};

TEST_F(DocumentsSheetTest, AMenuThatIsResetStaysOnTheBar) {
    CZavuMenuBar menuBar;
    menuBar.Create(&frame);
    auto* const letters = new CMultiDocTemplate(IDR_OTHER, nullptr, nullptr, nullptr);
    app.AddDocTemplate(letters);  // which owns it
    ASSERT_TRUE((new CZavuToolbarCustomize(&frame, TRUE))->Create());
    CPropertyPage& page = Page(u"Menu");
    auto& menus = *static_cast<CComboBox*>(page.GetDlgItem(IDC_ZAVU_MENUS));
    menus.SetCurSel(0);
    page.SendMessage(WM_COMMAND, MAKEWPARAM(IDC_ZAVU_MENUS, CBN_SELCHANGE), reinterpret_cast<LPARAM>(menus.m_hWnd));
    EXPECT_EQ(menuBar.GetButtonText(0), u"&Other");
    Answer(IDYES);
    Sheet::Click(page, IDC_ZAVU_MENU_RESET);
    EXPECT_EQ(menuBar.GetButtonText(0), u"&Other");
    EXPECT_EQ(menuBar.hMenu, letters->m_hMenuShared);
    // What resets the bar from outside shows on the page.
    menuBar.RestoreOriginalState();
    // The last row is the default menu, to which the page has to follow the bar.
    EXPECT_EQ(menus.GetCurSel(), menus.GetCount() - 1);
    EXPECT_EQ(menuBar.GetButtonText(0), u"&File");
    Sheet::Close();
    EXPECT_EQ(menuBar.GetButtonText(0), u"&File");
}

TEST_F(SheetTest, AMenuThatCannotBeLoadedStays) {
    Open();
    CPropertyPage& page = Page(u"Menu");
    // A change by the user that must survive the failed reset, so &Edit stays first.
    menuBar.RemoveButton(0);
    const HMENU former = menuBar.hMenu;
    // No menu can be loaded for this id. The reset must find that out before it destroys the old
    // menu, or the bar would be left with a dead handle.
    menuBar.SetDefaultMenuResId(9999);
    Answer(IDYES);
    Click(page, IDC_ZAVU_MENU_RESET);
    EXPECT_TRUE(::IsMenu(former));
    EXPECT_EQ(menuBar.hMenu, former);
    EXPECT_EQ(menuBar.GetButtonText(0), u"&Edit");

    menuBar.SetDefaultMenuResId(IDR_MAIN);
    Answer(IDYES);
    Click(page, IDC_ZAVU_MENU_RESET);
    EXPECT_FALSE(::IsMenu(former));
    EXPECT_EQ(menuBar.GetButtonText(0), u"&File");
    Close();
    // The default handle has to be renewed along with the bar's, as the old menu no longer exists.
    EXPECT_EQ(menuBar.hMenu, menuBar.hDefaultMenu);
    EXPECT_EQ(menuBar.GetButtonText(0), u"&File");
}

}  // namespace
