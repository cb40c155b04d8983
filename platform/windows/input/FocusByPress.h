#pragma once

#include "platform/base/Types.h"
#include "platform/windows/input/VirtualKeys.h"

namespace windows {

/// Gives the keyboard to `taker`, because `pressed` was. Answers false when the press is over: whoever had the keyboard
/// may have asked the user something, or ended the window.
bool FocusByPress(HWND pressed, HWND taker, int button = VK_LBUTTON);

}  // namespace windows
