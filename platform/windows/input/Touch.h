#pragma once

// Touch points on their way from the desktop into gestures.

#include <vector>

#include "platform/desktop/Events.h"

namespace windows {

/// Sends the gestures that the points make. Answers what is left over for the mouse.
std::vector<desktop::MouseInput> HandleTouch(const desktop::TouchInput& touch);

}  // namespace windows
