#pragma once

#include <string>
#include <vector>

#include "tests/support/Description.h"

namespace support {

/// One line for each row, values separated by tabs, as a correct reader gives them back: dropped columns left out,
/// NULL where a row is older than the column. In the order in which the rows were given.
std::vector<std::string> expectedRows(const Table& table);

/// The line of one row.
std::string expectedRow(const Table& table, const Row& row, std::uint64_t index);

}  // namespace support
