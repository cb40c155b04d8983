/*
 * Copies pixels between contexts whose surfaces have pixels or stand for a Device. A source with a
 * device is first read into a surface; a target with a device gets a finished picture through
 * Draw(), which it stretches itself. In all other cases the picture is brought to its final size
 * here and combined with the target's pixels inside its clip. HandedSize() makes this choice of
 * size, and PictureOf(), CopyPicture() and BlendPicture() have to work with the same one.
 */
#include <algorithm>
#include <cstdlib>
#include <memory>

#include "platform/graphics/Context.h"
#include "platform/graphics/Device.h"
#include "platform/graphics/gdi/GdiDraw.h"

using namespace graphics;

namespace {

// PATCOPY, 0x00F00021, gives 0xF0; the cast cuts off any flags above bit 23.
BYTE CodeOf(DWORD operation) {
    return static_cast<BYTE>(operation >> 16);
}

// Compares the table's results for a clear source, at the bits of 0x33, with those for a set
// source two places higher. DSTINVERT: 0x55 ^ 0x15 is 0x40, and 0x40 & 0x33 is 0, so no source is
// needed. SRCPAINT: 0xEE ^ 0x3B is 0xD5, which leaves 0x11.
bool UsesSource(DWORD operation) {
    const BYTE code = CodeOf(operation);
    return ((code ^ code >> 2) & 0x33) != 0;
}

/// The pixels of a copy, in the size in which they will arrive.
struct Picture {
    // Either the source context's surface, which must outlive the Picture, or the one `scaled`
    // owns.
    const Surface* surface = nullptr;
    // Holds pixels made for this copy, by stretching or by reading from a device; null when the
    // source's own are used.
    std::unique_ptr<Surface> scaled;
    POINT from{};
};

/// `target` is where it goes, `width` and `height` the extents asked for, whose signs mirror.
Picture PictureOf(Context& source, const RECT& area, int width, int height, bool isSmooth) {
    const POINT shift = source.ToSurface(POINT{0, 0});
    RECT from = source.IsScaled() || source.IsMirrored()
                    ? source.ToSurface(area)
                    : RECT{area.left + shift.x, area.top + shift.y, area.right + shift.x, area.bottom + shift.y};
    Picture picture;
    picture.surface = &source.GetSurface();
    if (Device* const device = picture.surface->GetDevice()) {
        // The device is asked for an upright rectangle, while `from` keeps its direction relative
        // to it: columns 30 to 10 are read as 10 to 30, and `from` then runs from 20 to 0, so that
        // mirroring still works below.
        const RECT upright{std::min(from.left, from.right), std::min(from.top, from.bottom),
                           std::max(from.left, from.right), std::max(from.top, from.bottom)};
        picture.scaled = std::make_unique<Surface>(device->Read(upright));
        picture.surface = picture.scaled.get();
        from = {from.left - upright.left, from.top - upright.top, from.right - upright.left, from.bottom - upright.top};
    }
    picture.from = {from.left, from.top};
    if (from.right - from.left != width || from.bottom - from.top != height) {
        // The source may be the very surface that `scaled` holds from the device. Stretch() has
        // finished with it before the assignment frees it.
        picture.scaled = std::make_unique<Surface>(Stretch(*picture.surface, from, width, height, isSmooth));
        picture.surface = picture.scaled.get();
        picture.from = {};
    }
    return picture;
}

/// The size in which a picture is handed over. A device stretches it itself, so that a file keeps it small.
SIZE HandedSize(Context& target, SIZE extent, int sourceWidth, int sourceHeight) {
    if (!target.GetSurface().GetDevice()) {
        return extent;
    }
    // The size comes from the source, the sign from the target: 16 columns drawn at an extent of
    // -64 are handed over as -16, so the picture is mirrored but not enlarged.
    return {extent.cx < 0 ? -std::abs(sourceWidth) : std::abs(sourceWidth),
            extent.cy < 0 ? -std::abs(sourceHeight) : std::abs(sourceHeight)};
}

void BlendPicture(Context& target, const RECT& area, const Surface& source, POINT from, SIZE size, BYTE alpha) {
    if (Device* const device = target.GetSurface().GetDevice()) {
        // The device takes a picture and not a source with a position and an alpha, so both are
        // worked into a surface of its own first. `size` is used only on this path; with pixels,
        // `area` decides.
        Surface picture(size.cx, size.cy, PixelKind::kAlpha);
        Blend(picture, Region(picture.Bounds()), picture.Bounds(), source, from, alpha);
        device->Draw(target.Clip(), area, picture);
        return;
    }
    Blend(target.GetSurface(), target.Clip(), area, source, from, alpha);
    Settle(target.GetSurface(), area);
}

/// The extents a copy has on the target, with their signs.
SIZE ExtentOn(const Context& context, int width, int height) {
    if (!context.IsScaled()) {
        return {width, height};
    }
    // Scaling is measured on a rectangle at (0, 0), since only the distance of the edges matters;
    // the order of the subtraction follows the sign asked for.
    const RECT rect = context.ToSurface(RECT{0, 0, width, height});
    return {width < 0 ? rect.left - rect.right : rect.right - rect.left,
            height < 0 ? rect.top - rect.bottom : rect.bottom - rect.top};
}

void CopyPicture(Context& target, const RECT& area, const Picture& picture, SIZE size, DWORD operation) {
    const Brush& brush = *target.Attributes().brush;
    // A null brush paints nothing, so it is not turned into an ink.
    const Ink ink = brush.style == BS_NULL ? Ink{} : target.InkOf(brush);
    if (Device* const device = target.GetSurface().GetDevice()) {
        // `size` may be negative for mirroring; the part of the picture is measured without the
        // sign.
        const RECT part{picture.from.x, picture.from.y, picture.from.x + std::abs(size.cx),
                        picture.from.y + std::abs(size.cy)};
        // A device does not combine pixels with what it shows, so the code is worked out
        // beforehand into a picture that can simply be laid over it.
        device->Draw(target.Clip(), area,
                     PictureByCode(*picture.surface, part, CodeOf(operation), ink, target.BitColors()));
        return;
    }
    Copy(target.GetSurface(), target.Clip(), area, *picture.surface, picture.from, CodeOf(operation), ink,
         target.BitColors());
}

}  // namespace

BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, DWORD operation) {
    // Decided before any handle is looked up, so an operation without a source works with a null
    // source handle.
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
    // For a device this is the source's size, so PictureOf() stretches only if the source is
    // scaled or a direction changes.
    const SIZE extent = HandedSize(*to, ExtentOn(*to, width, height), sourceWidth, sourceHeight);
    const bool isSmooth = to->Attributes().stretchMode == HALFTONE;
    const Picture picture = PictureOf(*from, {sourceX, sourceY, sourceX + sourceWidth, sourceY + sourceHeight},
                                      extent.cx, extent.cy, isSmooth);
    // Asks the source context's surface and not the picture's, which may be a copy of another
    // kind.
    if (to->GetSurface().Kind() == PixelKind::kMonochrome && from->GetSurface().Kind() != PixelKind::kMonochrome) {
        // The background colour that becomes set bits is the source's.
        const MonochromeColors colors{0, ToPixel(from->Attributes().backgroundColor)};
        Copy(to->GetSurface(), to->Clip(), area, *picture.surface, picture.from, CodeOf(operation), {}, colors);
        return TRUE;
    }
    CopyPicture(*to, area, picture, extent, operation);
    return TRUE;
}

BOOL TransparentBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
                    int sourceWidth, int sourceHeight, COLORREF transparent) {
    Context* to = Find<Context>(target);
    Context* from = Find<Context>(source);
    // Extents must be positive here; mirroring is left to StretchBlt.
    if (!to || !from || width <= 0 || height <= 0 || sourceWidth <= 0 || sourceHeight <= 0) {
        return FALSE;
    }
    const RECT area = to->ToSurface(RECT{x, y, x + width, y + height});
    const SIZE size = HandedSize(*to, {area.right - area.left, area.bottom - area.top}, sourceWidth, sourceHeight);
    // Smooth scaling would mix the clear colour into the edges.
    const Picture picture =
        PictureOf(*from, {sourceX, sourceY, sourceX + sourceWidth, sourceY + sourceHeight}, size.cx, size.cy, false);
    // A copy of its own, as the loop below writes into it and the source must not change.
    Surface opaque(size.cx, size.cy, PixelKind::kAlpha);
    Copy(opaque, Region(opaque.Bounds()), opaque.Bounds(), *picture.surface, picture.from, CodeOf(SRCCOPY), {},
         to->BitColors());
    const DWORD clear = ToPixel(transparent);
    for (int row = 0; row < opaque.Height(); ++row) {
        DWORD* pixels = opaque.Row(row);
        std::transform(pixels, pixels + opaque.Width(), pixels, [clear](DWORD pixel) {
            // The opaque bits are set before comparing, so a pixel matches by its colour alone.
            // Matches become 0 and let the target through; all others cover it, even where the
            // source's fourth byte was 0.
            const DWORD color = pixel | kOpaqueBits;
            return color == clear ? 0 : color;
        });
    }
    BlendPicture(*to, area, opaque, {}, size, 255);
    return TRUE;
}

BOOL AlphaBlend(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY, int sourceWidth,
                int sourceHeight, BLENDFUNCTION blend) {
    Context* to = Find<Context>(target);
    Context* from = Find<Context>(source);
    // Zero extents are let through, negative ones are not. AC_SRC_OVER is the one blend operation
    // accepted.
    if (!to || !from || width < 0 || height < 0 || sourceWidth < 0 || sourceHeight < 0 ||
        blend.BlendOp != AC_SRC_OVER) {
        return FALSE;
    }
    const RECT area = to->ToSurface(RECT{x, y, x + width, y + height});
    const SIZE size = HandedSize(*to, {area.right - area.left, area.bottom - area.top}, sourceWidth, sourceHeight);
    Picture picture =
        PictureOf(*from, {sourceX, sourceY, sourceX + sourceWidth, sourceY + sourceHeight}, size.cx, size.cy, true);
    const bool hasAlpha = (blend.AlphaFormat & AC_SRC_ALPHA) != 0;
    // The picture's kind counts, not the source's: what was read from a device may have a fourth
    // byte of its own.
    if (!hasAlpha && picture.surface->Kind() == PixelKind::kAlpha) {
        // Without its own transparency the picture is opaque, whatever its fourth byte says.
        auto opaque = std::make_unique<Surface>(size.cx, size.cy);
        Copy(*opaque, Region(opaque->Bounds()), opaque->Bounds(), *picture.surface, picture.from, CodeOf(SRCCOPY), {},
             to->BitColors());
        // The pointer is taken first, as braced values are evaluated in order and the move leaves
        // `opaque` empty. The old picture goes only now, after Copy() has read it.
        picture = {opaque.get(), std::move(opaque), {}};
    }
    // The constant alpha applies to the whole picture, on top of its own transparency: 255 leaves
    // it as it is, 0 makes it vanish.
    BlendPicture(*to, area, *picture.surface, picture.from, size, blend.SourceConstantAlpha);
    return TRUE;
}
