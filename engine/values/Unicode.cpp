/*
 * Converts between UTF-8 and UTF-16, and takes stored UTF-16 bytes into strings. Nothing here
 * reports an error: damaged input is carried over as far as it goes, with a lone surrogate kept as
 * a unit and a bad UTF-8 byte taken as the character of its number. The functions that return a
 * string wrap those that append, and UTF-8 is read through firstCharacter() one character at a
 * time.
 */
#include "engine/values/Unicode.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace engine {

namespace {

constexpr bool isHighSurrogate(char16_t unit) {
    return (unit & 0xFC00) == 0xD800;
}

constexpr bool isLowSurrogate(char16_t unit) {
    return (unit & 0xFC00) == 0xDC00;
}

}  // namespace

void appendUtf8(std::string& out, std::u16string_view text) {
    appendUtf8FromUnits(out, {reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t)});
}

void appendUtf8FromUnits(std::string& out, std::string_view utf16) {
    constexpr std::size_t longest = 4;
    constexpr std::size_t unitSize = sizeof(char16_t);
    const auto unitAt = [](const char* bytes) {
        // Copied rather than read through a pointer, because the bytes may lie at any address.
        char16_t unit;
        std::memcpy(&unit, bytes, unitSize);
        return unit;
    };
    char buffer[256];
    std::size_t used = 0;
    const char* at = utf16.data();
    // An odd byte at the end is left out.
    const char* const end = at + utf16.size() / unitSize * unitSize;
    while (at < end) {
        // Keeps room for eight bytes, while one round writes at most four, so the writes below
        // need no check.
        if (used + 2 * longest > sizeof buffer) {
            out.append(buffer, used);
            used = 0;
        }
        if (end - at >= 8) {  // four units of ASCII at once
            std::uint64_t four;
            std::memcpy(&four, at, sizeof four);
            // Each unit must have its upper nine bits clear, which makes it ASCII.
            if ((four & 0xFF80FF80FF80FF80) == 0) {
                // Moves every second character next to the one before it. AB is 0x00420041, and
                // or-ing it with itself shifted by 8 leaves 0x4241 in the low half, which is AB
                // again in memory.
                four |= four >> 8;
                const auto low = static_cast<std::uint16_t>(four);
                const auto high = static_cast<std::uint16_t>(four >> 32);
                std::memcpy(buffer + used, &low, sizeof low);
                std::memcpy(buffer + used + 2, &high, sizeof high);
                used += 4;
                at += 8;
                continue;
            }
        }
        const char16_t unit = unitAt(at);
        at += unitSize;
        if (unit < 0x80) {
            buffer[used++] = static_cast<char>(unit);
        } else if (unit < 0x800) {
            buffer[used++] = static_cast<char>(0xC0 | (unit >> 6));
            buffer[used++] = static_cast<char>(0x80 | (unit & 0x3F));
        } else if (isHighSurrogate(unit) && at < end && isLowSurrogate(unitAt(at))) {
            // D83D and DE00 give U+1F600, written as F0 9F 98 80.
            const char32_t code = 0x10000 + ((unit & 0x3FFu) << 10) + (unitAt(at) & 0x3FFu);
            at += unitSize;
            buffer[used++] = static_cast<char>(0xF0 | (code >> 18));
            buffer[used++] = static_cast<char>(0x80 | ((code >> 12) & 0x3F));
            buffer[used++] = static_cast<char>(0x80 | ((code >> 6) & 0x3F));
            buffer[used++] = static_cast<char>(0x80 | (code & 0x3F));
        } else {
            // A surrogate without its partner ends here too and gets three bytes, which
            // firstCharacter() reads back as the same unit.
            buffer[used++] = static_cast<char>(0xE0 | (unit >> 12));
            buffer[used++] = static_cast<char>(0x80 | ((unit >> 6) & 0x3F));
            buffer[used++] = static_cast<char>(0x80 | (unit & 0x3F));
        }
    }
    out.append(buffer, used);
}

std::string toUtf8(std::u16string_view text) {
    std::string result;
    appendUtf8(result, text);
    return result;
}

// The text must not be empty. The size in the answer tells how far to go on: 1 for a bad lead
// byte, so that the bytes after it are read afresh.
Utf8Character firstCharacter(std::string_view utf8) {
    const auto byte = [&](std::size_t index) { return static_cast<unsigned char>(utf8[index]); };
    const unsigned char lead = byte(0);
    if (lead < 0x80) {
        return {lead, 1};
    }
    // C0 and C1 could only begin forms that are too long, and F5 onwards lies beyond the last
    // character.
    const std::size_t size = lead >= 0xC2 && lead < 0xE0   ? 2
                             : (lead & 0xF0) == 0xE0       ? 3
                             : lead >= 0xF0 && lead < 0xF5 ? 4
                                                           : 0;
    if (size == 0) {
        return {lead, 1};
    }
    // Leaves the lead's own bits: five for size 2, four for size 3, three for size 4.
    char32_t code = lead & (0x7F >> size);
    for (std::size_t index = 1; index < size; ++index) {
        // The bytes so far were right but the text ends, which the caller must be able to tell
        // from a wrong byte.
        if (index == utf8.size()) {
            return {};
        }
        if ((byte(index) & 0xC0) != 0x80) {
            return {lead, 1};
        }
        code = code << 6 | (byte(index) & 0x3F);
    }
    // A character in more bytes than it needs is refused. For size 2 the limits of the lead byte
    // have already seen to that.
    const bool isOverlong = (size == 3 && code < 0x800) || (size == 4 && code < 0x10000);
    return isOverlong || code > 0x10FFFF ? Utf8Character{lead, 1} : Utf8Character{code, size};
}

void appendAscii(std::u16string& out, std::string_view ascii) {
    // Appending characters of another size would make a second string of them first.
    const std::size_t start = out.size();
    // The bytes must be ASCII: where char is signed, a higher one would be widened as a negative
    // number.
    out.resize(start + ascii.size());
    std::copy(ascii.begin(), ascii.end(), out.begin() + static_cast<std::ptrdiff_t>(start));
}

void appendUtf16(std::u16string& out, std::string_view utf8) {
    // Enough for any input, since no character takes more units than it has bytes.
    out.reserve(out.size() + utf8.size());
    while (!utf8.empty()) {
        Utf8Character character = firstCharacter(utf8);
        if (character.size == 0) {
            // No more bytes will follow here, so the lead of the cut character counts by itself.
            // The size of 1 also keeps the loop moving.
            character = {static_cast<unsigned char>(utf8.front()), 1};
        }
        if (character.code >= 0x10000) {
            out.push_back(static_cast<char16_t>(0xD7C0 + (character.code >> 10)));
            out.push_back(static_cast<char16_t>(0xDC00 | (character.code & 0x3FF)));
        } else {
            out.push_back(static_cast<char16_t>(character.code));
        }
        utf8.remove_prefix(character.size);
    }
}

std::u16string toUtf16(std::string_view utf8) {
    std::u16string result;
    appendUtf16(result, utf8);
    return result;
}

void appendStored(std::u16string& out, std::string_view bytes) {
    const std::size_t before = out.size();
    // The division drops an odd last byte.
    out.resize(before + bytes.size() / sizeof(char16_t));
    // An empty view may have a null pointer, which std::memcpy must not get even for no bytes.
    if (out.size() != before) {
        std::memcpy(out.data() + before, bytes.data(), (out.size() - before) * sizeof(char16_t));
    }
}

std::u16string fromStored(std::string_view bytes) {
    std::u16string text;
    appendStored(text, bytes);
    return text;
}

}  // namespace engine
