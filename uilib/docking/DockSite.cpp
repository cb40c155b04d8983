#include "uilib/docking/DockSite.h"

#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalData.h"

BOOL CZavuDockSite::OnMoveMiniFrame(CZavuMiniFrameWnd* frame) {
    return GetDockManager()->OnMoveMiniFrame(frame);
}

CFrameWnd* GetLeadingFrame(const CWnd* window) {
    if (g_pTopLevelFrame) {
        return g_pTopLevelFrame;
    }
    return window && window->m_hWnd ? window->GetTopLevelFrame() : nullptr;
}

void LayOutDockSite(CWnd* site) {
    if (CZavuDockSite* const frame = CZavuDockSite::Of(site);
        frame && site->m_hWnd && !CZavuDockManager::bDisableRecalcLayout) {
        frame->AdjustDockingLayout();
    }
}
