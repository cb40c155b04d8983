#pragma once

#include <cstddef>
#include <functional>
#include <vector>

#include "tools/stylegen/Color.h"

namespace stylegen {

// Places are in pixels at 100 %, counted from a picture's upper left corner. Whole numbers lie between pixels.

struct Point {
    double x;
    double y;
};

struct Area {
    double left;
    double top;
    double right;
    double bottom;

    Area Inset(double by) const { return {left + by, top + by, right - by, bottom - by}; }
    Point Center() const { return {(left + right) / 2, (top + bottom) / 2}; }
};

/// How far a point lies outside of it; negative inside.
using Shape = std::function<double(Point)>;

Shape Box(Area area, double radius = 0);
Shape Disc(Point center, double radius);
/// Without dents; the corners go round clockwise.
Shape Polygon(std::vector<Point> corners);
/// A line through the points, with round ends.
Shape Stroke(std::vector<Point> points, double width);
Shape Shrunk(Shape shape, double by);
/// The outermost `width` of the shape.
Shape Rim(Shape shape, double width = 1);

/// The colour at each point.
using Paint = std::function<Color(Point)>;

struct Stop {
    double share;  ///< of the way
    Color color;
};
/// From `top` down to `bottom`. Two stops at one place make an edge.
Paint Gradient(double top, double bottom, std::vector<Stop> stops);

/// A picture that shapes are painted on, with smooth edges.
class Canvas {
public:
    /// All clear. It has `scale` pixels for each one at 100 %.
    Canvas(int width, int height, int scale);

    Area Whole() const { return {0, 0, 1.0 * width_ / scale_, 1.0 * height_ / scale_}; }
    void Fill(const Shape& shape, const Paint& paint);
    void Fill(const Shape& shape, Color color);
    /// The picture mirrored at its diagonal: what lay now stands.
    Canvas Transposed() const;
    /// Replaces a part with a picture of the same scale.
    void Paste(const Canvas& other, int left, int top);

    std::vector<std::byte> ToPng() const;

private:
    Color& At(int x, int y) { return pixels_[static_cast<std::size_t>(y) * width_ + x]; }
    const Color& At(int x, int y) const { return pixels_[static_cast<std::size_t>(y) * width_ + x]; }

    int width_;
    int height_;
    int scale_;
    std::vector<Color> pixels_;
};

}  // namespace stylegen
