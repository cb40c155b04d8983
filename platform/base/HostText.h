#pragma once

#include <string>
#include <string_view>

#include "platform/base/String.h"

/// Text as the host wants it. Half a surrogate pair, which UTF-8 has no place for, is written as the three bytes
/// it would have as a character of its own, and read back as such: every text survives the way out and back.
std::string ToUtf8(std::u16string_view text);
inline std::string ToUtf8(const CString& text) {
    return ToUtf8(text.View());
}

/// Bytes that are no UTF-8 become U+FFFD, one for each.
CString FromUtf8(std::string_view text);
