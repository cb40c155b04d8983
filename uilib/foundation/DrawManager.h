#pragma once

#include <functional>
#include <span>

#include "platform/app/drawing/Dc.h"

/// Draws what the device context alone does not: gradients, shadows, smooth ellipses; and calculates colours.
/// CLR_NONE as a colour stands for "do not draw this".
class CZavuDrawManager {
public:
    explicit CZavuDrawManager(CDC& dc) : m_dc(dc) {}

    // ---- shapes ----

    void DrawRect(CRect rect, COLORREF fill, COLORREF line);
    /// One pixel wide, without the end point. The bits of `pattern`, from the lowest on and again and again, tell which
    /// pixels are set; 0 is solid.
    void DrawLine(int x1, int y1, int x2, int y2, COLORREF color, DWORD pattern = 0);
    /// With smooth edges, between the middles of two pixels.
    void DrawLineA(double x1, double y1, double x2, double y2, COLORREF color);
    /// Every second pixel of the outline.
    void DrawDottedRect(CRect rect, COLORREF color);
    /// With smooth edges.
    void DrawEllipse(CRect rect, COLORREF fill, COLORREF line);
    /// Any shape: `coverage` tells how much of each pixel it covers, from 0 to 1. It is not mirrored with the layout.
    void DrawMask(CRect rect, COLORREF color, const std::function<double(int x, int y)>& coverage);

    // ---- gradients ----

    /// `horizontal` means bands that lie: from `start` at the bottom to `finish` at the top. Otherwise from left to
    /// right. `startFlat` percent at the top or left, and `endFlat` percent opposite, keep the colour of their edge.
    void FillGradient(CRect rect, COLORREF start, COLORREF finish, BOOL horizontal, int startFlat = 0, int endFlat = 0);
    /// 0 degrees run from left to right, 90 from top to bottom.
    void FillGradientAngle(CRect rect, COLORREF start, COLORREF finish, double angle);
    /// The first gradient fills `percent` at the top or left, the second the rest.
    void Fill4ColorsGradient(CRect rect, COLORREF start1, COLORREF finish1, COLORREF start2, COLORREF finish2,
                             BOOL horizontal = TRUE, int percent = 50);
    /// The upper half runs down from the first colour to the second, the lower from the third to the fourth.
    static void FillTwoPartGradient(CDC* dc, int left, int top, int right, int bottom, COLORREF color1, COLORREF color2,
                                    COLORREF color3, COLORREF color4);
    /// The outline of the same.
    static void DrawGradientBorder(CDC* dc, int left, int top, int right, int bottom, COLORREF color1, COLORREF color2,
                                   COLORREF color3, COLORREF color4);

    // ---- changes of what is there ----

    /// Lightens all pixels: by a third towards the highlight with -1, by `percent` / 100, or, with a colour to blend,
    /// that far towards it. Pixels like `transparent` stay.
    BOOL HighlightRect(CRect rect, int percent = -1, COLORREF transparent = CLR_NONE, int tolerance = 0,
                       COLORREF blend = CLR_NONE);
    /// A soft shadow below and beside the rectangle; brightness is in percent, `maxBrightness` next to the rectangle.
    /// What the shadow covers can be kept in two bitmaps, to be put back.
    void DrawShadow(CRect rect, int depth, int minBrightness = 100, int maxBrightness = 50,
                    CBitmap* savedBottom = nullptr, CBitmap* savedRight = nullptr, COLORREF base = CLR_NONE,
                    BOOL onTheRight = TRUE);
    /// `horizontal`: left and right change places; otherwise top and bottom.
    void MirrorRect(CRect rect, BOOL horizontal = TRUE);
    /// In the 32-bit picture that the context draws into; the colours stay.
    void FillAlpha(CRect rect, BYTE alpha = 255);

    // ---- colours ----

    static COLORREF ScaleColor(COLORREF color, int percent);
    static COLORREF ScaleColorChannels(COLORREF color, double red, double green, double blue);
    /// `percent` of the first colour.
    static COLORREF MixColors(COLORREF color1, COLORREF color2, int percent);
    /// 0 is the first colour, 1 the second.
    static COLORREF InterpolateColor(COLORREF color1, COLORREF color2, double factor);
    static COLORREF MixColorsHSV(COLORREF color1, COLORREF color2, double lightnessRatio, double weight1,
                                 double weight2);
    /// Towards white, and stronger in colour, by a share of 1.
    static COLORREF MakeColorLighter(COLORREF color, double ratio);
    static COLORREF MakeColorDarker(COLORREF color, double ratio);
    /// Moves a colour as `base` must move to become `target`. Colours of another hue than the base stay, and so do
    /// greys, unless they are the base itself.
    static COLORREF ShiftColor(COLORREF color, COLORREF base, COLORREF target, BOOL keepDark = FALSE);
    static BOOL IsLightColor(COLORREF color);
    static BOOL IsDarkColor(COLORREF color);
    /// All from 0 to 1.
    static void RGBToHLS(COLORREF color, double* hue, double* saturation, double* lightness);
    /// Mind the order.
    static COLORREF HLSToRGB(double hue, double lightness, double saturation);
    static COLORREF HLSToRGBDegrees(double hue, double lightness, double saturation);
    /// The hue in degrees, -1 for black; the others from 0 to 1.
    static void RGBToHSV(COLORREF color, double* hue, double* saturation, double* value);
    static COLORREF HSVToRGB(double hue, double saturation, double value);

    // ---- pictures and contexts ----

    /// A 32-bit picture with its rows from the top; `bits` gets its pixels.
    static HBITMAP CreateBitmap32(CSize size, void** bits = nullptr);
    /// The colour as it stands in such a picture, where it covers all.
    static DWORD PixelOf(COLORREF color);
    /// All pixels of such a picture; none for any other bitmap.
    static std::span<DWORD> PixelsOf(HBITMAP bitmap);
    static void SetAlphaInRect(CRect rect, HBITMAP bitmap, BYTE alpha);
    /// Pixels of that colour become clear.
    static void ClearColorInRect(CRect rect, HBITMAP bitmap, COLORREF color);
    /// The context runs from right to left.
    static bool IsMirrored(const CDC& dc) { return (dc.GetLayout() & LAYOUT_RTL) != 0; }

private:
    CDC& m_dc;
};
