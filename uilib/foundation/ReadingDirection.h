#pragma once

#include "platform/app/core/Wnd.h"

/// The key for code that goes forward with the right arrow. The user's arrows point to where they lead, so a mirrored
/// window exchanges them.
inline UINT InReadingDirection(const CWnd& window, UINT key) {
    const bool isMirrored = (window.GetExStyle() & WS_EX_LAYOUTRTL) != 0;
    return isMirrored && key == VK_LEFT ? VK_RIGHT : isMirrored && key == VK_RIGHT ? VK_LEFT : key;
}
