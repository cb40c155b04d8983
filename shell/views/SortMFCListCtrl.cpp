#include "shell/views/SortMFCListCtrl.h"

#include "platform/app/core/Handlers.h"
#include "platform/controls/views/ListViewMessages.h"

IMPLEMENT_DYNAMIC(CSortMFCListCtrl, CMFCListCtrl)

BEGIN_MESSAGE_MAP(CSortMFCListCtrl, CMFCListCtrl)
ON_MESSAGE(LVM_DELETEALLITEMS, OnDeleteAllItems)
END_MESSAGE_MAP()

LRESULT CSortMFCListCtrl::OnDeleteAllItems(WPARAM, LPARAM) {
    SetSortColumn(-1);
    return Default();
}

int CSortMFCListCtrl::OnCompareItems(LPARAM first, LPARAM second, int column) {
    const auto text = [this, column](LPARAM data) {
        LVFINDINFO wanted{};
        wanted.flags = LVFI_PARAM;
        wanted.lParam = data;
        return GetItemText(FindItem(&wanted), column);
    };
    return text(first).Compare(text(second).GetString());
}
