// Somebody finds what they want in a tree, in however many folders it lies, and ticks that and nothing else.

#include <set>

#include "platform/app/controls/TreeCtrl.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/controls/ControlTest.h"

namespace {

// One tree control serves all wishes and is only filled anew, so items must hold handles of the
// present filling and no others. The helpers for the user change the tree by mouse and keys alone;
// the tree's own methods are used to look at it and to give it the focus.
class TreeWishes : public ControlTest {
protected:
    // ---- the tree ----

    void Fill(user::Wish& wish) {
        items.clear();
        tree.DeleteAllItems();
        // The right-to-left layout is taken away first, as the tree may still have it from the
        // wish before.
        tree.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        for (int count = wish.Number(2, 16); count > 0; --count) {
            // A folder is picked from the items already there, so a parent always exists before
            // its children. The first item has none to choose from and goes to the root.
            const HTREEITEM folder = items.empty() || wish.Maybe(4) ? TVI_ROOT : wish.Pick(items);
            // Named after the falling count, "3", "2", "1" for three items, so a name stands for
            // exactly one item and sets of names can be compared.
            items.push_back(tree.InsertItem(CString(std::to_string(count).c_str()), folder));
        }
        for (const HTREEITEM item : items) {
            if (wish.Maybe(3)) {
                tree.Expand(item, TVE_EXPAND);
            }
        }
        tree.SelectItem(wish.Pick(items));
    }
    std::string NameOf(HTREEITEM item) const { return ToUtf8(tree.GetItemText(item)); }
    bool IsOpen(HTREEITEM item) const { return (tree.GetItemState(item, TVIS_EXPANDED) & TVIS_EXPANDED) != 0; }
    // An item counts as being in itself, because the walk up begins with the item and not with its
    // parent.
    bool IsIn(HTREEITEM item, HTREEITEM folder) const {
        for (; item; item = tree.GetParentItem(item)) {
            if (item == folder) {
                return true;
            }
        }
        return false;
    }
    /// Of the part that answers with this flag, once the row is in view.
    CPoint PlaceOf(HTREEITEM item, UINT part) {
        const CPoint middle = user::MiddleOf(tree);
        CRect client;
        tree.GetClientRect(&client);
        CRect row;
        // Turns the wheel one notch at a time until the whole row is in view, and gives up after
        // 60.
        for (int turns = 0; turns < 60; ++turns) {
            EXPECT_TRUE(tree.GetItemRect(item, &row, FALSE)) << NameOf(item) << " is in a closed folder";
            if (row.top >= 0 && row.bottom <= client.bottom) {
                break;
            }
            user::Wheel(tree, middle, row.top < 0 ? 1 : -1);
        }
        for (int x = 0; x < client.right; ++x) {
            UINT flags = 0;
            if (const CPoint point(x, row.CenterPoint().y); tree.HitTest(point, &flags) == item && flags == part) {
                // The first hit is the left edge of the part, so the point goes 4 pixels further
                // in.
                return point + CSize(4, 0);
            }
        }
        ADD_FAILURE() << "no part " << part << " of " << NameOf(item);
        return {};
    }

    // ---- the user ----

    void GoTo(user::Wish& wish, HTREEITEM item) {
        if (wish.Maybe()) {
            return wish.Click(tree, PlaceOf(item, TVHT_ONITEMLABEL), NameOf(item));
        }
        wish.Note("walks to " + NameOf(item));
        tree.SetFocus();
        // From the first row, Down alone can reach each row below. There are at most 16 items, so
        // 40 steps are enough.
        user::Keys({VK_HOME});
        for (int steps = 0; tree.GetSelectedItem() != item && steps < 40; ++steps) {
            user::Keys({VK_DOWN});
        }
    }
    void OpenOrClose(user::Wish& wish, HTREEITEM folder) {
        const bool opens = !IsOpen(folder);
        wish.Note((opens ? "opens " : "closes ") + NameOf(folder));
        const int way = wish.Number(1, 4);
        if (way == 1) {
            wish.Click(tree, PlaceOf(folder, TVHT_ONITEMBUTTON), "its button");
        } else if (way == 2) {
            wish.Note("by a double click");
            user::DoubleClick(tree, PlaceOf(folder, TVHT_ONITEMLABEL));
        } else {
            GoTo(wish, folder);
            // The arrows swap for somebody who reads from the right: Left opens and Right closes.
            // Plus and minus are the same for everybody.
            wish.Keys({way == 3                             ? (opens ? VK_ADD : VK_SUBTRACT)
                       : opens != wish.Who().readsFromRight ? VK_RIGHT
                                                            : VK_LEFT});
        }
        EXPECT_EQ(IsOpen(folder), opens);
    }
    // Works from the outermost folder inwards, since a folder can be clicked or walked to only
    // after the ones around it are open.
    void OpenWayTo(user::Wish& wish, HTREEITEM item) {
        if (const HTREEITEM folder = tree.GetParentItem(item)) {
            OpenWayTo(wish, folder);
            if (!IsOpen(folder)) {
                OpenOrClose(wish, folder);
            }
        }
    }

    CTreeCtrl tree;
    std::vector<HTREEITEM> items;
};

TEST_F(TreeWishes, WhatIsWantedIsFoundAndTicked) {
    tree.Create(WS_CHILD | WS_VISIBLE | TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_CHECKBOXES,
                CRect(0, 0, 200, 150), CWnd::FromHandle(parent), 1);
    user::TryWishes([&](user::Wish& wish) {
        Fill(wish);
        std::set<std::string> wanted;
        for (int steps = wish.Number(1, 4); steps > 0; --steps) {
            const HTREEITEM item = wish.Pick(items);
            wish.Note("wants " + NameOf(item));
            OpenWayTo(wish, item);
            const bool ticks = wish.Maybe();
            // Ticking twice clears the box, so a name that was already wanted is taken out, and
            // only one that was not there is put in.
            if (ticks && !wanted.erase(NameOf(item))) {
                wanted.insert(NameOf(item));
            }
            if (ticks && wish.Maybe()) {
                wish.Click(tree, PlaceOf(item, TVHT_ONITEMSTATEICON), "its box");
            } else {
                GoTo(wish, item);
                EXPECT_EQ(tree.GetSelectedItem(), item);
                if (ticks) {
                    wish.Keys({VK_SPACE});
                }
            }
            if (const HTREEITEM folder = wish.Pick(items); tree.ItemHasChildren(folder) && wish.Maybe(3)) {
                OpenWayTo(wish, folder);
                // Kept from before, because closing a folder may move the selection out of it and
                // up to the folder.
                const HTREEITEM before = tree.GetSelectedItem();
                const bool closes = IsOpen(folder);
                OpenOrClose(wish, folder);
                // What is chosen can always be seen.
                EXPECT_TRUE(!closes || !IsIn(before, folder) || tree.GetSelectedItem() == folder);
            }
            // Read from all items after each step, so a tick that a walk, a double click or a
            // closed folder changed by mistake shows up too.
            std::set<std::string> ticked;
            for (const HTREEITEM each : items) {
                if (tree.GetCheck(each)) {
                    ticked.insert(NameOf(each));
                }
            }
            EXPECT_EQ(ticked, wanted);
        }
    });
}

}  // namespace
