#pragma once

#include <vector>

#include "platform/base/files/MemoryFile.h"
#include "platform/base/objects/Archive.h"

inline std::vector<BYTE> ContentOf(CFile& file) {
    std::vector<BYTE> bytes(file.GetLength());
    file.SeekToBegin();
    file.Read(bytes.data(), static_cast<UINT>(bytes.size()));
    return bytes;
}

/// What the object stores of itself.
inline std::vector<BYTE> RecordOf(CObject& object) {
    CMemFile file;
    CArchive archive(&file, CArchive::store);
    object.Serialize(archive);
    archive.Close();
    return ContentOf(file);
}

inline void ReadRecord(CObject& object, std::vector<BYTE> bytes) {
    CMemFile file(bytes.data(), static_cast<UINT>(bytes.size()));
    CArchive archive(&file, CArchive::load);
    object.Serialize(archive);
}

/// False: the object has refused it.
inline bool Load(CObject& object, const std::vector<BYTE>& bytes) {
    try {
        ReadRecord(object, bytes);
        return true;
    } catch (const CException&) {
        return false;
    }
}
