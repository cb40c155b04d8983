#pragma once

#include "platform/base/Types.h"

namespace windows {

/// From the press on a scroll bar in the frame to the release.
void TrackFrameBar(HWND window, int bar, POINT screen);

}  // namespace windows
