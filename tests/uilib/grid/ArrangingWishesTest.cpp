// Rows that somebody groups, sorts and filters by the headers are those that they want, in the order that they want.

#include <array>
#include <set>

#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"
#include "uilib/controls/lists/CheckListBox.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/grid/filter/GridFilter.h"
#include "uilib/grid/res/resource.h"
#include "uilib/grid/view/DrawingScopes.h"

namespace {

constexpr int kColumns = 4;

class ArrangingWishes : public FixtureOf<CZavuGridCtrl> {
protected:
    /// By columns.
    using Choice = std::array<std::string, kColumns>;
    using Values = std::array<std::set<std::string>, kColumns>;  ///< empty: all

    ArrangingWishes() {
        grid.m_Options.groupByBox = true;
        Fill(grid, 0, kColumns, 100);
        grid.EnableFilterBar();
        grid.EnableFilterPopup();
        grid.MoveWindow(CRect(0, 0, 600, 580));
    }

    CZavuGridColumnsInfo& Columns() { return grid.GetColumnsInfo(); }
    CRect GroupItem(int position) {
        CClientDC dc(&grid);
        const CZavuObjectScope font(&dc, grid.GetTextFont());
        CRect rect;
        grid.GetGroupByBoxItemRect(position, rect, &dc);
        return rect;
    }

    void Reset(user::Wish& wish) {
        grid.ClearFilterBar();
        grid.GetFilter()->RemoveAll();
        grid.RemoveAllRows();
        while (Columns().GetGroupColumnCount() > 0) {
            grid.RemoveGroupByColumn(Columns().GetGroupColumn(0));
        }
        groups.clear();
        sorting.fill(0);
        filter.fill("");
        ticked.fill({});
        closed.clear();
        order.clear();
        for (int column = 0; column < kColumns; ++column) {
            grid.RemoveSortColumn(column);
            Columns().SetColumnOrder(column, column);
            order.push_back(column);
        }
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        Columns().EnableMultiSort(wish.Maybe());
        lines.clear();
        for (int rows = wish.Number(1, 14); rows > 0; --rows) {
            Choice& line = lines.emplace_back();
            for (int column = 0; column < kColumns; ++column) {
                line[column] = std::string(1, static_cast<char>('a' + column)) + std::to_string(wish.Number(1, 4));
            }
        }
        AddLines(grid);
    }

    // ---- groups ----

    /// To the place in the box.
    void Group(user::Wish& wish, int column, int position) {
        const int count = Columns().GetGroupColumnCount();
        const int present = Columns().GetGroupColumnPos(column);
        const CPoint from = present < 0 ? Header(column).CenterPoint() : GroupItem(present).CenterPoint();
        const CRect box = grid.GetGroupByBoxRect();
        const CRect next = position < count ? GroupItem(position) : CRect();
        const CPoint to = count == 0 ? box.CenterPoint()
                          : position < count
                              ? CPoint(wish.Number(next.left + 1, next.CenterPoint().x - 1), next.CenterPoint().y)
                              : CPoint(GroupItem(count - 1).right + wish.Number(0, 50), box.CenterPoint().y);
        wish.Note("drags column " + std::to_string(column) + " to place " + std::to_string(position) +
                  " of the groups");
        Drag(from, to);
    }
    void Ungroup(user::Wish& wish, int column) {
        const bool isBack = wish.Maybe();
        wish.Note("drags group " + std::to_string(column) + (isBack ? " back to its caption" : " away"));
        Drag(GroupItem(Columns().GetGroupColumnPos(column)).CenterPoint(),
             isBack ? Header(column).CenterPoint() : CPoint(wish.Number(10, 500), 300));
    }

