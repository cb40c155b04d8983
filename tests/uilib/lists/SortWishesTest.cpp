// Clicks on its titles bring the rows of a list into the order that somebody wants, by one column or by several.

#include <algorithm>
#include <array>
#include <optional>

#include "tests/hands/Wishes.h"
#include "tests/uilib/lists/ListsHost.h"
#include "uilib/controls/lists/ListCtrl.h"

namespace {

constexpr int kColumns = 4;
// Four columns of 80 take 320 of the list's 400 pixels, so each title can be reached without
// scrolling.
constexpr int kWidth = 80;
using Row = std::array<int, kColumns>;

// A row's item data is its index in `figures`. The figures therefore stay where they were added
// while the rows of the control move about.
class Figures : public CZavuListCtrl {
public:
    std::vector<Row> figures;

private:
    int CompareRows(LPARAM first, LPARAM second, int column) override {
        const auto figure = [&](LPARAM row) {
            return figures[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)];
        };
        // Negative puts the first row ahead when sorting upwards. The figures run from 1 to 3, so
        // the difference cannot overflow.
        return figure(first) - figure(second);
    }
};

/// Somebody with a list, and what they have made of it.
class Sorting {
public:
    Sorting(user::Wish& wish, CWnd& host) : wish_(wish) {
        list_.Create(WS_CHILD | WS_VISIBLE | LVS_REPORT, CRect(0, 0, 400, 250), &host, 1);
        list_.ModifyStyleEx(0, wish.ExStyle());
        // Follow reads the same flag, so the header and the model agree on what Shift does.
        list_.GetThemedHeader().m_bMultiColumnSort = isForSeveral_;
        for (int column = 0; column < kColumns; ++column) {
            list_.InsertColumn(column, CString(static_cast<WCHAR>(u'A' + column)), LVCFMT_LEFT, kWidth);
        }
        // No rows at all is a valid draw; the arrows are still checked then.
        for (int row = 0, count = wish.Number(0, 30); row < count; ++row) {
            Row figures{};
            // Only three values, so that many rows are equal in a column and the order from
            // earlier clicks shows.
            std::ranges::generate(figures, [&wish] { return wish.Number(1, 3); });
            list_.figures.push_back(figures);
            wanted_.push_back(row);
            list_.SetItemData(list_.InsertItem(row, u""), static_cast<DWORD_PTR>(row));
        }
    }

    // One step of the user. Widening a column, letting go elsewhere and looking elsewhere leave
    // the model alone, so the next Check expects the same order and arrows as before. The numbers
    // 5 to 8 all lead to Arrange.
    void Wish() {
        const int column = wish_.Number(0, kColumns - 1);
        switch (wish_.Number(1, 8)) {
            case 1:
                return Widen(column);
            case 2:
                return LetGoElsewhere(column);
            case 3:
                return wish_.LookElsewhere();
            case 4:
                return ClickTwice(column);
            default:
                return Arrange();
        }
    }

    // Item data tells which original row stands where. An arrow is 1 for upwards, -1 for downwards
    // and 0 for a column that does not sort.
    void Check() const {
        std::vector<int> rows;
        for (int row = 0; row < list_.GetItemCount(); ++row) {
            rows.push_back(static_cast<int>(list_.GetItemData(row)));
        }
        EXPECT_EQ(rows, wanted_);
        for (int column = 0; column < kColumns; ++column) {
            EXPECT_EQ(list_.GetThemedHeader().GetSortState(column), arrows_[static_cast<std::size_t>(column)])
                << column;
        }
    }

private:
    CPoint PlaceOf(int column) const {
        CRect title;
        list_.GetThemedHeader().GetItemRect(column, &title);
        // Keeps 10 pixels away from both edges, where a press would take hold of the divider. For
        // the second title, from 80 to 160, x lies between 90 and 150.
        return {title.left + wish_.Number(10, kWidth - 10), title.CenterPoint().y};
    }
    HWND Titles() const { return list_.GetThemedHeader().m_hWnd; }

