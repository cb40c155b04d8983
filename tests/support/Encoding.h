#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace support {

/// UTF-8 to UTF-16LE bytes. Three bytes that spell a surrogate become that surrogate.
std::string utf16(std::string_view utf8);

/// UTF-8 to the Windows code page that goes with a collation. U+0080 to U+009F stand for bytes the code page leaves
/// undefined.
std::string ansi(std::string_view utf8, std::uint32_t collation);

/// "0x00FF" to its bytes.
std::string unhex(std::string_view text);

}  // namespace support
