// How the user's input reaches the open menu, which never has the keyboard itself.

#include "uilib/controls/PopupMenus.h"

#include "platform/windows/queue/Hook.h"
#include "uilib/docking/Places.h"
#include "uilib/toolbars/MenuSite.h"
#include "uilib/toolbars/menus/ContextMenuManager.h"
#include "uilib/toolbars/menus/DropDownList.h"
#include "uilib/toolbars/menus/MenuInput.h"

namespace {

HHOOK inputHook = nullptr;

CPoint OnScreen(const MSG& message) {
    CPoint point(message.lParam);
    ::ClientToScreen(message.hwnd, &point);
    return point;
}

/// A click on a shadow closes its menu, and is for nobody else.
bool ClosesByShadow(CZavuPopupMenu& popup, int hit, CWnd& host) {
    if (hit != CZavuPopupMenu::hitRightShadow && hit != CZavuPopupMenu::hitBottomShadow) {
        return false;
    }
    popup.SendMessage(WM_CLOSE);
    if (dynamic_cast<CZavuToolBar*>(CWnd::GetFocus())) {
        host.SetFocus();
    }
    return true;
}

BOOL ProcessKey(CWnd& host, CZavuPopupMenu& popup, WPARAM key) {
    // A dialog in a popup, and a control there, read the keys themselves.
    if (!popup.IsWindowVisible() || ::GetParent(host) == popup.m_hWnd || ::IsChild(popup, ::GetFocus())) {
        return FALSE;
    }
    const auto* const list = dynamic_cast<CZavuDropDownList*>(&popup);
    if (list && list->HasEditFocus() && !CZavuDropDownList::IsListKey(static_cast<UINT>(key))) {
        return FALSE;
    }
    popup.SendMessage(WM_KEYDOWN, key);
    return TRUE;
}

/// The window, or one above it, passes input on to menus when it is asked to translate a message.
bool IsHosted(HWND window) {
    for (; window; window = ::GetParent(window)) {
        CWnd* const object = CWnd::FromHandlePermanent(window);
        if (dynamic_cast<CZavuMenuSite*>(object) || dynamic_cast<CZavuPopupMenuHost*>(object)) {
            return true;
        }
    }
    return false;
}

LRESULT OnMessageTaken(int code, WPARAM wParam, LPARAM lParam) {
    MSG& message = *reinterpret_cast<MSG*>(lParam);
    const CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
    // Who holds the mouse runs a loop of his own.
    if (popup && message.hwnd && !::GetCapture() && !IsHosted(message.hwnd)) {
        CWnd* const host = popup->GetParent() ? popup->GetParent() : CWnd::FromHandle(message.hwnd);
        if (CZavuPopupMenus::FilterMessage(*host, message)) {
            message.message = WM_NULL;
        }
    }
    return ::CallNextHookEx(inputHook, code, wParam, lParam);
}

}  // namespace

void WatchInputForMenus(bool on) {
    if (on && !inputHook) {
        inputHook = ::SetWindowsHookEx(WH_GETMESSAGE, OnMessageTaken, nullptr, 0);
    } else if (!on && inputHook) {
        ::UnhookWindowsHookEx(std::exchange(inputHook, nullptr));
    }
}

CWnd* CZavuPopupMenus::GetActiveMenu() {
    return CZavuPopupMenu::GetActiveMenu();
}

void CZavuPopupMenus::CloseActiveMenu() {
    if (const CWnd* const menu = GetActiveMenu()) {
        menu->SendMessage(WM_CLOSE);
    }
}

bool CZavuPopupMenus::IsCustomizing() {
    return CZavuToolBar::bCustomizeMode;
}

void CZavuPopupMenus::UpdateShadows(const RECT* rect) {
    CZavuPopupMenu::UpdateAllShadows(rect);
}

void CZavuPopupMenus::AddCommandUsage(UINT command) {
    CZavuToolBar::AddCommandUsage(command);
}

bool CZavuPopupMenus::HasContextMenuManager() {
    return contextMenuManager != nullptr;
}

UINT CZavuPopupMenus::TrackMenu(HMENU menu, int x, int y, CWnd* owner, bool rightAligned) {
    if (contextMenuManager) {
        // Over a mirrored window its menus end there anyway.
        return contextMenuManager->TrackPopupMenu(menu, x, y, owner, rightAligned && !docking::IsMirrored(owner));
    }
    const UINT flags = TPM_RETURNCMD | TPM_NONOTIFY | (rightAligned ? TPM_RIGHTALIGN : TPM_LEFTALIGN);
    return static_cast<UINT>(::TrackPopupMenuEx(menu, flags, x, y, owner->m_hWnd, nullptr));
}

