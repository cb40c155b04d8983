#pragma once

#include "platform/app/controls/AnimateCtrl.h"
#include "platform/app/dialogs/Dialog.h"

/// Shows that objects are being saved.
class CDlgListFillProgress : public CDialog {
    DECLARE_DYNAMIC(CDlgListFillProgress)

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    void OnCancel() override;
    void OnTimer(UINT_PTR id);
    void OnShowWindow(BOOL show, UINT status);
    DECLARE_MESSAGE_MAP()

private:
    CAnimateCtrl m_clip;
};
