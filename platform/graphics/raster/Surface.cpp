#include "platform/graphics/raster/Surface.h"

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

namespace graphics {

Surface::Surface(int width, int height, PixelKind kind, bool bottomUp)
    : width_(std::max(width, 0)),
      height_(std::max(height, 0)),
      kind_(kind),
      memory_(Allocate(width_, height_, kind)),
      stride_(bottomUp ? -width_ : width_),
      top_(memory_.get() + (bottomUp && height_ > 0 ? static_cast<std::ptrdiff_t>(height_ - 1) * width_ : 0)),
      strips_(height_ / kStripHeight + 1, kCleanStrip) {}

Surface::Surface(int width, int height, std::shared_ptr<Device> device) : Surface(0, height) {
    width_ = std::max(width, 0);
    device_ = std::move(device);
}

std::unique_ptr<DWORD[]> Surface::Allocate(int width, int height, PixelKind kind) {
    const std::size_t count = static_cast<std::size_t>(width) * height;
    if (kind == PixelKind::kAlpha) {
        return std::make_unique<DWORD[]>(count);
    }
    auto pixels = std::make_unique_for_overwrite<DWORD[]>(count);
    std::fill_n(pixels.get(), count, 0xFF000000);
    return pixels;
}

void Surface::Resize(int width, int height) {
    Surface resized(width, height, kind_, stride_ < 0);
    const std::size_t rowBytes = sizeof(DWORD) * std::min(width_, resized.width_);
    for (int y = 0; y < std::min(height_, resized.height_); ++y) {
        std::memcpy(resized.Row(y), Row(y), rowBytes);
    }
    for (const RECT& part : TakeDirty()) {
        resized.AddDirty(part);
    }
    *this = std::move(resized);
}

void Surface::Move(const Region& area, int dx, int dy) {
    Region target = area & Region(Bounds());
    target.Offset(dx, dy);
    target &= Region(Bounds());

    // Rectangles and rows go in the direction that never overwrites what is still to be copied.
    std::vector<RECT> parts(target.begin(), target.end());
    std::sort(parts.begin(), parts.end(), [dx, dy](const RECT& a, const RECT& b) {
        if (a.top != b.top) {
            return dy > 0 ? a.top > b.top : a.top < b.top;
        }
        return dx > 0 ? a.left > b.left : a.left < b.left;
    });
    for (const RECT& part : parts) {
        const std::size_t rowBytes = sizeof(DWORD) * (part.right - part.left);
        for (int i = 0; i < part.bottom - part.top; ++i) {
            const int y = dy > 0 ? part.bottom - 1 - i : part.top + i;
            std::memmove(Row(y) + part.left, Row(y - dy) + part.left - dx, rowBytes);
        }
        AddDirty(part);
    }
}

Region Surface::TakeDirty() {
    Region dirty;
    if (isDirty_) {
        for (RECT& strip : strips_) {
            dirty |= Region(strip) & Region(Bounds());
            strip = kCleanStrip;
        }
        isDirty_ = false;
    }
    return dirty;
}

}  // namespace graphics
