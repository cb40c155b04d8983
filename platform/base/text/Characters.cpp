/*
 * Classifies, converts and compares UTF-16 text one code unit at a time. Case and classes come
 * from the C library's tables through a locale object of its own, so setlocale elsewhere has no
 * influence. Three kinds of comparison build on this: a plain one without case, one for searching
 * that also folds the dotless i where the user's language has it, and one in dictionary order that
 * is left to TextOrder.
 */
#include "platform/base/text/Characters.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>

#include "platform/base/text/TextOrder.h"
#include "platform/base/time/Locale.h"

namespace {

/// The C library's Unicode tables, reached without touching the locale that the process runs in.
locale_t Unicode() {
    // Created once and kept for the life of the process. Where C.UTF-8 is not installed the "C"
    // locale stands in, which knows the case of ASCII letters only.
    static const locale_t unicode = [] {
        const locale_t found = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return found ? found : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    return unicode;
}

std::u16string_view ViewOf(LPCWSTR text) {
    return text ? std::u16string_view(text) : std::u16string_view();
}

constexpr WCHAR kDotlessI = 0x131;
constexpr WCHAR kDottedCapital = 0x130;

/// Beside the one with a dot.
bool HasDotlessI() {
    const CString& language = GetUserLocale().language;
    return language == u"Turkish" || language == u"Azerbaijani";
}

}  // namespace

WCHAR ToUpperCase(WCHAR character) {
    // ASCII is settled without the library, which keeps the frequent case quick: "a" is 0x61 and
    // becomes 0x41.
    if (character < 0x80) {
        return character >= u'a' && character <= u'z' ? static_cast<WCHAR>(character - 0x20) : character;
    }
    const wint_t upper = towupper_l(character, Unicode());
    // A result that does not fit into one code unit would be cut to another character, so the
    // original is kept.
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
    // Only 0 to 9 are taken out; digits of other scripts stay letters if the tables class them so.
    return iswalpha_l(character, Unicode()) != 0 && !IsCharDigit(character);
}

BOOL IsCharAlphaNumeric(WCHAR character) {
    return iswalnum_l(character, Unicode()) != 0;
}

BOOL IsCharSpace(WCHAR character) {
    constexpr WCHAR kNoBreakSpace = 0xA0;
    // Asked for separately because the C library does not count the no-break space as white space.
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
        // Setting bit 0x20 folds ASCII capitals onto small letters. Digits, punctuation and what
        // lies between 0x80 and 0xBF are neither kind and are passed over, so "(1) " before a
        // Hebrew word does not decide. Text without any letter counts as left to right.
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

// SettingsNameOrder sorts by this, and the walk through subkeys relies on equal beginnings
// standing together. Small letters are compared, which places "_" (0x5F) before "A", taken as
// 0x61. If one text begins the other, the shorter comes first.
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
    return first.size() == second.size() ? 0 : first.size() < second.size() ? -1 : 1;
}

WCHAR ToSoughtLetter(WCHAR character) {
    const WCHAR lower = ToLowerCase(character);
    return lower == kDotlessI && HasDotlessI() ? u'i' : lower;
}

std::u16string AsSought(std::u16string_view text) {
    std::u16string sought(text);
    std::ranges::transform(sought, sought.begin(), ToSoughtLetter);
    return sought;
}

bool BeginsAsSought(std::u16string_view text, std::u16string_view beginning) {
    // Folding maps one unit to one unit, so a beginning has the same length in both texts.
    return text.size() >= beginning.size() &&
           std::ranges::equal(text.substr(0, beginning.size()), beginning, {}, ToSoughtLetter, ToSoughtLetter);
}

std::u16string CapitalsMeantBy(WCHAR letter) {
    const WCHAR capital = ToUpperCase(letter);
    if (ToSoughtLetter(letter) != u'i' || !HasDotlessI()) {
        return std::u16string(1, capital);
    }
    const bool isDotted = letter == u'i' || letter == kDottedCapital;
    return isDotted ? std::u16string{kDottedCapital, u'I'} : std::u16string{u'I', kDottedCapital};
}

int CompareAsDictionary(std::u16string_view first, std::u16string_view second, bool ignoreCase) {
    return GetTextOrder().Compare(first, second, ignoreCase);
}

int lstrcmpi(LPCWSTR first, LPCWSTR second) {
    // Null counts as an empty text, here and in lstrlen.
    return CompareAsDictionary(ViewOf(first), ViewOf(second), true);
}

int lstrlen(LPCWSTR text) {
    return static_cast<int>(ViewOf(text).size());
}
