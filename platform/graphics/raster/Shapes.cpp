/*
 * Turns outlines with fractional coordinates into pixel regions. AreaOf is the centre of it: it
 * makes edges of closed paths, walks down the rows with the edges that cross each one, and
 * collects spans in the order that Region::FromSpans expects. StrokeArea builds one polygon for
 * each segment, cap and join and fills them together through AreaOf. Rounded rectangles compute
 * their spans row by row without edges, and frames come from region arithmetic alone. ArcPath,
 * AddBezier and DashesOf yield points, which become pixels only through the filling functions.
 */
#include "platform/graphics/raster/Shapes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace graphics {
namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// One side of a path, stored from its upper end to its lower. Its rows run from `top` up to, but
// not including, `bottom`.
struct Edge {
    double x;      // where the edge meets the centre line of the current row
    double slope;  // change of x for each row
    int top;
    int bottom;
    // 1 where the path ran downwards, -1 where the ends were swapped.
    int direction;
};

/// The first pixel whose centre lies at or beyond `position`.
int PixelFrom(double position) {
    // Position 2.5 gives ceil(2.0) = 2, since pixel 2 has its centre there; 2.6 gives 3. The clamp
    // keeps the cast within the range of int.
    return static_cast<int>(std::ceil(std::clamp(position, -1e9, 1e9) - 0.5));
}

std::vector<Edge> EdgesOf(const std::vector<Path>& paths, const RECT& bounds) {
    std::vector<Edge> edges;
    for (const Path& path : paths) {
        for (std::size_t i = 0; i < path.size(); ++i) {
            Point2 from = path[i];
            // The last point joins the first, so a path need not repeat its start.
            Point2 to = path[(i + 1) % path.size()];
            const int direction = from.y < to.y ? 1 : -1;
            if (direction < 0) {
                std::swap(from, to);
            }
            const int top = std::max<int>(PixelFrom(from.y), bounds.top);
            const int bottom = std::min<int>(PixelFrom(to.y), bounds.bottom);
            // Drops horizontal sides and those that cross no row centre within the bounds, so the
            // division below never meets a height of 0.
            if (top < bottom) {
                const double slope = (to.x - from.x) / (to.y - from.y);
                // x belongs to the centre of the first row kept: a side from (0, 0) to (10, 5) has
                // slope 2 and starts at x = 1, or at x = 5 if the bounds begin at row 2.
                edges.push_back({from.x + (top + 0.5 - from.y) * slope, slope, top, bottom, direction});
            }
        }
    }
    std::sort(edges.begin(), edges.end(), [](const Edge& a, const Edge& b) { return a.top < b.top; });
    return edges;
}

/// Adds disjoint spans in order; touching ones are joined.
void AddSpan(std::vector<RECT>& spans, int y, int left, int right) {
    if (left >= right) {
        return;
    }
    if (!spans.empty() && spans.back().top == y && spans.back().right >= left) {
        spans.back().right = std::max<LONG>(spans.back().right, right);
        return;
    }
    spans.push_back({left, y, right, y + 1});
}

Path Disc(Point2 centre, double radius) {
    // Radius 10 gives 40 corners; small discs keep 12, and from radius 50 on it stays at 200.
    const int count = std::clamp(static_cast<int>(radius * 4), 12, 200);
    Path path(count);
    for (int i = 0; i < count; ++i) {
        const double angle = kTurn * i / count;
        path[i] = {centre.x + radius * std::cos(angle), centre.y + radius * std::sin(angle)};
    }
    return path;
}

/// So that pieces laid over each other add up under the winding rule.
void MakeClockwise(Path& path) {
    // Twice the signed area. With y growing downwards, a positive sum means clockwise.
    double area = 0;
    for (std::size_t i = 0; i < path.size(); ++i) {
        const Point2& a = path[i];
        const Point2& b = path[(i + 1) % path.size()];
        area += a.x * b.y - b.x * a.y;
    }
    if (area < 0) {
        std::reverse(path.begin(), path.end());
    }
}

