#include "uilib/planner/calendar/Dates.h"

#include <algorithm>
#include <cmath>

namespace dates {
namespace {

// Years are reckoned from March here, which puts the leap day last.
constexpr int kMarch = 2;
constexpr int kDaysPerEra = 146'097;
constexpr int kYearsPerEra = 400;
constexpr int kDaysBeforeDayZero = 693'899;  ///< since 1 March of the year 0

}  // namespace

bool IsValid(const COleDateTime& date) {
    return date.m_status == COleDateTime::valid && date.m_dt > kFirstDay - 1 && date.m_dt < kLastDay + 1;
}

std::int64_t Seconds(const COleDateTime& date) {
    if (!IsValid(date)) {
        return 0;
    }
    const auto day = static_cast<std::int64_t>(date.m_dt);
    return day * kSecondsPerDay + std::llround(std::abs(date.m_dt - static_cast<double>(day)) * kSecondsPerDay);
}

std::int64_t Seconds(const COleDateTimeSpan& span) {
    return static_cast<std::int64_t>(span.GetTotalSeconds());
}

COleDateTime FromSeconds(std::int64_t seconds) {
    const std::int64_t day = FloorDivide(seconds, kSecondsPerDay);
    COleDateTime date;
    if (day < kFirstDay || day > kLastDay) {
        date.m_status = COleDateTime::invalid;
        return date;
    }
    const double time = static_cast<double>(seconds - day * kSecondsPerDay) / kSecondsPerDay;
    date.m_dt = static_cast<double>(day) + (day < 0 ? -time : time);
    return date;
}

int Day(const COleDateTime& date) {
    return static_cast<int>(FloorDivide(Seconds(date), kSecondsPerDay));
}

int SecondOfDay(const COleDateTime& date) {
    const std::int64_t seconds = Seconds(date);
    return static_cast<int>(seconds - FloorDivide(seconds, kSecondsPerDay) * kSecondsPerDay);
}

int Today() {
    return Day(COleDateTime::GetCurrentTime());
}

SYSTEMTIME Fields(const COleDateTime& date) {
    SYSTEMTIME fields{};
    if (!::VariantTimeToSystemTime(date.m_dt, &fields)) {
        ::VariantTimeToSystemTime(0, &fields);
    }
    return fields;
}

int MonthOf(int day) {
    const int era = FloorDivide(day + kDaysBeforeDayZero, kDaysPerEra);
    const int dayOfEra = day + kDaysBeforeDayZero - era * kDaysPerEra;
    const int year = (dayOfEra - dayOfEra / 1'460 + dayOfEra / 36'524 - dayOfEra / (kDaysPerEra - 1)) / 365;
    const int dayOfYear = dayOfEra - (365 * year + year / 4 - year / 100);
    return (era * kYearsPerEra + year) * kMonthsPerYear + (5 * dayOfYear + 2) / 153 + kMarch;
}

int FirstDayOf(int month) {
    const int years = FloorDivide(month - kMarch, kMonthsPerYear);
    const int era = FloorDivide(years, kYearsPerEra);
    const int year = years - era * kYearsPerEra;
    const int dayOfYear = (153 * Modulo(month - kMarch, kMonthsPerYear) + 2) / 5;
    return era * kDaysPerEra + 365 * year + year / 4 - year / 100 + dayOfYear - kDaysBeforeDayZero;
}

int LengthOf(int month) {
    return FirstDayOf(month + 1) - FirstDayOf(month);
}

int DayIn(int month, int dayOfMonth) {
    return FirstDayOf(month) + std::min(dayOfMonth, LengthOf(month)) - 1;
}

int WeeksOfMonth(int month, int firstDay) {
    return std::max(kUsualWeeksOfMonth, (FirstDayOf(month + 1) - 1 - firstDay) / kDaysPerWeek + 1);
}

}  // namespace dates
