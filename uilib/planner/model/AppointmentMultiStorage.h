#pragma once

#include <map>

#include "uilib/planner/model/AppointmentBaseStorage.h"

/// Passes every operation on to the storage of the right resource: the appointment's own, else the current one.
class CZavuAppointmentMultiStorage : public CZavuAppointmentBaseMultiStorage {
    DECLARE_DYNCREATE(CZavuAppointmentMultiStorage)

public:
    struct XResource {
        CZavuAppointmentBaseStorage* pStorage;
        CZavuAppointmentBaseResourceInfo* pResourceInfo;
        BOOL bAutoDelete;
    };

    CZavuAppointmentMultiStorage() = default;
    ~CZavuAppointmentMultiStorage() override;

    /// A resource that is added to none becomes the current one.
    BOOL AddResource(UINT id, CZavuAppointmentBaseStorage* storage, CZavuAppointmentBaseResourceInfo* info,
                     BOOL autoDelete = TRUE) override;
    BOOL RemoveResource(UINT id) override;
    const XResource* GetResource(UINT id) const;
    CZavuAppointmentBaseStorage* GetStorage(UINT id) const override;
    int GetResourceCount() const override { return static_cast<int>(m_mapResources.size()); }
    void GetResourceIDs(CUIntArray& ids) const override;
    CZavuAppointmentBaseResourceInfo* GetResourceInfo(UINT id) const override;
    BOOL SetCurrentResourceID(UINT id) override;
    UINT GetCurrentResourceID() const override { return m_CurrentResourceID; }

    BOOL Add(CZavuAppointment* appointment) override;
    BOOL Update(CZavuAppointment* appointment, const COleDateTime& oldStart, BOOL forceAdd = FALSE) override;
    BOOL Remove(CZavuAppointment* appointment) override;
    BOOL RemoveAll() override;
    /// Over all resources, it appends to the array, one resource after the other.
    void Query(CZavuAppointmentArray& found, const COleDateTime& first, const COleDateTime& last) override;
    void QueryAll(CZavuAppointmentArray& found) override;
    /// Over all resources: there are none.
    BOOL IsEmpty() const override;
    /// Of the current resource only.
    CZavuAppointment* GetRecurrence(DWORD id) const override;

private:
    UINT ResourceOf(const CZavuAppointment& appointment) const;
    CZavuAppointmentBaseStorage* StorageOf(const CZavuAppointment* appointment) const;

    std::map<UINT, XResource> m_mapResources;
    UINT m_CurrentResourceID = 0;
};
