#include "platform/windows/menus/Menu.h"

#include <algorithm>

#include "platform/base/system/HandleTable.h"
#include "platform/windows/menus/MenuData.h"

using windows::FindMenu;
using windows::FindMenuItem;
using windows::MenuData;
using windows::MenuItem;

namespace {

constexpr UINT kNotFound = static_cast<UINT>(-1);
constexpr UINT kTypeBits = MFT_MENUBARBREAK | MFT_MENUBREAK | MFT_OWNERDRAW | MFT_RADIOCHECK | MFT_SEPARATOR |
                           MFT_RIGHTORDER | MFT_RIGHTJUSTIFY;
constexpr UINT kStateBits = MFS_DISABLED | MFS_CHECKED | MFS_HILITE | MFS_DEFAULT;

HandleTable<MenuData, HMENU>& Table() {
    static auto& table = *new HandleTable<MenuData, HMENU>;  // the program's own object still destroys menus at the end
    return table;
}

/// Where an item stands.
struct Place {
    MenuData* menu = nullptr;
    std::size_t position = 0;

    explicit operator bool() const { return menu != nullptr; }
    MenuItem& Item() const { return menu->items[position]; }
};

/// A command counts before the number of an item that opens a submenu.
Place FindCommand(HMENU handle, UINT command) {
    MenuData* menu = FindMenu(handle);
    Place popup;
    for (std::size_t position = 0; menu && position < menu->items.size(); ++position) {
        const MenuItem& item = menu->items[position];
        if (item.subMenu) {
            if (const Place found = FindCommand(item.subMenu, command)) {
                return found;
            }
        }
        if (item.id == command) {
            if (!item.subMenu) {
                return {menu, position};
            }
            popup = {menu, position};
        }
    }
    return popup;
}

Place FindPlace(HMENU handle, UINT item, UINT flags) {
    if (!(flags & MF_BYPOSITION)) {
        return FindCommand(handle, item);
    }
    MenuData* menu = FindMenu(handle);
    return menu && item < menu->items.size() ? Place{menu, item} : Place{};
}

MenuItem MakeItem(UINT flags, UINT_PTR id, LPCTSTR text) {
    MenuItem item;
    item.type = flags & kTypeBits & ~MFT_RADIOCHECK;
    item.state = flags & (MF_GRAYED | MF_DISABLED | MF_CHECKED | MF_HILITE);
    item.id = static_cast<UINT>(id);
    if (flags & MF_POPUP) {
        item.subMenu = reinterpret_cast<HMENU>(id);
    }
    if (flags & MF_OWNERDRAW) {
        item.data = reinterpret_cast<ULONG_PTR>(text);
    } else if (text && !item.IsSeparator()) {
        item.text = text;
    } else if (!text && !item.subMenu) {
        item.type |= MFT_SEPARATOR;
    }
    return item;
}

void Apply(MenuItem& item, const MENUITEMINFO& info) {
    if (info.fMask & (MIIM_FTYPE | MIIM_TYPE)) {
        item.type = info.fType & kTypeBits;
    }
    if (info.fMask & MIIM_STATE) {
        item.state = info.fState & kStateBits;
    }
    if (info.fMask & MIIM_ID) {
        item.id = info.wID;
    }
    if (info.fMask & MIIM_SUBMENU) {
        item.subMenu = info.hSubMenu;
    }
    if (info.fMask & MIIM_DATA) {
        item.data = info.dwItemData;
    }
    if (info.fMask & MIIM_BITMAP) {
        item.hasPicture = info.hbmpItem == HBMMENU_CALLBACK;
    }
    const bool hasText =
        (info.fMask & MIIM_STRING) || ((info.fMask & MIIM_TYPE) && !(info.fType & kTypeBits & ~MFT_RADIOCHECK));
    if (hasText) {
        item.text = info.dwTypeData;
    }
}

bool Insert(HMENU handle, UINT before, UINT flags, MenuItem item) {
    MenuData* menu = FindMenu(handle);
    if (!menu) {
        return false;
    }
    Place place = FindPlace(handle, before, flags);
    if (!place) {
        place = {menu, menu->items.size()};
    }
    place.menu->items.insert(place.menu->items.begin() + static_cast<std::ptrdiff_t>(place.position), std::move(item));
    return true;
}

bool Remove(HMENU handle, UINT item, UINT flags, bool withSubMenu) {
    const Place place = FindPlace(handle, item, flags);
    if (!place) {
        return false;
    }
    const HMENU subMenu = place.Item().subMenu;
    place.menu->items.erase(place.menu->items.begin() + static_cast<std::ptrdiff_t>(place.position));
    if (withSubMenu && subMenu) {
        DestroyMenu(subMenu);
    }
    return true;
}

int CopyText(const CString& text, LPTSTR buffer, int room) {
    if (!buffer || room <= 0) {
        return text.GetLength();
    }
    const int length = std::min(text.GetLength(), room - 1);
    std::copy_n(text.GetString(), length, buffer);
    buffer[length] = 0;
    return length;
}

}  // namespace

