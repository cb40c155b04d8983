/*
 * Moves appointments between two planners, and onto a calendar, by clipboard and by drag, and
 * compares what the storages hold afterwards. The fixture's planners share one owner, whose
 * answers can refuse a step or act in the middle of it, and whose counts show which messages came.
 * Expected lines give day and time of start and finish, with a star for all-day appointments.
 * Further tests let a storage throw, damage the transferred bytes or destroy the source during a
 * drag, to see that nothing is lost and that the return value matches what was stored.
 */
#include <algorithm>
#include <span>

#include "platform/windows/transfer/Clipboard.h"
#include "tests/platform/app/TestProgram.h"
#include "tests/uilib/controls/Host.h"
#include "tests/uilib/planner/Planner.h"
#include "uilib/foundation/settings/AppWorkspace.h"
#include "uilib/planner/calendar/Calendar.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Refuses to be copied, so a cut or a move to another planner has to leave it where it is.
class Secret : public CZavuAppointment {
public:
    Secret() : CZavuAppointment(March(12, 15), March(12, 16), u"Secret") {}
    BOOL CanCopy() const override { return FALSE; }
};

// A storage that can be made to throw at will. It is created through its runtime class, which is
// why it needs the dynamic creation macros.
class FailingStorage : public CZavuAppointmentStorage {
    DECLARE_DYNCREATE(FailingStorage)

public:
    BOOL Add(CZavuAppointment* appointment) override {
        // Throws before the base class sees the appointment, so nothing of it is stored.
        return fails ? throw std::runtime_error("full") : CZavuAppointmentStorage::Add(appointment);
    }
    bool fails = false;
};
IMPLEMENT_DYNCREATE(FailingStorage, CZavuAppointmentStorage)

class Exchange : public PlannerFixture {
protected:
    /// With Ctrl held at the press the selection would change, and without it be cleared; so it is made meanwhile.
    void DragAll(CPoint to, const CWnd* target = nullptr) {
        DragAllFrom(planner.PointOf(planner.Shown(0)->GetStart()), to, target);
    }
    void DragAllFrom(CPoint from, CPoint to, const CWnd* target = nullptr) {
        // The press first selects the gripped appointment alone. This answer then selects the
        // others too, before the drag begins.
        owner.answers[ZAVU_PLANNER_SELECT_APPOINTMENT] = [this](CZavuAppointment* appointment) {
            if (appointment->IsSelected()) {
                planner.SelectAll();
            }
            return 0;
        };
        planner.DragMouse(from, to, target);
        // The answer must not outlive the drag, or a later selection of one appointment would
        // again become one of all.
        owner.answers.erase(ZAVU_PLANNER_SELECT_APPOINTMENT);
    }
    void Refuse(UINT message, LPCTSTR text) {
        // The answer -1 refuses the step. Just the pointer is captured, so text must outlive the
        // answer, as a literal does.
        owner.answers[message] = [text](CZavuAppointment* asked) { return asked->GetDescription() == text ? -1 : 0; };
    }
    void PutOnClipboard(const Bytes& bytes) {
        CSharedFile file;
        file.Write(bytes.data(), static_cast<UINT>(bytes.size()));
        // The clipboard has to be emptied before data are set, which makes the window its owner.
        // After SetClipboardData the memory belongs to the system, hence the Detach.
        ASSERT_TRUE(::OpenClipboard(other) && ::EmptyClipboard() &&
                    ::SetClipboardData(Planner::GetClipboardFormat(), file.Detach()) && ::CloseClipboard());
    }
    void AddTwo() {
        planner.Add(March(12, 9), March(12, 11), u"A");
        planner.Add(March(12, 12), March(12, 13), u"B");
    }

    // Lies to the right of the first planner, so that a drag can go from one to the other. It has
    // the same owner, whose answers therefore apply to both.
    Planner other{owner, CRect(510, 0, 780, 700)};
};

