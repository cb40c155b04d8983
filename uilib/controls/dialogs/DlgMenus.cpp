// Input that a dialog sees before its controls do: for open popup menus, its system menu, and the backstage.

#include <algorithm>

#include "platform/windows/queue/Hook.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/WindowClass.h"
#include "uilib/controls/dialogs/DlgImpl.h"

namespace {

CPoint PointOf(const MSG& message) {
    return {static_cast<short>(LOWORD(message.lParam)), static_cast<short>(HIWORD(message.lParam))};
}

/// A dialog inside a popup must not close that popup with its own input.
CWnd* OpenMenuOver(const CWnd& owner) {
    CWnd* const menu = CZavuPopupMenus::GetActiveMenu();
    return menu && menu->m_hWnd != ::GetParent(owner) ? menu : nullptr;
}

}  // namespace

void CZavuDlgImpl::SetActiveMenu(CWnd* menu) {
    m_pHookOwner = menu ? this : nullptr;
    if (menu && !m_hMouseHook) {
        m_hMouseHook = ::SetWindowsHookEx(WH_MOUSE, &PopupMenuMouseHook, nullptr, 0);
    } else if (!menu && m_hMouseHook) {
        ::UnhookWindowsHookEx(std::exchange(m_hMouseHook, nullptr));
    }
}

void CZavuDlgImpl::DropHook() {
    if (m_pHookOwner == this) {
        SetActiveMenu(nullptr);
    }
}

LRESULT CZavuDlgImpl::PopupMenuMouseHook(int code, WPARAM message, LPARAM data) {
    constexpr WPARAM kPresses[] = {WM_LBUTTONDOWN,   WM_RBUTTONDOWN,   WM_MBUTTONDOWN,
                                   WM_NCLBUTTONDOWN, WM_NCRBUTTONDOWN, WM_NCMBUTTONDOWN};
    // Closing the menu removes the hook.
    const LRESULT result = ::CallNextHookEx(m_hMouseHook, code, message, data);
    if (m_pHookOwner && std::ranges::count(kPresses, message) > 0) {
        const CPoint screen = reinterpret_cast<const MOUSEHOOKSTRUCT*>(data)->pt;
        CRect window;
        m_pHookOwner->m_owner.GetWindowRect(&window);
        if (!window.PtInRect(screen)) {
            m_pHookOwner->ProcessPopupMenuClick(screen);
        }
    }
    return result;
}

BOOL CZavuDlgImpl::ProcessPopupMenuClick(CPoint screen) {
    return CZavuPopupMenus::ProcessClick(m_owner, screen);
}

BOOL CZavuDlgImpl::ProcessPopupMenuMouseMove(CPoint screen) {
    // The mouse is on the page now, so nothing in the backstage itself is under it.
    if (CWnd* const parent = m_bBackstageMode ? m_owner.GetParent() : nullptr) {
        parent->SendMessage(WM_MOUSEMOVE, 0, MAKELPARAM(0xFFFF, 0xFFFF));
    }
    return CZavuPopupMenus::ProcessMouseMove(screen);
}

BOOL CZavuDlgImpl::PreTranslateMessage(MSG* message) {
    if (message->message == WM_MOUSEMOVE) {
        CPoint screen = PointOf(*message);
        ::ClientToScreen(message->hwnd, &screen);
        return ProcessPopupMenuMouseMove(screen);
    }
    const bool isOwnKey = message->message == WM_KEYDOWN && !OpenMenuOver(m_owner);
    if (isOwnKey) {
        return m_bBackstageMode && OnBackstageKey(message->wParam);
    }
    if (CZavuPopupMenus::FilterMessage(m_owner, *message)) {
        return TRUE;
    }
    return message->message == WM_NCRBUTTONUP && message->hwnd == m_owner.m_hWnd && TrackSystemMenu(PointOf(*message));
}

bool CZavuDlgImpl::TrackSystemMenu(CPoint screen) {
    const LRESULT hit = m_frame.OnNcHitTest(screen);
    const HMENU menu = hit == HTCAPTION || hit == HTSYSMENU ? ::GetSystemMenu(m_owner, FALSE) : nullptr;
    if (!menu) {
        return false;
    }
    const HWND owner = m_owner;
    if (const int command = ::TrackPopupMenuEx(menu, TPM_RETURNCMD, screen.x, screen.y, owner, nullptr)) {
        ::SendMessage(owner, WM_SYSCOMMAND, static_cast<WPARAM>(command), 0);
    }
    // Also without a choice: the system would show the menu once more.
    return true;
}

bool CZavuDlgImpl::OnBackstageKey(WPARAM key) {
    if (key != VK_ESCAPE && (key != VK_HOME || WindowClassOf(::GetFocus()) == u"Edit")) {
        return false;
    }
    CWnd* host = m_owner.GetParent();
    while (host && !dynamic_cast<CZavuBackstageHost*>(host)) {
        host = host->GetParent();
    }
    if (host && key == VK_ESCAPE) {
        host->SendMessage(WM_CLOSE);
    } else if (host) {
        host->SetFocus();
    }
    return true;
}

BOOL CZavuDlgImpl::OnCommand(WPARAM wParam, LPARAM lParam) {
    // Controls have notifications with the same code.
    constexpr WORD kFromAccelerator = 1;
    if (HIWORD(wParam) != kFromAccelerator || lParam != 0) {
        return FALSE;
    }
    CZavuPopupMenus::AddCommandUsage(LOWORD(wParam));
    CWnd* const menu = OpenMenuOver(m_owner);
    if (menu) {
        menu->SendMessage(WM_KEYDOWN, VK_ESCAPE);
    }
    return menu != nullptr;
}
