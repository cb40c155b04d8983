#pragma once

#include <memory>

#include "uilib/foundation/Registry.h"

/// Owns the store that the library's windows keep their state in: a `CZavuRegistry`, or the program's own kind.
class CZavuRegistryPtr {
public:
    /// Makes it on the first call; later calls answer the same store. It lives as long as this object.
    CZavuRegistry* Create(BOOL isAdministrator, BOOL isReadOnly);

    /// A class derived from `CZavuRegistry` that can be created dynamically; null: that class itself. FALSE, and no
    /// change, for any other.
    static BOOL SetRuntimeClass(CRuntimeClass* storeClass);

    DWORD_PTR m_dwUserData = 0;  ///< handed to the store when it is made

private:
    static inline CRuntimeClass* m_pStoreClass = nullptr;
    std::unique_ptr<CZavuRegistry> m_pStore;
};

using CZavuRegistryHolder = CZavuRegistryPtr;
