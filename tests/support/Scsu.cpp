/*
 * Packs UTF-16LE text into SCSU bytes, one 16-bit unit at a time. A unit goes out as its own byte,
 * as one byte within a window of 128 characters, as a quoted pair of bytes or in a run of Unicode
 * mode, whichever first fits. The current window is the state carried from one unit to the next.
 */
#include "tests/support/Scsu.h"

#include <array>

#include "tests/support/Bytes.h"

namespace support {

namespace {

constexpr std::array<char16_t, 8> windows = {0x0080, 0x00C0, 0x0400, 0x0600, 0x0900, 0x3040, 0x30A0, 0xFF00};
constexpr char quoteCharacter = 0x0E, quoteWindow0 = 0x01, changeToUnicode = 0x0F, changeWindow = 0x10;
constexpr auto backToWindow = static_cast<char>(0xE0);

bool isPlain(char16_t c) {
    return (c >= 0x20 && c < 0x80) || c == 0 || c == '\t' || c == '\n' || c == '\r';
}

// The search begins at the current window, so overlaps cause no needless change: U+00E9 lies in
// windows 0 and 1 and stays in whichever is current.
int windowOf(char16_t c, int current) {
    for (int i = 0; i < 8; ++i) {
        const int window = (current + i) % 8;
        const char16_t start = windows[static_cast<std::size_t>(window)];
        if (c >= start && c - start < 0x80) {
            return window;
        }
    }
    return -1;
}

void appendWide(std::string& out, char16_t c) {
    out += static_cast<char>(c >> 8);
    out += static_cast<char>(c);
}

}  // namespace

std::string packUnicode(std::string_view utf16) {
    std::string out;
    int window = 0;
    const auto character = [&](std::size_t at) { return get<char16_t>(utf16.data() + at); };
    const auto needsUnicode = [&](std::size_t at) {
        const char16_t c = at < utf16.size() ? character(at) : char16_t{0};
        // Some lead bytes are commands in Unicode mode.
        return c >= 0x80 && windowOf(c, 0) < 0 && (c < 0xE000 || c >= 0xF300);
    };
    for (std::size_t at = 0; at < utf16.size(); at += 2) {
        const char16_t c = character(at);
        if (isPlain(c)) {
            out += static_cast<char>(c);
            continue;
        }
        if (c < 0x20) {
            out += quoteWindow0;
            out += static_cast<char>(c);
            continue;
        }
        const int next = windowOf(c, window);
        if (next >= 0) {
            if (next != window) {
                out += static_cast<char>(changeWindow + next);
                window = next;
            }
            // U+0416 lies in window 2: after 0x12 for the change it becomes 0x80 + 0x16 = 0x96.
            out += static_cast<char>(0x80 + c - windows[static_cast<std::size_t>(window)]);
            continue;
        }
        // A lone unit takes 3 bytes quoted but 4 with the switch there and back; from two on the
        // switch costs no more.
        if (needsUnicode(at) && needsUnicode(at + 2)) {
            out += changeToUnicode;
            for (; needsUnicode(at); at += 2) {
                appendWide(out, character(at));
            }
            // The run ended one unit too far for the outer loop, which steps forward by itself.
            at -= 2;
            out += static_cast<char>(backToWindow + window);
            continue;
        }
        out += quoteCharacter;
        appendWide(out, c);
    }
    return out;
}

}  // namespace support
