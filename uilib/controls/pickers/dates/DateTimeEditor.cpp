#include "uilib/controls/pickers/dates/DateTimeEditor.h"

#include <algorithm>
#include <array>

#include "platform/windows/input/TypingTime.h"
#include "uilib/controls/pickers/dates/DateOrders.h"
#include "uilib/planner/calendar/Dates.h"

using Part = CZavuDateTimeEditor::Part;

namespace {

/// More signs than anybody means by one entry.
constexpr std::size_t kLongestEntry = 64;

CString Designator(LCTYPE kind, LPCTSTR otherwise) {
    CString text = GetLocaleText(kind);
    text.MakeUpper();
    return text.IsEmpty() ? CString(otherwise) : text;
}

}  // namespace

// ---- parts ----

void CZavuDateTimeEditor::BuildPartsFromLocale() {
    EndTyping();
    m_parts.clear();
    if (m_shown.checkBox) {
        m_parts.push_back(Part::CheckBox);
    }
    m_part = static_cast<int>(m_parts.size());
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
    return m_part < std::ssize(m_parts) ? m_parts[static_cast<std::size_t>(m_part)] : Part::None;
}

void CZavuDateTimeEditor::SelectPart(int index, bool isClicked) {
    m_isClicked = isClicked || (m_isClicked && index == m_part);
    m_part = m_parts.empty() ? 0 : dates::Modulo(index, static_cast<int>(m_parts.size()));
    m_signs.clear();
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
            return !text.IsEmpty() ? text : date.GetHour() < DateFields::kNoon ? m_strAM : m_strPM;
        default:
            return text;
    }
}

CString CZavuDateTimeEditor::SeparatorBehind(int index) const {
    const auto place = static_cast<std::size_t>(index);
    const Part next = place + 1 < m_parts.size() ? m_parts[place + 1] : Part::None;
    if (IsOfDate(m_parts[place]) && IsOfDate(next)) {
        return m_strDateSeparator;
    }
    const bool isInTime = IsOfTime(m_parts[place]) && IsOfTime(next) && next != Part::Designator;
    return isInTime ? m_strTimeSeparator : CString(u" ");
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

COleDateTime CZavuDateTimeEditor::GetShown() const {
    return m_wished ? m_wished->Date() : IsUnset() ? GetFirstValue() : m_value;
}

COleDateTime CZavuDateTimeEditor::FitHiddenParts(const COleDateTime& date) const {
    const int unit = !m_shown.time ? dates::kSecondsPerDay : !m_shown.seconds ? dates::kSecondsPerMinute : 1;
    const auto looksLike = [&](const COleDateTime& limit) {
        return dates::IsSet(limit) &&
               dates::FloorDivide(dates::Seconds(date), unit) == dates::FloorDivide(dates::Seconds(limit), unit);
    };
    return date < m_minimum && looksLike(m_minimum)   ? m_minimum
           : date > m_maximum && looksLike(m_maximum) ? m_maximum
                                                      : date;
}

bool CZavuDateTimeEditor::TakeIfOther(const COleDateTime& date) {
    const COleDateTime fitting = FitHiddenParts(date);
    if (!IsDateInRange(fitting) || dates::Seconds(fitting) == dates::Seconds(m_value)) {
        return false;
    }
    m_value = fitting;
    return true;
}

bool CZavuDateTimeEditor::SpinPart(int delta) {
    DateFields fields(GetShown());
    switch (CurrentPart()) {
        case Part::Day:
            fields.day = dates::Modulo(fields.day - 1 + delta, fields.DaysInMonth()) + 1;
            break;
        case Part::Month:
            fields.SetMonth(dates::Modulo(fields.month - 1 + delta, dates::kMonthsPerYear) + 1);
            break;
        case Part::Year:
            fields.year = std::clamp(fields.year + delta, kFirstYear, kLastYear);
            break;
        case Part::Hour:
            fields.hour = dates::Modulo(fields.hour + delta, dates::kHoursPerDay);
            break;
        case Part::Minute:
            fields.SetMinute(dates::Modulo(fields.minute + delta, dates::kMinutesPerHour), m_shown.seconds);
            break;
        case Part::Second:
            fields.second = dates::Modulo(fields.second + delta, dates::kSecondsPerMinute);
            break;
        case Part::Designator:
            fields.SetHalfOfDay(fields.hour < DateFields::kNoon);
            break;
        default:
            return false;
    }
    EndTyping();
    const COleDateTime date = fields.Date();
    if (delta > 0 && dates::IsSet(m_maximum) && date > m_maximum) {
        return TakeIfOther(m_maximum);
    }
    return TakeIfOther(delta < 0 && dates::IsSet(m_minimum) && date < m_minimum ? m_minimum : date);
}

bool CZavuDateTimeEditor::SetPartLimit(bool first) {
    DateFields fields(GetShown());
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
            fields.SetMinute(first ? 0 : dates::kMinutesPerHour - 1, m_shown.seconds);
            break;
        case Part::Second:
            fields.second = first ? 0 : dates::kSecondsPerMinute - 1;
            break;
        default:
            return false;
    }
    EndTyping();
    return TakeIfOther(fields.Date());
}

