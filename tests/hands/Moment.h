#pragma once

#include <vector>

#include "platform/base/time/DateTime.h"
#include "platform/base/time/Picture.h"
#include "tests/hands/Wishes.h"
#include "tests/hands/WrittenDates.h"

// Dates and times as somebody thinks of them, and writes them: one number after the other.
namespace user {

/// "The month is 3".
struct Piece {
    WCHAR letter;  ///< as in pictures: d M y, h or H, m, s, t
    int number;
};

struct MomentParts {
    bool date = true;
    bool time = true;
    bool seconds = true;
};

class Moment {
public:
    explicit Moment(Wish& wish)
        : date_(wish.Number(1930, 2060), wish.Number(1, 12), wish.Maybe(3) ? 28 : wish.Number(1, 28), 0, 0, 0) {
        // Some days are in some months only.
        date_ += COleDateTimeSpan(wish.Number(0, 3), wish.Number(0, 23), wish.Number(0, 59), wish.Number(0, 59));
    }
    const COleDateTime& Date() const { return date_; }

    /// In the order in which the person's language writes them.
    std::vector<Piece> Pieces(const LocaleSettings& locale, MomentParts parts) const {
        std::vector<Piece> pieces;
        if (parts.date) {
            for (std::u16string_view picture = locale.shortDate.View(); !picture.empty();) {
                const WCHAR letter = TakePiece(picture, kDateLetters).letter;
                if (letter) {
                    pieces.push_back({letter, letter == u'd'   ? date_.GetDay()
                                              : letter == u'M' ? date_.GetMonth()
                                                               : date_.GetYear()});
                }
            }
        }
        if (parts.time) {
            const bool isLong = locale.time.Find(u'H') >= 0;
            const int hour = date_.GetHour();
            pieces.push_back(isLong ? Piece{u'H', hour} : Piece{u'h', hour % 12 == 0 ? 12 : hour % 12});
            pieces.push_back({u'm', date_.GetMinute()});
            if (parts.seconds) {
                pieces.push_back({u's', date_.GetSecond()});
            }
            if (!isLong) {
                pieces.push_back({u't', hour / 12});
            }
        }
        return pieces;
    }
    /// Only what is shown, for a comparison.
    static std::string Seen(const COleDateTime& date, MomentParts parts) {
        return ToUtf8(date.Format(CString(parts.date ? u"%Y-%m-%d " : u"") + (parts.time ? u"%H:%M" : u"") +
                                  (parts.time && parts.seconds ? u":%S" : u"")));
    }

private:
    COleDateTime date_;
};

/// A date or time as programs write it in a language that any may be. That is the user's while this lives.
class WrittenMoment {
public:
    explicit WrittenMoment(Wish& wish)
        : name_(wish.Pick(hands::AllLocales())),
          locale_(desktop::ReadLocale(name_.c_str())),
          form(wish.Pick(hands::AllDateForms())),
          // Two digits are enough for these years.
          date(wish.Number(1991, 2029), wish.Number(1, 12), wish.Number(1, 28), wish.Number(0, 23), wish.Number(0, 59),
               wish.Number(0, 59)) {
        const bool isKnown = GetUserLocale().language != u"English" || name_.starts_with("en");
        text = isKnown ? hands::WriteDate(name_, form, date) : CString();
        wish.Note("writes as in " + name_, text);
    }

private:
    std::string name_;
    UserLocale locale_;

public:
    hands::DateForm form;
    COleDateTime date;
    CString text;  ///< empty, where this form isn't known in that language
};

struct Writing {
    int lastShortYear = 0;  ///< two digits may stand for the hundred years up to this one; 0: for none
    bool hasNames = false;  ///< months may be written by their names
    CString dateSign;       ///< between the parts of a date; empty: any
};

/// Digits, a month's name, or AM and PM by their first letter or as a whole.
inline CString Write(Wish& wish, const Piece& piece, bool isPadded, const Writing& writing) {
    if (piece.letter == u't') {
        const CString& half = piece.number ? wish.Locale().afternoon : wish.Locale().morning;
        return wish.Maybe() ? half : half.Left(1);
    }
    if (piece.letter == u'M' && writing.hasNames && wish.Maybe()) {
        const auto month = static_cast<std::size_t>(piece.number - 1);
        CString name = wish.Pick({wish.Locale().monthNames[month], wish.Locale().shortMonthNames[month]});
        return wish.Maybe() ? name.TrimRight(u'.').MakeLower() : name.TrimRight(u'.');
    }
    const bool isNear = piece.number > writing.lastShortYear - 100 && piece.number <= writing.lastShortYear;
    const bool isShort = piece.letter == u'y' && isNear && wish.Maybe();
    CString text;
    text.Format(piece.letter == u'y' || isPadded ? u"%02d" : u"%d", isShort ? piece.number % 100 : piece.number);
    return text;
}

/// With signs between them.
inline CString WriteAll(Wish& wish, const std::vector<Piece>& pieces, const Writing& writing) {
    const CString dateSign =
        !writing.dateSign.IsEmpty() ? writing.dateSign : CString(wish.Pick({u"/", u".", u"-", u" "}));
    const bool isPadded = wish.Maybe();
    CString text;
    for (const Piece& piece : pieces) {
        if (!text.IsEmpty()) {
            const bool isOfDate = kDateLetters.find(piece.letter) != kDateLetters.npos;
            const bool isTime = piece.letter == u'm' || piece.letter == u's';
            text += isTime ? CString(u":") : isOfDate ? dateSign : CString(u" ");
        }
        text += Write(wish, piece, isPadded, writing);
    }
    return text;
}

}  // namespace user
