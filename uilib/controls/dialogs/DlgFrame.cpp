// Caption, borders and shadow of a dialog, while the look draws them.

#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/dialogs/DlgImpl.h"
#include "uilib/controls/shadow/AttachedShadow.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/Messages.h"
#include "uilib/themes/VisualManager.h"

// The tests for a window and for a child come before `GetMenu`, whose answer is undefined for
// child windows. A window with a menu bar keeps the system's frame, whatever the look wants.
BOOL CZavuDlgImpl::IsOwnerDrawCaption() const {
    return m_bVisualManagerStyle && m_bNonClient && m_owner.m_hWnd && !IsChild() && !::GetMenu(m_owner) &&
           CZavuVisualManager::GetInstance()->IsOwnerDrawFrameCaption();
}

void CZavuDlgImpl::UpdateNonClientArea() {
    if (!m_owner.m_hWnd) {
        return;
    }
    if (!IsChild()) {
        UpdateShadow();
        m_frame.Use(IsOwnerDrawCaption());
    }
    // Goes to direct children only, and only to those with a lasting `CWnd` object; deeper windows
    // have to be told by their parents.
    m_owner.SendMessageToDescendants(ROVA_CHANGEVISUALMANAGER, 0, 0, FALSE, TRUE);
}

void CZavuDlgImpl::OnCompositionChanged() {
    if (m_owner.m_hWnd) {
        UpdateNonClientArea();
        m_owner.RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
}

// ---- the shadow ----

void CZavuDlgImpl::UpdateShadow() {
    const bool isWanted = IsOwnerDrawCaption() && CZavuVisualManager::GetInstance()->IsCustomFrameBorders();
    const bool isLayered = GlobalData().bUseLayeredShadows && GlobalData().HasLayeredWindows();
    // At most one kind of shadow is in use: the system's when layered shadows are not available,
    // an attached one when they are, and neither when the look does not draw the borders. The flag
    // remembers the last choice, so the system's shadow is switched only when that changes.
    if (const bool isSystems = isWanted && !isLayered; isSystems != m_bHasSystemShadow) {
        m_bHasSystemShadow = isSystems;
        CZavuGlobalUtils::EnableWindowShadow(&m_owner, isSystems);
    }
    if (!isWanted || !isLayered) {
        CZavuAttachedShadow::Remove(m_owner);
    } else if (CZavuShadowManager* const shadow = CZavuAttachedShadow::Of(m_owner)) {
        shadow->UpdateShadowColor();
    } else {
        const CSize size(GlobalData().Scale(6), GlobalData().Scale(6));
        CZavuAttachedShadow::Attach(m_owner, (m_owner.GetStyle() & WS_THICKFRAME) || m_pLayout).Create(size);
        UpdateShadowPosition();
    }
}

void CZavuDlgImpl::UpdateShadowPosition() {
    if (CZavuShadowManager* const shadow = CZavuAttachedShadow::Of(m_owner)) {
        shadow->UpdatePosition();
    }
}

void CZavuDlgImpl::UpdateShadowActivity(BOOL active) {
    if (CZavuShadowManager* const shadow = CZavuAttachedShadow::Of(m_owner)) {
        // An inactive owner keeps its shadow while WF_STAYACTIVE is set, but a disabled one loses
        // it in either case.
        shadow->SetVisible((active || (m_owner.m_nFlags & WF_STAYACTIVE)) && m_owner.IsWindowEnabled());
    }
}

void CZavuDlgImpl::OnSysCommand(UINT command, LPARAM) {
    // The system uses the low four bits of the command for itself. 0xF022 masked gives 0xF020,
    // which is SC_MINIMIZE; compared unmasked, it would be missed.
    constexpr UINT kCommandBits = 0xFFF0;
    if (CZavuShadowManager* const shadow = CZavuAttachedShadow::Of(m_owner);
        shadow && (command & kCommandBits) == SC_MINIMIZE) {
        shadow->Show(FALSE);
    }
}

// ---- size and painting ----

BOOL CZavuDlgImpl::OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS* params) const {
    // At any other time the frame has the system's own sizes.
    if (!m_frame.IsInUse() || !m_owner.IsZoomed()) {
        return FALSE;
    }
    // Only the top moves: with a caption 30 high, a proposed top of 0 becomes 30. The other three
    // sides stay as proposed, so the client area of a maximized window reaches them without a
    // border.
    params->rgrc[0].top += GetCaptionHeight();
    return TRUE;
}

