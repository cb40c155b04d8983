#include "engine/pages/ChangedExtents.h"

#include <algorithm>
#include <array>

#include "engine/pages/PageStore.h"

namespace engine {

namespace {

constexpr std::uint32_t extentsPerMap = 63904;
constexpr unsigned placeOfMap = 6;  // in the first extent that it covers
constexpr std::size_t recordHead = 4;

}  // namespace

bool ChangedExtents::contains(ExtentId extent) const {
    if (extent == firstExtent) {
        return true;  // the map itself lies there
    }
    const std::optional<std::string>& map = mapOf(extent);
    const std::size_t bit = recordHead * 8 + extent.number % extentsPerMap;
    return map && bit / 8 < map->size() && ((*map)[bit / 8] >> bit % 8 & 1) != 0;
}

bool ChangedExtents::isAnyLost() const {
    mapOf(firstExtent);
    const std::lock_guard lock(mutex_);
    return std::ranges::any_of(maps_, [](const auto& map) { return !map.second; });
}

const std::optional<std::string>& ChangedExtents::mapOf(ExtentId extent) const {
    const PageId id = ExtentId{extent.file, extent.number / extentsPerMap * extentsPerMap}.page(placeOfMap);
    const std::lock_guard lock(mutex_);
    if (const auto known = maps_.find(id); known != maps_.end()) {
        return known->second;
    }
    std::array<char, pageSize> page;
    const bool isThere = read_(id, page.data()) && PageHeader(page.data()).type == PageType::ChangedMap;
    return maps_[id] = isThere ? std::optional(std::string(recordAt(page.data(), 1))) : std::nullopt;
}

}  // namespace engine
