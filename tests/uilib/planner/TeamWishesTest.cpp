// What people plan for others stands in the column of the one whom they meant, and one day of a series can go its own
// way.

#include <memory>

#include "tests/hands/Wishes.h"
#include "tests/uilib/planner/Planner.h"

namespace {

constexpr int kFirstHour = 8;
constexpr int kRows = 20;  ///< of half an hour
constexpr int kFirstDay = 11;
constexpr int kLastDay = 12;

COleDateTime At(int day, int row) {
    return March(day, kFirstHour + row / 2, row % 2 * 30);
}

/// Where somebody wants an appointment to be.
struct Place {
    UINT person;
    int day;
    int row;
    COleDateTime Start() const { return At(day, row); }
};

class TeamWishes : public PlannerFixture {
protected:
    TeamWishes() {
        owner.SetActiveWindow();
        planner.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_30);
        // Small, since most of the time goes into painting.
        planner.MoveWindow(0, 0, 500, 480);
        planner.SetViewHours(kFirstHour, kFirstHour + kRows / 2 + 1);
        people = &planner.UseTeam();
        planner.SetDateInterval(March(kFirstDay), March(kLastDay));
        planner.SetType(ZAVU_PLANNER_TYPE_MULTI);
        planner.SetDateInterval(March(kFirstDay), March(kLastDay));
    }

    static std::string Line(UINT person, const COleDateTime& start, const COleDateTime& finish, const CString& text) {
        return std::to_string(person) + ": " + LineOf(CZavuAppointment(start, finish, text));
    }
    Lines Stored() const {
        Lines lines;
        for (const UINT person : {1, 2}) {
            for (const std::string& line : Query(*people->GetStorage(person))) {
                lines.push_back(std::to_string(person) + ": " + line);
            }
        }
        std::ranges::sort(lines);
        return lines;
    }
    static Place PickPlace(user::Wish& wish, int length) {
        return {static_cast<UINT>(wish.Number(1, 2)), wish.Number(kFirstDay, kLastDay), wish.Number(0, kRows - length)};
    }
    CPoint PointOf(const Place& place) {
        const UINT current = planner.GetCurrentResourceID();
        planner.SetCurrentResourceID(place.person, FALSE);
        const CPoint point = planner.PointOf(place.Start());
        planner.SetCurrentResourceID(current, FALSE);
        return point;
    }

    // ---- the program ----

    void Reset(user::Wish& wish) {
        planner.RemoveAllAppointments();
        for (const UINT person : {1, 2}) {
            people->GetStorage(person)->RemoveAll();
        }
        planner.ModifyStyleEx(WS_EX_LAYOUTRTL, wish.ExStyle());
        wanted.clear();
        made = 0;
        for (int count = wish.Number(0, 2); count > 0; --count) {
            const int length = wish.Number(1, 4);
            const Place place = PickPlace(wish, length);
            Add(place.person, place.Start(), At(place.day, place.row + length));
        }
        if (wish.Maybe()) {
            const UINT person = static_cast<UINT>(wish.Number(1, 2));
            CZavuAppointment* const series = NewSeries(March(kFirstDay), 2, NewText());
            series->SetResourceID(person);
            planner.Add(series);
            for (int day = kFirstDay; day <= kLastDay; ++day) {
                wanted.push_back(Line(person, March(day, 9), March(day, 10), series->GetDescription()));
            }
        }
        planner.QueryAppointments();
        planner.Redraw();
        user::Pump();
        wish.Note("has " + testing::PrintToString(wanted));
    }
    CString NewText() { return CString(static_cast<WCHAR>(u'A' + made++)); }
    void Add(UINT person, const COleDateTime& start, const COleDateTime& finish) {
        auto* const appointment = new CZavuAppointment(start, finish, NewText());
        appointment->SetResourceID(person);
        wanted.push_back(Line(person, start, finish, appointment->GetDescription()));
        planner.Add(appointment);
    }

    // ---- the user ----