TEST_F(Exchange, CutRemovesExactlyWhatWasWritten) {
    AddTwo();
    CZavuAppointment* const secret = planner.Add(new Secret);
    planner.SelectAll();
    EXPECT_TRUE(planner.EditCut());
    EXPECT_THAT(planner.Stored(), ElementsAre("12 15:00-12 16:00 Secret"));
    planner.SelectAppointment(secret);
    // EditCut is tried as well because IsEditCutEnabled returns false. With nothing but the secret
    // selected, both must refuse.
    EXPECT_FALSE(planner.IsEditCutEnabled() || planner.EditCut());
    EXPECT_EQ(planner.Stored().size(), 1u);
    EXPECT_TRUE(::IsClipboardFormatAvailable(CF_UNICODETEXT));

    // The refused cut has left the clipboard alone, so the two from the first cut are still there.
    // The earliest start goes to 14:00 and the distance is kept: A from 9 to 14, B from 12 to 17.
    EXPECT_TRUE(other.EditPaste(March(20, 14)));
    EXPECT_THAT(other.Stored(), ElementsAre("20 14:00-20 16:00 A", "20 17:00-20 18:00 B"));
}

TEST_F(Exchange, AProgramsFirstSessionPastesAllThatItCut) {
    const CZavuAppWorkspace workspace;
    // The precondition of this test: the workspace has no data version yet, and still the pasted
    // data must be read in full.
    ASSERT_EQ(workspace.GetDataVersion(), -1);
    AddTwo();
    planner.SelectAll();
    EXPECT_TRUE(planner.EditCut());
    EXPECT_TRUE(planner.EditPaste(March(12, 14)));
    EXPECT_THAT(planner.Stored(), ElementsAre("12 14:00-12 16:00 A", "12 17:00-12 18:00 B"));
}

TEST_F(Exchange, WhatIsPastedBehindAnAllDayAppointmentKeepsItsHour) {
    planner.Add(March(12), March(12), u"Holiday")->SetAllDay(TRUE);
    planner.Add(March(13, 14), March(13, 15), u"Tea");
    planner.SetDateInterval(March(12), March(13));
    planner.SelectAll();
    ASSERT_TRUE(planner.EditCopy());
    // The all-day appointment is the earliest, so it sets the day but not the hour: the 12th
    // becomes the 20th, and Tea follows on the 21st at its own 14:00 instead of being shifted by
    // the 9 hours.
    EXPECT_TRUE(other.EditPaste(March(20, 9)));
    EXPECT_THAT(other.Stored(), ElementsAre("20 00:00-20 00:00 *Holiday", "21 14:00-21 15:00 Tea"));
}

TEST_F(Exchange, AllDayAppointmentsGoAsManyDaysAsTheMeetingBesideThem) {
    planner.Add(March(12, 14), March(12, 15), u"Tea");
    planner.Add(March(13), March(13), u"Holiday")->SetAllDay(TRUE);
    planner.SetDateInterval(March(12), March(13));
    planner.SelectAll();
    ASSERT_TRUE(planner.EditCopy());
    // Tea is the earliest here and moves to the selected hour. The holiday moves by whole days, 12
    // to 20 being eight, so it goes from the 13th to the 21st and stays at midnight.
    EXPECT_TRUE(other.EditPaste(March(20, 9)));
    EXPECT_THAT(other.Stored(), ElementsAre("20 09:00-20 10:00 Tea", "21 00:00-21 00:00 *Holiday"));
    other.RemoveAllAppointments();

    // The second row starts from the result of the first, so their order matters. First Tea goes
    // from 14:00 to 9:00 on the same day and the holiday stays; then Tea goes to the 13th at 8:00
    // and the holiday one day on, to the 14th.
    for (const auto& [from, to, result] :
         {std::tuple(March(12, 14), March(12, 9), Lines{"12 09:00-12 10:00 Tea", "13 00:00-13 00:00 *Holiday"}),
          {March(12, 9), March(13, 8), {"13 08:00-13 09:00 Tea", "14 00:00-14 00:00 *Holiday"}}}) {
        // Set again in each round, because a drop makes the planner go to the day of the drop.
        planner.SetDateInterval(March(12), March(13));
        DragAllFrom(planner.PointOf(from), planner.PointOf(to));
        EXPECT_EQ(planner.Stored(), result);
        EXPECT_EQ(planner.GetDate(), dates::Midnight(to)) << "the day that they were dropped on";
    }
    planner.SetDateInterval(March(13), March(14));
    // One day back for Tea, from the 13th to the 12th, and so one day back for the holiday, from
    // the 14th to the 13th.
    DragAllFrom(planner.PointOf(March(13, 8)), other.PointOf(March(12, 10)), &other);
    EXPECT_THAT(other.Stored(), ElementsAre("12 10:00-12 11:00 Tea", "13 00:00-13 00:00 *Holiday"));
}

