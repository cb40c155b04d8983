/*
 * Keeps loaded menus by name, and shows others straight from their resource.
 */
#include "platform/bars/ContextMenuManager.h"

BOOL CContextMenuManager::AddMenu(LPCTSTR name, UINT menuId) {
    return menus_[name].LoadMenu(menuId);
}

HMENU CContextMenuManager::GetMenuByName(LPCTSTR name) const {
    // Looking up with find, unlike the index operator, adds no entry for an unknown name.
    const auto found = menus_.find(name);
    return found == menus_.end() ? nullptr : found->second.m_hMenu;
}

BOOL CContextMenuManager::ShowPopupMenu(UINT menuId, int x, int y, CWnd* owner) {
    CMenu menu;
    return menu.LoadMenu(menuId) && menu.GetSubMenu(0)->TrackPopupMenu(TPM_LEFTALIGN | TPM_RIGHTBUTTON, x, y, owner);
}
