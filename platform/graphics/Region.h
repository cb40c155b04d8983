#pragma once

#include <vector>

#include "platform/base/Types.h"

namespace graphics {

/// A set of pixels as rectangles that do not overlap, sorted by rows, then by columns. Rectangles of one row band
/// share top and bottom. A region of one rectangle, by far the most frequent kind, allocates nothing.
class Region {
public:
    Region() = default;
    /// An empty or inverted rectangle gives an empty region.
    explicit Region(const RECT& rect);
    /// Spans as a scan converter makes them: sorted by row, then column, each one row high, none overlapping.
    static Region FromSpans(const std::vector<RECT>& spans);

    bool IsEmpty() const { return bounds_.left >= bounds_.right; }
    bool IsRect() const { return bands_.empty(); }
    const RECT& Bounds() const { return bounds_; }
    bool Contains(int x, int y) const;
    bool Intersects(const RECT& rect) const;
    /// The rectangles lie side by side in memory: for (const RECT& part : region).
    const RECT* begin() const { return bands_.empty() ? &bounds_ : bands_.data(); }
    const RECT* end() const { return bands_.empty() ? &bounds_ + (IsEmpty() ? 0 : 1) : bands_.data() + bands_.size(); }
    bool operator==(const Region& other) const;

    void Clear();
    void Offset(int dx, int dy);
    Region& operator|=(const Region& other);
    Region& operator&=(const Region& other);
    Region& operator-=(const Region& other);
    Region& operator^=(const Region& other);
    /// Mirrors the columns so that `x` becomes `axis - x` for every edge.
    void MirrorX(int axis);

private:
    enum class Operation { kUnion, kIntersect, kSubtract, kXor };
    void Combine(const Region& other, Operation operation);
    void SetBands(std::vector<RECT> bands);

    RECT bounds_{};
    std::vector<RECT> bands_;  // empty: bounds_ is the whole region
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
