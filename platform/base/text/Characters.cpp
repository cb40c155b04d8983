#include "platform/base/text/Characters.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <array>

namespace {

/// The C library's Unicode tables, reached without touching the locale that the process runs in.
locale_t Unicode() {
    static const locale_t unicode = [] {
        const locale_t found = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return found ? found : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    return unicode;
}

constexpr WCHAR kFirstAccented = 0xC0;
/// The plain letters under U+00C0 to U+017F; a dot where there is none.
constexpr std::u16string_view kPlainLetters =
    u"AAAAAAACEEEEIIIIDNOOOOO.OUUUUYTsaaaaaaaceeeeiiiidnooooo.ouuuuyty"
    u"AaAaAaCcCcCcCcDdDdEeEeEeEeEeGgGgGgGgHhHhIiIiIiIiIiIiJjKkkLlLlLlL"
    u"lLlNnNnNnnNnOoOoOoOoRrRrRrSsSsSsSsTtTtTtUuUuUuUuUuUuWwYyYZzZzZzs";
static_assert(kPlainLetters.size() == 0x180 - kFirstAccented);

WCHAR WithoutAccent(WCHAR character) {
    const std::size_t index = static_cast<std::size_t>(character) - kFirstAccented;
    return index < kPlainLetters.size() && kPlainLetters[index] != u'.' ? kPlainLetters[index] : character;
}

enum Rank : std::uint32_t { kSpace = 0x00000, kPunctuation = 0x10000, kDigit = 0x20000, kLetter = 0x30000 };

constexpr std::uint32_t AsciiWeight(WCHAR character) {
    if (character >= u'a' && character <= u'z') {
        return kLetter + character - (u'a' - u'A');
    }
    if (character >= u'A' && character <= u'Z') {
        return kLetter + character;
    }
    if (character >= u'0' && character <= u'9') {
        return kDigit + character;
    }
    return (character <= u' ' ? kSpace : kPunctuation) + character;
}

constexpr auto kAsciiWeights = [] {
    std::array<std::uint32_t, 128> weights{};
    for (WCHAR character = 0; character < weights.size(); ++character) {
        weights[character] = AsciiWeight(character);
    }
    return weights;
}();

/// Equal for letters that differ only in accent or case.
std::uint32_t Weight(WCHAR character) {
    const WCHAR plain = character < kFirstAccented ? character : WithoutAccent(character);
    if (plain < kAsciiWeights.size()) {
        return kAsciiWeights[plain];
    }
    return (IsCharAlpha(plain) ? kLetter : kPunctuation) + ToUpperCase(plain);
}

int Sign(std::strong_ordering order) {
    return order < 0 ? -1 : order > 0 ? 1 : 0;
}

std::u16string_view ViewOf(LPCWSTR text) {
    return text ? std::u16string_view(text) : std::u16string_view();
}

}  // namespace

WCHAR ToUpperCase(WCHAR character) {
    if (character < 0x80) {
        return character >= u'a' && character <= u'z' ? static_cast<WCHAR>(character - 0x20) : character;
    }
    const wint_t upper = towupper_l(character, Unicode());
    return upper <= 0xFFFF ? static_cast<WCHAR>(upper) : character;
}

WCHAR ToLowerCase(WCHAR character) {
    if (character < 0x80) {
        return character >= u'A' && character <= u'Z' ? static_cast<WCHAR>(character + 0x20) : character;
    }
    const wint_t lower = towlower_l(character, Unicode());
    return lower <= 0xFFFF ? static_cast<WCHAR>(lower) : character;
}

BOOL IsCharAlpha(WCHAR character) {
    return iswalpha_l(character, Unicode()) != 0 && !IsCharDigit(character);
}

BOOL IsCharAlphaNumeric(WCHAR character) {
    return iswalnum_l(character, Unicode()) != 0;
}

BOOL IsCharSpace(WCHAR character) {
    constexpr WCHAR kNoBreakSpace = 0xA0;
    return character == kNoBreakSpace || iswspace_l(character, Unicode()) != 0;
}

BOOL IsCharPrintable(WCHAR character) {
    return iswprint_l(character, Unicode()) != 0;
}

bool BeginsRightToLeft(std::u16string_view text) {
    for (const char16_t character : text) {
        const bool isHebrewOrArabic = (character >= 0x0590 && character <= 0x08FF) ||
                                      (character >= 0xFB1D && character <= 0xFDFF) ||
                                      (character >= 0xFE70 && character <= 0xFEFC);
        const bool isOther = (character | 0x20) >= u'a' && ((character | 0x20) <= u'z' || character >= 0x00C0);
        if (isHebrewOrArabic || isOther) {
            return isHebrewOrArabic;
        }
    }
    return false;
}

DWORD CharUpperBuff(LPWSTR text, DWORD length) {
    std::transform(text, text + length, text, ToUpperCase);
    return length;
}

DWORD CharLowerBuff(LPWSTR text, DWORD length) {
    std::transform(text, text + length, text, ToLowerCase);
    return length;
}

int CompareWithoutCase(std::u16string_view first, std::u16string_view second) {
    const std::size_t common = std::min(first.size(), second.size());
    for (std::size_t i = 0; i < common; ++i) {
        if (first[i] == second[i]) {
            continue;
        }
        const int difference = ToLowerCase(first[i]) - ToLowerCase(second[i]);
        if (difference != 0) {
            return difference < 0 ? -1 : 1;
        }
    }
    return Sign(first.size() <=> second.size());
}

int CompareAsDictionary(std::u16string_view first, std::u16string_view second, bool ignoreCase) {
    int byAccent = 0;
    int byCase = 0;
    const std::size_t common = std::min(first.size(), second.size());
    for (std::size_t i = 0; i < common; ++i) {
        const WCHAR left = first[i];
        const WCHAR right = second[i];
        if (left == right) {
            continue;
        }
        if (const auto order = Weight(left) <=> Weight(right); order != 0) {
            return Sign(order);
        }
        const WCHAR leftLower = ToLowerCase(left);
        const WCHAR rightLower = ToLowerCase(right);
        if (byAccent == 0) {
            byAccent = Sign(leftLower <=> rightLower);
        }
        if (byCase == 0 && leftLower == rightLower) {
            byCase = left == leftLower ? -1 : 1;
        }
    }
    if (first.size() != second.size()) {
        return first.size() < second.size() ? -1 : 1;
    }
    return byAccent != 0 || ignoreCase ? byAccent : byCase;
}

int lstrcmpi(LPCWSTR first, LPCWSTR second) {
    return CompareAsDictionary(ViewOf(first), ViewOf(second), true);
}

int lstrlen(LPCWSTR text) {
    return static_cast<int>(ViewOf(text).size());
}
