#include "shell/DlgErrorLog.h"

#include "platform/app/DialogFields.h"
#include "res/resource.h"

IMPLEMENT_DYNAMIC(CDlgErrorLog, CDialog)

CDlgErrorLog::CDlgErrorLog(const CString& problems, CWnd* parent)
    : CDialog(IDD_ERROR_LOG, parent), m_strLog(problems.IsEmpty() ? CString(u"Saving Completed...") : problems) {}

void CDlgErrorLog::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Text(exchange, IDC_LOG_TEXT, m_strLog);
}
