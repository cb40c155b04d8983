#include "uilib/toolbars/controls/HostedEdit.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/controls/ControlButton.h"

BEGIN_MESSAGE_MAP(CZavuHostedEdit, CZavuEdit)
ON_WM_SETFOCUS()
ON_WM_KILLFOCUS()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
ON_WM_CONTEXTMENU()
END_MESSAGE_MAP()

BOOL CZavuHostedEdit::OnChildNotify(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) {
    // The bar's owner hears only of what the user does.
    const bool isOwnDoing = message == WM_COMMAND && m_button.IsSettingText();
    return CZavuEdit::OnChildNotify(message, wParam, lParam, result) || isOwnDoing;
}

void CZavuHostedEdit::OnSetFocus(CWnd* former) {
    m_button.SetHotState(TRUE);
    CZavuEdit::OnSetFocus(former);
}

void CZavuHostedEdit::OnKillFocus(CWnd* next) {
    m_button.SetHotState(FALSE);
    CZavuEdit::OnKillFocus(next);
}

void CZavuHostedEdit::OnMouseMove(UINT keys, CPoint point) {
    m_button.SetHotState(TRUE);
    if (!std::exchange(m_bTracked, true)) {
        TrackMouseLeave(this);
    }
    CZavuEdit::OnMouseMove(keys, point);
}

void CZavuHostedEdit::OnMouseLeave() {
    m_bTracked = false;
    m_button.SetHotState(GetFocus() == this);
}

void CZavuHostedEdit::OnContextMenu(CWnd*, CPoint screen) {
    CMenu menu;
    CMenu* const own =
        m_button.m_nContextMenuId && menu.LoadMenu(m_button.m_nContextMenuId) ? menu.GetSubMenu(0) : nullptr;
    if (!own) {
        Default();
        return;
    }
    if (screen == CPoint(-1, -1)) {
        CRect box;
        GetWindowRect(&box);
        screen = box.CenterPoint();
    }
    own->TrackPopupMenu(TPM_CENTERALIGN, screen.x, screen.y, GetParent());
}
