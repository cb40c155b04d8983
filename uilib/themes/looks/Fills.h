#pragma once

#include <array>
#include <initializer_list>
#include <span>

#include "uilib/foundation/Renew.h"
#include "uilib/themes/looks/Drawing.h"

// What the looks with colours of their own share. Rectangles and the context stay as they were.

inline constexpr COLORREF kWhiteColor = RGB(255, 255, 255);
inline constexpr COLORREF kBlackColor = RGB(0, 0, 0);

/// CLR_NONE for one that was not made.
COLORREF ColorOf(const CBrush& brush);
COLORREF ColorOf(const CPen& pen);

inline COLORREF ColorOr(COLORREF color, COLORREF otherwise) {
    return color == CLR_NONE ? otherwise : color;
}

inline COLORREF Scaled(COLORREF color, int percent) {
    return CZavuDrawManager::ScaleColor(color, percent);
}

/// Of red, green and blue.
int DarkestChannel(COLORREF color);
/// White on a colour that is dark in any channel, unless it is bright all the same, as yellow is; else black.
COLORREF TextColorOn(COLORREF fill);
/// The colour that is wanted, unless it hardly shows on that fill; then black or white.
COLORREF ReadableOn(COLORREF fill, COLORREF wanted);
/// CLR_NONE, for the usual text: it shows on any highlight but that of a user who needs strong contrasts.
COLORREF TextOnHighlight(COLORREF fill);

/// One pixel wide; nothing for CLR_NONE.
inline void Outline(CDC* dc, const CRect& rect, COLORREF color) {
    CZavuDrawManager(*dc).DrawRect(rect, CLR_NONE, color);
}
void OutlineRounded(CDC* dc, const CRect& rect, COLORREF color, int corner);
/// Without the last point.
void DrawPolyline(CDC* dc, COLORREF color, std::span<const CPoint> points);
inline void DrawPolyline(CDC* dc, COLORREF color, std::initializer_list<CPoint> points) {
    DrawPolyline(dc, color, std::span(points.begin(), points.size()));
}

inline void FillUpwards(CDC* dc, const CRect& rect, COLORREF bottom, COLORREF top) {
    CZavuDrawManager(*dc).FillGradient(rect, bottom, top, TRUE);
}

inline void FillAcross(CDC* dc, const CRect& rect, COLORREF left, COLORREF right) {
    CZavuDrawManager(*dc).FillGradient(rect, left, right, FALSE);
}

/// A gradient over one half, and the same backwards over the other.
inline void FillThereAndBack(CDC* dc, const CRect& rect, COLORREF start, COLORREF finish, BOOL horizontal) {
    CZavuDrawManager(*dc).Fill4ColorsGradient(rect, start, finish, finish, start, horizontal);
}

/// The strips inside `bounds` whose widths are the four sides of `sizes`; `inset` shortens each at both ends.
void FillSides(CDC* dc, const CRect& bounds, const CRect& sizes, CBrush* brush, int inset = 0);
/// The frame of a floating window, whose sides are as wide as those of `sizes`: a thin line of one brush, then the
/// other.
void FillTwoToneBorder(CDC* dc, CRect bounds, CRect sizes, CBrush* outer, CBrush* inner);

/// To the lower right half of the rectangle.
void ClipToCorner(CDC* dc, const CRect& rect);

inline CRect Deflated(CRect rect, int x, int y) {
    rect.DeflateRect(x, y);
    return rect;
}

/// In black or white, whichever stands out; grey when disabled.
inline void DrawGlyphOn(CDC* dc, int glyph, const CRect& rect, COLORREF background, BOOL disabled = FALSE) {
    CZavuMenuImages::DrawCentered(dc, glyph, rect,
                                  disabled ? CZavuMenuImages::kGray : CZavuMenuImages::GetSetForBackground(background));
}

/// One of the two buttons of a spin control.
struct SpinHalf {
    CRect rect;
    int glyph;
    bool isPressed;
    bool isHot;
    bool isDisabled;
};
/// From the arguments of `OnDrawSpinButtons`.
std::array<SpinHalf, 2> SpinHalvesOf(const CDC& dc, const CRect& rect, int stateBits, BOOL horizontal);
