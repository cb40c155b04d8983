#include "shell/dialogs/DlgErrorLog.h"

#include "platform/app/dialogs/DialogFields.h"
#include "platform/windows/accessibility/AccessibleWindows.h"
#include "res/resource.h"

IMPLEMENT_DYNAMIC(CDlgErrorLog, CDialog)

CDlgErrorLog::CDlgErrorLog(const CString& problems, bool isClean, CWnd* parent)
    : CDialog(IDD_ERROR_LOG, parent), m_strLog(problems.IsEmpty() ? CString(u"Saving Completed...") : problems) {
    isClean ? ComeUnasked(0) : ComeUnasked();
}

BOOL CDlgErrorLog::OnInitDialog() {
    CDialog::OnInitDialog();
    // The text is there to be read, not to be typed over: Enter ends the dialog. Screen readers tell it all the same.
    windows::DescribeWith(m_hWnd, GetDlgItem(IDC_LOG_TEXT)->m_hWnd);
    GotoDlgCtrl(GetDlgItem(IDOK));
    return FALSE;
}

void CDlgErrorLog::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Text(exchange, IDC_LOG_TEXT, m_strLog);
}
