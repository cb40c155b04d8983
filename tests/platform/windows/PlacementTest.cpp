/*
 * Checks window geometry, stacking order and show states by making Win32 calls and comparing the
 * outcome with exact rectangles, orders and messages. The fixture gives each test a visible popup
 * and one child of it, and further windows come from the same recorder, which finds handlers by
 * window name and so applies them to windows created later under that name. Mouse, keyboard and
 * desktop events are queued first and take effect when the recorder pumps, so a test pumps before
 * it looks at their results. Direct calls such as MoveWindow are checked at once.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/base/Geometry.h"
#include "tests/platform/windows/Recorder.h"

namespace {

// With SWP_NOZORDER the null insert-after argument of the calls below is ignored, so a batched
// move changes position and size but neither stacking nor activation.
constexpr UINT kInPlace = SWP_NOZORDER | SWP_NOACTIVATE;

// The expectations rest on "main" having its corner at (100, 100): the child at (10, 20) in it
// then covers (110, 120) to (210, 170) on the screen. A different default place in the recorder
// would shift most numbers here.
class Placement : public testing::Test {
protected:
    // The result is in screen coordinates, also for a child, whose own place is given relative to
    // its parent.
    static CRect RectOf(HWND window) {
        CRect rect;
        GetWindowRect(window, rect);
        return rect;
    }
    // Client coordinates start at the window's own client corner, so left and top are 0 and only
    // the size tells something.
    static CRect ClientOf(HWND window) {
        CRect rect;
        GetClientRect(window, rect);
        return rect;
    }

    // Members are initialized in the order of declaration: the recorder has to exist before it
    // creates windows, and "main" before it can be a parent.
    Recorder recorder;
    HWND main = recorder.Create("main", {.style = WS_POPUP | WS_VISIBLE});
    HWND child = recorder.CreateChild("child", main, {10, 20, 110, 70});
};

TEST_F(Placement, BatchMovesNothingBeforeItsEnd) {
    // A child of the child, so that the batch moves a window together with its own parent.
    const HWND other = recorder.CreateChild("other", child, {0, 0, 10, 10});
    // The count is a first guess, not a limit. Three moves follow, and as the batch may be
    // reallocated when it grows, the handle returned by each call replaces the one before.
    HDWP batch = BeginDeferWindowPos(1);
    batch = DeferWindowPos(batch, child, nullptr, 50, 50, 20, 20, kInPlace);
    // A window that is gone costs only its own move.
    batch = DeferWindowPos(batch, reinterpret_cast<HWND>(INT_PTR{12345}), nullptr, 0, 0, 1, 1, kInPlace);
    batch = DeferWindowPos(batch, other, nullptr, 5, 5, 7, 7, kInPlace);
    // Still the starting place, 100 + 10 and 100 + 20, although the move has been queued.
    EXPECT_EQ(RectOf(child), CRect(110, 120, 210, 170));
    EXPECT_TRUE(EndDeferWindowPos(batch));
    EXPECT_EQ(RectOf(child), CRect(150, 150, 170, 170));
    // The offset (5, 5) counts from where the parent stands after the batch: 150 + 5 = 155, and
    // 155 + 7 = 162.
    EXPECT_EQ(RectOf(other), CRect(155, 155, 162, 162));
    // Ending a batch uses up its handle, so a second end has to fail.
    EXPECT_FALSE(EndDeferWindowPos(batch));
}

TEST_F(Placement, HandlersMayChangeTheMoveAndTheClientArea) {
    // This message comes before the move is carried out, and what the handler writes into the
    // structure replaces what the caller asked for. The y of 0 and the height of 40 are left alone
    // and come from MoveWindow.
    recorder.Handle("child", WM_WINDOWPOSCHANGING, [](HWND, WPARAM, LPARAM lParam) {
        auto& position = *reinterpret_cast<WINDOWPOS*>(lParam);
        position.x = 30;
        position.cx = 200;
        // Were one of these flags set, the values written above would be ignored.
        position.flags &= ~(SWP_NOSIZE | SWP_NOMOVE);
        return LRESULT{0};
    });
    recorder.Handle("child", WM_NCCALCSIZE, [](HWND window, WPARAM wParam, LPARAM lParam) {
        // The default handling has to come first: it turns the window rectangle into the client
        // rectangle in place, and the handler then takes its strip from that result.
        DefWindowProc(window, WM_NCCALCSIZE, wParam, lParam);
        // The cast holds for both forms of the message, as NCCALCSIZE_PARAMS begins with the same
        // rectangle that is passed alone when wParam is FALSE.
        reinterpret_cast<RECT*>(lParam)->right -= 25;  // a button of the program's own
        return LRESULT{0};
    });
    MoveWindow(child, 0, 0, 10, 40, TRUE);
    // x is 100 + 30 and the width 200, both from the handler, while the requested x of 0 and width
    // of 10 are gone.
    EXPECT_EQ(RectOf(child), CRect(130, 100, 330, 140));
    // 200 less the 25 that the handler keeps for itself leaves 175.
    EXPECT_EQ(ClientOf(child), CRect(0, 0, 175, 40));
}

TEST_F(Placement, OrderOfSiblingsAndOwnedWindows) {
    const HWND second = recorder.CreateChild("second", main, {0, 0, 10, 10});
    const HWND third = recorder.CreateChild("third", main, {0, 0, 10, 10});
    // Lists siblings from the top of the stack to the bottom. A null parent makes it walk the
    // top-level windows instead.
    const auto order = [](HWND parent) {
        std::vector<HWND> windows;
        for (HWND window = GetTopWindow(parent); window; window = GetWindow(window, GW_HWNDNEXT)) {
            windows.push_back(window);
        }
        return windows;
    };
    EXPECT_THAT(order(main), testing::ElementsAre(child, second, third)) << "as created";
    BringWindowToTop(third);
    EXPECT_THAT(order(main), testing::ElementsAre(third, child, second));
    // The second argument names the window that is to stand directly above, so "third" goes from
    // the top to just below "second".
    SetWindowPos(third, second, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
    EXPECT_THAT(order(main), testing::ElementsAre(child, second, third));
    SetWindowPos(child, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
    EXPECT_THAT(order(main), testing::ElementsAre(second, third, child));

    const HWND owned = recorder.Create("owned", {.style = WS_POPUP | WS_VISIBLE, .parent = main});
    const HWND other = recorder.Create("other", {.style = WS_POPUP | WS_VISIBLE});
    const HWND topmost = recorder.Create("topmost", {.style = WS_POPUP | WS_VISIBLE});
    SetWindowPos(topmost, HWND_TOPMOST, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    // Activating the owner raises its owned window along with it, and an owned window stays above
    // its owner. Both pass "other", but not the topmost window, which forms a layer of its own.
    SetForegroundWindow(main);
    EXPECT_THAT(order(nullptr), testing::ElementsAre(topmost, owned, main, other));
    SetWindowPos(topmost, HWND_NOTOPMOST, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    SetForegroundWindow(other);
    // Once "topmost" has lost its special rank, an activated window can get in front of it.
    EXPECT_EQ(order(nullptr).front(), other);
}

// The size computed in advance for a style and the frame that a real window of that style gets
// must match, or programs that size windows by their content would end up with the wrong client
// area.
TEST_F(Placement, FrameSizesAgree) {
    const std::pair<DWORD, DWORD> styles[] = {{WS_OVERLAPPEDWINDOW, 0},
                                              {WS_POPUP | WS_CAPTION | WS_SYSMENU, 0},
                                              {WS_POPUP | WS_CAPTION | WS_SYSMENU, WS_EX_TOOLWINDOW},
                                              {WS_POPUP | WS_BORDER, WS_EX_CLIENTEDGE},
                                              {WS_POPUP, WS_EX_STATICEDGE}};
    for (const auto& [style, exStyle] : styles) {
        CRect wanted(0, 0, 320, 200);
        // The wanted client area grows outwards by the frame, so left and top become zero or
        // negative while the client corner stays at the origin.
        AdjustWindowRectEx(wanted, style, FALSE, exStyle);
        const HWND window = recorder.Create(
            "window",
            {.style = style, .exStyle = exStyle, .place = CRect(CPoint(200, 200), wanted.Size()), .parent = nullptr});
        EXPECT_EQ(ClientOf(window), CRect(0, 0, 320, 200)) << std::hex << style << " " << exStyle;
        CPoint corner;
        ClientToScreen(window, &corner);
        // Subtracting a negative left moves inwards: a frame with left -8 and top -30 would put
        // the client corner at (208, 230).
        EXPECT_EQ(corner, CPoint(200 - wanted.left, 200 - wanted.top));
    }
}

TEST_F(Placement, StatesAndTheWayBack) {
    const HWND frame = recorder.Create("frame", {.place = {50, 60, 450, 360}});
    std::vector<WPARAM> kinds;
    recorder.Handle("frame", WM_SIZE, [&](HWND, WPARAM wParam, LPARAM) {
        // Runs of the same kind count once, so the list holds changes of state rather than the
        // number of size messages.
        if (kinds.empty() || kinds.back() != wParam) {  // the desktop may correct the size of a maximized window
            kinds.push_back(wParam);
        }
        return LRESULT{0};
    });
    ShowWindow(frame, SW_SHOW);
    ShowWindow(frame, SW_SHOWMAXIMIZED);
    EXPECT_TRUE(IsZoomed(frame));
    recorder.Pump();
    WINDOWPLACEMENT placement{};
    GetWindowPlacement(frame, &placement);
    EXPECT_EQ(placement.showCmd, static_cast<UINT>(SW_SHOWMAXIMIZED));
    // While the window is maximized, its normal position keeps the rectangle to which it will
    // return.
    EXPECT_EQ(CRect(placement.rcNormalPosition), CRect(50, 60, 450, 360));
    ShowWindow(frame, SW_MINIMIZE);
    EXPECT_TRUE(IsIconic(frame));
    recorder.Pump();
    EXPECT_NE(GetActiveWindow(), frame);
    // Restoring undoes one step at a time: from minimized back to maximized here, and from
    // maximized to the normal place with the next call.
    ShowWindow(frame, SW_RESTORE);
    EXPECT_TRUE(IsZoomed(frame)) << "back to what it was";
    ShowWindow(frame, SW_RESTORE);
    recorder.Pump();
    EXPECT_EQ(RectOf(frame), CRect(50, 60, 450, 360));
    EXPECT_THAT(kinds,
                testing::ElementsAre(SIZE_RESTORED, SIZE_MAXIMIZED, SIZE_MINIMIZED, SIZE_MAXIMIZED, SIZE_RESTORED));

    placement.rcNormalPosition = {70, 80, 300, 280};
    // The structure still says maximized from the query above, so the command must be replaced too
    // for the new rectangle to show.
    placement.showCmd = SW_SHOWNORMAL;
    SetWindowPlacement(frame, &placement);
    EXPECT_EQ(RectOf(frame), CRect(70, 80, 300, 280));
}

/// Some desktops first place the window, and then say that they have maximized it; others the other way round.
TEST_F(Placement, AWindowThatTheDesktopMaximizesKnowsWhereItReturnsTo) {
    using desktop::ShowState;
    CRect whole;
    SystemParametersInfo(SPI_GETWORKAREA, 0, &whole, 0);
    // Both places are derived from the full work area, so they must be computed before it is
    // trimmed below. They share edges with it, which makes them resemble a maximized window more
    // than the small rectangle does.
    const CRect lowerHalf(whole.left, whole.CenterPoint().y, whole.right, whole.bottom);
    // With a work area 1000 high this starts 200 below its top.
    const CRect nearlyWhole(whole.left, whole.top + whole.Height() / 5, whole.right, whole.bottom);
    whole.top += 20;     // less than this layer takes a caption for
    whole.bottom -= 40;  // a bar that no work area tells of
    for (const ShowState state : {ShowState::Maximized, ShowState::FullScreen}) {
        for (const auto& [isPlacedFirst, place] : {std::pair(true, CRect(50, 60, 450, 360)),
                                                   {false, CRect(50, 60, 450, 360)},
                                                   {true, lowerHalf},
                                                   {true, nearlyWhole}}) {
            SCOPED_TRACE(testing::Message() << isPlacedFirst << ' ' << place.Width() << ' ' << place.Height());
            const HWND frame = recorder.Create("frame", {.place = place});
            ShowWindow(frame, SW_SHOW);
            recorder.Pump();
            // The same two pieces of news in either order must lead to the same result. In this
            // order the large rectangle arrives while the window still counts as normal.
            std::vector<desktop::EventDetail> news{desktop::GeometryChanged{whole}, desktop::StateChanged{state}};
            if (!isPlacedFirst) {
                std::swap(news.front(), news.back());
            }
            for (const desktop::EventDetail& detail : news) {
                desktop::Display::Instance().Simulate({frame, 0, detail});
            }
            recorder.Pump();
            EXPECT_TRUE(IsZoomed(frame));
            WINDOWPLACEMENT placement{};
            GetWindowPlacement(frame, &placement);
            // The rectangle that the desktop assigned must not have replaced the place from
            // before.
            EXPECT_EQ(CRect(placement.rcNormalPosition), place);
            DestroyWindow(frame);
        }
    }
}

TEST_F(Placement, SizeLimitsOfTheProgramHold) {
    // The handler is set before the window exists, so the limit applies from its creation on.
    recorder.Handle("frame", WM_GETMINMAXINFO, [](HWND, WPARAM, LPARAM lParam) {
        reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = {300, 250};
        return LRESULT{0};
    });
    const HWND frame = recorder.Create("frame", {});
    MoveWindow(frame, 0, 0, 100, 100, TRUE);
    // Both requested sides of 100 are below the minimum and are raised to it.
    EXPECT_EQ(RectOf(frame).Size(), CSize(300, 250));
}

TEST_F(Placement, FramesMaximizeOnTheirOwnMonitor) {
    const CPoint corner(GetSystemMetrics(SM_CXVIRTUALSCREEN) - 200, 300);  // on the rightmost monitor
    MONITORINFO monitor{};
    // GetMonitorInfo fails unless the size has been filled in.
    monitor.cbSize = sizeof monitor;
    GetMonitorInfo(MonitorFromPoint(corner, MONITOR_DEFAULTTONEAREST), &monitor);
    const HWND frame = recorder.Create("frame", {.place = {corner.x, corner.y, corner.x + 150, corner.y + 100}});
    ShowWindow(frame, SW_SHOWMAXIMIZED);
    // Just the centre of the work area is asked for, so frame borders or a corrected size do not
    // matter.
    EXPECT_TRUE(RectOf(frame).PtInRect(CRect(monitor.rcWork).CenterPoint()));
    ShowWindow(frame, SW_RESTORE);

    // What the program wants counts from the monitor's corner, also when it comes out of the task bar.
    recorder.Handle("frame", WM_GETMINMAXINFO, [](HWND, WPARAM, LPARAM lParam) {
        reinterpret_cast<MINMAXINFO*>(lParam)->ptMaxPosition = {10, 20};
        reinterpret_cast<MINMAXINFO*>(lParam)->ptMaxSize = {600, 500};
        return LRESULT{0};
    });
    ShowWindow(frame, SW_MINIMIZE);
    ShowWindow(frame, SW_SHOWMAXIMIZED);
    // The offset counts from the whole monitor, not from its work area. On a monitor whose corner
    // is (1920, 0), the window would cover (1930, 20) to (2530, 520).
    EXPECT_EQ(RectOf(frame), CRect(CRect(monitor.rcMonitor).TopLeft() + CSize(10, 20), CSize(600, 500)));
}

TEST_F(Placement, DraggingAnEdgeOrACaption) {
    const HWND tool = recorder.Create("tool", {.style = WS_POPUP | WS_CAPTION | WS_THICKFRAME | WS_VISIBLE,
                                               .exStyle = WS_EX_TOOLWINDOW,
                                               .place = {500, 100, 700, 300},
                                               .parent = main});
    recorder.Pump();
    recorder.Only({WM_ENTERSIZEMOVE, WM_EXITSIZEMOVE, WM_MOVING, WM_SIZING});
    // Drops what creation has recorded, so that the next Take returns the messages of the drag
    // alone.
    recorder.Take();
    // The point is 12 below the top edge, in the caption. The whole drag is queued before pumping,
    // because the press starts a loop that runs until the button is released.
    PressButton(600, 112);
    MovePointer(620, 142);
    ReleaseButton(620, 142);
    recorder.Pump();
    EXPECT_EQ(RectOf(tool), CRect(520, 130, 720, 330));
    EXPECT_THAT(recorder.Take(), testing::ElementsAre("tool: WM_ENTERSIZEMOVE", "tool: WM_MOVING", "tool: WM_MOVING",
                                                      "tool: WM_EXITSIZEMOVE"));
    // The program has a say in each step: here the width is fixed.
    recorder.Handle("tool", WM_SIZING, [](HWND, WPARAM edge, LPARAM lParam) {
        EXPECT_EQ(edge, WMSZ_BOTTOMRIGHT);
        reinterpret_cast<RECT*>(lParam)->right = 720;
        // TRUE says that the rectangle has been changed.
        return LRESULT{TRUE};
    });
    // Two pixels inside the corner (720, 330), so both edges are dragged. Moving by (50, 50) would
    // give (770, 380), and the handler puts the right edge back to 720.
    PressButton(718, 328);
    MovePointer(768, 378);
    ReleaseButton(768, 378);
    recorder.Pump();
    EXPECT_EQ(RectOf(tool), CRect(520, 130, 720, 380));
    // Called off, it goes back, and what has called it off does nothing else.
    recorder.Only({WM_KEYDOWN, WM_RBUTTONDOWN, WM_CONTEXTMENU});
    recorder.Take();
    for (const bool isByKey : {true, false}) {
        PressButton(620, 142);
        MovePointer(640, 172);
        if (isByKey) {
            PressKey(VK_ESCAPE);
            ReleaseKey(VK_ESCAPE);
        } else {
            PressButton(640, 172, desktop::MouseButton::Right);
            ReleaseButton(640, 172, desktop::MouseButton::Right);
        }
        // The pointer goes on and the button comes up after the move has been called off, and
        // neither may move the window again.
        MovePointer(660, 202);
        ReleaseButton(660, 202);
        recorder.Pump();
        EXPECT_EQ(RectOf(tool), CRect(520, 130, 720, 380));
        EXPECT_THAT(recorder.Take(), testing::IsEmpty());
    }
    // Chosen in the menu, the move ends with a click, which is none on the window.
    recorder.Only({WM_LBUTTONDOWN, WM_RBUTTONDOWN, WM_CONTEXTMENU});
    // The right button calls the move off and the left one completes it. The left one has to come
    // last, since it leaves the window 20 and 30 further on and both expectations start from the
    // same rectangle.
    for (const auto button : {desktop::MouseButton::Right, desktop::MouseButton::Left}) {
        MovePointer(620, 142);
        recorder.Pump();
        MovePointer(640, 172);
        PressButton(640, 172, button);
        ReleaseButton(640, 172, button);
        // SendMessage returns only when the move has ended, so the input that ends it is queued
        // beforehand. The point passed along is where the move starts, which makes the way (640 -
        // 620, 172 - 142).
        SendMessage(tool, WM_SYSCOMMAND, SC_MOVE, MAKELPARAM(620, 142));
        recorder.Pump();
        const CSize way = button == desktop::MouseButton::Left ? CSize(20, 30) : CSize();
        EXPECT_EQ(RectOf(tool), CRect(520, 130, 720, 380) + way);
        EXPECT_THAT(recorder.Take(), testing::IsEmpty());
    }
}

TEST_F(Placement, PointsBetweenWindows) {
    const HWND inner = recorder.CreateChild("inner", child, {5, 5, 30, 30});
    POINT point{1, 2};
    MapWindowPoints(inner, main, &point, 1);
    // The corners add up through the parents: 1 + 5 + 10 = 16 and 2 + 5 + 20 = 27.
    EXPECT_EQ(CPoint(point), CPoint(16, 27));
    ClientToScreen(main, &point);
    EXPECT_EQ(CPoint(point), CPoint(116, 127));
    ScreenToClient(inner, &point);
    EXPECT_EQ(CPoint(point), CPoint(1, 2));
}

TEST_F(Placement, WhatStoodOnAScreenThatHasGoneComesBackWholly) {
    MoveWindow(main, 20'000, 150, 300, 200, TRUE);
    recorder.Pump();
    // The event names no window, as a change of screens concerns them all.
    desktop::Display::Instance().Simulate({nullptr, 0, desktop::ScreensChanged{}});
    recorder.Pump();
    MONITORINFO monitor{};
    monitor.cbSize = sizeof monitor;
    // With MONITOR_DEFAULTTONULL a window still off every screen finds no monitor, the work area
    // stays empty and the check below fails.
    GetMonitorInfo(MonitorFromWindow(main, MONITOR_DEFAULTTONULL), &monitor);
    // An intersection equal to the window itself means that no part of it sticks out of the work
    // area.
    EXPECT_EQ(RectOf(main) & CRect(monitor.rcWork), RectOf(main));
    EXPECT_EQ(RectOf(main).Size(), CSize(300, 200));
}

TEST_F(Placement, RegionsShapeWindowsForEyeAndMouse) {
    // The region counts from the window's corner and so covers (110, 120) to (160, 170) on the
    // screen. SetWindowRgn takes over ownership, so the test does not delete it.
    SetWindowRgn(child, CreateRectRgn(0, 0, 50, 50), TRUE);
    EXPECT_EQ(WindowFromPoint({115, 125}), child);
    // Inside the child's rectangle but outside its region, so the window behind is hit.
    EXPECT_EQ(WindowFromPoint({170, 125}), main);
    SetWindowRgn(child, nullptr, TRUE);
    EXPECT_EQ(WindowFromPoint({170, 125}), child);
}

}  // namespace
