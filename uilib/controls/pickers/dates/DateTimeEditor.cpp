#include "uilib/controls/pickers/dates/DateTimeEditor.h"

#include <algorithm>
#include <array>

#include "platform/base/text/Characters.h"
#include "uilib/planner/calendar/Dates.h"

using Part = CZavuDateTimeEditor::Part;

namespace {

constexpr int kNoon = 12;
constexpr int kCentury = 100;

bool IsDatePart(Part part) {
    return part == Part::Day || part == Part::Month || part == Part::Year;
}

bool IsTimePart(Part part) {
    return part == Part::Hour || part == Part::Minute || part == Part::Second;
}

CString Designator(LCTYPE kind, LPCTSTR otherwise) {
    CString text = GetLocaleText(kind);
    text.MakeUpper();
    return text.IsEmpty() ? CString(otherwise) : text;
}

bool BeginsWith(const CString& text, WCHAR letter) {
    return !text.IsEmpty() && ToUpperCase(text[0]) == ToUpperCase(letter);
}

}  // namespace

/// A date taken apart. It may be impossible.
struct CZavuDateTimeEditor::Fields {
    explicit Fields(const COleDateTime& date) {
        const SYSTEMTIME time = dates::Fields(date);
        year = time.wYear;
        month = time.wMonth;
        day = time.wDay;
        hour = time.wHour;
        minute = time.wMinute;
        second = time.wSecond;
    }

    int DaysInMonth() const { return dates::LengthOf(dates::Month(year, month)); }
    /// The last day of a month stays the last.
    void SetMonth(int other) {
        const bool wasLast = day == DaysInMonth();
        month = other;
        day = wasLast ? DaysInMonth() : std::min(day, DaysInMonth());
    }
    COleDateTime Date() const {
        COleDateTime date(year, month, day, hour, minute, second);
        if (year < kFirstYear) {
            date.SetStatus(COleDateTime::invalid);
        }
        return date;
    }

    int year, month, day, hour, minute, second;
};

// ---- parts ----

void CZavuDateTimeEditor::BuildPartsFromLocale() {
    m_parts.clear();
    if (m_shown.checkBox) {
        m_parts.push_back(Part::CheckBox);
    }
    m_nCurrent = static_cast<int>(m_parts.size());
    if (m_shown.date) {
        const CString order = GetLocaleText(LOCALE_IDATE);
        const auto parts = order == u"1"   ? std::array{Part::Day, Part::Month, Part::Year}
                           : order == u"2" ? std::array{Part::Year, Part::Month, Part::Day}
                                           : std::array{Part::Month, Part::Day, Part::Year};
        m_parts.insert(m_parts.end(), parts.begin(), parts.end());
    }
    if (m_shown.time) {
        m_shown.is24Hours = m_shown.isClockByLocale ? GetLocaleText(LOCALE_ITIME) == u"1" : m_shown.is24Hours;
        m_parts.push_back(Part::Hour);
        m_parts.push_back(Part::Minute);
        if (m_shown.seconds) {
            m_parts.push_back(Part::Second);
        }
        if (!m_shown.is24Hours) {
            m_parts.push_back(Part::Designator);
        }
    }
    m_strDateSeparator = GetLocaleText(LOCALE_SDATE);
    m_strTimeSeparator = GetLocaleText(LOCALE_STIME);
    m_strAM = Designator(LOCALE_S1159, u"AM");
    m_strPM = Designator(LOCALE_S2359, u"PM");
}

Part CZavuDateTimeEditor::CurrentPart() const {
    return m_nCurrent < std::ssize(m_parts) ? m_parts[static_cast<std::size_t>(m_nCurrent)] : Part::None;
}

void CZavuDateTimeEditor::SelectPart(int index) {
    m_nCurrent = m_parts.empty() ? 0 : dates::Modulo(index, static_cast<int>(m_parts.size()));
    ForgetDigit();
}

