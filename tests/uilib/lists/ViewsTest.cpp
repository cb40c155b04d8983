/*
 * Checks an edit list, a report list with its header, a tree and a menu button by sending them
 * input and looking at callbacks, states and drawn pixels. Small subclasses make the results
 * readable: one writes down its callbacks as text, others give fixed colours or a simple order of
 * rows. Each test creates its controls on a host that outlives them. The visual manager class is
 * set globally, so a test that changes it sets it back to null before it ends.
 */
#include <gmock/gmock.h>

#include "platform/base/text/HostText.h"
#include "tests/hands/Keyboard.h"
#include "tests/hands/User.h"
#include "tests/uilib/lists/ListsHost.h"
#include "uilib/controls/buttons/MenuButton.h"
#include "uilib/controls/lists/EditListBox.h"
#include "uilib/controls/lists/TreeCtrl.h"

namespace {

using testing::ElementsAre;

constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;
// The width is also the row length in the pixel indexes below: 190 * 300 + 50 is the point at x
// 50, y 190. Another width would shift them all.
const CRect kPlace(0, 0, 300, 200);

// Writes each callback down as its kind and row, such as "down 1", so that a test can compare the
// whole sequence. It also reaches the protected editor.
class Names : public CZavuEditListBox {
public:
    // The call is noted before the answer is given, so a refused removal shows up as well.
    BOOL OnBeforeRemoveItem(int index) override { return Note("remove", index), mayRemove; }
    void OnAfterAddItem(int index) override { Note("add", index); }
    void OnAfterRenameItem(int index) override { Note("rename", index); }
    void OnAfterMoveItemUp(int index) override { Note("up", index); }
    void OnAfterMoveItemDown(int index) override { Note("down", index); }
    void OnBrowse() override { Note("browse", GetSelItem()); }

    std::string Texts() const {
        std::string all;
        for (int row = 0; row < GetCount(); ++row) {
            // A star follows the selected row: "b a* " means that a, in row 1, is selected.
            all += ToUtf8(GetItemText(row).View()) + (row == GetSelItem() ? "* " : " ");
        }
        return all;
    }
    // Only fills the editor; the row changes when a key or a click ends the editing.
    void Type(LPCTSTR text) { m_editor.SetWindowText(text); }
    void ClickOnBrowse() {
        // Set before the editing starts, so that the editor opens with its button.
        m_bEditorBrowse = TRUE;
        EditItem(0);
        CRect client;
        m_editor.GetClientRect(&client);
        // The button lies outside the editor's client area, hence a point 5 pixels past the right
        // edge.
        user::Click(m_editor, CPoint(client.right + 5, client.CenterPoint().y));
    }

    std::vector<std::string> calls;
    BOOL mayRemove = TRUE;

private:
    void Note(const std::string& what, int index) { calls.push_back(what + ' ' + std::to_string(index)); }
};

class EditList : public testing::Test {
protected:
    // Leaves two rows, a with data 1 and b with data 2, the first one selected. Adding them from
    // code calls none of the noted callbacks, so `calls` is still empty when a test begins.
    EditList() {
        names.Create(u"Names", kChild, kPlace, &host, 1);
        names.CreateStandardButtons();
        names.AddItem(u"a", 1);
        names.AddItem(u"b", 2);
        names.SetFocus();
    }

