/*
 * Converts the UTF-8 texts of test descriptions into the bytes that are stored: UTF-16, the code
 * page of a collation, or raw binary from hex digits. utf16 and ansi both walk the text with
 * nextCharacter, which moves a shared position on by one character; ansi leaves the conversion
 * itself to iconv.
 */
#include "tests/support/Encoding.h"

#include <iconv.h>

#include <algorithm>
#include <array>
#include <stdexcept>

#include "tests/support/Bytes.h"

namespace support {

namespace {

// Expects a position inside the text and leaves it behind the character. The mask keeps the lead
// byte's payload, 5, 4 or 3 bits for 1, 2 or 3 more bytes. For C3 A9, C3 gives 3, and 3 << 6 |
// 0x29 is 0xE9. A sequence cut off by the end of the text stops there.
char32_t nextCharacter(std::string_view text, std::size_t& at) {
    const auto lead = static_cast<unsigned char>(text[at++]);
    if (lead < 0x80) {
        return lead;
    }
    const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    char32_t character = lead & (0x3F >> more);
    for (int i = 0; i < more && at < text.size(); ++i) {
        character = character << 6 | (static_cast<unsigned char>(text[at++]) & 0x3F);
    }
    return character;
}

// The order decides: the UTF-8 flag wins over everything, then any value in the top byte means
// CP1252, and only then does the low byte count. So 0x3400d008 gives CP1252 without a look at its
// 08.
const char* codePage(std::uint32_t collation) {
    constexpr std::uint32_t utf8 = 0x40000;
    if ((collation & utf8) != 0) {
        return "UTF-8";
    }
    if (collation >> 24) {
        return "CP1252";
    }
    switch (collation & 0xFF) {
        case 0x13:
            return "CP1250";
        case 0x15:
            return "CP1251";
        case 0x1A:
            return "CP1254";
        case 0x24:
            return "GBK";
        default:
            return "CP1252";
    }
}

}  // namespace

std::string utf16(std::string_view utf8) {
    std::string out;
    // Enough for any text: one byte of UTF-8 becomes at most two here, and four become four.
    out.reserve(utf8.size() * 2);
    for (std::size_t at = 0; at < utf8.size();) {
        const char32_t character = nextCharacter(utf8, at);
        if (character >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves a subtraction. 0x1F600 becomes
            // 0xD83D and 0xDE00.
            append<char16_t>(out, static_cast<char16_t>(0xD7C0 + (character >> 10)));
            append<char16_t>(out, static_cast<char16_t>(0xDC00 + (character & 0x3FF)));
        } else {
            append<char16_t>(out, static_cast<char16_t>(character));
        }
    }
    return out;
}

std::string ansi(std::string_view utf8, std::uint32_t collation) {
    // Plain ASCII is returned as it is, without opening a converter or looking at the collation.
    if (std::all_of(utf8.begin(), utf8.end(), [](char c) { return static_cast<unsigned char>(c) < 0x80; })) {
        return std::string(utf8);
    }
    const iconv_t converter = iconv_open(codePage(collation), "UTF-8");
    std::string out;
    // Characters are converted one by one so that a refused one can be dealt with alone. If it
    // lies below 0x100 its number becomes the byte, as U+0081 would become 0x81; a higher one ends
    // in an exception.
    for (std::size_t at = 0; at < utf8.size();) {
        const std::size_t start = at;
        const char32_t character = nextCharacter(utf8, at);
        std::array<char, 8> buffer{};
        char* in = const_cast<char*>(utf8.data() + start);
        char* to = buffer.data();
        std::size_t inLeft = at - start;
        std::size_t outLeft = buffer.size();
        if (iconv(converter, &in, &inLeft, &to, &outLeft) != static_cast<std::size_t>(-1)) {
            out.append(buffer.data(), buffer.size() - outLeft);
        } else if (character < 0x100) {
            out += static_cast<char>(character);
        } else {
            // Nothing else frees the converter, so it has to be closed before the throw as well.
            iconv_close(converter);
            throw std::invalid_argument("no such character in the code page: " + std::string(utf8));
        }
    }
    iconv_close(converter);
    return out;
}

// The prefix must be a lower-case 0x, while digits may have either case, as | 0x20 lowers letters.
// "0x4F" gives the one byte 0x4F and "0x" an empty string; an empty text or an odd length throws.
std::string unhex(std::string_view text) {
    const auto digit = [](char c) { return c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10; };
    if (text.substr(0, 2) != "0x" || text.size() % 2) {
        throw std::invalid_argument("binary values are written 0x..: " + std::string(text));
    }
    std::string out;
    for (std::size_t i = 2; i < text.size(); i += 2) {
        out += static_cast<char>(digit(text[i]) << 4 | digit(text[i + 1]));
    }
    return out;
}

}  // namespace support
