#pragma once

// Windows that stand at an edge of the main screen and keep other windows off their strip, as the task bar does.

#include "platform/base/Types.h"

inline constexpr UINT ABE_LEFT = 0;
inline constexpr UINT ABE_TOP = 1;
inline constexpr UINT ABE_RIGHT = 2;
inline constexpr UINT ABE_BOTTOM = 3;

/// Fails on a desktop that has no such strips.
inline constexpr DWORD ABM_NEW = 0;
inline constexpr DWORD ABM_REMOVE = 1;
/// Both cut the rectangle to what other bars leave; the second also reserves it, for as long as the window is shown.
inline constexpr DWORD ABM_QUERYPOS = 2;
inline constexpr DWORD ABM_SETPOS = 3;
/// Of the task bar, about which no desktop tells: always ABS_ALWAYSONTOP.
inline constexpr DWORD ABM_GETSTATE = 4;
inline constexpr DWORD ABM_ACTIVATE = 6;
/// One bar for each edge may hide itself; lParam says whether it begins or ends to.
inline constexpr DWORD ABM_GETAUTOHIDEBAR = 7;
inline constexpr DWORD ABM_SETAUTOHIDEBAR = 8;
inline constexpr DWORD ABM_WINDOWPOSCHANGED = 9;

inline constexpr UINT ABS_AUTOHIDE = 1;
inline constexpr UINT ABS_ALWAYSONTOP = 2;

/// In the wParam of the callback message. This desktop only ever sends ABN_POSCHANGED.
inline constexpr UINT ABN_STATECHANGE = 0;
inline constexpr UINT ABN_POSCHANGED = 1;
inline constexpr UINT ABN_FULLSCREENAPP = 2;
inline constexpr UINT ABN_WINDOWARRANGE = 3;

struct APPBARDATA {
    DWORD cbSize;
    HWND hWnd;
    UINT uCallbackMessage;
    UINT uEdge;
    RECT rc;
    LPARAM lParam;
};

UINT_PTR SHAppBarMessage(DWORD message, APPBARDATA* data);

namespace windows {

/// Screens or work areas have changed.
void TellAppBars();
/// For a window that has just come onto the display.
void ReserveAppBarStrip(HWND window);

}  // namespace windows
