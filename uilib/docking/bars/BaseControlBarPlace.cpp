// Who holds a bar, and what the bar asks of them.

#include "platform/app/core/WinApp.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/DockSite.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/BaseToolBar.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/bars/ReBar.h"
#include "uilib/docking/floating/MultiMiniFrameWnd.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/BaseTabbedBar.h"
#include "uilib/docking/panes/DockingCBWrapper.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/tabs/BaseTabWnd.h"

using namespace docking;

namespace {

/// Null for a window that has no object of that class.
template <class Kind>
Kind* ObjectOf(HWND window) {
    return dynamic_cast<Kind*>(CWnd::FromHandlePermanent(window));
}

}  // namespace

// ---- where it is ----

CZavuMiniFrameWnd* CZavuBaseControlBar::GetParentMiniFrame(BOOL) const {
    const HWND root = m_hWnd ? ::GetAncestor(m_hWnd, GA_ROOT) : nullptr;
    return ObjectOf<CZavuMiniFrameWnd>(root);
}

BOOL CZavuBaseControlBar::IsDocked() const {
    const CZavuMiniFrameWnd* const frame = GetParentMiniFrame();
    return !frame || frame->GetControlBarCount() != 1;
}

BOOL CZavuBaseControlBar::IsTabbed() const {
    return ObjectOf<CZavuBaseTabWnd>(::GetParent(m_hWnd)) != nullptr;
}

CZavuBaseTabWnd* CZavuBaseControlBar::GetParentTabWnd(HWND& tab) const {
    const HWND parent = ::GetParent(m_hWnd);
    tab = ObjectOf<CZavuDockingCBWrapper>(parent) ? parent : m_hWnd;
    return ObjectOf<CZavuBaseTabWnd>(::GetParent(tab));
}

CZavuBaseTabbedBar* CZavuBaseControlBar::GetParentTabbedBar() const {
    HWND tab = nullptr;
    const CZavuBaseTabWnd* const tabs = GetParentTabWnd(tab);
    return tabs ? ObjectOf<CZavuBaseTabbedBar>(::GetParent(tabs->m_hWnd)) : nullptr;
}

BOOL CZavuBaseControlBar::IsVisible() const {
    HWND tab = nullptr;
    if (const CZavuBaseTabWnd* const tabs = IsTabbed() ? GetParentTabWnd(tab) : nullptr) {
        return IsShown(tabs) && IsShown(tabs->GetParent()) && tabs->IsTabVisible(tabs->GetTabFromHwnd(tab));
    }
    // A bar that the saved layout does not know stays as it is.
    return CZavuDockManager::bRestoringDockState && IsStateLoaded() ? GetRecentVisibleState() : IsShown(this);
}

BOOL CZavuBaseControlBar::CanFloat() const {
    HWND tab = nullptr;
    const CZavuBaseTabWnd* const tabs = IsTabbed() ? GetParentTabWnd(tab) : nullptr;
    if (!tabs) {
        // Toolbars are created without such a style: they float once they may dock.
        const bool isDockingToolBar = nControlBarStyle == 0 && (GetEnabledAlignment() & CBRS_ALIGN_ANY) &&
                                      dynamic_cast<const CZavuBaseToolBar*>(this);
        return (nControlBarStyle & kBarFloat) || isDockingToolBar;
    }
    // Without a tab it is being torn off already.
    const int index = tabs->GetTabFromHwnd(tab);
    return index < 0 || tabs->IsTabDetachable(index);
}

int CZavuBaseControlBar::GetDockingMode() const {
    return nDockingMode != 0 ? nDockingMode : CZavuDockManager::nDockModeGlobal;
}

// ---- showing ----

void CZavuBaseControlBar::ShowControlBar(BOOL show, BOOL delay, BOOL activate) {
    const int command = show ? SW_SHOWNOACTIVATE : SW_HIDE;
    auto* const bar = dynamic_cast<CZavuControlBar*>(this);
    const bool isChanged = IsShown(this) != (show != FALSE);
    if (IsTabbed()) {
        ShowAsTab(show, delay, activate);
    } else if (CZavuMiniFrameWnd* const frame = IsFloating() ? GetParentMiniFrame() : nullptr) {
        ShowWindow(command);
        frame->ShowWindow(command);
        frame->PostMessage(ZAVUMSG_CHECKEMPTYMINIFRAME);
    } else if (pParentDockBar && bar) {
        pParentDockBar->ShowControlBar(bar, show, delay, activate);
    } else {
        ShowWindow(command);
        ShowBandOfReBar(*this, show);
        if (!delay) {
            AdjustDockingLayout();
        }
    }
    if (pDockBarRow) {
        pDockBarRow->SyncFixedRects(FALSE);
        if (isChanged) {
            pDockBarRow->KeepPlaces();
        }
    }
}

