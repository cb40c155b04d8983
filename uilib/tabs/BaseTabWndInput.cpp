// The mouse on the tabs: activating, closing, dragging and renaming.

#include <cstdlib>

#include "platform/app/controls/Edit.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabHost.h"

namespace {

constexpr UINT kEditId = 1;

}  // namespace

void CZavuBaseTabWnd::ReleaseOwnCapture() {
    if (m_hWnd && ::GetCapture() == m_hWnd) {
        ::ReleaseCapture();
    }
}

void CZavuBaseTabWnd::OnWindowPosChanged(WINDOWPOS* position) {
    CZavuWnd::OnWindowPosChanged(position);
    m_bMovedDuringActivation = true;
}

// ---- pressing ----

bool CZavuBaseTabWnd::ActivateByPress(int tab, bool byLeftButton) {
    if (tab == m_nActiveTab) {
        if (InfoOf(tab)->HasWindow()) {
            InfoOf(tab)->m_pWnd->SetFocus();
        }
        return true;
    }
    if (IsNewTab(tab)) {
        if (byLeftButton) {
            FireNewTab();
        }
        return false;
    }
    const CZavuWeakPtr alive(this);
    m_nPreviousActiveTab = m_nActiveTab;
    m_bChangeFired = false;
    if (!ActivateForUser(tab, byLeftButton)) {
        return false;
    }
    if (!m_bChangeFired) {
        FireChangeActiveTab(m_nActiveTab);
    }
    return static_cast<bool>(alive);
}

void CZavuBaseTabWnd::OnLButtonDown(UINT keys, CPoint point) {
    m_bMovedDuringActivation = false;
    CZavuWnd::OnLButtonDown(keys, point);
    const int tab = GetTabFromPoint(point);
    m_nHighlightedTab = tab;
    CZavuTabInfo* const info = InfoOf(tab);
    if (!info) {
        return;
    }
    if (info->m_rectClose.PtInRect(point)) {
        info->m_bClosePressed = info->m_bCloseHighlighted = true;
        SetCapture();
        RedrawNow(&info->m_rectClose);
        return;
    }

    if (IsActivateTabOnMouseUp()) {
        m_nPressedTab = tab;
    } else {
        const CZavuWeakPtr alive(this);
        if (!ActivateByPress(tab, true) || !alive) {
            return;
        }
        m_nHighlightedTab = -1;
        ReleaseOwnCapture();
    }
    if (tab != m_nActiveTab) {
        InvalidateTab(tab);
    }
    // When the activation has moved things, the mouse holds nothing any more.
    if (GetTabFromPoint(point) == tab && !m_bMovedDuringActivation) {
        BeginTabDrag(point);
    }
}

void CZavuBaseTabWnd::OnRButtonDown(UINT keys, CPoint point) {
    CZavuWnd::OnRButtonDown(keys, point);
    if (const int tab = GetTabFromPoint(point); m_bActivateOnRightClick && tab >= 0) {
        ActivateByPress(tab, false);
    }
}

void CZavuBaseTabWnd::OnLButtonDblClk(UINT keys, CPoint point) {
    CZavuWnd::OnLButtonDblClk(keys, point);
    if (!IsInPlaceEdit()) {
        if (!FindTargetWnd(point)) {
            DetachTab(DetachByDoubleClick);
        }
    } else if (m_nActiveTab >= 0 && GetTabFromPoint(point) == m_nActiveTab) {
        StartRenameTab(m_nActiveTab);
    }
}

void CZavuBaseTabWnd::OnMButtonUp(UINT keys, CPoint point) {
    const CZavuTabInfo* const info = m_bMDITabsMode ? InfoOf(GetTabFromPoint(point)) : nullptr;
    if (info && info->HasWindow()) {
        info->m_pWnd->SendMessage(WM_CLOSE);
    } else {
        CZavuWnd::OnMButtonUp(keys, point);
    }
}