    /// Selects a time, and wants something new there.
    void Create(user::Wish& wish) {
        const int length = wish.Number(1, 4);
        const Place place = PickPlace(wish, length);
        const Place last = {place.person, place.day, place.row + length - 1};
        const COleDateTime finish = At(place.day, place.row + length);
        // On an appointment that would select or move that.
        const auto isFree = [&](const Place& at) { return planner.HitTest(PointOf(at)) == ZAVU_PLANNER_HT_CLIENT; };
        if (!isFree(place) || !isFree(last)) {
            return;
        }
        wish.Note("wants something new at " + Line(place.person, place.Start(), finish, u""));
        if (wish.Maybe()) {
            const bool isUpward = wish.Maybe();
            user::Drag(planner, PointOf(isUpward ? last : place), PointOf(isUpward ? place : last));
        } else {
            wish.Click(planner, PointOf(place), "its beginning");
            for (int row = 1; row < length; ++row) {
                wish.Keys({VK_SHIFT, VK_DOWN});
            }
        }
        const auto [first, end] = std::minmax({planner.GetSelectionStart(), planner.GetSelectionEnd()});
        EXPECT_EQ(planner.GetCurrentResourceID(), place.person);
        EXPECT_EQ(std::pair(first, dates::AddSeconds(end, 1)), std::pair(place.Start(), finish));
        Add(place.person, place.Start(), finish);
    }
    void Change(user::Wish& wish, CZavuAppointment& meant) {
        const COleDateTime start = meant.GetStart();
        const COleDateTime finish = meant.GetFinish();
        const UINT person = meant.GetResourceID();
        const Place now = {person, start.GetDay(), (start.GetHour() - kFirstHour) * 2 + start.GetMinute() / 30};
        const CString text = meant.GetDescription();
        const std::string before = Line(person, start, finish, text);
        const auto replace = [&](const std::string& after) {
            wanted.erase(std::ranges::find(wanted, before));
            wanted.push_back(after);
        };
        const CPoint grip = MiddleOf(&meant);
        const int way = wish.Number(1, 7);
        if (way == 1) {
            wish.Note("deletes " + before);
            if (!meant.IsSelected()) {
                user::Click(planner, grip);
            }
            planner.RemoveSelectedAppointments();
            wanted.erase(std::ranges::find(wanted, before));
        } else if (way == 2) {
            const CString other = text + wish.Pick({u" at 9", u"a", u", too"});
            wish.Note("renames " + before + " to", other);
            planner.ClearAppointmentSelection();
            planner.SelectAppointment(&meant);
            planner.GetCurrentView()->EditAppointment(&meant);
            wish.Enter(::GetFocus(), other);
            wish.Keys({VK_RETURN});
            replace(Line(person, start, finish, other));
        } else if (way == 3) {
            const Place last = {person, now.day, std::min(now.row + wish.Number(0, 3), kRows)};
            if (At(last.day, last.row + 1) == finish) {
                return;
            }
            wish.Note("pulls the end of " + before + " to " + ToUtf8(last.Start().Format(u"%H:%M")));
            user::Drag(planner, BottomEdgeOf(&meant), {BottomEdgeOf(&meant).x, PointOf(last).y});
            replace(Line(person, start, At(last.day, last.row + 1), text));
        } else {
            const Place target = PickPlace(wish, 4);
            if (target.person == person && target.Start() == start) {
                return;
            }
            const std::string after = Line(target.person, target.Start(), target.Start() + (finish - start), text);
            const bool isCopy = wish.Maybe(3);
            wish.Note((isCopy ? "copies " : "moves ") + before + " to " + after);
            if (way == 4) {
                if (!meant.IsSelected()) {
                    user::Click(planner, grip);
                }
                EXPECT_TRUE(isCopy ? planner.EditCopy() : planner.EditCut());
                if (planner.HitTest(PointOf(target)) != ZAVU_PLANNER_HT_CLIENT) {
                    planner.SetCurrentResourceID(target.person);
                    EXPECT_TRUE(planner.EditPaste(target.Start()));
                } else {
                    user::Click(planner, PointOf(target));
                    EXPECT_TRUE(planner.EditPaste());
                }
            } else {
                // With Ctrl, a press would add it to others that are selected.
                if (isCopy && !meant.IsSelected()) {
                    user::Click(planner, grip);
                }
                const std::unique_ptr<user::HeldKey> control(isCopy ? new user::HeldKey(VK_CONTROL) : nullptr);
                // By any of its rows, each of which goes as far.
                planner.DragMouse(grip, {PointOf(target).x, PointOf(target).y + grip.y - PointOf(now).y});
            }
            isCopy ? wanted.push_back(after) : replace(after);
        }
    }

    CZavuAppointmentBaseMultiStorage* people = nullptr;
    Lines wanted;
    int made = 0;
};

TEST_F(TeamWishes, EachHasWhatWasPlannedForThem) {
    user::TryWishes(
        [&](user::Wish& wish) {
            Reset(wish);
            for (int steps = wish.Number(1, 5); steps > 0; --steps) {
                if (const int count = planner.GetQueryAppointmentsCount(); count == 0 || wish.Maybe(4)) {
                    Create(wish);
                } else {
                    Change(wish, *planner.Shown(wish.Number(0, count - 1)));
                }
                user::Pump();
                std::ranges::sort(wanted);
                const Lines there = Stored();
                EXPECT_EQ(there, wanted);
                if (there != wanted) {
                    break;
                }
            }
        },
        100);
}

}  // namespace
