// With a month beside them, people go from day to day and take appointments along: each is on the day that was meant,
// at the time that it had.

#include "tests/hands/Wishes.h"
#include "tests/uilib/planner/Planner.h"
#include "uilib/planner/calendar/Calendar.h"

namespace {

// A planner showing the hours from 8 to 19 with a linked month calendar beside it, both children
// of the same owner. The calendar serves for going to a day and as a place to drop appointments
// on.
class DayWishes : public PlannerFixture {
protected:
    DayWishes() {
        owner.SetActiveWindow();
        planner.MoveWindow(0, 0, 300, 400);
        planner.SetViewHours(8, 19);
        calendar.Create(WS_CHILD | WS_VISIBLE, CRect(320, 0, 520, 180), &owner, 12);
        planner.SetCalendar(&calendar);
    }
    // Runs before the base class is torn down, so the calendar's window goes while its owner and
    // the planner still exist.
    ~DayWishes() override { calendar.DestroyWindow(); }

    CPoint DayInMonth(int day) {
        CRect place;
        EXPECT_TRUE(calendar.GetDayRect(2025, 3, day, place));
        return place.CenterPoint();
    }
    /// As a program does it when its user has clicked there.
    void GoTo(user::Wish& wish, int day) {
        wish.Click(calendar, DayInMonth(day), "the " + std::to_string(day) + ". of the month");
        planner.SetDateInterval(calendar.GetDate(), calendar.GetDate());
        EXPECT_EQ(dates::Day(planner.GetDate()), dates::Day(March(day)));
        user::Pump();
    }

    CZavuCalendar calendar;
};

TEST_F(DayWishes, EachAppointmentIsOnTheDayThatWasMeant) {
    const auto fulfil = [&](user::Wish& wish) {
        planner.RemoveAllAppointments();
        // Takes away the right-to-left layout that an earlier round may have set, then adds what
        // this round has drawn.
        planner.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        Lines wanted;
        const auto line = [](int day, int hour, const CString& text) {
            return LineOf(CZavuAppointment(March(day, hour), March(day, hour + 1), text));
        };
        struct Plan {
            int day, hour;
            CString text;
        };
        std::vector<Plan> plans;
        for (int count = wish.Number(1, 4); count > 0; --count) {
            // The text is the key by which an appointment is found again, so it must be unique: a
            // count of 4 gives E, D, C and B. The latest start is 16, which keeps the whole hour
            // within the visible ones.
            const Plan plan{wish.Number(3, 28), wish.Number(8, 16), CString(static_cast<WCHAR>(u'A' + count))};
            planner.Add(March(plan.day, plan.hour), March(plan.day, plan.hour + 1), plan.text);
            plans.push_back(plan);
        }
        for (int moves = wish.Number(1, 3); moves > 0; --moves) {
            // A reference, because the new day is written back below and a later move may take the
            // same appointment again.
            Plan& plan = plans[static_cast<std::size_t>(wish.Number(0, static_cast<int>(plans.size()) - 1))];
            const int day = wish.Number(3, 28);
            GoTo(wish, plan.day);
            const auto found = std::ranges::find_if(planner.GetQueryAppointments(), [&](const CZavuAppointment* each) {
                return each->GetDescription() == plan.text;
            });
            ASSERT_NE(found, planner.GetQueryAppointments().end()) << "not shown";
            const CPoint grip = MiddleOf(*found);
            wish.Note("wants " + line(plan.day, plan.hour, plan.text) + " on the " + std::to_string(day) + ".");
            // Two ways to the same result: dropping on the calendar's day, or cutting, going to
            // that day and pasting at the old hour. Either way the day changes and the hour stays.
            if (wish.Maybe()) {
                planner.DragMouse(grip, DayInMonth(day), &calendar);
            } else {
                // Cut works on the selection, so the click is needed just where the appointment is
                // not selected yet.
                if (!(*found)->IsSelected()) {
                    user::Click(planner, grip);
                }
                EXPECT_TRUE(planner.EditCut());
                GoTo(wish, day);
                user::Click(planner, planner.PointOf(March(day, plan.hour)));
                EXPECT_TRUE(planner.EditPaste());
            }
            plan.day = day;
            user::Pump();
            wanted.clear();
            for (const Plan& each : plans) {
                wanted.push_back(line(each.day, each.hour, each.text));
            }
            // All appointments are compared, not just the moved one, and both lists are sorted
            // because the order in the storage does not matter here.
            Lines there = planner.Stored();
            std::ranges::sort(there);
            std::ranges::sort(wanted);
            EXPECT_EQ(there, wanted);
        }
    };
    user::TryWishes(fulfil, 100);
}

}  // namespace
