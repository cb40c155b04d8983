/*
 * Draws a spin control in the current look, while the system control beneath goes on counting. The
 * mouse handlers turn a point into flags for the pressed and the highlighted half by way of
 * FindHalf, and OnDraw packs those flags into one state number for the visual manager. Each
 * handler also hands its message to the base class, so the flags affect only the picture and not
 * the counting.
 */
#include "uilib/controls/ranges/SpinButtonCtrl.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/themes/Borders.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuSpinButtonCtrl, CSpinButtonCtrl)

BEGIN_MESSAGE_MAP(CZavuSpinButtonCtrl, CSpinButtonCtrl)
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
END_MESSAGE_MAP()

void CZavuSpinButtonCtrl::FindHalf(CPoint point, bool& up, bool& down) const {
    // Outside the client area both answers are false, so at most one of them is true. In an
    // upright control 20 pixels high, y = 9 is up and y = 10 is down; in a lying one 20 wide, x =
    // 10 is already up.
    CRect rect;
    GetClientRect(&rect);
    const bool isInside = rect.PtInRect(point);
    const bool isUp = IsHorizontal() ? point.x >= rect.CenterPoint().x : point.y < rect.CenterPoint().y;
    up = isInside && isUp;
    down = isInside && !isUp;
}

void CZavuSpinButtonCtrl::ClearStates() {
    m_bIsButtonPressedUp = m_bIsButtonPressedDown = false;
    m_bIsButtonHighlightedUp = m_bIsButtonHighlightedDown = false;
}

// ---- input: the control counts, this only follows the mouse ----

void CZavuSpinButtonCtrl::OnLButtonDown(UINT keys, CPoint point) {
    FindHalf(point, m_bIsButtonPressedUp, m_bIsButtonPressedDown);
    CSpinButtonCtrl::OnLButtonDown(keys, point);
}

void CZavuSpinButtonCtrl::OnLButtonUp(UINT keys, CPoint point) {
    // The highlight goes too; the next mouse move finds it again.
    ClearStates();
    CSpinButtonCtrl::OnLButtonUp(keys, point);
}

void CZavuSpinButtonCtrl::OnCancelMode() {
    CSpinButtonCtrl::OnCancelMode();
    ClearStates();
    Invalidate();
}

void CZavuSpinButtonCtrl::OnMouseMove(UINT keys, CPoint point) {
    const bool formerUp = m_bIsButtonHighlightedUp;
    const bool formerDown = m_bIsButtonHighlightedDown;
    FindHalf(point, m_bIsButtonHighlightedUp, m_bIsButtonHighlightedDown);
    // With the button held, the pressed half follows the mouse: sliding from one half to the other
    // moves it, and sliding out clears both.
    if (keys & MK_LBUTTON) {
        m_bIsButtonPressedUp = m_bIsButtonHighlightedUp;
        m_bIsButtonPressedDown = m_bIsButtonHighlightedDown;
    }
    CSpinButtonCtrl::OnMouseMove(keys, point);
    // Windows reports the leaving once for each request, so every move asks again.
    TrackMouseLeave(this);
    if (formerUp != m_bIsButtonHighlightedUp || formerDown != m_bIsButtonHighlightedDown) {
        RedrawNow();
    }
}

void CZavuSpinButtonCtrl::OnMouseLeave() {
    CSpinButtonCtrl::OnMouseLeave();
    m_bIsButtonHighlightedUp = m_bIsButtonHighlightedDown = false;
    RedrawNow();
}

// ---- painting ----

bool CZavuSpinButtonCtrl::IsFramedWithBuddy() const {
    // GetFrameAroundArrows dereferences the buddy, so it may be called only when this has answered
    // true.
    return m_bThemed && (GetStyle() & (UDS_ALIGNRIGHT | UDS_ALIGNLEFT)) != 0 && GetBuddy();
}

CRect CZavuSpinButtonCtrl::GetFrameAroundArrows(const CRect& client) const {
    const CWnd* const buddy = GetBuddy();
    const bool hasBorder = HasBorder(*buddy);
    CRect field;
    buddy->GetWindowRect(&field);
    ScreenToClient(&field);
    CRect frame = client;
    // With a client from 0 to 16, a line width of 1 and a field ending at 0, the frame runs from
    // -1 to 16. Its left line is clipped away, and the field's own border stays the only line
    // between them.
    if (hasBorder && field.right == client.left) {
        frame.left -= LineWidth();
    } else if (hasBorder && field.left == client.right) {
        frame.right += LineWidth();
    }
    return frame;
}

void CZavuSpinButtonCtrl::OnDraw(CDC* dc) {
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    CRect rect;
    GetClientRect(&rect);
    if (IsFramedWithBuddy()) {
        rect = GetFrameAroundArrows(rect);
        look->OnDrawControlBorder(dc, rect, this, FALSE);
        rect.DeflateRect(LineWidth(), LineWidth());
    }
    dc->FillRect(&rect, &GlobalData().brWindow);

    // One bit for each flag: the upper half both pressed and highlighted gives 1 + 4 = 5, an idle
    // disabled control gives 16.
    const int state = (m_bIsButtonPressedUp ? 1 : 0) | (m_bIsButtonPressedDown ? 2 : 0) |
                      (m_bIsButtonHighlightedUp ? 4 : 0) | (m_bIsButtonHighlightedDown ? 8 : 0) |
                      (IsWindowEnabled() ? 0 : 16);
    look->OnDrawSpinButtons(dc, rect, state, IsHorizontal(), this);
}
