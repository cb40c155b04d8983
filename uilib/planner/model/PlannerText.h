#pragma once

// Dates and times as the planner writes them, in the user's locale.

#include "platform/base/time/DateTime.h"

/// Such as "9:30AM", without a blank; with `defaultFormat` as the locale has it. Empty for what is not valid.
CString FormatPlannerTime(const COleDateTime& time, DWORD flags = TIME_NOSECONDS, BOOL defaultFormat = FALSE);
/// As appointments show it: "9:30am".
CString FormatAppointmentTime(const COleDateTime& time);
/// By a picture of `GetDateFormat`. Empty for what is not valid.
CString FormatPlannerDate(const COleDateTime& date, const CString& picture);
/// The end has its date only when it is a day or more away.
CString FormatInterval(const COleDateTime& start, const COleDateTime& end);
/// The two pictures in the order of the locale, with the separator between.
CString DayAndMonth(const CString& day, const CString& month, const CString& separator = u" ");

BOOL IsLocale24HourTime();
BOOL IsLocaleDayFirst();
BOOL IsLocaleDayLeadingZero();
CString GetTimeDesignator(BOOL morning);
CString GetTimeSeparator();
CString GetDateSeparator();
