#include "uilib/grid/input/RowsAround.h"

#include <algorithm>

#include "platform/base/text/Characters.h"

namespace grid_rows_around {

namespace {

/// As "ofice" and "Office", or "12,5" and "12.50": all letters and digits of one are in the other.
bool IsRespelled(const CString& typed, const CString& text) {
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
    return found > 0 && found == shorter.size();
}

bool IsSame(const Cell& former, const Cell& now) {
    return former.text == now.text ||
           (former.isAwaited && (former.text.IsEmpty() || IsRespelled(former.text, now.text)));
}

/// Above 0 where the first text is the same, as a name or an order's number, and what the user has entered: a program
/// computes others anew. The more of these are the same, the higher it is.
int GetLikeness(const Row& former, const Row& now) {
    int same = 0;
    for (std::size_t column = 0; column < std::min(former.size(), now.size()); ++column) {
        if (IsSame(former[column], now[column])) {
            ++same;
        } else if (column == 0 || former[column].isAwaited) {
            return 0;
        }
    }
    return same == 0 ? 0 : std::max(1, 2 * same - static_cast<int>(former.size()) + 1);
}

/// The most that both have in common in the same order.
int CountCommon(std::span<const Row> before, std::span<const Row> now) {
    std::vector<int> best(now.size() + 1);
    for (const Row& row : before) {
        int diagonal = 0;
        for (std::size_t index = 0; index < now.size(); ++index) {
            const int former = best[index + 1];
            best[index + 1] = std::max({former, best[index], diagonal + GetLikeness(row, now[index])});
            diagonal = former;
        }
    }
    return best.back();
}

int CountCommonAround(std::span<const Row> before, int place, std::span<const Row> now) {
    std::vector<Row> others(before.begin(), before.end());
    others.erase(others.begin() + place);
    return CountCommon(others, now);
}

}  // namespace

bool IsSameTable(std::span<const Row> before, int place, std::span<const Row> now) {
    const int common = CountCommonAround(before, place, now);
    return common > 0 && 3 * common >= CountCommonAround(before, place, before);
}

std::optional<int> FindPlace(std::span<const Row> before, int place, std::span<const Row> now) {
    if (!IsSameTable(before, place, now)) {
        return std::nullopt;
    }
    const int common = CountCommonAround(before, place, now);
    std::optional<int> found;
    int most = 0;
    for (int index = 0; index < std::ssize(now); ++index) {
        const int likeness = GetLikeness(before[place], now[index]);
        const int around = CountCommon(before.first(place), now.first(index)) +
                           CountCommon(before.subspan(place + 1), now.subspan(index + 1));
        // It is none that one of the others must be.
        if (likeness == 0 || around < common) {
            continue;
        }
        const int worth = 2 * likeness + (index == place);
        if (worth >= most) {
            found = worth > most ? std::optional(index) : std::nullopt;
            most = worth;
        }
    }
    return found;
}

}  // namespace grid_rows_around
