#pragma once

#include "platform/app/core/WinApp.h"

/// A program object that tells the library's frames how to make the user's own toolbars.
class CZavuWinApp : public CWinApp {
    DECLARE_DYNAMIC(CZavuWinApp)

public:
    using CWinApp::CWinApp;

    /// The chevron that each new toolbar gets.
    struct CustomizeButton {
        bool isEnabled = true;
        UINT command = 0;  ///< opens the customization; 0: no chevron
        CString label;
    };
    CustomizeButton m_CustomizeButton;
};
