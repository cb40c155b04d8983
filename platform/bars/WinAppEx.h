#pragma once

#include <memory>

#include "platform/app/core/WinApp.h"
#include "platform/bars/ContextMenuManager.h"
#include "platform/bars/TooltipManager.h"

/// A program with frames that have bars.
class CWinAppEx : public CWinApp {
    DECLARE_DYNAMIC(CWinAppEx)

public:
    using CWinApp::CWinApp;

    /// While the first frame is loaded: the program's chance to name its context menus.
    virtual void PreLoadState() {}

    // Settings in the section of the program's windows.
    int GetInt(LPCTSTR entry, int fallback = 0) const;
    BOOL WriteInt(LPCTSTR entry, int value);
    CString GetString(LPCTSTR entry, LPCTSTR fallback = u"") const;
    BOOL WriteString(LPCTSTR entry, LPCTSTR value);

    BOOL InitContextMenuManager();
    CContextMenuManager* GetContextMenuManager() const { return contextMenus_.get(); }
    /// Shortcuts are the frame's table, which users don't change.
    BOOL InitKeyboardManager() { return TRUE; }
    BOOL InitTooltipManager() { return TRUE; }
    CTooltipManager* GetTooltipManager() { return &tooltips_; }

private:
    std::unique_ptr<CContextMenuManager> contextMenus_;
    CTooltipManager tooltips_;
};
