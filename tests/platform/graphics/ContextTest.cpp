/*
 * Checks what a drawing context remembers: clip, origins, colours, selected objects and saved
 * states. The tests share the dc and the surface of the Canvas fixture and mostly go the same way:
 * change the state, paint far more than the surface holds, and read from the number of coloured
 * pixels what came through. Return values and handle types tell when an object or a context has
 * ceased to exist.
 */
#include "tests/platform/graphics/Canvas.h"

namespace {

HBRUSH Black() {
    return static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH));
}

class ContextTest : public Canvas {
protected:
    // The rectangle reaches far past the surface on all sides, so the small origin shifts used
    // here leave no pixel uncovered and the clip alone decides what turns black.
    void FillAll() {
        const RECT all{-100, -100, 100, 100};
        FillRect(dc, &all, Black());
    }
};

TEST_F(ContextTest, RemovingTheProgramsClipLeavesThePaintRegion) {
    // The origin {2, 1} moves the program's clip from (1, 1) to (3, 2) on the surface. Cut with
    // the paint region, it leaves columns 3 to 5 and rows 2 to 3, hence 3 * 2 below.
    graphics::SetContextTarget(dc, {surface, {2, 1}, 8, graphics::Region(RECT{2, 1, 6, 4})});
    const HRGN region = CreateRectRgn(1, 1, 20, 20);
    EXPECT_EQ(SelectClipRgn(dc, region), SIMPLEREGION);
    FillAll();
    EXPECT_EQ(CountOf(0xFF000000), 3 * 2);
    EXPECT_EQ(GetPixel(dc, 1, 1), RGB(0, 0, 0)) << "positions count from the window's corner";

    EXPECT_EQ(SelectClipRgn(dc, nullptr), SIMPLEREGION);
    FillAll();
    // The six pixels painted before lie within the paint region, so the count is its whole area,
    // not a sum.
    EXPECT_EQ(CountOf(0xFF000000), 4 * 3);
    DeleteObject(region);
}

TEST_F(ContextTest, ClipRegionsCombine) {
    EXPECT_EQ(IntersectClipRect(dc, 0, 0, 6, 6), SIMPLEREGION);
    EXPECT_EQ(ExcludeClipRect(dc, 2, 2, 4, 4), COMPLEXREGION);
    FillAll();
    EXPECT_EQ(CountOf(0xFF000000), 36 - 4);
    RECT box{};
    EXPECT_EQ(GetClipBox(dc, &box), COMPLEXREGION);
    // The hole lies inside the square, so the box round the clip still ends at 6.
    EXPECT_EQ(box.right, 6);
    // GetClipRgn fills a region that exists already, so an empty one is made to receive the clip.
    const HRGN region = CreateRectRgn(0, 0, 0, 0);
    EXPECT_EQ(GetClipRgn(dc, region), 1);
    EXPECT_FALSE(PtInRegion(region, 3, 3));
    EXPECT_EQ(IntersectClipRect(dc, 50, 50, 60, 60), NULLREGION);
    SelectClipRgn(dc, nullptr);
    EXPECT_EQ(GetClipRgn(dc, region), 0);
    DeleteObject(region);
}

TEST_F(ContextTest, RestoringBringsEverythingBack) {
    const HGDIOBJ brush = GetCurrentObject(dc, OBJ_BRUSH);
    const int outer = SaveDC(dc);
    SetTextColor(dc, RGB(1, 2, 3));
    SelectObject(dc, Black());
    SaveDC(dc);
    SetViewportOrgEx(dc, 5, 5, nullptr);
    IntersectClipRect(dc, 0, 0, 1, 1);
    // Takes back the latest save alone: the colour was set before that save and therefore stays.
    EXPECT_TRUE(RestoreDC(dc, -1));
    EXPECT_EQ(GetTextColor(dc), RGB(1, 2, 3));
    // A level returned by SaveDC may be named instead of -1, and the state goes back to the moment
    // of that call.
    EXPECT_TRUE(RestoreDC(dc, outer));
    EXPECT_EQ(GetTextColor(dc), RGB(0, 0, 0));
    EXPECT_EQ(GetCurrentObject(dc, OBJ_BRUSH), brush);
    // A full canvas shows that the 1 by 1 clip is gone too.
    FillAll();
    EXPECT_EQ(CountOf(0xFF000000), kWidth * kHeight);
    // Both saves are used up by now, so there is nothing left to restore.
    EXPECT_FALSE(RestoreDC(dc, -1));
}

TEST_F(ContextTest, EachSavedStateReturnsWithItsOwnClip) {
    const auto clipWidth = [this] {
        RECT box{};
        GetClipBox(dc, &box);
        return box.right - box.left;
    };
    const int untouched = SaveDC(dc);
    IntersectClipRect(dc, 0, 0, 4, 4);
    const int unchanged = SaveDC(dc);
    // Two saves in a row hold the same 4 wide clip. Each must keep it, whatever is done to the
    // current clip after the other one has been restored.
    SaveDC(dc);
    IntersectClipRect(dc, 0, 0, 3, 4);
    SetTextColor(dc, RGB(1, 2, 3));
    IntersectClipRect(dc, 0, 0, 2, 4);
    EXPECT_EQ(clipWidth(), 2);
    EXPECT_TRUE(RestoreDC(dc, -1));
    EXPECT_EQ(clipWidth(), 4);
    EXPECT_EQ(GetTextColor(dc), RGB(0, 0, 0));
    SelectClipRgn(dc, nullptr);
    EXPECT_EQ(clipWidth(), kWidth);
    EXPECT_TRUE(RestoreDC(dc, unchanged));
    EXPECT_EQ(clipWidth(), 4);
    EXPECT_TRUE(RestoreDC(dc, untouched));
    EXPECT_EQ(clipWidth(), kWidth);
}

