/*
 * Lets a dialog template serve as a child page of a sheet. AddPage sets `sheet_` and LeaveSheet
 * clears it; requests to the sheet travel as PSM_ messages through that pointer, and without a
 * sheet they do nothing or answer 0.
 */
#include "platform/app/dialogs/PropertyPage.h"

#include <utility>

#include "platform/app/dialogs/PropertySheet.h"
#include "platform/base/resources/Resource.h"

IMPLEMENT_DYNAMIC(CPropertyPage, CDialog)

CPropertyPage::CPropertyPage(LPCTSTR name, UINT captionId) : CDialog(name) {
    m_psp.dwSize = sizeof m_psp;
    if (captionId) {
        m_strCaption.LoadString(captionId);
    }
}

CPropertyPage::CPropertyPage(UINT id, UINT captionId) : CPropertyPage(MAKEINTRESOURCE(id), captionId) {
    m_nIDHelp = id;
}

CPropertyPage::~CPropertyPage() {
    LeaveSheet();
}

void CPropertyPage::OnGone() {
    LeaveSheet();
    CDialog::OnGone();
}

// `sheet_` is cleared before Forget is called, so a second call, as from the destructor after
// OnGone, does nothing. Forget drops the sheet's pointer to this page.
void CPropertyPage::LeaveSheet() {
    if (CPropertySheet* const sheet = std::exchange(sheet_, nullptr)) {
        sheet->Forget(this);
    }
}

std::optional<DialogTemplate> CPropertyPage::LoadTemplate() const {
    return LoadDialogTemplate(AfxFindResourceHandle(m_lpszTemplateName, RT_DIALOG), m_lpszTemplateName);
}

// A PSP_USETITLE text wins over the caption string, and that over the template's title. Empty when
// the template can't be loaded either.
CString CPropertyPage::Title() const {
    if ((m_psp.dwFlags & PSP_USETITLE) && m_psp.pszTitle) {
        return m_psp.pszTitle;
    }
    if (!m_strCaption.IsEmpty()) {
        return m_strCaption;
    }
    const auto page = LoadTemplate();
    return page ? page->title : CString();
}

BOOL CPropertyPage::CreateIn(CPropertySheet& sheet) {
    auto page = LoadTemplate();
    if (!page) {
        return FALSE;
    }
    // The template may describe a window of its own; as a child it must lose frame and caption.
    // Without WS_VISIBLE it stays hidden until Activate has placed it.
    page->style &= ~(WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_VISIBLE | WS_DISABLED | DS_MODALFRAME);
    page->style |= WS_CHILD | DS_CONTROL | WS_CLIPSIBLINGS;
    page->extendedStyle = 0;
    return CreateDlgIndirect(*page, &sheet, AfxFindResourceHandle(m_lpszTemplateName, RT_DIALOG));
}

BOOL CPropertyPage::OnSetActive() {
    return TRUE;
}

BOOL CPropertyPage::OnKillActive() {
    return UpdateData(TRUE);
}

BOOL CPropertyPage::OnApply() {
    OnOK();
    return TRUE;
}

BOOL CPropertyPage::PreTranslateMessage(MSG* message) {
    // In a sheet, the keys go through the buttons around the page too.
    return sheet_ ? CWnd::PreTranslateMessage(message) : CDialog::PreTranslateMessage(message);
}

void CPropertyPage::SetModified(BOOL changed) {
    if (sheet_) {
        sheet_->SendMessage(changed ? PSM_CHANGED : PSM_UNCHANGED, reinterpret_cast<WPARAM>(m_hWnd));
    }
}

void CPropertyPage::CancelToClose() {
    if (sheet_) {
        sheet_->SendMessage(PSM_CANCELTOCLOSE);
    }
}

LRESULT CPropertyPage::QuerySiblings(WPARAM wParam, LPARAM lParam) {
    return sheet_ ? sheet_->SendMessage(PSM_QUERYSIBLINGS, wParam, lParam) : 0;
}
