// The grid and the planner.

#include "uilib/foundation/SavedDC.h"
#include "uilib/grid/view/GridColors.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"

// Grid and planner parts are painted here with the highlight, bar and menu colours that the
// manager holds in its members. Where full colours are not available, the methods that test for it
// pass the whole call to the base class and draw nothing themselves. Methods that return a colour
// first paint the ground and then give back the text colour that goes with it, so the caller has
// to draw its text after the call.
BOOL CZavuVisualManagerXP::GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::GetGridColors(grid, colors);
    }
    colors.evenRows.clrFill = m_clrBarBkgnd;
    colors.oddRows.clrFill = m_clrMenuLight;
    colors.groupRows.clrFill = GetGridLeftOffsetColor(grid);
    colors.evenRows.clrText = colors.oddRows.clrText = colors.groupRows.clrText = GlobalData().clrBarText;
    colors.selection.clrFill = m_clrHighlight;
    // The text colour is derived from the fill, so the two must change together.
    colors.selection.clrText = TextColorOn(m_clrHighlight);
    colors.selection.clrBorder = m_clrHighlightBorder;
    return TRUE;
}

void CZavuVisualManagerXP::OnDrawGridRowHeaderMarker(CZavuGridCtrl* grid, CDC* dc, CRect rect, int size,
                                                     BOOL allSelected) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawGridRowHeaderMarker(grid, dc, rect, size, allSelected);
    }
    // Lives to the end of the method, so the clipping set by ClipToCorner ends with it.
    const CZavuSavedDC saved(dc);
    ClipToCorner(dc, rect);
    // Both branches fill the whole rectangle; the clip region is what cuts the fill down to the
    // marker.
    allSelected ? OnFillHighlightedItem(dc, rect, &m_brHighlightDn, nullptr)
                : FillSolid(dc, rect, GlobalData().clrBarShadow);
}

void CZavuVisualManagerXP::OnDrawGridSelectionBorder(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL hot) {
    if (hot) {
        DrawHighlight(dc, Deflated(rect, 1, 1), &m_brHighlight);
    }
}

COLORREF CZavuVisualManagerXP::OnDrawGridColumnChooserItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawGridColumnChooserItem(grid, dc, rect, selected);
    }
    // Comes before the test, so an unselected item gets its border too. The fill below is inset by
    // one pixel and leaves that border visible.
    OnDrawGridGroupByBoxItemBorder(grid, dc, rect);
    if (!selected) {
        return CLR_NONE;
    }
    OnFillHighlightedItem(dc, Deflated(rect, 1, 1), &m_brHighlight, nullptr);
    return TextColorOn(m_clrHighlight);
}

COLORREF CZavuVisualManagerXP::OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday,
                                                          BOOL selected, BOOL noBottomLine, BOOL stacked) {
    if (!isToday || !GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawAppointmentSelection(dc, view, rect, isToday, selected, noBottomLine, stacked);
    }
    rect.DeflateRect(1, 1);
    dc->FillRect(&rect, &m_brHighlight);
    // The bottom edge of a fill is exclusive, so this line lies directly under it. A rectangle
    // from 10 to 30 is deflated to 11 to 29: the fill covers rows 11 to 28 and the line takes row
    // 29.
    DrawLine(dc, {rect.left, rect.bottom}, rect.BottomRight(), m_clrHighlightBorder);
    return ReadableOn(m_clrHighlight, GlobalData().clrBtnText);
}

void CZavuVisualManagerXP::OnDrawPlannerTimeLine(CDC* dc, CZavuPlannerView* view, CRect rect) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawPlannerTimeLine(dc, view, rect);
    }
    dc->FillRect(&rect, &m_brHighlight);
    // Without deflation the line falls on row rect.bottom, just below the filled band.
    DrawLine(dc, {rect.left, rect.bottom}, rect.BottomRight(), ColorOf(m_penSeparator));
}
