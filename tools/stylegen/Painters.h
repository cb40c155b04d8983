#pragma once

#include <functional>

#include "tools/stylegen/Canvas.h"
#include "tools/stylegen/Palette.h"

namespace stylegen {

/// Paints one state of a skin on the whole canvas.
using Painter = std::function<void(Canvas&)>;

/// The second over the first.
Painter operator+(Painter below, Painter above);

/// The colours of a surface in one state.
struct Tone {
    Color fill;
    Color border;
    double shine = 1;  ///< how much light falls on it from above; below 0 it is sunken
};

enum class Sign {
    Close,
    Restore,
    Maximize,
    Minimize,
    Help,
    Tick,
    Dot,
    Square,
    Pin,
    StuckPin,
    Chevrons,
    Arrow,
    Plus,
    Minus,
    Up,
    Down,
    Launch
};

/// Where the tip of a slider's thumb points, as the slider lies.
enum class Tip { None, Up, Down };

/// The few shapes that all skins are made of, in the manner of one style.
class Painters {
public:
    explicit Painters(const Palette& palette) : p_(palette) {}

    static Painter Nothing();
    static Painter Flat(Color color);
    /// One pixel along an edge.
    static Painter TopLine(Color color);
    static Painter BottomLine(Color color);
    /// Two upright pixels, a dark and a light one, which fade at both ends.
    static Painter Groove(Color dark, Color light);
    /// One upright pixel at the left or the right edge, from `top` on.
    static Painter LeftLine(Color color, double top = 0);
    static Painter RightLine(Color color, double top = 0);
    static Painter Outline(Color color, double radius);
    /// A ground with its own colours from top to bottom. `margins` as of a button.
    static Painter Sheet(std::vector<Stop> stops, Color border, double radius, Area margins = {});
    /// The same for colours that let the ground through.
    static Painter Pane(std::vector<Stop> stops, Color border, double radius, Area margins = {});
    static Painter Glyph(Sign sign, Color color);
    /// Each with a light one beside it, so that they show on any ground.
    static Painter Dots(std::vector<Point> corners, Color color, double light);
    /// The picture as if the canvas stood.
    static Painter Upright(Painter lying);

    /// Edge to edge.
    Painter Band(Color fill, double shine = 1) const;
    /// With a border and a light line inside it. `margins` keeps its sides away from the edges; below 0 they are open.
    Painter Button(Tone tone, Area margins = {}) const;
    Painter Thumb(Tone tone, Tip tip) const;
    /// The ground of a check mark or, if round, of a radio button's dot.
    Painter Well(Tone tone, bool isRound) const;
    /// A part of a window's frame. The outline lies `beyond` the edges, so that it is missing where the frame goes on.
    Painter Frame(bool isActive, Area beyond, double radius, double shine) const;

private:
    Paint Shading(const Area& area, Color fill, double shine) const;
    void FillSurface(Canvas& canvas, const Shape& shape, const Area& area, const Tone& tone) const;

    const Palette& p_;
};

}  // namespace stylegen
