#include "uilib/controls/pickers/dates/DateReading.h"

#include "platform/base/text/Characters.h"
#include "platform/base/text/TextOrder.h"

namespace {

constexpr int kNoon = DateFields::kNoon;

/// `digits` of a year's four are typed; the others stay.
int WriteOver(int year, int number, int digits) {
    constexpr int kWeights[] = {1000, 100, 10, 1};
    const int weight = kWeights[digits - 1];
    return number * weight + year % weight;
}

/// The year with these last two digits in the hundred years up to `last`.
int LongYear(int lastDigits, int last) {
    constexpr int kCentury = 100;
    return last - dates::Modulo(last - lastDigits, kCentury);
}

/// Where nobody sees a caret, an accent that is typed before its letter is lost: "août" comes as "aout". Letters that
/// only this tells apart leave the order of two words to those behind them, and else the plain one comes first; but
/// some languages take a letter with an accent for another.
bool IsTypedAs(WCHAR letter, WCHAR typed) {
    const auto isBefore = [](std::initializer_list<WCHAR> first, std::initializer_list<WCHAR> second) {
        return CompareAsDictionary({first.begin(), first.size()}, {second.begin(), second.size()}, true) < 0;
    };
    return ToSoughtLetter(letter) == ToSoughtLetter(typed) ||
           ToLowerCase(WithoutAccent(letter)) == ToLowerCase(typed) ||
           (IsCharAlpha(letter) && IsCharAlpha(typed) && isBefore({letter, u'a'}, {typed, u'b'}) &&
            isBefore({typed, u'a'}, {letter, u'a'}));
}

bool IsMeant(const CString& name, std::u16string_view typed, bool isWhole) {
    const std::u16string_view letters = name.View();
    return letters.size() >= typed.size() && (!isWhole || letters.size() == typed.size()) &&
           std::ranges::equal(letters.substr(0, typed.size()), typed, IsTypedAs);
}

bool HasAny(std::u16string_view text, std::u16string_view signs) {
    return text.find_first_of(signs) != text.npos;
}

}  // namespace

bool BeginsWithSeveralNumbers(std::span<const TypedSign> signs) {
    constexpr std::ptrdiff_t kLongestNumber = 4;
    const auto isLetter = [](const TypedSign& sign) { return sign.digit < 0 && !sign.letters.empty(); };
    const auto number = std::ranges::find_if_not(signs, isLetter);
    return signs.end() - number > kLongestNumber &&
           std::all_of(number, number + kLongestNumber + 1, [](const TypedSign& sign) { return sign.digit >= 0; });
}

CZavuDateReading::CZavuDateReading(std::vector<DatePart> order, const DateEntry& entry, const DateNotation& notation,
                                   const DateFields& before, std::span<const TypedSign> signs)
    : m_order(std::move(order)),
      m_entry(&entry),
      m_notation(&notation),
      m_fields(before),
      m_beginsWithSeveral(BeginsWithSeveralNumbers(signs)) {
    for (m_ahead = signs; !m_ahead.empty(); m_ahead = m_ahead.subspan(1)) {
        Read(m_ahead.front());
    }
}

int CZavuDateReading::Doubts() const {
    const auto end = m_order.begin() + static_cast<std::ptrdiff_t>(m_place) + IsBegun();
    const auto isTyped = [&](DatePart part) { return std::find(m_order.begin(), end, part) != end; };
    const bool lacksDay = MayYearBeDay() && isTyped(DatePart::Month) && !isTyped(DatePart::Day);
    return m_doubts + IsNameUnclear() + (m_hasSeparators ? m_joints + lacksDay : 0);
}

bool CZavuDateReading::MayYearBeDay() const {
    if (!m_shortYear || HasAny(m_separators, u"/-")) {
        return false;
    }
    return m_hasMonthName ? !m_hasSigns && *m_shortYear <= HighestNumber(DatePart::Day, true)
                          : *m_shortYear <= HighestNumber(DatePart::Month, true);
}

