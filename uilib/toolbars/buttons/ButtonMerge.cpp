#include "uilib/toolbars/buttons/ButtonMerge.h"

#include <algorithm>

#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

namespace {

constexpr std::ptrdiff_t kGone = -1;

/// A menu has only its name to be known by.
bool IsSameButton(const CZavuToolbarButton& one, const CZavuToolbarButton& other) {
    return one.GetRuntimeClass() == other.GetRuntimeClass() && one.nCommandId == other.nCommandId &&
           one.IsSeparator() == other.IsSeparator() &&
           (one.IsSeparator() || IsRealCommand(one.nCommandId) || one.strText == other.strText);
}

bool LooksTheSame(const CZavuToolbarButton& one, const CZavuToolbarButton& other) {
    const auto lookOf = [](const CZavuToolbarButton& button) {
        return std::tuple(button.strText, button.GetImage(), button.bUserImage, button.bShowImage, button.bShowText,
                          button.bVisible);
    };
    return lookOf(one) == lookOf(other);
}

/// Where each of `before` is in `now`, as far as their order has stayed.
template <class List>
std::vector<std::ptrdiff_t> FindAgain(const List& before, const List& now) {
    const std::ptrdiff_t count = std::ssize(before);
    const std::ptrdiff_t countNow = std::ssize(now);
    // How many there are in the same order from these two on.
    std::vector lengths(static_cast<std::size_t>(count + 1), std::vector<int>(static_cast<std::size_t>(countNow + 1)));
    for (std::ptrdiff_t i = count - 1; i >= 0; --i) {
        for (std::ptrdiff_t j = countNow - 1; j >= 0; --j) {
            lengths[i][j] = IsSameButton(*before[i], *now[j]) ? lengths[i + 1][j + 1] + 1
                                                              : std::max(lengths[i + 1][j], lengths[i][j + 1]);
        }
    }
    std::vector found(static_cast<std::size_t>(count), kGone);
    for (std::ptrdiff_t i = 0, j = 0; i < count && j < countNow;) {
        if (IsSameButton(*before[i], *now[j])) {
            found[i++] = j++;
        } else {
            lengths[i + 1][j] >= lengths[i][j + 1] ? ++i : ++j;
        }
    }
    return found;
}

template <class List>
List Merge(const List& base, List mine, List theirs);

template <class Button>
std::unique_ptr<Button> MergeButton(const Button& base, std::unique_ptr<Button> mine, std::unique_ptr<Button> theirs) {
    auto* const menu = dynamic_cast<CZavuToolbarMenuButton*>(mine.get());
    auto* const theirMenu = dynamic_cast<CZavuToolbarMenuButton*>(theirs.get());
    const bool isMineNew = !LooksTheSame(base, *mine);
    if (menu && theirMenu) {
        const auto& former = dynamic_cast<const CZavuToolbarMenuButton&>(static_cast<const CZavuToolbarButton&>(base));
        (isMineNew ? menu : theirMenu)->subItems =
            Merge(former.subItems, std::move(menu->subItems), std::move(theirMenu->subItems));
    }
    return isMineNew ? std::move(mine) : std::move(theirs);
}

template <class List>
List Merge(const List& base, List mine, List theirs) {
    const std::vector<std::ptrdiff_t> inMine = FindAgain(base, mine);
    const std::vector<std::ptrdiff_t> inTheirs = FindAgain(base, theirs);
    /// A button of the result, and where it is in `mine`.
    struct Placed {
        std::ptrdiff_t place;
        typename List::value_type button;
    };
    std::vector<Placed> merged;
    for (std::ptrdiff_t place = 0; place < std::ssize(theirs); ++place) {
        const auto former = std::ranges::find(inTheirs, place) - inTheirs.begin();
        if (former == std::ssize(base)) {
            merged.push_back({kGone, std::move(theirs[place])});
        } else if (inMine[former] != kGone) {
            merged.push_back({inMine[former],
                              MergeButton(*base[former], std::move(mine[inMine[former]]), std::move(theirs[place]))});
        }
    }
    auto next = merged.begin();
    for (std::ptrdiff_t place = 0; place < std::ssize(mine); ++place) {
        if (const auto present = std::ranges::find(merged, place, &Placed::place); present != merged.end()) {
            next = std::next(present);
            continue;
        }
        const bool isNew = std::ranges::find(inMine, place) == inMine.end();
        const bool isNewInBoth = isNew && std::ranges::any_of(merged, [&](const Placed& other) {
                                     return other.place == kGone && !other.button->IsSeparator() &&
                                            IsSameButton(*other.button, *mine[place]);
                                 });
        if (isNew && !isNewInBoth) {
            next = std::next(merged.insert(next, {place, std::move(mine[place])}));
        }
    }
    List result;
    for (Placed& each : merged) {
        const bool isNeeded = !each.button->IsSeparator() || (!result.empty() && !result.back()->IsSeparator());
        if (isNeeded) {
            result.push_back(std::move(each.button));
        }
    }
    if (!result.empty() && result.back()->IsSeparator()) {
        result.erase(std::prev(result.end()));
    }
    return result;
}

}  // namespace

CZavuButtonList MergeButtons(const CZavuButtonList& base, CZavuButtonList mine, CZavuButtonList theirs) {
    return Merge(base, std::move(mine), std::move(theirs));
}
