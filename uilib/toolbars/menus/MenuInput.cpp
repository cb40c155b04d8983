// The user's input while a menu is open: the menu never has the keyboard itself, and hears here of clicks elsewhere.

#include "uilib/toolbars/menus/MenuInput.h"

#include "platform/app/core/KeyOrder.h"
#include "platform/app/frames/View.h"
#include "platform/windows/input/DoubleClick.h"
#include "platform/windows/input/HeldKeys.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/toolbars/menus/DropDownList.h"

namespace {

CPoint OnScreen(const MSG& message) {
    CPoint point(message.lParam);
    ::ClientToScreen(message.hwnd, &point);
    return point;
}

bool HasFocusInside(const CWnd& window) {
    return ::GetFocus() == window.m_hWnd || ::IsChild(window.m_hWnd, ::GetFocus());
}

/// The window is the owner, or belongs to it, as the list of a combo box does to the popup that has the box.
bool IsOwnedBy(HWND window, HWND owner) {
    window = ::GetAncestor(window, GA_ROOT);
    while (window && window != owner) {
        window = ::GetWindow(window, GW_OWNER);
    }
    return window != nullptr;
}

/// The menu of the active chain whose mini toolbar lies under the point.
CZavuPopupMenu* MenuWithFloatyAt(CPoint screen) {
    CZavuPopupMenu* const menu = CZavuPopupMenu::FindMenuWithFloaty();
    CRect floaty;
    return menu && ::GetWindowRect(menu->hWndFloaty, &floaty) && floaty.PtInRect(screen) ? menu : nullptr;
}

/// A toolbar has had the keyboard only for its menu.
void CloseAndGiveKeyboardBack(CZavuPopupMenu& popup) {
    popup.SendMessage(WM_CLOSE);
    if (auto* const bar = dynamic_cast<CZavuToolBar*>(CWnd::GetFocus())) {
        bar->Deactivate();
    }
}

/// A click on a shadow closes its menu, and is for nobody else.
BOOL ClickInside(CZavuPopupMenu& popup, int hit) {
    const bool isOnShadow = hit == CZavuPopupMenu::hitRightShadow || hit == CZavuPopupMenu::hitBottomShadow;
    if (isOnShadow) {
        CloseAndGiveKeyboardBack(popup);
    }
    return isOnShadow;
}

BOOL ClickOutside(CZavuPopupMenu& popup, CPoint screen, UINT message) {
    if (CZavuPopupMenu* const menu = MenuWithFloatyAt(screen)) {
        const HWND floaty = std::exchange(menu->hWndFloaty, nullptr);
        menu->SendMessage(WM_CLOSE);
        CZavuPopupMenu::ActivatePopupMenu(nullptr, dynamic_cast<CZavuPopupMenu*>(CWnd::FromHandlePermanent(floaty)));
        return FALSE;
    }

    CRect opener;
    CWnd* const holder = popup.GetParentButtonRect(&opener);
    auto* items = dynamic_cast<CZavuPopupMenuBar*>(holder);
    items = items && items->IsRibbonPanelKeyboardMode() ? nullptr : items;
    if (holder) {
        holder->ClientToScreen(&opener);
    }
    if (holder && opener.PtInRect(screen)) {
        // A document's icon in the menu bar closes it.
        if (message == WM_LBUTTONDBLCLK) {
            return FALSE;
        }
        if (!items && !popup.IsInCommand()) {
            CloseAndGiveKeyboardBack(popup);
            return TRUE;
        }
        return !popup.pParentRibbonElement || (windows::PressOf(message) != WM_RBUTTONDOWN && message != WM_RBUTTONUP);
    }
    if (items) {
        const CZavuWeakPtr<CZavuPopupMenu> parent = items->GetPopup();
        items->CloseDelayedSubMenu();
        // The click may be meant for any of the menus that this one was opened from.
        for (CZavuPopupMenu* menu = parent; menu; menu = menu->GetParentPopupMenu()) {
            if (const int hit = menu->HitTestScreenPoint(screen); hit != CZavuPopupMenu::hitOutside) {
                return ClickInside(*menu, hit);
            }
        }
    }

    CZavuPopupMenu* const active = CZavuPopupMenu::GetActiveMenu();
    if (!active || active->IsInCommand()) {
        return FALSE;
    }
    const bool isStandalone = active->IsStandaloneMenu();
    CloseAndGiveKeyboardBack(*active);
    return !isStandalone && dynamic_cast<CView*>(CWnd::FromHandlePermanent(::WindowFromPoint(screen)));
}

BOOL TakeSystemKey(CZavuPopupMenu& popup, WPARAM key) {
    // With Shift, F10 is another name of the Menu key.
    if (key != VK_MENU && (key != VK_F10 || ::GetKeyState(VK_SHIFT) < 0)) {
        return CZavuPopupMenus::ProcessKey(static_cast<UINT>(key));
    }
    popup.SendMessage(WM_CLOSE);
    return TRUE;
}

BOOL TakeInput(const MSG& message) {
    CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
    if (!popup || !message.hwnd) {
        return FALSE;
    }
    // The sheet for customizing and its dialogs are used beside an open menu.
    if (CZavuPopupMenus::IsCustomizing() && !IsOwnedBy(*popup, ::GetAncestor(message.hwnd, GA_ROOT))) {
        return FALSE;
    }
    switch (windows::PressOf(message.message)) {
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
        case WM_RBUTTONUP:
        case WM_MBUTTONDOWN:
        case WM_MBUTTONUP:
            return CZavuPopupMenus::ProcessClick(OnScreen(message), message.message) || !::IsWindow(message.hwnd);
        case WM_NCLBUTTONDOWN:
        case WM_NCLBUTTONUP:
        case WM_NCRBUTTONDOWN:
        case WM_NCRBUTTONUP:
        case WM_NCMBUTTONDOWN:
        case WM_NCMBUTTONUP:
            return CZavuPopupMenus::ProcessClick(CPoint(message.lParam), message.message);
        case WM_MOUSEMOVE:
            return CZavuPopupMenus::ProcessMouseMove(OnScreen(message));
        case WM_MOUSEWHEEL:
            return CZavuPopupMenus::ProcessMouseWheel(message.wParam, message.lParam);
        case WM_KEYDOWN:
            return CZavuPopupMenus::ProcessKey(static_cast<UINT>(message.wParam), message.lParam);
        case WM_CHAR:
            // An input method has kept the keys to itself. Nobody types behind a menu.
            return CZavuPopupMenus::ProcessKey(VK_PROCESSKEY);
        case WM_CONTEXTMENU:
            return CZavuPopupMenus::ProcessKey(VK_APPS);
        case WM_SYSKEYDOWN:
            return TakeSystemKey(*popup, message.wParam);
        case WM_SYSKEYUP:
            return TRUE;
        default:
            return FALSE;
    }
}

}  // namespace

