/*
 * Writes the popup's choice straight into the column's filter record, then picks the window that
 * receives the command.
 */
#include "uilib/grid/filter/GridFilterPopupMenu.h"

#include "uilib/grid/GridCtrl.h"

IMPLEMENT_DYNAMIC(CZavuGridFilterPopupMenu, CZavuBaseFilterPopupMenu)

void CZavuGridFilterPopupMenu::SetAll(BOOL all) {
    m_pRecord->bAll = all;
    // Old values go in either case; the list dialog adds its ticked ones afterwards.
    m_pRecord->values.clear();
}

void CZavuGridFilterPopupMenu::OnApply(CWnd* target, UINT command) {
    if (m_pGrid && m_pGrid->m_hWnd) {
        m_pGrid->ForgetKeptRows();
        // Without a frame the dialog has no owner but this popup.
        target = command == CZavuGridCtrl::kApplyFilterCommand ? m_pGrid
                 : target == this                              ? m_pGrid->GetOwner()
                                                               : target;
    }
    CZavuBaseFilterPopupMenu::OnApply(target, command);
}

CWnd* CZavuGridFilterPopupMenu::GetParentButtonRect(RECT* rect) {
    *rect = m_Button;
    // Null tells of no button, as when the popup was opened at a given point.
    return m_Button.IsRectEmpty() ? nullptr : m_pGrid;
}
