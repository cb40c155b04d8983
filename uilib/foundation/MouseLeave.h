#pragma once

#include "platform/windows/input/Input.h"

/// Posts one WM_MOUSELEAVE when the cursor has left the window's client area or another window covers it there. It
/// looks ten times a second, with a timer of the window whose id is the request's flags. FALSE for a record that is too
/// small, a window that is gone, and a request without TME_LEAVE.
BOOL TrackMouseLeave(const TRACKMOUSEEVENT* request);
