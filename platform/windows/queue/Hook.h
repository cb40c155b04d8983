#pragma once

// Hooks of the user-interface thread: the one installed last is called first.

#include "platform/base/Types.h"

using HOOKPROC = LRESULT (*)(int code, WPARAM wParam, LPARAM lParam);

/// Messages of menus, message boxes and dialogs, before they are handled.
inline constexpr int WH_MSGFILTER = -1;
/// A message that has been taken from the queue, before its taker sees it; `lParam` is the `MSG`, which may be changed.
inline constexpr int WH_GETMESSAGE = 3;
/// Creation, activation, focus and destruction.
inline constexpr int WH_CBT = 5;
inline constexpr int WH_MOUSE = 7;

inline constexpr int HC_ACTION = 0;

inline constexpr int HCBT_CREATEWND = 3;
inline constexpr int HCBT_DESTROYWND = 4;
inline constexpr int HCBT_ACTIVATE = 5;
inline constexpr int HCBT_SETFOCUS = 9;

inline constexpr int MSGF_DIALOGBOX = 0;
inline constexpr int MSGF_MESSAGEBOX = 1;
inline constexpr int MSGF_MENU = 2;
inline constexpr int MSGF_SCROLLBAR = 5;

struct MOUSEHOOKSTRUCT {
    POINT pt;
    HWND hwnd;
    UINT wHitTestCode;
    ULONG_PTR dwExtraInfo;
};
using LPMOUSEHOOKSTRUCT = MOUSEHOOKSTRUCT*;

struct CREATESTRUCT;
struct CBT_CREATEWND {
    CREATESTRUCT* lpcs;
    HWND hwndInsertAfter;
};

struct CBTACTIVATESTRUCT {
    BOOL fMouse;
    HWND hWndActive;
};

HHOOK SetWindowsHookEx(int kind, HOOKPROC procedure, HINSTANCE module, DWORD thread);
BOOL UnhookWindowsHookEx(HHOOK hook);
LRESULT CallNextHookEx(HHOOK hook, int code, WPARAM wParam, LPARAM lParam);
/// Shows a message of a modal loop to the WH_MSGFILTER hooks; TRUE when one of them took it.
BOOL CallMsgFilter(struct MSG* message, int code);
