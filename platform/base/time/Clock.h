#pragma once

#include "platform/base/Types.h"

// Milliseconds of real time that never run backwards, whatever happens to the calendar.
ULONGLONG GetTickCount64();
/// Starts again at 0 after 49 days: only differences count.
DWORD GetTickCount();

void Sleep(DWORD milliseconds);

/// For runs that must take the same course every time, and no time for waiting: from now on the clock moves only by
/// `Sleep`, which returns at once, and a little each time it is read.
void SimulateClock();
bool IsClockSimulated();
