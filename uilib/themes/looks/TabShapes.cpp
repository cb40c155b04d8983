#include "uilib/themes/looks/TabShapes.h"

#include <algorithm>

#include "uilib/themes/looks/Fills.h"

std::array<CPoint, 8> SlantedTabOutline(const CRect& rect, bool atTop, int limit) {
    const int slopeEnd = rect.left + rect.Height();
    std::array<CPoint, 8> points = {{{rect.left, rect.bottom},
                                     {rect.left, rect.bottom},
                                     {rect.left + 2, rect.bottom},
                                     {slopeEnd, rect.top + 2},
                                     {slopeEnd + 4, rect.top},
                                     {rect.right - 2, rect.top},
                                     {rect.right, rect.top + 2},
                                     {rect.right, rect.bottom}}};
    for (CPoint& point : points) {
        point.SetPoint(std::min<int>(point.x, limit), atTop ? point.y : rect.bottom + rect.top - point.y - 1);
    }
    return points;
}

RoundedTabOutline::RoundedTabOutline(const CRect& rect, bool atTop) : content(rect), middle(rect.CenterPoint().x) {
    // Both sides grow from the window outwards, as for tabs at the bottom: steep steps first, then diagonal ones.
    points = {{rect.left, rect.top}, {rect.left, rect.top + 2}};
    std::vector<CPoint> rightSide = {{rect.right, rect.top}, {rect.right, rect.top + 2}};
    int left = rect.left + 1;
    int right = rect.right - 1;
    int y = rect.top + 2;
    for (; y < rect.bottom - 4; ++left, --right, y += 2) {
        points.insert(points.end(), {{left, y}, {left, y + 2}});
        rightSide.insert(rightSide.end(), {{right, y}, {right, y + 2}});
    }
    if (atTop) {
        --left;
        ++right;
    }
    content.left = left - 1;
    content.right = right + 1;
    for (; y < rect.bottom - 1; ++left, --right, ++y) {
        points.insert(points.end(), {{left, y}, {left + 1, y + 1}});
        rightSide.insert(rightSide.end(), {{right, y}, {right - 1, y + 1}});
        if (y + 2 == rect.bottom) {
            points.insert(points.end(), {{left + 1, y + 1}, {left + 3, y + 1}});
            rightSide.insert(rightSide.end(), {{right, y + 1}, {right - 2, y + 1}});
        }
    }
    points.emplace_back(left + 2, rect.bottom);
    rightSide.emplace_back(right - 2, rect.bottom);
    // The sides of a very narrow tab meet in its middle.
    const auto keepLeft = [this](auto& x) { x = std::min<int>(x, middle); };
    const auto keepRight = [this](auto& x) { x = std::max<int>(x, middle); };
    std::ranges::for_each(points, keepLeft, &CPoint::x);
    std::ranges::for_each(rightSide, keepRight, &CPoint::x);
    keepLeft(content.left);
    keepRight(content.right);
    points.insert(points.end(), rightSide.rbegin(), rightSide.rend());
    if (atTop) {
        for (CPoint& point : points) {
            point.y = rect.top + rect.bottom - point.y;
        }
    }
}

void RoundedTabOutline::Draw(CDC* dc) const {
    for (std::size_t i = 0; i + 1 < points.size(); i += 2) {
        const bool isDownwards = points[i].y <= points[i + 1].y;
        const CSize shift(points[i].x > middle && points[i + 1].x > middle ? -1 : 0, 0);
        dc->MoveTo(points[isDownwards ? i : i + 1] + shift);
        dc->LineTo(points[isDownwards ? i + 1 : i] + shift);
    }
}

void DrawActiveTabMark(CDC* dc, const CRect& rect, COLORREF ownColor, bool atTop) {
    const int thickness = GlobalData().Scale(2);
    const int top = atTop ? rect.top : rect.bottom - thickness;
    const COLORREF highlight = GlobalData().clrHilite;
    FillSolid(dc, CRect(rect.left, top, rect.right, top + thickness),
              ownColor == CLR_NONE ? highlight : ReadableOn(ownColor, highlight));
}

void ClipToPolygon(CDC* dc, std::span<const CPoint> points) {
    std::vector<POINT> device(points.begin(), points.end());
    const int count = static_cast<int>(device.size());
    // Selecting the region mirrors it, if the context is mirrored.
    const DWORD layout = dc->SetLayout(0);
    dc->LPtoDP(device.data(), count);
    dc->SetLayout(layout);
    CRgn region;
    region.CreatePolygonRgn(device.data(), count, WINDING);
    dc->SelectClipRgn(&region, RGN_AND);
}
