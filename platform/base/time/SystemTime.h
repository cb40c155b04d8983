#pragma once

#include <chrono>

#include "platform/base/Types.h"

/// Steps of 100 nanoseconds since 1601, in two halves.
struct FILETIME {
    DWORD dwLowDateTime;
    DWORD dwHighDateTime;
};

struct SYSTEMTIME {
    WORD wYear;
    WORD wMonth;
    WORD wDayOfWeek;  ///< 0 is Sunday
    WORD wDay;
    WORD wHour;
    WORD wMinute;
    WORD wSecond;
    WORD wMilliseconds;
};

FILETIME ToFileTime(std::chrono::system_clock::time_point time);
/// In universal time, as file times are.
BOOL FileTimeToSystemTime(const FILETIME* fileTime, SYSTEMTIME* systemTime);
BOOL FileTimeToLocalFileTime(const FILETIME* fileTime, FILETIME* localTime);

/// The user's clock now.
void GetLocalTime(SYSTEMTIME* time);

/// For tests: GetLocalTime, and all that asks for "now", answers this until it is set to null.
void SetFixedLocalTime(const SYSTEMTIME* time);

/// The fields in the user's time zone.
SYSTEMTIME ToLocalTime(std::time_t time);
