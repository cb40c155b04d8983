#pragma once

#include <map>
#include <memory>

#include "uilib/foundation/settings/RegistryPtr.h"

/// One section of the settings, open while this object lives. False: there is none, or its path is empty.
class CZavuSettingsSection {
public:
    enum Use { kRead, kWrite };
    /// What an object has in each section, as it was when it was loaded or saved last.
    using Known = std::map<CString, CZavuRegistry::Values>;

    CZavuSettingsSection(const CString& path, Use use);
    /// Several windows, and running programs, keep the same object there. So what is written is only what has changed
    /// in this one since: the others may have stored later values of the rest. Who has read the section notes how the
    /// object is by then, by writing all of it.
    CZavuSettingsSection(const CString& path, Use use, Known& known);

    explicit operator bool() const { return m_bOpen; }
    CZavuRegistry* operator->() const { return m_pStore; }
    CZavuRegistry& operator*() const { return *m_pStore; }

private:
    std::shared_ptr<const void> m_lock;
    CZavuRegistryPtr m_holder;
    CZavuRegistry* m_pStore;
    bool m_bOpen;
};
