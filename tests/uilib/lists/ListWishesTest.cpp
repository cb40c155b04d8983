/*
 * Drives list box controls with randomly drawn typing, keys and clicks, and compares them with a
 * plain model of what should result. One test types a name into a focused check list and presses
 * Space, then looks at every row's tick. The other applies one to five changes to an edit list,
 * each made by hand in the control and repeated in a vector of names, and compares both at the
 * end. The lists have to be created on the host and focused before keys are sent.
 */
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/lists/ListsHost.h"
#include "uilib/controls/lists/CheckListBox.h"
#include "uilib/controls/lists/EditListBox.h"
#include "uilib/controls/lists/ExCheckList.h"

namespace {

constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;
const CRect kPlace(0, 0, 300, 250);

/// Different ones, in any order.
std::vector<CString> NewNames(user::Wish& wish) {
    // Several words begin alike, as New, Newark and News do, so a typed name often passes through
    // the beginning of another one.
    constexpr LPCTSTR kWords[] = {u"New", u"York", u"Newark", u"News", u"San", u"Santa", u"1", u"22", u"286", u"Über"};
    std::vector<CString> names;
    // Repeated names are dropped, so fewer than two can come back, but never none: the first draw
    // has nothing to repeat. Callers rely on that when they pick from the result.
    for (int left = wish.Number(2, 10); left > 0; --left) {
        CString name = wish.Pick(kWords);
        if (wish.Maybe()) {
            name += CString(u' ') + wish.Pick(kWords);
        }
        if (std::ranges::count(names, name) == 0) {
            names.push_back(name);
        }
    }
    return names;
}

class LibraryListWishes : public testing::Test {
protected:
    // Types one of the names and expects exactly that row to be ticked, or no row at all where
    // Space had to be left out.
    template <class List>
    void Tick(user::Wish& wish, DWORD style) {
        List list;
        // An owner-drawn list box keeps its texts only with LBS_HASSTRINGS; typing could not find
        // a row without them. LBS_SORT is not passed, as the check below takes row n to be
        // names[n].
        list.Create(kChild | LBS_HASSTRINGS | LBS_OWNERDRAWFIXED | style, kPlace, &host, 1);
        const std::vector<CString> names = NewNames(wish);
        for (const CString& name : names) {
            list.AddString(name);
        }
        list.SetFocus();
        const CString wanted = wish.Pick(names);
        wish.Note("wants to tick", wanted);
        wish.Type(wanted);
        // A blank could also lead to a name that goes on with it.
        const bool isClear = std::ranges::none_of(
            names, [&wanted](const CString& name) { return name.Left(wanted.GetLength() + 1) == wanted + u' '; });
        if (isClear) {
            wish.Keys({VK_SPACE});
        }
        for (int row = 0; row < std::ssize(names); ++row) {
            EXPECT_EQ(list.GetCheck(row) != 0, isClear && names[static_cast<std::size_t>(row)] == wanted) << row;
        }
    }

