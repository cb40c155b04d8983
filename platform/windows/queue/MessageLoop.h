#pragma once

// The message queue. One thread has windows; what others send to them is done there, too.

#include "platform/base/Types.h"

struct MSG {
    HWND hwnd;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
    DWORD time;
    POINT pt;
};
using LPMSG = MSG*;

/// Waits. 0 for WM_QUIT.
BOOL GetMessage(MSG* message, HWND window, UINT first, UINT last);
inline constexpr UINT PM_NOREMOVE = 0x0000;
inline constexpr UINT PM_REMOVE = 0x0001;
inline constexpr UINT PM_NOYIELD = 0x0002;
BOOL PeekMessage(MSG* message, HWND window, UINT first, UINT last, UINT remove);
/// Blocks until something new arrives.
BOOL WaitMessage();
/// Makes the character messages of key messages.
BOOL TranslateMessage(const MSG* message);
LRESULT DispatchMessage(const MSG* message);
/// Whether what runs now was called by a timer, and not by the user.
bool IsInTimer();
void PostQuitMessage(int exitCode);

/// A call of the window's procedure.
LRESULT SendMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
/// The same. From another thread it does not wait.
BOOL SendNotifyMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
/// From any thread.
BOOL PostMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
/// In the place of a window: all top-level ones.
inline HWND const HWND_BROADCAST = reinterpret_cast<HWND>(INT_PTR{0xFFFF});
/// The same name gives the same number, from 0xC000 up.
UINT RegisterWindowMessage(LPCTSTR name);

/// Where the pointer was when the message taken last came.
DWORD GetMessagePos();
