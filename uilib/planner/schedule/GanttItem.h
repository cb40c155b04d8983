#pragma once

#include "platform/base/time/DateTime.h"
#include "platform/graphics/gdi/GdiTypes.h"

class CZavuGanttItemStorageBase;

/// A task of a schedule. Who changes its fields calls `NotifyChanged`.
class CZavuGanttItem : public CObject {
    DECLARE_SERIAL(CZavuGanttItem)

public:
    /// It starts now, and lasts one day.
    CZavuGanttItem();

    virtual void NotifyChanged();
    void Serialize(CArchive& archive) override;

    CZavuGanttItemStorageBase* m_pStorage = nullptr;  ///< the storage that holds the task
    DWORD m_dwID = 0;
    CString m_strName;
    CString m_strToolTip;
    COleDateTime m_dtStart;
    COleDateTime m_dtFinish;
    double m_dProgress = 0;
    int m_nPriority = 0;
    int m_nLevel = 0;
    COLORREF m_clrPrimary = CLR_DEFAULT;
    COLORREF m_clrComplete = CLR_DEFAULT;
    BOOL m_bVisible = TRUE;
    BOOL m_bExpanded = TRUE;
    BOOL m_bSelected = FALSE;  ///< not stored
    BOOL m_bGroup = FALSE;
    DWORD m_dwData = 0;  ///< the program's
};

/// A link from one task to another.
class CZavuGanttConnection {
public:
    virtual ~CZavuGanttConnection() = default;

    CZavuGanttItem* m_pSourceItem = nullptr;
    CZavuGanttItem* m_pDestItem = nullptr;
    int m_nLinkType = 0;
};
