/*
 * Looks at controls as a screen reader does, through IAccessible, and checks that acting on a
 * child has the effect of a user's own action. A test makes a control, fills it by messages,
 * fetches its object with ObjectOf and then asks for names, states and places by child number.
 * Effects are checked on both sides: in the answers of the object and in the commands, notices or
 * state of the control. Make puts the newest window into control, so an object of an earlier one
 * has to be fetched before the next Make.
 */
#include <memory>

#include "platform/controls/boxes/ComboBoxMessages.h"
#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/ranges/TrackBarMessages.h"
#include "platform/controls/simple/StaticMessages.h"
#include "platform/controls/simple/TabMessages.h"
#include "platform/controls/views/ListViewMessages.h"
#include "platform/controls/views/TreeMessages.h"
#include "platform/windows/accessibility/Accessible.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

// COM objects are given back by Release, never by delete. A Reference takes over a count that the
// caller already owns and adds none.
struct Releaser {
    void operator()(IAccessible* object) const { object->Release(); }
};
using Reference = std::unique_ptr<IAccessible, Releaser>;

// Children count from 1, while 0 (CHILDID_SELF) means the object itself. Row 0 of a list is
// therefore Number(1).
VARIANT Number(LONG number) {
    VARIANT child;
    child.vt = VT_I4;
    child.lVal = number;
    return child;
}

class AccessibleItemsTest : public ControlTest {
protected:
    // The pointer starts as null, so a window that yields no object gives an empty Reference.
    static Reference ObjectOf(HWND window) {
        IAccessible* object = nullptr;
        ::AccessibleObjectFromWindow(window, OBJID_CLIENT, &object);
        return Reference(object);
    }
    // A call that fails or finds no name leaves the text null, which is returned as an empty
    // string. The caller owns the BSTR and has to free it.
    static std::u16string NameOf(IAccessible& object, LONG child) {
        BSTR text = nullptr;
        object.get_accName(Number(child), &text);
        const std::u16string name = text ? text : u"";
        ::SysFreeString(text);
        return name;
    }
    static LONG StateOf(IAccessible& object, LONG child) {
        VARIANT state;
        object.get_accState(Number(child), &state);
        return state.lVal;
    }
};

TEST_F(AccessibleItemsTest, RowsOfAListBox) {
    Make(u"ListBox", LBS_NOTIFY);
    SendText(LB_ADDSTRING, 0, u"one");
    SendText(LB_ADDSTRING, 0, u"two");
    const Reference list = ObjectOf(control);
    LONG count = 0;
    list->get_accChildCount(&count);
    EXPECT_EQ(count, 2);
    EXPECT_EQ(NameOf(*list, 2), u"two");
    EXPECT_FALSE(StateOf(*list, 2) & STATE_SYSTEM_SELECTED);
    // The default action of a row selects it and tells the parent, just as a click would, so
    // exactly one LBN_SELCHANGE is expected. A child number past the last row is refused below.
    EXPECT_EQ(list->accDoDefaultAction(Number(2)), S_OK);
    EXPECT_TRUE(StateOf(*list, 2) & STATE_SYSTEM_SELECTED);
    EXPECT_EQ(commands, std::vector<int>{LBN_SELCHANGE});
    EXPECT_NE(list->accDoDefaultAction(Number(3)), S_OK);
    // The answers of a list that is gone are harmless.
    ::DestroyWindow(control);
    EXPECT_EQ(NameOf(*list, 2), u"");
}

