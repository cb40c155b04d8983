#pragma once

#include <map>
#include <memory>

#include "platform/base/files/MemoryFile.h"

class CZavuToolBar;

/// Keeps the buttons of bars under the menu that they were made from, so that what the user has changed outlasts a
/// change of menu. The sets lie in memory, so no full disk can lose them.
class CZavuMenuHash {
public:
    virtual ~CZavuMenuHash() = default;

    /// FALSE leaves the set that was stored before: the bar is empty, or the menu is none.
    BOOL SaveMenuBar(HMENU menu, CZavuToolBar* bar);
    /// FALSE leaves the bar as it was.
    BOOL LoadMenuBar(HMENU menu, CZavuToolBar* bar);
    /// FALSE: nothing was stored.
    BOOL RemoveMenu(HMENU menu) { return sets.erase(menu) != 0; }

    /// A set is being written or read: buttons then keep more of themselves than they do elsewhere.
    BOOL bActive = FALSE;

private:
    void DropDestroyedMenus();

    std::map<HMENU, std::unique_ptr<CMemFile>> sets;
};

inline CZavuMenuHash menuHash;
