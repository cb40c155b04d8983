#pragma once

#include "platform/app/core/Wnd.h"

/// Null for a null pointer too, which `GetSafeHwnd` must not be called through.
inline HWND SafeHwnd(const CWnd* window) {
    return window ? window->m_hWnd : nullptr;
}
