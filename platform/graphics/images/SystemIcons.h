#pragma once

#include <optional>

#include "platform/graphics/raster/Surface.h"

namespace graphics {

/// Numbers beside those of the IDI_ names.
inline constexpr int kDocumentIcon = 1;
inline constexpr int kFolderIcon = 4;

/// The icon of message boxes (stop, question, warning, information) or programs by the number of its IDI_ name.
std::optional<Surface> MakeSystemIcon(int number, int size);

}  // namespace graphics
