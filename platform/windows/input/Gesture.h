#pragma once

// Panning and zooming with the fingers. A window that asked for them gets WM_GESTURE, with the gesture's number in
// wParam and a handle for GetGestureInfo in lParam; all other touches act as the mouse.

#include "platform/base/Types.h"

inline constexpr DWORD GID_ZOOM = 3;
inline constexpr DWORD GID_PAN = 4;

inline constexpr DWORD GC_ZOOM = 0x01;
inline constexpr DWORD GC_PAN = 0x01;
inline constexpr DWORD GC_PAN_WITH_SINGLE_FINGER_VERTICALLY = 0x02;
inline constexpr DWORD GC_PAN_WITH_SINGLE_FINGER_HORIZONTALLY = 0x04;
inline constexpr DWORD GC_PAN_WITH_GUTTER = 0x08;
inline constexpr DWORD GC_PAN_WITH_INERTIA = 0x10;

struct GESTURECONFIG {
    DWORD dwID;  ///< 0: all gestures
    DWORD dwWant;
    DWORD dwBlock;
};
/// Adds to what the window asked for before.
BOOL SetGestureConfig(HWND window, DWORD reserved, UINT count, const GESTURECONFIG* wishes, UINT size);

inline constexpr DWORD GF_BEGIN = 0x01;
inline constexpr DWORD GF_END = 0x04;

DECLARE_HANDLE(HGESTUREINFO);
struct POINTS {
    SHORT x;
    SHORT y;
};
struct GESTUREINFO {
    UINT cbSize;
    DWORD dwFlags;
    DWORD dwID;
    HWND hwndTarget;
    POINTS ptsLocation;      ///< on the screen, between the fingers
    ULONGLONG ullArguments;  ///< the distance between the fingers
};
/// Only while the message is being handled.
BOOL GetGestureInfo(HGESTUREINFO gesture, GESTUREINFO* info);
BOOL CloseGestureInfoHandle(HGESTUREINFO gesture);
