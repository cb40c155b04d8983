/*
 * Works the pages of the customize sheet with keys and clicks, and checks the managers, the bar
 * and the commands that reach the frame. The pages act at once, so many checks read a manager
 * while the sheet is still open. The managers exist before the sheet is opened, and the pages show
 * what they hold. Keys are tried on the frame with the sheet closed, so the keyboard tests go back
 * and forth between the two. One test needs no sheet and loads a mouse manager from a memory file.
 */
#include <fstream>

#include "platform/base/files/MemoryFile.h"
#include "platform/base/files/Path.h"
#include "platform/base/objects/Archive.h"
#include "tests/hands/Keyboard.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/uilib/customize/Sheet.h"
#include "uilib/controls/lists/EditListBox.h"
#include "uilib/customize/pages/MouseManager.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/toolbars/commands/KeyboardManager.h"
#include "uilib/toolbars/commands/UserToolsManager.h"

namespace {

// ---- keys ----

class KeyboardPageTest : public SheetTest {
protected:
    /// What the frame does at Ctrl+Shift+F5 and at Ctrl+N.
    Commands CommandsOfKeys() {
        // The sheet has to go first, so that the keys reach the frame. The result is in the order
        // of pressing: {ID_COPY, ID_NEW} means that both keys worked, an empty list that neither
        // did.
        Close();
        frame.commands.clear();
        user::Keys({VK_CONTROL, VK_SHIFT, VK_F5});
        user::Keys({VK_CONTROL, 'N'});
        return frame.commands;
    }
    // The category comes first, because the command is looked for in the list that belongs to it.
    // Tests call this again after closing the sheet instead of using the old reference.
    CPropertyPage& OpenAt(LPCTSTR category, LPCTSTR command) {
        Open();
        CPropertyPage& page = Page(u"Keyboard");
        EXPECT_TRUE(Choose<CComboBox>(page, IDC_ZAVU_CATEGORY, category));
        EXPECT_TRUE(Choose<CListBox>(page, IDC_ZAVU_KEY_COMMANDS, command));
        return page;
    }
    static CString TextOf(CWnd& page, int id) {
        CString text;
        page.GetDlgItemText(id, text);
        return text;
    }

