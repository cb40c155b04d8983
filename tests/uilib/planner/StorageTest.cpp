#include <random>

#include "tests/uilib/planner/Appointments.h"
#include "uilib/planner/model/AppointmentMultiStorage.h"
#include "uilib/planner/model/AppointmentStorage.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Storage : public testing::Test {
protected:
    CZavuAppointment* Add(CZavuAppointment* appointment) {
        EXPECT_TRUE(storage.Add(appointment));
        return appointment;
    }
    CZavuAppointment* Add(const COleDateTime& start, const COleDateTime& finish, LPCTSTR text) {
        return Add(new CZavuAppointment(start, finish, text));
    }
    /// Good until the next call.
    CZavuAppointment* OccurrenceOn(int day) {
        queried.Refill([&](CZavuAppointmentArray& found) { storage.Query(found, March(day), March(day, 23, 59, 59)); });
        return *std::ranges::find_if(queried, &CZavuAppointment::IsRecurrenceClone);
    }

    FixedWorld world;
    CZavuAppointmentStorage storage;
    CZavuQueriedAppointments queried;
};

TEST_F(Storage, AQueryFindsWhatBeganEarlierWhateverItsResource) {
    Add(March(20, 9), March(23, 9), u"Later")->SetResourceID(1);
    Add(Date(2024, 12, 30), March(13, 8), u"Long")->SetResourceID(2);
    Add(March(11, 22), March(12, 2), u"Overnight");
    Add(March(11, 22), March(12), u"Until midnight");
    Add(March(12, 9), March(12, 10), u"Plain");
    EXPECT_THAT(Query(storage, March(12), March(12, 23, 59, 59)),
                testing::UnorderedElementsAre("30 00:00-13 08:00 Long", "11 22:00-12 02:00 Overnight",
                                              "12 09:00-12 10:00 Plain"));
}

TEST_F(Storage, OccurrencesAreChangedMovedAndDeletedSingly) {
    CZavuAppointment* const master = Add(NewSeries(March(10), 4, u"Daily"));
    EXPECT_TRUE(storage.IsEmpty()) << "series do not count";

    CZavuAppointment* occurrence = OccurrenceOn(11);
    occurrence->SetInterval(March(20, 14), March(20, 15));
    EXPECT_TRUE(storage.Update(occurrence, March(11, 9)));
    occurrence = OccurrenceOn(12);
    occurrence->SetDescription(u"Special");
    EXPECT_TRUE(storage.Update(occurrence, {}));
    EXPECT_TRUE(storage.Remove(OccurrenceOn(13)));
    master->SetDescription(u"Renamed");

    const Lines expected = {"10 09:00-10 10:00 Renamed", "12 09:00-12 10:00 Special", "20 14:00-20 15:00 Renamed"};
    EXPECT_EQ(Query(storage), expected);
    EXPECT_EQ(OccurrenceOn(20)->GetRecurrenceDate(), March(11));
    CZavuAppointmentStorage loaded;
    Load(loaded, Save(storage));
    EXPECT_EQ(Query(loaded), expected);
}

TEST_F(Storage, AnOccurrenceWithoutItsMasterBecomesAPlainAppointment) {
    CZavuAppointment* const master = Add(NewSeries(March(10), 2, u"Daily"));
    CZavuAppointment* const orphan = CZavuAppointment::CreateRecurrenceClone(master, March(11));
    storage.Remove(master);
    Add(orphan);
    EXPECT_FALSE(orphan->IsRecurrenceClone());
    Query(storage);
    EXPECT_THAT(Query(storage), ElementsAre("11 09:00-11 10:00 Daily"));
}