    /// The title clicked last decides first, and those before it order what is equal there.
    void Follow(int column, bool isAddition) {
        int& arrow = arrows_[static_cast<std::size_t>(column)];
        // Has to be read before the arrows are cleared. Both 0 and -1 lead to 1, and 1 leads to
        // -1.
        const int direction = arrow > 0 ? -1 : 1;
        // In a list that sorts by one column, a click with Shift counts as a plain one.
        if (!isAddition || !isForSeveral_) {
            arrows_ = {};
        }
        arrow = direction;
        // Stability keeps the order of earlier clicks among equals. Downwards the figures are
        // negated instead of the result being reversed, so 3 and 1 become -3 and -1, and equal
        // rows still keep their order.
        std::ranges::stable_sort(wanted_, [&](int one, int other) {
            const auto figure = [&](int row) {
                return list_.figures[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)] * direction;
            };
            return figure(one) < figure(other);
        });
    }
    void Click(int column, bool isAddition) {
        const std::string what = "title " + std::to_string(column);
        // Lives until the end of the function and so spans the click.
        std::optional<user::HeldKey> shift;
        if (isAddition) {
            wish_.Note("holds Shift");
            shift.emplace(VK_SHIFT);
        }
        wish_.Click(Titles(), PlaceOf(column), what);
        Follow(column, isAddition);
    }

    /// By some columns, each up or down: the least important first.
    void Arrange() {
        std::array columns{0, 1, 2, 3};
        // Shuffles by swapping each place, from the last down, with one at or before it, so every
        // order of the columns can come up.
        for (std::size_t place = kColumns; place > 1; --place) {
            std::swap(columns[place - 1],
                      columns[static_cast<std::size_t>(wish_.Number(0, static_cast<int>(place) - 1))]);
        }
        const int count = wish_.Number(1, kColumns);
        std::array<int, kColumns> directions{};
        for (int step = 0; step < count; ++step) {
            const auto column = static_cast<std::size_t>(columns[static_cast<std::size_t>(step)]);
            directions[column] = wish_.Pick({-1, 1});
            // One or two clicks are enough: an unsorted column that should go down turns to 1
            // first and then to -1. Only the first column is clicked without Shift, which clears
            // what was sorted before.
            do {
                Click(static_cast<int>(column), step > 0);
            } while (arrows_[column] != directions[column]);
        }
        // Judges the order without the model: the column clicked last is compared first, and an
        // earlier one only on a tie. Rows equal in all the chosen columns may stand either way.
        const auto isBefore = [&](int one, int other) {
            for (int step = count - 1; step >= 0; --step) {
                const auto column = static_cast<std::size_t>(columns[static_cast<std::size_t>(step)]);
                const int difference = (list_.figures[static_cast<std::size_t>(one)][column] -
                                        list_.figures[static_cast<std::size_t>(other)][column]) *
                                       directions[column];
                if (difference != 0) {
                    return difference < 0;
                }
            }
            return false;
        };
        // Comparing neighbours is enough, and it skips lists with fewer than two rows.
        for (int row = 1; row < list_.GetItemCount(); ++row) {
            EXPECT_FALSE(
                isBefore(static_cast<int>(list_.GetItemData(row)), static_cast<int>(list_.GetItemData(row - 1))))
                << row;
        }
    }
    void ClickTwice(int column) {
        wish_.Note("clicks twice on title " + std::to_string(column));
        user::DoubleClick(Titles(), PlaceOf(column));
        // A double click counts as two plain clicks: an unsorted column ends at -1, and one that
        // went up goes up again.
        Follow(column, false);
        Follow(column, false);
    }
    void LetGoElsewhere(int column) {
        wish_.Note("lets go of title " + std::to_string(column) + " elsewhere");
        // Pressed on the title but released over the rows, which is no click, so Follow is not
        // called.
        user::Press(Titles(), PlaceOf(column));
        user::Mouse(list_, {200, 200});
        user::Release(list_, {200, 200});
    }
    void Widen(int column) {
        CRect title;
        list_.GetThemedHeader().GetItemRect(column, &title);
        wish_.Note("drags the edge of title " + std::to_string(column) + " and brings it back");
        const CPoint edge(title.right - 1, title.CenterPoint().y);
        user::Drag(Titles(), edge, edge + CSize(20, 0));
        // The divider is now 20 pixels further right and is dragged from there. The width has to
        // come back to kWidth, because PlaceOf counts on it.
        user::Drag(Titles(), edge + CSize(20, 0), edge);
    }

    user::Wish& wish_;
    // Its initializer draws from wish_, so it has to be declared after it.
    const bool isForSeveral_ = !wish_.Maybe(3);
    // Mutable, so that the const methods reach it as a non-const object.
    mutable Figures list_;
    // The item data of the rows, in the order they should stand in.
    std::vector<int> wanted_;
    std::array<int, kColumns> arrows_{};
};

TEST(SortWishes, TheRowsStandInTheOrderThatWasWanted) {
    ListsHost host;
    const auto fulfil = [&host](user::Wish& wish) {
        // Made anew for each run and gone before the host, which is the parent of its list.
        Sorting sorting(wish, host);
        for (int wishes = wish.Number(1, 6); wishes > 0; --wishes) {
            sorting.Wish();
            sorting.Check();
        }
    };
    user::TryWishes(fulfil);
}

}  // namespace
