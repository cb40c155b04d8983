#pragma once

// The library's four patterns. Their weeks begin on Monday, whatever the planner shows. Values out of range are
// brought into it.

#include "uilib/planner/model/RecurrenceBaseRule.h"

/// Every n days, or every day from Monday to Friday.
class CZavuRecurrenceRuleDaily : public CZavuRecurrenceBaseRule {
    DECLARE_SERIAL(CZavuRecurrenceRuleDaily)

public:
    enum : int { kEveryNDays, kEveryWeekday };

    int GetKind() const { return m_nKind; }
    void SetKind(int kind) { m_nKind = kind; }
    int GetInterval() const { return m_nInterval; }
    void SetInterval(int days);

    void CorrectStart() override;
    COleDateTime GetNextOccurrence(const COleDateTime& date) const override;

protected:
    std::vector<int> GetPattern() const override { return {m_nKind, m_nInterval}; }
    void SetPattern(std::span<const int> values) override;
    int GetDefaultID() const override { return ZAVU_RECURRENCE_RULE_DAILY; }
    Period GetPeriod() const override;

private:
    int m_nKind = kEveryNDays;
    int m_nInterval = 1;
};

/// On some weekdays of every n-th week. The series begins on the lowest of them.
class CZavuRecurrenceRuleWeekly : public CZavuRecurrenceBaseRule {
    DECLARE_SERIAL(CZavuRecurrenceRuleWeekly)

public:
    enum : DWORD {
        kMonday = 1,
        kTuesday = 2,
        kWednesday = 4,
        kThursday = 8,
        kFriday = 16,
        kSaturday = 32,
        kSunday = 64
    };

    int GetInterval() const { return m_nInterval; }
    void SetInterval(int weeks);
    DWORD GetDays() const { return m_dwDays; }
    /// A mask without any weekday changes nothing.
    void SetDays(DWORD mask);

    // These answer single bits.
    DWORD GetFirstDay() const;
    /// Monday's when no chosen day follows in the week.
    DWORD GetNextDay(DWORD bit) const;
    DWORD GetLastDay() const;
    int GetDaysCount() const;
    /// Days of the week as in COleDateTime; 0 for what is not one weekday's bit.
    static int DayBitToDayOfWeek(DWORD bit);
    static DWORD DayOfWeekToDayBit(int dayOfWeek);

    void CorrectStart() override;
    COleDateTime GetNextOccurrence(const COleDateTime& date) const override;

protected:
    std::vector<int> GetPattern() const override { return {m_nInterval, static_cast<int>(m_dwDays)}; }
    void SetPattern(std::span<const int> values) override;
    int GetDefaultID() const override { return ZAVU_RECURRENCE_RULE_WEEKLY; }
    Period GetPeriod() const override;

private:
    std::int64_t NumberOf(int day) const;

    int m_nInterval = 1;
    DWORD m_dwDays = kMonday;
};

/// What the monthly and the yearly rule share: the day in a month is given by its number, or as "the last Friday".
class CZavuRecurrenceRuleInMonth : public CZavuRecurrenceBaseRule {
public:
    enum : int { kByNumber, kByOrdinal };
    enum : int { kFirst, kSecond, kThird, kFourth, kLast };
    enum : int { kDay, kWeekday, kWeekendDay, kMonday, kTuesday, kWednesday, kThursday, kFriday, kSaturday, kSunday };

    int GetKind() const { return m_nKind; }
    void SetKind(int kind) { m_nKind = kind; }
    /// In a month that has fewer days it is the last.
    int GetDay() const { return m_nDay; }
    void SetDay(int day);
    int GetOrdinal() const { return m_nOrdinal; }
    void SetOrdinal(int ordinal);
    int GetDayKind() const { return m_nDayKind; }
    void SetDayKind(int dayKind);

protected:
    // Months are numbers as in Dates.h.
    /// May lie past the month's end.
    int DayOfMonth(int month) const;
    COleDateTime OccurrenceIn(int month) const;

private:
    int m_nKind = kByNumber;
    int m_nDay = 1;
    int m_nOrdinal = kFirst;
    int m_nDayKind = kDay;
};

/// In every n-th month. Each kind has an interval of its own.
class CZavuRecurrenceRuleMonthly : public CZavuRecurrenceRuleInMonth {
    DECLARE_SERIAL(CZavuRecurrenceRuleMonthly)

public:
    int GetInterval(int kind) const { return m_Intervals[kind != kByNumber]; }
    void SetInterval(int kind, int months);
    /// The day of the month, before it is cut to the month's length.
    int GetOccurrenceDay(int month, int year) const;

    void CorrectStart() override;
    COleDateTime GetNextOccurrence(const COleDateTime& date) const override;

protected:
    std::vector<int> GetPattern() const override;
    void SetPattern(std::span<const int> values) override;
    int GetDefaultID() const override { return ZAVU_RECURRENCE_RULE_MONTHLY; }
    Period GetPeriod() const override;

private:
    int m_Intervals[2] = {1, 1};
};

/// Once a year. Each kind has a month of its own.
class CZavuRecurrenceRuleYearly : public CZavuRecurrenceRuleInMonth {
    DECLARE_SERIAL(CZavuRecurrenceRuleYearly)

public:
    int GetMonth(int kind) const { return m_Months[kind != kByNumber]; }
    void SetMonth(int kind, int month);
    /// The day of the month, before it is cut to the month's length.
    int GetOccurrenceDay(int year) const { return DayOfMonth(MonthIn(year)); }

    void CorrectStart() override;
    COleDateTime GetNextOccurrence(const COleDateTime& date) const override;

protected:
    std::vector<int> GetPattern() const override;
    void SetPattern(std::span<const int> values) override;
    int GetDefaultID() const override { return ZAVU_RECURRENCE_RULE_YEARLY; }
    Period GetPeriod() const override;

private:
    int MonthIn(int year) const;

    int m_Months[2] = {1, 1};
};
