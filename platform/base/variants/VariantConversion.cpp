/*
 * Converts a VARIANT from one kind to another by way of a Number, which is either exact or a
 * double. VariantChangeType copies values that already have the kind, lets ConvertWord try texts,
 * and sends the rest through NumberOf and then ConvertNumber, which picks the field to store by
 * the kind set in the result. The result is built apart from the target, which is touched only
 * after the conversion has succeeded. Store functions may therefore leave a half-filled result
 * behind when they fail.
 */
#include <charconv>
#include <cmath>
#include <limits>
#include <variant>

#include "platform/base/text/Characters.h"
#include "platform/base/text/UserNumber.h"
#include "platform/base/variants/Variant.h"

namespace {

/// What every number passes through on its way from one kind to another: nothing exact is lost to a real one.
using Number = std::variant<ExactNumber, double>;

// Negating the unsigned bits also works for the lowest LONGLONG, which has no positive
// counterpart: -5 gives the sign and the digits 5.
ExactNumber FromSigned(LONGLONG value) {
    const auto bits = static_cast<ULONGLONG>(value);
    return {value < 0, value < 0 ? ULONGLONG{0} - bits : bits};
}

// Tries the exact reading first, so that a text with many digits is not cut to the precision of a
// double. "1e3" fails there at the "e" and is then read as the real number 1000.
std::optional<Number> NumberFromText(const CString& text) {
    const std::optional<std::string> plain = PlainNumber(text.View());
    if (const auto exact = plain ? ExactNumber::Parse(CString(plain->c_str()).View(), u".", u"") : std::nullopt) {
        return *exact;
    }
    // With an exponent, or too long to be exact.
    const std::string_view digits = plain ? *plain : std::string_view();
    double real = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), real);
    // The whole text must be used up, so a number with something behind it gives none. So does a
    // missing plain form, which leaves nothing to read.
    return error == std::errc() && end == digits.data() + digits.size() ? std::optional<Number>(real) : std::nullopt;
}

// An empty value counts as 0 and VARIANT_TRUE as -1. Kinds without a number, such as VT_NULL,
// VT_ERROR and VT_DISPATCH, give none, which the caller reports as a type mismatch.
std::optional<Number> NumberOf(const VARIANT& value) {
    switch (value.vt) {
        case VT_EMPTY:
            return ExactNumber();
        case VT_I1:
            return FromSigned(value.cVal);
        case VT_UI1:
            return ExactNumber(false, value.bVal);
        case VT_I2:
            return FromSigned(value.iVal);
        case VT_BOOL:
            return FromSigned(value.boolVal);
        case VT_UI2:
            return ExactNumber(false, value.uiVal);
        case VT_I4:
        case VT_INT:
            return FromSigned(value.lVal);
        case VT_UI4:
        case VT_UINT:
            return ExactNumber(false, value.ulVal);
        case VT_I8:
            return FromSigned(value.llVal);
        case VT_UI8:
            return ExactNumber(false, value.ullVal);
        case VT_CY:
            return ExactNumber(value.cyVal);
        case VT_DECIMAL:
            return ExactNumber(value.GetDecimal());
        case VT_R4:
            return double{value.fltVal};
        case VT_R8:
            return value.dblVal;
        case VT_DATE:
            return value.date;
        case VT_BSTR:
            return NumberFromText(CString(value.bstrVal));
        default:
            return std::nullopt;
    }
}

double ToReal(const Number& number) {
    const auto* exact = std::get_if<ExactNumber>(&number);
    return exact ? exact->ToReal() : std::get<double>(number);
}

// None for a real number that is NaN, infinite or beyond 96 bits; the callers turn that into
// DISP_E_OVERFLOW.
std::optional<ExactNumber> ToExact(const Number& number) {
    const auto* exact = std::get_if<ExactNumber>(&number);
    return exact ? std::optional(*exact) : ExactNumber::FromReal(std::get<double>(number));
}

// Works for field types that ExactNumber converts to directly. The field is written only on
// success.
template <class Field>
HRESULT StoreExact(Field& field, const Number& number, std::optional<Field> (ExactNumber::*convert)() const) {
    const std::optional<ExactNumber> exact = ToExact(number);
    const std::optional<Field> value = exact ? ((*exact).*convert)() : std::nullopt;
    if (!value) {
        return DISP_E_OVERFLOW;
    }
    field = *value;
    return S_OK;
}

// Needs a DECIMAL of its own, because a VARIANT keeps the parts in separate fields that no single
// reference can cover.
HRESULT StoreDecimal(VARIANT& result, const Number& number) {
    DECIMAL decimal{};
    const HRESULT error = StoreExact(decimal, number, &ExactNumber::ToDecimal);
    result.SetDecimal(decimal);
    return error;
}

template <class Field>
HRESULT StoreInteger(VARIANT& result, Field VARIANT::*field, const Number& number) {
    using Limits = std::numeric_limits<Field>;
    const std::optional<ExactNumber> exact = ToExact(number);
    const auto whole = exact ? exact->ToInteger() : std::nullopt;
    if (!whole || !std::in_range<Field>(*whole)) {
        return DISP_E_OVERFLOW;
    }
    // Each value of the field type must fit a LONGLONG. ULONGLONG does not, which is why VT_UI8
    // goes through ToUnsigned instead.
    static_assert(Limits::digits <= 63);
    result.*field = static_cast<Field>(*whole);
    return S_OK;
}