void WatchInputForMenus(bool on) {
    SetMenuInput(on ? TakeInput : nullptr);
}

void CloseMenusOver(const CWnd& window, CPoint screen) {
    const HWND root = ::GetAncestor(window, GA_ROOT);
    CZavuPopupMenu* menu = CZavuPopupMenu::GetActiveMenu();
    while (menu && menu->m_hWnd != root && menu->HitTestScreenPoint(screen) == CZavuPopupMenu::hitOutside) {
        menu = menu->GetParentPopupMenu();
    }
    if (menu && menu->m_hWnd != root) {
        menu->SendMessage(WM_CLOSE);
    }
}

BOOL CZavuPopupMenus::ProcessKey(UINT key, LPARAM details) {
    CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
    // A control in a popup reads the keys itself.
    if (!popup || !popup->IsWindowVisible() || ::IsChild(*popup, ::GetFocus())) {
        return FALSE;
    }
    if (popup->IsRibbonMiniToolbar()) {
        if (!HasFocusInside(*popup)) {
            popup->SendMessage(WM_CLOSE);
        }
        return FALSE;
    }
    // A list under an edit box shares the keys with it.
    auto* const list = dynamic_cast<CZavuDropDownList*>(popup);
    if (list && list->HasEditFocus()) {
        const bool isTyped = key == VK_RETURN && list->GetCurSel() < 0;
        if (isTyped) {
            list->SendMessage(WM_CLOSE);  // the text is meant as it stands, and Enter for the dialog
        }
        if (isTyped || !CZavuDropDownList::IsListKey(key)) {
            return FALSE;
        }
    }
    if (!windows::IsSpent(key, HIWORD(details))) {
        popup->SendMessage(WM_KEYDOWN, key, details);
    }
    return TRUE;
}

BOOL CZavuPopupMenus::ProcessClick(CPoint screen, UINT message) {
    CZavuPopupMenu* const popup = IsCustomizing() ? nullptr : CZavuPopupMenu::GetActiveMenu();
    // The press on an edit's own button has opened the menu; its release closes nothing.
    if (!popup || message == WM_NCLBUTTONUP) {
        return FALSE;
    }
    if (const int hit = popup->HitTestScreenPoint(screen); hit != CZavuPopupMenu::hitOutside) {
        return ClickInside(*popup, hit);
    }
    const HWND clicked = ::WindowFromPoint(screen);
    const bool isForControl = ::IsChild(*popup, ::GetCapture()) || (clicked != *popup && IsOwnedBy(clicked, *popup));
    return !isForControl && ClickOutside(*popup, screen, message);
}

BOOL CZavuPopupMenus::ProcessMouseMove(CPoint screen) {
    CZavuPopupMenu* const popup = IsCustomizing() ? nullptr : CZavuPopupMenu::GetActiveMenu();
    if (!popup || MenuWithFloatyAt(screen)) {
        return FALSE;
    }
    const HWND target = ::GetCapture() ? ::GetCapture() : ::WindowFromPoint(screen);
    CRect place;
    popup->GetWindowRect(&place);
    return !place.PtInRect(screen) && !IsOwnedBy(target, *popup) && !popup->GetMenuBar()->FindParentBarAtPoint(screen);
}

BOOL CZavuPopupMenus::ProcessMouseWheel(WPARAM wParam, LPARAM lParam) {
    CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
    if (!popup) {
        return FALSE;
    }
    if (popup->bScrolling) {
        popup->SendMessage(WM_MOUSEWHEEL, wParam, lParam);
        return TRUE;
    }
    if (popup->IsRibbonMiniToolbar() && !HasFocusInside(*popup)) {
        popup->SendMessage(WM_CLOSE);
        return TRUE;
    }
    return !IsOwnedBy(::WindowFromPoint(CPoint(lParam)), *popup);
}
