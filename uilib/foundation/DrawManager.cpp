/*
 * Draws shapes, gradients, highlights and shadows into a device context, and changes the pixels of
 * 32-bit pictures directly. What GDI can do itself goes straight to the context; smooth edges,
 * slanted gradients and shadows are calculated pixel by pixel in a temporary `Overlay`, which is
 * then copied or blended over its rectangle. Highlighting and mirroring first read the old content
 * into that overlay. The drawing methods take logical coordinates of `m_dc`, which is held by
 * reference and must outlive the object, whereas the static bitmap helpers count from the bitmap's
 * own corner.
 */
#include "uilib/foundation/DrawManager.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

#include "platform/windows/painting/SolidFill.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/images/Pixels.h"

namespace {

/// A picture of a rectangle's size that is laid over the rectangle, or read from it.
class Overlay {
public:
    /// Pictures keep their direction in a mirrored context, so with `isMirrored` the columns count from the right.
    Overlay(const CRect& rect, bool isMirrored) : m_rect(rect), m_bMirrored(isMirrored) {
        // For an empty rectangle both the bitmap and `bits` are null, so nothing is selected and
        // `m_former` stays null.
        void* bits = nullptr;
        m_bitmap.Attach(CZavuDrawManager::CreateBitmap32(rect.Size(), &bits));
        m_pixels = static_cast<DWORD*>(bits);
        m_context.CreateCompatibleDC(nullptr);
        m_former = m_context.SelectObject(&m_bitmap);
    }
    ~Overlay() {
        // An empty rectangle has no picture.
        if (m_former) {
            // GDI does not delete a bitmap that is still selected into a context, so the former
            // one goes back before the members are destroyed.
            m_context.SelectObject(m_former);
        }
    }
    Overlay(const Overlay&) = delete;
    Overlay& operator=(const Overlay&) = delete;

    // False for an empty rectangle or when the bitmap could not be made; callers test it before
    // they touch pixels.
    explicit operator bool() const { return m_pixels != nullptr; }

