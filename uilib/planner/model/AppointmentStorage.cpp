#include "uilib/planner/model/AppointmentStorage.h"

#include <algorithm>

#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/AppointmentOrder.h"
#include "uilib/planner/model/Recurrence.h"

namespace {

/// Behind the last one with the same times, else before the first that starts later.
auto PlaceInDay(std::vector<CZavuAppointment*>& day, const CZavuAppointment& appointment) {
    const int start = dates::MinuteOfDay(appointment.GetStart());
    const int finish = dates::MinuteOfDay(appointment.GetFinish());
    const auto alike = std::find_if(day.rbegin(), day.rend(), [&](const CZavuAppointment* other) {
        return dates::MinuteOfDay(other->GetStart()) == start && dates::MinuteOfDay(other->GetFinish()) == finish;
    });
    if (alike != day.rend()) {
        return alike.base();
    }
    return std::ranges::find_if(
        day, [&](const CZavuAppointment* other) { return dates::MinuteOfDay(other->GetStart()) > start; });
}

}  // namespace

IMPLEMENT_DYNCREATE(CZavuAppointmentStorage, CZavuAppointmentBaseStorage)

CZavuAppointmentStorage::~CZavuAppointmentStorage() {
    CZavuAppointmentStorage::RemoveAll();
}

// ---- filing ----

void CZavuAppointmentStorage::File(CZavuAppointment* appointment) {
    const int day = dates::Day(appointment->GetStart());
    std::vector<CZavuAppointment*>& list = m_Days[day];
    list.insert(PlaceInDay(list, *appointment), appointment);
    m_Places[appointment] = {0, day};
    if (const int reach = dates::Day(appointment->GetFinish()) - day; reach > 0) {
        m_Reaching.emplace(day, appointment);
        m_nLongestReach = std::max(m_nLongestReach, reach);
    }
}

void CZavuAppointmentStorage::FileSeries(CZavuAppointment* master) {
    DWORD id = master->GetRecurrenceID();
    while (id == 0 || m_mapRecurrences.contains(id)) {
        id = ++m_LastRecurrenceID;
    }
    m_LastRecurrenceID = std::max(m_LastRecurrenceID, id);
    master->SetRecurrenceID(id);
    m_mapRecurrences[id] = master;
    m_Places[master] = {id, 0};
}

/// By what it is now. A series that got a new recurrence keeps its ID.
void CZavuAppointmentStorage::Refile(CZavuAppointment* appointment) {
    const DWORD series = m_Places.at(appointment).series;
    Unfile(appointment);
    if (!appointment->GetRecurrence()) {
        File(appointment);
        return;
    }
    if (appointment->GetRecurrenceID() == 0) {
        appointment->SetRecurrenceID(series);
    }
    FileSeries(appointment);
}

bool CZavuAppointmentStorage::Unfile(CZavuAppointment* appointment) {
    const auto entry = m_Places.extract(appointment);
    if (!entry) {
        return false;
    }
    const Place place = entry.mapped();
    if (place.series != 0) {
        m_mapRecurrences.erase(place.series);
        return true;
    }
    std::erase(m_Days[place.day], appointment);
    if (m_Days[place.day].empty()) {
        m_Days.erase(place.day);
    }
    const auto [first, last] = m_Reaching.equal_range(place.day);
    const auto found = std::find_if(first, last, [&](const auto& other) { return other.second == appointment; });
    if (found != last) {
        m_Reaching.erase(found);
    }
    return true;
}

bool CZavuAppointmentStorage::Discard(CZavuAppointment* appointment) {
    const bool wasStored = Unfile(appointment);
    if (wasStored && m_bAutoDelete) {
        delete appointment;
    }
    return wasStored;
}

/// False without the master.
bool CZavuAppointmentStorage::RecordException(const CZavuAppointment& clone, bool isDeleted) {
    const CZavuAppointment* const master = GetRecurrence(clone.GetRecurrenceID());
    if (!master || !master->GetRecurrence()) {
        return false;
    }
    CZavuAppointmentPropertyList properties;
    clone.GetProperties(properties);
    master->GetRecurrence()->SetException(clone.GetRecurrenceDate(), properties, isDeleted);
    return true;
}

// ---- changes ----

BOOL CZavuAppointmentStorage::Add(CZavuAppointment* appointment) {
    if (!appointment) {
        return FALSE;
    }
    if (m_Places.contains(appointment) || (appointment->IsRecurrence() && AddRecurrence(appointment))) {
        return TRUE;
    }
    appointment->RemoveRecurrence();  // as a clone it would be deleted with the next query
    File(appointment);
    return TRUE;
}

