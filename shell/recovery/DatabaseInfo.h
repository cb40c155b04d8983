#pragma once

#include <memory>

#include "shell/recovery/SetName.h"

namespace engine {
class BackupFile;
struct BackupSet;
class Progress;
}  // namespace engine

/// Reads which backup sets a file holds.
class CDatabaseInfo {
public:
    /// Reads them all at once. A file that is no readable backup gives none, and the reason. The advanced scan
    /// searches on behind destroyed parts of the file, which may take long.
    explicit CDatabaseInfo(const CString& path, bool isAdvancedScan = false, engine::Progress* progress = nullptr);

    /// One plain sentence; empty when the file could be read.
    const CString& GetLastErrorText() const { return m_strLastError; }
    /// The user has stopped the reading: there are no sets.
    bool IsStopped() const { return m_bStopped; }

    /// Where the pages of a set lie: its mark in the file.
    static ULONGLONG DataOffset(const engine::BackupSet& set);
    /// What the list says of it. The place counts from 1.
    static std::unique_ptr<CSetName> Describe(const engine::BackupSet& set, int place);

    /// In file order, never null. Whoever takes it owns the list and the sets; they outlive this object.
    CSetList* m_pSetList;
    /// Still open, so that the sets are read from the file in which they were found. Null where there are none.
    std::shared_ptr<const engine::BackupFile> m_pFile;

private:
    CString m_strLastError;
    bool m_bStopped = false;
};

/// Deletes a list that was taken over, with its sets.
void DeleteSetList(CSetList* sets);
