/*
 * Keeps an area of pixels as rectangles in bands, ordered from top to bottom and, within a band,
 * from left to right; rectangles of one band share top and bottom. Building from spans or loose
 * rectangles and combining two regions all send their rows through BandWriter, which joins what
 * touches, and SetBands stores the result. The operators first settle the empty and fully covered
 * cases, and only then let Combine walk both band lists together. Band lists are shared and
 * constant, so a change builds a new list instead of writing to the old one.
 */
#include "platform/graphics/raster/Region.h"

#include <algorithm>
#include <utility>

namespace graphics {
namespace {

bool IsInside(const RECT& inner, const RECT& outer) {
    return inner.left >= outer.left && inner.top >= outer.top && inner.right <= outer.right &&
           inner.bottom <= outer.bottom;
}

/// The end of the band that begins at `band`.
const RECT* BandEnd(const RECT* band, const RECT* end) {
    // Read before the loop tests the end, so the range must not be empty. Tops alone tell bands
    // apart.
    const LONG top = band->top;
    while (band != end && band->top == top) {
        ++band;
    }
    return band;
}

/// Appends bands and joins each with the one above it where both have the same columns.
class BandWriter {
public:
    // Calls go BeginBand, then Add from left to right, then EndBand, with bands coming from top to
    // bottom. Both kinds of joining look only at what was written last.
    explicit BandWriter(std::size_t expected) { rects_.reserve(expected); }

    void BeginBand(LONG top, LONG bottom) {
        top_ = top;
        bottom_ = bottom;
        current_ = rects_.size();
    }

    void Add(LONG left, LONG right) {
        if (left >= right) {
            return;
        }
        // Touching columns become one: [0, 5) and then [5, 9) give [0, 9). The size test keeps the
        // first rectangle of a band from widening the last one of the band above.
        if (rects_.size() > current_ && rects_.back().right == left) {
            rects_.back().right = right;
            return;
        }
        rects_.push_back({left, top_, right, bottom_});
    }

    void EndBand() {
        const std::size_t count = rects_.size() - current_;
        // An empty band leaves previous_ alone; the comparison of bottom and top below then
        // prevents joining across the gap.
        if (count == 0) {
            return;
        }
        // The counts are compared first because std::equal takes its length from the new band
        // alone. Columns [0, 5) in rows 0 to 10 and again in rows 10 to 20 end up as one rectangle
        // with rows 0 to 20.
        if (hasPrevious_ && current_ - previous_ == count && rects_[previous_].bottom == top_ &&
            std::equal(rects_.begin() + current_, rects_.end(), rects_.begin() + previous_,
                       [](const RECT& a, const RECT& b) { return a.left == b.left && a.right == b.right; })) {
            for (std::size_t i = previous_; i < current_; ++i) {
                rects_[i].bottom = bottom_;
            }
            // Drops the new band, now covered by the longer one above. previous_ stays, so a third
            // band can continue the same rectangles.
            rects_.resize(current_);
            return;
        }
        previous_ = current_;
        hasPrevious_ = true;
    }

    /// Bands as a region has them: of these only the first one may continue what stands above.
    void AddBands(const RECT* band, const RECT* end) {
        const RECT* const second = BandEnd(band, end);
        BeginBand(band->top, band->bottom);
        std::for_each(band, second, [this](const RECT& rect) { Add(rect.left, rect.right); });
        EndBand();
        // The remaining bands are already joined among themselves and can be copied whole.
        // previous_ must then point to the start of the last one, as the next band written may
        // continue it.
        if (second != end) {
            rects_.insert(rects_.end(), second, end);
            const auto isInLast = [end](const RECT& rect) { return rect.top == (end - 1)->top; };
            previous_ = rects_.size() - static_cast<std::size_t>(end - std::find_if(second, end, isInLast));
        }
    }