TEST_F(Storage, AnAppointmentMayGainChangeAndLoseItsRecurrence) {
    CZavuAppointment* const appointment = Add(March(3, 9), March(3, 10), u"A");
    appointment->SetRecurrence(NewDailyRecurrence(March(10), 2));
    EXPECT_TRUE(storage.Update(appointment, March(3, 9)));
    EXPECT_THAT(Query(storage), ElementsAre("10 09:00-10 10:00 A", "11 09:00-11 10:00 A"));
    appointment->SetRecurrence(NewDailyRecurrence(March(20), 1));
    EXPECT_TRUE(storage.Update(appointment, March(10, 9)));
    EXPECT_THAT(Query(storage), ElementsAre("20 09:00-20 10:00 A"));
    appointment->RemoveRecurrence();
    Query(storage);
    EXPECT_TRUE(storage.Update(appointment, {}));
    EXPECT_THAT(Query(storage), ElementsAre("20 09:00-20 10:00 A"));
    appointment->SetRecurrence(NewDailyRecurrence(March(5), 2));
    EXPECT_TRUE(storage.Remove(appointment));
    EXPECT_THAT(Query(storage), IsEmpty());
}

TEST_F(Storage, AMasterNeverReplacesAnother) {
    CZavuAppointment* const first = Add(NewSeries(March(10), 1, u"First"));
    CZavuAppointment* const second = NewSeries(March(11), 1, u"Second");
    second->SetRecurrenceID(first->GetRecurrenceID());
    Add(second);
    storage.Add(second);
    EXPECT_THAT(Query(storage), ElementsAre("10 09:00-10 10:00 First", "11 09:00-11 10:00 Second"));
    EXPECT_EQ(storage.GetRecurrence(second->GetRecurrenceID()), second);

    const std::unique_ptr<CZavuAppointment> stranger(NewSeries(March(12), 1, u"Stranger"));
    stranger->SetRecurrenceID(first->GetRecurrenceID());
    EXPECT_FALSE(storage.Remove(stranger.get()));
    EXPECT_THAT(Query(storage), ElementsAre("10 09:00-10 10:00 First", "11 09:00-11 10:00 Second"));
}

TEST_F(Storage, ArchivesKeepColoursImagesAndAnAllDaySeries) {
    CZavuAppointment* const master = NewSeries(March(10), 2, u"Caf\u00E9");
    master->SetAllDay(TRUE);
    master->SetBackgroundColor(RGB(1, 2, 3));
    master->SetDurationColor(RGB(4, 5, 6));
    master->GetImages().AddTail(7);
    Add(master);
    CZavuAppointmentStorage loaded;
    Load(loaded, Save(storage));
    EXPECT_THAT(Query(loaded), ElementsAre("10 00:00-10 00:00 *Café", "11 00:00-11 00:00 *Café"));
    CZavuAppointmentPropertyList written;
    CZavuAppointmentPropertyList read;
    master->GetProperties(written);
    loaded.GetRecurrence(1)->GetProperties(read);
    EXPECT_TRUE(written == read);
}

TEST(AppointmentProperties, ANumberHasOneValueUntilItIsReplaced) {
    CZavuAppointmentPropertyList list;
    EXPECT_TRUE(list.Add(1, new CZavuAppointmentProperty(CString(u"First"))));
    CZavuAppointmentProperty second(CString(u"Second"));
    EXPECT_FALSE(list.Add(1, &second));
    EXPECT_FALSE(list.Add(2, nullptr));
    CZavuAppointmentPropertyList copy;
    copy.CopyFrom(list);
    EXPECT_FALSE(copy != list);
    copy.SetValue(1, CString(u"Second"));
    EXPECT_TRUE(copy != list);
    EXPECT_EQ(list.GetValue(1)->ToString(), u"First");
    copy.Set(1, std::make_unique<CZavuAppointmentPropertyImages>());
    EXPECT_EQ(copy.GetValue(1), nullptr) << "no value, but images";
    EXPECT_TRUE(copy != list);
}

