#include "uilib/controls/pickers/dates/DateTyping.h"

#include <bit>

#include "platform/base/text/Characters.h"
#include "platform/base/text/NumberText.h"
#include "platform/base/time/DateReader.h"

namespace {

using Names = std::span<const std::vector<std::u16string>>;

constexpr int kNoon = DateFields::kNoon;

bool IsPartOfTime(char16_t part) {
    return part == u'H' || part == u'm' || part == u's' || part == u't';
}

int ToNumber(std::u16string_view digits) {
    return _wtoi(std::u16string(digits).c_str());
}

void AddTo(DateAnswers& answers, const DateAnswers& others) {
    for (const WrittenDate& other : others) {
        if (std::ranges::none_of(answers, [&](const WrittenDate& date) { return date.IsSame(other); })) {
            answers.push_back(other);
        }
    }
}

/// One letter chooses the next name that begins with it, each time that it comes; more are the beginning of one.
int FindName(Names names, int current, std::u16string_view text) {
    const auto find = [&](int first, std::u16string_view letters, bool isWhole) {
        const int count = static_cast<int>(names.size());
        for (int step = 0; step < count; ++step) {
            const int index = dates::Modulo(first + step, count);
            const auto isMeant = [&](const std::u16string& name) {
                return isWhole ? name == letters : name.starts_with(letters);
            };
            if (std::ranges::any_of(names[static_cast<std::size_t>(index)], isMeant)) {
                return index;
            }
        }
        return -1;
    };
    if (text.find_first_not_of(text[0]) != text.npos) {
        const int whole = find(current, text, true);
        return whole >= 0 ? whole : find(current, text, false);
    }
    int found = current;
    for (std::size_t times = text.size(); times > 0 && found >= 0; --times) {
        found = find(found + 1, text.substr(0, 1), false);
    }
    return found;
}

/// Gives what is typed to one part after the other. The field goes on where no further digit fits.
class PartByPart {
public:
    /// `isRepeated`: the last part may be typed once more.
    explicit PartByPart(const DateField& field, bool isRepeated = false)
        : field_(field), place_(field.chosen), isRepeated_(isRepeated) {}

    DateAnswers Read(std::span<const DateToken> tokens) {
        hasHalf_ = std::ranges::any_of(tokens, [](const DateToken& token) { return token.word.hours != 0; });
        for (std::size_t index = 0; index < tokens.size(); ++index) {
            const DateToken& token = tokens[index];
            const bool isName = token.digits.empty();
            const bool isApart = index > 0 && !token.signs.empty();
            const char16_t former = date_.lastPart;
            // Behind a sign or a name comes another part.
            place_ += index > 0 && (isApart || isName || tokens[index - 1].digits.empty());
            const bool isBeforeSign = index + 1 < tokens.size() && !tokens[index + 1].signs.empty() &&
                                      tokens[index + 1].signs.find(u':') == std::u16string::npos;
            if (!(isName ? TakeName(token, index + 1 == tokens.size())
                         : TakeDigits(token.digits, isApart || isBeforeSign))) {
                return {};
            }
            // "6/15/05" has no hour in it.
            if (isApart && former && !IsPartOfTime(former) && IsPartOfTime(date_.lastPart) &&
                token.signs.find_first_of(u" ,") == token.signs.npos) {
                return {};
            }
        }
        return {date_};
    }

private:
    char16_t Part(std::size_t place) const { return place < field_.parts.size() ? field_.parts[place] : u'\0'; }

    /// The last name may only have begun. Then the next one that begins so is chosen.
    bool TakeName(const DateToken& token, bool isLast) {
        const DateWord& word = token.word;
        if (Part(place_) == u'M' && word.months) {
            const bool isKnown = token.IsMonth();
            if (!isKnown && !(isLast && token.isBegun && field_.entry.hasMonthNames)) {
                return false;
            }
            const int month = 1 + (isKnown ? std::countr_zero(word.months)
                                           : FindName(field_.months, field_.before.month - 1, word.text));
            return date_.Enter(u'M', month);
        }
        const std::size_t half = field_.parts.find(u't');
        const bool isMorning = word.hours == kMorningHours;
        if (half == field_.parts.npos || !(isMorning || word.hours == kAfternoonHours) ||
            !(IsPartOfTime(date_.lastPart) || place_ == half) || date_.hour > kNoon) {
            return false;
        }
        place_ = half;
        date_.hour = (date_.hour >= 0 ? date_.hour : field_.before.hour) % kNoon + (isMorning ? 0 : kNoon);
        date_.hasHalfOfDay = true;
        date_.lastPart = u't';
        date_.lastDigits = 0;
        return true;
    }

