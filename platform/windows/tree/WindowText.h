#pragma once

#include "platform/base/text/String.h"
#include "platform/windows/tree/Window.h"

namespace windows {

/// All of it, however long.
inline CString TextOf(HWND window) {
    CString text;
    const int length = GetWindowTextLength(window);
    GetWindowText(window, text.GetBuffer(length), length + 1);
    text.ReleaseBuffer();
    return text;
}

}  // namespace windows
