#pragma once

#include "platform/app/dialogs/Dialog.h"

/// Tells what came of a save.
class CDlgErrorLog : public CDialog {
    DECLARE_DYNAMIC(CDlgErrorLog)

public:
    /// `problems`: everything that went wrong, line by line; empty for success.
    CDlgErrorLog(const CString& problems, CWnd* parent);

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;

private:
    CString m_strLog;
};
