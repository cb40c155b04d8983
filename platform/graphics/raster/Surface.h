#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <vector>

#include "platform/base/Types.h"
#include "platform/base/system/LargeMemory.h"
#include "platform/graphics/raster/Region.h"

namespace graphics {

class Device;

/// What the highest byte of a pixel means.
enum class PixelKind {
    kOpaque,      ///< always 0xFF: a window's surface
    kAlpha,       ///< premultiplied transparency; plain drawing makes a pixel opaque
    kMonochrome,  ///< only 0xFF000000 and 0xFFFFFFFF occur: one-bit bitmaps
};

/// Own pixel memory, 32 bits a pixel as 0xAARRGGBB, and the part of it that changed since it was last shown.
class Surface {
public:
    Surface(int width, int height, PixelKind kind = PixelKind::kOpaque, bool bottomUp = false);
    /// Without pixels: what is drawn goes to the device, and there are no rows.
    Surface(int width, int height, std::shared_ptr<Device> device);

    Device* GetDevice() const { return device_.get(); }

    int Width() const { return width_; }
    int Height() const { return height_; }
    PixelKind Kind() const { return kind_; }
    RECT Bounds() const { return {0, 0, width_, height_}; }

    /// `y` counts from the top, whatever the order in memory.
    DWORD* Row(int y) { return top_ + y * stride_; }
    const DWORD* Row(int y) const { return top_ + y * stride_; }
    /// Pixels from one row to the one below; negative where the lowest row comes first in memory.
    std::ptrdiff_t Stride() const { return stride_; }
    /// The lowest address.
    DWORD* Memory() { return memory_.get(); }

    /// Keeps what fits, from the top left corner; new pixels are 0 (kOpaque: black). May leave gaps between the rows.
    void Resize(int width, int height);
    /// Copies the pixels of `area` by (dx, dy) inside the surface and marks the target as changed.
    void Move(const Region& area, int dx, int dy);

    /// Drawing adds to it, whoever shows the surface takes it. Cheap to add to, and never more than a few hundred
    /// rectangles: changes in the same strip of rows are taken together.
    bool IsDirty() const { return isDirty_; }
    void AddDirty(const RECT& rect) {
        const LONG top = std::max<LONG>(rect.top, 0);
        const LONG bottom = std::min<LONG>(rect.bottom, height_);
        if (rect.left >= rect.right || top >= bottom) {
            return;
        }
        isDirty_ = true;
        for (LONG strip = top / kStripHeight; strip <= (bottom - 1) / kStripHeight; ++strip) {
            RECT& changed = strips_[strip];
            const LONG from = std::max(top, strip * kStripHeight);
            const LONG to = std::min(bottom, (strip + 1) * kStripHeight);
            // Mostly the background was painted before.
            if (rect.left < changed.left || rect.right > changed.right || from < changed.top || to > changed.bottom) {
                changed = {std::min(changed.left, rect.left), std::min(changed.top, from),
                           std::max(changed.right, rect.right), std::max(changed.bottom, to)};
            }
        }
    }
    Region TakeDirty();

private:
    static constexpr LONG kStripHeight = 32;
    static constexpr RECT kCleanStrip{0x7FFFFFFF, 0x7FFFFFFF, 0, 0};

    Surface(int width, int height, SIZE room, PixelKind kind);

    static LargeMemory<DWORD> Allocate(SIZE room, int height, PixelKind kind);
    bool HasRoomFor(int width, int height) const;

    int width_;
    int height_;
    int room_;  // in rows, as the stride is in columns
    PixelKind kind_;
    LargeMemory<DWORD> memory_;
    std::ptrdiff_t stride_;
    DWORD* top_;
    std::vector<RECT> strips_;  // bounds of what changed in each strip of rows
    bool isDirty_ = false;
    std::shared_ptr<Device> device_;
};

}  // namespace graphics
