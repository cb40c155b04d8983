#pragma once

// The arithmetic of a layout tree, on plain numbers and rectangles. A node is split into a first side (left or upper),
// a slider and a second side; an extent is a width or a height, whichever the slider moves along.

#include "platform/base/Geometry.h"

namespace docking {

/// The rectangle around both. Unlike a union's, it also holds one that has no width or no height.
CRect Around(const CRect& first, const CRect& second);

/// What the sides of a node have of it.
struct SideExtents {
    int first = 0;
    int second = 0;

    bool operator==(const SideExtents&) const = default;
};

/// A node as its windows stand.
struct MeasuredSplit {
    int extent = 0;
    SideExtents sides;
    int firstPercent = 50;  ///< as the sides remember their shares
    int secondPercent = 50;
};

/// A side that has just come, and lies over the other one, gets its remembered share. Where a program has given the
/// first side another size, the second one has what that leaves of `room`, the extent that the node is to have.
SideExtents PresentExtents(const MeasuredSplit& split, int sliderWidth, int room);
/// The first side's extent in a node of another extent: the same proportion, exactly. The sides keep their minimums
/// while there is room for both, and are never negative.
int ResizeSplit(SideExtents wanted, int extent, int sliderWidth, int firstMinimum = 0, int secondMinimum = 0);
/// The first side's share of the node.
int PercentOfSplit(SideExtents sides, int extent);

struct SplitRects {
    CRect first;
    CRect slider;
    CRect second;
};

/// The three fill the rectangle.
SplitRects DivideRect(const CRect& rect, bool isStacked, int first, int sliderWidth);

struct Beside {
    CRect kept;
    CRect slider;
    CRect inserted;
};

/// Something of that size comes in at one side of `target`, and gets half of it at most.
Beside InsertBeside(const CRect& target, CSize size, DWORD side, int sliderWidth);

/// The sides of a node in which one pane has that share, which counts the slider as the second side's.
SideExtents ExtentsOfShare(int extent, int percent, bool isFirst, int sliderWidth);

/// One side of a node after the slider's edge has moved by `offset`; it keeps its minimum.
CRect MoveInnerEdge(CRect side, bool isStacked, bool isFirst, int offset, CSize minimum);

/// How much of a stretch an extent can follow. The stretch moves its end, or else its start.
int AvailableStretch(int extent, int minimum, int request, bool movesEnd);

}  // namespace docking
