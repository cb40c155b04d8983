// The grid and the planner.

#include <algorithm>

#include "uilib/foundation/SavedDC.h"
#include "uilib/grid/view/GridColors.h"
#include "uilib/themes/looks/2003/ThemeParts.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

// Supplies colours and draws parts for a data grid, then does the same for a planner view. Many of
// the drawing methods first test for full colours or an open header theme and hand the call to a
// base class when the test fails, so this look needs those resources ready before it paints. The
// planner colours form a chain: the background gives the working colour, a darker shade of it
// gives the non-working one, and the hour lines and hatched areas pick from these two. Today's
// selection and the time line share one highlight routine.
BOOL CZavuVisualManager2003::GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) {
    if (!GlobalData().HasFullColors() || !m_hThemeHeader) {
        return CZavuVisualManagerXP::GetGridColors(grid, colors);
    }
    const COLORREF dark = m_clrToolBarGradientDark;
    const COLORREF light = m_clrToolBarGradientLight;
    // Even rows and the light end of the group gradient share one colour. Odd rows get a mix of
    // the dark and light toolbar colours, so the banding follows the toolbar colours when they
    // change.
    colors.evenRows.clrFill = colors.groupRows.clrGradient = light;
    colors.oddRows.clrFill = CZavuDrawManager::MixColorsHSV(dark, light, 1, 1, 1);
    colors.groupRows.clrFill = colors.leftOffset.clrBorder = colors.clrHorizontalLine = colors.clrVerticalLine = dark;
    colors.selectedGroupRows.clrFill = m_clrHighlightGradientDark;
    colors.selectedGroupRows.clrGradient = m_clrHighlightGradientLight;
    colors.evenRows.clrText = colors.oddRows.clrText = GlobalData().clrBarText;
    colors.groupRows.clrText = colors.selectedGroupRows.clrText = GlobalData().clrBarText;
    colors.selection.clrFill = GetHotColor();
    // The text colour is derived from the same hot colour as the fill, so the two must be changed
    // together to keep selected text readable.
    colors.selection.clrText = TextColorOn(GetHotColor());
    colors.leftOffset.clrFill = GetGridLeftOffsetColor(grid);
    return TRUE;
}

void CZavuVisualManager2003::GetGridColorTheme(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_THEME& theme, COLORREF baseColor) {
    // The base has to run first, because entries 6 and 7 are computed from the entry 2 it leaves
    // in the theme. Without full colours its result stands unchanged.
    CZavuVisualManager::GetGridColorTheme(grid, theme, baseColor);
    if (const CZavuGlobalData& data = GlobalData(); data.HasFullColors()) {
        theme.colors[6] = Scaled(theme.colors[2], 85);
        theme.colors[7] = Scaled(theme.colors[2], 95);
        theme.colors[8] = data.clrWindowFrame;
        theme.colors[10] = theme.colors[11] = data.clrHilite;
    }
}

CBrush* CZavuVisualManager2003::GetGridCaptionRowBrush(CZavuGridCtrl*) {
    // When the caption brush has no GDI handle, the bar background brush stands in. Either way the
    // pointer leads to a member of this manager, so the caller must not delete it or keep it
    // longer than the manager lives.
    return m_brGridCaptionRow.GetSafeHandle() ? &m_brGridCaptionRow : &m_brBarBkgnd;
}

void CZavuVisualManager2003::OnDrawGridExpandingBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawGridExpandingBox(dc, rect, opened, boxColor);
    }
    const int line = LineWidth();
    // Growing right and bottom by the remainder plus the line width gives an odd size when the
    // line is 1 pixel wide: a width of 8 becomes 9 and a width of 9 becomes 11. An odd size has a
    // middle pixel on which the sign can be centred. The edges below are read only after this
    // step.
    rect.InflateRect(0, 0, rect.Width() % 2 + line, rect.Height() % 2 + line);
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    const COLORREF light = ColorOf(m_penGridExpandBoxLight);
    const COLORREF dark = ColorOf(m_penGridExpandBoxDark);
    CZavuDrawManager(*dc).FillGradientAngle(Deflated(rect, line, line), kWhiteColor, m_clrToolBarGradientDark, 45);
    // The corners stay free.
    FillSolid(dc, CRect(left + line, top, right - line, top + line), light);
    // Light strips on the left and top with dark ones on the right and bottom make the box look
    // raised. Each strip stops one line width short of the corners.
    FillSolid(dc, CRect(left, top + line, left + line, bottom - line), light);
    FillSolid(dc, CRect(left + line, bottom - line, right - line, bottom), dark);
    FillSolid(dc, CRect(right - line, top + line, right, bottom - line), dark);
    const int margin = GlobalData().Scale(3);
    DrawFoldSign(dc, Deflated(rect, margin, margin), !opened, dark);
}

