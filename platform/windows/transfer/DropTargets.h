#pragma once

#include "platform/base/Types.h"

namespace windows {

/// A window that ends takes no more drops.
void ForgetDropTarget(HWND window);

}  // namespace windows
