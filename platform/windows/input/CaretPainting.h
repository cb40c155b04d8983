#pragma once

#include <optional>

#include "platform/base/Types.h"

namespace windows {

void ForgetCaret(HWND window);
/// While it stands, the window with the keyboard keeps its caret: others hear late that theirs has gone.
class CaretKeeper {
public:
    CaretKeeper() { ++count; }
    ~CaretKeeper() { --count; }
    CaretKeeper(const CaretKeeper&) = delete;
    CaretKeeper& operator=(const CaretKeeper&) = delete;

    static inline int count = 0;
};
/// None while the focused window has no caret.
std::optional<RECT> CaretOnScreen();
/// Tells the input method where typed text goes.
void ShowCaretToInputMethod();

}  // namespace windows
