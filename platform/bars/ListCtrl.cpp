/*
 * Sorts the rows by the column whose header is clicked, and marks column and direction there. Sort
 * stores both before it starts, because the comparison reads them back from the list.
 */
#include "platform/bars/ListCtrl.h"

#include "platform/app/core/Handlers.h"

IMPLEMENT_DYNAMIC(CMFCListCtrl, CListCtrl)

BEGIN_MESSAGE_MAP(CMFCListCtrl, CListCtrl)
ON_NOTIFY_REFLECT_EX(LVN_COLUMNCLICK, OnColumnClick)
END_MESSAGE_MAP()

void CMFCListCtrl::EnableMarkSortedColumn(BOOL mark, BOOL redraw) {
    m_bMarked = mark;
    // -1 takes the mark away; m_nSorted stays, so marking can return later.
    SetSelectedColumn(mark ? m_nSorted : -1);
    if (redraw) {
        Invalidate();
    }
}

void CMFCListCtrl::SetSortColumn(int column, BOOL ascending, BOOL) {
    m_nSorted = column;
    m_bAscending = ascending;
    CHeaderCtrl* const header = GetHeaderCtrl();
    for (int index = 0; header && index < header->GetItemCount(); ++index) {
        HDITEM item{};
        item.mask = HDI_FORMAT;
        header->GetItem(index, &item);
        // Both arrows are cleared on each column, which removes the former one; the format is read
        // first to keep its other bits, such as alignment.
        item.fmt &= ~(HDF_SORTUP | HDF_SORTDOWN);
        item.fmt |= index != column ? 0 : ascending ? HDF_SORTUP : HDF_SORTDOWN;
        header->SetItem(index, &item);
    }
    SetSelectedColumn(m_bMarked ? column : -1);
}

void CMFCListCtrl::Sort(int column, BOOL ascending, BOOL add) {
    const CWaitCursor wait;
    SetSortColumn(column, ascending, add);
    SortItems(
        [](LPARAM first, LPARAM second, LPARAM parameter) {
            auto& list = *reinterpret_cast<CMFCListCtrl*>(parameter);
            const int order = list.OnCompareItems(first, second, list.m_nSorted);
            // Descending order is the same comparison with its sign turned.
            return list.m_bAscending ? order : -order;
        },
        reinterpret_cast<DWORD_PTR>(this));
}

int CMFCListCtrl::OnCompareItems(LPARAM first, LPARAM second, int) {
    // Rows keep the order in which they were numbered.
    return first < second ? -1 : first > second ? 1 : 0;
}

BOOL CMFCListCtrl::OnColumnClick(NMHDR* header, LRESULT*) {
    const int column = reinterpret_cast<const NMLISTVIEW*>(header)->iSubItem;
    // A first click on column 2 sorts it ascending, a second descending, a third ascending again;
    // a different column starts ascending.
    Sort(column, column != m_nSorted || !m_bAscending);
    // The parent may want to know of it, too.
    return FALSE;
}
