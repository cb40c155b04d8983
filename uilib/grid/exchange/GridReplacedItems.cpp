#include "uilib/grid/exchange/GridReplacedItems.h"

#include <unordered_set>

#include "uilib/grid/GridCtrl.h"

CZavuGridReplacedItems::CZavuGridReplacedItems(CZavuGridCtrl& grid)
    : RemovalListener(grid), m_Grid(grid), m_pOuter(grid.SetReplacedItems(this)) {}

CZavuGridReplacedItems::~CZavuGridReplacedItems() {
    m_Grid.SetReplacedItems(m_pOuter);
}

void CZavuGridReplacedItems::KeepValue(const CZavuGridItem& item) {
    CZavuGridRow* row = item.GetOwnerRow();
    m_Changes.push_back({row, row->GetRowId(), item.GetColumn(), nullptr, item.GetValue()});
}

void CZavuGridReplacedItems::OnItemReplaced(std::unique_ptr<CZavuGridItem> item) {
    if (CZavuGridRow* row = item->GetOwnerRow(); !m_bReturning) {
        const int column = item->GetColumn();
        m_Changes.push_back({row, row->GetRowId(), column, std::move(item), {}});
    }
}

void CZavuGridReplacedItems::OnRowRemoved(CZavuGridRow* row) {
    m_Changes.emplace_back().row = row;
}

void CZavuGridReplacedItems::PutBack() {
    m_bReturning = true;
    // From the last change to the first: what was noted before a row went is not for the one at its address now.
    std::unordered_set<const CZavuGridRow*> removed;
    while (!m_Changes.empty()) {
        Change change = std::move(m_Changes.back());
        m_Changes.pop_back();
        if (change.column < 0) {
            removed.insert(change.row);
            continue;
        }
        // Virtual rows come and go with the cache, but keep their ids.
        const bool isGone = removed.contains(change.row) || removed.contains(nullptr);
        CZavuGridRow* row = m_Grid.IsVirtualMode() ? m_Grid.GetRow(change.rowId) : isGone ? nullptr : change.row;
        if (!row || !row->GetItem(change.column)) {
            continue;
        }
        if (!change.item) {
            row->GetItem(change.column)->ChangeType(change.value);
            row->GetItem(change.column)->NotifyChanged();
        } else if (row->CZavuGridRow::ReplaceItem(change.column, change.item.get(), FALSE, TRUE)) {
            // Not by the row's own operation, which may be what refused.
            change.item.release()->NotifyChanged();
        }
    }
    m_bReturning = false;
    m_Grid.Invalidate();
}
