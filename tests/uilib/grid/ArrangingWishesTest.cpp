// Rows that somebody groups, sorts and filters by the headers are those that they want, in the order that they want.

#include <array>

#include "tests/hands/Wishes.h"
#include "tests/uilib/grid/GridFixture.h"
#include "uilib/grid/view/DrawingScopes.h"

namespace {

constexpr int kColumns = 4;

class ArrangingWishes : public FixtureOf<CZavuGridCtrl> {
protected:
    /// By columns.
    using Choice = std::array<std::string, kColumns>;

    ArrangingWishes() {
        grid.m_Options.groupByBox = true;
        Fill(grid, 0, kColumns, 100);
        grid.EnableFilterBar();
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
        grid.RemoveAllRows();
        while (Columns().GetGroupColumnCount() > 0) {
            grid.RemoveGroupByColumn(Columns().GetGroupColumn(0));
        }
        for (int column = 0; column < kColumns; ++column) {
            grid.RemoveSortColumn(column);
        }
        grid.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        Columns().EnableMultiSort(wish.Maybe());
        lines.clear();
        for (int rows = wish.Number(1, 14); rows > 0; --rows) {
            CZavuGridRow* const row = AddRow(grid, {});
            Choice& line = lines.emplace_back();
            for (int column = 0; column < kColumns; ++column) {
                line[column] = std::string(1, static_cast<char>('a' + column)) + std::to_string(wish.Number(1, 4));
                row->GetItem(column)->SetValue(_variant_t(FromUtf8(line[column])));
            }
        }
        grid.AdjustLayout();
        user::Pump();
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

    /// What is seen is to be this.
    Texts Wanted(const std::vector<int>& groups, const std::array<int, kColumns>& sorting, const Choice& filter) {
        std::vector<Choice> rows = lines;
        for (int column = kColumns - 1; column >= 0; --column) {
            if (sorting[column] != 0) {
                SortBy(rows, column, sorting[column] < 0);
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
            if (std::ranges::equal(row, filter, [](const std::string& text, const std::string& part) {
                    return text.find(part) != text.npos;
                })) {
                texts.push_back(row[0] + " " + row[1] + " " + row[2] + " " + row[3]);
            }
        }
        return texts;
    }
    static void SortBy(std::vector<Choice>& rows, int column, bool falls) {
        std::ranges::stable_sort(rows, [&](const Choice& first, const Choice& second) {
            return falls ? second[column] < first[column] : first[column] < second[column];
        });
    }

    std::vector<Choice> lines;
};

TEST_F(ArrangingWishes, RowsAreGroupedSortedAndFilteredAsWasWanted) {
    user::TryWishes([&](user::Wish& wish) {
        Reset(wish);
        std::vector<int> groups;
        std::array<int, kColumns> sorting{};
        Choice filter;
        for (int steps = wish.Number(1, 6); steps > 0; --steps) {
            const int column = wish.Number(0, kColumns - 1);
            switch (wish.Number(1, 3)) {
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
                default:
                    filter[column] = wish.Pick({"", "1", "2", "3"});
                    wish.Note("filters column " + std::to_string(column));
                    wish.Enter(*Columns().GetColumnFilterEdit(column), FromUtf8(filter[column]));
            }
            EXPECT_EQ(Shown(grid), Wanted(groups, sorting, filter));
        }
    });
}

}  // namespace
