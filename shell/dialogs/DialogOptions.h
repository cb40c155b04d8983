#pragma once

#include "platform/app/dialogs/Dialog.h"

class CDialogOptions : public CDialog {
    DECLARE_DYNAMIC(CDialogOptions)

public:
    explicit CDialogOptions(CWnd* parent);

    int m_nAllPagesCorrupted = 1;
    int m_nNoIdentity = 0;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    DECLARE_MESSAGE_MAP()
};
