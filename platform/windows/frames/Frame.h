#pragma once

#include "platform/base/Types.h"

/// Whether the desktop draws caption and borders around a window. It does for top-level windows with a caption that are
/// no tool windows, until the program takes the frame over (FALSE) to draw it itself in WM_NCPAINT. The sizes of the
/// frame are the same either way.
BOOL UseDesktopFrame(HWND window, BOOL use);

/// Makes an owned top-level window a floating one, at best before it is first shown: it lies above its owner, other
/// programs can cover it, and only its answer to WM_MOUSEACTIVATE decides whether a click activates it. Without this
/// call a window without a caption counts as a menu, which stays above everything.
BOOL UseFloatingWindow(HWND window, BOOL use = TRUE);
