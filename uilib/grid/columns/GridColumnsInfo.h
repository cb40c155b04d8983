#pragma once

#include <map>
#include <memory>
#include <span>
#include <vector>

#include "uilib/foundation/GlobalData.h"
#include "uilib/grid/GridTypes.h"
#include "uilib/grid/columns/GridColumnsItem.h"

/// A grid's columns: their order and widths, and which of them sort and group.
///
/// A column is named by its index, which stays when columns are moved or hidden; its position counts the shown columns
/// from the left. An index out of range gets a neutral answer and changes nothing.
class CZavuGridColumnsInfo : public CObject {
    DECLARE_DYNAMIC(CZavuGridColumnsInfo)

public:
    void SetOwnerGrid(CZavuGridCtrl* grid) { m_pGrid = grid; }
    /// After a change of which columns are shown, or of their order.
    virtual void OnColumnsChanged() {}

    // ---- the columns ----

    /// Answers the position, -1 when there is no such place.
    int InsertColumn(int position, LPCTSTR name, int width, int image = -1, BOOL hideText = FALSE);
    void RemoveAllColumns();
    int GetColumnCount(BOOL shownOnly = FALSE) const {
        return static_cast<int>(shownOnly ? m_Shown.size() : m_Columns.size());
    }
    bool IsColumn(int column) const { return column >= 0 && column < GetColumnCount(); }
    /// For changing a column's settings; null out of range.
    CZavuGridColumnsItem* GetColumn(int column) const { return IsColumn(column) ? m_Columns[column].get() : nullptr; }

    CString GetColumnName(int column) const { return At(column).m_strName; }
    int GetColumnImage(int column) const { return At(column).m_iImage; }
    int GetColumnAlign(int column) const { return At(column).m_nAlign; }
    BOOL GetColumnTextWrap(int column) const { return At(column).m_bWrapText; }
    BOOL IsColumnTextHidden(int column) const { return At(column).m_bTextHidden; }
    int GetColumnItemOption(int column) const { return At(column).m_nItemOption; }
    BOOL IsColumnFixedWidth(int column) const { return !IsColumn(column) || At(column).m_bFixedWidth; }
    BOOL IsColumnStretchable(int column) const { return !IsColumnFixedWidth(column); }
    BOOL GetColumnMarkFlag(int column) const { return IsColumn(column) && At(column).m_bMarked; }
    const ZAVU_GRID_COLOR_DATA::ColorData& GetDataBarColors(int column) const { return At(column).m_DataBarColors; }
    BOOL IsColumnTextTruncated(int column) const { return At(column).m_bTextTruncated; }
    void SetColumnTextTruncated(int column, BOOL truncated);
    CWnd* GetColumnFilterEdit(int column) const { return At(column).m_pFilterEdit.get(); }
    void SetColumnFilterEdit(int column, std::unique_ptr<CWnd> edit);

    // ---- their order ----

    BOOL GetColumnVisible(int column) const { return IndexToOrder(column) >= 0; }
    BOOL SetColumnVisible(int column, BOOL show = TRUE);
    /// Moves a shown column to a position.
    BOOL SetColumnOrder(int position, int column);
    /// The indexes of the shown columns from left to right.
    const std::vector<int>& GetShownColumns() const { return m_Shown; }
    /// Those from one column to another, both included, whichever comes first. None when one of the two is hidden.
    std::span<const int> GetColumnsBetween(int column, int other) const;
    /// -1 for a hidden column.
    int IndexToOrder(int column) const { return IsColumn(column) ? m_Positions[column] : -1; }
    int OrderToIndex(int position) const {
        return position >= 0 && position < GetColumnsEnd() ? m_Shown[position] : -1;
    }
    int GetFirstVisibleColumn() const { return OrderToIndex(0); }
    int GetLastVisibleColumn() const { return OrderToIndex(GetColumnsEnd() - 1); }
    // A walk from position 0 to the end.
    int GetColumnsEnd() const { return GetColumnCount(TRUE); }
    int GetNextColumn(int& position) const { return position < GetColumnsEnd() ? OrderToIndex(position++) : -1; }
    /// Answers how many were written; `count` -1: there is room for all.
    int GetOrderArray(int* columns, int count = -1) const;
    /// The one that carries the tree's indents.
    int GetTreeColumn() const;

    // ---- their widths, on the screen ----

    int GetColumnWidth(int column) const;
    BOOL SetColumnWidth(int column, int width);
    /// Brings the width within the column's limits. FALSE: it cannot change.
    BOOL CheckColumnWidth(int column, int& width) const;
    BOOL GetColumnWidthLimits(int column, int& minimum, int& maximum) const;
    int GetColumnAutoWidth(int column) const;
    int GetMinColumnWidth(int column) const;
    /// The shown columns are fitted to the width of the rows area.
    void EnableStretchMode(BOOL enable = TRUE) {
        FindSpans();
        m_bStretch = enable != FALSE;
    }
    BOOL IsStretchMode() const { return m_bStretch; }
    /// In stretch mode only the columns right of `resized` give or take room.
    void RecalcColumnsWidth(int available, int resized = -1);
    /// With the room of the tree's indents.
    int GetTotalWidth() const {
        FindSpans();
        return m_nTotalWidth;
    }
    int GetFirstMarkedColumnOffset() const;

    /// Where a column lies, counted from the left edge of the first one, as of the last change of widths or order.
    struct Span {
        int left = 0;
        int width = 0;  ///< with the room of the tree's indents; 0 while hidden
        bool isFrozen = false;
        bool isTree = false;
    };
    const std::vector<Span>& GetSpans() const {
        FindSpans();
        return m_Spans;
    }
    Span GetSpan(int column) const { return IsColumn(column) ? GetSpans()[column] : Span(); }

