#pragma once

#include <span>
#include <vector>

#include "uilib/planner/model/AppointmentPropertyList.h"

/// The IDs of the library's rules.
enum : int {
    ZAVU_RECURRENCE_RULE_DAILY = 1,
    ZAVU_RECURRENCE_RULE_WEEKLY,
    ZAVU_RECURRENCE_RULE_MONTHLY,
    ZAVU_RECURRENCE_RULE_YEARLY
};

/// How a series ends.
enum : int { ZAVU_RECURRENCE_LIMIT_NONE, ZAVU_RECURRENCE_LIMIT_COUNT, ZAVU_RECURRENCE_LIMIT_DATE };

/// Numbers in a rule's property list. The values of a pattern follow from the last one on.
enum : DWORD {
    ZAVU_RECURRENCE_PROPERTY_START_DATE = 100,
    ZAVU_RECURRENCE_PROPERTY_TIME_START,
    ZAVU_RECURRENCE_PROPERTY_TIME_FINISH,
    ZAVU_RECURRENCE_PROPERTY_LIMIT_TYPE,
    ZAVU_RECURRENCE_PROPERTY_LIMIT_COUNT,
    ZAVU_RECURRENCE_PROPERTY_LIMIT_DATE,
    ZAVU_RECURRENCE_PROPERTY_PATTERN
};

/// On which days a series occurs, at what time, and until when. The start date is always its first occurrence; a date
/// of 0.0 as an answer means that there is none.
class CZavuRecurrenceBaseRule : public CObject {
    DECLARE_SERIAL(CZavuRecurrenceBaseRule)

public:
    CZavuRecurrenceBaseRule() = default;

    /// The number of its class, unless it was given another.
    int GetID() const { return m_nID != 0 ? m_nID : GetDefaultID(); }
    void SetID(int id) { m_nID = id; }
    const COleDateTime& GetStartDate() const { return m_dtStart; }
    /// Keeps only the day.
    void SetStartDate(const COleDateTime& date);
    // Both count from the midnight of an occurrence's day.
    const COleDateTimeSpan& GetTimeStart() const { return m_TimeStart; }
    void SetTimeStart(const COleDateTimeSpan& time) { m_TimeStart = time; }
    const COleDateTimeSpan& GetTimeFinish() const { return m_TimeFinish; }
    void SetTimeFinish(const COleDateTimeSpan& time) { m_TimeFinish = time; }
    int GetLimitType() const { return m_nLimitType; }
    void SetLimitType(int type) { m_nLimitType = type; }
    int GetLimitCount() const { return m_nLimitCount; }
    void SetLimitCount(int count) { m_nLimitCount = count; }
    /// The last day on which there may be an occurrence.
    const COleDateTime& GetLimitDate() const { return m_dtLimit; }
    void SetLimitDate(const COleDateTime& date) { m_dtLimit = date; }

    /// Moves the start date on to a day that fits the pattern.
    virtual void CorrectStart() {}
    /// On or after the date; none for a date before the start.
    virtual COleDateTime GetFirstOccurrence(const COleDateTime& date) const;
    /// The one after this occurrence.
    virtual COleDateTime GetNextOccurrence(const COleDateTime&) const { return {}; }
    /// The same for a walk through the series: it also ends where a program's rule stands still.
    COleDateTime StepFrom(const COleDateTime& date) const;
    /// For rules of a program; the library's walk forward only.
    virtual COleDateTime GetPrevOccurrence(const COleDateTime&) const { return {}; }

    virtual void GetProperties(CZavuAppointmentPropertyList& properties) const;
    /// What the list lacks stays as it is.
    virtual void SetProperties(const CZavuAppointmentPropertyList& properties);
    virtual BOOL IsEqual(const CZavuRecurrenceBaseRule& other) const;
    virtual BOOL IsNotEqual(const CZavuRecurrenceBaseRule& other) const { return !IsEqual(other); }
    /// Through the properties. The caller owns it; null if the class cannot be created.
    CZavuRecurrenceBaseRule* Clone() const;
    void Serialize(CArchive& archive) override;

protected:
    static constexpr int kLongestInterval = 9999;

    /// The whole numbers that make a pattern, in the order of its properties and of its archive.
    virtual std::vector<int> GetPattern() const { return {}; }
    /// Gets as many as `GetPattern` answers, with any values.
    virtual void SetPattern(std::span<const int>) {}
    /// The ID of a rule that was given none.
    virtual int GetDefaultID() const { return 0; }

    /// After how many days, or months, the pattern repeats itself; both 0 if that is not known.
    struct Period {
        int days = 0;
        int months = 0;
    };
    /// A class answers only for itself: one derived from it may have another pattern.
    virtual Period GetPeriod() const { return {}; }

    /// The candidate, unless the series has ended before it. `number` is its place in the series, from 1.
    COleDateTime WithinLimit(const COleDateTime& candidate, std::int64_t number) const;

private:
    COleDateTime SkipPeriods(const COleDateTime& occurrence, const COleDateTime& before) const;

    COleDateTime m_dtStart;
    COleDateTimeSpan m_TimeStart;
    COleDateTimeSpan m_TimeFinish;
    int m_nLimitType = ZAVU_RECURRENCE_LIMIT_NONE;
    COleDateTime m_dtLimit;
    int m_nLimitCount = 10;
    int m_nID = 0;
};

/// The classes of rules that a program knows, in the order in which they came.
class CZavuRecurrenceRuleRegistrator : public CObject {
    DECLARE_DYNCREATE(CZavuRecurrenceRuleRegistrator)

public:
    CZavuRecurrenceRuleRegistrator() = default;
    static CZavuRecurrenceRuleRegistrator& GetInstance();

    /// Answers its place in the list, from 1; 0 if it is no rule.
    int RegisterRule(CRuntimeClass* ruleClass);
    /// Null for a place that there is not.
    CRuntimeClass* GetRuleClass(int place) const;

private:
    std::vector<CRuntimeClass*> m_Classes;
};
