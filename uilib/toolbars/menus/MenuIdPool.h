#pragma once

#include <vector>

#include "platform/base/text/String.h"

/// Hands out the numbers under which menus become floating bars. A menu carries its number in front of its item's text.
///
/// A program that wants such menus makes one pool before it loads them, and marks them with MF_MENUBARBREAK.
class CZavuMenuIdPool {
public:
    /// Both ends belong to the range; with 0 for either there is nothing to hand out.
    CZavuMenuIdPool(UINT firstId, UINT lastId);
    ~CZavuMenuIdPool();
    CZavuMenuIdPool(const CZavuMenuIdPool&) = delete;
    CZavuMenuIdPool& operator=(const CZavuMenuIdPool&) = delete;

    /// The lowest free number, which is used from now on; 0 when none is left.
    UINT AllocateId();
    /// One holder more, or less. Numbers outside the range are ignored.
    void UpdateIdUsage(UINT id, BOOL add);

    /// Takes the number off the text. 0, and the text unchanged, when it has none.
    UINT ParseMenuItemText(CString& text) const;
    void BuildMenuItemText(UINT id, CString& text) const;

    /// Frees the numbers in the menu and its sub-menus; null: all.
    void ResetFromMenu(HMENU menu);
    /// Gives a number to each marked sub-menu that has none, for as long as there are any.
    void AssignIdsToMenu(HMENU menu) { Assign(menu); }

private:
    int* HoldersOf(UINT id);
    bool Assign(HMENU menu);

    UINT m_nFirstId;
    std::vector<int> m_holders;
};

/// Null while the program has none.
inline CZavuMenuIdPool* g_pMenuIdPool = nullptr;

/// Takes the number of a tear-off menu off its text. 0 when it has none, or there is no pool.
inline UINT TakeTearOffId(CString& text) {
    return g_pMenuIdPool ? g_pMenuIdPool->ParseMenuItemText(text) : 0;
}

/// The other way round.
inline CString WithTearOffId(UINT id, CString text) {
    if (g_pMenuIdPool && id != 0) {
        g_pMenuIdPool->BuildMenuItemText(id, text);
    }
    return text;
}
