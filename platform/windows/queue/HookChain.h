#pragma once

#include "platform/windows/queue/Hook.h"

namespace windows {

/// Calls the hooks of a kind, the last installed first. 0 when there is none or all let it pass.
LRESULT RunHooks(int kind, int code, WPARAM wParam, LPARAM lParam);

}  // namespace windows
