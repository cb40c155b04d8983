#pragma once

#include <cstdint>

namespace engine {

// Numbers as ASCII, free of any locale. Each function writes to `to`, which must have room for 48 characters or as
// many as told, and answers where it stopped.

char* writeUnsigned(char* to, std::uint64_t number);
char* writeSigned(char* to, std::int64_t number);

/// Exactly `width` digits, zeros in front.
char* writePadded(char* to, std::uint64_t number, int width);

/// `magnitude` / 10^scale with exactly `scale` decimals.
char* writeDecimal(char* to, bool isNegative, unsigned __int128 magnitude, int scale);

/// What printf makes of "%.{digits}g". The number must be finite, `digits` 1 to 17.
char* writeFloat(char* to, double number, int digits);

constexpr int maxDecimalPrecision = 38;
unsigned __int128 powerOfTen(int exponent);  // up to 38

}  // namespace engine
