// The global utilities that know the classes of docking.

#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/markers/SmartDockingManager.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/GlobalUtils.h"

using namespace docking;

namespace {

/// The allowed side whose band holds the point; of two, the nearer one.
DWORD FindSideNear(CPoint point, const CRect& rect, int sensitivity, bool outside, DWORD allowed) {
    const std::pair<DWORD, int> depths[] = {{CBRS_ALIGN_TOP, point.y - rect.top},
                                            {CBRS_ALIGN_BOTTOM, rect.bottom - 1 - point.y},
                                            {CBRS_ALIGN_LEFT, point.x - rect.left},
                                            {CBRS_ALIGN_RIGHT, rect.right - 1 - point.x}};
    CRect reach = rect;
    if (outside) {
        reach.InflateRect(sensitivity, sensitivity);
    }
    if (!reach.PtInRect(point)) {
        return 0;
    }
    DWORD found = 0;
    int least = outside ? 0 : sensitivity;
    for (const auto& [side, depth] : depths) {
        if ((side & allowed) && depth < least) {
            found = side;
            least = depth;
        }
    }
    return found;
}

CZavuBaseControlBar* BarOfDragged(CWnd* dragged) {
    const auto* const frame = dynamic_cast<CZavuMiniFrameWnd*>(dragged);
    return frame ? frame->GetControlBar() : dynamic_cast<CZavuBaseControlBar*>(dragged);
}

}  // namespace

CZavuDockManager* CZavuGlobalUtils::GetDockManager(CWnd* window) {
    if (CZavuDockSite* const site = CZavuDockSite::Of(window)) {
        return site->GetDockManager();
    }
    const auto* const frame = dynamic_cast<CZavuMiniFrameWnd*>(window);
    return frame ? frame->GetDockManager() : nullptr;
}

void CZavuGlobalUtils::ForceAdjustLayout(CZavuDockManager* manager, BOOL, BOOL, BOOL forceNonClient) {
    CFrameWnd* const frame = manager ? manager->GetDockSite() : nullptr;
    if (CZavuDockSite* const site = CZavuDockSite::Of(frame); site && frame->m_hWnd) {
        site->AdjustDockingLayout();
        frame->RedrawWindow(nullptr, nullptr,
                            RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | (forceNonClient ? RDW_FRAME : 0));
    }
}

BOOL CZavuGlobalUtils::GetDockAlignmentAtPoint(CPoint point, const CZavuBaseControlBar* bar, int sensitivity,
                                               CZavuDockManager* manager, BOOL outerEdge, DWORD& alignment,
                                               DWORD allowed, const RECT* bounds) {
    alignment = 0;
    if (const CZavuSmartDockingManager* const markers = manager ? manager->GetStartedSmartDocking() : nullptr) {
        const CZavuMarkerTarget* const marked = markers->GetTarget();
        alignment = marked && marked->isOuterEdge == (outerEdge != FALSE) ? marked->side : 0;
    } else if (const auto* const pane = dynamic_cast<const CZavuDockingControlBar*>(bar)) {
        // Its caption and tabs mean docking as a tab: the bands lie inside them.
        alignment = FindSideNear(point, pane->GetContentRect(), sensitivity, outerEdge, allowed);
    } else if (bar || bounds) {
        alignment = FindSideNear(point, bar ? ScreenRectOf(bar) : CRect(bounds), sensitivity, outerEdge, allowed);
    }
    return alignment != 0;
}

BOOL CZavuGlobalUtils::GetDockTargetBar(CZavuBarContainerManager& manager, CPoint point,
                                        CZavuDockingControlBar** target, DWORD& alignment, BOOL& onTabArea,
                                        BOOL& onCaption) {
    onTabArea = FALSE;
    CZavuDockManager* const dockManager = GetDockManager(manager.GetDockSite());
    if (const CZavuMarkerTarget* const marked = dockManager ? dockManager->GetMarkerTarget() : nullptr) {
        *target = marked->pane;
        alignment = marked->side;
        onCaption = marked->isCentre;
        return TRUE;
    }
    onCaption = manager.CheckForMiniFrameAndCaption(point, target);
    if (onCaption) {
        return TRUE;
    }
    const int sensitivity = CZavuDockManager::nDockSensitivity;
    *target = manager.ControlBarFromPoint(point, sensitivity, TRUE, onTabArea, onCaption);
    if (*target && !onTabArea && !onCaption &&
        !GetDockAlignmentAtPoint(point, *target, sensitivity, dockManager, FALSE, alignment)) {
        *target = nullptr;
    }
    return TRUE;
}

void CZavuGlobalUtils::GetDockTargetAtPoint(CZavuBarContainerManager& manager, CWnd* dragged, CPoint point,
                                            CRect& place, BOOL& asTab, CZavuDockingControlBar** target) {
    place.SetRectEmpty();
    asTab = FALSE;
    *target = nullptr;
    CZavuDockingControlBar* pane = nullptr;
    DWORD alignment = 0;
    BOOL onTabArea = FALSE;
    BOOL onCaption = FALSE;
    const CZavuBaseControlBar* const bar = BarOfDragged(dragged);
    if (IsControlKeyDown() || !bar || !GetDockTargetBar(manager, point, &pane, alignment, onTabArea, onCaption) ||
        !pane || pane == bar || !pane->CanAcceptBar(bar)) {
        return;
    }
    const bool isAllowed = pane->GetParentMiniFrame() ? IsPaneTabbedOrMultiCapable(dragged) != FALSE
                                                      : CZavuDockManager::m_bIgnoreEnabledAlignment ||
                                                            (bar->GetEnabledAlignment() & pane->GetCurrentAlignment());
    if (!isAllowed) {
        return;
    }
    CRect kept = ScreenRectOf(pane);
    if (onTabArea || onCaption) {
        if (!bar->CanBeAttached() || !pane->CanBeAttached()) {
            return;
        }
        asTab = TRUE;
        place = kept;
    } else {
        CRect slider;
        DWORD style = 0;
        place = ScreenRectOf(dragged);
        CZavuBarContainerManager::CalcRects(kept, place, slider, style, alignment, pane->GetMinSize(), CSize());
    }
    *target = pane;
}

BOOL CZavuGlobalUtils::IsPaneTabbedOrMultiCapable(CWnd* window) {
    const CZavuBaseControlBar* const bar = BarOfDragged(window);
    return dynamic_cast<CZavuMultiMiniFrameWnd*>(window) || (bar && (bar->GetBarStyle() & CBRS_FLOAT_MULTI));
}

void CZavuGlobalUtils::SetNewParent(CObList& bars, CWnd* parent, BOOL visibleOnly) {
    for (POSITION position = bars.GetHeadPosition(); position;) {
        auto* const window = dynamic_cast<CWnd*>(bars.GetNext(position));
        if (window && (!visibleOnly || IsShown(window))) {
            window->SetParent(parent);
        }
    }
}
