#pragma once

#include "platform/windows/input/VirtualKeys.h"
#include "platform/windows/tree/Styles.h"
#include "platform/windows/tree/Window.h"

/// The other one of the left and the right arrow; other keys as they are.
template <class Key>
Key OtherWay(Key key) {
    return key == VK_LEFT ? VK_RIGHT : key == VK_RIGHT ? VK_LEFT : key;
}

/// The key for code that goes forward with the right arrow. The user's arrows point to where they lead, so a mirrored
/// window exchanges them.
template <class Key>
Key InReadingDirection(HWND window, Key key) {
    const bool isMirrored = (::GetWindowLong(window, GWL_EXSTYLE) & static_cast<LONG>(WS_EX_LAYOUTRTL)) != 0;
    return isMirrored ? OtherWay(key) : key;
}
