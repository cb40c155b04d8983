/*
 * Rebuilds the ordinary bytes of a decimal, a sign byte and then the magnitude from its lowest
 * byte up, out of the compact form. The digits are summed in a 128-bit integer that counts units
 * of the last decimal. `out` is touched only after the last check, so a refused value leaves it as
 * it was.
 */
#include "engine/values/VarDecimal.h"

#include <cstdint>

#include "engine/values/NumberText.h"
#include "engine/values/Value.h"

namespace engine {

namespace {

constexpr std::uint8_t positiveFlag = 0x80;
constexpr int exponentBias = 64;
constexpr int groupBits = 10;
constexpr int groupDigits = 3;
constexpr unsigned groupLimit = 1000;
constexpr std::size_t longest = 1 + (38 + groupDigits) * groupBits / groupDigits / 8 + 1;

}  // namespace

bool expandVarDecimal(std::string& out, std::string_view compact, int precision, int scale) {
    if (compact.size() > longest || precision > maxDecimalPrecision || scale > precision) {
        return false;
    }
    unsigned __int128 magnitude = 0;
    bool isPositive = true;
    if (!compact.empty()) {
        const auto head = static_cast<std::uint8_t>(compact[0]);
        isPositive = (head & positiveFlag) != 0;
        // With scale 2, 12.34 has the head 0xC1: 65 - 64 + 2 = 3, so its first digit counts 1000.
        // The groups 123 and 400 then add up to 1234.
        int power = (head & ~positiveFlag) - exponentBias + scale;  // of the next digit, in units of the last decimal
        unsigned bits = 0;
        int bitCount = 0;
        for (std::size_t at = 1; at < compact.size() || bitCount > 0;) {
            while (bitCount < groupBits) {  // past the end there are only zeros
                bits = bits << 8 | (at < compact.size() ? static_cast<std::uint8_t>(compact[at]) : 0u);
                ++at;
                bitCount += 8;
            }
            bitCount -= groupBits;
            const unsigned group = bits >> bitCount;
            bits &= (1u << bitCount) - 1;
            if (group >= groupLimit || (magnitude == 0 && group < groupLimit / 10)) {
                return false;  // no three digits, or no digit in front
            }
            for (unsigned digit = groupLimit / 10, rest = group; digit > 0; rest %= digit, digit /= 10, --power) {
                // Zeros skip the range check because the last group is filled up with them, and
                // their power may lie below 0.
                if (rest / digit == 0) {
                    continue;
                }
                if (power < 0 || power >= precision) {
                    return false;
                }
                magnitude += rest / digit * powerOfTen(power);
            }
            // Bits left over that aren't all zero begin one more group, which is filled up with
            // zeros from past the end.
            if (at >= compact.size() && bits == 0) {
                break;
            }
        }
    }
    const std::size_t size = fixedSize(TypeId::Decimal, precision, scale);
    out += static_cast<char>(isPositive);
    for (std::size_t index = 1; index < size; ++index, magnitude >>= 8) {
        out += static_cast<char>(magnitude);
    }
    return true;
}

}  // namespace engine
