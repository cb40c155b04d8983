#pragma once

#include <functional>

namespace windows {

/// Runs the task from the message loop, in order. For what comes up in the middle of the desktop's own work and must
/// not open windows or wait there.
void RunLater(std::function<void()> task);

}  // namespace windows
