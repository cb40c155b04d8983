#pragma once

#include <map>

#include "platform/app/core/Wnd.h"

/// The program's context menus by name.
class CContextMenuManager {
public:
    /// FALSE when there is no such menu.
    BOOL AddMenu(LPCTSTR name, UINT menuId);
    HMENU GetMenuByName(LPCTSTR name) const;
    /// Runs the first popup of a menu resource; its command goes to the owner.
    BOOL ShowPopupMenu(UINT menuId, int x, int y, CWnd* owner);

private:
    std::map<CString, CMenu> menus_;
};
