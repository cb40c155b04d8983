#include "platform/windows/display/DesktopEvents.h"

#include <algorithm>

#include "platform/base/Geometry.h"
#include "platform/windows/display/AppBar.h"
#include "platform/windows/display/DisplayLink.h"
#include "platform/windows/display/Metrics.h"
#include "platform/windows/display/Screen.h"
#include "platform/windows/display/SessionEnd.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/input/Pointer.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/queue/RunLater.h"
#include "platform/windows/tree/Positions.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

namespace {

/// As a maximized window does: from side to side, and nearly so the other way. The desktop's own frame takes a strip
/// there, and so do its bars, of which nothing is known with several screens. Half a screen is not enough.
bool FillsScreen(const Window& window) {
    MONITORINFO monitor{};
    monitor.cbSize = sizeof monitor;
    GetMonitorInfo(MonitorFromWindow(window.handle, MONITOR_DEFAULTTONEAREST), &monitor);
    const CRect room = monitor.rcWork;
    const CRect filled = room & window.rect;
    const auto isNearly = [](int length, int whole) { return 4 * length >= 3 * whole; };
    return (filled.Width() == room.Width() && isNearly(filled.Height(), room.Height())) ||
           (filled.Height() == room.Height() && isNearly(filled.Width(), room.Width()));
}

void MoveAsOnDisplay(HWND window, const CRect& rect) {
    SetWindowPos(window, nullptr, rect.left, rect.top, rect.Width(), rect.Height(),
                 SWP_NOZORDER | SWP_NOACTIVATE | kFromDisplay);
}

void Tell(const desktop::GeometryChanged& changed, HWND handle) {
    const Window* window = Find(handle);
    if (!window || !window->top || (window->style & WS_MINIMIZE)) {
        return;
    }
    const CRect frame = DesktopFrameOf(*window);
    CRect rect = changed.rectangle;
    rect.InflateRect(&frame);
    if (window->top->places.IsAnswer(changed.rectangle) || rect == window->rect) {
        return;
    }
    // The user can have a window nearly as large as the screen without maximizing it.
    if (!FillsScreen(*window) || IsRectEmpty(&window->top->lastNormalRect)) {
        window->top->lastNormalRect = window->normalRect;
    }
    MoveAsOnDisplay(handle, rect);
}

/// The user pressed a button that the desktop drew; programs expect the command before the change.
void Tell(const desktop::StateChanged& changed, HWND handle) {
    using desktop::ShowState;
    Window* const window = Find(handle);
    if (!window || !window->top) {
        return;
    }
    if (changed.state != ShowState::Minimized) {
        window->top->fullScreen = changed.state == ShowState::FullScreen;
    }
    if (window->top->states.IsAnswer(changed.state) || !(window->style & WS_VISIBLE) ||
        changed.state == ShowState::Hidden) {
        return;
    }
    if (changed.state == ShowState::Minimized && window->owner && !(window->style & WS_MINIMIZEBOX)) {
        // Some desktops minimize a dialog with its owner, and would leave it so. The owner hides and shows it.
        return;
    }
    const DWORD before = window->style & (WS_MINIMIZE | WS_MAXIMIZE);
    const DWORD state = changed.state == ShowState::Minimized ? WS_MINIMIZE
                        : changed.state == ShowState::Normal  ? 0
                                                              : WS_MAXIMIZE;
    if (before == state) {
        return;
    }
    // Some desktops first place the window, and then say that they have maximized or restored it.
    const CRect place = window->rect;
    const bool isPlaced = !((before | state) & WS_MINIMIZE) && FillsScreen(*window) == (state == WS_MAXIMIZE);
    if (isPlaced && (state != WS_MAXIMIZE || !IsRectEmpty(&window->top->lastNormalRect))) {
        window->normalRect = state == WS_MAXIMIZE ? window->top->lastNormalRect : window->rect;
    }
    SendMessage(handle, WM_SYSCOMMAND,
                state == WS_MINIMIZE   ? SC_MINIMIZE
                : state == WS_MAXIMIZE ? SC_MAXIMIZE
                                       : SC_RESTORE,
                0);
    if (isPlaced && IsWindow(handle)) {
        MoveAsOnDisplay(handle, place);
    }
}

void Tell(const desktop::CloseRequested&, HWND handle) {
    // From the task bar, too, while he works elsewhere; and he may have to answer a question here.
    NoteUser();
    if (IsWindowEnabled(handle)) {
        PostMessage(handle, WM_SYSCOMMAND, SC_CLOSE, 0);
    }
}

void Tell(const desktop::PopupDismissed&, HWND handle) {
    if (!IsWindow(handle)) {
        return;
    }
    SendMessage(handle, WM_CANCELMODE, 0, 0);
    ClosePointerKeepers();
    // The user no longer sees it. A popup that opened above it would end the connection to the desktop.
    ShowWindow(handle, SW_HIDE);
}

/// From a screen that has gone, and wholly. Windows with a frame of the desktop's are its own business.
void BringBack(const Window& window) {
    if (DesktopFrameOf(window) != RECT{} || IsRectEmpty(&window.rect) || (window.style & (WS_MAXIMIZE | WS_MINIMIZE)) ||
        MonitorFromRect(&window.rect, MONITOR_DEFAULTTONULL)) {
        return;
    }
    MONITORINFO monitor{};
    monitor.cbSize = sizeof monitor;
    GetMonitorInfo(MonitorFromRect(&window.rect, MONITOR_DEFAULTTONEAREST), &monitor);
    const RECT& room = monitor.rcWork;
    SetWindowPos(window.handle, nullptr, std::max(room.left, std::min(window.rect.left, room.right - window.Width())),
                 std::max(room.top, std::min(window.rect.top, room.bottom - window.Height())), 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void Tell(const desktop::ScreensChanged&, HWND) {
    ReportScreenSize();
    // The limits that a program sets may come from the screen.
    for (const HWND handle : ChildrenOf(Desktop())) {
        if (IsWindow(handle)) {
            AskSizeLimits(handle);
        }
        if (Window* const window = Find(handle)) {
            RefreshOnDisplay(*window);
            BringBack(*window);
        }
    }
    const LPARAM size = MAKELPARAM(static_cast<DWORD_PTR>(GetSystemMetrics(SM_CXSCREEN)),
                                   static_cast<DWORD_PTR>(GetSystemMetrics(SM_CYSCREEN)));
    constexpr WPARAM kBitsPerPixel = 32;
    SendMessage(HWND_BROADCAST, WM_DISPLAYCHANGE, kBitsPerPixel, size);
    SendMessage(HWND_BROADCAST, WM_SETTINGCHANGE, SPI_SETWORKAREA, 0);
    TellAppBars();
}

void Tell(const desktop::SessionEnding&, HWND) {
    RunLater(AskAboutSessionEnd);
}

void Tell(const desktop::SessionDecided& decision, HWND) {
    RunLater([ends = decision.ends] { TellSessionEnd(ends); });
}

void Tell(const desktop::ClockChanged&, HWND) {
    SendMessage(HWND_BROADCAST, WM_TIMECHANGE, 0, 0);
}

template <class Detail>
void Tell(const Detail&, HWND) {}

}  // namespace

bool IsInput(const desktop::Event& event) {
    return std::holds_alternative<desktop::MouseInput>(event.detail) ||
           std::holds_alternative<desktop::KeyInput>(event.detail) ||
           std::holds_alternative<desktop::WheelInput>(event.detail) ||
           std::holds_alternative<desktop::TouchInput>(event.detail) ||
           std::holds_alternative<desktop::TextCommitted>(event.detail) ||
           std::holds_alternative<desktop::TextComposed>(event.detail) ||
           std::holds_alternative<desktop::FocusChanged>(event.detail) ||
           std::holds_alternative<desktop::CloseRequested>(event.detail) ||
           std::holds_alternative<desktop::MouseLeft>(event.detail);
}

void HandleNews(const desktop::Event& event) {
    std::visit([&](const auto& detail) { Tell(detail, event.window); }, event.detail);
}

}  // namespace windows
