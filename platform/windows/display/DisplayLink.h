#pragma once

// Top-level windows on the real display: their surfaces and what the desktop has to know of them.

#include "platform/windows/tree/WindowData.h"

namespace windows {

/// After a change of place, size, order or visibility. `positionFlags` are the SWP_ ones.
void UpdateOnDisplay(Window& window, UINT positionFlags);
/// To the front with its owned windows, or behind all others.
void OrderOnDisplay(const Window& window, bool bottom);
/// After a change of styles, owner or translucency.
void RefreshOnDisplay(Window& window);
void DestroyOnDisplay(Window& window);
void ShowTitle(const Window& window);
void ShowIcons(const Window& window);
void ShowShape(const Window& window);
/// After any change of place, order or shape: what frames cover of the popups behind them.
void CutPopups();

/// Brings everything drawn since the last time to the screen.
void Present();
/// The same when the last time is so long ago that the eye would notice: a busy program still shows progress.
void PresentIfDue();

/// False where the pointer goes through a top-level window to what is below. `inside` counts from its corner.
bool TakesPointerAt(const Window& window, POINT inside);

/// How much the desktop adds around the surface: the frame that it draws. All 0 for other windows.
RECT DesktopFrameOf(const Window& window);

}  // namespace windows
