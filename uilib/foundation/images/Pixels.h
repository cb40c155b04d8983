#pragma once

#include <vector>

#include "platform/base/Geometry.h"
#include "platform/graphics/gdi/GdiTypes.h"

/// A picture in memory: premultiplied 0xAARRGGBB, rows from the top.
class CZavuPixels {
public:
    static constexpr DWORD kOpaque = 0xFF000000;

    CZavuPixels() = default;
    /// All clear.
    explicit CZavuPixels(CSize size);
    /// A bitmap that nobody gave an alpha channel is opaque. Empty for one that is not there.
    static CZavuPixels FromBitmap(HBITMAP bitmap);
    /// In its own size.
    static CZavuPixels FromIcon(HICON icon);
    /// The caller deletes or destroys these. Null for an empty picture.
    HBITMAP ToBitmap() const;
    HICON ToIcon() const;

    CSize GetSize() const { return m_size; }
    bool IsEmpty() const { return m_pixels.empty(); }
    bool IsOpaque() const;
    DWORD& At(int x, int y) { return m_pixels[static_cast<std::size_t>(y) * m_size.cx + x]; }
    DWORD At(int x, int y) const { return m_pixels[static_cast<std::size_t>(y) * m_size.cx + x]; }

    /// What lies outside the picture is clear.
    CZavuPixels Part(const CRect& rect) const;
    /// Each pixel is the mean of those that its area covers.
    CZavuPixels Resampled(CSize size) const;
    CZavuPixels Rotated(bool clockwise) const;
    void Mirror();
    /// Replaces what is there, as far as the other picture reaches into this one.
    void Paste(const CZavuPixels& other, CPoint place);

    template <class Function>
    void ChangePixels(Function change) {
        for (DWORD& pixel : m_pixels) {
            pixel = change(pixel);
        }
    }
    /// Colours come and go at full strength; how much each pixel covers stays.
    template <class Function>
    void ChangeColors(Function change) {
        ChangePixels([&](DWORD pixel) { return pixel ? PixelOf(change(ColorOf(pixel)), CoverOf(pixel)) : 0; });
    }

    static DWORD PixelOf(COLORREF color, double cover = 1);
    static COLORREF ColorOf(DWORD pixel);
    static double CoverOf(DWORD pixel) { return (pixel >> 24) / 255.0; }
    /// How bright the colour looks, from 0 to 255.
    static int GrayOf(COLORREF color);

private:
    CSize m_size{0, 0};
    std::vector<DWORD> m_pixels;
};
