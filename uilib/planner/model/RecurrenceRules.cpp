/*
 * Works out the days of a recurring series by arithmetic on day and month numbers. CorrectStart
 * first moves the start date to a day of the pattern, because the counting takes that day for
 * number 1. GetNextOccurrence then steps from one occurrence to the next, computes the place of
 * the result in the series from the start date alone, and lets WithinLimit decide whether the
 * series still runs. Patterns come in through SetPattern, which hands the numbers to the setters
 * so that intervals, days and months are brought into range.
 */
#include "uilib/planner/model/RecurrenceRules.h"

#include <algorithm>
#include <bit>

#include "uilib/planner/calendar/Dates.h"

namespace {

using dates::kDaysPerWeek;

constexpr int kMondayFirst = 1;
constexpr int kWorkDays = 5;
constexpr int kLongestMonth = 31;
constexpr DWORD kAllDays = 0x7F;

/// 0 is Monday.
int PlaceInWeek(int day) {
    return dates::Column(day, kMondayFirst);
}

// Saturday is place 5 and needs 2 days to reach Monday, Sunday is place 6 and needs 1.
int DaysToWorkDay(int day) {
    return PlaceInWeek(day) < kWorkDays ? 0 : kDaysPerWeek - PlaceInWeek(day);
}

}  // namespace

// ---- daily ----

IMPLEMENT_SERIAL(CZavuRecurrenceRuleDaily, CZavuRecurrenceBaseRule, VERSIONABLE_SCHEMA | 2)

void CZavuRecurrenceRuleDaily::SetInterval(int days) {
    m_nInterval = std::clamp(days, 1, kLongestInterval);
}

// The kind is stored as it comes. It is tested only against kEveryWeekday, so any other number
// acts as every n days.
void CZavuRecurrenceRuleDaily::SetPattern(std::span<const int> values) {
    SetKind(values[0]);
    SetInterval(values[1]);
}

// The comparison of runtime classes is exact, so a derived class answers 0. The weekday pattern
// repeats after 7 days, whatever the interval.
CZavuRecurrenceBaseRule::Period CZavuRecurrenceRuleDaily::GetPeriod() const {
    return {GetRuntimeClass() != GetThisClass() ? 0 : m_nKind == kEveryWeekday ? kDaysPerWeek : m_nInterval, 0};
}

void CZavuRecurrenceRuleDaily::CorrectStart() {
    if (const int days = DaysToWorkDay(dates::Day(GetStartDate())); m_nKind == kEveryWeekday && days > 0) {
        SetStartDate(dates::AddDays(GetStartDate(), days));
    }
}

COleDateTime CZavuRecurrenceRuleDaily::GetNextOccurrence(const COleDateTime& date) const {
    if (date < GetStartDate()) {
        return {};
    }
    const bool isWeekdays = m_nKind == kEveryWeekday;
    // From a Friday the following day is a Saturday, 2 days short of a work day, so the step is 1
    // + 2 = 3.
    const COleDateTime next = dates::AddDays(date, isWeekdays ? 1 + DaysToWorkDay(dates::Day(date) + 1) : m_nInterval);
    const int days = dates::WholeDays(GetStartDate(), next);
    // Counted from the Monday of the start's week, each full 7 days contain one weekend to leave
    // out. From a Friday (place 4) to the next Monday, days is 3, weekends is (3 + 4) / 7 = 1 and
    // the number is 1 + 3 - 2 = 2. This needs a start on a work day.
    const int weekends = (days + PlaceInWeek(dates::Day(GetStartDate()))) / kDaysPerWeek;
    return WithinLimit(next, 1 + (isWeekdays ? days - 2 * weekends : days / m_nInterval));
}

// ---- weekly ----

IMPLEMENT_SERIAL(CZavuRecurrenceRuleWeekly, CZavuRecurrenceBaseRule, VERSIONABLE_SCHEMA | 2)