CWnd* CZavuPopupMenus::OpenMenu(HMENU menu, int x, int y, CWnd* owner) {
    CloseActiveMenu();
    auto* const popup = new CZavuPopupMenu;
    return popup->Create(owner, x, y, menu, FALSE, TRUE) ? popup : nullptr;
}

BOOL CZavuPopupMenus::ProcessClick(CWnd& host, CPoint screen) {
    CZavuPopupMenu* const popup = IsCustomizing() ? nullptr : CZavuPopupMenu::GetActiveMenu();
    if (!popup) {
        return FALSE;
    }
    const int hit = popup->HitTestScreenPoint(screen);
    if (hit != CZavuPopupMenu::hitOutside) {
        return ClosesByShadow(*popup, hit, host);
    }
    // The list of a combo box in the popup is a window of its own.
    if (::IsChild(*popup, ::GetCapture()) || ::GetParent(::WindowFromPoint(screen)) == popup->m_hWnd) {
        return FALSE;
    }
    CRect opener;
    if (const CWnd* const holder = popup->GetParentButtonRect(&opener)) {
        holder->ClientToScreen(&opener);
        if (opener.PtInRect(screen)) {
            if (!dynamic_cast<const CZavuPopupMenuBar*>(holder) && !popup->IsInCommand()) {
                popup->SendMessage(WM_CLOSE);
            }
            return TRUE;
        }
    }
    for (CZavuPopupMenu* parent = popup->GetParentPopupMenu(); parent; parent = parent->GetParentPopupMenu()) {
        if (const int parentHit = parent->HitTestScreenPoint(screen); parentHit != CZavuPopupMenu::hitOutside) {
            parent->GetMenuBar()->CloseDelayedSubMenu();
            return ClosesByShadow(*parent, parentHit, host);
        }
    }
    if (!popup->IsInCommand()) {
        popup->SendMessage(WM_CLOSE);
        if (dynamic_cast<CZavuToolBar*>(CWnd::GetFocus())) {
            host.SetFocus();
        }
    }
    return FALSE;
}

BOOL CZavuPopupMenus::ProcessMouseMove(CPoint screen) {
    CZavuPopupMenu* const popup = IsCustomizing() ? nullptr : CZavuPopupMenu::GetActiveMenu();
    if (!popup || ::GetAncestor(::GetCapture(), GA_ROOT) == popup->m_hWnd) {
        return FALSE;
    }
    CRect place;
    popup->GetWindowRect(&place);
    return !place.PtInRect(screen) && !popup->GetMenuBar()->FindParentBarAtPoint(screen);
}

BOOL CZavuPopupMenus::FilterMessage(CWnd& host, const MSG& message) {
    CZavuPopupMenu* const popup = CZavuPopupMenu::GetActiveMenu();
    if (!popup) {
        return FALSE;
    }
    switch (message.message) {
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
        case WM_RBUTTONDOWN:
        case WM_RBUTTONUP:
        case WM_MBUTTONDOWN:
        case WM_MBUTTONUP:
            return ProcessClick(host, OnScreen(message)) || !::IsWindow(message.hwnd);
        case WM_NCLBUTTONDOWN:
        case WM_NCLBUTTONUP:
        case WM_NCRBUTTONDOWN:
        case WM_NCRBUTTONUP:
        case WM_NCMBUTTONDOWN:
        case WM_NCMBUTTONUP:
            // The release of the press on an edit's button, which has opened the menu, closes nothing.
            return message.message != WM_NCLBUTTONUP && ProcessClick(host, CPoint(message.lParam));
        case WM_MOUSEMOVE:
            return ProcessMouseMove(OnScreen(message));
        case WM_MOUSEWHEEL:
            if (popup->bScrolling) {
                popup->SendMessage(WM_MOUSEWHEEL, message.wParam, message.lParam);
            }
            return popup->bScrolling || !::IsChild(*popup, message.hwnd);
        case WM_KEYDOWN:
            return ProcessKey(host, *popup, message.wParam);
        case WM_SYSKEYDOWN:
            if (message.wParam == VK_MENU) {
                popup->SendMessage(WM_CLOSE);
            }
            return message.wParam == VK_MENU;
        case WM_SYSKEYUP:
            return TRUE;
        default:
            return FALSE;
    }
}
