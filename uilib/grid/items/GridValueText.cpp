#include "uilib/grid/items/GridValueText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>

#include "platform/base/text/Characters.h"
#include "platform/base/text/NumberText.h"
#include "uilib/foundation/GlobalUtils.h"

namespace {

/// False: the number is too long for the short way.
template <class... Arguments>
bool WriteNumber(CString& text, Arguments... arguments) {
    constexpr int kRoom = 32;
    char digits[kRoom];
    const auto [end, error] = std::to_chars(digits, digits + kRoom, arguments...);
    if (error != std::errc()) {
        return false;
    }
    WCHAR units[kRoom];
    std::copy(digits, end, units);
    text = std::u16string_view(units, static_cast<std::size_t>(end - digits));
    return true;
}

// The usual formats are several times as fast without the format language.

template <class Number>
void FormatWhole(CString& text, const CString& format, std::u16string_view usual, Number number) {
    if (format.View() != usual || !WriteNumber(text, number)) {
        text.Format(format, number);
    }
}

void FormatReal(CString& text, const CString& format, std::u16string_view usual, double number) {
    if (format.View() != usual || !WriteNumber(text, number, std::chars_format::fixed, 2)) {
        text.Format(format, number);
    }
}

/// The whole number at the start of the text, 0 when there is none; nothing when it does not fit.
template <class Number>
std::optional<Number> ParseWhole(CString text) {
    std::u16string_view rest = text.TrimLeft().View();
    const bool isNegative = rest.starts_with(u'-');
    if (isNegative || rest.starts_with(u'+')) {
        rest.remove_prefix(1);
    }
    Number number = 0;
    for (; !rest.empty() && IsCharDigit(rest.front()); rest.remove_prefix(1)) {
        const int digit = rest.front() - u'0';
        if (__builtin_mul_overflow(number, 10, &number) ||
            __builtin_add_overflow(number, isNegative ? -digit : digit, &number)) {
            return std::nullopt;
        }
    }
    return number;
}

template <class Number>
bool StoreWhole(const CString& text, Number& field) {
    const std::optional<Number> number = ParseWhole<Number>(text);
    field = number.value_or(field);
    return number.has_value();
}

template <class Number>
bool StoreReal(const CString& text, const CString& format, Number& field) {
    const CString lead = format.SpanExcluding(u"%");
    const double number = ::_wtof(text.GetString() + (text.View().starts_with(lead.View()) ? lead.GetLength() : 0));
    if (!(std::abs(number) <= std::numeric_limits<Number>::max())) {
        return false;
    }
    field = static_cast<Number>(number);
    return true;
}

}  // namespace

void CZavuGridValueText::Format(const VARIANT& value, CString& text) {
    switch (value.vt) {
        case VT_BSTR:
            text = ViewOf(value.bstrVal);
            return;
        case VT_I2:
            return FormatWhole(text, m_strFormatShort, u"%d", int{value.iVal});
        case VT_I4:
        case VT_INT:
            return FormatWhole(text, m_strFormatLong, u"%ld", value.lVal);
        case VT_UI1:
            return FormatWhole(text, m_strFormatUShort, u"%u", UINT{value.bVal});
        case VT_UI2:
            return FormatWhole(text, m_strFormatUShort, u"%u", UINT{value.uiVal});
        case VT_UI4:
        case VT_UINT:
            return FormatWhole(text, m_strFormatULong, u"%u", value.ulVal);
        case VT_I8:
            WriteNumber(text, value.llVal);
            return;
        case VT_UI8:
            WriteNumber(text, value.ullVal);
            return;
        case VT_R4:
            return FormatReal(text, m_strFormatFloat, u"%.2f", value.fltVal);
        case VT_R8:
            return FormatReal(text, m_strFormatDouble, u"%.2lf", value.dblVal);
        case VT_CY:
            text.Empty();
            CZavuGlobalUtils::CurrencyToString(value.cyVal, text);
            return;
        case VT_DECIMAL:
            text.Empty();
            CZavuGlobalUtils::DecimalToString(value.GetDecimal(), text);
            return;
        case VT_DATE:
            text = COleDateTime(value.date).Format(DWORD{0}, LOCALE_USER_DEFAULT);
            return;
        default:
            text.Empty();
    }
}

bool CZavuGridValueText::Parse(const CString& text, _variant_t& value) {
    switch (value.vt) {
        case VT_BSTR:
            value = _variant_t(text);
            return true;
        case VT_I2:
            return StoreWhole(text, value.iVal);
        case VT_I4:
        case VT_INT:
            if (!StoreWhole(text, value.lVal)) {
                return false;
            }
            value.vt = VT_I4;
            return true;
        case VT_UI1:
            return StoreWhole(text, value.bVal);
        case VT_UI2:
            return StoreWhole(text, value.uiVal);
        case VT_UI4:
        case VT_UINT:
            return StoreWhole(text, value.ulVal);
        case VT_I8:
            return StoreWhole(text, value.llVal);
        case VT_UI8:
            return StoreWhole(text, value.ullVal);
        case VT_R4:
            return StoreReal(text, m_strScanFloat, value.fltVal);
        case VT_R8:
            return StoreReal(text, m_strScanDouble, value.dblVal);
        case VT_CY:
            return CZavuGlobalUtils::StringToCurrency(value.cyVal, text);
        case VT_DECIMAL:
            if (DECIMAL decimal{}; CZavuGlobalUtils::StringToDecimal(decimal, text)) {
                value.SetDecimal(decimal);
                return true;
            }
            return false;
        default:
            return false;
    }
}

bool CZavuGridValueText::IsTyped(VARTYPE type) {
    static constexpr VARTYPE kTypes[] = {VT_BSTR, VT_I2,  VT_I4, VT_R4,  VT_R8,  VT_UI1,
                                         VT_UI2,  VT_UI4, VT_I8, VT_UI8, VT_INT, VT_UINT};
    return std::ranges::find(kTypes, type) != std::end(kTypes);
}