TEST_F(ContextTest, SavedObjectsOutliveTheirDeletion) {
    const HBRUSH brush = CreateSolidBrush(RGB(255, 0, 0));
    const HGDIOBJ previous = SelectObject(dc, brush);
    SaveDC(dc);
    SelectObject(dc, previous);
    // The brush is no longer selected and only the saved state refers to it. Deleting succeeds,
    // but the brush has to last until that state is restored and the brush is selected out again.
    EXPECT_TRUE(DeleteObject(brush));
    EXPECT_TRUE(RestoreDC(dc, -1));
    PatBlt(dc, 0, 0, 2, 1, PATCOPY);
    EXPECT_EQ(CountOf(0xFFFF0000), 2);
    SelectObject(dc, previous);
    EXPECT_EQ(GetObjectType(brush), 0u);
}

TEST_F(ContextTest, ObjectsInUseOutliveTheirDeletion) {
    const HBRUSH brush = CreateSolidBrush(RGB(255, 0, 0));
    const HGDIOBJ previous = SelectObject(dc, brush);
    EXPECT_TRUE(DeleteObject(brush));
    PatBlt(dc, 0, 0, 2, 1, PATCOPY);
    EXPECT_EQ(CountOf(0xFFFF0000), 2);
    SelectObject(dc, previous);
    EXPECT_EQ(GetObjectType(brush), 0u);
    // Once nothing uses the deleted brush its handle is dead, for selecting as well as for a
    // second deletion.
    EXPECT_EQ(SelectObject(dc, brush), nullptr);
    EXPECT_FALSE(DeleteObject(brush));

    const HGDIOBJ stock = GetStockObject(DEFAULT_GUI_FONT);
    // Deleting a stock object reports success and changes nothing.
    EXPECT_TRUE(DeleteObject(stock));
    EXPECT_EQ(GetObjectType(stock), OBJ_FONT);
}

TEST_F(ContextTest, ReleasedContextsAreGone) {
    int notices = 0;
    const HDC other =
        graphics::CreateContext({surface, {}, kWidth, graphics::Region(surface->Bounds())}, [&notices] { ++notices; });
    EXPECT_EQ(GetObjectType(other), OBJ_DC);
    EXPECT_FALSE(DeleteObject(other)) << "a context is no drawing object";
    EXPECT_TRUE(graphics::ReleaseContext(other));
    EXPECT_FALSE(graphics::ReleaseContext(other));
    // The second, failing release must not call the notice again.
    EXPECT_EQ(notices, 1);
    const RECT rect{0, 0, 5, 5};
    EXPECT_FALSE(FillRect(other, &rect, Black()));
    EXPECT_EQ(GetObjectType(other), 0u);
}

TEST_F(ContextTest, PositionsFollowOriginsAndModes) {
    // A position becomes position - window origin + viewport origin: (10, 10) lands on column 2 of
    // row 1.
    SetWindowOrgEx(dc, 10, 10, nullptr);
    SetViewportOrgEx(dc, 2, 1, nullptr);
    const RECT rect{10, 10, 12, 12};
    FillRect(dc, &rect, Black());
    EXPECT_EQ(surface->Row(1)[2], 0xFF000000);
    EXPECT_EQ(CountOf(0xFF000000), 4);
    SetWindowOrgEx(dc, 0, 0, nullptr);
    SetViewportOrgEx(dc, 0, 0, nullptr);

    // The mode comes first, since extents can be set only in a mode that scales freely. Then x is
    // multiplied by 200 / 100 and y by 50 / 100, so (10, 10) becomes (20, 5).
    SetMapMode(dc, MM_ANISOTROPIC);
    SetWindowExtEx(dc, 100, 100, nullptr);
    SetViewportExtEx(dc, 200, 50, nullptr);
    POINT point{10, 10};
    LPtoDP(dc, &point, 1);
    EXPECT_EQ(point.x, 20);
    EXPECT_EQ(point.y, 5);
    DPtoLP(dc, &point, 1);
    EXPECT_EQ(point.x, 10);
    EXPECT_EQ(point.y, 10);
}

TEST_F(ContextTest, ARightToLeftLayoutMirrorsColumns) {
    SetLayout(dc, LAYOUT_RTL);
    const RECT rect{0, 0, 3, 1};
    FillRect(dc, &rect, Black());
    SetPixel(dc, 0, 2, RGB(255, 0, 0));
    // Shown() starts with a line break, so the first row begins at index 1.
    EXPECT_EQ(Shown().substr(1, kWidth), ".........###");
    EXPECT_EQ(surface->Row(2)[kWidth - 1], 0xFFFF0000);
    RECT box{};
    GetClipBox(dc, &box);
    // The clip box is given in the program's positions, so it still counts from 0 although the
    // columns are mirrored.
    EXPECT_EQ(box.left, 0);
    EXPECT_EQ(box.right, kWidth);
}

}  // namespace
