// A tabbed document's own tab in the task bar.

#include "platform/app/frames/Document.h"
#include "platform/app/frames/SplitterWnd.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/frames/mdi/MDIFrameWnd.h"
#include "uilib/frames/mdi/Taskbar.h"

using namespace docking;

BOOL CZavuMDIChildWnd::CanShowOnTaskbarTab() const {
    return CZavuTaskbar::Get() && m_pMDIFrame && !(GetStyle() & WS_SYSMENU) && IsTaskbarTabsSupportEnabled();
}

void CZavuMDIChildWnd::RegisterTaskbarTab(CZavuMDIChildWnd* before) {
    constexpr int kNowhere = -32000;
    constexpr int kSize = 10;
    constexpr DWORD kFramePicturesWhileActive = 10;
    if (!CanShowOnTaskbarTab() || IsRegisteredWithTaskbarTabs() || m_bBeingRemoved) {
        return;
    }
    m_tabProxy.SetRelatedMDIChildFrame(this);
    before = before ? before : m_pMDIFrame->GetClientArea().FindNextTaskbarTabChild(this);
    CZavuTaskbar* const taskbar = CZavuTaskbar::Get();
    if (m_tabProxy.CreateEx(WS_EX_TOOLWINDOW | WS_EX_NOACTIVATE, GlobalData().RegisterWindowClass(u"ZAVU_TASKBAR_TAB"),
                            TextOf(this), WS_POPUP | WS_OVERLAPPEDWINDOW, kNowhere, kNowhere, kSize, kSize, nullptr,
                            nullptr) &&
        taskbar->TaskbarRegisterTab(m_tabProxy, m_pMDIFrame->m_hWnd) &&
        taskbar->TaskbarSetTabOrder(m_tabProxy, before ? before->m_tabProxy.m_hWnd : nullptr)) {
        SetTaskbarTabProperties(kFramePicturesWhileActive, FALSE);
    }
}

void CZavuMDIChildWnd::UnregisterTaskbarTab(BOOL checkLast) {
    if (!IsRegisteredWithTaskbarTabs()) {
        return;
    }
    CZavuTaskbar* const taskbar = CZavuTaskbar::Get();
    if (taskbar) {
        taskbar->TaskbarUnregisterTab(m_tabProxy);
    }
    m_tabProxy.DestroyWindow();
    if (taskbar && checkLast && m_pMDIFrame->GetRegisteredWithTaskbarChildCount() == 0) {
        taskbar->TaskbarSetThumbnailClip(m_pMDIFrame->m_hWnd, nullptr);
    }
}

// ---- what the task bar is told ----

void CZavuMDIChildWnd::SetTaskbarTabOrder(CZavuMDIChildWnd* before) {
    if (HasTaskbarTab()) {
        CZavuTaskbar::Get()->TaskbarSetTabOrder(m_tabProxy, before ? before->m_tabProxy.m_hWnd : nullptr);
    }
}

void CZavuMDIChildWnd::SetTaskbarTabActive() {
    if (HasTaskbarTab()) {
        CZavuTaskbar::Get()->TaskbarSetTabActive(m_tabProxy, m_pMDIFrame->m_hWnd);
    }
}

void CZavuMDIChildWnd::SetTaskbarTabProperties(DWORD flags, BOOL invalidate) {
    if (HasTaskbarTab()) {
        CZavuTaskbar::Get()->TaskbarSetTabProperties(m_tabProxy, flags);
    }
    if (invalidate) {
        InvalidateIconicBitmaps();
    }
}

void CZavuMDIChildWnd::SetTaskbarTabIcon(HICON icon) {
    if (IsRegisteredWithTaskbarTabs()) {
        m_tabProxy.SetIcon(icon, FALSE);
    }
}

void CZavuMDIChildWnd::UpdateTaskbarText() {
    if (!HasTaskbarTab()) {
        return;
    }
    CString text = TextOf(this);
    if (const DWORD style = m_pMDIFrame->GetStyle(); style & FWS_ADDTOTITLE) {
        const CString& program = m_pMDIFrame->GetTitle();
        text = (style & FWS_PREFIXTITLE) ? text + u" - " + program : program + u" - " + text;
    }
    m_tabProxy.SetWindowText(text);
}

void CZavuMDIChildWnd::InvalidateIconicBitmaps() {
    if (!HasTaskbarTab()) {
        return;
    }
    CRect clip;
    if (m_bTaskbarClipToView) {
        GetTaskbarPreviewRect(clip);
    }
    SetTaskbarThumbnailClipRect(clip);
    CZavuTaskbar::Get()->DwmInvalidateIconicBitmaps(m_tabProxy);
}

void CZavuMDIChildWnd::SetTaskbarThumbnailClipRect(CRect rect) {
    if (CZavuTaskbar* const taskbar = CZavuTaskbar::Get();
        taskbar && m_pMDIFrame && m_pMDIFrame->MDIGetActive() == this) {
        const CRect clip = ToClient(m_pMDIFrame, rect);
        taskbar->TaskbarSetThumbnailClip(m_pMDIFrame->m_hWnd, rect.IsRectEmpty() ? nullptr : &clip);
    }
}

CWnd* CZavuMDIChildWnd::GetTaskbarPreviewWnd() {
    CWnd* const pane = GetDescendantWindow(AFX_IDW_PANE_FIRST);
    if (!pane) {
        return GetTopWindow();
    }
    return dynamic_cast<CSplitterWnd*>(pane->GetParent()) ? pane->GetParent() : pane;
}

// ---- what the user does there ----

void CZavuMDIChildWnd::OnTaskbarTabActivate() {
    if (!m_pMDIFrame) {
        return;
    }
    ActivateFrame();
    const BOOL wasMinimized = m_pMDIFrame->IsIconic();
    m_pMDIFrame->SetForegroundWindow();
    m_pMDIFrame->ShowWindow(wasMinimized ? SW_RESTORE : SW_SHOW);
    m_pMDIFrame->PostMessage(ROVA_ON_AFTER_TASKBAR_ACTIVATE, static_cast<WPARAM>(wasMinimized));
    SetFocus();
}

void CZavuMDIChildWnd::OnTaskbarTabActivateMessage(UINT state, CWnd*, BOOL) {
    if (state == WA_ACTIVE && m_pMDIFrame) {
        m_pMDIFrame->CloseBackstageView();
        OnTaskbarTabActivate();
    }
}

int CZavuMDIChildWnd::OnTaskbarTabMouseActivate(CWnd*, UINT, UINT message) {
    if (message == WM_LBUTTONUP) {
        OnTaskbarTabActivate();
    }
    return MA_ACTIVATE;
}

BOOL CZavuMDIChildWnd::OnTaskbarTabClose() {
    if (!m_pMDIFrame || !m_pMDIFrame->IsWindowEnabled()) {
        return FALSE;
    }
    // The question whether to save is to be asked over this document.
    if (CDocument* const document = GetActiveDocument(); document && document->IsModified()) {
        OnTaskbarTabActivate();
    }
    return PostMessage(WM_CLOSE);
}
