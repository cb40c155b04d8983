#pragma once

#include <array>
#include <cstdint>
#include <cstring>

namespace engine {

// Numbers as ASCII, free of any locale. Each function writes to `to`, which must have room for 48 characters or as
// many as told, and answers where it stopped.

char* writeUnsigned(char* to, std::uint64_t number);
char* writeSigned(char* to, std::int64_t number);

constexpr auto digitPairs = [] {
    std::array<char, 200> result{};
    for (int number = 0; number < 100; ++number) {
        result[2 * number] = static_cast<char>('0' + number / 10);
        result[2 * number + 1] = static_cast<char>('0' + number % 10);
    }
    return result;
}();

/// Exactly `width` digits, zeros in front.
inline char* writePadded(char* to, std::uint64_t number, int width) {
    int left = width;
    for (; left >= 2; left -= 2, number /= 100) {
        std::memcpy(to + left - 2, &digitPairs[2 * (number % 100)], 2);
    }
    if (left == 1) {
        *to = static_cast<char>('0' + number % 10);
    }
    return to + width;
}

/// `magnitude` / 10^scale with exactly `scale` decimals.
char* writeDecimal(char* to, bool isNegative, unsigned __int128 magnitude, int scale);

/// The fewest digits that give the same number back, those of a float also by way of a double. It must be finite.
char* writeFloat(char* to, double number);
char* writeFloat(char* to, float number);

constexpr int maxDecimalPrecision = 38;
unsigned __int128 powerOfTen(int exponent);  // up to 38

}  // namespace engine
