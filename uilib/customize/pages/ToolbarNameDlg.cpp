#include "uilib/customize/pages/ToolbarNameDlg.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/controls/edit/EditMessages.h"
#include "uilib/controls/dialogs/Direction.h"
#include "uilib/customize/res/resource.h"

BEGIN_MESSAGE_MAP(CToolbarNameDlg, CDialog)
ON_WM_CREATE()
ON_EN_UPDATE(IDC_ZAVU_TOOLBAR_NAME, OnNameUpdate)
END_MESSAGE_MAP()

CToolbarNameDlg::CToolbarNameDlg(CWnd* parent) : CDialog(IDD_ZAVU_TOOLBAR_NAME, parent) {}

void CToolbarNameDlg::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDOK, m_btnOk);
    DDX_Text(exchange, IDC_ZAVU_TOOLBAR_NAME, m_strName);
}

int CToolbarNameDlg::OnCreate(LPCREATESTRUCT create) {
    FollowProgramDirection(*this);
    return CDialog::OnCreate(create);
}

BOOL CToolbarNameDlg::OnInitDialog() {
    CDialog::OnInitDialog();
    m_btnOk.EnableWindow(!m_strName.IsEmpty());
    return TRUE;
}

void CToolbarNameDlg::OnNameUpdate() {
    // The edit reports its first text before the dialog is whole.
    if (m_btnOk.m_hWnd) {
        UpdateData(TRUE);
        m_btnOk.EnableWindow(!m_strName.IsEmpty());
    }
}