BOOL CZavuAppointmentStorage::AddRecurrence(CZavuAppointment* appointment) {
    if (appointment && appointment->GetRecurrence()) {
        m_Places.contains(appointment) ? Refile(appointment) : FileSeries(appointment);
        return TRUE;
    }
    if (!appointment || !appointment->IsRecurrenceClone() || !RecordException(*appointment, false)) {
        return FALSE;
    }
    delete appointment;
    return TRUE;
}

BOOL CZavuAppointmentStorage::Update(CZavuAppointment* appointment, const COleDateTime& oldStart, BOOL forceAdd) {
    if (!appointment) {
        return FALSE;
    }
    if (appointment->IsRecurrence() && UpdateRecurrence(appointment, oldStart)) {
        return TRUE;
    }
    if (!m_Places.contains(appointment)) {
        return forceAdd && Add(appointment);
    }
    Refile(appointment);
    return TRUE;
}

BOOL CZavuAppointmentStorage::UpdateRecurrence(CZavuAppointment* appointment, const COleDateTime&) {
    if (appointment && appointment->IsRecurrenceClone()) {
        RecordException(*appointment, false);
        return TRUE;
    }
    if (!m_Places.contains(appointment)) {
        return FALSE;
    }
    Refile(appointment);
    return TRUE;
}

BOOL CZavuAppointmentStorage::Remove(CZavuAppointment* appointment) {
    return appointment && ((appointment->IsRecurrence() && RemoveRecurrence(appointment)) || Discard(appointment));
}

BOOL CZavuAppointmentStorage::RemoveRecurrence(CZavuAppointment* appointment) {
    if (!appointment) {
        return FALSE;
    }
    if (!appointment->IsRecurrenceClone()) {
        return Discard(appointment);
    }
    RecordException(*appointment, true);
    delete appointment;
    return TRUE;
}

BOOL CZavuAppointmentStorage::RemoveAllRecurrences() {
    while (!m_mapRecurrences.empty()) {
        Discard(m_mapRecurrences.begin()->second);
    }
    return TRUE;
}

BOOL CZavuAppointmentStorage::RemoveAll() {
    RemoveAllRecurrences();
    m_mapRecurrences.clear();
    m_Days.clear();
    m_Reaching.clear();
    m_nLongestReach = 0;
    for (const auto& [appointment, place] : std::exchange(m_Places, {})) {
        if (m_bAutoDelete) {
            delete appointment;
        }
    }
    return TRUE;
}

// ---- questions ----

void CZavuAppointmentStorage::Query(CZavuAppointmentArray& found, const COleDateTime& first, const COleDateTime& last) {
    found.RemoveAll();
    if (!(first <= last)) {
        return;
    }
    CZavuAppointmentArray occurrences;
    for (const auto& [id, master] : m_mapRecurrences) {
        if (CZavuRecurrence* const recurrence = master->GetRecurrence()) {
            recurrence->Query(occurrences, first, last);
            for (CZavuAppointment* const occurrence : occurrences) {
                found.Add(occurrence);
            }
        }
    }
    const int firstDay = dates::Day(first);
    const int lastDay = firstDay + dates::WholeDays(first, last);
    for (auto day = m_Days.lower_bound(firstDay); day != m_Days.end() && day->first <= lastDay; ++day) {
        for (CZavuAppointment* const appointment : day->second) {
            found.Add(appointment);
        }
    }
    const auto end = m_Reaching.lower_bound(firstDay);
    for (auto entry = m_Reaching.lower_bound(firstDay - m_nLongestReach); entry != end; ++entry) {
        CZavuAppointment* const earlier = entry->second;
        if (IsAppointmentInDate(earlier, first) && (earlier->IsAllDay() || earlier->GetFinish() >= first)) {
            found.Add(earlier);
        }
    }
    SortAppointments(found);
}

void CZavuAppointmentStorage::QueryAll(CZavuAppointmentArray& found) {
    for (const auto& [day, list] : m_Days) {
        for (CZavuAppointment* const appointment : list) {
            found.Add(appointment);
        }
    }
    for (const auto& [id, master] : m_mapRecurrences) {
        found.Add(master);
    }
}

CZavuAppointment* CZavuAppointmentStorage::GetRecurrence(DWORD id) const {
    const auto found = m_mapRecurrences.find(id);
    return found == m_mapRecurrences.end() ? nullptr : found->second;
}
