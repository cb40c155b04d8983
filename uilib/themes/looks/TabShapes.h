#pragma once

#include <array>
#include <span>
#include <vector>

#include "platform/app/drawing/Dc.h"

// The outlines of tabs, which all looks share.

/// From the foot of the slope to the foot of the upright side. No point lies right of `limit`.
std::array<CPoint, 8> SlantedTabOutline(const CRect& rect, bool atTop, int limit);

struct RoundedTabOutline {
    RoundedTabOutline(const CRect& rect, bool atTop);
    /// In the pen of the context.
    void Draw(CDC* dc) const;

    std::vector<CPoint> points;  ///< each two make one stroke
    CRect content;
    int middle;
};

/// Along the outer edge of an active tab that has no other ground than its neighbours, or just one more colour.
/// `ownColor`: of that tab, or CLR_NONE.
void DrawActiveTabMark(CDC* dc, const CRect& rect, COLORREF ownColor, bool atTop);

/// Narrows the clipping of the context. The points are logical ones.
void ClipToPolygon(CDC* dc, std::span<const CPoint> points);
