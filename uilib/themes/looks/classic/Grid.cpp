/*
 * Paints the cells, headers, group rows and captions of the grid and supplies their colours. Where
 * the result depends on the grid, StateOf first reads it into a GridState, and the fill and text
 * colours are then chosen from that. Many fills return the text colour that goes with them, where
 * CLR_NONE means that they name none. Header cells, row headers and item buttons share one frame.
 */
#include "uilib/grid/GridCtrl.h"
#include "uilib/themes/ColorShades.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

namespace {

/// What the drawing depends on.
struct GridState {
    // These defaults are also the answer for a null grid: no focus, the colours of bars, and no
    // line colours of its own.
    bool hasFocus = false;
    bool isOutsideDialog = true;  ///< it has the colours of bars
    bool hasGrayText = false;
    COLORREF sortedItemColor = CLR_NONE;  ///< as the grid has it for its items
    COLORREF sortedColumnColor = CLR_NONE;
    COLORREF horizontalCaptionLine = CLR_NONE;
    COLORREF verticalCaptionLine = CLR_NONE;

    COLORREF SelectionColor() const {
        const CZavuGlobalData& data = GlobalData();
        // With the focus, the selection has the system's highlight colour. Without it, the face is
        // mixed with the text colour so that the selection still stands out from the window.
        if (hasFocus) {
            return data.clrHilite;
        }
        // The face itself has nearly the window's colour in some looks, and the very same in high contrast.
        constexpr int kFaceShare = 85;
        return CZavuDrawManager::MixColors(isOutsideDialog ? data.clrBarFace : data.clrBtnFace, data.clrWindowText,
                                           kFaceShare);
    }
    COLORREF Shadow() const { return isOutsideDialog ? GlobalData().clrBarShadow : GlobalData().clrBtnShadow; }
};

// Null is dealt with here, so the painters can pass on their grid untested. The designated
// initialisers have to keep the order in which the fields are declared.
GridState StateOf(const CZavuGridCtrl* grid) {
    if (!grid) {
        return {};
    }
    return {.hasFocus = grid->HasFocus(),
            .isOutsideDialog = grid->UsesBarColors(),
            .hasGrayText = grid->m_Options.flatGroupRows,
            .sortedItemColor = grid->GetSortedColumnColor(),
            .sortedColumnColor = grid->GetColors().clrBackground,
            .horizontalCaptionLine = grid->GetHorizontalLineColor(),
            .verticalCaptionLine = grid->GetVerticalLineColor()};
}

// Replaces CLR_NONE alone; black is 0 and passes as a colour.
COLORREF OrDefault(COLORREF color, COLORREF fallback) {
    return color == CLR_NONE ? fallback : color;
}

BOOL DrawHeaderFrame(CDC* dc, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBtnHilite, GlobalData().clrBtnDkShadow);
    return TRUE;
}

}  // namespace

void CZavuVisualManager::GetGridColorTheme(CZavuGridCtrl*, ZAVU_GRID_COLOR_THEME& theme, COLORREF baseColor) {
    // Runs before the assignments, so that the fixed entries below win over whatever it has put
    // there. Entries 2, 4 and 8 are not assigned here and keep what this call leaves in them.
    // CLR_DEFAULT asks for shades of the window colour.
    CalculateColorShades(baseColor == CLR_DEFAULT ? GlobalData().clrWindow : baseColor, theme);
    const CZavuGlobalData& data = GlobalData();
    theme.colors[0] = theme.colors[1] = data.clrWindow;
    theme.colors[3] = RGB(0, 0, 255);
    theme.colors[5] = RGB(0, 255, 0);
    theme.colors[6] = data.clrBarShadow;
    theme.colors[7] = data.clrBarLight;
    theme.colors[9] = m_clrShadowWindow;
    theme.colors[10] = theme.colors[11] = data.clrHilite;
}

void CZavuVisualManager::OnFillGridBackground(CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brWindow);
}

void CZavuVisualManager::OnDrawGridDataBorder(CZavuGridCtrl*, CDC* dc, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBtnDkShadow);
    DrawFrame(dc, rect, GlobalData().clrBtnDkShadow);
}

void CZavuVisualManager::OnFillGridHeaderBackground(CZavuGridCtrl*, CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
}

