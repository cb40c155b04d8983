#pragma once

#include "platform/app/core/Wnd.h"

/// A window that wants to know of the library's popup menu while one is open over it.
class CZavuPopupMenuHost {
public:
    /// A menu calls this with itself when it becomes the active one, and with null when it goes.
    virtual void SetActiveMenu(CWnd* menu) = 0;

protected:
    ~CZavuPopupMenuHost() = default;
};

/// What controls, tabs and bars need of the library's popup menus, which are built on top of them.
class CZavuPopupMenus {
public:
    /// The innermost open menu; null when none is open.
    static CWnd* GetActiveMenu();
    /// Closes it, and the menus that it was opened from.
    static void CloseActiveMenu();
    /// The user is changing toolbars and menus: buttons are dragged instead of pressed.
    static bool IsCustomizing();
    /// To be called when something under an open menu has changed. On the screen; null: everywhere.
    static void UpdateShadows(const RECT* rect = nullptr);
    static void AddCommandUsage(UINT command);
    static bool HasContextMenuManager();

    /// Shows a menu until the user is done, and answers the chosen command, 0 for none, without sending it. It is the
    /// library's popup where the program has a context-menu manager, else the system's. The menu stays the caller's.
    static UINT TrackMenu(HMENU menu, int x, int y, CWnd* owner, bool rightAligned = false);
    /// Opens the library's popup and returns at once; its commands go to `owner`. The popup takes the menu over, also
    /// when it cannot be opened: then the answer is null.
    static CWnd* OpenMenu(HMENU menu, int x, int y, CWnd* owner);

    // ---- the user's input while a menu is open; TRUE: it is used up ----
    //
    // Input from the queue has been here before any window gets it. These are for who makes input up.

    /// The details are those of the key's message.
    static BOOL ProcessKey(UINT key, LPARAM details = 0);
    /// A mouse button went down or up somewhere on the screen. Closes the menu unless the point is in its chain.
    static BOOL ProcessClick(CPoint screen, UINT message = WM_LBUTTONDOWN);
    static BOOL ProcessMouseMove(CPoint screen);
    static BOOL ProcessMouseWheel(WPARAM wParam, LPARAM lParam);
};
