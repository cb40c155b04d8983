#pragma once

#include <string_view>

namespace engine {

/// Whether a server can take these bytes for a value of "geometry" or "geography". It refuses others, and the statement
/// with them.
bool isSpatialValue(std::string_view bytes, bool isOnEarth);

}  // namespace engine
