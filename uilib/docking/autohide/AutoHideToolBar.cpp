#include "uilib/docking/autohide/AutoHideToolBar.h"

#include "platform/app/core/Handlers.h"
#include "uilib/docking/Places.h"
#include "uilib/docking/bars/DockBar.h"
#include "uilib/docking/manager/DockManager.h"
#include "uilib/docking/panes/DockingControlBar.h"
#include "uilib/foundation/Answers.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

namespace {

constexpr UINT_PTR kHoverTimer = 1;

}  // namespace

IMPLEMENT_DYNCREATE(CZavuAutoHideToolBar, CZavuControlBar)

CRuntimeClass* CZavuAutoHideToolBar::m_pButtonClass = RUNTIME_CLASS(CZavuAutoHideButton);

BEGIN_MESSAGE_MAP(CZavuAutoHideToolBar, CZavuControlBar)
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_TIMER()
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
END_MESSAGE_MAP()

void CZavuAutoHideToolBar::PostNcDestroy() {
    if (m_bOwnsItself) {
        delete this;
    }
}

// ---- its buttons ----

CZavuAutoHideButton* CZavuAutoHideToolBar::AddAutoHideButton(CZavuDockingControlBar* pane, DWORD alignment) {
    auto button = MakeObject<CZavuAutoHideButton>(m_pButtonClass);
    if (!pane || !button || !button->Create(this, pane, alignment)) {
        return nullptr;
    }
    if (m_buttons.empty()) {
        SetBarRect(CRect(CPoint(), button->GetSize()), kSizeOnly);
    }
    m_bOwnsItself = true;
    return m_buttons.emplace_back(std::move(button)).get();
}

BOOL CZavuAutoHideToolBar::RemoveAutoHideButton(CZavuDockingControlBar* pane) {
    StopHoverTimer();
    const CZavuAutoHideButton* const button = FindButton(pane);
    if (!button) {
        return FALSE;
    }
    SetHotButton(nullptr);
    pane->AttachAutoHideButton(nullptr, nullptr);
    std::erase_if(m_buttons, [button](const auto& other) { return other.get() == button; });
    if (m_buttons.empty()) {
        CZavuDockBar* const strip = pParentDockBar;
        LeaveGroup();
        DestroyWindow();
        if (strip) {
            strip->RepositionRows(ClientRectOf(strip));
        }
    }
    return TRUE;
}

void CZavuAutoHideToolBar::RemoveAllButtons() {
    m_pHotButton = nullptr;
    for (const auto& button : std::exchange(m_buttons, {})) {
        if (CZavuDockingControlBar* const pane = button->GetPane()) {
            pane->AttachAutoHideButton(nullptr, nullptr);
        }
    }
}

void CZavuAutoHideToolBar::LeaveGroup() {
    CZavuDockBarRow::BarList group;
    if (pDockBarRow) {
        pDockBarRow->GetGroupBars(this, group);
    }
    if (!group.Remove(this) || group.IsEmpty()) {
        return;
    }
    group.GetHead()->bFirstInGroup = TRUE;
    group.GetHead()->bActiveInGroup |= bActiveInGroup;
    group.Reversed().GetHead()->bLastInGroup = TRUE;
}

BOOL CZavuAutoHideToolBar::ShowAutoHideButton(CZavuDockingControlBar* pane, BOOL show) {
    CZavuAutoHideButton* const button = FindButton(pane);
    if (button) {
        button->ShowButton(show);
        UpdateVisibility();
    }
    return button != nullptr;
}

void CZavuAutoHideToolBar::UpdateVisibility() {
    const bool show = GetVisibleButtonCount() > 0;
    if (pParentDockBar && show != IsShown(this)) {
        pParentDockBar->ShowControlBar(this, show, FALSE, show);
    }
}

