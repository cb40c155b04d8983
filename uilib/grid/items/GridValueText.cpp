/*
 * Turns the values of items into text, reads typed text back and counts numbers up or down, with
 * the variant's own type choosing the way. Parse and Step go by the type that the value already
 * has, so a caller has to hand in a value of the wanted type. Writing takes a short way for the
 * usual formats and the format language for the rest. Reading first strips the blanks and whatever
 * the format puts around the number, then converts, and it leaves the old value alone when that
 * fails. Texts are counted by passing them through Parse, Step and Format as 64-bit numbers.
 */
#include "uilib/grid/items/GridValueText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>

#include "platform/base/text/Characters.h"
#include "platform/base/text/UserNumber.h"
#include "platform/base/time/DateReader.h"
#include "uilib/foundation/GlobalUtils.h"

namespace {

/// False: the number is too long for the short way.
template <class... Arguments>
bool WriteNumber(CString& text, Arguments... arguments) {
    // Enough for a 64-bit whole number, which takes at most 20 characters. A double in fixed
    // notation can need more than 300, and then the text stays untouched and the caller falls back
    // on the format language.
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
    // The short way is right only for the unchanged default format. With "%d kg" the comparison
    // fails and the format language does the work.
    if (format.View() != usual || !WriteNumber(text, number)) {
        text.Format(format, number);
    }
}

void FormatReal(CString& text, const CString& format, std::u16string_view usual, double number) {
    // Fixed notation with two decimals is what "%.2f" means, so both ways agree: 2.5 becomes 2.50.
    if (format.View() != usual || !WriteNumber(text, number, std::chars_format::fixed, 2)) {
        text.Format(format, number);
    }
    UseDecimalSign(text);
}

/// What a format puts before its number, and what behind it.
std::pair<CString, CString> AroundNumber(std::u16string_view format) {
    // The length letters of "%ld" and "%lf" are missing here, so the search passes over them and
    // stops at the "d" or "f" that ends the conversion.
    constexpr std::u16string_view kConversions = u"diuoxXfFeEgG";
    std::size_t start = format.find(u'%');
    // A doubled percent sign is plain text. In "%% %d" the search goes on behind the first pair
    // and finds the conversion at index 3.
    while (start < format.size() && format.substr(start).starts_with(u"%%")) {
        start = format.find(u'%', start + 2);
    }
    // Without a conversion both positions become the length of the format: all of it then counts
    // as standing before the number, and nothing behind.
    start = std::min(start, format.size());
    const std::size_t end = std::min(format.find_first_of(kConversions, start), format.size());
    std::pair around(CString(format.substr(0, start)), CString(format.substr(std::min(end + 1, format.size()))));
    // For "%d %%" the part behind is " %%" and becomes "%". It loses its blanks because the text
    // is trimmed as well before the two are compared.
    for (CString* const part : {&around.first, &around.second}) {
        part->Replace(u"%%", u"%");
        part->Trim();
    }
    return around;
}

/// The number of a text: without blanks around it, and without what the format puts before and behind it.
std::u16string_view NumberIn(std::u16string_view text, std::u16string_view format) {
    const auto trim = [&text] {
        while (!text.empty() && IsCharSpace(text.front())) {
            text.remove_prefix(1);
        }
        while (!text.empty() && IsCharSpace(text.back())) {
            text.remove_suffix(1);
        }
    };
    // These strings must outlive the comparisons below, which look at them through views. The
    // result itself points into the caller's text.
    const auto [before, behind] = AroundNumber(format);
    trim();
    // What stands around the number may be left out by the user. With "%d %%" both "5 %" and "5"
    // give "5"; the second trim removes the blank that stood before the sign.
    text.remove_prefix(text.starts_with(before.View()) ? before.View().size() : 0);
    text.remove_suffix(text.ends_with(behind.View()) ? behind.View().size() : 0);
    trim();
    return text;
}

/// An emptied cell of money isn't 0.
bool IsBlank(const CString& text) {
    // Trim changes its string, so it works on a copy.
    return CString(text).Trim().IsEmpty();
}

template <class Number>
bool StoreNumber(const CString& text, const CString& format, Number& field) {
    const std::optional<Number> number = ReadUserNumber<Number>(NumberIn(text.View(), format.View()));
    // Without a number the field is assigned its own value, so a failed reading changes nothing.
    field = number.value_or(field);
    return number.has_value();
}

// The text around the scan format is taken off first, then that around the output format. With
// "EUR %f" and "%.2f kg", "EUR 2.5 kg" becomes "2.5 kg" and then "2.5".
template <class Number>
bool StoreReal(const CString& text, const CString& format, const CString& scan, Number& field) {
    return StoreNumber(CString(NumberIn(text.View(), scan.View())), format, field);
}

/// Money has four decimals. More of them, as in a price for one of thousands, would be rounded away.
bool StoreMoney(const CString& text, CY& money) {
    CY read{};
    DECIMAL exact{};
    CString shown;
    CString written;
    // The text is read twice, as money and as a decimal that keeps more places. For 1.23456 the
    // money holds 1.2346, the two texts differ, and the input is refused.
    const bool isHeld = !IsBlank(text) && CZavuGlobalUtils::StringToCurrency(read, text) &&
                        CZavuGlobalUtils::StringToDecimal(exact, text) &&
                        CZavuGlobalUtils::CurrencyToString(read, shown) &&
                        CZavuGlobalUtils::DecimalToString(exact, written) && shown == written;
    money = isHeld ? read : money;
    return isHeld;
}

template <class Wide, class Number>
bool StepNumber(Number& number, Wide steps, Wide low, Wide high) {
    const Wide from = number;
    const Wide wanted = from + steps;
    // A number beyond the limit is not pulled back to it by a step away from the range. With a
    // limit of 100, 95 and 10 steps give 100; 120 and 5 steps stay at 120, while 5 steps down give
    // 115.
    Wide to = steps > 0 ? std::min(wanted, std::max(high, from)) : std::max(wanted, std::min(low, from));
    if constexpr (std::is_integral_v<Number>) {
        // The caller's limits may be wider than the type. A byte of 250 with 10 steps and a limit
        // of 1000 ends at 255 and doesn't wrap around.
        to = std::clamp<Wide>(to, std::numeric_limits<Number>::min(), std::numeric_limits<Number>::max());
    }
    number = static_cast<Number>(to);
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
            // There is no format to set for 64-bit numbers, and they always fit the short way, so
            // its result needs no check.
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
            // The string is reused for many values. Emptied first, it can't show the previous one
            // if the conversion writes nothing.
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
            return StoreNumber(text, m_strFormatShort, value.iVal);
        case VT_I4:
        case VT_INT:
            if (!StoreNumber(text, m_strFormatLong, value.lVal)) {
                return false;
            }
            // The value leaves as VT_I4 even if it came as VT_INT, but only after a successful
            // reading.
            value.vt = VT_I4;
            return true;
        case VT_UI1:
            return StoreNumber(text, m_strFormatUShort, value.bVal);
        case VT_UI2:
            return StoreNumber(text, m_strFormatUShort, value.uiVal);
        case VT_UI4:
        case VT_UINT:
            return StoreNumber(text, m_strFormatULong, value.ulVal);
        case VT_I8:
            return StoreNumber(text, {}, value.llVal);
        case VT_UI8:
            return StoreNumber(text, {}, value.ullVal);
        case VT_R4:
            return StoreReal(text, m_strFormatFloat, m_strScanFloat, value.fltVal);
        case VT_R8:
            return StoreReal(text, m_strFormatDouble, m_strScanDouble, value.dblVal);
        case VT_CY:
            return StoreMoney(text, value.cyVal);
        case VT_DECIMAL: {
            // Read into a local first, so that the value keeps its old decimal when the text is
            // refused.
            DECIMAL decimal{};
            if (IsBlank(text) || !CZavuGlobalUtils::StringToDecimal(decimal, text)) {
                return false;
            }
            value.SetDecimal(decimal);
            return true;
        }
        case VT_DATE: {
            const COleDateTime date = ReadDateText(text.View(), value.date);
            if (date.GetStatus() != COleDateTime::valid || date.GetYear() < kFirstYear) {
                return false;
            }
            value.date = date.m_dt;
            return true;
        }
        default:
            return false;
    }
}

