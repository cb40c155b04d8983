#include "uilib/controls/PopupMenus.h"

#include "uilib/docking/Places.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/PopupMenu.h"

CWnd* CZavuPopupMenus::GetActiveMenu() {
    return CZavuPopupMenu::GetActiveMenu();
}

void CZavuPopupMenus::CloseActiveMenu() {
    if (const CWnd* const menu = GetActiveMenu()) {
        menu->SendMessage(WM_CLOSE);
    }
}

bool CZavuPopupMenus::IsCustomizing() {
    return CZavuToolBar::bCustomizeMode;
}

void CZavuPopupMenus::UpdateShadows(const RECT* rect) {
    CZavuPopupMenu::UpdateAllShadows(rect);
}

void CZavuPopupMenus::AddCommandUsage(UINT command) {
    CZavuToolBar::AddCommandUsage(command);
}

bool CZavuPopupMenus::HasContextMenuManager() {
    return contextMenuManager != nullptr;
}

UINT CZavuPopupMenus::TrackMenu(HMENU menu, int x, int y, CWnd* owner, bool rightAligned) {
    if (contextMenuManager) {
        // Over a mirrored window its menus end there anyway.
        return contextMenuManager->TrackPopupMenu(menu, x, y, owner, rightAligned && !docking::IsMirrored(owner));
    }
    const UINT flags = TPM_RETURNCMD | TPM_NONOTIFY | (rightAligned ? TPM_RIGHTALIGN : TPM_LEFTALIGN);
    return static_cast<UINT>(::TrackPopupMenuEx(menu, flags, x, y, owner->m_hWnd, nullptr));
}

CWnd* CZavuPopupMenus::OpenMenu(HMENU menu, int x, int y, CWnd* owner) {
    CloseActiveMenu();
    auto* const popup = new CZavuPopupMenu;
    return popup->Create(owner, x, y, menu, FALSE, TRUE) ? popup : nullptr;
}
