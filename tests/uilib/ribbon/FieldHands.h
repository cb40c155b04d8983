#pragma once

#include "tests/hands/Wishes.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"

// How people get into a field of the ribbon before they type there.

/// In a popup, that has to be open.
inline void TabInto(user::Wish& wish, const CZavuRibbonEdit& field) {
    if (!field.pParentMenu) {
        if (::GetFocus() == *field.GetRibbonBar()) {
            wish.Keys({VK_ESCAPE});  // Alt would lead out
        }
        wish.Keys({wish.Pick({VK_MENU, VK_F10})});
        if (!field.bQuickAccessCopy) {
            wish.Keys({VK_DOWN});
        }
    }
    for (int steps = 0; ::GetFocus() != field.pWndEdit->m_hWnd && steps < 40; ++steps) {
        wish.Keys({VK_TAB});
    }
}

/// Looks what the menu of a right click has, and leaves it.
inline void LookIntoMenu(user::Wish& wish, const CZavuRibbonEdit& field) {
    const bool isByKeys = wish.Maybe(3);
    wish.Note(isByKeys ? "looks into its menu, by keys" : "looks into its menu, by mouse");
    if (isByKeys) {
        user::QueueKeys({VK_SHIFT, VK_F10});
    } else {
        user::QueueClick(*field.pWndEdit, user::MiddleOf(*field.pWndEdit), desktop::MouseButton::Right);
    }
    // There is none in a popup, and Escape would close that.
    if (!field.pParentMenu) {
        user::QueueKeys({VK_ESCAPE});
    }
    user::Pump();
}

/// By mouse or by keys. Some click into it again, or have a look at its menu.
inline void GoInto(user::Wish& wish, const CZavuRibbonEdit& field) {
    const HWND text = *field.pWndEdit;
    if (wish.Maybe(3)) {
        TabInto(wish, field);
    } else if (::GetFocus() != text) {
        wish.Click(text, user::MiddleOf(text), "the field");
    }
    if (wish.Maybe(4)) {
        LookIntoMenu(wish, field);
    }
    if (wish.Maybe(4)) {
        wish.Click(text, user::MiddleOf(text), "the field once more");
    }
    EXPECT_EQ(::GetFocus(), text);
}
