#pragma once

#include "platform/base/Types.h"

namespace windows {

/// A click of the left button without a mouse, for what presses things in a user's place, as screen readers do. The
/// window gets it from the message loop, with all that belongs to a click, also where another window lies over the
/// place.
void PostClick(HWND window, POINT screen);

}  // namespace windows
