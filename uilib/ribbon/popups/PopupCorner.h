#pragma once

#include "platform/app/core/Wnd.h"

/// On the screen: where a popup opens below this place in the window. In a mirrored window that is its right corner.
inline CPoint PopupCornerBelow(const CWnd& window, CRect place) {
    window.ClientToScreen(&place);
    return {(window.GetExStyle() & WS_EX_LAYOUTRTL) ? place.right : place.left, place.bottom};
}
