#pragma once

#include <compare>
#include <cstdint>

namespace engine {

/// A place in the transaction log. Each page keeps that of its last change.
struct LogPosition {
    std::uint32_t part = 0;
    std::uint32_t block = 0;
    std::uint16_t record = 0;

    explicit operator bool() const { return part != 0; }
    auto operator<=>(const LogPosition&) const = default;
};

/// What was changed behind `begin` and up to `end` was changed while the backup ran. Empty when nothing tells.
struct LogRange {
    LogPosition begin;
    LogPosition end;

    bool contains(const LogPosition& change) const { return begin && change > begin && change <= end; }
};

}  // namespace engine