    /// So many columns at the left do not scroll; -1: none.
    void SetFreezeColumns(int count);
    int GetFreezeColumnCount() const { return m_nFrozenCount; }
    BOOL IsFreezeColumn(int column) const { return GetSpan(column).isFrozen; }
    int GetFreezeOffset() const {
        FindSpans();
        return m_nFrozenWidth;
    }
    /// Finds the spans and the frozen width anew.
    void RecalcFreezeOffset();

    // ---- sorting and grouping; the grid's own operations, such as `InsertGroupByColumn`, also reorder the rows ----

    void EnableMultiSort(BOOL enable = TRUE) { m_bMultiSort = enable != FALSE; }
    BOOL IsMultiSort() const { return m_bMultiSort; }
    void SetSortColumn(int column, BOOL ascending = TRUE, BOOL add = FALSE);
    void RemoveSortColumn(int column);
    /// 1 ascending, -1 descending, 0 not sorted.
    int GetColumnState(int column) const { return At(column).m_nSortState; }
    int GetSortColumnCount() const;
    /// -1 when there is none, and in multi-sort mode.
    int GetSortColumn() const;

    /// Answers the position, -1 when there is no such place. A column that groups already is moved there.
    int InsertGroupColumn(int position, int column);
    BOOL RemoveGroupColumn(int column);
    BOOL IsGroupColumn(int column) const { return GetGroupColumnPos(column) >= 0; }
    int GetGroupColumnCount() const { return static_cast<int>(m_Groups.size()); }
    int GetGroupColumn(int position) const;
    int GetGroupColumnPos(int column) const;
    /// The keys by which rows are ordered: the groups from the outermost, then the sort columns from the left.
    std::vector<int> GetGroupAndSortColumns() const;
    int GetGroupAndSortColumns(int* columns, int count = -1) const;

    // ---- what the user arranged ----

    struct Arrangement {
        std::vector<int> visible;
        std::vector<int> widths;
        std::vector<int> order;  ///< empty: by index
        std::vector<int> groups;
        std::map<int, int> sorting;
    };
    Arrangement GetArrangement() const;
    /// Entries that make no sense are dropped. False, and nothing changes, when it is for another number of columns.
    bool SetArrangement(const Arrangement& arrangement);

    // ---- the header ----

    /// Empty for a hidden column; for an index behind the last one, the rest of the header.
    void GetColumnRect(int column, CRect& rect) const;
    /// Within so much of the line between two columns, on each side, the mouse moves that line.
    static int GetEdgeMargin() { return GlobalData().Scale(2); }
    /// -1 when the point is on no column, or with `resizeOnly` on no column's right edge.
    int HitTestColumn(CPoint point, BOOL resizeOnly = FALSE, int resizeMargin = GetEdgeMargin(),
                      GridHeaderArea* area = nullptr) const;
    void SetHighlightColumn(int column) { m_nHotColumn = column; }
    int GetHighlightColumn() const { return m_nHotColumn; }
    void SetHighlightColumnBtn(int column) { m_nHotButton = column; }
    int GetHighlightColumnBtn() const { return m_nHotButton; }
    /// The name if it was cut when it was last drawn.
    virtual void GetColumnToolTip(int column, CPoint point, CString& text) const;

    /// Pictures stay at the left whatever the alignment, and show in the group-by box too.
    bool m_bImagesLeft = false;
    /// A header is being drawn into the window that follows a drag.
    bool m_bDrawingDragged = false;
    static int GetUsualMargin();
    virtual void DrawColumn(CDC* dc, int column, CRect rect, int textMargin = GetUsualMargin(),
                            int arrowMargin = GetUsualMargin(), BOOL printing = FALSE, BOOL noSortArrow = FALSE,
                            BOOL inGroupByBox = FALSE);
    virtual void PrintColumn(CDC* dc, int column, CRect rect, CRect clip);

private:
    /// A column with nothing set stands in for those that are not there.
    const CZavuGridColumnsItem& At(int column) const { return IsColumn(column) ? *m_Columns[column] : Missing(); }
    static const CZavuGridColumnsItem& Missing();
    void ShiftColumnIndexes(int position);
    void ShowInserted(int column);
    /// If they are not known: of many columns that are inserted, nobody asks until the last one is there.
    void FindSpans() const;
    /// Brings the shown columns in step with the columns' own flags. The rows are sorted anew if they were by other
    /// keys, those of `GetGroupAndSortColumns` before the change.
    void UpdateOrder(const std::vector<int>& formerKeys);
    int GetNaturalWidth(int column) const;
    int GetHierarchyOffset() const;
    int Zoomed(int width) const;
    void FitWidths(int target, int resizedPosition);
    void DrawImage(CDC* dc, int column, CRect& rect, int reserve) const;
    void DrawCaption(CDC* dc, int column, const CRect& rect, bool isOnHeader, bool inGroupByBox);
    UINT GetCaptionFormat(int column) const;

    CZavuGridCtrl* m_pGrid = nullptr;
    std::vector<std::unique_ptr<CZavuGridColumnsItem>> m_Columns;
    std::vector<int> m_Shown;
    std::vector<int> m_Positions;  ///< by index
    bool m_bOwnOrder = false;      ///< columns were moved: one that is shown again goes to the end
    mutable bool m_bSpansKnown = true;
    mutable std::vector<Span> m_Spans;
    std::vector<int> m_Groups;
    bool m_bStretch = false;
    bool m_bMultiSort = false;
    mutable int m_nTotalWidth = 0;
    int m_nFrozenCount = -1;
    mutable int m_nFrozenWidth = 0;
    int m_nHotColumn = -1;
    int m_nHotButton = -1;
};
