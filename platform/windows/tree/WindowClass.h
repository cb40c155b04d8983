#pragma once

// Window classes: what all windows of one kind share.

#include "platform/base/Types.h"

using WNDPROC = LRESULT (*)(HWND, UINT, WPARAM, LPARAM);

struct WNDCLASS {
    UINT style;
    WNDPROC lpfnWndProc;
    int cbClsExtra;
    int cbWndExtra;
    HINSTANCE hInstance;
    HICON hIcon;
    HCURSOR hCursor;
    HBRUSH hbrBackground;
    LPCTSTR lpszMenuName;
    LPCTSTR lpszClassName;
};

struct WNDCLASSEX {
    UINT cbSize;
    UINT style;
    WNDPROC lpfnWndProc;
    int cbClsExtra;
    int cbWndExtra;
    HINSTANCE hInstance;
    HICON hIcon;
    HCURSOR hCursor;
    /// A brush, or a system colour's index plus 1.
    HBRUSH hbrBackground;
    LPCTSTR lpszMenuName;
    LPCTSTR lpszClassName;
    HICON hIconSm;
};

/// Names compare without regard to case. 0 when the name is taken for this instance.
ATOM RegisterClass(const WNDCLASS* windowClass);
ATOM RegisterClassEx(const WNDCLASSEX* windowClass);
/// Fails while a window of the class lives.
BOOL UnregisterClass(LPCTSTR name, HINSTANCE instance);
BOOL GetClassInfo(HINSTANCE instance, LPCTSTR name, WNDCLASS* windowClass);
BOOL GetClassInfoEx(HINSTANCE instance, LPCTSTR name, WNDCLASSEX* windowClass);
/// With the spelling of the registration; answers the number of characters copied.
int GetClassName(HWND window, LPTSTR buffer, int room);

inline constexpr int GCL_MENUNAME = -8;
inline constexpr int GCL_HBRBACKGROUND = -10;
inline constexpr int GCL_HCURSOR = -12;
inline constexpr int GCL_HICON = -14;
inline constexpr int GCL_HMODULE = -16;
inline constexpr int GCL_CBWNDEXTRA = -18;
inline constexpr int GCL_WNDPROC = -24;
inline constexpr int GCL_STYLE = -26;
inline constexpr int GCW_ATOM = -32;
inline constexpr int GCL_HICONSM = -34;
inline constexpr int GCLP_MENUNAME = GCL_MENUNAME;
inline constexpr int GCLP_HBRBACKGROUND = GCL_HBRBACKGROUND;
inline constexpr int GCLP_HCURSOR = GCL_HCURSOR;
inline constexpr int GCLP_HICON = GCL_HICON;
inline constexpr int GCLP_HMODULE = GCL_HMODULE;
inline constexpr int GCLP_WNDPROC = GCL_WNDPROC;
inline constexpr int GCLP_HICONSM = GCL_HICONSM;

ULONG_PTR GetClassLongPtr(HWND window, int index);
ULONG_PTR SetClassLongPtr(HWND window, int index, LONG_PTR value);
/// Handles do not fit into 32 bits: these read and write the full value all the same.
inline ULONG_PTR GetClassLong(HWND window, int index) {
    return GetClassLongPtr(window, index);
}
