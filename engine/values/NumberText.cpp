/*
 * Writes integers, decimals and floating-point numbers as ASCII into the caller's buffer, with no
 * terminating zero. Integers below 10^8 go through the digit pairs of writePadded(), larger ones
 * through std::to_chars. Decimals are cut into pieces of at most 19 digits, so that most of the
 * work is done in 64 bits. Each writer returns the place after its last character, from which the
 * next piece goes on.
 */
#include "engine/values/NumberText.h"

#include <array>
#include <charconv>
#include <cmath>
#include <type_traits>

namespace engine {

namespace {

using Wide = unsigned __int128;

// Given to std::to_chars as the end of the room. A decimal of 38 places needs at most 41: the
// sign, one digit, the point and the decimals.
constexpr std::size_t longest = 48;

// Entry n is 10^n, up to 10^38, the last power that fits 128 bits.
constexpr auto powers = [] {
    std::array<Wide, maxDecimalPrecision + 1> result{1};
    for (std::size_t index = 1; index < result.size(); ++index) {
        result[index] = result[index - 1] * 10;
    }
    return result;
}();

constexpr int wordDigits = 19;  // the most that always fit 64 bits

/// With an exponent only where there would be many zeros.
template <typename Number>
char* writeShortest(char* to, Number number) {
    constexpr auto smallest = static_cast<Number>(1e-4);
    constexpr auto limit = static_cast<Number>(std::is_same_v<Number, float> ? 1e9 : 1e17);
    const Number magnitude = std::abs(number);
    // Zero is below the smallest plain number, so without its own test it would get an exponent.
    // As a double, 1e16 is written in full and 1e17 as 1e+17.
    const bool isPlain = magnitude == 0 || (magnitude >= smallest && magnitude < limit);
    const std::chars_format format = isPlain ? std::chars_format::fixed : std::chars_format::scientific;
    return std::to_chars(to, to + longest, number, format).ptr;
}

}  // namespace

// The exponent is used as an index unchecked and must be from 0 to 38.
unsigned __int128 powerOfTen(int exponent) {
    return powers[exponent];
}

char* writeUnsigned(char* to, std::uint64_t number) {
    constexpr std::uint64_t shortLimit = 1'0000'0000;
    if (number >= shortLimit) {
        return std::to_chars(to, to + longest, number).ptr;
    }
    // Starts at 1 so that 0 still gets a digit.
    int width = 1;
    for (std::uint64_t limit = 10; number >= limit; limit *= 10) {
        ++width;
    }
    return writePadded(to, number, width);
}

char* writeSigned(char* to, std::int64_t number) {
    const auto magnitude = static_cast<std::uint64_t>(number);
    if (number >= 0) {
        return writeUnsigned(to, magnitude);
    }
    *to = '-';
    // Negated as unsigned, because the smallest int64 has no positive counterpart: this way it
    // gives 9223372036854775808.
    return writeUnsigned(to + 1, 0 - magnitude);
}

char* writeDecimal(char* to, bool isNegative, unsigned __int128 magnitude, int scale) {
    // The sign comes from the whole magnitude, so 5 with scale 2 gives -0.05 although its whole
    // part is 0. A negative zero loses its sign.
    if (isNegative && magnitude != 0) {
        *to++ = '-';
    }
    const auto writeWhole = [&](Wide whole) {
        if (whole < powers[wordDigits]) {
            to = writeUnsigned(to, static_cast<std::uint64_t>(whole));
        } else {
            to = writeUnsigned(to, static_cast<std::uint64_t>(whole / powers[wordDigits]));
            // Padded, or the zeros within would be lost: 10^19 is 1 and then nineteen zeros.
            to = writePadded(to, static_cast<std::uint64_t>(whole % powers[wordDigits]), wordDigits);
        }
    };
    if (scale == 0) {
        writeWhole(magnitude);
        return to;
    }
    // Divisions of 64 bits are much cheaper, and 10^19 still fits. 12345 with scale 2 gives 123,
    // the point and 45.
    if (magnitude >> 64 == 0 && scale <= wordDigits) {
        const auto number = static_cast<std::uint64_t>(magnitude);
        const auto unit = static_cast<std::uint64_t>(powers[scale]);
        to = writeUnsigned(to, number / unit);
        *to++ = '.';
        return writePadded(to, number % unit, scale);
    }
    writeWhole(magnitude / powers[scale]);
    *to++ = '.';
    const Wide decimals = magnitude % powers[scale];
    // With scale 25, the first six decimals are written here and the last nineteen below.
    if (scale > wordDigits) {
        to = writePadded(to, static_cast<std::uint64_t>(decimals / powers[wordDigits]), scale - wordDigits);
        scale = wordDigits;
    }
    return writePadded(to, static_cast<std::uint64_t>(decimals % powers[wordDigits]), scale);
}

char* writeFloat(char* to, double number) {
    return writeShortest(to, number);
}

/// A server reads what a script has as a double, and rounds that. All floats were tried: it makes of one its neighbour.
char* writeFloat(char* to, float number) {
    // Nine significant digits are enough to tell any float from its neighbours.
    constexpr float misread = 7.038531e-26F;
    return std::abs(number) == misread ? std::to_chars(to, to + longest, number, std::chars_format::general, 9).ptr
                                       : writeShortest(to, number);
}

}  // namespace engine
