#include "platform/base/time/DateReader.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "platform/base/text/Characters.h"
#include "platform/base/text/NumberText.h"

namespace {

constexpr std::uint32_t kAnyWeekday = 0x7F;
constexpr std::uint32_t kAnyHour = 0xFFFFFF;
constexpr int kNoon = 12;
constexpr std::size_t kMostTokens = 12;  ///< words of several meanings are tried in all ways. No date has so many

bool Has(std::u16string_view text, char16_t sign) {
    return text.find(sign) != text.npos;
}

bool IsOfTime(char16_t part) {
    return part && Has(u"Hms", part);
}

int ToNumber(std::u16string_view digits) {
    return _wtoi(std::u16string(digits).c_str());
}

/// The numbers that a part can be: for AM and PM, none.
struct PartRange {
    char16_t part;
    int WrittenDate::*place;
    int first, last;
};
constexpr PartRange kParts[] = {{u'y', &WrittenDate::year, 100, 9999}, {u'M', &WrittenDate::month, 1, 12},
                                {u'd', &WrittenDate::day, 1, 31},      {u'H', &WrittenDate::hour, 0, 23},
                                {u'm', &WrittenDate::minute, 0, 59},   {u's', &WrittenDate::second, 0, 59},
                                {u't', &WrittenDate::hour, 1, 0}};

const PartRange& RangeOf(char16_t part) {
    return *std::ranges::find(kParts, part, &PartRange::part);
}

/// Holds one form against a text, in all ways in which its words can be meant.
class Fitting {
public:
    /// `isByParts`: see `FitParts`.
    Fitting(const DateEvidence& evidence, DateAnswers& answers, bool isByParts = false)
        : evidence_(evidence), answers_(answers), isByParts_(isByParts) {}

    void Try(std::u16string_view form) {
        form_ = form;
        Go(form, 0, 0, {});
    }

private:
    struct State {
        WrittenDate date{};
        std::uint32_t weekdays = kAnyWeekday;
        std::uint32_t hours = kAnyHour;
        std::size_t length = 0;  ///< of the last number
    };

    /// The rest of the form against the texts from `at` on, of which `taken` digits are used.
    void Go(std::u16string_view form, std::size_t at, std::size_t taken, const State& state) {
        const char16_t part = form.empty() ? u'\0' : form[0];
        const char16_t former = state.date.lastPart;
        if (at == tokens_.size()) {
            return at > 0 && (form.empty() || isByParts_) ? Accept(state) : void();
        }
        const DateToken& token = tokens_[at];
        if (!token.digits.empty()) {
            return part ? GoByNumber(form, at, taken, state) : void();
        }
        const auto skip = [&](std::u16string_view rest, std::uint32_t State::*meaning, std::uint32_t meant) {
            State next = state;
            next.*meaning &= meant;
            Go(rest, at + 1, 0, next);
        };
        if (token.word.weekdays) {
            skip(form, &State::weekdays, token.word.weekdays);
        }
        // "PM" stands right before the hour, or behind the time.
        if (token.word.hours && (IsOfTime(former) || part == u't' || (part == u'H' && at + 1 < tokens_.size()))) {
            // A letter with which both begin chooses the other half of the day.
            const std::uint32_t other = evidence_.former.hour < kNoon ? kAfternoonHours : kMorningHours;
            const bool isEither = !former && token.word.hours == kAnyHour;
            skip(isByParts_ ? u"" : form, &State::hours, isEither ? other : token.word.hours);
        }
        // Behind a date, the Arabic "PM" is also "AD". Behind a day, the Japanese "Sunday" is a sign.
        const bool isName = token.word.hours ? !former || IsOfTime(former) : token.word.weekdays && !Has(form_, u'd');
        if (token.word.sign && !isName) {
            skip(form, &State::hours, kAnyHour);
        }
        if (const int month = part == u'M' ? MonthOf(token, at) : 0) {
            State next = state;
            next.date.month = month;
            next.date.lastPart = part;
            Go(form.substr(1), at + 1, 0, next);
        }
    }

    /// 0: it is none for certain. In a part by itself, letters choose the next month whose name begins so.
    int MonthOf(const DateToken& token, std::size_t at) const {
        if (std::has_single_bit(token.word.months) && !token.IsLetterOnly()) {
            return std::countr_zero(token.word.months) + 1;
        }
        const std::u16string& text = token.word.text;
        if (isByParts_ && token.isBegun && at + 1 == tokens_.size() && evidence_.showsNames) {
            for (int step = text.size() == 1; step <= 12; ++step) {
                const COleDateTime month(2000, (evidence_.former.month - 1 + step) % 12 + 1, 1, 0, 0, 0);
                if (ToDateText(month.Format(u"%B").View()).starts_with(text)) {
                    return month.GetMonth();
                }
            }
        }
        return 0;
    }