void CZavuVisualManager2003::OnFillGridHeaderBackground(CZavuGridCtrl*, CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
}

// The pressed flag matters only to the base class; the themed path draws the normal header state
// whether or not the item is pressed.
BOOL CZavuVisualManager2003::OnDrawGridHeaderItemBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {
    if (!GlobalData().HasFullColors() || !m_hThemeHeader) {
        return CZavuVisualManager::OnDrawGridHeaderItemBorder(grid, dc, rect, pressed);
    }
    DrawPart(m_hThemeHeader, dc, HP_HEADERITEM, HIS_NORMAL, rect);
    return TRUE;
}

BOOL CZavuVisualManager2003::OnDrawGridRowHeaderItemBorder(CZavuGridCtrl*, CDC* dc, CRect rect, BOOL) {
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    // The line runs up the left side, along the top and down the right side, leaving the bottom
    // edge open. The right side uses right - 1 because a rectangle's right edge lies just outside
    // its area.
    DrawPolyline(dc, GlobalData().clrBarShadow,
                 {{left, bottom - 1}, {left, top}, {right - 1, top}, {right - 1, bottom}});
    return TRUE;
}

void CZavuVisualManager2003::OnDrawGridRowHeaderMarker(CZavuGridCtrl*, CDC* dc, CRect rect, int, BOOL allSelected) {
    const CZavuSavedDC saved(dc);
    // The marker gets its shape from the clip region alone, as the fill covers the whole
    // rectangle. The saved context keeps that clip from affecting whatever is drawn next.
    ClipToCorner(dc, rect);
    FillSolid(dc, rect, allSelected ? m_clrGridSelectedMarker : m_clrSeparator);
}

void CZavuVisualManager2003::OnFillGridSelectAllAreaBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL) {
    // The class name in the call switches off virtual dispatch, so a derived look that overrides
    // the header background does not change this area unless it overrides this method too.
    CZavuVisualManager2003::OnFillGridHeaderBackground(grid, dc, rect);
}

BOOL CZavuVisualManager2003::OnDrawGridSelectAllAreaBorder(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {
    // This call is bound to this class in the same way, which keeps the corner's border
    // independent of a derived header border.
    return CZavuVisualManager2003::OnDrawGridHeaderItemBorder(grid, dc, rect, pressed);
}

void CZavuVisualManager2003::OnDrawGridGroupUnderline(CZavuGridCtrl* grid, CDC* dc, CRect rect) {
    // Only a grid that follows the look gets the toolbar's line colour; other grids keep the
    // underline of the base class.
    FactsOf(grid).followsLook ? FillSolid(dc, rect, m_clrToolBarBottomLine)
                              : CZavuVisualManager::OnDrawGridGroupUnderline(grid, dc, rect);
}

void CZavuVisualManager2003::OnDrawGridDataBorder(CZavuGridCtrl*, CDC* dc, CRect rect) {
    DrawFrame(dc, rect, m_clrHighlightGradientDark);
    DrawFrame(dc, rect, m_clrHighlightGradientDark);
}

void CZavuVisualManager2003::OnDrawGridItemButtonFrame(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL pressed) {
    if (!m_hThemeHeader) {
        return CZavuVisualManager::OnDrawGridItemButtonFrame(grid, dc, rect, pressed);
    }
    DrawPart(m_hThemeHeader, dc, HP_HEADERITEM, HIS_NORMAL, rect);
}

void CZavuVisualManager2003::OnFillGridCellSolidEx(CZavuGridCtrl* grid, CDC* dc, CRect rect, COLORREF color,
                                                   double ratio) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnFillGridCellSolidEx(grid, dc, rect, color, ratio);
    }
    const auto towards = [color](COLORREF other, double share) {
        return CZavuDrawManager::InterpolateColor(color, other, share);
    };
    // The ratio sets where the cell is split into two gradients. With top 10, height 20 and ratio
    // 0.4 the edge lies at 18. Clamping keeps it inside the cell for ratios below 0 or above 1,
    // and both fills use the same edge, so no gap opens between them.
    const int edge = rect.top + static_cast<int>(rect.Height() * std::clamp(ratio, 0.0, 1.0));
    FillUpwards(dc, CRect(rect.left, rect.top, rect.right, edge), towards(kWhiteColor, 0.3),
                towards(kWhiteColor, 0.15));
    // The lower band starts from a shade mixed with black at the bottom and reaches the plain cell
    // colour at the split, while the upper band is mixed with white throughout.
    FillUpwards(dc, CRect(rect.left, edge, rect.right, rect.bottom), towards(kBlackColor, 0.2), color);
}

