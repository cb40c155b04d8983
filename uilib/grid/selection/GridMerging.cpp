/*
 * Shows a range of items as one cell by giving them all one shared record, which keeps its rows as
 * places in the grid's full list and its columns as indexes. The records are shifted when rows or
 * columns come or go, and marked as apart when their columns no longer stand side by side. Laying
 * out and painting each take two steps: items are queued while rows are handled, and the queue is
 * worked off afterwards. The queues hold plain pointers, so the items have to live until then.
 */
#include "uilib/grid/selection/GridMerging.h"

#include <algorithm>
#include <limits>

#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/items/GridMergedCells.h"

CZavuGridMerging::CZavuGridMerging(CZavuGridCtrl& grid) : m_Grid(grid) {}

CZavuGridMerging::~CZavuGridMerging() = default;

BOOL CZavuGridMerging::MergeRange(const CZavuGridRange& range, BOOL redraw) {
    const CZavuGridRange normal = range.Normalized();
    if (!normal.IsValid() || m_Grid.IsVirtualMode()) {
        return FALSE;
    }
    if (!m_Grid.IsOrdered()) {
        LeaveItemUnder(normal, redraw);
    }
    // Items are gathered first and get the record only after the whole range has passed, so a
    // refusal halfway leaves none of them merged.
    std::vector<CZavuGridItem*> items;
    // Kept by the places that the rows have in the list: sorting leaves these alone.
    CZavuGridRange kept(normal.m_nLeft, std::numeric_limits<int>::max(), normal.m_nRight, -1);
    for (int row = normal.m_nTop; row <= normal.m_nBottom; ++row) {
        const int place = m_Grid.FindRow(m_Grid.GetRow(row));
        // The bounds start turned round, from the largest int down to -1, so the first row sets
        // both ends.
        kept.m_nTop = std::min(kept.m_nTop, place);
        kept.m_nBottom = std::max(kept.m_nBottom, place);
        for (int column = normal.m_nLeft; column <= normal.m_nRight; ++column) {
            items.push_back(m_Grid.GetItem(CZavuGridItemID(row, column)));
            // Also one that is only apart now.
            if (!items.back() || items.back()->GetMerged()) {
                return FALSE;
            }
        }
    }
    // Places are distinct, so they have no gaps exactly when they spread as far as the shown rows
    // do. Rows 2 to 4 at places 7, 3 and 5 give 3 to 7, a spread of 4 against 2, and are refused;
    // places 5, 3 and 4 pass in spite of their order.
    if (kept.m_nTop < 0 || kept.m_nBottom - kept.m_nTop != normal.m_nBottom - normal.m_nTop) {
        return FALSE;
    }
    auto* merged = new CZavuGridMergedCells(kept);
    merged->SetApart(!StandSideBySide(kept));
    // This reference belongs to m_Merged, whose deleter gives it back when the record leaves the
    // list.
    merged->AddRef();
    m_Merged.emplace_back(merged);
    for (CZavuGridItem* item : items) {
        item->SetMerged(merged);
    }
    if (redraw) {
        m_Grid.InvalidateRange(normal);
    }
    return TRUE;
}

// The list is not emptied first, and what is found is compared with all that it holds, so a caller
// can gather over several calls, as ExpandRangeToMerged does edge by edge.
int CZavuGridMerging::CollectMergedRanges(const CZavuGridRange& range, std::vector<CZavuGridRange>& merged) {
    if (!m_Grid.IsVirtualMode() && CZavuGridMergedCells::AnyExists()) {
        const auto columns = m_Grid.GetColumnsInfoConst().GetColumnsBetween(range.m_nLeft, range.m_nRight);
        const auto collect = [&](const CZavuGridRow& row) {
            for (const int column : columns) {
                const CZavuGridItem* item = row.GetItem(column);
                if (CZavuGridRange found;
                    item && item->GetMergedRange(found) && std::ranges::find(merged, found) == merged.end()) {
                    merged.push_back(found);
                }
            }
            return true;
        };
        m_Grid.ForEachRow(range.Normalized().m_nTop, range.Normalized().m_nBottom, collect, true);
    }
    return static_cast<int>(merged.size());
}

