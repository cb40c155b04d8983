#pragma once

#include <vector>

#include "platform/base/objects/List.h"
#include "uilib/foundation/LifeToken.h"

class CZavuPopupMenu;

/// The program's context menus by name, so that the user can customize them. A program that wants that makes one.
class CZavuContextMenuRegistry {
public:
    CZavuContextMenuRegistry();
    virtual ~CZavuContextMenuRegistry();
    CZavuContextMenuRegistry(const CZavuContextMenuRegistry&) = delete;
    CZavuContextMenuRegistry& operator=(const CZavuContextMenuRegistry&) = delete;

    /// Loads a menu resource whose first popup is the context menu. FALSE: there is none.
    BOOL AddMenu(LPCTSTR name, UINT resource);
    void ListMenuNames(CStringList& names) const;
    /// The popup, which stays the registry's; null, and a resource of 0, for a name that is not known.
    HMENU FindMenuByName(LPCTSTR name, UINT* resource = nullptr) const;
    HMENU FindMenuById(UINT resource) const;
    /// Takes the command out of what the user has made of the menus.
    void RemoveCommand(UINT command);

private:
    struct Entry {
        CString name;
        UINT resource;
        HMENU menu;
    };

    std::vector<Entry> m_entries;
};

/// A program that makes one gets the library's popups wherever the library shows a context menu.
class CZavuContextMenuManager : public CZavuContextMenuRegistry {
public:
    CZavuContextMenuManager();
    ~CZavuContextMenuManager() override;

    /// Opens the menu, as the user has customized it, and returns at once. The menu stays the caller's, and must
    /// outlast the popup. Null: nothing opened.
    virtual CZavuPopupMenu* ShowPopupMenu(HMENU menu, int x, int y, CWnd* owner, BOOL ownMessage = FALSE,
                                          BOOL rightAlign = FALSE);
    /// Runs until the user is done, and answers the chosen command, 0 for none, without sending it.
    virtual UINT TrackPopupMenu(HMENU menu, int x, int y, CWnd* owner, BOOL rightAlign = FALSE);

    UINT m_nLastCommand = 0;       ///< set by the menu that is being tracked
    CZavuWeakPtr<CWnd> m_pFloaty;  ///< a mini toolbar that is shown with the next menu, and closes with it

private:
    CZavuPopupMenu* Open(HMENU menu, CPoint at, CWnd* owner, BOOL ownMessage, BOOL rightAlign, BOOL modal);
};

// Null while the program has none.
inline CZavuContextMenuRegistry* g_pContextMenuRegistry = nullptr;
inline CZavuContextMenuManager* contextMenuManager = nullptr;
