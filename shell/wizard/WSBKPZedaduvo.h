#pragma once

#include <memory>

#include "platform/app/dialogs/PropertySheet.h"
#include "shell/recovery/DatabaseInfo.h"
#include "shell/wizard/WPSETSummary.h"
#include "shell/wizard/WPSelectBKPSource.h"
#include "shell/wizard/WPSelectSET.h"

/// The wizard in which a backup file and its sets are chosen. After Finish it holds what the frame opens.
class CWSBKPZedaduvo : public CPropertySheet {
    DECLARE_DYNAMIC(CWSBKPZedaduvo)

public:
    explicit CWSBKPZedaduvo(CWnd* parent);
    ~CWSBKPZedaduvo() override;

    void SetBakFilePath(const CString& path) { m_strBakPath = path; }
    CString GetBakFilePath() const { return m_strBakPath; }
    void SetTempFolder(const CString& folder) { m_strTempFolder = folder; }
    CString GetTempFolder() const { return m_strTempFolder; }

    /// Takes over a list that was read from the file; the former one is deleted. Who scans a file again has chosen its
    /// sets already.
    void SetSetList(CSetList* sets);

    CSetList* m_pSetList = nullptr;                     ///< owned; null until a file was scanned
    std::shared_ptr<const engine::BackupFile> m_pFile;  ///< in which they were found
    bool m_bAdvancedScan = false;
    int m_nVersionClass = -1;  ///< chosen by hand, for sets that don't tell theirs; -1: none

private:
    CString m_strBakPath;
    CString m_strTempFolder;
    CWPSelectBKPSource m_pageSource;
    CWPSelectSET m_pageSets;
    CWPSETSummary m_pageSummary;
};
