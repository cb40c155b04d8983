#pragma once

#include <algorithm>
#include <string_view>

#include "uilib/planner/calendar/Dates.h"

/// What a field for dates and times shows, one beside the other.
enum class DatePart { None, CheckBox, Day, Month, Year, Hour, Minute, Designator, Second };

/// As pictures of dates have them; t is AM or PM.
inline constexpr std::u16string_view kPartLetters = u"  dMyHmts";

constexpr char16_t LetterOf(DatePart part) {
    return kPartLetters[static_cast<std::size_t>(part)];
}
constexpr DatePart PartOf(char16_t letter) {
    return static_cast<DatePart>(kPartLetters.find(letter));
}

constexpr bool IsOfDate(DatePart part) {
    return part == DatePart::Day || part == DatePart::Month || part == DatePart::Year;
}

constexpr bool IsOfTime(DatePart part) {
    return part >= DatePart::Hour;
}

/// A date taken apart. It may be impossible.
struct DateFields {
    explicit DateFields(const COleDateTime& date) {
        const SYSTEMTIME time = dates::Fields(date);
        year = time.wYear;
        month = time.wMonth;
        day = time.wDay;
        hour = time.wHour;
        minute = time.wMinute;
        second = time.wSecond;
    }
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
    /// Somebody may have typed a day that the month lacks.
    bool Exists() const { return !isDayTyped || day <= DaysInMonth(); }
    /// The nearest day that the month has.
    COleDateTime Date() const { return {year, month, std::min(day, DaysInMonth()), hour, minute, second}; }

    static constexpr int kNoon = 12;
    static constexpr int kFirstYear = 100;
    static constexpr int kLastYear = 9998;

    int year, month, day, hour, minute, second;
    bool isDayTyped = false;
};