    /// By a button or its key.
    static void Press(user::Wish& wish, CZavuEditListBox& list, UINT button) {
        // The order counts: a button's place here plus 2 is its control ID within the list, so New
        // is 2, Delete 3, Up 4 and Down 5.
        const std::pair<UINT, std::vector<int>> kButtons[] = {{CZavuEditListBox::kButtonNew, {VK_INSERT}},
                                                              {CZavuEditListBox::kButtonDelete, {VK_DELETE}},
                                                              {CZavuEditListBox::kButtonUp, {VK_MENU, VK_UP}},
                                                              {CZavuEditListBox::kButtonDown, {VK_MENU, VK_DOWN}}};
        // The result is used unchecked, so `button` has to be one of these four.
        const auto* const found = std::ranges::find(kButtons, button, &std::pair<UINT, std::vector<int>>::first);
        if (wish.Maybe()) {
            wish.Keys(found->second);
        } else {
            const HWND window = *list.GetDlgItem(2 + static_cast<int>(found - kButtons));
            CString name;
            CWnd::FromHandle(window)->GetWindowText(name);
            wish.Click(window, user::MiddleOf(window), ToUtf8(name));
        }
    }
    /// The name that is being written gets its end.
    void Finish(user::Wish& wish) {
        if (wish.Maybe()) {
            wish.Keys({VK_RETURN});
        } else {
            // This is control 2 of the host, which the test has to create beforehand, not the New
            // button with the same ID inside the list. Taking the focus away accepts the text just
            // as Return does.
            const HWND other = *host.GetDlgItem(2);
            wish.Click(other, user::MiddleOf(other), "another control");
        }
    }
    /// One of what people do with such a list, there and in `names`.
    void Change(user::Wish& wish, CZavuEditListBox& list, std::vector<CString>& names) {
        CString newName;
        // Drawn again until it is new, because rows are found by typing their names.
        do {
            newName = u"new " + CString(std::to_string(wish.Number(1, 1'000'000)).c_str());
        } while (std::ranges::count(names, newName) > 0);
        if (wish.Maybe(4)) {
            Press(wish, list, CZavuEditListBox::kButtonNew);
            wish.TypeWithSlips(newName);
            if (wish.Maybe(4)) {
                // Escape gives up the new row, so the model stays as it was.
                wish.Keys({VK_ESCAPE});
            } else {
                Finish(wish);
                names.push_back(newName);
            }
            return;
        }
        // Needs at least one name. That holds because the last one is never deleted below.
        const int row = wish.Number(0, static_cast<int>(names.size()) - 1);
        const auto place = names.begin() + row;
        if (wish.Maybe(3)) {
            wish.Type(*place);
            wish.Keys({VK_F2});
            // F2 has moved the focus into the editor of the row, so the focused window is the one
            // to fill.
            wish.Enter(::GetFocus(), newName);
            if (wish.Maybe(4)) {
                wish.Keys({VK_ESCAPE});
            } else {
                Finish(wish);
                *place = newName;
            }
        } else if (const int target = wish.Number(0, static_cast<int>(names.size()) - 1); target != row) {
            wish.Type(*place);
            // Each press moves the row by one place: from row 1 to row 3 it takes two presses of
            // Down.
            for (int step = std::abs(target - row); step > 0; --step) {
                Press(wish, list, target < row ? CZavuEditListBox::kButtonUp : CZavuEditListBox::kButtonDown);
            }
            const CString moved = *place;
            // `target` counts places after the removal, which suits both directions. Moving b from
            // 1 to 3 in a, b, c, d leaves a, c, d and then gives a, c, d, b.
            names.erase(place);
            names.insert(names.begin() + target, moved);
        } else if (names.size() > 1) {
            // Reached when both draws gave the same row. With a single name that is certain, and
            // the size check keeps it.
            wish.Type(*place);
            Press(wish, list, CZavuEditListBox::kButtonDelete);
            names.erase(place);
        }
    }

    // Outlives the lists, which are locals of the tests and its child windows.
    ListsHost host;
};

TEST_F(LibraryListWishes, TheNameThatIsTypedIsTicked) {
    user::TryWishes([this](user::Wish& wish) {
        const DWORD style = wish.Maybe() ? LBS_EXTENDEDSEL : 0;
        wish.Maybe() ? Tick<CZavuCheckListBox>(wish, style) : Tick<CZavuExCheckList>(wish, 0);
    });
}

TEST_F(LibraryListWishes, AnEditListBecomesTheOneThatIsWanted) {
    CEdit other;
    // Lies below the list, which ends at 250, so that it can be clicked. Finish looks it up by ID
    // 2.
    other.Create(kChild, CRect(0, 270, 100, 290), &host, 2);
    user::TryWishes([&](user::Wish& wish) {
        CZavuEditListBox list;
        list.Create(u"Names", kChild, kPlace, &host, 1);
        list.CreateStandardButtons();
        std::vector<CString> names = NewNames(wish);
        for (const CString& name : names) {
            list.AddItem(name);
        }
        list.SetFocus();
        for (int changes = wish.Number(1, 5); changes > 0; --changes) {
            Change(wish, list, names);
            // A name finished by a click elsewhere leaves the focus there, and the next change
            // would type into the wrong control.
            if (CWnd::GetFocus() == &other) {
                list.SetFocus();
            }
        }
        // Joined texts compare the number, the order and the wording of the rows at once.
        CString rows;
        for (int row = 0; row < list.GetCount(); ++row) {
            rows += list.GetItemText(row) + u'|';
        }
        CString wanted;
        for (const CString& name : names) {
            wanted += name + u'|';
        }
        EXPECT_EQ(ToUtf8(rows), ToUtf8(wanted));
    });
}

}  // namespace
