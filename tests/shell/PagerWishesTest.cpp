// The rows of a table are seen that somebody wants to see, and what is said about them is true.

#include <algorithm>
#include <iterator>

#include "platform/app/controls/ListCtrl.h"
#include "shell/recovery/MorlithSQLParser.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/Places.h"
#include "tests/shell/OpenedProgram.h"

namespace {

constexpr int kRows = CMorlithSQLParser::kRowsPerPage;
constexpr int kTables[] = {0, 1, kRows - 1, kRows, kRows + 1, 3 * kRows, 3 * kRows + 1, 4 * kRows + 37};

CString NameOf(int rows) {
    return u"T" + CString(std::to_string(rows).c_str());
}

support::Database Numbers() {
    support::Database numbers;
    for (const int rows : kTables) {
        support::Table& table = numbers.tables.emplace_back();
        table.name = ToUtf8(NameOf(rows));
        table.columns = {{.name = "ID", .type = "int", .isNullable = false}, {.name = "Rest", .type = "int"}};
        table.rows = [rows](std::uint64_t index, support::Row& row) {
            row = {index + 1, index % 7};
            return index < static_cast<std::uint64_t>(rows);
        };
    }
    return numbers;
}

class PagerWishes : public testing::Test, public OpenedProgram {
protected:
    PagerWishes() : OpenedProgram(Numbers()) {}

    CListCtrl& List() const { return *reinterpret_cast<CListCtrl*>(Pane(1).SendMessage(UWM_GET_LIST_CTRL)); }
    HWND Button(bool isNext) const { return *Pane(1).GetDlgItem(isNext ? ID_PAGE_NEXT : ID_PAGE_PREV); }
    int LastPage() const { return std::max((rows + kRows - 1) / kRows, 1); }

    void Open(user::Wish& wish, int wanted) {
        const HTREEITEM item = Find(u"dbo." + NameOf(wanted));
        ASSERT_TRUE(item);
        CTreeCtrl& tree = Tree();
        tree.EnsureVisible(item);
        CRect place;
        tree.GetItemRect(item, &place, TRUE);
        wish.Click(tree, place.CenterPoint(), ToUtf8(NameOf(wanted)));
        // What is there already stays as it is, unless it is asked for by Enter.
        if (wanted == rows || wish.Maybe(4)) {
            wish.Keys({VK_RETURN});
        }
        rows = wanted;
        page = 1;
        isSorted = false;
    }
    void Press(user::Wish& wish, bool isNext) {
        const HWND button = Button(isNext);
        const auto place = [button] { return user::MiddleOf(button); };
        for (int steps = 0; ::GetFocus() != button && wish.Maybe() && steps < 5; ++steps) {
            wish.Keys({VK_TAB});
        }
        if (::GetFocus() == button) {
            const int key = wish.Pick({VK_SPACE, VK_RETURN});
            if (!wish.Maybe(3)) {
                return wish.Keys({key});
            }
            wish.Note("holds a key too long");
            return user::HoldKey(key);
        }
        if (wish.Maybe(6)) {
            wish.Note("lets go of a button elsewhere");
            user::Press(button, place());
            user::Release(List(), {50, 50});
            EXPECT_EQ(TextOf(&Pane(1)).Right(1), CString(std::to_string(page).c_str()));
        }
        wish.Click(button, place(), isNext ? "\">>\"" : "\"<<\"");
        if (wish.Maybe(4)) {
            ReadOn(wish);
        }
    }
    /// Who has clicked goes through the rows by the keys.
    void ReadOn(user::Wish& wish) const {
        const CListCtrl& list = List();
        const bool isToEnd = wish.Maybe();
        wish.Keys({isToEnd ? VK_END : VK_HOME});
        const int row = isToEnd ? list.GetItemCount() - 1 : 0;
        EXPECT_TRUE(list.GetItemState(row, LVIS_FOCUSED)) << row;
    }
    /// The buttons are off while a page is read. Where that takes more than a moment, the second click does nothing.
    void ClickTwice(user::Wish& wish, bool isNext) {
        constexpr DWORD kMoment = 30;
        wish.Note("clicks twice");
        const int before = page;
        const DWORD start = ::GetTickCount();
        user::DoubleClick(Button(isNext), user::MiddleOf(Button(isNext)));
        const bool wasQuick = ::GetTickCount() - start < kMoment;
        page = std::stoi(ToUtf8(TextOf(&Pane(1)).Right(1)));
        const int turned = isNext ? page - before : before - page;
        EXPECT_TRUE(turned == 2 || (turned == 1 && !wasQuick)) << turned;
    }
    void TurnTo(user::Wish& wish, int wanted) {
        wish.Note("wants page " + std::to_string(wanted));
        while (page != wanted) {
            const bool isNext = wanted > page;
            if (std::abs(wanted - page) >= 2 && wish.Maybe(4)) {
                ClickTwice(wish, isNext);
            } else {
                Press(wish, isNext);
                page += isNext ? 1 : -1;
            }
            isSorted = false;
            Expect();
        }
    }
    void Sort(user::Wish& wish) {
        const HWND titles = *List().GetHeaderCtrl();
        wish.Click(titles, {20, user::MiddleOf(titles).y}, "a title");
        isSorted = true;
    }

    void Expect() const {
        const int before = (page - 1) * kRows;
        const int count = std::min(rows - before, kRows);
        const CListCtrl& list = List();
        ASSERT_EQ(list.GetItemCount(), count);
        std::vector<int> shown;
        for (int row = 0; row < count; ++row) {
            shown.push_back(std::stoi(ToUtf8(list.GetItemText(row, 0))));
        }
        if (isSorted) {
            std::ranges::sort(shown);
        }
        for (int row = 0; row < count; ++row) {
            ASSERT_EQ(shown[static_cast<std::size_t>(row)], before + row + 1);
        }
        CString said;
        said.Format(u"%d (%d - %d) Records, Page %d", count, before + (count > 0), before + count, page);
        EXPECT_EQ(ToUtf8(TextOf(&Pane(1))), ToUtf8(said));
        constexpr int kNameOfTable = 302;
        EXPECT_EQ(ToUtf8(TextOf(Pane(1).GetDlgItem(kNameOfTable))), ToUtf8(u"dbo." + NameOf(rows)));
        EXPECT_EQ(::IsWindowEnabled(Button(true)) != FALSE, page < LastPage());
        EXPECT_EQ(::IsWindowEnabled(Button(false)) != FALSE, page > 1);
        // Where the keyboard is, it is of use.
        EXPECT_TRUE(::IsWindowEnabled(::GetFocus()));
    }

    int rows = -1;  ///< of the table that is shown
    int page = 1;
    bool isSorted = false;
};

TEST_F(PagerWishes, TheRowsAreSeenThatWereWanted) {
    const auto fulfil = [this](user::Wish& wish) {
        Open(wish, wish.Pick(kTables));
        Expect();
        for (int wishes = wish.Number(1, 4); wishes > 0; --wishes) {
            switch (wish.Number(1, 5)) {
                case 1:
                    Open(wish, wish.Pick(kTables));
                    break;
                case 2:
                    Sort(wish);
                    break;
                case 3:
                    wish.LookElsewhere();
                    break;
                default:
                    TurnTo(wish, wish.Number(1, LastPage()));
            }
            Expect();
        }
    };
    user::TryWishes(fulfil, 150);
}

}  // namespace