void CZavuBaseControlBar::ShowAsTab(BOOL show, BOOL delay, BOOL activate) {
    HWND tab = nullptr;
    CZavuBaseTabWnd* const tabs = GetParentTabWnd(tab);
    if (CZavuBaseTabbedBar* const bar = GetParentTabbedBar()) {
        bar->ShowTab(CWnd::FromHandle(tab), show, delay, activate);
    } else if (tabs) {
        tabs->ShowTab(tabs->GetTabFromHwnd(tab), show, !delay);
    }
}

BOOL CZavuBaseControlBar::OnShowControlBarMenu(CWnd* owner, CPoint screen) {
    const LPARAM point = MAKELPARAM(static_cast<DWORD_PTR>(screen.x), static_cast<DWORD_PTR>(screen.y));
    if (!owner || owner->SendMessage(DOVAVUDAVE_POPUPMENU, reinterpret_cast<WPARAM>(m_hWnd), point) == 0) {
        return FALSE;
    }
    CZavuDockManager* const manager = CZavuGlobalUtils::GetDockManager(GetParentFrameOfWnd(this));
    return manager && manager->ShowControlBarMenu(screen);
}

// ---- requests to the dock manager ----

CZavuDockManager* CZavuBaseControlBar::GetSiteManager() const {
    return CZavuGlobalUtils::GetDockManager(GetDockSite());
}

void CZavuBaseControlBar::AddBarToDockSite(CZavuBaseControlBar* bar) {
    if (CZavuDockManager* const manager = GetSiteManager()) {
        manager->AddControlBar(bar);
    }
}

BOOL CZavuBaseControlBar::InsertBarInDockSite(CZavuBaseControlBar* bar, CZavuBaseControlBar* existing, BOOL after) {
    if (auto* const frame = dynamic_cast<CZavuMultiMiniFrameWnd*>(GetParentMiniFrame())) {
        return frame->InsertControlBar(bar, existing, after);
    }
    CZavuDockManager* const manager = GetSiteManager();
    return !manager || manager->InsertControlBar(bar, existing, after);
}

void CZavuBaseControlBar::RemoveControlBarFromDockManager(CZavuBaseControlBar* bar, BOOL destroy, BOOL adjustLayout,
                                                          BOOL autoHide, CZavuBaseControlBar* replacement) {
    if (CZavuDockManager* const manager = GetSiteManager()) {
        manager->RemoveControlBar(bar, destroy, adjustLayout, autoHide, replacement);
    }
}

BOOL CZavuBaseControlBar::FindDockSiteEdge(CPoint screen, DWORD& alignment, BOOL& outerEdge) const {
    CZavuDockManager* const manager = GetSiteManager();
    return !manager || manager->IsPointNearDockSite(screen, alignment, outerEdge);
}

CZavuBaseControlBar* CZavuBaseControlBar::ControlBarFromPoint(CPoint screen, int sensitivity, BOOL exact,
                                                              CRuntimeClass* barClass) const {
    CZavuDockManager* const manager = GetSiteManager();
    return manager ? manager->ControlBarFromPoint(screen, sensitivity, exact, barClass) : nullptr;
}

void CZavuBaseControlBar::DockInFrame(BOOL useDockSite) {
    if (CZavuDockManager* const manager =
            useDockSite ? GetSiteManager() : CZavuGlobalUtils::GetDockManager(GetParentFrameOfWnd(this))) {
        manager->DockControlBar(this);
    }
}

void CZavuBaseControlBar::AdjustDockingLayout(HDWP batch) {
    if (CZavuMiniFrameWnd* const frame = GetParentMiniFrame()) {
        frame->RecalcLayout();
    } else if (GetSiteManager() && !CZavuDockManager::bDisableRecalcLayout) {
        CZavuDockSite::Of(GetDockSite())->AdjustDockingLayout(batch);
    }
}

// ---- messages ----

void CZavuBaseControlBar::OnSize(UINT, int, int) {
    Default();
    if (pDockBarRow) {
        pDockBarRow->OnResizeControlBar(this);
    }
}

LRESULT CZavuBaseControlBar::OnIdleUpdateCmdUI(WPARAM disableIfNoHandler, LPARAM) {
    if (!IsShown(this) || (pParentDockBar && !IsShown(pParentDockBar))) {
        return 0;
    }
    auto* target = ObjectOf<CFrameWnd>(m_hWndOwner ? m_hWndOwner : ::GetParent(m_hWnd));
    target = target ? target : dynamic_cast<CFrameWnd*>(GetParentFrameOfWnd(this));
    if (target) {
        OnUpdateCmdUI(target, static_cast<BOOL>(disableIfNoHandler));
    }
    return 0;
}

LRESULT CZavuBaseControlBar::OnSetIcon(WPARAM, LPARAM) {
    const LRESULT former = Default();
    DropGrayIcons();
    HWND tab = nullptr;
    if (CZavuBaseTabWnd* const tabs = IsTabbed() ? GetParentTabWnd(tab) : nullptr) {
        tabs->SetTabHicon(tabs->GetTabFromHwnd(tab), GetIcon(FALSE));
    }
    return former;
}
