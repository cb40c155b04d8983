#pragma once

#include <memory>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/base/objects/Object.h"
#include "platform/base/system/Registry.h"
#include "platform/base/text/String.h"

/// A section of the user's settings. Reading leaves the caller's value alone when there is none of that kind.
class CZavuRegistry {
public:
    explicit CZavuRegistry(BOOL isAdministrator = FALSE, BOOL isReadOnly = FALSE)
        : root_(isAdministrator ? HKEY_LOCAL_MACHINE : HKEY_CURRENT_USER), isReadOnly_(isReadOnly) {}
    ~CZavuRegistry() { Close(); }
    CZavuRegistry(const CZavuRegistry&) = delete;
    CZavuRegistry& operator=(const CZavuRegistry&) = delete;

    // One section is current at a time. A path may end with a separator.
    BOOL CreateKey(LPCTSTR path);
    BOOL Open(LPCTSTR path);
    void Close();

    BOOL ReadInt(LPCTSTR name, int& value) const;
    BOOL ReadString(LPCTSTR name, CString& value) const;
    BOOL ReadBinary(LPCTSTR name, std::vector<BYTE>& data) const;
    BOOL ReadRect(LPCTSTR name, CRect& rect) const;
    /// FALSE also when what is stored is damaged; the object may then be filled in part.
    BOOL ReadObject(LPCTSTR name, CObject& object) const;

    BOOL WriteInt(LPCTSTR name, int value);
    BOOL WriteString(LPCTSTR name, LPCTSTR value);
    BOOL WriteBinary(LPCTSTR name, const void* data, std::size_t size);
    BOOL WriteRect(LPCTSTR name, const CRect& rect);
    BOOL WriteObject(LPCTSTR name, CObject& object);

private:
    BOOL ReadValue(LPCTSTR name, DWORD type, std::vector<BYTE>& data) const;
    BOOL WriteValue(LPCTSTR name, DWORD type, const void* data, std::size_t size);

    HKEY root_;
    HKEY key_ = nullptr;
    BOOL isReadOnly_;
};