void CZavuAutoHideToolBar::UnSetAutoHideMode(CZavuDockingControlBar* dockNextTo) {
    // It goes with its last button.
    const CZavuWeakPtr self(this);
    const CZavuWeakPtr<CZavuDockingControlBar> target = dockNextTo;
    for (std::size_t left = m_buttons.size(); left > 0 && self && !m_buttons.empty(); --left) {
        m_buttons.front()->UnSetAutoHideMode(target);
    }
}

CZavuDockingControlBar* CZavuAutoHideToolBar::GetFirstPane() const {
    return m_buttons.empty() ? nullptr : m_buttons.front()->GetPane();
}

CZavuAutoHideButton* CZavuAutoHideToolBar::FindButton(const CZavuDockingControlBar* pane) const {
    const auto found = std::ranges::find(m_buttons, pane, &CZavuAutoHideButton::GetPane);
    return found == m_buttons.end() ? nullptr : found->get();
}

CZavuAutoHideButton* CZavuAutoHideToolBar::ButtonFromPoint(CPoint point) const {
    for (const bool inFront : {true, false}) {
        for (const auto& button : m_buttons) {
            if (button->m_bDrawLast == inFront && button->IsVisible() && button->m_rect.PtInRect(point)) {
                return button.get();
            }
        }
    }
    return nullptr;
}

int CZavuAutoHideToolBar::GetVisibleButtonCount() const {
    return static_cast<int>(std::ranges::count_if(m_buttons, &CZavuAutoHideButton::IsVisible));
}

// ---- layout and painting ----

void CZavuAutoHideToolBar::SetActiveInGroup(BOOL active) {
    CZavuControlBar::SetActiveInGroup(active);
    if (!active || !pDockBarRow) {
        return;
    }
    CZavuDockBarRow::BarList group;
    pDockBarRow->GetGroupBars(this, group);
    for (CZavuControlBar* other : group) {
        if (other != this) {
            other->SetActiveInGroup(FALSE);
        }
        other->Invalidate();
    }
    pParentDockBar->RepositionRows(CRect());
}

CSize CZavuAutoHideToolBar::CalcFixedLayout(BOOL, BOOL) {
    return ScreenRectOf(this).Size();
}

CSize CZavuAutoHideToolBar::CalcDynamicLayout(int, DWORD) {
    CSize size;
    for (const auto& button : m_buttons) {
        size = button->GetSize(m_bMeasureAnew);
        button->m_rect = CRect(CPoint(), size);
    }
    m_bMeasureAnew = false;
    if (size != ScreenRectOf(this).Size()) {
        SetBarRect(CRect(CPoint(), size), kSizeOnly | SWP_NOCOPYBITS);
    }
    return size;
}

void CZavuAutoHideToolBar::DoPaint(CDC* dc) {
    CZavuMemDC buffer(*dc, this);
    CZavuControlBar::DoPaint(&buffer.GetDC());
    for (const bool inFront : {false, true}) {
        for (const auto& button : m_buttons) {
            if (button->m_bDrawLast == inFront && button->IsVisible()) {
                button->OnDraw(&buffer.GetDC());
            }
        }
    }
}

LRESULT CZavuAutoHideToolBar::OnChangeVisualManager(WPARAM, LPARAM) {
    m_bMeasureAnew = true;
    return 0;
}

// ---- the mouse ----

bool CZavuAutoHideToolBar::OpensOnClick() const {
    const CZavuDockManager* const manager = GetSiteManager();
    return manager && manager->OpensAutoHideOnClick();
}

CZavuAutoHideButton* CZavuAutoHideToolBar::GetButtonUnderCursor() const {
    CPoint cursor = CursorPosition();
    ScreenToClient(&cursor);
    return ButtonFromPoint(cursor);
}

void CZavuAutoHideToolBar::SetHotButton(CZavuAutoHideButton* button) {
    CZavuAutoHideButton* const former = std::exchange(m_pHotButton, button);
    if (former == button) {
        return;
    }
    for (CZavuAutoHideButton* const changed : {former, button}) {
        if (changed) {
            changed->HighlightButton(changed == button);
        }
    }
    Invalidate();
}

