#include "platform/base/time/DateReader.h"

#include <algorithm>
#include <bit>

#include "platform/base/text/Characters.h"
#include "platform/base/text/NumberText.h"
#include "platform/base/time/DateTime.h"

namespace {

constexpr std::uint32_t kAnyWeekday = 0x7F;
constexpr std::uint32_t kAnyHour = 0xFFFFFF;
constexpr int kNoon = 12;

bool Has(std::u16string_view text, char16_t sign) {
    return text.find(sign) != text.npos;
}

bool IsOfTime(char16_t part) {
    return part && Has(u"Hms", part);
}

// ---- the evidence ----

class Splitter {
public:
    Splitter(std::u16string text, bool isBeingTyped) : text_(std::move(text)), isBeingTyped_(isBeingTyped) {}

    std::optional<DateTokens> Run() {
        for (std::size_t at = 0; at < text_.size();) {
            const std::size_t length = Take(at);
            if (length == 0) {
                return std::nullopt;
            }
            at += length;
        }
        return std::move(tokens_);
    }

private:
    std::size_t Take(std::size_t at) {
        const std::u16string_view rest = std::u16string_view(text_).substr(at);
        const std::size_t digits = CountFirst(rest, IsCharDigit);
        const std::size_t letters = CountFirst(rest, IsDateLetter);
        const DateWord* const whole = FindWord(rest, false);
        const DateWord* const joined = FindWord(rest, true);
        // Some names have blanks in them.
        const std::size_t enough = std::max(letters, whole ? whole->text.size() : 0);
        if (const DateWord* const name = joined && joined->text.size() > enough ? joined : whole) {
            Add(*name);
            return name->text.size();
        }
        if (digits > 0) {
            tokens_.all.push_back({std::exchange(tokens_.signsBehind, {}), std::u16string(rest.substr(0, digits))});
            return digits;
        }
        if (letters == 0) {
            tokens_.signsBehind += rest[0];
            return std::u16string_view(u" /.-:,()'").find(rest[0]) != rest.npos;
        }
        if (const DateWord begun = FindBegun(rest.substr(0, letters), letters == rest.size()); !begun.IsSignOnly()) {
            Add(begun, true);
            return letters;
        }
        if (joined) {
            Add(*joined);
        }
        return joined ? joined->text.size() : 0;
    }
    template <class Is>
    static std::size_t CountFirst(std::u16string_view text, Is is) {
        return static_cast<std::size_t>(std::ranges::find_if_not(text, is) - text.begin());
    }

    void Add(const DateWord& word, bool isBegun = false) {
        if (word.IsSignOnly()) {
            tokens_.signsBehind += word.sign;
        } else {
            tokens_.all.push_back({std::exchange(tokens_.signsBehind, {}), {}, word, isBegun});
        }
    }
    /// The longest with which the text begins. `isJoined`: other letters follow, as in languages that write small words
    /// and endings together with names. "12" is no month 1 with a 2 behind it.
    const DateWord* FindWord(std::u16string_view text, bool isJoined) const {
        const auto fits = [&](const DateWord& word) {
            const char16_t next = text.size() > word.text.size() ? text[word.text.size()] : u' ';
            return text.starts_with(word.text) && isJoined == (IsDateLetter(word.text.back()) && IsDateLetter(next)) &&
                   !(IsCharDigit(word.text.back()) && IsCharDigit(next));
        };
        const auto found = std::ranges::find_if(language_.words, fits);
        return found != language_.words.end() ? &*found : nullptr;
    }
    /// People cut names short in their own ways: "Sept". The last may still be typed.
    DateWord FindBegun(std::u16string_view text, bool isLast) const {
        const bool isShort = text.size() < DateToken::kShortestName;
        DateWord word;
        if (!isShort || (isBeingTyped_ && isLast)) {
            word = language_.Beginning(text);
            word.weekdays = isShort ? 0 : word.weekdays;
            word.hours = isBeingTyped_ && isLast ? word.hours : 0;
        }
        word.text = text;
        return word;
    }

