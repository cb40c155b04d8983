/*
 * Answers from the differential's own change maps which extents it holds. Every query goes through
 * `mapOf`, which reads a map page on first need, judges whether it can be believed, and keeps the
 * verdict, even a lost one, in `maps_`. The mutex guards that cache alone.
 */
#include "engine/pages/ChangedExtents.h"

#include <algorithm>
#include <array>
#include <bit>

#include "engine/pages/PageStore.h"
#include "engine/records/PageFlaw.h"

namespace engine {

namespace {

constexpr unsigned placeOfMap = 6;  // in the first extent that it covers

}  // namespace

PageId ChangedExtents::mapFor(ExtentId extent) {
    return ExtentId{extent.file, extent.number / extentsPerMap * extentsPerMap}.page(placeOfMap);
}

bool ChangedExtents::contains(ExtentId extent) const {
    if (extent == firstExtent) {
        return true;  // the map itself lies there
    }
    const std::optional<std::string>& map = mapOf(extent);
    const std::size_t bit = extent.number % extentsPerMap;
    return map && ((*map)[bit / 8] >> bit % 8 & 1) != 0;
}

// `most` must be above zero once a bit is set, as it divides. With 100 set bits and `most` 8 the
// step is 13, which picks indexes 0 to 91, eight extents.
std::vector<ExtentId> ChangedExtents::some(std::size_t most) const {
    std::vector<ExtentId> all;
    const std::string bits = mapOf(firstExtent).value_or("");
    for (std::uint32_t byte = 0; byte < bits.size(); ++byte) {
        for (auto left = static_cast<std::uint8_t>(bits[byte]); left != 0; left &= left - 1) {
            all.push_back({firstExtent.file, 8 * byte + static_cast<std::uint32_t>(std::countr_zero(left))});
        }
    }
    std::vector<ExtentId> some;
    for (std::size_t i = 0; i < all.size(); i += all.size() / most + 1) {
        some.push_back(all[i]);
    }
    return some;
}

bool ChangedExtents::isAnyLost() const {
    // Loads the first map before the lock is taken, since `mapOf` locks the same non-recursive
    // mutex.
    mapOf(firstExtent);
    const std::lock_guard lock(mutex_);
    return std::ranges::any_of(maps_, [](const auto& map) { return !map.second; });
}

/// Of the map that begins with this extent: whether it denies what is there. The first extent is always there.
bool ChangedExtents::lacksSamples(ExtentId first, std::string_view bits) const {
    const auto isDenied = [&](ExtentId extent) {
        const std::uint32_t bit = extent.number - first.number;
        // A claim outside this map's range isn't denied, so a sample with one such claim proves
        // nothing against the map.
        return extent > first && extent.file == first.file && bit < extentsPerMap &&
               (bits[bit / 8] >> bit % 8 & 1) == 0;
    };
    return std::ranges::any_of(takeSamples_(), [&](const std::vector<ExtentId>& claims) {
        return !claims.empty() && std::ranges::all_of(claims, isDenied);
    });
}

// The reference stays valid after unlocking: `std::map` nodes don't move, and a stored entry is
// never replaced. Both callbacks run under the lock, so they must not call back into this object.
const std::optional<std::string>& ChangedExtents::mapOf(ExtentId extent) const {
    const PageId id = mapFor(extent);
    const std::lock_guard lock(mutex_);
    if (const auto known = maps_.find(id); known != maps_.end()) {
        return known->second;
    }
    std::array<char, pageSize> page;
    const bool isThere = read_(id, page.data()) && PageHeader(page.data()).type == PageType::ChangedMap;
    const std::string_view bits = isThere ? extentBits(page.data()) : std::string_view();
    // Where no checksum tells, a part of the map may have been overwritten.
    const bool isLost = bits.empty() || (!hasChecksum(page.data()) && lacksSamples(ExtentId::of(id), bits));
    return maps_[id] = isLost ? std::nullopt : std::optional(std::string(bits));
}

}  // namespace engine
