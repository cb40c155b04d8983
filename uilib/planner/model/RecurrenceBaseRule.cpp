/*
 * Holds what recurrence rules share: the start, the times, the limit and the ID.
 * GetFirstOccurrence walks from the start by StepFrom, which relies on GetNextOccurrence, and
 * shortens long ways with SkipPeriods; an unset date means that the series has ended.
 * GetProperties and SetProperties turn a rule into a property list and back, which Clone and
 * IsEqual use. The registrator at the end numbers the rule classes.
 */
#include "uilib/planner/model/RecurrenceBaseRule.h"

#include "uilib/planner/calendar/Dates.h"

IMPLEMENT_SERIAL(CZavuRecurrenceBaseRule, CObject, VERSIONABLE_SCHEMA | 2)

void CZavuRecurrenceBaseRule::SetStartDate(const COleDateTime& date) {
    m_dtStart = dates::Midnight(date);
}

// ---- occurrences ----

COleDateTime CZavuRecurrenceBaseRule::GetFirstOccurrence(const COleDateTime& date) const {
    // From a start that does not fit the pattern, it takes up to two steps to get into it.
    constexpr int kStepsIntoPattern = 2;
    if (m_dtStart > date) {
        return {};
    }
    COleDateTime current = m_dtStart;
    for (int steps = 0; dates::IsSet(current) && current < date; ++steps) {
        // The jump happens once, on the third pass; by then the date lies in the pattern and whole
        // periods can be added to it.
        if (steps == kStepsIntoPattern) {
            current = SkipPeriods(current, date);
        }
        current = StepFrom(current);
    }
    return current;
}

COleDateTime CZavuRecurrenceBaseRule::StepFrom(const COleDateTime& date) const {
    const COleDateTime next = GetNextOccurrence(date);
    // A next date that is not later counts as the end, without which the loops that step through a
    // series could run forever.
    return next > date ? next : COleDateTime();
}

/// Stays before the date, so that the step which follows still tests the limit.
COleDateTime CZavuRecurrenceBaseRule::SkipPeriods(const COleDateTime& occurrence, const COleDateTime& before) const {
    const Period period = GetPeriod();
    if (period.days > 0) {
        // The second taken off keeps the result before the date. With a period of 7 from day 15 to
        // day 99, 83 days are cut to 77, which gives day 92, and the next step finds day 99.
        // Without it the jump would land on day 99 and the step would pass it.
        const int days = dates::WholeDays(occurrence, dates::AddSeconds(before, -1));
        return dates::AddDays(occurrence, days - days % period.days);
    }
    const int month = dates::MonthOf(occurrence);
    // The 1 taken off keeps the jump in an earlier month than `before`. From month 10 to month 20
    // with a period of 3 that leaves 9 months, so the result is the first day of month 19.
    const int months = dates::MonthOf(before) - month - 1;
    if (period.months == 0 || months < period.months) {
        return occurrence;
    }
    return dates::At(dates::FirstDayOf(month + months - months % period.months));
}

COleDateTime CZavuRecurrenceBaseRule::WithinLimit(const COleDateTime& candidate, std::int64_t number) const {
    // Both limits are inclusive: with a count of 10 the tenth occurrence passes and the eleventh
    // does not, and a candidate equal to the limit date passes.
    const bool hasEnded = (m_nLimitType == ZAVU_RECURRENCE_LIMIT_COUNT && number > m_nLimitCount) ||
                          (m_nLimitType == ZAVU_RECURRENCE_LIMIT_DATE && candidate > m_dtLimit);
    return hasEnded || !dates::IsValid(candidate) ? COleDateTime() : candidate;
}

// ---- its data ----

void CZavuRecurrenceBaseRule::GetProperties(CZavuAppointmentPropertyList& properties) const {
    properties.RemoveAll();
    properties.SetValue(ZAVU_RECURRENCE_PROPERTY_START_DATE, m_dtStart);
    properties.SetValue(ZAVU_RECURRENCE_PROPERTY_TIME_START, m_TimeStart.m_span);
    properties.SetValue(ZAVU_RECURRENCE_PROPERTY_TIME_FINISH, m_TimeFinish.m_span);
    properties.SetValue(ZAVU_RECURRENCE_PROPERTY_LIMIT_TYPE, long{m_nLimitType});
    properties.SetValue(ZAVU_RECURRENCE_PROPERTY_LIMIT_COUNT, long{m_nLimitCount});
    properties.SetValue(ZAVU_RECURRENCE_PROPERTY_LIMIT_DATE, m_dtLimit);
    // Pattern values get consecutive IDs in the order of GetPattern. SetProperties counts the same
    // way, so that order must match what SetPattern expects.
    DWORD id = ZAVU_RECURRENCE_PROPERTY_PATTERN;
    for (const long value : GetPattern()) {
        properties.SetValue(id++, value);
    }
}

