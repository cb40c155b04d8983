#pragma once

#include <memory>

#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/graphics/raster/Surface.h"

namespace graphics {

/// Pixels as programs and files lay them out: 1, 4, 8, 16, 24 or 32 bits, rows padded, from the bottom or the top.
class PixelFormat {
public:
    /// `info` may come from a file: IsValid() says whether it makes sense.
    explicit PixelFormat(const BITMAPINFO& info);

    bool IsValid() const { return isValid_; }
    int Width() const { return width_; }
    int Height() const { return height_; }
    bool IsTopDown() const { return isTopDown_; }
    int BitCount() const { return bitCount_; }
    std::size_t RowBytes() const { return (static_cast<std::size_t>(width_) * bitCount_ + 31) / 32 * 4; }

    void ReadRow(const BYTE* row, DWORD* pixels, int count) const;
    /// The whole picture on a surface of its own. `rows` of them are there, from row `first` on, as they lie in memory.
    std::unique_ptr<Surface> Read(const BYTE* bits, int first, int rows) const;

private:
    DWORD ColorAt(int index) const;

    bool isValid_ = false;
    int width_ = 0;
    int height_ = 0;
    bool isTopDown_ = false;
    int bitCount_ = 0;
    const RGBQUAD* palette_ = nullptr;
    int paletteSize_ = 0;
};

}  // namespace graphics
