// An appointment that somebody wants is there afterwards: on that day, from then to then, with that text.

#include <memory>

#include "platform/app/controls/Edit.h"
#include "tests/hands/Wishes.h"
#include "tests/uilib/planner/Planner.h"

namespace {

class PlannerWishes : public PlannerFixture {
protected:
    static constexpr int kFirstHour = 8;
    static constexpr int kRows = 20;  ///< of half an hour

    /// A row's start on one of the days that are shown.
    static COleDateTime At(int day, int row) { return March(day, kFirstHour + row / 2, row % 2 * 30); }

    /// Somewhere on the line at which the cursor offers to pull.
    CPoint EdgeOf(user::Wish& wish, const CZavuAppointment& appointment, int edge) {
        const CRect place = appointment.GetVisibleDrawRect();
        const CPoint middle = place.CenterPoint();
        const bool isUpright = edge == ZAVU_PLANNER_HT_APPOINTMENT_LEFT || edge == ZAVU_PLANNER_HT_APPOINTMENT_RIGHT;
        std::vector<CPoint> points;
        for (int way = -4; way < (isUpright ? place.Width() : place.Height()) + 4; ++way) {
            const CPoint point = isUpright ? CPoint(place.left + way, middle.y) : CPoint(middle.x, place.top + way);
            if (planner.HitTest(point) == edge) {
                points.push_back(point);
            }
        }
        return wish.Pick(points);
    }
    /// The whole days of the only appointment.
    void PullDays(user::Wish& wish, int edge, int day) {
        const bool isStart = edge == ZAVU_PLANNER_HT_APPOINTMENT_LEFT;
        wish.Note((isStart ? "pulls the first day to " : "pulls the last day to ") + std::to_string(day));
        const CPoint from = EdgeOf(wish, *planner.Shown(0), edge);
        user::Drag(planner, from, CPoint(planner.PointOf(March(day)).x, from.y));
    }
    void Pull(user::Wish& wish, int edge, const COleDateTime& row) {
        wish.Note(std::string("pulls the ") + (edge == ZAVU_PLANNER_HT_APPOINTMENT_TOP ? "beginning" : "end") + " to " +
                  ToUtf8(row.Format(u"%H:%M")));
        user::Drag(planner, EdgeOf(wish, *planner.Shown(0), edge), planner.PointOf(row));
    }
    void MoveTo(user::Wish& wish, const COleDateTime& start) {
        CZavuAppointment* const appointment = planner.Shown(0);
        if (appointment->GetStart() == start) {
            return;
        }
        if (wish.Maybe(3)) {
            wish.Note("cuts it, and pastes it at " + ToUtf8(start.Format(u"%d %H:%M")));
            // A second click would be for its text.
            if (!appointment->IsSelected()) {
                user::Click(planner, MiddleOf(appointment));
            }
            EXPECT_TRUE(planner.EditCut());
            user::Click(planner, planner.PointOf(start));
            EXPECT_TRUE(planner.EditPaste());
            return;
        }
        wish.Note("drags it to " + ToUtf8(start.Format(u"%d %H:%M")));
        // By any of its rows, each of which goes as far.
        const CPoint grip = MiddleOf(appointment);
        const CSize way = planner.PointOf(start) - planner.PointOf(appointment->GetStart());
        planner.DragMouse(grip, grip + way);
    }
    void Describe(user::Wish& wish, const CString& text) {
        CZavuAppointment* const appointment = planner.Shown(0);
        planner.SelectAppointment(appointment);
        planner.GetCurrentView()->EditAppointment(appointment);
        wish.Enter(::GetFocus(), text);
        if (wish.Maybe(3)) {
            wish.Click(other, user::MiddleOf(other), "another control");
        } else if (wish.Maybe()) {
            wish.Click(planner, planner.PointOf(At(11, kRows + 1)), "another time");
        } else {
            wish.Keys(std::vector{wish.Pick({VK_RETURN, VK_TAB})});
        }
    }