// ---- typing ----

void CZavuDateTimeEditor::EndTyping() {
    m_wished.reset();
    m_signs.clear();
}

bool CZavuDateTimeEditor::Type(const TypedSign& sign, const DateEntry& entry) {
    const DWORD now = windows::TypingTime();
    // Whoever has typed a part anew all the time goes on after a pause. A key that is held makes none.
    const bool hasPaused = !m_signs.empty() && windows::IsAfterPause(m_signs.back().time, now);
    if (m_signs.size() >= (hasPaused ? kLongestEntry : 2 * kLongestEntry)) {
        m_signs.clear();
    }
    if (m_signs.empty()) {
        m_start = {m_part, m_value, m_wished};
    }
    const COleDateTime before = m_value;
    m_signs.push_back(sign);
    m_signs.back().time = now;
    const bool hasEntered = ReadTyped(entry) && !sign.IsSeparator();
    return hasEntered || m_value != before;
}

bool CZavuDateTimeEditor::EraseTyped(const DateEntry& entry) {
    if (m_signs.empty()) {
        return false;
    }
    const COleDateTime before = m_value;
    m_signs.pop_back();
    // Who takes a slip back has looked for a while, and goes on with the name.
    const DWORD pause = m_signs.empty() ? 0 : windows::TypingTime() - m_signs.back().time;
    for (TypedSign& sign : m_signs) {
        sign.time += pause;
    }
    ReadTyped(entry);
    return m_value != before;
}

bool CZavuDateTimeEditor::ReadTyped(const DateEntry& entry) {
    m_part = m_start.part;
    m_value = m_start.value;
    m_wished = m_start.wished;
    if (m_signs.empty()) {
        return false;
    }
    const DateFields before = m_wished ? *m_wished : DateFields(GetShown());
    const std::vector<CZavuDateOrders::Order> orders =
        CZavuDateOrders(m_parts, m_start.part, m_isClicked).Find(m_signs);
    const DateNotation own = GetNotation();
    // Programs and letters from abroad have English names. A single letter chooses none of those.
    DateNotation english = own;
    std::ranges::transform(LocaleSettings().monthNames, english.months.begin(),
                           [](const CString& name) { return std::vector{name}; });
    const DateEntry byName = {false, entry.hasShortYears, entry.lastShortYear};
    const std::pair<const DateNotation&, const DateEntry&> languages[] = {{own, entry}, {english, byName}};
    std::vector<CZavuDateReading> readings;
    for (const auto& [notation, taken] : languages) {
        for (const auto& order : orders) {
            readings.emplace_back(order, taken, notation, before, m_signs);
        }
    }
    const auto likeliest = std::ranges::min_element(readings, {}, &CZavuDateReading::Doubts);
    m_part = static_cast<int>(std::ranges::find(m_parts, likeliest->NextPart()) - m_parts.begin());
    if (!likeliest->Typed()) {
        return false;
    }
    m_wished = likeliest->Typed();
    // What the limits refuse leaves nothing behind that was only typed on the way.
    if (const COleDateTime date = FitHiddenParts(m_wished->Date()); IsDateInRange(date)) {
        m_value = date;
        return true;
    }
    return false;
}

DateNotation CZavuDateTimeEditor::GetNotation() const {
    DateNotation notation{.shown = m_parts, .is24Hours = m_shown.is24Hours};
    for (int month = 0; month < dates::kMonthsPerYear; ++month) {
        const COleDateTime date(2000, month + 1, 1, 0, 0, 0);
        notation.months[static_cast<std::size_t>(month)] = {
            date.Format(u"%B"), GetPartText(Part::Month, date, kLongName), GetPartText(Part::Month, date, kShortName)};
    }
    notation.halves = {{{m_strAM, u"AM"}, {m_strPM, u"PM"}}};
    for (std::vector<CString>& names : notation.halves) {
        // Few people type all signs of "p. m."
        names.front().Remove(u'.');
        names.front().Remove(u' ');
    }
    return notation;
}
