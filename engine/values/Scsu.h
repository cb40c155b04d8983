#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Appends the UTF-16LE form of text in the standard compression scheme for Unicode. Answers false when the bytes
/// are none; what was appended is then not to be used.
bool appendFromScsu(std::string& out, std::string_view compressed);

}  // namespace engine
