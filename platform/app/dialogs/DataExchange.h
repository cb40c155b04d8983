#pragma once

#include "platform/base/Types.h"
#include "platform/base/text/String.h"

class CWnd;

/// One pass of values between a dialog's controls and its members.
class CDataExchange {
public:
    CDataExchange(CWnd* dialog, BOOL saveAndValidate) : m_bSaveAndValidate(saveAndValidate), m_pDlgWnd(dialog) {}

    /// The control about to exchange its value; throws when the dialog has none with this id.
    HWND PrepareCtrl(int id);
    HWND PrepareEditCtrl(int id);
    /// Ends the pass with the control in focus that has what was refused.
    [[noreturn]] void Fail();

    BOOL m_bSaveAndValidate;  ///< from the controls to the members
    CWnd* m_pDlgWnd;

private:
    HWND lastControl_ = nullptr;
    bool lastIsEdit_ = false;
};