BOOL CZavuVisualManager::OnDrawGridHeaderItemBorder(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL) {
    return DrawHeaderFrame(dc, rect);
}

BOOL CZavuVisualManager::IsGridHeaderItemFlat() {
    return FALSE;
}

void CZavuVisualManager::OnDrawGridSortArrow(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL ascending) {
    DrawSortArrow(dc, rect, ascending, TRUE);
}

void CZavuVisualManager::OnFillGridRowHeaderBackground(CZavuGridCtrl*, CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
}

BOOL CZavuVisualManager::OnDrawGridRowHeaderItemBorder(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL) {
    return DrawHeaderFrame(dc, rect);
}

void CZavuVisualManager::OnDrawGridRowHeaderMarker(CZavuGridCtrl*, CDC* dc, CRect rect, int, BOOL) {
    // A triangle that fills the lower right half. For (0, 0)-(10, 10) its corners are (10, 0),
    // (10, 10) and (0, 10).
    POINT corners[] = {{rect.right, rect.top}, {rect.right, rect.bottom}, {rect.left, rect.bottom}};
    CBrush brush(GlobalData().clrBtnShadow);
    const int state = dc->SaveDC();
    dc->SelectObject(&brush);
    dc->SelectStockObject(NULL_PEN);
    dc->Polygon(corners, 3);
    // Takes the brush out of the DC before its destructor runs, since GDI does not delete an
    // object that is still selected.
    dc->RestoreDC(state);
}

void CZavuVisualManager::OnFillGridSelectAllAreaBackground(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
}

BOOL CZavuVisualManager::OnDrawGridSelectAllAreaBorder(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL) {
    return DrawHeaderFrame(dc, rect);
}

COLORREF CZavuVisualManager::GetGridLeftOffsetColor(CZavuGridCtrl* grid) {
    const CZavuGlobalData& data = GlobalData();
    const GridState state = StateOf(grid);
    constexpr int kDarker = 94;
    // With enough colours the offset is a scaled shade of the face. On displays with few, such a
    // shade may not be available, so the plain shadow colour is used.
    return data.IsHighColor()
               ? CZavuDrawManager::ScaleColor(state.isOutsideDialog ? data.clrBarFace : data.clrBtnFace, kDarker)
               : state.Shadow();
}

COLORREF CZavuVisualManager::OnFillGridRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected) {
    const GridState state = StateOf(grid);
    FillSolid(dc, rect, state.SelectionColor());
    // This flag comes from the grid's flatGroupRows option. It is tested first, so such rows have
    // the shadow colour as their text even when selected with the focus.
    if (state.hasGrayText) {
        return state.Shadow();
    }
    return selected && state.hasFocus ? GlobalData().clrTextHilite : GlobalData().clrWindowText;
}

COLORREF CZavuVisualManager::OnFillGridItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected, BOOL activeItem,
                                            BOOL sortedColumn) {
    CZavuGlobalData& data = GlobalData();
    const GridState state = StateOf(grid);
    // The cases are ranked: the active item has the window's ground even if it is selected, and
    // the selection covers the colour of a sorted column. Only the selection returns a text
    // colour; an item in none of these states is not painted at all.
    if (activeItem) {
        dc->FillRect(&rect, &data.brWindow);
    } else if (selected) {
        FillSolid(dc, rect, state.SelectionColor());
        return state.hasFocus ? data.clrTextHilite : data.clrWindowText;
    } else if (sortedColumn) {
        FillSolid(dc, rect, state.sortedItemColor);
    }
    return CLR_NONE;
}

COLORREF CZavuVisualManager::GetGridItemSortedColor(CZavuGridCtrl* grid) {
    // Starts from the grid's background, or from the window colour if it has none. OnFillGridItem
    // does not use this field but the ready colour in sortedItemColor. At 0.97 a channel of 255
    // drops to about 247, a faint shade that is left out where colours are few.
    const COLORREF color = OrDefault(StateOf(grid).sortedColumnColor, GlobalData().clrWindow);
    constexpr double kDarker = 0.97;
    return GlobalData().IsHighColor() ? CZavuDrawManager::ScaleColorChannels(color, kDarker, kDarker, kDarker) : color;
}

