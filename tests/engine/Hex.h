#pragma once

#include <string>
#include <string_view>

/// Bytes written as hex digits; blanks between them are for the eye.
inline std::string fromHex(std::string_view hex) {
    std::string digits;
    for (const char digit : hex) {
        if (digit != ' ') {
            digits += digit;
        }
    }
    std::string bytes;
    for (std::size_t at = 0; at + 1 < digits.size(); at += 2) {
        bytes += static_cast<char>(std::stoi(digits.substr(at, 2), nullptr, 16));
    }
    return bytes;
}
