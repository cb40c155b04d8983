/*
 * Paints smooth-edged pictures in memory and packs them as PNG files. A shape is a function from a
 * point to its distance from an edge, so shapes can be built from others by plain arithmetic; a
 * paint is a function from a point to a colour. Fill asks both at the middle of a pixel and blends
 * the answer into the shared pixel array, so later fills lie over earlier ones.
 */
#include "tools/stylegen/Canvas.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <span>
#include <stdexcept>
#include <string>

namespace stylegen {

// The box is drawn in by the radius and the distance then lowered by it, which rounds the corners.
// With {0, 0, 10, 10} and radius 2, the point (0, 0) gives 2.83 - 2 = 0.83 and so lies outside.
Shape Box(Area area, double radius) {
    return [area = area.Inset(radius), radius](Point point) {
        const double x = std::max(area.left - point.x, point.x - area.right);
        const double y = std::max(area.top - point.y, point.y - area.bottom);
        return (x > 0 && y > 0 ? std::hypot(x, y) : std::max(x, y)) - radius;
    };
}

Shape Disc(Point center, double radius) {
    return [=](Point point) { return std::hypot(point.x - center.x, point.y - center.y) - radius; };
}

// The greatest distance from the lines through the sides counts, so a point must be on the inner
// side of all of them. Starting at the last corner closes the outline; the list must not be empty.
Shape Polygon(std::vector<Point> corners) {
    return [corners = std::move(corners)](Point point) {
        double distance = std::numeric_limits<double>::lowest();
        Point from = corners.back();
        for (const Point to : corners) {
            const Point way{to.x - from.x, to.y - from.y};
            distance = std::max(distance,
                                ((point.x - from.x) * way.y - (point.y - from.y) * way.x) / std::hypot(way.x, way.y));
            from = to;
        }
        return distance;
    };
}

Shape Stroke(std::vector<Point> points, double width) {
    return [points = std::move(points), width](Point point) {
        double distance = std::numeric_limits<double>::max();
        for (std::size_t i = 1; i < points.size(); ++i) {
            const Point way{points[i].x - points[i - 1].x, points[i].y - points[i - 1].y};
            const Point away{point.x - points[i - 1].x, point.y - points[i - 1].y};
            // Clamping keeps the nearest place on this piece of the line, which makes the ends
            // round. From (0, 0) to (10, 0), the point (12, 0) gives 1.2, cut to 1, and so a
            // distance of 2.
            const double share =
                std::clamp((away.x * way.x + away.y * way.y) / (way.x * way.x + way.y * way.y), 0.0, 1.0);
            distance = std::min(distance, std::hypot(away.x - way.x * share, away.y - way.y * share));
        }
        return distance - width / 2;
    };
}

Shape Shrunk(Shape shape, double by) {
    return [shape = std::move(shape), by](Point point) { return shape(point) + by; };
}

// Negative only between the edge and `width` inside it: with width 1, a distance of -0.5 stays
// -0.5, while 0 and -1 both give 0.
Shape Rim(Shape shape, double width) {
    return [shape = std::move(shape), width](Point point) { return std::abs(shape(point) + width / 2) - width / 2; };
}

Paint Gradient(double top, double bottom, std::vector<Stop> stops) {
    return [top, bottom, stops = std::move(stops)](Point point) {
        const double share = (point.y - top) / (bottom - top);
        // Stops must be sorted by share, with at least one. Of two at one share the later counts
        // from there on, so `next` lies strictly beyond `before` and the division below is never
        // by zero.
        const auto next = std::ranges::upper_bound(stops, share, {}, &Stop::share);
        if (next == stops.begin() || next == stops.end()) {
            return next == stops.begin() ? stops.front().color : stops.back().color;
        }
        const Stop& before = *std::prev(next);
        return Mix(before.color, next->color, (share - before.share) / (next->share - before.share));
    };
}

Canvas::Canvas(int width, int height, int scale)
    : width_(width * scale),
      height_(height * scale),
      scale_(scale),
      pixels_(static_cast<std::size_t>(width_) * height_, kBlack.Covering(0)) {}

void Canvas::Fill(const Shape& shape, const Paint& paint) {
    for (int y = 0; y < height_; ++y) {
        for (int x = 0; x < width_; ++x) {
            const Point middle{(x + 0.5) / scale_, (y + 0.5) / scale_};
            // In real pixels, an edge through the middle gives 0.5 and one half a pixel away gives
            // 0 or 1, so edges on pixel borders stay sharp.
            const double inside = std::min(0.5 - shape(middle) * scale_, 1.0);
            if (inside <= 0) {
                continue;
            }
            const Color color = paint(middle);
            Color& pixel = At(x, y);
            const double added = color.cover * inside;
            // The channels are not multiplied by the cover. Adding 0.5 over 0.5 covers 0.75, of
            // which the new colour has two thirds; on a clear pixel it has all, so the black
            // beneath does not show.
            if (const double cover = added + pixel.cover * (1 - added); cover > 0) {
                pixel = Mix(pixel, color, added / cover).Covering(cover);
            }
        }
    }
}

void Canvas::Fill(const Shape& shape, Color color) {
    Fill(shape, [color](Point) { return color; });
}

Canvas Canvas::Transposed() const {
    Canvas result(height_ / scale_, width_ / scale_, scale_);
    for (int y = 0; y < height_; ++y) {
        for (int x = 0; x < width_; ++x) {
            result.At(y, x) = At(x, y);
        }
    }
    return result;
}

// Overwrites cover as well, without blending. The other picture must fit in at this place, as its
// rows are not cut off.
void Canvas::Paste(const Canvas& other, int left, int top) {
    for (int y = 0; y < other.height_; ++y) {
        std::copy_n(&other.At(0, y), other.width_, &At(left * scale_, top * scale_ + y));
    }
}

namespace {

void AppendNumber(std::string& bytes, std::uint32_t number) {
    for (int shift = 24; shift >= 0; shift -= 8) {
        bytes += static_cast<char>(number >> shift);
    }
}

void AppendChunk(std::string& file, const std::string& kind, const std::string& data) {
    const std::string checked = kind + data;
    // The length counts the data alone, while the checksum takes in the kind too.
    AppendNumber(file, static_cast<std::uint32_t>(data.size()));
    file += checked;
    AppendNumber(
        file, static_cast<std::uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(checked.data()), checked.size())));
}

