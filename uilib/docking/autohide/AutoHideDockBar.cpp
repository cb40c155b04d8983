#include "uilib/docking/autohide/AutoHideDockBar.h"

#include "platform/app/core/Handlers.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/autohide/AutoHideToolBar.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

IMPLEMENT_DYNCREATE(CZavuAutoHideDockBar, CZavuDockBar)

BEGIN_MESSAGE_MAP(CZavuAutoHideDockBar, CZavuDockBar)
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
END_MESSAGE_MAP()

BOOL CZavuAutoHideDockBar::CanAcceptBar(const CZavuBaseControlBar* bar) const {
    return dynamic_cast<const CZavuAutoHideToolBar*>(bar) != nullptr;
}

void CZavuAutoHideDockBar::DockControlBar(CZavuControlBar* bar, int, const RECT* rect) {
    const int margin = GlobalData().Scale(2);
    if (m_bars.Contains(bar)) {
        return;
    }
    CZavuDockBarRow* row = GetRow(0);
    row = row ? row : AddRow(nullptr, ThicknessOf(bar->CalcFixedLayout(FALSE, IsHorizontal())) + margin);
    if (!row) {
        return;
    }
    row->m_nMargin = margin;
    row->m_bMarginFirst =
        (ClientSide(GetCurrentAlignment(), IsMirrored(this)) & (CBRS_ALIGN_RIGHT | CBRS_ALIGN_BOTTOM)) != 0;
    row->AddControlBar(bar, kDockToRect, rect, TRUE);
    ShowWindow(SW_SHOWNA);
    m_bars.AddTail(bar);
    AdjustSiteLayout();
    RepositionRows(ClientRectOf(this));
}

void CZavuAutoHideDockBar::RepositionRows(const CRect&) {
    if (CZavuDockBarRow* const row = GetRow(0)) {
        row->ArrangeBarsSideBySide(m_nStartOffset + m_nStartMargin, m_nGap);
        if (CZavuVisualManager::GetInstance()->GetAutoHideButtonOption()) {
            row->RedrawBars();
        }
    }
}

LRESULT CZavuAutoHideDockBar::OnChangeVisualManager(WPARAM wParam, LPARAM lParam) {
    for (CWnd* strip : m_bars) {
        strip->SendMessage(ROVA_CHANGEVISUALMANAGER, wParam, lParam);
    }
    // The row takes its thickness from them.
    RepositionRows(CRect());
    return 0;
}

void CZavuAutoHideDockBar::UnSetAutoHideMode(CZavuAutoHideToolBar* toolBar) {
    if (!toolBar) {
        for (CZavuControlBar* bar : m_bars) {
            if (auto* const next = dynamic_cast<CZavuAutoHideToolBar*>(bar)) {
                UnSetAutoHideMode(next);
            }
        }
        return;
    }
    CZavuDockBarRow::BarList group;
    if (const CZavuDockBarRow* const row = FindRowByBar(toolBar)) {
        row->GetGroupBars(toolBar, group);
    }
    if (!group.Contains(toolBar)) {
        group.AddTail(toolBar);
    }
    // While they leave one by one, those that stay would take over the part of the active one.
    const auto* const activeBar =
        dynamic_cast<CZavuAutoHideToolBar*>(group.FindIf([](auto* bar) { return bar->bActiveInGroup; }));
    const CZavuWeakPtr<CZavuDockingControlBar> active = activeBar ? activeBar->GetFirstPane() : nullptr;
    CZavuWeakPtr<CZavuDockingControlBar> first;
    for (CZavuControlBar* bar : group) {
        if (auto* const next = dynamic_cast<CZavuAutoHideToolBar*>(bar)) {
            const CZavuWeakPtr<CZavuDockingControlBar> pane = next->GetFirstPane();
            next->UnSetAutoHideMode(first);
            first = first ? first : pane;
        }
    }
    if (active && !active->IsAutoHideMode()) {
        active->ShowControlBar(TRUE, TRUE, TRUE);
    }
}
