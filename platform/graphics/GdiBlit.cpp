/*
 * Copies pixels from one context to another: plain, stretched, with one clear colour, or blended.
 * A call finds both contexts, maps the target rectangle to surface positions and has PictureOf()
 * bring the source to its final size. The pixels are then combined with the target surface inside
 * the target's clip. Operations whose result does not depend on a source go to PatBlt before the
 * source handle is looked at.
 */
#include <algorithm>
#include <cstdlib>
#include <memory>

#include "platform/graphics/Context.h"
#include "platform/graphics/GdiDraw.h"

using namespace graphics;

namespace {

// The ternary code lies in bits 16 to 23: SRCCOPY is 0x00CC0020 and gives 0xCC. The cast drops the
// flags above it, such as CAPTUREBLT.
BYTE CodeOf(DWORD operation) {
    return static_cast<BYTE>(operation >> 16);
}

// The code is a truth table in which the source bit counts 2 in the index, so the results for a
// clear source stand at the bits of 0x33 and those for a set source two places higher. The source
// matters when the two halves differ. PATCOPY: 0xF0 ^ 0x3C is 0xCC, and 0xCC & 0x33 is 0. SRCCOPY:
// 0xCC ^ 0x33 is 0xFF, which leaves 0x33.
bool UsesSource(DWORD operation) {
    const BYTE code = CodeOf(operation);
    return ((code ^ code >> 2) & 0x33) != 0;
}

/// The pixels of a copy, in the size in which they will arrive.
struct Picture {
    // Points to the source context's own surface or to `scaled`. Moving a Picture keeps it valid,
    // as the surface that `scaled` owns stays where it is.
    const Surface* surface = nullptr;
    std::unique_ptr<Surface> scaled;
    POINT from{};
};

/// `target` is where it goes, `width` and `height` the extents asked for, whose signs mirror.
Picture PictureOf(Context& source, const RECT& area, int width, int height, bool isSmooth) {
    const POINT shift = source.ToSurface(POINT{0, 0});
    // The offset is added edge by edge, so an inverted area stays inverted. A source width of -10
    // then still differs from a wanted 10 below and goes through Stretch().
    const RECT from = source.IsScaled() || source.IsMirrored()
                          ? source.ToSurface(area)
                          : RECT{area.left + shift.x, area.top + shift.y, area.right + shift.x, area.bottom + shift.y};
    Picture picture;
    picture.surface = &source.GetSurface();
    picture.from = {from.left, from.top};
    // Equal extents need no copy: the source's surface is used directly, from the position found.
    // A stretched picture starts at its own (0, 0) instead.
    if (from.right - from.left != width || from.bottom - from.top != height) {
        picture.scaled = std::make_unique<Surface>(Stretch(source.GetSurface(), from, width, height, isSmooth));
        picture.surface = picture.scaled.get();
        picture.from = {};
    }
    return picture;
}

/// The extents a copy has on the target, with their signs.
SIZE ExtentOn(const Context& context, int width, int height) {
    if (!context.IsScaled()) {
        return {width, height};
    }
    // Only the distance between the edges counts, so the rectangle may start at (0, 0). For a
    // negative extent the edges are subtracted the other way round.
    const RECT rect = context.ToSurface(RECT{0, 0, width, height});
    return {width < 0 ? rect.left - rect.right : rect.right - rect.left,
            height < 0 ? rect.top - rect.bottom : rect.bottom - rect.top};
}

void CopyPicture(Context& target, const RECT& area, const Picture& picture, DWORD operation) {
    const Brush& brush = *target.Attributes().brush;
    // A null brush has no colour to offer, so an empty Ink takes its place.
    Copy(target.GetSurface(), target.Clip(), area, *picture.surface, picture.from, CodeOf(operation),
         brush.style == BS_NULL ? Ink{} : target.InkOf(brush), target.BitColors());
}

}  // namespace

BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, DWORD operation) {
    // PATCOPY and the like may come with a null source handle, which StretchBlt would refuse.
    if (!UsesSource(operation)) {
        return PatBlt(target, x, y, width, height, operation);
    }
    return StretchBlt(target, x, y, width, height, source, sourceX, sourceY, width, height, operation);
}

