#pragma once

// Several documents in one frame: a client window of the class "MDIClient" whose children, made with WS_EX_MDICHILD,
// look and act like small frames. The client answers the WM_MDI messages.

#include "platform/windows/queue/MessageLoop.h"

inline constexpr LPCTSTR WC_MDICLIENT = u"MDIClient";

/// The creation parameter of the client.
struct CLIENTCREATESTRUCT {
    HMENU hWindowMenu;  ///< gets the list of the children
    UINT idFirstChild;  ///< the children's numbers, and their commands in the list, count from here
};

/// The list names so many children; the command after theirs stands for "more windows", and is left to the frame.
inline constexpr UINT kListedMdiChildren = 9;

/// wParam of WM_MDITILE: side by side, or one above another.
inline constexpr UINT MDITILE_VERTICAL = 0;
inline constexpr UINT MDITILE_HORIZONTAL = 1;

/// The default procedures of the frame and of the children. The frame places the client itself.
LRESULT DefFrameProc(HWND frame, HWND client, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT DefMDIChildProc(HWND child, UINT message, WPARAM wParam, LPARAM lParam);
/// Ctrl+F4, Ctrl+F6 and Ctrl+Tab (with Shift: backwards) and Alt+hyphen, for the active child. TRUE: taken.
BOOL TranslateMDISysAccel(HWND client, const MSG* message);
/// Where the next child goes when the program has no wish: a step further down than the one before.
RECT NextMdiChildPlace(HWND client);

namespace windows {

LRESULT MdiClientProcedure(HWND client, UINT message, WPARAM wParam, LPARAM lParam);

}  // namespace windows
