/*
 * Keeps dates as days counted from 30 December 1899, with the time of day as the fraction, and
 * calculates, compares, formats and stores them. Before day 0 the fraction still counts forward
 * from midnight, so such numbers can't simply be added or subtracted: ToSeconds makes an even
 * count of seconds out of them, and FromSeconds goes back. ToFields takes the same way to calendar
 * fields. A status beside the number says whether it counts at all. Names in a format with % come
 * from one locale for the whole program, which _wsetlocale changes.
 */
#include "platform/base/time/DateTime.h"

#include <algorithm>
#include <chrono>
#include <clocale>
#include <cmath>

#include "platform/base/time/DateReader.h"

namespace {

constexpr std::int64_t kSecondsPerDay = 86'400;
constexpr std::chrono::sys_days kDayZero = std::chrono::year(1899) / std::chrono::December / 30;
constexpr DATE kFirstDate = -657'434;        // 1 January 100
constexpr DATE kBehindLastDate = 2'958'466;  // 1 January 10000
constexpr double kLongestSpan = 3'615'897;

/// Seconds since day 0, also backwards.
std::int64_t ToSeconds(DATE date) {
    // For -1.25, which is 06:00 on 29 December 1899, the day is -1 and the time 0.25; together
    // that is -0.75 days or -64800 seconds. Rounding removes the error of the fraction, so that a
    // time just short of 06:00:00 isn't shown as 05:59:59.
    const double day = std::trunc(date);
    return std::llround((day + std::abs(date - day)) * kSecondsPerDay);
}

DATE FromSeconds(std::int64_t seconds) {
    // Division cuts towards zero, so a negative count is lowered first to reach the day below:
    // -64800 becomes -151199, which gives day -1 with 21600 seconds left, and so -1.25.
    const std::int64_t day = (seconds >= 0 ? seconds : seconds - kSecondsPerDay + 1) / kSecondsPerDay;
    const double time = static_cast<double>(seconds - day * kSecondsPerDay) / kSecondsPerDay;
    return static_cast<double>(day) + (day < 0 ? -time : time);
}

bool IsInRange(DATE date) {
    return date >= kFirstDate && date < kBehindLastDate;  // false for "not a number"
}

SYSTEMTIME ToFields(DATE date) {
    const std::chrono::sys_seconds moment(kDayZero + std::chrono::seconds(ToSeconds(date)));
    const auto day = std::chrono::floor<std::chrono::days>(moment);
    const std::chrono::year_month_day fields(day);
    const std::chrono::hh_mm_ss time(moment - day);
    // In the order of SYSTEMTIME the weekday, 0 for Sunday, stands between month and day.
    // Milliseconds are 0, as ToSeconds has rounded to whole seconds.
    return {static_cast<WORD>(static_cast<int>(fields.year())),
            static_cast<WORD>(static_cast<unsigned>(fields.month())),
            static_cast<WORD>(std::chrono::weekday(day).c_encoding()),
            static_cast<WORD>(static_cast<unsigned>(fields.day())),
            static_cast<WORD>(time.hours().count()),
            static_cast<WORD>(time.minutes().count()),
            static_cast<WORD>(time.seconds().count()),
            0};
}

// Counts from 1: for 1 March 2020 it is 31 + 29 + 1 = 61. FormatField takes one off again, because
// tm_yday counts from 0.
int DayOfYear(const SYSTEMTIME& fields) {
    const std::chrono::year year(fields.wYear);
    const std::chrono::sys_days day = year / std::chrono::month(fields.wMonth) / std::chrono::day(fields.wDay);
    return static_cast<int>((day - std::chrono::sys_days(year / std::chrono::January / 1)).count()) + 1;
}

struct RuntimeLocale {
    CString name = u"C";
    LocaleSettings settings;
};

// The one object that _wsetlocale writes and FormatField reads. It is made at the first call and
// starts as "C".
RuntimeLocale& GetRuntimeLocale() {
    static RuntimeLocale locale;
    return locale;
}

/// `whole` is the format of which this is one field.
CString FormatField(WCHAR letter, const SYSTEMTIME& fields, LPCWSTR whole) {
    const LocaleSettings& settings = GetRuntimeLocale().settings;
    switch (letter) {
        case u'a':
            return settings.shortDayNames[fields.wDayOfWeek];
        case u'A':
            return settings.dayNames[fields.wDayOfWeek];
        case u'b':
            return settings.shortMonthNames[fields.wMonth - std::size_t{1}];
        case u'B':
            // Some languages change a month's name beside a day. A %d anywhere in the format,
            // before or after, decides for the whole of it.
            return std::u16string_view(whole).find(u"%d") != std::u16string_view::npos
                       ? settings.monthNames[fields.wMonth - std::size_t{1}]
                       : settings.MonthAlone(fields.wMonth - std::size_t{1});
        case u'p':
            return fields.wHour < 12 ? settings.morning : settings.afternoon;
        default:
            break;
    }
    std::tm time{};
    time.tm_year = fields.wYear - 1900;
    time.tm_mon = fields.wMonth - 1;
    time.tm_mday = fields.wDay;
    time.tm_wday = fields.wDayOfWeek;
    time.tm_yday = DayOfYear(fields) - 1;
    time.tm_hour = fields.wHour;
    time.tm_min = fields.wMinute;
    time.tm_sec = fields.wSecond;
    // Made once and kept. With a locale of its own, strftime_l doesn't depend on what the process
    // has set.
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    const char format[] = {'%', static_cast<char>(letter), '\0'};
    char text[64];
    return CString(std::u16string(text, text + strftime_l(text, sizeof text, format, &time, plain)));
}

// Two null values are equal, but an invalid one equals nothing, not even itself. The numbers
// matter only when both are valid.
template <class Value>
bool AreEqual(const Value& left, const Value& right, double leftDays, double rightDays) {
    if (left.m_status != right.m_status || left.m_status == Value::invalid) {
        return false;
    }
    return left.m_status == Value::null || leftDays == rightDays;
}

}  // namespace

