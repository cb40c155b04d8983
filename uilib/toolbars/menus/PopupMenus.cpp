#include "uilib/controls/PopupMenus.h"

// TODO(toolbars): the library's own popups. Until they are there, no menu is ever open and the system's are shown.

CWnd* CZavuPopupMenus::GetActiveMenu() {
    return nullptr;
}

void CZavuPopupMenus::CloseActiveMenu() {}

bool CZavuPopupMenus::IsCustomizing() {
    return false;
}

void CZavuPopupMenus::UpdateShadows(const RECT*) {}

void CZavuPopupMenus::AddCommandUsage(UINT) {}

UINT CZavuPopupMenus::TrackMenu(HMENU menu, int x, int y, CWnd* owner, bool rightAligned) {
    const UINT flags = TPM_RETURNCMD | TPM_NONOTIFY | (rightAligned ? TPM_RIGHTALIGN : TPM_LEFTALIGN);
    return static_cast<UINT>(::TrackPopupMenuEx(menu, flags, x, y, owner->m_hWnd, nullptr));
}

CWnd* CZavuPopupMenus::OpenMenu(HMENU menu, int x, int y, CWnd* owner) {
    ::TrackPopupMenuEx(menu, TPM_LEFTALIGN, x, y, owner->m_hWnd, nullptr);
    ::DestroyMenu(menu);
    return nullptr;
}

BOOL CZavuPopupMenus::ProcessClick(CWnd&, CPoint) {
    return FALSE;
}

BOOL CZavuPopupMenus::ProcessMouseMove(CPoint) {
    return FALSE;
}

BOOL CZavuPopupMenus::FilterMessage(CWnd&, const MSG&) {
    return FALSE;
}