void CZavuRecurrenceRuleWeekly::SetInterval(int weeks) {
    m_nInterval = std::clamp(weeks, 1, kLongestInterval);
}

// The mask therefore never becomes 0. The bit functions below depend on that: with no bit set,
// countr_zero answers 32 and the shift in GetFirstDay would be undefined.
void CZavuRecurrenceRuleWeekly::SetDays(DWORD mask) {
    if (mask & kAllDays) {
        m_dwDays = mask & kAllDays;
    }
}

void CZavuRecurrenceRuleWeekly::SetPattern(std::span<const int> values) {
    SetInterval(values[0]);
    SetDays(static_cast<DWORD>(values[1]));
}

CZavuRecurrenceBaseRule::Period CZavuRecurrenceRuleWeekly::GetPeriod() const {
    return {GetRuntimeClass() == GetThisClass() ? m_nInterval * kDaysPerWeek : 0, 0};
}

DWORD CZavuRecurrenceRuleWeekly::GetFirstDay() const {
    return DWORD{1} << std::countr_zero(m_dwDays);
}

DWORD CZavuRecurrenceRuleWeekly::GetNextDay(DWORD bit) const {
    // 2 * bit - 1 covers the bit and all bits below it. With Monday, Wednesday and Friday (21) and
    // Wednesday's bit 4, the 7 is masked out and 16, Friday, is left.
    const DWORD later = m_dwDays & ~(2 * bit - 1);
    return later == 0 ? kMonday : DWORD{1} << std::countr_zero(later);
}

DWORD CZavuRecurrenceRuleWeekly::GetLastDay() const {
    return std::bit_floor(m_dwDays);
}

int CZavuRecurrenceRuleWeekly::GetDaysCount() const {
    return std::popcount(m_dwDays);
}

int CZavuRecurrenceRuleWeekly::DayBitToDayOfWeek(DWORD bit) {
    return std::has_single_bit(bit) && (bit & kAllDays) ? (std::countr_zero(bit) + 1) % kDaysPerWeek + 1 : 0;
}

DWORD CZavuRecurrenceRuleWeekly::DayOfWeekToDayBit(int dayOfWeek) {
    // Sunday, 1, gives -1, which has to wrap to place 6. A number outside 1 to 7 is answered with
    // Monday.
    return dayOfWeek < 1 || dayOfWeek > kDaysPerWeek ? kMonday : DWORD{1} << dates::Modulo(dayOfWeek - 2, kDaysPerWeek);
}

void CZavuRecurrenceRuleWeekly::CorrectStart() {
    // Goes on to the lowest chosen day even from another chosen one: with Monday and Wednesday, a
    // start on a Wednesday moves 5 days to the Monday.
    const int days = dates::Modulo(std::countr_zero(m_dwDays) - PlaceInWeek(dates::Day(GetStartDate())), kDaysPerWeek);
    if (days > 0) {
        SetStartDate(dates::AddDays(GetStartDate(), days));
    }
}

/// Counted from the Monday of the first week, as if the series began there.
std::int64_t CZavuRecurrenceRuleWeekly::NumberOf(int day) const {
    const int weeks = (day - dates::WeekStart(dates::Day(GetStartDate()), kMondayFirst)) / kDaysPerWeek;
    // The bits below the day's own are the chosen days already past in its week. With Monday and
    // Wednesday every 2 weeks, the second Wednesday has weeks = 2 and gets 2 / 2 * 2 + 1 + 1 = 4.
    const DWORD earlierInWeek = m_dwDays & ((DWORD{1} << PlaceInWeek(day)) - 1);
    return std::int64_t{weeks / m_nInterval} * GetDaysCount() + std::popcount(earlierInWeek) + 1;
}

