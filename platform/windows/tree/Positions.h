#pragma once

// The parts of moving and showing windows that this folder's other sources need.

#include "platform/windows/queue/MessageData.h"
#include "platform/windows/tree/Placement.h"

namespace windows {

// Bits of WINDOWPOS::flags that the platform sets itself.
inline constexpr UINT kNoClientSize = 0x0800;
inline constexpr UINT kNoClientMove = 0x1000;
inline constexpr UINT kStateChanged = 0x8000;
// And two of our own, above the public ones.
/// Hiding for a moment: focus, capture and activation stay.
inline constexpr UINT kKeepInput = 0x00010000;
/// The display already has the window there.
inline constexpr UINT kFromDisplay = 0x00020000;

/// Where the window may go, changed by its WM_GETMINMAXINFO.
MINMAXINFO AskSizeLimits(HWND window);
/// Asks for the client area by the first WM_NCCALCSIZE of a window's life.
void CalculateClient(HWND window);
/// WM_SIZE and WM_MOVE, which most programs handle in place of the newer messages.
void TellSize(HWND window);
void TellPlace(HWND window);
/// Minimized children line up along the bottom of their parent, row upon row.
RECT MinimizedChildPlace(HWND parent, int slot);
/// Minimizes, maximizes or restores by one of the SW_ commands, without showing a hidden window.
void ChangeState(HWND window, int command, UINT moreFlags = 0);

}  // namespace windows