BOOL StretchBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, int sourceWidth,
                int sourceHeight, DWORD operation) {
    Context* to = Find<Context>(target);
    Context* from = Find<Context>(source);
    if (!to || !from) {
        return FALSE;
    }
    const RECT area = to->ToSurface(RECT{x, y, x + width, y + height});
    // `area` tells where the copy goes, `extent` how large it is and whether it is mirrored.
    const SIZE extent = ExtentOn(*to, width, height);
    const bool isSmooth = to->Attributes().stretchMode == HALFTONE;
    const Picture picture = PictureOf(*from, {sourceX, sourceY, sourceX + sourceWidth, sourceY + sourceHeight},
                                      extent.cx, extent.cy, isSmooth);
    if (to->GetSurface().Kind() == PixelKind::kMonochrome && from->GetSurface().Kind() != PixelKind::kMonochrome) {
        // The background colour that becomes set bits is the source's.
        const MonochromeColors colors{0, ToPixel(from->Attributes().backgroundColor)};
        // The brush plays no part in this conversion: an empty Ink is handed over even if the code
        // asks for a pattern.
        Copy(to->GetSurface(), to->Clip(), area, *picture.surface, picture.from, CodeOf(operation), {}, colors);
        return TRUE;
    }
    CopyPicture(*to, area, picture, operation);
    return TRUE;
}

BOOL TransparentBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                    int sourceWidth, int sourceHeight, COLORREF transparent) {
    Context* to = Find<Context>(target);
    Context* from = Find<Context>(source);
    // Zero and negative extents fail here, so this function does not mirror.
    if (!to || !from || width <= 0 || height <= 0 || sourceWidth <= 0 || sourceHeight <= 0) {
        return FALSE;
    }
    const RECT area = to->ToSurface(RECT{x, y, x + width, y + height});
    // Smooth scaling would mix the clear colour into the edges.
    const Picture picture = PictureOf(*from, {sourceX, sourceY, sourceX + sourceWidth, sourceY + sourceHeight},
                                      area.right - area.left, area.bottom - area.top, false);
    // The clear colour is removed in a copy, so the source's pixels stay as they are.
    Surface opaque(area.right - area.left, area.bottom - area.top, PixelKind::kAlpha);
    Copy(opaque, Region(opaque.Bounds()), opaque.Bounds(), *picture.surface, picture.from, CodeOf(SRCCOPY), {},
         to->BitColors());
    const DWORD clear = ToPixel(transparent);
    for (int row = 0; row < opaque.Height(); ++row) {
        DWORD* pixels = opaque.Row(row);
        // Both sides of the comparison carry the opaque bits, so a pixel matches by colour alone,
        // whatever its fourth byte held. A match becomes 0, which adds nothing when blended; the
        // rest covers the target fully.
        std::transform(pixels, pixels + opaque.Width(), pixels, [clear](DWORD pixel) {
            const DWORD color = pixel | kOpaqueBits;
            return color == clear ? 0 : color;
        });
    }
    Blend(to->GetSurface(), to->Clip(), area, opaque, {}, 255);
    Settle(to->GetSurface(), area);
    return TRUE;
}

BOOL AlphaBlend(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, int sourceWidth,
                int sourceHeight, BLENDFUNCTION blend) {
    Context* to = Find<Context>(target);
    Context* from = Find<Context>(source);
    // Unlike in TransparentBlt, extents of zero pass this check.
    if (!to || !from || width < 0 || height < 0 || sourceWidth < 0 || sourceHeight < 0 ||
        blend.BlendOp != AC_SRC_OVER) {
        return FALSE;
    }
    const RECT area = to->ToSurface(RECT{x, y, x + width, y + height});
    Picture picture = PictureOf(*from, {sourceX, sourceY, sourceX + sourceWidth, sourceY + sourceHeight},
                                area.right - area.left, area.bottom - area.top, true);
    const bool hasAlpha = (blend.AlphaFormat & AC_SRC_ALPHA) != 0;
    if (!hasAlpha && picture.surface->Kind() == PixelKind::kAlpha) {
        // Without its own transparency the picture is opaque, whatever its fourth byte says.
        auto opaque = std::make_unique<Surface>(area.right - area.left, area.bottom - area.top);
        Copy(*opaque, Region(opaque->Bounds()), opaque->Bounds(), *picture.surface, picture.from, CodeOf(SRCCOPY), {},
             to->BitColors());
        // Braced values are evaluated from left to right, so the pointer is read before the move
        // empties `opaque`. The assignment frees an earlier scaled surface, which the Copy above
        // still had to read.
        picture = {opaque.get(), std::move(opaque), {}};
    }
    Blend(to->GetSurface(), to->Clip(), area, *picture.surface, picture.from, blend.SourceConstantAlpha);
    Settle(to->GetSurface(), area);
    return TRUE;
}
