// The grid.

#include "uilib/foundation/SavedDC.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

// Colours and paints the parts of a grid: headers, the select-all corner, rows, data bars and the
// group-by box. A method that finds CanDrawStyleImages() false hands the call to
// CZavuVisualManager2003, so a grid gets that look's drawing for the part instead. The shades sit
// in two tables indexed by the pressed state: m_gridHeader serves column headers, row headers,
// item buttons and group-by items, m_gridCorner the corner with its marker. Fill methods that
// return a COLORREF hand back the text colour to use on what they painted.
BOOL CZavuVisualManager2007::GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::GetGridColors(grid, colors);
    }
    colors = m_colorsGrid;
    return TRUE;
}

COLORREF CZavuVisualManager2007::GetGridLeftOffsetColor(CZavuGridCtrl* grid) {
    return CanDrawStyleImages() ? m_clrGridLeftOffset : CZavuVisualManager2003::GetGridLeftOffsetColor(grid);
}

COLORREF CZavuVisualManager2007::GetGridHyperlinkColor(BOOL hot) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::GetGridHyperlinkColor(hot);
    }
    return hot ? GlobalData().clrHotLight : GlobalData().clrBtnText;
}

// Returns the address of a member, so the caller must not delete it. A brush that was never
// created has a null handle, and the bar background then takes its place; FillMenuLabel chooses in
// the same way.
CBrush* CZavuVisualManager2007::GetGridCaptionRowBrush(CZavuGridCtrl*) {
    return m_brMenuGroupBackground.GetSafeHandle() ? &m_brMenuGroupBackground : &m_brBarBkgnd;
}

// ---- headers ----

void CZavuVisualManager2007::OnFillGridHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect) {
    CanDrawStyleImages() ? FillSolid(dc, rect, GlobalData().clrBarFace)
                         : CZavuVisualManager2003::OnFillGridHeaderBackground(grid, dc, rect);
}

// Shared by column headers and by the button frames inside items. The bottom edge is left to the
// caller, as OnDrawGridHeaderItemBorder draws one and OnDrawGridItemButtonFrame does not.
void CZavuVisualManager2007::DrawGridHeaderFace(CDC* dc, const CRect& rect, const Shades& shades,
                                                int separatorInset) const {
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    FillUpwards(dc, rect, shades.finish, shades.start);
    // The inset shortens the separator at both ends: with 4 in a face from 0 to 20 it runs from 4
    // to 16.
    DrawLine(dc, {right - 1, top + separatorInset}, {right - 1, bottom - separatorInset}, m_clrGridHeaderSeparator);
    DrawLine(dc, {left, top}, {right, top}, shades.border);
}

BOOL CZavuVisualManager2007::OnDrawGridHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawGridHeaderItemBorder(grid, dc, rect, pressed);
    }
    // A BOOL is an int and may hold other values than 0 and 1; the comparison turns a pressed of 5
    // into index 1 and keeps the lookup inside the table.
    const Shades& shades = m_gridHeader[pressed != FALSE];
    // The inset is a fifth of the height, 4 for a header of 20, and falls to 0 below a height of
    // 5.
    DrawGridHeaderFace(dc, rect, shades, FactsOf(grid).hasFullHeaderLines ? 0 : rect.Height() / 5);
    DrawLine(dc, {rect.left, rect.bottom - 1}, {rect.right, rect.bottom - 1}, shades.border);
    return FALSE;
}

// Takes the unpressed shades at index 0 whatever the state; pressed matters to the fallback alone.
void CZavuVisualManager2007::OnDrawGridItemButtonFrame(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {
    CanDrawStyleImages() ? DrawGridHeaderFace(dc, rect, m_gridHeader[0], rect.Height() / 5)
                         : CZavuVisualManager2003::OnDrawGridItemButtonFrame(grid, dc, rect, pressed);
}

void CZavuVisualManager2007::OnFillGridRowHeaderBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnFillGridRowHeaderBackground(grid, dc, rect);
    }
    // The top row of pixels is left as it was. The rectangle is a copy, so the caller's stays
    // whole.
    ++rect.top;
    FillSolid(dc, rect, GlobalData().clrBarFace);
}