    // Made before the test opens the sheet, and keeps the keys while the sheet is closed and
    // opened again.
    CZavuKeyboardManager manager;
};

TEST_F(KeyboardPageTest, ACommandGetsAKeyAndLosesItsLastOne) {
    CPropertyPage* page = &OpenAt(u"Edit", u"Copy");
    page->GetDlgItem(IDC_ZAVU_NEW_KEY)->SetFocus();
    user::Keys({VK_F9});  // only arms the edit
    EXPECT_EQ(TextOf(*page, IDC_ZAVU_NEW_KEY), u"");
    user::Keys({VK_SHIFT, VK_CONTROL, VK_F5});
    EXPECT_EQ(TextOf(*page, IDC_ZAVU_NEW_KEY), u"Ctrl+Shift+F5");
    EXPECT_EQ(TextOf(*page, IDC_ZAVU_KEY_OWNER), u"[Unassigned]");
    Click(*page, IDC_ZAVU_KEY_ASSIGN);
    EXPECT_EQ(Control<CListBox>(*page, IDC_ZAVU_CURRENT_KEYS).GetCount(), 1);
    EXPECT_EQ(CommandsOfKeys(), (Commands{ID_COPY, ID_NEW}));

    // The last key of Copy goes first, then that of New. With no key left, the frame must have no
    // accelerator table at all, rather than an empty one.
    for (const auto& [category, command, key] :
         {std::tuple(u"Edit", u"Copy", u"Ctrl+Shift+F5"), std::tuple(u"File", u"New", u"Ctrl+N")}) {
        page = &OpenAt(category, command);
        ASSERT_TRUE(Choose<CListBox>(*page, IDC_ZAVU_CURRENT_KEYS, key));
        Click(*page, IDC_ZAVU_KEY_REMOVE);
        EXPECT_EQ(Control<CListBox>(*page, IDC_ZAVU_CURRENT_KEYS).GetCount(), 0);
        Close();
    }
    EXPECT_EQ(frame.m_hAccelTable, nullptr);
    EXPECT_EQ(CommandsOfKeys(), Commands{});

    // The page is still there, and knows how it was.
    page = &OpenAt(u"File", u"New");
    Answer(IDYES);
    // Brings back the keys of the start: New has Ctrl+N again, and the Ctrl+Shift+F5 added for
    // Copy stays gone.
    Click(*page, IDC_ZAVU_KEY_RESET_ALL);
    EXPECT_EQ(Control<CListBox>(*page, IDC_ZAVU_CURRENT_KEYS).GetCount(), 1);
    EXPECT_EQ(CommandsOfKeys(), Commands{ID_NEW});
}

TEST_F(KeyboardPageTest, TheKeyIsTheOneThatWasPressedByTheNameOnIt) {
    CPropertyPage& page = OpenAt(u"Edit", u"Copy");
    user::Click(*page.GetDlgItem(IDC_ZAVU_NEW_KEY));
    const auto shown = [&page] { return TextOf(page, IDC_ZAVU_NEW_KEY); };
    {
        // Held until the end of the block, so that the next case starts without Shift and Alt.
        const user::HeldKey shift(VK_SHIFT);
        const user::HeldKey alt(VK_MENU);
        user::Keys({'K'});
        EXPECT_EQ(shown(), u"Shift+Alt+K");
    }
    {
        const user::HeldKey control(VK_CONTROL);
        user::Keys({'J'});
        user::Keys({'K'});
        EXPECT_EQ(shown(), u"Ctrl+K") << "the first was a slip";
    }
    user::Keys({VK_F8});
    EXPECT_EQ(shown(), u"F8");
    // From here on the names follow the German layout, where VK_OEM_1 is shown as a letter. In
    // Ctrl++ the second plus is the key itself.
    const hands::LayoutInUse german(hands::Layout::German);
    for (const auto& [key, name] :
         {std::pair(VK_OEM_1, u"Ctrl+Ö"), {VK_OEM_PLUS, u"Ctrl++"}, {VK_OEM_MINUS, u"Ctrl+-"}, {int{'Z'}, u"Ctrl+Z"}}) {
        user::Keys({VK_CONTROL, key});
        EXPECT_EQ(shown(), name);
    }
}

TEST_F(KeyboardPageTest, AKeyMovesToAnotherCommandIfTheProgramAllowsIt) {
    CPropertyPage& page = OpenAt(u"Edit", u"Cut");
    const auto type = [&page] {
        page.GetDlgItem(IDC_ZAVU_NEW_KEY)->SetFocus();
        // The click arms the edit, so that Ctrl+N is taken at once. With the focus alone the first
        // key would be swallowed, like F9 in the test above.
        user::Click(*page.GetDlgItem(IDC_ZAVU_NEW_KEY));
        user::Keys({VK_CONTROL, 'N'});
    };
    CZavuKeyboardManager::ReassignAllowed = FALSE;
    type();
    EXPECT_EQ(TextOf(page, IDC_ZAVU_KEY_OWNER), u"New");
    EXPECT_FALSE(page.GetDlgItem(IDC_ZAVU_KEY_ASSIGN)->IsWindowEnabled());
    // Sent past the disabled button: the handler has to refuse as well, and Cut still has no key.
    page.SendMessage(WM_COMMAND, IDC_ZAVU_KEY_ASSIGN);
    EXPECT_EQ(Control<CListBox>(page, IDC_ZAVU_CURRENT_KEYS).GetCount(), 0);
    CZavuKeyboardManager::ReassignAllowed = TRUE;
    // The typed key stays for the command that is chosen next.
    EXPECT_TRUE(Choose<CListBox>(page, IDC_ZAVU_KEY_COMMANDS, u"Copy"));
    // Choosing a command makes the page look at ReassignAllowed again, so the button comes to life
    // without new typing.
    EXPECT_TRUE(page.GetDlgItem(IDC_ZAVU_KEY_ASSIGN)->IsWindowEnabled());
    EXPECT_TRUE(Choose<CListBox>(page, IDC_ZAVU_KEY_COMMANDS, u"Cut"));
    type();
    Click(page, IDC_ZAVU_KEY_ASSIGN);
    // Ctrl+N has left New and belongs to Cut. Ctrl+Shift+F5 has no command here and adds nothing.
    EXPECT_EQ(CommandsOfKeys(), Commands{ID_CUT});
}

// ---- the options ----

TEST_F(SheetTest, OptionsActAtOnceAndTheSheetHidesWhatTheProgramLacks) {
    const CZavuScopedValue tips(CZavuToolBar::bShowTooltips, CZavuToolBar::bShowTooltips);
    // The flag accounts for the hidden large icons. The option for recently used commands is
    // missing because no basic command has been named yet; it shows in the second sheet, after
    // AddBasicCommand.
    Open(CZavuToolbarCustomize::kNoLargeIcons);
    CPropertyPage* page = &Page(u"Options");
    EXPECT_FALSE(page->GetDlgItem(IDC_ZAVU_LARGE_ICONS)->IsWindowVisible());
    EXPECT_FALSE(page->GetDlgItem(IDC_ZAVU_BAR_LOOK)->IsWindowVisible());
    EXPECT_FALSE(page->GetDlgItem(IDC_ZAVU_RECENTLY_USED)->IsWindowVisible());
    // Both values are worked out before the first click: the opposite of the present state, then
    // that state, so two clicks end where they began. The shortcut key option is enabled just
    // while tips are shown.
    for (const bool shown : {!CZavuToolBar::bShowTooltips, !!CZavuToolBar::bShowTooltips}) {
        Click(*page, IDC_ZAVU_SCREEN_TIPS);
        EXPECT_EQ(CZavuToolBar::bShowTooltips != FALSE, shown);
        EXPECT_EQ(page->GetDlgItem(IDC_ZAVU_SHORTCUT_KEYS)->IsWindowEnabled() != FALSE, shown);
    }
    Close();

    CZavuToolBar::AddBasicCommand(ID_NEW);
    CZavuToolBar::commandUsage.ClearCounts();
    CZavuToolBar::AddCommandUsage(ID_COPY);
    Open();
    page = &Page(u"Options");
    EXPECT_TRUE(page->GetDlgItem(IDC_ZAVU_RECENTLY_USED)->IsWindowVisible());
    const int usual = bar.GetButton(0)->rect.Height();
    // The first click makes the buttons of the open bar larger at once, and the second restores
    // their exact height.
    Click(*page, IDC_ZAVU_LARGE_ICONS);
    EXPECT_GT(bar.GetButton(0)->rect.Height(), usual);
    Click(*page, IDC_ZAVU_LARGE_ICONS);
    EXPECT_EQ(bar.GetButton(0)->rect.Height(), usual);
    for (const auto& [id, option] : {std::pair(IDC_ZAVU_SHORTCUT_KEYS, &CZavuToolBar::bShowShortcutKeys),
                                     {IDC_ZAVU_FULL_MENUS_DELAY, &CZavuMenuBar::bShowAllMenusDelay},
                                     {IDC_ZAVU_RECENTLY_USED, &CZavuMenuBar::bRecentlyUsedMenus}}) {
        const bool before = *option != FALSE;
        // Two clicks again, so that these static options leave the loop as they entered it.
        for (const bool expected : {!before, before}) {
            Click(*page, id);
            EXPECT_EQ(*option != FALSE, expected) << id;
        }
    }
    // No has to come first: it leaves the count of one for ID_COPY, which Yes then takes down to
    // zero.
    for (const auto& [answer, expected] : {std::pair(IDNO, 1u), std::pair(IDYES, 0u)}) {
        Answer(answer);
        Click(*page, IDC_ZAVU_RESET_USAGE);
        EXPECT_EQ(CZavuToolBar::commandUsage.GetCommandCount(ID_COPY), expected);
    }
    Close();
    // The list is static and outlives the fixture, so a basic command left in it would change what
    // later sheets show.
    CZavuToolBar::alwaysShownCommands.clear();
}

// ---- the mouse ----

TEST_F(SheetTest, AssociatingKeepsTheCommandThatAViewHas) {
    CZavuMouseManager views;
    views.RegisterView(u"Text", 7);
    views.SetDblClickCommand(7, ID_OPEN);
    Open();
    CPropertyPage& page = Page(u"Mouse");
    Click(page, IDC_ZAVU_ASSOCIATE);
    EXPECT_EQ(views.GetDblClickCommand(7), UINT{ID_OPEN});
    // Turning the double click off clears the command, and turning it on again does not bring it
    // back. The view stays at 0 until a command is chosen, which acts at once.
    Click(page, IDC_ZAVU_NO_DOUBLE_CLICK);
    EXPECT_EQ(views.GetDblClickCommand(7), 0U);
    Click(page, IDC_ZAVU_ASSOCIATE);
    EXPECT_EQ(views.GetDblClickCommand(7), 0U);
    ASSERT_TRUE(Choose<CListBox>(page, IDC_ZAVU_VIEW_COMMANDS, u"EditCopy"));
    EXPECT_EQ(views.GetDblClickCommand(7), UINT{ID_COPY});
    // An empty menu can be put on a bar, but does nothing at a double click.
    EXPECT_EQ(Control<CListBox>(page, IDC_ZAVU_VIEW_COMMANDS).FindStringExact(-1, u"New Menu"), LB_ERR);
    Close();
}

// Stores 11 for view 1 and then changes it to 21, so that after a load 21 means nothing was taken
// over and 11 means the record was.
TEST(MouseManager, LoadsAWholeRecordOrNothing) {
    CZavuMouseManager views;
    views.SetDblClickCommand(1, 11);
    views.SetDblClickCommand(2, 12);
    CMemFile file;
    CArchive store(&file, CArchive::store);
    views.Serialize(store);
    // Closing flushes the archive's buffer, so the length taken below is that of the whole record.
    store.Close();
    views.SetDblClickCommand(1, 21);
    const auto load = [&views, &file] {
        file.SeekToBegin();
        CArchive archive(&file, CArchive::load);
        views.Serialize(archive);
    };
    const auto whole = file.GetLength();
    // One byte short, the record fails at its end, when earlier entries may have been read
    // already. None of them may have reached the manager by then.
    file.SetLength(whole - 1);
    EXPECT_THROW(load(), CArchiveException);
    EXPECT_EQ(views.GetDblClickCommand(1), 21U);
    file.SetLength(whole);
    load();
    EXPECT_EQ(views.GetDblClickCommand(1), 11U);
}

// ---- tools ----

class CountingTool : public CZavuUserTool {
    // The manager makes its tools from a runtime class, which needs this macro and its partner
    // below.
    DECLARE_DYNCREATE(CountingTool)

public:
    HICON FindIcon() override {
        ++searches;
        return nullptr;
    }
    // Static, because the manager creates the tools and the test has no object of its own to ask.
    // The count runs on between tests, so it is set to zero before use.
    static inline int searches = 0;
};
IMPLEMENT_DYNCREATE(CountingTool, CZavuUserTool)

TEST_F(SheetTest, ToolsAreAddedEditedAndOrdered) {
    // The numbers 501 and 502 leave room for two tools, which is why a third is refused further
    // down.
    CZavuUserToolsManager manager(500, 501, 502, RUNTIME_CLASS(CountingTool));
    CountingTool::searches = 0;
    Open();
    CPropertyPage& page = Page(u"Tools");
    auto& list = Control<CZavuEditListBox>(page, IDC_ZAVU_TOOL_LIST);
    EXPECT_FALSE(page.GetDlgItem(IDC_ZAVU_TOOL_COMMAND)->IsWindowEnabled());
    // Creating an item puts the focus in the edit for its name, so the text goes to the focused
    // window, and Return confirms it.
    const auto add = [&list](LPCTSTR name) {
        list.CreateNewItem();
        ::SetWindowText(::GetFocus(), name);
        user::Keys({VK_RETURN});
    };
    add(u"First");
    add(u"Second");
    ASSERT_EQ(manager.GetTools().size(), 2U);
    EXPECT_EQ(manager.GetTools()[1]->m_strLabel, u"Second");

    CWnd& command = *page.GetDlgItem(IDC_ZAVU_TOOL_COMMAND);
    command.SetFocus();
    // Typing must not search for an icon at each letter. Leaving the field does it, once, and by
    // then the command is stored.
    user::Type(u"edit");
    EXPECT_EQ(CountingTool::searches, 0);
    page.GetDlgItem(IDC_ZAVU_TOOL_ARGUMENTS)->SetFocus();
    EXPECT_EQ(CountingTool::searches, 1);
    EXPECT_EQ(manager.GetTools()[1]->GetCommand(), u"edit");

    // Button 2 moves the chosen tool up, and button 1, used below, deletes it.
    list.OnClickButton(2);
    EXPECT_EQ(manager.GetTools()[0]->m_strLabel, u"Second");
    // The refusal of a third tool shows a message that waits for an answer, so this is arranged
    // beforehand.
    Answer(IDOK);
    add(u"Third");
    EXPECT_EQ(list.GetCount(), 2);
    list.SelectItem(0);
    list.OnClickButton(1);
    ASSERT_EQ(manager.GetTools().size(), 1U);
    EXPECT_EQ(manager.GetTools()[0]->m_strLabel, u"First");
    // With a text in the field, deleting the last tool has to empty it as well as disable it.
    command.SetWindowText(u"edit");
    list.OnClickButton(1);
    EXPECT_FALSE(command.IsWindowEnabled());
    EXPECT_EQ(command.GetWindowTextLength(), 0);
    list.CreateNewItem();
    user::Keys({VK_ESCAPE});
    EXPECT_FALSE(command.IsWindowEnabled());
    // The sheet closes while a new item without a name is still being typed.
    list.CreateNewItem();
    Close();
}

TEST_F(SheetTest, OtherPagesListTheToolsAsTheyAreNow) {
    const CZavuKeyboardManager keys;
    CZavuMouseManager views;
    CZavuUserToolsManager manager(500, 501, 505);
    // The ampersand marks an access key, and the lists show the name without it.
    for (const LPCTSTR name : {u"&Clock", u"Editor"}) {
        manager.CreateNewTool()->m_strLabel = name;
    }
    Open().AddUserToolCommands(u"Tools");
    const auto isListed = [](CWnd& page, int list, LPCTSTR tool) {
        return Control<CListBox>(page, list).FindStringExact(-1, tool) >= 0;
    };
    EXPECT_TRUE(Choose<CListBox>(Page(u"Commands"), IDC_ZAVU_CATEGORY, u"All Commands"));
    EXPECT_TRUE(isListed(Page(u"Commands"), IDC_ZAVU_COMMANDS, u"Clock"));
    EXPECT_TRUE(Choose<CComboBox>(Page(u"Keyboard"), IDC_ZAVU_CATEGORY, u"All Commands"));
    EXPECT_TRUE(isListed(Page(u"Keyboard"), IDC_ZAVU_KEY_COMMANDS, u"Clock"));
    // Chosen here and read again near the end: refilling the list must keep the choice.
    EXPECT_TRUE(Choose<CListBox>(Page(u"Keyboard"), IDC_ZAVU_KEY_COMMANDS, u"EditCopy"));
    EXPECT_TRUE(isListed(Page(u"Mouse"), IDC_ZAVU_VIEW_COMMANDS, u"Clock"));

    auto& tools = Control<CZavuEditListBox>(Page(u"Tools"), IDC_ZAVU_TOOL_LIST);
    // Deleting the item at 0 twice empties the list, because the second one moves up.
    for (int left = 2; left > 0; --left) {
        tools.SelectItem(0);
        tools.OnClickButton(1);
    }
    // The first gets the clock's number. Turning to another page ends the typing of the last name.
    for (const auto& [name, key] : {std::pair(u"&Painter", VK_RETURN), {u"Player", VK_RETURN}, {u"Reader", VK_NEXT}}) {
        tools.CreateNewItem();
        ::SetWindowText(::GetFocus(), name);
        // Ctrl is held with Return too, which still confirms the name. With VK_NEXT it turns the
        // page.
        user::Keys({VK_CONTROL, key});
    }
    // Painter has the number that Clock had, so a list that trusted the number would go on showing
    // the old name. Hence both the absence of the old names and the presence of the new ones are
    // checked.
    for (const auto& [title, list] : {std::pair(u"Commands", IDC_ZAVU_COMMANDS),
                                      {u"Keyboard", IDC_ZAVU_KEY_COMMANDS},
                                      {u"Mouse", IDC_ZAVU_VIEW_COMMANDS}}) {
        CPropertyPage& page = Page(title);
        EXPECT_FALSE(isListed(page, list, u"Clock") || isListed(page, list, u"Editor"));
        EXPECT_TRUE(isListed(page, list, u"Painter") && isListed(page, list, u"Reader"));
    }
    CString chosen;
    auto& commands = Control<CListBox>(Page(u"Keyboard"), IDC_ZAVU_KEY_COMMANDS);
    commands.GetText(commands.GetCurSel(), chosen);
    EXPECT_EQ(chosen, u"EditCopy");

    // A name that is being typed is kept when the sheet closes, though the lists have gone.
    Page(u"Tools");
    tools.CreateNewItem();
    ::SetWindowText(::GetFocus(), u"Late");
    Close();
    // Painter, Player, Reader and Late.
    EXPECT_EQ(manager.GetTools().size(), 4U);
}

TEST_F(SheetTest, AToolIsRenamedAndItsFieldsAreFilledByDialogAndMenus) {
    CZavuUserToolsManager manager(500, 501, 505);
    manager.m_nArgumentsMenuId = manager.m_nInitialDirectoryMenuId = IDR_MAIN;
    for (const LPCTSTR name : {u"First", u"Second"}) {
        manager.CreateNewTool()->m_strLabel = name;
    }
    // Refers to the tool itself and not to its place. The manager holds pointers, so this stays
    // good when the order changes, which the check after the move relies on.
    const CZavuUserTool& first = *manager.GetTools()[0];
    Open();
    CPropertyPage& page = Page(u"Tools");
    auto& list = Control<CZavuEditListBox>(page, IDC_ZAVU_TOOL_LIST);
    list.SelectItem(0);
    list.EditItem(0);
    ::SetWindowText(::GetFocus(), u"Editor");
    user::Keys({VK_RETURN});
    EXPECT_EQ(first.m_strLabel, u"Editor");
    // Button 3 moves the chosen tool down, from place 0 to 1.
    list.OnClickButton(3);
    EXPECT_EQ(manager.GetTools()[1].get(), &first);

    const support::TemporaryFolder folder;
    const CString program = FromHostPath((folder / "editor").string());
    // The stream is a temporary, so the file is written and closed before the browser is asked for
    // it.
    std::ofstream(folder / "editor") << "#";
    InNextDialog([&program](HWND browser) {
        constexpr int kFileName = 109;
        ::SetDlgItemText(browser, kFileName, program);
        ::PostMessage(browser, WM_COMMAND, IDOK, 0);
    });
    Click(page, IDC_ZAVU_TOOL_BROWSE);
    EXPECT_EQ(first.GetCommand(), program);

    // The pointers lead into the tool, so the loop checks the stored text and not what the control
    // shows.
    for (const auto& [menu, text] : {std::pair(IDC_ZAVU_TOOL_ARGUMENTS_MENU, &first.m_strArguments),
                                     {IDC_ZAVU_TOOL_DIRECTORY_MENU, &first.m_strInitialDirectory}}) {
        page.GetDlgItem(menu)->SetFocus();
        for (const int key : {VK_DOWN, VK_DOWN, VK_RETURN}) {
            for (const bool pressed : {true, false}) {
                // Queued before pumping, because an open menu runs a message loop of its own and
                // the keys have to be waiting for it. Press and release follow one another for
                // each key.
                user::Queue(page, hands::Key(key, pressed));
            }
        }
        user::Pump();
        EXPECT_EQ(text->Left(13), u"Begins a file") << "what the item stands for";
    }
    Close();
}

}  // namespace
