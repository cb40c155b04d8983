#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "platform/base/Geometry.h"
#include "platform/base/objects/List.h"
#include "platform/base/system/Registry.h"
#include "platform/base/text/String.h"

/// A section of the user's settings. Reading leaves the caller's value alone when there is none of that kind.
///
/// A program that keeps its settings elsewhere overrides the virtual operations; see `CZavuRegistryPtr`.
class CZavuRegistry : public CObject {
    DECLARE_DYNCREATE(CZavuRegistry)

public:
    explicit CZavuRegistry(BOOL isAdministrator = FALSE, BOOL isReadOnly = FALSE) {
        SetAccess(isAdministrator, isReadOnly);
    }
    ~CZavuRegistry() override { CZavuRegistry::Close(); }
    /// An administrator's settings are those of the machine.
    void SetAccess(BOOL isAdministrator, BOOL isReadOnly);

    // One section is current at a time. A path may end with a separator.
    virtual BOOL CreateKey(LPCTSTR path);
    virtual BOOL Open(LPCTSTR path);
    virtual void Close();
    /// With all that is in it.
    virtual BOOL DeleteKey(LPCTSTR path, BOOL isAdministrator = FALSE);
    virtual BOOL DeleteValue(LPCTSTR name);

    /// What an object would write, as it was when it was loaded or saved last.
    using Known = std::map<CString, std::vector<BYTE>>;
    /// Writes from now on only what has changed in the object since: other windows, and other running programs, may
    /// have stored later values of the rest. `section` is the current one.
    void WriteChanges(Known& known, const CString& section) { Follow(known, section, false); }
    /// Writes nothing from now on, but notes what it is told to write.
    void NoteOnly(Known& known, const CString& section) { Follow(known, section, true); }

    BOOL ReadInt(LPCTSTR name, int& value) const;
    BOOL ReadInt(LPCTSTR name, DWORD& value) const;
    BOOL ReadString(LPCTSTR name, CString& value) const;
    BOOL ReadBinary(LPCTSTR name, std::vector<BYTE>& data) const;
    /// The caller deletes `data` with delete[].
    BOOL ReadBinary(LPCTSTR name, BYTE*& data, UINT& size) const;
    BOOL ReadRect(LPCTSTR name, CRect& rect) const;
    /// FALSE also when what is stored is damaged; the object may then be filled in part.
    BOOL ReadObject(LPCTSTR name, CObject& object) const;
    /// For a list that owns its objects: those that it had are deleted. Elements of another class than that, or one
    /// that comes twice, make the stored list a damaged one.
    BOOL ReadObjectList(LPCTSTR name, CObList& list, const CRuntimeClass* elementClass = nullptr) const;

    BOOL WriteInt(LPCTSTR name, int value);
    BOOL WriteString(LPCTSTR name, LPCTSTR value);
    BOOL WriteBinary(LPCTSTR name, const void* data, std::size_t size);
    BOOL WriteRect(LPCTSTR name, const CRect& rect);
    /// Any object that stores itself, also a list.
    BOOL WriteObject(LPCTSTR name, CObject& object);

    DWORD_PTR m_dwUserData = 0;

protected:
    virtual BOOL ReadValue(LPCTSTR name, DWORD type, std::vector<BYTE>& data) const;
    virtual BOOL WriteValue(LPCTSTR name, DWORD type, const void* data, std::size_t size);

    bool m_bReadOnly = false;

private:
    void Follow(Known& known, const CString& section, bool isNoteOnly) {
        m_pKnown = &known;
        m_strKnownSection = section;
        m_bNoteOnly = isNoteOnly;
    }
    BOOL Write(LPCTSTR name, DWORD type, const void* data, std::size_t size);
    /// FALSE: nothing was stored, or `read` has thrown.
    BOOL ReadArchive(LPCTSTR name, const std::function<void(CArchive& archive)>& read) const;

    Known* m_pKnown = nullptr;
    CString m_strKnownSection;
    bool m_bNoteOnly = false;
    HKEY m_hRoot = nullptr;
    HKEY m_hKey = nullptr;
};
