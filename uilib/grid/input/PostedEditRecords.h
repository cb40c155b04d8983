#pragma once

#include "uilib/grid/GridMessages.h"

/// Keeps the records of the messages that are posted at the end of edits. They outlive their grids, since a message
/// may be taken after its grid is gone.
class CZavuPostedEditRecords {
public:
    /// Posts the message with a copy of the record.
    static void Post(HWND owner, WPARAM controlId, const ZAVU_GRID_ITEM_INFO& record);
    static void Forget(const CZavuGridItem* item);
};
