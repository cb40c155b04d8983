/*
 * These tests build small trees in a tree view and check which rows are there, what is selected or
 * ticked, and what the parent is told and when. The fixture's helpers wrap the control's messages,
 * and Rows reads back the texts in the order in which they would be seen. Input goes through
 * clicks at points found by PlaceOf and through keys. Several tests set answer, a handler that
 * runs while a notice is being sent, so they can look at the tree or change it in the middle of an
 * action.
 */
#include <algorithm>
#include <cstring>
#include <vector>

#include "platform/controls/views/TreeMessages.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

class TreeViewTest : public ControlTest {
protected:
    void SetUp() override {
        ControlTest::SetUp();
        Make(WC_TREEVIEW, TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_CHECKBOXES, 200);
    }
    // Gives null when the control refuses the item, for example below a parent that has been
    // deleted.
    HTREEITEM Insert(LPCTSTR text, HTREEITEM parent = TVI_ROOT, LPARAM data = 0, HTREEITEM after = TVI_LAST) const {
        TVINSERTSTRUCT item{};
        item.hParent = parent;
        item.hInsertAfter = after;
        item.item.mask = TVIF_TEXT | TVIF_PARAM;
        item.item.pszText = const_cast<LPWSTR>(text);
        item.item.lParam = data;
        return reinterpret_cast<HTREEITEM>(Send(TVM_INSERTITEM, 0, reinterpret_cast<LPARAM>(&item)));
    }
    // The root and the selection are found without an item to start from, so null will do for
    // them.
    HTREEITEM Next(UINT relation, HTREEITEM item = nullptr) const {
        return reinterpret_cast<HTREEITEM>(Send(TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(item)));
    }
    LRESULT Expand(HTREEITEM item, UINT how = TVE_EXPAND) const {
        return Send(TVM_EXPAND, how, reinterpret_cast<LPARAM>(item));
    }
    LRESULT Select(HTREEITEM item) const { return Send(TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(item)); }
    HTREEITEM Selected() const { return Next(TVGN_CARET); }
    void Delete(HTREEITEM item) const { Send(TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(item)); }
    bool IsChecked(HTREEITEM item) const {
        // With checkboxes, state image 1 is the empty box and 2 the ticked one. The index sits in
        // bits 12 to 15, so a ticked item gives 0x2000.
        return Send(TVM_GETITEMSTATE, reinterpret_cast<WPARAM>(item), TVIS_STATEIMAGEMASK) == INDEXTOSTATEIMAGEMASK(2);
    }
    std::u16string TextOf(HTREEITEM item) const {
        // Zeroed, so that a handle the control no longer knows leaves an empty string; the tests
        // for deleted items rely on this.
        WCHAR text[50] = {};
        TVITEM asked{};
        asked.mask = TVIF_TEXT;
        asked.hItem = item;
        asked.pszText = text;
        asked.cchTextMax = 50;
        Send(TVM_GETITEM, 0, reinterpret_cast<LPARAM>(&asked));
        return text;
    }
    /// The texts of all rows.
    std::vector<std::u16string> Rows() const {
        std::vector<std::u16string> rows;
        // The next visible item is the next one not hidden in a collapsed parent, even if it is
        // scrolled out of the window.
        for (HTREEITEM item = Next(TVGN_ROOT); item; item = Next(TVGN_NEXTVISIBLE, item)) {
            rows.push_back(TextOf(item));
        }
        return rows;
    }
    /// The middle of the item's part that answers with this flag.
    POINT PlaceOf(HTREEITEM item, UINT flag) const {
        RECT rect{};
        // The control reads the item's handle from the start of the rectangle before it overwrites
        // it with the row.
        std::memcpy(&rect, &item, sizeof item);
        Send(TVM_GETITEMRECT, FALSE, reinterpret_cast<LPARAM>(&rect));
        std::vector<int> found;
        // Tries the row pixel by pixel and keeps each x that answers with exactly this flag and
        // this item. For hits from 20 to 35 the entry at index 8 is taken, which is 28.
        for (int x = 0; x < rect.right; ++x) {
            TVHITTESTINFO place = {{x, rect.top + 5}, 0, nullptr};
            Send(TVM_HITTEST, 0, reinterpret_cast<LPARAM>(&place));
            if (place.flags == flag && place.hItem == item) {
                found.push_back(x);
            }
        }
        EXPECT_FALSE(found.empty());
        // Without a hit the expectation above has already failed, and x 0 avoids reading from an
        // empty list.
        return {found.empty() ? 0 : found[found.size() / 2], rect.top + 5};
    }
};

using Texts = std::vector<std::u16string>;

