#pragma once

// Names that are typed letter by letter end with a pause. It is one that the user makes: a busy program hears of the
// letters later.

#include "platform/base/Types.h"

namespace windows {

/// When the user pressed the key that is being handled. Now, where there is none, as for what a program types itself.
DWORD TypingTime();
/// Whether there is one.
bool IsKeyHandled();
/// Whether a name has ended between these typing times of two letters.
inline bool IsAfterPause(DWORD lastTime, DWORD time) {
    constexpr int kPause = 1000;
    // What a program has typed can be newer than keys that waited.
    return static_cast<int>(time - lastTime) >= kPause;
}

}  // namespace windows
