#pragma once

#include "platform/bars/ListCtrl.h"

/// The record list: a click on a column's header sorts by it.
class CSortMFCListCtrl : public CMFCListCtrl {
    DECLARE_DYNAMIC(CSortMFCListCtrl)

public:
    /// By the texts, as they are written. The rows are told by their data.
    int OnCompareItems(LPARAM first, LPARAM second, int column) override;

protected:
    /// The rows that come next are not sorted.
    LRESULT OnDeleteAllItems(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()
};