    CEdit other;
};

TEST_F(PlannerWishes, AnAppointmentIsAsItWasWanted) {
    other.Create(WS_CHILD | WS_VISIBLE, CRect(600, 0, 700, 24), &owner, 11);
    owner.SetActiveWindow();
    planner.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_30);
    // Small, since most of the time goes into painting.
    planner.MoveWindow(0, 0, 220, 480);
    user::TryWishes([&](user::Wish& wish) {
        planner.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        planner.SetViewHours(kFirstHour, kFirstHour + kRows / 2 + 1);
        planner.SetDateInterval(March(11), March(13));
        const auto wishTime = [&] {
            const int first = wish.Number(0, kRows - 1);
            const int day = wish.Number(11, 13);
            return std::pair(At(day, first), At(day, wish.Number(first + 1, kRows)));
        };
        const auto [oldStart, oldFinish] = wishTime();
        const auto [start, finish] = wishTime();
        const COleDateTimeSpan row(0, 0, 30, 0);
        CString text(wish.Pick({u"Lunch", u"Call Omar at 9", u"x"}));
        planner.Add(oldStart, oldFinish, u"Old text");
        user::Pump();
        wish.Note("has " + ToUtf8(oldStart.Format(u"%d %H:%M") + oldFinish.Format(u" to %H:%M")));
        wish.Note("wants " + ToUtf8(start.Format(u"%d %H:%M") + finish.Format(u" to %H:%M")), text);

        const bool isTextFirst = wish.Maybe();
        if (isTextFirst) {
            Describe(wish, text);
        }
        // Moved by its beginning, it may reach beyond the day's last hour, so it is made short first.
        if (dates::Day(oldStart) != dates::Day(start) || wish.Maybe()) {
            if (oldFinish != oldStart + row) {
                Pull(wish, ZAVU_PLANNER_HT_APPOINTMENT_BOTTOM, oldStart);
            }
            MoveTo(wish, start);
            if (finish != start + row) {
                Pull(wish, ZAVU_PLANNER_HT_APPOINTMENT_BOTTOM, finish - row);
            }
        } else if (start < oldFinish) {
            if (start != oldStart) {
                Pull(wish, ZAVU_PLANNER_HT_APPOINTMENT_TOP, start);
            }
            if (finish != oldFinish) {
                Pull(wish, ZAVU_PLANNER_HT_APPOINTMENT_BOTTOM, finish - row);
            }
        } else {
            if (finish != oldFinish) {
                Pull(wish, ZAVU_PLANNER_HT_APPOINTMENT_BOTTOM, finish - row);
            }
            Pull(wish, ZAVU_PLANNER_HT_APPOINTMENT_TOP, start);
        }
        if (!isTextFirst) {
            Describe(wish, text);
        }
        ASSERT_EQ(planner.GetQueryAppointmentsCount(), 1);
        const CZavuAppointment& there = *planner.Shown(0);
        EXPECT_EQ(std::pair(there.GetStart(), there.GetFinish()), std::pair(start, finish));
        EXPECT_EQ(ToUtf8(there.GetDescription()), ToUtf8(text));
        planner.RemoveAllAppointments();
    });
}

TEST_F(PlannerWishes, AHolidayLastsForTheDaysThatWereWanted) {
    owner.SetActiveWindow();
    planner.MoveWindow(0, 0, 420, 300);
    user::TryWishes(
        [&](user::Wish& wish) {
            constexpr int kFirst = 10;
            constexpr int kLast = 14;
            planner.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
            const bool isMonth = wish.Maybe();
            isMonth ? planner.SetDateInterval(March(3), March(30))
                    : planner.SetDateInterval(March(kFirst), March(kLast));
            const auto wishDays = [&] {
                const int first = wish.Number(kFirst, kLast);
                return std::pair(first, wish.Number(first, kLast));
            };
            const auto [oldFirst, oldLast] = wishDays();
            const auto wanted = wishDays();
            auto* const holiday = new CZavuAppointment(March(oldFirst), March(oldLast), u"Holiday");
            holiday->SetAllDay(TRUE);
            planner.Add(holiday);
            user::Pump();
            const auto days = [](const std::pair<int, int>& range) {
                return std::to_string(range.first) + " to " + std::to_string(range.second);
            };
            wish.Note((isMonth ? "has in a month " : "has ") + days({oldFirst, oldLast}) + ", wants " + days(wanted));

            int nowLast = oldLast;
            if (wish.Maybe() && wanted.first + oldLast - oldFirst <= kLast) {
                wish.Note("drags it");
                const int height = MiddleOf(planner.Shown(0)).y;
                if (wanted.first != oldFirst) {
                    planner.DragMouse({planner.PointOf(March(oldFirst)).x, height},
                                      {planner.PointOf(March(wanted.first)).x, height});
                }
                nowLast = wanted.first + oldLast - oldFirst;
            } else if (wanted.first > oldLast) {
                PullDays(wish, ZAVU_PLANNER_HT_APPOINTMENT_RIGHT, nowLast = wanted.second);
                PullDays(wish, ZAVU_PLANNER_HT_APPOINTMENT_LEFT, wanted.first);
            } else if (wanted.first != oldFirst) {
                PullDays(wish, ZAVU_PLANNER_HT_APPOINTMENT_LEFT, wanted.first);
            }
            if (wanted.second != nowLast) {
                PullDays(wish, ZAVU_PLANNER_HT_APPOINTMENT_RIGHT, wanted.second);
            }
            ASSERT_EQ(planner.GetQueryAppointmentsCount(), 1);
            const CZavuAppointment& there = *planner.Shown(0);
            EXPECT_TRUE(there.IsAllDay());
            EXPECT_EQ(std::pair(there.GetStart(), there.GetFinish()),
                      std::pair(March(wanted.first), March(wanted.second)));
            planner.RemoveAllAppointments();
        },
        100);
}

