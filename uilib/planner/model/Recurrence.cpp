/*
 * Produces the occurrences of a series from its rule, its master and its exceptions. Query first
 * takes the changed occurrences by their own times, then walks the rule's dates and skips those
 * that have an exception; both ways go through CreateOccurrence. Exceptions are keyed by the date
 * that the rule gave, not by the time to which an occurrence was moved. Rule and master must both
 * be set before the rule's dates can be walked.
 */
#include "uilib/planner/model/Recurrence.h"

#include <numeric>

#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/ReadOwned.h"

IMPLEMENT_SERIAL(CZavuRecurrence, CObject, VERSIONABLE_SCHEMA | 1)

namespace {

/// Of a series that lays thousands of occurrences on each day, no view could show all, and no user would wait for them.
constexpr int kMostAtOnce = 100;

}  // namespace

void CZavuRecurrence::SetRule(const CZavuRecurrenceBaseRule* rule) {
    if (rule) {
        m_pRule.reset(rule->Clone());
        // The exceptions are keyed by dates of the former rule, which the new one need not give.
        RemoveExceptions();
    }
}

// ---- occurrences ----

CZavuAppointment* CZavuRecurrence::CreateOccurrence(const COleDateTime& date) {
    const XZavuRecurrenceException* const exception = GetException(date);
    if (exception && exception->m_bDeleted) {
        return nullptr;
    }
    std::unique_ptr<CZavuAppointment> clone(CZavuAppointment::CreateRecurrenceClone(m_pAppointment, date));
    if (clone && exception) {
        // Lays just the stored differences over the clone; all else comes from the master.
        clone->SetProperties(exception->m_Properties);
    }
    return clone.release();
}

/// Occurrences that last for days may have begun before the interval: as many days as they last, rounded.
COleDateTime CZavuRecurrence::FindFirstDate(const COleDateTime& from) const {
    int days = 0;
    if (!IsSameDay(m_pAppointment->GetStart(), m_pAppointment->GetFinish())) {
        const std::int64_t duration = std::max<std::int64_t>(dates::Seconds(m_pAppointment->GetDuration()), 0);
        // Adding half a day rounds to the nearest: 25 hours give 1 day, 36 hours give 2.
        days = static_cast<int>((duration + dates::kSecondsPerDay / 2) / dates::kSecondsPerDay);
    }
    const auto since = [&](int back) { return FindDateSince(dates::AddDays(from, -back)); };
    if (days > kMostAtOnce && HasTooManyBetween(since(days), from)) {
        int few = 0;
        // Halves the range between `few`, which is known to give at most kMostAtOnce dates, and
        // `many`, which gives more. For a daily rule and a duration of 400 days it ends with `few`
        // at 100.
        for (int many = days; many - few > 1;) {
            const int middle = std::midpoint(few, many);
            (HasTooManyBetween(since(middle), from) ? many : few) = middle;
        }
        days = few;
    }
    return since(days);
}

COleDateTime CZavuRecurrence::FindDateSince(const COleDateTime& date) const {
    // GetFirstOccurrence gives nothing for dates before the start, so there the start itself is
    // the answer.
    return date > m_pRule->GetStartDate() ? m_pRule->GetFirstOccurrence(date) : m_pRule->GetStartDate();
}

bool CZavuRecurrence::HasTooManyBetween(COleDateTime date, const COleDateTime& end) const {
    int count = 0;
    // Stops at 101 dates, which is enough to decide and bounds the cost of each probe.
    for (; dates::IsSet(date) && date < end && count <= kMostAtOnce; ++count) {
        date = m_pRule->StepFrom(date);
    }
    return count > kMostAtOnce;
}

void CZavuRecurrence::Query(CZavuAppointmentArray& found, const COleDateTime& from, const COleDateTime& to) {
    found.RemoveAll();
    // An occurrence may have been moved into the interval from a date far outside it, so every
    // exception is tested by its own times.
    for (const auto& [seconds, exception] : m_Exceptions) {
        const COleDateTime& end = std::max(exception.m_dtStart, exception.m_dtFinish);  // they need not be in order
        if (exception.m_bDeleted || !(exception.m_dtStart <= to && end >= from)) {
            continue;
        }
        if (CZavuAppointment* const changed = CreateOccurrence(dates::FromSeconds(seconds))) {
            found.Add(changed);
        }
    }
    if (!m_pRule || !m_pAppointment) {
        return;
    }
    for (COleDateTime date = FindFirstDate(from); dates::IsSet(date) && date <= to;) {
        // Dates with an exception were dealt with above; making them here would give changed ones
        // twice.
        std::unique_ptr<CZavuAppointment> occurrence(ExceptionExists(date) ? nullptr : CreateOccurrence(date));
        // One that ends where the interval begins is over, unless it has no length or takes that whole day.
        if (occurrence &&
            (occurrence->GetFinish() != from || occurrence->GetStart() == from || occurrence->IsAllDay())) {
            found.Add(occurrence.release());
        }
        // StepFrom gives a later date or an unset one, so the loop advances or ends.
        date = m_pRule->StepFrom(date);
    }
}

// ---- exceptions ----

