#pragma once

#include <algorithm>

#include "platform/base/objects/Object.h"
#include "platform/base/text/String.h"
#include "platform/windows/menus/Menu.h"

class CWnd;

/// Owns a menu and destroys it at its end, unless it was detached.
class CMenu : public CObject {
    DECLARE_DYNAMIC(CMenu)

public:
    CMenu() = default;
    ~CMenu() override { DestroyMenu(); }

    /// The object that stands for the handle; a temporary one when there is none, good until the program is idle.
    static CMenu* FromHandle(HMENU handle);
    static void DeleteTempMap();

    HMENU GetSafeHmenu() const { return m_hMenu; }
    operator HMENU() const { return m_hMenu; }
    BOOL Attach(HMENU handle);
    HMENU Detach();
    BOOL CreateMenu() { return Attach(::CreateMenu()); }
    BOOL CreatePopupMenu() { return Attach(::CreatePopupMenu()); }
    /// From the first module that has it.
    BOOL LoadMenu(LPCTSTR name);
    BOOL LoadMenu(UINT id) { return LoadMenu(MAKEINTRESOURCE(id)); }
    BOOL DestroyMenu() { return m_hMenu && ::DestroyMenu(Detach()); }

    BOOL AppendMenu(UINT flags, UINT_PTR id = 0, LPCTSTR text = nullptr) {
        return ::AppendMenu(m_hMenu, flags, id, text);
    }
    BOOL InsertMenu(UINT item, UINT flags, UINT_PTR id = 0, LPCTSTR text = nullptr) {
        return ::InsertMenu(m_hMenu, item, flags, id, text);
    }
    BOOL ModifyMenu(UINT item, UINT flags, UINT_PTR id = 0, LPCTSTR text = nullptr) {
        return ::ModifyMenu(m_hMenu, item, flags, id, text);
    }
    BOOL DeleteMenu(UINT item, UINT flags) { return ::DeleteMenu(m_hMenu, item, flags); }
    BOOL RemoveMenu(UINT item, UINT flags) { return ::RemoveMenu(m_hMenu, item, flags); }
    UINT EnableMenuItem(UINT item, UINT flags) { return static_cast<UINT>(::EnableMenuItem(m_hMenu, item, flags)); }
    UINT CheckMenuItem(UINT item, UINT flags) { return ::CheckMenuItem(m_hMenu, item, flags); }
    BOOL CheckMenuRadioItem(UINT first, UINT last, UINT checked, UINT flags) {
        return ::CheckMenuRadioItem(m_hMenu, first, last, checked, flags);
    }
    BOOL SetDefaultItem(UINT item, BOOL byPosition = FALSE) {
        return ::SetMenuDefaultItem(m_hMenu, item, static_cast<UINT>(byPosition));
    }
    BOOL GetMenuItemInfo(UINT item, MENUITEMINFO* info, BOOL byPosition = FALSE) const {
        return ::GetMenuItemInfo(m_hMenu, item, byPosition, info);
    }
    BOOL SetMenuItemInfo(UINT item, const MENUITEMINFO* info, BOOL byPosition = FALSE) {
        return ::SetMenuItemInfo(m_hMenu, item, byPosition, info);
    }

    /// 0 for a menu that is gone: a handler that is asked about its items may have closed the window with it.
    UINT GetMenuItemCount() const { return static_cast<UINT>(std::max(::GetMenuItemCount(m_hMenu), 0)); }
    UINT GetMenuItemID(int position) const { return ::GetMenuItemID(m_hMenu, position); }
    UINT GetMenuState(UINT item, UINT flags) const { return ::GetMenuState(m_hMenu, item, flags); }
    int GetMenuString(UINT item, CString& text, UINT flags) const;
    CMenu* GetSubMenu(int position) const { return FromHandle(::GetSubMenu(m_hMenu, position)); }

    BOOL TrackPopupMenu(UINT flags, int x, int y, CWnd* owner, const RECT* ignored = nullptr);
    BOOL TrackPopupMenuEx(UINT flags, int x, int y, CWnd* owner, TPMPARAMS* parameters);

    HMENU m_hMenu = nullptr;
};
