#pragma once

#include <compare>
#include <concepts>
#include <ctime>
#include <functional>

#include "platform/base/objects/Archive.h"
#include "platform/base/time/Locale.h"

/// Days since 30 December 1899, the time of day as their fraction. Before that day the fraction still counts forward:
/// -1.25 is 6 o'clock on 29 December.
using DATE = double;

BOOL VariantTimeToSystemTime(DATE date, SYSTEMTIME* time);

/// A length of time, also a negative one.
class COleDateTimeSpan {
public:
    enum DateTimeSpanStatus { valid = 0, invalid = 1, null = 2 };

    COleDateTimeSpan() = default;
    COleDateTimeSpan(double days) : m_span(days) { CheckRange(); }
    /// Rounded to whole seconds.
    COleDateTimeSpan(LONG days, int hours, int minutes, int seconds) { SetDateTimeSpan(days, hours, minutes, seconds); }
    void SetDateTimeSpan(LONG days, int hours, int minutes, int seconds);

    DateTimeSpanStatus GetStatus() const { return m_status; }
    void SetStatus(DateTimeSpanStatus status) { m_status = status; }

    // The parts, all with the span's sign.
    LONG GetDays() const { return static_cast<LONG>(Seconds() / 86400); }
    int GetHours() const { return static_cast<int>(Seconds() / 3600 % 24); }
    int GetMinutes() const { return static_cast<int>(Seconds() / 60 % 60); }
    int GetSeconds() const { return static_cast<int>(Seconds() % 60); }
    // The whole span in one unit.
    double GetTotalDays() const { return m_span; }
    double GetTotalHours() const { return m_span * 24; }
    double GetTotalMinutes() const { return m_span * 1440; }
    double GetTotalSeconds() const { return static_cast<double>(Seconds()); }

    COleDateTimeSpan operator+(const COleDateTimeSpan& other) const { return Combine(other, m_span + other.m_span); }
    COleDateTimeSpan operator-(const COleDateTimeSpan& other) const { return Combine(other, m_span - other.m_span); }
    COleDateTimeSpan operator-() const { return Combine(*this, -m_span); }
    COleDateTimeSpan& operator+=(const COleDateTimeSpan& other) { return *this = *this + other; }
    COleDateTimeSpan& operator-=(const COleDateTimeSpan& other) { return *this = *this - other; }

    /// Two that are null are equal; one that is invalid equals nothing and is neither less nor greater.
    bool operator==(const COleDateTimeSpan& other) const;
    std::partial_ordering operator<=>(const COleDateTimeSpan& other) const;

    double m_span = 0;
    DateTimeSpanStatus m_status = valid;

private:
    std::int64_t Seconds() const;
    void CheckRange();
    COleDateTimeSpan Combine(const COleDateTimeSpan& other, double days) const;
};

/// A date with its time, to the second, from the year 100 to 9999. What does not exist is invalid and never rolled over
/// into another day.
class COleDateTime {
public:
    enum DateTimeStatus { valid = 0, invalid = 1, null = 2 };

    COleDateTime() = default;
    /// Kept as it is: the same number gives the same moment back.
    COleDateTime(DATE date) : m_dt(date) { CheckRange(); }
    COleDateTime(const SYSTEMTIME& time);
    /// In the user's time zone. Other numbers are a DATE.
    template <std::same_as<std::time_t> Time>
    explicit COleDateTime(Time time) : COleDateTime(ToLocalTime(time)) {}
    COleDateTime(int year, int month, int day, int hour, int minute, int second) {
        SetDateTime(year, month, day, hour, minute, second);
    }
    static COleDateTime GetCurrentTime();

    // These answer the new status.
    int SetDateTime(int year, int month, int day, int hour, int minute, int second);
    int SetDate(int year, int month, int day) { return SetDateTime(year, month, day, 0, 0, 0); }
    /// The time of day alone, on day 0.
    int SetTime(int hour, int minute, int second);
    /// Reads a date, a time or both as the user writes them, months also by name, and years first in the order
    /// year-month-day. What `Format` has written gives the same moment back. FALSE, and invalid, if it is none.
    BOOL ParseDateTime(LPCWSTR text);

    DateTimeStatus GetStatus() const { return m_status; }
    void SetStatus(DateTimeStatus status) { m_status = status; }

    // -1 unless valid.
    int GetYear() const;
    int GetMonth() const;
    int GetDay() const;
    int GetHour() const;
    int GetMinute() const;
    int GetSecond() const;
    int GetDayOfWeek() const;  ///< 1 is Sunday

    /// The C library's date language, names in the run-time locale, where a month has the form that it has beside the
    /// day's number ("%d") or by itself. Empty when null, "Invalid DateTime." when invalid.
    CString Format(LPCWSTR format) const;
    /// The user's short date and time; the date alone at midnight, the time alone on day 0.
    CString Format(DWORD flags = 0, LCID locale = LOCALE_USER_DEFAULT) const;

    // Rounded to whole seconds, so that the same moment reached in two ways is equal.
    COleDateTime operator+(const COleDateTimeSpan& span) const { return Moved(span, 1); }
    COleDateTime operator-(const COleDateTimeSpan& span) const { return Moved(span, -1); }
    COleDateTime& operator+=(const COleDateTimeSpan& span) { return *this = *this + span; }
    COleDateTime& operator-=(const COleDateTimeSpan& span) { return *this = *this - span; }
    COleDateTimeSpan operator-(const COleDateTime& other) const;

    /// Two that are null are equal; one that is invalid equals nothing. Only valid ones are less or greater.
    bool operator==(const COleDateTime& other) const;
    std::partial_ordering operator<=>(const COleDateTime& other) const;

    DATE m_dt = 0;
    DateTimeStatus m_status = valid;

private:
    void CheckRange();
    COleDateTime Moved(const COleDateTimeSpan& span, int direction) const;
};

template <>
struct std::hash<COleDateTime> {
    std::size_t operator()(const COleDateTime& date) const {
        return date.m_status == COleDateTime::valid ? std::hash<DATE>()(date.m_dt) : 0;
    }
};

/// The status in 32 bits, then the value.
CArchive& operator<<(CArchive& archive, const COleDateTime& date);
CArchive& operator>>(CArchive& archive, COleDateTime& date);
CArchive& operator<<(CArchive& archive, const COleDateTimeSpan& span);
CArchive& operator>>(CArchive& archive, COleDateTimeSpan& span);

/// The run-time locale, which only `COleDateTime::Format` reads: "C" at the start, or the user's under the name of its
/// language and country in English, such as "German_Austria"; an empty name also means the user's. Other names change
/// nothing and answer null; a null name asks for the current one.
LPCWSTR _wsetlocale(int category, LPCWSTR name);
