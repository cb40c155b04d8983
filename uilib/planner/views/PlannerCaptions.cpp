/*
 * Turns day numbers, weeks and hours into caption texts, taking shorter date pictures where the
 * room is small. A caller fills an array with one of the Get...Formats functions, ChooseFormat
 * measures those pictures against the day boxes, and the winner then serves for the whole view.
 * ForMonthCell and ForWeek measure and choose by themselves. Widths are those of the font selected
 * in the device context, so it has to be selected before the call.
 */
#include "uilib/planner/views/PlannerCaptions.h"

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/planner/PlannerTypes.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/PlannerText.h"
#include "uilib/planner/views/PlannerLayout.h"

namespace captions {
namespace {

CString Format(int day, const CString& picture) {
    return FormatPlannerDate(dates::At(day), picture);
}

void Assign(CStringArray& formats, std::initializer_list<CString> pictures) {
    formats.RemoveAll();
    for (const CString& picture : pictures) {
        formats.Add(picture);
    }
}

void GetDayFormats(CStringArray& formats, DWORD flags, const CString& shortest) {
    // The line break parts the day's number from its name, which CZavuPlannerView::DrawDateCaption
    // draws as two texts. `shortest` plays no part here.
    if (flags & ZAVU_PLANNER_DRAW_SPLIT_CAPTIONS) {
        Assign(formats, {u"d\ndddd", u"d\nddd", u"d"});
    } else {
        Assign(formats, {u"dddd " + DayAndMonth(u"d", u"MMMM"), u"dddd " + DayAndMonth(u"d", u"MMM"),
                         u"ddd " + DayAndMonth(u"d", u"MMM"), shortest});
    }
}

}  // namespace

void GetDayColumnFormats(CStringArray& formats, DWORD flags) {
    GetDayFormats(formats, flags, DayAndMonth(u"d", u"M", GetDateSeparator()));
}

void GetDiaryFormats(CStringArray& formats, DWORD flags) {
    GetDayFormats(formats, flags, u"ddd d");
}

void GetWeekdayFormats(CStringArray& formats) {
    Assign(formats, {u"dddd", u"ddd"});
}

CString ChooseFormat(const CDC& dc, const CStringArray& formats, const CString& former, int firstDay,
                     std::span<const CRect> boxes, const std::function<bool(int, int)>& fits) {
    // The loop stops short of the last picture, which is the answer whether it fits or not. One
    // box that is too narrow rules a picture out for all days, so that the captions stay uniform.
    for (INT_PTR index = 0; index < formats.GetUpperBound(); ++index) {
        int fitting = 0;
        while (fitting < std::ssize(boxes) &&
               fits(dc.GetTextExtent(Format(firstDay + fitting, formats[index])).cx, boxes[fitting].Width())) {
            ++fitting;
        }
        if (fitting == std::ssize(boxes)) {
            return formats[index];
        }
    }
    return formats.IsEmpty() ? former : formats[formats.GetUpperBound()];
}

CString ForMonthCell(const CDC& dc, int day, bool isFirstCell, int width, DWORD flags) {
    constexpr int kMargin = 4;
    const bool isFirstOfMonth = dates::DayOfMonth(day) == 1;
    if (!isFirstCell && !isFirstOfMonth) {
        return Format(day, u"d");
    }
    // Only 1 January carries the year.
    const bool isNewYear = isFirstOfMonth && dates::MonthOfYear(dates::MonthOf(day)) == 1;
    const CString brief = DayAndMonth(u"d", u"MMM");
    const CString briefWithYear = isNewYear ? brief + u" yy" : brief;
    const CString full = DayAndMonth(u"d", u"MMMM") + (isNewYear ? u" yyyy" : u"");
    const auto pictures = (flags & ZAVU_PLANNER_DRAW_SPLIT_CAPTIONS) ? std::vector<CString>{briefWithYear, brief, u"d"}
                                                                     : std::vector<CString>{full, briefWithYear};
    CString text;
    // If no picture fits, the last one tried stays in the text although it is too wide.
    for (const CString& picture : pictures) {
        text = Format(day, picture);
        if (dc.GetTextExtent(text).cx <= width - GlobalData().Scale(kMargin)) {
            break;
        }
    }
    return text;
}

std::vector<CString> ForWeekdays(int firstDay, const CString& picture, bool halveWeekend) {
    std::vector<CString> names;
    for (int day = firstDay; day < firstDay + dates::kDaysPerWeek; ++day) {
        // Both days share one column, so Sunday is skipped: a week from Monday gives six names,
        // the last one like "Sat/Sun".
        if (halveWeekend && dates::Weekday(day) == kSaturday) {
            names.push_back(Format(day, u"ddd") + u"/" + Format(day + 1, u"ddd"));
            ++day;
        } else {
            names.push_back(Format(day, picture));
        }
    }
    return names;
}

CString ForWeek(const CDC& dc, int firstDay, int length) {
    // The sample may take two thirds of the length: if it is 80 pixels wide, it needs a length of
    // 120.
    const bool hasRoom = 3 * dc.GetTextExtent(u"AAA 00 - AAA 00").cx <= 2 * length;
    const CString withMonth = hasRoom ? DayAndMonth(u"d", u"MMM") : DayAndMonth(u"d", u"M", GetDateSeparator());
    const int lastDay = firstDay + dates::kDaysPerWeek - 1;
    const bool isOneMonth = dates::MonthOf(firstDay) == dates::MonthOf(lastDay);
    const bool isDayFirst = IsLocaleDayFirst();
    // Within one month the month stands once, at the outer end: "3 - 9 Mar" where the day comes
    // first, else "Mar 3 - 9".
    return Format(firstDay, isOneMonth && isDayFirst ? CString(u"d") : withMonth) + u" - " +
           Format(lastDay, isOneMonth && !isDayFirst ? CString(u"d") : withMonth);
}

void DrawUpwards(CDC& dc, const CString& text, const CRect& rect) {
    const CSize size = dc.GetTextExtent(text);
    const int left = rect.left + (rect.Width() - size.cy + 1) / 2;
    // Turned letters are not mirrored: they lie at the right of their point, which a mirrored view counts down.
    const int x = CZavuDrawManager::IsMirrored(dc) ? left + size.cy - 1 : left;
    // A text longer than the box starts at its bottom edge, so that clipping takes its end and not
    // its beginning.
    const int y = rect.bottom - std::max((rect.Height() - size.cx + 1) / 2, 0);
    dc.ExtTextOut(x, y, ETO_CLIPPED, &rect, text, nullptr);
}

int ClockHour(int hour) {
    // Adding 11 before the remainder and 1 after it turns 0 and 12 into 12, and 13 into 1.
    return IsLocale24HourTime() ? hour : (hour + kNoon - 1) % kNoon + 1;
}

CString ForHour(int hour) {
    CString text;
    if (hour % kNoon == 0 && !IsLocale24HourTime()) {
        text.Format(u"12 %s", GetTimeDesignator(hour < kNoon));
    } else {
        text.Format(u"%2d%s00", ClockHour(hour), GetTimeSeparator());
    }
    return text;
}

}  // namespace captions