namespace windows {

MenuData* FindMenu(HMENU menu) {
    return Table().Find(menu);
}

MenuItem* FindMenuItem(HMENU menu, UINT item, UINT flags) {
    const Place place = FindPlace(menu, item, flags);
    return place ? &place.Item() : nullptr;
}

}  // namespace windows

HMENU CreateMenu() {
    return Table().Add({});
}

HMENU CreatePopupMenu() {
    return CreateMenu();
}

BOOL DestroyMenu(HMENU menu) {
    // Out of the table first: a menu that holds itself ends too.
    const std::optional<MenuData> data = Table().Remove(menu);
    if (!data) {
        return FALSE;
    }
    for (const MenuItem& item : data->items) {
        if (item.subMenu) {
            DestroyMenu(item.subMenu);
        }
    }
    return TRUE;
}

BOOL IsMenu(HMENU menu) {
    return Table().Contains(menu);
}

BOOL AppendMenu(HMENU menu, UINT flags, UINT_PTR id, LPCTSTR text) {
    return InsertMenu(menu, kNotFound, flags | MF_BYPOSITION, id, text);
}

BOOL InsertMenu(HMENU menu, UINT item, UINT flags, UINT_PTR id, LPCTSTR text) {
    return Insert(menu, item, flags, MakeItem(flags, id, text));
}

BOOL ModifyMenu(HMENU menu, UINT item, UINT flags, UINT_PTR id, LPCTSTR text) {
    MenuItem* found = FindMenuItem(menu, item, flags);
    if (!found) {
        return FALSE;
    }
    const HMENU replaced = found->subMenu;
    *found = MakeItem(flags, id, text);
    if (replaced && replaced != found->subMenu) {
        DestroyMenu(replaced);
    }
    return TRUE;
}

BOOL DeleteMenu(HMENU menu, UINT item, UINT flags) {
    return Remove(menu, item, flags, true);
}

BOOL RemoveMenu(HMENU menu, UINT item, UINT flags) {
    return Remove(menu, item, flags, false);
}

BOOL GetMenuItemInfo(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFO* info) {
    const MenuItem* found = FindMenuItem(menu, item, byPosition ? MF_BYPOSITION : MF_BYCOMMAND);
    if (!found) {
        return FALSE;
    }
    if (info->fMask & (MIIM_FTYPE | MIIM_TYPE)) {
        info->fType = found->type;
    }
    if (info->fMask & MIIM_STATE) {
        info->fState = found->state;
    }
    if (info->fMask & MIIM_ID) {
        info->wID = found->id;
    }
    if (info->fMask & MIIM_SUBMENU) {
        info->hSubMenu = found->subMenu;
    }
    if (info->fMask & MIIM_DATA) {
        info->dwItemData = found->data;
    }
    if (info->fMask & MIIM_BITMAP) {
        info->hbmpItem = found->hasPicture ? HBMMENU_CALLBACK : nullptr;
    }
    if (info->fMask & (MIIM_STRING | MIIM_TYPE)) {
        info->cch = static_cast<UINT>(CopyText(found->text, info->dwTypeData, static_cast<int>(info->cch)));
    }
    return TRUE;
}

BOOL SetMenuItemInfo(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFO* info) {
    MenuItem* found = FindMenuItem(menu, item, byPosition ? MF_BYPOSITION : MF_BYCOMMAND);
    if (found) {
        Apply(*found, *info);
    }
    return found != nullptr;
}

