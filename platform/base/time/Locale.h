#pragma once

#include <array>
#include <functional>
#include <memory>

#include "platform/base/text/String.h"
#include "platform/base/time/SystemTime.h"

class TextOrder;
struct DateLanguage;

/// How a user writes dates, times and numbers, and sorts texts. As it is made: American English.
///
/// Pictures have d dd ddd dddd (day, its name), M MM MMM MMMM, y yy yyyy, h hh H HH (12 and 24 hours), m mm s ss, t tt
/// (morning or afternoon) and text in single quotes; all else stands as it is.
struct LocaleSettings {
    CString language = u"English";  ///< in English, as the next one
    CString country = u"United States";
    CString shortDate = u"M/d/yyyy";
    CString longDate = u"dddd, MMMM d, yyyy";
    CString time = u"h:mm:ss tt";
    CString morning = u"AM";  ///< may be empty, as may the next one
    CString afternoon = u"PM";
    std::array<CString, 7> dayNames = {u"Sunday",   u"Monday", u"Tuesday", u"Wednesday",
                                       u"Thursday", u"Friday", u"Saturday"};
    std::array<CString, 7> shortDayNames = {u"Sun", u"Mon", u"Tue", u"Wed", u"Thu", u"Fri", u"Sat"};
    /// For the columns of a calendar. Empty: the first letters of the short ones, which many languages begin alike.
    std::array<CString, 7> narrowDayNames;
    std::array<CString, 12> monthNames = {u"January", u"February", u"March",     u"April",   u"May",      u"June",
                                          u"July",    u"August",   u"September", u"October", u"November", u"December"};
    std::array<CString, 12> shortMonthNames = {u"Jan", u"Feb", u"Mar", u"Apr", u"May", u"Jun",
                                               u"Jul", u"Aug", u"Sep", u"Oct", u"Nov", u"Dec"};
    /// The months by themselves, as over a calendar, where a date has them in another form. Empty: they are the same.
    std::array<CString, 12> monthNamesAlone;
    int firstDayOfWeek = 6;  ///< 0 is Monday
    CString decimalSign = u".";
    CString thousandsSign = u",";
    std::shared_ptr<const TextOrder> order;  ///< null: a plain one
    /// All that the language has in its dates, read when the first is typed. Empty: what is above.
    std::function<DateLanguage()> dateLanguage;

    CString NarrowDay(std::size_t day) const {
        return narrowDayNames[day].IsEmpty() ? shortDayNames[day].Left(1) : narrowDayNames[day];
    }
    const CString& MonthAlone(std::size_t month) const {
        return monthNamesAlone[month].IsEmpty() ? monthNames[month] : monthNamesAlone[month];
    }
};

/// The settings that the desktop knows. Plain ones where there is none.
const LocaleSettings& GetUserLocale();
/// Who reads them, when they are first needed.
void SetLocaleSource(LocaleSettings (*read)());
/// For tests: others for all that follows.
void SetUserLocale(const LocaleSettings& settings);

inline constexpr LCID LOCALE_USER_DEFAULT = 0x400;

using LCTYPE = DWORD;
inline constexpr LCTYPE LOCALE_SDECIMAL = 0xE;
inline constexpr LCTYPE LOCALE_STHOUSAND = 0xF;
inline constexpr LCTYPE LOCALE_SDATE = 0x1D;  ///< between the parts of a date
inline constexpr LCTYPE LOCALE_STIME = 0x1E;  ///< between the parts of a time
inline constexpr LCTYPE LOCALE_SSHORTDATE = 0x1F;
inline constexpr LCTYPE LOCALE_SLONGDATE = 0x20;
inline constexpr LCTYPE LOCALE_IDATE = 0x21;      ///< first part of a date: 0 month, 1 day, 2 year
inline constexpr LCTYPE LOCALE_ITIME = 0x23;      ///< 0 twelve hours, 1 twenty-four
inline constexpr LCTYPE LOCALE_ITLZERO = 0x25;    ///< 1: hours have two digits
inline constexpr LCTYPE LOCALE_IDAYLZERO = 0x26;  ///< 1: days have two digits
inline constexpr LCTYPE LOCALE_S1159 = 0x28;
inline constexpr LCTYPE LOCALE_S2359 = 0x29;
inline constexpr LCTYPE LOCALE_SENGLANGUAGE = 0x1001;
inline constexpr LCTYPE LOCALE_SENGCOUNTRY = 0x1002;
inline constexpr LCTYPE LOCALE_STIMEFORMAT = 0x1003;
inline constexpr LCTYPE LOCALE_ITIMEMARKPOSN = 0x1005;  ///< morning and afternoon: 0 behind, 1 before the time
inline constexpr LCTYPE LOCALE_IFIRSTDAYOFWEEK = 0x100C;

inline constexpr DWORD DATE_SHORTDATE = 0x1;
inline constexpr DWORD DATE_LONGDATE = 0x2;
inline constexpr DWORD TIME_NOMINUTESORSECONDS = 0x1;
inline constexpr DWORD TIME_NOSECONDS = 0x2;
inline constexpr DWORD TIME_NOTIMEMARKER = 0x4;
inline constexpr DWORD TIME_FORCE24HOURFORMAT = 0x8;

// These fill a buffer of `capacity` units and answer the length with the zero; without a buffer (capacity 0) only that;
// 0, and the last error, if it does not fit or cannot be done. The locale is always the user's.

int GetLocaleInfo(LCID locale, LCTYPE kind, LPWSTR buffer, int capacity);
/// Null in the place of the date is today. Without a picture it is the user's short one, or the long one by `flags`.
int GetDateFormat(LCID locale, DWORD flags, const SYSTEMTIME* date, LPCWSTR picture, LPWSTR buffer, int capacity);
/// The flags also work on a picture that is given: parts go with the separators before them.
int GetTimeFormat(LCID locale, DWORD flags, const SYSTEMTIME* time, LPCWSTR picture, LPWSTR buffer, int capacity);

/// The three as texts; empty where they fail.
CString GetLocaleText(LCTYPE kind);
CString FormatDate(const SYSTEMTIME& date, DWORD flags = 0, LPCWSTR picture = nullptr);
CString FormatTime(const SYSTEMTIME& time, DWORD flags = 0, LPCWSTR picture = nullptr);
