/*
 * Gives tests a window's outer place, its client area in screen coordinates, and its text, each
 * returned by value.
 */
#pragma once

#include "platform/app/core/Wnd.h"

/// On the screen.
inline CRect PlaceOf(const CWnd* window) {
    CRect place;
    window->GetWindowRect(&place);
    return place;
}
inline CRect ClientOf(const CWnd* window) {
    CRect place;
    window->GetClientRect(&place);
    window->ClientToScreen(&place);
    return place;
}

inline CString TextOf(const CWnd* window) {
    CString text;
    window->GetWindowText(text);
    return text;
}
