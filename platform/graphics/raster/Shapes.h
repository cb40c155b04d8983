#pragma once

// Geometry to pixels: every outline and area is a region first, computed here the same way on every machine. A pixel
// belongs to an area when its centre does; right and bottom edges lie outside.

#include <vector>

#include "platform/graphics/raster/Region.h"

namespace graphics {

/// Edges lie between pixels: pixel (3, 5) covers x 3 to 4 and y 5 to 6.
struct Point2 {
    double x;
    double y;
};
using Path = std::vector<Point2>;

/// The inside of closed paths, as far as it lies within `bounds`.
Region AreaOf(const std::vector<Path>& paths, bool isWinding, const RECT& bounds);

Region EllipseArea(const RECT& rect);
/// `width` and `height` are those of the ellipse that rounds the corners.
Region RoundRectArea(const RECT& rect, int width, int height);
/// The pixels within `width` and `height` of the area's own edge.
Region FrameOf(const Region& area, int width, int height);

/// Points along the part of an ellipse from one direction to the other, counterclockwise; the whole when they are
/// equal.
Path ArcPath(const RECT& rect, Point2 start, Point2 end);
/// Adds the curve from the path's last point on.
void AddBezier(Path& path, Point2 control1, Point2 control2, Point2 end);

enum class PenCap { kRound, kSquare, kFlat };
enum class PenJoin { kRound, kBevel, kMiter };

/// What a pen wider than a pixel covers.
Region StrokeArea(const Path& path, bool isClosed, double width, PenCap cap, PenJoin join, const RECT& bounds);
/// Cuts a path into its dashes; the lengths alternate between drawn and left out.
std::vector<Path> DashesOf(const Path& path, const std::vector<double>& lengths);

}  // namespace graphics
