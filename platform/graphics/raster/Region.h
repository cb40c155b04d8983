#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "platform/base/Types.h"

namespace graphics {

/// A set of pixels as rectangles that do not overlap, sorted by rows, then by columns. Rectangles of one row band
/// share top and bottom. A region of one rectangle, by far the most frequent kind, allocates nothing, and copying is
/// cheap for all.
class Region {
public:
    Region() = default;
    /// An empty or inverted rectangle gives an empty region.
    explicit Region(const RECT& rect) {
        if (rect.left < rect.right && rect.top < rect.bottom) {
            bounds_ = rect;
        }
    }
    /// Spans as a scan converter makes them: sorted by row, then column, each one row high, none overlapping.
    static Region FromSpans(const std::vector<RECT>& spans);
    /// All that any of them covers, in one pass. They may lie anywhere and overlap.
    static Region UnionOf(std::vector<RECT> rects);

    bool IsEmpty() const { return bounds_.left >= bounds_.right; }
    bool IsRect() const { return !bands_; }
    const RECT& Bounds() const { return bounds_; }
    bool Contains(int x, int y) const;
    bool Intersects(const RECT& rect) const;
    /// The rectangles lie side by side in memory: for (const RECT& part : region).
    const RECT* begin() const { return bands_ ? bands_->data() : &bounds_; }
    const RECT* end() const { return bands_ ? bands_->data() + bands_->size() : &bounds_ + (IsEmpty() ? 0 : 1); }
    bool operator==(const Region& other) const;

    void Clear() {
        bounds_ = {};
        bands_.reset();
    }
    /// Like assigning Region(rect), without touching the heap.
    void SetRect(const RECT& rect) {
        Clear();
        if (rect.left < rect.right && rect.top < rect.bottom) {
            bounds_ = rect;
        }
    }
    void Offset(int dx, int dy) {
        if (!IsEmpty()) {
            Shift(bounds_, dx, dy);
        }
        if (bands_) {
            ShiftBands(dx, dy);
        }
    }
    Region& operator|=(const Region& other);
    Region& operator&=(const Region& other) {
        const RECT common = Common(bounds_, other.bounds_);
        if (common.left >= common.right || common.top >= common.bottom) {
            Clear();
        } else if (IsRect() && other.IsRect()) {
            bounds_ = common;
        } else {
            IntersectBands(other);
        }
        return *this;
    }
    Region& operator-=(const Region& other);
    Region& operator^=(const Region& other);
    /// Mirrors the columns so that `x` becomes `axis - x` for every edge.
    void MirrorX(int axis);

private:
    enum class Operation { kUnion, kIntersect, kSubtract, kXor };
    static void Shift(RECT& rect, int dx, int dy) {
        rect = {rect.left + dx, rect.top + dy, rect.right + dx, rect.bottom + dy};
    }
    static RECT Common(const RECT& a, const RECT& b) {
        return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
                std::min(a.bottom, b.bottom)};
    }
    void ShiftBands(int dx, int dy);
    void IntersectBands(const Region& other);
    void Combine(const Region& other, Operation operation);
    void SetBands(std::vector<RECT> bands);

    RECT bounds_{};
    std::shared_ptr<const std::vector<RECT>> bands_;  // none: bounds_ is the whole region. Copies share them
};

inline Region operator|(Region left, const Region& right) {
    return left |= right;
}
inline Region operator&(Region left, const Region& right) {
    return left &= right;
}
inline Region operator-(Region left, const Region& right) {
    return left -= right;
}

}  // namespace graphics