    void GoByNumber(std::u16string_view form, std::size_t at, std::size_t taken, const State& state) {
        const char16_t part = form[0];
        const std::u16string_view left = std::u16string_view(tokens_[at].digits).substr(taken);
        const std::size_t length = CountInPart(form, left, !state.date.lastPart);
        const bool isOver = length == left.size();
        const bool isJoined = taken != 0 || !isOver;
        // Only a whole number is typed once more.
        if ((taken == 0 && ((state.date.lastPart && !IsSignRight(state.date.lastPart, part, at)) ||
                            (isJoined && !MayBeJoined(form, at)))) ||
            (part == state.date.lastPart && state.length != LongestIn(part))) {
            return;
        }
        State next = state;
        next.date.lastPart = part;
        next.length = length;
        // A time may end a number that begins with a date, but no date follows a time there.
        if (Enter(next.date, part, left.substr(0, length), isJoined || IsApart(at)) &&
            (isOver || (form.size() > 1 && (!IsOfTime(part) || IsOfTime(form[1]))))) {
            Go(form.substr(1), isOver ? at + 1 : at, isOver ? 0 : taken + length, next);
        }
    }

    static std::size_t LongestIn(char16_t part) { return part == u'y' ? 4 : 2; }

    /// How many of the digits belong to the form's first part. `isFirst`: nothing stands before them.
    std::size_t CountInPart(std::u16string_view form, std::u16string_view digits, bool isFirst) const {
        const char16_t part = form[0];
        const std::size_t longest = std::min(digits.size(), LongestIn(part));
        const bool isOdd = digits.size() % 2 != 0;
        if (!isByParts_) {
            return part == u'H' && isOdd ? 1 : longest;  // "930" is 9:30
        }
        if (part == u'y') {
            const bool isNear = digits.starts_with(u"19") || digits.starts_with(u"20");
            const bool isAlone =
                isFirst && (form.size() == 1 || (digits.size() <= 4 && (digits[0] == u'1' || digits[0] == u'2')));
            return isNear || isAlone || evidence_.hasLongYears ? longest : std::min(longest, std::size_t{2});
        }
        // On a clock of twelve hours "1430" is 14:30, and "211" is 2:11.
        const bool isShort = part == u'H' && evidence_.isShortClock && (isOdd || evidence_.Mentions(&DateWord::hours));
        return ToNumber(digits.substr(0, longest)) > (isShort ? kNoon : RangeOf(part).last) ? 1 : longest;
    }

    bool IsSignRight(char16_t former, char16_t part, std::size_t at) const {
        const std::u16string& signs = tokens_[at].signs;
        const bool hasColon = Has(signs, u':');
        if (IsOfTime(former) && IsOfTime(part)) {
            // "9.30 am" is no date.
            const bool hasDot = signs == u"." && tokens_[at].digits.size() == 2;
            const bool isDotInTime = evidence_.isDotInTime || evidence_.Mentions(&DateWord::hours) || Has(form_, u'd');
            return hasColon || isByParts_ || (hasDot && isDotInTime);
        }
        const bool hasBlank = Has(signs, u' ');
        const bool isApart =
            IsOfTime(former) == IsOfTime(part) || hasBlank || Has(signs, u',') || tokens_[at - 1].digits.empty();
        return isApart && (!hasColon || (part == u'H' && hasBlank));
    }

    /// One number holds all of a date, "20190102", also with its time, or a time beside one or with AM or PM, "0930".
    /// Behind a day without its year, such a number is the year, unless it stands apart. Part by part, a number between
    /// signs is one of them.
    bool MayBeJoined(std::u16string_view form, std::size_t at) const {
        const std::size_t digits = tokens_[at].digits.size();
        constexpr std::size_t kDate = 8;
        constexpr std::size_t kHourAndMinute = 3;
        constexpr std::size_t kTime = 6;
        if (isByParts_) {
            return (at == 0 || tokens_[at].signs.empty()) &&
                   (at + 1 == tokens_.size() || tokens_[at + 1].signs.empty() || Has(tokens_[at + 1].signs, u':'));
        }
        return form[0] == u'H' ? tokens_.size() > 1 && digits >= kHourAndMinute && digits <= kTime &&
                                     (Has(form_, u'y') == Has(form_, u'd') || IsApart(at))
                               : digits >= kDate && digits % 2 == 0 && form.size() >= 3 && !IsOfTime(form[2]);
    }

