#include "uilib/themes/looks/Fills.h"

#include <algorithm>
#include <cstdlib>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/PenSelector.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/themes/looks/TabShapes.h"

COLORREF ColorOf(const CBrush& brush) {
    LOGBRUSH info{};
    return ::GetObject(brush.GetSafeHandle(), sizeof info, &info) ? info.lbColor : CLR_NONE;
}

COLORREF ColorOf(const CPen& pen) {
    LOGPEN info{};
    return ::GetObject(pen.GetSafeHandle(), sizeof info, &info) ? info.lopnColor : CLR_NONE;
}

int DarkestChannel(COLORREF color) {
    return std::min({GetRValue(color), GetGValue(color), GetBValue(color)});
}

COLORREF TextColorOn(COLORREF fill) {
    constexpr int kDark = 100;
    constexpr int kBright = 150;
    return DarkestChannel(fill) <= kDark && CZavuPixels::GrayOf(fill) < kBright ? kWhiteColor : kBlackColor;
}

COLORREF ReadableOn(COLORREF fill, COLORREF wanted) {
    const int leastDifference = GlobalData().IsHighContrast() ? 128 : 80;
    const int difference = CZavuPixels::GrayOf(fill) - CZavuPixels::GrayOf(wanted);
    return std::abs(difference) < leastDifference ? TextColorOn(fill) : wanted;
}

COLORREF TextOnHighlight(COLORREF fill) {
    return GlobalData().IsHighContrast() ? ReadableOn(fill, GlobalData().clrBarText) : CLR_NONE;
}

void OutlineRounded(CDC* dc, const CRect& rect, COLORREF color, int corner) {
    const CZavuPenSelector pen(*dc, color);
    CGdiObject* const formerBrush = dc->SelectStockObject(NULL_BRUSH);
    dc->RoundRect(&rect, CPoint(corner, corner));
    dc->SelectObject(static_cast<CBrush*>(formerBrush));
}

void DrawPolyline(CDC* dc, COLORREF color, std::span<const CPoint> points) {
    for (std::size_t i = 1; i < points.size(); ++i) {
        DrawLine(dc, points[i - 1], points[i], color);
    }
}

void FillSides(CDC* dc, const CRect& bounds, const CRect& sizes, CBrush* brush, int inset) {
    const CRect sides[] = {
        {bounds.left, bounds.top + inset, bounds.left + sizes.left, bounds.bottom - inset},
        {bounds.left + inset, bounds.top, bounds.right - inset, bounds.top + sizes.top},
        {bounds.right - sizes.right, bounds.top + inset, bounds.right, bounds.bottom - inset},
        {bounds.left + inset, bounds.bottom - sizes.bottom, bounds.right - inset, bounds.bottom},
    };
    for (const CRect& side : sides) {
        if (!side.IsRectEmpty()) {
            dc->FillRect(&side, brush);
        }
    }
}

void FillTwoToneBorder(CDC* dc, CRect bounds, CRect sizes, CBrush* outer, CBrush* inner) {
    const int outerSize = GlobalData().Scale(2);
    FillSides(dc, bounds, sizes, outer);
    bounds.DeflateRect(outerSize, outerSize);
    sizes.OffsetRect(-outerSize, -outerSize);
    FillSides(dc, bounds, sizes, inner, 1);
}

void ClipToCorner(CDC* dc, const CRect& rect) {
    const CPoint corners[] = {{rect.right, rect.top}, {rect.right, rect.bottom}, {rect.left, rect.bottom}};
    ClipToPolygon(dc, corners);
}

std::array<SpinHalf, 2> SpinHalvesOf(const CDC& dc, const CRect& rect, int stateBits, BOOL horizontal) {
    enum { kPressedBits = 3, kFirstHot = 4, kSecondHot = 8, kDisabled = 16 };
    const bool isDisabled = (stateBits & kDisabled) != 0;
    const int pressed = stateBits & kPressedBits;
    const int hot = stateBits & kFirstHot ? 1 : stateBits & kSecondHot ? 2 : 0;
    SpinHalf first{rect, CZavuMenuImages::kArrowUp, pressed == 1, hot == 1, isDisabled};
    SpinHalf second{rect, CZavuMenuImages::kArrowDown, pressed == 2, hot == 2, isDisabled};
    if (!horizontal) {
        first.rect.bottom = second.rect.top = rect.bottom - rect.Height() / 2;
        return {first, second};
    }
    first.rect.left = second.rect.right = rect.right - rect.Width() / 2;
    first.glyph = CZavuMenuImages::kArrowRight;
    second.glyph = CZavuMenuImages::kArrowLeft;
    // Signs are not mirrored with the rest, and have to point outwards.
    if (CZavuDrawManager::IsMirrored(dc)) {
        std::swap(first.glyph, second.glyph);
    }
    return {first, second};
}