    ListsHost host;
    Names names;
};

TEST_F(EditList, KeysAddMoveAndRemove) {
    // The first row cannot go further up, so this does nothing and is not noted. Alt+Down then
    // takes a to row 1, together with its data.
    user::Keys({VK_MENU, VK_UP});
    user::Keys({VK_MENU, VK_DOWN});
    EXPECT_EQ(names.Texts(), "b a* ");
    EXPECT_EQ(names.GetItemData(1), 1U);
    user::Keys({VK_INSERT});
    // The New button is off while a new row is being written, and on again after Return.
    EXPECT_FALSE(names.GetDlgItem(2)->IsWindowEnabled());
    names.Type(u"c");
    user::Keys({VK_RETURN});
    EXPECT_TRUE(names.GetDlgItem(2)->IsWindowEnabled());
    // Nothing is typed here, so Return adds as little as Escape, and no second "add" is noted.
    for (const int end : {VK_ESCAPE, VK_RETURN}) {
        user::Keys({VK_INSERT});
        user::Keys({end});
    }
    EXPECT_EQ(names.Texts(), "b a c* ");
    // The first removal is refused and the row stays; the second, by the Delete button, succeeds.
    // Both ask first, hence "remove 2" twice. The selection then falls back to a.
    names.mayRemove = FALSE;
    user::Keys({VK_DELETE});
    names.mayRemove = TRUE;
    user::Click(*names.GetDlgItem(3), CPoint(5, 5));
    EXPECT_EQ(names.Texts(), "b a* ");
    EXPECT_THAT(names.calls, ElementsAre("down 1", "add 2", "remove 2", "remove 2"));
}

TEST_F(EditList, ATypedTextGoesToItsOwnRowWhateverIsSelected) {
    // Row 1 is edited while row 0 stays selected; the text has to land in row 1 and the star has
    // to stay at a.
    ASSERT_TRUE(names.EditItem(1));
    names.Type(u"B");
    user::Keys({VK_RETURN});
    EXPECT_EQ(names.Texts(), "a* B ");
    EXPECT_THAT(names.calls, ElementsAre("rename 1"));
    EXPECT_TRUE(names.RemoveItem(1));
    // Only row 0 is left by now, so the index is out of range.
    EXPECT_FALSE(names.RemoveItem(1));

    // Without a window the getters answer -1 and an empty text.
    const Names windowless;
    EXPECT_TRUE(windowless.GetCount() == -1 && windowless.GetSelItem() == -1 && windowless.GetItemText(0).IsEmpty());
}

TEST_F(EditList, ASecondClickOnALabelEditsItAndADragDoesNot) {
    // Tells whether the focus has left the list, which it does when the editor opens.
    const auto click = [this](CPoint from, CPoint to) {
        CWnd& list = *CWnd::FromHandle(names.GetListHwnd());
        user::Press(list, from);
        user::Release(list, to);
        return CWnd::GetFocus() != &list;
    };
    const CPoint first(20, 8);
    // Row 0 is already selected, so only the 60 pixels between press and release keep this from
    // being an edit.
    EXPECT_FALSE(click(first, first + CSize(60, 0)));

    CWnd& list = *CWnd::FromHandle(names.GetListHwnd());
    user::Press(list, first);
    user::Mouse(list, first, desktop::MouseButton::Right, true);
    user::Release(list, first);
    ASSERT_EQ(CWnd::GetFocus(), &list) << "the other button calls the click off";
    // Let go here, so that the next click starts with no button held.
    user::Mouse(list, first, desktop::MouseButton::Right, false);

    EXPECT_TRUE(click(first, first));
    names.Type(u"A");
    user::Keys({VK_RETURN});
    EXPECT_EQ(names.Texts(), "A* b ");
    // y 26 falls on the second row, which was not selected yet. The first click there only selects
    // it.
    EXPECT_FALSE(click(CPoint(20, 26), CPoint(20, 26)));
    EXPECT_EQ(names.Texts(), "A b* ");
}

TEST_F(EditList, TheEditorsButtonBrowsesAndGivesTheKeyboardBack) {
    names.ClickOnBrowse();
    // The editing ends after the browsing, and "rename 0" is noted although nothing was typed.
    EXPECT_THAT(names.calls, ElementsAre("browse 0", "rename 0"));
    EXPECT_EQ(::GetFocus(), names.GetListHwnd());
}

TEST_F(EditList, ItIsEnabledAndNamedAsAWhole) {
    names.EnableWindow(FALSE);
    EXPECT_FALSE(::IsWindowEnabled(names.GetListHwnd()) || names.GetDlgItem(2)->IsWindowEnabled());
    names.EnableWindow();
    EXPECT_TRUE(::IsWindowEnabled(names.GetListHwnd()) && names.GetDlgItem(2)->IsWindowEnabled());
    // The name is drawn in the control itself, so changing it has to change the pixels. The inner
    // list window takes the same text.
    const auto before = PixelsOf(names);
    names.SetWindowText(u"Other names");
    EXPECT_NE(PixelsOf(names), before);
    CString name;
    CWnd::FromHandle(names.GetListHwnd())->GetWindowText(name);
    EXPECT_EQ(name, u"Other names");
}

// A look with colours that are easy to find again among the drawn pixels. The dynamic creation
// macros are what let it be handed over as a runtime class.
class NightLook : public CZavuVisualManager {
    DECLARE_DYNCREATE(NightLook)

public:
    static constexpr COLORREF kHot = RGB(200, 1, 1);

private:
    COLORREF GetTreeControlFillColor(CZavuTreeCtrl*, BOOL selected, BOOL, BOOL) override {
        return selected ? RGB(9, 9, 90) : RGB(9, 9, 9);
    }
    COLORREF GetHeaderCtrlTextColor(CZavuHeaderState*, BOOL, BOOL highlighted) override {
        return highlighted ? kHot : CLR_NONE;
    }
};
IMPLEMENT_DYNCREATE(NightLook, CZavuVisualManager)

class Numbers : public CZavuListCtrl {
public:
    int CompareRows(LPARAM first, LPARAM second, int column) override {
        // The first column sorts by the number, the second by whether it is odd: 2 counts as 0,
        // while 1 and 3 both count as 1.
        return static_cast<int>(column == 0 ? first - second : first % 2 - second % 2);
    }
    COLORREF GetCellBkColor(int row, int column) override {
        // One cell gets a colour of its own, and the others keep what the base class gives them.
        return row == 0 && column == 1 ? RGB(1, 2, 3) : CZavuListCtrl::GetCellBkColor(row, column);
    }
};

TEST(ListCtrl, TitlesSortUpAndDownAndCellsHaveTheirColours) {
    ListsHost host;
    Numbers list;
    list.m_bTintSortedColumn = TRUE;
    list.Create(kChild | LVS_REPORT, kPlace, &host, 1);
    list.InsertColumn(0, u"Number", LVCFMT_LEFT, 100);
    list.InsertColumn(1, u"Odd", LVCFMT_LEFT, 100);
    for (const DWORD_PTR number : {2, 3, 1}) {
        list.SetItemData(list.InsertItem(list.GetItemCount(), u""), number);
    }
    CZavuHeaderCtrl& header = list.GetThemedHeader();
    // Clicks on the header at x and returns the item data of the three rows from top to bottom.
    const auto click = [&](int x) {
        user::Click(header, CPoint(x, 8));
        return std::vector{list.GetItemData(0), list.GetItemData(1), list.GetItemData(2)};
    };
    EXPECT_THAT(click(50), ElementsAre(1, 2, 3));
    const auto upwards = PixelsOf(header);
    EXPECT_THAT(click(50), ElementsAre(3, 2, 1));
    EXPECT_NE(PixelsOf(header), upwards);
    // 3 and 1 are equal here and keep the order of the previous sort, 3, 2, 1, so the result is 2,
    // 3, 1.
    EXPECT_THAT(click(150), ElementsAre(2, 3, 1));
    EXPECT_TRUE(header.GetSortState(0) == 0 && header.GetSortState(1) == 1);
    header.m_bMultiColumnSort = TRUE;
    // Downwards and in addition, so the second column keeps its arrow.
    list.SortByColumn(0, FALSE, TRUE);
    EXPECT_TRUE(header.GetSortState(0) == -1 && header.GetSortState(1) == 1);

    // Sent to the list, which has to pass it on to its header.
    list.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    EXPECT_TRUE(header.IsDrawnByLook());
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(NightLook));
    const auto isHot = [&header](int column) {
        const auto pixels = PixelsOf(header);
        // A highlighted title has red 200 and green 1, and 200 > 52. Grey never passes, as its red
        // and green are equal.
        const auto isReddish = [](COLORREF color) { return GetRValue(color) > 2 * GetGValue(color) + 50; };
        int count = 0;
        // The header is 300 pixels wide and each column 100, so this walks through one title's
        // block line by line.
        for (std::size_t row = 0; row < pixels.size() / 300; ++row) {
            const auto title = pixels.begin() + static_cast<int>(row) * 300 + column * 100;
            count += static_cast<int>(std::count_if(title, title + 100, isReddish));
        }
        return count > 0;
    };
    // Outside the list, on the host. Moving there has to take the highlight away again.
    const CPoint beside(350, 250);
    user::Mouse(host, beside);
    EXPECT_FALSE(isHot(0) || isHot(1));
    user::Mouse(header, CPoint(50, 8));
    EXPECT_TRUE(isHot(0) && !isHot(1));
    user::Mouse(header, CPoint(150, 8));
    EXPECT_TRUE(isHot(1) && !isHot(0));
    user::Mouse(host, beside);
    EXPECT_FALSE(isHot(0) || isHot(1));
    // Put back before the list is looked at, because the colours below are those without the look.
    CZavuVisualManager::SetManagerClass(nullptr);
    list.SendMessage(ROVA_ONSETCONTROLVMMODE, FALSE);
    EXPECT_FALSE(header.IsDrawnByLook());

