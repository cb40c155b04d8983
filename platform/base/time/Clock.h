#pragma once

#include "platform/base/Types.h"

// Milliseconds of real time that never run backwards, whatever happens to the calendar.
ULONGLONG GetTickCount64();
/// Starts again at 0 after 49 days: only differences count.
DWORD GetTickCount();

void Sleep(DWORD milliseconds);
