/*
 * Fills pages in memory and computes the sums that protect them. Records are copied in from the
 * front while their offsets are noted from the back; the counts reach the header only in finish,
 * which therefore comes after the last change to the records. The bytes it gives can still be
 * altered by changeLate, after which sealPage makes a checksum right again. checksumOf also serves
 * blocks of other sizes made of whole sectors.
 */
#include "tests/support/Page.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>

#include "tests/support/Bytes.h"

namespace support {

namespace {

constexpr std::size_t sectors = Page::size / sectorSize;
constexpr std::uint16_t tornFlag = 0x100;
constexpr std::uint16_t checksumFlag = 0x200;
constexpr std::size_t protectionAt = 60;

/// Marks the end of each sector with a pattern, so that a half-written page shows; the bits it covers are kept.
void addTornBits(char* page) {
    constexpr std::uint32_t pattern = 2;
    std::uint32_t kept = pattern;
    for (std::size_t s = 1; s < sectors; ++s) {
        char& last = page[s * sectorSize + sectorSize - 1];
        // The two bits from sector s go to bits 2s and 2s + 1 of the kept word, so those of sector
        // 3 land in bits 6 and 7. The lowest two hold the pattern itself, which is why the loop
        // starts at 1.
        kept |= static_cast<std::uint32_t>(last & 3) << 2 * s;
        last = static_cast<char>((last & ~3) | static_cast<int>(pattern));
    }
    put<std::uint32_t>(page + protectionAt, kept);
}

}  // namespace

// XORs the 32-bit words of each sector, rotates the result by the number of sectors behind it and
// joins them. In a page of 16 sectors the first is rotated by 15 and the last not at all. Bytes
// after the last whole sector do not count.
std::uint32_t checksumOf(std::string_view bytes, std::size_t place) {
    const std::size_t count = bytes.size() / sectorSize;
    std::uint32_t sum = 0;
    for (std::size_t s = 0; s < count; ++s) {
        // Two words at a time, in four lanes that the compiler can keep in one register.
        std::array<std::uint64_t, 4> lanes{};
        const char* sector = bytes.data() + s * sectorSize;
        for (std::size_t i = 0; i < sectorSize; i += sizeof(lanes)) {
            for (std::size_t lane = 0; lane < lanes.size(); ++lane) {
                lanes[lane] ^= get<std::uint64_t>(sector + i + lane * 8);
            }
        }
        const std::uint64_t both = lanes[0] ^ lanes[1] ^ lanes[2] ^ lanes[3];
        std::uint32_t part = static_cast<std::uint32_t>(both) ^ static_cast<std::uint32_t>(both >> 32);
        // XORing the stored sum in once more cancels it, so the result does not depend on what
        // stands there.
        part ^= s == 0 ? get<std::uint32_t>(bytes.data() + place) : 0;
        sum ^= std::rotl(part, static_cast<int>(count - 1 - s));
    }
    return sum;
}

// Gives the page a log position in a later part than the constructor did. The checksum no longer
// matches until sealPage runs.
void changeLate(char* page) {
    put<std::uint32_t>(page + 40, log_part::checkpoint);
    put<std::uint32_t>(page + 44, 10);
}

void sealPage(char* page) {
    // The flag that finish left in the header tells whether there is a checksum to renew.
    if (get<std::uint16_t>(page + 4) & checksumFlag) {
        put<std::uint32_t>(page + protectionAt, 0);
        put<std::uint32_t>(page + protectionAt, checksumOf({page, Page::size}, protectionAt));
    }
}

std::string PageId::stored() const {
    std::string bytes;
    // The page number comes first here, unlike in the struct, where the file leads the comparison.
    append<std::uint32_t>(bytes, page);
    append<std::uint16_t>(bytes, file);
    return bytes;
}

std::string RowId::stored() const {
    std::string bytes = page.stored();
    append<std::uint16_t>(bytes, slot);
    return bytes;
}

Page::Page(PageType type, PageId id, PageOwner owner, std::uint16_t fixedEnd) : id_(id) {
    bytes_[0] = 1;
    bytes_[1] = static_cast<char>(type);
    put<std::uint16_t>(at(6), owner.index);
    put<std::uint16_t>(at(14), fixedEnd);
    put<std::uint32_t>(at(24), owner.object);
    moveTo(id);
    // A log position, a different one for each page.
    put<std::uint32_t>(at(40), log_part::settled);
    put<std::uint32_t>(at(44), id.page);
}

void Page::moveTo(PageId id) {
    id_ = id;
    put<std::uint32_t>(at(32), id.page);
    put<std::uint16_t>(at(36), id.file);
}

void Page::link(PageId previous, PageId next) {
    std::memcpy(at(8), previous.stored().data(), 6);
    std::memcpy(at(16), next.stored().data(), 6);
}

std::uint16_t Page::add(std::string_view record) {
    if (!fits(record.size())) {
        throw std::length_error("a record does not fit its page");
    }
    std::memcpy(at(end_), record.data(), record.size());
    // Slot 0 stands at 8190, slot 1 at 8188 and so on; fits has already counted these two bytes.
    put<std::uint16_t>(at(size - 2 - 2U * slots_), static_cast<std::uint16_t>(end_));
    end_ += record.size();
    return slots_++;
}

// Has to come before the first add, or the record would stand behind rows.
void Page::setCommonRecord(std::string_view record) {
    constexpr auto isCompressed = static_cast<char>(0x80);
    bytes_[2] = isCompressed;
    std::copy(record.begin(), record.end(), at(end_));
    end_ += record.size();
}

void Page::reverseSlots() {
    // Swaps from both ends to the middle: of five slots, 0 with 4 and 1 with 3. Numbers that add
    // gave out before then name other records.
    for (std::uint16_t low = 0, high = slots_; low + 1 < high; ++low) {
        --high;
        char* first = at(size - 2 - 2U * low);
        char* second = at(size - 2 - 2U * high);
        const auto kept = get<std::uint16_t>(first);
        std::memcpy(first, second, 2);
        put<std::uint16_t>(second, kept);
    }
}

std::string_view Page::finish(PageProtection protection) {
    put<std::uint16_t>(at(22), slots_);
    // The free bytes between records and slots: one record of 100 bytes leaves 8192 - 196 - 2 =
    // 7994.
    put<std::uint16_t>(at(28), static_cast<std::uint16_t>(size - end_ - 2U * slots_));
    put<std::uint16_t>(at(30), static_cast<std::uint16_t>(end_));
    put<std::uint16_t>(at(58), ghosts_);
    put<std::uint32_t>(at(protectionAt), 0);
    put<std::uint16_t>(at(4), 0);
    if (protection == PageProtection::TornBits) {
        put<std::uint16_t>(at(4), tornFlag);
        // Changes the last byte of sectors in the page itself, so this comes after the header
        // fields and the slots are in place.
        addTornBits(bytes_.data());
    } else if (protection == PageProtection::Checksum) {
        // Set before sealPage, which tests the flag and sums it with the rest.
        put<std::uint16_t>(at(4), checksumFlag);
        sealPage(bytes_.data());
    }
    // A view into this page, good only as long as the page lives and stays unchanged.
    return {bytes_.data(), size};
}

}  // namespace support