TEST_F(Storage, AFilesAppointmentsComeToTheTargetAndBelongToTheReader) {
    Add(March(4, 9, 20), March(4, 10), u"First");
    Add(March(6, 12), March(6, 13), u"Second");
    Bytes bytes = Save(storage);
    CMemFile file(bytes.data(), static_cast<UINT>(bytes.size()));
    CZavuAppointmentArray read;
    ASSERT_TRUE(ReadAppointmentsFromFile(&file, read, ZAVU_PLANNER_TYPE_DAY, March(20, 15)));
    EXPECT_THAT(LinesOf(read), ElementsAre("20 15:20-20 16:00 First", "22 18:00-22 19:00 Second"));
    OffsetAppointments(read, COleDateTimeSpan(1, 0, 30, 0), FALSE);
    COleDateTimeSpan none;
    none.SetStatus(COleDateTimeSpan::invalid);
    OffsetAppointments(read, none, TRUE);
    EXPECT_THAT(LinesOf(read), ElementsAre("19 14:50-19 15:30 First", "21 17:30-21 18:30 Second"));
    for (CZavuAppointment* const appointment : read) {
        delete appointment;
    }
    EXPECT_FALSE(ReadAppointmentsFromFile(&file, read, ZAVU_PLANNER_TYPE_DAY, {})) << "nothing is left in the file";
    EXPECT_TRUE(read.IsEmpty());
}

TEST_F(Storage, ResourcesKeepTheirAppointmentsApart) {
    CZavuAppointmentMultiStorage team;
    CZavuAppointment* const earlier = Add(March(4, 9), March(4, 10), u"Earlier");
    EXPECT_FALSE(team.AddResource(0, &storage, nullptr, FALSE));
    EXPECT_TRUE(team.AddResource(7, &storage, nullptr, FALSE));
    EXPECT_EQ(earlier->GetResourceID(), 7u);
    EXPECT_TRUE(team.Remove(earlier));
    EXPECT_FALSE(team.AddResource(7, &storage, nullptr, FALSE));
    EXPECT_TRUE(team.AddResource(3, new CZavuAppointmentStorage, nullptr));
    team.Add(new CZavuAppointment(March(5, 9), March(5, 10), u"Current"));
    CZavuAppointment* const other = NewSeries(March(6), 1, u"Other");
    other->SetResourceID(3);
    team.Add(other);
    EXPECT_THAT(Query(team), ElementsAre("05 09:00-05 10:00 Current"));
    team.SetCurrentResourceID(0);
    EXPECT_THAT(Query(team), ElementsAre("06 09:00-06 10:00 Other", "05 09:00-05 10:00 Current"));
    EXPECT_EQ(Read(Save(team)).items.size(), 2u);
    team.SetCurrentResourceID(3);
    EXPECT_EQ(team.GetRecurrence(1), other);
    EXPECT_EQ(Read(Save(team)).items.size(), 1u);
    EXPECT_TRUE(team.RemoveAll());
    EXPECT_THAT(Query(team), IsEmpty());
    team.SetCurrentResourceID(0);
    EXPECT_TRUE(team.RemoveResource(7));
    EXPECT_THAT(Query(storage), ElementsAre("05 09:00-05 10:00 Current"));
}

// ---- spoilt data ----

class SpoiltData : public Storage {
protected:
    SpoiltData() {
        Add(March(3, 9), March(3, 10), u"Plain")->GetImages().AddTail(2);
        Add(March(4), March(6), u"All day")->SetAllDay(TRUE);
        Add(NewSeries(March(10), 5, u"Daily"));
        CZavuAppointment* const changed = OccurrenceOn(11);
        changed->SetInterval(March(20, 14), March(20, 15));
        changed->GetImages().AddTail(1);
        storage.Update(changed, March(11, 9));
        storage.Remove(OccurrenceOn(12));
        AddSeriesOf(CZavuRecurrenceRuleWeekly());
        AddSeriesOf(CZavuRecurrenceRuleMonthly());
        AddSeriesOf(CZavuRecurrenceRuleYearly());
        sound = Save(storage);
    }
    void AddSeriesOf(CZavuRecurrenceBaseRule&& rule) {
        rule.SetStartDate(Date(2024, 1, 1));
        auto* const master = new CZavuAppointment;
        master->SetRecurrence(new CZavuRecurrence(&rule));
        Add(master);
    }

