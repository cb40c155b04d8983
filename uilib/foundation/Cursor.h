#pragma once

#include "platform/app/core/Wnd.h"

/// On the screen.
inline CPoint CursorPosition() {
    CPoint cursor;
    ::GetCursorPos(&cursor);
    return cursor;
}

/// In the window's client area.
inline CPoint CursorIn(const CWnd& window) {
    CPoint cursor = CursorPosition();
    window.ScreenToClient(&cursor);
    return cursor;
}
