#pragma once

// Pictures with transparency from what programs and files hand over. All 32-bit pictures in the layer have
// premultiplied colours.

#include <cstddef>
#include <optional>
#include <span>

#include "platform/graphics/raster/Surface.h"

namespace graphics {

/// A part of a bitmap with the pixels left out where `mask` (one bit, may be null) is set. A picture that has its own
/// smooth transparency keeps that instead.
Surface MaskedPicture(const Surface& colors, const Surface* mask, const RECT& part);

/// One where the picture is fully transparent.
Surface MaskOf(const Surface& picture);

/// A picture file, premultiplied; none if the bytes are no picture.
std::optional<Surface> DecodedPicture(std::span<const std::byte> file);

/// Of a resource that holds its picture once for each resolution: the one that fits the width, or with 0 the screen. A
/// picture that is there only once comes as it is.
std::optional<Surface> FittingPicture(std::span<const std::byte> resource, int width = 0);
/// How wide that picture is at 100 %; 0 if it is none.
int UsualWidth(std::span<const std::byte> resource);

}  // namespace graphics
