/*
 * Keeps rows in pages of consecutive ids and gives each page a second chance before it goes: a
 * lookup marks the page, and `Trim` takes the mark off and moves the page to the front instead of
 * dropping it. Pages do not overlap, because `Add` cuts a new one to the gap between its
 * neighbours. Since `Add` may destroy rows of other pages, a pointer from `Find` can be stale
 * after it.
 */
#include "uilib/grid/rows/GridCache.h"

#include <algorithm>
#include <limits>

#include "uilib/grid/rows/GridRow.h"

CZavuGridCache::CZavuGridCache() = default;

CZavuGridCache::~CZavuGridCache() = default;

CZavuGridCachePageInfo* CZavuGridCache::FindPage(int id) {
    const auto found = std::ranges::find_if(m_Pages, [id](const auto& page) { return page.Holds(id); });
    if (found == m_Pages.end()) {
        return nullptr;
    }
    found->isUsed = true;
    return &*found;
}

CZavuGridRow* CZavuGridCache::Find(int id) {
    const CZavuGridCachePageInfo* page = FindPage(id);
    return page ? page->slots[id - page->first].get() : nullptr;
}

BOOL CZavuGridCache::Add(int id, CZavuGridRow* row) {
    std::unique_ptr<CZavuGridRow> owned(row);
    if (id < 0) {
        return FALSE;
    }
    if (CZavuGridCachePageInfo* page = FindPage(id)) {
        // A row that had this id is destroyed here, at once.
        page->slots[id - page->first] = std::move(owned);
        return TRUE;
    }
    // The new page fills the gap around the id: forwards first, and backwards with what is left.
    int ahead = std::min(kPageSize, std::numeric_limits<int>::max() - id);
    int start = 0;
    for (const CZavuGridCachePageInfo& page : m_Pages) {
        if (page.first > id) {
            ahead = std::min(ahead, page.first - id);
        } else {
            start = std::max(start, page.first + static_cast<int>(page.slots.size()));
        }
    }
    // With pages for 0 to 149 and 200 to 349, the id 190 has 10 slots ahead and 40 behind: the
    // page begins at 150, has 50 slots, and the row goes into slot 40.
    const int back = std::min(kPageSize - ahead, id - start);
    CZavuGridCachePageInfo& page = m_Pages.emplace_front();
    page.first = id - back;
    page.slots.resize(back + ahead);
    page.slots[back] = std::move(owned);
    Trim();
    return TRUE;
}

void CZavuGridCache::Trim() {
    const CZavuGridCachePageInfo* added = &m_Pages.front();
    // Two rounds take every mark off; what is left then has to stay.
    for (std::size_t turns = 2 * m_Pages.size(); turns > 0 && m_Pages.size() > kMostPages; --turns) {
        CZavuGridCachePageInfo& last = m_Pages.back();
        // The first test catches a page that begins before the pinned range and reaches into it,
        // the second those that begin inside it.
        const bool isPinned =
            last.Holds(m_nFirstPinned) || (last.first >= m_nFirstPinned && last.first <= m_nLastPinned);
        const auto isEdited = [](const auto& row) { return row && row->IsInPlaceEditing(); };
        // The exchange stands first so that the mark comes off whatever the other tests say. The
        // page just added stays, as it holds the caller's row.
        if (std::exchange(last.isUsed, false) || &last == added || (isPinned && m_nFirstPinned <= m_nLastPinned) ||
            std::ranges::any_of(last.slots, isEdited)) {
            m_Pages.splice(m_Pages.begin(), m_Pages, std::prev(m_Pages.end()));
        } else {
            m_Pages.pop_back();
        }
    }
}

void CZavuGridCache::Clear() {
    // The list is emptied before any row ends, so that a call that comes back meanwhile meets no
    // half-cleared page.
    for (CZavuGridCachePageInfo& page : std::exchange(m_Pages, {})) {
        for (std::unique_ptr<CZavuGridRow>& row : page.slots) {
            if (row) {
                CZavuGridRow::End(std::move(row));
            }
        }
    }
}

void CZavuGridCache::Pin(int first, int last) {
    m_nFirstPinned = first;
    m_nLastPinned = last;
}
