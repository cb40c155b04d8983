#pragma once

#include <cstdint>

#include "tests/support/Description.h"

namespace damage {

/// One database on several days: rows have come, gone and changed in between, as in a shop. Its texts have alphabets of
/// their own.
support::Database shopOnDay(std::uint16_t version, std::uint32_t day);

}  // namespace damage