TEST_F(TreeViewTest, RowsFollowExpandingInsertingSortingAndDeleting) {
    const HTREEITEM a = Insert(u"a");
    const HTREEITEM c = Insert(u"c");
    const HTREEITEM b = Insert(u"b", TVI_ROOT, 0, a);
    EXPECT_EQ(Rows(), (Texts{u"a", u"b", u"c"}));
    // Put in before b1, so that sorting has something to change.
    const HTREEITEM b2 = Insert(u"b2", b);
    const HTREEITEM b1 = Insert(u"b1", b);
    Insert(u"b1x", b1);
    EXPECT_EQ(Rows(), (Texts{u"a", u"b", u"c"}));
    // Inside a collapsed item it takes effect later.
    Expand(b1);
    // Opening b also shows b1x, because b1 was expanded while it was still hidden.
    Expand(b);
    EXPECT_EQ(Rows(), (Texts{u"a", u"b", u"b2", u"b1", u"b1x", u"c"}));
    // Only the direct children of b are sorted; b1x moves along below b1.
    Send(TVM_SORTCHILDREN, 0, reinterpret_cast<LPARAM>(b));
    EXPECT_EQ(Rows(), (Texts{u"a", u"b", u"b1", u"b1x", u"b2", u"c"}));
    Insert(u"b3", b);
    Insert(u"b0", b, 0, TVI_FIRST);
    EXPECT_EQ(Rows(), (Texts{u"a", u"b", u"b0", u"b1", u"b1x", u"b2", u"b3", u"c"}));
    Expand(b, TVE_COLLAPSE);
    EXPECT_EQ(Rows(), (Texts{u"a", u"b", u"c"}));
    Expand(b);
    // Takes b1x with it, as a deleted item loses its whole branch.
    Delete(b1);
    EXPECT_EQ(Rows(), (Texts{u"a", u"b", u"b0", u"b2", u"b3", u"c"}));
    // Handles of what is gone lead nowhere, also when others have taken the place.
    Insert(u"d");
    EXPECT_EQ(TextOf(b1), u"");
    EXPECT_FALSE(Select(b1));
    EXPECT_EQ(Insert(u"lost", b1), nullptr);
    Delete(TVI_ROOT);
    EXPECT_EQ(Send(TVM_GETCOUNT), 0);
    EXPECT_EQ(TextOf(c), u"");
    EXPECT_EQ(TextOf(b2), u"");
}

TEST_F(TreeViewTest, AClickIsToldBeforeItActs) {
    const HTREEITEM first = Insert(u"first");
    const HTREEITEM second = Insert(u"second");
    Select(first);
    // Starts as the opposite of what is expected, so the test also fails if the handler is never
    // called.
    bool wasChecked = true;
    HTREEITEM wasSelected = nullptr;
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lParam)->code == static_cast<UINT>(NM_CLICK)) {
            wasChecked = IsChecked(second);
            wasSelected = Selected();
        }
        return 0;
    };
    Click(PlaceOf(second, TVHT_ONITEMSTATEICON));
    EXPECT_FALSE(wasChecked);
    EXPECT_TRUE(IsChecked(second));
    // Ticking a box must leave the selection where it was.
    EXPECT_EQ(Selected(), first);
    notices.clear();
    Click(PlaceOf(second, TVHT_ONITEMLABEL));
    EXPECT_EQ(wasSelected, first);
    EXPECT_EQ(Selected(), second);
    // Custom draw notices depend on when the tree is painted, so they are taken out before the
    // order is compared.
    notices.erase(std::remove(notices.begin(), notices.end(), NM_CUSTOMDRAW), notices.end());
    EXPECT_EQ(notices, (std::vector{NM_CLICK, TVN_SELCHANGING, TVN_SELCHANGED}));
}

TEST_F(TreeViewTest, KeysAreToldBeforeTheyAct) {
    const HTREEITEM item = Insert(u"item");
    Insert(u"child", item);
    Select(item);
    bool wasChecked = true;
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lParam)->code == static_cast<UINT>(TVN_KEYDOWN)) {
            wasChecked = IsChecked(item);
        }
        return 0;
    };
    Key(VK_SPACE);
    EXPECT_FALSE(wasChecked);
    EXPECT_TRUE(IsChecked(item));

    // The first press opens the item and the second goes on to its child.
    Key(VK_RIGHT);
    Key(VK_RIGHT);
    EXPECT_EQ(TextOf(Selected()), u"child");
    Key(VK_LEFT);
    EXPECT_EQ(Selected(), item);
    // Back to the child, so that the selection lies in the part that the next click hides.
    Key(VK_DOWN);
    // Collapsed from elsewhere, the selection must not stay in what is hidden.
    Click(PlaceOf(item, TVHT_ONITEMBUTTON));
    EXPECT_EQ(Selected(), item);
    EXPECT_EQ(Rows(), Texts{u"item"});
    // The asterisk opens everything below the selected item, which makes the child a row again.
    Type(u"*");
    EXPECT_EQ(Rows().size(), 2u);
}