    /// Between signs, they are one part.
    bool TakeDigits(std::u16string_view digits, bool isOnePart) {
        for (;; ++place_) {
            const bool isFull =
                date_.lastPart == u'y' ? date_.lastDigits == 4 && IsNearYear(date_.year) : date_.lastDigits == 2;
            place_ -= isRepeated_ && isFull && place_ == field_.parts.size();
            const std::size_t length = CountIn(Part(place_), digits);
            if ((isOnePart && length != digits.size()) || !Enter(Part(place_), digits.substr(0, length))) {
                return false;
            }
            digits.remove_prefix(length);
            if (digits.empty()) {
                return true;
            }
        }
    }

    /// How many of the digits the part takes.
    std::size_t CountIn(char16_t part, std::u16string_view digits) const {
        constexpr std::size_t kLongYear = 4;
        const std::size_t most = std::min(digits.size(), std::size_t{2});
        if (part == u'y') {
            const bool isFirst = place_ == field_.chosen;
            const bool isLong = !field_.entry.hasShortYears || digits.starts_with(u"19") || digits.starts_with(u"20") ||
                                (isFirst && place_ + 1 == field_.parts.size()) ||
                                (isFirst && digits.size() == kLongYear && (digits[0] == u'1' || digits[0] == u'2'));
            return isLong ? std::min(digits.size(), kLongYear) : most;
        }
        const int number = ToNumber(digits.substr(0, most));
        const bool is24Hours = !field_.Shows(u't');
        // On a clock of twelve hours "1430" is 14:30, and "211" is 2:11.
        const int highest = HighestNumber(PartOf(part), is24Hours || (digits.size() % 2 == 0 && !hasHalf_));
        return number <= highest ? most : 1;
    }

    bool Enter(char16_t part, std::u16string_view digits) {
        int number = ToNumber(digits);
        if (part == u'y' && !field_.entry.hasShortYears) {
            // Typed over the former year's digits.
            constexpr int kWeights[] = {10'000, 1'000, 100, 10, 1};
            number = number * kWeights[digits.size()] + field_.before.year % kWeights[digits.size()];
        } else if (part == u'y' && digits.size() <= 2) {
            number = ToLongYear(number, field_.entry.lastShortYear);
        }
        return date_.Enter(part, number, digits.size());
    }

