#pragma once

#include "platform/graphics/DeviceContext.h"

namespace windows {

/// Where the screen's device context draws. It can be read; of all drawing, only inverting shows there, as the frames
/// of a drag need it: what is inverted appears as a halftone above all windows, until it is inverted again.
graphics::DrawingTarget ScreenTarget();

}  // namespace windows
