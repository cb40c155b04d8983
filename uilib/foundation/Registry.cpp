#include "uilib/foundation/Registry.h"

#include <array>
#include <cstdlib>
#include <cstring>

#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Archive.h"

namespace {

CString WithoutSeparator(LPCTSTR path) {
    CString result(path);
    return result.Right(1) == u"\\" ? result.Left(result.GetLength() - 1) : result;
}

}  // namespace

BOOL CZavuRegistry::CreateKey(LPCTSTR path) {
    Close();
    return !isReadOnly_ && ::RegCreateKeyEx(root_, WithoutSeparator(path).GetString(), 0, nullptr, 0, KEY_ALL_ACCESS,
                                            nullptr, &key_, nullptr) == 0;
}

BOOL CZavuRegistry::Open(LPCTSTR path) {
    Close();
    return ::RegOpenKeyEx(root_, WithoutSeparator(path).GetString(), 0, isReadOnly_ ? KEY_READ : KEY_ALL_ACCESS,
                          &key_) == 0;
}

void CZavuRegistry::Close() {
    if (key_) {
        ::RegCloseKey(key_);
        key_ = nullptr;
    }
}

BOOL CZavuRegistry::ReadValue(LPCTSTR name, DWORD type, std::vector<BYTE>& data) const {
    DWORD foundType = 0;
    DWORD size = 0;
    if (!key_ || ::RegQueryValueEx(key_, name, nullptr, &foundType, nullptr, &size) != 0 || foundType != type) {
        return FALSE;
    }
    std::vector<BYTE> found(size);
    if (size > 0 && ::RegQueryValueEx(key_, name, nullptr, nullptr, found.data(), &size) != 0) {
        return FALSE;
    }
    found.resize(size);
    data = std::move(found);
    return TRUE;
}

BOOL CZavuRegistry::WriteValue(LPCTSTR name, DWORD type, const void* data, std::size_t size) {
    return !isReadOnly_ && key_ &&
           ::RegSetValueEx(key_, name, 0, type, static_cast<const BYTE*>(data), static_cast<DWORD>(size)) == 0;
}

BOOL CZavuRegistry::ReadInt(LPCTSTR name, int& value) const {
    std::vector<BYTE> data;
    if (!ReadValue(name, REG_DWORD, data) || data.size() != sizeof value) {
        return FALSE;
    }
    std::memcpy(&value, data.data(), sizeof value);
    return TRUE;
}

BOOL CZavuRegistry::WriteInt(LPCTSTR name, int value) {
    return WriteValue(name, REG_DWORD, &value, sizeof value);
}

BOOL CZavuRegistry::ReadString(LPCTSTR name, CString& value) const {
    std::vector<BYTE> data;
    if (!ReadValue(name, REG_SZ, data)) {
        return FALSE;
    }
    std::u16string text(data.size() / sizeof(WCHAR), u'\0');
    std::memcpy(text.data(), data.data(), text.size() * sizeof(WCHAR));
    value = text.c_str();
    return TRUE;
}

BOOL CZavuRegistry::WriteString(LPCTSTR name, LPCTSTR value) {
    return WriteValue(name, REG_SZ, value, (std::char_traits<WCHAR>::length(value) + 1) * sizeof(WCHAR));
}

BOOL CZavuRegistry::ReadBinary(LPCTSTR name, std::vector<BYTE>& data) const {
    return ReadValue(name, REG_BINARY, data);
}

BOOL CZavuRegistry::WriteBinary(LPCTSTR name, const void* data, std::size_t size) {
    return WriteValue(name, REG_BINARY, data, size);
}

BOOL CZavuRegistry::ReadRect(LPCTSTR name, CRect& rect) const {
    std::vector<BYTE> data;
    std::array<LONG, 4> sides;
    if (!ReadBinary(name, data) || data.size() != sizeof sides) {
        return FALSE;
    }
    std::memcpy(sides.data(), data.data(), sizeof sides);
    rect = CRect(sides[0], sides[1], sides[2], sides[3]);
    return TRUE;
}

BOOL CZavuRegistry::WriteRect(LPCTSTR name, const CRect& rect) {
    const std::array<LONG, 4> sides{rect.left, rect.top, rect.right, rect.bottom};
    return WriteBinary(name, sides.data(), sizeof sides);
}

BOOL CZavuRegistry::ReadObject(LPCTSTR name, CObject& object) const {
    std::vector<BYTE> data;
    if (!ReadBinary(name, data)) {
        return FALSE;
    }
    CMemFile file(data.data(), static_cast<UINT>(data.size()));
    try {
        CArchive archive(&file, CArchive::load);
        object.Serialize(archive);
        return TRUE;
    } catch (const CException&) {
        return FALSE;
    }
}

BOOL CZavuRegistry::WriteObject(LPCTSTR name, CObject& object) {
    CMemFile file;
    {
        CArchive archive(&file, CArchive::store);
        object.Serialize(archive);
        archive.Close();
    }
    const auto size = static_cast<std::size_t>(file.GetLength());
    const std::unique_ptr<BYTE, decltype(&std::free)> bytes(file.Detach(), &std::free);
    return WriteBinary(name, bytes.get(), size);
}
