#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "tests/support/Description.h"

namespace support {

struct PageId {
    std::uint16_t file = 0;
    std::uint32_t page = 0;

    explicit operator bool() const { return file != 0; }
    auto operator<=>(const PageId&) const = default;

    /// Six bytes, as everywhere in the database.
    std::string stored() const;
};

struct RowId {
    PageId page;
    std::uint16_t slot = 0;

    std::string stored() const;
};

enum class PageType : std::uint8_t {
    Data = 1,
    Index = 2,
    LargeValues = 3,
    LargeNodes = 4,
    AllocationMap = 8,
    SharedMap = 9,
    IndexAllocation = 10,
    FreeSpace = 11,
    Boot = 13,
    FileHeader = 15,
    ChangedMap = 16,
    BulkChangedMap = 17,
};

/// Which unit a page belongs to, as its header says it.
struct PageOwner {
    std::uint16_t index = 0;
    std::uint32_t object = 0;

    std::uint64_t unitId() const {
        return static_cast<std::uint64_t>(index) << 48 | static_cast<std::uint64_t>(object) << 16;
    }
    static PageOwner ofUnit(std::uint64_t id) {
        return {static_cast<std::uint16_t>(id >> 48), static_cast<std::uint32_t>(id >> 16)};
    }
};

/// A page of 8192 bytes that is being filled: header, records upwards from byte 96, slots downwards from the end.
class Page {
public:
    static constexpr std::size_t size = 8192;
    static constexpr std::size_t headerSize = 96;

    Page(PageType type, PageId id, PageOwner owner, std::uint16_t fixedEnd = 0);

    PageId id() const { return id_; }
    std::uint16_t slots() const { return slots_; }
    bool fits(std::size_t recordSize) const { return end_ + recordSize + 2U * (slots_ + 1U) <= size; }

    /// The slot that the record got.
    std::uint16_t add(std::string_view record);
    /// Room for a record that is written in place, for the maps.
    char* at(std::size_t offset) { return bytes_.data() + offset; }

    void setIndexLevel(std::uint8_t level) { bytes_[3] = static_cast<char>(level); }
    /// What the rows of a compressed page share stands before them and has no slot.
    void setCommonRecord(std::string_view record);
    void link(PageId previous, PageId next);
    void addGhost() { ++ghosts_; }
    /// Turns the order of the slots around; the records stay.
    void reverseSlots();
    /// Turns this into an older copy at another place.
    void moveTo(PageId id);

    /// Completes the header and gives the finished bytes.
    std::string_view finish(PageProtection protection);

private:
    std::array<char, size> bytes_{};
    PageId id_;
    std::size_t end_ = headerSize;
    std::uint16_t slots_ = 0;
    std::uint16_t ghosts_ = 0;
};

/// Parts of the transaction log: pages are written in `settled`, and the backup has them as of the checkpoint. What the
/// server does until the last copy is made comes behind it.
namespace log_part {
constexpr std::uint32_t settled = 0x21, checkpoint = 0x22, end = 0x24;
}

/// As if the server had changed a finished page while the backup ran.
void changeLate(char* page);

constexpr std::size_t sectorSize = 512;

/// The server's sum of whole sectors. `place`: where it keeps the sum itself, in the first one.
std::uint32_t checksumOf(std::string_view bytes, std::size_t place);

/// Makes the checksum of a finished page match its contents again; other pages stay as they are.
void sealPage(char* page);

}  // namespace support
