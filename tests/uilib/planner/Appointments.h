/*
 * Gives planner tests the means to compare, save and damage appointments. Query, LineOf and
 * LinesOf turn what a storage finds into lines of text. Save writes a storage to bytes, Read turns
 * bytes into appointments, and Load hands those to a storage, while Spoilt can change the bytes in
 * between. A series is a daily rule wrapped in a recurrence and set on a master appointment.
 */
#pragma once

#include <gmock/gmock.h>

#include <cstring>
#include <random>
#include <string>
#include <vector>

#include "platform/base/files/MemoryFile.h"
#include "tests/uilib/foundation/Records.h"
#include "tests/uilib/planner/FixedWorld.h"
#include "uilib/planner/model/AppointmentBaseStorage.h"
#include "uilib/planner/model/AppointmentTransfer.h"
#include "uilib/planner/model/QueriedAppointments.h"
#include "uilib/planner/model/Recurrence.h"
#include "uilib/planner/model/RecurrenceRules.h"

using Lines = std::vector<std::string>;
using Bytes = std::vector<BYTE>;

/// "12 09:00-12 10:00 Text": days of the month, and times. A star marks an all-day one.
inline std::string LineOf(const CZavuAppointment& appointment) {
    const CString line = appointment.GetStart().Format(u"%d %H:%M-") + appointment.GetFinish().Format(u"%d %H:%M ") +
                         (appointment.IsAllDay() ? u"*" : u"") + appointment.GetDescription();
    return ToUtf8(line.View());
}

inline Lines LinesOf(const CZavuAppointmentArray& appointments) {
    Lines lines;
    for (const CZavuAppointment* const appointment : appointments) {
        lines.push_back(LineOf(*appointment));
    }
    return lines;
}

inline Lines Query(CZavuAppointmentBaseStorage& storage, const COleDateTime& first = March(1),
                   const COleDateTime& last = March(31, 23, 59, 59)) {
    CZavuQueriedAppointments found;
    found.Refill([&](CZavuAppointmentArray& array) { storage.Query(array, first, last); });
    return LinesOf(found);
}

/// From nine to ten on some days in a row.
inline CZavuRecurrence* NewDailyRecurrence(const COleDateTime& start, int count) {
    CZavuRecurrenceRuleDaily rule;
    rule.SetStartDate(start);
    rule.SetTimeStart(COleDateTimeSpan(0, 9, 0, 0));
    rule.SetTimeFinish(COleDateTimeSpan(0, 10, 0, 0));
    rule.SetLimitType(ZAVU_RECURRENCE_LIMIT_COUNT);
    rule.SetLimitCount(count);
    return new CZavuRecurrence(&rule);
}

inline CZavuAppointment* NewSeries(const COleDateTime& start, int count, const CString& text) {
    // Start and finish are the same moment here; the hours from nine to ten come from the rule
    // alone.
    auto* const master = new CZavuAppointment(start, start, text);
    master->SetRecurrence(NewDailyRecurrence(start, count));
    return master;
}

inline Bytes Save(CZavuAppointmentBaseStorage& storage) {
    CZavuAppointmentArray all;
    storage.QueryAll(all);
    CMemFile file;
    WriteAppointmentsToFile(&file, all);
    return ContentOf(file);
}

inline CZavuReceivedAppointments Read(Bytes bytes) {
    // CMemFile works on this buffer rather than on a copy, and takes a pointer to non-const bytes,
    // hence the parameter by value.
    CMemFile file(bytes.data(), static_cast<UINT>(bytes.size()));
    return {&file, ZAVU_PLANNER_TYPE_DAY, COleDateTime()};
}

inline void Load(CZavuAppointmentBaseStorage& storage, const Bytes& bytes) {
    for (auto& appointment : Read(bytes).items) {
        EXPECT_TRUE(storage.Add(appointment.release()));
    }
}

/// PLANNER_FUZZ_ROUNDS makes the runs on spoilt data as long as one likes, and gives each number a course of its own.
inline long FuzzRounds(long usual) {
    const char* const wanted = std::getenv("PLANNER_FUZZ_ROUNDS");
    // Text that is no number gives 0 rounds.
    return wanted ? std::atol(wanted) : usual;
}

/// With one to four changes.
inline Bytes Spoilt(Bytes bytes, std::mt19937& random) {
    constexpr DWORD kEdges[] = {0, 1, 6, 0x7FFF, 0x8001, 0xFFFF, 0x7FF80000, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF};
    for (auto changes = 1 + random() % 4; changes > 0; --changes) {
        // There must be more than 16 bytes. A start is drawn from the first size - 16, so that a
        // change of up to 16 bytes stays inside: of 100 bytes, the last start is 83 and the last
        // byte touched 98.
        const auto place = [&] { return bytes.begin() + random() % (bytes.size() - 16); };
        switch (random() % 4) {
            case 0:
                *place() ^= 1 << random() % 8;
                break;
            case 1:
                *place() = static_cast<BYTE>(random());
                break;
            case 2:
                // Copies two or four bytes. On a little-endian machine two are the low half, so
                // 0x7FF80000 then writes zeros.
                std::memcpy(&*place(), &kEdges[random() % std::size(kEdges)], 2 << random() % 2);
                break;
            default:
                // Source and target are drawn apart and may overlap, which memmove allows and
                // memcpy does not.
                std::memmove(&*place(), &*place(), 1 + random() % 16);
        }
    }
    return bytes;
}
