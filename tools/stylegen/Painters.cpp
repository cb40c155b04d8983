/*
 * Makes painters, functions that each draw a layer of a picture on a canvas. They are put together
 * first and run later, and where they need the picture's size they read it from the canvas then,
 * so one painter suits several sizes. What runs later lies over what is there already. Band,
 * Button, Thumb, Well and Frame use the palette only while painting and keep a pointer to their
 * Painters object, which must therefore outlive them.
 */
#include "tools/stylegen/Painters.h"

#include <algorithm>
#include <cmath>

namespace stylegen {

namespace {

/// The shapes of a sign in a square of `size`. Those of captions keep their lines on whole pixels.
std::vector<Shape> ShapesOf(Sign sign, double size) {
    const auto at = [size](double x, double y) { return Point{x * size, y * size}; };
    const auto window = [](Area area) {
        return std::vector{Rim(Box(area)), Box({area.left, area.top, area.right, area.top + 2})};
    };
    switch (sign) {
        case Sign::Close:
            return {Stroke({{1.2, 1.2}, {size - 1.2, size - 1.2}}, 1.7),
                    Stroke({{size - 1.2, 1.2}, {1.2, size - 1.2}}, 1.7)};
        case Sign::Restore: {
            // The front window leaves two pixels free at the top and right, where the boxes show
            // the edges of one behind it. At size 10 it ends at x = 8 and the edge behind runs
            // from 9 to 10, with a gap of one pixel.
            std::vector<Shape> shapes = window({0, 2, size - 2, size});
            shapes.insert(shapes.end(), {Box({2, 0, size, 1}), Box({size - 1, 0, size, size - 2})});
            return shapes;
        }
        case Sign::Maximize:
            return window({0, 0, size, size});
        case Sign::Minimize:
            return {Box({0, size - 3, size, size - 1})};
        case Sign::Help:
            return {Stroke({at(0.24, 0.26), at(0.32, 0.11), at(0.5, 0.07), at(0.68, 0.12), at(0.75, 0.28),
                            at(0.66, 0.42), at(0.5, 0.52), at(0.5, 0.62)},
                           1.5),
                    Disc(at(0.5, 0.9), 1)};
        case Sign::Tick:
            return {Stroke({at(0.27, 0.52), at(0.43, 0.69), at(0.74, 0.3)}, 1.8)};
        case Sign::Dot:
            return {Disc(at(0.5, 0.5), size * 0.22)};
        case Sign::Square:
            // Rounding keeps the edges on whole pixels: at size 13 the inset of 3.9 becomes 4, and
            // the square runs from 4 to 9.
            return {Box(Area{0, 0, size, size}.Inset(std::round(size * 0.3)), 0.5)};
        case Sign::Pin:
            // Both pins have fixed places, whatever the size, and reach as far as 14, so the
            // square must be at least that large.
            return {Rim(Box({7, 5, 14, 10})), Box({6, 3, 7, 12}), Box({2, 7, 6, 8})};
        case Sign::StuckPin:
            return {Box({5, 2, 10, 9}), Box({3, 9, 12, 10}), Box({7, 10, 8, 14})};
        case Sign::Chevrons:
            return {Stroke({at(0.25, 0.18), at(0.5, 0.43), at(0.75, 0.18)}, 1.3),
                    Stroke({at(0.25, 0.55), at(0.5, 0.8), at(0.75, 0.55)}, 1.3)};
        case Sign::Arrow:
            return {Polygon({at(0.2, 0.1), at(0.65, 0.5), at(0.2, 0.9)})};
        case Sign::Plus:
            return {Box({size / 2 - 1, size / 4, size / 2 + 1, size * 3 / 4}),
                    Box({size / 4, size / 2 - 1, size * 3 / 4, size / 2 + 1})};
        case Sign::Minus:
            return {Box({size / 4, size / 2 - 1, size * 3 / 4, size / 2 + 1})};
        case Sign::Up:
            return {Stroke({at(0.12, 0.68), at(0.5, 0.3), at(0.88, 0.68)}, 1.6)};
        case Sign::Down:
            return {Stroke({at(0.12, 0.32), at(0.5, 0.7), at(0.88, 0.32)}, 1.6)};
        case Sign::Launch:
            return {Box({0, 0, size - 3, 1}), Box({0, 0, 1, size - 3}), Stroke({{2.6, 2.6}, {size - 2, size - 2}}, 1.2),
                    Polygon({{size - 4, size}, {size, size - 4}, {size, size}})};
    }
    // A sign without a case has no shapes, so Glyph paints nothing.
    return {};
}

}  // namespace

// In a chain the painters run from left to right, so the last one named ends up on top.
Painter operator+(Painter below, Painter above) {
    return [below = std::move(below), above = std::move(above)](Canvas& canvas) {
        below(canvas);
        above(canvas);
    };
}

Painter Painters::Nothing() {
    return [](Canvas&) {};
}

Painter Painters::Flat(Color color) {
    return [=](Canvas& canvas) { canvas.Fill(Box(canvas.Whole()), color); };
}

Painter Painters::TopLine(Color color) {
    return [=](Canvas& canvas) { canvas.Fill(Box({0, 0, canvas.Whole().right, 1}), color); };
}

Painter Painters::BottomLine(Color color) {
    return [=](Canvas& canvas) {
        const Area whole = canvas.Whole();
        canvas.Fill(Box({0, whole.bottom - 1, whole.right, whole.bottom}), color);
    };
}

Painter Painters::Groove(Color dark, Color light) {
    return [=](Canvas& canvas) {
        const double height = canvas.Whole().bottom;
        double x = 0;
        for (const Color color : {dark, light}) {
            // The ends fade by cover alone and keep their colour. At height 20 the line has its
            // full strength from 6 to 14.
            const Color clear = color.Covering(0);
            canvas.Fill(Box({x, 0, x + 1, height}),
                        Gradient(0, height, {{0, clear}, {0.3, color}, {0.7, color}, {1, clear}}));
            ++x;
        }
    };
}

// `top` is left free at the lower end as well.
Painter Painters::LeftLine(Color color, double top) {
    return [=](Canvas& canvas) { canvas.Fill(Box({0, top, 1, canvas.Whole().bottom - top}), color); };
}

Painter Painters::RightLine(Color color, double top) {
    return [=](Canvas& canvas) {
        const Area whole = canvas.Whole();
        canvas.Fill(Box({whole.right - 1, top, whole.right, whole.bottom - top}), color);
    };
}

// There must be at least one stop: the green of the first decides whether the white inner rim
// covers 0.12, below 140, or 0.5.
Painter Painters::Sheet(std::vector<Stop> stops, Color border, double radius, Area margins) {
    return [=, stops = std::move(stops)](Canvas& canvas) {
        const Area whole = canvas.Whole();
        const Shape shape =
            Box({margins.left, margins.top, whole.right - margins.right, whole.bottom - margins.bottom}, radius);
        // The border fills the whole shape before the gradient covers its inside, so stops with
        // part cover let the border's colour through. Pane paints only the rim and lets the ground
        // through instead.
        canvas.Fill(shape, border);
        // The gradient runs over the whole canvas, so margins cut off a part of it.
        canvas.Fill(Shrunk(shape, 1), Gradient(0, whole.bottom, stops));
        // On a dark ground it would be a second border.
        const bool isDark = stops.front().color.green < 140;
        canvas.Fill(Rim(Shrunk(shape, 1)), kWhite.Covering(isDark ? 0.12 : 0.5));
    };
}

Painter Painters::Pane(std::vector<Stop> stops, Color border, double radius, Area margins) {
    return [=, stops = std::move(stops)](Canvas& canvas) {
        const Area whole = canvas.Whole();
        const Shape shape =
            Box({margins.left, margins.top, whole.right - margins.right, whole.bottom - margins.bottom}, radius);
        canvas.Fill(Rim(shape), border);
        canvas.Fill(Shrunk(shape, 1), Gradient(0, whole.bottom, stops));
    };
}

Painter Painters::Outline(Color color, double radius) {
    return [=](Canvas& canvas) { canvas.Fill(Rim(Box(canvas.Whole(), radius)), color); };
}

Painter Painters::Glyph(Sign sign, Color color) {
    return [=](Canvas& canvas) {
        // The width alone gives the size, so the canvas should be square. Shapes are filled one by
        // one; where two overlap, as in the middle of a plus, a colour with part cover comes out
        // stronger.
        for (const Shape& shape : ShapesOf(sign, canvas.Whole().right)) {
            canvas.Fill(shape, color);
        }
    };
}

Painter Painters::Dots(std::vector<Point> corners, Color color, double light) {
    return [=](Canvas& canvas) {
        for (const auto [x, y] : corners) {
            // The light dot goes first, one pixel down and right, so that the coloured one leaves
            // only its lower right edge in view.
            canvas.Fill(Box({x + 1, y + 1, x + 3, y + 3}, 0.5), kWhite.Covering(light));
            canvas.Fill(Box({x, y, x + 2, y + 2}, 0.5), color);
        }
    };
}

Painter Painters::Upright(Painter lying) {
    return [lying = std::move(lying)](Canvas& canvas) {
        // What is already on the canvas is mirrored along and mirrored back, so this can be
        // stacked on other painters. The top becomes the left side: TopLine ends up as a line at
        // the left.
        canvas = canvas.Transposed();
        lying(canvas);
        canvas = canvas.Transposed();
    };
}

Paint Painters::Shading(const Area& area, Color fill, double shine) const {
    // The sign of `shine` picks the direction, light from the top or, if negative, from the
    // bottom; its size sets the strength. At 0 the plain fill is left.
    const auto lit = [&](double share) { return Lighter(fill, share * std::abs(shine)); };
    constexpr double kEdge = 0.42;
    std::vector<Stop> stops;
    if (shine < 0) {
        stops = {{0, Darker(fill, 0.06)}, {0.3, fill}, {1, lit(p_.IsGlossy() ? 0.4 : 0.2)}};
    } else if (p_.IsGlossy()) {
        // The two stops at kEdge make a hard edge. With shine 1, a channel of 155 starts at 233,
        // falls to 197, drops to 155 and rises to 197 again.
        stops = {{0, lit(0.78)}, {kEdge, lit(0.42)}, {kEdge, fill}, {1, lit(0.42)}};
    } else {
        stops = {{0, lit(0.5)}, {1, fill}};
    }
    return Gradient(std::max(area.top, 0.0), area.bottom, std::move(stops));
}

void Painters::FillSurface(Canvas& canvas, const Shape& shape, const Area& area, const Tone& tone) const {
    canvas.Fill(shape, tone.border);
    // Insetting the area matches the shrinking of the shape, so the gradient starts right inside
    // the border.
    canvas.Fill(Shrunk(shape, 1), Shading(area.Inset(1), tone.fill, tone.shine));
    if (tone.shine > 0) {
        canvas.Fill(Rim(Shrunk(shape, 1)), kWhite.Covering((p_.IsGlossy() ? 0.55 : 0.35) * tone.shine));
    }
}

Painter Painters::Band(Color fill, double shine) const {
    return [=, this](Canvas& canvas) { canvas.Fill(Box(canvas.Whole()), Shading(canvas.Whole(), fill, shine)); };
}

Painter Painters::Button(Tone tone, Area margins) const {
    return [=, this](Canvas& canvas) {
        const Area whole = canvas.Whole();
        const Area area{margins.left, margins.top, whole.right - margins.right, whole.bottom - margins.bottom};
        FillSurface(canvas, Box(area, p_.IsGlossy() ? 3 : 2), area, tone);
    };
}

Painter Painters::Thumb(Tone tone, Tip tip) const {
    if (tip == Tip::None) {
        return Button(tone);
    }
    return [=, this](Canvas& canvas) {
        const Area whole = canvas.Whole();
        const double half = whole.right / 2;
        const Shape body = Box(whole, 2);
        const Shape pointed = [=](Point point) {
            const double fromTip = tip == Tip::Up ? point.y : whole.bottom - point.y;
            // The greater distance keeps only what lies in both the body and a wedge of 45
            // degrees; the root of 2 makes the wedge's a true distance. At width 10 with the tip
            // up, (1, 2) gives (4 - 2) / 1.41 = 1.41, outside, and the edge is reached at y = 4.
            return std::max(body(point), (std::abs(point.x - half) - fromTip) / std::sqrt(2.0));
        };
        FillSurface(canvas, pointed, whole, tone);
    };
}

Painter Painters::Well(Tone tone, bool isRound) const {
    return [=, this](Canvas& canvas) {
        const Area whole = canvas.Whole();
        // Half the width as the radius turns the ends of an upright canvas into half circles.
        const Shape shape = Box(whole, isRound ? whole.right / 2 : p_.IsGlossy() ? 2 : 1);
        canvas.Fill(shape, tone.border);
        canvas.Fill(Shrunk(shape, 1), Gradient(1, whole.bottom, {{0, tone.fill}, {1, Lighter(tone.fill, 0.75)}}));
    };
}

Painter Painters::Frame(bool isActive, Area beyond, double radius, double shine) const {
    return [=, this](Canvas& canvas) {
        const Area whole = canvas.Whole();
        // A side pushed out takes its edge along: from 2 pixels on, neither the outline nor the
        // white rim shows there.
        const Shape shape =
            Box({-beyond.left, -beyond.top, whole.right + beyond.right, whole.bottom + beyond.bottom}, radius);
        const Color fill = isActive ? p_.frame : p_.InactiveFrame();
        const double light = shine * (p_.HasDarkFrame() ? 0.2 : 0.75) * (isActive ? 1 : 0.4);
        // It ends in the plain colour, in which the sides go on.
        std::vector<Stop> stops = {{0, Lighter(fill, light * 0.6)}, {1, fill}};
        if (p_.IsGlossy()) {
            // With shine 1 on an active frame that is not dark, the shares of white are 0.75, then
            // 0.375, a drop to 0.15, and 0 at the bottom.
            stops = {{0, Lighter(fill, light)},
                     {0.38, Lighter(fill, light / 2)},
                     {0.38, Lighter(fill, light / 5)},
                     {1, fill}};
        }
        // The window's region cuts the corners; what it leaves of them belongs to the outline.
        canvas.Fill(Box(whole), isActive ? p_.FrameLine() : Mix(p_.FrameLine(), fill, 0.4));
        canvas.Fill(Shrunk(shape, 1), Gradient(0, whole.bottom, std::move(stops)));
        canvas.Fill(Rim(Shrunk(shape, 1)), kWhite.Covering(p_.HasDarkFrame() ? 0.12 : 0.45));
    };
}

}  // namespace stylegen
