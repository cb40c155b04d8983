#pragma once

#include <array>
#include <cstdint>

#include "platform/app/core/MessageMap.h"

/// What a search of message maps has found, or not found. Classes stand deep and get thousands of messages a second,
/// most of which concern nobody.
template <class Found, Found (*Search)(const AFX_MSGMAP* map, UINT message, int code)>
class MapMemory {
public:
    Found Find(const AFX_MSGMAP* map, UINT message, int code = 0) {
        Place& place = places_[PlaceOf(map, message, code)];
        if (place.map != map || place.message != message || place.code != code) {
            place = {map, message, code, Search(map, message, code)};
        }
        return place.found;
    }

private:
    static constexpr int kBits = 10;

    struct Place {
        const AFX_MSGMAP* map = nullptr;
        UINT message = 0;
        int code = 0;
        Found found{};
    };

    /// All bits count: of a notice and its reflection, which come in turn, the low ones are the same.
    static std::size_t PlaceOf(const AFX_MSGMAP* map, UINT message, int code) {
        constexpr std::uint64_t kGolden = 0x9E3779B97F4A7C15;
        const std::uint64_t kind = std::uint64_t{message} << 48 ^ static_cast<std::uint64_t>(code) << 32;
        return (reinterpret_cast<std::uintptr_t>(map) ^ kind) * kGolden >> (64 - kBits);
    }

    std::array<Place, 1 << kBits> places_;
};