    void ReadFrom(CDC& dc) {
        m_context.BitBlt(0, 0, m_rect.Width(), m_rect.Height(), &dc, m_rect.left, m_rect.top, SRCCOPY);
    }
    void CopyTo(CDC& dc) {
        dc.BitBlt(m_rect.left, m_rect.top, m_rect.Width(), m_rect.Height(), &m_context, 0, 0, SRCCOPY);
    }
    void BlendTo(CDC& dc) {
        // With AC_SRC_ALPHA the source colours must already be multiplied by their alpha. The
        // constant 255 leaves the pixels' own alpha as the only weight.
        dc.AlphaBlend(m_rect.left, m_rect.top, m_rect.Width(), m_rect.Height(), &m_context, 0, 0, m_rect.Width(),
                      m_rect.Height(), {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
    }

    /// `pixelAt(x, y, former)` gives the pixel anew; places count from the rectangle's corner.
    template <class Function>
    void ForEachPixel(Function pixelAt) {
        for (int y = 0; y < m_rect.Height(); ++y) {
            for (int x = 0; x < m_rect.Width(); ++x) {
                // Rows of 32-bit pixels need no padding, so the width is also the step from one
                // row to the next.
                DWORD& pixel = m_pixels[y * m_rect.Width() + x];
                // Only the column told to the function is turned round, not the place in memory:
                // in a mirrored picture 10 wide, the pixel stored first is calculated as x = 9.
                pixel = pixelAt(m_bMirrored ? m_rect.Width() - 1 - x : x, y, pixel);
            }
        }
    }

private:
    CRect m_rect;
    bool m_bMirrored;
    CBitmap m_bitmap;
    CDC m_context;
    CBitmap* m_former = nullptr;
    DWORD* m_pixels = nullptr;
};

// Each channel keeps two thirds of its value and takes one third of the highlight: 100 towards 255
// gives (200 + 255) / 3 = 151.
COLORREF ThirdTowards(COLORREF highlight, COLORREF color) {
    const auto channel = [](int bright, int value) { return (2 * value + bright) / 3; };
    return RGB(channel(GetRValue(highlight), GetRValue(color)), channel(GetGValue(highlight), GetGValue(color)),
               channel(GetBValue(highlight), GetBValue(color)));
}

// GDI's gradient vertices have 16 bits per channel, so the 8-bit value moves into the upper byte:
// 0xFF becomes 0xFF00.
TRIVERTEX Vertex(int x, int y, COLORREF color) {
    const auto wide = [](int channel) { return static_cast<USHORT>(channel << 8); };
    return {x, y, wide(GetRValue(color)), wide(GetGValue(color)), wide(GetBValue(color)), 0};
}

// Two opposite corners are enough for GDI: `mode` decides whether the colour runs from left to
// right or from top to bottom. An empty rectangle, such as a middle part squeezed out by flat
// ends, is skipped.
void FillBetween(CDC& dc, const CRect& rect, COLORREF first, COLORREF last, ULONG mode) {
    if (rect.IsRectEmpty()) {
        return;
    }
    TRIVERTEX corners[] = {Vertex(rect.left, rect.top, first), Vertex(rect.right, rect.bottom, last)};
    GRADIENT_RECT area{0, 1};
    dc.GradientFill(corners, 2, &area, 1, mode);
}

/// Keeps what is in the rectangle; an empty bitmap is made in its size.
void Save(CDC& dc, const CRect& rect, CBitmap* bitmap) {
    if (!bitmap || rect.IsRectEmpty()) {
        return;
    }
    if (!bitmap->GetSafeHandle()) {
        // Made to match `dc` and not `memory`, because a new memory context holds a monochrome
        // bitmap and would lead to another one. A bitmap that exists already keeps its size, so it
        // must be large enough for the rectangle.
        bitmap->CreateCompatibleBitmap(&dc, rect.Width(), rect.Height());
    }
    CDC memory;
    memory.CreateCompatibleDC(&dc);
    CBitmap* former = memory.SelectObject(bitmap);
    memory.BitBlt(0, 0, rect.Width(), rect.Height(), &dc, rect.left, rect.top, SRCCOPY);
    memory.SelectObject(former);
}

/// Of a 32-bit picture with its rows from the top.
template <class Function>
void ChangePixelsIn(CRect rect, HBITMAP bitmap, Function change) {
    const std::span<DWORD> pixels = CZavuDrawManager::PixelsOf(bitmap);
    BITMAP info{};
    if (pixels.empty() || !::GetObject(bitmap, sizeof info, &info)) {
        return;
    }
    // Clipping to the picture keeps the index below inside the span; a rectangle that lies wholly
    // outside becomes empty and changes nothing.
    rect &= CRect(0, 0, info.bmWidth, std::abs(info.bmHeight));
    for (int y = rect.top; y < rect.bottom; ++y) {
        // Each row is a run of its own: in a picture 10 wide, row 2 from column 3 starts at index
        // 23.
        for (DWORD& pixel : pixels.subspan(y * info.bmWidth + rect.left, rect.Width())) {
            pixel = change(pixel);
        }
    }
}

}  // namespace

// The caller owns the bitmap. An empty size gives null, with `*bits` null as well, which `Overlay`
// relies on.
HBITMAP CZavuDrawManager::CreateBitmap32(CSize size, void** bits) {
    if (bits) {
        *bits = nullptr;
    }
    if (size.cx <= 0 || size.cy <= 0) {
        return nullptr;
    }
    BITMAPINFO info{};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    info.bmiHeader.biWidth = size.cx;
    // A negative height puts the top row first in memory; all index calculations here count on
    // that.
    info.bmiHeader.biHeight = -size.cy;
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    void* pixels = nullptr;
    return ::CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, bits ? bits : &pixels, nullptr, 0);
}

DWORD CZavuDrawManager::PixelOf(COLORREF color) {
    return CZavuPixels::PixelOf(color, 1);
}

std::span<DWORD> CZavuDrawManager::PixelsOf(HBITMAP bitmap) {
    BITMAP info{};
    // `bmBits` is null for bitmaps whose pixels GDI keeps to itself, so only 32-bit DIB sections
    // get past this test. The span points into the bitmap and is valid no longer than the bitmap
    // is.
    if (!::GetObject(bitmap, sizeof info, &info) || info.bmBitsPixel != 32 || !info.bmBits) {
        return {};
    }
    return {static_cast<DWORD*>(info.bmBits), static_cast<std::size_t>(info.bmWidth) * std::abs(info.bmHeight)};
}

void CZavuDrawManager::SetAlphaInRect(CRect rect, HBITMAP bitmap, BYTE alpha) {
    // The alpha is replaced without multiplying the colours by it.
    ChangePixelsIn(rect, bitmap, [alpha](DWORD pixel) { return (pixel & ~CZavuPixels::kOpaque) | DWORD{alpha} << 24; });
}

void CZavuDrawManager::ClearColorInRect(CRect rect, HBITMAP bitmap, COLORREF color) {
    // The alpha is filled up before the comparison, so a pixel matches by its colour alone,
    // whatever alpha it has. Matching pixels lose colour and alpha together.
    ChangePixelsIn(rect, bitmap,
                   [key = PixelOf(color)](DWORD pixel) { return (pixel | CZavuPixels::kOpaque) == key ? 0 : pixel; });
}

void CZavuDrawManager::FillAlpha(CRect rect, BYTE alpha) {
    // The bitmap is addressed in device pixels, so origin and scaling of the context have to be
    // applied first. In a mirrored context this swaps left and right, which is why the result is
    // normalized.
    m_dc.LPtoDP(&rect);
    rect.NormalizeRect();
    SetAlphaInRect(rect, static_cast<HBITMAP>(::GetCurrentObject(m_dc, OBJ_BITMAP)), alpha);
}

void CZavuDrawManager::MirrorRect(CRect rect, BOOL horizontal) {
    if (Overlay overlay(rect, false); overlay) {
        overlay.ReadFrom(m_dc);
        CZavuPixels former(rect.Size());
        // The first pass only takes a copy and leaves the pixels as they are. Without it the
        // second pass would read places that it has already overwritten, and one half would appear
        // twice.
        overlay.ForEachPixel([&](int x, int y, DWORD pixel) { return former.At(x, y) = pixel; });
        overlay.ForEachPixel([&](int x, int y, DWORD) {
            return horizontal ? former.At(rect.Width() - 1 - x, y) : former.At(x, rect.Height() - 1 - y);
        });
        overlay.CopyTo(m_dc);
    }
}

void CZavuDrawManager::DrawRect(CRect rect, COLORREF fill, COLORREF line) {
    if (rect.IsRectEmpty()) {
        return;
    }
    if (fill != CLR_NONE) {
        windows::FillSolid(m_dc, rect, fill);
    }
    if (line != CLR_NONE) {
        // `Draw3dRect` draws by way of the context's background colour, so the caller's colour is
        // kept and put back.
        const COLORREF former = m_dc.GetBkColor();
        m_dc.Draw3dRect(&rect, line, line);
        m_dc.SetBkColor(former);
    }
}

void CZavuDrawManager::DrawLine(int x1, int y1, int x2, int y2, COLORREF color, DWORD pattern) {
    if (color == CLR_NONE) {
        return;
    }
    if (pattern != 0) {
        // The longer side sets the number of steps, so the dots leave no gaps. From (0, 0) to (8,
        // 4) there are 8 steps, and step 3 lands on (3, 2), since `MulDiv` rounds 1.5 up. With
        // equal end points the loop does not run, so nothing is divided by 0.
        const int steps = std::max(std::abs(x2 - x1), std::abs(y2 - y1));
        // Rotating brings the next bit to the lowest place and starts again after 32 steps:
        // 0x55555555 sets steps 0, 2, 4 and so on.
        for (int step = 0; step < steps; ++step, pattern = std::rotr(pattern, 1)) {
            if ((pattern & 1) != 0) {
                m_dc.SetPixelV(x1 + ::MulDiv(x2 - x1, step, steps), y1 + ::MulDiv(y2 - y1, step, steps), color);
            }
        }
        return;
    }
    CPen pen(PS_SOLID, 1, color);
    CPen* former = m_dc.SelectObject(&pen);
    m_dc.MoveTo(x1, y1);
    m_dc.LineTo(x2, y2);
    // The pen has to leave the context before it is destroyed at the end of this method.
    m_dc.SelectObject(former);
}

void CZavuDrawManager::DrawLineA(double x1, double y1, double x2, double y2, COLORREF color) {
    const auto before = [](double first, double second) {
        return static_cast<int>(std::floor(std::min(first, second)));
    };
    const auto behind = [](double first, double second) {
        return static_cast<int>(std::ceil(std::max(first, second))) + 1;
    };
    // Whole coordinates are the middles of pixels, and a pixel is touched only when less than 1
    // away from the line. Rounding outwards therefore takes in all touched pixels; the extra 1 is
    // there because right and bottom are exclusive.
    const CRect bounds(before(x1, x2), before(y1, y2), behind(x1, x2), behind(y1, y2));
    Overlay overlay(bounds, IsMirrored(m_dc));
    if (!overlay || color == CLR_NONE) {
        return;
    }
    const double width = x2 - x1;
    const double height = y2 - y1;
    const double lengthSquared = width * width + height * height;
    overlay.ForEachPixel([&](int column, int row, DWORD) {
        const double x = bounds.left + column - x1;
        const double y = bounds.top + row - y1;
        // The place on the line nearest to the pixel, as a share of its length. Clamping it rounds
        // off the ends, and a line without length becomes a dot.
        const double nearest = lengthSquared > 0 ? std::clamp((x * width + y * height) / lengthSquared, 0.0, 1.0) : 0;
        // Coverage falls from 1 on the line to 0 at a distance of 1. A level line at y = 3 fills
        // row 3 alone; at y = 3.5 rows 3 and 4 get half each.
        return CZavuPixels::PixelOf(color, std::max(1 - std::hypot(x - nearest * width, y - nearest * height), 0.0));
    });
    overlay.BlendTo(m_dc);
}

void CZavuDrawManager::DrawDottedRect(CRect rect, COLORREF color) {
    const int right = rect.right - 1;
    const int bottom = rect.bottom - 1;
    // Once around, so that the dots also alternate at the corners.
    auto dot = [&, count = 0](int x, int y) mutable {
        if (count++ % 2 == 0) {
            m_dc.SetPixelV(x, y, color);
        }
    };
    // Each side leaves out its last corner, which the next side starts with. In a rectangle of 4
    // by 3 the sides have 3, 2, 3 and 2 places; this sum is even, so the dots also alternate where
    // the outline closes.
    for (int x = rect.left; x < right; ++x) {
        dot(x, rect.top);
    }
    for (int y = rect.top; y < bottom; ++y) {
        dot(right, y);
    }
    for (int x = right; x > rect.left; --x) {
        dot(x, bottom);
    }
    for (int y = bottom; y > rect.top; --y) {
        dot(rect.left, y);
    }
}

void CZavuDrawManager::DrawEllipse(CRect rect, COLORREF fill, COLORREF line) {
    Overlay overlay(rect, IsMirrored(m_dc));
    if (!overlay) {
        return;
    }
    const double radiusX = rect.Width() / 2.0;
    const double radiusY = rect.Height() / 2.0;
    // How much of the pixel lies inside an ellipse that is smaller by `inset`.
    const auto coverage = [&](int x, int y, double inset) {
        const double a = radiusX - inset;
        const double b = radiusY - inset;
        // An inset of 1 leaves no inner ellipse in a rectangle up to 2 pixels wide or high;
        // everything then belongs to the line.
        if (a <= 0 || b <= 0) {
            return 0.0;
        }
        const double dx = x + 0.5 - radiusX;
        const double dy = y + 0.5 - radiusY;
        // `std::hypot` takes several times as long, for sizes that no ellipse has.
        const double place = std::sqrt(dx * dx / (a * a) + dy * dy / (b * b));
        const double slope = std::sqrt(dx * dx / (a * a * a * a) + dy * dy / (b * b * b * b));
        // `place` is 1 on the outline, less inside. Dividing its difference from 1 by its
        // steepness gives roughly the distance in pixels, negative inside. In the exact middle the
        // slope is 0, and the shorter radius is taken instead. For a circle this is exact: with
        // radius 5, a pixel 4.5 across and 0.5 down from the middle has about -0.47 and a coverage
        // of 0.97.
        const double distance = slope > 0 ? place * (place - 1) / slope : -std::min(a, b);
        return std::clamp(0.5 - distance, 0.0, 1.0);
    };
    overlay.ForEachPixel([&](int x, int y, DWORD) -> DWORD {
        const double outer = coverage(x, y, 0);
        // Without a line the fill reaches the outer edge; with one it ends a pixel earlier, and
        // the line gets the ring between the two.
        const double inner = line == CLR_NONE ? outer : coverage(x, y, 1);
        // The two parts lie side by side, so their pixels add up.
        return (fill == CLR_NONE ? 0 : CZavuPixels::PixelOf(fill, inner)) +
               (line == CLR_NONE ? 0 : CZavuPixels::PixelOf(line, outer - inner));
    });
    overlay.BlendTo(m_dc);
}

void CZavuDrawManager::DrawMask(CRect rect, COLORREF color, const std::function<double(int x, int y)>& coverage) {
    if (Overlay overlay(rect, false); overlay) {
        overlay.ForEachPixel([&](int x, int y, DWORD) { return CZavuPixels::PixelOf(color, coverage(x, y)); });
        overlay.BlendTo(m_dc);
    }
}

void CZavuDrawManager::FillGradient(CRect rect, COLORREF start, COLORREF finish, BOOL horizontal, int startFlat,
                                    int endFlat) {
    if (start == finish) {
        DrawRect(rect, start, CLR_NONE);
        return;
    }
    // From here on `first` is the colour at the top or left. Lying bands run upwards from `start`,
    // so their colours change places.
    const COLORREF first = horizontal ? finish : start;
    const COLORREF last = horizontal ? start : finish;
    CRect head = rect;
    CRect middle = rect;
    CRect tail = rect;
    if (horizontal) {
        // Neighbouring parts share one edge, so rounding leaves no gap. With a height of 200, 10
        // percent at the start and 25 at the end, the head has 20 rows, the middle 130 and the
        // tail 50.
        head.bottom = middle.top = rect.top + rect.Height() * startFlat / 100;
        tail.top = middle.bottom = rect.bottom - rect.Height() * endFlat / 100;
    } else {
        head.right = middle.left = rect.left + rect.Width() * startFlat / 100;
        tail.left = middle.right = rect.right - rect.Width() * endFlat / 100;
    }
    DrawRect(head, first, CLR_NONE);
    // GDI names the direction in which the colour changes, so lying bands need the vertical mode.
    FillBetween(m_dc, middle, first, last, horizontal ? GRADIENT_FILL_RECT_V : GRADIENT_FILL_RECT_H);
    DrawRect(tail, last, CLR_NONE);
}

void CZavuDrawManager::FillGradientAngle(CRect rect, COLORREF start, COLORREF finish, double angle) {
    constexpr double kCircle = 360;
    // Brings any angle into the range from 0 up to, but not including, 360: -90 becomes 270 and
    // 450 becomes 90. Right angles can then be left to `FillGradient`.
    angle -= std::floor(angle / kCircle) * kCircle;
    if (start == finish || angle == 0) {
        FillGradient(rect, start, finish, FALSE);
    } else if (angle == 90) {
        FillGradient(rect, finish, start, TRUE);
    } else if (angle == 180) {
        FillGradient(rect, finish, start, FALSE);
    } else if (angle == 270) {
        FillGradient(rect, start, finish, TRUE);
    } else if (Overlay overlay(rect, IsMirrored(m_dc)); overlay) {
        const double turn = angle * std::numbers::pi / 180;
        const double stepX = std::cos(turn);
        const double stepY = std::sin(turn);
        // The corners that lie first and last in this direction have the pure colours.
        const double length = std::abs(stepX) * rect.Width() + std::abs(stepY) * rect.Height();
        // The smallest projection of a corner, which makes `place` start at 0. At 135 degrees in a
        // square of 100 it is -70.7 and the length is 141.4, so the top right corner gets 0 and
        // the bottom left one 1.
        const double origin = std::min(stepX * rect.Width(), 0.0) + std::min(stepY * rect.Height(), 0.0);
        overlay.ForEachPixel([&](int x, int y, DWORD) {
            const double place = ((x + 0.5) * stepX + (y + 0.5) * stepY - origin) / length;
            return CZavuPixels::PixelOf(InterpolateColor(start, finish, place), 1);
        });
        overlay.CopyTo(m_dc);
    }
}

void CZavuDrawManager::Fill4ColorsGradient(CRect rect, COLORREF start1, COLORREF finish1, COLORREF start2,
                                           COLORREF finish2, BOOL horizontal, int percent) {
    // At 0 or 100 one of the two parts is empty, and `FillGradient` draws nothing for it.
    percent = std::clamp(percent, 0, 100);
    CRect first = rect;
    CRect second = rect;
    if (horizontal) {
        first.bottom = second.top = rect.top + rect.Height() * percent / 100;
    } else {
        first.right = second.left = rect.left + rect.Width() * percent / 100;
    }
    FillGradient(first, start1, finish1, horizontal);
    FillGradient(second, start2, finish2, horizontal);
}

void CZavuDrawManager::FillTwoPartGradient(CDC* dc, int left, int top, int right, int bottom, COLORREF color1,
                                           COLORREF color2, COLORREF color3, COLORREF color4) {
    // The colours of each pair are swapped because a gradient of lying bands runs from bottom to
    // top, while the parameters here are listed from the top down.
    CZavuDrawManager(*dc).Fill4ColorsGradient({left, top, right, bottom}, color2, color1, color4, color3);
}

void CZavuDrawManager::DrawGradientBorder(CDC* dc, int left, int top, int right, int bottom, COLORREF color1,
                                          COLORREF color2, COLORREF color3, COLORREF color4) {
    for (const int x : {left, right - 1}) {
        FillTwoPartGradient(dc, x, top, x + 1, bottom, color1, color2, color3, color4);
    }
    CZavuDrawManager draw(*dc);
    // The level lines come after the sides and cover their ends. `DrawLine` leaves out the end
    // point, so `right` itself is not touched.
    draw.DrawLine(left, top, right, top, color1);
    draw.DrawLine(left, bottom - 1, right, bottom - 1, color4);
}

BOOL CZavuDrawManager::HighlightRect(CRect rect, int percent, COLORREF transparent, int tolerance, COLORREF blend) {
    constexpr int kAll = 100;
    if (blend != CLR_NONE && percent > kAll) {
        return FALSE;
    }
    if (rect.IsRectEmpty() || percent == kAll) {
        return TRUE;
    }
    CZavuGlobalData& data = GlobalData();
    if (data.nBitsPerPixel <= 8) {
        // With 256 colours or fewer the rectangle is simply filled; percentage, transparent colour
        // and blending have no effect.
        m_dc.FillRect(&rect, &data.brLight);
        return TRUE;
    }
    // A panel is drawn as a whole whenever one of its buttons is.
    CRect seen;
    m_dc.GetClipBox(&seen);
    // Only what the clip box shows is read and calculated. If nothing is left, the overlay is
    // empty and the call still succeeds.
    rect &= seen;
    Overlay overlay(rect, IsMirrored(m_dc));
    if (!overlay) {
        return TRUE;
    }
    const auto isTransparent = [&](COLORREF color) {
        const auto isNear = [&](int channel1, int channel2) { return std::abs(channel1 - channel2) <= tolerance; };
        return transparent != CLR_NONE && isNear(GetRValue(color), GetRValue(transparent)) &&
               isNear(GetGValue(color), GetGValue(transparent)) && isNear(GetBValue(color), GetBValue(transparent));
    };
    const auto highlighted = [&](DWORD pixel) {
        // Pixels in the picture have blue in the lowest byte, a COLORREF has red there, so the
        // channels are taken apart and put together anew.
        const COLORREF color = RGB(int(pixel >> 16 & 0xFF), int(pixel >> 8 & 0xFF), int(pixel & 0xFF));
        if (isTransparent(color)) {
            return pixel | CZavuPixels::kOpaque;
        }
        const COLORREF lighter = percent == -1       ? ThirdTowards(data.clrBtnHilite, color)
                                 : blend == CLR_NONE ? ScaleColor(color, percent)
                                                     : MixColors(blend, color, percent);
        return CZavuPixels::PixelOf(lighter, 1);
    };
    overlay.ReadFrom(m_dc);
    // Most pixels are like the one before.
    DWORD last = 0;
    // Calculated for 0 beforehand, so that `last` and `result` belong together from the first
    // pixel on. Reusing the result is possible because it depends on the pixel's value alone, not
    // on its place.
    DWORD result = highlighted(last);
    overlay.ForEachPixel([&](int, int, DWORD pixel) {
        if (pixel != last) {
            last = pixel;
            result = highlighted(pixel);
        }
        return result;
    });
    overlay.CopyTo(m_dc);
    return TRUE;
}

void CZavuDrawManager::DrawShadow(CRect rect, int depth, int minBrightness, int maxBrightness, CBitmap* savedBottom,
                                  CBitmap* savedRight, COLORREF base, BOOL onTheRight) {
    if (depth <= 0 || rect.IsRectEmpty()) {
        return;
    }
    // Here CLR_NONE stands for black, not for leaving the shadow out.
    const COLORREF color = base == CLR_NONE ? RGB(0, 0, 0) : base;
    // The shadow is as large as the rectangle and lies `depth` away; its edge fades over that length.
    CRect core = rect;
    // The core is the part of the shadow at full strength. It ends at the rectangle's own edges on
    // the shadow's sides and begins `depth` later on the others.
    core.top += depth;
    (onTheRight ? core.left : core.right) += onTheRight ? depth : -depth;
    // Only few distances from the core occur, each many times.
    CZavuPixels fading(CSize(depth + 1, depth + 1));
    for (int y = 0; y <= depth; ++y) {
        for (int x = 0; x <= depth; ++x) {
            // With a depth of 4 and the default brightness, distance 1 gives a share of 0.2,
            // brightness 60 and thus an opacity of 0.4; distance 4 gives 0.1. In the far corner
            // the share is capped at 1, which leaves nothing to see.
            const double share = std::min(std::hypot(x, y) / (depth + 1), 1.0);
            fading.At(x, y) =
                CZavuPixels::PixelOf(color, (100 - (maxBrightness + (minBrightness - maxBrightness) * share)) / 100);
        }
    }
    const auto draw = [&](const CRect& strip, CBitmap* saved) {
        // The background has to be kept before the shadow is blended over it.
        Save(m_dc, strip, saved);
        Overlay overlay(strip, IsMirrored(m_dc));
        if (!overlay) {
            return;
        }
        overlay.ForEachPixel([&](int x, int y, DWORD) {
            const auto outside = [](int place, int from, int to) {
                // How far a place lies before or behind the core, 0 within it. The strips reach at
                // most `depth` beyond the core, so the result stays inside the table.
                return std::max({from - place, place - to + 1, 0});
            };
            return fading.At(outside(strip.left + x, core.left, core.right),
                             outside(strip.top + y, core.top, core.bottom));
        });
        overlay.BlendTo(m_dc);
    };
    const int side = onTheRight ? rect.right : rect.left - depth;
    // This strip ends where the one below begins, so no pixel is darkened twice. `savedRight`
    // receives it even when the shadow lies on the left.
    draw(CRect(side, rect.top, side + depth, rect.bottom), savedRight);
    draw(CRect(std::min<int>(side, rect.left), rect.bottom, std::max<int>(side + depth, rect.right),
               rect.bottom + depth),
         savedBottom);
}
