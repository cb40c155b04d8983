#pragma once

#include <map>

#include "uilib/planner/model/Appointment.h"
#include "uilib/planner/model/RecurrenceBaseRule.h"

/// The rule of a series and the exceptions to it. It makes the occurrences, and keeps none of them.
class CZavuRecurrence : public CObject {
    DECLARE_SERIAL(CZavuRecurrence)

public:
    struct XZavuRecurrenceException {
        BOOL m_bDeleted = FALSE;
        COleDateTime m_dtStart;
        COleDateTime m_dtFinish;
        CZavuAppointmentPropertyList m_Properties;  ///< in which the occurrence differs from the master
    };

    CZavuRecurrence() = default;
    explicit CZavuRecurrence(const CZavuRecurrenceBaseRule* rule) { SetRule(rule); }

    /// The master, which owns this object.
    CZavuAppointment* GetAppointment() const { return m_pAppointment; }
    void SetAppointment(CZavuAppointment* master) { m_pAppointment = master; }
    CZavuRecurrenceBaseRule* GetRule() const { return m_pRule.get(); }
    /// Keeps a copy, and forgets all exceptions. Null changes nothing.
    void SetRule(const CZavuRecurrenceBaseRule* rule);

    /// Replaces what the array holds by the occurrences that meet the interval; the caller owns them. Where they last
    /// so long that more than a hundred have begun before, only the latest of these.
    virtual void Query(CZavuAppointmentArray& found, const COleDateTime& from, const COleDateTime& to);
    /// For a date that the rule gave. The caller owns it; null when it was deleted, or the master is not stored yet.
    virtual CZavuAppointment* CreateOccurrence(const COleDateTime& date);

    /// `properties` are all those of the changed occurrence. One that is deleted stays so.
    void SetException(const COleDateTime& date, const CZavuAppointmentPropertyList& properties, BOOL deleted);
    const XZavuRecurrenceException* GetException(const COleDateTime& date) const;
    BOOL ExceptionExists(const COleDateTime& date) const { return GetException(date) != nullptr; }
    void RemoveExceptions() { m_Exceptions.clear(); }

    void Serialize(CArchive& archive) override;

private:
    COleDateTime FindFirstDate(const COleDateTime& from) const;
    COleDateTime FindDateSince(const COleDateTime& date) const;
    bool HasTooManyBetween(COleDateTime date, const COleDateTime& end) const;
    void Load(CArchive& archive);

    CZavuAppointment* m_pAppointment = nullptr;
    std::unique_ptr<CZavuRecurrenceBaseRule> m_pRule;
    std::map<std::int64_t, XZavuRecurrenceException> m_Exceptions;  ///< by the seconds of the rule's date
};
