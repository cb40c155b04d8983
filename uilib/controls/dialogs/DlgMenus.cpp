// Input that a dialog sees before its controls do: for the backstage.

#include "uilib/controls/PopupMenus.h"
#include "uilib/controls/dialogs/DlgImpl.h"

namespace {

CPoint PointOf(const MSG& message) {
    return {static_cast<short>(LOWORD(message.lParam)), static_cast<short>(HIWORD(message.lParam))};
}

}  // namespace

BOOL CZavuDlgImpl::ProcessPopupMenuClick(CPoint screen) {
    return CZavuPopupMenus::ProcessClick(screen);
}

BOOL CZavuDlgImpl::ProcessPopupMenuMouseMove(CPoint screen) {
    // The mouse is on the page now, so nothing in the backstage itself is under it.
    if (CWnd* const parent = m_bBackstageMode ? m_owner.GetParent() : nullptr) {
        parent->SendMessage(WM_MOUSEMOVE, 0, MAKELPARAM(0xFFFF, 0xFFFF));
    }
    return CZavuPopupMenus::ProcessMouseMove(screen);
}

BOOL CZavuDlgImpl::PreTranslateMessage(MSG* message) {
    switch (message->message) {
        case WM_MOUSEMOVE: {
            CPoint screen = PointOf(*message);
            ::ClientToScreen(message->hwnd, &screen);
            return ProcessPopupMenuMouseMove(screen);
        }
        case WM_KEYDOWN:
            return m_bBackstageMode && OnBackstageKey(message->wParam);
        default:
            return FALSE;
    }
}

bool CZavuDlgImpl::OnBackstageKey(WPARAM key) {
    // Home leads to the start of a text that is being typed.
    const bool isInText = (::SendMessage(::GetFocus(), WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL) != 0;
    if (key != VK_ESCAPE && (key != VK_HOME || isInText)) {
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
    const CZavuWeakPtr<CWnd> menu = m_pActiveMenu;
    if (menu) {
        menu->SendMessage(WM_KEYDOWN, VK_ESCAPE);
    }
    return menu != nullptr;
}