// ---- the planner ----

COLORREF CZavuVisualManager2003::GetPlannerColorDarker(COLORREF color) {
    // White has no saturation and would come out as a plain grey below, so it takes the button
    // face colour of the current scheme instead.
    if (color == kWhiteColor) {
        return GlobalData().clrBtnFace;
    }
    double hue = 0;
    double saturation = 0;
    double lightness = 0;
    // Most colours keep their hue and lose 16 percent of their lightness, so 0.50 becomes 0.42. At
    // full saturation the lightness drops by only 5 percent, 0.90 to 0.855, and the hue is
    // multiplied by 0.84. A hue of 0 therefore stays where it is.
    CZavuDrawManager::RGBToHLS(color, &hue, &saturation, &lightness);
    // A pure colour turns a little instead, which keeps a pale yellow from becoming a glaring one.
    return saturation == 1.0 ? CZavuDrawManager::HLSToRGB(hue * 0.84, lightness * 0.95, saturation)
                             : CZavuDrawManager::HLSToRGB(hue, lightness * 0.84, saturation);
}

COLORREF CZavuVisualManager2003::GetPlannerViewBackgroundColor(CZavuPlannerView* view) {
    const COLORREF own = FactsOf(view).background;
    // CLR_DEFAULT means the view has no background of its own, and the look's planner colour is
    // used.
    return own == CLR_DEFAULT ? m_clrPlannerToday : own;
}

COLORREF CZavuVisualManager2003::GetPlannerViewWorkingColor(CZavuPlannerView* view) {
    return GetPlannerViewBackgroundColor(view);
}

COLORREF CZavuVisualManager2003::GetPlannerViewNonWorkingColor(CZavuPlannerView* view) {
    return GetPlannerColorDarker(GetPlannerViewWorkingColor(view));
}

COLORREF CZavuVisualManager2003::GetHoursColor(CZavuPlannerView* view, BOOL working) {
    const COLORREF color = working ? GetPlannerViewWorkingColor(view) : GetPlannerViewNonWorkingColor(view);
    return color == CLR_DEFAULT ? GetPlannerViewBackgroundColor(view) : color;
}

COLORREF CZavuVisualManager2003::GetPlannerHourLineColor(CZavuPlannerView* view, BOOL working, BOOL hourLine) {
    // A full hour line is drawn at 85 percent of the colour beneath it and the lines between at 95
    // percent, so hours stand out more. Both follow the working or non-working background.
    return GlobalData().HasFullColors() ? Scaled(GetHoursColor(view, working), hourLine ? 85 : 95)
                                        : CZavuVisualManager::GetPlannerHourLineColor(view, working, hourLine);
}

void CZavuVisualManager2003::OnFillPlannerHatchedArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL working) {
    GlobalData().HasFullColors() ? FillSolid(dc, rect, GetHoursColor(view, working))
                                 : CZavuVisualManager::OnFillPlannerHatchedArea(dc, view, rect, working);
}

void CZavuVisualManager2003::DrawPlannerHighlight(CDC* dc, const CRect& rect, BOOL horizontal) const {
    CZavuDrawManager(*dc).FillGradient(rect, m_clrPlannerHighlightFill, GlobalData().clrBtnFace, horizontal);
    // The line lies on rect.bottom, just below the filled area, so a caller that must stay inside
    // its own rectangle has to pass a smaller one.
    DrawLine(dc, {rect.left, rect.bottom}, {rect.right, rect.bottom}, m_clrPlannerHighlightLine);
}

COLORREF CZavuVisualManager2003::OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday,
                                                            BOOL selected, BOOL noBottomLine, BOOL stacked) {
    if (!isToday || !GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawAppointmentSelection(dc, view, rect, isToday, selected, noBottomLine,
                                                                stacked);
    }
    // Shrinking by one pixel leaves room for the bottom line: with a bottom of 50 it is drawn at
    // 49, still inside the original rectangle. The stacked flag chooses the direction of the
    // gradient.
    DrawPlannerHighlight(dc, Deflated(rect, 1, 1), stacked);
    return GlobalData().clrBtnText;
}

void CZavuVisualManager2003::OnDrawPlannerTimeLine(CDC* dc, CZavuPlannerView* view, CRect rect) {
    GlobalData().HasFullColors() ? DrawPlannerHighlight(dc, rect, TRUE)
                                 : CZavuVisualManagerXP::OnDrawPlannerTimeLine(dc, view, rect);
}