    /// As the time in "12/17 1430".
    bool IsApart(std::size_t at) const {
        return at > 0 && Has(tokens_[at].signs, u' ') && !tokens_[at - 1].digits.empty() &&
               !tokens_[at - 1].signs.empty() && !Has(tokens_[at - 1].signs, u' ');
    }

    /// False for what no such part can be. `isNear`: a year that isn't is a slip, a time, or a date in another order.
    bool Enter(WrittenDate& date, char16_t part, std::u16string_view digits, bool isNear) const {
        const PartRange& range = RangeOf(part);
        int& number = date.*range.place;
        number = ToNumber(digits);
        return (part != u'y' || EnterYear(number, digits.size(), isNear)) && number >= range.first &&
               number <= range.last;
    }

    bool EnterYear(int& year, std::size_t digits, bool isNear) const {
        if (isByParts_ && evidence_.hasLongYears) {
            constexpr int kWeights[] = {10'000, 1'000, 100, 10, 1};
            year = year * kWeights[digits] + evidence_.former.year % kWeights[digits];
        } else if (digits <= 2) {
            year = evidence_.lastShortYear - (evidence_.lastShortYear - year) % 100;
        }
        if (isByParts_ || digits > 2) {
            // Three digits are a year only behind a day and a month.
            return isByParts_ || ((digits > 3 || Has(form_, u'd')) && (!isNear || IsNearYear(year)));
        }
        // "June 15" is a day, and so is the 20 in "20 May 19", unless the language begins with the year there, too.
        const std::u16string& order =
            evidence_.Mentions(&DateWord::months) && !evidence_.showsNames ? language_.orderWithName : language_.order;
        return digits == 2 && Has(form_, u'd') && (form_.find(u'y') > form_.find(u'M') || order[0] == u'y');
    }

    void Accept(State state) {
        WrittenDate& date = state.date;
        const COleDateTime day(date.year >= 0 ? date.year : evidence_.former.year, date.month, date.day, 0, 0, 0);
        const bool isRight = date.month < 0 || date.day < 0
                                 ? state.weekdays == kAnyWeekday
                                 : isByParts_ || (day.GetStatus() == COleDateTime::valid &&
                                                  (state.weekdays & 1U << (day.GetDayOfWeek() - 1)));
        if (isRight && FindHalfOfDay(state) &&
            std::ranges::none_of(answers_, [&](const WrittenDate& other) { return other.IsSame(date); })) {
            answers_.push_back(date);
        }
    }

    /// "12 AM" is 0. An hour alone is none.
    bool FindHalfOfDay(State& state) const {
        WrittenDate& date = state.date;
        const int former = evidence_.former.hour;
        if (state.hours == kAnyHour) {
            // On a clock of twelve, a time alone stays in its half of the day. "12:05" is at noon.
            if (evidence_.isShortClock && !date.IsWholeDate() && date.hour > 0 &&
                date.hour < kNoon + (date.minute < 0)) {
                date.hour = date.hour % kNoon + former / kNoon * kNoon;
            }
            return date.hour < 0 || date.minute >= 0 || isByParts_;
        }
        const int hour = date.hour >= 0 ? date.hour : former % kNoon;
        const std::uint32_t meant =
            hour > kNoon ? 0 : state.hours & (1U << hour % kNoon | 1U << (hour % kNoon + kNoon));
        date.hour = std::countr_zero(meant);
        return std::has_single_bit(meant);
    }

    const DateLanguage& language_ = GetDateLanguage();
    const DateEvidence& evidence_;
    const std::vector<DateToken>& tokens_ = evidence_.tokens;
    DateAnswers& answers_;
    bool isByParts_;
    std::u16string_view form_;
};

}  // namespace

