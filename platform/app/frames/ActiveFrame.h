#pragma once

#include "platform/app/frames/FrameWnd.h"

/// FALSE: another document of the same main window is the active one. Views in such a frame are active for nobody until
/// the frame itself is activated, which tells them.
BOOL IsActiveFrame(const CFrameWnd& frame);
