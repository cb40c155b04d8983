/*
 * Draws a row's title in bold on the ground that the theme fills, in the colour it answers, and
 * stores the title behind the base row's fields.
 */
#include "uilib/grid/rows/GridCaptionRow.h"

#include "platform/base/objects/Archive.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_SERIAL(CZavuGridCaptionRow, CZavuGridRow, VERSIONABLE_SCHEMA | 1)

void CZavuGridCaptionRow::OnDrawName(CDC* dc, CRect rect) {
    CZavuGridCtrl* grid = GetOwnerGrid();
    const CZavuTextColorScope color(dc, CZavuVisualManager::GetInstance()->OnFillGridCaptionRow(grid, dc, rect));
    const CZavuObjectScope font(dc, grid->GetBoldFont());
    DrawName(dc, m_strCaption, rect);
}

BOOL CZavuGridCaptionRow::ReadFromArchive(CArchive& archive, BOOL testOnly) {
    const BOOL result = CZavuGridRow::ReadFromArchive(archive, testOnly);
    CString caption;
    archive >> caption;
    // A test reads the title as well, to move the archive on, but leaves the row alone. Otherwise
    // sub-rows are ruled out, whatever the base has read.
    if (!testOnly) {
        m_strCaption = caption;
        AllowSubItems(FALSE);
    }
    return result;
}

void CZavuGridCaptionRow::WriteToArchive(CArchive& archive) {
    CZavuGridRow::WriteToArchive(archive);
    archive << m_strCaption;
}