TEST_F(AccessibleItemsTest, CellsOfAListView) {
    Make(WC_LISTVIEW, LVS_REPORT);
    LVCOLUMN column{};
    column.mask = LVCF_WIDTH;
    column.cx = 50;
    // Both columns are 50 wide, so the second cell begins at 50; the check of the location relies
    // on this.
    for (const WPARAM index : {0, 1}) {
        Send(LVM_INSERTCOLUMN, index, reinterpret_cast<LPARAM>(&column));
    }
    std::u16string texts[] = {u"first", u"second"};
    LVITEM item{};
    item.mask = LVIF_TEXT;
    item.pszText = texts[0].data();
    Send(LVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item));
    // The same structure now names column 1 of row 0; a report takes the texts of further columns
    // separately, after the row exists.
    item.iSubItem = 1;
    item.pszText = texts[1].data();
    Send(LVM_SETITEMTEXT, 0, reinterpret_cast<LPARAM>(&item));

    const Reference list = ObjectOf(control);
    EXPECT_EQ(NameOf(*list, 1), u"first");
    IDispatch* dispatch = nullptr;
    // A row is an object too, with its cells as children 1 and 2, while the list itself knows only
    // whole rows.
    ASSERT_EQ(list->get_accChild(Number(1), &dispatch), S_OK);
    // The cast points to the same object and adds no count, so the Reference releases the one that
    // get_accChild handed out; dispatch must not be released as well.
    const Reference row(dynamic_cast<IAccessible*>(dispatch));
    EXPECT_EQ(NameOf(*row, CHILDID_SELF), u"first");
    EXPECT_EQ(NameOf(*row, 2), u"second");
    LONG left = 0;
    LONG top = 0;
    LONG width = 0;
    LONG height = 0;
    row->accLocation(&left, &top, &width, &height, Number(2));
    EXPECT_EQ(left, 50);
    EXPECT_EQ(width, 50);
    ::SetFocus(control);
    // The list already has the keyboard focus here, so the call moves it among the rows, and the
    // list then reports child 1 as focused.
    EXPECT_EQ(row->accSelect(SELFLAG_TAKEFOCUS, Number(CHILDID_SELF)), S_OK);
    VARIANT focused;
    list->get_accFocus(&focused);
    EXPECT_EQ(focused.lVal, 1);
}

TEST_F(AccessibleItemsTest, ComboBoxOpensByItsAction) {
    Make(u"ComboBox", CBS_DROPDOWNLIST, 200);
    SendText(CB_ADDSTRING, 0, u"one");
    const Reference box = ObjectOf(control);
    EXPECT_TRUE(StateOf(*box, CHILDID_SELF) & STATE_SYSTEM_COLLAPSED);
    box->accDoDefaultAction(Number(CHILDID_SELF));
    EXPECT_TRUE(StateOf(*box, CHILDID_SELF) & STATE_SYSTEM_EXPANDED);
    COMBOBOXINFO parts{};
    Send(CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(&parts));
    // The dropped list is a window of its own with its own object. Acting on its first row chooses
    // the entry and closes the list, as a click does.
    ObjectOf(parts.hwndList)->accDoDefaultAction(Number(1));
    EXPECT_FALSE(Send(CB_GETDROPPEDSTATE));
    EXPECT_EQ(Text(control), u"one");
}

TEST_F(AccessibleItemsTest, TheFieldOfAComboBoxHasTheNameOfTheBox) {
    Make(u"Static", 0, 20, u"&Country");
    // The box is made right after the Static and takes its name from there, without the mnemonic's
    // ampersand. The edit field inside has no label beside it and must answer with the name of the
    // box.
    Make(u"ComboBox", CBS_DROPDOWN, 200);
    COMBOBOXINFO parts{};
    Send(CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(&parts));
    for (const HWND window : {control, parts.hwndItem}) {
        EXPECT_EQ(NameOf(*ObjectOf(window), CHILDID_SELF), u"Country");
    }
}

TEST_F(AccessibleItemsTest, ATextWithoutMnemonicIsReadWithItsAmpersands) {
    // With SS_NOPREFIX an ampersand is plain text: both stay in the name, and no shortcut is
    // derived from the one before D.
    Make(u"Static", SS_NOPREFIX, 20, u"R&D && more");
    EXPECT_EQ(NameOf(*ObjectOf(control), CHILDID_SELF), u"R&D && more");
    BSTR key = nullptr;
    EXPECT_EQ(ObjectOf(control)->get_accKeyboardShortcut(Number(CHILDID_SELF), &key), S_FALSE);
    // Nor does what somebody has typed lead anywhere.
    Make(u"Button", 0);
    // The Button stands between the Static and this field, so the earlier text is not directly
    // before it.
    Make(u"Edit", 0, 20, u"R&D");
    EXPECT_EQ(ObjectOf(control)->get_accKeyboardShortcut(Number(CHILDID_SELF), &key), S_FALSE);
}

