#pragma once

#include "platform/windows/queue/MessageLoop.h"

namespace windows {

/// Work of the layer itself: runs while messages are awaited and makes none. 0 milliseconds end it.
void RunRegularly(void (*work)(), UINT milliseconds);

/// The timer that is due for longest, as WM_TIMER; runs the layer's own work on the way. With `remove` its next time
/// is set.
bool TakeTimer(HWND window, MSG& message, bool remove);
/// When the timer of such a message was set. 0: it is gone.
ULONGLONG TimeOfSetting(const MSG& message);
/// -1 when there is no timer.
int MillisecondsToNextTimer();
void ForgetTimers(HWND window);
std::size_t TimerCount();

}  // namespace windows
