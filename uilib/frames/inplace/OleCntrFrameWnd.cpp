#include "uilib/frames/inplace/OleCntrFrameWnd.h"

#include "uilib/docking/bars/BaseControlBar.h"
#include "uilib/frames/DockingFrameMembers.h"

template class CZavuDockingFrame<COleCntrFrameWnd>;

IMPLEMENT_DYNAMIC(CZavuOleCntrFrameWnd, COleCntrFrameWnd)

BEGIN_MESSAGE_MAP(CZavuOleCntrFrameWnd, CZavuDockingFrame<COleCntrFrameWnd>)
ON_MESSAGE(WM_IDLEUPDATECMDUI, OnIdleUpdate)
END_MESSAGE_MAP()

CZavuOleCntrFrameWnd::CZavuOleCntrFrameWnd(COleIPFrameWnd* inPlaceFrame) : CZavuDockingFrame(inPlaceFrame) {
    // It takes a window over, and so hears of no creation.
    m_FrameDockMgr.Create(this);
    m_FrameImpl.m_pFrameDockManager = &m_FrameDockMgr;
}

CZavuOleCntrFrameWnd::~CZavuOleCntrFrameWnd() {
    TakeBarsAway();
}

void CZavuOleCntrFrameWnd::OnGone() {
    TakeBarsAway();
    COleCntrFrameWnd::OnGone();
}

void CZavuOleCntrFrameWnd::TakeBarsAway() {
    DestroyMiniFrames();
    if (m_hWnd) {
        DestroyBars();
    }
}

void CZavuOleCntrFrameWnd::DockControlBar(CZavuBaseControlBar* bar, UINT dockBarId, const RECT* rect) {
    CZavuDockingFrame::DockControlBar(bar, dockBarId, rect);
    AdjustDockingLayout();
}

void CZavuOleCntrFrameWnd::RemoveControlBarFromDockManager(CZavuBaseControlBar* bar, BOOL destroy, BOOL adjustLayout,
                                                           BOOL autoHide, CZavuBaseControlBar* replacement) {
    CZavuDockingFrame::RemoveControlBarFromDockManager(bar, destroy, adjustLayout, autoHide, replacement);
    AdjustDockingLayout();
}

void CZavuOleCntrFrameWnd::RecalcLayout(BOOL notify) {
    if (m_bInRecalcLayout || !m_hWnd || !m_FrameDockMgr.m_bLayoutEnabled) {
        return;
    }
    const CZavuScopedValue inLayout(m_bInRecalcLayout, TRUE);
    m_FrameDockMgr.RecalcLayout(notify);
    AdjustDockingLayout();
    m_pInPlaceFrame->RecalcLayout(notify);
}

void CZavuOleCntrFrameWnd::AdjustClientArea() {
    COleCntrFrameWnd::RecalcLayout();
}

LRESULT CZavuOleCntrFrameWnd::OnIdleUpdate(WPARAM wParam, LPARAM lParam) {
    CZavuDockingFrame::OnIdleUpdate(wParam, lParam);
    for (CZavuBaseControlBar* const bar : m_FrameDockMgr.GetBars()) {
        bar->SendMessageToDescendants(WM_IDLEUPDATECMDUI, TRUE);
    }
    return 0;
}
