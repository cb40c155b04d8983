/*
 * Works on ranges whose ends are column indexes, although what lies between two ends depends on
 * the positions where columns stand; NormalizeRangeColumns and PositionsToColumns lead from one to
 * the other. ForEachRow carries the walks and the clearing, and fetches rows for a moment in
 * virtual mode. Clearing has two stages: CanClearRange looks at every range and may ask the user,
 * and only then does EmptyItems change values. Callbacks and change notices may alter the grid, so
 * columns are copied before them, and EmptyItems looks its rows and items up again after each
 * notice.
 */
#include "uilib/grid/selection/GridRanges.h"

#include "uilib/grid/GridCtrl.h"

namespace {

/// What is called for a column or an item may hide or move columns.
std::vector<int> CopyColumnsBetween(const CZavuGridCtrl& grid, const CZavuGridRange& range) {
    const auto columns = grid.GetColumnsInfoConst().GetColumnsBetween(range.m_nLeft, range.m_nRight);
    return {columns.begin(), columns.end()};
}

// Goes by the type of the value, so an empty string still counts as one.
bool HasValue(const CZavuGridItem* item) {
    return item && item->GetValue().vt != VT_EMPTY;
}

// An item without a value gives no notice. That matters for the main item of merged cells, which
// EmptyItems reaches again from each of their cells.
void EmptyItem(CZavuGridItem* item) {
    if (HasValue(item)) {
        item->ClearValue(FALSE);
        item->NotifyChanged();
    }
}

}  // namespace

void UnionNonEmptyRect(CRect& destination, CRect source) {
    source.NormalizeRect();
    destination |= source;
}

// ---- arithmetic ----

void CZavuGridRanges::UnionRange(CZavuGridRange& range, const CZavuGridRange& other) const {
    // A range that is not valid takes over the other as it is, and the minima and maxima below put
    // it in order: columns 5 to 2 become 2 to 5.
    if (!range.IsValid()) {
        range = other;
    }
    const CZavuGridRange added = other.Normalized();
    if (added.m_nLeft != -1) {
        range.m_nLeft = std::min(range.m_nLeft, added.m_nLeft);
        range.m_nRight = std::max(range.m_nRight, added.m_nRight);
    }
    range.m_nTop = std::min(range.m_nTop, added.m_nTop);
    range.m_nBottom = std::max(range.m_nBottom, added.m_nBottom);
}

// Columns are compared by position. If the range's ends, columns 1 and 4, stand at positions 0 and
// 2, then column 7 at position 1 is inside and column 2 at position 5 is not. When an end column
// is hidden, nothing is contained.
BOOL CZavuGridRanges::RangeContainsItem(const CZavuGridRange& range, CZavuGridItemID id) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    CZavuGridRange positions = range;
    if (id.m_nRow < 0 || !range.HasRow(id.m_nRow) || !NormalizeRangeColumns(positions)) {
        return FALSE;
    }
    return id.IsRow() ? positions.m_nLeft == 0 && positions.m_nRight == columns.GetColumnsEnd() - 1
                      : positions.HasColumn(columns.IndexToOrder(id.m_nColumn));
}

BOOL CZavuGridRanges::NormalizeRangeColumns(CZavuGridRange& range) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    // The braces matter: with a list std::minmax answers values, while with two arguments it would
    // answer references to temporaries that are gone after this line. The smaller comes first, so
    // one test below finds either end hidden, and the range is then left untouched.
    const auto [left, right] = std::minmax({columns.IndexToOrder(range.m_nLeft), columns.IndexToOrder(range.m_nRight)});
    if (left < 0) {
        return FALSE;
    }
    range.m_nLeft = left;
    range.m_nRight = right;
    return TRUE;
}

// Once columns have been moved, the left index may be greater than the right one. What lies
// between has to come from GetColumnsBetween, not from counting from one index to the other.
CZavuGridRange CZavuGridRanges::PositionsToColumns(const CZavuGridRange& positions) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    return {columns.OrderToIndex(positions.m_nLeft), positions.m_nTop, columns.OrderToIndex(positions.m_nRight),
            positions.m_nBottom};
}

// ---- rectangles ----

