#include "uilib/foundation/MenuImages.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <tuple>
#include <vector>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"

namespace {

/// Signs are drawn in a square of this side, whatever the size on the screen.
constexpr int kSide = 9;

struct Corner {
    double x;
    double y;
};
using Polygon = std::vector<Corner>;

Polygon Bar(double left, double top, double right, double bottom) {
    return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
}

/// A line from one end to the other that is `width` wide from left to right.
Polygon Slash(Corner top, Corner bottom, double width) {
    return {top, {top.x + width, top.y}, {bottom.x + width, bottom.y}, bottom};
}

Polygon Chevron(double y) {
    return {{1.5, y}, {4.5, y + 3}, {7.5, y}, {7.5, y + 1.5}, {4.5, y + 4.5}, {1.5, y + 1.5}};
}

using Shape = std::vector<Polygon>;

template <class Function>
Shape Moved(Shape shape, Function move) {
    for (Polygon& polygon : shape) {
        std::ranges::transform(polygon, polygon.begin(), move);
    }
    return shape;
}

/// Left and right change places.
Shape Mirrored(Shape shape) {
    return Moved(std::move(shape), [](Corner corner) { return Corner{kSide - corner.x, corner.y}; });
}

/// What points down points to the right, and the other way round.
Shape Turned(Shape shape) {
    return Moved(std::move(shape), [](Corner corner) { return Corner{corner.y, corner.x}; });
}

/// A window with its caption.
Shape Window(double left, double top, double right, double bottom) {
    return {Bar(left, top, right, top + 2), Bar(left, top, left + 1, bottom), Bar(right - 1, top, right, bottom),
            Bar(left, bottom - 1, right, bottom)};
}

Shape Restore() {
    Shape shape = Window(0, 3, 6, 9);
    shape.insert(shape.end(), {Bar(2, 0, 8, 2), Bar(2, 0, 3, 3), Bar(7, 0, 8, 6), Bar(6, 5, 8, 6)});
    return shape;
}

const std::map<int, std::vector<Polygon>>& Shapes() {
    static const Shape last = {{{1, 0.5}, {1, 8.5}, {5.5, 4.5}}, Bar(6, 1, 8, 8)};
    static const Shape hollow = {{{2, 0}, {2, 9}, {6.5, 4.5}, {2, 0}, {3, 2.4}, {5.1, 4.5}, {3, 6.6}, {3, 2.4}}};
    static const Shape wide = {{{1, 0.5}, {1, 8.5}, {8, 4.5}}};
    static const Shape customize = {Bar(2, 2, 7, 3), {{1.5, 5}, {7.5, 5}, {4.5, 8}}};
    static const Shape more = {{{1, 2}, {1, 7}, {3.5, 4.5}}, {{5, 2}, {5, 7}, {7.5, 4.5}}};
    static const std::map<int, std::vector<Polygon>> shapes = {
        {CZavuMenuImages::kArrowDown, {{{1.5, 3}, {7.5, 3}, {4.5, 6}}}},
        {CZavuMenuImages::kArrowUp, {{{1.5, 6}, {7.5, 6}, {4.5, 3}}}},
        {CZavuMenuImages::kArrowRight, {{{3, 1.5}, {3, 7.5}, {6, 4.5}}}},
        {CZavuMenuImages::kArrowLeft, {{{6, 1.5}, {6, 7.5}, {3, 4.5}}}},
        {CZavuMenuImages::kLargeArrowDown, {{{0.5, 2.5}, {8.5, 2.5}, {4.5, 6.5}}}},
        {CZavuMenuImages::kLargeArrowUp, {{{0.5, 6.5}, {8.5, 6.5}, {4.5, 2.5}}}},
        {CZavuMenuImages::kLargeArrowRight, {{{2.5, 0.5}, {2.5, 8.5}, {6.5, 4.5}}}},
        {CZavuMenuImages::kLargeArrowLeft, {{{6.5, 0.5}, {6.5, 8.5}, {2.5, 4.5}}}},
        {CZavuMenuImages::kMarkerRight, {{{2, 0}, {2, 9}, {6.5, 4.5}}}},
        {CZavuMenuImages::kMarkerLeft, {{{7, 0}, {7, 9}, {2.5, 4.5}}}},
        {CZavuMenuImages::kCheck, {{{1, 3.5}, {3.5, 6}, {8, 1.5}, {8, 4}, {3.5, 8.5}, {1, 6}}}},
        {CZavuMenuImages::kClose, {Slash({1, 1}, {6, 8}, 2), Slash({6, 1}, {1, 8}, 2)}},
        {CZavuMenuImages::kShowAll, {Chevron(0), Chevron(4)}},
        {CZavuMenuImages::kRadio, {{{3.5, 2}, {5.5, 2}, {7, 3.5}, {7, 5.5}, {5.5, 7}, {3.5, 7}, {2, 5.5}, {2, 3.5}}}},
        {CZavuMenuImages::kPinned, {Bar(3, 0, 6, 5), Bar(1, 5, 8, 6), Bar(4, 6, 5, 9)}},
        {CZavuMenuImages::kUnpinned, {Bar(4, 3, 9, 6), Bar(3, 1, 4, 8), Bar(0, 4, 3, 5)}},
        {CZavuMenuImages::kMinimize, {Bar(1, 7, 7, 9)}},
        {CZavuMenuImages::kMaximize, Window(0, 0, 9, 9)},
        {CZavuMenuImages::kRestore, Restore()},
        {CZavuMenuImages::kSmallClose, {Slash({1.5, 2}, {6, 7}, 1.5), Slash({6, 2}, {1.5, 7}, 1.5)}},
        {CZavuMenuImages::kBoldClose, {Slash({0, 1}, {6, 8}, 3), Slash({6, 1}, {0, 8}, 3)}},
        {CZavuMenuImages::kMoreButtons, Turned({Chevron(0), Chevron(4)})},
        {CZavuMenuImages::kArrowLast, last},
        {CZavuMenuImages::kArrowFirst, Mirrored(last)},
        {CZavuMenuImages::kHollowArrowRight, hollow},
        {CZavuMenuImages::kHollowArrowLeft, Mirrored(hollow)},
        {CZavuMenuImages::kWideArrowRight, wide},
        {CZavuMenuImages::kWideArrowLeft, Mirrored(wide)},
        {CZavuMenuImages::kCustomizeDown, customize},
        {CZavuMenuImages::kCustomizeLeft, Mirrored(Turned(customize))},
        {CZavuMenuImages::kLargeCustomizeDown, {Bar(1, 1, 8, 3), {{0.5, 4}, {8.5, 4}, {4.5, 8}}}},
        {CZavuMenuImages::kSmallMoreRight, more},
        {CZavuMenuImages::kSmallMoreLeft, Mirrored(more)},
        {CZavuMenuImages::kSmallMoreDown, Turned(more)},
        {CZavuMenuImages::kHelp,
         {Bar(3, 0, 7, 1), Bar(2, 1, 4, 3), Bar(6, 1, 8, 4), Bar(5, 3, 7, 5), Bar(4, 4, 6, 6), Bar(4, 7, 6, 9)}},
        {CZavuMenuImages::kLaunch,
         {Bar(1, 1, 7, 2), Bar(1, 1, 2, 7), Slash({3, 3.5}, {6, 6.5}, 1.2), {{8, 4}, {8, 8}, {4, 8}}}},
        {CZavuMenuImages::kChevronUp, {{{0.5, 6}, {4.5, 2}, {8.5, 6}, {7.3, 7.2}, {4.5, 4.4}, {1.7, 7.2}}}},
        {CZavuMenuImages::kChevronDown, {{{0.5, 3}, {4.5, 7}, {8.5, 3}, {7.3, 1.8}, {4.5, 4.6}, {1.7, 1.8}}}},
    };
    return shapes;
}

bool IsInside(const Polygon& polygon, double x, double y) {
    bool isInside = false;
    for (std::size_t i = 0, last = polygon.size() - 1; i < polygon.size(); last = i++) {
        const Corner& from = polygon[last];
        const Corner& to = polygon[i];
        if ((from.y > y) != (to.y > y) && x < from.x + (y - from.y) / (to.y - from.y) * (to.x - from.x)) {
            isInside = !isInside;
        }
    }
    return isInside;
}

/// How much of a pixel the shape covers, from 0 to 1.
double Coverage(const std::vector<Polygon>& shape, int x, int y, CSize size) {
    constexpr int kSamples = 4;
    int hits = 0;
    for (int sample = 0; sample < kSamples * kSamples; ++sample) {
        const double placeX = (x + (sample % kSamples + 0.5) / kSamples) * kSide / size.cx;
        const double placeY = (y + (sample / kSamples + 0.5) / kSamples) * kSide / size.cy;
        for (const Polygon& polygon : shape) {
            if (IsInside(polygon, placeX, placeY)) {
                ++hits;
                break;
            }
        }
    }
    return static_cast<double>(hits) / (kSamples * kSamples);
}

/// The coverage of all pixels, row by row. Lists draw the same few signs many times. Null: there is no such sign.
const std::vector<double>* MaskOf(int glyph, CSize size) {
    static std::map<std::tuple<int, int, int>, std::vector<double>> masks;
    const auto shape = Shapes().find(glyph);
    if (shape == Shapes().end()) {
        return nullptr;
    }
    const auto [entry, isNew] = masks.try_emplace({glyph, size.cx, size.cy});
    if (isNew) {
        for (int y = 0; y < size.cy; ++y) {
            for (int x = 0; x < size.cx; ++x) {
                entry->second.push_back(Coverage(shape->second, x, y, size));
            }
        }
    }
    return &entry->second;
}

constexpr std::array kOwnColors = {RGB(0, 0, 0),       RGB(128, 128, 128), RGB(192, 192, 192),
                                   RGB(255, 255, 255), RGB(72, 72, 72),    RGB(0, 0, 0)};
/// What looks have chosen instead.
std::array<std::optional<COLORREF>, std::size(kOwnColors)> chosenColors;

bool IsSet(int colorSet) {
    return colorSet >= 0 && colorSet < std::ssize(kOwnColors);
}

COLORREF ColorOfSet(int colorSet) {
    colorSet = IsSet(colorSet) ? colorSet : CZavuMenuImages::kBlack;
    // The first set is for the usual ground, which may be black itself.
    const bool isInverted = colorSet == CZavuMenuImages::kBlack && GlobalData().bIsBlackHighContrast;
    return chosenColors[colorSet].value_or(isInverted ? GlobalData().clrBtnText : kOwnColors[colorSet]);
}

}  // namespace

