#include <algorithm>
#include <cstdlib>
#include <vector>

#include "platform/base/time/Clock.h"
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
    constexpr LPCTSTR kWords[] = {u"New", u"York", u"Newark", u"News", u"San", u"Santa", u"1", u"22", u"286", u"Über"};
    std::vector<CString> names;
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
    /// Who types as many names as that on a busy machine makes no pauses of their own.
    static void SetUpTestSuite() {
        if (std::getenv("WISHES")) {
            SimulateClock();
        }
    }

    template <class List>
    void Tick(user::Wish& wish, DWORD style) {
        List list;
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

    ListsHost host;
};

TEST_F(LibraryListWishes, TheNameThatIsTypedIsTicked) {
    user::TryWishes([this](user::Wish& wish) {
        const DWORD style = wish.Maybe() ? LBS_EXTENDEDSEL : 0;
        wish.Maybe() ? Tick<CZavuCheckListBox>(wish, style) : Tick<CZavuExCheckList>(wish, 0);
    });
}

TEST_F(LibraryListWishes, OneNameOfAnEditListBecomesAnother) {
    user::TryWishes([this](user::Wish& wish) {
        CZavuEditListBox list;
        list.Create(u"Names", kChild, kPlace, &host, 1);
        list.CreateStandardButtons();
        std::vector<CString> names = NewNames(wish);
        for (const CString& name : names) {
            list.AddItem(name);
        }
        list.SetFocus();
        CString& wanted = names[static_cast<std::size_t>(wish.Number(0, static_cast<int>(names.size()) - 1))];
        wish.Note("wants another name for", wanted);
        wish.Type(wanted);
        wish.Keys({VK_F2});
        wanted = u"another one";
        wish.Enter(::GetFocus(), wanted);
        wish.Keys({VK_RETURN});
        for (int row = 0; row < std::ssize(names); ++row) {
            EXPECT_EQ(list.GetItemText(row), names[static_cast<std::size_t>(row)]);
        }
    });
}

}  // namespace