CString CZavuDateTimeEditor::GetPartText(Part part, const COleDateTime& date, int monthFormat) const {
    CString text;
    switch (part) {
        case Part::Day:
            return date.Format(u"%d");
        case Part::Month:
            if (monthFormat == kLongName) {
                // In the form that it has beside the day's number, which has two digits.
                return date.Format(u"%d%B").Mid(2);
            }
            text = date.Format(monthFormat == kNumber ? u"%m" : u"%b");
            // Many languages write "Feb.", and have a dot between the parts as well.
            return m_strDateSeparator[0] == u'.' ? text.TrimRight(u'.') : text;
        case Part::Year:
            text.Format(u"%04d", date.GetYear());
            return text;
        case Part::Hour:
            return date.Format(m_shown.is24Hours ? u"%H" : u"%I");
        case Part::Minute:
            return date.Format(u"%M");
        case Part::Second:
            return date.Format(u"%S");
        case Part::Designator:
            text = date.Format(u"%p");
            return !text.IsEmpty() ? text : date.GetHour() < kNoon ? m_strAM : m_strPM;
        default:
            return text;
    }
}

CString CZavuDateTimeEditor::SeparatorBehind(int index) const {
    const auto place = static_cast<std::size_t>(index);
    const Part next = place + 1 < m_parts.size() ? m_parts[place + 1] : Part::None;
    if (IsDatePart(m_parts[place]) && IsDatePart(next)) {
        return m_strDateSeparator;
    }
    return IsTimePart(m_parts[place]) && IsTimePart(next) ? m_strTimeSeparator : CString(u" ");
}

// ---- editing ----

bool CZavuDateTimeEditor::IsDateInRange(const COleDateTime& date) const {
    return dates::IsValid(date) && date.GetYear() <= kLastYear && (!dates::IsSet(m_minimum) || date >= m_minimum) &&
           (!dates::IsSet(m_maximum) || date <= m_maximum);
}

COleDateTime CZavuDateTimeEditor::GetFirstValue() const {
    const COleDateTime now = COleDateTime::GetCurrentTime();
    return dates::IsSet(m_minimum) && now < m_minimum   ? m_minimum
           : dates::IsSet(m_maximum) && now > m_maximum ? m_maximum
                                                        : now;
}

bool CZavuDateTimeEditor::TakeIfOther(const COleDateTime& date) {
    if (!IsDateInRange(date) || dates::Seconds(date) == dates::Seconds(m_value)) {
        return false;
    }
    m_value = date;
    return true;
}

bool CZavuDateTimeEditor::SpinPart(int delta) {
    Fields fields(m_value);
    switch (CurrentPart()) {
        case Part::Day:
            fields.day = dates::Modulo(fields.day - 1 + delta, fields.DaysInMonth()) + 1;
            break;
        case Part::Month:
            fields.SetMonth(dates::Modulo(fields.month - 1 + delta, dates::kMonthsPerYear) + 1);
            break;
        case Part::Year:
            fields.year = std::clamp(fields.year + delta, kFirstYear, kLastYear);
            fields.day = std::min(fields.day, fields.DaysInMonth());
            break;
        case Part::Hour:
            fields.hour = dates::Modulo(fields.hour + delta, dates::kHoursPerDay);
            break;
        case Part::Minute:
            fields.minute = dates::Modulo(fields.minute + delta, dates::kMinutesPerHour);
            break;
        case Part::Second:
            fields.second = dates::Modulo(fields.second + delta, dates::kSecondsPerMinute);
            break;
        case Part::Designator:
            fields.hour = (fields.hour + kNoon) % dates::kHoursPerDay;
            break;
        default:
            return false;
    }
    const COleDateTime date = fields.Date();
    if (delta > 0 && dates::IsSet(m_maximum) && date > m_maximum) {
        return TakeIfOther(m_maximum);
    }
    return TakeIfOther(delta < 0 && dates::IsSet(m_minimum) && date < m_minimum ? m_minimum : date);
}

