#include "uilib/planner/model/AppointmentMultiStorage.h"

IMPLEMENT_DYNCREATE(CZavuAppointmentMultiStorage, CZavuAppointmentBaseMultiStorage)

CZavuAppointmentMultiStorage::~CZavuAppointmentMultiStorage() {
    while (!m_mapResources.empty()) {
        CZavuAppointmentMultiStorage::RemoveResource(m_mapResources.begin()->first);
    }
}

// ---- resources ----

BOOL CZavuAppointmentMultiStorage::AddResource(UINT id, CZavuAppointmentBaseStorage* storage,
                                               CZavuAppointmentBaseResourceInfo* info, BOOL autoDelete) {
    if (id == 0 || !storage || !m_mapResources.emplace(id, XResource{storage, info, autoDelete}).second) {
        return FALSE;
    }
    if (m_mapResources.size() == 1) {
        m_CurrentResourceID = id;
    }
    CZavuAppointmentArray stored;
    storage->QueryAll(stored);
    for (CZavuAppointment* const appointment : stored) {
        appointment->SetResourceID(id);
    }
    return TRUE;
}

BOOL CZavuAppointmentMultiStorage::RemoveResource(UINT id) {
    const auto entry = m_mapResources.extract(id);
    if (!entry) {
        return FALSE;
    }
    if (id == m_CurrentResourceID) {
        m_CurrentResourceID = 0;
    }
    if (entry.mapped().bAutoDelete) {
        delete entry.mapped().pStorage;
        delete entry.mapped().pResourceInfo;
    }
    return TRUE;
}

const CZavuAppointmentMultiStorage::XResource* CZavuAppointmentMultiStorage::GetResource(UINT id) const {
    const auto found = m_mapResources.find(id);
    return found == m_mapResources.end() ? nullptr : &found->second;
}

CZavuAppointmentBaseStorage* CZavuAppointmentMultiStorage::GetStorage(UINT id) const {
    const XResource* const resource = GetResource(id);
    return resource ? resource->pStorage : nullptr;
}

CZavuAppointmentBaseResourceInfo* CZavuAppointmentMultiStorage::GetResourceInfo(UINT id) const {
    const XResource* const resource = GetResource(id);
    return resource ? resource->pResourceInfo : nullptr;
}

void CZavuAppointmentMultiStorage::GetResourceIDs(CUIntArray& ids) const {
    ids.RemoveAll();
    for (const auto& [id, resource] : m_mapResources) {
        ids.Add(id);
    }
}

BOOL CZavuAppointmentMultiStorage::SetCurrentResourceID(UINT id) {
    if (id != 0 && !GetResource(id)) {
        return FALSE;
    }
    m_CurrentResourceID = id;
    return TRUE;
}

// ---- appointments ----

UINT CZavuAppointmentMultiStorage::ResourceOf(const CZavuAppointment& appointment) const {
    return appointment.GetResourceID() != 0 ? appointment.GetResourceID() : m_CurrentResourceID;
}

CZavuAppointmentBaseStorage* CZavuAppointmentMultiStorage::StorageOf(const CZavuAppointment* appointment) const {
    return appointment ? GetStorage(ResourceOf(*appointment)) : nullptr;
}

BOOL CZavuAppointmentMultiStorage::Add(CZavuAppointment* appointment) {
    CZavuAppointmentBaseStorage* const storage = StorageOf(appointment);
    if (!storage) {
        return FALSE;
    }
    appointment->SetResourceID(ResourceOf(*appointment));
    return storage->Add(appointment);
}

BOOL CZavuAppointmentMultiStorage::Update(CZavuAppointment* appointment, const COleDateTime& oldStart, BOOL forceAdd) {
    CZavuAppointmentBaseStorage* const storage = StorageOf(appointment);
    return storage && storage->Update(appointment, oldStart, forceAdd);
}

BOOL CZavuAppointmentMultiStorage::Remove(CZavuAppointment* appointment) {
    CZavuAppointmentBaseStorage* const storage = StorageOf(appointment);
    return storage && storage->Remove(appointment);
}

BOOL CZavuAppointmentMultiStorage::RemoveAll() {
    if (CZavuAppointmentBaseStorage* const current = GetStorage(m_CurrentResourceID)) {
        return current->RemoveAll();
    }
    bool isDone = true;
    for (const auto& [id, resource] : m_mapResources) {
        isDone = resource.pStorage->RemoveAll() && isDone;
    }
    return isDone;
}

void CZavuAppointmentMultiStorage::Query(CZavuAppointmentArray& found, const COleDateTime& first,
                                         const COleDateTime& last) {
    if (CZavuAppointmentBaseStorage* const current = GetStorage(m_CurrentResourceID)) {
        current->Query(found, first, last);
        return;
    }
    for (const auto& [id, resource] : m_mapResources) {
        CZavuAppointmentArray part;
        resource.pStorage->Query(part, first, last);
        found.Append(part);
    }
}

void CZavuAppointmentMultiStorage::QueryAll(CZavuAppointmentArray& found) {
    for (const auto& [id, resource] : m_mapResources) {
        if (m_CurrentResourceID == 0 || id == m_CurrentResourceID) {
            CZavuAppointmentArray part;
            resource.pStorage->QueryAll(part);
            found.Append(part);
        }
    }
}

BOOL CZavuAppointmentMultiStorage::IsEmpty() const {
    const CZavuAppointmentBaseStorage* const current = GetStorage(m_CurrentResourceID);
    return current ? current->IsEmpty() : m_mapResources.empty();
}

CZavuAppointment* CZavuAppointmentMultiStorage::GetRecurrence(DWORD id) const {
    const CZavuAppointmentBaseStorage* const current = GetStorage(m_CurrentResourceID);
    return current ? current->GetRecurrence(id) : nullptr;
}
