#pragma once

#include "platform/windows/input/Input.h"
#include "platform/windows/input/MousePress.h"

namespace windows {

/// The window gets the mouse for a loop that moves something along with it. What a press has begun ends with the press;
/// what a command has begun lasts until the next click. In both cases the loop is over when the window loses the mouse.
inline void FollowMouse(HWND window, MousePress<int>& press) {
    if (GetKeyState(VK_LBUTTON) < 0) {
        press.Begin(window);
    } else {
        SetCapture(window);
    }
}

}  // namespace windows
