#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>

namespace engine {

constexpr std::size_t sectorSize = 512;

/// The server's sum of some sectors: those of a page, or of a block of its log. `place`: where in the first one the sum
/// itself is kept.
inline std::uint32_t checksumOf(const char* bytes, std::size_t sectors, std::size_t place) {
    std::uint32_t sum = 0;
    for (std::size_t sector = 0; sector < sectors; ++sector) {
        std::array<std::uint32_t, sectorSize / 4> words;
        std::memcpy(words.data(), bytes + sector * sectorSize, sectorSize);
        if (sector == 0) {
            words[place / 4] = 0;
        }
        std::uint32_t part = 0;
        for (const std::uint32_t word : words) {
            part ^= word;
        }
        sum ^= std::rotl(part, static_cast<int>(sectors - 1 - sector));
    }
    return sum;
}

}  // namespace engine
