#include "uilib/controls/edits/ParentEditPtr.h"

#include "uilib/controls/SafeHwnd.h"
#include "uilib/controls/edits/Edit.h"

CZavuParentEditPtr::CZavuParentEditPtr(CZavuEdit* edit) : m_hwndEdit(SafeHwnd(edit)) {}

CZavuEdit* CZavuParentEditPtr::GetEdit() const {
    return dynamic_cast<CZavuEdit*>(CWnd::FromHandlePermanent(m_hwndEdit));
}

void CZavuParentEditPtr::OnClosePopup(LPCTSTR text, BOOL ok, void* reserved) {
    if (text && ok && GetEdit()) {
        GetEdit()->SetWindowText(text);
    }
    // Its parent has heard of the new text, and may have done away with it.
    if (CZavuEdit* const edit = GetEdit()) {
        edit->ClosePopup(ok, reserved);
    }
}

void CZavuParentEditPtr::OnPopupDestroyed() {
    if (CZavuEdit* const edit = GetEdit()) {
        edit->m_pPopupDlg = nullptr;
    }
}

CWnd* CZavuParentEditPtr::GetParentRect(RECT& rect) {
    CZavuEdit* const edit = GetEdit();
    if (edit) {
        edit->GetWindowRect(&rect);
        edit->ScreenToClient(&rect);
    }
    return edit;
}

void CZavuParentEditPtr::GetParentText(CString& text) {
    if (const CZavuEdit* const edit = GetEdit()) {
        edit->GetWindowText(text);
    }
}