void CZavuRecurrenceBaseRule::SetProperties(const CZavuAppointmentPropertyList& properties) {
    // A property that is missing from the list leaves its field unchanged.
    const auto take = [&](DWORD id, auto& field, auto convert) {
        if (const CZavuAppointmentProperty* const value = properties.GetValue(id)) {
            field = static_cast<std::remove_reference_t<decltype(field)>>((value->*convert)());
        }
    };
    take(ZAVU_RECURRENCE_PROPERTY_START_DATE, m_dtStart, &CZavuAppointmentProperty::ToDateTime);
    take(ZAVU_RECURRENCE_PROPERTY_TIME_START, m_TimeStart, &CZavuAppointmentProperty::ToDateTimeSpan);
    take(ZAVU_RECURRENCE_PROPERTY_TIME_FINISH, m_TimeFinish, &CZavuAppointmentProperty::ToDateTimeSpan);
    take(ZAVU_RECURRENCE_PROPERTY_LIMIT_TYPE, m_nLimitType, &CZavuAppointmentProperty::ToLong);
    take(ZAVU_RECURRENCE_PROPERTY_LIMIT_COUNT, m_nLimitCount, &CZavuAppointmentProperty::ToLong);
    take(ZAVU_RECURRENCE_PROPERTY_LIMIT_DATE, m_dtLimit, &CZavuAppointmentProperty::ToDateTime);
    // Starts from the present values, so that missing ones keep theirs and the number of values
    // stays right for SetPattern.
    std::vector<int> pattern = GetPattern();
    DWORD id = ZAVU_RECURRENCE_PROPERTY_PATTERN;
    for (int& value : pattern) {
        take(id++, value, &CZavuAppointmentProperty::ToLong);
    }
    SetPattern(pattern);
}

BOOL CZavuRecurrenceBaseRule::IsEqual(const CZavuRecurrenceBaseRule& other) const {
    CZavuAppointmentPropertyList own;
    CZavuAppointmentPropertyList others;
    GetProperties(own);
    other.GetProperties(others);
    // The ID is not among the properties, so it is compared separately here and copied separately
    // in Clone.
    return GetID() == other.GetID() && own == others;
}

CZavuRecurrenceBaseRule* CZavuRecurrenceBaseRule::Clone() const {
    std::unique_ptr<CZavuRecurrenceBaseRule> copy(
        static_cast<CZavuRecurrenceBaseRule*>(GetRuntimeClass()->CreateObject()));
    if (copy) {
        CZavuAppointmentPropertyList properties;
        GetProperties(properties);
        copy->SetProperties(properties);
        copy->m_nID = m_nID;
    }
    return copy.release();
}

void CZavuRecurrenceBaseRule::Serialize(CArchive& archive) {
    constexpr UINT kFirstSchemaWithID = 2;
    // When loading, this supplies the number of values to read, as the archive does not store it.
    std::vector<int> pattern = GetPattern();
    if (archive.IsStoring()) {
        archive << m_dtStart << m_TimeStart << m_TimeFinish << m_nLimitType << m_dtLimit << m_nLimitCount << m_nID;
        for (const int value : pattern) {
            archive << value;
        }
        return;
    }
    const UINT schema = archive.GetObjectSchema();
    archive >> m_dtStart >> m_TimeStart >> m_TimeFinish >> m_nLimitType >> m_dtLimit >> m_nLimitCount;
    // The flag bit is masked out so that the bare schema numbers are compared. Data of schema 1
    // holds no ID, and reading one would take the first bytes of the pattern.
    if ((schema & ~VERSIONABLE_SCHEMA) >= kFirstSchemaWithID) {
        archive >> m_nID;
    }
    for (int& value : pattern) {
        archive >> value;
    }
    SetPattern(pattern);
}

// ---- the list of classes ----

IMPLEMENT_DYNCREATE(CZavuRecurrenceRuleRegistrator, CObject)

CZavuRecurrenceRuleRegistrator& CZavuRecurrenceRuleRegistrator::GetInstance() {
    static CZavuRecurrenceRuleRegistrator instance;
    return instance;
}

// Returns the place of the class counted from 1, which GetRuleClass takes back; 0 means refused. A
// class registered twice gets two places.
int CZavuRecurrenceRuleRegistrator::RegisterRule(CRuntimeClass* ruleClass) {
    if (!ruleClass || !ruleClass->IsDerivedFrom(RUNTIME_CLASS(CZavuRecurrenceBaseRule))) {
        return 0;
    }
    m_Classes.push_back(ruleClass);
    return static_cast<int>(m_Classes.size());
}

CRuntimeClass* CZavuRecurrenceRuleRegistrator::GetRuleClass(int place) const {
    return place >= 1 && place <= std::ssize(m_Classes) ? m_Classes[place - 1] : nullptr;
}