COleDateTime CZavuRecurrenceRuleWeekly::GetNextOccurrence(const COleDateTime& date) const {
    if (date < GetStartDate()) {
        return {};
    }
    const int day = dates::Day(date);
    const int place = PlaceInWeek(day);
    const DWORD bit = DWORD{1} << place;
    // The date has to be an occurrence, since its own bit picks the case. After the last chosen
    // day the step leads to the first one of the next week in turn: from Wednesday, with Monday
    // and Wednesday every 2 weeks, 14 + 0 - 2 = 12 days.
    const int days = bit == GetLastDay() ? m_nInterval * kDaysPerWeek + std::countr_zero(m_dwDays) - place
                                         : dates::Modulo(std::countr_zero(GetNextDay(bit)) - place, kDaysPerWeek);
    return WithinLimit(dates::AddDays(date, days), NumberOf(day + days));
}

// ---- a day in a month ----

void CZavuRecurrenceRuleInMonth::SetDay(int day) {
    m_nDay = std::clamp(day, 1, kLongestMonth);
}

void CZavuRecurrenceRuleInMonth::SetOrdinal(int ordinal) {
    m_nOrdinal = std::clamp<int>(ordinal, kFirst, kLast);
}

void CZavuRecurrenceRuleInMonth::SetDayKind(int dayKind) {
    m_nDayKind = std::clamp<int>(dayKind, kDay, kSunday);
}

int CZavuRecurrenceRuleInMonth::DayOfMonth(int month) const {
    if (m_nKind == kByNumber) {
        return m_nDay;
    }
    if (m_nDayKind == kDay) {
        // 32 lies past every month's end, so DayIn has to cut it to the last day. The other
        // ordinals count from 0, so kFirst gives 1.
        return m_nOrdinal == kLast ? kLongestMonth + 1 : m_nOrdinal + 1;
    }
    const int dayBefore = dates::FirstDayOf(month) - 1;
    const auto fits = [&](int number) {
        const int place = PlaceInWeek(dayBefore + number);
        return m_nDayKind >= kMonday ? place == m_nDayKind - kMonday : (place < kWorkDays) == (m_nDayKind == kWeekday);
    };
    const bool isBackward = m_nOrdinal == kLast;
    int number = isBackward ? dates::LengthOf(month) : 1;
    // toSkip goes down only on days that fit, as the || passes over it otherwise. For the second
    // Friday of a month that begins on a Wednesday, 3 fits but is skipped, and the search ends at
    // 10. Backwards the first fit is the answer, whether it is the fourth or the fifth of its
    // kind.
    for (int toSkip = isBackward ? 0 : m_nOrdinal; !fits(number) || toSkip-- > 0;) {
        number += isBackward ? -1 : 1;
    }
    return number;
}

COleDateTime CZavuRecurrenceRuleInMonth::OccurrenceIn(int month) const {
    return dates::At(dates::DayIn(month, DayOfMonth(month)));
}

// ---- monthly ----

IMPLEMENT_SERIAL(CZavuRecurrenceRuleMonthly, CZavuRecurrenceBaseRule, VERSIONABLE_SCHEMA | 2)

void CZavuRecurrenceRuleMonthly::SetInterval(int kind, int months) {
    m_Intervals[kind != kByNumber] = std::clamp(months, 1, kLongestInterval);
}

std::vector<int> CZavuRecurrenceRuleMonthly::GetPattern() const {
    return {GetKind(), GetDay(), GetInterval(kByNumber), GetOrdinal(), GetDayKind(), GetInterval(kByOrdinal)};
}

// Has to read the values in the order in which GetPattern lists them. The numbers of both kinds
// are kept, so switching the kind loses nothing.
void CZavuRecurrenceRuleMonthly::SetPattern(std::span<const int> values) {
    SetKind(values[0]);
    SetDay(values[1]);
    SetInterval(kByNumber, values[2]);
    SetOrdinal(values[3]);
    SetDayKind(values[4]);
    SetInterval(kByOrdinal, values[5]);
}