BOOL CZavuVisualManager2007::OnDrawGridRowHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawGridRowHeaderItemBorder(grid, dc, rect, pressed);
    }
    const Shades& shades = m_gridHeader[pressed != FALSE];
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    // Starts one row lower, so the top row is not filled.
    FillAcross(dc, CRect(left, top + 1, right, bottom), shades.start, shades.finish);
    // Lies at y = bottom, one row below the rectangle, so the drawing reaches past the area that
    // was passed in.
    DrawLine(dc, {left, bottom}, {right, bottom}, m_clrGridHeaderSeparator);
    // The sides come last and run to bottom + 1, which takes them over the ends of the separator
    // row too.
    for (const int x : {left, right - 1}) {
        DrawLine(dc, {x, top}, {x, bottom + 1}, shades.border);
    }
    return FALSE;
}

void CZavuVisualManager2007::OnFillGridSelectAllAreaBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {
    const Shades& back = m_gridCorner[pressed != FALSE].back;
    CanDrawStyleImages() ? FillUpwards(dc, rect, back.finish, back.start)
                         : CZavuVisualManager2003::OnFillGridSelectAllAreaBackground(grid, dc, rect, pressed);
}

BOOL CZavuVisualManager2007::OnDrawGridSelectAllAreaBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawGridSelectAllAreaBorder(grid, dc, rect, pressed);
    }
    const GridCorner& corner = m_gridCorner[pressed != FALSE];
    // The order of the two frames counts: the header's border colour goes on first, the pair of
    // highlight and shadow after it.
    DrawFrame(dc, rect, m_gridHeader[pressed != FALSE].border);
    DrawFrame(dc, rect, corner.borderHighlighted, corner.borderShadow);
    return FALSE;
}

void CZavuVisualManager2007::OnDrawGridRowHeaderMarker(CZavuGridCtrl* grid, CDC* dc, CRect rect, int size,
                                                       BOOL allSelected) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawGridRowHeaderMarker(grid, dc, rect, size, allSelected);
    }
    const Shades& sign = m_gridCorner[allSelected != FALSE].sign;
    // Must stand before ClipToCorner, so that the DC is saved while its clip region is still the
    // caller's.
    const CZavuSavedDC saved(dc);
    ClipToCorner(dc, rect);
    FillUpwards(dc, rect, sign.finish, sign.start);
}

// ---- rows and groups ----

COLORREF CZavuVisualManager2007::OnFillGridRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected) {
    // The 2003 look fills the row in both cases; what follows changes nothing but the text colour.
    const COLORREF textColor = CZavuVisualManager2003::OnFillGridRowBackground(grid, dc, rect, selected);
    const GridFacts facts = FactsOf(grid);
    // Dark text could not be read on the highlight that a focused selection is filled with.
    if (!CanDrawStyleImages() || (selected && facts.hasFocus && !facts.looksDisabled)) {
        return textColor;
    }
    const CZavuGlobalData& data = GlobalData();
    // Enabled rows get the window text colour, also when selected without focus. Disabled rows get
    // the bar text outside a dialog and the button shadow inside one.
    return !facts.looksDisabled ? data.clrWindowText : facts.isOutsideDialog ? data.clrBarText : data.clrBtnShadow;
}

void CZavuVisualManager2007::OnDrawGridDataBar(CZavuGridCtrl* grid, CDC* dc, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawGridDataBar(grid, dc, rect);
    }
    // Both the start of the gradient and the outline, so a change here moves the two together.
    constexpr COLORREF kGreen = RGB(99, 195, 132);
    FillAcross(dc, rect, kGreen, RGB(223, 243, 229));
    Outline(dc, rect, kGreen);
}

COLORREF CZavuVisualManager2007::OnFillGridGroupByBoxBackground(CDC* dc, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnFillGridGroupByBoxBackground(dc, rect);
    }
    dc->FillRect(&rect, &GlobalData().brBarFace);
    return GlobalData().clrBarText;
}

// Paints nothing in this look: the title stands on whatever is already there, and just its text
// colour is returned.
COLORREF CZavuVisualManager2007::OnFillGridGroupByBoxTitle(CDC* dc, CRect rect) {
    return CanDrawStyleImages() ? GlobalData().clrBarText : CZavuVisualManager2003::OnFillGridGroupByBoxTitle(dc, rect);
}

void CZavuVisualManager2007::OnDrawGridGroupByBoxItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawGridGroupByBoxItemBorder(grid, dc, rect);
    }
    FillUpwards(dc, rect, m_gridHeader[0].finish, m_gridHeader[0].start);
    Outline(dc, rect, m_gridHeader[0].border);
}
