/*
 * Holds a picture as 32-bit pixels in plain memory, with alpha in the top byte and the colours
 * already multiplied by it. Bitmaps and icons come in by being drawn into a 32-bit bitmap whose
 * bits are then copied; ToBitmap and ToIcon lead back to GDI. In between, parts can be cut out,
 * pasted, resampled, turned and mirrored without a device context. Failure to read a source shows
 * as an empty picture, not as an error.
 */
#include "uilib/foundation/images/Pixels.h"

#include <algorithm>
#include <cstdlib>

#include "platform/graphics/images/Icons.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/images/BitmapContext.h"

namespace {

CSize SizeOf(HBITMAP bitmap) {
    BITMAP info{};
    ::GetObject(bitmap, sizeof info, &info);
    // A bitmap stored from the top down can report a negative height. A handle that cannot be read
    // leaves the record at zero and so gives an empty size.
    return {info.bmWidth, std::abs(info.bmHeight)};
}

/// What `draw` leaves in a clear bitmap.
template <class Function>
CZavuPixels Drawn(CSize size, Function draw) {
    void* bits = nullptr;
    CBitmap bitmap;
    if (!bitmap.Attach(CZavuDrawManager::CreateBitmap32(size, &bits))) {
        return {};
    }
    CZavuBitmapContext context(bitmap);
    draw(context);
    CZavuPixels result(size);
    // At 32 bits a row has no padding, so one running pointer passes through the whole bitmap.
    result.ChangePixels([from = static_cast<const DWORD*>(bits)](DWORD) mutable { return *from++; });
    return result;
}

/// The stretch of old pixels that a new one stands for: its own area, and at least one pixel wide.
struct Span {
    Span(int place, int newLength, int oldLength) {
        const double step = static_cast<double>(oldLength) / newLength;
        const double middle = (place + 0.5) * step;
        // From 4 pixels to 2, place 0 covers 0 to 2. From 2 to 4, place 1 has its middle at 0.75
        // and covers 0.25 to 1.25, which blends two neighbours.
        const double reach = std::max(step, 1.0) / 2;
        from = std::max(middle - reach, 0.0);
        to = std::min<double>(middle + reach, oldLength);
    }
    double ShareOf(int pixel) const {
        // Dividing by the length after clipping makes the shares add up to 1 at the borders too.
        // For 0.25 to 1.25, pixel 0 gets 0.75 and pixel 1 gets 0.25.
        return (std::min(to, pixel + 1.0) - std::max<double>(from, pixel)) / (to - from);
    }

    double from;
    double to;
};

}  // namespace

CZavuPixels::CZavuPixels(CSize size) {
    if (size.cx > 0 && size.cy > 0) {
        m_size = size;
        m_pixels.resize(static_cast<std::size_t>(size.cx) * size.cy);
    }
}

CZavuPixels CZavuPixels::FromBitmap(HBITMAP bitmap) {
    const CSize size = SizeOf(bitmap);
    CZavuPixels result = Drawn(size, [&](CDC& target) {
        CZavuBitmapContext source(bitmap);
        target.BitBlt(0, 0, size.cx, size.cy, &source, 0, 0, SRCCOPY);
    });
    // Colours without any cover were not meant to be invisible; a picture that is all zeros is clear.
    const auto& pixels = result.m_pixels;
    if (std::ranges::none_of(pixels, [](DWORD pixel) { return (pixel & kOpaque) != 0; }) &&
        std::ranges::any_of(pixels, [](DWORD pixel) { return pixel != 0; })) {
        result.ChangePixels([](DWORD pixel) { return pixel | kOpaque; });
    }
    return result;
}

CZavuPixels CZavuPixels::FromIcon(HICON icon) {
    ICONINFO info{};
    if (!::GetIconInfo(icon, &info)) {
        return {};
    }
    // GetIconInfo creates both bitmaps for its caller. Only their size is needed, so they are
    // deleted before the icon is drawn.
    const CSize size = SizeOf(info.hbmColor ? info.hbmColor : info.hbmMask);
    ::DeleteObject(info.hbmColor);
    ::DeleteObject(info.hbmMask);
    return Drawn(size, [&](CDC& target) { ::DrawIconEx(target, 0, 0, icon, size.cx, size.cy, 0, nullptr, DI_NORMAL); });
}

// The caller owns the bitmap; null means that it could not be created.
HBITMAP CZavuPixels::ToBitmap() const {
    void* bits = nullptr;
    const HBITMAP bitmap = CZavuDrawManager::CreateBitmap32(m_size, &bits);
    if (bitmap) {
        std::ranges::copy(m_pixels, static_cast<DWORD*>(bits));
    }
    return bitmap;
}

