#include <random>
#include <set>

#include "tests/uilib/planner/Planner.h"

namespace {

/// An appointment or an occurrence, as the plain model has it.
struct Entry {
    std::int64_t start;
    std::int64_t finish;
    bool isAllDay;
    CString text;

    explicit Entry(const CZavuAppointment& appointment)
        : start(dates::Seconds(appointment.GetStart())),
          finish(dates::Seconds(appointment.GetFinish())),
          isAllDay(appointment.IsAllDay()),
          text(appointment.GetDescription()) {}
    void Move(std::int64_t seconds) {
        start += seconds;
        finish += seconds;
    }
    auto Key() const { return std::tuple(start, finish, isAllDay, ToUtf8(text.View())); }
    bool operator==(const Entry& other) const { return Key() == other.Key(); }
    bool operator<(const Entry& other) const { return Key() < other.Key(); }
};

void PrintTo(const Entry& entry, std::ostream* out) {
    *out << LineOf(CZavuAppointment(dates::FromSeconds(entry.start), dates::FromSeconds(entry.finish), entry.text));
}

using Entries = std::multiset<Entry>;

void AddEntriesOf(CZavuAppointmentBaseStorage& storage, Entries& entries) {
    CZavuQueriedAppointments found;
    found.Refill([&](CZavuAppointmentArray& array) { storage.Query(array, Date(2024, 1, 1), Date(2026, 12, 31)); });
    for (const CZavuAppointment* const appointment : found) {
        entries.emplace(*appointment);
    }
}

/// PLANNER_SEED gives another course than the usual one.
unsigned Seed() {
    const char* const wanted = std::getenv("PLANNER_SEED");
    return wanted ? static_cast<unsigned>(std::atoi(wanted)) : 7;
}

/// Uses a planner at random, and does the same to a plain set of entries.
class RandomUse : public PlannerFixture {
protected:
    int Pick(int low, int high) { return std::uniform_int_distribution(low, high)(random); }

    void Step() {
        isRefused = Pick(0, 5) == 0;
        for (const UINT message :
             {ZAVU_PLANNER_ADD_APPOINTMENT, ZAVU_PLANNER_BEFORE_UPDATE_APPOINTMENT, ZAVU_PLANNER_REMOVE_APPOINTMENT}) {
            owner.AnswerWith(message, isRefused ? -1 : 0);
        }
        planner.ClearAppointmentSelection(FALSE);
        const int count = planner.GetQueryAppointmentsCount();
        const int step = model.size() > 70 ? Pick(3, 4) : Pick(0, 9);
        if (step <= 2) {
            Add(step == 0);
        } else if (step == 3 || count == 0) {
            LookElsewhere();
        } else {
            constexpr void (RandomUse::*kUses[])(CZavuAppointment&) = {&RandomUse::Remove,      &RandomUse::Change,
                                                                       &RandomUse::CutAndPaste, &RandomUse::Drag,
                                                                       &RandomUse::Drag,        &RandomUse::Resize};
            (this->*kUses[step - 4])(*planner.Shown(Pick(0, count - 1)));
        }
        user::Pump();
    }

    void Add(bool isSeries) {
        CString text;
        text.Format(u"Number %d", ++made);
        const COleDateTime start = March(Pick(9, 16), Pick(6, 23), 15 * Pick(0, 3));
        const int count = isSeries ? Pick(1, 4) : 1;
        std::unique_ptr<CZavuAppointment> appointment(
            isSeries
                ? NewSeries(start, count, text)
                : new CZavuAppointment(start, dates::AddSeconds(start, 900 * Pick(0, Pick(0, 4) ? 16 : 300)), text));
        appointment->SetAllDay(!isSeries && Pick(0, 5) == 0);
        Entry entry(*appointment);
        ASSERT_EQ(planner.AddAppointment(appointment.get()), !isRefused);
        if (isRefused) {
            return;
        }
        static_cast<void>(appointment.release());
        for (int day = 0; day < count; ++day, entry.Move(dates::kSecondsPerDay)) {
            model.insert(entry);
        }
    }

    void LookElsewhere() {
        planner.SetType(static_cast<ZAVU_PLANNER_TYPE>(Pick(0, 4)), FALSE);  // the last one is for a team only
        planner.SetTimeScale(Pick(0, 2));
        planner.SetDate(March(Pick(9, 16)));
    }

    void Forget(const Entry& entry) {
        const auto found = model.find(entry);
        ASSERT_NE(found, model.end());
        model.erase(found);
    }

    void Remove(CZavuAppointment& appointment) {
        if (!isRefused) {
            Forget(Entry(appointment));
        }
        planner.SelectAppointment(&appointment, TRUE, FALSE);
        planner.RemoveSelectedAppointments();
    }

