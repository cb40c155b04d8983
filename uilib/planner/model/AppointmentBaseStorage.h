#pragma once

// What the planner asks of the place where appointments are kept. A program may put a database behind it.

#include "uilib/planner/model/Appointment.h"

class CZavuAppointmentBaseStorage : public CObject {
    DECLARE_DYNAMIC(CZavuAppointmentBaseStorage)

public:
    /// TRUE: the storage has taken the appointment over. A clone becomes an exception of its series, and is deleted.
    virtual BOOL Add(CZavuAppointment* appointment) = 0;
    /// After a change; `oldStart` is the start under which it was stored, 0.0 if that is the same. A clone stays its
    /// owner's. With `forceAdd`, one that is not there is added.
    virtual BOOL Update(CZavuAppointment* appointment, const COleDateTime& oldStart, BOOL forceAdd = FALSE) = 0;
    /// Deletes it. For a clone that takes this one occurrence out of its series.
    virtual BOOL Remove(CZavuAppointment* appointment) = 0;
    virtual BOOL RemoveAll() = 0;
    /// All that lies on the days of the range, sorted, with the series as clones, which the caller owns.
    virtual void Query(CZavuAppointmentArray& found, const COleDateTime& first, const COleDateTime& last) = 0;
    /// Appends what is stored, the series as their masters.
    virtual void QueryAll(CZavuAppointmentArray& found) = 0;
    virtual BOOL IsEmpty() const = 0;
    /// The master of a series, or null.
    virtual CZavuAppointment* GetRecurrence(DWORD id) const = 0;
};

/// How a program describes a person, a room or whatever else has appointments of its own.
class CZavuAppointmentBaseResourceInfo : public CObject {
    DECLARE_DYNAMIC(CZavuAppointmentBaseResourceInfo)

public:
    virtual CString GetDescription() const = 0;
    /// Only the time of day is read. With 0.0 for either, the planner's working hours hold.
    virtual COleDateTime GetWorkStart() const = 0;
    virtual COleDateTime GetWorkEnd() const = 0;
};

/// A storage for each of several resources. Their IDs are never 0, which as the current one stands for all of them.
class CZavuAppointmentBaseMultiStorage : public CZavuAppointmentBaseStorage {
    DECLARE_DYNAMIC(CZavuAppointmentBaseMultiStorage)

public:
    /// `info` may be null. With `autoDelete`, storage and info are taken over, unless the answer is FALSE.
    virtual BOOL AddResource(UINT id, CZavuAppointmentBaseStorage* storage, CZavuAppointmentBaseResourceInfo* info,
                             BOOL autoDelete = TRUE) = 0;
    virtual BOOL RemoveResource(UINT id) = 0;
    virtual CZavuAppointmentBaseStorage* GetStorage(UINT id) const = 0;
    virtual int GetResourceCount() const = 0;
    /// Ascending.
    virtual void GetResourceIDs(CUIntArray& ids) const = 0;
    virtual CZavuAppointmentBaseResourceInfo* GetResourceInfo(UINT id) const = 0;
    virtual BOOL SetCurrentResourceID(UINT id) = 0;
    virtual UINT GetCurrentResourceID() const = 0;
};
