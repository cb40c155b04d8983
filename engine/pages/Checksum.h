#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>

namespace engine {

constexpr std::size_t sectorSize = 512;

/// The server's sum of some sectors: those of a page, or of a block of its log. `place`: where in the first one the sum
/// itself is kept, which doesn't count.
inline std::uint32_t checksumOf(const char* bytes, std::size_t sectors, std::size_t place) {
    const auto wordAt = [bytes](std::size_t at) {
        std::uint32_t word;
        std::memcpy(&word, bytes + at, sizeof word);
        return word;
    };
    std::uint32_t sum = std::rotl(wordAt(place), static_cast<int>(sectors - 1));
    for (std::size_t sector = 0; sector < sectors; ++sector) {
        // Two words at a time: neither has to wait for the other.
        constexpr std::size_t half = sectorSize / 2;
        std::uint32_t part = 0;
        for (std::size_t at = sector * sectorSize; at < sector * sectorSize + half; at += sizeof part) {
            part ^= wordAt(at) ^ wordAt(at + half);
        }
        sum ^= std::rotl(part, static_cast<int>(sectors - 1 - sector));
    }
    return sum;
}

}  // namespace engine
