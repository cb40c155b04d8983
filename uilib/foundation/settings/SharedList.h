#pragma once

#include <algorithm>
#include <vector>

// What the user arranges belongs to the program. Its windows, and all that run at the same time, store it in the same
// place, each as a change to what is there. See `CZavuSettingsSection`.

/// For entries that are a number, or a key with its value.
struct CZavuPlainEntries {
    template <class Entry>
    static bool IsSame(const Entry& one, const Entry& other) {
        return one == other;
    }
    /// When both are new, only one can stay.
    template <class Entry>
    static bool AreRivals(const Entry& one, const Entry& other) {
        if constexpr (requires { one.first; }) {
            return one.first == other.first;
        } else {
            return one == other;
        }
    }
    /// What has become of one that is in all three.
    template <class Entry>
    static Entry Join(const Entry& /*base*/, Entry mine, Entry /*theirs*/) {
        return mine;
    }
};

struct CZavuFoundAgain {
    std::ptrdiff_t place = -1;  ///< -1: it is gone
    bool hasMoved = false;      ///< past others
};

/// Where each entry of `before` is in `now`.
template <class Rules, class List>
std::vector<CZavuFoundAgain> FindAgain(const List& before, const List& now) {
    const std::ptrdiff_t count = std::ssize(before);
    const std::ptrdiff_t countNow = std::ssize(now);
    // How many there are in the same order from these two on.
    std::vector lengths(static_cast<std::size_t>(count + 1), std::vector<int>(static_cast<std::size_t>(countNow + 1)));
    for (std::ptrdiff_t i = count - 1; i >= 0; --i) {
        for (std::ptrdiff_t j = countNow - 1; j >= 0; --j) {
            lengths[i][j] = Rules::IsSame(before[i], now[j]) ? lengths[i + 1][j + 1] + 1
                                                             : std::max(lengths[i + 1][j], lengths[i][j + 1]);
        }
    }
    std::vector<CZavuFoundAgain> found(static_cast<std::size_t>(count));
    for (std::ptrdiff_t i = 0, j = 0; i < count && j < countNow;) {
        if (Rules::IsSame(before[i], now[j])) {
            found[i++].place = j++;
        } else {
            lengths[i + 1][j] >= lengths[i][j + 1] ? ++i : ++j;
        }
    }
    for (std::ptrdiff_t j = 0; j < countNow; ++j) {
        if (std::ranges::find(found, j, &CZavuFoundAgain::place) == found.end()) {
            for (std::ptrdiff_t i = 0; i < count; ++i) {
                if (found[i].place < 0 && Rules::IsSame(before[i], now[j])) {
                    found[i] = {j, true};
                    break;
                }
            }
        }
    }
    return found;
}

/// Both began with `base`. Answers `theirs` with all that has become of it in `mine`.
template <class Rules = CZavuPlainEntries, class List>
List MergeLists(const List& base, List mine, List theirs) {
    constexpr std::ptrdiff_t kNotMine = -1;
    const std::vector<CZavuFoundAgain> inMine = FindAgain<Rules>(base, mine);
    const std::vector<CZavuFoundAgain> inTheirs = FindAgain<Rules>(base, theirs);
    struct Placed {
        std::ptrdiff_t place;  ///< in `mine`
        typename List::value_type entry;
    };
    const auto join = [&](std::ptrdiff_t former) {
        const std::ptrdiff_t own = inMine[former].place;
        return Placed{own, Rules::Join(base[former], std::move(mine[own]), std::move(theirs[inTheirs[former].place]))};
    };
    std::vector<Placed> merged;
    for (std::ptrdiff_t place = 0; place < std::ssize(theirs); ++place) {
        const auto former = std::ranges::find(inTheirs, place, &CZavuFoundAgain::place) - inTheirs.begin();
        if (former == std::ssize(base)) {
            merged.push_back({kNotMine, std::move(theirs[place])});
        } else if (inMine[former].place >= 0 && !inMine[former].hasMoved) {
            merged.push_back(join(former));
        }
    }
    auto next = merged.begin();
    for (std::ptrdiff_t place = 0; place < std::ssize(mine); ++place) {
        auto present = std::ranges::find(merged, place, &Placed::place);
        if (present == merged.end()) {
            const auto former = std::ranges::find(inMine, place, &CZavuFoundAgain::place) - inMine.begin();
            if (former < std::ssize(base)) {
                if (inTheirs[former].place < 0) {
                    continue;
                }
                present = merged.insert(next, join(former));
            } else {
                present = std::ranges::find_if(merged, [&](const Placed& other) {
                    return other.place == kNotMine && Rules::AreRivals(other.entry, mine[place]);
                });
                if (present == merged.end()) {
                    present = merged.insert(next, Placed{});
                }
                *present = {place, std::move(mine[place])};
            }
        }
        next = std::next(present);
    }
    List result;
    std::ranges::transform(merged, std::back_inserter(result), [](Placed& each) { return std::move(each.entry); });
    return result;
}
