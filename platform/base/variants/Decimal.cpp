/*
 * Turns texts, reals, currency and DECIMAL values into one exact form and back: a sign, the digits
 * in a 128-bit integer, and a scale that says how many of them stand behind the decimal sign. The
 * constructors, Parse and FromReal fill that form and the To methods read it; conversions to a
 * fixed number of places go through Rescaled, which does the rounding. Digits are held to 96 bits,
 * and the spare upper bits let them be multiplied by ten before they are checked against that
 * limit.
 */
#include "platform/base/variants/Decimal.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <string>

namespace {

constexpr int kMostScale = 28;
constexpr int kCurrencyScale = 4;
constexpr unsigned __int128 kMostDigits = (static_cast<unsigned __int128>(1) << 96) - 1;

}  // namespace

ExactNumber::ExactNumber(const DECIMAL& value)
    : negative_(value.negative != 0),
      digits_(static_cast<Digits>(value.Hi32) << 64 | value.Lo64),
      scale_(std::min<int>(value.scale, kMostScale)) {}

// Negated as an unsigned number, since the lowest LONGLONG has no positive counterpart: -2^63
// gives the digits 2^63.
ExactNumber::ExactNumber(CY value)
    : negative_(value.int64 < 0),
      digits_(value.int64 < 0 ? ULONGLONG{0} - static_cast<ULONGLONG>(value.int64)
                              : static_cast<ULONGLONG>(value.int64)),
      scale_(kCurrencyScale) {}

std::optional<ExactNumber> ExactNumber::Parse(std::u16string_view text, const CString& decimalSign,
                                              const CString& thousandsSign) {
    // Takes the sign off the front of the text if it is there. An empty sign must not match, or
    // the loop below would go round without using up any text.
    const auto skip = [&](std::u16string_view sign) {
        const bool starts = !sign.empty() && text.starts_with(sign);
        text.remove_prefix(starts ? sign.size() : 0);
        return starts;
    };
    ExactNumber number;
    number.negative_ = skip(u"-");
    if (!number.negative_) {
        skip(u"+");
    }
    bool hasDigits = false;
    bool isFraction = false;
    bool isFull = false;
    while (!text.empty()) {
        if (!isFraction && skip(decimalSign.View())) {
            isFraction = true;
        } else if (!isFraction && hasDigits && skip(thousandsSign.View())) {
            // The size of the groups is not checked: with "," for thousands, "1,2,3" reads as 123.
            continue;
        } else if (text[0] >= u'0' && text[0] <= u'9') {
            const Digits longer = number.digits_ * 10 + (text[0] - u'0');
            hasDigits = true;
            text.remove_prefix(1);
            // Stays set once it is set, so that no later digit can slip in behind a dropped one.
            // Further digits of the fraction are passed over without rounding, but one more digit
            // of the whole part gives none.
            isFull |= longer > kMostDigits || number.scale_ == kMostScale;
            if (!isFull) {
                number.digits_ = longer;
                number.scale_ += isFraction;
            } else if (!isFraction) {
                return std::nullopt;
            }
        } else {
            return std::nullopt;
        }
    }
    return hasDigits ? std::optional(number) : std::nullopt;
}

std::optional<ExactNumber> ExactNumber::FromReal(double value) {
    constexpr int kSignificant = 15;
    // Negated so that NaN, which fails the comparison, is turned away along with infinities and
    // values too large for 96 bits.
    if (!(std::abs(value) < static_cast<double>(kMostDigits))) {
        return std::nullopt;
    }
    char text[32];
    // "1.23456789012345e+02": the digits make a whole number, which the exponent then places.
    *std::to_chars(text, std::end(text) - 1, std::abs(value), std::chars_format::scientific, kSignificant - 1).ptr =
        '\0';
    // The sign of the exponent is at index 17, after one digit, the point, 14 digits and the "e".
    const int exponent = std::atoi(text + kSignificant + 2);
    ExactNumber number(value < 0, 0);
    for (int i = 0; i <= kSignificant; ++i) {
        if (text[i] >= '0' && text[i] <= '9') {
            number.digits_ = number.digits_ * 10 + static_cast<unsigned>(text[i] - '0');
        }
    }
    // 123.456789012345 has the exponent 2, so its 15 digits get the scale 14 - 2 = 12. For 1e20
    // the scale is -6, and Rescaled appends six zeros to reach 0.
    number.scale_ = kSignificant - 1 - exponent;
    return number.Rescaled(std::clamp(number.scale_, 0, kMostScale));
}

