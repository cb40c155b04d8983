/*
 * Turns the digits of many scripts and the variants of common signs into their ASCII forms.
 * WithPlainDigits handles digits alone; OnPlainKeys starts from its result, drops the invisible
 * marks and then maps what is left through a table of signs. The answer can be shorter than the
 * input, so positions do not carry over.
 */
#include "platform/base/text/PlainKeys.h"

#include <algorithm>
#include <iterator>

#include "platform/base/Types.h"

namespace {

/// The character itself where it is none.
WCHAR ToPlainDigit(WCHAR character) {
    constexpr WCHAR kZeros[] = {0x0030, 0x0660, 0x06F0, 0x07C0, 0x0966, 0x09E6, 0x0A66, 0x0AE6, 0x0B66, 0x0BE6,
                                0x0C66, 0x0CE6, 0x0D66, 0x0DE6, 0x0E50, 0x0ED0, 0x0F20, 0x1040, 0x1090, 0x17E0,
                                0x1810, 0x1946, 0x19D0, 0x1A80, 0x1A90, 0x1B50, 0x1BB0, 0x1C40, 0x1C50, 0xA620,
                                0xA8D0, 0xA900, 0xA9D0, 0xA9F0, 0xAA50, 0xABF0, 0xFF10};
    // The table must stay ascending for upper_bound. std::max keeps the search from ending at the
    // first entry, before which std::prev has nowhere to go. For U+0665 the nearest zero at or
    // below it is U+0660, so the answer is '0' + 5 = '5'.
    const WCHAR zero = *std::prev(std::ranges::upper_bound(kZeros, std::max(character, kZeros[0])));
    return character >= zero && character < zero + 10 ? static_cast<WCHAR>(character - zero + u'0') : character;
}

WCHAR ToPlainSign(WCHAR character) {
    // Each row begins with the plain one.
    constexpr std::u16string_view kSigns[] = {u"-\u2010\u2011\u2012\u2013\u2014\u2212\u05BE\uFE63",
                                              u",\u060C\u2E41",
                                              u".\u3002\u2024\uFF61",
                                              u"/\u2044\u2215",
                                              u":\u2236\u0589",
                                              u"'\u2019\u02BC",
                                              u" \u202F"};
    constexpr WCHAR kFirstWide = u'\uFF01';
    constexpr WCHAR kLastWide = u'\uFF5E';
    // The wide forms keep the ASCII order: U+FF0D lies 12 behind U+FF01, and '!' + 12 is '-'.
    if (character >= kFirstWide && character <= kLastWide) {
        return static_cast<WCHAR>(character - kFirstWide + u'!');
    }
    const auto* const row = std::ranges::find_if(
        kSigns, [character](std::u16string_view signs) { return signs.find(character) != signs.npos; });
    return row == std::end(kSigns) ? character : row->front();
}

}  // namespace

std::u16string WithPlainDigits(std::u16string_view text) {
    std::u16string plain;
    for (std::size_t place = 0; place < text.size(); ++place) {
        // Two scripts have theirs beyond 16 bits.
        const WCHAR low = place + 1 < text.size() ? text[place + 1] : u'\0';
        // The first half of a pair picks the zero from which its second half counts: 0xD83A 0xDD53
        // gives "3". 0x10000 is above any 16-bit unit, so with other first units no pair is found.
        const int zero = text[place] == 0xD83A ? 0xDD50 : text[place] == 0xD804 ? 0xDD36 : 0x10000;
        const bool isPair = low >= zero && low < zero + 10;
        plain += isPair ? static_cast<WCHAR>(u'0' + low - zero) : ToPlainDigit(text[place]);
        place += isPair;
    }
    return plain;
}

std::u16string OnPlainKeys(std::u16string_view text) {
    constexpr std::u16string_view kMarks = u"\u200B\u200C\u200D\u200E\u200F\u061C\uFEFF";
    std::u16string plain = WithPlainDigits(text);
    std::erase_if(plain, [kMarks](WCHAR character) { return kMarks.find(character) != kMarks.npos; });
    std::ranges::transform(plain, plain.begin(), ToPlainSign);
    return plain;
}
