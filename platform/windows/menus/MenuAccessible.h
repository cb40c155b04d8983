/*
 * Declares the accessible object of one menu window, which answers for the items itself and passes
 * some questions about the menu as a whole on to the base class.
 */
#pragma once

#include "platform/windows/accessibility/WindowAccessible.h"
#include "platform/windows/menus/MenuWindow.h"

namespace windows {

/// An open menu for screen readers; its items are plain children.
class MenuAccessible : public WindowAccessible {
public:
    explicit MenuAccessible(MenuWindow& menu) : WindowAccessible(menu.Handle()), menu_(menu) {}

    HRESULT get_accChildCount(LONG* count) override;
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;
    HRESULT get_accState(VARIANT child, VARIANT* state) override;
    HRESULT get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) override;
    HRESULT get_accFocus(VARIANT* child) override;
    HRESULT get_accDefaultAction(VARIANT child, BSTR* action) override;
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT child) override;
    HRESULT accDoDefaultAction(VARIANT child) override;

private:
    // Null for child 0, whose position would be -1. The methods tell the menu from its items by
    // this.
    const MenuItem* Item(const VARIANT& child) const { return menu_.Item(child.lVal - 1); }

    MenuWindow& menu_;
};

}  // namespace windows
