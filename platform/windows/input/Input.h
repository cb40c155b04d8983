#pragma once

// Focus, activation, mouse, keyboard, cursor and caret.

#include "platform/base/Types.h"
#include "platform/windows/input/VirtualKeys.h"

// ---- focus and activation ----

HWND SetFocus(HWND window);
HWND GetFocus();
HWND SetActiveWindow(HWND window);
HWND GetActiveWindow();
BOOL SetForegroundWindow(HWND window);
HWND GetForegroundWindow();

// ---- mouse ----

/// Stays inside the program. Answers the former holder, which is told by WM_CANCELMODE before the change and by
/// WM_CAPTURECHANGED after it. Ends when the holder is disabled or destroyed, or hidden while no button is down.
HWND SetCapture(HWND window);
HWND GetCapture();
BOOL ReleaseCapture();
/// For a menu that has just been shown and takes no capture. Until it is hidden, presses on the desktop's caption come
/// as messages too, and a press outside the program sends it WM_ACTIVATEAPP with FALSE, on which menus close.
void KeepPointer(HWND popup);

struct TRACKMOUSEEVENT {
    DWORD cbSize;
    DWORD dwFlags;
    HWND hwndTrack;
    DWORD dwHoverTime;
};
using LPTRACKMOUSEEVENT = TRACKMOUSEEVENT*;
inline constexpr DWORD TME_LEAVE = 0x00000002;
inline constexpr DWORD TME_NONCLIENT = 0x00000010;
/// One notification: ask again after it.
BOOL TrackMouseEvent(TRACKMOUSEEVENT* request);

BOOL GetCursorPos(POINT* point);
BOOL SetCursorPos(int x, int y);
/// Answers the former cursor; null hides it.
HCURSOR SetCursor(HCURSOR cursor);
UINT GetDoubleClickTime();

// ---- keyboard ----

/// As it was for the message taken last: bit 15 pressed, bit 0 switched on.
SHORT GetKeyState(int key);
/// As it is now; bit 0: pressed since the last question. Mouse buttons count as they are wired.
SHORT GetAsyncKeyState(int key);

DECLARE_HANDLE(HKL);
inline constexpr UINT MAPVK_VK_TO_VSC = 0;
inline constexpr UINT MAPVK_VK_TO_CHAR = 2;
UINT MapVirtualKey(UINT code, UINT kind);
UINT MapVirtualKeyEx(UINT code, UINT kind, HKL layout);
/// The name of the key in a key message's lParam: "Ctrl", "F5".
int GetKeyNameText(LONG lParam, LPTSTR buffer, int room);
/// Never disturbs the dead keys that the user is typing.
int ToUnicodeEx(UINT key, UINT scanCode, const BYTE* keys, LPWSTR buffer, int room, UINT flags, HKL layout);

// ---- caret ----

BOOL CreateCaret(HWND window, HBITMAP bitmap, int width, int height);
BOOL DestroyCaret();
BOOL ShowCaret(HWND window);
BOOL HideCaret(HWND window);
BOOL SetCaretPos(int x, int y);
UINT GetCaretBlinkTime();

BOOL MessageBeep(UINT kind);