CZavuRecurrenceBaseRule::Period CZavuRecurrenceRuleMonthly::GetPeriod() const {
    return {0, GetRuntimeClass() == GetThisClass() ? GetInterval(GetKind()) : 0};
}

int CZavuRecurrenceRuleMonthly::GetOccurrenceDay(int month, int year) const {
    return DayOfMonth(dates::Month(year, month));
}

void CZavuRecurrenceRuleMonthly::CorrectStart() {
    if (dates::IsValid(GetStartDate())) {
        const int day = dates::Day(GetStartDate());
        const int month = dates::MonthOf(day);
        // With day 10, a start on the 15th moves to the 10th of the next month; with day 20 it
        // moves to the 20th of the same month.
        SetStartDate(OccurrenceIn(DayOfMonth(month) < dates::DayOfMonth(day) ? month + 1 : month));
    }
}

COleDateTime CZavuRecurrenceRuleMonthly::GetNextOccurrence(const COleDateTime& date) const {
    if (!(date >= GetStartDate())) {
        return {};
    }
    const int interval = GetInterval(GetKind());
    // Only the month is carried on and the day is found afresh, so a short month does not shift
    // the later ones: day 31 falls on the last of April and on 31 May again. Every 3 months from
    // January, July gets number 6 / 3 + 1 = 3.
    const int month = dates::MonthOf(date) + interval;
    return WithinLimit(OccurrenceIn(month), (month - dates::MonthOf(GetStartDate())) / interval + 1);
}

// ---- yearly ----

IMPLEMENT_SERIAL(CZavuRecurrenceRuleYearly, CZavuRecurrenceBaseRule, VERSIONABLE_SCHEMA | 2)

void CZavuRecurrenceRuleYearly::SetMonth(int kind, int month) {
    m_Months[kind != kByNumber] = std::clamp(month, 1, dates::kMonthsPerYear);
}

std::vector<int> CZavuRecurrenceRuleYearly::GetPattern() const {
    return {GetKind(), GetMonth(kByNumber), GetDay(), GetOrdinal(), GetDayKind(), GetMonth(kByOrdinal)};
}

void CZavuRecurrenceRuleYearly::SetPattern(std::span<const int> values) {
    SetKind(values[0]);
    SetMonth(kByNumber, values[1]);
    SetDay(values[2]);
    SetOrdinal(values[3]);
    SetDayKind(values[4]);
    SetMonth(kByOrdinal, values[5]);
}

CZavuRecurrenceBaseRule::Period CZavuRecurrenceRuleYearly::GetPeriod() const {
    return {0, GetRuntimeClass() == GetThisClass() ? dates::kMonthsPerYear : 0};
}

int CZavuRecurrenceRuleYearly::MonthIn(int year) const {
    return dates::Month(year, GetMonth(GetKind()));
}

void CZavuRecurrenceRuleYearly::CorrectStart() {
    if (dates::IsValid(GetStartDate())) {
        const int year = dates::YearOf(dates::MonthOf(GetStartDate()));
        const COleDateTime inSameYear = OccurrenceIn(MonthIn(year));
        // Comparing with midnight keeps an occurrence on the start's own day from counting as
        // past.
        SetStartDate(inSameYear < dates::Midnight(GetStartDate()) ? OccurrenceIn(MonthIn(year + 1)) : inSameYear);
    }
}

COleDateTime CZavuRecurrenceRuleYearly::GetNextOccurrence(const COleDateTime& date) const {
    if (!(date >= GetStartDate())) {
        return {};
    }
    // The day is found anew in each year, so 29 February is cut to the 28th in a common year and
    // returns in a leap year. The start's year is number 1, so two years later is number 3.
    const int year = dates::YearOf(dates::MonthOf(date)) + 1;
    return WithinLimit(OccurrenceIn(MonthIn(year)), year - dates::YearOf(dates::MonthOf(GetStartDate())) + 1);
}