double Distance(Point2 a, Point2 b) {
    return std::hypot(b.x - a.x, b.y - a.y);
}

}  // namespace

// Sides that share a point round it alike, so a closed path crosses each row an even number of
// times and the directions of its edges there add up to 0.
Region AreaOf(const std::vector<Path>& paths, bool isWinding, const RECT& bounds) {
    const std::vector<Edge> edges = EdgesOf(paths, bounds);
    std::vector<Edge> active;
    std::vector<RECT> spans;
    std::size_t next = 0;
    for (int y = edges.empty() ? bounds.bottom : edges.front().top; y < bounds.bottom; ++y) {
        while (next < edges.size() && edges[next].top == y) {
            active.push_back(edges[next++]);
        }
        std::erase_if(active, [y](const Edge& edge) { return edge.bottom <= y; });
        if (active.empty()) {
            if (next == edges.size()) {
                break;
            }
            // Skips the empty rows between separate shapes; the loop's increment then lands on the
            // next edge's top. No edge is active, so no x misses a step.
            y = edges[next].top - 1;
            continue;
        }
        // Sorted anew for each row, because edges may cross between two rows.
        std::sort(active.begin(), active.end(), [](const Edge& a, const Edge& b) { return a.x < b.x; });
        int winding = 0;
        for (std::size_t i = 0; i + 1 < active.size(); ++i) {
            // One square inside another, both drawn the same way round, reaches 2 in the inner
            // one: filled by the winding rule, a hole when edges are only counted.
            winding += isWinding ? active[i].direction : 1;
            if (isWinding ? winding != 0 : winding % 2 != 0) {
                AddSpan(spans, y, std::max<int>(PixelFrom(active[i].x), bounds.left),
                        std::min<int>(PixelFrom(active[i + 1].x), bounds.right));
            }
        }
        for (Edge& edge : active) {
            edge.x += edge.slope;
        }
    }
    return Region::FromSpans(spans);
}

Region EllipseArea(const RECT& rect) {
    // Corners as large as the rectangle leave no straight part between them.
    return RoundRectArea(rect, rect.right - rect.left, rect.bottom - rect.top);
}

Region RoundRectArea(const RECT& rect, int width, int height) {
    const int rows = rect.bottom - rect.top;
    const double radiusX = std::min<double>(std::abs(width), rect.right - rect.left) / 2;
    const double radiusY = std::min<double>(std::abs(height), rows) / 2;
    // An inverted rectangle comes here too, with a negative radius, and Region makes it empty.
    if (radiusX <= 0 || radiusY <= 0) {
        return Region(rect);
    }
    std::vector<RECT> spans;
    for (int i = 0; i < rows; ++i) {
        // The row's distance from the straight part, seen from the nearer end: both halves come out alike.
        const double depth = radiusY - (std::min(i, rows - 1 - i) + 0.5);
        int inset = 0;
        if (depth > 0) {
            const double part = depth / radiusY;
            // For a circle 10 pixels wide, row 0 has depth 4.5, part 0.9 and inset floor(5 * 0.564
            // + 0.5) = 3, so 4 pixels remain; row 1 has inset 1.
            inset = static_cast<int>(std::floor(radiusX * (1 - std::sqrt(1 - part * part)) + 0.5));
        }
        AddSpan(spans, rect.top + i, rect.left + inset, rect.right - inset);
    }
    return Region::FromSpans(spans);
}

// With 1 for both, a square of 10 by 10 keeps 8 by 8 pixels in `inner`, and the frame gets the
// other 36.
Region FrameOf(const Region& area, int width, int height) {
    Region inner = area;
    // What stays when the area is moved to each side lies further than that from the edge.
    for (const POINT shift : {POINT{width, 0}, POINT{-width, 0}, POINT{0, height}, POINT{0, -height}}) {
        Region moved = area;
        moved.Offset(shift.x, shift.y);
        inner &= moved;
    }
    return area - inner;
}