std::string Compressed(const std::string& data) {
    uLongf length = compressBound(data.size());
    std::string packed(length, '\0');
    if (compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<const Bytef*>(data.data()),
                 data.size()) != Z_OK) {
        throw std::runtime_error("cannot compress a picture");
    }
    packed.resize(length);
    return packed;
}

}  // namespace

std::vector<std::byte> Canvas::ToPng() const {
    constexpr char kUnfiltered = 0;
    std::string rows;
    for (int y = 0; y < height_; ++y) {
        rows += kUnfiltered;
        for (const Color& pixel : std::span(&At(0, y), static_cast<std::size_t>(width_))) {
            for (const double channel : {pixel.red, pixel.green, pixel.blue, pixel.cover * 255}) {
                rows += static_cast<char>(std::lround(channel));
            }
        }
    }
    constexpr char kEightBitsWithAlpha[] = {8, 6, 0, 0, 0};
    std::string header;
    AppendNumber(header, static_cast<std::uint32_t>(width_));
    AppendNumber(header, static_cast<std::uint32_t>(height_));
    // The length is given because the bytes contain zeros.
    header.append(kEightBitsWithAlpha, sizeof kEightBitsWithAlpha);

    std::string file = "\x89PNG\r\n\x1A\n";
    AppendChunk(file, "IHDR", header);
    AppendChunk(file, "IDAT", Compressed(rows));
    AppendChunk(file, "IEND", {});
    const auto bytes = std::as_bytes(std::span(file));
    return {bytes.begin(), bytes.end()};
}

}  // namespace stylegen
