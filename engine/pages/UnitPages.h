#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "engine/pages/ExtentPages.h"
#include "engine/pages/FreeSpace.h"
#include "engine/pages/PageStore.h"
#include "engine/records/StoredTable.h"

namespace engine {

/// Pages of a unit in one extent; bit n = its nth page.
struct UnitExtent {
    ExtentId extent;
    std::uint8_t pages = 0;
    /// Those that the allocation pages give to the unit, and the free-space page calls in use. The others count only
    /// where their own header names the unit, so none of them can be missing from the backup.
    std::uint8_t expected = 0;
    /// Those that the allocation pages give to the unit, in use or not.
    std::uint8_t listed = 0;
};

/// The pages of one unit in ascending order, whichever way they are known: from the allocation chain, and after a pass
/// over everything from the pages' own headers too.
///
/// Nothing is listed beforehand but the allocation pages, one for 4 GB, so the first pages of a table of any size come
/// at once.
class UnitPages {
public:
    /// `unlisted`: more pages of the unit, which its lists don't have. Throws `Contradiction` when the allocation chain
    /// is broken and no pass was made.
    UnitPages(const PageStore& store, const Unit& unit, const std::vector<PageId>& unlisted = {})
        : UnitPages(store, unit, unlisted, store.filing()) {}
    /// The same pages as `other` has of this unit, also where a pass was made since.
    UnitPages(const PageStore& store, const Unit& unit, const UnitPages& other)
        : UnitPages(store, unit, {}, other.filing_) {
        singles_ = other.singles_;
    }

    UnitPages(const UnitPages&) = delete;
    UnitPages& operator=(const UnitPages&) = delete;

    /// Whether the pass over everything was made before this began. One that another reader makes later doesn't count:
    /// what it finds is not known here.
    bool isFiled() const { return filing_ != nullptr; }

    /// The allocation page at which the chain breaks off, or none.
    PageId lostMap() const { return lostMap_; }
    /// Whether it was given to another unit while the backup ran, and nothing is damaged.
    bool isLostMapLate() const { return isLostMapLate_; }

    /// Whether the unit got or lost extents while the backup ran, or even its lists.
    bool isListLate() const { return isListLate_; }
    /// Whether the backup may lack the extent given last, since the server took it too late.
    bool mayBeTooLate() const { return isListLate_ || freeSpace_.isLate(); }

    /// Of the extent given last: nothing tells which of its pages are in use, so freed ones may be among them.
    bool isFreeSpaceLost() const { return freeSpace_.isLost(); }

    /// The next extent with pages of the unit. Index pages may be among them.
    std::optional<UnitExtent> next();

    /// `next` will answer the first extent from here on.
    void seek(ExtentId extent) { from_ = extent; }

    /// Those of some pages that the unit has by its lists, ascending as they are.
    std::vector<PageId> among(std::span<const FiledRun> some);

    /// Whether `next` gives this page at some time. It goes on behind it then.
    bool has(PageId page);
    /// The same of the server's own lists alone.
    bool hasListed(PageId page);

private:
    UnitPages(const PageStore& store, const Unit& unit, const std::vector<PageId>& unlisted, const PageFiling* filing);

    struct AllocationMap {
        PageId id;
        ExtentId first;  // of the range it covers
        LogPosition lastChange;
    };

    void readChain(const Unit& unit);
    void readLinked(UnitId unit, PageId page);
    PageId findStart(UnitId unit) const;
    std::optional<UnitExtent> nextUpTo(ExtentId last);
    UnitExtent extentAround(PageId page);
    std::uint8_t newerThanList(const UnitExtent& extent) const;
    /// The first extent from `from_` on: by the single pages, by the allocation pages, and by the pass over everything.
    UnitExtent nextSingle() const;
    UnitExtent nextMapped();
    UnitExtent nextFiled() const;
    /// Of those that its lists give it. None where they were changed while the backup ran.
    ExtentId nextOwn(ExtentId from);

    const PageStore& store_;
    const UnitId owner_;
    const PageFiling* const filing_;
    FreeSpace freeSpace_;
    ExtentId from_;
    std::vector<ExtentPages> singles_;  // pages in extents shared with other units
    std::vector<AllocationMap> maps_;
    PageId lostMap_;
    bool isLostMapLate_ = false;
    bool isListLate_ = false;
    std::span<const FiledRun> filed_;
    const AllocationMap* loaded_ = nullptr;
    std::array<char, pageSize> mapPage_{};
    std::string_view bits_;  // of the loaded map
};

}  // namespace engine
