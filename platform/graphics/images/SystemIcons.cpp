/*
 * Draws the icons of message boxes, programs, documents and folders from simple shapes instead of
 * loading pictures. MakeSystemIcon() looks the number up in a table, hands the entry's function an
 * IconPainter and returns what Finish() makes of it. Shapes are placed in hundredths of the icon,
 * so one drawing serves for every size. They cover one another in the order of the calls: the
 * ground comes first, the sign on it last.
 */
#include "platform/graphics/images/SystemIcons.h"

#include <algorithm>
#include <vector>

#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/graphics/raster/Raster.h"
#include "platform/graphics/raster/Shapes.h"

namespace graphics {
namespace {

/// Drawn this many times larger, then reduced, which makes smooth edges.
constexpr int kDetail = 4;

/// Shapes in units of a hundredth of the icon.
class IconPainter {
public:
    // For an icon of 32 pixels the shapes are drawn on 128 by 128.
    explicit IconPainter(int size) : large_(size * kDetail, size * kDetail, PixelKind::kAlpha) {}

    void Disc(double inset, COLORREF color) {
        const int margin = Pixels(inset);
        Paint(EllipseArea({margin, margin, large_.Width() - margin, large_.Height() - margin}), color);
    }
    void Dot(double x, double y, double radius, COLORREF color) {
        Paint(EllipseArea({Pixels(x - radius), Pixels(y - radius), Pixels(x + radius), Pixels(y + radius)}), color);
    }
    void Box(double left, double top, double right, double bottom, double corner, COLORREF color) {
        Paint(RoundRectArea({Pixels(left), Pixels(top), Pixels(right), Pixels(bottom)}, Pixels(corner), Pixels(corner)),
              color);
    }
    // `path` is a copy, so its points can be scaled in place. A closed line is stroked and then
    // filled with the same colour, which gives a solid shape with round corners that reaches half
    // of `width` beyond its points: the warning triangle has its base at 84 and a width of 12, so
    // it ends at 90.
    void Line(Path path, double width, COLORREF color, bool isClosed = false) {
        for (Point2& point : path) {
            point = {point.x * large_.Width() / 100, point.y * large_.Height() / 100};
        }
        Paint(
            StrokeArea(path, isClosed, width * large_.Width() / 100, PenCap::kRound, PenJoin::kRound, large_.Bounds()),
            color);
        if (isClosed) {
            Paint(AreaOf({path}, true, large_.Bounds()), color);
        }
    }
    // Each pixel of the icon becomes the mean of 4 by 4 drawn ones, so a shape's edge ends in
    // partly covered pixels.
    Surface Finish() const {
        return Stretch(large_, large_.Bounds(), large_.Width() / kDetail, large_.Height() / kDetail, true);
    }

private:
    // Rounds to the nearest pixel, for parts that are not negative: with an icon of 32, part 4 is
    // 5.12 and becomes 5.
    int Pixels(double part) const { return static_cast<int>(part * large_.Width() / 100 + 0.5); }
    void Paint(const Region& area, COLORREF color) { Fill(large_, Region(large_.Bounds()), area, {ToPixel(color)}); }

    Surface large_;
};

constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kBlue = RGB(0, 103, 192);
constexpr COLORREF kRed = RGB(200, 40, 40);
constexpr COLORREF kAmber = RGB(255, 193, 7);
constexpr COLORREF kDark = RGB(48, 40, 0);

void PaintStop(IconPainter& icon) {
    icon.Disc(4, kRed);
    icon.Line({{34, 34}, {66, 66}}, 9, kWhite);
    icon.Line({{66, 34}, {34, 66}}, 9, kWhite);
}

void PaintQuestion(IconPainter& icon) {
    icon.Disc(4, kBlue);
    Path hook{{36, 38}};
    AddBezier(hook, {36, 18}, {66, 18}, {65, 39});
    AddBezier(hook, {64, 50}, {50, 48}, {50, 61});
    icon.Line(hook, 9, kWhite);
    icon.Dot(50, 76, 5.5, kWhite);
}

void PaintWarning(IconPainter& icon) {
    icon.Line({{50, 14}, {90, 84}, {10, 84}}, 12, kAmber, true);
    icon.Line({{50, 36}, {50, 60}}, 9, kDark);
    icon.Dot(50, 75, 5.5, kDark);
}

void PaintInformation(IconPainter& icon) {
    icon.Disc(4, kBlue);
    icon.Dot(50, 27, 6, kWhite);
    icon.Line({{50, 45}, {50, 73}}, 10, kWhite);
}

void PaintApplication(IconPainter& icon) {
    icon.Box(6, 12, 94, 88, 10, RGB(96, 108, 120));
    icon.Box(10, 28, 90, 84, 4, kWhite);
    icon.Box(10, 16, 90, 28, 4, kBlue);
}

void PaintDocument(IconPainter& icon) {
    constexpr COLORREF kEdge = RGB(120, 130, 140);
    icon.Line({{22, 9}, {60, 9}, {80, 29}, {80, 91}, {22, 91}}, 7, kEdge, true);
    // The white leaves out the corner to the right of 57 and above 32. There the edge colour of
    // the first shape stays and looks like a fold.
    icon.Line({{26, 13}, {57, 13}, {57, 32}, {76, 32}, {76, 87}, {26, 87}}, 2, kWhite, true);
    for (const double y : {47.0, 60.0, 73.0}) {
        icon.Line({{35, y}, {67, y}}, 5, RGB(176, 186, 196));
    }
}

void PaintFolder(IconPainter& icon) {
    constexpr COLORREF kBack = RGB(222, 160, 30);
    icon.Box(6, 16, 46, 40, 12, kBack);
    icon.Box(6, 25, 94, 86, 12, kBack);
    // The front begins at 36 and the back at 25, so a strip of the back stays in sight.
    icon.Box(6, 36, 94, 86, 12, RGB(255, 208, 90));
}

struct Entry {
    int number;
    void (*paint)(IconPainter& icon);
};
constexpr Entry kIcons[] = {
    {kDocumentIcon, PaintDocument}, {kFolderIcon, PaintFolder}, {32512, PaintApplication}, {32513, PaintStop},
    {32514, PaintQuestion},         {32515, PaintWarning},      {32516, PaintInformation}};

}  // namespace

std::optional<Surface> MakeSystemIcon(int number, int size) {
    const Entry* found = std::find_if(std::begin(kIcons), std::end(kIcons),
                                      [number](const Entry& entry) { return entry.number == number; });
    if (found == std::end(kIcons) || size <= 0) {
        return std::nullopt;
    }
    IconPainter icon(size);
    found->paint(icon);
    return icon.Finish();
}

}  // namespace graphics
