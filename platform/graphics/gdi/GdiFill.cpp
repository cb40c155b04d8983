/*
 * Paints areas with brushes, inversions, flood fills and colour gradients. The public calls look
 * up their objects by handle, give up with FALSE when one is missing, turn logical coordinates
 * into surface positions and hand area, clip, ink and mix to Fill. Flood fill and some gradients
 * touch pixel rows directly instead, so they first cut their area to both the clip and the
 * surface. Where a device stands behind the surface, gradients are sent to it as small pictures
 * and flood fill refuses to run.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/graphics/Context.h"
#include "platform/graphics/Device.h"
#include "platform/graphics/gdi/GdiDraw.h"
#include "platform/graphics/gdi/GdiObjects.h"
#include "platform/graphics/raster/Shapes.h"

using namespace graphics;

namespace {

/// A ternary code without a source as a mix of pattern and destination.
constexpr Mix MixOf(DWORD operation) {
    // Bits 16 to 23 are a truth table indexed by pattern, source and destination. Only the entries
    // with a clear source count here: 0 and 1 for a clear pattern, 4 and 5 for a set one. PATCOPY
    // has 0xF0 there, which gives 0 | 3 << 2 = 12. DSTINVERT has 0x55, which gives 1 | 1 << 2 = 5.
    const DWORD code = operation >> 16 & 0xFF;
    return static_cast<Mix>((code & 3) | (code >> 4 & 3) << 2);
}

// Expects an area already in surface positions. Callers need no test for BS_NULL, which simply
// paints nothing.
void FillWith(Context& context, const Region& area, const Brush& brush, Mix mix = kMixCopy) {
    if (brush.style != BS_NULL) {
        Fill(context.GetSurface(), context.Clip(), area, context.InkOf(brush), mix);
    }
}

/// A region object's area in surface positions.
Region AreaOf(const Context& context, const RegionObject& object) {
    if (context.IsScaled()) {
        Region scaled;
        // Under scaling no single offset moves the whole region, so its rectangles are converted
        // one by one and joined again.
        for (const RECT& part : object.region) {
            scaled |= Region(context.ToSurface(part));
        }
        return scaled;
    }
    Region area = object.region;
    const POINT origin = context.Target().origin;
    const POINT shift = context.IsMirrored() ? POINT{} : context.ToDevice({0, 0});
    // MirrorX is given the target's width, so it needs positions counted from the target's own
    // edge. The origin must therefore be added afterwards.
    if (context.IsMirrored()) {
        area.MirrorX(context.Target().width);
    }
    area.Offset(origin.x + shift.x, origin.y + shift.y);
    return area;
}

/// A device gets a gradient as a small picture, with no more colours than a channel has.
constexpr int kStepsOnDevice = 256;
constexpr int kChannels = 3;
// A gradient vertex in surface positions. Doubles keep the fractions until a pixel is put
// together, and the channels stand in the byte order of a pixel, lowest byte first.
struct Corner {
    double x;
    double y;
    double channels[kChannels];  // blue, green, red
};

Corner CornerOf(const Context& context, const TRIVERTEX& vertex) {
    // Corners are edges, which lie between pixels.
    const RECT edges = context.ToSurface(RECT{vertex.x, vertex.y, vertex.x, vertex.y});
    // Vertex channels have 16 bits, so the division brings them to the range from 0 to just under
    // 256: 0x8000 becomes 128.0. The vertex's alpha is not used.
    return {static_cast<double>(edges.left),
            static_cast<double>(edges.top),
            {vertex.Blue / 256.0, vertex.Green / 256.0, vertex.Red / 256.0}};
}

// Gives the colour at a share of the way, where 0 is the first corner and 1 the second. Fractions
// are cut off: halfway from 0 to 255 is 127.5 and becomes 127. The clamp keeps a channel from
// spilling into the byte of the next one.
DWORD Mixed(const Corner& from, const Corner& to, double part) {
    DWORD pixel = kOpaqueBits;
    for (int i = 0; i < kChannels; ++i) {
        const double value = from.channels[i] + (to.channels[i] - from.channels[i]) * part;
        pixel |= static_cast<DWORD>(std::clamp(value, 0.0, 255.0)) << 8 * i;
    }
    return pixel;
}

// Corners may come in either order. They are swapped whole when they run backwards along the
// gradient, so that the colours stay with their ends; across the gradient only the smaller and
// larger position matter.
void FillGradientRect(Context& context, Corner first, Corner second, bool isVertical) {
    if (isVertical ? first.y > second.y : first.x > second.x) {
        std::swap(first, second);
    }
    const RECT rect{static_cast<LONG>(std::min(first.x, second.x)), static_cast<LONG>(std::min(first.y, second.y)),
                    static_cast<LONG>(std::max(first.x, second.x)), static_cast<LONG>(std::max(first.y, second.y))};
    Surface& surface = context.GetSurface();
    const int length = isVertical ? rect.bottom - rect.top : rect.right - rect.left;
    if (length <= 0) {
        return;
    }
    if (Device* const device = surface.GetDevice()) {
        // The strip is one pixel thick and stands for the whole rectangle. Step i takes the share
        // i / steps, so four steps from 0 to 200 are 0, 50, 100 and 150, and the end colour itself
        // is not reached.
        const int steps = std::min(length, kStepsOnDevice);
        Surface strip(isVertical ? 1 : steps, isVertical ? steps : 1, PixelKind::kAlpha);
        for (int i = 0; i < steps; ++i) {
            strip.Memory()[i] = Mixed(first, second, static_cast<double>(i) / steps);
        }
        device->Draw(context.Clip(), rect, strip);
        return;
    }
    if (isVertical) {
        // Across a vertical gradient the colour does not change, so one plain fill per row is
        // enough and Fill applies the clip.
        for (int i = 0; i < length; ++i) {
            const DWORD pixel = Mixed(first, second, static_cast<double>(i) / length);
            Fill(surface, context.Clip(), RECT{rect.left, rect.top + i, rect.right, rect.top + i + 1}, {pixel});
        }
        return;
    }
    // One row of colours serves them all.
    Surface row(length, 1, PixelKind::kAlpha);
    for (int i = 0; i < length; ++i) {
        row.Row(0)[i] = Mixed(first, second, static_cast<double>(i) / length);
    }
    // The rows are written directly, so the area has to be cut to the surface too, or the copy
    // would leave the pixel memory.
    for (const RECT& part : context.Clip() & Region(rect) & Region(surface.Bounds())) {
        for (int y = part.top; y < part.bottom; ++y) {
            // A clipped part starts in the middle of the colours: for a rectangle from 10 and a
            // part from 25 the copy begins at colour 15.
            std::copy_n(row.Row(0) + part.left - rect.left, part.right - part.left, surface.Row(y) + part.left);
        }
        // This copy does not go through Fill, so the changed part is reported here.
        surface.AddDirty(part);
    }
}

// Colours each pixel by its weights towards the three corners, which add up to 1. The area is
// twice the triangle's and signed; as the weights are divided by it, the corners may run either
// way round.
void FillGradientTriangle(Context& context, const Corner (&corners)[3]) {
    const auto& [a, b, c] = corners;
    const double area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    // Corners on one line enclose nothing and would make the weights divide by zero.
    if (area == 0) {
        return;
    }
    Surface& surface = context.GetSurface();
    // The namespace has to be written out, because the helper for region objects above hides the
    // function of the same name.
    const Region inside = graphics::AreaOf({{{a.x, a.y}, {b.x, b.y}, {c.x, c.y}}}, true, context.Clip().Bounds());
    const auto colorAt = [&](double x, double y) {
        // With corners (0,0), (4,0) and (0,4) the area is 16. The point (1,1) then gets 4 / 16 =
        // 0.25 for b, the same for c, and the remaining 0.5 goes to a.
        const double ofB = ((x - a.x) * (c.y - a.y) - (c.x - a.x) * (y - a.y)) / area;
        const double ofC = ((b.x - a.x) * (y - a.y) - (x - a.x) * (b.y - a.y)) / area;
        DWORD pixel = kOpaqueBits;
        for (int i = 0; i < kChannels; ++i) {
            const double value = a.channels[i] * (1 - ofB - ofC) + b.channels[i] * ofB + c.channels[i] * ofC;
            pixel |= static_cast<DWORD>(std::clamp(value, 0.0, 255.0)) << 8 * i;
        }
        return pixel;
    };
    if (Device* const device = surface.GetDevice()) {
        // The picture covers the bounding box of the triangle, sampled in the middle of its cells.
        // The region passed to Draw cuts it down to the triangle.
        const RECT& box = inside.Bounds();
        Surface picture(kStepsOnDevice, kStepsOnDevice, PixelKind::kAlpha);
        for (int y = 0; y < kStepsOnDevice; ++y) {
            for (int x = 0; x < kStepsOnDevice; ++x) {
                picture.Row(y)[x] = colorAt(box.left + (x + 0.5) * (box.right - box.left) / kStepsOnDevice,
                                            box.top + (y + 0.5) * (box.bottom - box.top) / kStepsOnDevice);
            }
        }
        device->Draw(inside & context.Clip(), box, picture);
        return;
    }
    for (const RECT& part : inside& context.Clip() & Region(surface.Bounds())) {
        for (int y = part.top; y < part.bottom; ++y) {
            for (int x = part.left; x < part.right; ++x) {
                // Pixels take the colour at their centre, as corners lie on the edges between
                // pixels.
                surface.Row(y)[x] = colorAt(x + 0.5, y + 0.5);
            }
        }
        surface.AddDirty(part);
    }
}

}  // namespace

int FillRect(HDC context, const RECT* rect, HBRUSH brush) {
    Context* found = Find<Context>(context);
    const Brush* used = FindBrush(brush);
    if (!found || !used || !rect) {
        return FALSE;
    }
    // A solid brush with a colour of its own needs just one pixel value. A brush that takes the
    // context's colour is solid too, but has to go through InkOf.
    if (used->style == BS_SOLID && !used->takesContextColor) {
        Fill(found->GetSurface(), found->Clip(), found->ToSurface(*rect), found->PixelOf(used->color));
    } else if (used->style != BS_NULL) {
        Fill(found->GetSurface(), found->Clip(), found->ToSurface(*rect), found->InkOf(*used));
    }
    return TRUE;
}

int FrameRect(HDC context, const RECT* rect, HBRUSH brush) {
    Context* found = Find<Context>(context);
    const Brush* used = FindBrush(brush);
    if (!found || !used || !rect || rect->right <= rect->left || rect->bottom <= rect->top) {
        return FALSE;
    }
    const RECT outer = found->ToSurface(*rect);
    // The sides are laid out after conversion, so they are one surface pixel thick at any scale.
    // Left and right leave out the corner rows: for a 10 by 5 rectangle at 0,0 the top is row 0,
    // the bottom row 4, and the other two cover rows 1 to 3.
    const RECT sides[] = {{outer.left, outer.top, outer.right, outer.top + 1},
                          {outer.left, outer.bottom - 1, outer.right, outer.bottom},
                          {outer.left, outer.top + 1, outer.left + 1, outer.bottom - 1},
                          {outer.right - 1, outer.top + 1, outer.right, outer.bottom - 1}};
    if (used->style != BS_NULL) {
        const Ink ink = found->InkOf(*used);
        for (const RECT& side : sides) {
            Fill(found->GetSurface(), found->Clip(), side, ink);
        }
    }
    return TRUE;
}

BOOL InvertRect(HDC context, const RECT* rect) {
    Context* found = Find<Context>(context);
    if (!found || !rect) {
        return FALSE;
    }
    // Inverting depends on the destination alone, so the ink can stay empty.
    Fill(found->GetSurface(), found->Clip(), found->ToSurface(*rect), {}, kMixInvert);
    return TRUE;
}

BOOL PatBlt(HDC context, int left, int top, int width, int height, DWORD operation) {
    Context* found = Find<Context>(context);
    if (!found) {
        return FALSE;
    }
    // A negative extent fills to the other side.
    const RECT area = found->ToSurface(RECT{left, top, left + width, top + height});
    Surface& surface = found->GetSurface();
    // Handled ahead of the mixes, because the result depends on the kind of surface and not only
    // on the operation.
    if (operation == BLACKNESS) {
        // Clears pictures with transparency altogether.
        const DWORD cleared = surface.Kind() == PixelKind::kAlpha ? 0 : kOpaqueBits;
        Fill(surface, found->Clip(), area, {cleared});
        return TRUE;
    }
    const Brush& brush = *found->Attributes().brush;
    const Mix mix = MixOf(operation);
    // The low two bits are the results for a clear pattern, the next two those for a set one. If
    // they agree, the brush has no influence: DSTINVERT gives 5, which is 1 and 1, while PATCOPY
    // gives 12, which is 0 and 3.
    const bool usesBrush = (mix & 3) != (mix >> 2);
    if (!usesBrush) {
        Fill(surface, found->Clip(), area, {}, mix);
    } else if (brush.style != BS_NULL) {
        Fill(surface, found->Clip(), area, found->InkOf(brush), mix);
    }
    return TRUE;
}

BOOL FillRgn(HDC context, HRGN region, HBRUSH brush) {
    Context* found = Find<Context>(context);
    const RegionObject* area = Find<RegionObject>(region);
    const Brush* used = FindBrush(brush);
    if (!found || !area || !used) {
        return FALSE;
    }
    FillWith(*found, AreaOf(*found, *area), *used);
    return TRUE;
}

BOOL InvertRgn(HDC context, HRGN region) {
    Context* found = Find<Context>(context);
    const RegionObject* area = Find<RegionObject>(region);
    if (!found || !area) {
        return FALSE;
    }
    Fill(found->GetSurface(), found->Clip(), AreaOf(*found, *area), {}, kMixInvert);
    return TRUE;
}

BOOL FrameRgn(HDC context, HRGN region, HBRUSH brush, int width, int height) {
    Context* found = Find<Context>(context);
    const RegionObject* area = Find<RegionObject>(region);
    const Brush* used = FindBrush(brush);
    if (!found || !area || !used || width <= 0 || height <= 0) {
        return FALSE;
    }
    // The region is converted first and framed afterwards, so the frame is measured on surface
    // positions.
    FillWith(*found, FrameOf(AreaOf(*found, *area), width, height), *used);
    return TRUE;
}

BOOL ExtFloodFill(HDC context, int x, int y, COLORREF color, UINT kind) {
    Context* found = Find<Context>(context);
    // The fill has to read the pixels that are already there, which it does only on a surface
    // without a device.
    if (!found || found->GetSurface().GetDevice()) {
        return FALSE;
    }
    Surface& surface = found->GetSurface();
    const Region clip = found->Clip() & Region(surface.Bounds());
    const RECT bounds = clip.Bounds();
    const POINT start = found->ToSurface(POINT{x, y});
    // Colours are compared without their alpha bits, here and for the pixels below.
    const DWORD wanted = found->PixelOf(color) & ~kOpaqueBits;
    const int width = bounds.right - bounds.left;
    // One flag for each pixel in the clip's bounding box. Pixels in the box but outside the clip
    // keep their initial false, so the fill cannot cross them.
    std::vector<bool> isOpen(static_cast<std::size_t>(width) * (bounds.bottom - bounds.top));
    const auto indexOf = [&](int column, int row) {
        return static_cast<std::size_t>(row - bounds.top) * width + column - bounds.left;
    };
    for (const RECT& part : clip) {
        for (int row = part.top; row < part.bottom; ++row) {
            for (int column = part.left; column < part.right; ++column) {
                const bool isColor = (surface.Row(row)[column] & ~kOpaqueBits) == wanted;
                // FLOODFILLSURFACE opens the pixels that have the colour; another kind treats the
                // colour as a border and opens those that do not.
                isOpen[indexOf(column, row)] = isColor == (kind == FLOODFILLSURFACE);
            }
        }
    }
    // Tests a pixel and closes it in one go. A pixel is therefore queued at most once, which is
    // what ends the loop below. Positions outside the box count as closed and must not reach
    // indexOf.
    const auto takeOpen = [&](int column, int row) {
        if (column < bounds.left || column >= bounds.right || row < bounds.top || row >= bounds.bottom) {
            return false;
        }
        const std::size_t index = indexOf(column, row);
        const bool was = isOpen[index];
        isOpen[index] = false;
        return was;
    };

    std::vector<POINT> waiting;
    std::vector<RECT> spans;
    if (!takeOpen(start.x, start.y)) {
        return FALSE;
    }
    waiting.push_back(start);
    // An explicit stack takes the place of recursion, which could run out of call stack on a large
    // area. Spreading goes to the four direct neighbours, not across diagonals.
    while (!waiting.empty()) {
        const POINT point = waiting.back();
        waiting.pop_back();
        spans.push_back({point.x, point.y, point.x + 1, point.y + 1});
        for (const POINT next : {POINT{point.x - 1, point.y}, POINT{point.x + 1, point.y}, POINT{point.x, point.y - 1},
                                 POINT{point.x, point.y + 1}}) {
            if (takeOpen(next.x, next.y)) {
                waiting.push_back(next);
            }
        }
    }
    // The stack yields pixels in no useful order, so they are put into rows from the top and from
    // left to right before they become a region.
    std::sort(spans.begin(), spans.end(),
              [](const RECT& a, const RECT& b) { return a.top != b.top ? a.top < b.top : a.left < b.left; });
    // The spans are surface positions already and must not be converted again.
    FillWith(*found, Region::FromSpans(spans), *found->Attributes().brush);
    return TRUE;
}

BOOL GradientFill(HDC context, TRIVERTEX* vertices, ULONG vertexCount, LPVOID mesh, ULONG meshCount, ULONG mode) {
    Context* found = Find<Context>(context);
    if (!found || !vertices || !mesh || mode > GRADIENT_FILL_TRIANGLE) {
        return FALSE;
    }
    const auto cornerOf = [&](ULONG index) { return CornerOf(*found, vertices[index]); };
    for (ULONG i = 0; i < meshCount; ++i) {
        if (mode == GRADIENT_FILL_TRIANGLE) {
            const GRADIENT_TRIANGLE& triangle = static_cast<const GRADIENT_TRIANGLE*>(mesh)[i];
            // Indices are checked entry by entry, so a bad one ends the call after the shapes
            // before it have been painted.
            if (std::max({triangle.Vertex1, triangle.Vertex2, triangle.Vertex3}) >= vertexCount) {
                return FALSE;
            }
            FillGradientTriangle(*found,
                                 {cornerOf(triangle.Vertex1), cornerOf(triangle.Vertex2), cornerOf(triangle.Vertex3)});
            continue;
        }
        const GRADIENT_RECT& rect = static_cast<const GRADIENT_RECT*>(mesh)[i];
        if (std::max(rect.UpperLeft, rect.LowerRight) >= vertexCount) {
            return FALSE;
        }
        FillGradientRect(*found, cornerOf(rect.UpperLeft), cornerOf(rect.LowerRight), mode == GRADIENT_FILL_RECT_V);
    }
    // Runs once, after the last shape, for everything within the clip's bounds.
    Settle(found->GetSurface(), found->Clip().Bounds());
    return TRUE;
}