void CZavuAutoHideToolBar::StopHoverTimer() {
    if (std::exchange(m_bSlidePending, false)) {
        KillTimer(kHoverTimer);
    }
}

void CZavuAutoHideToolBar::OnMouseMove(UINT, CPoint point) {
    if (!std::exchange(m_bTrackingMouse, true)) {
        TrackMouseLeave(this);
    }
    CZavuAutoHideButton* const button = ButtonFromPoint(point);
    if (!button || m_bSlidePending) {
        return;
    }
    if (!IsShown(button->GetPane()) && !OpensOnClick()) {
        m_bSlidePending = true;
        SetTimer(kHoverTimer, m_nHoverDelay, nullptr);
    }
    SetHotButton(button);
}

void CZavuAutoHideToolBar::OnMouseLeave() {
    m_bTrackingMouse = false;
    SetHotButton(nullptr);
}

void CZavuAutoHideToolBar::OnTimer(UINT_PTR id) {
    if (id != kHoverTimer) {
        Default();
        return;
    }
    StopHoverTimer();
    if (CZavuAutoHideButton* const button = GetButtonUnderCursor(); button && !IsShown(button->GetPane())) {
        button->ShowAttachedWindow(TRUE);
    }
}

void CZavuAutoHideToolBar::OnLButtonDown(UINT, CPoint point) {
    if (CZavuAutoHideButton* const button = ButtonFromPoint(point)) {
        Press(*button);
    }
}

void CZavuAutoHideToolBar::Press(CZavuAutoHideButton& button) {
    CZavuDockingControlBar* const pane = button.GetPane();
    if (!pane) {
        return;
    }
    // The focus must not go to a pane that cannot be seen.
    const bool show = !OpensOnClick() || !IsShown(pane);
    StopHoverTimer();
    button.ShowAttachedWindow(show);
    (show ? pane : GetDockSite())->SetFocus();
}

// ---- screen readers ----

CZavuAutoHideButton* CZavuAutoHideToolBar::GetButtonOfAccChild(LONG child) const {
    for (const auto& button : m_buttons) {
        if (button->IsVisible() && --child == 0) {
            return button.get();
        }
    }
    return nullptr;
}

BOOL CZavuAutoHideToolBar::OnSetAccData(LONG child) {
    const CZavuAutoHideButton* const button = GetButtonOfAccChild(child);
    if (!button || !button->GetPane()) {
        return FALSE;
    }
    m_AccData.Clear();
    m_AccData.name = TextOf(button->GetPane());
    m_AccData.defaultAction = u"Press";
    m_AccData.role = ROLE_SYSTEM_PUSHBUTTON;
    m_AccData.state = button->IsPaneOut() ? STATE_SYSTEM_PRESSED : 0;
    m_AccData.location = ToScreen(this, button->m_rect);
    return TRUE;
}

HRESULT CZavuAutoHideToolBar::get_accChildCount(LONG* count) {
    return AnswerCount(GetVisibleButtonCount(), count);
}

HRESULT CZavuAutoHideToolBar::accHitTest(LONG left, LONG top, VARIANT* child) {
    CPoint point(left, top);
    ScreenToClient(&point);
    const CZavuAutoHideButton* const hit = ButtonFromPoint(point);
    LONG number = hit ? 1 : CHILDID_SELF;
    while (hit && GetButtonOfAccChild(number) != hit) {
        ++number;
    }
    return AnswerNumber(number, child);
}

HRESULT CZavuAutoHideToolBar::accDoDefaultAction(VARIANT child) {
    CZavuAutoHideButton* const button = child.vt == VT_I4 ? GetButtonOfAccChild(child.lVal) : nullptr;
    if (button) {
        Press(*button);
    }
    return button ? S_OK : S_FALSE;
}
