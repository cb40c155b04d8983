#include "uilib/controls/pickers/dates/DateTyping.h"

#include <array>

#include "platform/base/text/Characters.h"
#include "platform/base/text/NumberText.h"
#include "platform/base/time/Picture.h"

namespace {

/// Which reading is meant. Several answers, or none: nobody knows.
DateAnswers Decide(const DateEvidence& evidence, const DateField& field) {
    const std::u16string parts = field.place.parts.substr(field.chosen);
    const bool isDateChosen = kDateLetters.find(parts[0]) != kDateLetters.npos;
    const bool isPartMeant = !field.isClicked && field.chosen > 0;
    const DateToken& first = evidence.tokens[0];
    const bool isNumber = evidence.tokens.size() == 1 && !first.digits.empty() && !first.part;
    DateAnswers typed = FitParts(evidence, parts);
    // The last part may be typed once more.
    typed = typed.empty() ? FitParts(evidence, parts + parts.back()) : typed;
    // "22.07.2008" over the hour is no time, but "7 PM" over the seconds is what it says there.
    const bool hasSeveral =
        std::ranges::count_if(evidence.tokens, [](const DateToken& token) { return !token.digits.empty(); }) > 1;
    if (isPartMeant && !typed.empty() && (isNumber || (!isDateChosen && !hasSeveral))) {
        return typed;
    }
    const DateAnswers date = field.place.Shows(u'd') ? FindDate(evidence) : DateAnswers();
    if (isNumber) {
        // "200105" is 2001-05 or 2020-01-05. Over a year, "20051985" is a date, or 1985 after a slip.
        const bool mayBeYear =
            field.chosen > 0 && parts[0] == u'y' && IsNearYear(_wtoi(first.digits.substr(0, 4).c_str()));
        const bool isTyped = date.empty() || (first.HasShortYear() && field.chosen > 0);
        return isTyped ? typed : first.HasShortYear() || mayBeYear ? Either(typed, date) : date;
    }
    const DateAnswers time = field.place.Shows(u'H') ? FindTime(evidence) : DateAnswers();
    for (const DateAnswers& answers : isDateChosen ? std::array{date, time} : std::array{time, date}) {
        if (!answers.empty()) {
            return isPartMeant ? Either(typed, answers) : answers;
        }
    }
    return field.place.Shows(u'd') ? Either(typed, FitForms(evidence, {u"dM", u"Md", u"My", u"yM", u"d"})) : typed;
}

DateAnswers ReadOnce(const std::u16string& text, const DateField& field) {
    const DateEvidence evidence{
        .tokens = SplitDateText(text, true),
        .place = field.place,
        .former = field.before,
        .isDotInTime =
            kTimeLetters.find(field.place.parts[field.chosen]) != kTimeLetters.npos || GetDateLanguage().hasDotInTime};
    return evidence.tokens.empty() ? DateAnswers() : Decide(evidence, field);
}

DateFields Enter(const WrittenDate& date, const DateField& field) {
    DateFields fields = field.before;
    if (date.month >= 0) {
        fields.SetMonth(date.month);
    }
    fields.day = date.day >= 0 ? date.day : fields.day;
    fields.isDayTyped |= date.day >= 0;
    fields.year = date.year >= 0 ? date.year : fields.year;
    fields.hour = date.hour >= 0 ? date.hour : fields.hour;
    if (date.minute >= 0) {
        fields.SetMinute(date.minute, field.place.Shows(u's'));
    }
    fields.second = date.second >= 0 && field.place.Shows(u's') ? date.second : fields.second;
    return fields;
}

}  // namespace

std::optional<TypedDate> TypedDate::Read(const std::u16string& text, const DateField& field) {
    const DateAnswers answers = ReadOnce(text, field);
    const bool isDoubtful = answers.size() > 1 && std::ranges::all_of(ToDateText(text), IsCharDigit);
    if (answers.size() != 1 && !isDoubtful) {
        // The same letter once more chooses the next name.
        const bool isAgain = text.size() > 1 && text[0] == text[1] && !IsCharDigit(text[0]);
        const std::optional<TypedDate> former = isAgain ? Read(text.substr(0, 1), field) : std::nullopt;
        return !former ? former : Read(text.substr(1), {field.place, field.chosen, field.isClicked, former->fields});
    }
    // The field goes on where the next digit does.
    const WrittenDate& date = answers[0];
    DateAnswers more;
    for (const char16_t digit : std::u16string_view(u"1234567890")) {
        more = more.empty() ? ReadOnce(text + digit, field) : more;
    }
    const WrittenDate* const longer = more.empty() ? nullptr : &more[0];
    const bool isFull = !longer || longer->lastPart != date.lastPart;
    const char16_t sign = ToDateText(text).back();
    const bool hasSignBehind = !IsCharDigit(sign) && !IsDateLetter(sign);
    const std::size_t last = field.place.parts.size() - 1;
    const std::size_t place = std::min(field.place.parts.find(date.lastPart), last);  // seconds may be typed unseen
    TypedDate typed{
        Enter(date, field), std::min(place + (hasSignBehind || (isFull && IsCharDigit(sign))), last), {}, isDoubtful};
    // Whoever pauses goes on with a number as long as any digit fits. But two are a year, unless they may begin one of
    // our time.
    const bool isShortYear = date.lastPart == u'y' && !isFull && longer->year < 1000 && !IsNearYear(longer->year * 10);
    const bool isOver = date.lastPart == u'y' ? isFull || isShortYear : !longer;
    if (!hasSignBehind && (!IsCharDigit(sign) || isOver)) {
        typed.partAfterPause = std::min(typed.nextPart + isShortYear, last);
    }
    return typed;
}
