#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "tests/support/Page.h"

namespace support {

/// Where a block of the transaction log begins, in sectors.
struct LogPlace {
    std::uint32_t part = log_part::checkpoint;
    std::uint32_t sector = 0;
};

constexpr std::uint32_t firstSectorOfPart = 16;
/// Of those that the writer makes.
constexpr std::uint16_t sectorsOfLogBlock = 20;

/// It has a record for each of these pages.
std::string logBlock(LogPlace place, std::uint16_t sectors, const std::set<PageId>& changed);

}  // namespace support
