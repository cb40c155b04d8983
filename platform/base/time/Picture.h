#pragma once

#include <string>
#include <string_view>

#include "platform/base/text/String.h"

// Pictures of dates and times (see `LocaleSettings`), piece by piece.

inline constexpr std::u16string_view kDateLetters = u"dMy";
inline constexpr std::u16string_view kTimeLetters = u"hHmst";

/// A run of one letter, or text.
struct PicturePiece {
    WCHAR letter = 0;  ///< 0: text
    int count = 0;
    std::u16string text;
};

/// Takes the next piece off a picture that isn't empty.
PicturePiece TakePiece(std::u16string_view& picture, std::u16string_view letters);

/// The first of the letters that stands for something; 0 when there is none.
WCHAR FirstLetterOf(std::u16string_view picture, std::u16string_view letters);

/// A time without the parts that the flags of `GetTimeFormat` leave out, and without the separators before them.
CString LeaveOut(std::u16string_view picture, DWORD flags);
