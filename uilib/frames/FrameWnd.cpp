#include "uilib/frames/FrameWnd.h"

#include "platform/app/frames/SplitterWnd.h"
#include "uilib/frames/LibraryFrameMembers.h"

template class CZavuLibraryFrame<CFrameWnd>;

IMPLEMENT_DYNCREATE(CZavuFrameWnd, CFrameWnd)

void CZavuFrameWnd::RecalcLayout(BOOL notify) {
    if (m_bInRecalcLayout || !m_hWnd || IsIconic()) {
        return;
    }
    // TODO(frames): with an object that is edited in place: `GetInPlaceActiveItem`, its frame's layout, the caption.
    const CZavuScopedValue inLayout(m_bInRecalcLayout, TRUE);
    m_FrameDockMgr.RecalcLayout(notify);
    AdjustClientArea();
}

void CZavuFrameWnd::AdjustDockingLayout(HDWP batch) {
    if (m_hWnd && !m_FrameDockMgr.IsInLayout()) {
        m_FrameDockMgr.AdjustDockingLayout(batch);
        AdjustClientArea();
    }
}

void CZavuFrameWnd::AdjustClientArea() {
    // A print preview has this number while it is shown.
    CWnd* const child = GetDlgItem(AFX_IDW_PANE_FIRST);
    if (!child) {
        return;
    }
    CRect rect = m_FrameDockMgr.GetClientAreaRect();
    rect.DeflateRect(&m_rectBorder);
    child->CalcWindowRect(&rect);
    // Splitters and forms paint under their children.
    const bool paintsUnderChildren =
        dynamic_cast<CSplitterWnd*>(child) || (child->GetExStyle() & WS_EX_CONTROLPARENT) != 0;
    child->ModifyStyle(0, WS_CLIPSIBLINGS | (paintsUnderChildren ? 0 : WS_CLIPCHILDREN));
    child->SetWindowPos(&wndBottom, rect.left, rect.top, rect.Width(), rect.Height(), SWP_NOACTIVATE);
}
