#pragma once

#include "platform/base/Types.h"

/// Whether the desktop draws caption and borders around a window. It does for top-level windows with a caption that are
/// no tool windows, until the program takes the frame over (FALSE) to draw it itself in WM_NCPAINT. The sizes of the
/// frame are the same either way.
BOOL UseDesktopFrame(HWND window, BOOL use);
