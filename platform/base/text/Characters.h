#pragma once

#include <string>
#include <string_view>

#include "platform/base/Types.h"

// Characters by the Unicode tables, whatever the process's own locale is. Halves of surrogate pairs belong to no
// class and have no other case.

WCHAR ToUpperCase(WCHAR character);
WCHAR ToLowerCase(WCHAR character);
BOOL IsCharAlpha(WCHAR character);
BOOL IsCharAlphaNumeric(WCHAR character);
/// Only 0 to 9.
constexpr BOOL IsCharDigit(WCHAR character) {
    return character >= u'0' && character <= u'9';
}
BOOL IsCharSpace(WCHAR character);
BOOL IsCharPrintable(WCHAR character);
/// Whether its first letter is of a script that is written from right to left.
bool BeginsRightToLeft(std::u16string_view text);

/// Both change the text in place and answer how many characters they looked at.
DWORD CharUpperBuff(LPWSTR text, DWORD length);
DWORD CharLowerBuff(LPWSTR text, DWORD length);

/// By code units, without regard to case.
int CompareWithoutCase(std::u16string_view first, std::u16string_view second);

// For what people look for and for access keys, never for names of files and the like. Where the user's language has
// them all, i, ı, I and İ are one letter: few people type the one with the right dot.

/// Equal for letters that only case or such a dot tells apart.
WCHAR ToSoughtLetter(WCHAR character);
std::u16string AsSought(std::u16string_view text);
bool BeginsAsSought(std::u16string_view text, std::u16string_view beginning);
/// The capital of this letter, and behind it the other one that it may stand for.
std::u16string CapitalsMeantBy(WCHAR letter);

/// As the user's dictionaries sort (see `TextOrder`).
int CompareAsDictionary(std::u16string_view first, std::u16string_view second, bool ignoreCase = false);
int lstrcmpi(LPCWSTR first, LPCWSTR second);
int lstrlen(LPCWSTR text);
