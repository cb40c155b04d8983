#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "engine/FreeSpace.h"
#include "engine/PageStore.h"
#include "engine/StoredTable.h"

namespace engine {

/// The pages of one unit in ascending order, whichever way they are known: from the allocation chain, and after a pass
/// over everything from the pages' own headers too.
///
/// Nothing is listed beforehand but the allocation pages, one for 4 GB, so the first pages of a table of any size come
/// at once.
class UnitPages {
public:
    /// Throws `Contradiction` when the allocation chain is broken and no pass was made.
    UnitPages(const PageStore& store, const Unit& unit);

    /// The next extent with pages of the unit. Index pages may be among them.
    std::optional<ExtentPages> next();

    /// `next` will answer the first extent from here on.
    void seek(ExtentId extent);

    /// Whether these pages belong to the unit by its allocation chain. Else nothing but their header said so.
    bool isAllocated(ExtentId extent) const { return extent == allocated_; }

private:
    struct AllocationPage {
        PageId id;
        ExtentId first;  // of the range it covers
    };

    void readChain(PageId first);
    bool loadMap(std::size_t index);
    std::optional<ExtentPages> peekSingle() const;
    std::optional<ExtentPages> peekMap();
    std::optional<ExtentPages> peekFiled();

    const PageStore& store_;
    FreeSpace freeSpace_;
    ExtentId from_;  // nothing before it is answered any more

    std::vector<PageId> singles_;  // pages in extents shared with others
    std::vector<AllocationPage> maps_;
    std::size_t map_ = 0;
    std::size_t loadedMap_ = static_cast<std::size_t>(-1);
    std::array<char, pageSize> mapPage_;
    std::string_view bits_;

    std::span<const FiledRun> filed_;
    std::size_t filedAt_ = 0;
    ExtentId allocated_;
};

}  // namespace engine
