// The mouse on the tabs: activating, closing, dragging and renaming.

#include <algorithm>
#include <cstdlib>

#include "platform/app/controls/Edit.h"
#include "platform/base/text/Ampersands.h"
#include "platform/controls/edit/TypingInPlace.h"
#include "platform/windows/input/Activation.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/foundation/ClosingPress.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabHost.h"

namespace {

/// Past its neighbours one by one: the others keep their order, however fast the mouse is. `tabAt` answers the tab at a
/// position of the strip.
template <class TabAt>
void ShiftTab(CZavuBaseTabWnd& tabs, TabAt tabAt, int tab, int target) {
    const auto positionOf = [&](int wanted) {
        int position = 0;
        while (position < tabs.GetTabCount() && tabAt(position) != wanted) {
            ++position;
        }
        return position;
    };
    const int end = positionOf(target);
    for (int position = positionOf(tab); position != end;) {
        const int next = position < end ? position + 1 : position - 1;
        tabs.SwapTabs(tabAt(position), tabAt(next));
        position = next;
    }
}

}  // namespace

void CZavuBaseTabWnd::OnWindowPosChanged(WINDOWPOS* position) {
    CZavuWnd::OnWindowPosChanged(position);
    m_bMovedDuringActivation = true;
}

void CZavuBaseTabWnd::OnSetFocus(CWnd* former) {
    CZavuWnd::OnSetFocus(former);
    if (CWnd* const window = GetActiveWnd(); window && window->m_hWnd) {
        window->SetFocus();
    }
}

// ---- pressing ----

bool CZavuBaseTabWnd::ActivateByPress(int tab, bool byLeftButton) {
    if (tab == m_nActiveTab) {
        if (InfoOf(tab)->HasWindow()) {
            windows::GoTo(*InfoOf(tab)->m_pWnd);
        }
        return true;
    }
    if (IsNewTab(tab)) {
        if (byLeftButton) {
            FireNewTab();
        }
        return false;
    }
    m_nPreviousActiveTab = m_nActiveTab;
    m_bChangeFired = false;
    if (!ActivateForUser(tab, byLeftButton)) {
        return false;
    }
    if (!m_bChangeFired) {
        FireChangeActiveTab(m_nActiveTab);
    }
    return true;
}

