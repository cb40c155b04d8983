/*
 * Turns paths of 16-bit units into the host's bytes and back. Bytes that cannot stand as text
 * travel as single low surrogates, which valid UTF-8 does not contain: byte 0xE9 becomes U+DCE9
 * and goes back as 0xE9.
 */
#include "platform/base/files/Path.h"

#include <optional>

#include "platform/base/text/HostText.h"

namespace {

constexpr char32_t kHostByte = 0xDC00;

constexpr bool IsHostByte(char32_t character) {
    return character == kHostByte + '\\' || (character >= kHostByte + 0x80 && character <= kHostByte + 0xFF);
}

}  // namespace

std::string ToHostPath(std::u16string_view path) {
    std::string result;
    for (std::size_t position = 0; position < path.size();) {
        const char32_t character = TakeCharacter(path, position);
        if (character == U'\\') {
            result += '/';
        } else if (IsHostByte(character)) {
            result += static_cast<char>(character - kHostByte);
        } else {
            AppendUtf8(result, character);
        }
    }
    return result;
}

CString FromHostPath(std::string_view path) {
    std::u16string result;
    for (std::size_t position = 0; position < path.size();) {
        const std::size_t start = position;
        const std::optional<char32_t> character = TakeUtf8(path, position);
        const bool isSurrogate = character && *character >= 0xD800 && *character <= 0xDFFF;
        // An encoded surrogate would look like an escaped byte on the way back, and a plain "\"
        // would become "/". One byte is escaped, and reading starts again at the next.
        if (!character || isSurrogate || *character == U'\\') {
            position = start + 1;
            result += static_cast<WCHAR>(kHostByte + static_cast<unsigned char>(path[start]));
        } else {
            AppendUtf16(result, *character);
        }
    }
    return CString(result);
}
