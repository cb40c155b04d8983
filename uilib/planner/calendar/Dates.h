#pragma once

#include <cstdint>

#include "platform/base/time/DateTime.h"

/// Reckoning with dates in whole days and seconds, so that a moment reached in two ways is always the same number.
///
/// A day is its number since 30 December 1899, a month its number since January of the year 0. Weekdays count from 0
/// for Sunday. A `COleDateTime` as it is constructed, 0.0, means "no date".
namespace dates {

inline constexpr int kDaysPerWeek = 7;
inline constexpr int kMonthsPerYear = 12;
inline constexpr int kHoursPerDay = 24;
inline constexpr int kSecondsPerMinute = 60;
inline constexpr int kMinutesPerHour = 60;
inline constexpr int kSecondsPerHour = 3'600;
inline constexpr int kMinutesPerDay = 1'440;
inline constexpr int kSecondsPerDay = 86'400;
inline constexpr int kFirstDay = -657'434;  ///< 1 January 100
inline constexpr int kLastDay = 2'958'465;  ///< 31 December 9999

/// Rounds towards minus infinity; the divisor is positive.
template <class Number>
constexpr Number FloorDivide(Number value, int divisor) {
    return (value >= 0 ? value : value - divisor + 1) / divisor;
}
/// Never negative.
constexpr int Modulo(int value, int divisor) {
    return value - FloorDivide(value, divisor) * divisor;
}

// ---- moments ----

/// Its status says so, and its value is a date.
bool IsValid(const COleDateTime& date);
/// Valid, and not "no date".
inline bool IsSet(const COleDateTime& date) {
    return date.m_dt != 0 && IsValid(date);
}
/// Since day 0; 0 for what is not valid.
std::int64_t Seconds(const COleDateTime& date);
/// Invalid outside the years 100 to 9999.
COleDateTime FromSeconds(std::int64_t seconds);
int Day(const COleDateTime& date);
int SecondOfDay(const COleDateTime& date);
inline int MinuteOfDay(const COleDateTime& date) {
    return SecondOfDay(date) / kSecondsPerMinute;
}
/// The seconds may reach into other days.
inline COleDateTime At(int day, std::int64_t second = 0) {
    return FromSeconds(std::int64_t{day} * kSecondsPerDay + second);
}
inline COleDateTime EndOf(int day) {
    return At(day, kSecondsPerDay - 1);
}
inline COleDateTime Midnight(const COleDateTime& date) {
    return IsValid(date) ? At(Day(date)) : date;
}
inline COleDateTime AddSeconds(const COleDateTime& date, std::int64_t seconds) {
    return IsValid(date) ? FromSeconds(Seconds(date) + seconds) : date;
}
inline COleDateTime AddDays(const COleDateTime& date, int days) {
    return AddSeconds(date, std::int64_t{days} * kSecondsPerDay);
}
/// Full periods of 24 hours; negative when `to` comes first.
inline int WholeDays(const COleDateTime& from, const COleDateTime& to) {
    return static_cast<int>((Seconds(to) - Seconds(from)) / kSecondsPerDay);
}
inline COleDateTimeSpan SpanOf(std::int64_t seconds) {
    return static_cast<double>(seconds) / kSecondsPerDay;
}
/// 0 for what is not valid.
std::int64_t Seconds(const COleDateTimeSpan& span);
int Today();
SYSTEMTIME Fields(const COleDateTime& date);

// ---- weeks ----

constexpr int Weekday(int day) {
    return Modulo(day + 6, kDaysPerWeek);
}
/// The day's place in a week that begins on `firstWeekday`.
constexpr int Column(int day, int firstWeekday) {
    return Modulo(Weekday(day) - firstWeekday, kDaysPerWeek);
}
constexpr int WeekStart(int day, int firstWeekday) {
    return day - Column(day, firstWeekday);
}

// ---- months ----

/// `month` from 1 to 12.
constexpr int Month(int year, int month) {
    return year * kMonthsPerYear + month - 1;
}
constexpr int YearOf(int month) {
    return FloorDivide(month, kMonthsPerYear);
}
/// From 1 to 12.
constexpr int MonthOfYear(int month) {
    return Modulo(month, kMonthsPerYear) + 1;
}
int MonthOf(int day);
inline int MonthOf(const COleDateTime& date) {
    return MonthOf(Day(date));
}
int FirstDayOf(int month);
int LengthOf(int month);
/// From 1.
inline int DayOfMonth(int day) {
    return day - FirstDayOf(MonthOf(day)) + 1;
}
/// The month's last day where it has fewer.
int DayIn(int month, int dayOfMonth);

constexpr int kUsualWeeksOfMonth = 5;
/// How many weeks from `firstDay` on show all of the month; not fewer than usual, so that months look alike.
int WeeksOfMonth(int month, int firstDay);

}  // namespace dates
