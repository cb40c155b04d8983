#include "uilib/controls/pickers/popups/PickerBar.h"

#include "platform/app/core/Handlers.h"

BEGIN_MESSAGE_MAP(CZavuPickerBar, CZavuPopupMenuBar)
ON_WM_NCCALCSIZE()
ON_WM_NCPAINT()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
END_MESSAGE_MAP()

void CZavuPickerBar::BecomeControl(const CRect& place, UINT id) {
    CWnd* const parent = GetParent();
    m_bIsControl = true;
    m_nCommandId = id;
    bRouteCommandsViaFrame = FALSE;
    SetBarStyle(GetBarStyle() & ~(CBRS_GRIPPER | CBRS_BORDER_ANY));
    SetOwner(parent);
    InheritVisualManagerStyle(parent);
    SetBarWindowPos(&wndTop, place.left, place.top, place.Width(), place.Height(), SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

// ---- only a dockable bar has a frame, and the size that it wants ----

void CZavuPickerBar::OnNcCalcSize(BOOL calculateValid, NCCALCSIZE_PARAMS* sizes) {
    if (IsOwnBar()) {
        CZavuToolBar::OnNcCalcSize(calculateValid, sizes);
    }
}

void CZavuPickerBar::OnNcPaint() {
    if (IsOwnBar()) {
        CZavuToolBar::OnNcPaint();
    }
}

void CZavuPickerBar::RecalcLayout() {
    if (!m_hWnd) {
        return;
    }
    if (m_bIsControl) {
        AdjustLocations();
        Invalidate();
    } else {
        IsOwnBar() ? CZavuToolBar::RecalcLayout() : CZavuPopupMenuBar::RecalcLayout();
    }
}

void CZavuPickerBar::AdjustSizeImmediate() {
    IsOwnBar() ? CZavuToolBar::AdjustSizeImmediate() : CZavuPopupMenuBar::AdjustSizeImmediate();
}

void CZavuPickerBar::AdjustSizeToLayout() {
    if (IsOwnBar()) {
        CZavuToolBar::AdjustSizeToLayout();
    }
}

// ---- the user ----

void CZavuPickerBar::ShowCommandMessageString(UINT) {
    if (const CWnd* const owner = GetOwner()) {
        owner->SendMessage(WM_SETMESSAGESTRING, m_nCommandId == kSubMenuId ? AFX_IDS_IDLEMESSAGE : m_nCommandId);
    }
}

void CZavuPickerBar::OnMouseMove(UINT keys, CPoint point) {
    if (bCustomizeMode && !m_bIsControl && !IsInDragMode()) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    if (client.PtInRect(point)) {
        CZavuPopupMenuBar::OnMouseMove(keys, point);  // which leaves the keys alone while the mouse only rests there
    } else {
        CZavuToolBar::OnMouseMove(keys, point);
    }
}

void CZavuPickerBar::OnMouseLeave() {
    if (!HasOwnerControl()) {
        CZavuToolBar::OnMouseLeave();
        return;
    }
    // Unlike on a toolbar, the keyboard does not keep a button lit.
    bTracked = FALSE;
    if (!HasMouseHook() && iHighlighted >= 0) {
        const int former = std::exchange(iHighlighted, -1);
        ChangeHotButton(-1);
        RedrawButton(former);
        ShowIdlePrompt();
    }
}

bool CZavuPickerBar::EndsPopup(const MSG& message) const {
    switch (message.message) {
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
        case WM_MBUTTONDOWN: {
            CRect client;
            GetClientRect(&client);
            return !client.PtInRect(CPoint(message.lParam));
        }
        case WM_KEYDOWN:
            return message.wParam == VK_ESCAPE;
        default:
            return message.message == WM_CONTEXTMENU || message.message == WM_SYSKEYDOWN;
    }
}

BOOL CZavuPickerBar::PreTranslateMessage(MSG* message) {
    if (HasOwnerControl() && !bInCommand && EndsPopup(*message)) {
        CloseParent();
        return TRUE;
    }
    // The base would take arrows and Enter for those of a dialog.
    if (HasOwnerControl() && message->message == WM_KEYDOWN && message->hwnd == m_hWnd) {
        ::TranslateMessage(message);
        ::DispatchMessage(message);
        return TRUE;
    }
    return CZavuPopupMenuBar::PreTranslateMessage(message);
}