// Works on column positions, since a merged range crosses an edge by where its columns stand, not
// by their indexes. Without growth, or when an end column is hidden, the caller's range stays as
// it was. After growth it is in order by position, so its left index may be greater than its right
// one.
BOOL CZavuGridMerging::ExpandRangeToMerged(CZavuGridRange& range) {
    CZavuGridRange given = range.Normalized();
    if (!CZavuGridMergedCells::AnyExists() || !given.IsValid() || !m_Grid.NormalizeRangeColumns(given)) {
        return FALSE;
    }
    const int lastPosition = m_Grid.GetColumnsInfoConst().GetColumnsEnd() - 1;
    CZavuGridRange grown = given;
    // Each pass may bring in a range that reaches out further, so it goes on until one adds
    // nothing. Positions 2 to 3 in rows 5 to 6 meet a merged range of positions 3 to 4 in rows 6
    // to 8 and become 2 to 4 in rows 5 to 8; the next pass looks along these new edges.
    for (CZavuGridRange before; std::exchange(before, grown) != grown;) {
        // What reaches out of a range crosses its edge, and nothing reaches out of the grid.
        const auto [left, top, right, bottom] = before;
        std::vector<CZavuGridRange> met;
        for (const auto& [edge, canGrow] :
             {std::pair(CZavuGridRange(left, top, right, top), true),
              std::pair(CZavuGridRange(left, bottom, right, bottom), true),
              std::pair(CZavuGridRange(left, top, left, bottom), left > 0),
              std::pair(CZavuGridRange(right, top, right, bottom), right < lastPosition)}) {
            if (canGrow) {
                // Merged ranges are looked up by column index, so the edge is turned back from
                // positions; what is found is turned into positions again below.
                CollectMergedRanges(m_Grid.PositionsToColumns(edge), met);
            }
        }
        for (CZavuGridRange merged : met) {
            if (NormalizeMergedColumns(merged)) {
                m_Grid.UnionRange(grown, merged);
            }
        }
    }
    if (grown == given) {
        return FALSE;
    }
    range = m_Grid.PositionsToColumns(grown);
    return TRUE;
}

// The pointer leads to the caller's own range and so tells at once whether there is one. In
// virtual mode a given item is not used but looked up again by row and column.
CZavuGridRange* CZavuGridMerging::GetMergedRangeAt(int row, int column, const CZavuGridItem* item,
                                                   CZavuGridRange& range) {
    if (!item || m_Grid.IsVirtualMode()) {
        item = m_Grid.GetItem(CZavuGridItemID(row, column));
    }
    return item && item->GetMergedRange(range) ? &range : nullptr;
}

// Goes through every column, because moved ones may stand in any order and a hidden one, with a
// negative position, must not count. Columns 2 to 4 at positions 5, -1 and 3 give 3 to 5. When all
// are hidden, both ends become -1.
BOOL CZavuGridMerging::NormalizeMergedColumns(CZavuGridRange& merged) const {
    int first = -1;
    int last = -1;
    for (int column = merged.m_nLeft; column <= merged.m_nRight; ++column) {
        if (const int position = m_Grid.GetColumnsInfoConst().IndexToOrder(column); position >= 0) {
            first = first < 0 ? position : std::min(first, position);
            last = std::max(last, position);
        }
    }
    merged.m_nLeft = first;
    merged.m_nRight = last;
    return first >= 0;
}

// Goes row by row and, within a row, in the order in which the columns stand. An item counts as
// shown when it has a rectangle that is not empty, so the answer depends on the last layout.
CZavuGridItemID CZavuGridMerging::FindShownItem(const CZavuGridRange& range) {
    CZavuGridRange positions = range;
    NormalizeMergedColumns(positions);
    for (int row = range.m_nTop; row <= range.m_nBottom; ++row) {
        for (int position = positions.m_nLeft; position <= positions.m_nRight; ++position) {
            const int column = m_Grid.GetColumnsInfoConst().OrderToIndex(position);
            const CZavuGridItem* item = m_Grid.GetItem(CZavuGridItemID(row, column));
            if (item && !item->GetRect().IsRectEmpty()) {
                return item->GetGridItemID();
            }
        }
    }
    return {};
}

