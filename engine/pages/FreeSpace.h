#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <utility>

#include "engine/pages/PageStore.h"

namespace engine {

/// Tells which pages are in use, from the pages that keep account of it. Keeps the last ones, so that pages asked for
/// in order cost nothing. Belongs to one thread.
class FreeSpace {
public:
    /// So many extents have their account on one page.
    static constexpr std::uint32_t extentsTold = 1011;
    /// The first extent that the same page tells of.
    static ExtentId firstToldWith(ExtentId extent) { return {extent.file, extent.number / extentsTold * extentsTold}; }

    /// Those that are in use by what the free-space page says, right or wrong. All of them when it is lost.
    static std::uint8_t usedPages(const PageStore& store, ExtentId extent);

    explicit FreeSpace(const PageStore& store) : store_(store) {}

    /// Those that tables may have. All of them when the free-space page is lost, or makes no sense: `isLost` then says
    /// so.
    std::uint8_t allocatedPages(ExtentId extent);
    bool isLost() const { return isLost_; }
    /// True once for each page that has no checksum: what it says should be held against the table's own pages.
    bool needsProof() { return std::exchange(isUnproven_, false) && !isLost_; }
    void distrust() { isLost_ = true; }
    /// Whether the page asked last was changed while the backup ran.
    bool isLate() const { return isLate_; }

    /// Whether nobody has the extent, so that pages which say that they lie there are old copies. False also when that
    /// is not known. Where no checksum guards the page that says so, the pages' own states must agree.
    bool isFree(ExtentId extent);

private:
    bool contradictsFreeExtents(ExtentId first);
    bool isCalledFree(ExtentId extent);

    const PageStore& store_;
    std::array<char, pageSize> page_{};
    PageId current_;
    bool isLost_ = false;
    bool isLate_ = false;
    bool isUnproven_ = false;
    std::array<char, pageSize> extentsPage_{};
    PageId currentExtents_;
    std::string_view freeExtents_;  // a bit for each
    bool areExtentsLate_ = false;
    bool areExtentsGuarded_ = false;
};

}  // namespace engine