void CZavuDlgImpl::OnWindowPosChanged(const WINDOWPOS* position) {
    // SWP_NOSIZE is set when the size stays the same, so a mere move leaves the shape alone. A
    // changed frame updates it even at the same size.
    if ((position->flags & SWP_NOSIZE) == 0 || (position->flags & SWP_FRAMECHANGED) != 0) {
        m_frame.UpdateShape();
    }
}

BOOL CZavuDlgImpl::OnNcPaint() {
    return !GlobalData().bInSettingChange && m_frame.OnNcPaint();
}

void CZavuDlgImpl::OnTextChanged() {
    m_frame.Redraw();
}

// ---- activation ----

void CZavuDlgImpl::OnNcActivate(BOOL& active) {
    // The caller's value is changed as well, so whatever it does next with `active` also sees a
    // disabled owner as inactive.
    active = active && m_owner.IsWindowEnabled();
    const UINT stayActive = m_owner.m_nFlags & WF_STAYACTIVE;
    // The flag is put aside so that the frame shows the plain state in `active`. It has to be back
    // before the shadow is updated, which reads it; if it was clear before, OR-ing in 0 keeps it
    // clear.
    m_owner.m_nFlags &= ~WF_STAYACTIVE;
    m_frame.OnNcActivate(active);
    m_owner.m_nFlags |= stayActive;
    UpdateShadowActivity(active);
}

void CZavuDlgImpl::OnActivate(UINT state, CWnd* other) {
    m_owner.m_nFlags &= ~WF_STAYACTIVE;
    // The window that is active next: the owner itself, or on deactivation the other one, which is
    // null when the system names none.
    CWnd* const next = state == WA_INACTIVE ? other : &m_owner;
    // The owner needs no asking. Another window that answers FS_SYNCACTIVE with nonzero wants the
    // owner to go on looking active beside it.
    if (next && (next == &m_owner || next->SendMessage(WM_FLOATSTATUS, FS_SYNCACTIVE) != 0)) {
        m_owner.m_nFlags |= WF_STAYACTIVE;
    }
    if (state == WA_INACTIVE) {
        m_frame.Redraw();
    }
    UpdateShadowActivity(state != WA_INACTIVE);
}

// ---- the mouse ----

LRESULT CZavuDlgImpl::OnNcHitTest(CPoint screen) const {
    CPoint client = screen;
    m_owner.ScreenToClient(&client);
    // The grip lies in the client area and is tested first, since dragging by the client area
    // would otherwise claim it. In a mirrored window client x grows to the left, so the grip's
    // right end is the left corner on the screen.
    if (m_rectSizeGrip.PtInRect(client)) {
        return m_owner.GetExStyle() & WS_EX_LAYOUTRTL ? HTBOTTOMLEFT : HTBOTTOMRIGHT;
    }
    CRect ground;
    m_owner.GetClientRect(&ground);
    const bool isDragged = m_bDragByClientArea && !IsChild() && !m_owner.IsIconic() && !m_owner.IsZoomed();
    // Answering HTCAPTION makes the system move the window as if its caption had been pressed.
    return isDragged && ground.PtInRect(client) ? HTCAPTION : m_frame.OnNcHitTest(screen);
}

void CZavuDlgImpl::TrackCaptionButtons(CPoint screen) {
    // While a popup menu is open the caption buttons don't follow the mouse, and presses are not
    // taken for them either.
    if (!CZavuPopupMenus::GetActiveMenu()) {
        m_frame.OnMouseMove(screen);
    }
}

BOOL CZavuDlgImpl::OnNcLButtonDown(CPoint screen) {
    return !CZavuPopupMenus::GetActiveMenu() && m_frame.OnLButtonDown(screen);
}

BOOL CZavuDlgImpl::OnLButtonDown(CPoint client) {
    // The frame works in screen coordinates, while client messages bring client ones.
    m_owner.ClientToScreen(&client);
    return OnNcLButtonDown(client);
}

void CZavuDlgImpl::OnMouseMove(CPoint client) {
    m_owner.ClientToScreen(&client);
    TrackCaptionButtons(client);
}