// ---- moving ----

void CZavuBaseTabWnd::TrackCloseButton(CPoint point) {
    CZavuTabInfo* const info = IsTabCloseButton() ? InfoOf(m_nHighlightedTab) : nullptr;
    if (info && info->m_bCloseHighlighted != info->m_rectClose.PtInRect(point)) {
        info->m_bCloseHighlighted = !info->m_bCloseHighlighted;
        RedrawNow(&info->m_rectClose);
    }
}

void CZavuBaseTabWnd::DropHighlight() {
    ReleaseOwnCapture();
    const int former = std::exchange(m_nHighlightedTab, -1);
    m_nPressedTab = -1;
    OnChangeHighlightedTab(former);
    InvalidateTab(former);
}

void CZavuBaseTabWnd::OnMouseMove(UINT keys, CPoint point) {
    CZavuWnd::OnMouseMove(keys, point);
    const bool isIdle = m_nPressedTab < 0 && !m_bTracking;
    if (m_nHighlightedTab >= 0 && isIdle) {
        CPoint screen = point;
        ClientToScreen(&screen);
        if (const HWND under = ::WindowFromPoint(screen); under && under != m_hWnd) {
            DropHighlight();
            return;
        }
    }

    const int former = m_nHighlightedTab;
    const int hit = GetTabFromPoint(point);
    m_nHighlightedTab = m_nPressedTab < 0 || hit == m_nPressedTab ? hit : -1;
    if (m_nHighlightedTab != former && (m_bHotTabHighlight || IsTabCloseButton())) {
        if (former < 0) {
            SetCapture();
        } else if (m_nHighlightedTab < 0 && isIdle) {
            ReleaseOwnCapture();
        }
        OnChangeHighlightedTab(former);
        InvalidateTab(m_nHighlightedTab);
        InvalidateTab(former);
    }
    TrackCloseButton(point);
    if (m_bTracking) {
        DragTab(point);
    }
}

void CZavuBaseTabWnd::BeginTabDrag(CPoint point) {
    m_bTracking = true;
    SetCapture();
    m_nDragStartTab = m_nActiveTab;
    m_nDragOffset = InfoOf(m_nActiveTab) ? point.x - InfoOf(m_nActiveTab)->m_rect.left : 0;
    m_ptDragStart = point;
    ClientToScreen(&m_ptDragStart);
}

bool CZavuBaseTabWnd::IsBeyondDragDistance(CPoint screen) const {
    const CSize distance = screen - m_ptDragStart;
    return std::abs(distance.cx) >= ::GetSystemMetrics(SM_CXDRAG) ||
           std::abs(distance.cy) >= ::GetSystemMetrics(SM_CYDRAG);
}

void CZavuBaseTabWnd::DragTab(CPoint point) {
    if (!IsPtInTabArea(point)) {
        DetachTab(DetachByDrag);
        return;
    }
    const int target = GetTabFromPoint(point);
    if (!m_bTabSwap || m_nActiveTab < 0 || target < 0 || target == m_nActiveTab || IsNewTab(target)) {
        return;
    }
    SwapTabs(target, m_nActiveTab);
    RecalcLayout();
    if (!FollowActiveTab(target) || !InfoOf(target)) {
        return;
    }
    // Tabs of different widths would swap back and forth under a mouse that stays where it is.
    if (GetTabFromPoint(point) != target) {
        CPoint cursor(InfoOf(target)->m_rect.left + m_nDragOffset, point.y);
        ClientToScreen(&cursor);
        ::SetCursorPos(cursor.x, cursor.y);
    }
}

