#pragma once

#include "platform/base/objects/Map.h"

/// Counts how often each command was used, for menus that hide the rare ones.
class CCmdUsageCount : public CObject {
public:
    /// A command is frequent when it has more than this share of all uses; with 0, when it was used at all.
    static inline UINT nFrequentPercentage = 5;
    /// So many uses make the counts worth going by.
    static inline UINT nMinimumTotal = 0;

    /// Not while the user customizes, and not commands that menus always show.
    void CountCommand(UINT command);
    void ClearCounts();
    UINT GetCommandCount(UINT command) const;
    BOOL IsFrequentlyUsed(UINT command) const;
    BOOL HasEnoughStatistics() const { return m_nTotal >= nMinimumTotal; }

    /// Loading adds to the counts that are there.
    void Serialize(CArchive& archive) override;

private:
    CMap<UINT, UINT, UINT, UINT> m_counts;
    UINT m_nTotal = 0;
};