HICON CZavuPixels::ToIcon() const {
    CBitmap color;
    if (!color.Attach(ToBitmap())) {
        return nullptr;
    }
    // Only a picture that is clear all over needs its mask to say so.
    CBitmap mask;
    mask.CreateBitmap(m_size.cx, m_size.cy, 1, 1, nullptr);
    if (std::ranges::all_of(m_pixels, [](DWORD pixel) { return pixel == 0; })) {
        // A set mask bit lets the background show through.
        CZavuBitmapContext(mask).PatBlt(0, 0, m_size.cx, m_size.cy, WHITENESS);
    }
    ICONINFO info{};
    info.fIcon = TRUE;
    info.hbmColor = color;
    info.hbmMask = mask;
    // The icon gets its own copies, so both bitmaps may go at the end of this method. The caller
    // has to destroy the icon.
    return ::CreateIconIndirect(&info);
}

bool CZavuPixels::IsOpaque() const {
    // An empty picture counts as opaque.
    return std::ranges::all_of(m_pixels, [](DWORD pixel) { return (pixel & kOpaque) == kOpaque; });
}

CZavuPixels CZavuPixels::Part(const CRect& rect) const {
    CZavuPixels part(rect.Size());
    // The negative offset brings the rectangle's corner to (0, 0). What lies outside this picture
    // stays clear.
    part.Paste(*this, CPoint(-rect.left, -rect.top));
    return part;
}

void CZavuPixels::Paste(const CZavuPixels& other, CPoint place) {
    // Clipping to both pictures keeps each index below in range. Pixels are replaced, not blended.
    const CRect area = CRect(place, other.m_size) & CRect(CPoint(0, 0), m_size);
    for (int y = area.top; y < area.bottom; ++y) {
        for (int x = area.left; x < area.right; ++x) {
            At(x, y) = other.At(x - place.x, y - place.y);
        }
    }
}

CZavuPixels CZavuPixels::Resampled(CSize size) const {
    if (size == m_size || IsEmpty()) {
        return *this;
    }
    CZavuPixels result(size);
    for (int y = 0; y < result.m_size.cy; ++y) {
        const Span rows(y, size.cy, m_size.cy);
        for (int x = 0; x < size.cx; ++x) {
            const Span columns(x, size.cx, m_size.cx);
            // One sum for each byte of a pixel. Since colours are already multiplied by alpha,
            // clear pixels add no colour of their own to the average.
            double sums[4] = {};
            for (int row = static_cast<int>(rows.from); row < rows.to; ++row) {
                for (int column = static_cast<int>(columns.from); column < columns.to; ++column) {
                    const double weight = rows.ShareOf(row) * columns.ShareOf(column);
                    for (int part = 0; part < 4; ++part) {
                        sums[part] += weight * (At(column, row) >> part * 8 & 0xFF);
                    }
                }
            }
            for (int part = 0; part < 4; ++part) {
                // The weights add up to 1, so a rounded sum stays within its byte and cannot spill
                // into the next.
                result.At(x, y) |= static_cast<DWORD>(sums[part] + 0.5) << part * 8;
            }
        }
    }
    return result;
}

CZavuPixels CZavuPixels::Rotated(bool clockwise) const {
    // Width and height change places. In a picture 3 wide and 2 high, a clockwise turn takes (0,
    // 0) to (1, 0), the new right edge.
    CZavuPixels result(CSize(m_size.cy, m_size.cx));
    for (int y = 0; y < m_size.cy; ++y) {
        for (int x = 0; x < m_size.cx; ++x) {
            (clockwise ? result.At(m_size.cy - 1 - y, x) : result.At(y, m_size.cx - 1 - x)) = At(x, y);
        }
    }
    return result;
}

void CZavuPixels::Mirror() {
    for (int y = 0; y < m_size.cy; ++y) {
        std::reverse(&At(0, y), &At(0, y) + m_size.cx);
    }
}

DWORD CZavuPixels::PixelOf(COLORREF color, double cover) {
    const auto channel = [cover](int value) { return static_cast<DWORD>(value * cover + 0.5); };
    // COLORREF has red in its lowest byte, a pixel has blue there. Red at a cover of 0.5 gives 128
    // for both alpha and red.
    return channel(255) << 24 | channel(GetRValue(color)) << 16 | channel(GetGValue(color)) << 8 |
           channel(GetBValue(color));
}

COLORREF CZavuPixels::ColorOf(DWORD pixel) {
    // At least 1, so that a clear pixel does not divide by zero.
    const int alpha = std::max<int>(pixel >> 24, 1);
    const auto channel = [&](int shift) {
        // Undoes the multiplication, rounded: 64 at an alpha of 128 gives 128. The limit catches
        // channels that are larger than their alpha.
        return std::min<int>(((pixel >> shift & 0xFF) * 255 + alpha / 2) / alpha, 255);
    };
    return RGB(channel(16), channel(8), channel(0));
}

int CZavuPixels::GrayOf(COLORREF color) {
    // The weights add up to 100, so white stays 255; pure green gives 150.
    return (GetRValue(color) * 30 + GetGValue(color) * 59 + GetBValue(color) * 11) / 100;
}