TEST_F(PlannerWishes, OfSeveralAppointmentsEachIsWhereItWasWanted) {
    owner.SetActiveWindow();
    planner.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_30);
    planner.MoveWindow(0, 0, 480, 480);
    planner.SetViewHours(kFirstHour, kFirstHour + kRows / 2 + 1);
    user::TryWishes(
        [&](user::Wish& wish) {
            planner.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
            const bool isMonth = wish.Maybe(3);
            isMonth ? planner.SetDateInterval(March(3), March(30)) : planner.SetDateInterval(March(11), March(13));
            Lines wanted;
            const auto line = [](const COleDateTime& start, const COleDateTime& finish, const CString& text) {
                return ToUtf8((start.Format(u"%d %H:%M-") + finish.Format(u"%d %H:%M ") + text).View());
            };
            for (int count = wish.Number(1, 4); count > 0; --count) {
                const int day = wish.Number(11, 13);
                const int row = wish.Number(0, kRows - 4);
                const COleDateTime start = At(day, row);
                const COleDateTime finish = At(day, row + wish.Number(1, 4));
                const CString text(static_cast<WCHAR>(u'A' + count));
                planner.Add(start, finish, text);
                wanted.push_back(line(start, finish, text));
            }
            user::Pump();
            wish.Note((isMonth ? "has in a month " : "has ") + testing::PrintToString(wanted));
            for (int steps = wish.Number(1, 4); steps > 0 && planner.GetQueryAppointmentsCount() > 0; --steps) {
                CZavuAppointment& meant = *planner.Shown(wish.Number(0, planner.GetQueryAppointmentsCount() - 1));
                const COleDateTime start = meant.GetStart();
                const COleDateTimeSpan length = meant.GetFinish() - start;
                const CString text = meant.GetDescription();
                const std::string before = line(start, meant.GetFinish(), text);
                // In a month it keeps its time.
                const int day = wish.Number(11, 13);
                const COleDateTime target =
                    isMonth ? March(day, start.GetHour(), start.GetMinute()) : At(day, wish.Number(0, kRows - 4));
                const std::string after = line(target, target + length, text);
                const CPoint grip = MiddleOf(&meant);
                const CPoint place = isMonth
                                         ? planner.PointOf(March(day)) + (grip - planner.PointOf(March(start.GetDay())))
                                         : grip + (planner.PointOf(target) - planner.PointOf(start));
                const int way = wish.Number(1, 3);
                if (way == 1) {
                    wish.Note("deletes " + before);
                    if (!meant.IsSelected()) {
                        user::Click(planner, grip);
                    }
                    planner.RemoveSelectedAppointments();
                    wanted.erase(std::ranges::find(wanted, before));
                } else if (target != start) {
                    const bool isCopy = way == 2;
                    wish.Note((isCopy ? "copies " : "moves ") + before + " to " + after);
                    std::unique_ptr<user::HeldKey> held;
                    if (isCopy) {
                        held = std::make_unique<user::HeldKey>(VK_CONTROL);
                    } else {
                        wanted.erase(std::ranges::find(wanted, before));
                    }
                    planner.DragMouse(grip, place);
                    wanted.push_back(after);
                }
                Lines there = planner.Stored();
                std::ranges::sort(there);
                std::ranges::sort(wanted);
                EXPECT_EQ(there, wanted);
                if (there != wanted) {
                    break;
                }
            }
            planner.RemoveAllAppointments();
        },
        100);
}

}  // namespace
