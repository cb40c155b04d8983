#pragma once

#include <string>
#include <string_view>

#include "platform/base/text/String.h"

// The one rule for paths: the program may write "\" or "/"; the host gets "/". Paths that come from the host keep "/".
//
// Names of the host are bytes, not text. A byte that is no UTF-8, and a "\" that is part of a name, come as a character
// of their own (U+DC00 + byte) and go back as that byte, so that every file that is listed can be opened.

std::string ToHostPath(std::u16string_view path);
CString FromHostPath(std::string_view path);

constexpr bool IsPathSeparator(WCHAR character) {
    return character == u'\\' || character == u'/';
}
