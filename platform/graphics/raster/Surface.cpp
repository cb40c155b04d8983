#include "platform/graphics/raster/Surface.h"

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

namespace graphics {

namespace {

/// What is not touched costs nothing.
constexpr int kSpareRows = 32;
constexpr int kLargeHeight = 256;

constexpr DWORD EmptyPixel(PixelKind kind) {
    return kind == PixelKind::kAlpha ? 0 : 0xFF000000;
}

}  // namespace

Surface::Surface(int width, int height, PixelKind kind, bool bottomUp)
    : width_(std::max(width, 0)),
      height_(std::max(height, 0)),
      room_(height_ < kLargeHeight ? height_ : height_ + kSpareRows),
      kind_(kind),
      memory_(Allocate(width_, height_, room_, kind)),
      stride_(bottomUp ? -width_ : width_),
      top_(memory_.get() + (bottomUp && height_ > 0 ? static_cast<std::ptrdiff_t>(height_ - 1) * width_ : 0)),
      strips_(height_ / kStripHeight + 1, kCleanStrip) {}

Surface::Surface(int width, int height, std::shared_ptr<Device> device) : Surface(0, height) {
    width_ = std::max(width, 0);
    device_ = std::move(device);
}

LargeMemory<DWORD> Surface::Allocate(int width, int height, int room, PixelKind kind) {
    const std::size_t size = sizeof(DWORD) * static_cast<std::size_t>(width) * room;
    LargeMemory<DWORD> pixels(static_cast<DWORD*>(AllocateLarge(size, kind == PixelKind::kOpaque)));
    const std::size_t count = static_cast<std::size_t>(width) * height;
    TakeAtOnce(pixels.get(), sizeof(DWORD) * count);
    std::fill_n(pixels.get(), count, EmptyPixel(kind));
    return pixels;
}

void Surface::Resize(int width, int height) {
    // Desktops like to correct a window's height by a few pixels.
    if (width == width_ && stride_ > 0 && height >= room_ - 2 * kSpareRows && height <= room_) {
        if (height > height_) {
            std::fill(Row(height_), Row(height), EmptyPixel(kind_));
        }
        height_ = std::max(height, 0);
        strips_.resize(height_ / kStripHeight + 1, kCleanStrip);
        return;
    }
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