DatePart CZavuDateReading::NextPart() const {
    std::size_t place = IsOver() ? NextPlace() : m_place;
    while (place > 0 && !IsShown(Part(place))) {
        --place;
    }
    return Part(place);
}

std::size_t CZavuDateReading::NextPlace() const {
    for (std::size_t place = m_place + 1; place < m_order.size(); ++place) {
        // "15:30:00" is typed also where nobody sees the seconds.
        if (IsShown(Part(place)) || (Part(place) == DatePart::Second && HasAny(m_separators, u":"))) {
            return place;
        }
    }
    return m_place;
}

void CZavuDateReading::GoTo(std::size_t place) {
    const DatePart part = Part(m_place);
    const bool isZero = m_digits > 0 && m_number == 0 && (part == DatePart::Day || part == DatePart::Month);
    const bool lacksHour = IsOfDate(part) && Part(place) == DatePart::Designator;
    m_doubts += IsNameUnclear() + isZero + lacksHour;
    if (part == DatePart::Hour && m_digits > 0 && !m_notation->is24Hours) {
        // Programs write "1985-06-15 09:30" and "21:30" whatever the user's clock. But some users have that order, too.
        const bool isOfProgram = m_order[0] == DatePart::Year && m_order[1] == DatePart::Month &&
                                 *std::ranges::find_if(m_notation->shown, IsOfDate) != DatePart::Year;
        if (!HasAny(m_separators, u":")) {
            m_doubts += m_number > kNoon;
        } else if (isOfProgram || m_number == 0 || m_number > kNoon) {
            m_fields.hour = m_number;
        }
    }
    m_hasSeparators |= !m_separators.empty();
    m_hasSigns |= !m_separators.empty() && !HasAny(m_separators, u" ");
    m_place = place;
    m_number = m_digits = 0;
    m_isComplete = false;
    m_spelling = {};
    m_separators.clear();
}

// ---- signs ----

void CZavuDateReading::Read(const TypedSign& sign) {
    if (ReadName(sign)) {
        return;
    }
    if (sign.IsSeparator()) {
        ReadSeparator(sign);
    } else if (sign.digit >= 0) {
        ReadDigit(sign.digit);
    } else {
        ++m_doubts;
    }
}

void CZavuDateReading::ReadSeparator(const TypedSign& sign) {
    if (Part(m_place) == DatePart::Designator && m_spelling.GoesOnAt(sign.time)) {
        return;  // "p. m."
    }
    if (sign.sign == u' ' && NextPart() == DatePart::Designator && (!IsBegun() || !m_separators.empty())) {
        GoTo(m_order.size() - 1);
        m_fields.SetHalfOfDay(m_fields.hour < kNoon);
        m_typed = m_fields;
        return;
    }
    if (!IsBegun()) {
        ++m_doubts;
        return;
    }
    const std::u16string_view usual = !IsOfDate(Part(m_place))      ? u":., "
                                      : IsOfDate(Part(NextPlace())) ? u"/.-, "
                                                                    : u"., ";
    m_doubts += !HasAny(usual, {&sign.sign, 1});
    m_separators += sign.sign;
}

void CZavuDateReading::ReadDigit(int digit) {
    const bool isNext = IsOver() || !m_spelling.letters.empty();
    const std::size_t place = isNext ? NextPlace() : m_place;
    if (HighestNumber(Part(place), m_notation->is24Hours) == 0) {
        ++m_doubts;
        return;
    }
    if (isNext) {
        const bool isJoined = m_separators.empty();
        const std::u16string_view usual = IsOfTime(Part(m_place)) ? u":.," : u" ,";
        m_joints += isJoined && m_spelling.letters.empty() && (m_hasSeparators || !m_beginsWithSeveral);
        m_doubts += place == m_place || (IsOfTime(Part(place)) && !isJoined && !HasAny(m_separators, usual));
        // Behind "06-15" and a blank comes the time, or a year.
        const bool isDayOrMonth = Part(place) == DatePart::Day || Part(place) == DatePart::Month;
        m_doubts += isDayOrMonth && m_separators == u" " && m_hasSigns;
        GoTo(place);
    }
    EnterNumber(digit);
}

