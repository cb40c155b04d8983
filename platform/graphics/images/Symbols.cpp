/*
 * Draws the small symbols of window frames and controls as coverage masks for any size. MakeSymbol
 * has AreaOfSymbol build the shape as a region on a grid kSamples times finer than the pixels,
 * then counts the samples that fall into each pixel. Arrows, boxes and grips are laid out in whole
 * pixels and enlarged, so their edges stay sharp. Strokes and the bullet are built directly in
 * samples and get smooth edges.
 */
#include "platform/graphics/images/Symbols.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/graphics/raster/Shapes.h"

namespace graphics {
namespace {

/// Each pixel is looked at in this many rows and columns.
constexpr int kSamples = 4;

/// A filled triangle of whole pixel steps, which stays sharp at every size.
Region ArrowArea(Symbol symbol, int size) {
    // At size 16 the depth is 5, the centre 8 and the first row 6, so the arrow takes rows 6 to
    // 10.
    const int depth = std::max(2, size * 5 / 16);  // rows from the tip to the base
    const int centre = size / 2;
    const bool isVertical = symbol == Symbol::kArrowUp || symbol == Symbol::kArrowDown;
    const bool startsWithTip = symbol == Symbol::kArrowUp || symbol == Symbol::kArrowLeft;
    const int first = centre - depth / 2;
    Region area;
    for (int i = 0; i < depth; ++i) {
        const int reach = startsWithTip ? i : depth - 1 - i;
        // An even size has no middle pixel, so the tip is two pixels wide there: 7 to 9 at size
        // 16, but 7 to 8 at size 15. Each step away from the tip adds one pixel on both sides.
        const int from = centre - reach - (size % 2 == 0 ? 1 : 0);
        const int to = centre + reach + 1;
        const int position = first + i;
        area |= Region(isVertical ? RECT{from, position, to, position + 1} : RECT{position, from, position + 1, to});
    }
    return area;
}

// A frame: the box less its inside. `topLine` can be thicker, like a title bar.
Region BoxArea(const RECT& box, int line, int topLine) {
    return Region(box) - Region(RECT{box.left + line, box.top + topLine, box.right - line, box.bottom - line});
}

/// Dots along the diagonal corner that the mouse takes to resize a window.
Region GripArea(int size, bool isLeft) {
    const int dot = std::max(1, size / 8);
    const int step = dot * 2;
    Region area;
    for (int row = 0; row < 3; ++row) {
        // Row 0 has one dot and row 2 three, all counted from the right edge, which makes a
        // triangle in the lower right corner. At size 16 a dot is 2 wide and the step 4.
        for (int column = 0; column <= row; ++column) {
            const int right = size - 1 - column * step;
            const int bottom = size - 1 - (2 - row) * step;
            area |= Region(RECT{right - dot, bottom - dot, right, bottom});
        }
    }
    if (isLeft) {
        area.MirrorX(size);
    }
    return area;
}

/// Lines through points given in parts of the size.
Region StrokeOf(const std::vector<Path>& lines, int size, double width) {
    const int scale = size * kSamples;
    const RECT bounds{0, 0, scale, scale};
    Region area;
    // Each line is taken by value because its points are scaled in place. `width` is in pixels and
    // is brought to samples below.
    for (Path line : lines) {
        for (Point2& point : line) {
            point = {point.x * scale, point.y * scale};
        }
        area |= StrokeArea(line, false, width * kSamples, PenCap::kSquare, PenJoin::kMiter, bounds);
    }
    return area;
}

Region Enlarged(const Region& area) {
    Region result;
    for (const RECT& part : area) {
        result |=
            Region(RECT{part.left * kSamples, part.top * kSamples, part.right * kSamples, part.bottom * kSamples});
    }
    return result;
}

/// In samples.
Region AreaOfSymbol(Symbol symbol, int size) {
    // Both are in pixels and at least 1, so small sizes still show something. Size 16 gives a line
    // of 1, a margin of 4 and a box from 4 to 12.
    const int line = std::max(1, size / 12);
    const int margin = std::max(1, size / 4);
    const RECT box{margin, margin, size - margin, size - margin};
    switch (symbol) {
        case Symbol::kArrowLeft:
        case Symbol::kArrowRight:
        case Symbol::kArrowUp:
        case Symbol::kArrowDown:
            return Enlarged(ArrowArea(symbol, size));
        case Symbol::kMenuArrow:
            return Enlarged(ArrowArea(Symbol::kArrowRight, size));
        case Symbol::kMinimize:
            return Enlarged(Region(RECT{box.left, box.bottom - 2 * line, box.right, box.bottom - line}));
        case Symbol::kMaximize:
            return Enlarged(BoxArea(box, line, 2 * line));
        case Symbol::kRestore: {
            const int shift = 2 * line;
            const RECT front{box.left, box.top + shift, box.right - shift, box.bottom};
            const RECT back{box.left + shift, box.top, box.right, box.bottom - shift};
            // The whole front window is taken out of the back frame, not just its outline, so no
            // line of the back shows through the front.
            return Enlarged((BoxArea(back, line, line) - Region(front)) | BoxArea(front, line, line));
        }
        case Symbol::kClose:
            return StrokeOf({{{0.3, 0.3}, {0.7, 0.7}}, {{0.7, 0.3}, {0.3, 0.7}}}, size, std::max(1.2, size / 10.0));
        case Symbol::kCheck:
            return StrokeOf({{{0.22, 0.5}, {0.42, 0.7}, {0.78, 0.3}}}, size, std::max(1.5, size / 8.0));
        case Symbol::kBullet: {
            const int scale = size * kSamples;
            // At size 16 the scale is 64 and the inset 20, which leaves a circle of 24 samples, or
            // 6 pixels.
            const int inset = scale * 5 / 16;
            return EllipseArea({inset, inset, scale - inset, scale - inset});
        }
        case Symbol::kHelp:
            // The second, very short line is the dot of the question mark.
            return StrokeOf({{{0.34, 0.36}, {0.42, 0.26}, {0.58, 0.26}, {0.65, 0.38}, {0.5, 0.52}, {0.5, 0.6}},
                             {{0.5, 0.74}, {0.5, 0.75}}},
                            size, std::max(1.2, size / 10.0));
        case Symbol::kSizeGrip:
            return Enlarged(GripArea(size, false));
        case Symbol::kSizeGripLeft:
            return Enlarged(GripArea(size, true));
    }
    return {};
}

}  // namespace

desktop::GlyphMask MakeSymbol(WCHAR character, int size) {
    desktop::GlyphMask mask;
    const Region samples = AreaOfSymbol(static_cast<Symbol>(character), size);
    // A character that is no known symbol gives an empty region, and the caller gets a mask
    // without size.
    if (samples.IsEmpty() || size <= 0) {
        return mask;
    }
    mask.width = size;
    mask.height = size;
    std::vector<int> counts(static_cast<std::size_t>(size) * size);
    for (const RECT& part : samples) {
        // Strokes may reach past the edge, so each part is cut to the grid; otherwise the index
        // into `counts` would leave the vector.
        for (int y = std::max<int>(part.top, 0); y < std::min<int>(part.bottom, size * kSamples); ++y) {
            for (int x = std::max<int>(part.left, 0); x < std::min<int>(part.right, size * kSamples); ++x) {
                ++counts[static_cast<std::size_t>(y / kSamples) * size + x / kSamples];
            }
        }
    }
    mask.coverage.resize(counts.size());
    // A full pixel has 4 * 4 = 16 samples and gets 255; one with 8 gets 8 * 255 / 16 = 127.
    std::transform(counts.begin(), counts.end(), mask.coverage.begin(),
                   [](int count) { return static_cast<BYTE>(count * 255 / (kSamples * kSamples)); });
    return mask;
}

}  // namespace graphics
