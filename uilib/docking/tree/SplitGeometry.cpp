#include "uilib/docking/tree/SplitGeometry.h"

#include <optional>

#include "uilib/docking/Places.h"

namespace docking {

namespace {

constexpr int kHalf = 50;

int UsefulPercent(int percent) {
    return percent <= 0 || percent >= 100 ? kHalf : percent;
}

/// Where one side fills the node and the other lies over it, makes `first` the share that the other one remembers, and
/// answers the first side's percent.
std::optional<int> Untangle(MeasuredSplit& split) {
    if (split.first == split.extent) {
        const int percent = UsefulPercent(split.secondPercent);
        split.first = split.extent - split.extent * percent / 100;
        return 100 - percent;
    }
    if (split.second == split.extent) {
        const int percent = UsefulPercent(split.firstPercent);
        split.first = split.extent * percent / 100;
        return percent;
    }
    return split.isStacked ? std::optional(kHalf) : std::nullopt;
}

double ShareOfFirst(const MeasuredSplit& split) {
    return split.extent > 0 ? std::clamp(100.0 * split.first / split.extent, 0.0, 100.0) : kHalf;
}

}  // namespace

CRect Around(const CRect& first, const CRect& second) {
    return {std::min(first.left, second.left), std::min(first.top, second.top), std::max(first.right, second.right),
            std::max(first.bottom, second.bottom)};
}

Split ResizeSplit(MeasuredSplit split, int extent, int sliderWidth, int firstMinimum, int secondMinimum) {
    const bool isTangled = split.extent < split.first + split.second || split.hasEmptySide;
    const std::optional<int> remembered = isTangled ? Untangle(split) : std::nullopt;
    double share = ShareOfFirst(split);
    share = share == 0 || share == 100 ? kHalf : share;

    // A growing node favours its smaller side; a shrinking one takes from each by its share.
    const int growth = extent - split.extent;
    int first = split.first + static_cast<int>(growth * (growth > 0 ? 100 - share : share) / 100);
    const int room = std::max(extent - sliderWidth, 0);
    first = std::clamp(std::max(std::min(first, room - secondMinimum), firstMinimum), 0, room);
    return {first, growth == 0 && remembered ? *remembered : static_cast<int>(share)};
}

int PercentOfSplit(MeasuredSplit split) {
    const std::optional<int> remembered = split.extent < split.first + split.second ? Untangle(split) : std::nullopt;
    return remembered.value_or(static_cast<int>(ShareOfFirst(split)));
}

SplitRects DivideRect(const CRect& rect, bool isStacked, int first, int sliderWidth) {
    const DWORD side = isStacked ? CBRS_ALIGN_TOP : CBRS_ALIGN_LEFT;
    const CRect rest = WithoutStrip(rect, side, first);
    return {StripAt(rect, side, first), StripAt(rest, side, std::min(sliderWidth, ThicknessAt(rest, side))),
            WithoutStrip(rest, side, sliderWidth)};
}

Beside InsertBeside(const CRect& target, CSize size, DWORD side, int sliderWidth) {
    const int thickness = std::min(ThicknessAt(target, side) / 2, ThicknessAt(CRect(CPoint(), size), side));
    const CRect rest = WithoutStrip(target, side, thickness);
    return {WithoutStrip(rest, side, sliderWidth), StripAt(rest, side, sliderWidth), StripAt(target, side, thickness)};
}

int ReturningExtent(int extent, int percent, bool isFirst, int sliderWidth) {
    percent = UsefulPercent(percent);
    return std::max(isFirst ? extent * percent / 100 : extent - (100 - percent) * extent / 100 - sliderWidth, 0);
}

CRect MoveInnerEdge(CRect side, bool isStacked, bool isFirst, int offset, CSize minimum) {
    const DWORD start = isStacked ? CBRS_ALIGN_TOP : CBRS_ALIGN_LEFT;
    const int extent = ThicknessAt(side, start) + (isFirst ? offset : -offset);
    return StripAt(side, isFirst ? start : OppositeSide(start),
                   std::max<int>(extent, isStacked ? minimum.cy : minimum.cx));
}

int AvailableStretch(int extent, int minimum, int request, bool movesEnd) {
    if (extent + (movesEnd ? request : -request) >= minimum) {
        return request;
    }
    return (request < 0 ? -1 : 1) * std::max(extent - minimum, 0);
}

}  // namespace docking