// On FALSE the caller's structure stays as it was.
BOOL VariantTimeToSystemTime(DATE date, SYSTEMTIME* time) {
    if (!IsInRange(date)) {
        return FALSE;
    }
    *time = ToFields(date);
    return TRUE;
}

void COleDateTimeSpan::SetDateTimeSpan(LONG days, int hours, int minutes, int seconds) {
    // Widened before multiplying, so that large counts don't overflow an int. Parts may be
    // negative or exceed their unit: 1 day and -30 minutes are 84600 seconds.
    const std::int64_t total =
        std::int64_t{days} * kSecondsPerDay + std::int64_t{hours} * 3600 + std::int64_t{minutes} * 60 + seconds;
    m_span = static_cast<double>(total) / kSecondsPerDay;
    // Must come before CheckRange, which can only take validity away.
    m_status = valid;
    CheckRange();
}

bool COleDateTimeSpan::operator==(const COleDateTimeSpan& other) const {
    return AreEqual(*this, other, m_span, other.m_span);
}

// Two null spans are equal by == but unordered here, so <= and >= are false for them.
std::partial_ordering COleDateTimeSpan::operator<=>(const COleDateTimeSpan& other) const {
    return m_status == valid && other.m_status == valid ? m_span <=> other.m_span : std::partial_ordering::unordered;
}

std::int64_t COleDateTimeSpan::Seconds() const {
    return m_status == valid ? std::llround(m_span * kSecondsPerDay) : 0;
}

void COleDateTimeSpan::CheckRange() {
    // Written as a negation so that "not a number" fails, too. The number itself stays, unlike in
    // a date.
    if (!(std::abs(m_span) <= kLongestSpan)) {
        m_status = invalid;
    }
}

// The caller has already worked out the days; this adds the status. Null wins over invalid when
// the operands have one of each.
COleDateTimeSpan COleDateTimeSpan::Combine(const COleDateTimeSpan& other, double days) const {
    COleDateTimeSpan result(days);
    if (m_status != valid || other.m_status != valid) {
        result.m_status = m_status == null || other.m_status == null ? null : invalid;
    }
    return result;
}

COleDateTime::COleDateTime(const SYSTEMTIME& time) {
    SetDateTime(time.wYear, time.wMonth, time.wDay, time.wHour, time.wMinute, time.wSecond);
}

