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

    // ---- filters ----

    /// By the list under the column's button.
    void TickValues(user::Wish& wish, int column, const std::set<std::string>& wanted) {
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

    /// What is seen is to be this.
    Texts Wanted(const std::vector<int>& groups, const std::array<int, kColumns>& sorting, const Choice& filter,
                 const Values& ticked) {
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
            for (const int column : groups) {
                isNew = isNew || row[column] != (*former)[column];
                if (isNew) {
                    texts.push_back(std::string("[") + static_cast<char>('A' + column) + ": " + row[column] + "]");
                }
            }
            former = &row;
            // A heading stays also without its rows.
            bool isSeen = true;
            for (int column = 0; column < kColumns; ++column) {
                isSeen = isSeen && row[column].find(filter[column]) != std::string::npos &&
                         (ticked[column].empty() || ticked[column].contains(row[column]));
            }
            if (isSeen) {
                texts.push_back(row[order[0]] + " " + row[order[1]] + " " + row[order[2]] + " " + row[order[3]]);
            }
        }
        return texts;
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
    std::vector<int> order;  ///< the columns from the start
};

TEST_F(ArrangingWishes, RowsAreGroupedSortedAndFilteredAsWasWanted) {
    CWinApp app(u"Program");
    app.SetRegistryKey(u"Grid test");
    const CZavuAppWorkspace workspace;
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        std::vector<int> groups;
        std::array<int, kColumns> sorting{};
        Choice filter;
        Values ticked;
        for (int steps = wish.Number(1, 6); steps > 0; --steps) {
            const int column = wish.Number(0, kColumns - 1);
            switch (wish.Number(1, 5)) {
                case 1: {
                    const auto present = std::ranges::find(groups, column);
                    if (present != groups.end() && wish.Maybe()) {
                        Ungroup(wish, column);
                        groups.erase(present);
                        break;
                    }
                    // Between two that are there, or before or behind them.
                    const int position = wish.Number(0, static_cast<int>(groups.size()));
                    const auto now = present - groups.begin();
                    if (present == groups.end()) {
                        Group(wish, column, position);
                        groups.insert(groups.begin() + position, column);
                    } else if (position != now && position != now + 1) {
                        Group(wish, column, position);
                        groups.erase(present);
                        groups.insert(groups.begin() + position - (position > now), column);
                    }
                    break;
                }
                case 4: {
                    const int place = wish.Number(0, kColumns - 1);
                    if (order[place] != column) {
                        wish.Note("drags column " + std::to_string(column) + " to place " + std::to_string(place));
                        Drag(Header(column).CenterPoint(), Header(order[place]).CenterPoint());
                        std::erase(order, column);
                        order.insert(order.begin() + place, column);
                    }
                    break;
                }
                case 2: {
                    const int direction = wish.Pick({-1, 1});
                    wish.Note("wants column " + std::to_string(column) + (direction > 0 ? " rising" : " falling"));
                    for (int clicks = 0; Columns().GetColumnState(column) != direction && clicks < 3; ++clicks) {
                        wish.Click(grid, Header(column).CenterPoint(), "the caption");
                    }
                    sorting = Columns().IsMultiSort() ? sorting : std::array<int, kColumns>();
                    sorting[column] = direction;
                    break;
                }
                case 3: {
                    std::set<std::string> present;
                    for (const Choice& line : lines) {
                        present.insert(line[column]);
                    }
                    ticked[column].clear();
                    while (ticked[column].empty()) {
                        std::ranges::copy_if(present, std::inserter(ticked[column], ticked[column].end()),
                                             [&](const std::string&) { return wish.Maybe(); });
                    }
                    TickValues(wish, column, ticked[column]);
                    break;
                }
                default:
                    filter[column] = wish.Pick({"", "1", "2", "3"});
                    wish.Note("filters column " + std::to_string(column));
                    wish.Enter(*Columns().GetColumnFilterEdit(column), FromUtf8(filter[column]));
            }
            EXPECT_EQ(Shown(grid), Wanted(groups, sorting, filter, ticked));
        }
        if (wish.Maybe(4)) {
            EXPECT_EQ(SeenTomorrow(wish), Wanted(groups, sorting, {}, {}));
        }
    });
}

}  // namespace
