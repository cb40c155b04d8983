#pragma once

#include <utility>

#include "uilib/toolbars/commands/Accelerators.h"

/// A program that makes one lets the user change shortcuts: menus then show each command's key as it is now, and the
/// customization sheet has a page for the keyboard.
class CZavuKeyboardManager {
public:
    /// A key that another command has may be taken from it.
    static inline BOOL ReassignAllowed = TRUE;

    CZavuKeyboardManager();
    virtual ~CZavuKeyboardManager();
    CZavuKeyboardManager(const CZavuKeyboardManager&) = delete;
    CZavuKeyboardManager& operator=(const CZavuKeyboardManager&) = delete;

    /// All tables become what they were when the program started.
    virtual void ResetAll() { RestoreAcceleratorTables(); }

private:
    CZavuKeyboardManager* m_pFormer;  ///< the newest one before it
};

/// Null while the program has none. Where each window has its own, that of the newest one.
inline CZavuKeyboardManager* g_pKeyboardManager = nullptr;

inline CZavuKeyboardManager::CZavuKeyboardManager() : m_pFormer(std::exchange(g_pKeyboardManager, this)) {}

inline CZavuKeyboardManager::~CZavuKeyboardManager() {
    CZavuKeyboardManager** link = &g_pKeyboardManager;
    while (*link && *link != this) {
        link = &(*link)->m_pFormer;
    }
    if (*link) {
        *link = m_pFormer;
    }
}
