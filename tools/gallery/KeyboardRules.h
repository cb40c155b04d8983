#pragma once

#include <string>

#include "platform/base/Types.h"

namespace gallery {

/// What the keyboard has come to while the program rests: it must be in a window that can use it, and an open question
/// must be one that can be answered. Empty when all is well.
std::string BrokenKeyboardRule();

}  // namespace gallery
