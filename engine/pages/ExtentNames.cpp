#include "engine/pages/ExtentNames.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

namespace engine {

ExtentNames::Name ExtentNames::at(std::uint64_t position, const char* pages) {
    std::vector<ExtentId> claims = map_.claimsOf(pages, pageSize);
    const auto isClaimed = [&](std::optional<ExtentId> extent) {
        return extent && std::ranges::find(claims, *extent) != claims.end();
    };
    const auto most = mostClaimed(claims);
    // Where bytes are missing, pages of two extents may have come together, and only the next ones tell.
    if (position >= lookedTo_ && most && most != plannedAt(position) && !isAsPlanned(position + 1)) {
        lookAhead(position);
    }
    std::optional<ExtentId> extent = plannedAt(position);
    if (!isClaimed(extent)) {
        const auto following = last_ ? std::optional(last_->plus(1)) : std::nullopt;
        extent = isClaimed(following) ? following : most;
        extent = extent && isOldContent(pages, *extent) ? std::nullopt : extent;
    }
    last_ = extent;
    std::erase(claims, extent);
    return {extent, mostClaimed(claims)};
}

/// True also where nothing tells.
bool ExtentNames::isAsPlanned(std::uint64_t position) const {
    const std::vector<ExtentId> claims = plan_.empty() ? std::vector<ExtentId>() : map_.claimsAt(position);
    const auto planned = plannedAt(position);
    return claims.empty() || (planned && std::ranges::find(claims, *planned) != claims.end());
}

std::optional<ExtentId> ExtentNames::plannedAt(std::uint64_t position) const {
    return extentAt(plan_, position - static_cast<std::uint64_t>(shift_));
}

/// Whether the extent lies where it should, and its pages have become others there. Of a download that was resumed too
/// early, both copies are the same.
bool ExtentNames::isOldContent(const char* pages, ExtentId extent) const {
    const auto planned = positionIn(plan_, extent);
    for (unsigned place = 0; planned && place < pagesPerExtent; ++place) {
        const char* const page = pages + place * pageSize;
        std::array<char, claimLength> other;
        if (claimedExtent(page, place) == extent) {
            map_.readPage(*planned + static_cast<std::uint64_t>(shift_), place, other.data(), other.size());
            if (claimedExtent(other.data(), place) == extent) {
                return !std::equal(other.begin(), other.end(), page);
            }
        }
    }
    return false;
}

/// Believes what most of the next extents agree on. Where they don't, the order is another one, and tells nothing for a
/// while.
void ExtentNames::lookAhead(std::uint64_t position) {
    constexpr std::uint64_t looks = 16;
    const std::uint64_t end = std::min(position + looks, map_.length());
    std::map<std::int64_t, std::uint64_t> votes;
    for (std::uint64_t next = position; next < end; ++next) {
        std::set<std::int64_t> shifts;
        for (const ExtentId claim : map_.claimsAt(next)) {
            if (const auto planned = positionIn(plan_, claim)) {
                shifts.insert(static_cast<std::int64_t>(next - *planned));
            }
        }
        for (const std::int64_t shift : shifts) {
            ++votes[shift];
        }
    }
    const auto most = std::ranges::max_element(votes, {}, [](const auto& vote) { return vote.second; });
    if (most != votes.end() && 2 * most->second > end - position) {
        shift_ = most->first;
    } else {
        lookedTo_ = end;
    }
}

}  // namespace engine
