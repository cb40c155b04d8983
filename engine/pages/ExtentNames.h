#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/container/ExtentMap.h"

namespace engine {

/// Tells which extents pages are to somebody who goes through a stretch of them from front to back.
///
/// It is the one that should lie there by the server's own maps, as soon as one page says the same: the others may not
/// be in use, and hold what the disk had before. Where bytes are missing or too many before it, most extents around
/// tell how many.
class ExtentNames {
public:
    ExtentNames(const ExtentMap& map, std::span<const ExtentRun> plan) : map_(map), plan_(plan) {}

    struct Name {
        std::optional<ExtentId> extent;  // none where no page tells
        std::optional<ExtentId> other;   // if it is not what it seems
    };
    /// Of the eight pages that lie at a position, the next one each time.
    Name at(std::uint64_t position, const char* pages);

private:
    std::optional<ExtentId> plannedAt(std::uint64_t position) const;
    bool isAsPlanned(std::uint64_t position) const;
    bool isOldContent(const char* pages, ExtentId extent) const;
    void lookAhead(std::uint64_t position);

    const ExtentMap& map_;
    const std::span<const ExtentRun> plan_;
    std::int64_t shift_ = 0;      // of the extents around, behind their planned places
    std::uint64_t lookedTo_ = 0;  // for the shift
    std::optional<ExtentId> last_;
};

}  // namespace engine
