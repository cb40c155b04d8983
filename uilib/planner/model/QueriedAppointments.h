#pragma once

#include "uilib/planner/model/Appointment.h"

/// What a query has answered. It owns the clones among them; an appointment that is deleted leaves it by itself.
class CZavuQueriedAppointments : public CZavuAppointmentArray, private CZavuAppointmentWatcher {
public:
    CZavuQueriedAppointments() = default;
    ~CZavuQueriedAppointments() override { Clear(); }

    /// `query` fills the array that it is given.
    template <class Query>
    void Refill(Query query) {
        CZavuAppointmentArray found;
        query(found);
        Clear();
        Adopt(found);
    }
    void Clear();
    bool Contains(const CZavuAppointment* appointment) const;
    /// For an appointment that a storage gave up without deleting it.
    void Forget(CZavuAppointment* appointment);

private:
    void Adopt(const CZavuAppointmentArray& found);
    void OnAppointmentDeleted(CZavuAppointment* appointment) override { Forget(appointment); }
};