    const auto pixels = PixelsOf(list);
    CRect cell;
    list.GetSubItemRect(0, 1, LVIR_BOUNDS, cell);
    EXPECT_EQ(pixels[static_cast<std::size_t>(cell.CenterPoint().y * 300 + 150)], RGB(1, 2, 3));
    // y 190 is below the three rows. Only the column sorted last is tinted there; the second stays
    // white although it still has an arrow.
    EXPECT_EQ(pixels[190 * 300 + 50], RGB(247, 247, 247));
    EXPECT_EQ(pixels[190 * 300 + 150], RGB(255, 255, 255));
}

TEST(ListCtrl, ASortedColumnStaysMarkedWhenOthersComeAndGo) {
    ListsHost host;
    Numbers list;
    list.m_bTintSortedColumn = TRUE;
    list.Create(kChild | LVS_REPORT, kPlace, &host, 1);
    const CZavuHeaderCtrl& header = list.GetThemedHeader();
    // Lists the tinted columns, judged by a pixel under the middle of each title below the rows,
    // and checks on the way that tint and arrow agree.
    const auto marked = [&] {
        std::vector<int> columns;
        for (int column = 0; column < header.GetItemCount(); ++column) {
            CRect title;
            header.GetItemRect(column, &title);
            const bool isTinted =
                PixelsOf(list)[static_cast<std::size_t>(190 * 300 + title.CenterPoint().x)] == RGB(247, 247, 247);
            EXPECT_EQ(isTinted, header.GetSortState(column) != 0) << column;
            if (isTinted) {
                columns.push_back(column);
            }
        }
        return columns;
    };
    list.InsertColumn(0, u"First", LVCFMT_LEFT, 80);
    list.InsertColumn(1, u"Second", LVCFMT_LEFT, 80);
    list.SortByColumn(1);
    EXPECT_THAT(marked(), ElementsAre(1));
    // The mark belongs to the column and not to its number: a new one before it moves it to 2, and
    // deleting the first moves it back to 1.
    list.InsertColumn(1, u"New", LVCFMT_LEFT, 80);
    EXPECT_THAT(marked(), ElementsAre(2));
    list.DeleteColumn(0);
    EXPECT_THAT(marked(), ElementsAre(1));
    // This is the sorted column itself, so no mark is left.
    list.DeleteColumn(1);
    EXPECT_THAT(marked(), ElementsAre());

    // A program may know what is sorted before it makes the columns.
    list.DeleteColumn(0);
    // No column exists at this moment. The choice has to wait for column 1, and inserting column 0
    // first must not push it on to 2.
    list.SortByColumn(1);
    for (const int column : {0, 1, 2}) {
        list.InsertColumn(column, u"Late", LVCFMT_LEFT, 80);
    }
    EXPECT_THAT(marked(), ElementsAre(1));
}

