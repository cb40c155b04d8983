#pragma once

// Input as the desktop reports it, on the screen; and the program's loop.

#include <algorithm>
#include <vector>

#include "platform/app/core/WinThread.h"
#include "platform/app/core/Wnd.h"
#include "platform/base/time/Clock.h"
#include "platform/desktop/Display.h"
#include "tests/hands/Keyboard.h"

namespace user {

inline void Simulate(const desktop::EventDetail& detail) {
    desktop::Display::Instance().Simulate({nullptr, ::GetTickCount(), detail});
}
inline void MoveTo(POINT point) {
    Simulate(desktop::MouseInput{point, desktop::MouseButton::None, false});
}
inline void Button(POINT point, bool pressed) {
    Simulate(desktop::MouseInput{point, desktop::MouseButton::Left, pressed});
}
inline void Pump() {
    for (MSG message; ::PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE);) {
        AfxGetThread()->PumpMessage();
    }
}
inline void Click(POINT point) {
    Button(point, true);
    Button(point, false);
    Pump();
}
/// All go down in this order, and up in the other. They wait for the program's loop.
inline void QueueKeys(std::vector<int> keys) {
    for (const bool pressed : {true, false}) {
        for (const int key : keys) {
            Simulate(hands::Key(key, pressed));
        }
        std::ranges::reverse(keys);
    }
}
inline void Keys(std::vector<int> keys) {
    QueueKeys(std::move(keys));
    Pump();
}

inline CRect PlaceOf(const CWnd* window) {
    CRect place;
    window->GetWindowRect(&place);
    return place;
}
inline CRect ClientOf(const CWnd* window) {
    CRect place;
    window->GetClientRect(&place);
    window->ClientToScreen(&place);
    return place;
}
inline CString TextOf(const CWnd* window) {
    CString text;
    window->GetWindowText(text);
    return text;
}

}  // namespace user
