/*
 * Ties menu handles to `CMenu` objects through one map for the whole program. `Attach` enters an
 * object as the permanent one for its handle and `Detach` takes it out again, so `FromHandle` can
 * answer with the entered owner and makes a temporary object otherwise. Loading and creating menus
 * also end in `Attach`.
 */
#include "platform/app/core/Menu.h"

#include "platform/app/core/ObjectMap.h"
#include "platform/app/core/Wnd.h"
#include "platform/base/resources/Resource.h"

IMPLEMENT_DYNAMIC(CMenu, CObject)

namespace {

// The map is never deleted, so a global `CMenu` that is destroyed at program exit can still take
// itself out of it.
ObjectMap<CMenu, HMENU>& Menus() {
    static auto* const menus = new ObjectMap<CMenu, HMENU>;
    return *menus;
}

}  // namespace

CMenu* CMenu::FromHandle(HMENU handle) {
    return Menus().Find(handle, [](HMENU wanted) {
        auto menu = std::make_unique<CMenu>();
        menu->m_hMenu = wanted;
        return menu;
    });
}

void CMenu::DeleteTempMap() {
    // The handle is cleared first because the destructor would otherwise destroy a menu that the
    // temporary object doesn't own.
    Menus().DeleteTemporary([](CMenu& menu) { menu.m_hMenu = nullptr; }, ::IsMenu);
}

BOOL CMenu::Attach(HMENU handle) {
    if (!handle) {
        return FALSE;
    }
    DestroyMenu();
    m_hMenu = handle;
    Menus().SetPermanent(handle, this);
    return TRUE;
}

HMENU CMenu::Detach() {
    const HMENU handle = m_hMenu;
    // A temporary object isn't entered as permanent, so detaching it must leave the owner's entry
    // alone.
    if (handle && Menus().FindPermanent(handle) == this) {
        Menus().RemovePermanent(handle);
    }
    m_hMenu = nullptr;
    return handle;
}

BOOL CMenu::LoadMenu(LPCTSTR name) {
    return Attach(::LoadMenu(AfxFindResourceHandle(name, RT_MENU), name));
}

int CMenu::GetMenuString(UINT item, CString& text, UINT flags) const {
    const int length = ::GetMenuString(m_hMenu, item, nullptr, 0, flags);
    ::GetMenuString(m_hMenu, item, text.GetBuffer(length), length + 1, flags);
    text.ReleaseBuffer();
    return text.GetLength();
}

BOOL CMenu::TrackPopupMenu(UINT flags, int x, int y, CWnd* owner, const RECT* ignored) {
    return ::TrackPopupMenu(m_hMenu, flags, x, y, 0, owner ? owner->m_hWnd : nullptr, ignored);
}

BOOL CMenu::TrackPopupMenuEx(UINT flags, int x, int y, CWnd* owner, TPMPARAMS* parameters) {
    return ::TrackPopupMenuEx(m_hMenu, flags, x, y, owner ? owner->m_hWnd : nullptr, parameters);
}
