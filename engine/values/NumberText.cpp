#include "engine/values/NumberText.h"

#include <array>
#include <bit>
#include <charconv>
#include <cstring>

namespace engine {

namespace {

using Wide = unsigned __int128;

constexpr std::size_t longest = 48;

constexpr auto powers = [] {
    std::array<Wide, maxDecimalPrecision + 1> result{1};
    for (std::size_t index = 1; index < result.size(); ++index) {
        result[index] = result[index - 1] * 10;
    }
    return result;
}();

constexpr int wordDigits = 19;  // the most that always fit 64 bits

/// The exact digits of a number whose scaled value fits 128 bits, rounded half to even as printf does. That is every
/// number of everyday size; the others answer nullptr.
char* writeEveryday(char* to, double number, int digits) {
    constexpr int mantissaBits = 52;
    constexpr int maxScaling = 22;  // 2^53 * 10^22 < 2^128
    const auto bits = std::bit_cast<std::uint64_t>(number);
    const int rawExponent = static_cast<int>(bits >> mantissaBits & 0x7FF);
    const int shift = 1023 + mantissaBits - rawExponent;  // number = mantissa / 2^shift
    if (rawExponent == 0 || shift <= 0 || shift >= 127) {
        return nullptr;
    }
    const std::uint64_t mantissa = (bits & ((std::uint64_t{1} << mantissaBits) - 1)) | std::uint64_t{1} << mantissaBits;

    // floor(log10), which the binary exponent alone may leave one too small
    int exponent = ((rawExponent - 1023) * 1233) >> 12;
    Wide scaled = 0;
    std::uint64_t rounded = 0;
    const auto limit = static_cast<std::uint64_t>(powers[digits]);
    for (;; ++exponent) {
        const int scaling = digits - 1 - exponent;
        if (scaling < 0 || scaling > maxScaling || exponent < -4) {
            return nullptr;
        }
        scaled = mantissa * powers[scaling];
        rounded = static_cast<std::uint64_t>(scaled >> shift);
        if (rounded < limit) {
            break;
        }
    }
    const Wide rest = scaled & ((Wide{1} << shift) - 1);
    const Wide half = Wide{1} << (shift - 1);
    if (rest > half || (rest == half && rounded % 2 != 0)) {
        ++rounded;
    }
    if (rounded == limit) {
        rounded /= 10;
        ++exponent;
    }
    if (exponent >= digits) {
        return nullptr;
    }

    if (bits >> 63) {
        *to++ = '-';
    }
    std::array<char, 20> text{};
    writePadded(text.data(), rounded, digits);
    int used = digits;
    while (used > 1 && text[used - 1] == '0') {
        --used;
    }
    if (exponent < 0) {
        std::memcpy(to, "0.0000", 6);
        to += 1 - exponent;
        std::memcpy(to, text.data(), used);
        return to + used;
    }
    const int whole = exponent + 1;
    std::memcpy(to, text.data(), whole);
    to += whole;
    if (used > whole) {
        *to++ = '.';
        std::memcpy(to, text.data() + whole, used - whole);
        to += used - whole;
    }
    return to;
}

}  // namespace

unsigned __int128 powerOfTen(int exponent) {
    return powers[exponent];
}

char* writeUnsigned(char* to, std::uint64_t number) {
    constexpr std::uint64_t shortLimit = 1'0000'0000;
    if (number >= shortLimit) {
        return std::to_chars(to, to + longest, number).ptr;
    }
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
    return writeUnsigned(to + 1, 0 - magnitude);
}

char* writeDecimal(char* to, bool isNegative, unsigned __int128 magnitude, int scale) {
    if (isNegative && magnitude != 0) {
        *to++ = '-';
    }
    const auto writeWhole = [&](Wide whole) {
        if (whole < powers[wordDigits]) {
            to = writeUnsigned(to, static_cast<std::uint64_t>(whole));
        } else {
            to = writeUnsigned(to, static_cast<std::uint64_t>(whole / powers[wordDigits]));
            to = writePadded(to, static_cast<std::uint64_t>(whole % powers[wordDigits]), wordDigits);
        }
    };
    if (scale == 0) {
        writeWhole(magnitude);
        return to;
    }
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
    if (scale > wordDigits) {
        to = writePadded(to, static_cast<std::uint64_t>(decimals / powers[wordDigits]), scale - wordDigits);
        scale = wordDigits;
    }
    return writePadded(to, static_cast<std::uint64_t>(decimals % powers[wordDigits]), scale);
}

char* writeFloat(char* to, double number, int digits) {
    if (char* const end = writeEveryday(to, number, digits)) {
        return end;
    }
    return std::to_chars(to, to + longest, number, std::chars_format::general, digits).ptr;
}

}  // namespace engine
