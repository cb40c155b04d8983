#pragma once

#include <cstdint>
#include <deque>
#include <string_view>
#include <vector>

#include "tests/support/Page.h"

namespace support {

inline constexpr std::uint32_t pagesPerExtent = 8;

/// Takes finished pages. Extents are numbered in the order in which they stand in the backup.
class PageSink {
public:
    virtual ~PageSink() = default;
    virtual void write(std::uint64_t extent, PageId id, std::string_view page) = 0;
};

/// The data files of a database: hands out pages in ascending order and keeps the maps that say which are in use.
///
/// Nothing is held but the maps, so that a database may be larger than the memory. A page may be written again.
class Storage {
public:
    Storage(PageSink& sink, const Database& database, PageProtection protection);

    /// The first page of eight that belong to one unit. The file itself may have that one for its free-space map.
    PageId takeExtent();
    /// One page of an extent that several units share.
    PageId takeSingle();
    /// A page of a shared or own extent is in use from now on.
    void setUsed(PageId page, bool isShared, bool isAllocationMap);
    void write(Page& page);

    /// Writes the maps and the pages that describe the files. `allocationUnits` is the first page of that table.
    void finish(PageId allocationUnits);

    std::uint64_t extents() const { return extents_; }
    /// Pages of a file in the backup.
    std::uint32_t pagesOf(std::size_t file) const;
    /// With the extents that are free.
    std::uint32_t sizeOf(std::size_t file) const;
    std::size_t files() const { return files_.size(); }

private:
    struct File {
        std::uint16_t id = 0;
        std::vector<std::uint32_t> order;  // by extent: its place in the backup
        std::vector<std::uint8_t> state;   // by page: the byte of the free-space map
        std::uint32_t used = 0;            // extents
    };

    void openFile();
    std::uint32_t nextExtent();
    void writeFormerContent(const File& file);
    void writeMaps(const File& file);
    void writeBoot(PageId allocationUnits);

    PageSink& sink_;
    const Database& database_;
    PageProtection protection_;
    std::deque<File> files_;
    std::uint64_t extents_ = 0;
    PageId shared_{};  // the next free page of the shared extent
};

/// The pages of one heap, index or store of large values, and the chain of maps that leads to them.
class AllocationUnit {
public:
    AllocationUnit(Storage& storage, PageOwner owner) : storage_(storage), owner_(owner) {}

    PageOwner owner() const { return owner_; }

    /// The next page: eight single ones first, then whole extents.
    PageId take();

    /// Starts again with the pages taken so far. What is written twice keeps its place this way.
    void rewind() { cursor_ = 0; }

    /// Writes the allocation maps.
    void finish();

    PageId firstPage() const { return pages_.empty() ? PageId{} : pages_.front(); }
    PageId firstMap() const { return maps_.empty() ? PageId{} : maps_.front().self; }
    std::uint64_t usedPages() const { return pages_.size() + maps_.size(); }
    std::uint64_t pageCount() const { return pages_.size(); }

    /// Pages of the last extent that hold nothing.
    std::vector<PageId> unusedPages() const;

private:
    struct Map {
        PageId self;
        PageId first;
        std::vector<PageId> singles;
        std::vector<char> bits;
    };

    Map& mapOf(PageId page);

    Storage& storage_;
    PageOwner owner_;
    std::vector<PageId> pages_;
    std::vector<Map> maps_;
    std::size_t cursor_ = 0;
    PageId extent_{};  // the next free page of the last extent
};

}  // namespace support
