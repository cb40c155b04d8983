/*
 * Holds the answer of a query and watches each appointment in it, so that one deleted elsewhere
 * drops out through Forget. Refill runs the query before it clears the former answer.
 */
#include "uilib/planner/model/QueriedAppointments.h"

#include <algorithm>

void CZavuQueriedAppointments::Adopt(const CZavuAppointmentArray& found) {
    for (CZavuAppointment* const appointment : found) {
        if (appointment) {
            Add(appointment);
            appointment->AddWatcher(this);
        }
    }
}

void CZavuQueriedAppointments::Clear() {
    // Works on a copy, with the array already empty and the watcher removed, so deleting a clone
    // cannot call back into the array during the loop.
    const std::vector<CZavuAppointment*> former(begin(), end());
    RemoveAll();
    for (CZavuAppointment* const appointment : former) {
        appointment->RemoveWatcher(this);
        if (appointment->IsRecurrenceClone()) {
            delete appointment;
        }
    }
}

bool CZavuQueriedAppointments::Contains(const CZavuAppointment* appointment) const {
    return std::find(begin(), end(), appointment) != end();
}

void CZavuQueriedAppointments::Forget(CZavuAppointment* appointment) {
    if (const auto found = std::find(begin(), end(), appointment); found != end()) {
        RemoveAt(found - begin());
        appointment->RemoveWatcher(this);
    }
}