TEST_F(Exchange, WhatIsPastedBeginsInTheSelectedRow) {
    planner.Add(March(12, 9, 30), March(12, 10), u"Half");
    planner.SelectAll();
    ASSERT_TRUE(planner.EditCopy());
    other.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_30);
    // With rows of 30 minutes the start falls exactly on the selected row. With rows of 60 minutes
    // the row at 14:00 also covers 14:30, so the half hour of the original start is kept.
    EXPECT_TRUE(other.EditPaste(March(20, 14, 30)));
    other.SetTimeScale(ZAVU_PLANNER_TIME_SCALE_60);
    EXPECT_TRUE(other.EditPaste(March(21, 14)));
    EXPECT_THAT(other.Stored(), ElementsAre("20 14:30-20 15:00 Half", "21 14:30-21 15:00 Half"));
}

TEST_F(Exchange, AnAppointmentThatEndsBeforeItBeginsIsCutAndPastedLikeAnyOther) {
    planner.SelectAppointment(planner.Add(March(12, 11), March(12, 9), u"Backwards"));
    ASSERT_TRUE(planner.EditCut());
    EXPECT_THAT(planner.Stored(), IsEmpty());
    // The negative length of two hours survives: the start moves from 11:00 to 14:00, the finish
    // from 9:00 to 12:00.
    EXPECT_TRUE(planner.EditPaste(March(20, 14)));
    EXPECT_THAT(planner.Stored(), ElementsAre("20 14:00-20 12:00 Backwards"));
}

TEST_F(Exchange, WhatIsTooDamagedToBePastedOrDroppedIsToldOf) {
    const TestProgram program;
    AddTwo();
    const Bytes sound = Save(*planner.GetStorage());
    Bytes cutShort = sound;
    cutShort.pop_back();
    // The finish of the first appointment, in days since 1899.
    Bytes lacksDate = sound;
    const double finish = March(12, 11).m_dt;
    const auto* const bytes = reinterpret_cast<const BYTE*>(&finish);
    // Looks for the eight bytes of the date as they lie in memory. No other start or finish here
    // is 11:00, so the first match is the finish of A.
    const auto place = std::ranges::search(lacksDate, std::span(bytes, sizeof finish)).begin();
    ASSERT_NE(place, lacksDate.end());
    // A double with all its bits set is not a number, so the date is unusable while the length of
    // the data stays right.
    std::fill_n(place, sizeof finish, BYTE{0xFF});

    // Takes the effect without using it, so that paste and drop can run through the same loop.
    const auto paste = [&](DROPEFFECT) { return other.EditPaste(March(12, 9)); };
    const auto drop = [&](DROPEFFECT effect) {
        COleDataObject data;
        data.AttachClipboard();
        return other.OnDrop(&data, effect, other.PointOf(March(12, 9)));
    };
    std::size_t told = 0;
    for (const std::function<BOOL(DROPEFFECT)>& take : {std::function<BOOL(DROPEFFECT)>(paste), {drop}}) {
        // Sound data store both, the damaged date costs one appointment, and data cut short store
        // none. The result is true as soon as anything was stored.
        for (const auto& [data, effect, stored] : {std::tuple(sound, DROPEFFECT_COPY, 2U),
                                                   {lacksDate, DROPEFFECT_COPY, 1U},
                                                   {cutShort, DROPEFFECT_COPY, 0U}}) {
            PutOnClipboard(data);
            EXPECT_EQ(take(effect), stored > 0);
            EXPECT_EQ(other.Stored().size(), stored);
            // Grows whenever fewer than two were stored, and the user must have been told as
            // often. The count runs on over both ways: 0, 1, 2 for paste, then 2, 3, 4 for drop.
            told += stored < 2;
            EXPECT_EQ(program.messages.size(), told);
            other.RemoveAllAppointments();
        }
    }
    PutOnClipboard(lacksDate);
    // As a copy, the same data returned true with one of the two stored. As a move they must be
    // refused.
    EXPECT_FALSE(drop(DROPEFFECT_MOVE)) << "the source would delete them";
    EXPECT_EQ(program.messages.size(), told + 1);
}