BOOL CZavuBaseTabWnd::DetachTab(int dockMethod, int tab, BOOL hide) {
    tab = ResolveTabIndex(tab);
    CZavuTabHost* const host = GetHost();
    if (!host || !IsTabDetachable(tab) || (dockMethod == DetachByDrag && !IsBeyondDragDistance(CursorPosition()))) {
        return FALSE;
    }
    const CZavuWeakPtr alive(this);
    if (!host->TearOffTab(*this, tab, dockMethod, hide)) {
        return FALSE;
    }
    if (alive) {
        m_bTracking = false;
        m_nDragStartTab = -1;
    }
    return TRUE;
}

// ---- releasing ----

bool CZavuBaseTabWnd::ReleaseCloseButton(CPoint point) {
    CZavuTabInfo* const info = InfoOf(m_nHighlightedTab);
    if (!info || !info->m_bClosePressed) {
        return false;
    }
    const bool isClick = info->m_rectClose.PtInRect(point) && info->HasWindow();
    info->m_bClosePressed = info->m_bCloseHighlighted = false;
    DropHighlight();
    if (isClick) {
        CloseTabWnd(info->m_pWnd);
    }
    return true;
}

void CZavuBaseTabWnd::ReportMovedTab() {
    const int start = std::exchange(m_nDragStartTab, -1);
    CWnd* const parent = GetParent();
    if (!m_bTracking || start < 0 || m_nActiveTab < 0 || start == m_nActiveTab || !parent) {
        return;
    }
    const int active = m_nActiveTab;
    const CZavuTabHost* const host = GetHost();
    const CZavuWeakPtr<CWnd> frame = host && host->IsTabMoveToldToFrame() ? GetParentFrameOfWnd(parent) : nullptr;
    parent->SendMessage(ROVA_ON_MOVE_TAB, static_cast<WPARAM>(start), active);
    if (frame) {
        frame->SendMessage(ROVA_ON_MOVE_TAB, static_cast<WPARAM>(start), active);
    }
}

bool CZavuBaseTabWnd::ActivateByRelease() {
    const CZavuWeakPtr alive(this);
    const int highlighted = m_nHighlightedTab;
    const int pressed = std::exchange(m_nPressedTab, -1);
    const bool isOtherTab = highlighted != m_nActiveTab;
    bool isRefused = false;
    if (isOtherTab && highlighted >= 0 && highlighted == pressed) {
        m_nPreviousActiveTab = m_nActiveTab;
        isRefused = !ActivateForUser(highlighted);
        if (!isRefused) {
            FireChangeActiveTab(m_nActiveTab);
        }
    }
    if (!alive) {
        return false;
    }
    if (!IsSlantOverlapStyle()) {
        m_nHighlightedTab = -1;
    }
    ReleaseOwnCapture();
    if (isOtherTab) {
        InvalidateTab(highlighted);
        InvalidateTab(pressed == highlighted ? -1 : pressed);
    }
    return !isRefused;
}

void CZavuBaseTabWnd::OnLButtonUp(UINT keys, CPoint point) {
    if (ReleaseCloseButton(point)) {
        return;
    }
    const CZavuWeakPtr alive(this);
    ReportMovedTab();
    if (!alive) {
        return;
    }
    if (std::exchange(m_bTracking, false)) {
        ReleaseOwnCapture();
        if (!IsActivateTabOnMouseUp()) {
            m_nPressedTab = m_nHighlightedTab = -1;
        }
    }
    if (IsActivateTabOnMouseUp() && !ActivateByRelease()) {
        return;
    }
    if (IsSlantOverlapStyle()) {
        CRect top;
        CRect bottom;
        GetTabArea(top, bottom);
        RedrawNow(top | bottom);
    }
    CZavuWnd::OnLButtonUp(keys, point);
}

void CZavuBaseTabWnd::OnCancelMode() {
    CZavuWnd::OnCancelMode();
    if (m_nHighlightedTab >= 0 || m_nPressedTab >= 0) {
        DropHighlight();
    }
    CloseEdit();
    m_bTracking = false;
    m_nDragStartTab = -1;
}

// ---- renaming ----

