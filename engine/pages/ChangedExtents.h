#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/container/ExtentMap.h"

namespace engine {

/// What a differential backup says has changed since its base. It holds exactly these extents: one that can't be found
/// in it is lost, and what the base has in its place tells of another time.
///
/// Thread-safe.
class ChangedExtents {
public:
    /// Gives a page, checked, from the differential alone. False when it can't.
    using ReadPage = std::function<bool(PageId id, char* page)>;

    /// Of some extents that the differential has: to which ones their pages say they belong. Unused pages hold old
    /// content and may name any.
    using TakeSamples = std::function<std::vector<std::vector<ExtentId>>()>;

    ChangedExtents(ReadPage read, TakeSamples takeSamples)
        : read_(std::move(read)), takeSamples_(std::move(takeSamples)) {}

    /// The page with the map that covers the extent.
    static PageId mapFor(ExtentId extent);

    /// False also where the map is lost.
    bool contains(ExtentId extent) const;

    /// So many of the first 4 GB at most, from all over them.
    std::vector<ExtentId> some(std::size_t most) const;

    /// Whether the map that covers the extent is lost, so that older pages may be taken for current ones. Each 4 GB of
    /// each file have a map of their own.
    bool isLost(ExtentId extent) const { return !mapOf(extent); }
    /// The same of the first map and all that were needed so far.
    bool isAnyLost() const;

private:
    static constexpr ExtentId firstExtent{1, 0};

    const std::optional<std::string>& mapOf(ExtentId extent) const;
    bool lacksSamples(ExtentId first, std::string_view bits) const;

    ReadPage read_;
    TakeSamples takeSamples_;
    mutable std::mutex mutex_;
    mutable std::map<PageId, std::optional<std::string>> maps_;
};

}  // namespace engine
