#include "shell/dialogs/AboutDlg.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "res/resource.h"
#include "shell/HelpFiles.h"
#include "shell/ProductLinks.h"

IMPLEMENT_DYNAMIC(CAboutDlg, CDialog)

BEGIN_MESSAGE_MAP(CAboutDlg, CDialog)
ON_WM_CTLCOLOR()
ON_COMMAND(IDC_ABOUT_HOME, OnHome)
ON_COMMAND(IDC_ABOUT_SALES, OnSales)
ON_COMMAND(IDC_ABOUT_SUPPORT, OnSupport)
END_MESSAGE_MAP()

CAboutDlg::CAboutDlg() : CDialog(IDD_ABOUT) {}

void CAboutDlg::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ABOUT_HOME, m_home);
    DDX_Control(exchange, IDC_ABOUT_SALES, m_sales);
    DDX_Control(exchange, IDC_ABOUT_SUPPORT, m_support);
}

BOOL CAboutDlg::OnInitDialog() {
    CDialog::OnInitDialog();
    SetDlgItemText(IDC_ABOUT_TEXT,
                   u"Varnel SQL Backup Zedaduvo \r\n Version 26.1\r\n"
                   u"Brings databases back from their backup files.\r\nCopyright © 2026 Varnitek");
    m_fonts.Make(*this);
    for (CWnd* const link : {&m_home, &m_sales, &m_support}) {
        link->SetFont(&m_fonts.underline);
    }
    return TRUE;
}

HBRUSH CAboutDlg::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH usual = CDialog::OnCtlColor(dc, control, kind);
    if (kind != CTLCOLOR_STATIC && kind != CTLCOLOR_DLG) {
        return usual;
    }
    dc->SetBkMode(TRANSPARENT);
    return ::GetSysColorBrush(COLOR_WINDOW);
}

void CAboutDlg::OnHome() {
    OpenWithViewer(kHomePage);
}

void CAboutDlg::OnSales() {
    OpenWithViewer(kSalesMail);
}

void CAboutDlg::OnSupport() {
    OpenWithViewer(kSupportMail);
}
