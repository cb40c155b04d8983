#pragma once

#include <string>
#include <string_view>

namespace support {

/// The stored form of an xml value. Takes elements, attributes and text without entities; what else XML knows is not
/// needed by any test.
std::string binaryXml(std::string_view text);

}  // namespace support