bool CZavuDateTimeEditor::SetPartLimit(bool first) {
    Fields fields(m_value);
    switch (CurrentPart()) {
        case Part::Day:
            fields.day = first ? 1 : fields.DaysInMonth();
            break;
        case Part::Month:
            fields.month = first ? 1 : dates::kMonthsPerYear;
            break;
        case Part::Hour:
            fields.hour = first ? 0 : dates::kHoursPerDay - 1;
            break;
        case Part::Minute:
            fields.minute = first ? 0 : dates::kMinutesPerHour - 1;
            break;
        case Part::Second:
            fields.second = first ? 0 : dates::kSecondsPerMinute - 1;
            break;
        default:
            return false;
    }
    return TakeIfOther(fields.Date());
}

int CZavuDateTimeEditor::TypedYear(int year, int number, int digit, YearEntry entry) {
    const int position = m_nYearDigit++;
    if (!entry.hasTwoDigits) {
        constexpr int kWeights[] = {1000, 100, 10, 1};
        const int weight = kWeights[position % std::ssize(kWeights)];
        return year + (digit - year / weight % 10) * weight;
    }
    const int last = entry.windowEnd;
    return last - dates::Modulo(last - number, kCentury);
}

bool CZavuDateTimeEditor::TypeDigit(int digit, int monthFormat, YearEntry entry) {
    const bool isFirst = m_nPendingDigit < 0;
    const int number = isFirst ? digit : m_nPendingDigit * 10 + digit;
    m_nYearDigit = isFirst ? 0 : m_nYearDigit;
    bool isComplete = !isFirst;
    bool keepsDigit = isFirst;
    Fields fields(m_value);
    switch (CurrentPart()) {
        case Part::Day:
            fields.day = number;
            break;
        case Part::Month:
            if (monthFormat == kNumber && number >= 1 && number <= dates::kMonthsPerYear) {
                fields.month = number;
                isComplete = isComplete || digit > 1;
                keepsDigit = !isComplete;
            }
            break;
        case Part::Year:
            fields.year = TypedYear(fields.year, number, digit, entry);
            isComplete = m_nYearDigit >= (entry.hasTwoDigits ? 2 : 4);
            break;
        case Part::Hour:
            if (m_shown.is24Hours) {
                fields.hour = number;
            } else {
                fields.hour = (number > kNoon ? digit : number) % kNoon + (fields.hour >= kNoon ? kNoon : 0);
                keepsDigit = isFirst && digit == 1;
            }
            break;
        case Part::Minute:
            fields.minute = number;
            break;
        case Part::Second:
            fields.second = number;
            break;
        default:
            return false;
    }
    const bool isAccepted = IsDateInRange(fields.Date());
    if (isAccepted) {
        m_value = fields.Date();
    }
    if (keepsDigit) {
        m_nPendingDigit = digit;
    } else if (isAccepted && isComplete && m_nCurrent + 1 < std::ssize(m_parts)) {
        SelectPart(m_nCurrent + 1);
    }
    return isAccepted;
}

bool CZavuDateTimeEditor::SelectMonthByLetter(WCHAR letter) {
    Fields fields(m_value);
    for (int step = 1; step < dates::kMonthsPerYear; ++step) {
        const int month = (fields.month - 1 + step) % dates::kMonthsPerYear + 1;
        // By itself: beside a day, all may begin alike ("5 de maig").
        if (BeginsWith(COleDateTime(fields.year, month, 1, 0, 0, 0).Format(u"%B"), letter)) {
            fields.SetMonth(month);
            return TakeIfOther(fields.Date());
        }
    }
    return false;
}

bool CZavuDateTimeEditor::SelectAmPmByLetter(WCHAR letter) {
    Fields fields(m_value);
    if (BeginsWith(fields.hour < kNoon ? m_strPM : m_strAM, letter)) {
        fields.hour = (fields.hour + kNoon) % dates::kHoursPerDay;
    }
    return TakeIfOther(fields.Date());
}
