/*
 * Lays out the pages of a database's files and hands them to a sink. Allocation units take pages
 * from the storage, first single ones from shared extents and then extents of their own, and note
 * them in their maps. A file's list of extents translates page numbers into places in the sink,
 * which run on across files and leave out holes. The units have to take their pages and finish
 * before the storage does, because its closing maps are built from the page states gathered until
 * then.
 */
#include "tests/support/Storage.h"

#include <cstring>

#include "tests/support/Bytes.h"
#include "tests/support/Encoding.h"

namespace support {

namespace {

constexpr std::uint32_t pagesPerFreeSpaceMap = 8088;
// One bit for each extent of 8 pages: 7988 map bytes * 8 bits * 8 pages = 511232. This number and
// mapBytes have to change together.
constexpr std::uint32_t pagesPerAllocationMap = 511232;
constexpr std::uint32_t bootPage = 9;
constexpr std::uint32_t noExtent = ~0U;
constexpr PageOwner filePages{0, 99};

// Flags of the byte that File::state keeps for a page; writeMaps copies that byte into the free
// space map.
constexpr std::uint8_t usedState = 0x40, sharedState = 0x20, mapState = 0x10, fullState = 0x04;

constexpr std::size_t mapBytes = 7988;
constexpr std::uint16_t mapHeadSize = 94;
constexpr std::size_t mapHeadAt = Page::headerSize, mapBitsAt = mapHeadAt + mapHeadSize + 4;

// Pages whose place is set by their number: the start of the file, a free space map at multiples
// of 8088, and four maps at places 0, 1, 6 and 7 of an interval. Allocation must step over them,
// since writeMaps fills them at the end.
bool isFixedPage(std::uint32_t page) {
    const std::uint32_t inInterval = page % pagesPerAllocationMap;
    return page < 4 || page % pagesPerFreeSpaceMap == 0 || inInterval < 2 || inInterval == 6 || inInterval == 7;
}

/// A map page: a head record and one with the bits.
Page mapPage(PageType type, PageId id, PageOwner owner, std::string_view head, const std::vector<char>& bits) {
    Page page(type, id, owner, 90);
    std::string record("\0\0\x5e\0", 4);
    record += head;
    record.resize(mapHeadSize);
    page.add(record);
    record.assign(bits.begin(), bits.end());
    page.add(std::string("\0\0\x38\x1f", 4) + record);
    return page;
}

}  // namespace

Storage::Storage(PageSink& sink, const Database& database, PageProtection protection)
    : sink_(sink), database_(database), protection_(protection) {
    openFile();
}

void Storage::openFile() {
    // File 2 is the log.
    const std::size_t number = files_.size();
    files_.push_back(
        {.id = static_cast<std::uint16_t>(number == 0 ? 1 : number + 2), .order = {}, .state = {}, .used = 0});
    nextExtent();
    if (number == 0) {
        // The second extent has the boot page; its other pages are free for all.
        const std::uint32_t second = nextExtent();
        // takeSingle starts from here, handing out page 8, stepping over the boot page 9 and going
        // on with page 10.
        shared_ = {1, second * pagesPerExtent};
    }
}

// Extends the last file by one extent and returns its number within that file. With gapEvery at 4,
// extents 0 to 3 adjoin, 4 becomes a hole and 5 is returned.
std::uint32_t Storage::nextExtent() {
    File& file = files_.back();
    if (database_.gapEvery && file.order.size() > 1 && file.used % database_.gapEvery == 0) {
        const auto first = static_cast<std::uint32_t>(file.order.size()) * pagesPerExtent;
        // A hole is not written, so it must not cover a page that needs a map.
        if (!isFixedPage(first)) {
            file.order.push_back(noExtent);
            file.state.resize(file.order.size() * pagesPerExtent);
        }
    }
    // The counter runs across files, so the sink sees one unbroken row of extents.
    file.order.push_back(static_cast<std::uint32_t>(extents_++));
    file.state.resize(file.order.size() * pagesPerExtent);
    ++file.used;
    return static_cast<std::uint32_t>(file.order.size() - 1);
}

PageId Storage::takeExtent() {
    const std::size_t number = files_.size() - 1;
    // A file is full by its written pages, holes not counted. Once the list of sizes is used up,
    // the last file grows without limit.
    if (number < database_.filePages.size() && pagesOf(number) >= database_.filePages[number]) {
        openFile();
    }
    std::uint32_t extent = nextExtent();
    // The first extent of an interval has four map pages in it, so it is added to the file but not
    // given out.
    while (extent * pagesPerExtent % pagesPerAllocationMap == 0) {
        extent = nextExtent();
    }
    return {files_.back().id, extent * pagesPerExtent};
}

PageId Storage::takeSingle() {
    // Either fetches a new shared extent or moves past a reserved page, until a page is found that
    // may be given away.
    while (!shared_ || shared_.page == bootPage || isFixedPage(shared_.page)) {
        if (!shared_) {
            shared_ = takeExtent();
        } else {
            ++shared_.page;
        }
    }
    const PageId taken = shared_;
    ++shared_.page;
    // Without this the next call would run on into the following extent, which may belong to one
    // unit alone.
    if (shared_.page % pagesPerExtent == 0) {
        shared_ = {};
    }
    return taken;
}

void Storage::setUsed(PageId page, bool isShared, bool isAllocationMap) {
    // File numbers go 1, 3, 4, because 2 is the log; this turns them back into the indexes 0, 1,
    // 2.
    File& file = files_[page.file == 1 ? 0 : page.file - 2U];
    file.state[page.page] = static_cast<std::uint8_t>(usedState | fullState | (isShared ? sharedState : 0) |
                                                      (isAllocationMap ? mapState : 0));
}

void Storage::write(Page& page) {
    const PageId id = page.id();
    const File& file = files_[id.file == 1 ? 0 : id.file - 2U];
    // The page must lie in a real extent: a hole has noExtent here instead of a place in the sink.
    sink_.write(file.order[id.page / pagesPerExtent], id, page.finish(protection_));
}

// Counts what is written, whereas sizeOf also includes the holes and so gives the range of page
// numbers.
std::uint32_t Storage::pagesOf(std::size_t file) const {
    return files_[file].used * pagesPerExtent;
}

std::uint32_t Storage::sizeOf(std::size_t file) const {
    return static_cast<std::uint32_t>(files_[file].order.size()) * pagesPerExtent;
}

void Storage::finish(PageId allocationUnits) {
    for (const File& file : files_) {
        if (database_.isOnUsedDisk) {
            writeFormerContent(file);
        }
        writeMaps(file);
    }
    writeBoot(allocationUnits);
}

/// Disks are given out by whole extents, so another database's pages lie exactly in place.
void Storage::writeFormerContent(const File& file) {
    constexpr std::uint32_t distance = 3;  // from where they lay in that one, in extents
    constexpr std::string_view row("\x10\0\x08\0\x2A\0\0\0\x01\0\0", 11);
    const PageOwner owners[] = {{0, 5}, {0, 34}, {256, 0x61}};  // every database has such units
    const auto extents = static_cast<std::uint32_t>(file.order.size());
    for (std::uint32_t number = 0; number < extents * pagesPerExtent; ++number) {
        const std::uint32_t extent = number / pagesPerExtent;
        // Pages in use, holes and reserved pages are left alone, so this has to run after the last
        // page was taken.
        if (file.order[extent] == noExtent || (file.state[number] & usedState) || isFixedPage(number) ||
            number == bootPage) {
            continue;
        }
        // The header gets the number of a page three extents further on, wrapping at the end,
        // while the sink gets the true one: in a file of 10 extents, page 65 claims to be page 9.
        const std::uint32_t former = (extent + distance) % extents * pagesPerExtent + number % pagesPerExtent;
        Page page(PageType::Data, {file.id, former}, owners[extent % std::size(owners)], 8);
        page.add(row);
        sink_.write(file.order[extent], {file.id, number}, page.finish(protection_));
    }
}

void Storage::writeMaps(const File& file) {
    const auto pages = static_cast<std::uint32_t>(file.state.size());
    Page header(PageType::FileHeader, {file.id, 0}, filePages);
    header.add(std::string("\x30\0\x08\0\0\0\0\0\0\0\0\0", 12) + utf16(database_.name));
    write(header);

    for (std::uint32_t base = 0; base < pages; base += pagesPerFreeSpaceMap) {
        // Page 0 is the file header, so the first map moves to page 1; later ones stand at the
        // start of their own range.
        Page map(PageType::FreeSpace, {file.id, base ? base : 1}, filePages);
        std::string bytes("\0\0\x9c\x1f", 4);
        for (std::uint32_t p = base; p < base + pagesPerFreeSpaceMap; ++p) {
            const bool isOwn = p < pages && isFixedPage(p);
            // Fixed pages do not pass through setUsed, so they are marked here. Places beyond the
            // end of the file stay 0.
            bytes += static_cast<char>(p >= pages ? 0 : isOwn ? usedState | fullState : file.state[p]);
        }
        map.add(bytes);
        write(map);
    }

    for (std::uint32_t base = 0; base < pages; base += pagesPerAllocationMap) {
        // A set bit is a free extent.
        std::vector<char> free(mapBytes, static_cast<char>(0xFF));
        const std::vector<char> none(mapBytes);
        for (std::uint32_t e = 0; e < mapBytes * 8 && base / pagesPerExtent + e < file.order.size(); ++e) {
            // Holes and extents beyond the end keep their bit and count as free. Extent 10 clears
            // bit 2 of byte 1.
            if (file.order[base / pagesPerExtent + e] != noExtent) {
                free[e / 8] = static_cast<char>(free[e / 8] & ~(1 << e % 8));
            }
        }
        // In the first interval pages 0 and 1 are taken by the header and the free space map, so
        // these two maps move to 2 and 3.
        const std::uint32_t first = base ? 0 : 2;
        const struct {
            PageType type;
            std::uint32_t place;
            const std::vector<char>& bits;
        } maps[] = {{PageType::AllocationMap, first, free},
                    {PageType::SharedMap, first + 1, none},
                    {PageType::ChangedMap, 6, none},
                    {PageType::BulkChangedMap, 7, none}};
        for (const auto& map : maps) {
            Page page = mapPage(map.type, {file.id, base + map.place}, filePages, {}, map.bits);
            if (map.type == PageType::ChangedMap) {
                put<std::uint32_t>(page.at(44), 0xFFFFFFFF);  // begun anew with the backup, when all was written
            }
            write(page);
        }
    }
}

void Storage::writeBoot(PageId allocationUnits) {
    constexpr std::size_t nameCharacters = 128;
    Page boot(PageType::Boot, {1, bootPage}, filePages);
    std::string record(1504, '\0');
    // With the next byte this is 0x05E0, low byte first, which is 1504, the length of the record.
    record[2] = static_cast<char>(0xE0);
    record[3] = 5;
    // Offsets below are counted from the start of the page, but the record begins after the page
    // header.
    const auto field = [&](std::size_t pageOffset) { return record.data() + pageOffset - Page::headerSize; };
    put<std::uint16_t>(field(100), database_.version);
    put<std::uint16_t>(field(102), database_.version);
    std::memset(field(148), ' ', nameCharacters * 2);
    const std::string name = utf16(database_.name);
    std::memcpy(field(148), name.data(), std::min(name.size(), nameCharacters * 2));
    put<std::uint32_t>(field(444), log_part::checkpoint);
    put<std::uint32_t>(field(448), database_.checkpoint);
    put<std::uint32_t>(field(488), database_.collation);
    std::memcpy(field(612), allocationUnits.stored().data(), 6);
    boot.add(record);
    write(boot);
}

// Pages the unit already holds are handed out again while the cursor stands before their end.
// Beyond that, the first eight are single pages and the ninth opens an extent of the unit's own.
PageId AllocationUnit::take() {
    if (cursor_ < pages_.size()) {
        return pages_[cursor_++];
    }
    constexpr std::size_t singlePages = 8;
    const bool isShared = pages_.size() < singlePages;
    PageId page;
    if (isShared) {
        page = storage_.takeSingle();
        Map& map = mapOf(page);
        map.singles.push_back(page);
    } else {
        if (!extent_) {
            extent_ = storage_.takeExtent();
            Map& map = mapOf(extent_);
            // Map bits count from the start of the map's interval, not of the file.
            const std::uint32_t extent = (extent_.page - map.first.page) / pagesPerExtent;
            map.bits[extent / 8] = static_cast<char>(map.bits[extent / 8] | 1 << extent % 8);
            // An extent may begin with a free space map, as at page 8088; the unit then starts at
            // 8089.
            extent_.page += isFixedPage(extent_.page) ? 1 : 0;
        }
        page = extent_;
        ++extent_.page;
        if (extent_.page % pagesPerExtent == 0) {
            extent_ = {};
        }
    }
    storage_.setUsed(page, isShared, false);
    pages_.push_back(page);
    ++cursor_;
    return page;
}

// Finds the map for the interval of the page, or begins one: page 600000 belongs to the map that
// starts at 511232. The new map's own page is a shared single page and is not counted among the
// unit's pages.
AllocationUnit::Map& AllocationUnit::mapOf(PageId page) {
    const PageId first{page.file, page.page / pagesPerAllocationMap * pagesPerAllocationMap};
    for (Map& map : maps_) {
        if (map.first == first) {
            return map;
        }
    }
    const PageId self = storage_.takeSingle();
    storage_.setUsed(self, true, true);
    maps_.push_back({self, first, {}, std::vector<char>(mapBytes)});
    return maps_.back();
}

void AllocationUnit::finish() {
    for (std::size_t i = 0; i < maps_.size(); ++i) {
        const Map& map = maps_[i];
        // Where the range begins and the single pages stand, as bytes 136 and 142 of the page.
        std::string head(36, '\0');
        // Six bytes here and six for each of at most eight singles fill the head exactly: 4 + 36 +
        // 6 + 48 = 94, the size to which mapPage cuts it.
        head += map.first.stored();
        for (const PageId single : map.singles) {
            head += single.stored();
        }
        Page page = mapPage(PageType::IndexAllocation, map.self, owner_, head, map.bits);
        // The maps form a chain in the order they were begun, with an empty id at both ends.
        page.link(i ? maps_[i - 1].self : PageId{}, i + 1 < maps_.size() ? maps_[i + 1].self : PageId{});
        storage_.write(page);
    }
}

std::vector<PageId> AllocationUnit::unusedPages() const {
    std::vector<PageId> pages;
    // Lists the rest of the extent being filled, up to its last page. The test for an empty list
    // lets the loop start on an extent's first page; with no open extent the result is empty.
    for (PageId page = extent_; page && (pages.empty() || page.page % pagesPerExtent); ++page.page) {
        pages.push_back(page);
    }
    return pages;
}

}  // namespace support