TEST_F(Exchange, ABarDraggedAlongWithAMeetingStaysABar) {
    planner.Add(March(12, 9), March(12, 10), u"Meeting");
    planner.Add(March(10), March(16), u"Week")->SetAllDay(TRUE);
    // The meeting moves by two hours but by no whole day, so the selected bar stays on the 10th to
    // the 16th and remains all-day.
    DragAllFrom(planner.PointOf(March(12, 9)), planner.PointOf(March(12, 11)));
    EXPECT_THAT(planner.Stored(), ElementsAre("10 00:00-16 00:00 *Week", "12 11:00-12 12:00 Meeting"));
}

TEST_F(Exchange, PasteSaysWhetherAnythingWasStored) {
    AddTwo();
    planner.SelectAll();
    ASSERT_TRUE(planner.EditCopy());
    other.SetType(ZAVU_PLANNER_TYPE_MONTH);
    other.SetDate(March(5));
    // Every addition is refused at first, so the paste must return false. Then A alone is refused,
    // and B is enough for true.
    owner.AnswerWith(ZAVU_PLANNER_ADD_APPOINTMENT, -1);
    EXPECT_FALSE(other.EditPaste());
    Refuse(ZAVU_PLANNER_ADD_APPOINTMENT, u"A");
    EXPECT_TRUE(other.EditPaste());
    // The month view gives a day without an hour, so B keeps its own 12:00 on the 5th.
    EXPECT_THAT(other.Stored(), ElementsAre("05 12:00-05 13:00 B"));
    other.SetReadOnly();
    EXPECT_FALSE(other.EditPaste());
}

TEST_F(Exchange, AMoveWithinLeavesTheRefusedAndSurvivesAnOwnerThatSelects) {
    AddTwo();
    Refuse(ZAVU_PLANNER_BEFORE_UPDATE_APPOINTMENT, u"B");
    // Changes the selection in the middle of the drop, which must not alter what is being moved.
    owner.answers[ZAVU_PLANNER_DROP_APPOINTMENTS] = [&](CZavuAppointment*) { return planner.SelectAll(), 0; };
    DragAll(planner.PointOf(March(12, 15)));
    // A moves by six hours, from 9 to 15. B, whose update was refused, stays.
    EXPECT_THAT(planner.Stored(), ElementsAre("12 12:00-12 13:00 B", "12 15:00-12 17:00 A"));
    // A move within one planner is an update, so no removal may be reported.
    EXPECT_EQ(owner.heard[ZAVU_PLANNER_REMOVE_APPOINTMENT], 0);
    EXPECT_EQ(planner.GetChangeOperation(), ZAVU_PLANNER_CHANGE_OPERATION_NONE);
}

TEST_F(Exchange, AMovedOccurrenceStaysInItsSeriesUnlessItLeavesThePlanner) {
    planner.Add(NewSeries(March(12), 2, u"Daily"));
    // Within the planner the occurrence of the 12th becomes an exception of its series, and that
    // of the 13th is untouched.
    DragAll(planner.PointOf(March(12, 15)));
    EXPECT_THAT(planner.Stored(), ElementsAre("12 15:00-12 16:00 Daily", "13 09:00-13 10:00 Daily"));
    EXPECT_TRUE(planner.Shown(0)->IsRecurrenceException());
    // In the other planner it must arrive as an appointment of its own, no longer part of a
    // series, while the source keeps the rest of the series.
    DragAll(other.PointOf(March(12, 7)), &other);
    EXPECT_THAT(planner.Stored(), ElementsAre("13 09:00-13 10:00 Daily"));
    EXPECT_THAT(other.Stored(), ElementsAre("12 07:00-12 08:00 Daily"));
    EXPECT_FALSE(other.Shown(0)->IsRecurrenceClone());
}

