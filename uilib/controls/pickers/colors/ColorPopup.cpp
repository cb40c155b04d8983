#include "uilib/controls/pickers/colors/ColorPopup.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/pickers/colors/ColorMenuButton.h"

IMPLEMENT_DYNAMIC(CColorPopup, CZavuPopupMenu)

BEGIN_MESSAGE_MAP(CColorPopup, CZavuPickerPopup)
ON_WM_CREATE()
END_MESSAGE_MAP()

CZavuToolBar* CColorPopup::CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) {
    if (!dynamic_cast<CZavuColorMenuButton*>(pParentBtn)) {
        return nullptr;
    }
    return CreateFloatingCopy(std::make_unique<CZavuColorBar>(m_wndColorBar, pParentBtn->nCommandId), frame, id, name,
                              CBRS_ALIGN_ANY);
}
