#include "platform/base/text/UserNumber.h"

#include <algorithm>
#include <climits>

#include "platform/base/text/Characters.h"
#include "platform/base/text/Digits.h"
#include "platform/base/time/Locale.h"

namespace {

constexpr std::size_t kThousand = 3;  // digits

bool IsBlank(WCHAR character) {
    constexpr WCHAR kNarrowBlank = u'\u202F';
    return character == kNarrowBlank || (!IsCharDigit(character) && IsCharSpace(character));
}

/// Between thousands. A tab or the end of a line parts one number from the next.
bool IsBlankInLine(WCHAR character) {
    return character >= u' ' && IsBlank(character);
}

bool IsApostrophe(WCHAR character) {
    return character == u'\'' || character == u'\u2019';
}

/// With the digits and signs of a plain keyboard, and without what only tells in which direction to read.
std::u16string OnPlainKeys(std::u16string_view text) {
    constexpr std::u16string_view kMarks = u"\u200E\u200F\u061C";
    constexpr std::u16string_view kMinuses = u"\u2212\u2010\u2011\u2012\u2013\uFE63";  // mails have dashes for it
    constexpr WCHAR kReversedComma = u'\u2E41';
    constexpr WCHAR kFirstWide = u'\uFF01';
    constexpr WCHAR kLastWide = u'\uFF5E';
    std::u16string plain;
    for (const WCHAR sign : WithPlainDigits(text)) {
        if (sign >= kFirstWide && sign <= kLastWide) {
            plain += static_cast<WCHAR>(sign - kFirstWide + u'!');
        } else if (kMarks.find(sign) == std::u16string_view::npos) {
            plain += kMinuses.find(sign) != kMinuses.npos ? u'-' : sign == kReversedComma ? u',' : sign;
        }
    }
    return plain;
}

/// How many characters at the start are the user's sign between thousands. Keyboards have simpler ones than print.
std::size_t MatchThousandsSign(std::u16string_view text) {
    constexpr WCHAR kArabic = u'\u066C';  // it has no other meaning
    const std::u16string_view sign = GetUserLocale().thousandsSign.View();
    if (text.empty() || IsCharDigit(text[0])) {
        return 0;
    }
    const bool isSimilar = sign.size() == 1 && ((IsApostrophe(sign[0]) && IsApostrophe(text[0])) ||
                                                (IsBlankInLine(sign[0]) && IsBlankInLine(text[0])));
    return !sign.empty() && text.starts_with(sign) ? sign.size() : isSimilar || text[0] == kArabic;
}

std::size_t MatchOwnDecimalSign(std::u16string_view text) {
    constexpr WCHAR kArabic = u'\u066B';
    const std::u16string_view sign = GetUserLocale().decimalSign.View();
    return !sign.empty() && text.starts_with(sign) ? sign.size() : text.starts_with(kArabic);
}

/// Number blocks and habits bring point and comma, where these mean nothing else.
std::size_t MatchDecimalSign(std::u16string_view text) {
    const std::size_t own = MatchOwnDecimalSign(text);
    const bool isOther = !text.empty() && (text[0] == u'.' || text[0] == u',') && MatchThousandsSign(text) == 0;
    return own > 0 ? own : isOther;
}

std::string TakeDigits(std::u16string_view& text) {
    std::string digits;
    for (; !text.empty() && IsCharDigit(text[0]); text.remove_prefix(1)) {
        digits += static_cast<char>(text[0]);
    }
    return digits;
}

/// What stands before the decimal sign. None where a sign between thousands stands as nobody writes it.
struct Whole {
    std::string digits;
    bool isGrouped = false;
};
std::optional<Whole> TakeWhole(std::u16string_view& text) {
    Whole whole{TakeDigits(text)};
    std::size_t last = whole.digits.size();
    while (const std::size_t sign = last > 0 ? MatchThousandsSign(text) : 0) {
        // Some languages write the higher groups with two digits.
        if (last > kThousand || (whole.isGrouped ? last == 1 : whole.digits[0] == '0')) {
            return std::nullopt;
        }
        text.remove_prefix(sign);
        const std::string group = TakeDigits(text);
        whole = {whole.digits + group, true};
        last = group.size();
    }
    return whole.isGrouped && last != kThousand ? std::nullopt : std::optional(whole);
}

/// With the decimal point before it. None where it may as well be thousands, as others write them: "1.234" by somebody
/// who writes "1,5".
std::optional<std::string> TakeFraction(std::u16string_view& text, const Whole& whole) {
    const std::size_t sign = MatchDecimalSign(text);
    if (sign == 0) {
        return std::string();
    }
    const bool isOwn = MatchOwnDecimalSign(text) > 0;
    text.remove_prefix(sign);
    const std::string digits = TakeDigits(text);
    const std::string& before = whole.digits;
    const bool mayBeThousands = !isOwn && !whole.isGrouped && digits.size() == kThousand && !before.empty() &&
                                before.size() <= kThousand && before[0] != '0';
    return mayBeThousands ? std::nullopt : std::optional('.' + digits);
}

std::string TakeExponent(std::u16string_view& text) {
    if (!text.starts_with(u'e') && !text.starts_with(u'E')) {
        return {};
    }
    text.remove_prefix(1);
    const bool isNegative = text.starts_with(u'-');
    text.remove_prefix(isNegative || text.starts_with(u'+'));
    return (isNegative ? "e-" : "e") + TakeDigits(text);
}

template <class Number>
CString Write(Number number) {
    // Beyond these it is the exponent that people can read.
    constexpr Number kLargest = 1e21;
    constexpr Number kSmallest = 1e-7;
    const Number size = std::abs(number);
    const bool isPlain = size == 0 || (size < kLargest && size >= kSmallest);
    char digits[64];
    char* const end = isPlain ? std::to_chars(digits, std::end(digits) - 1, number, std::chars_format::fixed).ptr
                              : std::to_chars(digits, std::end(digits) - 1, number).ptr;
    *end = '\0';
    CString text(digits);
    UseDecimalSign(text);
    return text;
}

}  // namespace

