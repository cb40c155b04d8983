#pragma once

// What stands behind a menu handle. For the sources of this folder only.

#include <vector>

#include "platform/base/text/String.h"
#include "platform/windows/menus/Menu.h"

namespace windows {

struct MenuItem {
    UINT type = 0;   ///< MFT_ bits
    UINT state = 0;  ///< MFS_ bits
    UINT id = 0;
    HMENU subMenu = nullptr;
    CString text;
    ULONG_PTR data = 0;
    bool hasPicture = false;  ///< drawn by the owner

    bool IsSeparator() const { return (type & MFT_SEPARATOR) != 0; }
    bool IsOwnerDrawn() const { return (type & MFT_OWNERDRAW) != 0; }
    bool IsDisabled() const { return (state & MFS_DISABLED) != 0; }
};

struct MenuData {
    std::vector<MenuItem> items;
};

/// Null for a handle that is gone. Valid until a menu is made or destroyed.
MenuData* FindMenu(HMENU menu);
/// `flags` says whether `item` is a position or a command; a command is looked for in submenus too.
MenuItem* FindMenuItem(HMENU menu, UINT item, UINT flags);

/// Greys and enables the system menu's commands as the window's state and style have it.
void UpdateSystemMenu(HWND window, HMENU menu);
/// The end of a window is the end of its menus.
void DestroyMenusOf(HWND window);

}  // namespace windows