CRect CZavuGridRanges::GetRowsRect(int top, int bottom) const {
    // Counted in 64 bits, since the rows together can be taller than an int holds: 200 million
    // rows of 20 pixels make 4 billion.
    const LONGLONG start = m_Grid.GetRowTop(top);
    const LONGLONG height = m_Grid.GetRowBottom(bottom) - start;
    // A negative top, or a bottom that ends above the top, gives an empty rectangle.
    return top >= 0 && height > 0 ? m_Grid.GetRowRectAt(start, height) : CRect();
}

CRect CZavuGridRanges::GetRangeRect(CRect& rect, const CZavuGridRange& range, BOOL rowParts) const {
    const CZavuGridColumnsInfo& columns = m_Grid.GetColumnsInfoConst();
    const std::span<const int> span = columns.GetColumnsBetween(range.m_nLeft, range.m_nRight);
    const CZavuGridRange rows = range.Normalized();
    rect = GetRowsRect(rows.m_nTop, rows.m_nBottom);
    if (span.empty() || rect.IsRectEmpty()) {
        return rect = CRect();
    }
    // Kept because the places of columns are worked out within the full width, while rect itself
    // is narrowed below.
    const CRect whole = rect;
    const CZavuGridRow* top = m_Grid.IsVirtualMode() ? nullptr : m_Grid.GetRow(rows.m_nTop);
    const CZavuGridRow* bottom = m_Grid.IsVirtualMode() ? nullptr : m_Grid.GetRow(rows.m_nBottom);
    rect.left = m_Grid.GetColumnRectIn(whole, span.front()).left;
    if (columns.GetSpan(span.front()).isTree) {
        // The smaller indent of the first and last row is taken, so that the rectangle leaves out
        // neither of them: indents of 32 and 16 add 16. In virtual mode there are no rows to ask,
        // and it is 0.
        const int indent = top && bottom ? std::min(m_Grid.GetTreeIndent(*top), m_Grid.GetTreeIndent(*bottom)) : 0;
        rect.left += m_Grid.ToDeviceX(m_Grid.GetHierarchyLevelOffset()) + indent;
    }
    // A range that begins in the frozen columns covers those, wherever its other end has scrolled to.
    for (rect.right = rect.left; const int column : span) {
        rect.right = std::max<int>(rect.right, m_Grid.GetColumnRectIn(whole, column).right - 1);
    }
    // In virtual mode both are null and nothing is added.
    for (const CZavuGridRow* row : {top, bottom}) {
        if (row && rowParts) {
            AddRowToRangeRect(row, range, rect, FALSE);
        }
    }
    return rect;
}

void CZavuGridRanges::AddRowToRangeRect(const CZavuGridRow* row, const CZavuGridRange& range, CRect& rect,
                                        BOOL itemsOnly) const {
    if (row->IsGroup() && !itemsOnly) {
        return UnionNonEmptyRect(rect, row->GetRect());
    }
    // Just the items at the two ends are joined in; the union spans what lies between them.
    for (const int column : {range.m_nLeft, range.m_nRight}) {
        if (const CZavuGridItem* item = row->GetItem(column)) {
            UnionNonEmptyRect(rect, item->GetRect());
        }
    }
    const CRect whole = row->GetRect();
    const int offset = m_Grid.GetHierarchyLevelOffset();
    if (!itemsOnly && m_Grid.m_Options.currentRowMarker && offset > 0) {
        const int left = m_Grid.GetTreeLeft(*row);
        // The strip beside the items is as wide as one level and the row's indent: from 10, with
        // an offset of 16 and an indent of 8, it runs to 34.
        UnionNonEmptyRect(rect, CRect(left, whole.top, left + offset + m_Grid.GetTreeIndent(*row), whole.bottom));
    }
}

