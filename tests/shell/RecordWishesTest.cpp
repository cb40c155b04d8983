// The records of a table stand in the order in which somebody wants to read them, in columns as wide as they need.

#include <algorithm>
#include <array>
#include <set>

#include "platform/controls/StandardControls.h"
#include "platform/controls/views/ListViewMessages.h"
#include "shell/views/SortMFCListCtrl.h"
#include "tests/hands/Wishes.h"
#include "tests/platform/app/TestProgram.h"

namespace {

constexpr int kColumns = 3;
using Record = std::array<std::string, kColumns>;

class RecordList {
public:
    RecordList(user::Wish& wish, CWnd& parent) : wish(wish) {
        list.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT | LVS_SHOWSELALWAYS, CRect(0, 0, 600, 300), &parent, 1);
        list.ModifyStyleEx(0, wish.ExStyle());
        for (int column = 0; column < kColumns; ++column) {
            list.InsertColumn(column, CString(static_cast<WCHAR>(u'A' + column)), LVCFMT_LEFT, widths[column]);
        }
        list.EnableMarkSortedColumn();
        Fill();
    }

    /// With a page of the table.
    void Fill() {
        wish.Note("reads a page");
        list.DeleteAllItems();
        wanted.clear();
        for (int row = 0, count = wish.Number(1, 30); row < count; ++row) {
            Record& record = wanted.emplace_back();
            for (int column = 0; column < kColumns; ++column) {
                record[column] = wish.Pick({"", "1", "10", "9", "a", "B", "Größe", "NULL"});
                column == 0 ? list.InsertItem(row, FromUtf8(record[column]))
                            : list.SetItemText(row, column, FromUtf8(record[column]));
            }
            list.SetItemData(row, static_cast<DWORD_PTR>(row));
        }
        selected.clear();
        sorted = -1;
    }
    void Sort() {
        const int column = wish.Number(0, kColumns - 1);
        const CRect title = TitleOf(column);
        wish.Click(*list.GetHeaderCtrl(), title.CenterPoint(), "title " + std::to_string(column));
        isAscending = column != sorted || !isAscending;
        sorted = column;
        std::ranges::sort(wanted, [&](const Record& one, const Record& other) {
            const int order = FromUtf8(one[column]).Compare(FromUtf8(other[column]));
            return isAscending ? order < 0 : order > 0;
        });
    }
    void Widen() {
        const int column = wish.Number(0, kColumns - 1);
        const CPoint edge(TitleOf(column).right - 1, 8);
        const int width = wish.Number(40, 190);
        wish.Note("makes column " + std::to_string(column) + " " + std::to_string(width) + " wide");
        user::Drag(*list.GetHeaderCtrl(), edge, edge + CSize(width - widths[column], 0));
        widths[column] = width;
    }
    void Select() {
        const int row = wish.Number(0, list.GetItemCount() - 1);
        list.EnsureVisible(row, FALSE);
        CRect place;
        list.GetItemRect(row, &place, LVIR_LABEL);
        const bool isMore = wish.Maybe();
        const std::unique_ptr<user::HeldKey> control(isMore ? new user::HeldKey(VK_CONTROL) : nullptr);
        wish.Click(list, {place.left + 8, place.CenterPoint().y}, "row " + std::to_string(row));
        const DWORD_PTR record = list.GetItemData(row);
        if (!isMore) {
            selected.clear();
        }
        if (!selected.insert(record).second) {
            selected.erase(record);
        }
    }

    void Expect() const {
        std::vector<Record> there;
        std::set<DWORD_PTR> chosen;
        for (int row = 0; row < list.GetItemCount(); ++row) {
            Record& record = there.emplace_back();
            for (int column = 0; column < kColumns; ++column) {
                record[column] = ToUtf8(list.GetItemText(row, column));
            }
            if (list.GetItemState(row, LVIS_SELECTED)) {
                chosen.insert(list.GetItemData(row));
            }
        }
        EXPECT_EQ(chosen, selected);
        // Those with the same text may stand in any order.
        if (sorted >= 0) {
            for (std::size_t row = 0; row < wanted.size(); ++row) {
                EXPECT_EQ(there[row][sorted], wanted[row][sorted]) << row;
            }
            std::vector<Record> all = wanted;
            std::ranges::sort(all);
            std::ranges::sort(there);
            EXPECT_EQ(there, all);
        } else {
            EXPECT_EQ(there, wanted);
        }
        for (int column = 0; column < kColumns; ++column) {
            EXPECT_EQ(list.GetColumnWidth(column), widths[column]) << column;
        }
    }

private:
    CRect TitleOf(int column) const {
        CRect title;
        list.GetHeaderCtrl()->GetItemRect(column, &title);
        return title;
    }

    user::Wish& wish;
    CSortMFCListCtrl list;
    std::vector<Record> wanted;
    std::set<DWORD_PTR> selected;
    std::array<int, kColumns> widths = {100, 150, 80};
    int sorted = -1;
    bool isAscending = false;
};

TEST(RecordWishes, RecordsStandInTheOrderThatWasWanted) {
    controls::RegisterStandardControls();
    TestProgram program;
    CWnd parent;
    parent.CreateEx(0, nullptr, nullptr, WS_POPUP | WS_VISIBLE, CRect(0, 0, 600, 300), nullptr, 0);
    parent.SetActiveWindow();
    user::TryWishes([&](user::Wish& wish) {
        RecordList records(wish, parent);
        for (int steps = wish.Number(1, 8); steps > 0; --steps) {
            switch (wish.Number(1, 7)) {
                case 1:
                    records.Fill();
                    break;
                case 2:
                    records.Widen();
                    break;
                case 3:
                case 4:
                    records.Select();
                    break;
                default:
                    records.Sort();
                    break;
            }
            records.Expect();
        }
    });
}

}  // namespace
