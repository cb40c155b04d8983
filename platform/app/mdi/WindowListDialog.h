#pragma once

#include <vector>

#include "platform/app/dialogs/Dialog.h"

/// Lets the user choose one of the documents' frames, when there are more than the menu lists.
class WindowListDialog : public CDialog {
public:
    WindowListDialog(HWND client, CWnd* owner);

    HWND Chosen() const { return chosen_; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    DECLARE_MESSAGE_MAP()

private:
    HWND client_;
    std::vector<HWND> listed_;
    HWND chosen_ = nullptr;
};