    void ChangeGroups(user::Wish& wish, int column) {
        if (!closed.empty()) {
            return;  // other groups, which may be open or not
        }
        const auto present = std::ranges::find(groups, column);
        // Between two that are there, or before or behind them.
        const int position = wish.Number(0, static_cast<int>(groups.size()));
        const auto now = present - groups.begin();
        if (present == groups.end()) {
            Group(wish, column, position);
            groups.insert(groups.begin() + position, column);
        } else if (wish.Maybe()) {
            Ungroup(wish, column);
            groups.erase(present);
        } else if (position != now && position != now + 1) {
            Group(wish, column, position);
            groups.erase(present);
            groups.insert(groups.begin() + position - (position > now), column);
        }
    }
    void OpenOrClose(user::Wish& wish) {
        std::vector<CZavuGridRow*> headings;
        grid.ForEachRow(0, grid.CountShownRows() - 1, [&](CZavuGridRow& row) {
            if (row.IsAutoGroup() && row.GetRect().bottom <= grid.GetListRect().bottom) {
                headings.push_back(&row);
            }
            return true;
        });
        if (headings.empty()) {
            return;
        }
        CZavuGridRow* const heading = wish.Pick(headings);
        // Its first row tells the values.
        const CZavuGridRow* member = heading;
        int level = 0;
        for (const CZavuGridRow* above = heading; (above = above->GetParent());) {
            ++level;
        }
        while (member->IsAutoGroup()) {
            member = member->GetSubItem(0);
        }
        std::string path;
        for (int place = 0; place <= level; ++place) {
            path += ToUtf8(member->GetItem(groups[place])->FormatItem());
        }
        const bool closes = !closed.contains(path);
        wish.Note((closes ? "closes " : "opens ") + path);
        closes ? void(closed.insert(path)) : void(closed.erase(path));
        const CRect row = heading->GetRect();
        CPoint box(row.left, row.CenterPoint().y);
        CZavuGridItemID id;
        CZavuGridItem* item = nullptr;
        for (GridRowArea area{};
             box.x < row.right && (grid.HitTestRow(box, id, item, &area), area != GridRowArea::ExpandBox);) {
            ++box.x;
        }
        switch (wish.Number(1, 3)) {
            case 1:
                return wish.Click(grid, box + CSize(4, 0), "its box");
            case 2:
                wish.Note("by a double click");
                return user::DoubleClick(grid, CPoint(box.x + 40, box.y));
            default:
                wish.Click(grid, CPoint(box.x + 40, box.y), "its name");
                wish.Keys({wish.Maybe()                          ? VK_RETURN
                           : wish.Maybe()                        ? (closes ? VK_SUBTRACT : VK_ADD)
                           : closes != wish.Who().readsFromRight ? VK_LEFT
                                                                 : VK_RIGHT});
        }
    }

    // ---- the header ----

    void Sort(user::Wish& wish, int column) {
        const int direction = wish.Pick({-1, 1});
        wish.Note("wants column " + std::to_string(column) + (direction > 0 ? " rising" : " falling"));
        for (int clicks = 0; Columns().GetColumnState(column) != direction && clicks < 3; ++clicks) {
            wish.Click(grid, Header(column).CenterPoint(), "the caption");
        }
        if (!Columns().IsMultiSort()) {
            sorting.fill(0);
        }
        sorting[column] = direction;
    }
    void Move(user::Wish& wish, int column) {
        const int place = wish.Number(0, kColumns - 1);
        if (order[place] != column) {
            wish.Note("drags column " + std::to_string(column) + " to place " + std::to_string(place));
            Drag(Header(column).CenterPoint(), Header(order[place]).CenterPoint());
            std::erase(order, column);
            order.insert(order.begin() + place, column);
        }
    }
    /// By the list under the column's button.
    void TickValues(user::Wish& wish, int column) {
        std::set<std::string>& wanted = ticked[column];
        std::set<std::string> present;
        for (const Choice& line : lines) {
            present.insert(line[column]);
        }
        wanted.clear();
        while (wanted.empty()) {
            std::ranges::copy_if(present, std::inserter(wanted, wanted.end()),
                                 [&](const std::string&) { return wish.Maybe(); });
        }
        wish.Note("wants of column " + std::to_string(column) + " only " + testing::PrintToString(wanted));
        wish.Click(grid, grid.GetHeaderItemFilterButtonRect(Header(column), column).CenterPoint(), "its button");
        CWnd* const search = CWnd::GetFocus();
        CWnd& dialog = *search->GetParent();
        auto& list = dynamic_cast<CZavuCheckListBox&>(*dialog.GetDlgItem(IDC_ZAVU_GRID_FILTER_VALUES));
        if (wanted.size() == 1 && wish.Maybe()) {
            wish.Type(FromUtf8(*wanted.begin()));
            return wish.Keys({VK_RETURN});
        }
        const auto isTicked = [&](int row) { return list.GetCheck(row) == BST_CHECKED; };
        if (wish.Maybe()) {
            for (int clicks = 0; list.GetCheck(0) != BST_UNCHECKED && clicks < 3; ++clicks) {
                wish.Click(list, CPoint(8, 8), "all");
            }
        }
        const bool byKeys = wish.Maybe();
        if (byKeys && CWnd::GetFocus() == search) {
            wish.Keys({VK_TAB});
        }
        if (byKeys) {
            wish.Keys({VK_HOME});
        }
        for (int row = 1; row < list.GetCount(); ++row) {
            CString value;
            list.GetText(row, value);
            const bool changes = isTicked(row) != wanted.contains(ToUtf8(value));
            if (byKeys) {
                wish.Keys({VK_DOWN});
            }
            if (changes && byKeys) {
                wish.Keys({VK_SPACE});
            } else if (changes) {
                CRect place;
                list.GetItemRect(row, &place);
                wish.Click(list, CPoint(8, place.CenterPoint().y), std::string("the box of ") + ToUtf8(value));
            }
        }
        wish.Maybe() ? wish.Keys({VK_RETURN}) : wish.Click(*dialog.GetDlgItem(IDOK), CPoint(9, 9), "OK");
    }

