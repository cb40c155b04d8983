/*
 * Puts one colour bar into a popup and, when a colour menu button opened it, lets a copy of that
 * bar be torn off as a floating one under the button's command.
 */
#include "uilib/controls/pickers/colors/ColorPopup.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"

IMPLEMENT_DYNAMIC(CColorPopup, CZavuPopupMenu)

BEGIN_MESSAGE_MAP(CColorPopup, CZavuPickerPopup)
ON_WM_CREATE()
END_MESSAGE_MAP()

BOOL CColorPopup::Create(CWnd* parent, int x, int y, HMENU menu, BOOL locked, BOOL ownMessage) {
    if (!CZavuPickerPopup::Create(parent, x, y, menu, locked, ownMessage)) {
        return FALSE;
    }
    // The bar can take the focus only now that the base `Create` has succeeded.
    if (pParentRibbonElement) {
        m_wndColorBar.bRememberFocus = FALSE;
        m_wndColorBar.SetFocus();
    }
    return TRUE;
}

CZavuToolBar* CColorPopup::CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) {
    // The cast also gives null where no button opened the popup.
    if (!dynamic_cast<CZavuColorMenuButton*>(pParentBtn)) {
        return nullptr;
    }
    return CreateFloatingCopy(std::make_unique<CZavuColorBar>(m_wndColorBar, pParentBtn->nCommandId), frame, id, name,
                              CBRS_ALIGN_ANY);
}
