#include "uilib/toolbars/menus/ContextMenuManager.h"

#include <algorithm>

#include "platform/base/resources/Resource.h"
#include "platform/windows/input/DoubleClick.h"
#include "uilib/controls/PopupMenus.h"
#include "uilib/toolbars/menus/MenuHash.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

bool IsLeftPress(const MSG& message) {
    const UINT press = windows::PressOf(message.message);
    return press == WM_LBUTTONDOWN || press == WM_NCLBUTTONDOWN;
}

}  // namespace

// ---- the registry ----

CZavuContextMenuRegistry::CZavuContextMenuRegistry() {
    g_pContextMenuRegistry = this;
}

CZavuContextMenuRegistry::~CZavuContextMenuRegistry() {
    for (const Entry& entry : m_entries) {
        menuHash.RemoveMenu(entry.menu);
        ::DestroyMenu(entry.menu);
    }
    if (g_pContextMenuRegistry == this) {
        g_pContextMenuRegistry = nullptr;
    }
}

BOOL CZavuContextMenuRegistry::AddMenu(LPCTSTR name, UINT resource) {
    CMenu menus;
    const HMENU popup = menus.LoadMenu(resource) ? ::GetSubMenu(menus, 0) : nullptr;
    if (popup) {
        menus.RemoveMenu(0, MF_BYPOSITION);
        m_entries.push_back({name, resource, popup});
    }
    return popup != nullptr;
}

void CZavuContextMenuRegistry::ListMenuNames(CStringList& names) const {
    names.RemoveAll();
    for (const Entry& entry : m_entries) {
        names.AddTail(entry.name);
    }
}

HMENU CZavuContextMenuRegistry::FindMenuByName(LPCTSTR name, UINT* resource) const {
    const auto entry = std::ranges::find(m_entries, CString(name), &Entry::name);
    if (resource) {
        *resource = entry == m_entries.end() ? 0 : entry->resource;
    }
    return entry == m_entries.end() ? nullptr : entry->menu;
}

HMENU CZavuContextMenuRegistry::FindMenuById(UINT resource) const {
    const auto entry = std::ranges::find(m_entries, resource, &Entry::resource);
    return entry == m_entries.end() ? nullptr : entry->menu;
}

void CZavuContextMenuRegistry::RemoveCommand(UINT command) {
    for (const Entry& entry : m_entries) {
        if (CZavuToolBar items; menuHash.LoadMenuBar(entry.menu, &items)) {
            items.RemoveCommand(command);
            menuHash.SaveMenuBar(entry.menu, &items);
        }
    }
}

// ---- the manager ----

CZavuContextMenuManager::CZavuContextMenuManager() {
    contextMenuManager = this;
}

CZavuContextMenuManager::~CZavuContextMenuManager() {
    if (contextMenuManager == this) {
        contextMenuManager = nullptr;
    }
}

CZavuPopupMenu* CZavuContextMenuManager::Open(HMENU menu, CPoint at, CWnd* owner, BOOL ownMessage, BOOL rightAlign,
                                              BOOL modal) {
    const CWnd* const floaty = std::exchange(m_pFloaty, {});
    // The menu that is closed may be the owner itself.
    const CZavuWeakPtr<CWnd> ownerAlive(owner);
    if (CZavuPopupMenus::GetActiveMenu() != floaty) {
        CZavuPopupMenus::CloseActiveMenu();
    }
    auto* const popup = new CZavuPopupMenu;
    popup->bDestroyMenuOnExit = FALSE;
    popup->bRightAlign = rightAlign;
    popup->bModalTracking = modal;
    popup->hWndFloaty = floaty ? floaty->m_hWnd : nullptr;
    return popup->Create(ownerAlive, at.x, at.y, menu, FALSE, ownMessage) ? popup : nullptr;
}

CZavuPopupMenu* CZavuContextMenuManager::ShowPopupMenu(HMENU menu, int x, int y, CWnd* owner, BOOL ownMessage,
                                                       BOOL rightAlign) {
    return Open(menu, {x, y}, owner, ownMessage, rightAlign, FALSE);
}

UINT CZavuContextMenuManager::TrackPopupMenu(HMENU menu, int x, int y, CWnd* owner, BOOL rightAlign) {
    m_nLastCommand = 0;
    const CZavuWeakPtr<CZavuPopupMenu> popup(Open(menu, {x, y}, owner, FALSE, rightAlign, TRUE));
    const windows::LoopScope loop;
    for (MSG message; popup && !popup->bClosing;) {
        if (!::PeekMessage(&message, nullptr, 0, 0, PM_NOREMOVE)) {
            ::WaitMessage();
            continue;
        }
        // A press beside the menu ends it, and comes to what lies there only afterwards, as with the system's menus.
        if (IsLeftPress(message)) {
            if (CZavuPopupMenus::ProcessClick(message.pt, message.message)) {
                ::PeekMessage(&message, nullptr, message.message, message.message, PM_REMOVE);
                continue;
            }
            if (!popup || popup->bClosing) {
                break;
            }
        }
        if (!::GetMessage(&message, nullptr, 0, 0)) {
            ::PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        if (!CWnd::WalkPreTranslateTree(nullptr, &message)) {
            ::TranslateMessage(&message);
            ::DispatchMessage(&message);
        }
    }
    if (popup) {
        popup->DestroyWindow();
    }
    // A frame that was closed meanwhile took its manager with it.
    return contextMenuManager == this ? m_nLastCommand : 0;
}