LRESULT CZavuBaseTabWnd::OnFollowLetter(WPARAM letter, LPARAM) {
    for (int step = 1; !m_bNoPrefix && step <= GetTabCount(); ++step) {
        const int tab = (std::max(m_nActiveTab, 0) + step) % GetTabCount();
        if (IsTabVisible(tab) && MnemonicOf(InfoOf(tab)->GetLabel()) == letter) {
            if (tab != m_nActiveTab) {
                ActivateByPress(tab, false);
            }
            return TRUE;
        }
    }
    return FALSE;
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
    m_press.Begin(*this, info->m_nID);
    if (info->m_rectClose.PtInRect(point)) {
        info->m_bClosePressed = info->m_bCloseHighlighted = true;
        RedrawNow(&info->m_rectClose);
        return;
    }

    if (IsActivateTabOnMouseUp()) {
        m_nPressedTab = tab;
    } else {
        const CZavuWeakPtr alive(this);
        const bool isActive = ActivateByPress(tab, true);
        if (!alive) {
            return;
        }
        m_nHighlightedTab = -1;
        if (!isActive) {
            m_press.End();
            return;
        }
    }
    if (tab != m_nActiveTab) {
        InvalidateTab(tab);
    }
    // When the activation has moved things or has asked the user something, the mouse holds nothing any more.
    if (m_press.IsHeldDown() && GetTabFromPoint(point) == tab && !m_bMovedDuringActivation) {
        BeginTabDrag(point);
    } else {
        m_press.End();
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
    const int tab = GetTabFromPoint(point);
    const CZavuTabInfo* const info = InfoOf(tab);
    const bool isOnActiveLabel = info && tab == m_nActiveTab && !info->m_rectClose.PtInRect(point);
    if (isOnActiveLabel && (IsInPlaceEdit() ? StartRenameTab(tab) : DetachTab(DetachByDoubleClick))) {
        return;
    }
    // Where a double click means nothing, it is two clicks.
    if (!FindTargetWnd(point)) {
        SendMessage(WM_LBUTTONDOWN, keys, MAKELPARAM(static_cast<DWORD_PTR>(point.x), static_cast<DWORD_PTR>(point.y)));
    }
}

void CZavuBaseTabWnd::OnMButtonDown(UINT keys, CPoint point) {
    CZavuWnd::OnMButtonDown(keys, point);
    if (const CZavuTabInfo* const info = m_bMDITabsMode ? InfoOf(GetTabFromPoint(point)) : nullptr) {
        m_press.Begin(*this, info->m_nID, VK_MBUTTON);
    }
}

void CZavuBaseTabWnd::OnMButtonUp(UINT keys, CPoint point) {
    const CZavuTabInfo* const info = m_bMDITabsMode ? InfoOf(GetTabFromPoint(point)) : nullptr;
    if (m_press.Release(info ? info->m_nID : 0) && info->HasWindow()) {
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
    m_press.End();
    const int former = std::exchange(m_nHighlightedTab, -1);
    m_nPressedTab = -1;
    OnChangeHighlightedTab(former);
    InvalidateTab(former);
}

void CZavuBaseTabWnd::OnMouseMove(UINT keys, CPoint point) {
    CZavuWnd::OnMouseMove(keys, point);
    const int former = m_nHighlightedTab;
    const int hit = GetTabFromPoint(point);
    m_nHighlightedTab = m_nPressedTab < 0 || hit == m_nPressedTab ? hit : -1;
    if (m_nHighlightedTab >= 0) {
        TrackMouseLeave(this);
    }
    if (m_nHighlightedTab != former && (m_bHotTabHighlight || IsTabCloseButton())) {
        OnChangeHighlightedTab(former);
        InvalidateTab(m_nHighlightedTab);
        InvalidateTab(former);
    }
    TrackCloseButton(point);
    if (m_bTracking) {
        DragTab(point);
    }
}

void CZavuBaseTabWnd::OnMouseLeave() {
    CZavuWnd::OnMouseLeave();
    if (!m_press && m_nHighlightedTab >= 0) {
        DropHighlight();
    }
}

void CZavuBaseTabWnd::BeginTabDrag(CPoint point) {
    m_bTracking = true;
    m_nDragStartTab = m_nActiveTab;
    m_ptDragStart = point;
    ClientToScreen(&m_ptDragStart);
}

bool CZavuBaseTabWnd::IsBeyondDragDistance(CPoint screen) const {
    const CSize distance = screen - m_ptDragStart;
    return std::abs(distance.cx) >= ::GetSystemMetrics(SM_CXDRAG) ||
           std::abs(distance.cy) >= ::GetSystemMetrics(SM_CYDRAG);
}

int CZavuBaseTabWnd::FindDragTarget(int x) const {
    // A tab is passed at its middle, so that those of different widths don't change places under a mouse that rests.
    int target = m_nActiveTab;
    bool isBehind = false;
    for (int position = 0; position < GetTabCount(); ++position) {
        const int tab = GetTabAtPosition(position);
        const CRect& rect = InfoOf(tab)->m_rect;
        const int middle = rect.CenterPoint().x;
        if (tab == m_nActiveTab) {
            isBehind = true;
        } else if (!IsTabVisible(tab) || IsNewTab(tab) || rect.IsRectEmpty()) {
            continue;
        } else if (isBehind && middle <= x) {
            target = tab;
        } else if (!isBehind && middle >= x) {
            return tab;
        }
    }
    return target;
}

void CZavuBaseTabWnd::DragTab(CPoint point) {
    if (!IsPtInTabArea(point)) {
        DetachTab(DetachByDrag);
        return;
    }
    const int target = m_bTabSwap && InfoOf(m_nActiveTab) ? FindDragTarget(point.x) : m_nActiveTab;
    if (target == m_nActiveTab) {
        return;
    }
    ShiftTab(
        *this, [this](int position) { return GetTabAtPosition(position); }, m_nActiveTab, target);
    RecalcLayout();
    FollowActiveTab(target);
}

BOOL CZavuBaseTabWnd::DetachTab(int dockMethod, int tab, BOOL hide) {
    tab = ResolveTabIndex(tab);
    CZavuTabHost* const host = GetHost();
    if (!host || !IsTabDetachable(tab) || (dockMethod == DetachByDrag && !IsBeyondDragDistance(CursorPosition()))) {
        return FALSE;
    }
    // A tabbed bar goes with its last tab.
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
    const CWnd* const frame = host && host->IsTabMoveToldToFrame() ? GetParentFrameOfWnd(parent) : nullptr;
    parent->SendMessage(ROVA_ON_MOVE_TAB, static_cast<WPARAM>(start), active);
    if (frame) {
        frame->SendMessage(ROVA_ON_MOVE_TAB, static_cast<WPARAM>(start), active);
    }
}

bool CZavuBaseTabWnd::ActivateByRelease() {
    const int highlighted = m_nHighlightedTab;
    const int pressed = std::exchange(m_nPressedTab, -1);
    const bool isOtherTab = highlighted != m_nActiveTab;
    const CZavuWeakPtr alive(this);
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
    ReportMovedTab();
    m_press.End();
    if (std::exchange(m_bTracking, false) && !IsActivateTabOnMouseUp()) {
        m_nPressedTab = m_nHighlightedTab = -1;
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
    m_press.End();
    if (m_nHighlightedTab >= 0 || m_nPressedTab >= 0) {
        DropHighlight();
    }
    CloseEdit();
    const int start = std::exchange(m_nDragStartTab, -1);
    // The drag may have gone on without the tab, as a floating pane.
    const bool isDragged = std::exchange(m_bTracking, false) && GetTabID(m_nActiveTab) == m_press.GetPart();
    if (isDragged && InfoOf(start) && start != m_nActiveTab) {
        ShiftTab(
            *this, [this](int position) { return GetTabAtPosition(position); }, m_nActiveTab, start);
        RecalcLayout();
        FollowActiveTab(start);
    }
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
    // The object is used again: its window may end in the middle of a message.
    m_pEdit = m_pEdit ? std::move(m_pEdit) : std::make_unique<CEdit>();
    if (!m_pEdit->Create(WS_CHILD | WS_VISIBLE | WS_BORDER | ES_AUTOHSCROLL, rect, this, kEditId)) {
        return FALSE;
    }
    m_pEdit->SetWindowText(info->GetLabel());
    m_pEdit->SetFont(GetTabFont());
    m_pEdit->SetSel(0, -1);
    typing_in_place::Begin(*m_pEdit);
    m_pEdit->SetFocus();
    m_nEditedTab = tab;
    return TRUE;
}

BOOL CZavuBaseTabWnd::RenameTab() {
    if (!IsRenaming()) {
        return FALSE;
    }
    const int tab = m_nEditedTab;
    CString label = windows::TextOf(*m_pEdit);
    if (label.IsEmpty() || !OnRenameTab(tab, label)) {
        return FALSE;
    }
    const LRESULT refusal = ::SendMessage(::GetParent(m_hWnd), ROVA_ON_RENAME_TAB, static_cast<WPARAM>(tab),
                                          reinterpret_cast<LPARAM>(label.GetString()));
    return refusal == 0 && SetTabLabel(tab, label);
}

void CZavuBaseTabWnd::CloseEdit() {
    if (IsRenaming()) {
        m_nEditedTab = -1;
        ::DestroyWindow(*m_pEdit);
    }
}

void CZavuBaseTabWnd::OnEditLeft() {
    if (IsRenaming() && !windows::IsFocusOnlyLent(m_pEdit->m_hWnd)) {
        CloseEdit();
    }
}

bool CZavuBaseTabWnd::TranslateKeyForEdit(WPARAM key) {
    if (key == VK_RETURN && !RenameTab()) {
        ::MessageBeep(~0u);
    } else if (key == VK_RETURN || key == VK_ESCAPE) {
        CloseEdit();
    }
    return key == VK_RETURN || key == VK_ESCAPE;
}

bool CZavuBaseTabWnd::TranslateMouseForEdit(const MSG& message) {
    constexpr UINT kPresses[] = {WM_LBUTTONDOWN,   WM_LBUTTONDBLCLK, WM_RBUTTONDOWN,
                                 WM_RBUTTONDBLCLK, WM_MBUTTONDOWN,   WM_MBUTTONDBLCLK};
    const bool isOnStrip = message.hwnd == m_hWnd;
    if (message.hwnd != m_pEdit->m_hWnd && std::ranges::count(kPresses, message.message) > 0) {
        CloseEdit();
    }
    return isOnStrip;
}

BOOL CZavuBaseTabWnd::PreTranslateMessage(MSG* message) {
    if (windows::PressOf(message->message) == WM_LBUTTONDOWN && message->hwnd == m_hWnd) {
        const CPoint point(message->lParam);
        const CZavuTabInfo* const info = InfoOf(GetTabFromPoint(point));
        if (info && info->m_rectClose.PtInRect(point) && IsLateClosingPress(*message)) {
            return TRUE;
        }
    }
    if (!IsRenaming()) {
        return CZavuWnd::PreTranslateMessage(message);
    }
    if (message->message >= WM_MOUSEFIRST && message->message <= WM_MOUSELAST) {
        return TranslateMouseForEdit(*message);
    }
    return message->message == WM_KEYDOWN && TranslateKeyForEdit(message->wParam);
}
