#pragma once

#include "platform/app/controls/Button.h"
#include "platform/app/dialogs/Dialog.h"

/// Asks for a toolbar's name, which may be given before and is never empty after IDOK.
class CToolbarNameDlg : public CDialog {
public:
    explicit CToolbarNameDlg(CWnd* parent = nullptr);

    BOOL OnInitDialog() override;

    CString m_strName;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    int OnCreate(LPCREATESTRUCT create);
    void OnNameUpdate();
    DECLARE_MESSAGE_MAP()

private:
    CButton m_btnOk;
};
