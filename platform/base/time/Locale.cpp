/*
 * Turns dates and times into text by pictures, and answers single questions about the user's
 * settings. `Settings` decides whose settings count, and the rest reads them through it. The `Try`
 * functions and `Lookup` give an optional text, which goes out in two ways: `Answer` makes it a
 * filled buffer and a length, or an error, and the functions that return a `CString` make a
 * failure an empty one. A locale source has to be set before the first read, since its answer is
 * kept.
 */
#include "platform/base/time/Locale.h"

#include <algorithm>
#include <chrono>
#include <optional>

#include "platform/base/system/LastError.h"
#include "platform/base/time/DateWords.h"
#include "platform/base/time/Picture.h"

namespace {

LocaleSettings (*readUserLocale)() = nullptr;

/// What `SetUserLocale` was given.
std::optional<LocaleSettings>& Chosen() {
    static std::optional<LocaleSettings> settings;
    return settings;
}

const LocaleSettings& Settings() {
    // Settings given by `SetUserLocale` win, even when those of the desktop were read before.
    if (Chosen()) {
        return *Chosen();
    }
    static const LocaleSettings plain;
    // The plain settings aren't kept as the answer: a source that is set later still gets its
    // turn. Once one has been read, another has no effect.
    if (!readUserLocale) {
        return plain;
    }
    // Any thread may be the first to write a date.
    static const LocaleSettings users = readUserLocale();
    return users;
}

/// With zeros in front. Exports write millions of them, so the format language is left out.
void AppendNumber(std::u16string& text, unsigned value, int digits) {
    constexpr unsigned kTen = 10;
    WCHAR units[16];
    WCHAR* const end = std::end(units);
    WCHAR* first = end;
    // Fills from the back, as the last digit comes out first. 5 with two digits writes "5"; the
    // value is then 0, but a digit is missing, hence "05". 0 with one digit gives "0".
    for (; first != units && (value > 0 || end - first < digits); value /= kTen) {
        *--first = static_cast<WCHAR>(u'0' + value % kTen);
    }
    text.append(first, end);
}

CString Number(unsigned value) {
    std::u16string text;
    AppendNumber(text, value, 1);
    return CString(text);
}

/// 0 is Sunday. None for a day that does not exist.
std::optional<std::size_t> WeekdayOf(const SYSTEMTIME& date) {
    // Reckoned from the date itself, so `wDayOfWeek` is not looked at. `ok` refuses a 30 February,
    // and years before 1601 lie before the first file time.
    const std::chrono::year_month_day day(std::chrono::year(date.wYear), std::chrono::month(date.wMonth),
                                          std::chrono::day(date.wDay));
    if (!day.ok() || date.wYear < 1601) {
        return std::nullopt;
    }
    return std::chrono::weekday(std::chrono::sys_days(day)).c_encoding();
}

/// Many languages have two forms: "5 мая", but "май 2026".
const CString& MonthName(std::size_t month, std::u16string_view picture) {
    const LocaleSettings& settings = Settings();
    // Looks through the whole picture for the number of the day, wherever it stands. "d MMMM"
    // takes the form within a date, "MMMM yyyy" the one that stands alone.
    while (!picture.empty()) {
        const PicturePiece piece = TakePiece(picture, kDateLetters);
        if (piece.letter == u'd' && piece.count <= 2) {
            return settings.monthNames[month];
        }
    }
    return settings.MonthAlone(month);
}

void AppendDatePart(std::u16string& text, const PicturePiece& piece, const SYSTEMTIME& date, std::size_t weekday,
                    std::u16string_view picture) {
    const LocaleSettings& settings = Settings();
    constexpr int kShortName = 3;
    const std::size_t month = date.wMonth - std::size_t{1};
    if (piece.letter == u'y') {
        // One or two letters mean the year within its century: 2005 is "5" for "y" and "05" for
        // "yy". From three on it is written whole.
        AppendNumber(text, piece.count < kShortName ? date.wYear % 100 : date.wYear, std::min(piece.count, 4));
    } else if (piece.count < kShortName) {
        AppendNumber(text, piece.letter == u'd' ? date.wDay : date.wMonth, piece.count);
    } else if (piece.letter == u'd') {
        text += (piece.count == kShortName ? settings.shortDayNames : settings.dayNames)[weekday].View();
    } else {
        text += (piece.count == kShortName ? settings.shortMonthNames[month] : MonthName(month, picture)).View();
    }
}

void AppendTimePart(std::u16string& text, const PicturePiece& piece, const SYSTEMTIME& time, DWORD flags) {
    const LocaleSettings& settings = Settings();
    const int digits = std::min(piece.count, 2);
    switch (piece.letter) {
        case u'h':
            if (!(flags & TIME_FORCE24HOURFORMAT)) {
                // Midnight and noon are both 12: hour 0 gives 11 % 12 + 1 = 12, hour 12 gives 23 %
                // 12 + 1 = 12, and hour 13 gives 24 % 12 + 1 = 1.
                return AppendNumber(text, (time.wHour + 11) % 12 + 1, digits);
            }
            [[fallthrough]];
        case u'H':
            return AppendNumber(text, time.wHour, digits);
        case u'm':
            return AppendNumber(text, time.wMinute, digits);
        case u's':
            return AppendNumber(text, time.wSecond, digits);
        default: {
            const CString& marker = time.wHour < 12 ? settings.morning : settings.afternoon;
            // "t" writes only the first unit, "tt" all of it. The marker may be empty, which
            // `substr` from 0 allows.
            text += marker.View().substr(0, piece.count == 1 ? 1 : std::u16string_view::npos);
        }
    }
}

// Nothing is written unless all of it fits, and with capacity 0 the buffer isn't touched. An empty
// text still answers 1, for its zero, which tells it from a failure.
int CopyOut(const CString& text, LPWSTR buffer, int capacity) {
    const int needed = text.GetLength() + 1;
    if (capacity == 0) {
        return needed;
    }
    if (capacity < needed) {
        return Fail(ERROR_INSUFFICIENT_BUFFER);
    }
    std::copy_n(text.GetString(), needed, buffer);
    return needed;
}

/// What stands between the fields. Where that changes from one to the next, as in "2024年2月29日", programs that put
/// dates and times together themselves get the usual sign.
CString SeparatorOf(const CString& picture, std::u16string_view letters, LPCTSTR usual) {
    std::u16string_view rest = picture.View();
    std::optional<CString> separator;
    CString sinceField;
    bool isBehindField = false;
    while (!rest.empty()) {
        const PicturePiece piece = TakePiece(rest, letters);
        if (!piece.letter) {
            sinceField += std::u16string_view(piece.text);
            continue;
        }
        // Only what stands between two fields is compared, not what comes before the first or
        // behind the last. "dd.MM.yyyy" has "." twice, so that is the answer; with a single field
        // it is the usual sign.
        if (isBehindField) {
            if (separator && *separator != sinceField) {
                return usual;
            }
            separator = sinceField;
        }
        isBehindField = true;
        sinceField.Empty();
    }
    return separator.value_or(usual);
}

// Without "t", so that the marker is mere text: the blank in "h:mm:ss tt" then stands behind the
// last field and doesn't compete with ":".
constexpr std::u16string_view kClockLetters = u"hHms";

CString Flag(bool isSet) {
    return isSet ? u"1" : u"0";
}

std::optional<CString> Lookup(LCTYPE kind) {
    const LocaleSettings& settings = Settings();
    switch (kind) {
        case LOCALE_SDECIMAL:
            return settings.decimalSign;
        case LOCALE_STHOUSAND:
            return settings.thousandsSign;
        case LOCALE_SDATE:
            return SeparatorOf(settings.shortDate, kDateLetters, u"/");
        case LOCALE_STIME:
            return SeparatorOf(settings.time, kClockLetters, u":");
        case LOCALE_SSHORTDATE:
            return settings.shortDate;
        case LOCALE_SLONGDATE:
            return settings.longDate;
        case LOCALE_STIMEFORMAT:
            return settings.time;
        // The place in "Mdy" is the answer: "dd.MM.yyyy" begins with d, which is 1.
        case LOCALE_IDATE:
            return Number(static_cast<unsigned>(
                std::u16string_view(u"Mdy").find(FirstLetterOf(settings.shortDate.View(), kDateLetters))));
        case LOCALE_IDAYLZERO:
            return Flag(settings.shortDate.Find(u"dd") >= 0);
        case LOCALE_ITIME:
            return Flag(FirstLetterOf(settings.time.View(), u"hH") == u'H');
        case LOCALE_ITLZERO:
            return Flag(settings.time.Find(u"HH") >= 0 || settings.time.Find(u"hh") >= 0);
        case LOCALE_ITIMEMARKPOSN:
            return Flag(FirstLetterOf(settings.time.View(), kTimeLetters) == u't');
        case LOCALE_S1159:
            return settings.morning;
        case LOCALE_S2359:
            return settings.afternoon;
        case LOCALE_SENGLANGUAGE:
            return settings.language;
        case LOCALE_SENGCOUNTRY:
            return settings.country;
        case LOCALE_IFIRSTDAYOFWEEK:
            return Number(settings.firstDayOfWeek);
        default:
            return std::nullopt;
    }
}

SYSTEMTIME Now() {
    SYSTEMTIME now;
    GetLocalTime(&now);
    return now;
}

// Only a first reservation: longer texts grow beyond it.
constexpr std::size_t kMostlyEnough = 31;

std::optional<CString> TryFormatDate(const SYSTEMTIME& date, DWORD flags, LPCWSTR picture) {
    // Comes first, as it also proves that the month is 1 to 12, which `AppendDatePart` needs for
    // its index.
    const std::optional<std::size_t> weekday = WeekdayOf(date);
    if (!weekday) {
        return std::nullopt;
    }
    // A picture that is given wins over `DATE_LONGDATE`. `whole` stays as it is while `rest`
    // shrinks, because `MonthName` has to see the fields on both sides.
    const std::u16string_view whole = picture                 ? std::u16string_view(picture)
                                      : flags & DATE_LONGDATE ? Settings().longDate.View()
                                                              : Settings().shortDate.View();
    std::u16string result;
    result.reserve(kMostlyEnough);
    for (std::u16string_view rest = whole; !rest.empty();) {
        const PicturePiece piece = TakePiece(rest, kDateLetters);
        result += piece.text;
        if (piece.letter) {
            AppendDatePart(result, piece, date, *weekday, whole);
        }
    }
    return CString(result);
}

std::optional<CString> TryFormatTime(const SYSTEMTIME& time, DWORD flags, LPCWSTR picture) {
    // Only the fields of the clock are checked; those of the date don't matter here.
    if (time.wHour > 23 || time.wMinute > 59 || time.wSecond > 59) {
        return std::nullopt;
    }
    const std::u16string_view whole = picture ? std::u16string_view(picture) : Settings().time.View();
    // Has to outlive the loop, whose view looks into it. Without flags nothing is left out, and
    // the copy is saved.
    const CString kept = flags ? LeaveOut(whole, flags) : CString();
    std::u16string result;
    result.reserve(kMostlyEnough);
    for (std::u16string_view rest = flags ? kept.View() : whole; !rest.empty();) {
        const PicturePiece piece = TakePiece(rest, kTimeLetters);
        result += piece.text;
        if (piece.letter) {
            AppendTimePart(result, piece, time, flags);
        }
    }
    return CString(result);
}

int Answer(const std::optional<CString>& text, LPWSTR buffer, int capacity) {
    return text ? CopyOut(*text, buffer, capacity) : Fail(ERROR_INVALID_PARAMETER);
}

}  // namespace

