#pragma once

#include "platform/app/core/Wnd.h"

/// The borders of a window while a `CZavuDrawnFrame` is in use. The look may give main frames thinner ones than the
/// system's; a maximized window has none.
CSize DrawnBordersOf(CWnd& window);
