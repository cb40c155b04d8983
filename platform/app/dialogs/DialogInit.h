#pragma once

#include "platform/base/Types.h"

/// Gives a dialog's lists the items that the resources have for the template of this name. A row names the control and
/// LB_ADDSTRING or CB_ADDSTRING, and ends its text with 0:
///
///     IDD_ORDER DLGINIT BEGIN IDC_SIZE, CB_ADDSTRING, "Small", 0, IDC_SIZE, CB_ADDSTRING, "Large", 0 END
///
/// TRUE also when there is no such resource; FALSE at a row that is cut off or names another message.
BOOL ExecuteDlgInit(HWND dialog, LPCTSTR templateName);