std::vector<DateToken> SplitDateText(std::u16string_view text, bool isBeingTyped) {
    const DateLanguage& language = GetDateLanguage();
    const std::u16string plain = ToDateText(text);
    std::vector<DateToken> tokens;
    std::u16string signs;
    for (std::u16string_view rest = plain; !rest.empty();) {
        const std::size_t digits = std::min(rest.find_first_not_of(u"0123456789"), rest.size());
        const auto letters = static_cast<std::size_t>(std::ranges::find_if_not(rest, IsDateLetter) - rest.begin());
        const bool isLast = isBeingTyped && letters == rest.size();
        const DateWord* const word = language.FindWord(rest, letters);
        DateToken token;
        // People cut names short in their own ways: "Sept". The last may still be typed: in French, "a" is a small
        // word, but also the beginning of a month.
        if (letters > 0 && (!word || word->text.size() < letters || (isLast && word->IsSignOnly()))) {
            token.word = language.Beginning(rest.substr(0, letters));
            token.isBegun = !token.word.IsSignOnly() && (isLast || letters >= DateToken::kShortestName);
        }
        if (!token.isBegun && word) {
            token.word = *word;
        } else if (digits > 0) {
            token.word.text = token.digits = rest.substr(0, digits);
        } else if (!token.isBegun) {
            token.word = {.text = std::u16string(1, rest[0]), .sign = rest[0]};
            if (std::u16string_view(u" /.-:,()'").find(rest[0]) == rest.npos) {
                return {};
            }
        }
        rest.remove_prefix(token.word.text.size());
        if (token.digits.empty() && token.word.IsSignOnly()) {
            signs += token.word.sign;
        } else {
            token.signs = std::exchange(signs, {});
            tokens.push_back(std::move(token));
        }
    }
    return tokens.size() > kMostTokens ? std::vector<DateToken>() : tokens;
}

bool DateEvidence::Mentions(std::uint32_t DateWord::*meaning) const {
    // The "A" of "AM" may begin a month, too, but is none.
    return std::ranges::any_of(
        tokens, [&](const DateToken& token) { return token.word.*meaning != 0 && !token.IsLetterOnly(); });
}

DateAnswers FitForms(const DateEvidence& evidence, std::initializer_list<std::u16string_view> forms,
                     DateAnswers answers) {
    Fitting fitting(evidence, answers);
    for (const std::u16string_view form : forms) {
        fitting.Try(form);
        for (const std::u16string time : {u"Hm", u"Hms", u"H"}) {
            if (evidence.hasTime && Has(form, u'M')) {
                fitting.Try(std::u16string(form) + time);
                fitting.Try(time + std::u16string(form));
            }
        }
    }
    return answers;
}

DateAnswers FindDate(const DateEvidence& evidence) {
    if (evidence.Mentions(&DateWord::months)) {
        return FitForms(evidence, {u"dMy", u"Mdy", u"yMd", u"ydM", u"dM", u"Md"});
    }
    const DateLanguage& language = GetDateLanguage();
    const std::u16string& own = language.order;
    const std::u16string_view withWeekday = evidence.Mentions(&DateWord::weekdays) ? language.orderWithWeekday : own;
    DateAnswers answers =
        FitForms(evidence, {own, language.otherOrder, withWeekday, own.find(u'd') < own.find(u'M') ? u"dM" : u"Md"});
    answers = answers.empty() ? FitForms(evidence, {u"yMd"}) : answers;
    return answers.empty() ? FitForms(evidence, {u"dMy", u"Mdy"}) : answers;
}

DateAnswers FindTime(const DateEvidence& evidence, const DateAnswers& answers) {
    return FitForms(evidence, {u"Hm", u"Hms", u"H"}, answers);
}

DateAnswers FitParts(const DateEvidence& evidence, std::u16string_view parts, DateAnswers answers) {
    Fitting(evidence, answers, true).Try(parts);
    return answers;
}

COleDateTime ReadDateText(std::u16string_view text, const COleDateTime& former) {
    const bool hadDate = std::abs(former.m_dt) >= 1;
    const bool hadTime = former.m_dt != 0 && !hadDate;
    DateEvidence evidence{.tokens = SplitDateText(text),
                          .former = {.year = COleDateTime::GetCurrentTime().GetYear()},
                          .isDotInTime = !hadDate && (hadTime || GetLocaleText(LOCALE_STIME) == u".")};
    DateAnswers answers = FindTime(evidence);
    if (answers.empty()) {
        answers = FindDate(evidence);
        answers = answers.empty() ? FitForms(evidence, {u"dM", u"Md"}) : answers;
        // "10.12" is a day to some, and a time to others. In Denmark it may be both, as "12.07.33".
        evidence.isDotInTime = GetDateLanguage().hasDotInTime;
        answers = hadDate && !answers.empty() ? answers : FindTime(evidence, answers);
    }
    WrittenDate date = answers.size() == 1 ? answers[0] : WrittenDate{.day = 0};  // there is no such day
    if (date.day < 0) {
        std::tie(date.year, date.month, date.day) = std::tuple(1899, 12, 30);  // a time alone
    }
    return COleDateTime(date.year < 0 ? evidence.former.year : date.year, date.month, date.day, std::max(date.hour, 0),
                        std::max(date.minute, 0), std::max(date.second, 0));
}
