#pragma once

#include <functional>

#include "platform/graphics/DeviceContext.h"

namespace windows {

/// Where the screen's device context draws. It can be read; of all drawing, only inverting shows there, as the frames
/// of a drag need it: what is inverted appears as a halftone above all windows, until it is inverted again.
graphics::DrawingTarget ScreenTarget();

/// Draws what the program's own windows show below this one, down to the active one; those for which `isThere`
/// says no are left out. The context's (0, 0) is that point of the screen. Where none of them is, only a translucent
/// one or a frame that the desktop draws, it keeps its pixels. The screen itself shows what was painted, moved or
/// closed a moment ago only later.
void DrawWindowsBelow(HWND window, HDC context, POINT corner, const std::function<bool(HWND)>& isThere);

}  // namespace windows
