#pragma once

#include <vector>

#include "platform/app/core/Wnd.h"

/// Long work inside a dialog's handler: the program's windows stay alive, and of the dialog only Cancel works.
class CCancellableWork {
public:
    explicit CCancellableWork(CWnd& dialog);
    /// Gives the dialog back as it was.
    ~CCancellableWork();
    CCancellableWork(const CCancellableWork&) = delete;
    CCancellableWork& operator=(const CCancellableWork&) = delete;

    /// To be asked every few moments: handles what the user does. False when the work shall stop.
    bool GoesOn();
    /// For the dialog's handler, which stays open.
    void Cancel() { m_bCancelled = true; }

private:
    CWnd& m_dialog;
    HWND m_hFocus;
    std::vector<HWND> m_disabled;
    bool m_bCancelled = false;
};
