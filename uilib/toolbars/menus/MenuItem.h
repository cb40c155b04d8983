#pragma once

#include "platform/base/text/String.h"

/// What an item of a menu handle says, in the terms of buttons.
struct CZavuMenuItem {
    CZavuMenuItem(HMENU menu, int position);

    /// Gives the item that was appended last the program's value.
    static bool SetDataOfLast(HMENU menu, DWORD_PTR data);

    UINT command = 0;  ///< 0 for a separator, `kSubMenuId` for a sub-menu
    CString text;      ///< without the number of a tear-off menu
    HMENU subMenu = nullptr;
    UINT tearOffId = 0;
    UINT style = 0;  ///< disabled, checked, dragged, and a new column
    bool isRadio = false;
    DWORD_PTR data = 0;
};
