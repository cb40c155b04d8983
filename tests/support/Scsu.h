#pragma once

#include <string>
#include <string_view>

namespace support {

/// Packs UTF-16LE text into the standard compression scheme for Unicode.
std::string packUnicode(std::string_view utf16);

}  // namespace support
