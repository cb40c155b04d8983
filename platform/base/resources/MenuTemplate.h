#pragma once

#include <optional>
#include <vector>

#include "platform/base/text/String.h"

/// One item of a menu in a resource. `flags` has the MF_ bits of type and state together, as AppendMenu takes them;
/// with MF_POPUP, `items` are the submenu's.
struct MenuItemTemplate {
    UINT flags = 0;
    UINT id = 0;
    CString text;
    std::vector<MenuItemTemplate> items;
};

struct MenuTemplate {
    std::vector<MenuItemTemplate> items;
};

/// None if the module has no such menu.
std::optional<MenuTemplate> LoadMenuTemplate(HMODULE module, LPCWSTR name);

template <class Stream>
void VisitFields(Stream& stream, MenuItemTemplate& item) {
    stream(item.flags, item.id, item.text, item.items);
}

template <class Stream>
void VisitFields(Stream& stream, MenuTemplate& menu) {
    stream(menu.items);
}
