#pragma once

#include "platform/base/Types.h"

namespace windows {

/// Offers the program's windows to screen readers. Again calls do nothing.
void ServeAccessibility();
void ForgetAccessibility(HWND window);

/// Who comes to `window` hears what `text` says, another window that the keyboard doesn't lead to.
void DescribeWith(HWND window, HWND text);

}  // namespace windows