// A selection that is not hot gets no border. The hot frame lies one pixel inside the rectangle.
void CZavuVisualManager::OnDrawGridSelectionBorder(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL hot) {
    if (hot) {
        rect.DeflateRect(1, 1);
        DrawHeaderFrame(dc, rect);
    }
}

void CZavuVisualManager::OnDrawGridExpandingBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor) {
    OnDrawGridExpandBox(dc, rect, opened, boxColor);
}

COLORREF CZavuVisualManager::OnFillGridGroupBackground(CZavuGridCtrl*, CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brWindow);
    return CLR_NONE;
}

void CZavuVisualManager::OnDrawGridGroupUnderline(CZavuGridCtrl* grid, CDC* dc, CRect rect) {
    FillSolid(dc, rect, StateOf(grid).Shadow());
}

COLORREF CZavuVisualManager::OnFillGridCaptionRow(CZavuGridCtrl* grid, CDC* dc, CRect rect) {
    // The lines go on top of this fill and would be lost under it if it came later.
    dc->FillRect(&rect, GetGridCaptionRowBrush(grid));
    const GridState state = StateOf(grid);
    // The right and bottom of a rectangle lie just outside it, so the lines are drawn one pixel
    // in. For (0, 0)-(100, 20) they lie at x = 99 and at y = 0 and 19.
    const int right = rect.right - 1;
    DrawLine(dc, {right, rect.top}, {right, rect.bottom},
             OrDefault(state.verticalCaptionLine, GlobalData().clrBtnFace));
    for (const int y : {rect.top, rect.bottom - 1}) {
        DrawLine(dc, {rect.left, y}, {right, y}, OrDefault(state.horizontalCaptionLine, GlobalData().clrBtnFace));
    }
    return GlobalData().clrBarText;
}

CBrush* CZavuVisualManager::GetGridCaptionRowBrush(CZavuGridCtrl*) {
    return &GlobalData().brBarFace;
}

void CZavuVisualManager::OnDrawGridDataBar(CZavuGridCtrl*, CDC* dc, CRect rect) {
    // On a dark window, or over a dialog background drawn by its owner, the bar has deep blues;
    // elsewhere it has pale ones.
    if (CZavuDrawManager::IsDarkColor(GlobalData().clrWindow) || IsOwnerDrawDialogBackground()) {
        CZavuDrawManager(*dc).DrawRect(rect, RGB(20, 75, 175), RGB(76, 131, 233));
    } else {
        CZavuDrawManager(*dc).DrawRect(rect, RGB(205, 221, 249), RGB(156, 187, 243));
    }
}

void CZavuVisualManager::GetGridColorScaleColors(CZavuGridCtrl*, COLORREF& lowColor, COLORREF& middleColor,
                                                 COLORREF& highColor) {
    lowColor = RGB(250, 149, 150);
    middleColor = RGB(255, 235, 132);
    highColor = RGB(99, 190, 123);
}

COLORREF CZavuVisualManager::OnFillGridGroupByBoxBackground(CDC* dc, CRect rect) {
    FillSolid(dc, rect, GlobalData().clrBtnShadow);
    return GlobalData().clrBarText;
}

COLORREF CZavuVisualManager::OnFillGridGroupByBoxTitle(CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    return GlobalData().HasFullColors() ? GlobalData().clrGrayedText : GlobalData().clrBarText;
}

COLORREF CZavuVisualManager::GetGridGroupByBoxLineColor() {
    return GlobalData().clrBarText;
}

void CZavuVisualManager::OnDrawGridGroupByBoxItemBorder(CZavuGridCtrl*, CDC* dc, CRect rect) {
    CZavuGlobalData& data = GlobalData();
    dc->FillRect(&rect, &data.brBtnFace);
    // One pixel short at the right and bottom only, so the dark sides of both frames lie next to
    // each other while the light sides start at the same corner. With a right edge of 60 the inner
    // one ends at 59.
    CRect inner(rect.left, rect.top, rect.right - 1, rect.bottom - 1);
    DrawFrame(dc, rect, data.clrBarWindow, data.clrBtnText);
    DrawFrame(dc, inner, data.clrBarWindow, data.clrBtnShadow);
}