Path ArcPath(const RECT& rect, Point2 start, Point2 end) {
    const Point2 centre{(rect.left + rect.right) / 2.0, (rect.top + rect.bottom) / 2.0};
    const double radiusX = (rect.right - rect.left) / 2.0;
    const double radiusY = (rect.bottom - rect.top) / 2.0;
    const auto angleOf = [&](Point2 point) {
        // Multiplying by the other radius gives the angle on a unit circle without dividing by a
        // radius that may be 0. y is turned round so that angles grow counterclockwise on the
        // screen.
        return std::atan2((centre.y - point.y) * radiusX, (point.x - centre.x) * radiusY);
    };
    const double from = angleOf(start);
    double sweep = angleOf(end) - from;
    // An end behind the start goes on around: from the top to the right is -90 degrees and becomes
    // 270.
    if (sweep <= 1e-9) {
        sweep += kTurn;
    }
    const int count = std::clamp(static_cast<int>(std::max(radiusX, radiusY) * sweep / 2), 4, 720);
    Path path(count + 1);
    for (int i = 0; i <= count; ++i) {
        const double angle = from + sweep * i / count;
        path[i] = {centre.x + radiusX * std::cos(angle), centre.y - radiusY * std::sin(angle)};
    }
    return path;
}

void AddBezier(Path& path, Point2 control1, Point2 control2, Point2 end) {
    // A copy, since push_back may move the path's memory. The path must already hold a point.
    const Point2 start = path.back();
    const double length = Distance(start, control1) + Distance(control1, control2) + Distance(control2, end);
    const int count = std::clamp(static_cast<int>(length / 4), 4, 200);
    // The start is in the path already. At t = 1 the weights are 0, 0, 0 and 1, so the curve ends
    // exactly at `end`.
    for (int i = 1; i <= count; ++i) {
        const double t = static_cast<double>(i) / count;
        const double u = 1 - t;
        const double weights[] = {u * u * u, 3 * u * u * t, 3 * u * t * t, t * t * t};
        path.push_back({start.x * weights[0] + control1.x * weights[1] + control2.x * weights[2] + end.x * weights[3],
                        start.y * weights[0] + control1.y * weights[1] + control2.y * weights[2] + end.y * weights[3]});
    }
}

