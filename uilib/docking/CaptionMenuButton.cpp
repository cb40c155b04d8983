#include "uilib/docking/CaptionMenuButton.h"

#include "platform/windows/menus/ClosingPress.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/themes/VisualManager.h"

using namespace docking;

void CZavuCaptionMenuButton::OnDraw(CDC* dc, BOOL active, BOOL horizontal, BOOL maximized, BOOL disabled) {
    if (!m_bInvisible) {
        CZavuVisualManager::GetInstance()->OnDrawCaptionButton(dc, this, active, horizontal, maximized, disabled, -1);
    }
}

void CZavuCaptionMenuButton::ShowState(bool open, CWnd* owner) {
    m_bMenuShown = open;
    m_bPressed = open;
    m_bMenuDropped = open;
    owner->SendMessage(WM_NCPAINT);
}

void CZavuCaptionMenuButton::ShowMenu(HMENU menu, CWnd* owner) {
    CRect place = CRect(m_ptOrigin, GetSize()) + -ClientRectInWindow(owner).TopLeft();
    CPoint corner = place.BottomRight();
    owner->ClientToScreen(&corner);
    owner->ClientToScreen(&place);
    const CZavuWeakPtr isAlive(owner);
    ShowState(true, owner);
    const UINT chosen = m_bSystemMenu ? static_cast<UINT>(::TrackPopupMenu(menu, TPM_RETURNCMD | TPM_NONOTIFY, corner.x,
                                                                           corner.y, 0, owner->m_hWnd, nullptr))
                                      : CZavuPopupMenus::TrackMenu(menu, corner.x, corner.y, owner);
    ForgetClosingPress(place);
    // The button goes with its owner.
    if (isAlive) {
        m_nMenuResult = chosen;
        ShowState(false, owner);
    }
}
