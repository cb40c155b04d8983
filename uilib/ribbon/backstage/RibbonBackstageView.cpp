/*
 * Covers a frame with the backstage and takes it away again. Create makes the child window, and
 * OnCreate calls ShowBackstage, which hides the frame's other children, lays the frame out again
 * and tells the ribbon bar. OnClose and OnDestroy both go through Uncover, which undoes this once,
 * guarded by m_coversFrame, and leaves it undone when the frame itself is going. The object ends
 * with its window in PostNcDestroy, so steps that may close the window must not rely on members
 * afterwards.
 */
#include "uilib/ribbon/backstage/RibbonBackstageView.h"

#include <cstdlib>

#include "platform/app/core/Handlers.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/frames/FrameImpl.h"
#include "uilib/ribbon/backstage/RibbonBackstageViewPanel.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

IMPLEMENT_DYNAMIC(CZavuRibbonBackstageView, CZavuRibbonPanelMenuBar)

BEGIN_MESSAGE_MAP(CZavuRibbonBackstageView, CZavuRibbonPanelMenuBar)
ON_WM_CREATE()
ON_WM_CLOSE()
ON_WM_DESTROY()
ON_WM_ERASEBKGND()
ON_WM_MOUSEWHEEL()
END_MESSAGE_MAP()

CZavuRibbonBackstageView::CZavuRibbonBackstageView(CZavuRibbonBar* ribbonBar, CZavuRibbonBackstageViewPanel* panel)
    : CZavuRibbonPanelMenuBar(panel) {
    pRibbonBar = ribbonBar;
}

// ---- life ----

BOOL CZavuRibbonBackstageView::Create() {
    // A failed CreateEx may already have destroyed a window and, by way of PostNcDestroy, this
    // object. The weak pointer is null then and the delete does nothing. If no window came about,
    // the delete frees the object here.
    const CZavuWeakPtr<CZavuToolBar> self(this);
    CRect place;
    GetViewRect(place);
    const LPCTSTR windowClass =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    if (CWnd::CreateEx(0, windowClass, u"", WS_CHILD | WS_VISIBLE, place, GetFrame(), static_cast<UINT>(-1))) {
        return TRUE;
    }
    delete self.Get();
    return FALSE;
}

int CZavuRibbonBackstageView::OnCreate(LPCREATESTRUCT create) {
    if (CZavuRibbonPanelMenuBar::OnCreate(create) == -1) {
        return -1;
    }
    windows::SetKeyboardUse(m_hWnd, windows::KeyboardUse::Covering);
    ::SetFocus(nullptr);
    // Set before ShowBackstage, so that Uncover brings the frame back even if the window is
    // destroyed while it is still being covered.
    m_coversFrame = true;
    ShowBackstage(TRUE);
    ModifyStyle(0, WS_CLIPCHILDREN | WS_CLIPSIBLINGS);
    SetFocus();
    return 0;
}

void CZavuRibbonBackstageView::OnClose() {
    // First, since only what shows can have the keyboard back.
    const CZavuWeakPtr<CZavuToolBar> self(this);
    Uncover();
    // Uncovering lays out the frame and may end this object on the way; the base must not run on
    // it then.
    if (self) {
        CZavuRibbonPanelMenuBar::OnClose();
    }
}

void CZavuRibbonBackstageView::OnDestroy() {
    Uncover();
    CZavuRibbonPanelMenuBar::OnDestroy();
}

void CZavuRibbonBackstageView::Uncover() {
    // The exchange clears the flag before anything is shown, so OnDestroy after OnClose, or a
    // nested call, does nothing more.
    if (std::exchange(m_coversFrame, false) && !IsFrameGoing()) {
        ShowBackstage(FALSE);
    }
}

void CZavuRibbonBackstageView::PostNcDestroy() {
    CZavuRibbonPanelMenuBar::PostNcDestroy();
    delete this;
}

void CZavuRibbonBackstageView::Deactivate() {
    if (pRibbonBar) {
        // Set first, so that whatever the deactivation sets off finds the bar already closing. The
        // call below names CZavuToolBar and so passes over the direct base.
        pRibbonBar->bBackstageClosing = TRUE;
    }
    CZavuToolBar::Deactivate();
}

// ---- the frame around it ----

CFrameWnd* CZavuRibbonBackstageView::GetFrame() const {
    return pRibbonBar && pRibbonBar->m_hWnd ? pRibbonBar->GetParentFrame() : nullptr;
}

/// A frame that has taken its leave destroys its children without laying them out again.
bool CZavuRibbonBackstageView::IsFrameGoing() const {
    // A missing frame counts as going. Otherwise both signs are needed: the site is closing and
    // its layout is switched off.
    CFrameWnd* const frame = GetFrame();
    const CZavuDockSite* const site = CZavuDockSite::Of(frame);
    const CZavuDockManager* const manager = CZavuGlobalUtils::GetDockManager(frame);
    return !frame || (site && site->IsClosing() && manager && !manager->m_bLayoutEnabled);
}

