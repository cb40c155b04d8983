#pragma once

// Keys by number: their scan codes, names and what they type.

#include <string>

#include "platform/windows/input/Input.h"

namespace windows {

/// Posted for F1; the default procedure makes WM_HELP of it.
inline constexpr UINT kHelpKeyMessage = 0x004D;

/// Remembers what a key typed, so that questions about keys follow the user's layout.
void LearnKey(int virtualKey, bool shift, const std::u16string& text);

}  // namespace windows
