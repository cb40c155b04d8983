#include "uilib/docking/panes/TabbedControlBar.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

IMPLEMENT_SERIAL(CZavuTabbedControlBar, CZavuBaseTabbedBar, VERSIONABLE_SCHEMA | 2)

CRuntimeClass* CZavuTabbedControlBar::m_pTabWndClass = RUNTIME_CLASS(CZavuTabWnd);

BEGIN_MESSAGE_MAP(CZavuTabbedControlBar, CZavuBaseTabbedBar)
ON_WM_CREATE()
ON_WM_DESTROY()
END_MESSAGE_MAP()

int CZavuTabbedControlBar::OnCreate(LPCREATESTRUCT create) {
    constexpr UINT kTabWndId = 101;
    auto tabs = MakeObject<CZavuTabWnd>(m_pTabWndClass);
    if (CZavuBaseTabbedBar::OnCreate(create) == -1 || !tabs ||
        !tabs->Create(m_nTabStyle, CRect(0, 0, create->cx, create->cy), this, kTabWndId,
                      m_bTabsOnTop ? CZavuTabWnd::LocationTop : CZavuTabWnd::LocationBottom)) {
        return -1;
    }
    tabs->m_bActivateOnRightClick = true;
    tabs->m_bAutoDestroy = false;
    tabs->m_bAutoWrap = true;
    tabs->HideSingleTab(TRUE);
    m_pTabWnd = std::move(tabs);
    ApplyLook();
    m_allBars.AddTail(this);
    return 0;
}

void CZavuTabbedControlBar::OnDestroy() {
    m_allBars.Remove(this);
    CZavuBaseTabbedBar::OnDestroy();
}

void CZavuTabbedControlBar::ApplyLook() {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const int border = look->GetDockingTabsStyle(TRUE);
    m_pTabWnd->SetTabBorderSize(border < 0 ? border : GlobalData().Scale(border), FALSE);
    m_pTabWnd->SetUpperCaseLabels(look->IsDockingCaptionUpperCase());
    m_pTabWnd->EnableAutoColor(m_bAutoColors);
    if (m_bAutoColors) {
        m_pTabWnd->SetAutoColors(m_autoColors);
    }
}

void CZavuTabbedControlBar::ResetTabs() {
    for (CZavuTabbedControlBar* bar : m_allBars) {
        if (auto* const tabs = dynamic_cast<CZavuTabWnd*>(bar->GetTabWnd())) {
            bar->ApplyLook();
            tabs->SetDrawFrameEdges(CZavuVisualManager::GetInstance()->GetDockingTabsOption());
            tabs->ModifyTabStyle(m_nTabStyle);
            tabs->RecalcLayout();
        }
    }
}

BOOL CZavuTabbedControlBar::CanBeClosed() const {
    const auto* const active = dynamic_cast<CZavuBaseControlBar*>(m_pTabWnd ? m_pTabWnd->GetActiveWnd() : nullptr);
    return CZavuBaseTabbedBar::CanBeClosed() && (!active || active->CanBeClosed());
}

void CZavuTabbedControlBar::OnTabNotify(int tab) {
    CZavuBaseTabbedBar::OnTabNotify(tab);
    if (const CZavuCaptionButton* const button = FindButtonByHitCode(kHitClose);
        button && GetCaptionHeight() > 0 && button->m_bInvisible == CanBeClosed()) {
        Reframe();
    }
}

void CZavuTabbedControlBar::OnPressCloseButton() {
    if (!CanBeClosed()) {
        return;
    }
    const CZavuWeakPtr<CWnd> active = m_pTabWnd ? m_pTabWnd->GetActiveWnd() : nullptr;
    auto* const frame = dynamic_cast<CFrameWnd*>(GetParentFrameOfWnd(this));
    if (!active ||
        (frame && frame->SendMessage(ROVA_ON_PRESS_CLOSE_BUTTON, 0, reinterpret_cast<LPARAM>(active.Get())) != 0)) {
        return;
    }
    if (GetVisibleTabsNum() == 1) {
        CZavuBaseTabbedBar::OnPressCloseButton();
    }
    if (m_pTabWnd && active) {
        m_pTabWnd->ShowTab(m_pTabWnd->GetTabFromHwnd(active->m_hWnd), FALSE);
    }
}

void CZavuTabbedControlBar::GetTabArea(CRect& top, CRect& bottom) const {
    top.SetRectEmpty();
    bottom.SetRectEmpty();
    if (m_pTabWnd && m_pTabWnd->GetTabsHeight() > 0) {
        CRect& strip = IsTabLocationBottom() ? bottom : top;
        m_pTabWnd->GetTabsRect(strip);
        m_pTabWnd->ClientToScreen(&strip);
    }
}

BOOL CZavuTabbedControlBar::IsTabLocationBottom() const {
    return !m_pTabWnd || m_pTabWnd->GetLocation() != CZavuTabWnd::LocationTop;
}

BOOL CZavuTabbedControlBar::FloatTab(CWnd* window, int tab, int method, BOOL hide) {
    return GetTabsNum() > 1 && CZavuBaseTabbedBar::FloatTab(window, tab, method, hide);
}

BOOL CZavuTabbedControlBar::DetachControlBar(CWnd* pane, BOOL hide) {
    return GetTabsNum() > 0 && CZavuBaseTabbedBar::DetachControlBar(pane, hide);
}

void CZavuTabbedControlBar::OnTabActivated(CWnd* window) {
    const auto* const bar = dynamic_cast<CZavuBaseControlBar*>(window);
    CZavuMiniFrameWnd* const frame = GetParentMiniFrame();
    if (!bar || !frame) {
        return;
    }
    SetControlBarStyle((GetControlBarStyle() & ~kBarRollUp) | (bar->GetControlBarStyle() & kBarRollUp));
    frame->SetRollUpTimer();
    frame->KillRollUpTimer();
}
