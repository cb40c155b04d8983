#pragma once

#include <algorithm>

#include "platform/base/time/DateReader.h"
#include "uilib/planner/calendar/Dates.h"

/// What a field for dates and times shows, one beside the other.
enum class DatePart { None, CheckBox, Day, Month, Year, Hour, Minute, Designator, Second };
/// The same as pictures of dates have it.
inline constexpr std::u16string_view kPartLetters = u"  dMyHmts";

/// A date and time taken apart, with nothing missing. It may be impossible.
struct DateFields : WrittenDate {
    explicit DateFields(const COleDateTime& date) : DateFields(dates::Fields(date)) {}
    explicit DateFields(const SYSTEMTIME& time)
        : WrittenDate{time.wYear, time.wMonth, time.wDay, time.wHour, time.wMinute, time.wSecond} {}
    int DaysInMonth() const { return dates::LengthOf(dates::Month(year, month)); }
    /// The last day of a month stays the last, unless it was typed.
    void SetMonth(int other) {
        const bool staysLast = !isDayTyped && day == DaysInMonth();
        month = other;
        day = staysLast ? DaysInMonth() : day;
    }
    /// Seconds that nobody sees belong to the former time.
    void SetMinute(int other, bool hasSeconds) {
        minute = other;
        second = hasSeconds ? second : 0;
    }
    /// 0 is the morning.
    void SetHalfOfDay(int half) { hour = hour % kNoon + half * kNoon; }
    /// Somebody may have typed a day that the month lacks, or not all of a year.
    bool Exists() const { return !isYearCut && (!isDayTyped || day <= DaysInMonth()); }
    /// The nearest day that the month has.
    COleDateTime Date() const { return {year, month, std::min(day, DaysInMonth()), hour, minute, second}; }

    static constexpr int kNoon = 12;
    static constexpr int kFirstYear = 100;
    static constexpr int kLastYear = 9998;

    bool isDayTyped = false;
};