bool CZavuGridValueText::Step(_variant_t& value, int steps, int low, int high) {
    // Wide enough for the sum of any two numbers.
    using Whole = __int128;
    // Money is held as a whole number of ten-thousandths, so steps and limits are scaled alike:
    // 2.50 is 25,000, and one step makes it 35,000, or 3.50.
    constexpr Whole kMoney = 10'000;
    switch (value.vt) {
        case VT_I2:
            return StepNumber<Whole>(value.iVal, steps, low, high);
        case VT_I4:
        case VT_INT:
            return StepNumber<Whole>(value.lVal, steps, low, high);
        case VT_UI1:
            return StepNumber<Whole>(value.bVal, steps, low, high);
        case VT_UI2:
            return StepNumber<Whole>(value.uiVal, steps, low, high);
        case VT_UI4:
        case VT_UINT:
            return StepNumber<Whole>(value.ulVal, steps, low, high);
        case VT_I8:
            return StepNumber<Whole>(value.llVal, steps, low, high);
        case VT_UI8:
            return StepNumber<Whole>(value.ullVal, steps, low, high);
        case VT_CY:
            return StepNumber<Whole>(value.cyVal.int64, steps * kMoney, low * kMoney, high * kMoney);
        case VT_R4:
            return StepNumber<double>(value.fltVal, steps, low, high);
        case VT_R8:
            return StepNumber<double>(value.dblVal, steps, low, high);
        case VT_BSTR: {
            // An empty text counts from this 0, without being parsed. Within the limits, one step
            // makes "1" of it, and "8" of "7".
            _variant_t number(LONGLONG{0});
            const CString text(value.bstrVal);
            if ((!text.IsEmpty() && !Parse(text, number)) || !Step(number, steps, low, high)) {
                return false;
            }
            CString result;
            Format(number, result);
            value = _variant_t(result);
            return true;
        }
        // Dates and decimals end here too: they can be typed but not counted.
        default:
            return false;
    }
}

bool CZavuGridValueText::IsTyped(VARTYPE type) {
    // This list has to match the cases of Parse, so a type added there belongs here as well. The
    // comparison is exact, and a type with an array or reference flag is not found.
    static constexpr VARTYPE kTypes[] = {VT_BSTR, VT_I2,  VT_I4,  VT_R4,   VT_R8, VT_UI1,  VT_UI2,    VT_UI4,
                                         VT_I8,   VT_UI8, VT_INT, VT_UINT, VT_CY, VT_DATE, VT_DECIMAL};
    return std::ranges::find(kTypes, type) != std::end(kTypes);
}
