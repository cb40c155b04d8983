#pragma once

#include "platform/app/dialogs/Dialog.h"

/// Says which page is being printed, and offers Cancel. While it lives, its owner is disabled.
class PrintProgress : public CDialog {
public:
    PrintProgress(CWnd* owner, const CString& title);
    ~PrintProgress() override;

    /// Lets the user see it and act. False: the user has cancelled, or the program is ending.
    bool GoesOnWith(UINT page);

protected:
    void OnOK() override {}
    void OnCancel() override { isCancelled_ = true; }

private:
    HWND disabled_ = nullptr;
    bool isCancelled_ = false;
};
