/*
 * Checks the layout of a serialized spatial value and the range of its coordinates, without
 * building anything from it. After the head comes either a bare point or line, whose length must
 * match exactly, or counted lists that must use up the bytes. The coordinates are read last, when
 * the lengths are known to hold.
 */
#include "engine/values/SpatialValue.h"

#include <bit>
#include <cmath>
#include <cstdint>

#include "engine/records/Record.h"

namespace engine {

namespace {

enum Flags : std::uint8_t { hasZ = 0x01, hasM = 0x02, isPoint = 0x08, isLine = 0x10 };

constexpr std::size_t headSize = 6;  // i32 reference system, u8 version, u8 flags
constexpr std::size_t countSize = 4;
constexpr std::size_t figureSize = 5;
constexpr std::size_t shapeSize = 9;

/// Takes a count, and what it counts, from the front.
bool takeList(std::string_view& bytes, std::size_t entrySize) {
    const std::size_t count = numberAt<std::uint32_t>(bytes, 0);
    // The size is tested first, or the subtraction would wrap. Dividing the room instead of
    // multiplying the count keeps a huge count from overflowing.
    if (bytes.size() < countSize || (bytes.size() - countSize) / entrySize < count) {
        return false;
    }
    bytes.remove_prefix(countSize + count * entrySize);
    return true;
}

/// Latitude first.
bool isPlace(double x, double y, bool isOnEarth) {
    constexpr double mostLatitude = 90, mostLongitude = 15069;
    // NaN fails these comparisons too, so it is refused on earth as well as on a plane.
    return isOnEarth ? std::abs(x) <= mostLatitude && std::abs(y) <= mostLongitude
                     : std::isfinite(x) && std::isfinite(y);
}

}  // namespace

bool isSpatialValue(std::string_view bytes, bool isOnEarth) {
    const auto version = numberAt<std::uint8_t>(bytes, 4);
    const auto flags = numberAt<std::uint8_t>(bytes, 5);
    if (bytes.size() < headSize || version < 1 || version > 2) {
        return false;
    }
    // The places come first, then the heights and measures that they may have.
    constexpr std::size_t placeSize = 2 * sizeof(double);
    // 16 bytes for a place, 24 with a height or a measure, 32 with both.
    const std::size_t pointSize =
        placeSize + ((flags & hasZ) != 0 ? sizeof(double) : 0) + ((flags & hasM) != 0 ? sizeof(double) : 0);
    const bool isSingle = (flags & (isPoint | isLine)) != 0;
    std::size_t points = (flags & isPoint) != 0 ? 1 : 2;
    std::string_view rest = bytes.substr(headSize);
    if (isSingle) {
        // A line with heights has 2 * 24 = 48 bytes after the head.
        if (rest.size() != points * pointSize) {
            return false;
        }
    } else {
        points = numberAt<std::uint32_t>(rest, 0);
        // A second view walks through the lists, while the first stays at the points for the check
        // below.
        std::string_view lists = rest;
        // Only curves have the list of segments.
        if (!takeList(lists, pointSize) || !takeList(lists, figureSize) || !takeList(lists, shapeSize) ||
            (!lists.empty() && (version == 1 || !takeList(lists, 1) || !lists.empty()))) {
            return false;
        }
        rest.remove_prefix(countSize);
    }
    const auto coordinate = [rest](std::size_t at) { return std::bit_cast<double>(numberAt<std::uint64_t>(rest, at)); };
    // Steps by places alone, as heights and measures lie behind them and are not checked. Without
    // points there is nothing to refuse.
    for (std::size_t at = 0; at < points * placeSize; at += placeSize) {
        if (!isPlace(coordinate(at), coordinate(at + sizeof(double)), isOnEarth)) {
            return false;
        }
    }
    return true;
}

}  // namespace engine