CRect CZavuGridMerging::GetMergedRangeRect(const CZavuGridRange& range, CZavuGridItemID anchor) {
    const CZavuGridItem* item = m_Grid.GetItem(anchor);
    if (!item || item->GetRect().IsRectEmpty()) {
        return {};
    }
    const CRect rows = m_Grid.GetRowsRect(range.m_nTop, range.m_nBottom);
    const auto placeOf = [&](int column) { return m_Grid.GetItemRectIn(rows, *item->GetOwnerRow(), column); };
    CRect rect;
    for (int column = range.m_nLeft; column <= range.m_nRight; ++column) {
        rect |= placeOf(column);
    }
    // What has scrolled under frozen columns lies left of them.
    CZavuGridRange positions = range;
    NormalizeMergedColumns(positions);
    const CRect first = placeOf(m_Grid.GetColumnsInfoConst().OrderToIndex(positions.m_nLeft));
    // With the first column frozen at 0 to 100 and the next one scrolled to -40 to 60, the union
    // would begin at -40; the cell has to begin at 0.
    rect.left = first.IsRectEmpty() ? rect.left : first.left;
    return rect;
}

// ---- following rows and columns ----

void CZavuGridMerging::Release::operator()(CZavuGridMergedCells* merged) const {
    merged->Release();
}

// Runs before records are shifted, so those that no item shares are not carried along.
void CZavuGridMerging::DropUnused() {
    std::erase_if(m_Merged, [](const auto& merged) { return !merged->IsShared(); });
}

// Rows are taken by their place in the full list, so new ones must already be in it. An item that
// has a record keeps it.
void CZavuGridMerging::Join(CZavuGridMergedCells& merged, const CZavuGridRange& range) {
    for (int row = range.m_nTop; row <= range.m_nBottom; ++row) {
        for (int column = range.m_nLeft; column <= range.m_nRight; ++column) {
            CZavuGridItem* item = m_Grid.GetAllRows()[row]->GetItem(column);
            if (item && !item->GetMerged()) {
                item->SetMerged(&merged);
            }
        }
    }
}

void CZavuGridMerging::OnMergedRowsInserted(int position, int count) {
    DropUnused();
    for (const auto& merged : m_Merged) {
        CZavuGridRange range = merged->GetRange();
        // Has to be settled before the range is shifted. With places 3 to 5, two rows that come at
        // 4 are inside, and places 4 and 5 join; rows that come at 3 stand before the range and do
        // not.
        const bool isInside = position > range.m_nTop && position <= range.m_nBottom;
        FollowInsertion(range.m_nTop, range.m_nBottom, position, count);
        merged->SetRange(range);
        if (isInside) {
            Join(*merged, {range.m_nLeft, position, range.m_nRight, position + count - 1});
        }
    }
}

void CZavuGridMerging::OnMergedRowsRemoving(const std::vector<int>& positions) {
    // The rows are still there at this point, so a record that loses its last items now is dropped
    // at a later call.
    DropUnused();
    for (const auto& merged : m_Merged) {
        CZavuGridRange range = merged->GetRange();
        FollowRemoval(range.m_nTop, range.m_nBottom, positions);
        merged->SetRange(range);
    }
}

void CZavuGridMerging::OnMergedColumnInserted(int column) {
    DropUnused();
    for (const auto& merged : m_Merged) {
        CZavuGridRange range = merged->GetRange();
        const bool isInside = column > range.m_nLeft && column <= range.m_nRight;
        FollowInsertion(range.m_nLeft, range.m_nRight, column, 1);
        merged->SetRange(range);
        if (isInside) {
            Join(*merged, {column, range.m_nTop, column, range.m_nBottom});
        }
    }
}

void CZavuGridMerging::LeaveItemUnderMergedCells() {
    const CZavuGridItem* edited = m_Grid.GetEditedItem();
    const CZavuGridMergedCells* merged = edited ? edited->GetMerged() : nullptr;
    // Where the columns are not side by side, the cells stay apart even without a sorted order,
    // and the edit can go on.
    if (merged && StandSideBySide(merged->GetRange())) {
        LeaveItemUnder(merged->GetRange(), FALSE);
    }
}

void CZavuGridMerging::FollowMergedColumns() {
    const auto isAsBefore = [this](const auto& merged) {
        return merged->IsApart() != StandSideBySide(merged->GetRange());
    };
    // A record is up to date when being apart is the opposite of standing side by side. If all
    // are, neither the current item nor an edit is disturbed.
    if (std::ranges::all_of(m_Merged, isAsBefore)) {
        return;
    }
    // The main item may be hidden: it becomes the current one only where its cells come apart.
    if (const CZavuGridItem* current = m_Grid.GetKnownCurrentItem();
        current && current->IsMerged() && !StandSideBySide(current->GetMerged()->GetRange())) {
        m_Grid.GoToMainItem();
    }
    if (!m_Grid.IsOrdered()) {
        LeaveItemUnderMergedCells();
    }
    // The marks change last: the steps above deal with the current item and the edit while the
    // records still have their former state.
    for (const auto& merged : m_Merged) {
        merged->SetApart(!StandSideBySide(merged->GetRange()));
    }
}