int EnableMenuItem(HMENU menu, UINT item, UINT flags) {
    constexpr UINT bits = MF_GRAYED | MF_DISABLED;
    MenuItem* found = FindMenuItem(menu, item, flags);
    if (!found) {
        return -1;
    }
    const UINT before = found->state & bits;
    found->state = (found->state & ~bits) | (flags & bits);
    return static_cast<int>(before);
}

DWORD CheckMenuItem(HMENU menu, UINT item, UINT flags) {
    MenuItem* found = FindMenuItem(menu, item, flags);
    if (!found) {
        return kNotFound;
    }
    const UINT before = found->state & MF_CHECKED;
    found->state = (found->state & ~MF_CHECKED) | (flags & MF_CHECKED);
    return before;
}

BOOL CheckMenuRadioItem(HMENU menu, UINT first, UINT last, UINT checked, UINT flags) {
    bool done = false;
    for (UINT item = first; item <= last; ++item) {
        MenuItem* found = FindMenuItem(menu, item, flags);
        if (!found || found->IsSeparator()) {
            continue;
        }
        found->state &= ~MFS_CHECKED;
        if (item == checked) {
            found->type |= MFT_RADIOCHECK;
            found->state |= MFS_CHECKED;
            done = true;
        }
    }
    return done;
}

BOOL SetMenuDefaultItem(HMENU menu, UINT item, UINT byPosition) {
    MenuData* data = FindMenu(menu);
    if (!data) {
        return FALSE;
    }
    MenuItem* chosen = nullptr;
    for (UINT position = 0; position < data->items.size(); ++position) {
        MenuItem& candidate = data->items[position];
        candidate.state &= ~MFS_DEFAULT;
        if (!chosen && item == (byPosition ? position : candidate.id)) {
            chosen = &candidate;
        }
    }
    if (chosen) {
        chosen->state |= MFS_DEFAULT;
    }
    return chosen != nullptr || item == kNotFound;
}

UINT GetMenuDefaultItem(HMENU menu, UINT byPosition, UINT flags) {
    const MenuData* data = FindMenu(menu);
    if (!data) {
        return kNotFound;
    }
    const auto found = std::ranges::find_if(data->items, [](const MenuItem& item) { return item.state & MFS_DEFAULT; });
    if (found == data->items.end() || (found->IsDisabled() && !(flags & GMDI_USEDISABLED))) {
        return kNotFound;
    }
    if (found->subMenu && (flags & GMDI_GOINTOPOPUPS)) {
        const UINT inside = GetMenuDefaultItem(found->subMenu, byPosition, flags);
        if (inside != kNotFound) {
            return inside;
        }
    }
    return byPosition ? static_cast<UINT>(found - data->items.begin()) : found->id;
}

int GetMenuItemCount(HMENU menu) {
    const MenuData* data = FindMenu(menu);
    return data ? static_cast<int>(data->items.size()) : -1;
}

UINT GetMenuItemID(HMENU menu, int position) {
    const MenuItem* item = FindMenuItem(menu, static_cast<UINT>(position), MF_BYPOSITION);
    return item && !item->subMenu ? item->id : kNotFound;
}

UINT GetMenuState(HMENU menu, UINT item, UINT flags) {
    const MenuItem* found = FindMenuItem(menu, item, flags);
    if (!found) {
        return kNotFound;
    }
    const UINT state = found->type | found->state;
    if (!found->subMenu) {
        return state;
    }
    const int count = std::max(GetMenuItemCount(found->subMenu), 0);
    return static_cast<UINT>(count) << 8 | ((state | MF_POPUP) & 0xFF);
}

int GetMenuString(HMENU menu, UINT item, LPTSTR buffer, int room, UINT flags) {
    const MenuItem* found = FindMenuItem(menu, item, flags);
    return found ? CopyText(found->text, buffer, room) : 0;
}

HMENU GetSubMenu(HMENU menu, int position) {
    const MenuItem* item = FindMenuItem(menu, static_cast<UINT>(position), MF_BYPOSITION);
    return item ? item->subMenu : nullptr;
}
