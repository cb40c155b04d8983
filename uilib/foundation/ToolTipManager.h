#pragma once

#include "platform/app/ToolTipCtrl.h"

/// Makes the tooltips of the library's windows, and has them made anew when they are to look different.
class CZavuToolTipManager {
public:
    /// `type` is one bit that stands for a kind of window, and comes back in ROVA_UPDATETOOLTIPS. A tooltip that is
    /// there already is replaced. FALSE, and null, when none was made.
    static BOOL CreateToolTip(CToolTipCtrl*& toolTip, CWnd* owner, UINT type);
    /// Null is nothing to delete.
    static void DeleteToolTip(CToolTipCtrl*& toolTip);
    /// Sends ROVA_UPDATETOOLTIPS to all owners.
    static void UpdateToolTips();
};
