#pragma once

// Windows: their life, their place in the tree, their values and texts.

#include "platform/base/Types.h"
#include "platform/windows/tree/WindowClass.h"

/// 0 when a handler of WM_NCCREATE or WM_CREATE refused, or the class is unknown. For children, menu is the id.
HWND CreateWindowEx(DWORD exStyle, LPCTSTR className, LPCTSTR text, DWORD style, int x, int y, int width, int height,
                    HWND parentOrOwner, HMENU menuOrId, HINSTANCE instance, LPVOID parameter);
inline HWND CreateWindow(LPCTSTR className, LPCTSTR text, DWORD style, int x, int y, int width, int height,
                         HWND parentOrOwner, HMENU menuOrId, HINSTANCE instance, LPVOID parameter) {
    return CreateWindowEx(0, className, text, style, x, y, width, height, parentOrOwner, menuOrId, instance, parameter);
}
BOOL DestroyWindow(HWND window);
/// Also for a handle that was never one, or whose window is gone.
BOOL IsWindow(HWND window);

LRESULT DefWindowProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT CallWindowProc(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// ---- the tree ----

/// The parent of a child, the owner of a popup.
HWND GetParent(HWND window);
/// Keeps handle, children, text, focus and capture. Answers the former parent; null makes it a top-level window.
HWND SetParent(HWND window, HWND parent);
HWND GetDesktopWindow();

inline constexpr UINT GA_PARENT = 1;
inline constexpr UINT GA_ROOT = 2;
inline constexpr UINT GA_ROOTOWNER = 3;
HWND GetAncestor(HWND window, UINT which);

inline constexpr UINT GW_HWNDFIRST = 0;
inline constexpr UINT GW_HWNDLAST = 1;
inline constexpr UINT GW_HWNDNEXT = 2;
inline constexpr UINT GW_HWNDPREV = 3;
inline constexpr UINT GW_OWNER = 4;
inline constexpr UINT GW_CHILD = 5;
inline constexpr UINT GW_ENABLEDPOPUP = 6;
/// Siblings run from top to bottom.
HWND GetWindow(HWND window, UINT relation);
HWND GetTopWindow(HWND window);
HWND GetLastActivePopup(HWND window);
BOOL IsChild(HWND parent, HWND window);

using WNDENUMPROC = BOOL (*)(HWND, LPARAM);
/// The walk survives that the callback destroys windows.
BOOL EnumWindows(WNDENUMPROC callback, LPARAM parameter);
BOOL EnumChildWindows(HWND parent, WNDENUMPROC callback, LPARAM parameter);
HWND FindWindow(LPCTSTR className, LPCTSTR text);
HWND FindWindowEx(HWND parent, HWND after, LPCTSTR className, LPCTSTR text);

HWND GetDlgItem(HWND parent, int id);
int GetDlgCtrlID(HWND window);

// ---- values ----

inline constexpr int GWL_WNDPROC = -4;
inline constexpr int GWL_HINSTANCE = -6;
inline constexpr int GWL_HWNDPARENT = -8;
inline constexpr int GWL_ID = -12;
inline constexpr int GWL_STYLE = -16;
inline constexpr int GWL_EXSTYLE = -20;
inline constexpr int GWL_USERDATA = -21;
inline constexpr int GWLP_WNDPROC = GWL_WNDPROC;
inline constexpr int GWLP_HINSTANCE = GWL_HINSTANCE;
/// Sets the owner of a top-level window, never the parent.
inline constexpr int GWLP_HWNDPARENT = GWL_HWNDPARENT;
inline constexpr int GWLP_ID = GWL_ID;
inline constexpr int GWLP_USERDATA = GWL_USERDATA;

/// Indexes from 0 up address the extra bytes that the class asked for.
LONG_PTR GetWindowLongPtr(HWND window, int index);
LONG_PTR SetWindowLongPtr(HWND window, int index, LONG_PTR value);
LONG GetWindowLong(HWND window, int index);
LONG SetWindowLong(HWND window, int index, LONG value);

BOOL SetProp(HWND window, LPCTSTR name, HANDLE value);
HANDLE GetProp(HWND window, LPCTSTR name);
HANDLE RemoveProp(HWND window, LPCTSTR name);

// ---- text ----

/// Both go through WM_SETTEXT and WM_GETTEXT.
BOOL SetWindowText(HWND window, LPCTSTR text);
int GetWindowText(HWND window, LPTSTR buffer, int room);
int GetWindowTextLength(HWND window);

// ---- state ----

/// Asks the window and all its parents; the window's own bit is WS_VISIBLE.
BOOL IsWindowVisible(HWND window);
BOOL IsWindowEnabled(HWND window);
/// Answers whether it was disabled before.
BOOL EnableWindow(HWND window, BOOL enable);
BOOL IsIconic(HWND window);
BOOL IsZoomed(HWND window);
/// Hides the visible windows that this one owns, or shows those again.
BOOL ShowOwnedPopups(HWND window, BOOL show);

DWORD GetCurrentThreadId();
