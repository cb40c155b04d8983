#pragma once

// A walk over all rows of a large grid waits for memory most of its time, unless it asks ahead.

#include "uilib/grid/rows/GridRow.h"

inline constexpr std::size_t kPrefetchStride = 8;

inline void PrefetchRowAhead(const CZavuGridRowList& rows, std::size_t index, std::size_t distance = kPrefetchStride) {
    constexpr std::size_t kCacheLine = 64;
    if (index + distance < rows.size()) {
        const auto* row = reinterpret_cast<const char*>(rows[index + distance]);
        __builtin_prefetch(row);
        __builtin_prefetch(row + kCacheLine);
        __builtin_prefetch(row + sizeof(CZavuGridRow) - 1);
    }
}

/// Each step needs what an earlier call asked for: the row, its list of items, the item, its text.
inline void PrefetchItemsAhead(const CZavuGridRowList& rows, std::size_t index, int column) {
    PrefetchRowAhead(rows, index, 4 * kPrefetchStride);
    if (index + 3 * kPrefetchStride >= rows.size()) {
        return;
    }
    __builtin_prefetch(rows[index + 3 * kPrefetchStride]->GetItemSlot(column));
    if (const CZavuGridItem* item = rows[index + 2 * kPrefetchStride]->GetItem(column)) {
        __builtin_prefetch(item);
        __builtin_prefetch(item + 1);
    }
    if (const CZavuGridItem* item = rows[index + kPrefetchStride]->GetItem(column);
        item && item->GetValue().vt == VT_BSTR) {
        __builtin_prefetch(item->GetValue().bstrVal);
    }
}