    const DateLanguage& language_ = GetDateLanguage();
    std::u16string text_;
    bool isBeingTyped_;
    DateTokens tokens_;
};

// ---- the decision ----

/// Holds one form against a text, in all ways in which its words can be meant.
class Fitting {
public:
    Fitting(const DateEvidence& evidence, DateAnswers& answers) : evidence_(evidence), answers_(answers) {}

    void Try(std::u16string_view form) {
        // "9.30 am" is no date.
        const DateWord& last = tokens_.back().word;
        isDotInTime_ = evidence_.isDotInTime || (last.hours && !last.sign) || (Has(form, u'd') && Has(form, u'H'));
        form_ = form;
        Go(form, 0, 0, {});
    }

private:
    struct State {
        WrittenDate date{};
        std::uint32_t weekdays = kAnyWeekday;
        std::uint32_t hours = kAnyHour;
        bool isBehindWord = false;
    };

    /// The rest of the form against the texts from `at` on, of which `taken` digits are used.
    void Go(std::u16string_view form, std::size_t at, std::size_t taken, const State& state) {
        const char16_t part = form.empty() ? u'\0' : form[0];
        const char16_t former = state.date.lastPart;
        if (at == tokens_.size()) {
            return form.empty() ? Accept(state) : void();
        }
        const DateToken& token = tokens_[at];
        if (!token.digits.empty()) {
            return part ? GoByNumber(form, at, taken, state) : void();
        }
        if (taken != 0) {
            return;
        }
        const auto skip = [&](std::uint32_t State::*meaning, std::uint32_t meant) {
            State next = state;
            next.isBehindWord = true;
            if (meaning) {
                next.*meaning &= meant;
            }
            Go(form, at + 1, 0, next);
        };
        const bool isWithinTime = IsOfTime(former) && IsOfTime(part);
        if (token.word.weekdays && !isWithinTime) {
            skip(&State::weekdays, token.word.weekdays);
        }
        // "PM" stands right before the hour, or behind the time.
        const bool isBeforeHour = part == u'H' && at + 1 < tokens_.size() && !Has(tokens_[at + 1].signs, u',');
        if (token.word.hours && !isWithinTime && (IsOfTime(former) || isBeforeHour)) {
            skip(&State::hours, token.word.hours);
        }
        // In Arabic, "PM" is also "AD" behind a date. The Japanese "Sunday" is also what stands behind a day.
        const bool isOther = token.word.hours ? !former || IsOfTime(former) : token.word.weekdays && !Has(form_, u'd');
        if (token.word.sign && !isOther) {
            skip(nullptr, 0);
        }
        if (part == u'M' && token.IsMonth()) {
            State next = state;
            next.date.Enter(part, std::countr_zero(token.word.months) + 1);
            Go(form.substr(1), at + 1, 0, next);
        }
    }

    void GoByNumber(std::u16string_view form, std::size_t at, std::size_t taken, const State& state) {
        const char16_t part = form[0];
        const std::u16string& digits = tokens_[at].digits;
        const std::size_t longest = part == u'y' ? 4 : 2;
        const bool isJoined = taken != 0 || digits.size() > longest;
        if (taken == 0 && (!IsSignRight(state, part, tokens_[at]) || (isJoined && !MayBeJoined(form, at)))) {
            return;
        }
        const bool isShortHour = part == u'H' && digits.size() % 2 != 0;
        const std::size_t length = !isJoined ? digits.size() : part == u'y' ? longest : isShortHour ? 1 : 2;
        const std::u16string_view number = std::u16string_view(digits).substr(taken, length);
        State next = state;
        next.isBehindWord = false;
        if (!Enter(next.date, part, number, isJoined || IsApart(at))) {
            return;
        }
        const bool isOver = taken + length == digits.size();
        // A time may end a number that begins with a date, but no date follows a time there.
        if (isOver || (form.size() > 1 && (!IsOfTime(part) || IsOfTime(form[1])))) {
            Go(form.substr(1), isOver ? at + 1 : at, isOver ? 0 : taken + length, next);
        }
    }

