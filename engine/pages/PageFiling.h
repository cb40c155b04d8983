#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Progress.h"
#include "engine/container/ExtentMap.h"
#include "engine/records/StoredTable.h"

namespace engine {

/// Consecutive extents in which a unit owns the same pages.
struct FiledRun {
    UnitId unit = 0;
    ExtentId first;
    std::uint32_t count = 0;
    std::uint8_t pages = 0;
};

/// The data pages of a database by their owner, as the pages' own headers tell it.
///
/// Kept as runs: a table that lies in one piece takes one entry, whatever its size.
class PageFiling {
public:
    /// Reads every extent of the maps once, with all cores, files its pages and settles the maps. Throws `Stopped`.
    PageFiling(std::span<ExtentMap* const> maps, Progress* progress);

    /// Of one owner, ascending by extent, none twice.
    std::span<const FiledRun> pagesOf(UnitId unit) const;

    /// Pages that are not whole, or not there though others of their extent are, whosever they were. Many were never in
    /// use.
    std::span<const FiledRun> brokenPages() const { return broken_; }

    /// Pages that were changed behind the end of their backup, in use or not. They are whole, and a sum says so.
    std::span<const FiledRun> newerPages() const { return newer_; }

    /// Every owner that has pages, ascending.
    std::vector<UnitId> units() const;

private:
    std::vector<FiledRun> runs_;    // ascending by unit and extent
    std::vector<FiledRun> broken_;  // ascending by extent
    std::vector<FiledRun> newer_;
};

}  // namespace engine
