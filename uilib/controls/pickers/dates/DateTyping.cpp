#include "uilib/controls/pickers/dates/DateTyping.h"

#include "platform/base/text/Characters.h"
#include "platform/base/text/NumberText.h"
#include "platform/base/time/DateReader.h"

namespace {

/// Which reading is meant. Several answers, or none: nobody knows.
DateAnswers Decide(const DateEvidence& evidence, const DateField& field) {
    const std::vector<DateToken>& tokens = evidence.tokens;
    const char16_t chosen = field.parts[field.chosen];
    const bool isDateChosen = IsOfDate(PartOf(chosen));
    const bool mayBeAll = field.isClicked || field.chosen == 0;
    const std::u16string parts = field.parts.substr(field.chosen);
    const DateAnswers typed = FitParts(evidence, parts);
    const DateAnswers date = field.Shows(u'd') ? FindDate(evidence) : DateAnswers();

    if (tokens.size() == 1 && !tokens[0].digits.empty() && !tokens[0].part) {
        // The last part may be typed once more: over a year, "20051985" is another one, but "20050415" a date, also
        // where an hour and a minute follow.
        const DateAnswers numbers = !typed.empty() ? typed : FitParts(evidence, parts + parts.back());
        const bool isYear = IsNearYear(_wtoi(tokens[0].digits.substr(0, 4).c_str()));
        const bool isYearAgain =
            field.chosen > 0 && chosen == u'y' && isYear && !numbers.empty() && numbers[0].hour < 0;
        if (mayBeAll && !date.empty() && !isYearAgain) {
            // Without a place for seconds, the last two digits may be the minute once more: who knows?
            const bool mayBeMinute = date[0].second >= 0 && !field.Shows(u's') && !numbers.empty();
            return mayBeMinute && numbers[0].minute != date[0].minute ? DateAnswers() : FitParts(evidence, parts, date);
        }
        // "1985" over a month may be that year. "1906" over a day is one in June, as none of it would go to the year.
        if (field.isClicked && isDateChosen && isYear && (numbers.empty() || numbers[0].year >= 0)) {
            return FitForms(evidence, {u"y"}, numbers);
        }
        return !numbers.empty() ? numbers : date;
    }

    // "05PM" over the seconds is no hour.
    const bool isOnePart = tokens.size() == 2 && tokens[1].digits.empty() && tokens[1].signs.empty();
    if (isOnePart && !field.isClicked && !typed.empty()) {
        return typed;
    }
    const DateAnswers time = field.Shows(u'H') ? FindTime(evidence) : DateAnswers();
    // "10.01.45" is a time only in a field with seconds.
    const bool isTime = !time.empty() && (date.empty() || time[0].second < 0 || field.Shows(u's'));
    if (!isDateChosen && isTime) {
        return time;
    }
    if (!date.empty()) {
        // "28april3849" may go on with a time.
        const bool isYearOdd = date[0].year >= 0 && !IsNearYear(date[0].year);
        return (mayBeAll && !isYearOdd) || !isDateChosen ? date : FitParts(evidence, parts, date);
    }
    return !time.empty()       ? time
           : field.Shows(u'd') ? FitForms(evidence, {u"dM", u"Md", u"My", u"yM", u"d"}, typed)
                               : typed;
}

DateAnswers ReadOnce(const std::u16string& text, const DateField& field) {
    const DateEvidence evidence{
        .tokens = SplitDateText(text, true),
        .former = {.year = field.before.year, .month = field.before.month, .hour = field.before.hour},
        .lastShortYear = field.entry.lastShortYear,
        .hasLongYears = !field.entry.hasShortYears,
        .isDotInTime = !IsOfDate(PartOf(field.parts[field.chosen])) || GetDateLanguage().hasDotInTime,
        .hasTime = field.Shows(u'H'),
        .isShortClock = field.Shows(u't'),
        .showsNames = field.entry.hasMonthNames};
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
        fields.SetMinute(date.minute, field.Shows(u's'));
    }
    fields.second = date.second >= 0 && field.Shows(u's') ? date.second : fields.second;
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
        return !former
                   ? former
                   : Read(text.substr(1), {field.parts, field.chosen, field.isClicked, former->fields, field.entry});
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
    const std::size_t last = field.parts.size() - 1;
    const std::size_t place = std::min(field.parts.find(date.lastPart), last);  // seconds may be typed unseen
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