TEST_F(Exchange, AppointmentsOfSeveralPeopleKeepTheirsUnlessTheyAreDraggedToSomebody) {
    CZavuAppointmentBaseMultiStorage& team = planner.UseTeam();
    planner.SetType(ZAVU_PLANNER_TYPE_MULTI);
    for (const UINT person : {1, 2}) {
        auto* const appointment = new CZavuAppointment(March(12, 9), March(12, 10), u"A");
        appointment->SetResourceID(person);
        planner.Add(appointment);
    }
    const CPoint first = MiddleOf(planner.Shown(0));
    // Keeps x, so the drop lands in the same person's column. Both appointments are dragged, and
    // both change their hour but not their person.
    DragAllFrom(first, CPoint(first.x, planner.PointOf(March(12, 11)).y));
    EXPECT_THAT(Query(*team.GetStorage(1)), ElementsAre("12 11:00-12 12:00 A"));
    EXPECT_THAT(Query(*team.GetStorage(2)), ElementsAre("12 11:00-12 12:00 A"));
    // From the first person's column to the second's at the same height. Now both belong to the
    // second person, including the one that already did.
    DragAllFrom(MiddleOf(planner.Shown(0)), MiddleOf(planner.Shown(1)));
    EXPECT_THAT(Query(*team.GetStorage(1)), IsEmpty());
    EXPECT_EQ(Query(*team.GetStorage(2)).size(), 2u);
}

TEST_F(Exchange, AMoveToAnotherPlannerIsTakenWholeOrNotAtAll) {
    AddTwo();
    planner.Add(new Secret);
    Refuse(ZAVU_PLANNER_ADD_APPOINTMENT, u"B");
    // The target refuses B, so A must not go either: all three stay and the target is empty.
    DragAll(other.PointOf(March(12, 5)), &other);
    EXPECT_EQ(planner.Stored().size(), 3u);
    EXPECT_THAT(other.Stored(), IsEmpty());

    owner.answers.clear();
    for (const UINT step : {ZAVU_PLANNER_ADD_APPOINTMENT, ZAVU_PLANNER_REMOVE_APPOINTMENT}) {
        // Adding to the target and removing from the source both have to happen inside a change
        // operation of the source.
        owner.answers[step] = [&](CZavuAppointment*) {
            EXPECT_NE(planner.GetChangeOperation(), ZAVU_PLANNER_CHANGE_OPERATION_NONE) << "or it is filled anew now";
            return 0;
        };
    }
    DragAll(other.PointOf(March(12, 5)), &other);
    EXPECT_GT(owner.heard[ZAVU_PLANNER_REMOVE_APPOINTMENT], 0);
    EXPECT_THAT(planner.Stored(), ElementsAre("12 15:00-12 16:00 Secret"));
    // The earliest goes from 9 to 5, and B follows by the same four hours, from 12 to 8. The
    // secret stays behind, as it cannot be copied.
    EXPECT_THAT(other.Stored(), ElementsAre("12 05:00-12 07:00 A", "12 08:00-12 09:00 B"));
}

TEST_F(Exchange, AStorageThatFailsLosesNothingAndSilencesNobody) {
    TestProgram program;
    planner.SetStorageRTC(RUNTIME_CLASS(FailingStorage));
    AddTwo();
    const Lines before = planner.Stored();
    // Refers into the storage object, so the storage must not be exchanged while this is in use.
    bool& fails = static_cast<FailingStorage*>(planner.GetStorage())->fails;
    fails = true;
    DragAll(planner.PointOf(March(12, 15)));
    EXPECT_EQ(planner.Stored(), before);
    EXPECT_EQ(program.messages.size(), 1U) << "the user sees why nothing has moved";
    fails = false;
    // The same drag once more: after a failure the planner must be fully usable, with A moving
    // from 9 to 15 and B from 12 to 18.
    DragAll(planner.PointOf(March(12, 15)));
    EXPECT_THAT(planner.Stored(), ElementsAre("12 15:00-12 17:00 A", "12 18:00-12 19:00 B"));
}

