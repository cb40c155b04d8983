#pragma once

#include <set>

#include "uilib/docking/WindowList.h"
#include "uilib/foundation/settings/SavedScale.h"

class CArchive;

/// Lives while a saved layout is read, and keeps what the readers of its parts cannot know alone: which bars have been
/// named already, and which windows must go again should the rest be damaged. Damage is a CArchiveException.
class CZavuLayoutReading {
public:
    CZavuLayoutReading();
    /// Destroys the windows that were made, unless `Keep` was called.
    ~CZavuLayoutReading();
    CZavuLayoutReading(const CZavuLayoutReading&) = delete;
    CZavuLayoutReading& operator=(const CZavuLayoutReading&) = delete;
    CZavuWindowList<CWnd> Keep() { return std::exchange(m_made, {}); }

    // These do nothing while no layout is read.
    /// A bar has one place only.
    static void ClaimPlace(int barId);
    static void NoteMade(CWnd* window);

    static void Require(bool isSound);
    /// A 32-bit count of things of which each takes at least four of the archive's bytes.
    static int ReadCount(CArchive& archive);
    // Only rectangles that a window can have. They come in the present scale.
    static CRect ReadRect(CArchive& archive);
    static CRect ReadFloatingRect(CArchive& archive);

    static inline CZavuSavedScale m_scale;  ///< of the layout that is read

private:
    static inline CZavuLayoutReading* m_pCurrent = nullptr;

    CZavuLayoutReading* m_pOuter;
    std::set<int> m_claimed;
    CZavuWindowList<CWnd> m_made;
};
