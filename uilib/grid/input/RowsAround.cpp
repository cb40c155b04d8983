#include "uilib/grid/input/RowsAround.h"

#include <cmath>
#include <utility>

#include "platform/base/text/Characters.h"

namespace grid_rows_around {

namespace {

// There is one measure, the likeness: the logarithm of how much more likely texts are those of one record than of two.
// So what several texts and rows tell is added.
constexpr double kAsARule = 1;    ///< for what is so as a rule, but not always
constexpr double kClearly = 0.9;  ///< by which a record must be more like one row than like any other
constexpr double kAllSame = 5;    ///< for the texts of a record that was the only one with all of these

/// As "Tea" or "Room 5". Prices, amounts and times don't.
bool BeginsWithLetter(const CString& text) {
    const std::u16string_view view = text.View();
    const auto first = std::ranges::find_if(view, [](WCHAR character) { return IsCharAlphaNumeric(character); });
    return first != view.end() && !IsCharDigit(*first);
}

bool IsNumber(const CString& text, int number) {
    CString digits;
    digits.Format(u"%d", number);
    return text == digits;
}

std::ptrdiff_t CountKnown(std::span<const Row> rows) {
    return std::ranges::count_if(rows, [](const Row& row) { return !row.empty(); });
}

std::ptrdiff_t Count(std::span<const Row> rows, std::size_t column, const CString& text) {
    return std::ranges::count_if(rows, [&](const Row& row) { return column < row.size() && row[column].text == text; });
}

/// What the texts of former rows and of those in their places now tell.
class Evidence {
public:
    Evidence(const Place& place, std::span<const Row> now) : m_Place(place), m_Now(now) {
        for (std::size_t column = 0; column < place.GetRow().size(); ++column) {
            m_Kept.push_back(GetKept(column));
        }
        for (const Row& former : place.rows) {
            std::vector<Weight>& weights = m_Weights.emplace_back();
            for (std::size_t column = 0; column < std::min(former.size(), m_Kept.size()); ++column) {
                weights.push_back(
                    Weigh(former[column], column, place.GetFirst() + static_cast<int>(m_Weights.size()) - 1));
            }
            std::vector<double>& likenesses = m_Likenesses.emplace_back();
            for (const Row& row : now) {
                likenesses.push_back(GetLikeness(m_Likenesses.size() - 1, row));
            }
        }
    }

    double GetLikeness(std::size_t former, const Row& row) const {
        double likeness = m_Weights[former].empty() || row.empty() ? -HUGE_VAL : kAsARule;
        for (std::size_t column = 0; column < std::min(m_Weights[former].size(), row.size()); ++column) {
            const auto& [typed, isAwaited] = m_Place.rows[former][column];
            const CString& text = row[column].text;
            const double same = typed == text ? 1 : isAwaited ? GetSameLetters(typed, text) : 0;
            likeness += same > 0 ? same * m_Weights[former][column].same : m_Weights[former][column].other;
        }
        return likeness;
    }
    /// How well all other records fit the rows of now in their former order. `taken`: without that one, where the
    /// record itself stands then. `isInOrder`: between the same neighbours as before.
    double GetCommon(int taken = -1, bool isInOrder = false) const {
        const int here = m_Place.GetIndex();
        std::vector<double> best(m_Now.size() + 1);
        for (int former = 0; former < std::ssize(m_Place.rows); ++former) {
            double diagonal = 0;
            for (int index = 0; index < std::ssize(m_Now) && former != here; ++index) {
                const bool isFree = index != taken && (!isInOrder || (former < here) == (index < taken));
                const double likeness = isFree ? m_Likenesses[former][index] : 0;
                double& most = best[index + 1];
                diagonal = std::exchange(most, std::max({most, best[index], diagonal + likeness}));
            }
        }
        return best.back();
    }

private:
    struct Weight {
        double same;   ///< where the text still stands
        double other;  ///< where another one does
    };

    /// Which part of the column's texts still stands in it. Data that is new in all rows was computed.
    double GetKept(std::size_t column) const {
        double kept = 1;
        double all = 1;
        for (const Row& former : m_Place.rows) {
            if (&former != &m_Place.GetRow() && column < former.size()) {
                kept += Count(m_Now, column, former[column].text) > 0;
                ++all;
            }
        }
        return std::min(kept / all, 0.8);
    }
    /// A text that few rows show tells much. The share is squared, since it is smaller yet in the whole table.
    Weight Weigh(const Cell& cell, std::size_t column, int row) const {
        if ((cell.isAwaited && cell.text.IsEmpty()) || IsNumber(cell.text, row) || IsNumber(cell.text, row + 1)) {
            return {0, 0};  // the next record has that number when this one is gone
        }
        // Words name a record. The program may have computed other data, but mostly not in the first column.
        const bool isWord = BeginsWithLetter(cell.text);
        const double kept = isWord || column == 0 ? 0.9 : m_Kept[column];
        const auto count = std::max(Count(m_Place.rows, column, cell.text), Count(m_Now, column, cell.text));
        const auto all = std::max(CountKnown(m_Place.rows), CountKnown(m_Now));
        const double share = static_cast<double>(count) / (static_cast<double>(all) + 0.5);
        const double same = std::max(0., std::log(kept / (share * share)));
        if (cell.isAwaited) {
            return {same + kAsARule, -kAsARule};  // the program takes what the user enters
        }
        return {isWord ? same : std::min(same, kAsARule), std::log(1 - kept)};
    }