void CZavuGridRanges::InvalidateRange(const CZavuGridRange& range) {
    // Whole rows: those between the first and the last may be groups, whose names show the selection too.
    const CZavuGridRange given = range.Normalized();
    // So do merged cells that reach out of it: the selection may be older than they are.
    std::vector<CZavuGridRange> merged;
    // The first and last rows are enough, as a merged cell that reaches out above or below must
    // cross one of them. For rows 4 to 6 and a cell over rows 2 to 4, rows 2 to 6 are painted
    // again.
    for (const int edge : {given.m_nTop, given.m_nBottom}) {
        m_Grid.CollectMergedRanges({given.m_nLeft, edge, given.m_nRight, edge}, merged);
    }
    int top = given.m_nTop;
    int bottom = given.m_nBottom;
    for (const CZavuGridRange& cell : merged) {
        top = std::min(top, cell.m_nTop);
        bottom = std::max(bottom, cell.m_nBottom);
    }
    m_Grid.InvalidateRowArea(GetRowsRect(top, bottom));
}

// ---- walks ----

void CZavuGridRanges::ForEachRow(int top, int bottom, const std::function<bool(CZavuGridRow&)>& visit, bool hiddenToo) {
    // The number of rows is read again at each step, because a visit may change it.
    for (int id = std::max(top, 0); id <= bottom && id < m_Grid.CountShownRows(); ++id) {
        // Rows that are only passed through would push those that are in use out of the cache.
        std::unique_ptr<CZavuGridRow> fetched;
        // In virtual mode a row that is not in the cache is created for this step and deleted at
        // its end, so a visitor must not keep a pointer to it.
        CZavuGridRow* row = m_Grid.IsVirtualMode() ? m_Grid.FindVirtualRow(id) : m_Grid.GetDisplayRows()[id];
        if (!row) {
            fetched.reset(row = m_Grid.CreateVirtualRow(id));
        }
        if (row && (hiddenToo || m_Grid.IsRowShown(row)) && !visit(*row)) {
            return;
        }
    }
}

void CZavuGridRanges::WalkRange(const CZavuGridRange& range, RowCallback rowStart, LPARAM rowStartData,
                                RowCallback rowEnd, LPARAM rowEndData, ItemCallback item, LPARAM itemData) {
    const CZavuGridRange normal = range.Normalized();
    const std::vector<int> columns = CopyColumnsBetween(m_Grid, range);
    ForEachRow(normal.m_nTop, normal.m_nBottom, [&](CZavuGridRow& row) {
        if (rowStart) {
            rowStart(&row, normal, rowStartData);
        }
        // Items are taken from the row one by one, as a callback may have changed them. The row
        // itself is still used after each callback and must not be deleted by one.
        for (const int column : columns) {
            if (item && row.GetItem(column)) {
                item(row.GetItem(column), normal, itemData);
            }
        }
        if (rowEnd) {
            rowEnd(&row, normal, rowEndData);
        }
        return true;
    });
}

void CZavuGridRanges::WalkRangeColumns(const CZavuGridRange& range, ColumnCallback callback, LPARAM data) const {
    for (const int column : CopyColumnsBetween(m_Grid, range)) {
        if (callback) {
            callback(column, range, data);
        }
    }
}

// ---- clearing ----

BOOL CZavuGridRanges::CanClearRange(const CZavuGridRange& range, BOOL confirm, BOOL* asked, BOOL isDelete) {
    // Virtual rows come back with the next fetch as the owner has them.
    if (CZavuGridRange covering = range;
        m_Grid.IsVirtualMode() || m_Grid.m_Options.readOnly || m_Grid.ExpandRangeToMerged(covering)) {
        // A range that cuts through merged cells is refused, because their one value also belongs
        // to cells outside it. The growing is tried on a copy, so the caller's range stays the
        // same.
        return FALSE;
    }
    const std::vector<int> columns = CopyColumnsBetween(m_Grid, range);
    bool hasItem = false;
    bool hasValue = false;
    bool isLocked = false;
    ForEachRow(range.Normalized().m_nTop, range.Normalized().m_nBottom, [&](const CZavuGridRow& row) {
        for (const int column : columns) {
            const CZavuGridItem* item = row.IsHeading() ? nullptr : row.GetItem(column);
            hasItem |= item != nullptr;
            const CZavuGridItem* main = item ? item->GetMergedMainItem() : nullptr;
            // Merged cells show the value of their main item, so it counts even where the range's
            // own item is empty.
            hasValue |= (item && item->HasContent()) || (main && main->HasContent());
            isLocked |= item && !item->CanChange();
        }
        // One locked item decides the matter, so the walk ends with its row.
        return !isLocked;
    });
    if (!hasItem || isLocked) {
        return FALSE;
    }
    // Nobody is asked about cells without content, nor a second time once an earlier question has
    // been agreed to.
    if (!hasValue || !confirm || (asked && *asked)) {
        return TRUE;
    }
    // Taken before the question, since the grid may change while the user is thinking. If the
    // count differs afterwards, even a yes clears nothing.
    const UINT moves = m_Grid.GetMoveCount();
    const BOOL agrees = isDelete ? m_Grid.ConfirmDelete() : m_Grid.ConfirmClear();
    if (asked) {
        *asked = agrees;
    }
    // The answer is for the cells that the user saw.
    return agrees && m_Grid.GetMoveCount() == moves;
}

