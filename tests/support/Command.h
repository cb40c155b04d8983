#pragma once

#include <string>
#include <vector>

namespace support {

/// What another program writes, its complaints included; ends with "[failed]" when it does. The words reach it as they
/// are, whatever the names of folders have in them.
std::string OutputOf(const std::vector<std::string>& words);

}  // namespace support
