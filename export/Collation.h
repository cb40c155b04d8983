#pragma once

#include <cstdint>
#include <string>

namespace exporting {

struct Collation {
    std::string name;
    /// False: the number is not known by name, this one has the same characters but may sort and compare otherwise.
    bool isExact = false;
};

/// The name of a collation by its stored number. Empty when not even the code page has one.
Collation collationOf(std::uint32_t number, std::uint16_t codePage);

}  // namespace exporting