// %G leaves out zeros at the end and changes to an exponent for very large and very small numbers.
// The point is then replaced by the user's decimal sign.
CString TextOfReal(double value, int digits) {
    CString text;
    text.Format(u"%.*G", digits, value);
    text.Replace(u".", GetUserLocale().decimalSign);
    return text;
}

HRESULT StoreText(VARIANT& result, const CString& text) {
    result.bstrVal = SysAllocStringLen(text, static_cast<UINT>(text.GetLength()));
    return result.bstrVal ? S_OK : E_OUTOFMEMORY;
}

// Goes by the source kind, since the number no longer tells a float from a double: 0.1 held as a
// float is "0.1" with 7 digits, but would be "0.100000001490116" with 15.
HRESULT ConvertToText(const VARIANT& source, const Number& number, VARIANT& result) {
    constexpr int kDigitsOfFloat = 7;
    constexpr int kDigitsOfDouble = 15;
    switch (source.vt) {
        case VT_EMPTY:
            // An empty value becomes an empty text, not "0".
            return StoreText(result, {});
        case VT_DATE:
            return StoreText(result, COleDateTime(source.date).Format());
        case VT_R4:
            return StoreText(result, TextOfReal(source.fltVal, kDigitsOfFloat));
        case VT_R8:
            return StoreText(result, TextOfReal(source.dblVal, kDigitsOfDouble));
        default:
            // The kinds that arrive here have an exact number, so std::get does not throw; a text
            // never arrives, as it already has the kind asked for. A kind that NumberOf reads as a
            // double needs a case of its own above.
            return StoreText(result, std::get<ExactNumber>(number).ToText(GetUserLocale().decimalSign));
    }
}

HRESULT ConvertToDate(const Number& number, VARIANT& result) {
    const COleDateTime date(ToReal(number));
    result.date = date.m_dt;
    // The date decides by its status whether the number lies in its range.
    return date.GetStatus() == COleDateTime::valid ? S_OK : DISP_E_OVERFLOW;
}

HRESULT ConvertNumber(const VARIANT& source, const Number& number, VARIANT& result) {
    switch (result.vt) {
        case VT_I1:
            return StoreInteger(result, &VARIANT::cVal, number);
        case VT_UI1:
            return StoreInteger(result, &VARIANT::bVal, number);
        case VT_I2:
            return StoreInteger(result, &VARIANT::iVal, number);
        case VT_UI2:
            return StoreInteger(result, &VARIANT::uiVal, number);
        case VT_I4:
        case VT_INT:
            return StoreInteger(result, &VARIANT::lVal, number);
        case VT_UI4:
        case VT_UINT:
            return StoreInteger(result, &VARIANT::ulVal, number);
        case VT_I8:
            return StoreInteger(result, &VARIANT::llVal, number);
        case VT_UI8:
            return StoreExact(result.ullVal, number, &ExactNumber::ToUnsigned);
        case VT_CY:
            return StoreExact(result.cyVal, number, &ExactNumber::ToCurrency);
        case VT_DECIMAL:
            return StoreDecimal(result, number);
        case VT_BOOL:
            // Compared without rounding, so 0.4 is true as well.
            result.boolVal = ToReal(number) != 0 ? VARIANT_TRUE : VARIANT_FALSE;
            return S_OK;
        case VT_R4:
            result.fltVal = static_cast<float>(ToReal(number));
            // An infinity is an overflow only if the cast made it, as with 1e300; one that was
            // there before is passed on.
            return std::isinf(result.fltVal) && !std::isinf(ToReal(number)) ? DISP_E_OVERFLOW : S_OK;
        case VT_R8:
            result.dblVal = ToReal(number);
            return S_OK;
        case VT_DATE:
            return ConvertToDate(number, result);
        case VT_BSTR:
            return ConvertToText(source, number, result);
        default:
            return DISP_E_BADVARTYPE;
    }
}

/// Texts that are no numbers, and yet say something to the kind that is asked for.
bool ConvertWord(const CString& text, VARIANT& result) {
    // Accepts "True" and "False" in any case and with blanks around them. For other texts it
    // returns false, and the caller goes on to read a number, so "5" still becomes true.
    if (result.vt == VT_BOOL) {
        const CString word = CString(text).Trim();
        const bool isTrue = word.CompareNoCase(u"True") == 0;
        result.boolVal = isTrue ? VARIANT_TRUE : VARIANT_FALSE;
        return isTrue || word.CompareNoCase(u"False") == 0;
    }
    COleDateTime date;
    // Parsed only when a date is asked for. A text that is no date can still become one through
    // its number.
    if (result.vt != VT_DATE || !date.ParseDateTime(text)) {
        return false;
    }
    result.date = date.m_dt;
    return true;
}

}  // namespace

HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, WORD, VARTYPE type) {
    if (source->vt == type) {
        return VariantCopy(target, source);
    }
    VARIANT result;
    result.vt = type;
    // Words come before numbers, and only for texts; a successful ConvertWord has already filled
    // the result.
    if (source->vt != VT_BSTR || !ConvertWord(CString(source->bstrVal), result)) {
        const std::optional<Number> number = NumberOf(*source);
        const HRESULT error = number ? ConvertNumber(*source, *number, result) : DISP_E_TYPEMISMATCH;
        // The result owns nothing at this point, since a text that could not be allocated is null.
        if (FAILED(error)) {
            return error;
        }
    }
    // Source and target may be the same, so the old value is freed only now that nothing reads it
    // any more. The plain assignment then hands a new text over to the target.
    VariantClear(target);
    *target = result;
    return S_OK;
}
