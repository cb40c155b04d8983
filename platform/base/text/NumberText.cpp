/*
 * Reads a number from the start of UTF-16 text. NumberPart copies the usable stretch into single
 * bytes, which the standard parsers need, and these stop by themselves at the first byte that does
 * not belong.
 */
#include "platform/base/text/NumberText.h"

#include <locale.h>
#include <stdlib.h>

#include <charconv>
#include <limits>
#include <string>

#include "platform/base/text/Characters.h"

namespace {

/// The part of the text that can be a number, in single bytes.
std::string NumberPart(LPCWSTR text) {
    while (text && *text && IsCharSpace(*text)) {
        ++text;
    }
    std::string part;
    // std::from_chars knows no plus sign, so it is dropped here; in "+-5" it stays and the answer
    // is 0.
    if (text && *text == u'+' && text[1] != u'-') {
        ++text;
    }
    for (; text && *text > u' ' && *text < 0x7F; ++text) {
        part += static_cast<char>(*text);
    }
    return part;
}

template <class Number>
Number ReadInteger(LPCWSTR text) {
    using Limits = std::numeric_limits<Number>;
    const std::string part = NumberPart(text);
    Number number = 0;
    const auto result = std::from_chars(part.data(), part.data() + part.size(), number);
    // On overflow the number is left untouched, so the sign in the text picks the limit.
    if (result.ec == std::errc::result_out_of_range) {
        return part[0] == '-' ? Limits::min() : Limits::max();
    }
    return number;
}

}  // namespace

int _wtoi(LPCWSTR text) {
    return ReadInteger<int>(text);
}

LONGLONG _wtoi64(LPCWSTR text) {
    return ReadInteger<LONGLONG>(text);
}

double _wtof(LPCWSTR text) {
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    return strtod_l(NumberPart(text).c_str(), nullptr, plain);
}
