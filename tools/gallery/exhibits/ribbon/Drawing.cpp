/*
 * Paints the shapes of a drawing with smooth edges, and finds, selects, adds and removes them and
 * turns them into text and back. To paint a shape, OutlineOf gives its corners, Inset moves them
 * in by the width of the border, and Cover works out how much of each pixel lies within; the
 * results serve as masks for the outline and the fill, and the label comes on top. The order of
 * the shapes is their stacking order: Draw goes from first to last, and At searches from the last.
 */
#include "tools/gallery/exhibits/ribbon/Drawing.h"

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <numbers>
#include <sstream>

#include "platform/base/text/HostText.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"

namespace gallery {

namespace {

struct Point {
    double x;
    double y;
};
using Outline = std::vector<Point>;

constexpr char kMark[] = "sketch";  ///< at the start of a drawing as text

void AddArc(Outline& outline, Point center, double radiusX, double radiusY, double from, double to) {
    constexpr int kSteps = 16;
    // Both ends are included, which makes 17 points. Angles are in degrees and, as y grows
    // downwards, run clockwise from the right.
    for (int step = 0; step <= kSteps; ++step) {
        const double angle = (from + (to - from) * step / kSteps) * std::numbers::pi / 180;
        outline.push_back({center.x + radiusX * std::cos(angle), center.y + radiusY * std::sin(angle)});
    }
}

/// Clockwise, in a rectangle from 0, 0 to `width`, `height`.
Outline OutlineOf(Shape::Form form, double width, double height) {
    // For forms given as fractions of the width and height, from 0 to 1.
    const auto scaled = [&](Outline outline) {
        for (Point& point : outline) {
            point = {point.x * width, point.y * height};
        }
        return outline;
    };
    switch (form) {
        case Shape::Form::Rectangle:
            return scaled({{0, 0}, {1, 0}, {1, 1}, {0, 1}});
        case Shape::Form::Triangle:
            return scaled({{0.5, 0}, {1, 1}, {0, 1}});
        case Shape::Form::Diamond:
            return scaled({{0.5, 0}, {1, 0.5}, {0.5, 1}, {0, 0.5}});
        case Shape::Form::Hexagon:
            return scaled({{0.22, 0}, {0.78, 0}, {1, 0.5}, {0.78, 1}, {0.22, 1}, {0, 0.5}});
        case Shape::Form::Arrow:
            return scaled({{0, 0.28}, {0.6, 0.28}, {0.6, 0}, {1, 0.5}, {0.6, 1}, {0.6, 0.72}, {0, 0.72}});
        case Shape::Form::Speech:
            return scaled({{0, 0}, {1, 0}, {1, 0.76}, {0.42, 0.76}, {0.2, 1}, {0.22, 0.76}, {0, 0.76}});
        case Shape::Form::Star: {
            Outline star;
            for (int corner = 0; corner < 10; ++corner) {
                // Ten corners 36 degrees apart, in turn on the outer and the inner radius; the
                // first is at -90 degrees, which is the top, at 0.5, 0.
                const double radius = corner % 2 == 0 ? 0.5 : 0.21;
                const double angle = (corner * 36 - 90) * std::numbers::pi / 180;
                star.push_back({0.5 + radius * std::cos(angle), 0.5 + radius * std::sin(angle)});
            }
            return scaled(star);
        }
        case Shape::Form::Ellipse: {
            Outline ellipse;
            for (int quarter = 0; quarter < 4; ++quarter) {
                // Each quarter stops at 84 degrees, one step short of the next one's start. Ending
                // at 90 would repeat that point, and an edge without length has no direction for
                // Inset to use.
                AddArc(ellipse, {width / 2, height / 2}, width / 2, height / 2, quarter * 90, quarter * 90 + 84);
            }
            return ellipse;
        }
        case Shape::Form::Rounded:
            break;
    }
    // Rounded corners take 18 percent of the shorter side, so a shape of 240 by 140 has a radius
    // of 25.2. The straight sides are the edges between the end of one arc and the start of the
    // next.
    const double radius = std::min(width, height) * 0.18;
    Outline rounded;
    AddArc(rounded, {width - radius, radius}, radius, radius, -90, 0);
    AddArc(rounded, {width - radius, height - radius}, radius, radius, 0, 90);
    AddArc(rounded, {radius, height - radius}, radius, radius, 90, 180);
    AddArc(rounded, {radius, radius}, radius, radius, 180, 270);
    return rounded;
}

/// How much of each pixel of a rectangle an outline covers.
class Cover {
public:
    // The size must be positive. Each row of pixels is cut by four lines; along each line the
    // outline is filled between the first and second crossing, the third and fourth, and so on.
    Cover(CSize size, const Outline& outline) : m_width(size.cx), m_cover(static_cast<std::size_t>(size.cx) * size.cy) {
        constexpr int kLines = 4;  // in each row of pixels
        std::vector<double> crossings;
        for (int line = 0; line < size.cy * kLines; ++line) {
            const double y = (line + 0.5) / kLines;
            crossings.clear();
            for (std::size_t corner = 0; corner < outline.size(); ++corner) {
                const Point& from = outline[corner];
                const Point& to = outline[(corner + 1) % outline.size()];
                // Only one end counts if it lies on the line, so an outline passing through a
                // corner there is crossed once, not twice, and the crossings stay even in number.
                // Level edges never pass this test, which keeps the division below from dividing
                // by zero.
                if ((from.y <= y) != (to.y <= y)) {
                    crossings.push_back(from.x + (y - from.y) * (to.x - from.x) / (to.y - from.y));
                }
            }
            std::ranges::sort(crossings);
            for (std::size_t pair = 0; pair + 1 < crossings.size(); pair += 2) {
                FillLine(line / kLines, crossings[pair], crossings[pair + 1], 1.0 / kLines);
            }
        }
    }

