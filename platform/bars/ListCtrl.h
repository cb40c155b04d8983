#pragma once

#include "platform/app/controls/ListCtrl.h"

/// A list whose rows the user sorts by clicking on column headers. The column is marked.
class CMFCListCtrl : public CListCtrl {
    DECLARE_DYNAMIC(CMFCListCtrl)

public:
    /// Shades the column that the rows are sorted by.
    void EnableMarkSortedColumn(BOOL mark = TRUE, BOOL redraw = TRUE);
    virtual void Sort(int column, BOOL ascending = TRUE, BOOL add = FALSE);
    void SetSortColumn(int column, BOOL ascending = TRUE, BOOL add = FALSE);
    void RemoveSortColumn() { SetSortColumn(-1); }
    int GetSortColumn() const { return m_nSorted; }
    BOOL IsSortAscending() const { return m_bAscending; }

    /// Compares two rows, given by their item data, as for ascending order.
    virtual int OnCompareItems(LPARAM first, LPARAM second, int column);

protected:
    BOOL OnColumnClick(NMHDR* header, LRESULT* result);
    DECLARE_MESSAGE_MAP()

private:
    int m_nSorted = -1;
    BOOL m_bAscending = TRUE;
    BOOL m_bMarked = FALSE;
};
