/*
 * Reads pictures from the front, one piece at a time, for code that formats, searches or shortens
 * them. The caller names the letters that count as fields; all else is text. `TakePiece` holds the
 * rules for quotes, and `FirstLetterOf` and `LeaveOut` go through it, so that they don't take a
 * quoted letter for a field.
 */
#include "platform/base/time/Picture.h"

#include <algorithm>

#include "platform/base/time/Locale.h"

namespace {

bool IsLeftOut(WCHAR letter, DWORD flags) {
    switch (letter) {
        case u'm':
            return flags & TIME_NOMINUTESORSECONDS;
        case u's':
            // Seconds mean little without minutes, so either flag takes them away.
            return flags & (TIME_NOSECONDS | TIME_NOMINUTESORSECONDS);
        case u't':
            return flags & (TIME_NOTIMEMARKER | TIME_FORCE24HOURFORMAT);
        default:
            return false;
    }
}

}  // namespace

PicturePiece TakePiece(std::u16string_view& picture, std::u16string_view letters) {
    PicturePiece piece;
    const WCHAR first = picture[0];
    if (letters.find(first) != std::u16string_view::npos) {
        const std::size_t end = std::min(picture.find_first_not_of(first), picture.size());
        piece.letter = first;
        piece.count = static_cast<int>(end);
        picture.remove_prefix(end);
        return piece;
    }
    picture.remove_prefix(1);
    if (first != u'\'') {
        piece.text = first;
        return piece;
    }
    // "'o''clock'" gives "o'clock": two quotes inside stand for one. Without a closing quote the
    // text runs to the end of the picture.
    while (!picture.empty()) {
        const bool isQuote = picture[0] == u'\'';
        const bool isDouble = picture.starts_with(u"''");
        if (isQuote && !isDouble) {
            picture.remove_prefix(1);
            break;
        }
        piece.text += picture[0];
        picture.remove_prefix(isDouble ? 2 : 1);
    }
    return piece;
}

WCHAR FirstLetterOf(std::u16string_view picture, std::u16string_view letters) {
    while (!picture.empty()) {
        if (const PicturePiece piece = TakePiece(picture, letters); piece.letter) {
            return piece.letter;
        }
    }
    return 0;
}

CString LeaveOut(std::u16string_view picture, DWORD flags) {
    CString kept;
    CString separator;
    bool isFirstGone = false;  // and with it the separator behind it
    while (!picture.empty()) {
        const std::u16string_view before = picture;
        const WCHAR letter = TakePiece(picture, kTimeLetters).letter;
        // Kept as it was written, quotes included, because the result is read as a picture again.
        const CString source(before.substr(0, before.size() - picture.size()));
        if (!letter) {
            separator += source;
            continue;
        }
        if (!IsLeftOut(letter, flags)) {
            // "h:mm:ss tt" without seconds loses ":ss" and becomes "h:mm tt". In "tt h:mm" without
            // the marker, the blank behind it goes too, which leaves "h:mm".
            kept += isFirstGone ? source : separator + source;
            isFirstGone = false;
        } else if (kept.IsEmpty()) {
            isFirstGone = true;
        }
        separator.Empty();
    }
    return kept + separator;
}
