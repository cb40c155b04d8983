#pragma once

#include "platform/windows/input/DoubleClick.h"

/// Of a press on a button that closes something: it is the second one of a double click, and was meant for what the
/// first has closed. Another window may have come to that place, with such a button of its own. With `closesItself` the
/// pressed window is what closes: as long as it is there, all presses count.
inline bool IsLateClosingPress(const MSG& press, bool closesItself = false) {
    static MSG former{};
    const bool isSecond =
        windows::PressOf(press.message) != press.message ||
        (former.message != 0 && windows::AreDoubleClick(former.time, former.pt, press.time, press.pt));
    const bool isLate = isSecond && !(closesItself && former.hwnd == press.hwnd);
    former = isLate ? MSG{} : press;
    return isLate;
}
