#pragma once

#include "platform/base/objects/List.h"
#include "platform/base/text/String.h"

/// One backup set as the wizard lists it.
class CSetName {
public:
    CString GetBackupName() const { return m_strName; }
    CString GetBackupDate() const { return m_strDate; }
    CString GetBackupType() const { return m_strType; }

    CString m_strName;
    CString m_strDate;
    CString m_strType;  ///< "Full BackUp", "Differential BackUp", "Copy Only BackUp" or empty
    WORD m_wDatabaseVersion = 0;
    int m_nSelected = 0;  ///< 1: ticked in the wizard
    ULONGLONG m_nDataOffset = 0;
    ULONGLONG m_nDataLength = 0;
};

using CSetList = CList<CSetName*>;
