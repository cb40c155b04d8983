#pragma once

#include "platform/app/core/Wnd.h"

/// While this is on, the user's input is for the active menu before it is for any window.
void WatchInputForMenus(bool on);

/// Before a click on a window that comes without a mouse, and may be covered: a menu that lies over the place would
/// take it for one on its own items.
void CloseMenusOver(const CWnd& window, CPoint screen);