const CZavuRecurrence::XZavuRecurrenceException* CZavuRecurrence::GetException(const COleDateTime& date) const {
    if (m_Exceptions.empty()) {
        return nullptr;
    }
    const auto found = m_Exceptions.find(dates::Seconds(date));
    return found == m_Exceptions.end() ? nullptr : &found->second;
}

void CZavuRecurrence::SetException(const COleDateTime& date, const CZavuAppointmentPropertyList& properties,
                                   BOOL deleted) {
    if (deleted) {
        // Makes the entry if there is none. Its times may stay unset, as Query and Load look at
        // the deleted flag before they rely on them.
        XZavuRecurrenceException& exception = m_Exceptions[dates::Seconds(date)];
        exception.m_bDeleted = TRUE;
        exception.m_Properties.RemoveAll();
        return;
    }
    // Stays valid while the loop below writes, since a std::map does not move its elements.
    const XZavuRecurrenceException* const known = GetException(date);
    const auto* const start = properties.GetValue(ZAVU_APPOINTMENT_PROPERTY_START);
    const auto* const finish = properties.GetValue(ZAVU_APPOINTMENT_PROPERTY_FINISH);
    if (!m_pAppointment || !m_pRule || !start || !finish || (known && known->m_bDeleted)) {
        return;
    }

    // The times that the occurrence has without an exception are the master's, which are the rule's unless it is
    // all-day.
    const COleDateTime usualStart = dates::At(dates::Day(date), dates::SecondOfDay(m_pAppointment->GetStart()));
    const COleDateTime usualFinish = usualStart + (m_pAppointment->GetFinish() - m_pAppointment->GetStart());
    // Once an occurrence has times of its own, they are written each time. If it was moved from
    // 9:00 to 11:00 and now goes back to 9:00, the stored 11:00 must be replaced although 9:00 is
    // the usual start.
    const bool hasOwnTimes = start->ToDateTime() != usualStart || finish->ToDateTime() != usualFinish ||
                             (known && known->m_Properties.PropertyExists(ZAVU_APPOINTMENT_PROPERTY_START));
    CZavuAppointmentPropertyList usual;
    m_pAppointment->GetProperties(usual);
    usual.ForEach([&](DWORD id, const CZavuAppointmentBaseProperty& ofMaster) {
        const CZavuAppointmentBaseProperty* const wanted = properties.Get(id);
        const CZavuAppointmentBaseProperty* const changedBefore = known ? known->m_Properties.Get(id) : nullptr;
        const bool isTime = id == ZAVU_APPOINTMENT_PROPERTY_START || id == ZAVU_APPOINTMENT_PROPERTY_FINISH;
        // Start and finish are judged as a pair, so a change to one stores both. Other properties
        // are compared with the earlier change, if any, else with the master: a subject changed
        // from A to B and back to A is stored as A.
        if (wanted && (isTime ? hasOwnTimes : *wanted != (changedBefore ? *changedBefore : ofMaster))) {
            // The entry is made at the first difference, so an occurrence equal to the usual one
            // gets no exception.
            XZavuRecurrenceException& exception = m_Exceptions[dates::Seconds(date)];
            exception.m_dtStart = start->ToDateTime();
            exception.m_dtFinish = finish->ToDateTime();
            exception.m_Properties.Set(id, wanted->Clone());
        }
    });
}

// ---- archives ----

void CZavuRecurrence::Serialize(CArchive& archive) {
    if (archive.IsLoading()) {
        Load(archive);
        return;
    }
    // Load reads in this same order, and expects a property list just where the deleted flag is
    // not set.
    archive << m_pRule.get() << static_cast<DWORD>(m_Exceptions.size());
    for (const auto& [seconds, exception] : m_Exceptions) {
        archive << dates::FromSeconds(seconds) << exception.m_dtStart << exception.m_dtFinish << exception.m_bDeleted;
        if (!exception.m_bDeleted) {
            archive << &exception.m_Properties;
        }
    }
}

void CZavuRecurrence::Load(CArchive& archive) {
    RemoveExceptions();
    // A null rule in the archive leaves the present one in place.
    if (auto rule = ReadOwned<CZavuRecurrenceBaseRule>(archive)) {
        m_pRule = std::move(rule);
    }
    DWORD count = 0;
    for (archive >> count; count > 0; --count) {
        COleDateTime date;
        archive >> date;
        // A second entry for the same date would overwrite the first, so it counts as spoilt data.
        RequireSound(dates::IsValid(date) && !ExceptionExists(date));
        XZavuRecurrenceException& exception = m_Exceptions[dates::Seconds(date)];
        archive >> exception.m_dtStart >> exception.m_dtFinish >> exception.m_bDeleted;
        if (!exception.m_bDeleted) {
            const auto properties = ReadOwned<CZavuAppointmentPropertyList>(archive);
            // Query compares these times with its interval, so they must be valid; those of a
            // deleted occurrence are not checked.
            RequireSound(properties && CZavuAppointment::AreSound(*properties) && dates::IsValid(exception.m_dtStart) &&
                         dates::IsValid(exception.m_dtFinish));
            exception.m_Properties.CopyFrom(*properties);
        }
    }
}