    void Change(CZavuAppointment& appointment) {
        const Entry before(appointment);
        const int days = Pick(-2, 2);
        appointment.SetInterval(dates::AddDays(appointment.GetStart(), days),
                                dates::AddDays(appointment.GetFinish(), days));
        appointment.SetDescription(before.text + u"'");
        const Entry after(appointment);
        ASSERT_EQ(planner.UpdateAppointment(&appointment, dates::FromSeconds(before.start)), !isRefused);
        if (isRefused) {
            appointment.SetInterval(dates::FromSeconds(before.start), dates::FromSeconds(before.finish));
            appointment.SetDescription(before.text);
            planner.QueryAppointments();
            planner.Redraw();
        } else {
            Forget(before);
            model.insert(after);
        }
    }

    void CutAndPaste(CZavuAppointment& appointment) {
        Entry entry(appointment);
        const int days = Pick(9, 16) - appointment.GetStart().GetDay();
        const auto unit = dates::Seconds(planner.GetCurrentView()->GetMinimumSpan());
        planner.SelectAppointment(&appointment, TRUE, FALSE);
        ASSERT_TRUE(planner.EditCut());
        ASSERT_EQ(planner.EditPaste(dates::AddDays(dates::FromSeconds(entry.start / unit * unit), days)), !isRefused);
        if (!isRefused) {
            Forget(entry);
            entry.Move(days * dates::kSecondsPerDay);
            model.insert(entry);
        }
    }

    /// Where the mouse leaves an appointment is the planner's to say; but it tells its owner, and touches no other.
    void UseMouse(CPoint from) {
        const CRect& view = planner.GetCurrentView()->GetViewRect();
        const CZavuAppointment* const grabbed = planner.GetCurrentView()->GetAppointmentFromPoint(from);
        if (!grabbed || planner.HitTest(from) < ZAVU_PLANNER_HT_APPOINTMENT) {
            return;
        }
        const Entry before(*grabbed);
        owner.answers[ZAVU_PLANNER_BEFORE_UPDATE_APPOINTMENT] = [&](CZavuAppointment* changed) {
            EXPECT_EQ(changed->GetDescription(), before.text);
            if (!isRefused) {
                Forget(before);
                model.emplace(*changed);
                ++changedByMouse;
            }
            return isRefused ? -1 : 0;
        };
        planner.DragMouse(from, CPoint(Pick(0, view.right - 1), Pick(0, view.bottom - 1)));
    }
    void Drag(CZavuAppointment& appointment) { UseMouse(MiddleOf(&appointment)); }
    void Resize(CZavuAppointment& appointment) { UseMouse(BottomEdgeOf(&appointment)); }

    void CheckThatNoneCoversAnother() {
        const CRect& view = planner.GetCurrentView()->GetViewRect();
        std::vector<std::pair<CRect, const CZavuAppointment*>> drawn;
        for (const CZavuAppointment* const appointment : planner.GetQueryAppointments()) {
            for (const auto& piece : appointment->GetDrawPieces()) {
                // Rows of time scroll under the strip. Neighbours share a line.
                CRect rect =
                    IsDayLike(planner.GetType()) && !appointment->IsLong() ? piece.GetRect() & view : piece.GetRect();
                rect.DeflateRect(1, 1);
                if (!piece.IsVisible() || rect.IsRectEmpty()) {
                    continue;
                }
                for (const auto& [otherRect, other] : drawn) {
                    ASSERT_TRUE((rect & otherRect).IsRectEmpty())
                        << LineOf(*appointment) << " covers " << LineOf(*other);
                }
                drawn.emplace_back(rect, appointment);
            }
        }
    }

    void Use(int steps, const std::vector<CZavuAppointmentBaseStorage*>& storages) {
        for (int step = 0; step < steps && !HasFailure(); ++step) {
            Step();
            SCOPED_TRACE(testing::Message() << "step " << step << " in view " << planner.GetType());
            Entries stored;
            Entries reloaded;
            for (CZavuAppointmentBaseStorage* const storage : storages) {
                CZavuAppointmentStorage copy;
                Load(copy, Save(*storage));
                AddEntriesOf(*storage, stored);
                AddEntriesOf(copy, reloaded);
            }
            ASSERT_EQ(stored, model);
            ASSERT_EQ(reloaded, model);
            CheckThatNoneCoversAnother();
        }
        EXPECT_GT(changedByMouse, steps / 25);
    }

    std::mt19937 random{Seed()};
    Entries model;
    bool isRefused = false;
    int made = 0;
    int changedByMouse = 0;
};

TEST_F(RandomUse, NoAppointmentIsLostOrCovered) {
    Use(2000, {planner.GetStorage()});
}

TEST_F(RandomUse, NoAppointmentOfATeamIsLostOrCovered) {
    const CZavuAppointmentBaseMultiStorage& team = planner.UseTeam();
    Use(800, {team.GetStorage(1), team.GetStorage(2)});
}

}  // namespace
