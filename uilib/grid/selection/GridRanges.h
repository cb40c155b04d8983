#pragma once

#include <functional>

#include "platform/base/Geometry.h"
#include "uilib/grid/GridTypes.h"

/// Ignores an empty source, and takes one that is turned round.
void UnionNonEmptyRect(CRect& destination, CRect source);

/// The part of a grid that works on ranges: their arithmetic and rectangles, walks over them, and clearing.
class CZavuGridRanges {
public:
    // ---- arithmetic ----

    /// A range with a negative part counts as none.
    void UnionRange(CZavuGridRange& range, const CZavuGridRange& other) const;
    /// A whole row is contained in a range that covers all of it.
    BOOL RangeContainsItem(const CZavuGridRange& range, CZavuGridItemID id) const;
    /// Puts the columns' positions in their place, the smaller first. FALSE when one of them is hidden.
    BOOL NormalizeRangeColumns(CZavuGridRange& range) const;
    /// The way back; -1 for a position that no column has.
    CZavuGridRange PositionsToColumns(const CZavuGridRange& positions) const;

    // ---- rectangles ----

    /// Over all columns.
    CRect GetRowsRect(int top, int bottom) const;
    /// With `rowParts` also what its rows show beside their items.
    CRect GetRangeRect(CRect& rect, const CZavuGridRange& range, BOOL rowParts = FALSE) const;
    void AddRowToRangeRect(const CZavuGridRow* row, const CZavuGridRange& range, CRect& rect, BOOL itemsOnly) const;
    void InvalidateRange(const CZavuGridRange& range);

    // ---- walks, over the rows that are shown; in virtual mode every row is fetched ----

    using RowCallback = void (*)(CZavuGridRow* row, const CZavuGridRange& range, LPARAM data);
    using ItemCallback = void (*)(CZavuGridItem* item, const CZavuGridRange& range, LPARAM data);
    using ColumnCallback = void (*)(int column, const CZavuGridRange& range, LPARAM data);
    /// Any callback may be null.
    void WalkRange(const CZavuGridRange& range, RowCallback rowStart, LPARAM rowStartData, RowCallback rowEnd,
                   LPARAM rowEndData, ItemCallback item, LPARAM itemData);
    void WalkRangeColumns(const CZavuGridRange& range, ColumnCallback callback, LPARAM data) const;
    /// Until `visit` answers false.
    void ForEachRow(int top, int bottom, const std::function<bool(CZavuGridRow&)>& visit, bool hiddenToo = false);

    // ---- clearing ----

    /// All values or, when the user may not change one of the items, none. Headings are stepped over. With `confirm`
    /// the user is asked if there is any value, unless `asked` says that this was done. The owner hears of each change.
    BOOL ClearRange(const CZavuGridRange& range, BOOL updateWindow = TRUE, BOOL confirm = FALSE, BOOL* asked = nullptr);
    BOOL ClearRanges(std::vector<CZavuGridRange> ranges, BOOL confirm = FALSE, BOOL* asked = nullptr);
    /// Whether that will be done. `isDelete` chooses the question. FALSE in virtual mode, where the values are the
    /// owner's.
    BOOL CanClearRange(const CZavuGridRange& range, BOOL confirm = FALSE, BOOL* asked = nullptr, BOOL isDelete = FALSE);
    /// For commands that are asked again and again: of very many rows, the items are not looked at.
    BOOL MayClearRanges(const std::vector<CZavuGridRange>& ranges);

protected:
    explicit CZavuGridRanges(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridRanges() = default;

private:
    void EmptyItems(const std::vector<CZavuGridRange>& ranges);

    CZavuGridCtrl& m_Grid;
};
