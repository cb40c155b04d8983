#pragma once

#include <list>
#include <memory>
#include <vector>

#include "uilib/grid/GridTypes.h"

struct CZavuGridCachePageInfo {
    bool Holds(int id) const { return id >= first && id - first < static_cast<int>(slots.size()); }

    int first = 0;
    std::vector<std::unique_ptr<CZavuGridRow>> slots;
    bool isUsed = true;
};

/// Owns the rows that a virtual grid has made, in a few pages. A page that was not asked for lately makes room.
class CZavuGridCache {
public:
    static constexpr int kPageSize = 150;
    static constexpr std::size_t kMostPages = 5;

    CZavuGridCache();
    ~CZavuGridCache();

    CZavuGridRow* Find(int id);
    /// Takes the row over, also when it fails; other rows may go.
    BOOL Add(int id, CZavuGridRow* row);
    /// The rows end after the handlers: an operation on one of them may have told whoever clears this.
    void Clear();
    /// Pages with rows from the first to the last id stay: the grid works with the rows on its screen. So does that
    /// of the row in which the user types.
    void Pin(int first, int last);
    /// The youngest first.
    const std::list<CZavuGridCachePageInfo>& GetPages() const { return m_Pages; }

private:
    CZavuGridCachePageInfo* FindPage(int id);
    void Trim();

    std::list<CZavuGridCachePageInfo> m_Pages;
    int m_nFirstPinned = 0;
    int m_nLastPinned = -1;
};
