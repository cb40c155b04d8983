#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace engine {

/// What the bytes of char, varchar and text mean. The lower half of every code page is ASCII.
class CodePage {
public:
    static constexpr std::uint16_t utf8 = 65001;  // has no table: see Unicode.h

    /// nullptr when there is no table of that number.
    static const CodePage* find(std::uint16_t number);

    struct Character {
        char16_t unit = 0;
        std::size_t size = 0;  // 0 = the bytes end within the character
    };
    /// The character at the start of `bytes`. A byte that the page leaves undefined is the character of its number.
    Character first(std::string_view bytes) const {
        const auto lead = static_cast<unsigned char>(bytes[0]);
        return pairs_.empty() || !isLead_[lead] ? Character{units_[lead], 1} : firstOfPair(bytes);
    }

private:
    CodePage(std::uint16_t number, const char* converterName);
    Character firstOfPair(std::string_view bytes) const;

    std::array<char16_t, 256> units_{};
    std::array<bool, 256> isLead_{};
    std::vector<char16_t> pairs_;  // by both bytes; 0 = undefined. Empty when all characters have one byte
};

}  // namespace engine