    const DateField& field_;
    std::size_t place_;
    bool isRepeated_;
    bool hasHalf_ = false;
    WrittenDate date_;
};

// ---- the decision ----

/// Digits without any sign.
DateAnswers DecideNumber(const std::vector<DateToken>& tokens, const DateEvidence& evidence, const DateField& field) {
    const std::u16string& digits = tokens[0].digits;
    const bool isDateChosen = !IsPartOfTime(field.Chosen());
    DateAnswers parts = PartByPart(field).Read(tokens);
    if (parts.empty()) {
        parts = PartByPart(field, true).Read(tokens);
        std::erase_if(parts, [](const WrittenDate& date) { return date.year >= 0 && !IsNearYear(date.year); });
    }
    // Over a year, "20051985" is another one that was corrected, but "20050415" a date.
    const bool isYear =
        field.chosen > 0 && field.Chosen() == u'y' && IsNearYear(ToNumber(digits.substr(0, 4))) && !parts.empty();
    const DateAnswers date = field.Shows(u'd') && !isYear ? FindDate(evidence) : DateAnswers();
    if ((field.isClicked || field.chosen == 0) && !date.empty()) {
        return date;
    }
    // "1985" over a month may be that year. "1906" over a day is one in June, as none of it would go to the year.
    if (field.isClicked && isDateChosen && IsNearYear(ToNumber(digits)) && (parts.empty() || parts[0].year >= 0)) {
        AddTo(parts, {{.year = ToNumber(digits), .lastPart = u'y'}});
    }
    return !parts.empty() ? parts : date;
}

/// Several answers, or none: nobody knows what was meant.
DateAnswers Decide(const std::vector<DateToken>& tokens, const DateField& field) {
    const bool hasDate = field.Shows(u'd');
    const bool hasTime = field.Shows(u'H');
    const bool isTimeChosen = IsPartOfTime(field.Chosen());
    const DateEvidence evidence{.tokens = tokens,
                                .year = field.before.year,
                                .lastShortYear = field.entry.lastShortYear,
                                .isDotInTime = isTimeChosen || GetDateLanguage().hasDotInTime,
                                .hasTime = hasTime,
                                .showsNames = field.entry.hasMonthNames};
    if (tokens.size() == 1 && !tokens[0].digits.empty()) {
        return DecideNumber(tokens, evidence, field);
    }
    DateAnswers parts = PartByPart(field).Read(tokens);
    // "05PM" over the seconds is no hour.
    const bool isOnePart =
        !field.isClicked && tokens.size() == 2 && tokens[1].digits.empty() && tokens[1].signs.empty();
    if (isOnePart && !parts.empty()) {
        return parts;
    }
    DateAnswers answers = isTimeChosen ? FitForms(evidence, {u""}) : DateAnswers();
    // "10.01.45" is a time only in a field with seconds.
    if (hasDate && (answers.empty() || (answers[0].second >= 0 && !field.Shows(u's')))) {
        const DateAnswers date = FindDate(evidence);
        answers = date.empty() ? answers : date;
    }
    if (!answers.empty() && !isTimeChosen && !field.isClicked && field.chosen != 0) {
        AddTo(answers, parts);
    }
    if (answers.empty() && !isTimeChosen) {
        answers = FitForms(evidence, {u""});
    }
    if (answers.empty()) {
        answers = parts;
        if (hasDate) {
            AddTo(answers, FitForms(evidence, {u"dM", u"Md", u"My", u"yM"}));
        }
    }
    return answers;
}

/// Letters or blanks over a part that is no number.
std::optional<WrittenDate> ChooseByLetters(std::u16string_view text, const DateField& field) {
    const char16_t part = field.Chosen();
    const int half = field.before.hour / kNoon;
    int index = -1;
    if (part == u't' && text.find_first_not_of(u' ') == text.npos) {
        index = (half + static_cast<int>(text.size())) % 2;
    } else if (!std::ranges::all_of(text, IsDateLetter)) {
        return std::nullopt;
    } else if (part == u't') {
        index = FindName(field.halves, half, text);
    } else if (part == u'M' && field.entry.hasMonthNames) {
        index = FindName(field.months, field.before.month - 1, text);
    }
    if (index < 0) {
        return std::nullopt;
    }
    return part == u'M'
               ? WrittenDate{.month = index + 1, .lastPart = part}
               : WrittenDate{.hour = field.before.hour % kNoon + index * kNoon, .hasHalfOfDay = true, .lastPart = part};
}

DateFields Enter(const WrittenDate& date, const DateField& field) {
    DateFields fields = field.before;
    if (date.month >= 0) {
        fields.SetMonth(date.month);
    }
    if (date.day >= 0) {
        fields.day = date.day;
        fields.isDayTyped = true;
    }
    fields.year = date.year >= 0 ? date.year : fields.year;
    if (date.hour >= 0) {
        // Otherwise, an hour on a clock of twelve stays in its half of the day.
        const bool isAsWritten = date.hasHalfOfDay || !field.Shows(u't') || date.IsWholeDate() || date.hour == 0 ||
                                 date.hour > kNoon || (date.hour == kNoon && date.minute >= 0);
        const int half = fields.hour / kNoon;
        fields.hour = date.hour;
        if (!isAsWritten) {
            fields.SetHalfOfDay(half);
        }
    }
    if (date.minute >= 0) {
        fields.SetMinute(date.minute, field.Shows(u's'));
    }
    fields.second = date.second >= 0 && field.Shows(u's') ? date.second : fields.second;
    return fields;
}

TypedDate Finish(const WrittenDate& date, bool hasSignBehind, const DateField& field) {
    const std::size_t last = field.parts.size() - 1;
    const std::size_t place = std::min(field.parts.find(date.lastPart), last);  // seconds may be typed unseen
    const int twoDigits = date.lastNumber % 100;
    const bool isYear = date.lastPart == u'y';
    const bool mayBeginYear = twoDigits == 19 || twoDigits == 20 ||
                              (field.Chosen() == u'y' && twoDigits >= 10 && twoDigits < 30) ||
                              !field.entry.hasShortYears;
    const bool isFull = isYear ? date.lastDigits == 4 || (date.lastDigits == 2 && !mayBeginYear)
                               : date.lastDigits == 2 ||
                                     (date.lastDigits == 1 &&
                                      date.lastNumber * 10 > HighestNumber(PartOf(date.lastPart), !field.Shows(u't')));
    const bool isOver = isFull || hasSignBehind;
    return {Enter(date, field), std::min(place + isOver, last),
            !hasSignBehind && (isFull || date.lastDigits == 0 || date.IsWholeDate())};
}

std::optional<TypedDate> ReadOnce(std::u16string_view text, const DateField& field) {
    DateTokens tokens;
    std::optional<WrittenDate> date = ChooseByLetters(text, field);
    if (!date) {
        tokens = SplitDateText(text, true).value_or(DateTokens());
        const DateAnswers answers = tokens.all.empty() ? DateAnswers() : Decide(tokens.all, field);
        if (answers.size() != 1) {
            return std::nullopt;
        }
        date = answers[0];
    }
    return Finish(*date, !tokens.signsBehind.empty(), field);
}

}  // namespace

std::optional<TypedDate> TypedDate::Read(std::u16string_view text, const DateField& field) {
    const std::u16string plain = ToDateText(text);
    std::u16string_view rest = plain;
    while (!rest.empty()) {
        if (const std::optional<TypedDate> typed = ReadOnce(rest, field)) {
            return typed;
        }
        // A letter that chose one name after the other may be followed by a whole one.
        if (rest.size() < 2 || rest[0] != rest[1] || !IsDateLetter(rest[0])) {
            break;
        }
        rest.remove_prefix(1);
    }
    return std::nullopt;
}
