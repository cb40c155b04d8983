/*
 * Converts between UTF-16 and UTF-8, one character at a time. The Take functions decode a
 * character and move the position behind it, the Append functions encode one, and ToUtf8 and
 * FromUtf8 join them in a loop. Bytes that are not valid UTF-8 do not stop the conversion but
 * become replacement characters.
 */
#include "platform/base/text/HostText.h"

namespace {

constexpr char32_t kFirstSupplementary = 0x10000;
constexpr WCHAR kReplacement = 0xFFFD;

constexpr bool IsHighSurrogate(char32_t unit) {
    // The mask ignores the ten low bits, which carry the payload: 0xD800 to 0xDBFF are high
    // halves, 0xDC00 to 0xDFFF low ones.
    return (unit & 0xFFFFFC00) == 0xD800;
}
constexpr bool IsLowSurrogate(char32_t unit) {
    return (unit & 0xFFFFFC00) == 0xDC00;
}

char ByteOf(char32_t bits) {
    return static_cast<char>(static_cast<unsigned char>(bits));
}

}  // namespace

void AppendUtf8(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += ByteOf(character);
    } else if (character < 0x800) {
        // The first byte tells the length, and each further one carries six bits: U+20AC becomes
        // E2 82 AC.
        text += {ByteOf(0xC0 | character >> 6), ByteOf(0x80 | (character & 0x3F))};
    } else if (character < kFirstSupplementary) {
        text +=
            {ByteOf(0xE0 | character >> 12), ByteOf(0x80 | (character >> 6 & 0x3F)), ByteOf(0x80 | (character & 0x3F))};
    } else {
        text += {ByteOf(0xF0 | character >> 18), ByteOf(0x80 | (character >> 12 & 0x3F)),
                 ByteOf(0x80 | (character >> 6 & 0x3F)), ByteOf(0x80 | (character & 0x3F))};
    }
}

// `position` must lie within the text. It moves on by two for a pair, such as D83D DE00 for
// U+1F600, and otherwise by one; a half without its partner is returned as it is.
char32_t TakeCharacter(std::u16string_view text, std::size_t& position) {
    const char32_t unit = text[position++];
    if (IsHighSurrogate(unit) && position < text.size() && IsLowSurrogate(text[position])) {
        return kFirstSupplementary + ((unit & 0x3FF) << 10) + (text[position++] & 0x3FF);
    }
    return unit;
}

// On failure `position` stays where it was, so the caller decides how far to skip.
std::optional<char32_t> TakeUtf8(std::string_view text, std::size_t& position) {
    struct Lead {
        unsigned char mask, bits;
        int followers;
        char32_t smallest;
    };
    // For each length: which bits of the first byte are fixed and how they are set, how many bytes
    // follow, and the smallest character that needs this length.
    static constexpr Lead kLeads[] = {
        {0x80, 0x00, 0, 0}, {0xE0, 0xC0, 1, 0x80}, {0xF0, 0xE0, 2, 0x800}, {0xF8, 0xF0, 3, kFirstSupplementary}};
    const auto first = static_cast<unsigned char>(text[position]);
    for (const Lead& lead : kLeads) {
        if ((first & lead.mask) != lead.bits) {
            continue;
        }
        char32_t character = first & static_cast<unsigned char>(~lead.mask);
        for (int i = 1; i <= lead.followers; ++i) {
            const std::size_t at = position + static_cast<std::size_t>(i);
            if (at >= text.size() || (text[at] & 0xC0) != 0x80) {
                return std::nullopt;
            }
            character = character << 6 | (text[at] & 0x3F);
        }
        // Refuses longer forms than needed, such as C0 80 for 0, and values beyond Unicode, such
        // as F4 90 80 80, which gives 0x110000.
        if (character < lead.smallest || character > 0x10FFFF) {
            return std::nullopt;
        }
        position += 1 + static_cast<std::size_t>(lead.followers);
        return character;
    }
    // Reached when the first byte begins no character, for example a follower such as 0x80.
    return std::nullopt;
}

void AppendUtf16(std::u16string& text, char32_t character) {
    if (character < kFirstSupplementary) {
        text += static_cast<WCHAR>(character);
    } else {
        // The remaining 20 bits are split in halves: U+1F600 leaves 0xF600, which gives 0x3D and
        // 0x200, so D83D DE00.
        const char32_t offset = character - kFirstSupplementary;
        text += {static_cast<WCHAR>(0xD800 | offset >> 10), static_cast<WCHAR>(0xDC00 | (offset & 0x3FF))};
    }
}

std::string ToUtf8(std::u16string_view text) {
    std::string result;
    result.reserve(text.size());
    for (std::size_t position = 0; position < text.size();) {
        AppendUtf8(result, TakeCharacter(text, position));
    }
    return result;
}

CString FromUtf8(std::string_view text) {
    std::u16string result;
    // Enough for any input, since no sequence gives more UTF-16 units than it has bytes.
    result.reserve(text.size());
    for (std::size_t position = 0; position < text.size();) {
        if (const std::optional<char32_t> character = TakeUtf8(text, position)) {
            AppendUtf16(result, *character);
        } else {
            result += kReplacement;
            // Steps over a single byte, so decoding resumes at the next possible beginning. A text
            // that ends with E2 82 yields two replacement characters.
            ++position;
        }
    }
    return CString(result);
}
