#pragma once

#include "platform/app/dialogs/Dialog.h"
#include "shell/dialogs/DialogFonts.h"
#include "shell/dialogs/StaticLink.h"

class CAboutDlg : public CDialog {
    DECLARE_DYNAMIC(CAboutDlg)

public:
    CAboutDlg();

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnHome();
    void OnSales();
    void OnSupport();
    DECLARE_MESSAGE_MAP()

private:
    DialogFonts m_fonts;
    CMyZavuURLLinkButton m_home;
    CMyZavuURLLinkButton m_sales;
    CMyZavuURLLinkButton m_support;
};
