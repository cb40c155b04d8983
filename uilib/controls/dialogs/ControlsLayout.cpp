/*
 * Ties a layout to its host window and works out the area the controls share; placing them is left
 * to derived classes.
 */
#include "uilib/controls/dialogs/ControlsLayout.h"

#include <algorithm>

IMPLEMENT_DYNAMIC(CZavuControlsLayout, CObject)

BOOL CZavuControlsLayout::Create(CWnd* host) {
    if (!host || !host->m_hWnd) {
        return FALSE;
    }
    m_pHostWnd = host;
    return TRUE;
}

void CZavuControlsLayout::GetLayoutArea(CRect& area) const {
    area.SetRectEmpty();
    if (!m_pHostWnd || !m_pHostWnd->m_hWnd) {
        return;
    }
    m_pHostWnd->GetClientRect(&area);
    if (const auto* const host = dynamic_cast<const CZavuLayoutHost*>(m_pHostWnd)) {
        host->AdjustLayoutArea(area);
    }
    // This comes after the host's adjustment, so the least size counts from the adjusted corner: a
    // left of -50 and a least width of 300 give a right of at least 250.
    area.right = std::max(area.right, area.left + m_sizeMin.cx);
    area.bottom = std::max(area.bottom, area.top + m_sizeMin.cy);
}
