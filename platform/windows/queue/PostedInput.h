#pragma once

#include "platform/windows/queue/MessageLoop.h"

namespace windows {

/// A message with a time and a place of its own. False: its window is gone.
bool Post(const MSG& message);

}  // namespace windows
