/*
 * Passes word of a task's change on to its storage, and reads or writes the task through one field
 * list, so that both directions keep the same order.
 */
#include "uilib/planner/schedule/GanttItem.h"

#include "uilib/planner/schedule/GanttItemStorageBase.h"

IMPLEMENT_SERIAL(CZavuGanttItem, CObject, 1)

CZavuGanttItem::CZavuGanttItem()
    : m_dtStart(COleDateTime::GetCurrentTime()), m_dtFinish(m_dtStart + COleDateTimeSpan(1.0)) {}

void CZavuGanttItem::NotifyChanged() {
    if (m_pStorage) {
        m_pStorage->NotifyItemChanged(this, 0);
    }
}

void CZavuGanttItem::Serialize(CArchive& archive) {
    const auto exchange = [&](auto&... fields) {
        archive.IsStoring() ? (archive << ... << fields) : (archive >> ... >> fields);
    };
    // The selection and the storage pointer stay out. A changed order or type here makes existing
    // archives unreadable.
    exchange(m_strName, m_dtStart, m_dtFinish, m_dProgress, m_nPriority, m_bVisible, m_bExpanded, m_bGroup,
             m_strToolTip, m_clrPrimary, m_clrComplete, m_nLevel, m_dwData, m_dwID);
}
