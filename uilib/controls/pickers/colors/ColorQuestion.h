#pragma once

#include "platform/base/Types.h"

/// Runs the library's colour dialog, or the system's. False: the user has cancelled, and `result` is as it was.
bool AskForColor(COLORREF initial, bool systemDialog, COLORREF& result);