TEST(ListCtrl, TitlesThatComeLaterHaveTheListsLook) {
    ListsHost host;
    CZavuListCtrl list;
    // A list in this view has no titles yet. They appear after the switch to the report view and
    // have to pick up the look that was asked for before.
    list.Create(kChild | LVS_LIST, kPlace, &host, 1);
    list.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    list.ModifyStyle(LVS_TYPEMASK, LVS_REPORT);
    list.InsertColumn(0, u"Title", LVCFMT_LEFT, 100);
    ASSERT_TRUE(list.GetThemedHeader().m_hWnd);
    EXPECT_TRUE(list.GetThemedHeader().IsDrawnByLook());
}

TEST(TreeCtrl, FollowsTheLookOnlyWhileAskedTo) {
    ListsHost host;
    CZavuTreeCtrl tree;
    // The tree never gets the focus here, and without TVS_SHOWSELALWAYS its selected item would
    // not be shown as selected.
    tree.Create(kChild | TVS_SHOWSELALWAYS, kPlace, &host, 1);
    tree.SelectItem(tree.InsertItem(u"Item"));
    const auto plain = PixelsOf(tree);
    CZavuVisualManager::SetManagerClass(RUNTIME_CLASS(NightLook));
    tree.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    // The last pixel is in the lower right corner, far from the only item, so it shows the plain
    // fill.
    EXPECT_EQ(PixelsOf(tree).back(), RGB(9, 9, 9));
    EXPECT_THAT(PixelsOf(tree), testing::Contains(RGB(9, 9, 90)));
    tree.SendMessage(ROVA_ONSETCONTROLVMMODE, FALSE);
    // The look is still installed, but the tree no longer follows it and has to draw exactly as
    // before.
    EXPECT_EQ(PixelsOf(tree), plain);
    CZavuVisualManager::SetManagerClass(nullptr);
}

