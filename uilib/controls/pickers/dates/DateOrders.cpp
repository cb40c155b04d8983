/*
 * Works out which parts of a date and time the typed signs may stand for, and in which order. The
 * constructor sorts the field's parts into its own date and the run from the chosen part on.
 * `Find` then leaves pure digits to `FindForDigits`, while signs with separators or letters get a
 * wider list: the usual run, the field's date, the common dates and the time. An order may occur
 * more than once in a list; its first place is what ranks it.
 */
#include "uilib/controls/pickers/dates/DateOrders.h"

#include "platform/base/text/NumberText.h"

namespace {

using Part = DatePart;
using Order = CZavuDateOrders::Order;

/// Times are typed with their seconds, or with AM and PM, also where the field has none.
const Order kTime = {Part::Hour, Part::Minute, Part::Second, Part::Designator};
const Order kDates[] = {
    {Part::Day, Part::Month, Part::Year},
    {Part::Month, Part::Day, Part::Year},
    {Part::Year, Part::Month, Part::Day},
    {Part::Day, Part::Month},
    {Part::Month, Part::Day},
    {Part::Month, Part::Year},
};

// Only years from 1900 to 2099 are recognised, by their first two digits.
bool BeginsLongYear(std::u16string_view digits) {
    return digits.starts_with(u"19") || digits.starts_with(u"20");
}

Order WithoutYear(Order order) {
    std::erase(order, Part::Year);
    return order;
}

/// Without signs between them, parts are typed one after the other. Those before the first number don't count, nor
/// those behind the last, as in "p. m.".
bool HasSignsBetween(std::span<const TypedSign> signs) {
    const auto isNumber = [](const TypedSign& sign) { return sign.digit >= 0; };
    const auto isLetter = [](const TypedSign& sign) { return !sign.letters.empty(); };
    // The base of the reverse search lies just behind the last number, or at the beginning if
    // there is none. In "15/3." the slash is therefore looked at, and the last dot is not.
    const auto behindNumbers = std::find_if(signs.rbegin(), signs.rend(), isNumber).base();
    const auto letter = std::ranges::find_if(signs, isLetter);
    const auto end = letter != signs.end() ? std::max(behindNumbers, letter) : behindNumbers;
    const auto isSeparator = [](const TypedSign& sign) { return sign.IsSeparator(); };
    return std::any_of(std::find_if_not(signs.begin(), end, isSeparator), end, isSeparator);
}

bool HasBlankBehindNumber(std::span<const TypedSign> signs) {
    const auto isNumber = [](const TypedSign& sign) { return sign.digit >= 0; };
    // The end of the first run of digits: "15 9:30" has its blank there, "15.9" has not. Without
    // any number both searches reach the end, and the answer is false.
    const auto end = std::find_if_not(std::ranges::find_if(signs, isNumber), signs.end(), isNumber);
    return end != signs.end() && end->sign == u' ';
}

}  // namespace

// `shown` must not be empty, and `chosen` must be a valid index into it.
CZavuDateOrders::CZavuDateOrders(std::span<const Part> shown, int chosen, bool isClicked)
    : m_chosen(shown[static_cast<std::size_t>(chosen)]),
      m_hasTime(std::ranges::any_of(shown, IsOfTime)),
      m_isClicked(isClicked) {
    std::ranges::copy_if(shown, std::back_inserter(m_date), IsOfDate);
    const auto first = shown.begin() + chosen;
    // Over the month of a field with day, month, year, hour and minute this gives month, year and
    // then all of `kTime`. Over the minute it gives minute, second and designator.
    m_fromChosen = IsOfTime(m_chosen) ? Order(std::ranges::find(kTime, m_chosen), kTime.end())
                                      : WithTime({first, std::find_if(first, shown.end(), IsOfTime)});
}

Order CZavuDateOrders::WithTime(Order date) const {
    if (m_hasTime) {
        date.insert(date.end(), kTime.begin(), kTime.end());
    }
    return date;
}

