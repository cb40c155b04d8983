#include "tools/gallery/Exhibits.h"
#include "tools/gallery/Library.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"

namespace gallery {

namespace {

CZavuCalendar& AddCalendar(Page& page, int width, int height) {
    auto& calendar = AddThemed<CZavuCalendar>(page, nullptr, width, height, WS_TABSTOP | WS_BORDER);
    Invariant(calendar, "the selected days lie within the limits", [&calendar] {
        CList<DATE> days;
        calendar.GetSelectedDates(days);
        return std::ranges::all_of(
            days, [&](COleDateTime day) { return day >= calendar.GetMinDate() && day <= calendar.GetMaxDate(); });
    });
    return calendar;
}

const ShownPage calendars(kLibrary, u"Calendars", [](Page& page) {
    const int today = dates::Today();
    page.Heading(u"One month, stretched; two months between limits");
    auto& one = AddCalendar(page, 230, 230);
    one.EnableFillMode();
    one.EnableTodayButton();
    one.EnableGradientCaption();
    one.SetDate(dates::At(today - 2));

    auto& two = AddCalendar(page, 304, 164);
    two.EnableTodayButton();
    two.SetFirstDayOfWeek(1);
    two.SetMinDate(dates::At(today - 10));
    two.SetMaxDate(dates::At(today + 80));

    page.Heading(u"Six months: drag over days, or over the numbers of weeks; Ctrl adds and takes away");
    auto& six = AddCalendar(page, 452, 262);
    six.EnableWeekNumbers();
    six.EnableMultipleSelection(TRUE, -1, TRUE);
    CArray<DATE> marked;
    for (int day = 1; day < 120; day += 9) {
        marked.Add(dates::At(today + day).m_dt);
        six.SetDateColor(dates::At(today + 3 * day), Red());
    }
    six.SetMarkedDates(marked);
    for (int day = 14; day < 19; ++day) {
        six.SelectDate(dates::At(today + day), TRUE);
    }
    AddCalendar(page, 156, 134).EnableWindow(FALSE);
});

}  // namespace

}  // namespace gallery