TEST_F(Exchange, WhatWasStoredBeforeTheStorageFailedIsShownAndToldOf) {
    TestProgram program;
    AddTwo();
    planner.SelectAll();
    ASSERT_TRUE(planner.EditCopy());
    other.SetStorageRTC(RUNTIME_CLASS(FailingStorage));
    bool& fails = static_cast<FailingStorage*>(other.GetStorage())->fails;
    CString failing;
    // The owner is asked before the storage adds the appointment, so this switches the failure on
    // for exactly the one named in failing.
    owner.answers[ZAVU_PLANNER_ADD_APPOINTMENT] = [&](CZavuAppointment* asked) {
        fails = asked->GetDescription() == failing;
        return 0;
    };
    std::vector<bool> results;
    // The message carries a result that is not null if something was stored. It must come after a
    // failure, too.
    owner.answers[ZAVU_PLANNER_END_CHANGE_OPERATION] = [&](const void* result) {
        results.push_back(result != nullptr);
        return 0;
    };
    const auto paste = [&] { return other.EditPaste(March(12, 14)); };
    const auto drop = [&] {
        COleDataObject data;
        data.AttachClipboard();
        return other.OnDrop(&data, DROPEFFECT_COPY, other.PointOf(March(12, 14)));
    };
    for (const std::function<BOOL()>& take : {std::function<BOOL()>(paste), std::function<BOOL()>(drop)}) {
        failing = u"A";
        EXPECT_FALSE(take());
        EXPECT_THAT(other.Stored(), IsEmpty());
        // A is stored before B fails, so the take succeeds in part: it returns true, and A must be
        // visible without a further query.
        failing = u"B";
        EXPECT_TRUE(take());
        EXPECT_THAT(LinesOf(other.GetQueryAppointments()), ElementsAre("12 14:00-12 16:00 A"));
        fails = false;
        other.RemoveAllAppointments();
    }
    user::Pump();
    // False for the failure at A and true for that at B, once for paste and once for drop.
    EXPECT_THAT(results, ElementsAre(false, true, false, true));
    EXPECT_EQ(program.messages.size(), 4U) << "one for each";
}

TEST_F(Exchange, SpoiltDataOnTheClipboardDoNotSpoilThePlanner) {
    const TestProgram program;
    AddTwo();
    planner.Add(NewSeries(March(12), 4, u"Daily"));
    planner.Add(March(10), March(16), u"Week")->SetAllDay(TRUE);
    const Bytes sound = Save(*planner.GetStorage());
    const long rounds = FuzzRounds(150);
    // Seeded with the number of rounds, so a run with the same number damages the data in the same
    // way and can be repeated.
    std::mt19937 random(static_cast<unsigned>(rounds));
    long accepted = 0;
    for (long round = 0; round < rounds; ++round) {
        other.RemoveAllAppointments(FALSE);
        other.SetType(static_cast<ZAVU_PLANNER_TYPE>(random() % 4), FALSE);
        PutOnClipboard(Spoilt(sound, random));
        const Lines before = other.Stored();
        if (other.EditPaste(March(12, 9))) {
            ++accepted;
            // Accepted data must also survive being drawn, in whichever of the four views was
            // drawn by lot.
            other.Redraw();
            ASSERT_TRUE(std::ranges::all_of(other.GetQueryAppointments(), &CZavuAppointment::HasValidDates));
        } else {
            // What is refused must leave no trace, not even a part of the appointments.
            ASSERT_EQ(other.Stored(), before) << round;
        }
    }
    // Both outcomes have to occur, otherwise the damage is too heavy or too light for the loop to
    // show anything.
    EXPECT_GT(accepted, 0);
    EXPECT_LT(accepted, rounds);
}

TEST_F(Exchange, DropsLandOnTheStripTheCalendarAndAnotherResourceButNotOnTheWeekBar) {
    CZavuAppointmentBaseMultiStorage& team = planner.UseTeam();
    planner.Add(March(12, 9), March(12, 11), u"A");
    other.SetDrawFlags(ZAVU_PLANNER_DRAW_WEEK_BAR);
    other.SetType(ZAVU_PLANNER_TYPE_MONTH);
    // Four pixels from the left edge lies the week bar, which belongs to no single day, so nothing
    // may be dropped there.
    DragAll(CPoint(4, 300), &other);
    EXPECT_THAT(other.Stored(), IsEmpty());

    planner.SetType(ZAVU_PLANNER_TYPE_MULTI);
    // At x = 400 lies the second person's column, so the appointment changes its person as well as
    // its hour, from 9 to 13.
    DragAll(CPoint(400, planner.PointOf(March(12, 13)).y));
    EXPECT_THAT(Query(*team.GetStorage(1)), IsEmpty());
    EXPECT_THAT(Query(*team.GetStorage(2)), ElementsAre("12 13:00-12 15:00 A"));

    CZavuCalendar calendar;
    // Makes room, since the calendar is placed where this planner was.
    other.DestroyWindow();
    calendar.Create(WS_CHILD | WS_VISIBLE, CRect(520, 0, 700, 160), &owner, 12);
    planner.SetCalendar(&calendar);
    CRect day;
    calendar.GetDayRect(2025, 3, 21, day);
    // The calendar gives just a day, so the hours from 13 to 15 are kept, and the planner goes to
    // that day.
    DragAll(day.CenterPoint(), &calendar);
    EXPECT_THAT(Query(*team.GetStorage(2)), ElementsAre("21 13:00-21 15:00 A"));
    EXPECT_EQ(planner.GetDate(), March(21));

    // Eight pixels above the view's hours is the all-day strip. There the appointment loses its
    // hours and becomes all-day.
    DragAll(CPoint(400, planner.GetCurrentView()->GetViewRect().top - 8));
    EXPECT_THAT(Query(*team.GetStorage(2)), ElementsAre("21 00:00-21 00:00 *A"));
    calendar.DestroyWindow();
}

