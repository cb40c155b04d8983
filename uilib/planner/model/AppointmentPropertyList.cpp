#include "uilib/planner/model/AppointmentPropertyList.h"

#include "uilib/planner/model/ReadOwned.h"

IMPLEMENT_SERIAL(CZavuAppointmentPropertyList, CObject, VERSIONABLE_SCHEMA | 1)

BOOL CZavuAppointmentPropertyList::Add(DWORD id, CZavuAppointmentBaseProperty* property) {
    if (!property || PropertyExists(id)) {
        return FALSE;
    }
    m_Properties[id] = property;
    return TRUE;
}

void CZavuAppointmentPropertyList::Set(DWORD id, std::unique_ptr<CZavuAppointmentBaseProperty> property) {
    CZavuAppointmentBaseProperty*& slot = m_Properties[id];
    delete std::exchange(slot, property.release());
}

void CZavuAppointmentPropertyList::CopyFrom(const CZavuAppointmentPropertyList& other) {
    if (&other != this) {
        RemoveAll();
        other.ForEach([this](DWORD id, const CZavuAppointmentBaseProperty& property) { Set(id, property.Clone()); });
    }
}

void CZavuAppointmentPropertyList::RemoveAll() {
    ForEach([](DWORD, const CZavuAppointmentBaseProperty& property) { delete &property; });
    m_Properties.RemoveAll();
}

CZavuAppointmentBaseProperty* CZavuAppointmentPropertyList::Get(DWORD id) const {
    const auto* const pair = m_Properties.PLookup(id);
    return pair ? pair->value : nullptr;
}

bool CZavuAppointmentPropertyList::operator==(const CZavuAppointmentPropertyList& other) const {
    bool isEqual = GetCount() == other.GetCount();
    ForEach([&](DWORD id, const CZavuAppointmentBaseProperty& property) {
        isEqual = isEqual && other.Get(id) && property == *other.Get(id);
    });
    return isEqual;
}

void CZavuAppointmentPropertyList::Serialize(CArchive& archive) {
    DWORD count = 0;
    if (archive.IsStoring()) {
        ForEach([&](DWORD, const CZavuAppointmentBaseProperty&) { ++count; });
        archive << count;
        ForEach([&](DWORD id, const CZavuAppointmentBaseProperty& property) { archive << id << &property; });
        return;
    }
    RemoveAll();
    for (archive >> count; count > 0; --count) {
        DWORD id = 0;
        archive >> id;
        auto property = ReadOwned<CZavuAppointmentBaseProperty>(archive);
        RequireSound(property && !PropertyExists(id));
        Set(id, std::move(property));
    }
}
