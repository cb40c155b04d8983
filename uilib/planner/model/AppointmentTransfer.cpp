/*
 * Carries appointments through an archive and back. Writing picks those that CanTransfer accepts,
 * then stores their number and the objects. Reading goes through CZavuReceivedAppointments, which
 * holds each object in a unique_ptr, drops null and invalid ones, and moves the rest to the
 * target; HandOver then releases them into the caller's array. The versions for files wrap the
 * file in an archive and share that path.
 */
#include "uilib/planner/model/AppointmentTransfer.h"

#include <algorithm>

#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/ReadOwned.h"

namespace {

void Move(CZavuAppointment& appointment, std::int64_t seconds) {
    appointment.SetInterval(dates::AddSeconds(appointment.GetStart(), seconds),
                            dates::AddSeconds(appointment.GetFinish(), seconds));
}

/// What a date stands for in views whose rows are not known.
COleDateTimeSpan UnitOf(ZAVU_PLANNER_TYPE type) {
    // Types that are neither day-like nor week or month get a unit of one second, so the earliest
    // start lands exactly on the target.
    const bool showsWholeDays = type == ZAVU_PLANNER_TYPE_WEEK || type == ZAVU_PLANNER_TYPE_MONTH;
    return dates::SpanOf(IsDayLike(type) ? dates::kSecondsPerHour : showsWholeDays ? dates::kSecondsPerDay : 1);
}

/// The start of the unit of time that holds the date.
COleDateTime StartOfUnit(const COleDateTime& date, const COleDateTimeSpan& span) {
    // The lower bound of 1 keeps an empty or negative span from becoming the divisor. With a unit
    // of 3600 a start at 9:40 gives 9:00.
    const int unit = std::max(static_cast<int>(dates::Seconds(span)), 1);
    return dates::FromSeconds(dates::FloorDivide(dates::Seconds(date), unit) * unit);
}

BOOL HandOver(CZavuReceivedAppointments received, CZavuAppointmentArray& appointments) {
    appointments.RemoveAll();
    appointments.SetSize(std::ssize(received.items));
    // From here on the array's raw pointers are the owners, since release() leaves nothing for
    // `received` to delete.
    std::ranges::transform(received.items, appointments.begin(), [](auto& item) { return item.release(); });
    return !appointments.IsEmpty();
}

}  // namespace

bool CanTransfer(const CZavuAppointment& appointment) {
    // Reading drops appointments with invalid dates, so they are kept out of the archive from the
    // start.
    return appointment.CanCopy() && appointment.HasValidDates();
}

BOOL WriteAppointmentsToArchive(CArchive& archive, const CZavuAppointmentArray& appointments) {
    // The number precedes the objects and the reader loops by it, so the choice must be complete
    // before anything is written.
    std::vector<const CZavuAppointment*> copyable;
    std::ranges::copy_if(appointments, std::back_inserter(copyable),
                         [](const CZavuAppointment* appointment) { return appointment && CanTransfer(*appointment); });
    if (copyable.empty()) {
        return FALSE;
    }
    try {
        archive << static_cast<DWORD>(copyable.size());
        for (const CZavuAppointment* const appointment : copyable) {
            archive.WriteObject(appointment);
        }
    } catch (const CArchiveException&) {
        return FALSE;
    }
    return TRUE;
}

BOOL WriteAppointmentsToFile(CFile* file, const CZavuAppointmentArray& appointments) {
    if (!file) {
        return FALSE;
    }
    CArchive archive(file, CArchive::store);
    const BOOL isWritten = WriteAppointmentsToArchive(archive, appointments);
    archive.Close();
    return isWritten;
}

CZavuReceivedAppointments::CZavuReceivedAppointments(CArchive& archive, const COleDateTimeSpan& unit,
                                                     const COleDateTime& target) {
    try {
        DWORD count = 0;
        for (archive >> count; count > 0; --count) {
            items.push_back(ReadOwned<CZavuAppointment>(archive));
        }
    } catch (const std::exception&) {
        // `isWhole` is still false here, so spoilt data shows as no items and not whole.
        items.clear();
        return;
    }
    // Null objects must go before RemoveInvalid, which dereferences each item.
    isWhole = std::erase(items, nullptr) == 0;
    RemoveInvalid();
    if (!items.empty() && dates::IsSet(target)) {
        // With an hour as unit, an earliest start of 9:40 and a target of 14:00, the distance runs
        // from 9:00 to 14:00, so the appointment arrives at 14:40 and the others move five hours
        // too.
        const CZavuAppointment& earliest =
            **std::ranges::min_element(items, {}, [](const auto& item) { return dates::Seconds(item->GetStart()); });
        // One that lasts all day has no hour, and those behind it keep theirs.
        earliest.IsAllDay() ? Offset(earliest.GetStart(), dates::Midnight(target))
                            : Offset(StartOfUnit(earliest.GetStart(), unit), target);
    }
}

CZavuReceivedAppointments::CZavuReceivedAppointments(CFile* file, const COleDateTimeSpan& unit,
                                                     const COleDateTime& target) {
    // Without a file the defaults stay: no items, and `isWhole` false.
    if (file) {
        CArchive archive(file, CArchive::load);
        *this = CZavuReceivedAppointments(archive, unit, target);
    }
}

void CZavuReceivedAppointments::Offset(const COleDateTime& from, const COleDateTime& to) {
    // Both distances are fixed before any item moves, as `from` may be the start of one. From
    // Monday 23:00 to Tuesday 1:00 it is two hours for timed appointments, but one day for all-day
    // ones.
    const std::int64_t seconds = dates::Seconds(to) - dates::Seconds(from);
    const std::int64_t days = dates::Day(to) - dates::Day(from);
    for (const auto& item : items) {
        Move(*item, item->IsAllDay() ? days * dates::kSecondsPerDay : seconds);
    }
    RemoveInvalid();
}

void CZavuReceivedAppointments::RemoveInvalid() {
    // The erasing stands first so that it runs even when `isWhole` is already false; once false,
    // the flag stays so.
    isWhole = std::erase_if(items, [](const auto& item) { return !item->HasValidDates(); }) == 0 && isWhole;
}

BOOL ReadAppointmentsFromArchive(CArchive& archive, CZavuAppointmentArray& appointments, ZAVU_PLANNER_TYPE type,
                                 const COleDateTime& target) {
    // `isWhole` is not passed on, so TRUE means that at least one appointment arrived, not that
    // all did.
    return HandOver({archive, UnitOf(type), target}, appointments);
}

BOOL ReadAppointmentsFromFile(CFile* file, CZavuAppointmentArray& appointments, ZAVU_PLANNER_TYPE type,
                              const COleDateTime& target) {
    return HandOver({file, UnitOf(type), target}, appointments);
}

void OffsetAppointments(CZavuAppointmentArray& appointments, const COleDateTimeSpan& span, BOOL forward) {
    const std::int64_t seconds = forward ? dates::Seconds(span) : -dates::Seconds(span);
    for (CZavuAppointment* const appointment : appointments) {
        if (appointment && span.GetStatus() == COleDateTimeSpan::valid) {
            // The remainder keeps the sign of `seconds`, so both directions round towards zero: 36
            // hours move an all-day appointment one day forward or one day back, and 20 hours
            // leave it in place.
            Move(*appointment, appointment->IsAllDay() ? seconds - seconds % dates::kSecondsPerDay : seconds);
        }
    }
}
