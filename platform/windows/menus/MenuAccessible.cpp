/*
 * Answers a screen reader's questions about an open menu from the menu's current items. Child
 * numbers start at 1, so child 1 is the item at position 0, and child 0 is the menu itself. Each
 * method that is given a child first looks up its item; where there is none, the answer is that of
 * the window as a whole, a plain popup role, or a result that says there is nothing.
 */
#include "platform/windows/menus/MenuAccessible.h"

#include "platform/base/text/Ampersands.h"
#include "platform/windows/input/VirtualKeys.h"
#include "platform/windows/queue/MessageLoop.h"
#include "platform/windows/queue/Messages.h"

namespace windows {

HRESULT MenuAccessible::get_accChildCount(LONG* count) {
    *count = GetMenuItemCount(menu_.Menu());
    return S_OK;
}

// The item's text is split at its tab. Of "Save\tCtrl+S" the name is "Save", and
// get_accKeyboardShortcut gives "Ctrl+S".
HRESULT MenuAccessible::get_accName(VARIANT child, BSTR* name) {
    const MenuItem* item = Item(child);
    if (!item) {
        return WindowAccessible::get_accName(child, name);
    }
    *name = SysAllocString(WithoutMnemonics(SplitText(item->text).label));
    return S_OK;
}

HRESULT MenuAccessible::get_accRole(VARIANT child, VARIANT* role) {
    const MenuItem* item = Item(child);
    *role = ChildNumber(!item                 ? ROLE_SYSTEM_MENUPOPUP
                        : item->IsSeparator() ? ROLE_SYSTEM_SEPARATOR
                                              : ROLE_SYSTEM_MENUITEM);
    return S_OK;
}

HRESULT MenuAccessible::get_accState(VARIANT child, VARIANT* state) {
    const MenuItem* item = Item(child);
    if (!item) {
        return WindowAccessible::get_accState(child, state);
    }
    LONG bits = item->IsDisabled() ? STATE_SYSTEM_UNAVAILABLE : 0;
    bits |= item->state & MFS_CHECKED ? STATE_SYSTEM_CHECKED : 0;
    bits |= item->subMenu ? STATE_SYSTEM_HASPOPUP : 0;
    // Selected() counts from 0 and children from 1: child 3 has the focus when position 2 is
    // selected.
    bits |= child.lVal - 1 == menu_.Selected() ? STATE_SYSTEM_FOCUSED | STATE_SYSTEM_HOTTRACKED : 0;
    *state = ChildNumber(bits);
    return S_OK;
}

HRESULT MenuAccessible::get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) {
    const MenuItem* item = Item(child);
    const CString text = item ? SplitText(item->text).shortcut : CString();
    *shortcut = SysAllocString(text);
    // S_FALSE tells the caller that there is no shortcut; the string has been set all the same.
    return text.IsEmpty() ? S_FALSE : S_OK;
}

// With nothing selected, -1 becomes 0, which stands for the menu itself.
HRESULT MenuAccessible::get_accFocus(VARIANT* child) {
    *child = ChildNumber(menu_.Selected() + 1);
    return S_OK;
}

HRESULT MenuAccessible::get_accDefaultAction(VARIANT child, BSTR* action) {
    const MenuItem* item = Item(child);
    if (!item || item->IsSeparator()) {
        return S_FALSE;
    }
    *action = SysAllocString(item->subMenu ? u"Open" : u"Execute");
    return S_OK;
}

HRESULT MenuAccessible::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) {
    if (!Item(child)) {
        return WindowAccessible::accLocation(left, top, width, height, child);
    }
    const RECT place = menu_.ItemRect(child.lVal - 1);
    *left = place.left;
    *top = place.top;
    *width = place.right - place.left;
    *height = place.bottom - place.top;
    return S_OK;
}

HRESULT MenuAccessible::accDoDefaultAction(VARIANT child) {
    if (!Item(child)) {
        return DISP_E_MEMBERNOTFOUND;
    }
    // The Return key is posted, so this call is over before anything happens. The menu's message
    // loop then treats it like a typed key, which opens the selected item's submenu or executes
    // the item.
    menu_.Select(child.lVal - 1);
    PostMessage(menu_.Handle(), WM_KEYDOWN, VK_RETURN, 0);
    return S_OK;
}

}  // namespace windows
