#pragma once

#include "platform/base/text/String.h"
#include "uilib/grid/GridTypes.h"

/// The part of a grid that sorts its rows and puts them into groups. Rows that compare equal keep their order.
class CZavuGridSorting {
public:
    // ---- sorting ----

    /// With `add`, in multi-sort mode, beside the other sort columns.
    virtual void SetSortColumn(int column, BOOL ascending = TRUE, BOOL add = FALSE);
    /// What a click on the column's header does.
    virtual void ToggleSortColumn(int column);
    /// Shows with the next layout.
    void RemoveSortColumn(int column);
    virtual BOOL IsSortingOn() const;
    virtual BOOL IsMarkSortedColumn() const;
    void EnableMarkSortedColumn(BOOL enable = TRUE, BOOL redraw = TRUE);

    // ---- grouping ----

    /// Answers the position, -1 when there is no such place.
    int InsertGroupByColumn(int position, int column);
    BOOL RemoveGroupByColumn(int column);
    BOOL IsGroupedByColumns() const;
    virtual BOOL CanGroupByColumn(int column) const;
    /// Rows with the same number are one group, in the order of the numbers. -1: the item's value decides.
    virtual int GetGroupValue(const CZavuGridRow* row, int column) const;
    virtual CString GetGroupName(int groupValue, int column) const;
    virtual void GetGroupCaption(CString& caption, int column, CZavuGridItem* item) const;
    /// Of a group row that the grid made. FALSE for other rows, and when it is empty.
    virtual BOOL GetGroupRowCaption(const CZavuGridRow* row, CString& caption) const;

    // ---- comparisons: below 0 when the first comes first ----

    virtual int CompareItemValues(CZavuGridItem* first, CZavuGridItem* second) const;
    /// In the column's direction.
    virtual int CompareRows(const CZavuGridRow* first, const CZavuGridRow* second, int column) const;
    virtual int CompareGroups(const CZavuGridRow* first, const CZavuGridRow* second, int column) const;
    /// By all group-by and sort columns.
    virtual int CompareRowsBySortKeys(const CZavuGridRow* first, const CZavuGridRow* second) const;

    // ---- among the parts of the grid ----

    /// Fills the ordered rows.
    virtual void RebuildGroups();
    /// The deepest level of groups that two rows have in common; -1: none, or no first row.
    int GetSharedGroupLevel(const CZavuGridRow* first, const CZavuGridRow* second) const;
    CString GetCaptionOfGroup(const CZavuGridRow* member, int column) const;

protected:
    explicit CZavuGridSorting(CZavuGridCtrl& grid) : m_Grid(grid) {}
    ~CZavuGridSorting() = default;

private:
    void Reorder();

    CZavuGridCtrl& m_Grid;
    std::vector<int> m_Keys;  ///< while the rows are sorted
};
