// Menus and accelerator tables from resources.

#include <map>

#include "platform/base/resources/MenuTemplate.h"
#include "platform/base/resources/Resource.h"
#include "platform/windows/input/Accelerator.h"
#include "platform/windows/menus/Menu.h"

namespace {

// Works depth first: a submenu is complete before it is appended to its parent. With MF_POPUP set,
// AppendMenu takes the submenu's handle in place of the command's id.
HMENU MakeMenu(const std::vector<MenuItemTemplate>& items) {
    const HMENU menu = CreatePopupMenu();
    for (const MenuItemTemplate& item : items) {
        const UINT_PTR id = item.flags & MF_POPUP ? reinterpret_cast<UINT_PTR>(MakeMenu(item.items)) : item.id;
        AppendMenu(menu, item.flags, id, item.text);
    }
    return menu;
}

}  // namespace

HMENU LoadMenu(HINSTANCE module, LPCTSTR name) {
    const std::optional<MenuTemplate> menu = LoadMenuTemplate(module, name);
    return menu ? MakeMenu(menu->items) : nullptr;
}

// Tables are remembered by the address of their resource data, so loading a resource again gives
// the same handle as long as HoldAcceleratorTable accepts it.
HACCEL LoadAccelerators(HINSTANCE module, LPCTSTR name) {
    const std::span<const std::byte> data = FindResourceData(module, name, RT_ACCELERATOR);
    if (data.empty()) {
        return nullptr;
    }
    static std::map<const std::byte*, HACCEL> loaded;
    // A reference into the map, null at first, so that a table made below is remembered too.
    HACCEL& table = loaded[data.data()];
    if (!HoldAcceleratorTable(table)) {
        table = CreateAcceleratorTable(reinterpret_cast<const ACCEL*>(data.data()),
                                       static_cast<int>(data.size() / sizeof(ACCEL)));
    }
    return table;
}
