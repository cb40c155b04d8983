#pragma once

#include <optional>

#include "platform/graphics/Surface.h"

namespace graphics {

/// The icon of message boxes (stop, question, warning, information) or programs by the number of its IDI_ name.
std::optional<Surface> MakeSystemIcon(int number, int size);

}  // namespace graphics
