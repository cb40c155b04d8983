#pragma once

#include "uilib/planner/model/Appointment.h"

/// The planner's one order, as -1, 0 or 1: by resource, by day, long ones first, by start, the longer first, by text.
int CompareAppointments(const CZavuAppointment* first, const CZavuAppointment* second);
/// The same order, but for the texts.
bool IsEarlier(const CZavuAppointment* first, const CZavuAppointment* second);
/// The first `count` of them; -1 is all.
void SortAppointments(CZavuAppointmentArray& appointments, int count = -1);