bool CZavuDateReading::BeginsLongHour(int digit) const {
    return m_ahead.size() > 2 && m_ahead[1].digit >= 0 && m_ahead[2].sign == u':' &&
           digit * 10 + m_ahead[1].digit < dates::kHoursPerDay;
}

void CZavuDateReading::EnterNumber(int digit) {
    const DatePart part = Part(m_place);
    const int highest = HighestNumber(part, m_notation->is24Hours);
    const int digits = m_digits + 1;
    const int number = m_number * 10 + digit;
    bool isPossible = number <= highest && (number > 0 || IsOfTime(part));
    // Where no second digit can follow, the first one is enough.
    bool isComplete = digits == 2 || number * 10 > highest;
    DateFields fields = m_fields;
    switch (part) {
        case DatePart::Day:
            fields.day = number;
            fields.isDayTyped = true;
            break;
        case DatePart::Month:
            fields.month = number;
            break;
        case DatePart::Year: {
            const bool isShort = m_entry->hasShortYears && digits <= 2;
            const bool mayBeginYear = number == 19 || number == 20;
            fields.year = isShort ? LongYear(number, m_entry->lastShortYear) : WriteOver(fields.year, number, digits);
            isPossible = fields.year >= DateFields::kFirstYear && fields.year <= DateFields::kLastYear;
            isComplete = digits == 4 || (isShort && digits == 2 && !mayBeginYear);
            m_shortYear = digits == 1 || (digits == 2 && number > 0) ? std::optional(number) : std::nullopt;
            break;
        }
        case DatePart::Hour:
            fields.hour = number;
            if (!m_notation->is24Hours) {
                // Unless a colon follows, the first digit of 15 was a slip.
                fields.hour = (number > highest ? digit : number) % kNoon;
                fields.SetHalfOfDay(m_fields.hour >= kNoon);
                isPossible = true;
                isComplete = digits == 2 || (isComplete && !BeginsLongHour(digit));
            }
            m_doubts += number >= dates::kHoursPerDay;
            break;
        case DatePart::Minute:
            fields.SetMinute(number, IsShown(DatePart::Second));
            break;
        default:
            fields.second = IsShown(DatePart::Second) ? number : 0;
    }
    if (isComplete && !isPossible) {
        ++m_doubts;  // another digit may do
        return;
    }
    m_number = number;
    m_digits = digits;
    m_isComplete = isComplete;
    if (isPossible) {
        m_fields = fields;
        m_typed = fields;
    }
}

// ---- names ----

std::size_t CZavuDateReading::PlaceForName() const {
    const bool isNext = IsOver() || m_digits > 0;
    const std::size_t place = isNext ? NextPlace() : m_place;
    return IsOfTime(Part(place)) ? m_order.size() - 1 : place;
}

bool CZavuDateReading::IsNameUnclear() const {
    constexpr std::size_t kEnough = 3;
    return !m_entry->hasMonthNames && Part(m_place) == DatePart::Month && !m_spelling.letters.empty() &&
           m_spelling.letters.size() < kEnough;
}

bool CZavuDateReading::IsRatherLetter() const {
    const auto end = std::ranges::find_if(m_ahead, [](const TypedSign& each) { return each.letters.empty(); });
    return std::any_of(m_ahead.begin(), end, [](const TypedSign& each) { return each.digit < 0; });
}