TEST_F(Exchange, APlannerMayGoWhileItsAppointmentsAreDragged) {
    planner.DestroyWindow();
    other.DestroyWindow();
    auto source = std::make_unique<Planner>(owner, CRect(0, 0, 500, 700));
    source->Add(March(12, 9), March(12, 11), u"A");

    // Destroys the source planner as soon as the drag is over this one. It holds a reference to
    // the test's own pointer, so the test can see that the source is gone; further calls find it
    // null and do nothing.
    struct Closing : Planner {
        Closing(Owner& owner, std::unique_ptr<Planner>& closed)
            : Planner(owner, CRect(510, 0, 780, 700)), closed(closed) {}
        DROPEFFECT OnDragOver(COleDataObject* data, DWORD keyState, CPoint point) override {
            closed.reset();
            return Planner::OnDragOver(data, keyState, point);
        }
        std::unique_ptr<Planner>& closed;
    } target(owner, source);
    source->DragMouse(source->PointOf(March(12, 9)), target.PointOf(March(12, 5)), &target);
    EXPECT_FALSE(source);
    // The dragged data must outlive their planner: the appointment still arrives, moved from 9 to
    // 5.
    EXPECT_THAT(target.Stored(), ElementsAre("12 05:00-12 07:00 A"));
}

TEST_F(Exchange, ABarIsDraggedToWhereItWillLie) {
    planner.DestroyWindow();
    other.DestroyWindow();
    constexpr COLORREF kColor = RGB(90, 160, 250);
    struct Watching : Planner {
        using Planner::Planner;
        DROPEFFECT OnDragOver(COleDataObject* data, DWORD keyState, CPoint point) override {
            const DROPEFFECT effect = Planner::OnDragOver(data, keyState, point);
            // Read after the base class has handled the move, so that its preview is in the
            // picture. The factor 500 is the width of the window created below and must change
            // with it.
            colorUnderMouse = PixelsOf(*this)[point.y * 500 + point.x];
            // Noted during the drag, to show that the preview does not push the hours down.
            top = GetCurrentView()->GetViewRect().top;
            return effect;
        }
        COLORREF colorUnderMouse = 0;
        int top = 0;
    } watching(owner, CRect(0, 0, 500, 700));
    watching.SetDrawFlags(ZAVU_PLANNER_DRAW_SELECTION_OUTLINE);
    for (const ZAVU_PLANNER_TYPE type :
         {ZAVU_PLANNER_TYPE_WORK_WEEK, ZAVU_PLANNER_TYPE_WEEK, ZAVU_PLANNER_TYPE_MONTH}) {
        SCOPED_TRACE(type);
        watching.SetType(type);
        watching.RemoveAllAppointments();
        // The empty text keeps letters from covering the pixel that is compared. It is also why
        // the expected line ends in a space.
        CZavuAppointment* const bar = watching.Add(March(10), March(12), u"");
        bar->SetBackgroundColor(kColor);
        const int top = watching.GetCurrentView()->GetViewRect().top;
        const CPoint start(watching.PointOf(March(10)).x, bar->GetVisibleDrawRect().top + 4);
        // Adds the distance between the two days in both directions, so the drop is right whether
        // a view sets them side by side or one below the other.
        watching.DragMouse(start, CPoint(watching.PointOf(March(11)).x,
                                         start.y + watching.PointOf(March(11)).y - watching.PointOf(March(10)).y));
        EXPECT_EQ(watching.colorUnderMouse, kColor);
        EXPECT_EQ(watching.top, top);
        EXPECT_THAT(watching.Stored(), ElementsAre("11 00:00-13 00:00 "));
    }
}

}  // namespace