void CZavuRibbonBackstageView::GetViewRect(CRect& place) const {
    // A frame implies a bar with a window, so pRibbonBar needs no check of its own.
    place = GetFrame() ? pRibbonBar->GetBackstageViewRect() : CRect(0, 0, 0, 0);
}

void CZavuRibbonBackstageView::HideSiblings(const CWnd& frame) {
    hiddenWindows.clear();
    // Collected first and hidden afterwards, since hiding runs the windows' handlers, which could
    // change the chain that GW_HWNDNEXT follows. The style bit is asked because IsWindowVisible
    // would also depend on the frame being visible.
    for (HWND child = ::GetWindow(frame.m_hWnd, GW_CHILD); child; child = ::GetWindow(child, GW_HWNDNEXT)) {
        if ((::GetWindowLong(child, GWL_STYLE) & WS_VISIBLE) && child != pRibbonBar->m_hWnd && child != m_hWnd) {
            hiddenWindows.push_back(child);
        }
    }
    for (const HWND child : hiddenWindows) {
        auto* const statusBar = dynamic_cast<CZavuRibbonStatusBar*>(FromHandlePermanent(child));
        if (statusBar) {
            // Raised just around the hiding, so the status bar can tell this from being hidden for
            // another reason.
            statusBar->bHiddenByBackstage = TRUE;
        }
        ::ShowWindow(child, SW_HIDE);
        if (statusBar) {
            statusBar->bHiddenByBackstage = FALSE;
        }
    }
}

void CZavuRibbonBackstageView::ShowSiblings() {
    // Emptied before anything is shown, so a nested call finds nothing to do. Windows hidden as A,
    // B, C come back as C, B, A.
    const std::vector<HWND> hidden = std::exchange(hiddenWindows, {});
    for (auto child = hidden.rbegin(); child != hidden.rend(); ++child) {
        ::ShowWindow(*child, SW_SHOWNOACTIVATE);
    }
}

void CZavuRibbonBackstageView::ShowBackstage(BOOL show) {
    CFrameWnd* const frame = GetFrame();
    if (!frame) {
        return;
    }
    // Its owner hears of each step, and may remove it.
    CZavuRibbonBar& bar = *pRibbonBar;
    if (show) {
        HideSiblings(*frame);
    } else {
        // From here on this branch works with the locals frame and bar and touches no member,
        // since the object may be gone.
        ShowSiblings();
    }
    frame->RecalcLayout(TRUE);
    if (auto* const site = dynamic_cast<CZavuFrameSite*>(frame)) {
        site->GetFrameImpl().m_pOpenBackstage = show ? this : nullptr;
        site->GetDockManager()->ShowAllMiniFrames(!show);
    }
    constexpr UINT kOrderOnly = SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE;
    if (show) {
        SetWindowPos(&wndTop, 0, 0, 0, 0, kOrderOnly);
    }
    bar.SetBackstageViewActive(show);
    if (!show && bar.GetApplicationButton()) {
        bar.GetApplicationButton()->bDroppedDown = FALSE;
    }
    // Place and size stay; SWP_FRAMECHANGED makes the frame work out its non-client area anew.
    frame->SetWindowPos(&wndTop, 0, 0, 0, 0, kOrderOnly | SWP_FRAMECHANGED);
    bar.ForceRecalcLayout();
    bar.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW | RDW_FRAME);
}

// ---- keys and the wheel ----

BOOL CZavuRibbonBackstageView::PreTranslateMessage(MSG* message) {
    // A menu that was opened from here has the keyboard.
    if (message->message != WM_KEYDOWN || CZavuPopupMenu::GetActiveMenu()) {
        return CZavuRibbonPanelMenuBar::PreTranslateMessage(message);
    }
    if (message->wParam == VK_ESCAPE) {
        // Closing may delete this object before SendMessage returns, so nothing of it is used
        // afterwards.
        SendMessage(WM_CLOSE);
        return TRUE;
    }
    return OnKey(static_cast<UINT>(message->wParam));
}

BOOL CZavuRibbonBackstageView::OnMouseWheel(UINT, short delta, CPoint) {
    // With nothing to scroll, FALSE leaves the message to the default handling.
    if (!scrollVert.m_hWnd || !scrollVert.IsWindowVisible()) {
        return FALSE;
    }
    if (!CZavuPopupMenu::GetActiveMenu()) {
        // The count gives the number of lines, the sign of delta the direction: a count of -2 with
        // a negative delta sends SB_LINEDOWN twice. While a menu is open the turn is swallowed
        // without scrolling.
        for (int lines = std::abs(m_wheel.TurnNotches(delta)); lines > 0; --lines) {
            ScrollVertically(delta < 0 ? SB_LINEDOWN : SB_LINEUP);
        }
    }
    return TRUE;
}
