#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/base/text/String.h"

/// Text as the host wants it. Half a surrogate pair, which UTF-8 has no place for, is written as the three bytes
/// it would have as a character of its own, and read back as such: every text survives the way out and back.
std::string ToUtf8(std::u16string_view text);
inline std::string ToUtf8(const CString& text) {
    return ToUtf8(text.View());
}

/// Bytes that are no UTF-8 become U+FFFD, one for each.
CString FromUtf8(std::string_view text);

// The steps of both, for readers and writers with rules of their own.

/// The character at `position`, which then stands behind it. A lone half of a pair comes as it is.
char32_t TakeCharacter(std::u16string_view text, std::size_t& position);
/// None, and `position` unchanged, where the bytes are no UTF-8.
std::optional<char32_t> TakeUtf8(std::string_view text, std::size_t& position);
void AppendUtf8(std::string& text, char32_t character);
void AppendUtf16(std::u16string& text, char32_t character);