    // ---- what is to be seen ----

    Texts Wanted() const {
        std::vector<Choice> rows = lines;
        // The one that stands first counts most.
        for (auto column = order.rbegin(); column != order.rend(); ++column) {
            if (sorting[*column] != 0) {
                SortBy(rows, *column, sorting[*column] < 0);
            }
        }
        for (auto column = groups.rbegin(); column != groups.rend(); ++column) {
            SortBy(rows, *column, sorting[*column] < 0);
        }
        Texts texts;
        for (const Choice* former = nullptr; const Choice& row : rows) {
            bool isNew = !former;
            bool isOpen = true;
            std::string path;
            for (const int column : groups) {
                isNew = isNew || row[column] != (*former)[column];
                path += row[column];
                if (isNew && isOpen) {
                    texts.push_back(std::string("[") + static_cast<char>('A' + column) + ": " + row[column] + "]");
                }
                isOpen = isOpen && !closed.contains(path);
            }
            former = &row;
            // A heading stays also without its rows.
            if (isOpen && Passes(row)) {
                texts.push_back(row[order[0]] + " " + row[order[1]] + " " + row[order[2]] + " " + row[order[3]]);
            }
        }
        return texts;
    }
    bool Passes(const Choice& row) const {
        for (int column = 0; column < kColumns; ++column) {
            if (row[column].find(filter[column]) == std::string::npos ||
                (!ticked[column].empty() && !ticked[column].contains(row[column]))) {
                return false;
            }
        }
        return true;
    }
    static void SortBy(std::vector<Choice>& rows, int column, bool falls) {
        std::ranges::stable_sort(rows, [&](const Choice& first, const Choice& second) {
            return falls ? second[column] < first[column] : first[column] < second[column];
        });
    }

    void AddLines(CZavuGridCtrl& target) {
        for (const Choice& line : lines) {
            CZavuGridRow* const row = AddRow(target, {});
            for (int column = 0; column < kColumns; ++column) {
                row->GetItem(column)->SetValue(_variant_t(FromUtf8(line[column])));
            }
        }
        target.AdjustLayout();
        user::Pump();
    }
    /// The program ends, and is started again.
    Texts SeenTomorrow(user::Wish& wish) {
        wish.Note("comes back tomorrow");
        EXPECT_TRUE(grid.SaveState());
        CZavuGridCtrl other;
        other.Create(WS_CHILD | WS_VISIBLE, CRect(0, 0, 600, 580), &owner, 8);
        Fill(other, 0, kColumns, 100);
        other.GetColumnsInfo().EnableMultiSort(Columns().IsMultiSort());
        const bool isFilledFirst = wish.Maybe();
        if (isFilledFirst) {
            AddLines(other);
        }
        EXPECT_TRUE(other.LoadState());
        if (!isFilledFirst) {
            AddLines(other);
        }
        return Shown(other);
    }

    std::vector<Choice> lines;
    // What was wanted until now.
    std::vector<int> order;  ///< the columns from the start
    std::vector<int> groups;
    std::array<int, kColumns> sorting;
    Choice filter;
    Values ticked;
    std::set<std::string> closed;  ///< by the values of their groups
};

TEST_F(ArrangingWishes, RowsAreGroupedSortedAndFilteredAsWasWanted) {
    CWinApp app(u"Program");
    app.SetRegistryKey(u"Grid test");
    const CZavuAppWorkspace workspace;
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        for (int steps = wish.Number(1, 6); steps > 0; --steps) {
            const int column = wish.Number(0, kColumns - 1);
            switch (wish.Number(1, 6)) {
                case 1:
                    ChangeGroups(wish, column);
                    break;
                case 2:
                    Sort(wish, column);
                    break;
                case 3:
                    Move(wish, column);
                    break;
                case 4:
                    TickValues(wish, column);
                    break;
                case 5:
                    filter[column] = wish.Pick({"", "1", "2", "3"});
                    wish.Note("filters column " + std::to_string(column));
                    wish.Enter(*Columns().GetColumnFilterEdit(column), FromUtf8(filter[column]));
                    break;
                default:
                    OpenOrClose(wish);
            }
            EXPECT_EQ(Shown(grid), Wanted());
        }
        if (wish.Maybe(4)) {
            const Texts seen = SeenTomorrow(wish);
            filter.fill("");
            ticked.fill({});
            closed.clear();
            EXPECT_EQ(seen, Wanted());
        }
    });
}

}  // namespace
