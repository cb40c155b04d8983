/*
 * Holds, for each column, the texts that may show there, and tests rows against them. Callers edit
 * records in place through the pointer from GetColumnFilter, so no setter sees those edits;
 * TakeChange finds them by comparing the active records in m_Columns with its own copy in
 * m_Former.
 */
#include "uilib/grid/filter/GridFilter.h"

#include <algorithm>
#include <ranges>

#include "uilib/grid/rows/GridRow.h"

IMPLEMENT_DYNAMIC(CZavuGridFilter, CObject)

ZAVU_FILTER_COLUMN_INFO* CZavuGridFilter::GetColumnFilter(int column) {
    if (!m_Columns.contains(column)) {
        SetColumnFilter(column, {});
    }
    return &m_Columns[column];
}

void CZavuGridFilter::SetColumnFilter(int column, ZAVU_FILTER_COLUMN_INFO record) {
    if (m_bSingleColumn) {
        // This drops the record of the same column too, so pointers handed out by GetColumnFilter
        // earlier end here.
        m_Columns.clear();
    }
    record.nColumn = column;
    m_Columns[column] = std::move(record);
}

BOOL CZavuGridFilter::IsRowFilteredOut(const CZavuGridRow* row, const ZAVU_FILTER_COLUMN_INFO& record) const {
    CZavuGridItem* item = record.bAll || row->IsGroup() ? nullptr : row->GetItem(record.nColumn);
    // An active record with no values hides each row that has an item in the column.
    return item && !record.values.contains(item->PeekLabel(m_strRoom));
}

bool CZavuGridFilter::IsRowFilteredOutByAny(const CZavuGridRow* row) const {
    return std::ranges::any_of(m_Columns, [&](const auto& entry) { return IsRowFilteredOut(row, entry.second); });
}

int CZavuGridFilter::GetFirstActiveColumn() const {
    const auto found = std::ranges::find_if(m_Columns, [](const auto& entry) { return !entry.second.bAll; });
    return found == m_Columns.end() ? -1 : found->first;
}

bool CZavuGridFilter::TakeChange() {
    // Records that let everything pass are left out, so one that GetColumnFilter has just made is
    // no change.
    auto active = m_Columns | std::views::filter([](const auto& entry) { return !entry.second.bAll; });
    const bool hasChanged = !std::ranges::equal(active, m_Former);
    if (hasChanged) {
        m_Former = {active.begin(), active.end()};
    }
    return hasChanged;
}

void CZavuGridFilter::OnColumnInserted(int column) {
    for (auto* const columns : {&m_Columns, &m_Former}) {
        // The records themselves stay where they are: an open popup points to one.
        for (auto former = std::exchange(*columns, {}); !former.empty();) {
            auto entry = former.extract(former.begin());
            // Inserting at 2 turns keys 1, 2, 3 into 1, 3, 4. Since the map was emptied first, the
            // new 3 cannot collide with the old one.
            entry.key() += entry.key() >= column;
            entry.mapped().nColumn = entry.key();
            columns->insert(std::move(entry));
        }
    }
}