    bool IsSignRight(const State& state, char16_t part, const DateToken& token) const {
        const char16_t former = state.date.lastPart;
        const bool hasColon = Has(token.signs, u':');
        if (IsOfTime(former) && IsOfTime(part)) {
            return hasColon || (isDotInTime_ && token.signs == u"." && token.digits.size() == 2);
        }
        const bool hasBlank = Has(token.signs, u' ');
        const bool isApart =
            !former || state.isBehindWord || IsOfTime(former) == IsOfTime(part) || hasBlank || Has(token.signs, u',');
        return isApart && (!hasColon || (part == u'H' && hasBlank));
    }

    /// One number holds all of a date, "20190102", also with its time, or a time beside one or with AM or PM, "0930".
    /// Behind a day without its year, such a number is the year, unless it stands apart.
    bool MayBeJoined(std::u16string_view form, std::size_t at) const {
        const std::size_t digits = tokens_[at].digits.size();
        constexpr std::size_t kDate = 8;
        constexpr std::size_t kHourAndMinute = 3;
        constexpr std::size_t kTime = 6;
        return form[0] == u'H' ? tokens_.size() > 1 && digits >= kHourAndMinute && digits <= kTime &&
                                     (Has(form_, u'y') == Has(form_, u'd') || IsApart(at))
                               : digits >= kDate && digits % 2 == 0 && form.size() >= 3 && !IsOfTime(form[2]) &&
                                     (form.size() == 3 || IsOfTime(form[3]));
    }

    /// As the time in "12/17 1430".
    bool IsApart(std::size_t at) const {
        return at > 0 && Has(tokens_[at].signs, u' ') && !tokens_[at - 1].digits.empty() &&
               !tokens_[at - 1].signs.empty() && !Has(tokens_[at - 1].signs, u' ');
    }

    /// `isNear`: a year that isn't is a slip, a time, or a date in another order.
    bool Enter(WrittenDate& date, char16_t part, std::u16string_view digits, bool isNear) const {
        const int number = _wtoi(std::u16string(digits).c_str());
        if (part != u'y') {
            return date.Enter(part, number, digits.size());
        }
        if (digits.size() == 2) {
            // "June 15" is a day, and so is the 20 in "20 May 19", unless the language begins with the year there, too.
            const std::u16string& order =
                evidence_.Has(&DateWord::months) && !evidence_.showsNames ? language_.orderWithName : language_.order;
            return date.Enter(part, ToLongYear(number, evidence_.lastShortYear), digits.size()) && Has(form_, u'd') &&
                   (form_.find(u'y') > form_.find(u'M') || order[0] == u'y');
        }
        // Three digits are a year only behind a day and a month.
        return date.Enter(part, number, digits.size()) && (digits.size() == 4 || Has(form_, u'd')) &&
               (!isNear || IsNearYear(number));
    }

    void Accept(State state) {
        WrittenDate& date = state.date;
        const bool isDay = date.day >= 0 && date.month >= 0;
        if (isDay) {
            const COleDateTime day(date.year >= 0 ? date.year : evidence_.year, date.month, date.day, 0, 0, 0);
            if (day.GetStatus() != COleDateTime::valid || !(state.weekdays & 1U << (day.GetDayOfWeek() - 1))) {
                return;
            }
        }
        if ((!isDay && state.weekdays != kAnyWeekday) || !FindHalfOfDay(state)) {
            return;
        }
        if (std::ranges::none_of(answers_, [&](const WrittenDate& other) { return other.IsSame(date); })) {
            answers_.push_back(date);
        }
    }

    /// "12 AM" is 0. An hour alone is none.
    static bool FindHalfOfDay(State& state) {
        int& hour = state.date.hour;
        if (hour < 0 || state.hours == kAnyHour) {
            state.date.hasHalfOfDay = hour == 0 || hour > kNoon;
            return hour < 0 ? state.hours == kAnyHour : state.date.minute >= 0;
        }
        const std::uint32_t meant =
            hour > kNoon ? 0 : state.hours & (1U << hour % kNoon | 1U << (hour % kNoon + kNoon));
        state.date.hasHalfOfDay = true;
        hour = std::countr_zero(meant);
        return std::has_single_bit(meant);
    }