BOOL CZavuBaseTabWnd::StartRenameTab(int tab) {
    CloseEdit();
    const CZavuTabInfo* const info = InfoOf(tab);
    if (!IsInPlaceEdit() || !info || info->m_rect.IsRectEmpty() || info->m_bNewTab) {
        return FALSE;
    }
    CRect rect = info->m_rect;
    CalcInPlaceEditRect(rect);
    auto edit = std::make_unique<CEdit>();
    if (!edit->Create(WS_CHILD | WS_VISIBLE | WS_BORDER | ES_AUTOHSCROLL, rect, this, kEditId)) {
        return FALSE;
    }
    edit->SetWindowText(info->GetLabel());
    edit->SetFont(GetTabFont());
    edit->SetSel(0, -1);
    edit->SetFocus();
    SetCapture();
    m_pEdit = std::move(edit);
    m_nEditedTab = tab;
    return TRUE;
}

BOOL CZavuBaseTabWnd::RenameTab() {
    if (!m_pEdit) {
        return FALSE;
    }
    const int tab = m_nEditedTab;
    CString label;
    m_pEdit->GetWindowText(label);
    if (label.IsEmpty() || !OnRenameTab(tab, label)) {
        return FALSE;
    }
    const CZavuWeakPtr alive(this);
    const LRESULT refusal = ::SendMessage(::GetParent(m_hWnd), ROVA_ON_RENAME_TAB, static_cast<WPARAM>(tab),
                                          reinterpret_cast<LPARAM>(label.GetString()));
    return refusal == 0 && alive && SetTabLabel(tab, label);
}

void CZavuBaseTabWnd::CloseEdit() {
    const std::unique_ptr<CEdit> edit = std::move(m_pEdit);
    if (!edit) {
        return;
    }
    m_nEditedTab = -1;
    ReleaseOwnCapture();
    if (const CZavuTabInfo* const active = InfoOf(m_nActiveTab);
        ::GetFocus() == edit->m_hWnd && active && active->HasWindow()) {
        active->m_pWnd->SetFocus();
    }
    edit->DestroyWindow();
}

bool CZavuBaseTabWnd::TranslateKeyForEdit(WPARAM key) {
    const CZavuWeakPtr alive(this);
    if (key == VK_RETURN && !RenameTab()) {
        ::MessageBeep(~0u);
    } else if (alive && (key == VK_RETURN || key == VK_ESCAPE)) {
        CloseEdit();
    }
    return key == VK_RETURN || key == VK_ESCAPE;
}

void CZavuBaseTabWnd::TranslateMouseForEdit(const MSG& message) {
    CPoint point(message.lParam);
    ::MapWindowPoints(message.message == WM_MOUSEWHEEL ? nullptr : message.hwnd, m_pEdit->m_hWnd, &point, 1);
    CRect rect;
    m_pEdit->GetClientRect(&rect);
    const bool isSelecting = ::GetCapture() == m_pEdit->m_hWnd;
    if (!isSelecting && !rect.PtInRect(point)) {
        // The release of the double click that began the renaming may fall beside the box.
        if (message.message != WM_MOUSEMOVE && message.message != WM_LBUTTONUP) {
            CloseEdit();
        }
        return;
    }
    // The box takes the mouse while the user selects in it, which must not cancel the renaming.
    ReleaseOwnCapture();
    m_pEdit->SendMessage(message.message, message.wParam,
                         MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
    if (m_pEdit && !::GetCapture()) {
        SetCapture();
    }
}

BOOL CZavuBaseTabWnd::PreTranslateMessage(MSG* message) {
    if (!m_pEdit) {
        return CZavuWnd::PreTranslateMessage(message);
    }
    if (message->message >= WM_MOUSEMOVE && message->message <= WM_MOUSELAST) {
        TranslateMouseForEdit(*message);
        return TRUE;
    }
    return message->message == WM_KEYDOWN && TranslateKeyForEdit(message->wParam);
}
