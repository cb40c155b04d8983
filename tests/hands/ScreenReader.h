#pragma once

#include "platform/base/Types.h"

namespace hands {

/// What a screen reader does when its user asks for a press there, or what voice control does: it looks for the
/// accessible object under a point of the screen, from this window down, and calls for its default action. The program
/// takes that from its message loop, like all input. False: there is nothing to be pressed.
bool PressByReader(HWND window, POINT place);

}  // namespace hands
