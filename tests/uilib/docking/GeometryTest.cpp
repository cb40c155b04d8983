/*
 * Checks the calculations that divide a length between the two sides of a split and that place
 * bars along a row. Inputs and results are plain numbers and rectangles, so each case can be
 * worked out by hand. The slider between two sides takes its width from the total, and results are
 * whole pixels, which is where most of the odd numbers come from.
 */
#include <gtest/gtest.h>

#include "uilib/docking/DockTypes.h"
#include "uilib/docking/bars/RowLayout.h"
#include "uilib/docking/tree/SplitGeometry.h"

// The arithmetic of layouts, without a window.

using namespace docking;

namespace {

// Taken off before the sides share the rest: an extent of 400 leaves 396, which is 99 + 297.
constexpr int kSlider = 4;

// The first side keeps its part of what the slider leaves. With 99 of 396, an extent of 500 gives
// 496 / 4 = 124. An extent smaller than the slider gives 0, and two empty sides split evenly: 96 /
// 2 = 48.
TEST(DockingGeometry, ANodeKeepsItsProportion) {
    const struct {
        SideExtents wanted;
        int extent;
        int first;
    } cases[] = {
        {{99, 297}, 400, 99}, {{99, 297}, 500, 124}, {{99, 297}, 300, 74}, {{99, 297}, 3, 0},
        {{99, 297}, 0, 0},    {{0, 396}, 800, 0},    {{396, 0}, 800, 796}, {{0, 0}, 100, 48},  // nothing to go by
    };
    for (const auto& [wanted, extent, first] : cases) {
        EXPECT_EQ(ResizeSplit(wanted, extent, kSlider), first) << wanted.first << " in " << extent;
    }
    // The last two numbers are the least extents of the sides. In proportion the first would get
    // 74 here and is raised to 90. On the next line it would get 148, leaving 48 for the second,
    // which needs 60; so it gets 196 - 60 = 136.
    EXPECT_EQ(ResizeSplit({100, 296}, 300, kSlider, 90, 50), 90);
    EXPECT_EQ(ResizeSplit({300, 96}, 200, kSlider, 50, 60), 136);
    EXPECT_EQ(PercentOfSplit({100, 296}, 400), 25);
}

// Sides that fill the node exactly, 100 + 4 + 296 = 400, stay as they are. A side that was 0 or
// takes the whole node gets its share in percent, and if the sizes simply do not add up, the first
// keeps its own and the second gets the rest: 396 - 300 = 96.
TEST(DockingGeometry, ASideThatHasJustComeGetsItsShare) {
    const struct {
        MeasuredSplit node;
        SideExtents sides;
        // What is really there, which can differ from the node's own sum: a node of 105 in a room
        // of 400 gives the second side 396 - 100 = 296.
        int room = 400;
    } cases[] = {
        {{400, {100, 296}, 30, 30}, {100, 296}},
        {{400, {100, 296}, 30, 30}, {100, 296}, 500},
        {{400, {400, 0}, 100, 30}, {280, 116}},
        {{400, {400, 400}, 100, 100}, {200, 196}},
        {{400, {0, 400}, 30, 100}, {120, 276}},
        // A program has given the first one its size, or both.
        {{400, {300, 200}, 30, 30}, {300, 96}},
        {{400, {60, 200}, 30, 30}, {60, 336}},
        {{105, {100, 30}, 30, 30}, {100, 296}},
    };
    for (const auto& [node, sides, room] : cases) {
        const SideExtents present = PresentExtents(node, kSlider, room);
        EXPECT_EQ(present.first, sides.first) << node.sides.first << ' ' << node.sides.second;
        EXPECT_EQ(present.second, sides.second) << node.sides.first << ' ' << node.sides.second;
    }
}

TEST(DockingGeometry, APaneComesInGoesAndComesBack) {
    for (const DWORD side : {CBRS_ALIGN_LEFT, CBRS_ALIGN_RIGHT}) {
        // A pane that wants 500 of 300 pixels gets half, 150, and the slider comes out of the
        // other half: 150 - 4 = 146.
        const Beside rects = InsertBeside(CRect(10, 0, 310, 80), CSize(500, 500), side, kSlider);
        EXPECT_EQ(rects.inserted.Size(), CSize(150, 80));
        EXPECT_EQ(rects.kept.Size(), CSize(146, 80));
        EXPECT_EQ(rects.slider.Size(), CSize(kSlider, 80));
        EXPECT_EQ(rects.inserted | rects.kept, CRect(10, 0, 310, 80));
    }
    // A wish that fits is granted: 60 for the new pane, 4 for the slider, so the old one begins at
    // 64.
    EXPECT_EQ(InsertBeside(CRect(0, 0, 80, 300), CSize(9, 60), CBRS_ALIGN_TOP, kSlider).kept, CRect(0, 64, 80, 300));

    // 30 percent of 400 is 120. For the second side the slider is taken from that, leaving 116. A
    // share of 100 would leave nothing for the other side and counts as half.
    EXPECT_EQ(ExtentsOfShare(400, 30, true, kSlider).first, 120);
    EXPECT_EQ(ExtentsOfShare(400, 30, false, kSlider).second, 116);
    EXPECT_EQ(ExtentsOfShare(400, 100, true, kSlider).first, 200);

    // Moving the right edge from 40 by -30 would leave 10, but the least width of 20 stops it. On
    // the next line the left edge moves outwards, from 44 to 14, and no limit applies.
    EXPECT_EQ(MoveInnerEdge(CRect(0, 0, 40, 9), false, true, -30, CSize(20, 0)), CRect(0, 0, 20, 9));
    EXPECT_EQ(MoveInnerEdge(CRect(44, 0, 90, 9), false, false, -30, CSize(20, 0)), CRect(14, 0, 90, 9));
    // A bar of 100 that needs 60 can give 40 at most, so -50 becomes -40; -30 and growth by 50
    // pass unchanged.
    EXPECT_EQ(AvailableStretch(100, 60, -50, true), -40);
    EXPECT_EQ(AvailableStretch(100, 60, -30, true), -30);
    EXPECT_EQ(AvailableStretch(100, 60, 50, true), 50);
}

// In the order of the layout, which changes when bars swap places, and not by bar index.
std::vector<int> StartsOf(const CZavuRowLayout& layout) {
    std::vector<int> starts;
    for (const CZavuRowLayout::Span& span : layout.GetSpans()) {
        starts.push_back(span.start);
    }
    return starts;
}

TEST(DockingGeometry, BarsOfARowMakeRoomForOneAnother) {
    using Starts = std::vector<int>;
    // The preferred start and length repeat the actual ones, so such a bar begins where it wants
    // to be.
    const auto bar = [](int start, int index, int length = 100, int least = 40) {
        return CZavuRowLayout::Span{start, length, least, 100, start, length, index};
    };
    CZavuRowLayout overlapping({bar(0, 0), bar(60, 1), bar(300, 2)}, 500);
    // Bar 0 ends at 100, so bar 1 is pushed from 60 to 100. Bar 2 at 300 is not reached and stays.
    overlapping.Resolve(1);
    EXPECT_EQ(StartsOf(overlapping), (Starts{0, 100, 300}));

    CZavuRowLayout beyond({bar(0, 0), bar(250, 1), bar(460, 2)}, 500);
    // The last bar would end at 560 in a row of 500 and is moved back to 400; the one before it
    // ends at 350 and is not touched.
    beyond.Resolve();
    EXPECT_EQ(StartsOf(beyond), (Starts{0, 250, 400}));

    // The last one gives its length first.
    CZavuRowLayout crowded({bar(0, 0), bar(100, 1), bar(200, 2)}, 220);
    // 300 pixels of bars in 220: the last shrinks to its least 40, and the middle one gives the
    // missing 20 and becomes 80 long.
    crowded.Resolve();
    EXPECT_EQ(StartsOf(crowded), (Starts{0, 100, 180}));
    EXPECT_EQ(crowded.GetFreeLength(), 0);

    // A dragged bar pushes its neighbour, and changes places with it once it has passed the neighbour's preferred
    // place.
    CZavuRowLayout dragged({bar(0, 0), bar(110, 1)}, 500);
    EXPECT_TRUE(dragged.Drag(0, 15, false));
    EXPECT_EQ(StartsOf(dragged), (Starts{15, 115}));
    // Bar 1 stands at 220 but prefers 110. Dragged to 130, bar 0 has passed that place, so bar 1
    // goes in front of it, as near to 110 as it can without overlapping: 130 - 100 = 30.
    CZavuRowLayout passed({bar(120, 0), {220, 100, 40, 100, 110, 100, 1}}, 500);
    EXPECT_TRUE(passed.Drag(0, 10, true));
    EXPECT_EQ(passed.GetSpans()[0].bar, 1);
    EXPECT_EQ(StartsOf(passed), (Starts{30, 130}));
    // Two bars of 100 fill the row of 200, so there is nowhere to go and the drag reports false.
    CZavuRowLayout full({bar(0, 0), bar(100, 1)}, 200);
    EXPECT_FALSE(full.Drag(0, 10, false));
}

}  // namespace
