#pragma once

// The non-client area: its sizes, its look and what the mouse does there.

#include "platform/windows/frames/Frame.h"
#include "platform/windows/tree/WindowData.h"

namespace windows {

/// Whether the desktop draws caption and borders.
bool HasDesktopFrame(const Window& window);
/// Thickness on each side, caption included, scroll bars not.
RECT FrameSizes(DWORD style, DWORD exStyle);
/// The default answer to WM_NCCALCSIZE: from the window's rectangle to its client area.
void ShrinkToClient(const Window& window, RECT& rect);
/// The default answer to WM_NCHITTEST.
int HitTestFrame(const Window& window, POINT screen);
/// Counted from the window's corner; empty when the window has no such bar.
RECT ScrollBarRect(const Window& window, int bar);

/// The default for WM_NCPAINT; into a context of its own or, for WM_PRINT, into a given one.
void PaintFrame(HWND window);
void PaintFrameInto(HWND window, HDC context);
/// Whether the window has such a button itself: HTCLOSE, HTMAXBUTTON or HTMINBUTTON.
bool IsCaptionButton(const Window& window, int hitCode);
/// Presses, releases and double clicks in the frame.
LRESULT HandleFrameMouse(HWND window, UINT message, int hitCode, POINT screen);
/// Moves or sizes with the mouse until the button is released, or hands that over to the desktop.
void TrackFrame(HWND window, int hitCode, POINT screen);

}  // namespace windows