COLORREF CZavuVisualManager::OnDrawGridColumnChooserItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected) {
    // Drawn first and also for the selected item, since it paints the ground. The callee works on
    // a copy of the rectangle, so the one here is still whole.
    OnDrawGridGroupByBoxItemBorder(grid, dc, rect);
    if (!selected) {
        return CLR_NONE;
    }
    // Leaves the outermost pixel of the border visible around the highlight.
    rect.DeflateRect(1, 1);
    dc->FillRect(&rect, &GlobalData().brHilite);
    return GlobalData().clrTextHilite;
}

COLORREF CZavuVisualManager::GetReportCtrlGroupTextColor() {
    return GlobalData().clrBtnLight;
}

COLORREF CZavuVisualManager::OnFillReportCtrlRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected,
                                                           BOOL group) {
    // An unselected row is not filled here; a group gets a colour back, other rows CLR_NONE. For a
    // selected row the result is the text colour on the fill just made.
    if (!selected) {
        return group ? m_clrReportRowHighlight : CLR_NONE;
    }
    const GridState state = StateOf(grid);
    FillSolid(dc, rect, state.SelectionColor());
    return state.hasFocus ? GlobalData().clrTextHilite : GlobalData().clrWindowText;
}

void CZavuVisualManager::OnFillGridCellSolid(CZavuGridCtrl*, CDC* dc, CRect rect, COLORREF color) {
    FillSolid(dc, rect, color);
}

// The last argument has no effect in this look, and the fill equals that of OnFillGridCellSolid.
void CZavuVisualManager::OnFillGridCellSolidEx(CZavuGridCtrl*, CDC* dc, CRect rect, COLORREF color, double) {
    FillSolid(dc, rect, color);
}

void CZavuVisualManager::OnFillGridCellTwoColor(CZavuGridCtrl*, CDC* dc, CWnd*, CRect rect, COLORREF firstColor,
                                                COLORREF secondColor, BOOL first) {
    // This look does not blend the two colours; the flag picks one of them for the whole cell.
    FillSolid(dc, rect, first ? firstColor : secondColor);
}

void CZavuVisualManager::OnDrawGridItemButtonFrame(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
    DrawHeaderFrame(dc, rect);
}

void CZavuVisualManager::OnDrawGridFilterBox(CWnd* window, CDC* dc, const ZAVU_GRID_FILTER_ELEMENT* element,
                                             const CString& text, BOOL hot) {
    CRect rect = element->rect;
    rect.DeflateRect(1, 2, 2, 2);
    // Tests the trimmed box against the visible part and leaves before the DC is touched. The
    // intersection serves this test alone: a box that is partly visible is still drawn in its full
    // rectangle, so the text does not move while scrolling.
    if ((rect & element->visibleRect).IsRectEmpty()) {
        return;
    }
    CFont* font = window && window->GetSafeHwnd() ? window->GetFont() : nullptr;
    const int state = dc->SaveDC();
    // A window without a live handle or without a font of its own gets the regular font. The
    // selection and the transparent mode are undone together by RestoreDC.
    dc->SelectObject(font ? font : &GlobalData().fontRegular);
    dc->SetBkMode(TRANSPARENT);
    // DT_NOPREFIX keeps an ampersand in the text as a character instead of turning it into an
    // underline.
    DrawColoredText(dc, text, rect, element->textFormat | DT_NOPREFIX | DT_VCENTER, GetGridHyperlinkColor(hot));
    dc->RestoreDC(state);
}

COLORREF CZavuVisualManager::OnFillGridFilterEdit(CDC* dc, CWnd* window, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brWindow);
    return IsDisabledWindow(window) ? GlobalData().clrGrayedText : GlobalData().clrWindowText;
}

COLORREF CZavuVisualManager::GetGridHyperlinkColor(BOOL hot) {
    return hot ? GlobalData().clrHotLight : GlobalData().clrBarText;
}

// The structure is not written to, so the values the caller has put there remain.
BOOL CZavuVisualManager::GetGridColors(CZavuGridCtrl*, ZAVU_GRID_COLOR_DATA&) {
    return TRUE;
}

BOOL CZavuVisualManager::IsGridGroupUnderlineDrawn() {
    return TRUE;
}