    const Place& m_Place;
    std::span<const Row> m_Now;
    std::vector<double> m_Kept;                     ///< of each column
    std::vector<std::vector<Weight>> m_Weights;     ///< of each former text
    std::vector<std::vector<double>> m_Likenesses;  ///< of each former row to each of now
};

}  // namespace

double GetSameLetters(const CString& typed, const CString& text) {
    const auto getLetters = [](const CString& from) {
        std::u16string letters;
        for (const WCHAR character : from.View()) {
            if (IsCharAlphaNumeric(character)) {
                letters += ToLowerCase(character);
            }
        }
        return letters;
    };
    std::u16string shorter = getLetters(typed);
    std::u16string longer = getLetters(text);
    if (shorter.size() > longer.size()) {
        std::swap(shorter, longer);
    }
    std::size_t found = 0;
    for (const char16_t letter : longer) {
        found += found < shorter.size() && letter == shorter[found];
    }
    return found > 0 && found == shorter.size() ? static_cast<double>(found) / static_cast<double>(longer.size()) : 0;
}

bool IsSameTable(const Place& place, std::span<const Row> now) {
    const double common = Evidence(place, now).GetCommon();
    return common > 0 && 3 * common >= Evidence(place, place.rows).GetCommon();
}

std::optional<int> FindRow(const Place& place, std::span<const Row> now, int count,
                           const std::function<Row(int)>& read) {
    const auto isSame = [&place](const Row& row) {
        return std::ranges::equal(place.GetRow(), row, {}, &Cell::text, &Cell::text);
    };
    const bool wasAlone = std::ranges::count_if(place.rows, isSame) == 1;
    if (wasAlone && std::ranges::count_if(now, isSame) > 1) {
        return std::nullopt;
    }
    const Evidence evidence(place, now);
    const auto getOwn = [&](const Row& row) {
        return evidence.GetLikeness(place.GetIndex(), row) + (wasAlone && isSame(row) ? kAllSame : 0);
    };
    const auto getMoved = [&](int row) { return -std::log(std::abs(row - place.row) + 1); };  // it has hardly gone far
    const double others = evidence.GetCommon();
    const double gone = others + (count < place.count ? 2 * kAsARule : 0);
    std::optional<int> found;
    double most = -HUGE_VAL;
    double second = -HUGE_VAL;
    const auto compare = [&](int row, double likeness) {
        if (likeness > most) {
            found = row;
            second = std::exchange(most, likeness);
        } else {
            second = std::max(second, likeness);
        }
    };
    const bool isChanged = std::ranges::any_of(place.GetRow(), &Cell::isAwaited);
    for (int index = 0; index < std::ssize(now); ++index) {
        double around = evidence.GetCommon(index, true);
        if (isChanged && others - around < kClearly) {
            around += kAsARule;  // another one has hardly come just where the changed one has gone
        }
        const int row = place.GetFirst() + index;
        const double stays = row == place.row ? kAsARule : 0;
        compare(row, getOwn(now[index]) + stays + std::max(around, evidence.GetCommon(index) + getMoved(row)));
    }
    // None can be more like it than one that shows all the same.
    const int end = place.GetFirst() + static_cast<int>(now.size());
    const bool mayBeElsewhere = read && getOwn(place.GetRow()) + others + getMoved(end) > most - kClearly;
    for (int row = 0; mayBeElsewhere && row < count; ++row) {
        const bool isAround = row >= place.GetFirst() && row < end;
        const Row other = isAround ? Row() : read(row);
        // Where rows have gone, the record may be among them, and one far away that is only like it is another one.
        const bool mayBeIt = count >= place.count || isSame(other);
        compare(row, mayBeIt ? getOwn(other) + others + getMoved(row) : -HUGE_VAL);
    }
    // Its place only tells which of two it is, not that it is still there.
    const double bonus = found == place.row ? kAsARule : 0;
    return most - second < kClearly || most - bonus - gone < kClearly ? std::nullopt : found;
}

}  // namespace grid_rows_around