TEST_F(TreeViewTest, TypingReachesItemsByTheirFirstLetters) {
    for (const LPCTSTR text : {u"master", u"Model", u"msdb"}) {
        Insert(text);
    }
    Select(Next(TVGN_ROOT));
    // The search starts behind the selected item and ignores case, so "m" leads from "master" to
    // "Model".
    Type(u"m");
    EXPECT_EQ(TextOf(Selected()), u"Model");
    // Typed right after the first letter it makes "ms", which "Model" does not match.
    Type(u"s");
    EXPECT_EQ(TextOf(Selected()), u"msdb");
}

TEST_F(TreeViewTest, SelectingOpensTheWayAndScrolls) {
    const HTREEITEM outer = Insert(u"outer");
    const HTREEITEM inner = Insert(u"inner", outer);
    HTREEITEM last = nullptr;
    for (int index = 0; index < 50; ++index) {
        last = Insert(u"leaf", inner);
    }
    EXPECT_TRUE(Select(last));
    // Selecting the last leaf has opened both folders: 50 leaves and the two above them.
    EXPECT_EQ(Rows().size(), 52u);
    EXPECT_NE(Next(TVGN_FIRSTVISIBLE), outer);
    // Called for its own expectation, which fails if the last leaf is not in view.
    PlaceOf(last, TVHT_ONITEMLABEL);
    Key(VK_HOME);
    EXPECT_EQ(Next(TVGN_FIRSTVISIBLE), outer);
}

TEST_F(TreeViewTest, DeletingTellsWhoOwnsTheData) {
    const HTREEITEM item = Insert(u"item", TVI_ROOT, 1);
    Insert(u"child", item, 2);
    const HTREEITEM other = Insert(u"other", TVI_ROOT, 3);
    Select(item);
    std::vector<LPARAM> freed;
    answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        const auto* const notice = reinterpret_cast<const NMTREEVIEW*>(lParam);
        // The message is checked first, since lParam points to such a notice only with WM_NOTIFY.
        if (message == WM_NOTIFY && notice->hdr.code == static_cast<UINT>(TVN_DELETEITEM)) {
            freed.push_back(notice->itemOld.lParam);
        }
        return 0;
    };
    Delete(item);
    EXPECT_EQ(freed, (std::vector<LPARAM>{1, 2}));
    // With the selected item gone, the selection passes to its neighbour.
    EXPECT_EQ(Selected(), other);
    ::DestroyWindow(control);
    // Destroying the window must also report what was still in the tree, or its data would never
    // be freed.
    EXPECT_EQ(freed, (std::vector<LPARAM>{1, 2, 3}));
}

// Goes through five notices, each once with a handler that empties the tree and once with one that
// destroys it. The control must get through the rest of its click without the items or the window
// it was working on.
TEST_F(TreeViewTest, HandlersMayEmptyOrDestroyTheTree) {
    for (const bool destroys : {false, true}) {
        for (const int code : {TVN_SELCHANGING, TVN_SELCHANGED, TVN_ITEMEXPANDING, TVN_ITEMEXPANDED, NM_CLICK}) {
            ::DestroyWindow(control);
            Make(WC_TREEVIEW, TVS_HASBUTTONS | TVS_LINESATROOT | TVS_CHECKBOXES, 200);
            const HTREEITEM item = Insert(u"item");
            Insert(u"child", item);
            bool isDone = false;
            answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
                const auto* const notice = reinterpret_cast<const NMHDR*>(lParam);
                if (!isDone && message == WM_NOTIFY && notice->code == static_cast<UINT>(code)) {
                    // Set before the tree is touched, because deleting or destroying can send the
                    // same notice again from within the handler.
                    isDone = true;
                    if (destroys) {
                        ::DestroyWindow(control);
                    } else {
                        Delete(TVI_ROOT);
                    }
                }
                return 0;
            };
            // Both points are found before the first click, since that may already leave no item
            // to look for.
            const POINT label = PlaceOf(item, TVHT_ONITEMLABEL);
            const POINT button = PlaceOf(item, TVHT_ONITEMBUTTON);
            Click(label);
            Click(button);
            EXPECT_EQ(::IsWindow(control), !destroys);
            // Holds in both cases: the emptied tree has no items, and a message to a destroyed
            // window returns 0.
            EXPECT_EQ(Send(TVM_GETCOUNT), 0);
            // The handler refers to variables of this round, so it must be gone before the next
            // round destroys the tree and sends notices again.
            answer = nullptr;
        }
    }
}

}  // namespace