std::optional<std::string> PlainNumber(std::u16string_view written) {
    const std::u16string typed = OnPlainKeys(written);
    std::u16string_view text = typed;
    while (!text.empty() && IsBlank(text.front())) {
        text.remove_prefix(1);
    }
    while (!text.empty() && IsBlank(text.back())) {
        text.remove_suffix(1);
    }
    const bool isNegative = text.starts_with(u'-');
    text.remove_prefix(isNegative || text.starts_with(u'+'));
    const std::optional<Whole> whole = TakeWhole(text);
    const std::optional<std::string> fraction = whole ? TakeFraction(text, *whole) : std::nullopt;
    const bool hasDigits = fraction && whole->digits.size() + fraction->size() > (fraction->empty() ? 0 : 1);
    if (!hasDigits) {
        return std::nullopt;
    }
    const std::string exponent = TakeExponent(text);
    return text.empty() ? std::optional((isNegative ? "-" : "") + whole->digits + *fraction + exponent) : std::nullopt;
}

bool BeginsUserNumber(std::u16string_view written) {
    const std::u16string typed = OnPlainKeys(written);
    std::u16string_view text = typed;
    text.remove_prefix(text.starts_with(u'-'));
    const bool hasWhole = !TakeDigits(text).empty();
    while (const std::size_t sign = hasWhole ? MatchThousandsSign(text) : 0) {
        text.remove_prefix(sign);
        TakeDigits(text);
    }
    text.remove_prefix(MatchDecimalSign(text));
    TakeDigits(text);
    return text.empty();
}

std::optional<LONGLONG> NumberToCountFrom(std::u16string_view text, LONGLONG position) {
    const std::u16string typed = OnPlainKeys(text);
    const auto isDigit = [&typed](std::size_t place) { return place < typed.size() && IsCharDigit(typed[place]); };
    // A sign with a digit behind it belongs to the number: "1 234" isn't 1 and something else.
    auto end = static_cast<std::size_t>(std::ranges::find_if_not(typed, IsBlank) - typed.begin());
    while (isDigit(end) || isDigit(end + 1)) {
        ++end;
    }
    const std::optional<double> number = ReadUserNumber<double>(std::u16string_view(typed).substr(0, end));
    if (number && std::abs(*number) < static_cast<double>(LLONG_MAX)) {
        return static_cast<LONGLONG>(*number);
    }
    return std::ranges::any_of(typed, IsCharDigit) ? std::nullopt : std::optional(position);
}

CString WriteUserNumber(double number) {
    return Write(number);
}

CString WriteUserNumber(float number) {
    return Write(number);
}

void UseDecimalSign(CString& text) {
    const CString& sign = GetUserLocale().decimalSign;
    if (sign == u".") {
        return;
    }
    for (int at = text.Find(u'.', 1); at > 0; at = text.Find(u'.', at + 1)) {
        if (IsCharDigit(text[at - 1]) && at + 1 < text.GetLength() && IsCharDigit(text[at + 1])) {
            text = text.Left(at) + sign + text.Mid(at + 1);
            return;
        }
    }
}
