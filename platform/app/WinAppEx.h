#pragma once

#include "platform/app/WinApp.h"

/// A program whose windows keep their state from one run to the next.
class CWinAppEx : public CWinApp {
    DECLARE_DYNAMIC(CWinAppEx)

public:
    using CWinApp::CWinApp;

    /// Before the first frame is made: the program's chance to name its context menus.
    virtual void PreLoadState() {}

    /// In the section of the program's own settings.
    int GetInt(LPCTSTR entry, int fallback = 0) const;
    BOOL WriteInt(LPCTSTR entry, int value);
    CString GetString(LPCTSTR entry, LPCTSTR fallback = u"") const;
    BOOL WriteString(LPCTSTR entry, LPCTSTR value);
};
