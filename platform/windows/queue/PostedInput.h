#pragma once

#include <cstdint>

#include "platform/windows/input/Interruption.h"
#include "platform/windows/queue/MessageLoop.h"

namespace windows {

/// A message with a time and a place of its own. False: its window is gone.
bool Post(const MSG& message);

/// The number of the last input that has come until now.
std::uint64_t CountInput();
/// Back to its place: it was taken from the queue, and nobody has used it.
void ReturnInput(const Input& input);

}  // namespace windows
