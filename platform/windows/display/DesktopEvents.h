#pragma once

// What the desktop does with the program's windows.

#include "platform/desktop/Events.h"

namespace windows {

/// Events that must keep their order among each other.
bool IsInput(const desktop::Event& event);
/// Everything else: the windows concerned are told by messages.
void HandleNews(const desktop::Event& event);

}  // namespace windows