    double At(int x, int y) const { return m_cover[static_cast<std::size_t>(y) * m_width + x]; }

private:
    void FillLine(int row, double from, double to, double weight) {
        from = std::max(from, 0.0);
        to = std::min(to, static_cast<double>(m_width));
        // The first and last pixels get just the part that is covered: from 2.25 to 4.5 with a
        // weight of 0.25, pixel 2 gets 0.1875, pixel 3 gets 0.25 and pixel 4 gets 0.125.
        for (int x = static_cast<int>(from); x < to; ++x) {
            m_cover[static_cast<std::size_t>(row) * m_width + x] +=
                static_cast<float>(weight * (std::min(to, x + 1.0) - std::max(from, static_cast<double>(x))));
        }
    }

    int m_width;
    // Row by row, from 0 to about 1; rounding can take a sum slightly past the end, so Shape::Draw
    // limits what it reads.
    std::vector<float> m_cover;
};

/// All edges moved inwards by that much.
Outline Inset(const Outline& outline, double border) {
    // Gives the direction at right angles to an edge, one unit long. It points inwards only
    // because outlines run clockwise: the top edge, going right, gives 0, 1, which is down.
    const auto inwards = [&](std::size_t from) {
        const Point& start = outline[from % outline.size()];
        const Point& end = outline[(from + 1) % outline.size()];
        // Keeps the division defined if two corners coincide.
        const double length = std::max(std::hypot(end.x - start.x, end.y - start.y), 1e-6);
        return Point{(start.y - end.y) / length, (end.x - start.x) / length};
    };
    Outline inset;
    for (std::size_t corner = 0; corner < outline.size(); ++corner) {
        // The size is added so that the index does not fall below zero at the first corner.
        const Point before = inwards(corner + outline.size() - 1);
        const Point after = inwards(corner);
        // Moves the corner so that both of its edges shift by the border: at a right angle the
        // divisor is 1, and a border of 3 moves it by 3 in x and in y. At very sharp corners the
        // divisor nears 0; its lower limit stops them from shooting far away.
        const double move = border / std::max(1 + before.x * after.x + before.y * after.y, 0.1);
        inset.push_back(
            {outline[corner].x + (before.x + after.x) * move, outline[corner].y + (before.y + after.y) * move});
    }
    return inset;
}

}  // namespace

void Shape::Draw(CDC& dc, const CRect& target, double zoom) const {
    const CSize size = target.Size();
    // Cover needs a size above zero, and its work is spared for shapes out of view.
    if (size.cx <= 0 || size.cy <= 0 || !dc.RectVisible(target)) {
        return;
    }
    const bool hasOutline = style.outline != CLR_NONE && style.outlineWidth > 0;
    const Outline edge = OutlineOf(form, size.cx, size.cy);
    // At most a quarter of the shorter side, so that some inside remains: a shape of 40 by 20 gets
    // no more than 5, whatever the zoom.
    const double border = std::min<double>(style.outlineWidth * zoom, std::min(size.cx, size.cy) / 4.0);
    const Cover whole(size, edge);
    const Cover inside(size, hasOutline ? Inset(edge, border) : edge);
    const bool isHollow = style.fill == CLR_NONE;
    CZavuDrawManager draw(dc);
    // With a fill, the outline's colour covers the whole shape and the fill is painted over it, so
    // no background shows through where they meet. A hollow shape has nothing to cover the middle,
    // so the inside is taken away and only the ring is painted.
    if (hasOutline) {
        draw.DrawMask(target, style.outline, [&](int x, int y) {
            return std::clamp(whole.At(x, y) - (isHollow ? inside.At(x, y) : 0), 0.0, 1.0);
        });
    }
    if (!isHollow) {
        draw.DrawMask(target, style.fill, [&](int x, int y) { return std::min(inside.At(x, y), 1.0); });
    }
    DrawLabel(dc, target, zoom);
}

void Shape::DrawLabel(CDC& dc, CRect target, double zoom) const {
    if (text.IsEmpty()) {
        return;
    }
    LOGFONT font{};
    GlobalData().fontRegular.GetLogFont(&font);
    // A negative height asks for the height of the characters, not of the line. It must not become
    // 0, which would mean a default size. A size of 15 at a zoom of 1.5 gives 23.
    font.lfHeight = -std::max(static_cast<int>(textSize * zoom + 0.5), 1);
    font.lfWeight = isBold ? FW_BOLD : FW_NORMAL;
    font.lfItalic = isItalic;
    font.lfUnderline = isUnderlined;
    CFont scaled;
    scaled.CreateFontIndirect(&font);
    // Declared after the font and so destroyed before it: a font must not be deleted while it is
    // selected into a context.
    const CZavuSavedDC saved(&dc);
    dc.SelectObject(&scaled);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(style.text);
    target.DeflateRect(static_cast<int>(8 * zoom), static_cast<int>(4 * zoom));
    if (form == Form::Speech) {
        // The bubble ends at 0.76 of the height; below it is only the tail, which the label should
        // leave free.
        target.bottom -= target.Height() / 5;
    }
    constexpr WCHAR kFirstHebrew = 0x0590;
    constexpr WCHAR kLastArabic = 0x06FF;
    // The first character decides for the whole label, so one that starts with a digit reads from
    // left to right.
    const bool isRightToLeft = text[0] >= kFirstHebrew && text[0] <= kLastArabic;
    const UINT format = DT_WORDBREAK | DT_NOPREFIX | (isRightToLeft ? DT_RTLREADING : 0) |
                        (align == Align::Left     ? DT_LEFT
                         : align == Align::Center ? DT_CENTER
                                                  : DT_RIGHT);
    CRect needed = target;
    // Only measures the height of the wrapped text. Text 40 high in a space of 100 then starts 30
    // lower; text that is too high starts at the top and loses its end, not its beginning.
    dc.DrawText(text, &needed, format | DT_CALCRECT);
    target.top += std::max(target.Height() - needed.Height(), 0) / 2;
    dc.DrawText(text, &target, format);
}

void Shape::KeepInBounds() {
    const auto fit = [](LONG& from, LONG& to, int length) {
        // The size is settled first, then the position, so a shape that sticks out is moved, not
        // cut: on a length of 800, 780 to 840 becomes 740 to 800. Edges in the wrong order give
        // the smallest size.
        const LONG size = std::clamp(to - from, LONG{kSmallest}, LONG{length});
        from = std::clamp(from, LONG{0}, length - size);
        to = from + size;
    };
    fit(place.left, place.right, Drawing::kPage.cx);
    fit(place.top, place.bottom, Drawing::kPage.cy);
    style.outlineWidth = std::clamp(style.outlineWidth, 0, kMostOutlineWidth);
    textSize = std::clamp(textSize, 1, kMostTextSize);
}

Drawing Drawing::Sample() {
    constexpr COLORREF kNone = CLR_NONE;
    constexpr COLORREF kWhite = RGB(255, 255, 255);
    constexpr COLORREF kInk = RGB(64, 78, 96);
    constexpr COLORREF kBlue = RGB(42, 123, 208);
    constexpr COLORREF kGreen = RGB(60, 159, 104);
    constexpr COLORREF kGold = RGB(239, 162, 47);
    constexpr COLORREF kRed = RGB(212, 80, 74);
    constexpr COLORREF kSky = RGB(207, 228, 248);
    constexpr COLORREF kSand = RGB(253, 238, 205);
    using enum Shape::Form;

    Drawing sample;
    const auto add = [&](Shape::Form form, CRect place, ShapeStyle style, LPCTSTR text, int size, bool bold = false) {
        Shape shape;
        shape.form = form;
        shape.place = place;
        shape.style = style;
        shape.text = text;
        shape.textSize = size;
        shape.isBold = bold;
        sample.shapes.push_back(shape);
    };
    // Without fill and outline only the text shows.
    add(Rectangle, {40, 28, 720, 84}, {kNone, kNone, 2, kInk}, u"Summer fair by the harbour", 34, true);
    add(Rectangle, {40, 88, 720, 116}, {kNone, kNone, 2, RGB(120, 134, 152)},
        u"Saturday, ten to six. All proceeds go to the lighthouse.", 15);
    add(Rounded, {60, 150, 300, 290}, {kBlue, kNone, 2, kWhite}, u"Stage: three bands and a choir", 18, true);
    add(Arrow, {312, 190, 392, 250}, {kSky, kNone, 2, kInk}, u"", 14);
    add(Hexagon, {404, 146, 584, 294}, {kGreen, kNone, 2, kWhite}, u"Workshops", 18, true);
    add(Star, {596, 136, 716, 256}, {kGold, kNone, 2, kWhite}, u"", 14);
    add(Speech, {596, 268, 716, 346}, {kWhite, kRed, 2, kRed}, u"First prize: a day at sea", 13);
    add(Ellipse, {60, 318, 250, 438}, {kSand, kGold, 3, kInk}, u"Food and drinks", 17);
    add(Diamond, {276, 318, 396, 438}, {kRed, kNone, 2, kWhite}, u"First aid", 13, true);
    add(Rounded, {420, 366, 716, 436}, {kSky, kBlue, 2, kInk}, u"Rain? Then we meet in the boat house.", 15);
    return sample;
}

void Drawing::Draw(CDC& dc, CPoint origin, double zoom) const {
    // The page is the same for all readers. In a mirrored context its left edge stands where the last column would.
    const CZavuSavedDC saved(&dc);
    if (CZavuDrawManager::IsMirrored(dc)) {
        origin.x += static_cast<int>(std::lround(kPage.cx * zoom)) - 1;
        // Changing the layout changes what logical coordinates mean, so the origin goes through
        // device coordinates to stay at the same pixel.
        dc.LPtoDP(&origin);
        dc.SetLayout(0);
        dc.DPtoLP(&origin);
    }
    // Corners are rounded, not sizes, so shapes that share an edge on the page still meet at any
    // zoom.
    const auto scaled = [&](CPoint point) {
        return origin +
               CSize(static_cast<int>(std::lround(point.x * zoom)), static_cast<int>(std::lround(point.y * zoom)));
    };
    dc.FillSolidRect(CRect(origin, scaled({kPage.cx, kPage.cy})), page);
    for (const Shape& shape : shapes) {
        shape.Draw(dc, CRect(scaled(shape.place.TopLeft()), scaled(shape.place.BottomRight())), zoom);
    }
}

std::vector<Shape*> Drawing::Selected() {
    // The pointers lead into the vector and hold only until shapes are added or removed.
    std::vector<Shape*> selected;
    for (Shape& shape : shapes) {
        if (shape.isSelected) {
            selected.push_back(&shape);
        }
    }
    return selected;
}

int Drawing::CountSelected() const {
    return static_cast<int>(std::ranges::count_if(shapes, &Shape::isSelected));
}

void Drawing::Select(bool selected) {
    for (Shape& shape : shapes) {
        shape.isSelected = selected;
    }
}

Shape* Drawing::At(CPoint point) {
    // From the last shape back, so the topmost one is found. The whole rectangle counts, even
    // where the form leaves it empty, but not its right and bottom edges.
    const auto found = std::ranges::find_if(shapes.rbegin(), shapes.rend(),
                                            [&](const Shape& shape) { return shape.place.PtInRect(point); });
    return found == shapes.rend() ? nullptr : &*found;
}

Shape& Drawing::Add(Shape shape) {
    // The new shape ends up on top and is the only one selected. The reference returned holds
    // until the vector changes again.
    Select(false);
    shape.isSelected = true;
    return shapes.emplace_back(std::move(shape));
}

void Drawing::RemoveSelected() {
    std::erase_if(shapes, [](const Shape& shape) { return shape.isSelected; });
}

std::string Drawing::ToText(bool onlySelected) const {
    std::ostringstream text;
    text << kMark << ' ' << page;
    for (const Shape& shape : shapes) {
        if (!onlySelected || shape.isSelected) {
            const CRect& place = shape.place;
            // One bit each for bold, italic and underlined: bold and underlined together give 5.
            const int font = shape.isBold | shape.isItalic << 1 | shape.isUnderlined << 2;
            // One line for each shape, in the order that FromText reads; a new field has to be
            // added to both. The label is quoted, as it may contain spaces, quotes or line breaks.
            // The selection is not written.
            text << '\n'
                 << static_cast<int>(shape.form) << ' ' << place.left << ' ' << place.top << ' ' << place.right << ' '
                 << place.bottom << ' ' << shape.style.fill << ' ' << shape.style.outline << ' '
                 << shape.style.outlineWidth << ' ' << shape.style.text << ' ' << shape.textSize << ' ' << font << ' '
                 << static_cast<int>(shape.align) << ' ' << std::quoted(ToUtf8(shape.text));
        }
    }
    return text.str();
}

bool Drawing::FromText(std::string_view source, Drawing& drawing) {
    std::istringstream text{std::string(source)};
    std::string mark;
    Drawing read;
    if (!(text >> mark >> read.page) || mark != kMark) {
        return false;
    }
    int form = 0;
    while (text >> form) {
        Shape shape;
        CRect& place = shape.place;
        int font = 0;
        int align = 0;
        std::string label;
        text >> place.left >> place.top >> place.right >> place.bottom >> shape.style.fill >> shape.style.outline >>
            shape.style.outlineWidth >> shape.style.text >> shape.textSize >> font >> align >> std::quoted(label);
        // The stream has failed if a field is missing or is no number. Form and align must be
        // checked before they are cast to their enums.
        if (!text || form < 0 || form >= Shape::kForms || align < 0 || align > 2) {
            return false;
        }
        shape.form = static_cast<Shape::Form>(form);
        shape.align = static_cast<Shape::Align>(align);
        shape.isBold = font & 1;
        shape.isItalic = font & 2;
        shape.isUnderlined = font & 4;
        shape.text = FromUtf8(label);
        // The numbers can be anything the text says; this brings place, outline width and text
        // size into their ranges.
        shape.KeepInBounds();
        read.shapes.push_back(std::move(shape));
    }
    drawing = std::move(read);
    return text.eof();
}

}  // namespace gallery
