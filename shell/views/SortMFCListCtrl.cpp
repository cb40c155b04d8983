#include "shell/views/SortMFCListCtrl.h"

#include "platform/controls/views/ListViewMessages.h"

IMPLEMENT_DYNAMIC(CSortMFCListCtrl, CMFCListCtrl)

int CSortMFCListCtrl::OnCompareItems(LPARAM first, LPARAM second, int column) {
    const auto text = [this, column](LPARAM data) {
        LVFINDINFO wanted{};
        wanted.flags = LVFI_PARAM;
        wanted.lParam = data;
        return GetItemText(FindItem(&wanted), column);
    };
    return text(first).Compare(text(second).GetString());
}
