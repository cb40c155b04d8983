#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "uilib/planner/model/AppointmentBaseStorage.h"

/// Keeps appointments in memory, filed by the day of their start, so that a query costs what it finds.
///
/// It remembers where it has filed each, and so finds one again however that was changed.
class CZavuAppointmentStorage : public CZavuAppointmentBaseStorage {
    DECLARE_DYNCREATE(CZavuAppointmentStorage)

public:
    CZavuAppointmentStorage() = default;
    ~CZavuAppointmentStorage() override;

    /// Off: what is removed is not deleted. Clones always are.
    void SetAutoDelete(BOOL autoDelete) { m_bAutoDelete = autoDelete; }
    BOOL IsAutoDelete() const { return m_bAutoDelete; }

    /// A clone without its master is stored as a plain appointment. One that is stored already stays as it is.
    BOOL Add(CZavuAppointment* appointment) override;
    BOOL Update(CZavuAppointment* appointment, const COleDateTime& oldStart, BOOL forceAdd = FALSE) override;
    BOOL Remove(CZavuAppointment* appointment) override;
    BOOL RemoveAll() override;
    void Query(CZavuAppointmentArray& found, const COleDateTime& first, const COleDateTime& last) override;
    void QueryAll(CZavuAppointmentArray& found) override;
    /// Series do not count.
    BOOL IsEmpty() const override { return m_Days.empty(); }
    CZavuAppointment* GetRecurrence(DWORD id) const override;

    // The same for masters and clones. A master whose ID is 0, or taken, gets a new one.
    virtual BOOL AddRecurrence(CZavuAppointment* appointment);
    virtual BOOL UpdateRecurrence(CZavuAppointment* appointment, const COleDateTime& oldStart);
    virtual BOOL RemoveRecurrence(CZavuAppointment* appointment);
    virtual BOOL RemoveAllRecurrences();

private:
    /// A series has its ID, all others their day.
    struct Place {
        DWORD series = 0;
        int day = 0;
    };

    void File(CZavuAppointment* appointment);
    void FileSeries(CZavuAppointment* master);
    void Refile(CZavuAppointment* appointment);
    bool Unfile(CZavuAppointment* appointment);
    bool Discard(CZavuAppointment* appointment);
    bool RecordException(const CZavuAppointment& clone, bool isDeleted);

    BOOL m_bAutoDelete = TRUE;
    std::unordered_map<CZavuAppointment*, Place> m_Places;
    std::map<int, std::vector<CZavuAppointment*>> m_Days;
    /// Those that end on a later day are here as well. None of them began more than `m_nLongestReach` days earlier.
    std::multimap<int, CZavuAppointment*> m_Reaching;
    int m_nLongestReach = 0;
    std::map<DWORD, CZavuAppointment*> m_mapRecurrences;
    DWORD m_LastRecurrenceID = 0;
};