std::vector<Order> CZavuDateOrders::Find(std::span<const TypedSign> signs) const {
    std::u16string digits;
    for (auto sign = signs.begin(); sign != signs.end() && sign->digit >= 0; ++sign) {
        digits += static_cast<WCHAR>(u'0' + sign->digit);
    }
    const std::vector<Order> forDigits = FindForDigits(digits);
    const bool mayBeName = std::ranges::any_of(signs, [](const TypedSign& sign) { return !sign.letters.empty(); });
    // A sign can have letters besides its digit, so digits alone settle the matter only if none of
    // them may belong to a name.
    if (digits.size() == signs.size() && !mayBeName) {
        return forDigits;
    }
    // There is a front in any case, as `FindForDigits` starts its list with one order and only
    // adds to it.
    const Order& usual = forDigits.front();
    std::vector<Order> orders;
    // "15 9:30" over a day that has the time behind it.
    const bool leadsToTime = m_hasTime && !m_date.empty() && m_chosen == m_date.back() && HasBlankBehindNumber(signs);
    // Here nothing suggests that a whole date is being typed, so the run from the chosen part on
    // goes first.
    if (!HasSignsBetween(signs) || BeginsWithSeveralNumbers(signs) || leadsToTime) {
        orders.push_back(usual);
    }
    if (IsOfTime(m_chosen)) {
        orders.push_back(kTime);
    }
    // "15/3" over the day of a field with day, month and year, if the test above has not put the
    // usual run first, is tried as day, month, year and then as day, month.
    if (!m_date.empty()) {
        orders.push_back(WithTime(m_date));
        orders.push_back(WithTime(WithoutYear(m_date)));  // many leave it out
    }
    orders.push_back(usual);
    if (!m_date.empty()) {
        std::ranges::transform(kDates, std::back_inserter(orders),
                               [this](const Order& date) { return WithTime(date); });
    }
    if (m_hasTime) {
        orders.push_back(WithoutYear(usual));  // "15 3:35" over the day
        orders.push_back(kTime);
    }
    return orders;
}

std::vector<Order> CZavuDateOrders::FindForDigits(std::u16string_view digits) const {
    // AM and PM take no numbers, but somebody may type all of the time over them.
    std::vector<Order> orders = {m_chosen == Part::Designator && !digits.empty() ? kTime : m_fromChosen};
    // Someone who came by keys gets only the run from the chosen part on, however many digits
    // there are.
    if (!m_isClicked || m_date.empty()) {
        return orders;
    }
    // The field's own order goes before the usual run, the others behind it. In a field with day,
    // month and year, "15061985" fits its own order; "06151985" does not, as there is no month 15,
    // but is still found as month, day, year.
    if (IsDateWithoutSigns(m_date, digits)) {
        orders.insert(orders.begin(), WithTime(m_date));
    }
    for (const Order& date : kDates) {
        if (IsDateWithoutSigns(date, digits)) {
            orders.push_back(WithTime(date));
        }
    }
    // No month has four digits, so "2005" typed over it may be meant as the year.
    if (m_chosen == Part::Month && digits.size() == 4 && BeginsLongYear(digits)) {
        orders.push_back(WithTime({Part::Year}));
    }
    return orders;
}

bool CZavuDateOrders::IsDateWithoutSigns(const Order& date, std::u16string_view digits) const {
    constexpr std::size_t kLongDate = 8;
    // Six digits count only in the field's own order and without a time: "150685" is 15, 06 and 85
    // for day, month, year.
    constexpr std::size_t kShortDate = 6;
    // Cuts the digits into parts of two, and the year into `yearLength`, and checks each part's
    // range. Zero is no day or month, a two-digit year is taken as it is, and digits left over are
    // not looked at.
    const auto fits = [&](std::size_t yearLength) {
        std::size_t place = 0;
        return std::ranges::all_of(date, [&](Part part) {
            const std::size_t length = part == Part::Year ? yearLength : 2;
            const std::u16string text(digits.substr(std::exchange(place, place + length), length));
            const int number = _wtoi(text.c_str());
            return part == Part::Year ? length == 2 || BeginsLongYear(text)
                                      : number > 0 && number <= HighestNumber(part, true);
        });
    };
    const bool beginsWithYear = BeginsLongYear(digits);
    // More than eight digits are allowed, as a time may follow the date.
    if (digits.size() >= kLongDate && date.size() == 3 && fits(4)) {
        // Over a year, "20051985" is one that was corrected.
        return !beginsWithYear || m_chosen != Part::Year;
    }
    // "051985" may be a day and a year, and "051530" a year and a time.
    return digits.size() >= kShortDate && !m_hasTime && !beginsWithYear && !BeginsLongYear(digits.substr(2)) &&
           date == m_date && fits(2);
}
