#pragma once

#include "platform/graphics/gdi/GdiTypes.h"

/// 0 for an unknown index.
DWORD GetSysColor(int index);
/// Belongs to the system: deleting it does nothing.
HBRUSH GetSysColorBrush(int index);
/// Whoever changes colours tells the windows (WM_SYSCOLORCHANGE).
BOOL SetSysColors(int count, const int* indices, const COLORREF* colors);
