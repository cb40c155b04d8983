#pragma once

#include <optional>

#include "platform/base/text/String.h"

/// Money: ten-thousandths.
struct CY {
    LONGLONG int64;
};

/// A number of up to 28 decimal digits: 96 bits, divided by a power of ten.
struct DECIMAL {
    BYTE scale;  ///< 0 to 28
    BOOL negative;
    ULONG Hi32;
    ULONGLONG Lo64;
};

/// A decimal number with room for every exact type, and the way between them. Rounding is to nearest, halves to even.
class ExactNumber {
public:
    ExactNumber() = default;
    ExactNumber(bool isNegative, ULONGLONG digits, int scale = 0)
        : negative_(isNegative), digits_(digits), scale_(scale) {}
    explicit ExactNumber(const DECIMAL& value);
    explicit ExactNumber(CY value);

    /// Digits with an optional sign, the given decimal sign and thousands signs; none for any other text, and for more
    /// digits before the decimal sign than fit.
    static std::optional<ExactNumber> Parse(std::u16string_view text, const CString& decimalSign,
                                            const CString& thousandsSign);
    /// To 15 significant digits, which is what a real number holds.
    static std::optional<ExactNumber> FromReal(double value);

    // None where it does not fit.
    std::optional<DECIMAL> ToDecimal() const;
    std::optional<CY> ToCurrency() const;
    std::optional<LONGLONG> ToInteger() const;
    std::optional<ULONGLONG> ToUnsigned() const;
    double ToReal() const;
    /// Without zeros at the end of the fraction.
    CString ToText(const CString& decimalSign) const;

private:
    using Digits = unsigned __int128;

    ExactNumber(bool isNegative, Digits digits, int scale, std::nullptr_t)
        : negative_(isNegative), digits_(digits), scale_(scale) {}
    /// The same number with fewer places behind the decimal sign, or with more as long as they fit.
    ExactNumber Rescaled(int scale) const;

    bool negative_ = false;
    Digits digits_ = 0;
    int scale_ = 0;
};
