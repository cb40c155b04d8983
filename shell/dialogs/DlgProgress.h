#pragma once

#include "platform/app/controls/ProgressCtrl.h"
#include "platform/app/dialogs/Dialog.h"

/// Asks whether the running work should stop, and tells the frame. True: it stops.
bool ConfirmStop();

/// Tells how far the reading of a backup has come.
class CDlgProgress : public CDialog {
    DECLARE_DYNAMIC(CDlgProgress)

public:
    /// Before a set is opened, which has texts that take turns; or before other work, which has one.
    void Restart(LPCTSTR text = nullptr);
    /// The next phase begins.
    void BeginPhase(int minimum, int maximum);
    void Step() { m_bar.StepIt(); }

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    void OnOK() override { OnStop(); }
    void OnCancel() override { OnStop(); }
    void OnStop();
    void OnTimer(UINT_PTR id);
    DECLARE_MESSAGE_MAP()

private:
    CProgressCtrl m_bar;
    bool m_bTextsTakeTurns = true;
    bool m_bSecondText = false;
};
