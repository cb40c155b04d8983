#pragma once

#include <QEvent>

#include "platform/base/Types.h"

namespace desktop {

/// Takes the desktop's drag events for a window to the drop handler. False for events of other kinds.
bool HandleDropEvent(HWND window, POINT origin, QEvent& event);

}  // namespace desktop
