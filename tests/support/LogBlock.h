#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "tests/support/Page.h"

namespace support {

/// A block of the transaction log, in the part where the backup's checkpoint is. `place` and `sectors` count in
/// sectors. It has a record for each of these pages.
std::string logBlock(std::uint32_t place, std::uint16_t sectors, const std::set<PageId>& changed);

}  // namespace support