CSize CZavuMenuImages::Size() {
    const int side = static_cast<int>(kSide * GlobalData().GetDPIScale() + 0.5);
    return {side, side};
}

BOOL CZavuMenuImages::Draw(CDC* dc, int glyph, CPoint topLeft, int colorSet, CSize size) {
    if (size.cx <= 0 || size.cy <= 0) {
        size = Size();
    }
    const std::vector<double>* mask = MaskOf(glyph, size);
    if (!mask) {
        return FALSE;
    }
    CZavuDrawManager(*dc).DrawMask(CRect(topLeft, size), ColorOfSet(colorSet),
                                   [&](int x, int y) { return (*mask)[y * size.cx + x]; });
    return TRUE;
}

BOOL CZavuMenuImages::DrawCentered(CDC* dc, int glyph, const CRect& rect, int colorSet, CSize size) {
    if (size.cx <= 0 || size.cy <= 0) {
        size = Size();
    }
    const CPoint topLeft(rect.left + (rect.Width() - size.cx) / 2, rect.top + (rect.Height() - size.cy) / 2);
    return Draw(dc, glyph, topLeft, colorSet, size);
}

int CZavuMenuImages::GetSetForBackground(COLORREF color, BOOL isBackground) {
    if (color == CLR_NONE) {
        return kBlack;
    }
    double hue = 0, saturation = 0, lightness = 0;
    CZavuDrawManager::RGBToHLS(color, &hue, &saturation, &lightness);
    const int black = GlobalData().bIsBlackHighContrast ? kSecondBlack : kBlack;
    return (isBackground ? lightness < 0.5 : lightness > 0.5) ? kWhite : black;
}

void CZavuMenuImages::CreateColorSet(int colorSet, COLORREF color) {
    if (IsSet(colorSet)) {
        chosenColors[colorSet] = color == CLR_NONE ? std::nullopt : std::optional(color);
    }
}
