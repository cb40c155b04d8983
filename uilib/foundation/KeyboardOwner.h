#pragma once

#include "platform/windows/input/Input.h"

/// Who has the keyboard or, while a `CZavuKeyboardBorrower` has it, had it before. That window may be gone by now.
HWND GetKeyboardOwner();
