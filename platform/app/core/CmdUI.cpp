/*
 * Brings a menu item or control up to date by asking a target. DoUpdate sends this object through
 * OnCmdMsg, and the handler calls back Enable, SetCheck, SetRadio or SetText. These act on m_pMenu
 * at position m_nIndex or, without a menu, on m_pOther, so one of the two must be set beforehand.
 */
#include "platform/app/core/Wnd.h"

BOOL CCmdUI::DoUpdate(CCmdTarget* target, BOOL disableIfNoHandler) {
    constexpr UINT kSeparator = 0;
    if (m_nID == kSeparator || LOWORD(m_nID) == 0xFFFF) {
        return TRUE;
    }
    m_bEnableChanged = FALSE;
    const BOOL isUpdated = target->OnCmdMsg(m_nID, CN_UPDATE_COMMAND_UI, this, nullptr);
    // If nobody called Enable, the item is enabled just when a command handler exists. Passing
    // &handler makes OnCmdMsg look for it without running the command.
    if (disableIfNoHandler && !m_bEnableChanged) {
        AFX_CMDHANDLERINFO handler{};
        Enable(target->OnCmdMsg(m_nID, CN_COMMAND, nullptr, &handler));
    }
    return isUpdated;
}

void CCmdUI::Enable(BOOL on) {
    if (m_pMenu) {
        if (!m_pSubMenu) {
            m_pMenu->EnableMenuItem(m_nIndex, MF_BYPOSITION | (on ? MF_ENABLED : MF_DISABLED | MF_GRAYED));
        }
    } else {
        // A control that is switched off under the user's hands passes the keyboard on.
        if (!on && ::GetFocus() == m_pOther->m_hWnd) {
            m_pOther->GetParent()->SendMessage(WM_NEXTDLGCTL);
        }
        // Comes after the focus has moved on, because a disabled window that keeps the focus
        // leaves the keyboard dead.
        m_pOther->EnableWindow(on);
    }
    m_bEnableChanged = TRUE;
}

void CCmdUI::SetCheck(int check) {
    if (m_pMenu) {
        if (!m_pSubMenu) {
            // A menu item has two states, so 2 shows as checked; a control gets the 2 itself.
            m_pMenu->CheckMenuItem(m_nIndex, MF_BYPOSITION | (check ? MF_CHECKED : MF_UNCHECKED));
        }
        return;
    }
    constexpr UINT kSetButtonCheck = 0x00F1;
    m_pOther->SendMessage(kSetButtonCheck, static_cast<WPARAM>(check));
}

void CCmdUI::SetRadio(BOOL on) {
    SetCheck(on != FALSE);
    if (m_pMenu && !m_pSubMenu && on) {
        // The range is this single item, so it gets the bullet and its neighbours keep their
        // marks.
        m_pMenu->CheckMenuRadioItem(m_nIndex, m_nIndex, m_nIndex, MF_BYPOSITION);
    }
}

void CCmdUI::SetText(LPCTSTR text) {
    if (!m_pMenu) {
        m_pOther->SetWindowText(text);
        return;
    }
    if (!m_pSubMenu) {
        // ModifyMenu replaces the flags, so these are read first and handed back with the new
        // text.
        constexpr UINT kKept = MF_MENUBREAK | MF_MENUBARBREAK | MF_CHECKED | MF_DISABLED | MF_GRAYED;
        const UINT state = m_pMenu->GetMenuState(m_nIndex, MF_BYPOSITION) & kKept;
        m_pMenu->ModifyMenu(m_nIndex, MF_BYPOSITION | MF_STRING | state, m_nID, text);
    }
}
