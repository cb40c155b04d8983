#include "uilib/controls/pickers/popups/PickerMenuButton.h"

#include "uilib/foundation/ScopedValue.h"

void CZavuPickerMenuButton::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarMenuButton::OnChangeParentWnd(parent);
    bShowArrow = TRUE;
}

int CZavuPickerMenuButton::OnDrawOnCustomizeList(CDC* dc, const CRect& line, BOOL selected) {
    // Without a command it gets the arrow of a menu.
    const CZavuScopedValue asMenu(nCommandId, 0);
    CRect narrower = line;
    narrower.DeflateRect(1, 0);
    return CZavuToolbarMenuButton::OnDrawOnCustomizeList(dc, narrower, selected);
}

void CZavuPickerMenuButton::Invalidate() const {
    if (pParentWnd && pParentWnd->m_hWnd) {
        pParentWnd->InvalidateRect(&rect);
    }
}