    const DateLanguage& language_ = GetDateLanguage();
    const DateEvidence& evidence_;
    std::span<const DateToken> tokens_ = evidence_.tokens;
    DateAnswers& answers_;
    std::u16string_view form_;
    bool isDotInTime_ = false;
};

}  // namespace

bool WrittenDate::Enter(char16_t part, int number, std::size_t digits) {
    constexpr struct {
        char16_t part;
        int WrittenDate::*place;
        int first, last;
    } kParts[] = {{u'y', &WrittenDate::year, 100, 9999}, {u'M', &WrittenDate::month, 1, 12},
                  {u'd', &WrittenDate::day, 1, 31},      {u'H', &WrittenDate::hour, 0, 23},
                  {u'm', &WrittenDate::minute, 0, 59},   {u's', &WrittenDate::second, 0, 59}};
    for (const auto& [letter, place, first, last] : kParts) {
        if (letter == part) {
            this->*place = number;
            lastPart = part;
            lastNumber = number;
            lastDigits = static_cast<int>(digits);
            return number >= first && number <= last;
        }
    }
    return false;
}

std::optional<DateTokens> SplitDateText(std::u16string_view text, bool isBeingTyped) {
    return Splitter(ToDateText(text), isBeingTyped).Run();
}

bool DateEvidence::Has(std::uint32_t DateWord::*meaning) const {
    // The "A" of "AM" may begin a month, too, but is none.
    return std::ranges::any_of(tokens, [&](const DateToken& token) {
        return token.word.*meaning != 0 && !(token.isBegun && token.word.text.size() < DateToken::kShortestName);
    });
}

DateAnswers FitForms(const DateEvidence& evidence, const std::vector<std::u16string>& forms) {
    DateAnswers answers;
    Fitting fitting(evidence, answers);
    for (const std::u16string& date : forms) {
        fitting.Try(date);
        for (const std::u16string time : {u"Hm", u"Hms", u"H"}) {
            if (evidence.hasTime) {
                fitting.Try(date + time);
                fitting.Try(time + date);
            }
        }
    }
    return answers;
}

DateAnswers FindDate(const DateEvidence& evidence) {
    const DateLanguage& language = GetDateLanguage();
    const std::u16string& own = language.order;
    const bool hasName = evidence.Has(&DateWord::months);
    std::u16string ownDay = own;
    std::erase(ownDay, u'y');
    const std::vector<std::u16string> rows[] = {
        // "17 Jan 19" is in 2019, unless the language begins with the year there, too: then nobody knows.
        {own, language.otherOrder, evidence.Has(&DateWord::weekdays) ? language.orderWithWeekday : own,
         hasName ? u"dMy" : own, hasName ? u"dM" : ownDay, hasName ? u"Md" : ownDay},
        {u"yMd"},
        {u"dMy", u"Mdy", hasName ? u"ydM" : u"dMy"}};
    DateAnswers answers;
    for (const auto& row : rows) {
        answers = answers.empty() ? FitForms(evidence, row) : answers;
    }
    return answers;
}

std::optional<WrittenDate> ReadWrittenDate(std::u16string_view text) {
    const std::optional<DateTokens> tokens = SplitDateText(text);
    if (!tokens || tokens->all.empty()) {
        return std::nullopt;
    }
    DateEvidence evidence{.tokens = tokens->all,
                          .year = COleDateTime::GetCurrentTime().GetYear(),
                          .isDotInTime = GetLocaleText(LOCALE_STIME) == u"."};
    DateAnswers answers = FitForms(evidence, {u""});
    if (answers.empty()) {
        answers = FindDate(evidence);
        answers = answers.empty() ? FitForms(evidence, {u"dM", u"Md"}) : answers;
        // "10.12" is a day to some, and a time to others. In Denmark it may be both, as "12.07.33".
        evidence.isDotInTime = GetDateLanguage().hasDotInTime;
        std::ranges::copy(FitForms(evidence, {u""}), std::back_inserter(answers));
    }
    return answers.size() == 1 ? std::optional(answers.front()) : std::nullopt;
}