    std::vector<RECT> Take() { return std::move(rects_); }

private:
    std::vector<RECT> rects_;
    // Index where the last finished band starts; means nothing until hasPrevious_ is set. An index
    // stays valid when the vector grows.
    std::size_t previous_ = 0;
    std::size_t current_ = 0;
    LONG top_ = 0;
    LONG bottom_ = 0;
    bool hasPrevious_ = false;
};

}  // namespace

// The spans must already be in band order, and those with the same top must lie together and share
// a bottom, as only the first one's bottom is read.
Region Region::FromSpans(const std::vector<RECT>& spans) {
    BandWriter writer(spans.size());
    const RECT* end = spans.data() + spans.size();
    for (const RECT* band = spans.data(); band != end;) {
        const RECT* next = BandEnd(band, end);
        writer.BeginBand(band->top, band->bottom);
        for (; band != next; ++band) {
            writer.Add(band->left, band->right);
        }
        writer.EndBand();
    }
    Region region;
    region.SetBands(writer.Take());
    return region;
}

// Cuts the plane into strips at every top and bottom, so that no rectangle begins or ends inside a
// strip. Rows 0 to 10 and 5 to 15 give strips 0 to 5, 5 to 10 and 10 to 15.
Region Region::UnionOf(std::vector<RECT> rects) {
    std::erase_if(rects, [](const RECT& rect) { return rect.left >= rect.right || rect.top >= rect.bottom; });
    std::ranges::sort(rects, {}, &RECT::top);
    std::vector<LONG> edges;
    for (const RECT& rect : rects) {
        edges.insert(edges.end(), {rect.top, rect.bottom});
    }
    std::ranges::sort(edges);
    edges.erase(std::ranges::unique(edges).begin(), edges.end());

    BandWriter writer(rects.size());
    std::vector<RECT> inBand;  // by column
    auto next = rects.begin();
    // Starting at 1 also covers an empty list, which has no edges and so no strips.
    for (std::size_t i = 1; i < edges.size(); ++i) {
        const LONG top = edges[i - 1];
        std::erase_if(inBand, [top](const RECT& rect) { return rect.bottom <= top; });
        // Equality is enough: each top is itself an edge, so no rectangle is passed over.
        // Inserting by left edge keeps the strip's columns sorted for the merge below.
        for (; next != rects.end() && next->top == top; ++next) {
            inBand.insert(std::ranges::upper_bound(inBand, next->left, {}, &RECT::left), *next);
        }
        writer.BeginBand(top, edges[i]);
        for (auto rect = inBand.begin(); rect != inBand.end();) {
            const LONG left = rect->left;
            LONG right = rect->right;
            while (++rect != inBand.end() && rect->left <= right) {
                // A rectangle may end before one that started further left: [0, 10) followed by
                // [2, 4) must stay [0, 10).
                right = std::max(right, rect->right);
            }
            writer.Add(left, right);
        }
        writer.EndBand();
    }
    Region region;
    region.SetBands(writer.Take());
    return region;
}

bool Region::Contains(int x, int y) const {
    return Intersects({x, y, x + 1, y + 1});
}

bool Region::Intersects(const RECT& rect) const {
    const RECT common = Common(bounds_, rect);
    if (common.left >= common.right || common.top >= common.bottom) {
        return false;
    }
    // A plain rectangle is fully described by its bounds, so the overlap found above already
    // decides. With several bands the bounds may also span holes, hence the look at the parts.
    return IsRect() || std::any_of(begin(), end(), [&rect](const RECT& part) {
               return part.left < rect.right && rect.left < part.right && part.top < rect.bottom &&
                      rect.top < part.bottom;
           });
}

bool Region::operator==(const Region& other) const {
    // Comparing lists compares shapes, because joining columns and bands while writing leaves one
    // list for each shape.
    return std::equal(begin(), end(), other.begin(), other.end(), [](const RECT& a, const RECT& b) {
        return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
    });
}

void Region::ShiftBands(int dx, int dy) {
    // Works on a copy, since other regions may hold the same list. bands_ must be set, and bounds_
    // is not moved here.
    std::vector<RECT> bands = *bands_;
    for (RECT& rect : bands) {
        Shift(rect, dx, dy);
    }
    bands_ = std::make_shared<const std::vector<RECT>>(std::move(bands));
}

void Region::MirrorX(int axis) {
    if (IsEmpty()) {
        return;
    }
    std::vector<RECT> bands(begin(), end());
    for (RECT& rect : bands) {
        // Left and right swap roles: with axis 10, columns [2, 5) become [5, 8).
        rect = {axis - rect.right, rect.top, axis - rect.left, rect.bottom};
    }
    for (auto band = bands.begin(); band != bands.end();) {
        const auto next = std::find_if(band, bands.end(), [top = band->top](const RECT& r) { return r.top != top; });
        // Mirroring turns the order within a band around; reversing restores left to right.
        std::reverse(band, next);
        band = next;
    }
    SetBands(std::move(bands));
}

Region& Region::operator|=(const Region& other) {
    // Returns early when nothing would be added. A covering rectangle on either side also saves
    // the walk through the bands.
    if (other.IsEmpty() || (IsRect() && !IsEmpty() && IsInside(other.bounds_, bounds_))) {
        return *this;
    }
    if (IsEmpty() || (other.IsRect() && IsInside(bounds_, other.bounds_))) {
        return *this = other;
    }
    Combine(other, Operation::kUnion);
    return *this;
}

void Region::IntersectBands(const Region& other) {
    if (other.IsRect() && IsInside(bounds_, other.bounds_)) {
        return;
    }
    if (IsRect() && IsInside(other.bounds_, bounds_)) {
        *this = other;
        return;
    }
    Combine(other, Operation::kIntersect);
}

Region& Region::operator-=(const Region& other) {
    const RECT common = Common(bounds_, other.bounds_);
    // Also catches an empty region on either side, which Combine could not take.
    if (common.left >= common.right || common.top >= common.bottom) {
        return *this;
    }
    if (other.IsRect() && IsInside(bounds_, other.bounds_)) {
        return *this = {};
    }
    Combine(other, Operation::kSubtract);
    return *this;
}

Region& Region::operator^=(const Region& other) {
    if (other.IsEmpty()) {
        return *this;
    }
    if (IsEmpty()) {
        return *this = other;
    }
    Combine(other, Operation::kXor);
    return *this;
}

// Neither region may be empty. `other` may be this very region, because the result is gathered in
// the writer and stored only at the end.
void Region::Combine(const Region& other, Operation operation) {
    const auto isKept = [operation](bool first, bool second) {
        switch (operation) {
            case Operation::kUnion:
                return first || second;
            case Operation::kIntersect:
                return first && second;
            case Operation::kSubtract:
                return first && !second;
            case Operation::kXor:
                return first != second;
        }
        return false;
    };

    const RECT* a = begin();
    const RECT* const aEnd = end();
    const RECT* b = other.begin();
    const RECT* const bEnd = other.end();
    BandWriter writer(static_cast<std::size_t>(aEnd - a + bEnd - b));
    LONG y = std::min(a->top, b->top);  // neither is empty: the operators see to that

    // Each step handles the rows from y to the next edge of either region.
    while (a != aEnd || b != bEnd) {
        // A small region is often combined with one of many bands, most of which it doesn't touch.
        if (a != aEnd && a->top >= y && (b == bEnd || b->top >= a->bottom)) {
            // Finds the first band of `a` that reaches below the top of `b`; once `b` is used up,
            // none does and the rest of `a` goes in one step. At least one band is always passed,
            // so y moves on.
            const auto reachesOther = [b, bEnd](const RECT& rect) { return b != bEnd && rect.bottom > b->top; };
            const RECT* const rest = std::find_if(a, aEnd, reachesOther);
            if (isKept(true, false)) {
                writer.AddBands(a, rest);
            }
            y = (rest - 1)->bottom;
            a = rest;
            continue;
        }
        const RECT* aNext = a != aEnd ? BandEnd(a, aEnd) : a;
        const RECT* bNext = b != bEnd ? BandEnd(b, bEnd) : b;
        // A band counts as present once y has reached its top. For rows 0 to 10 in `a` and 5 to 15
        // in `b`, the steps are 0 to 5 with `a` alone, 5 to 10 with both and 10 to 15 with `b`
        // alone.
        const bool inA = a != aEnd && a->top <= y;
        const bool inB = b != bEnd && b->top <= y;
        LONG bottom = 0x7FFFFFFF;
        if (a != aEnd) {
            bottom = std::min(bottom, inA ? a->bottom : a->top);
        }
        if (b != bEnd) {
            bottom = std::min(bottom, inB ? b->bottom : b->top);
        }

        // With one region present its columns are taken unchanged or not at all. With neither, the
        // step only crosses a gap.
        if (inA != inB && isKept(inA, inB)) {
            writer.BeginBand(y, bottom);
            std::for_each(inA ? a : b, inA ? aNext : bNext,
                          [&writer](const RECT& rect) { writer.Add(rect.left, rect.right); });
            writer.EndBand();
        } else if (inA && inB) {
            writer.BeginBand(y, bottom);
            const RECT* i = a;
            const RECT* j = b;
            bool insideA = false;
            bool insideB = false;
            LONG start = 0;
            // Walks the column edges of both bands from left to right. For exclusive or, [0, 10)
            // and [5, 15) start at 0, write [0, 5), start again at 10 and write [10, 15).
            while (i != aNext || j != bNext) {
                const LONG nextA = i == aNext ? 0x7FFFFFFF : insideA ? i->right : i->left;
                const LONG nextB = j == bNext ? 0x7FFFFFFF : insideB ? j->right : j->left;
                const LONG x = std::min(nextA, nextB);
                const bool before = isKept(insideA, insideB);
                // The end test keeps a finished list from flipping when the other one has an edge
                // at the largest value. Edges at the same x flip together, so a union of touching
                // columns isn't cut there.
                if (nextA == x && i != aNext) {
                    // Moves to the next rectangle only when leaving one; on entering, its right
                    // edge is still to come.
                    i += insideA;
                    insideA = !insideA;
                }
                if (nextB == x && j != bNext) {
                    j += insideB;
                    insideB = !insideB;
                }
                const bool after = isKept(insideA, insideB);
                if (before && !after) {
                    writer.Add(start, x);
                } else if (!before && after) {
                    start = x;
                }
            }
            writer.EndBand();
        }

        y = bottom;
        // A band that reaches below y stays current, and its remaining rows are handled in the
        // next steps.
        if (a != aEnd && a->bottom <= y) {
            a = aNext;
        }
        if (b != bEnd && b->bottom <= y) {
            b = bNext;
        }
    }
    SetBands(writer.Take());
}

void Region::SetBands(std::vector<RECT> bands) {
    // No rectangle or a single one lives in bounds_ alone, without a list.
    if (bands.size() <= 1) {
        bounds_ = bands.empty() ? RECT{} : bands.front();
        bands_.reset();
        return;
    }
    // Band order gives top and bottom directly, but any band may reach furthest left or right.
    bounds_ = {bands.front().left, bands.front().top, bands.front().right, bands.back().bottom};
    for (const RECT& rect : bands) {
        bounds_.left = std::min(bounds_.left, rect.left);
        bounds_.right = std::max(bounds_.right, rect.right);
    }
    bands_ = std::make_shared<const std::vector<RECT>>(std::move(bands));
}

}  // namespace graphics
