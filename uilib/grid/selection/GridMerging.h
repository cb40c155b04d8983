#pragma once

#include <memory>

#include "platform/base/Geometry.h"
#include "uilib/grid/GridTypes.h"

class CZavuGridMergedCells;

/// The part of a grid that shows ranges of items as one cell each. A range follows its rows and columns when others
/// come or go; what comes inside it joins it. While rows are sorted or grouped, or its columns do not stand side by
/// side, each item shows its own value.
class CZavuGridMerging {
public:
    /// FALSE when an item of the range is missing or merged already, or sorting has brought the rows together.
    BOOL MergeRange(const CZavuGridRange& range, BOOL redraw = TRUE);
    /// Appends the merged ranges that the range meets, each once; answers the list's size.
    int CollectMergedRanges(const CZavuGridRange& range, std::vector<CZavuGridRange>& merged);
    /// Grows the range until it cuts no merged one. TRUE: it has grown.
    BOOL ExpandRangeToMerged(CZavuGridRange& range);
    /// Answers `range`, or null when the item is not merged. Without an item it is looked up.
    CZavuGridRange* GetMergedRangeAt(int row, int column, const CZavuGridItem* item, CZavuGridRange& range);
    /// Puts positions in the place of a merged range's columns, some of which may be hidden. FALSE: all are.
    BOOL NormalizeMergedColumns(CZavuGridRange& merged) const;
    /// The first item of the range that is shown; null when none is.
    CZavuGridItemID FindShownItem(const CZavuGridRange& range);
    /// Empty while the item `anchor` is not shown.
    CRect GetMergedRangeRect(const CZavuGridRange& range, CZavuGridItemID anchor);

    // ---- among the parts of the grid: by position, after rows or a column came and before rows go ----

    /// Before a sorted or grouped order ends, in which merged cells stand apart.
    void LeaveItemUnderMergedCells();
    /// Columns may have been moved or hidden.
    void FollowMergedColumns();

    void OnMergedRowsInserted(int position, int count);
    void OnMergedRowsRemoving(const std::vector<int>& positions);
    void OnMergedColumnInserted(int column);

    // ---- among the parts of the grid: items are noted while rows are placed or painted, and handled after them ----

    void MarkMergedItem(const CRect& rect, CZavuGridItem* item);
    void LayOutMergedCells();
    void QueueMergedItem(CZavuGridItem* item);
    void DrawMergedCells(CDC* dc);

protected:
    explicit CZavuGridMerging(CZavuGridCtrl& grid);
    ~CZavuGridMerging();

private:
    struct Release {
        void operator()(CZavuGridMergedCells* merged) const;
    };

    /// Before the cells of the range show and edit the value of the main item. Another one that is edited is stored,
    /// and no longer the current one: what is typed next would take the place of that value.
    void LeaveItemUnder(const CZavuGridRange& merged, BOOL redraw);
    bool StandSideBySide(const CZavuGridRange& merged) const;
    void Join(CZavuGridMergedCells& merged, const CZavuGridRange& range);
    /// Forgets records that no item has any more.
    void DropUnused();

    CZavuGridCtrl& m_Grid;
    std::vector<std::unique_ptr<CZavuGridMergedCells, Release>> m_Merged;
    std::vector<CZavuGridItem*> m_ToLayOut;
    std::vector<CZavuGridItem*> m_ToDraw;
};
