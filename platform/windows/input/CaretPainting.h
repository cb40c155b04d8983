#pragma once

#include "platform/base/Types.h"

namespace windows {

/// While a window paints, its caret is off the screen.
void SuspendCaret(HWND window);
void ResumeCaret(HWND window);
void ForgetCaret(HWND window);
/// Tells the input method where typed text goes.
void ShowCaretToInputMethod();

}  // namespace windows
