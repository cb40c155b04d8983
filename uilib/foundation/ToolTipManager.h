#pragma once

#include "platform/app/Wnd.h"

/// Keeps the windows that have tooltips up to date with how tooltips are to look.
class CZavuToolTipManager {
public:
    /// Sends ROVA_UPDATETOOLTIPS to every window with tooltips.
    static void UpdateToolTips();
    static void AddOwner(HWND owner);
    static void RemoveOwner(HWND owner);
};