COleDateTime COleDateTime::GetCurrentTime() {
    SYSTEMTIME now;
    GetLocalTime(&now);
    return COleDateTime(now);
}

// Sets all or nothing: 30 February, 24:00 or a 60th second make the date invalid with 0 as its
// number.
int COleDateTime::SetDateTime(int year, int month, int day, int hour, int minute, int second) {
    const std::chrono::year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day)));
    const bool isTime = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
    // Small types inside: a month of 257 must not pass as January.
    const bool isDate = year >= 100 && year <= 9999 && month > 0 && month <= 12 && day > 0 && day <= 31 && date.ok();
    m_status = isDate && isTime ? valid : invalid;
    m_dt = 0;
    if (m_status == valid) {
        const std::int64_t days = (std::chrono::sys_days(date) - kDayZero).count();
        // FromSeconds turns the fraction the right way before day 0: 06:00 on day -1 is -86400 +
        // 21600 seconds, stored as -1.25.
        m_dt = FromSeconds(days * kSecondsPerDay + hour * 3600 + minute * 60 + second);
    }
    return m_status;
}

// Puts the time on day 0, so the number is the fraction alone, 0.25 for 06:00. A date held before
// is lost.
int COleDateTime::SetTime(int hour, int minute, int second) {
    return SetDateTime(1899, 12, 30, hour, minute, second);
}

// The date held before is replaced even when the text can't be read, and isn't used to fill gaps
// in it.
BOOL COleDateTime::ParseDateTime(LPCWSTR text) {
    *this = ReadDateText(CString(text).View());
    return m_status == valid;
}

int COleDateTime::GetYear() const {
    return m_status == valid ? ToFields(m_dt).wYear : -1;
}

int COleDateTime::GetMonth() const {
    return m_status == valid ? ToFields(m_dt).wMonth : -1;
}

int COleDateTime::GetDay() const {
    return m_status == valid ? ToFields(m_dt).wDay : -1;
}

int COleDateTime::GetHour() const {
    return m_status == valid ? ToFields(m_dt).wHour : -1;
}

int COleDateTime::GetMinute() const {
    return m_status == valid ? ToFields(m_dt).wMinute : -1;
}

int COleDateTime::GetSecond() const {
    return m_status == valid ? ToFields(m_dt).wSecond : -1;
}

// Counts from 1 for Sunday, while SYSTEMTIME counts from 0. Day 0 was a Saturday and gives 7.
int COleDateTime::GetDayOfWeek() const {
    return m_status == valid ? ToFields(m_dt).wDayOfWeek + 1 : -1;
}

CString COleDateTime::Format(LPCWSTR format) const {
    if (m_status != valid) {
        return m_status == null ? CString() : CString(u"Invalid DateTime.");
    }
    const SYSTEMTIME fields = ToFields(m_dt);
    CString result;
    for (const WCHAR* next = format; *next; ++next) {
        // A % at the very end has no letter and is copied as it is.
        if (*next == u'%' && next[1]) {
            result += FormatField(*++next, fields, format);
        } else {
            result += *next;
        }
    }
    return result;
}

CString COleDateTime::Format(DWORD flags, LCID) const {
    if (m_status != valid) {
        return m_status == null ? CString() : CString(u"Invalid DateTime.");
    }
    const SYSTEMTIME fields = ToFields(m_dt);
    const std::int64_t seconds = ToSeconds(m_dt);
    // Day 0 stands for "no date", so 0.25 shows a time alone. Midnight is left out beside a date,
    // as in 2.0, but shown for 0.0, which would otherwise be empty.
    const bool hasDate = seconds < 0 || seconds >= kSecondsPerDay;
    const bool hasTime = seconds % kSecondsPerDay != 0 || !hasDate;
    const CString date = hasDate ? FormatDate(fields, flags) : CString();
    const CString time = hasTime ? FormatTime(fields) : CString();
    return date + (hasDate && hasTime ? u" " : u"") + time;
}

