/*
 * Draws and measures rows that carry a description under their values, and group rows that show a
 * name on a taller ground. The layout calls `OnAdjustRowRect`, which measures the description once
 * and remembers the result; `OnDrawPreview` then draws into the same margins, so measuring and
 * drawing have to change together. Group rows skip the description's height and lower their name
 * and expand box instead.
 */
#include "uilib/grid/report/ReportRow.h"

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/grid/report/ReportCtrl.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_SERIAL(CZavuReportRow, CZavuGridRow, VERSIONABLE_SCHEMA | 1)

int CZavuReportRow::GetHierarchyLevel() const {
    // Values line up with the caption of their group: a row at level 1 inside a group at level 0
    // answers 0, as the group does.
    return std::max(0, CZavuGridRow::GetHierarchyLevel() - (IsGroup() ? 0 : 1));
}

// ---- places ----

int CZavuReportRow::GetGroupDrop() const {
    // Half of the extra height centres a line of normal height: 36 for a group and 20 for a row
    // give a drop of 8.
    const CZavuGridCtrl* grid = GetOwnerGrid();
    return IsGroup() ? std::max(0, (grid->GetDeviceLargeRowHeight() - grid->GetDeviceRowHeight()) / 2) : 0;
}

CRect CZavuReportRow::GetPreviewRect(CRect row) const {
    const CZavuGridCtrl* grid = GetOwnerGrid();
    row.DeflateRect(grid->GetHierarchyLevelOffset() + grid->GetTreeIndent(*this), 1, 0, 0);
    return row;
}

int CZavuReportRow::MeasurePreview(const CRect& row) const {
    auto* report = dynamic_cast<CZavuReportCtrl*>(GetOwnerGrid());
    if (!report || !report->m_hWnd || IsGroup() || !report->HasExtraRowLines() || !report->IsPreviewRowEnabled()) {
        return 0;
    }
    const CRect margins = report->GetPreviewTextMargins(this);
    return report->MeasurePreview(GetDescription(), GetPreviewRect(row).Width() - margins.left - margins.right);
}

void CZavuReportRow::OnAdjustRowRect(CRect& rect) const {
    // The remembered height is in pixels of the screen, so it must not be added to a row on paper.
    if (GetOwnerGrid()->IsPrinting()) {
        return;
    }
    // Below 0 means not measured yet, while 0 is a result. An empty rectangle has no width to wrap
    // the text in, so measuring waits for a real one.
    if (m_nPreviewHeight < 0 && !rect.IsRectEmpty()) {
        m_nPreviewHeight = MeasurePreview(rect);
    }
    rect.bottom += std::max(0, m_nPreviewHeight);
}

CRect CZavuReportRow::GetNameTooltipRect() {
    CRect rect = CZavuGridRow::GetNameTooltipRect();
    rect.top += rect.IsRectEmpty() ? 0 : GetGroupDrop();
    return rect;
}

// ---- drawing ----

COLORREF CZavuReportRow::FillCaption(CDC* dc, CRect rect) const {
    CZavuGridCtrl* grid = GetOwnerGrid();
    const BOOL selected = IsSelected();
    // A text colour set for group rows takes precedence over the theme, and the theme's background
    // is then not painted here.
    if (const COLORREF own = grid->GetColors().groupRows.clrText; own != CLR_NONE && (selected || IsGroup())) {
        return own;
    }
    if (selected) {
        rect.DeflateRect(0, 1, 0, IsGroup() ? 1 : 0);
    }
    return CZavuVisualManager::GetInstance()->OnFillReportCtrlRowBackground(grid, dc, rect, selected, IsGroup());
}

void CZavuReportRow::OnDrawName(CDC* dc, CRect rect) {
    if (HasValueField()) {
        return CZavuGridRow::OnDrawName(dc, rect);
    }
    // Getting the colour also paints the ground, so this comes before the text, and with the full
    // rectangle, before the top is lowered.
    const CZavuTextColorScope color(dc, FillCaption(dc, rect));
    rect.top += GetGroupDrop();
    DrawName(dc, GetName(), rect);
}

void CZavuReportRow::OnDrawPreview(CDC* dc, CRect) {
    CZavuGridCtrl* grid = GetOwnerGrid();
    // The whole row is taken, not the rectangle passed in: the ground covers the values' line too,
    // and the margins lead the text below it.
    CRect rect = GetPreviewRect(GetRect());
    COLORREF color = FirstColor(grid->GetColors().clrText, GlobalData().clrWindowText);
    if (IsSelected()) {
        color = FirstColor(grid->OnFillItemBackground(dc, rect), color);
    } else if (CBrush* brush = grid->GetBackgroundBrush()) {
        dc->FillRect(&rect, brush);
    } else {
        CZavuVisualManager::GetInstance()->OnFillGridItem(grid, dc, rect, FALSE, FALSE, FALSE);
    }
    rect.DeflateRect(grid->GetPreviewTextMargins(this));
    // The row was measured for the text that begins a pixel higher.
    ++rect.bottom;
    const CZavuTextColorScope text(dc, FirstColor(grid->GetPreviewTextColor(IsSelected()), color));
    dc->DrawText(GetDescription(), &rect, CZavuReportCtrl::kPreviewFormat);
}

void CZavuReportRow::OnDrawExpandBox(CDC* dc, CRect rect) {
    if (GetOwnerGrid()->IsPrinting()) {
        FillPrintedCaption(dc, rect);
    } else if (IsSelected()) {
        FillCaption(dc, rect);
    }
    if (IsGroup()) {
        rect.top += GetGroupDrop();
        CZavuGridRow::OnDrawExpandBox(dc, rect);
    }
}

// ---- printing ----

void CZavuReportRow::FillPrintedCaption(CDC* dc, CRect rect) const {
    const CZavuGridCtrl* grid = GetOwnerGrid();
    // One pixel of the screen is several on paper; the scale keeps the gap above and below a
    // caption in proportion.
    const int pixel = grid->GetPrintInfo().scale.cy;
    rect.DeflateRect(0, pixel, 0, IsGroup() ? pixel : 0);
    dc->FillSolidRect(rect & grid->GetPrintClipRect(), grid->m_PrintColors.reportGroupFill);
}

void CZavuReportRow::OnPrintName(CDC* dc, CRect rect) {
    if (!HasValueField()) {
        FillPrintedCaption(dc, rect);
        rect.top += GetGroupDrop();
        PrintName(dc, GetName(), rect);
    }
}

// ---- archives and screen readers ----

void CZavuReportRow::WriteToArchive(CArchive& archive) {
    CZavuGridRow::WriteToArchive(archive);
    archive << m_strName << m_strDescription;
}

BOOL CZavuReportRow::ReadFromArchive(CArchive& archive, BOOL testOnly) {
    CString name;
    CString description;
    const BOOL isRead = CZavuGridRow::ReadFromArchive(archive, testOnly);
    // Both texts are read in a test too, so that the archive stands at the next object afterwards.
    archive >> name >> description;
    if (!testOnly) {
        m_strName = name;
        m_strDescription = description;
    }
    return isRead;
}

BOOL CZavuReportRow::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    const BOOL isFilled = CZavuGridRow::SetACCData(parent, data);
    data.description = GetDescription();
    return isFilled;
}
