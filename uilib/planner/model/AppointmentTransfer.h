#pragma once

// Appointments as the clipboard and drags carry them: their number, then each as an object of an archive.

#include "uilib/planner/PlannerTypes.h"
#include "uilib/planner/model/Appointment.h"

/// It may be copied, and arrives where it is read.
bool CanTransfer(const CZavuAppointment& appointment);

/// Those that can be transferred. FALSE when there are none, or writing fails.
BOOL WriteAppointmentsToArchive(CArchive& archive, const CZavuAppointmentArray& appointments);
BOOL WriteAppointmentsToFile(CFile* file, const CZavuAppointmentArray& appointments);

/// The caller owns what is read. With a `target`, all move so that the earliest begins in its hour, or for the types
/// that show whole days, or when it lasts all day itself, on its day. Spoilt data gives FALSE and nothing; single
/// appointments whose dates are invalid are left out.
BOOL ReadAppointmentsFromArchive(CArchive& archive, CZavuAppointmentArray& appointments, ZAVU_PLANNER_TYPE type,
                                 const COleDateTime& target);
BOOL ReadAppointmentsFromFile(CFile* file, CZavuAppointmentArray& appointments, ZAVU_PLANNER_TYPE type,
                              const COleDateTime& target);

/// All-day ones go by the whole days in the span.
void OffsetAppointments(CZavuAppointmentArray& appointments, const COleDateTimeSpan& span, BOOL forward);

/// The same reading, for callers that must know whether all arrived. `unit` is what the target stands for, a row or a
/// day: the earliest appointment keeps its place within it.
struct CZavuReceivedAppointments {
    CZavuReceivedAppointments() = default;
    CZavuReceivedAppointments(CArchive& archive, const COleDateTimeSpan& unit, const COleDateTime& target);
    /// The file may be null.
    CZavuReceivedAppointments(CFile* file, const COleDateTimeSpan& unit, const COleDateTime& target);

    /// All go as far as it is from one date to the other; all-day ones, which have no hour, by their days. Those that
    /// leave the range of dates are left out.
    void Offset(const COleDateTime& from, const COleDateTime& to);

    std::vector<std::unique_ptr<CZavuAppointment>> items;
    bool isWhole = false;  ///< none was left out

private:
    void RemoveInvalid();
};
