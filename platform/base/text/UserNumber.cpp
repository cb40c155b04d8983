#include "platform/base/text/UserNumber.h"

#include <algorithm>

#include "platform/base/text/Characters.h"
#include "platform/base/time/Locale.h"

namespace {

bool IsBlank(WCHAR character) {
    constexpr WCHAR kNarrowBlank = u'\u202F';
    return character == kNarrowBlank || (!IsCharDigit(character) && IsCharSpace(character));
}

bool IsApostrophe(WCHAR character) {
    return character == u'\'' || character == u'\u2019';
}

/// How many characters at the start are the user's sign between thousands. Keyboards have simpler ones than print.
std::size_t MatchThousandsSign(std::u16string_view text) {
    const std::u16string_view sign = GetUserLocale().thousandsSign.View();
    if (sign.empty() || text.empty() || IsCharDigit(text[0])) {
        return 0;
    }
    const bool isSimilar = sign.size() == 1 &&
                           ((IsApostrophe(sign[0]) && IsApostrophe(text[0])) || (IsBlank(sign[0]) && IsBlank(text[0])));
    return text.starts_with(sign) ? sign.size() : isSimilar;
}

/// The same for the decimal sign. Number blocks and habits bring point and comma, where these mean nothing else.
std::size_t MatchDecimalSign(std::u16string_view text) {
    const std::u16string_view sign = GetUserLocale().decimalSign.View();
    if (!sign.empty() && text.starts_with(sign)) {
        return sign.size();
    }
    const bool isOther = !text.empty() && (text[0] == u'.' || text[0] == u',');
    return isOther && MatchThousandsSign(text) == 0;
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

std::optional<std::string> PlainNumber(std::u16string_view text) {
    constexpr int kThousand = 3;
    while (!text.empty() && IsBlank(text.front())) {
        text.remove_prefix(1);
    }
    while (!text.empty() && IsBlank(text.back())) {
        text.remove_suffix(1);
    }
    std::string plain;
    const auto takeOne = [&] {
        const WCHAR character = text[0];
        plain += static_cast<char>(character);
        text.remove_prefix(1);
        return std::u16string_view(u"0123456789+-eE").find(character) != std::u16string_view::npos;
    };
    if (text.starts_with(u'+') && !text.starts_with(u"+-")) {
        text.remove_prefix(1);
    }
    int digits = 0;  // since the last sign between thousands
    bool isGrouped = false;
    // No sign begins with a digit.
    while (!text.empty() && (IsCharDigit(text[0]) || MatchDecimalSign(text) == 0)) {
        if (const std::size_t sign = MatchThousandsSign(text)) {
            // Some languages write the higher groups with two digits.
            if (digits < (isGrouped ? 2 : 1) || digits > kThousand) {
                return std::nullopt;
            }
            isGrouped = true;
            digits = 0;
            text.remove_prefix(sign);
            continue;
        }
        digits += IsCharDigit(text[0]);
        if (!takeOne()) {
            return std::nullopt;
        }
    }
    if (isGrouped && digits != kThousand) {
        return std::nullopt;
    }
    if (!text.empty()) {
        text.remove_prefix(MatchDecimalSign(text));
        plain += '.';
    }
    while (!text.empty()) {
        if (!takeOne()) {
            return std::nullopt;
        }
    }
    return plain;
}

bool BeginsUserNumber(std::u16string_view text) {
    text.remove_prefix(text.starts_with(u'-'));
    bool isWhole = true;
    for (bool hasDigits = false; !text.empty();) {
        const std::size_t thousands = isWhole && hasDigits ? MatchThousandsSign(text) : 0;
        const std::size_t decimal = isWhole ? MatchDecimalSign(text) : 0;
        if (!IsCharDigit(text[0]) && thousands == 0 && decimal == 0) {
            return false;
        }
        hasDigits = hasDigits || IsCharDigit(text[0]);
        isWhole = isWhole && decimal == 0;
        text.remove_prefix(std::max({thousands, decimal, std::size_t{1}}));
    }
    return true;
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
