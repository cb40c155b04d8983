#pragma once

// Filling and copying on surfaces, always inside a clip region. All positions are the surface's.

#include <span>

#include "platform/graphics/raster/Region.h"
#include "platform/graphics/raster/Surface.h"

namespace graphics {

constexpr DWORD kOpaqueBits = 0xFF000000;

constexpr DWORD ToPixel(COLORREF color) {
    return kOpaqueBits | (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
}
constexpr COLORREF ToColor(DWORD pixel) {
    return (pixel & 0xFF) << 16 | (pixel & 0xFF00) | (pixel >> 16 & 0xFF);
}

/// How a pen or brush and what is there become the new pixel: bit 0 to 3 hold the result for the bit pairs
/// (ink, destination) = 00, 01, 10, 11. The numbers are those of the R2_ operations less one.
using Mix = BYTE;
constexpr Mix kMixCopy = 12, kMixInvert = 5, kMixXor = 6, kMixKeep = 10;

/// The colour or pattern to fill with.
struct Ink {
    DWORD pixel = kOpaqueBits;
    const Surface* pattern = nullptr;
    POINT origin{};  ///< of the pattern
    /// A one-bit pattern: what its clear and set bits become. Pixel 0 leaves the destination as it is.
    DWORD clearPixel = 0;
    DWORD setPixel = 0;
};

/// The plain kind, by far the most frequent: the pixels become `pixel`.
void Fill(Surface& surface, const Region& clip, const RECT& rect, DWORD pixel);
void Fill(Surface& surface, const Region& clip, const RECT& rect, const Ink& ink, Mix mix = kMixCopy);
void Fill(Surface& surface, const Region& clip, const Region& area, const Ink& ink, Mix mix = kMixCopy);

/// Colours for copies between one-bit and other surfaces.
struct MonochromeColors {
    DWORD text;        ///< clear bits
    DWORD background;  ///< set bits; also the source colour that becomes a set bit
};

/// `target` gets the pixels of `source` from `from` on. The code is the platform's ternary one: bit
/// (pattern * 4 + source * 2 + destination) holds the result.
void Copy(Surface& surface, const Region& clip, const RECT& target, const Surface& source, POINT from, BYTE code,
          const Ink& ink, const MonochromeColors& colors);

/// Draws premultiplied pixels over what is there; `alpha` weakens them all.
void Blend(Surface& surface, const Region& clip, const RECT& target, const Surface& source, POINT from, BYTE alpha);

/// Scales `from` to the given size. Smooth: averages when it gets smaller, interpolates when it gets larger.
/// Negative extents mirror.
Surface Stretch(const Surface& source, const RECT& from, int width, int height, bool smooth);

/// All four channels at once.
constexpr DWORD ScalePixel(DWORD pixel, DWORD alpha) {
    DWORD redBlue = (pixel & 0xFF00FF) * alpha + 0x800080;
    redBlue = (redBlue + (redBlue >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    DWORD alphaGreen = (pixel >> 8 & 0xFF00FF) * alpha + 0x800080;
    alphaGreen = (alphaGreen + (alphaGreen >> 8 & 0xFF00FF)) & 0xFF00FF00;
    return redBlue | alphaGreen;
}
/// Premultiplied `source` over `below`. Channels stop at 255, also where the source is not premultiplied.
constexpr DWORD Over(DWORD source, DWORD below) {
    below = ScalePixel(below, 255 - (source >> 24));
    DWORD redBlue = (source & 0xFF00FF) + (below & 0xFF00FF);
    DWORD alphaGreen = (source >> 8 & 0xFF00FF) + (below >> 8 & 0xFF00FF);
    redBlue |= 0x1000100 - (redBlue >> 8 & 0x10001);
    alphaGreen |= 0x1000100 - (alphaGreen >> 8 & 0x10001);
    return (redBlue & 0xFF00FF) | (alphaGreen & 0xFF00FF) << 8;
}

/// Makes a one-bit surface's pixels black or white again after drawing that knows only full colours.
void Settle(Surface& surface, const RECT& rect);

}  // namespace graphics