Region StrokeArea(const Path& path, bool isClosed, double width, PenCap cap, PenJoin join, const RECT& bounds) {
    const double radius = width / 2;
    Path points;
    for (const Point2& point : path) {
        // A repeated point would make a segment of length 0, and its direction is divided by the
        // length.
        if (points.empty() || Distance(points.back(), point) > 1e-6) {
            points.push_back(point);
        }
    }
    if (isClosed && points.size() > 1 && Distance(points.front(), points.back()) <= 1e-6) {
        points.pop_back();
    }

    std::vector<Path> pieces;
    const std::size_t count = points.size();
    // A single point has no direction, so only a round cap makes it visible.
    if (count == 1 && cap == PenCap::kRound) {
        pieces.push_back(Disc(points.front(), radius));
    }
    const std::size_t segments = count < 2 ? 0 : isClosed ? count : count - 1;
    for (std::size_t i = 0; i < segments; ++i) {
        Point2 a = points[i];
        Point2 b = points[(i + 1) % count];
        const double length = Distance(a, b);
        const Point2 along{(b.x - a.x) / length * radius, (b.y - a.y) / length * radius};
        const bool isFirst = !isClosed && i == 0;
        const bool isLast = !isClosed && i + 1 == segments;
        const Point2 corner = b;
        if (cap == PenCap::kRound) {
            if (isFirst) {
                pieces.push_back(Disc(a, radius));
            }
            if (isLast) {
                pieces.push_back(Disc(b, radius));
            }
        } else if (cap == PenCap::kSquare) {
            if (isFirst) {
                a = {a.x - along.x, a.y - along.y};
            }
            if (isLast) {
                b = {b.x + along.x, b.y + along.y};
            }
        }
        // A segment from (0, 0) to (10, 0) with width 4 has `along` = (2, 0), and its corners lie
        // at y = 2 and y = -2.
        pieces.push_back({{a.x - along.y, a.y + along.x},
                          {b.x - along.y, b.y + along.x},
                          {b.x + along.y, b.y - along.x},
                          {a.x + along.y, a.y - along.x}});
        if (isLast) {
            continue;
        }
        if (join == PenJoin::kRound) {
            pieces.push_back(Disc(corner, radius));
            continue;
        }
        const Point2 next = points[(i + 2) % count];
        const double nextLength = Distance(corner, next);
        const Point2 turned{(next.x - corner.x) / nextLength * radius, (next.y - corner.y) / nextLength * radius};
        // The gap opens on the outer side of the bend.
        const double side = along.x * turned.y - along.y * turned.x > 0 ? 1 : -1;
        // Going right, then down with radius 2, `first` lies 2 above the corner and `second` 2 to
        // its right. A miter's tip is then (2, -2) from the corner.
        const Point2 first{corner.x + side * along.y, corner.y - side * along.x};
        const Point2 second{corner.x + side * turned.y, corner.y - side * turned.x};
        Path wedge{corner, first, second};
        const double cosine = (along.x * turned.x + along.y * turned.y) / (radius * radius);
        constexpr double kMiterLimit = 10;
        // Straight on gives 1, a right angle 1.41. Straight back the cosine is -1: the lower limit
        // prevents a division by 0, and the huge reach leaves a bevel.
        const double reach = std::sqrt(2 / std::max(1 + cosine, 1e-9));  // tip distance in radiuses
        if (join == PenJoin::kMiter && reach <= kMiterLimit) {
            const Point2 middle{(first.x + second.x) / 2 - corner.x, (first.y + second.y) / 2 - corner.y};
            const double scale = reach * radius / std::max(std::hypot(middle.x, middle.y), 1e-9);
            wedge.insert(wedge.begin() + 2, {corner.x + middle.x * scale, corner.y + middle.y * scale});
        }
        pieces.push_back(std::move(wedge));
    }
    // Pieces of opposite directions would cancel where they overlap and leave holes.
    std::for_each(pieces.begin(), pieces.end(), MakeClockwise);
    return AreaOf(pieces, true, bounds);
}

// `lengths` must not be empty. The path is not closed here: an outline has to repeat its first
// point at the end to get its last side dashed.
std::vector<Path> DashesOf(const Path& path, const std::vector<double>& lengths) {
    std::vector<Path> dashes;
    std::size_t index = 0;
    // What remains of the current length. It carries over to the next side, so the pattern runs on
    // around corners.
    double left = lengths.front();
    bool isDrawn = true;
    for (std::size_t i = 0; i + 1 < path.size(); ++i) {
        const Point2 a = path[i];
        const Point2 b = path[i + 1];
        const double length = Distance(a, b);
        if (i == 0) {
            dashes.push_back({a});
        }
        for (double done = 0; done < length;) {
            const double step = std::min(left, length - done);
            done += step;
            left -= step;
            const Point2 point{a.x + (b.x - a.x) * done / length, a.y + (b.y - a.y) * done / length};
            if (isDrawn) {
                dashes.back().push_back(point);
            }
            if (left <= 1e-9) {
                index = (index + 1) % lengths.size();
                // A length of 0 still advances a little; otherwise a pattern of zeros would never
                // end.
                left = std::max(lengths[index], 1e-3);
                // Flips independently of the index, so an odd number of lengths swaps roles each
                // round: a single 5 draws 5, then leaves out 5.
                isDrawn = !isDrawn;
                if (isDrawn) {
                    dashes.push_back({point});
                }
            }
        }
    }
    return dashes;
}

}  // namespace graphics
