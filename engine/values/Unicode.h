#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

// Names and texts from a backup may hold lone surrogates and U+0000. They are kept: a lone surrogate becomes three
// bytes of UTF-8 and comes back from them as it was.

void appendUtf8(std::string& out, std::u16string_view text);
/// The same from the bytes of UTF-16LE, wherever they lie. An odd byte at the end is left out.
void appendUtf8FromUnits(std::string& out, std::string_view utf16);
std::string toUtf8(std::u16string_view text);

/// The characters of stored UTF-16; half a character at the end is left out.
void appendStored(std::u16string& out, std::string_view bytes);
std::u16string fromStored(std::string_view bytes);

/// For the many small texts of which rows are made.
void appendAscii(std::u16string& out, std::string_view ascii);

/// Bytes that are no UTF-8 become the characters of the same number.
void appendUtf16(std::u16string& out, std::string_view utf8);
std::u16string toUtf16(std::string_view utf8);

/// One character from the start of `utf8`.
struct Utf8Character {
    char32_t code = 0;
    std::size_t size = 0;  // 0 = the bytes end within the character
};
Utf8Character firstCharacter(std::string_view utf8);

}  // namespace engine
