#pragma once

#include "platform/app/core/Wnd.h"

/// On the screen, where it was when what is being handled happened: a slow program may have to catch up with the user.
inline CPoint CursorPosition() {
    return CPoint(static_cast<LPARAM>(::GetMessagePos()));
}

/// In the window's client area.
inline CPoint CursorIn(const CWnd& window) {
    CPoint cursor = CursorPosition();
    window.ScreenToClient(&cursor);
    return cursor;
}