TEST_F(AccessibleItemsTest, RowsOfATreeExpandAndCheck) {
    Make(WC_TREEVIEW, TVS_HASBUTTONS | TVS_LINESATROOT | TVS_CHECKBOXES);
    std::u16string texts[] = {u"outer", u"inner"};
    TVINSERTSTRUCT item{};
    item.item.mask = TVIF_TEXT;
    for (std::u16string& text : texts) {
        item.item.pszText = text.data();
        // Each new item becomes the parent of the next: the first goes to the root, as hParent is
        // still null, and "inner" goes below "outer".
        item.hParent = reinterpret_cast<HTREEITEM>(Send(TVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item)));
    }
    const Reference tree = ObjectOf(control);
    EXPECT_TRUE(StateOf(*tree, 1) & STATE_SYSTEM_COLLAPSED);
    IDispatch* dispatch = nullptr;
    ASSERT_EQ(tree->get_accChild(Number(1), &dispatch), S_OK);
    const Reference row(dynamic_cast<IAccessible*>(dispatch));
    // The action of a row with children opens it. Only then is "inner" a visible row and child 2
    // of the tree.
    EXPECT_EQ(row->accDoDefaultAction(Number(CHILDID_SELF)), S_OK);
    EXPECT_TRUE(StateOf(*tree, 1) & STATE_SYSTEM_EXPANDED);
    EXPECT_EQ(NameOf(*tree, 2), u"inner");
    // The parent may show what an item stands for.
    notices.clear();
    // A row without children cannot open, so the action selects it and sends the notice of the
    // Enter key.
    EXPECT_EQ(tree->accDoDefaultAction(Number(2)), S_OK);
    EXPECT_TRUE(StateOf(*tree, 2) & STATE_SYSTEM_SELECTED);
    EXPECT_EQ(notices.back(), NM_RETURN);
    notices.clear();
    // Child 1 of the row is its check box. It is switched as if by a key, so the parent gets
    // TVN_KEYDOWN.
    EXPECT_EQ(row->accDoDefaultAction(Number(1)), S_OK);
    EXPECT_TRUE(StateOf(*tree, 1) & STATE_SYSTEM_CHECKED);
    EXPECT_EQ(notices.back(), TVN_KEYDOWN);
}

TEST_F(AccessibleItemsTest, TabsSwitchAndTrackBarsTellTheirValue) {
    Make(WC_TABCONTROL, 0);
    // A single ampersand marks the mnemonic and vanishes from the name, while a double one stands
    // for one: "Q&A".
    std::u16string text = u"&Q&&A";
    const TCITEM item = {TCIF_TEXT, 0, 0, text.data(), 0, 0, 0};
    for (const WPARAM index : {0, 1}) {
        Send(TCM_INSERTITEM, index, reinterpret_cast<LPARAM>(&item));
    }
    const Reference tabs = ObjectOf(control);
    EXPECT_EQ(NameOf(*tabs, 2), u"Q&A");
    // Child 2 is the tab with index 1, which TCM_GETCURSEL then reports.
    EXPECT_EQ(tabs->accDoDefaultAction(Number(2)), S_OK);
    EXPECT_EQ(Send(TCM_GETCURSEL), 1);

    Make(TRACKBAR_CLASS, 0);
    Send(TBM_SETPOS, TRUE, 42);
    BSTR value = nullptr;
    ObjectOf(control)->get_accValue(Number(CHILDID_SELF), &value);
    EXPECT_EQ(std::u16string(value ? value : u""), u"42");
    ::SysFreeString(value);
}

}  // namespace