bool CZavuDateReading::ReadName(const TypedSign& sign) {
    const std::size_t place = PlaceForName();
    const DatePart part = Part(place);
    // On a clock of 24 hours, only an hour can be one of the afternoon.
    const bool hasHalf = IsShown(DatePart::Designator) || (IsOfTime(Part(m_place)) && IsBegun());
    if (part != DatePart::Month && (part != DatePart::Designator || !hasHalf)) {
        return false;
    }
    const bool goesOn = place == m_place && m_separators.empty();
    const Spelling spelling = goesOn ? m_spelling : Spelling();
    // Names may have blanks and digits in them, too: "tháng 5".
    Name name = sign.sign && goesOn && IsBegun() ? FindName(part, spelling, sign.sign, sign.time) : Name();
    if (name.number < 0 || name.letters != spelling.letters + sign.sign) {
        name = {};
        const bool mayBeLetter = sign.digit < 0 || m_entry->hasMonthNames || IsRatherLetter();
        for (std::size_t index = 0; mayBeLetter && index < sign.letters.size() && name.number < 0; ++index) {
            name = FindName(part, spelling, sign.letters[index], sign.time);
        }
    }
    if (name.number < 0) {
        if (!sign.letters.empty() && goesOn && m_spelling.GoesOnAt(sign.time)) {
            m_spelling.slip = sign.letters.front();
            m_spelling.time = sign.time;
        }
        return false;
    }
    m_doubts += !spelling.letters.empty() && name.letters.size() == 1;  // another one is begun
    if (!goesOn) {
        GoTo(place);
    }
    m_spelling = {name.letters, 0, sign.time};
    if (part == DatePart::Designator) {
        m_fields.SetHalfOfDay(name.number);
    } else if (!IsNameUnclear()) {
        m_fields.SetMonth(name.number + 1);
        m_hasMonthName = true;
    } else {
        return true;
    }
    m_typed = m_fields;
    return true;
}

CZavuDateReading::Name CZavuDateReading::FindName(DatePart part, const Spelling& spelling, WCHAR letter,
                                                  DWORD time) const {
    const bool isMonth = part == DatePart::Month;
    const int current = isMonth ? m_fields.month - 1 : m_fields.hour / kNoon;
    const bool isSpelling = spelling.GoesOnAt(time);
    // Two letters are a name that is begun, however slowly it is typed.
    const std::u16string begun = isSpelling || spelling.letters.size() > 1 ? spelling.letters : std::u16string();
    const std::u16string slip(isSpelling && spelling.slip ? 1 : 0, spelling.slip);
    for (const std::u16string& letters : {begun + letter, slip + letter, std::u16string(1, letter)}) {
        // Within a month's name it takes two letters to begin another: "Janaury" is no August.
        if (letters.size() == 1 && isSpelling && begun.size() > 1 && isMonth) {
            continue;
        }
        // One alone goes on to the next name that begins with it.
        const int after = letters.size() == 1 ? current : current - 1;
        // One name may be the beginning of another.
        for (const bool isWhole : {true, false}) {
            const int found = isMonth ? FindMonth(after, letters, isWhole) : FindHalfOfDay(after, letters, isWhole);
            if (found >= 0) {
                return {found, letters};
            }
        }
    }
    return {};
}

int CZavuDateReading::FindMonth(int after, std::u16string_view text, bool isWhole) const {
    const auto find = [&](const auto& hasName) {
        for (int step = 1; step <= dates::kMonthsPerYear; ++step) {
            const int month = dates::Modulo(after + step, dates::kMonthsPerYear);
            if (hasName(m_notation->months[static_cast<std::size_t>(month)])) {
                return month;
            }
        }
        return -1;
    };
    const auto isMeant = [&](const CString& name) { return IsMeant(name, text, isWhole); };
    // By itself first, as all may begin alike beside a day ("5 de maig"); but some end in another way there.
    const int month = find([&](const std::vector<CString>& names) { return isMeant(names.front()); });
    return month >= 0 ? month
                      : find([&](const std::vector<CString>& names) { return std::ranges::any_of(names, isMeant); });
}

int CZavuDateReading::FindHalfOfDay(int after, std::u16string_view text, bool isWhole) const {
    for (const int half : {dates::Modulo(after + 1, 2), dates::Modulo(after, 2)}) {
        const std::vector<CString>& names = m_notation->halves[static_cast<std::size_t>(half)];
        if (std::ranges::any_of(names, [&](const CString& name) { return IsMeant(name, text, isWhole); })) {
            return half;
        }
    }
    return -1;
}
