/*
 * Damages a backup file in place, one whole page at a time. The constructor reads the header of
 * each page once and remembers it with its file offset; the later calls let a Choice pick from
 * these remembered headers, which are not refreshed after a page has been changed. overwrite fills
 * pages by chance, while scratch changes the first match and edit builds on scratch by sealing the
 * page anew and, for a late change, calling logChange. Page writes go through replace, so that a
 * page and its repeated copies stay equal.
 */
#include "tests/support/Damage.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "tests/support/Bytes.h"
#include "tests/support/LogBlock.h"

namespace support {

namespace {

/// Numbers of user tables' units start here; smaller ones are the server's own.
constexpr std::uint16_t userUnits = 256;
constexpr std::uint32_t firstUserObject = 1000;  // where units carry the table's id
constexpr std::size_t lastChange = 40;           // of a page

}  // namespace

// Further code must use file_, since the parameter has been moved from. The set needs at least one
// element in runs, and the pages offered to a Choice come from the first one alone.
Damage::Damage(std::filesystem::path file, const WrittenSet& set, std::uint32_t seed)
    : file_(std::move(file)), log_(set.log), seed_(seed) {
    std::ifstream in(file_, std::ios::binary);
    std::string header(Page::headerSize, '\0');
    const auto pagesOf = [&](const WrittenSet::Run& run) {
        std::vector<Place> found;
        for (std::uint64_t at = 0; at < run.length; at += Page::size) {
            in.seekg(static_cast<std::streamoff>(run.offset + at));
            in.read(header.data(), static_cast<std::streamsize>(header.size()));
            // A place whose first byte is not 1, such as one of zeros, gets no entry: it is never
            // offered to a Choice and never serves as the source for OtherPage.
            if (header[0] == 1) {
                found.push_back({describe(header.data()), run.offset + at});
            }
        }
        return found;
    };
    for (const WrittenSet::Run& run : set.runs.front()) {
        std::ranges::copy(pagesOf(run), std::back_inserter(places_));
    }
    repeated_ = pagesOf(set.repeated);
}

// Copies are found by page id, as remembered from the constructor. Without the second write a
// reader could still find the old contents in the repeated pages.
void Damage::replace(std::ostream& file, const Place& place, const std::string& page) const {
    const auto writeAt = [&](std::uint64_t offset) {
        file.seekp(static_cast<std::streamoff>(offset));
        file.write(page.data(), static_cast<std::streamsize>(page.size()));
    };
    writeAt(place.offset);
    for (const Place& copy : repeated_) {
        if (copy.page.id == place.page.id) {
            writeAt(copy.offset);
        }
    }
}

// Reads fixed header offsets, so the pointer needs at least 38 readable bytes. Page ids are stored
// with the page number first and the file number behind it, hence the higher offset comes first in
// each pair: the page's own id has its file at 36 and its number at 32.
Damage::PageInfo Damage::describe(const char* header) {
    return {{get<std::uint16_t>(header + 36), get<std::uint32_t>(header + 32)},
            PageType(header[1]),
            {get<std::uint16_t>(header + 6), get<std::uint32_t>(header + 24)},
            {get<std::uint16_t>(header + 20), get<std::uint32_t>(header + 16)},
            {get<std::uint16_t>(header + 12), get<std::uint32_t>(header + 8)}};
}

// A xorshift generator whose whole state is seed_. A seed of 0 would give 0 forever, so it must be
// anything else. Each call moves the state on, so adding or dropping a call changes all later
// damage for the same seed.
std::uint32_t Damage::random() {
    seed_ ^= seed_ << 13;
    seed_ ^= seed_ >> 17;
    seed_ ^= seed_ << 5;
    return seed_;
}

std::set<PageId> Damage::overwrite(double share, Fill fill, const Choice& choice) {
    std::set<PageId> hit;
    std::fstream file(file_, std::ios::binary | std::ios::in | std::ios::out);
    std::string page(Page::size, '\0');
    for (const Place& place : places_) {
        // The number is drawn for chosen pages alone, because the left side is tested first. With
        // a share of 0.25 the results 0 to 2499 of 0 to 9999 are hits; a share of 1 hits each
        // chosen page and 0 hits none.
        if (!choice(place.page) || random() % 10000 >= share * 10000) {
            continue;
        }
        // Zeros needs no branch: the buffer starts as zeros and nothing else writes to it in that
        // case.
        if (fill == Fill::Noise) {
            for (std::size_t i = 0; i < page.size(); i += 4) {
                put<std::uint32_t>(page.data() + i, random());
            }
        } else if (fill == Fill::OtherPage) {
            file.seekg(static_cast<std::streamoff>(places_[random() % places_.size()].offset));
            file.read(page.data(), static_cast<std::streamsize>(page.size()));
        }
        replace(file, place, page);
        hit.insert(place.page.id);
    }
    return hit;
}

// The order matters: the page is sealed after the change so that its checksum covers it, and the
// field at lastChange is read after the change too, so the change itself can decide whether the
// page counts as late. The id to log also comes from the changed header.
void Damage::edit(const Choice& choice, const std::function<void(char* page)>& change) {
    scratch(choice, [&](char* page) {
        change(page);
        sealPage(page);
        if (get<std::uint32_t>(page + lastChange) == log_part::checkpoint) {
            logChange(describe(page).id);
        }
    });
}

// Pages add up in logged_ over the calls, and each call writes all log blocks again from the full
// set, so earlier entries are kept.
void Damage::logChange(PageId page) {
    logged_.insert(page);
    std::fstream file(file_, std::ios::binary | std::ios::in | std::ios::out);
    for (std::size_t block = 0; block < log_.size(); ++block) {
        std::set<PageId> own;
        // A page belongs to the block given by its number modulo the count of blocks: with 3
        // blocks, page 7 is listed in block 1. The file number plays no part in this.
        std::ranges::copy_if(logged_, std::inserter(own, own.end()),
                             [&](PageId changed) { return changed.page % log_.size() == block; });
        file.seekp(static_cast<std::streamoff>(log_[block].offset));
        file << logBlock(log_[block].place, sectorsOfLogBlock, own);
    }
}

void Damage::scratch(const Choice& choice, const std::function<void(char* page)>& change) {
    const auto place = std::find_if(places_.begin(), places_.end(), [&](const Place& p) { return choice(p.page); });
    // Thrown before the file is opened, so a choice that matches nothing leaves the backup as it
    // was.
    if (place == places_.end()) {
        throw std::invalid_argument("no such page");
    }
    std::fstream file(file_, std::ios::binary | std::ios::in | std::ios::out);
    std::string page(Page::size, '\0');
    file.seekg(static_cast<std::streamoff>(place->offset));
    file.read(page.data(), static_cast<std::streamsize>(page.size()));
    change(page.data());
    replace(file, *place, page);
}

// Both conditions on the owner must hold: index 256 makes it a user's page whatever the object is,
// and so does an object of 1000 or more with another index.
bool Damage::isSystemTable(const PageInfo& page) {
    const bool holdsRows =
        page.type == PageType::Data || page.type == PageType::LargeValues || page.type == PageType::LargeNodes;
    return holdsRows && page.owner.index != userUnits && page.owner.object < firstUserObject;
}

// The row-holding pages that isSystemTable turns down, so each of these is in exactly one of the
// two groups.
bool Damage::isRowPage(const PageInfo& page) {
    const bool holdsRows =
        page.type == PageType::Data || page.type == PageType::LargeValues || page.type == PageType::LargeNodes;
    return holdsRows && !isSystemTable(page);
}

bool Damage::isAllocation(const PageInfo& page) {
    switch (page.type) {
        case PageType::AllocationMap:
        case PageType::SharedMap:
        case PageType::IndexAllocation:
        case PageType::FreeSpace:
        case PageType::ChangedMap:
        case PageType::BulkChangedMap:
            return true;
        default:
            return false;
    }
}

void loseVersion(const std::filesystem::path& backup) {
    constexpr std::size_t place = 94;  // in the record "SCIN"; each set has two
    std::fstream file(backup, std::ios::in | std::ios::out | std::ios::binary);
    // The iterators work on the stream's buffer and set no end-of-file state, so the same stream
    // can be written afterwards. The search runs on this copy and is not affected by the writes.
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    for (std::size_t at = bytes.find("SCIN"); at != bytes.npos; at = bytes.find("SCIN", at + 1)) {
        file.seekp(static_cast<std::streamoff>(at + place));
        // The literal holds two zero bytes, the written one and its terminator, which is why a
        // length of 2 stays within it.
        file.write("\0", 2);
    }
}

}  // namespace support
