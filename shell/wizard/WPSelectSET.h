#pragma once

#include "platform/app/controls/ListCtrl.h"
#include "shell/wizard/WhitePage.h"

/// Page 2: which of the file's backup sets to open.
class CWPSelectSET : public CWhitePage {
    DECLARE_DYNAMIC(CWPSelectSET)

public:
    CWPSelectSET();

    BOOL OnSetActive() override;
    BOOL OnKillActive() override;
    LRESULT OnWizardNext() override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;

private:
    /// Whether the file may hold others.
    void ShowRemark();

    CListCtrl m_wndSets;
};
