/*
 * Moves or sizes a window with the mouse, either by handing the drag to the desktop or in a
 * message loop of its own. TrackFrame turns the hit code into a row of the edge table, or into
 * none for a plain move, and that choice runs through the rest. In its own loop, Follow computes
 * the wanted rectangle from the one at the start, and MoveTo shows it to the program and then
 * places the window. WM_ENTERSIZEMOVE and WM_EXITSIZEMOVE enclose that loop, but are not sent from
 * here when the desktop takes over.
 */
#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/desktop/Display.h"
#include "platform/windows/frames/NonClientArea.h"
#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/queue/Life.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Placement.h"
#include "platform/windows/tree/Positions.h"

namespace windows {

namespace {

/// Which edges follow the pointer.
struct Edges {
    int hitCode;
    bool left;
    bool top;
    bool right;
    bool bottom;
    UINT message;  ///< WMSZ_ code
    desktop::WindowEdge edge;
};
using desktop::WindowEdge;
// A hit code without a row here, such as HTCAPTION, means a move. No row sets both left and right,
// or both top and bottom, so the opposite edge can stay fixed.
constexpr Edges kEdges[] = {
    {HTLEFT, true, false, false, false, WMSZ_LEFT, WindowEdge::Left},
    {HTRIGHT, false, false, true, false, WMSZ_RIGHT, WindowEdge::Right},
    {HTTOP, false, true, false, false, WMSZ_TOP, WindowEdge::Top},
    {HTTOPLEFT, true, true, false, false, WMSZ_TOPLEFT, WindowEdge::TopLeft},
    {HTTOPRIGHT, false, true, true, false, WMSZ_TOPRIGHT, WindowEdge::TopRight},
    {HTBOTTOM, false, false, false, true, WMSZ_BOTTOM, WindowEdge::Bottom},
    {HTBOTTOMLEFT, true, false, false, true, WMSZ_BOTTOMLEFT, WindowEdge::BottomLeft},
    {HTBOTTOMRIGHT, false, false, true, true, WMSZ_BOTTOMRIGHT, WindowEdge::BottomRight},
};

// Takes the whole distance since the press, not the last step, so clamping at a limit leaves no
// error behind. With a left edge at 100, a right one at 400 and a distance of 50, the width
// becomes 250 and left 150; with a minimum width of 280, left stops at 120 and right stays at 400.
CRect Follow(const CRect& start, const Edges* edges, CSize distance, const MINMAXINFO& limits) {
    if (!edges) {
        return start + distance;
    }
    // std::clamp requires an upper bound no lower than the lower one. The program can have a say
    // in these limits, so a maximum below the minimum is raised to it.
    const auto width = [&](int wanted) {
        return std::clamp<int>(wanted, limits.ptMinTrackSize.x,
                               std::max(limits.ptMinTrackSize.x, limits.ptMaxTrackSize.x));
    };
    const auto height = [&](int wanted) {
        return std::clamp<int>(wanted, limits.ptMinTrackSize.y,
                               std::max(limits.ptMinTrackSize.y, limits.ptMaxTrackSize.y));
    };
    CRect rect = start;
    if (edges->left) {
        rect.left = rect.right - width(start.Width() - distance.cx);
    } else if (edges->right) {
        rect.right = rect.left + width(start.Width() + distance.cx);
    }
    if (edges->top) {
        rect.top = rect.bottom - height(start.Height() - distance.cy);
    } else if (edges->bottom) {
        rect.bottom = rect.top + height(start.Height() + distance.cy);
    }
    return rect;
}

/// The program may change the rectangle, which is on the screen, before the window takes it.
void MoveTo(HWND handle, CRect rect, const Edges* edges) {
    // The handler may edit the rectangle in place, and it may also destroy the window, hence the
    // lookup only afterwards.
    SendMessage(handle, edges ? WM_SIZING : WM_MOVING, edges ? edges->message : 0, reinterpret_cast<LPARAM>(&rect));
    const Window* window = Find(handle);
    if (!window) {
        return;
    }
    // SetWindowPos counts a child's position from its parent's client area. With that area's
    // corner at (200, 100) on the screen, a target at (250, 130) becomes (50, 30).
    const CPoint corner = window->IsTopLevel() ? CPoint() : CPoint(ClientOrigin(*window->parent));
    rect -= corner;
    SetWindowPos(handle, nullptr, rect.left, rect.top, rect.Width(), rect.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
}

/// Waits until the pointer moves with the button still down. Handed a mere click, the window manager would wait for a
/// release that has already happened, and swallow the next press.
bool BecomesDrag(HWND handle, CPoint start) {
    MousePress<int> press;
    press.Begin(handle);
    const LoopScope loop;
    MSG message{};
    bool moves = false;
    while (!moves && press && message.message != WM_LBUTTONUP) {
        if (!GetMessage(&message, nullptr, 0, 0)) {
            // GetMessage has taken WM_QUIT off the queue. It is posted again so that the loops
            // further out end too.
            PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        if (message.message == WM_MOUSEMOVE) {
            // WM_MOUSEMOVE can arrive without any motion, so the position decides.
            moves = start != message.pt;
        } else if (message.message != WM_LBUTTONUP) {
            DispatchMessage(&message);
        }
    }
    return press && moves;
}

}  // namespace

void TrackFrame(HWND handle, int hitCode, POINT screen) {
    const Window* window = Find(handle);
    if (!window || (window->style & WS_MAXIMIZE)) {
        return;
    }
    const Edges* found = std::ranges::find(kEdges, hitCode, &Edges::hitCode);
    const Edges* edges = found == std::end(kEdges) ? nullptr : found;
    // Main windows get the desktop's own ways, such as tiling at the screen's edges. Owned ones are followed here,
    // because docking needs to hear of every step.
    if (window->IsTopLevel() && !window->owner) {
        desktop::Display& display = desktop::Display::Instance();
        // When the button is already up there is nothing to wait for, and the desktop is asked
        // right away. If it declines, the loop below does the work.
        if (display.MovesWindows() && GetKeyState(VK_LBUTTON) < 0 && !BecomesDrag(handle, screen)) {
            return;
        }
        if (edges ? display.StartResize(handle, edges->edge) : display.StartMove(handle)) {
            return;
        }
    }

    SendMessage(handle, WM_ENTERSIZEMOVE, 0, 0);
    // The program has just run its own code and may have destroyed the window.
    if (!IsWindow(handle)) {
        return;
    }
    const MINMAXINFO limits = AskSizeLimits(handle);
    CRect start;
    GetWindowRect(handle, &start);
    MousePress<int> press;
    press.BeginLoop(handle);
    const LoopScope loop;
    MSG message;
    bool isPlaced = false;
    // Capture is what keeps the drag alive: once it is released or another window takes it, the
    // loop ends with the window not placed.
    while (!isPlaced && GetCapture() == handle) {
        if (!GetMessage(&message, nullptr, 0, 0)) {
            PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        if (message.message == WM_MOUSEMOVE || message.message == WM_LBUTTONUP) {
            isPlaced = message.message == WM_LBUTTONUP;
            const CSize distance = CPoint(message.pt) - screen;
            if (const CRect target = Follow(start, edges, distance, limits); distance.cx || distance.cy) {
                MoveTo(handle, target, edges);
            }
        } else if (message.message == WM_RBUTTONDOWN ||
                   (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE)) {
            UseUpReleases();
            // This ends the loop with isPlaced still false, which leads to the way back below.
            ReleaseCapture();
        } else if (message.message != WM_LBUTTONDOWN) {  // the click that places it is no click on it
            TranslateMessage(&message);
            DispatchMessage(&message);
        }
    }
    // Capture still held means the window was placed or the program is quitting, and it stays
    // where it is. No capture at all means called off, and the start rectangle returns. If another
    // window has the capture, the last step is kept.
    if (GetCapture() == handle) {
        ReleaseCapture();
    } else if (!GetCapture() && !isPlaced) {
        MoveTo(handle, start, edges);  // called off
    }
    SendMessage(handle, WM_EXITSIZEMOVE, 0, 0);
}

}  // namespace windows