BOOL CZavuGridRanges::MayClearRanges(const std::vector<CZavuGridRange>& ranges) {
    constexpr LONGLONG kMostRows = 10'000;
    LONGLONG rows = 0;
    for (const CZavuGridRange& range : ranges) {
        rows += LONGLONG{range.m_nBottom} - range.m_nTop + 1;
    }
    // Up to 10,000 rows every range is really checked, without a question. With 10,001 the answer
    // is yes without a look at the items, so ClearRanges can still refuse.
    return !ranges.empty() && !m_Grid.IsVirtualMode() && m_Grid.IsEditable() &&
           (rows > kMostRows ||
            std::ranges::all_of(ranges, [this](const CZavuGridRange& range) { return CanClearRange(range); }));
}

BOOL CZavuGridRanges::ClearRange(const CZavuGridRange& range, BOOL updateWindow, BOOL confirm, BOOL* asked) {
    const BOOL isDone = ClearRanges({range}, confirm, asked);
    if (updateWindow && m_Grid.m_hWnd) {
        m_Grid.UpdateWindow();
    }
    return isDone;
}

BOOL CZavuGridRanges::ClearRanges(std::vector<CZavuGridRange> ranges, BOOL confirm, BOOL* asked) {
    BOOL wasAsked = asked && *asked;
    // wasAsked goes from range to range, so one yes holds for all of them. The first refusal ends
    // the check before any value has changed.
    const bool isAllowed = !ranges.empty() && std::ranges::all_of(ranges, [&](const CZavuGridRange& range) {
        return CanClearRange(range, confirm, &wasAsked);
    });
    if (asked) {
        *asked = wasAsked;
    }
    if (isAllowed) {
        EmptyItems(ranges);
    }
    return isAllowed;
}

void CZavuGridRanges::EmptyItems(const std::vector<CZavuGridRange>& ranges) {
    // All areas are marked for painting first, while the ranges still fit the rows; a notice may
    // move rows later.
    for (const CZavuGridRange& range : ranges) {
        InvalidateRange(range);
    }
    CZavuGridRowsToVisit rows(m_Grid);
    std::vector<std::size_t> rangeOf;  // each row's
    std::vector<std::vector<int>> columns;
    for (const CZavuGridRange& range : ranges) {
        columns.push_back(CopyColumnsBetween(m_Grid, range));
        ForEachRow(range.Normalized().m_nTop, range.Normalized().m_nBottom, [&](CZavuGridRow& row) {
            if (!row.IsHeading()) {
                // Both lists grow together, so one index fits both. Ranges over rows 2 to 3 and
                // row 7 give rangeOf 0, 0, 1.
                rows.Add(&row);
                rangeOf.push_back(columns.size() - 1);
            }
            return true;
        });
    }
    // The owner may do anything at each notice, so nothing is held over one but what follows the rows.
    for (std::size_t index = 0; index < rows.GetRows().size(); ++index) {
        for (const int column : columns[rangeOf[index]]) {
            // Looks the item up anew for each use, as the notice before may have removed it or its
            // row. It is null then, which EmptyItem accepts.
            const auto current = [&] {
                CZavuGridRow* const row = rows.GetRows()[index];
                return row ? row->GetItem(column) : nullptr;
            };
            EmptyItem(current());
            // The column that holds the value of merged cells may be hidden.
            if (const CZavuGridItem* const item = current()) {
                EmptyItem(item->GetMergedMainItem());
            }
        }
    }
}
