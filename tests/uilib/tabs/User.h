#pragma once

#include <initializer_list>

#include "platform/app/core/Wnd.h"
#include "platform/base/time/Clock.h"
#include "platform/controls/tips/ToolTipMessages.h"
#include "platform/desktop/Display.h"
#include "tests/hands/Keyboard.h"
#include "tests/hands/Mouse.h"

// Input as the desktop gives it: found by its place, and seen by the windows above its target first.
namespace user {

inline void Pump() {
    MSG message;
    while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
        if (!CWnd::WalkPreTranslateTree(nullptr, &message)) {
            ::TranslateMessage(&message);
            ::DispatchMessage(&message);
        }
    }
}

/// A second between two events makes no double click of them.
inline void Queue(HWND window, desktop::EventDetail detail, DWORD millisecondsLater = 1000) {
    static DWORD time = ::GetTickCount();
    desktop::Display::Instance().Simulate(
        {::GetAncestor(window, GA_ROOT), time += millisecondsLater, std::move(detail)});
}

inline void Send(HWND window, desktop::EventDetail detail) {
    Queue(window, std::move(detail));
    Pump();
}

inline void Mouse(const CWnd& window, CPoint point, desktop::MouseButton button = desktop::MouseButton::None,
                  bool pressed = false) {
    window.ClientToScreen(&point);
    Send(window, desktop::MouseInput{point, button, pressed});
}

inline void Press(const CWnd& window, CPoint point) {
    Mouse(window, point);
    Mouse(window, point, desktop::MouseButton::Left, true);
}

inline void Release(const CWnd& window, CPoint point) {
    Mouse(window, point, desktop::MouseButton::Left, false);
}

/// The window may be gone after the press.
inline void Click(const CWnd& window, CPoint point) {
    window.ClientToScreen(&point);
    const HWND root = ::GetAncestor(window, GA_ROOT);
    Send(root, desktop::MouseInput{point, desktop::MouseButton::None, false});
    // Some controls wait for the release while they handle the press.
    Queue(root, desktop::MouseInput{point, desktop::MouseButton::Left, true});
    Send(root, desktop::MouseInput{point, desktop::MouseButton::Left, false});
}

inline void Drag(const CWnd& window, CPoint from, CPoint to) {
    window.ClientToScreen(&from);
    window.ClientToScreen(&to);
    const HWND root = ::GetAncestor(window, GA_ROOT);
    for (const desktop::EventDetail& event : hands::DragTo(from, to)) {
        Send(root, event);
    }
    Send(root, hands::ButtonUp(to));
}

/// From the first point to the last, all on the screen. The events are queued together, since a drag of data has a
/// message loop of its own.
inline void DragAlong(HWND window, std::initializer_list<CPoint> points) {
    const auto queue = [window](CPoint point, desktop::MouseButton button = desktop::MouseButton::None,
                                bool pressed = false) {
        Queue(window, desktop::MouseInput{point, button, pressed});
        // Moves that follow each other are merged; a key between them keeps them apart.
        Queue(window, hands::KeyUp(VK_PAUSE));
    };
    queue(*points.begin());
    Pump();
    queue(*points.begin(), desktop::MouseButton::Left, true);
    for (const CPoint& point : points) {
        queue(point);
    }
    queue(*std::rbegin(points), desktop::MouseButton::Left, false);
    Pump();
}

/// The window may be gone after the first click.
inline void DoubleClick(const CWnd& window, CPoint point) {
    window.ClientToScreen(&point);
    const HWND root = ::GetAncestor(window, GA_ROOT);
    const hands::Events events = hands::DoubleClick(point);
    Send(root, events.front());
    for (auto event = events.begin() + 1; event != events.end(); ++event) {
        Queue(root, *event, 50);
    }
    Pump();
}

/// Positive: away from the user.
inline void Wheel(const CWnd& window, CPoint point, int notches) {
    window.ClientToScreen(&point);
    for (const desktop::EventDetail& event : hands::Wheel(point, notches)) {
        Send(window, event);
    }
}

inline void Click(const CWnd& window) {
    CRect rect;
    window.GetClientRect(&rect);
    Click(window, rect.CenterPoint());
}

/// Presses the keys together, the first one first.
inline void Keys(std::initializer_list<int> keys) {
    const HWND window = ::GetActiveWindow();
    for (const int key : keys) {
        Send(window, hands::KeyDown(key));
    }
    for (auto key = std::rbegin(keys); key != std::rend(keys); ++key) {
        Send(window, hands::KeyUp(*key));
    }
}

/// Into the window with the keyboard.
inline void Type(std::u16string_view text) {
    hands::Type(text, [](desktop::EventDetail detail) { Send(::GetActiveWindow(), std::move(detail)); });
}

/// Lets timers run until it holds. False: it never did.
template <class Condition>
bool WaitFor(Condition holds) {
    for (int ticks = 0; ticks < 3000 && !holds(); ++ticks) {
        ::Sleep(10);
        Pump();
    }
    return holds();
}

/// Rests the mouse there until a tip says this.
inline bool WaitForTip(const CWnd& window, CPoint point, const CString& text) {
    return WaitFor([&] {
        Mouse(window, point);  // again and again, since the desktop tells of its own pointer, too
        for (HWND tip = nullptr; (tip = ::FindWindowEx(nullptr, tip, TOOLTIPS_CLASS, nullptr));) {
            CString said;
            CWnd::FromHandle(tip)->GetWindowText(said);
            if (::IsWindowVisible(tip) && said == text) {
                return true;
            }
        }
        return false;
    });
}

}  // namespace user