const LocaleSettings& GetUserLocale() {
    return Settings();
}

void SetUserLocale(const LocaleSettings& settings) {
    Chosen() = settings;
    // The date words are kept elsewhere and would stay those of the old language. They go only
    // after the new settings are in place.
    ForgetDateLanguage();
}

void SetLocaleSource(LocaleSettings (*read)()) {
    readUserLocale = read;
}

int GetLocaleInfo(LCID, LCTYPE kind, LPWSTR buffer, int capacity) {
    return Answer(Lookup(kind), buffer, capacity);
}

int GetDateFormat(LCID, DWORD flags, const SYSTEMTIME* date, LPCWSTR picture, LPWSTR buffer, int capacity) {
    return Answer(TryFormatDate(date ? *date : Now(), flags, picture), buffer, capacity);
}

int GetTimeFormat(LCID, DWORD flags, const SYSTEMTIME* time, LPCWSTR picture, LPWSTR buffer, int capacity) {
    return Answer(TryFormatTime(time ? *time : Now(), flags, picture), buffer, capacity);
}

CString GetLocaleText(LCTYPE kind) {
    return Lookup(kind).value_or(CString());
}

CString FormatDate(const SYSTEMTIME& date, DWORD flags, LPCWSTR picture) {
    return TryFormatDate(date, flags, picture).value_or(CString());
}

CString FormatTime(const SYSTEMTIME& time, DWORD flags, LPCWSTR picture) {
    return TryFormatTime(time, flags, picture).value_or(CString());
}
