/*
 * Draws parts of the plain `CZavuVisualManager` look on small canvases and checks the pixels that
 * come out: how much was painted, in which colours, and what was left untouched. The fixture gives
 * each test its own look and canvas, and the expected colours are mostly taken from the shared
 * global data, so they follow the colours in use. `CountOther` carries most checks: it counts the
 * pixels of a rectangle that differ from the ground, which turns a shape into a number.
 */
#include <gtest/gtest.h>

#include <limits>

#include "platform/app/core/Wnd.h"
#include "platform/controls/edit/EditMessages.h"
#include "tests/uilib/foundation/Canvas.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/panes/outlook/OutlookButton.h"
#include "uilib/themes/VisualManager.h"

namespace {

constexpr COLORREF kWhite = RGB(255, 255, 255);
constexpr COLORREF kRed = RGB(255, 0, 0);

class ClassicLookTest : public testing::Test {
protected:
    CZavuVisualManager look{TRUE};
    Canvas canvas{120, 60};
    const CZavuGlobalData& data = GlobalData();
};

TEST_F(ClassicLookTest, ProgressNeverLeavesThePane) {
    constexpr int kMost = std::numeric_limits<int>::max();
    // The pane is 100 pixels wide, so the width is the percentage: 50 of 200 gives 25. The largest
    // int would overflow a 32-bit product of value and width; a value above the total fills the
    // pane, while a negative value or a total of zero paints nothing.
    const struct {
        int total;
        int current;
        int width;
    } cases[] = {{200, 50, 25}, {kMost, kMost, 100}, {10, 30, 100}, {10, -3, 0}, {0, 10, 0}};
    for (const auto& one : cases) {
        // The canvas is 20 pixels wider than the pane, so paint beyond the pane's right end is
        // counted and fails the test.
        Canvas pane(120, 20);
        look.OnDrawStatusBarProgress(&pane, nullptr, CRect(0, 0, 100, 20), one.total, one.current, kRed, CLR_NONE,
                                     CLR_NONE, FALSE);
        EXPECT_EQ(pane.CountOther(CRect(0, 0, 120, 20)), one.width * 20) << one.current << " of " << one.total;
    }
}

TEST_F(ClassicLookTest, EmptyProgressBarIsOnlyAFrame) {
    const CRect bar(10, 10, 60, 20);
    look.OnDrawRibbonProgressBar(&canvas, nullptr, bar, CRect(10, 10, 10, 20), FALSE);
    // Only the inside is counted, without the outermost pixel on each side, where the frame lies.
    EXPECT_EQ(canvas.CountOther(CRect(11, 11, 59, 19)), 0);
    look.OnDrawRibbonProgressBar(&canvas, nullptr, bar, CRect(10, 10, 30, 20), FALSE);
    // The filled part is 20 by 10 pixels and loses one pixel on each side to the frame, which
    // leaves 18 by 8.
    EXPECT_EQ(canvas.CountOther(CRect(11, 11, 59, 19)), 18 * 8);
}

TEST_F(ClassicLookTest, AChosenButtonOnTheDarkPageOfAnOutlookBarHasAWholeFrame) {
    const CRect rect(0, 0, 40, 40);
    // The page has the dark shadow colour itself, so any side of the frame drawn in that colour
    // would vanish in the count.
    Canvas page(40, 40, data.clrBarDkShadow);
    CZavuOutlookButton button;
    look.OnDrawButtonBorder(&page, &button, rect, CZavuVisualManager::kStatePressed);
    // A closed frame one pixel wide around 40 by 40 has 4 * 39 pixels, as each corner belongs to
    // two sides but counts once.
    EXPECT_EQ(page.CountOther(rect, data.clrBarDkShadow), 4 * 39);
}

TEST_F(ClassicLookTest, LinesGrowWithTheScreensResolution) {
    const CZavuScopedValue twofold(GlobalData().dblDPIScale, 2.0);
    const CRect rect(10, 10, 60, 40);
    // At twofold scale the left line covers columns 10 and 11, and column 12 is already the
    // inside. The place is then painted white, so that the next part cannot pass on the lines of
    // the one before.
    const auto expectFrameOf = [&](const char* part) {
        EXPECT_NE(canvas.GetPixel(11, 20), canvas.GetPixel(12, 20)) << part;
        EXPECT_EQ(canvas.GetPixel(10, 20), canvas.GetPixel(11, 20)) << part;
        canvas.FillSolidRect(&rect, kWhite);
    };
    look.OnDrawRibbonProgressBar(&canvas, nullptr, rect, CRect(0, 0, 0, 0), FALSE);
    expectFrameOf("progress bar");
    look.OnDrawSliderCtrlChannel(&canvas, nullptr, FALSE, rect, FALSE);
    expectFrameOf("slider");
    COLORREF textColor = 0;
    look.OnDrawBrowseButton(&canvas, rect, nullptr, CZavuVisualManager::kStateNormal, textColor);
    expectFrameOf("browse button");
}

TEST_F(ClassicLookTest, GroupBoxLeavesRoomForItsCaption) {
    canvas.SelectObject(&GlobalData().fontRegular);
    canvas.SetBkMode(TRANSPARENT);
    canvas.SetTextColor(kRed);
    const int height = canvas.GetTextExtent(u"A").cy;
    look.OnDrawGroupBox(&canvas, nullptr, CRect(0, 0, 120, 60), u"Caption");
    // The upper line of the frame runs through the middle of the caption's height, not along the
    // top of the rectangle.
    const int line = height / 2;
    EXPECT_EQ(canvas.GetPixel(0, line), data.clrBarDkShadow);
    EXPECT_EQ(canvas.GetPixel(119, line), data.clrBarDkShadow);
    // Near the left end the line is interrupted, since the caption's gap begins before its text.
    EXPECT_EQ(canvas.GetPixel(height / 2, line), kWhite);
    // What comes next is not clipped by the caption.
    canvas.SetPixelV(height, 1, kRed);
    // A clip region left behind around the caption would have swallowed the pixel just set.
    EXPECT_EQ(canvas.GetPixel(height, 1), kRed);
    // The font belongs to the global data, so it must not stay selected when the canvas goes.
    canvas.SelectStockObject(SYSTEM_FONT);

    Canvas plain(120, 60);
    look.OnDrawGroupBox(&plain, nullptr, CRect(0, 0, 120, 60), u"");
    // Without a caption the upper line is whole: columns 1 to 118 give 118 pixels. The side lines
    // and the bottom line lie outside the counted rectangle.
    EXPECT_EQ(plain.CountOther(CRect(1, 0, 119, 59)), 118);
}

TEST_F(ClassicLookTest, MarksShowTheirState) {
    const CRect rect(0, 0, 16, 16);
    // Counts the pixels of the mark alone: the border is left out, and the ground to compare with
    // depends on whether the box is enabled.
    const auto inkOf = [&](int check, BOOL enabled) {
        Canvas box(16, 16);
        look.OnDrawCheckBoxEx(&box, rect, check, FALSE, FALSE, enabled);
        return box.CountOther(CRect(3, 3, 13, 13), enabled ? data.clrWindow : data.clrBarFace);
    };
    EXPECT_EQ(inkOf(0, TRUE), 0);
    EXPECT_GT(inkOf(1, TRUE), 10);
    EXPECT_GT(inkOf(2, TRUE), inkOf(1, TRUE));
    EXPECT_EQ(inkOf(0, FALSE), 0);

    // Those that cannot be changed are pale.
    for (const int check : {1, 2}) {
        Canvas box(16, 16);
        look.OnDrawCheckBoxEx(&box, rect, check, FALSE, FALSE, FALSE);
        // Walks along one row through the middle of the box, where a mark in full black would
        // show.
        for (int place = 3; place < 13; ++place) {
            EXPECT_NE(box.GetPixel(place, 8), RGB(0, 0, 0)) << check;
        }
    }
}

TEST_F(ClassicLookTest, OneSpinButtonIsPressedAtMost) {
    // Takes one pixel near the upper left corner of each half, where a raised button has its light
    // edge and a pressed one its shadow.
    const auto topLeftColors = [&](int state) {
        Canvas spin(20, 30);
        look.OnDrawSpinButtons(&spin, CRect(0, 0, 20, 30), state, FALSE, nullptr);
        return std::pair(spin.GetPixel(1, 1), spin.GetPixel(1, 17));
    };
    const COLORREF up = data.clrBarHilite;
    const COLORREF down = data.clrBarShadow;
    EXPECT_EQ(topLeftColors(0), std::pair(up, up));
    EXPECT_EQ(topLeftColors(1), std::pair(down, up));
    EXPECT_EQ(topLeftColors(2), std::pair(up, down));
    // State 3 has the bits of both buttons, and then neither is drawn pressed.
    EXPECT_EQ(topLeftColors(3), std::pair(up, up));
}

TEST_F(ClassicLookTest, EditsThatCannotBeChangedLookLikeTheirDialog) {
    class Edit final : public CZavuControlState {
    public:
        CWnd* GetControlWnd() override { return &window; }
        CWnd window;
    } edit;
    CWnd dialog;
    // There is no window yet, and the look must answer with the usual window brush all the same.
    EXPECT_EQ(look.GetEditCtrlBackgroundBrush(&edit), HBRUSH(data.brWindow));
    ASSERT_TRUE(dialog.CreateEx(0, nullptr, nullptr, WS_POPUP, CRect(0, 0, 50, 50), nullptr, 0));
    ASSERT_TRUE(edit.window.CreateEx(0, u"EDIT", nullptr, WS_CHILD, CRect(0, 0, 50, 20), &dialog, 1));
    EXPECT_EQ(look.GetEditCtrlBackgroundBrush(&edit), HBRUSH(data.brWindow));
    edit.window.EnableWindow(FALSE);
    EXPECT_EQ(look.GetEditCtrlBackgroundBrush(&edit), HBRUSH(data.brBarFace));
    // A program's look may leave the ground of dialogs to the system.
    class WithoutGround final : public CZavuVisualManager {
    public:
        WithoutGround() : CZavuVisualManager(TRUE) {}
        CBrush* GetDialogBackgroundBrush(CWnd*) override { return nullptr; }
    } other;
    // With no dialog brush to take, the disabled edit falls back to the system's button face.
    EXPECT_EQ(other.GetEditCtrlBackgroundBrush(&edit), HBRUSH(data.brBtnFace));
    // `dialog` is declared after `edit` and so is destroyed first; the child window has to go
    // before its parent does.
    edit.window.DestroyWindow();
}

TEST_F(ClassicLookTest, SliderPartsHaveTheirSizes) {
    // A channel of two pixels becomes one of three; a thumb is twice as high as wide.
    look.OnDrawSliderCtrlChannel(&canvas, nullptr, FALSE, CRect(10, 10, 60, 12), FALSE);
    // One column is counted: the shadow line always shows, but the highlight line differs from the
    // canvas only if it is not white.
    EXPECT_EQ(canvas.CountOther(CRect(20, 0, 21, 60)), 1 + (data.clrBarHilite != kWhite));
    EXPECT_EQ(canvas.GetPixel(20, 10), data.clrBarShadow);

    Canvas thumb;
    look.OnDrawSliderCtrlThumb(&thumb, nullptr, CRect(10, 10, 20, 30), FALSE, FALSE, FALSE, FALSE, FALSE, TRUE, FALSE);
    EXPECT_EQ(thumb.CountOther(CRect(0, 0, 40, 40)), 8 * 16);
    // The place is 10 by 20. One pixel off each side leaves a width of 8, hence a height of 16,
    // centred from 12 to 28. Equal counts mean that nothing lies outside.
    EXPECT_EQ(thumb.CountOther(CRect(11, 12, 19, 28)), 8 * 16);
}

TEST_F(ClassicLookTest, SizeGripLiesInTheCorner) {
    look.OnDrawDialogSizeGrip(&canvas, nullptr, CRect(100, 40, 120, 60));
    const int ink = canvas.CountOther(CRect(100, 40, 120, 60));
    EXPECT_GT(ink, 5);
    // The whole canvas has no more ink than the grip's own rectangle, so nothing was drawn beside
    // it.
    EXPECT_EQ(canvas.CountOther(CRect(0, 0, 120, 60)), ink);
    EXPECT_GT(canvas.CountOther(CRect(110, 50, 120, 60)), canvas.CountOther(CRect(100, 40, 110, 50)));
}

}  // namespace
