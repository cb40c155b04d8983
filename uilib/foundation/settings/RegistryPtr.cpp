#include "uilib/foundation/settings/RegistryPtr.h"

CZavuRegistry* CZavuRegistryPtr::Create(BOOL isAdministrator, BOOL isReadOnly) {
    if (!m_pStore) {
        m_pStore.reset(m_pStoreClass ? static_cast<CZavuRegistry*>(m_pStoreClass->CreateObject()) : nullptr);
        if (!m_pStore) {
            m_pStore = std::make_unique<CZavuRegistry>();
        }
        m_pStore->SetAccess(isAdministrator, isReadOnly);
        m_pStore->m_dwUserData = m_dwUserData;
    }
    return m_pStore.get();
}

BOOL CZavuRegistryPtr::SetRuntimeClass(CRuntimeClass* storeClass) {
    if (storeClass && !storeClass->IsDerivedFrom(RUNTIME_CLASS(CZavuRegistry))) {
        return FALSE;
    }
    m_pStoreClass = storeClass;
    return TRUE;
}
