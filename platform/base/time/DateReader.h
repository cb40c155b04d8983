#pragma once

#include <bit>
#include <initializer_list>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "platform/base/time/DateTime.h"
#include "platform/base/time/DateWords.h"

// How a text becomes a date:
//
// 1. `SplitDateText` takes it apart. "mar. 5 mayo, 21:30" is a word that means Tuesday or March, a 5, a word for May, a
//    21 behind ", " and a 30 behind ":". Nothing is decided yet.
// 2. Forms are held against that. One is a string of parts, y M d H m s; "dMHm" fits here, as it explains all that
//    stands there, and "Mdy" doesn't. `FindDate` and `FindTime` know which forms come first.
// 3. One answer is the date. None, or several that differ: nobody knows what was meant, and the text is refused, unless
//    the user sees the first one while he types digits.
//
// `ReadDateText` does this for a text by itself. `TypedDate` in the field for dates also has `FitParts`, since people
// type there into one part after the other.

/// A number, or a word.
struct DateToken {
    std::u16string signs{};   ///< between the one before and this
    std::u16string digits{};  ///< empty for a word
    DateWord word{};
    char16_t part = 0;     ///< that a number is, by the word beside it; any part of a time is H
    bool isBegun = false;  ///< a name that is cut short, and may stand for several

    /// All of a date that has two digits for its year, perhaps with a time: "171219", "1712190930".
    bool HasShortYear() const { return digits.size() == 6 || digits.size() == 10; }
    /// So few letters are the beginning of a name only while they are typed.
    bool IsLetterOnly() const { return isBegun && word.text.size() < kShortestName; }
    static constexpr std::size_t kShortestName = 3;
    /// 0: none, or several.
    int Month() const { return std::has_single_bit(word.months) && !IsLetterOnly() ? std::bit_width(word.months) : 0; }
};

/// What a text says; -1 for what it doesn't.
struct WrittenDate {
    int year = -1;
    int month = -1;
    int day = -1;
    int hour = -1;
    int minute = -1;
    int second = -1;
    char16_t lastPart = 0;  ///< the one that was written last
    bool hasMonthName = false;
    bool isYearCut = false;  ///< it has three digits: who types "202" hasn't finished

    bool IsWholeDate() const { return year >= 0 && month >= 0 && day >= 0; }
    bool IsSame(const WrittenDate& other) const {
        return std::tie(year, month, day, hour, minute, second) ==
               std::tie(other.year, other.month, other.day, other.hour, other.minute, other.second);
    }
};

/// 1985 rather than the 19th of August.
constexpr bool IsNearYear(int year) {
    return year >= 1900 && year < 2100;
}

/// Where a date is written.
struct DatePlace {
    std::u16string parts = u"yMdHms";  ///< that it has, in its order; t is AM or PM
    int lastShortYear = 2029;          ///< two digits stand for the hundred years up to this one
    bool hasLongYears = false;         ///< each digit that is typed takes the place of one of the former year
    bool hasMonthNames = false;        ///< where others have numbers: "19-May-20"

    bool Shows(char16_t part) const { return parts.find(part) != parts.npos; }
};

/// All that is known before a form is chosen.
struct DateEvidence {
    std::vector<DateToken> tokens{};
    DatePlace place{};
    WrittenDate former{};      ///< stays, as far as the text says nothing else
    bool isByItself = false;   ///< no field shows the order of its parts
    bool isDotInTime = false;  ///< also without a date beside it

    /// Some word has such a meaning.
    bool Mentions(std::uint32_t DateWord::*meaning) const;
};

/// Nothing, where a word or sign is none of dates. In a text that is still being typed, the last name may have only
/// begun.
std::vector<DateToken> SplitDateText(std::u16string_view text, bool isBeingTyped = false);

/// Several: nobody knows which was meant.
using DateAnswers = std::vector<WrittenDate>;
DateAnswers Either(DateAnswers one, const DateAnswers& other);

/// What a text says in these forms. Those of dates may have a time, too.
DateAnswers FitForms(const DateEvidence& evidence, std::initializer_list<std::u16string_view> forms);
/// In the likeliest forms of dates of which one fits. "17.12." is one in the user's own order.
DateAnswers FindDate(const DateEvidence& evidence);
/// A time alone.
DateAnswers FindTime(const DateEvidence& evidence);
/// What is typed into one part after the other; t is AM or PM. Later ones may be left out.
DateAnswers FitParts(const DateEvidence& evidence, std::u16string_view parts);

/// A text that is a date, a time or both by itself; else invalid. What may be either is what stood there before.
COleDateTime ReadDateText(std::u16string_view text, const COleDateTime& former = {});