TEST(MenuButton, TellsAChoiceAsAClickAndMayBeEndedByIt) {
    ListsHost host;
    CMenu menu;
    menu.CreatePopupMenu();
    menu.AppendMenu(MF_STRING, 77, u"Choice");
    auto button = std::make_unique<CZavuMenuButton>();
    button->Create(u"Button", kChild, CRect(0, 0, 100, 24), &host, 1);
    button->m_hDropMenu = menu;
    button->m_bSplitButton = button->m_bKeepPressed = TRUE;
    std::vector<int> chosen;
    // Each command adds what the button holds as chosen at that moment: 77 for the menu item, 0
    // for a plain click.
    host.onCommand = [&] { chosen.push_back(button->m_nChosenCommand); };
    // Queued and not sent, because an open menu runs a message loop of its own and has to find the
    // keys there.
    const auto answer = [&](std::initializer_list<int> keys) {
        for (const int key : keys) {
            user::Queue(host, hands::KeyDown(key));
        }
    };
    // x 95 hits the arrow part of the split button. Escape closes the menu without a choice, so
    // nothing is added to `chosen`.
    user::QueueClick(*button, CPoint(95, 10));
    answer({VK_ESCAPE});
    user::Pump();
    button->SetFocus();
    // Return opens the menu, Down goes to its item and the second Return chooses it.
    answer({VK_RETURN, VK_DOWN, VK_RETURN});
    user::Pump();
    EXPECT_FALSE(button->IsPushed());
    // x 20 is in the main part, which clicks without opening the menu and adds the 0.
    user::Click(*button, CPoint(20, 10));
    EXPECT_THAT(chosen, ElementsAre(77, 0));

    button->m_bSplitButton = FALSE;
    IAccessible* object = nullptr;
    ASSERT_EQ(::AccessibleObjectFromWindow(*button, OBJID_CLIENT, &object), S_OK);
    _variant_t role;
    EXPECT_EQ(object->get_accRole(_variant_t(CHILDID_SELF), &role), S_OK);
    EXPECT_EQ(role.lVal, ROLE_SYSTEM_BUTTONMENU);
    // Returns before the menu has run, since the keys that answer it are queued only afterwards.
    EXPECT_EQ(object->accDoDefaultAction(_variant_t(CHILDID_SELF)), S_OK);
    object->Release();
    answer({VK_DOWN, VK_RETURN});
    user::Pump();
    EXPECT_THAT(chosen, ElementsAre(77, 0, 77));

    // The handler destroys the button in the middle of telling its choice, so the button must not
    // touch itself after that. It replaces the earlier handler, which reads the button.
    host.onCommand = [&] { button.reset(); };
    button->SetFocus();
    answer({VK_DOWN, VK_DOWN, VK_RETURN});
    user::Pump();
    EXPECT_FALSE(button);
}

TEST(MenuButton, TheSecondClickClosesItsMenu) {
    struct CountingButton : CZavuMenuButton {
        // Counts the openings and then shows the menu as usual.
        void ShowDropMenu() override {
            ++openings;
            CZavuMenuButton::ShowDropMenu();
        }
        int openings = 0;
    };
    ListsHost host;
    CMenu menu;
    menu.CreatePopupMenu();
    menu.AppendMenu(MF_STRING, 77, u"Choice");
    CountingButton button;
    button.Create(u"Button", kChild, CRect(0, 0, 100, 24), &host, 1);
    button.m_hDropMenu = menu;
    for (const BOOL isSplit : {FALSE, TRUE}) {
        button.m_bSplitButton = isSplit;
        // Counted anew for each kind of button.
        button.openings = 0;
        // The menu has a message loop of its own, which Escape ends in any case.
        user::QueueClick(button, CPoint(95, 10));
        // Arrives while the menu is open and may only close it. Opening it again would make the
        // count 2.
        user::QueueClick(button, CPoint(95, 10));
        user::Queue(host, hands::KeyDown(VK_ESCAPE));
        user::Pump();
        EXPECT_EQ(button.openings, 1);
    }
}

}  // namespace
