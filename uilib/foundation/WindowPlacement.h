#pragma once

#include "platform/app/core/Wnd.h"

/// Like `CWnd::GetWindowPlacement`, but the normal rectangle counts from the corner of the first screen, as those of
/// `SetWindowPos` and of a window's creation do. So it can be kept from one start of the program to the next.
BOOL GetPlacementOnScreen(const CWnd& window, WINDOWPLACEMENT& placement);

/// Moves a window that is to come back just as far as its caption can be reached again, where a screen has gone or has
/// become smaller.
CRect KeepCaptionInReach(CRect window);
