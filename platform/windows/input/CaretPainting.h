#pragma once

#include <optional>

#include "platform/base/Types.h"

namespace windows {

/// While a window paints, its caret is off the screen.
void SuspendCaret(HWND window);
void ResumeCaret(HWND window);
void ForgetCaret(HWND window);
/// None while the focused window has no caret.
std::optional<RECT> CaretOnScreen();
/// Tells the input method where typed text goes.
void ShowCaretToInputMethod();

}  // namespace windows