std::optional<DECIMAL> ExactNumber::ToDecimal() const {
    if (digits_ > kMostDigits) {
        return std::nullopt;
    }
    return DECIMAL{static_cast<BYTE>(scale_), negative_, static_cast<ULONG>(digits_ >> 64),
                   static_cast<ULONGLONG>(digits_)};
}

std::optional<CY> ExactNumber::ToCurrency() const {
    // 12.34567 becomes the digits 123457 at scale 4. A number too large for four places keeps a
    // smaller scale and gives none.
    const ExactNumber scaled = Rescaled(kCurrencyScale);
    const std::optional<LONGLONG> value =
        scaled.scale_ == kCurrencyScale ? ExactNumber(negative_, scaled.digits_, 0, nullptr).ToInteger() : std::nullopt;
    return value ? std::optional(CY{*value}) : std::nullopt;
}

std::optional<LONGLONG> ExactNumber::ToInteger() const {
    constexpr auto kMost = static_cast<Digits>(std::numeric_limits<LONGLONG>::max());
    const Digits whole = Rescaled(0).digits_;
    // Negative numbers reach one further, down to -2^63.
    if (whole > kMost + negative_) {
        return std::nullopt;
    }
    const auto bits = static_cast<ULONGLONG>(whole);
    return static_cast<LONGLONG>(negative_ ? ULONGLONG{0} - bits : bits);
}

std::optional<ULONGLONG> ExactNumber::ToUnsigned() const {
    const Digits whole = Rescaled(0).digits_;
    // -0.4 rounds to zero first and is therefore accepted.
    if (whole > std::numeric_limits<ULONGLONG>::max() || (negative_ && whole > 0)) {
        return std::nullopt;
    }
    return static_cast<ULONGLONG>(whole);
}

double ExactNumber::ToReal() const {
    const auto value = static_cast<long double>(digits_) / std::pow(10.0L, scale_);
    return static_cast<double>(negative_ ? -value : value);
}

CString ExactNumber::ToText(const CString& decimalSign) const {
    std::u16string text;
    bool isEnd = true;  // of the fraction, where zeros are left out
    Digits rest = digits_;
    // Runs from the last digit to the first, and on to the place before the decimal sign even when
    // no digits are left: 5 at scale 2 becomes "0.05".
    for (int place = 0; rest > 0 || place <= scale_; ++place, rest /= 10) {
        if (place == scale_) {
            // A fraction of zeros has left no text, so 2.00 is written as "2".
            if (!text.empty()) {
                text.insert(0, decimalSign.View());
            }
            isEnd = false;
        }
        const auto digit = static_cast<WCHAR>(u'0' + static_cast<unsigned>(rest % 10));
        isEnd = isEnd && digit == u'0';
        if (!isEnd) {
            text.insert(text.begin(), digit);
        }
    }
    return CString(negative_ && digits_ > 0 ? u'-' + text : text);
}

ExactNumber ExactNumber::Rescaled(int scale) const {
    ExactNumber result = *this;
    // Stops before the digits outgrow 96 bits, so the result can have fewer places than asked for.
    for (; result.scale_ < scale && result.digits_ <= kMostDigits / 10; ++result.scale_) {
        result.digits_ *= 10;
    }
    if (result.scale_ <= scale) {
        return result;
    }
    Digits divisor = 1;
    // FromReal can pass scales far above 28. The divisor ends at 10^29 at most, which leaves room
    // to double the remainder below.
    for (; result.scale_ > scale && divisor <= kMostDigits; --result.scale_) {
        divisor *= 10;
    }
    if (result.scale_ > scale) {  // smaller than anything that is left
        return {negative_, 0, scale, nullptr};
    }
    const Digits remainder = result.digits_ % divisor;
    result.digits_ /= divisor;
    const bool isOdd = result.digits_ % 2 != 0;
    // 2.5 is 25 at scale 1: the remainder 5 is half of 10 and the quotient 2 is even, so it stays
    // 2, while 3.5 goes up to 4.
    if (remainder * 2 > divisor || (remainder * 2 == divisor && isOdd)) {
        ++result.digits_;
    }
    return result;
}
