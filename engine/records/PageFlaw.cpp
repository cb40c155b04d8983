#include "engine/records/PageFlaw.h"

#include <algorithm>
#include <utility>

#include "engine/pages/PageStore.h"
#include "engine/records/CompactRecord.h"
#include "engine/records/Record.h"

namespace engine {

namespace {

constexpr std::size_t headerLength = 96;
constexpr std::size_t smallestRecord = 9;  // any row may have to give way to a stub
constexpr std::size_t versionTag = 14;
constexpr std::uint8_t versionedFlag = 0x40;  // in the first byte of a record that isn't compressed

std::uint16_t flagsOf(const char* page) {
    constexpr std::size_t flagsOffset = 4;
    return numberAt<std::uint16_t>({page, pageSize}, flagsOffset);
}

/// Whether there is more room between records and slots than the page calls free: then it had more slots.
bool lacksSlots(const char* page) {
    constexpr std::size_t freeOffset = 28, usedEndOffset = 30;
    const std::string_view bytes(page, pageSize);
    return numberAt<std::uint16_t>(bytes, freeOffset) + numberAt<std::uint16_t>(bytes, usedEndOffset) +
               2 * std::size_t{PageHeader(page).slots} <
           pageSize;
}

/// What is free, and what header and slots take.
std::size_t roomBesideRecords(const char* page) {
    constexpr std::size_t freeOffset = 28;
    return headerLength + 2 * std::size_t{PageHeader(page).slots} +
           numberAt<std::uint16_t>({page, pageSize}, freeOffset);
}

enum class Deleted : std::uint8_t { No, Perhaps, Yes };

/// Whether a page counts the record among the deleted rows that it still has. Nothing else but rows belongs there. It
/// is not known of what only row versions leave behind, nor of a moved row that was deleted.
Deleted deletedState(std::string_view record, bool isCompressed) {
    if (isCompressed) {
        constexpr std::uint8_t deletedFlag = 0x4, kindBits = 0x1c, emptyKind = 0x04, movedKind = 0x14, indexKind = 0x18;
        const auto status = static_cast<std::uint8_t>(record[0]);
        const auto kind = static_cast<std::uint8_t>(status & kindBits);
        return kind == emptyKind || kind == movedKind             ? Deleted::Perhaps
               : (status & deletedFlag) != 0 || kind == indexKind ? Deleted::Yes
                                                                  : Deleted::No;
    }
    const Record::Kind kind = Record::kindOf(record);
    const bool isVersion = kind == Record::Kind::GhostVersion && (static_cast<std::uint8_t>(record[0]) & versionedFlag);
    const bool isMovedAway = kind == Record::Kind::Forwarded && !Record(record).isLive();
    return isVersion || isMovedAway ? Deleted::Perhaps : kind >= Record::Kind::GhostIndex ? Deleted::Yes : Deleted::No;
}

/// One more than the page counts is a row that damage calls deleted, one less a deleted row that damage has brought
/// back.
PageFlaw flawOfDeleted(const char* page, bool isCompressed) {
    constexpr std::size_t countOffset = 58;
    std::size_t surely = 0, atMost = 0;
    for (std::uint16_t slot = 0; slot < PageHeader(page).slots; ++slot) {
        const std::string_view own = recordAt(page, slot);
        const Deleted state = own.empty() ? Deleted::No : deletedState(own, isCompressed);
        surely += state == Deleted::Yes;
        atMost += state != Deleted::No;
    }
    const std::size_t counted = numberAt<std::uint16_t>({page, pageSize}, countOffset);
    return surely > counted ? PageFlaw::LostRecords : atMost < counted ? PageFlaw::BrokenRecord : PageFlaw::None;
}

std::size_t roomOf(std::size_t record, bool hasVersionTag) {
    return std::max(record, smallestRecord) + (hasVersionTag ? versionTag : 0);
}

bool hasEmptySlot(const char* page) {
    for (std::uint16_t slot = 0; slot < PageHeader(page).slots; ++slot) {
        if (recordAt(page, slot).empty()) {
            return true;
        }
    }
    return false;
}

/// How much room compressed records take is less certain. So bytes that are nobody's don't speak for a loss alone: a
/// slot must be empty, too, though the page's flags say that none is.
PageFlaw flawOfCompressed(const char* page) {
    constexpr std::uint16_t emptySlotsFlag = 0x8;
    constexpr std::uint8_t compressedVersionedFlag = 0x2;
    if (lacksSlots(page)) {
        return PageFlaw::LostRecords;
    }
    if ((flagsOf(page) & emptySlotsFlag) != 0 || !hasEmptySlot(page)) {
        return flawOfDeleted(page, true);
    }
    std::size_t room = roomBesideRecords(page);
    std::size_t first = pageSize;
    CompactRecord record;
    for (std::uint16_t slot = 0; slot < PageHeader(page).slots; ++slot) {
        const std::string_view own = recordAt(page, slot);
        if (own.empty()) {
            continue;
        }
        if (!record.parse(own)) {
            return PageFlaw::BrokenRecord;
        }
        room += roomOf(record.size(), (static_cast<std::uint8_t>(own[0]) & compressedVersionedFlag) != 0);
        first = std::min(first, static_cast<std::size_t>(own.data() - page));
    }
    if (first != pageSize) {
        room += first - headerLength;  // what the records have in common stands before them
    }
    return room < pageSize ? PageFlaw::LostRecords : flawOfDeleted(page, true);
}

}  // namespace

bool hasChecksum(const char* page) {
    constexpr std::uint16_t checksumFlag = 0x200;
    return (flagsOf(page) & checksumFlag) != 0;
}

/// The records of a page take all the room that isn't free. Nothing else shows that the slots of some are destroyed: an
/// empty one may be that of a deleted row.
PageFlaw flawOf(const char* page) {
    constexpr std::uint16_t alignedFlag = 0x2;
    constexpr std::size_t typeFlagsOffset = 2;
    constexpr std::uint8_t pageCompressedFlag = 0x80, compressedFlag = 0x1;
    if (hasChecksum(page)) {
        return PageFlaw::None;
    }
    if ((static_cast<std::uint8_t>(page[typeFlagsOffset]) & pageCompressedFlag) != 0) {
        return flawOfCompressed(page);
    }
    const std::size_t unit = (flagsOf(page) & alignedFlag) != 0 ? 4 : 1;  // old servers rounded up what a record takes
    const std::uint16_t slots = PageHeader(page).slots;
    std::size_t room = roomBesideRecords(page);
    bool isFirst = true;
    bool isExact = true;
    for (std::uint16_t slot = 0; slot < slots; ++slot) {
        const std::string_view own = recordAt(page, slot);
        if (own.empty()) {
            continue;
        }
        const Record record(own);
        const auto status = static_cast<std::uint8_t>(own[0]);
        const bool isCompressed = own.size() > 1 && (status & compressedFlag) != 0;
        if (std::exchange(isFirst, false) && isCompressed) {
            return flawOfCompressed(page);  // nor is any other record of this page in the ordinary format
        }
        if (isCompressed || !record.isSound()) {
            return PageFlaw::BrokenRecord;
        }
        const bool isVersioned = (status & versionedFlag) != 0;
        // How much room these take is not known.
        isExact = isExact && record.kind() != Record::Kind::GhostVersion &&
                  (unit == 1 || (!isVersioned && record.kind() != Record::Kind::Stub));
        room += (roomOf(record.size(), isVersioned) + unit - 1) & ~(unit - 1);
    }
    return room == pageSize || !isExact ? flawOfDeleted(page, false) : PageFlaw::LostRecords;
}

}  // namespace engine
