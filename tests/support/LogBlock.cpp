/*
 * Builds one block of the log in memory: a head, a record for each changed page, the table of
 * record starts, then zeros up to the full sectors. The sector marks go in after that, and the
 * checksum last, since it covers them.
 */
#include "tests/support/LogBlock.h"

#include <stdexcept>

#include "tests/support/Bytes.h"

namespace support {

std::string logBlock(LogPlace place, std::uint16_t sectors, const std::set<PageId>& changed) {
    constexpr std::size_t headLength = 72, recordLength = 62, pageInRecord = 24, checksum = 24;
    constexpr char firstMark = 0x50, mark = 0x40;
    const std::size_t length = std::size_t{sectors} * sectorSize;
    std::string block(headLength, '\0');
    std::string starts;
    for (const PageId page : changed) {
        // Put in front, so the starts run backwards: two records at 72 and 134 give 134, 72.
        starts.insert(0, raw(static_cast<std::uint16_t>(block.size())));
        std::string record(recordLength, '\0');
        put<std::uint16_t>(record.data() + 2, recordLength);
        page.stored().copy(record.data() + pageInRecord, 6);
        block += record;
    }
    block += starts;
    put<std::uint16_t>(block.data() + 2, static_cast<std::uint16_t>(changed.size()));
    put<std::uint16_t>(block.data() + 4, static_cast<std::uint16_t>(block.size()));
    put<std::uint16_t>(block.data() + 6, static_cast<std::uint16_t>(length));
    put<std::uint32_t>(block.data() + 12, place.part);
    put<std::uint32_t>(block.data() + 16, place.sector);
    put<std::uint16_t>(block.data() + 20, 1);
    // Each sector needs one more byte at the end for the byte its mark replaces. Twenty sectors
    // leave 10240 - 20 = 10220 bytes, enough for 158 records of 62 bytes with their starts.
    if (block.size() + sectors > length) {
        throw std::length_error("the records do not fit a block of the log");
    }
    block.resize(length);
    // The server marks each sector in its first byte, and keeps what stood there at the end.
    for (std::size_t sector = 0; sector < sectors; ++sector) {
        char& first = block[sector * sectorSize];
        block[length - 1 - sector] = first;
        first = sector == 0 ? firstMark : mark;
    }
    put<std::uint32_t>(block.data() + checksum, checksumOf(block, checksum));
    return block;
}

}  // namespace support
