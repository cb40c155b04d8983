#include "shell/dialogs/DialogOptions.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "res/resource.h"

IMPLEMENT_DYNAMIC(CDialogOptions, CDialog)

BEGIN_MESSAGE_MAP(CDialogOptions, CDialog)
ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

CDialogOptions::CDialogOptions(CWnd* parent) : CDialog(IDD_OPTIONS, parent) {}

void CDialogOptions::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Check(exchange, IDC_ALL_PAGES_CORRUPTED, m_nAllPagesCorrupted);
    DDX_Check(exchange, IDC_NO_IDENTITY, m_nNoIdentity);
}

HBRUSH CDialogOptions::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH usual = CDialog::OnCtlColor(dc, control, kind);
    // With the dialog itself in another colour, the check box would stand in a stripe.
    return kind == CTLCOLOR_STATIC || kind == CTLCOLOR_DLG ? ::GetSysColorBrush(COLOR_WINDOW) : usual;
}
