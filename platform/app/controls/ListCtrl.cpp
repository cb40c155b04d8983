#include "platform/app/controls/ListCtrl.h"

int CListCtrl::InsertColumn(int column, LPCTSTR title, int format, int width, int subItem) {
    LVCOLUMN from{};
    from.mask = LVCF_TEXT | LVCF_FMT | (width >= 0 ? LVCF_WIDTH : 0) | (subItem >= 0 ? LVCF_SUBITEM : 0);
    from.fmt = format;
    from.cx = width;
    from.pszText = const_cast<LPTSTR>(title);
    from.iSubItem = subItem;
    return InsertColumn(column, &from);
}

int CListCtrl::InsertItem(UINT mask, int row, LPCTSTR text, UINT state, UINT stateMask, int image, LPARAM data) {
    LVITEM item{};
    item.mask = mask;
    item.iItem = row;
    item.pszText = const_cast<LPTSTR>(text);
    item.state = state;
    item.stateMask = stateMask;
    item.iImage = image;
    item.lParam = data;
    return InsertItem(&item);
}

int CListCtrl::GetItemText(int row, int column, LPTSTR buffer, int room) const {
    LVITEM item{};
    item.iSubItem = column;
    item.pszText = buffer;
    item.cchTextMax = room;
    return Ask(LVM_GETITEMTEXT, row, &item);
}

CString CListCtrl::GetItemText(int row, int column) const {
    CString text;
    // Nobody knows the length beforehand: more room until some is left.
    for (int room = 128;; room *= 2) {
        const int length = GetItemText(row, column, text.GetBuffer(room), room + 1);
        text.ReleaseBuffer(length);
        if (length < room) {
            return text;
        }
    }
}

BOOL CListCtrl::SetItemText(int row, int column, LPCTSTR text) {
    LVITEM item{};
    item.iSubItem = column;
    item.pszText = const_cast<LPTSTR>(text);
    return Ask(LVM_SETITEMTEXT, row, &item);
}

DWORD_PTR CListCtrl::GetItemData(int row) const {
    LVITEM item{};
    item.mask = LVIF_PARAM;
    item.iItem = row;
    GetItem(&item);
    return static_cast<DWORD_PTR>(item.lParam);
}

BOOL CListCtrl::SetItemData(int row, DWORD_PTR data) {
    LVITEM item{};
    item.mask = LVIF_PARAM;
    item.iItem = row;
    item.lParam = static_cast<LPARAM>(data);
    return SetItem(&item);
}

BOOL CListCtrl::SetItemState(int row, UINT state, UINT mask) {
    LVITEM item{};
    item.state = state;
    item.stateMask = mask;
    return Ask(LVM_SETITEMSTATE, row, &item);
}

POSITION CListCtrl::PositionAfter(int row) const {
    // One more than the row, so that the first one is not null.
    return reinterpret_cast<POSITION>(static_cast<INT_PTR>(GetNextItem(row, LVNI_SELECTED)) + 1);
}

int CListCtrl::GetNextSelectedItem(POSITION& position) const {
    const int row = static_cast<int>(reinterpret_cast<INT_PTR>(position)) - 1;
    position = PositionAfter(row);
    return row;
}

int CListCtrl::HitTest(CPoint point, UINT* flags) const {
    LVHITTESTINFO hit{point, 0, -1, 0};
    const int row = HitTest(&hit);
    if (flags) {
        *flags = hit.flags;
    }
    return row;
}
