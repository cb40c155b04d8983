// A program shows its own records in a grid that holds none of them. What somebody writes reaches the record that they
// see, however far they have gone, and while others add new ones.

#include <algorithm>

#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"

namespace {

constexpr int kColumns = 3;
using Record = std::vector<std::string>;

class VirtualWishes : public FixtureOf<CZavuGridCtrl> {
protected:
    // Joins the grid and the records in both directions: the callback reads a field when the grid
    // asks for it, and the owner writes a field back when the grid says that an item has changed.
    // The grid is filled with no rows, only with columns.
    VirtualWishes() {
        other.Create(WS_CHILD | WS_VISIBLE, CRect(0, 300, 100, 324), &owner, 8);
        Fill(grid, 0, kColumns, 150);
        grid.EnableVirtualMode(
            TRUE,
            [](ZAVU_GRID_VIRTUAL_DATA* data, LPARAM records) -> BOOL {
                // A negative column names no field of a record. Such a question gets no value but
                // is still answered with TRUE.
                if (data->nColumn >= 0) {
                    // The callback gets the address of the vector itself and not of its elements,
                    // so it stays right when Grow makes the vector move its contents.
                    const auto& all = *reinterpret_cast<const std::vector<Record>*>(records);
                    data->varValue = _variant_t(FromUtf8(all[data->nRow][data->nColumn]));
                }
                return TRUE;
            },
            reinterpret_cast<LPARAM>(&records));
        owner.answer = [this](UINT message, LPARAM lParam) -> LRESULT {
            if (message == ROVA_GRID_ITEM_CHANGED) {
                const auto& info = *reinterpret_cast<const ZAVU_GRID_ITEM_INFO*>(lParam);
                records[info.nRow][info.nColumn] = ToUtf8(info.pItem->FormatItem());
            }
            return 0;
        };
    }

    void Grow(int count) {
        for (; count > 0; --count) {
            records.push_back({std::to_string(records.size()), "old", ""});
        }
        // The records are there before the grid hears of the new count, since it may ask for any
        // row below that count from then on.
        grid.SetVirtualRowCount(static_cast<int>(records.size()));
        user::Pump();
    }
    void Show(user::Wish& wish, int row) {
        const CRect list = grid.GetListRect();
        // A row counts as seen only when its full height lies within the list; one that is cut off
        // at an edge is scrolled further.
        const auto isSeen = [&] {
            const CRect place = grid.GetVirtualRowRect(row);
            return place.top >= list.top && place.bottom <= list.bottom;
        };
        if (wish.Maybe(3) && !isSeen()) {
            wish.Keys({VK_CONTROL, wish.Pick({VK_HOME, VK_END})});
        }
        // Turns the wheel one step at a time towards the row. The limit ends the loop if the grid
        // stops scrolling before the row is seen.
        for (int turns = 0; !isSeen() && turns < 400; ++turns) {
            user::Wheel(grid, list.CenterPoint(), grid.GetVirtualRowRect(row).top < list.top ? 1 : -1);
        }
    }
    void Write(user::Wish& wish, std::vector<Record>& wanted) {
        const int row = wish.Number(0, static_cast<int>(records.size()) - 1);
        const int column = wish.Number(0, kColumns - 1);
        const CString text(wish.Pick({u"new", u"two words", u"7", u"Größe 12"}));
        wish.Note("wants in row " + std::to_string(row) + ", column " + std::to_string(column), text);
        // What is expected is noted before anything is done, and from the wish alone, so that it
        // does not depend on what the grid reports.
        wanted[row][column] = ToUtf8(text);
        // A text that is being typed holds the rows where they are.
        if (grid.GetEditedRow()) {
            wish.Keys({VK_RETURN});
        }
        Show(wish, row);
        wish.Click(grid, Middle(row, column), "the cell");
        const auto grow = [&] {
            if (wish.Maybe(4)) {
                wish.Note("sees new records come");
                Grow(3);
                // New records are only appended, so those from the old size on are the new ones:
                // with 9 wanted and 12 records, 9 to 11 are copied. The earlier ones are not, as
                // this would hide a text that went to the wrong record.
                for (std::size_t added = wanted.size(); added < records.size(); ++added) {
                    wanted.push_back(records[added]);
                }
            }
        };
        grow();
        // A click need not have opened the editor; F2 does so only if it is missing.
        if (!grid.GetEditedRow()) {
            wish.Keys({VK_F2});
        }
        wish.SelectAll(::GetFocus());
        // The text is typed in two parts so that records can arrive while the editor holds an
        // unfinished text, and once more before it is finished.
        wish.Type(text.Left(1));
        grow();
        wish.Type(text.Mid(1));
        grow();
        wish.Finish(other);
    }

    CEdit other;
    std::vector<Record> records;
};

TEST_F(VirtualWishes, TheProgramsRecordHoldsWhatWasWrittenIntoItsLine) {
    const auto fulfil = [&](user::Wish& wish) {
        records.clear();
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        // At least one record comes, so Write always finds a row to choose.
        Grow(wish.Pick({1, 9, 60, 200}));
        std::vector<Record> wanted = records;
        for (int changes = wish.Number(1, 4); changes > 0; --changes) {
            Write(wish, wanted);
        }
        // Taking the keyboard away from the grid ends what may still be edited, before the records
        // are compared.
        wish.Click(other, user::MiddleOf(other), "another control");
        EXPECT_EQ(records, wanted);
    };
    user::TryWishes(fulfil, 60);
}

}  // namespace
