/*
 * Draws a month calendar's settings and up to four day ranges, carries the ranges out with clicks
 * and drags, and compares what the calendar reports as selected with a set that is kept alongside.
 * Both sides code a day as month * 100 + day, so 3 April is 403 and the sets can be compared
 * directly. A range goes into the expected set before the mouse acts, and one that would touch an
 * expected day is left out.
 */
#include <algorithm>
#include <set>

#include "platform/controls/StandardControls.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/controls/Host.h"
#include "uilib/planner/calendar/Calendar.h"

namespace {

/// Of a leap year, so that February counts, too.
COleDateTime DayOf(int month, int day) {
    return {2024, month, day, 0, 0, 0};
}

TEST(CalendarWishes, TheDaysAreSelectedThatWereWanted) {
    controls::RegisterStandardControls();
    Host host;
    user::TryWishes([&](user::Wish& wish) {
        CZavuCalendar calendar;
        calendar.EnableMultipleSelection();
        calendar.SetFirstDayOfWeek(wish.Number(0, 6));
        calendar.EnableWeekNumbers(wish.Maybe());
        // Ends at 11 because a range may lie in the month after it, which has to exist in the same
        // year.
        const int month = wish.Number(1, 11);
        calendar.SetDate(DayOf(month, wish.Number(1, 28)));
        calendar.Create(WS_CHILD | WS_VISIBLE, CRect(), &host, 1);
        calendar.ModifyStyleEx(0, wish.ExStyle());
        const CSize size = calendar.CalcWindowSize();
        // Twice the calculated width, since GetDayRect has to find days of this month and of the
        // next one.
        calendar.MoveWindow(0, 0, 2 * size.cx, size.cy);
        const auto cellOf = [&](int of, int day) {
            CRect cell;
            EXPECT_TRUE(calendar.GetDayRect(2024, of, day, cell));
            return cell.CenterPoint();
        };

        std::set<int> wanted;
        const int ranges = wish.Number(1, 4);
        for (int count = 0; count < ranges; ++count) {
            const int of = month + wish.Number(0, 1);
            const int length = CZavuCalendar::GetMaxMonthDay(of, 2024);
            int from = wish.Number(1, length);
            int to = wish.Maybe() ? from : wish.Number(1, length);
            // These are references to from and to, which must therefore be named variables. The
            // drag below still goes from from to to, so 20 to 5 is dragged backwards while 5 to 20
            // is expected.
            const auto [first, last] = std::minmax(from, to);
            // A day that is selected already would be taken back.
            if (std::ranges::any_of(wanted,
                                    [&](int day) { return day >= of * 100 + first && day <= of * 100 + last; })) {
                continue;
            }
            for (int day = first; day <= last; ++day) {
                wanted.insert(of * 100 + day);
            }
            wish.Note("wants " + std::to_string(of) + "/" + std::to_string(from) + " to " + std::to_string(to) +
                      ", too");
            // The first range cannot be skipped, as wanted is still empty, so it is the one made
            // without Ctrl. For later ones the key is held until the end of the loop body, so that
            // they add to the selection.
            const std::unique_ptr<user::HeldKey> control(count == 0 ? nullptr : new user::HeldKey(VK_CONTROL));
            if (from == to) {
                wish.Click(calendar, cellOf(of, from), "the day");
            } else {
                user::Drag(calendar, cellOf(of, from), cellOf(of, to));
            }
        }
        CList<DATE> days;
        calendar.GetSelectedDates(days);
        std::set<int> selected;
        for (const COleDateTime day : days) {
            selected.insert(day.GetMonth() * 100 + day.GetDay());
        }
        EXPECT_EQ(selected, wanted);
    });
}

}  // namespace
