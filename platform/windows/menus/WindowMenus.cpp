// The menus that belong to a window.

#include <unordered_map>

#include "platform/windows/menus/MenuData.h"
#include "platform/windows/queue/Messages.h"
#include "platform/windows/tree/Window.h"
#include "platform/windows/tree/WindowData.h"

namespace {

// System menus by window, made when GetSystemMenu first needs one. An entry holds null after a
// revert and stays until DestroyMenusOf takes it out.
std::unordered_map<HWND, HMENU>& SystemMenus() {
    static std::unordered_map<HWND, HMENU> menus;
    return menus;
}

// The commands serve as the items' ids, by which UpdateSystemMenu finds them again to grey or
// enable them.
HMENU CreateSystemMenu(bool isDocument) {
    const HMENU menu = CreatePopupMenu();
    AppendMenu(menu, MF_STRING, SC_RESTORE, u"&Restore");
    AppendMenu(menu, MF_STRING, SC_MOVE, u"&Move");
    AppendMenu(menu, MF_STRING, SC_SIZE, u"&Size");
    AppendMenu(menu, MF_STRING, SC_MINIMIZE, u"Mi&nimize");
    AppendMenu(menu, MF_STRING, SC_MAXIMIZE, u"Ma&ximize");
    AppendMenu(menu, MF_SEPARATOR, 0, nullptr);
    AppendMenu(menu, MF_STRING, SC_CLOSE, isDocument ? u"&Close\tCtrl+F4" : u"&Close\tAlt+F4");
    if (isDocument) {
        AppendMenu(menu, MF_SEPARATOR, 0, nullptr);
        AppendMenu(menu, MF_STRING, SC_NEXTWINDOW, u"Nex&t\tCtrl+F6");
    }
    return menu;
}

}  // namespace

namespace windows {

void UpdateSystemMenu(HWND handle, HMENU menu) {
    const Window* window = Find(handle);
    if (!window) {
        return;
    }
    const bool minimized = (window->style & WS_MINIMIZE) != 0;
    const bool maximized = (window->style & WS_MAXIMIZE) != 0;
    const bool sizeable = (window->style & WS_THICKFRAME) != 0;
    const auto allow = [menu](UINT command, bool allowed) {
        EnableMenuItem(menu, command, allowed ? MF_ENABLED : MF_GRAYED);
    };
    // A maximized window with a sizing frame and both boxes, for example, gets Restore and
    // Minimize enabled, and Move, Size and Maximize greyed.
    allow(SC_RESTORE, minimized || maximized);
    allow(SC_MOVE, !minimized && !maximized);
    allow(SC_SIZE, sizeable && !minimized && !maximized);
    allow(SC_MINIMIZE, (window->style & WS_MINIMIZEBOX) && !minimized);
    allow(SC_MAXIMIZE, (window->style & WS_MAXIMIZEBOX) && !maximized);
}

void DestroyMenusOf(HWND window) {
    if (const auto found = SystemMenus().find(window); found != SystemMenus().end()) {
        DestroyMenu(found->second);
        SystemMenus().erase(found);
    }
    // GetMenu looks the window up, so this has to run while the window can still be found. For a
    // child it gives null, which keeps the child's id from being taken for a menu.
    DestroyMenu(GetMenu(window));
}

}  // namespace windows

HMENU GetMenu(HWND handle) {
    const windows::Window* window = windows::Find(handle);
    return window && !window->IsChild() ? reinterpret_cast<HMENU>(window->idOrMenu) : nullptr;
}

BOOL SetMenu(HWND handle, HMENU menu) {
    windows::Window* window = windows::Find(handle);
    // A child keeps its id in the same field, so it can't have a menu. Null is allowed and takes
    // the menu off; the previous menu isn't destroyed here.
    if (!window || window->IsChild() || (menu && !IsMenu(menu))) {
        return FALSE;
    }
    window->idOrMenu = reinterpret_cast<LONG_PTR>(menu);
    return TRUE;
}

HMENU GetSystemMenu(HWND handle, BOOL revert) {
    const windows::Window* window = windows::Find(handle);
    if (!window || !(window->style & WS_SYSMENU)) {
        return nullptr;
    }
    HMENU& menu = SystemMenus()[handle];
    if (revert) {
        DestroyMenu(menu);
        menu = nullptr;
        return nullptr;
    }
    // Covers a new entry, which starts as null, as well as a menu that was destroyed through its
    // handle in the meantime.
    if (!IsMenu(menu)) {
        menu = CreateSystemMenu((window->exStyle & WS_EX_MDICHILD) != 0);
    }
    windows::UpdateSystemMenu(handle, menu);
    return menu;
}
