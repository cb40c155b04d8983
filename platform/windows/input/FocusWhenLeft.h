#pragma once

#include "platform/base/Types.h"

namespace windows {

/// Who had the keyboard when the user went to another program, and gets it back; null as soon as anybody has it again.
/// The window finds itself here while it hears that the keyboard goes and that it returns: what is being typed goes on.
HWND GetFocusWhenLeft();

}  // namespace windows
