/*
 * Paints windows in plain colours or patterns, then reads pixels and counts WM_PAINT messages to
 * check clipping, invalid areas, frames, scrolling, printing, the caret and mirrored windows.
 * Color attaches a handler to a window's name that fills what needs painting and notes its
 * rectangle. A typical test pumps until the picture is complete, changes something, often the
 * colour too so that old and new pixels differ, and pumps again. One long test has no expected
 * colours but compares the picture with that of a full repaint.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "platform/base/Geometry.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/tree/WindowData.h"
#include "tests/platform/windows/Recorder.h"

namespace {

constexpr COLORREF kRed = RGB(200, 0, 0);
constexpr COLORREF kGreen = RGB(0, 200, 0);
constexpr COLORREF kBlue = RGB(0, 0, 200);
constexpr COLORREF kWhite = RGB(255, 255, 255);

// Makes a brush for this one call and deletes it again. The rectangle may be larger than the
// window, as the context clips it.
void Fill(HDC context, const RECT& rect, COLORREF color) {
    const HBRUSH brush = CreateSolidBrush(color);
    FillRect(context, &rect, brush);
    DeleteObject(brush);
}

class Paint : public testing::Test {
protected:
    /// Paints a window in one colour and counts.
    void Color(const std::string& name, COLORREF color) {
        // A later call for the same name replaces the handler but keeps the count. The colour and
        // the name are copied, since the handler outlives this call.
        recorder.Handle(name, WM_PAINT, [this, color, name](HWND window, WPARAM, LPARAM) {
            PAINTSTRUCT paint;
            const HDC context = BeginPaint(window, &paint);
            painted[name] = paint.rcPaint;
            ++count[name];
            // Larger than any window here, but BeginPaint clips to the invalid region. Pixels that
            // keep their former colour were therefore not asked for.
            Fill(context, {0, 0, 1000, 1000}, color);
            EndPaint(window, &paint);
            return LRESULT{0};
        });
        // Used when a window prints itself into a foreign context; it leaves the count and the
        // rectangle alone.
        recorder.Handle(name, WM_PRINTCLIENT, [color](HWND, WPARAM wParam, LPARAM) {
            Fill(reinterpret_cast<HDC>(wParam), {0, 0, 1000, 1000}, color);
            return LRESULT{0};
        });
    }

    Recorder recorder;
    std::map<std::string, CRect> painted;
    std::map<std::string, int> count;
    // Stands at 100, 100 on the screen, which matters where screen coordinates are compared with
    // those of the window.
    HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});  // 300 x 200
};

TEST_F(Paint, OnlyWhatIsInvalidIsPainted) {
    Color("main", kRed);
    recorder.Pump();
    EXPECT_EQ(painted["main"], CRect(0, 0, 300, 200));
    const CRect part(10, 10, 20, 30);
    const CRect other(50, 40, 60, 50);
    Color("main", kBlue);
    InvalidateRect(main, part, TRUE);
    InvalidateRect(main, other, TRUE);
    // Takes the top 20 rows back, so 10, 20 to 20, 30 is left of the first part. Together with the
    // second that gives the bounds 10, 20 to 60, 50, although the space between them is not
    // painted.
    ValidateRect(main, CRect(0, 0, 300, 20));
    recorder.Pump();
    EXPECT_EQ(painted["main"], CRect(10, 20, 60, 50));
    EXPECT_EQ(PixelAt(main, 15, 25), kBlue);
    EXPECT_EQ(PixelAt(main, 15, 15), kRed) << "was validated";
    EXPECT_EQ(PixelAt(main, 30, 30), kRed) << "between the two rectangles";
    EXPECT_EQ(count["main"], 2);
    // Lies to the right of a window 300 wide, so nothing becomes invalid and no message comes.
    InvalidateRect(main, CRect(400, 0, 410, 10), TRUE);
    recorder.Pump();
    EXPECT_EQ(count["main"], 2);
}

TEST_F(Paint, ClippingStylesDecideWhoCoversWhom) {
    Color("main", kRed);
    Color("back", kGreen);
    Color("front", kBlue);
    // The one made first stands in front. The two overlap from 50 to 100 in both directions, which
    // is why the point 75, 75 tells who is on top.
    const HWND front = recorder.CreateChild("front", main, {50, 50, 150, 150}, WS_CLIPSIBLINGS);
    const HWND back = recorder.CreateChild("back", main, {0, 0, 100, 100}, WS_CLIPSIBLINGS);
    recorder.Pump();
    EXPECT_EQ(PixelAt(main, 75, 75), kBlue);
    EXPECT_EQ(PixelAt(main, 25, 25), kGreen);
    RedrawWindow(back, nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW);
    EXPECT_EQ(PixelAt(main, 75, 75), kBlue) << "the lower one spares the upper one";

    // A parent that does not spare its children has them painted after it.
    count.clear();
    InvalidateRect(main, nullptr, TRUE);
    recorder.Pump();
    EXPECT_EQ(count["front"], 1);
    EXPECT_EQ(PixelAt(main, 75, 75), kBlue);
    // Now the parent leaves out the area of its children, so making it invalid no longer has them
    // painted and the count stays at 1.
    SetWindowLong(main, GWL_STYLE, GetWindowLong(main, GWL_STYLE) | static_cast<LONG>(WS_CLIPCHILDREN));
    InvalidateRect(main, nullptr, TRUE);
    recorder.Pump();
    EXPECT_EQ(count["front"], 1);
    EXPECT_EQ(PixelAt(main, 75, 75), kBlue);

    // Who goes or moves away uncovers the others.
    ShowWindow(front, SW_HIDE);
    recorder.Pump();
    EXPECT_EQ(PixelAt(main, 75, 75), kGreen);
    EXPECT_EQ(PixelAt(main, 120, 120), kRed);
    // The size stays the same, so the picture can be moved: 250, 150 is the middle of the new
    // place and green without another WM_PAINT.
    MoveWindow(back, 200, 100, 100, 100, TRUE);
    recorder.Pump();
    EXPECT_EQ(PixelAt(main, 75, 75), kRed);
    EXPECT_EQ(PixelAt(main, 250, 150), kGreen);
    // The first was together with the parent above, the second when the front window was hidden.
    EXPECT_EQ(count["back"], 2) << "uncovered once; a move takes the pixels along";
}

TEST_F(Paint, WhatIsCoveredHasNothingToPaint) {
    for (const char* const name : {"front", "middle", "back"}) {
        const bool isSmall = std::string_view(name) == "middle";
        recorder.CreateChild(name, main, {0, 0, isSmall ? 50 : 100, 100}, WS_CLIPSIBLINGS);
        Color(name, kRed);
    }
    recorder.Pump();
    // The list runs from the top window to the bottom one, so its last entry is "back".
    const std::vector<HWND> children = windows::ChildrenOf(*windows::Find(main));
    // Without SWP_NOSIZE and SWP_NOZORDER this also makes the window 50 wide and raises it. It
    // then hides "middle" completely and the left half of "front".
    SetWindowPos(children.back(), HWND_TOP, 0, 0, 50, 100, SWP_NOMOVE);  // "back" now covers half of all
    recorder.Pump();
    count.clear();
    RedrawWindow(main, nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
    recorder.Pump();
    // "middle" has no visible pixel and so gets no message, and the parent is absent because it
    // has no counting handler.
    EXPECT_THAT(count, testing::UnorderedElementsAre(std::pair("back", 1), std::pair("front", 1)));
    EXPECT_EQ(painted["front"], CRect(50, 0, 100, 100));

    count.clear();
    ShowWindow(children.back(), SW_HIDE);
    recorder.Pump();
    EXPECT_EQ(PixelAt(main, 10, 10), kRed) << "what comes to light is painted";
    // The uncovered half belongs to whichever of the two is on top there, so one painting must be
    // enough.
    EXPECT_EQ(count["front"] + count["middle"], 1);
}

TEST_F(Paint, ChildPaintedAtOnceIsNotPaintedOverLater) {
    Color("main", kRed);
    Color("child", kBlue);
    const HWND child = recorder.CreateChild("child", main, {0, 0, 50, 50});
    recorder.Pump();
    // The parent does not leave out its children, so its own later painting would cover the blue
    // that UpdateWindow puts there first.
    InvalidateRect(main, nullptr, TRUE);
    UpdateWindow(child);
    recorder.Pump();
    EXPECT_EQ(PixelAt(main, 25, 25), kBlue);
}

TEST_F(Paint, RedrawNowReachesFrameAndChildren) {
    Color("child", kBlue);
    const HWND child = recorder.CreateChild("child", main, {0, 0, 50, 50});
    // Counts under a key of its own, so that frame and contents can be told apart.
    recorder.Handle("child", WM_NCPAINT, [this](HWND, WPARAM, LPARAM) { return LRESULT{++count["frame"]}; });
    // The edge is the frame to be painted; it counts from the SWP_FRAMECHANGED below on.
    SetWindowLong(child, GWL_EXSTYLE, WS_EX_CLIENTEDGE);
    SetWindowPos(child, nullptr, 0, 0, 0, 0,
                 SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    recorder.Pump();
    count.clear();
    RedrawWindow(main, nullptr, nullptr, 0x585);  // invalidate, erase, all children, now, frame
    EXPECT_EQ(count["child"], 1);
    EXPECT_EQ(count["frame"], 1);
    // The parent alone is painted now, so the child's count stays where it was.
    RedrawWindow(main, nullptr, nullptr, RDW_INVALIDATE | RDW_NOCHILDREN | RDW_UPDATENOW);
    EXPECT_EQ(count["child"], 1);
}

TEST_F(Paint, FrameAloneNeedsNoPaintMessage) {
    const HWND child =
        recorder.Create("child", {.style = WS_CHILD | WS_VISIBLE | WS_BORDER, .place = {0, 0, 50, 50}, .parent = main});
    recorder.Pump();
    // Keeps the log to the two messages in question, and Take empties it of what came before.
    recorder.Only({WM_PAINT, WM_NCPAINT});
    recorder.Take();
    RedrawWindow(child, nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME);
    // Takes back the client area but not the frame, so the frame remains to be painted without a
    // WM_PAINT.
    ValidateRect(child, nullptr);
    recorder.Pump();
    EXPECT_THAT(recorder.Take(), testing::ElementsAre("child: WM_NCPAINT"));
    // Programs have it painted anew so, when something in it has changed.
    SetWindowPos(child, nullptr, 0, 0, 0, 0,
                 SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    recorder.Pump();
    EXPECT_THAT(recorder.Take(), testing::ElementsAre("child: WM_NCPAINT"));
    // And it is painted also when the program ignores WM_PAINT.
    recorder.Handle("child", WM_PAINT, [](HWND, WPARAM, LPARAM) { return LRESULT{0}; });
    // The handler just set does not call BeginPaint, where the frame would be painted as a rule.
    // It has to follow after WM_PAINT instead.
    RedrawWindow(child, nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME | RDW_UPDATENOW);
    EXPECT_THAT(recorder.Take(), testing::ElementsAre("child: WM_PAINT", "child: WM_NCPAINT"));
}

TEST_F(Paint, APartThatReachesOverTheFrameTakesItAlong) {
    const HWND child =
        recorder.Create("child", {.style = WS_CHILD | WS_VISIBLE | WS_BORDER, .place = {0, 0, 50, 50}, .parent = main});
    recorder.Pump();
    recorder.Handle("child", WM_NCPAINT, [this](HWND, WPARAM, LPARAM) { return LRESULT{++count["frame"]}; });
    // Clears the count first and paints within the call, so the result is what this one redraw did
    // to the frame. A key that is missing counts as 0.
    const auto redraw = [&](const RECT& part, UINT flags) {
        count.clear();
        RedrawWindow(child, &part, nullptr, flags | RDW_INVALIDATE | RDW_UPDATENOW);
        return count["frame"];
    };
    // The client area is 48 wide inside a border of 1, so a part from 40 to 60 reaches over the
    // frame. It still takes RDW_FRAME to have the frame painted, and a part wholly inside does not
    // touch it.
    EXPECT_EQ(redraw({40, 10, 60, 20}, RDW_FRAME), 1);
    EXPECT_EQ(redraw({40, 10, 60, 20}, 0), 0);
    EXPECT_EQ(redraw({10, 10, 20, 20}, RDW_FRAME), 0);
}

TEST_F(Paint, SwitchedOffPaintingStaysSilent) {
    Color("main", kRed);
    recorder.Pump();
    SendMessage(main, WM_SETREDRAW, FALSE, 0);
    Color("main", kBlue);
    RedrawWindow(main, nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW);
    // What is asked for while painting is switched off is dropped and not kept for later, as the
    // next check confirms.
    EXPECT_EQ(count["main"], 1);
    SendMessage(main, WM_SETREDRAW, TRUE, 0);
    recorder.Pump();
    EXPECT_EQ(count["main"], 1) << "switching on does not paint by itself";
    InvalidateRect(main, nullptr, TRUE);
    recorder.Pump();
    EXPECT_EQ(PixelAt(main, 5, 5), kBlue);

    // A lock differs from WM_SETREDRAW: the request is remembered, and one painting follows after
    // the unlocking.
    LockWindowUpdate(main);
    RedrawWindow(main, nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW);
    EXPECT_EQ(count["main"], 2);
    EXPECT_TRUE(IsWindowVisible(main));
    LockWindowUpdate(nullptr);
    recorder.Pump();
    EXPECT_EQ(count["main"], 3) << "what was held back comes at the end";
}

TEST_F(Paint, ScrollingMovesPixelsAndAsksForTheRest) {
    recorder.Handle("main", WM_PAINT, [this](HWND window, WPARAM, LPARAM) {
        PAINTSTRUCT paint;
        const HDC context = BeginPaint(window, &paint);
        painted["main"] = paint.rcPaint;
        // The colour changes at row 50, so the picture shows how far it was moved. The handler
        // fills more than is asked for and relies on clipping.
        Fill(context, {0, 0, 300, 50}, kRed);
        Fill(context, {0, 50, 300, 200}, kGreen);
        EndPaint(window, &paint);
        return LRESULT{0};
    });
    Color("child", kBlue);
    const HWND child = recorder.CreateChild("child", main, {200, 100, 250, 150});
    recorder.Pump();
    count.clear();
    ScrollWindow(main, 0, -30, nullptr, nullptr);
    // Scrolled up by 30, the border between the colours lies at row 20, so 19 is still red.
    EXPECT_EQ(PixelAt(main, 5, 19), kRed);
    EXPECT_EQ(PixelAt(main, 5, 20), kGreen);
    CRect rect;
    GetWindowRect(child, rect);
    EXPECT_EQ(rect.top, 100 + 70);
    EXPECT_EQ(PixelAt(main, 225, 75), kBlue) << "children scroll along";
    recorder.Pump();
    // The 30 rows uncovered at the bottom are the only ones to be painted. The child took its
    // pixels along and needs none.
    EXPECT_EQ(painted["main"], CRect(0, 170, 300, 200));
    EXPECT_EQ(count["child"], 0);

    const CRect part(0, 0, 100, 100);
    // Scrolls and clips to the same square, so moving it right by 10 uncovers a strip 10 wide at
    // its left.
    ScrollWindow(main, 10, 0, part, part);
    recorder.Pump();
    EXPECT_EQ(painted["main"], CRect(0, 0, 10, 100));
}

TEST_F(Paint, HiddenWindowsPrintThemselvesWithTheirChildren) {
    Color("child", kBlue);
    Color("hidden", kGreen);
    // Not shown at any time. With a border of 1 on each side, 102 leaves a client area of 100.
    const HWND page = recorder.Create("page", {.style = WS_POPUP | WS_BORDER, .place = {0, 0, 102, 102}});
    recorder.CreateChild("child", page, {10, 10, 50, 50});
    // Hidden inside a window that is hidden too: the child's own state decides whether it is
    // printed.
    ShowWindow(recorder.CreateChild("hidden", page, {50, 50, 90, 90}), SW_HIDE);
    const HDC screen = GetDC(nullptr);
    const HDC context = CreateCompatibleDC(screen);
    const HBITMAP bitmap = CreateCompatibleBitmap(screen, 120, 120);
    // Kept so that it can be selected again below, since a bitmap must not be deleted while a
    // context holds it.
    const HGDIOBJ before = SelectObject(context, bitmap);
    SendMessage(page, WM_PRINT, reinterpret_cast<WPARAM>(context),
                PRF_NONCLIENT | PRF_CLIENT | PRF_CHILDREN | PRF_ERASEBKGND);
    EXPECT_EQ(GetPixel(context, 30, 30), kBlue);
    // The child starts at 10 in the client area and so at 11 in the bitmap; 10, 10 is still
    // background.
    EXPECT_EQ(GetPixel(context, 11, 11), kBlue) << "the client area starts inside the border";
    EXPECT_EQ(GetPixel(context, 10, 10), kWhite);
    // The hidden child would have made this point green.
    EXPECT_EQ(GetPixel(context, 70, 70), kWhite);
    EXPECT_NE(GetPixel(context, 0, 0), kWhite);
    SelectObject(context, before);
    DeleteObject(bitmap);
    DeleteDC(context);
    ReleaseDC(nullptr, screen);
}

TEST_F(Paint, BusyProgramStillShowsProgress) {
    recorder.Pump();
    const auto& surface = *windows::Find(main)->top->surface;
    for (int i = 0; i < 3; ++i) {
        // Draws outside of WM_PAINT and without a message loop, as a long calculation does.
        const HDC context = GetDC(main);
        Fill(context, {0, 0, i * 10, 10}, kRed);
        ReleaseDC(main, context);
        Sleep(17);
    }
    // Nothing is drawn here. The release itself has to bring what is still pending to the screen,
    // now that some time has passed.
    ReleaseDC(main, GetDC(main));
    EXPECT_FALSE(surface.IsDirty()) << "went to the screen without the message loop";
}

TEST_F(Paint, HeldContextsFollowTheirWindow) {
    const HWND child = recorder.CreateChild("child", main, {0, 0, 50, 50});
    recorder.Pump();
    // Held through all that follows, so place and clipping must be looked up anew at each drawing
    // and not fixed here.
    const HDC context = GetDC(child);
    MoveWindow(child, 100, 100, 50, 50, TRUE);
    Fill(context, {0, 0, 10, 10}, kRed);
    EXPECT_EQ(PixelAt(main, 105, 105), kRed);
    ShowWindow(child, SW_HIDE);
    recorder.Pump();
    // A hidden window has no visible area, so this must not reach the parent's pixels.
    Fill(context, {0, 0, 10, 10}, kBlue);
    EXPECT_NE(PixelAt(main, 105, 105), kBlue);
    DestroyWindow(child);
    // The window is gone, but the context is still a valid one: drawing has no effect, and it can
    // be given back.
    Fill(context, {0, 0, 10, 10}, kBlue);
    EXPECT_EQ(ReleaseDC(child, context), 1);
}

TEST_F(Paint, CaretBlinksOutsideOfPaintingOnly) {
    Color("main", kWhite);
    recorder.Pump();
    CreateCaret(main, nullptr, 2, 10);
    SetCaretPos(20, 20);
    ShowCaret(main);
    // The caret shows at once, without a pump. Moving it has to restore the white below before it
    // is drawn at the new place.
    EXPECT_EQ(PixelAt(main, 20, 25), RGB(0, 0, 0));
    SetCaretPos(40, 20);
    EXPECT_EQ(PixelAt(main, 20, 25), kWhite);
    // The caret is 2 wide and covers the columns 40 and 41.
    EXPECT_EQ(PixelAt(main, 41, 25), RGB(0, 0, 0));
    InvalidateRect(main, nullptr, TRUE);
    recorder.Pump();
    // The repainting went over the caret's place, so it has to be there again afterwards and still
    // vanish cleanly below.
    EXPECT_EQ(PixelAt(main, 41, 25), RGB(0, 0, 0));
    HideCaret(main);
    EXPECT_EQ(PixelAt(main, 41, 25), kWhite);
    DestroyCaret();
}

TEST_F(Paint, ChildMovedOntoAnInvalidPlaceIsNotPaintedOver) {
    const HWND bar = recorder.CreateChild("bar", main, {0, 180, 300, 200});
    Color("main", kWhite);
    Color("bar", kBlue);
    recorder.Pump();
    MoveWindow(main, 100, 100, 400, 300, TRUE);
    // The new place lies in the strip that main gained by growing and has not painted yet. That
    // painting, still to come, must leave the bar alone.
    MoveWindow(bar, 0, 280, 400, 20, TRUE);
    recorder.Pump();
    EXPECT_EQ(PixelAt(main, 10, 290), kBlue);
    // The bar grew from 300 to 400, so this pixel cannot come from the moved picture and has to be
    // painted.
    EXPECT_EQ(PixelAt(main, 390, 290), kBlue);
    // The bar covered the rows from 180 to 200 before, and main has to fill them again.
    EXPECT_EQ(PixelAt(main, 10, 190), kWhite);
}

TEST_F(Paint, WindowsThatMoveTogetherLookAsIfPaintedAnew) {
    // Cells are coloured by their position in their window, so pixels that were moved wrongly or
    // left behind differ from a fresh painting.
    constexpr int kCell = 8;
    const auto paintCells = [this](const std::string& name, int red) {
        recorder.Handle(name, WM_PAINT, [red](HWND window, WPARAM, LPARAM) {
            PAINTSTRUCT paint;
            const HDC context = BeginPaint(window, &paint);
            // Starts at the cell that holds the corner of the invalid rectangle, counted from the
            // window's origin. Rectangle 20 to 30 gives the cells 2 and 3, from 16 to 32.
            for (int y = paint.rcPaint.top / kCell; y * kCell < paint.rcPaint.bottom; ++y) {
                for (int x = paint.rcPaint.left / kCell; x * kCell < paint.rcPaint.right; ++x) {
                    Fill(context, {x * kCell, y * kCell, (x + 1) * kCell, (y + 1) * kCell}, RGB(red, 5 * x, 5 * y));
                }
            }
            EndPaint(window, &paint);
            return LRESULT{0};
        });
    };
    // A fixed seed, so that a round that fails can be repeated.
    std::mt19937 random(1);
    // Gives 0 up to end - 1; end must be greater than 0.
    const auto number = [&random](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    std::vector<HWND> windows;
    paintCells("main", 255);
    for (int index = 0; index < 6; ++index) {
        const std::string name = "child" + std::to_string(index);
        paintCells(name, 30 * index);
        windows.push_back(recorder.CreateChild(name, main, {}, WS_CLIPSIBLINGS | (index % 2 ? WS_BORDER : 0)));
    }
    // Copies the whole surface of the top-level window, so that frames, children and gaps are
    // compared too.
    const auto look = [this] {
        std::vector<DWORD> pixels;
        const auto& surface = *windows::Find(main)->top->surface;
        for (int y = 0; y < surface.Height(); ++y) {
            pixels.insert(pixels.end(), surface.Row(y), surface.Row(y) + surface.Width());
        }
        return pixels;
    };
    // Takes the picture after the ordinary, sparing repaint, then has everything painted and
    // expects no difference. What was missing or wrongly carried along shows up here.
    const auto expectNothingMissing = [&](int round) {
        recorder.Pump();
        const std::vector<DWORD> shown = look();
        RedrawWindow(main, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN);
        recorder.Pump();
        EXPECT_TRUE(shown == look()) << "round " << round;
    };
    for (int round = 0; round < 100; ++round) {
        // A parent that spares its children, or not.
        SetWindowLong(main, GWL_STYLE, GetWindowLong(main, GWL_STYLE) ^ static_cast<LONG>(WS_CLIPCHILDREN));
        HDWP batch = BeginDeferWindowPos(6);
        for (const HWND window : windows) {
            // A number other than 0 counts as true: three times in four the stacking is kept, and
            // one time in three the size.
            const UINT flags = (number(4) ? SWP_NOZORDER : 0) | (number(3) ? 0 : SWP_NOSIZE) | SWP_NOACTIVATE |
                               (number(6) ? SWP_SHOWWINDOW : SWP_HIDEWINDOW);
            // One window in four sits out the round, so moved windows also meet some that stand
            // still.
            if (number(4)) {
                batch = DeferWindowPos(batch, window, number(2) ? HWND_TOP : HWND_BOTTOM, number(250), number(150),
                                       20 + number(150), 20 + number(100), flags);
            }
        }
        EndDeferWindowPos(batch);
        expectNothingMissing(round);
    }
    // Windows that don't spare each other, as those of most dialogs, change places, and so do those within them.
    std::vector<std::vector<HWND>> groups{windows};
    // The groups are main's six children first, then three inner windows for each of them.
    for (std::size_t pane = 0; pane < windows.size(); ++pane) {
        const HWND window = windows[pane];
        SetWindowLong(window, GWL_STYLE, GetWindowLong(window, GWL_STYLE) & ~static_cast<LONG>(WS_CLIPSIBLINGS));
        // This reference is used up to the end of the pass only, as the next emplace_back may move
        // the elements.
        std::vector<HWND>& inner = groups.emplace_back();
        for (int index = 0; index < 3; ++index) {
            const std::string name = "inner" + std::to_string(pane) + std::to_string(index);
            paintCells(name, 200 + 10 * index);
            inner.push_back(recorder.CreateChild(name, window, {}, index ? WS_CLIPSIBLINGS : 0));
        }
    }
    for (int round = 0; round < 60; ++round) {
        std::vector<std::pair<HWND, CRect>> places;
        for (std::vector<HWND>& group : groups) {
            std::ranges::shuffle(group, random);
            // The first group lies directly in main and gets cells of 100, the inner ones get 30.
            const int cell = &group == groups.data() ? 100 : 30;
            for (int index = 0; const HWND window : group) {
                // For a cell of 100 that is 60 + 0 to 39, for one of 30 it is 18 + 0 to 11. A
                // window stays smaller than its cell, so siblings don't overlap, and the picture
                // doesn't depend on who paints last.
                const CSize size(cell * 3 / 5 + number(cell * 2 / 5), cell * 3 / 5 + number(cell * 2 / 5));
                // Three cells in a row: the window with index 4 goes to 100, 100 in main.
                places.emplace_back(window, CRect(CPoint(index % 3 * cell, index / 3 * cell), size));
                ++index;
            }
        }
        // Mixes parents with windows inside them, so the batch must cope with either order.
        std::ranges::shuffle(places, random);
        HDWP batch = BeginDeferWindowPos(static_cast<int>(places.size()));
        for (const auto& [window, place] : places) {
            batch = DeferWindowPos(batch, window, nullptr, place.left, place.top, place.Width(), place.Height(),
                                   SWP_NOZORDER | SWP_SHOWWINDOW);
        }
        EndDeferWindowPos(batch);
        expectNothingMissing(round);
    }
}

TEST_F(Paint, MirroredWindowsCountFromTheRight) {
    const HWND pane = recorder.Create(
        "pane",
        {.style = WS_CHILD | WS_VISIBLE, .exStyle = WS_EX_LAYOUTRTL, .place = {50, 0, 150, 100}, .parent = main});
    // The distances count from the right edge. The pane ends at 250 on the screen, so 10 to 40
    // becomes 210 to 240.
    const HWND child = recorder.CreateChild("child", pane, {10, 20, 40, 50});
    EXPECT_TRUE(GetWindowLong(child, GWL_EXSTYLE) & WS_EX_LAYOUTRTL) << "children inherit it";
    CRect rect;
    GetWindowRect(child, rect);
    EXPECT_EQ(rect, CRect(210, 120, 240, 150));
    // With two points the rectangle is mapped as a whole, and left stays smaller than right
    // although the direction is reversed.
    MapWindowPoints(nullptr, pane, reinterpret_cast<POINT*>(&rect), 2);
    EXPECT_EQ(rect, CRect(10, 20, 40, 50));

    Color("main", kWhite);
    Color("pane", kRed);
    Color("child", kGreen);
    recorder.Pump();
    // Seen from main, the pane ends at 150 and the child covers the columns 110 to 139.
    EXPECT_EQ(PixelAt(main, 110, 20), kGreen);
    EXPECT_EQ(PixelAt(main, 139, 49), kGreen);
    EXPECT_EQ(PixelAt(main, 140, 49), kRed);
    Color("pane", kBlue);
    // Five columns from the right edge, so in main these are 145 to 149, and the left side keeps
    // its red.
    InvalidateRect(pane, CRect(0, 0, 5, 5), TRUE);
    recorder.Pump();
    EXPECT_EQ(painted["pane"], CRect(0, 0, 5, 5));
    EXPECT_EQ(PixelAt(main, 149, 0), kBlue);
    EXPECT_EQ(PixelAt(main, 50, 0), kRed);

    POINT pressed{};
    recorder.Handle("child", WM_LBUTTONDOWN, [&](HWND, WPARAM, LPARAM lParam) {
        pressed = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
        return LRESULT{0};
    });
    // The last column of the child on the screen, 239, is its column 0.
    PressButton(239, 120);
    ReleaseButton(239, 120);
    recorder.Pump();
    EXPECT_EQ(pressed.x, 0);

    // Children keep their distance from the right edge.
    MoveWindow(pane, 50, 0, 150, 100, TRUE);
    recorder.Pump();
    // The pane now ends at 200, so the child moved to 160 to 190 without being asked to, and its
    // old place shows the pane.
    EXPECT_EQ(PixelAt(main, 189, 49), kGreen);
    EXPECT_EQ(PixelAt(main, 110, 20), kBlue);
}

}  // namespace
