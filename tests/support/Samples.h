#pragma once

#include <cstdint>
#include <filesystem>

#include "tests/support/Description.h"

namespace support {

/// A shop with everything that a catalogue may hold: keys, checks, defaults, user types, views, procedures,
/// functions, triggers, odd names, large values.
Database shopDatabase(std::uint16_t version);

/// One table of eight ordinary columns, dbo.Orders, with rows made while they are written.
Database ordersDatabase(std::uint16_t version, std::uint64_t rows);
/// The row as that table has it.
void fillOrder(std::uint64_t index, Row& row);

/// The same catalogue as `ordersDatabase`, grown to about `bytes` by wide rows that cost little to make.
Database sizedDatabase(std::uint16_t version, std::uint64_t bytes);

/// A.bak with two sets, B.bak with none, C.bak, which is A.bak cut in the middle.
void writeWalkthrough(const std::filesystem::path& folder);

}  // namespace support