/// Some of the columns may be hidden.
bool CZavuGridMerging::StandSideBySide(const CZavuGridRange& merged) const {
    // Compares the number of visible columns with the stretch of positions they take up. Three
    // columns at 5, 6 and 7 fill 7 - 5 + 1 = 3 places and pass; at 5, 6 and 9 they would need 5
    // and fail. With all of them hidden the answer is true.
    int count = 0;
    for (int column = merged.m_nLeft; column <= merged.m_nRight; ++column) {
        count += m_Grid.GetColumnsInfoConst().GetColumnVisible(column) != FALSE;
    }
    CZavuGridRange positions = merged;
    return !NormalizeMergedColumns(positions) || positions.m_nRight - positions.m_nLeft + 1 == count;
}

void CZavuGridMerging::LeaveItemUnder(const CZavuGridRange& merged, BOOL redraw) {
    const CZavuGridItem* edited = m_Grid.GetEditedItem();
    const CZavuGridItemID id =
        edited ? CZavuGridItemID(m_Grid.FindRow(edited->GetOwnerRow()), edited->GetColumn()) : CZavuGridItemID();
    // The edited row is compared by its place in the list, so the range has to be given in places
    // too. The top left item is spared, as its value is the one that the joined cell shows.
    if (merged.HasRow(id.m_nRow) && merged.HasColumn(id.m_nColumn) &&
        id != CZavuGridItemID(merged.m_nTop, merged.m_nLeft)) {
        m_Grid.ClearSelection(redraw);
    }
}

// ---- placing and painting ----

void CZavuGridMerging::MarkMergedItem(const CRect& rect, CZavuGridItem* item) {
    const CRect list = m_Grid.GetListRect();
    CZavuGridMergedCells* merged = item ? item->GetMerged() : nullptr;
    if (!merged || rect.top >= list.bottom || rect.bottom < list.top) {
        return;
    }
    merged->MarkDrawn(rect, item->GetGridItemID());
    // Of the items of one range, the one noted first stands for all of them in the queue.
    if (merged->GetFirstDrawnID() == item->GetGridItemID()) {
        m_ToLayOut.push_back(item);
    }
}

void CZavuGridMerging::LayOutMergedCells() {
    // The queue is emptied before the loop, so items that are marked during it go into a new one.
    // An item queued twice is passed over the second time, because its record's first drawn item
    // has been reset.
    for (CZavuGridItem* item : std::exchange(m_ToLayOut, {})) {
        if (CZavuGridMergedCells* merged = item->GetMerged(); merged && merged->HasFirstDrawn()) {
            const CRect former = merged->GetRect();
            merged->SetRect(GetMergedRangeRect(merged->GetRange(), merged->GetFirstDrawnID()));
            merged->ResetFirstDrawn();
            item->OnPosSizeChanged(former);
        }
    }
}

void CZavuGridMerging::QueueMergedItem(CZavuGridItem* item) {
    // Compares with the last entry alone, which catches neighbours in a row. Two ranges side by
    // side over two rows are queued as A, B, A, B; the mark on the record lets DrawMergedCells
    // paint each once. The item must have a record.
    if (m_ToDraw.empty() || m_ToDraw.back()->GetMerged() != item->GetMerged()) {
        item->GetMerged()->SetToDraw(true);
        m_ToDraw.push_back(item);
    }
}

void CZavuGridMerging::DrawMergedCells(CDC* dc) {
    for (CZavuGridItem* queued : std::exchange(m_ToDraw, {})) {
        CZavuGridMergedCells* merged = queued->GetMerged();
        if (!merged->IsToDraw()) {
            continue;
        }
        merged->SetToDraw(false);
        // The main item, if it is shown: then the cell looks the same whichever part of it is painted.
        CZavuGridItem* main = queued->GetMergedMainItem();
        CZavuGridItem& item = main && !main->GetRect().IsRectEmpty() ? *main : *queued;
        // The rectangle spans all rows of the range and may reach out of the list, so on the
        // screen it is cut to the painted part.
        if (m_Grid.IsPrinting()) {
            m_Grid.PrintItem(dc, item, item.GetMergedRect());
        } else {
            m_Grid.DrawItem(dc, item, item.GetMergedRect(), m_Grid.GetPaintedArea() & m_Grid.GetListRect());
        }
    }
}
