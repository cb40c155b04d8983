#pragma once

// The message queue. One thread has windows; others may only post.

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
void PostQuitMessage(int exitCode);

/// A call of the window's procedure.
LRESULT SendMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL SendNotifyMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
inline constexpr UINT SMTO_NORMAL = 0x0000;
inline constexpr UINT SMTO_BLOCK = 0x0001;
inline constexpr UINT SMTO_ABORTIFHUNG = 0x0002;
LRESULT SendMessageTimeout(HWND window, UINT message, WPARAM wParam, LPARAM lParam, UINT flags, UINT timeout,
                           DWORD_PTR* result);
/// From any thread.
BOOL PostMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL PostThreadMessage(DWORD thread, UINT message, WPARAM wParam, LPARAM lParam);
/// In the place of a window: all top-level ones.
inline HWND const HWND_BROADCAST = reinterpret_cast<HWND>(INT_PTR{0xFFFF});
inline HWND const HWND_MESSAGE = reinterpret_cast<HWND>(INT_PTR{-3});
/// The same name gives the same number, from 0xC000 up.
UINT RegisterWindowMessage(LPCTSTR name);

/// About the message taken last.
LONG GetMessageTime();
DWORD GetMessagePos();
LPARAM GetMessageExtraInfo();
BOOL InSendMessage();

inline constexpr UINT QS_KEY = 0x0001;
inline constexpr UINT QS_MOUSEMOVE = 0x0002;
inline constexpr UINT QS_MOUSEBUTTON = 0x0004;
inline constexpr UINT QS_POSTMESSAGE = 0x0008;
inline constexpr UINT QS_TIMER = 0x0010;
inline constexpr UINT QS_PAINT = 0x0020;
inline constexpr UINT QS_SENDMESSAGE = 0x0040;
inline constexpr UINT QS_MOUSE = QS_MOUSEMOVE | QS_MOUSEBUTTON;
inline constexpr UINT QS_INPUT = QS_MOUSE | QS_KEY;
inline constexpr UINT QS_ALLEVENTS = QS_INPUT | QS_POSTMESSAGE | QS_TIMER | QS_PAINT;
inline constexpr UINT QS_ALLINPUT = QS_ALLEVENTS | QS_SENDMESSAGE;
/// High word: what is there now.
DWORD GetQueueStatus(UINT kinds);
