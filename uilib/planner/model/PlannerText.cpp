/*
 * Turns dates and times into text by building format pictures from the user's locale settings and
 * passing them to FormatTime and FormatDate. The settings are asked for on each call and not kept
 * here. FormatInterval and FormatAppointmentTime build on FormatPlannerTime, which leaves the
 * picture to TimePicture unless the default format is wanted.
 */
#include "uilib/planner/model/PlannerText.h"

#include "uilib/planner/calendar/Dates.h"

namespace {

bool IsLocaleFlag(LCTYPE kind) {
    return GetLocaleText(kind) == u"1";
}

// Quotes make the formatter copy letters instead of reading them as fields: a separator "h"
// becomes "'h'". Quotes inside the text are doubled, and empty text stays empty.
CString Quoted(CString text) {
    text.Replace(u"'", u"''");
    return text.IsEmpty() ? text : u'\'' + text + u'\'';
}

// For 9 o'clock with a 12-hour clock, ":" as separator, no leading zero and TIME_NOSECONDS, the
// picture is h':'mm'AM'.
CString TimePicture(int hour, DWORD flags) {
    const bool is24Hours = (flags & TIME_FORCE24HOURFORMAT) || IsLocale24HourTime();
    CString picture(is24Hours ? u'H' : u'h', IsLocaleFlag(LOCALE_ITLZERO) ? 2 : 1);
    const CString separator = Quoted(GetTimeSeparator());
    if ((flags & TIME_NOMINUTESORSECONDS) == 0) {
        picture += separator + u"mm";
        if ((flags & TIME_NOSECONDS) == 0) {
            picture += separator + u"ss";
        }
    }
    if (is24Hours || (flags & TIME_NOTIMEMARKER)) {
        return picture;
    }
    const CString designator = Quoted(GetTimeDesignator(hour < 12));
    return IsLocaleFlag(LOCALE_ITIMEMARKPOSN) ? designator + picture : picture + designator;
}

}  // namespace

CString FormatPlannerTime(const COleDateTime& time, DWORD flags, BOOL defaultFormat) {
    if (!dates::IsValid(time)) {
        return {};
    }
    const SYSTEMTIME fields = dates::Fields(time);
    // TimePicture has already worked the flags into the picture, so 0 is passed along with it.
    return defaultFormat ? FormatTime(fields, flags) : FormatTime(fields, 0, TimePicture(fields.wHour, flags));
}

CString FormatAppointmentTime(const COleDateTime& time) {
    return FormatPlannerTime(time).MakeLower();
}

CString FormatPlannerDate(const COleDateTime& date, const CString& picture) {
    return dates::IsValid(date) ? FormatDate(dates::Fields(date), 0, picture) : CString();
}

CString FormatInterval(const COleDateTime& start, const COleDateTime& end) {
    const CString picture = DayAndMonth(IsLocaleDayLeadingZero() ? u"dd" : u"d", u"MMM") + u"   ";
    const CString endDate = dates::WholeDays(start, end) != 0 ? FormatPlannerDate(end, picture) : CString();
    return FormatPlannerDate(start, picture) + FormatPlannerTime(start) + u" - " + endDate + FormatPlannerTime(end);
}

CString DayAndMonth(const CString& day, const CString& month, const CString& separator) {
    return IsLocaleDayFirst() ? day + separator + month : month + separator + day;
}

BOOL IsLocale24HourTime() {
    return IsLocaleFlag(LOCALE_ITIME);
}

BOOL IsLocaleDayFirst() {
    // The setting is 1 for day-month-year; year-first locales, which have 2, count as month first.
    return IsLocaleFlag(LOCALE_IDATE);
}

BOOL IsLocaleDayLeadingZero() {
    return IsLocaleFlag(LOCALE_IDAYLZERO);
}

CString GetTimeDesignator(BOOL morning) {
    return GetLocaleText(morning ? LOCALE_S1159 : LOCALE_S2359);
}

CString GetTimeSeparator() {
    return GetLocaleText(LOCALE_STIME);
}

CString GetDateSeparator() {
    return GetLocaleText(LOCALE_SDATE);
}
