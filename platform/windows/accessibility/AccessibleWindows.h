#pragma once

#include "platform/base/Types.h"

namespace windows {

/// Offers the program's windows to screen readers. Again calls do nothing.
void ServeAccessibility();
void ForgetAccessibility(HWND window);

}  // namespace windows
