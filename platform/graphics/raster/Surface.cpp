/*
 * Manages a surface's pixel memory and the record of changed rows. Allocation can leave spare
 * room, so that Resize often keeps the memory and clears only what comes into use. Rows are
 * reached through top_ and stride_, which hide their order in memory. Move reports its target
 * through AddDirty; TakeDirty hands the changes over and forgets them.
 */
#include "platform/graphics/raster/Surface.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <utility>
#include <vector>

namespace graphics {

namespace {

/// Desktops like to correct a new window's height by a few pixels. What is not touched costs nothing.
constexpr int kSpareRows = 32;
constexpr int kLargeHeight = 256;
/// Whoever drags a window's edge goes on doing so: each time that it outgrows its memory, it gets a part more.
constexpr int kGrowth = 16;

constexpr DWORD EmptyPixel(PixelKind kind) {
    return kind == PixelKind::kAlpha ? 0 : 0xFF000000;
}

}  // namespace

Surface::Surface(int width, int height, PixelKind kind, bool bottomUp)
    : Surface(width, height, {std::max(width, 0), height < kLargeHeight ? std::max(height, 0) : height + kSpareRows},
              kind) {
    if (bottomUp && height_ > 0) {
        // Row 0 becomes the last in memory: with 3 rows of 10 pixels, top_ moves by 20, and Row(2)
        // is the lowest address.
        top_ += (height_ - 1) * stride_;
        stride_ = -stride_;
    }
}

// Members are initialized in the order of their declaration: Allocate needs height_, and top_
// needs memory_.
Surface::Surface(int width, int height, SIZE room, PixelKind kind)
    : width_(std::max(width, 0)),
      height_(std::max(height, 0)),
      room_(room.cy),
      kind_(kind),
      memory_(Allocate(room, height_, kind)),
      stride_(room.cx),
      top_(memory_.get()),
      strips_(height_ / kStripHeight + 1, kCleanStrip) {}

// Width 0 allocates no pixels; the real width is set afterwards for Bounds.
Surface::Surface(int width, int height, std::shared_ptr<Device> device) : Surface(0, height) {
    width_ = std::max(width, 0);
    device_ = std::move(device);
}

LargeMemory<DWORD> Surface::Allocate(SIZE room, int height, PixelKind kind) {
    const std::size_t width = room.cx;
    LargeMemory<DWORD> pixels(
        static_cast<DWORD*>(AllocateLarge(sizeof(DWORD) * width * room.cy, kind == PixelKind::kOpaque)));
    // Spare rows stay unfilled until Resize takes them into use.
    const std::size_t size = sizeof(DWORD) * width * height;
    TakeAtOnce(pixels.get(), size);
    if (EmptyPixel(kind) == 0) {
        // Each paint clears a buffer, and nothing does so as fast.
        std::memset(pixels.get(), 0, size);
    } else {
        std::fill_n(pixels.get(), width * height, EmptyPixel(kind));
    }
    return pixels;
}

bool Surface::HasRoomFor(int width, int height) const {
    // With a stride of 1000 and room for 800 rows, 600 full rows keep the memory, 599 do not.
    const auto pixels = static_cast<std::int64_t>(width) * height;
    // What is mostly unused is given back.
    return width <= stride_ && height <= room_ && 4 * pixels >= 3 * static_cast<std::int64_t>(stride_) * room_;
}

void Surface::Resize(int width, int height) {
    width = std::max(width, 0);
    height = std::max(height, 0);
    const int keptWidth = std::min(width, width_);
    const int keptHeight = std::min(height, height_);
    if (HasRoomFor(width, height)) {
        for (int y = 0; y < height; ++y) {
            // Kept rows are cleared right of the old width, new ones entirely, since both may hold
            // pixels of an earlier, larger size.
            std::fill(Row(y) + (y < keptHeight ? keptWidth : 0), Row(y) + width, EmptyPixel(kind_));
        }
        width_ = width;
        height_ = height;
        strips_.resize(height_ / kStripHeight + 1, kCleanStrip);
        return;
    }
    Surface resized(width, height, {width + width / kGrowth, height + height / kGrowth}, kind_);
    for (int y = 0; y < keptHeight; ++y) {
        std::copy_n(Row(y), keptWidth, resized.Row(y));
    }
    // Taken before the assignment replaces the strips, or changes not yet shown would be lost.
    for (const RECT& part : TakeDirty()) {
        resized.AddDirty(part);
    }
    *this = std::move(resized);
}

void Surface::Move(const Region& area, int dx, int dy) {
    // Clipped before and after the shift, so that source and target both lie inside.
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
            // With dy = 1, row 5 may go to row 6 only after row 6 went to row 7.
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
            // AddDirty does not clip columns, and the surface may have shrunk since. A clean strip
            // is inverted and adds nothing.
            dirty |= Region(strip) & Region(Bounds());
            strip = kCleanStrip;
        }
        isDirty_ = false;
    }
    return dirty;
}

}  // namespace graphics
