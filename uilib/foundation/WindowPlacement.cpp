#include "uilib/foundation/WindowPlacement.h"

#include <algorithm>

#include "platform/windows/display/Metrics.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"

BOOL GetPlacementOnScreen(const CWnd& window, WINDOWPLACEMENT& placement) {
    if (!window.GetWindowPlacement(&placement)) {
        return FALSE;
    }
    if (!(window.GetExStyle() & WS_EX_TOOLWINDOW)) {
        const CRect work = CZavuGlobalUtils::GetWorkArea(::MonitorFromWindow(window, MONITOR_DEFAULTTONEAREST));
        placement.rcNormalPosition = CRect(placement.rcNormalPosition) + work.TopLeft();
    }
    return TRUE;
}

CRect KeepCaptionInReach(CRect window) {
    const int kept = GlobalData().Scale(50);
    const CRect caption(window.left, window.top, window.right, window.top + ::GetSystemMetrics(SM_CYCAPTION));
    // It may lie on another screen than the window's corner.
    const CRect seen = caption & CZavuGlobalUtils::GetWorkArea(::MonitorFromRect(&caption, MONITOR_DEFAULTTONEAREST));
    if (seen.Height() < caption.Height() || seen.Width() < std::min(kept, caption.Width())) {
        const CRect margins(kept, kept, kept, kept);
        CZavuGlobalUtils::AdjustRectToWorkArea(window, &margins);
    }
    return window;
}
