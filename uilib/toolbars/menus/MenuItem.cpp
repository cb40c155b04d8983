#include "uilib/toolbars/menus/MenuItem.h"

#include "platform/app/frames/BarStyles.h"
#include "uilib/toolbars/buttons/ToolbarButton.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/menus/MenuIdPool.h"

CZavuMenuItem::CZavuMenuItem(HMENU menu, int position) {
    MENUITEMINFO info{};
    info.cbSize = sizeof info;
    info.fMask = MIIM_FTYPE | MIIM_STATE | MIIM_ID | MIIM_SUBMENU | MIIM_DATA;
    if (!::GetMenuItemInfo(menu, static_cast<UINT>(position), TRUE, &info) || (info.fType & MFT_SEPARATOR)) {
        return;
    }
    subMenu = info.hSubMenu;
    command = subMenu ? kSubMenuId : info.wID;
    text = MenuItemText(menu, position);
    tearOffId = subMenu ? TakeTearOffId(text) : 0;
    const bool isChecked = (info.fState & MFS_CHECKED) != 0;
    style = (info.fState & MFS_GRAYED ? TBBS_DISABLED : 0) | (isChecked ? TBBS_CHECKED : 0) |
            (info.fState & MFS_HILITE ? TBBS_DRAGGED : 0) | (info.fType & MFT_MENUBREAK ? TBBS_BREAK : 0);
    isRadio = isChecked && (info.fType & MFT_RADIOCHECK);
    data = info.dwItemData;
}

bool CZavuMenuItem::SetDataOfLast(HMENU menu, DWORD_PTR data) {
    MENUITEMINFO info{};
    info.cbSize = sizeof info;
    info.fMask = MIIM_DATA;
    info.dwItemData = data;
    return data == 0 || ::SetMenuItemInfo(menu, static_cast<UINT>(::GetMenuItemCount(menu) - 1), TRUE, &info);
}