    Bytes sound;
};

TEST_F(SpoiltData, WhatIsCutShortIsRefusedWhole) {
    ASSERT_EQ(Read(sound).items.size(), 6u);
    for (Bytes bytes = sound; bytes.size() > 1;) {
        bytes.pop_back();
        const CZavuReceivedAppointments read = Read(bytes);
        ASSERT_TRUE(read.items.empty() && !read.isWhole) << bytes.size();
    }
}

TEST_F(Storage, ASeriesThatFillsEachDayIsKeptAndShowsItsLatestOccurrences) {
    const auto onOneDay = [](CZavuRecurrenceBaseRule&& rule, int days) {
        rule.SetStartDate(Date(1900, 3, 3));
        rule.SetTimeStart(dates::SpanOf(9 * dates::kSecondsPerHour));
        rule.SetTimeFinish(COleDateTimeSpan(days, 10, 0, 0));
        auto* const master = new CZavuAppointment;
        master->SetRecurrence(new CZavuRecurrence(&rule));
        CZavuAppointmentStorage own;
        own.Add(master);
        CZavuReceivedAppointments read = Read(Save(own));
        EXPECT_EQ(read.items.size(), 1u);
        CZavuAppointmentStorage loaded;
        for (auto& appointment : read.items) {
            loaded.Add(appointment.release());
        }
        return Query(loaded).size();
    };
    EXPECT_EQ(onOneDay(CZavuRecurrenceRuleDaily(), 0), 31u);
    EXPECT_EQ(onOneDay(CZavuRecurrenceRuleDaily(), 60), 31u + 60u);
    EXPECT_EQ(onOneDay(CZavuRecurrenceRuleYearly(), 3'000), 9u);
    for (const int days : {300, 30'000, 750'000}) {
        EXPECT_EQ(onOneDay(CZavuRecurrenceRuleDaily(), days), 31u + 100u) << days;
    }
    // All have begun long ago, and last on.
    CZavuRecurrenceRuleDaily ended;
    ended.SetLimitType(ZAVU_RECURRENCE_LIMIT_COUNT);
    ended.SetLimitCount(150);
    EXPECT_EQ(onOneDay(std::move(ended), 60'000), 100u);
    CZavuRecurrenceRuleDaily twice;
    twice.SetLimitType(ZAVU_RECURRENCE_LIMIT_COUNT);
    twice.SetLimitCount(2);
    EXPECT_EQ(onOneDay(std::move(twice), 750'000), 2u);
}

TEST_F(SpoiltData, WhateverIsAcceptedCanBeStoredQueriedAndSavedAgain) {
    const long rounds = FuzzRounds(4000);
    std::mt19937 random(static_cast<unsigned>(rounds));
    long accepted = 0;
    for (long round = 0; round < rounds; ++round) {
        CZavuReceivedAppointments read = Read(Spoilt(sound, random));
        const auto count = read.items.size();
        CZavuAppointmentStorage filled;
        for (auto& appointment : read.items) {
            ASSERT_TRUE(appointment->HasValidDates()) << round;
            ASSERT_TRUE(filled.Add(appointment.release())) << round;
        }
        if (count > 0) {
            ++accepted;
            CZavuQueriedAppointments found;
            found.Refill([&](CZavuAppointmentArray& array) { filled.Query(array, March(1), March(31)); });
            ASSERT_TRUE(std::ranges::all_of(found, &CZavuAppointment::HasValidDates)) << round;
            ASSERT_EQ(Read(Save(filled)).items.size(), count) << round;
        }
    }
    EXPECT_GT(accepted, rounds / 20);
    EXPECT_LT(accepted, rounds);
}

}  // namespace