// Subtracts seconds, not the stored numbers: from 18:00 on 29 December 1899 (-1.75) to 06:00 the
// next day (0.25) is half a day, not 2.
COleDateTimeSpan COleDateTime::operator-(const COleDateTime& other) const {
    COleDateTimeSpan span(static_cast<double>(ToSeconds(m_dt) - ToSeconds(other.m_dt)) / kSecondsPerDay);
    if (m_status != valid || other.m_status != valid) {
        span.SetStatus(m_status == null || other.m_status == null ? COleDateTimeSpan::null : COleDateTimeSpan::invalid);
    }
    return span;
}

bool COleDateTime::operator==(const COleDateTime& other) const {
    return AreEqual(*this, other, m_dt, other.m_dt);
}

std::partial_ordering COleDateTime::operator<=>(const COleDateTime& other) const {
    if (m_status != valid || other.m_status != valid) {
        return std::partial_ordering::unordered;
    }
    // Not the numbers themselves: before day 0 their fractions count backwards.
    const double left = std::trunc(m_dt) + std::abs(m_dt - std::trunc(m_dt));
    // So 06:00 and 18:00 on day -1, stored as -1.25 and -1.75, compare as -0.75 and -0.25, the
    // earlier one first.
    const double right = std::trunc(other.m_dt) + std::abs(other.m_dt - std::trunc(other.m_dt));
    return left <=> right;
}

// Clears the number as well, so that a refused value doesn't linger behind the status.
void COleDateTime::CheckRange() {
    if (!IsInRange(m_dt)) {
        m_status = invalid;
        m_dt = 0;
    }
}

COleDateTime COleDateTime::Moved(const COleDateTimeSpan& span, int direction) const {
    COleDateTime result;
    if (m_status != valid || span.GetStatus() != COleDateTimeSpan::valid) {
        result.m_status = m_status == null || span.GetStatus() == COleDateTimeSpan::null ? null : invalid;
        return result;
    }
    // Going through seconds crosses day 0 correctly: -1.75 and 12 hours are -21600 + 43200 = 21600
    // seconds, which is 0.25. A direction of -1 goes back.
    return COleDateTime(FromSeconds(ToSeconds(m_dt) + direction * static_cast<std::int64_t>(span.GetTotalSeconds())));
}

// Status first, as 32 bits, then the number; the reading operator relies on this order and these
// sizes.
CArchive& operator<<(CArchive& archive, const COleDateTime& date) {
    return archive << static_cast<std::int32_t>(date.m_status) << date.m_dt;
}

CArchive& operator>>(CArchive& archive, COleDateTime& date) {
    std::int32_t status = 0;
    DATE value = 0;
    archive >> status >> value;
    date = COleDateTime(value);
    // A stored "valid" doesn't overrule what the constructor made of the number. Any status that
    // is neither valid nor null is read as invalid.
    if (status != COleDateTime::valid) {
        date.m_status = status == COleDateTime::null ? COleDateTime::null : COleDateTime::invalid;
    }
    return archive;
}

CArchive& operator<<(CArchive& archive, const COleDateTimeSpan& span) {
    return archive << static_cast<std::int32_t>(span.m_status) << span.m_span;
}

CArchive& operator>>(CArchive& archive, COleDateTimeSpan& span) {
    std::int32_t status = 0;
    double value = 0;
    archive >> status >> value;
    span = COleDateTimeSpan(value);
    if (status != COleDateTimeSpan::valid) {
        span.m_status = status == COleDateTimeSpan::null ? COleDateTimeSpan::null : COleDateTimeSpan::invalid;
    }
    return archive;
}

// Ignores the category and knows two locales, "C" and the user's. A null name only asks. The
// result points into the shared name, so copy it if it must outlast a later change.
LPCWSTR _wsetlocale(int, LPCWSTR name) {
    RuntimeLocale& locale = GetRuntimeLocale();
    if (!name) {
        return locale.name;
    }
    const LocaleSettings& user = GetUserLocale();
    const CString userName = user.language + u'_' + user.country;
    const CString wanted(name);
    if (wanted == u"C") {
        locale = RuntimeLocale();
    } else if (wanted.IsEmpty() || wanted == userName) {
        locale = {userName, user};
    } else {
        // An unknown name changes nothing; the former locale stays in use.
        return nullptr;
    }
    return locale.name;
}
