/*
 * Tests a standard vertical scroll bar through simulated mouse input, SetScrollInfo and painted
 * pixels. The fixture gives the list a range of 0 to 99 with a page of 50, and its WM_VSCROLL
 * handler notes the codes without storing a new position. Drag queues a whole gesture and then
 * pumps, so a test compares the full sequence of codes at once. The stored position therefore
 * changes through Set alone, which the expected numbers rely on.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/Geometry.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/display/ColorScheme.h"
#include "tests/platform/windows/Recorder.h"

namespace {

using testing::ElementsAre;
using testing::Pair;

/// A list-like child, 100 x 234, with a vertical bar of 17 pixels: arrows of 17, and 200 pixels between them.
class ScrollBars : public testing::Test {
protected:
    // The members are initialised before this body runs, so the list already exists here. The last
    // position is maximum - page + 1 = 99 - 50 + 1 = 50. The final Pump clears away the messages
    // of creation before a test begins.
    ScrollBars() {
        Set(SIF_ALL, 0, 99, 50, 0);
        recorder.Handle("list", WM_VSCROLL, [this](HWND window, WPARAM wParam, LPARAM) {
            SCROLLINFO info{sizeof(SCROLLINFO), SIF_POS | SIF_TRACKPOS, 0, 0, 0, 0, 0};
            GetScrollInfo(window, SB_VERT, &info);
            calls.emplace_back(LOWORD(wParam), info.nTrackPos);
            return LRESULT{0};
        });
        recorder.Pump();
    }

    // The mask picks which of the values count; the others are passed as 0 and ignored. Returns
    // the position after it was limited to the range.
    int Set(UINT mask, int minimum, int maximum, UINT page, int position) {
        const SCROLLINFO info{sizeof(SCROLLINFO), mask, minimum, maximum, page, position, 0};
        return SetScrollInfo(list, SB_VERT, &info, TRUE);
    }

    /// Presses at a height inside the list, moves there, releases; answers the codes with the tracking positions.
    std::vector<std::pair<int, int>> Drag(int from, int to) {
        // 90 pixels into the list, which starts at 100 on the screen; the bar covers 83 to 99.
        constexpr int kLeft = 100 + 90;
        PressButton(kLeft, 100 + from);
        if (to != from) {
            MovePointer(kLeft, 100 + to);
        }
        ReleaseButton(kLeft, 100 + to);
        // Cleared after the input is queued and before it is pumped, so the answer holds the calls
        // of this gesture alone.
        calls.clear();
        recorder.Pump();
        return calls;
    }

    // The order of these members matters: main is made by recorder, and list needs main as its
    // parent.
    Recorder recorder;
    HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE, .place = {100, 100, 400, 400}});
    HWND list = recorder.CreateChild("list", main, {0, 0, 100, 234}, WS_VSCROLL);
    std::vector<std::pair<int, int>> calls;
};

// With 50 of 100 shown, the thumb takes 100 of the 200 pixels: 17 to 117 at position 0, 117 to 217
// at position 50. So 225 hits the lower arrow and 200 the way below the thumb, and after the move
// 5 hits the upper arrow and 30 the way above it. A thumb pixel is worth half a position, hence 50
// - 50 / 2 = 25.
TEST_F(ScrollBars, MouseWorksEachPart) {
    EXPECT_THAT(Drag(225, 225), ElementsAre(Pair(SB_LINEDOWN, 0), Pair(SB_ENDSCROLL, 0)));
    EXPECT_THAT(Drag(200, 200), ElementsAre(Pair(SB_PAGEDOWN, 0), Pair(SB_ENDSCROLL, 0)));
    Set(SIF_POS, 0, 0, 0, 50);
    EXPECT_THAT(Drag(5, 5), ElementsAre(Pair(SB_LINEUP, 50), Pair(SB_ENDSCROLL, 50)));
    EXPECT_THAT(Drag(30, 30), ElementsAre(Pair(SB_PAGEUP, 50), Pair(SB_ENDSCROLL, 50)));
    // The thumb is half of the way long; 50 pixels up are half of what remains.
    EXPECT_THAT(Drag(150, 100),
                ElementsAre(Pair(SB_THUMBTRACK, 25), Pair(SB_THUMBPOSITION, 25), Pair(SB_ENDSCROLL, 50)))
        << "afterwards the tracking position is the stored one";
}

TEST_F(ScrollBars, AQuestionDuringADragLeavesTheThumbWhereItIs) {
    // Replaces the fixture's handler and reads the position from the message itself. SB_ENDSCROLL
    // carries 0 there.
    recorder.Handle("list", WM_VSCROLL, [this](HWND, WPARAM wParam, LPARAM) {
        if (LOWORD(wParam) == SB_THUMBTRACK) {
            EnableWindow(main, FALSE);  // as a dialog does
            EnableWindow(main, TRUE);
        }
        calls.emplace_back(LOWORD(wParam), HIWORD(wParam));
        return LRESULT{0};
    });
    // Position 0 puts the thumb at 17 to 117, so 30 grabs it; 50 pixels down make 25 positions.
    // Disabling the parent in between must neither end the drag nor move the thumb back.
    Drag(30, 80);
    EXPECT_THAT(calls, ElementsAre(Pair(SB_THUMBTRACK, 25), Pair(SB_THUMBPOSITION, 25), Pair(SB_ENDSCROLL, 0)));
}

TEST_F(ScrollBars, PositionStaysInRangeAndIdleBarsGo) {
    EXPECT_EQ(Set(SIF_POS, 0, 0, 0, 1000), 50);
    // A page of 80 leaves 99 - 80 + 1 = 20 as the last position, so the stored 50 is pulled down
    // to it.
    EXPECT_EQ(Set(SIF_PAGE, 0, 0, 80, 0), 20);
    RECT client;
    GetClientRect(list, &client);
    EXPECT_EQ(client.right, 83);
    Set(SIF_PAGE, 0, 0, 100, 0);
    GetClientRect(list, &client);
    EXPECT_EQ(client.right, 100) << "nothing to scroll: the bar goes";
    // A smaller page brings the bar back first, so that the next call has to keep it rather than
    // show it.
    Set(SIF_PAGE, 0, 0, 10, 0);
    Set(SIF_PAGE | SIF_DISABLENOSCROLL, 0, 0, 100, 0);
    GetClientRect(list, &client);
    EXPECT_EQ(client.right, 83) << "unless it shall stay, greyed";
    EXPECT_THAT(Drag(225, 225), testing::IsEmpty());
}

// A bar hidden by ShowScrollBar must not return because new values make scrolling possible. Once
// shown again it follows the values: a page of 600 exceeds the 501 positions and hides it, a page
// of 50 brings it back.
TEST_F(ScrollBars, AHiddenBarStaysHiddenUntilItIsShownAgain) {
    const auto isShown = [this] { return (GetWindowLong(list, GWL_STYLE) & static_cast<LONG>(WS_VSCROLL)) != 0; };
    ShowScrollBar(list, SB_VERT, FALSE);
    Set(SIF_RANGE | SIF_PAGE, 0, 500, 50, 0);
    EXPECT_FALSE(isShown());
    ShowScrollBar(list, SB_VERT, TRUE);
    EXPECT_TRUE(isShown());
    Set(SIF_PAGE, 0, 0, 600, 0);
    EXPECT_FALSE(isShown());
    Set(SIF_PAGE, 0, 0, 50, 0);
    EXPECT_TRUE(isShown());

    SCROLLINFO info{sizeof(SCROLLINFO), SIF_ALL, 0, 0, 0, 0, 0};
    EXPECT_TRUE(GetScrollInfo(list, SB_VERT, &info));
    EXPECT_FALSE(GetScrollInfo(list, SB_HORZ, &info)) << "it never had that one";
}

TEST_F(ScrollBars, HighContrastColorsThem) {
    for (const windows::ColorScheme scheme : {windows::ColorScheme::OnBlack, windows::ColorScheme::OnWhite}) {
        windows::SetColorScheme(scheme);
        // RDW_FRAME includes the bar, which lies outside the client area, and RDW_UPDATENOW paints
        // before the pixels are read.
        RedrawWindow(list, nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_UPDATENOW);
        const HDC context = GetWindowDC(list);
        // A window DC counts from the window's corner, so x = 92 lies within the bar. The thumb
        // covers 17 to 117.
        EXPECT_EQ(GetPixel(context, 92, 30), GetSysColor(COLOR_BTNSHADOW)) << "the thumb";
        EXPECT_EQ(GetPixel(context, 92, 200), GetSysColor(COLOR_SCROLLBAR)) << "the way below it";
        ReleaseDC(list, context);
    }
    // The scheme outlives the fixture, so later tests need the usual one back.
    windows::SetColorScheme(windows::ColorScheme::Usual);
}

}  // namespace
