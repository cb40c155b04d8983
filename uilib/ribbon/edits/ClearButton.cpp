#include "uilib/ribbon/edits/ClearButton.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/res/resource.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuClearButton, CZavuButton)

BEGIN_MESSAGE_MAP(CZavuClearButton, CZavuButton)
ON_CONTROL_REFLECT_EX(BN_CLICKED, OnClicked)
ON_WM_MOUSELEAVE()
END_MESSAGE_MAP()

CZavuClearButton::CZavuClearButton(CZavuRibbonEdit* edit) : pEdit(edit) {
    constexpr int kImageSize = 16;
    const int size = GlobalData().ScaleRounded(kImageSize);
    m_bDrawFocus = false;
    SetMouseCursorHand();
    SetImage(static_cast<HICON>(::LoadImage(ZavuModule(), MAKEINTRESOURCE(IDI_ZAVU_CLEAR), IMAGE_ICON, size, size, 0)),
             TRUE, nullptr, nullptr, TRUE);
}

/// No command is sent.
BOOL CZavuClearButton::OnClicked() {
    if (CZavuRibbonEdit* const edit = pEdit) {
        if (edit->pWndEdit) {
            edit->pWndEdit->SetFocus();
        }
        edit->SetEditText(CString());
    }
    return TRUE;
}

void CZavuClearButton::OnFillBackground(CDC* dc, const CRect& rect) {
    const bool isEdited = pEdit && pEdit->bIsEditFocused;
    const CZavuScopedValue highlighted(m_bHighlighted, m_bHighlighted || isEdited);
    CZavuVisualManager::GetInstance()->OnDrawClearButton(dc, this, rect);
}

void CZavuClearButton::OnMouseLeave() {
    CZavuButton::OnMouseLeave();
    CZavuRibbonEdit::PassMouseLeave(GetParent());
}
