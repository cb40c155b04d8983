#pragma once

#include <bit>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "platform/base/time/DateWords.h"

// A text as somebody writes a date or time. First it is taken apart, without deciding anything; then forms are held
// against it. A form is a string of parts: y, M, d, H, m, s. It fits only if it explains all that stands there.

/// A number, or a word.
struct DateToken {
    std::u16string signs{};   ///< between the one before and this
    std::u16string digits{};  ///< empty for a word
    DateWord word{};
    bool isBegun = false;  ///< a name that is cut short, and may stand for several

    /// A certain one. Fewer than three letters are the beginning of a name only while they are typed.
    bool IsMonth() const { return std::has_single_bit(word.months) && !(isBegun && word.text.size() < kShortestName); }

    static constexpr std::size_t kShortestName = 3;
};

struct DateTokens {
    std::vector<DateToken> all{};
    std::u16string signsBehind{};
};

/// Nothing, where a word or sign is none of dates. In a text that is still being typed, the last name may have only
/// begun.
std::optional<DateTokens> SplitDateText(std::u16string_view text, bool isBeingTyped = false);

/// What a text says; -1 for what it doesn't.
struct WrittenDate {
    int year = -1;
    int month = -1;
    int day = -1;
    int hour = -1;
    int minute = -1;
    int second = -1;
    bool hasHalfOfDay = false;  ///< no other hour can be meant on a clock of twelve
    // What was written last: its number, and of how many digits. A name has none.
    char16_t lastPart = 0;
    int lastNumber = 0;
    int lastDigits = 0;

    /// False for what no such part can be.
    bool Enter(char16_t part, int number, std::size_t digits = 0);
    bool IsWholeDate() const { return year >= 0 && month >= 0 && day >= 0; }
    bool IsSame(const WrittenDate& other) const {
        return std::tie(year, month, day, hour, minute, second) ==
               std::tie(other.year, other.month, other.day, other.hour, other.minute, other.second);
    }
};

/// The year with these last two digits in the hundred years up to `last`.
constexpr int ToLongYear(int lastDigits, int last) {
    return last - (last - lastDigits) % 100;
}

/// 1985 rather than the 19th of August.
constexpr bool IsNearYear(int year) {
    return year >= 1900 && year < 2100;
}

/// All that is known before a form is chosen.
struct DateEvidence {
    std::span<const DateToken> tokens;
    int year = 0;              ///< of a day that has none
    int lastShortYear = 2029;  ///< two digits stand for the hundred years up to this one
    bool isDotInTime = false;  ///< also without a date beside it
    bool hasTime = true;       ///< there is a place for one
    bool showsNames = false;   ///< of months, where others have numbers: "19-May-20"

    /// Some word.
    bool Has(std::uint32_t DateWord::*meaning) const;
};

/// Several: nobody knows which was meant.
using DateAnswers = std::vector<WrittenDate>;

/// What a text says in these forms, each with or without a time; "" is a time alone. Nothing: none of them fits.
DateAnswers FitForms(const DateEvidence& evidence, const std::vector<std::u16string>& forms);
/// In the likeliest forms of dates of which one fits. "17.12." is one in the user's own order.
DateAnswers FindDate(const DateEvidence& evidence);

/// A text that is a date, a time or both by itself.
std::optional<WrittenDate> ReadWrittenDate(std::u16string_view text);
