#pragma once

#include <optional>
#include <span>
#include <vector>

#include "platform/base/Types.h"
#include "platform/desktop/Display.h"

namespace desktop {

/// 32-bit pixels 0xAARRGGBB with plain (not premultiplied) colours, rows from the top.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<DWORD> pixels;
};

/// PNG, BMP, GIF and JPEG files; none when the bytes are no picture.
std::optional<Picture> DecodePicture(std::span<const BYTE> file);

/// As a PNG file. `hasAlpha` false: the alpha bytes are ignored; true: colours are premultiplied.
std::vector<BYTE> EncodePng(const Pixels& picture, bool hasAlpha);

}  // namespace desktop
