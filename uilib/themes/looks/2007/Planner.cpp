// The planner and the calendar, in shades of one colour.

#include <algorithm>

#include "uilib/themes/ColorShades.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

namespace {

// Keeps the hue and multiplies saturation and value, each capped at 1: a saturation of 0.6 times
// 1.88 would be 1.128 and becomes 1. A grey base has no saturation and therefore stays grey
// whatever the factor. There is no lower limit, so factors must not be negative.
COLORREF Shade(COLORREF base, double saturationFactor, double valueFactor) {
    double hue = 0;
    double saturation = 0;
    double value = 0;
    CZavuDrawManager::RGBToHSV(base, &hue, &saturation, &value);
    return CZavuDrawManager::HSVToRGB(hue, std::min(saturation * saturationFactor, 1.0),
                                      std::min(value * valueFactor, 1.0));
}

/// Captions of views with weeks share their sides with their neighbours.
void OutlineCaption(CDC* dc, const CZavuPlannerView* view, const CRect& rect, COLORREF color) {
    // A negative inset widens the rectangle: outside the day family a caption from 100 to 200 is
    // outlined from 99 to 201.
    Outline(dc, Deflated(rect, FactsOf(view).isDayFamily ? 0 : -1, 0), color);
}

}  // namespace

COLORREF CZavuVisualManager2007::CalcPlannerHourLineColor(COLORREF base, BOOL working, BOOL hourLine) {
    // hourLine is tested first, so working makes a difference just for the other lines. Those of
    // working hours are the palest, with a saturation factor of 0.2 against 0.34.
    return hourLine ? Shade(base, 0.77, 1.03) : working ? Shade(base, 0.2, 1.14) : Shade(base, 0.34, 1.12);
}

// The base colour plays no part: working time is white whatever the colour of the view.
COLORREF CZavuVisualManager2007::CalcPlannerWorkingColor(COLORREF) {
    return kWhiteColor;
}

COLORREF CZavuVisualManager2007::CalcPlannerNonWorkingColor(COLORREF base, BOOL isDayView) {
    // Borrows two of the line colours by passing the kind of view as both flags. A day view asks
    // for (TRUE, FALSE) and gets Shade(base, 0.2, 1.14); other views ask for (FALSE, TRUE) and get
    // Shade(base, 0.77, 1.03). A change to the factors of those lines changes these areas too.
    return CalcPlannerHourLineColor(base, isDayView, !isDayView);
}

COLORREF CZavuVisualManager2007::CalcPlannerSelectionColor(COLORREF base) {
    // Darker and stronger than the base. From a saturation of about 0.53 upwards the cap in Shade
    // is reached.
    return Shade(base, 1.88, 0.56);
}

COLORREF CZavuVisualManager2007::CalcPlannerSeparatorColor(COLORREF base) {
    return Shade(base, 1.6, 0.85);
}

// ---- colours ----

void CZavuVisualManager2007::GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) {
    // Called first to fill the structure. The assignments below replace some of its colours, and
    // the rest stay as the 2003 look set them.
    CZavuVisualManager2003::GetCalendarColors(window, colors);
    if (!CanDrawStyleImages()) {
        return;
    }
    colors.clrCaption = m_clrCaptionBarGradientDark;
    colors.clrCaptionText = m_clrCaptionBarText;
    colors.clrSelected = m_clrHighlightCheckedGradientDark;
    colors.clrSelectedText = m_clrOutlookPageTextHighlighted;
    if (FollowsLook(window)) {
        // The brush may be null, and the button face then serves as the background.
        const CBrush* const ground = GetDialogBackgroundBrush(window);
        colors.clrBackground = ground ? ColorOf(*ground) : GlobalData().clrBtnFace;
        colors.clrInactiveText = m_textToolBarBtn.disabled;
        colors.clrLine = m_clrToolBarBottomLine;
    }
    // Must come last, as it reads the background, the selection and the inactive text that were
    // settled above.
    if (IsDisabledWindow(window)) {
        // A calendar without a background colour is mixed with the window colour instead, so that
        // the marker for no colour never enters the mix.
        const COLORREF ground = ColorOr(colors.clrBackground, GlobalData().clrWindow);
        colors.clrSelected = CZavuDrawManager::MixColors(colors.clrSelected, ground, 50);
        colors.clrCaptionText = colors.clrSelectedText = GlobalData().clrGrayedText;
        // Where the calendar follows the look, inactive text was set to the disabled toolbar
        // colour above, and the days take it over.
        colors.clrText = FollowsLook(window) ? colors.clrInactiveText : GlobalData().clrGrayedText;
    }
}

void CZavuVisualManager2007::GetGridColorTheme(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_THEME& theme, COLORREF baseColor) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::GetGridColorTheme(grid, theme, baseColor);
    }
    // CLR_DEFAULT is a marker and not a colour to compute with, so it is replaced before shades
    // are made from it.
    const COLORREF base = baseColor == CLR_DEFAULT ? m_clrPlannerToday : baseColor;
    // Fixed hues that do not depend on the base: 240 degrees is blue and 120 is green.
    const auto pure = [](double degrees) { return CZavuDrawManager::HLSToRGBDegrees(degrees, 0.55, 1); };
    // Has to precede the assignments, which overwrite single entries of its result. Entry 4 is not
    // set below, so whatever was left there stands.
    CalculateColorShades(base, theme);
    theme.colors[0] = GlobalData().clrWindow;
    theme.colors[1] = CalcPlannerWorkingColor(base);
    theme.colors[2] = CalcPlannerNonWorkingColor(base, TRUE);
    theme.colors[3] = pure(240);
    theme.colors[5] = pure(120);
    theme.colors[6] = theme.colors[10] = CalcPlannerSeparatorColor(base);
    // Asks baseColor and not base, because base no longer tells whether the default was wanted.
    theme.colors[7] = baseColor == CLR_DEFAULT ? GlobalData().clrBarFace : CalcPlannerNonWorkingColor(base, FALSE);
    theme.colors[8] = theme.colors[11] = CalcPlannerSelectionColor(base);
    theme.colors[9] = m_clrShadowWindow;
}

COLORREF CZavuVisualManager2007::GetPlannerViewWorkingColor(CZavuPlannerView* view) {
    return CanDrawStyleImages() ? CalcPlannerWorkingColor(GetPlannerViewBackgroundColor(view))
                                : CZavuVisualManager2003::GetPlannerViewWorkingColor(view);
}

// Like the methods around it, takes the background of the view as the base for the matching Calc
// method. GetGridColorTheme calls those directly, with a base of its own, so that a grid and a
// planner agree in their shades.
COLORREF CZavuVisualManager2007::GetPlannerViewNonWorkingColor(CZavuPlannerView* view) {
    return CanDrawStyleImages()
               ? CalcPlannerNonWorkingColor(GetPlannerViewBackgroundColor(view), FactsOf(view).isDayFamily)
               : CZavuVisualManager2003::GetPlannerViewNonWorkingColor(view);
}

COLORREF CZavuVisualManager2007::GetPlannerHourLineColor(CZavuPlannerView* view, BOOL working, BOOL hourLine) {
    return CanDrawStyleImages() ? CalcPlannerHourLineColor(GetPlannerViewBackgroundColor(view), working, hourLine)
                                : CZavuVisualManager2003::GetPlannerHourLineColor(view, working, hourLine);
}

COLORREF CZavuVisualManager2007::GetPlannerSelectionColor(CZavuPlannerView* view) {
    return CanDrawStyleImages() ? CalcPlannerSelectionColor(GetPlannerViewBackgroundColor(view))
                                : CZavuVisualManager2003::GetPlannerSelectionColor(view);
}

COLORREF CZavuVisualManager2007::GetPlannerSeparatorColor(CZavuPlannerView* view) {
    return CanDrawStyleImages() ? CalcPlannerSeparatorColor(GetPlannerViewBackgroundColor(view))
                                : CZavuVisualManager2003::GetPlannerSeparatorColor(view);
}

COLORREF CZavuVisualManager2007::GetAppointmentDefaultColor(CZavuPlannerView* view, BOOL selected, BOOL timed,
                                                            DWORD drawFlags) {
    constexpr DWORD kSelectionKeepsColors = 0x4;
    // A selected appointment goes to the fallback unless the flag says that selection keeps the
    // colours; unselected ones are coloured here regardless of the flag.
    if (!CanDrawStyleImages() || (selected && !(drawFlags & kSelectionKeepsColors))) {
        return CZavuVisualManager2003::GetAppointmentDefaultColor(view, selected, timed, drawFlags);
    }
    // Uses the saturation factor of the selection colour but 0.5 instead of 0.56 for the value,
    // which keeps it a little darker than a selected area.
    return Shade(GetPlannerViewBackgroundColor(view), 1.88, 0.5);
}

DWORD CZavuVisualManager2007::GetPlannerDrawFlags() {
    // Bit 0x4, which GetAppointmentDefaultColor tests, is among these.
    constexpr DWORD kOfThisLook = 0x6F1F;
    return CanDrawStyleImages() ? kOfThisLook : 0;
}

// Keeps the state of a cell for OnFillPlannerHatchedArea, which has no parameters for it. Call it
// before that cell is filled; the values stay until the next call, so an old one would mark the
// wrong cell.
void CZavuVisualManager2007::SetPlannerCellFlags(BOOL isToday, BOOL selected) {
    m_bPlannerCellToday = isToday;
    m_bPlannerCellSelected = selected;
}

// ---- captions ----

void CZavuVisualManager2007::DrawTodayCaption(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL noBorder,
                                              BOOL stacked) const {
    CRect first = rect;
    CRect second = rect;
    if (stacked) {
        // Both halves share one edge, so no gap opens between them. With an odd height the second
        // is larger: 21 rows are split into 10 and 11.
        first.bottom = second.top = rect.top + rect.Height() / 2;
        FillThereAndBack(dc, first, m_clrPlannerTodayCaption1Start, m_clrPlannerTodayCaption1Finish, FALSE);
        FillThereAndBack(dc, second, m_clrPlannerTodayCaption2Start, m_clrPlannerTodayCaption2Finish, FALSE);
    } else {
        first.right = second.left = rect.left + rect.Width() / 2;
        // Side by side, the colours of each half are passed in the opposite order from the stacked
        // case.
        FillThereAndBack(dc, first, m_clrPlannerTodayCaption1Finish, m_clrPlannerTodayCaption1Start, TRUE);
        FillThereAndBack(dc, second, m_clrPlannerTodayCaption2Finish, m_clrPlannerTodayCaption2Start, TRUE);
    }
    // Drawn after the fills, which would otherwise cover it.
    if (!noBorder) {
        OutlineCaption(dc, view, rect, m_clrPlannerTodayBorder);
    }
}

COLORREF CZavuVisualManager2007::OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday,
                                                            BOOL selected, BOOL noBottomLine, BOOL stacked) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawAppointmentSelection(dc, view, rect, isToday, selected, noBottomLine,
                                                                  stacked);
    }
    const PlannerFacts is = FactsOf(view);
    // While a month is being drawn nothing is painted for its captions; just the text colour is
    // returned.
    if (is.isMonth && m_bPlannerMonthDrawing) {
        return m_clrPlannerNcText;
    }
    // Today comes before the general shades, and noBottomLine here drops the whole border of the
    // caption.
    if (isToday) {
        DrawTodayCaption(dc, view, rect, noBottomLine, stacked);
        return kBlackColor;
    }
    // Day views leave one pixel free on each side, a month just its bottom row. The bands and the
    // outline below use the reduced rectangle.
    rect = is.isDayFamily ? Deflated(rect, 1, 1) : rect;
    rect.bottom -= is.isMonth ? 1 : 0;
    const COLORREF base = GetPlannerViewBackgroundColor(view);
    // Bands run upwards, but from left to right.
    COLORREF first[] = {Shade(base, 0.4, 1.09), Shade(base, 0.2, 1.12)};
    COLORREF second[] = {Shade(base, 0.37, 1.1), Shade(base, 0.48, 1.08)};
    // Without stacking the gradient runs across, so each pair is turned round: the first band then
    // starts with the factors 0.2 and 1.12 and ends with 0.4 and 1.09.
    if (!stacked) {
        std::swap(first[0], first[1]);
        std::swap(second[0], second[1]);
    }
    CZavuDrawManager(*dc).Fill4ColorsGradient(rect, first[0], first[1], second[0], second[1], stacked);
    if (!is.isDayFamily && !noBottomLine) {
        OutlineCaption(dc, view, rect, base);
    }
    return kBlackColor;
}

void CZavuVisualManager2007::OnDrawPlannerCaptionText(CDC* dc, CZavuPlannerView* view, CRect rect, const CString& text,
                                                      COLORREF textColor, int align, BOOL highlight) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawPlannerCaptionText(dc, view, rect, text, textColor, align, highlight);
    }
    // DT_VCENTER takes effect just together with DT_SINGLELINE, so the two belong together. The
    // margin is scaled and taken from the left and right sides.
    DrawColoredText(dc, text, Deflated(rect, GlobalData().Scale(2), 0), align | DT_SINGLELINE | DT_VCENTER, textColor);
}

void CZavuVisualManager2007::OnDrawPlannerDayCaption(CDC* dc, CZavuPlannerView* view, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawPlannerDayCaption(dc, view, rect);
    }
    FillSolid(dc, rect, FactsOf(view).isMonth ? m_clrPlannerNcArea : GetPlannerViewBackgroundColor(view));
}

void CZavuVisualManager2007::OnDrawPlannerDayCaptionBorder(CDC* dc, CZavuPlannerView* view, CRect rect) {
    if (!CanDrawStyleImages()) {
        CZavuVisualManager2003::OnDrawPlannerDayCaptionBorder(dc, view, rect);
    } else if (FactsOf(view).isMonth) {
        // Reaches two pixels past the rectangle at the top and at the bottom. Views other than the
        // month get no border in this look.
        DrawLine(dc, {rect.left, rect.top - 2}, {rect.left, rect.bottom + 2}, m_clrPlannerNcText);
    }
}

// ---- areas ----

void CZavuVisualManager2007::OnFillPlannerHatchedArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL working) {
    // Reads the flags left by SetPlannerCellFlags. A selected cell gets an even mix of the working
    // and non-working colours, and working is then ignored.
    if (CanDrawStyleImages() && m_bPlannerCellSelected) {
        // Told from the days of the month and from those beside it.
        FillSolid(
            dc, rect,
            CZavuDrawManager::MixColors(GetPlannerViewWorkingColor(view), GetPlannerViewNonWorkingColor(view), 50));
    } else {
        CZavuVisualManager2003::OnFillPlannerHatchedArea(dc, view, rect, working);
    }
    // Follows the fill on either path, since the fill would hide the border. Day views are left
    // out.
    if (CanDrawStyleImages() && m_bPlannerCellToday && !FactsOf(view).isDayFamily) {
        // Two rectangles with a common top and the other three sides one pixel apart. For a cell
        // from (0, 0) to (50, 40) they are (0, 0) to (49, 40) and (-1, 0) to (50, 41), so the
        // second goes past the cell on the left and below.
        Outline(dc, CRect(rect.left, rect.top, rect.right - 1, rect.bottom), m_clrPlannerTodayBorder);
        Outline(dc, CRect(rect.left - 1, rect.top, rect.right, rect.bottom + 1), m_clrPlannerTodayBorder);
    }
}

// Fills the ruler and gives back two colours: that of the lines through lineColor, that of the
// text as the result.
COLORREF CZavuVisualManager2007::OnFillPlannerTimeRuler(CDC* dc, CZavuPlannerView* view, CRect rect,
                                                        COLORREF& lineColor) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnFillPlannerTimeRuler(dc, view, rect, lineColor);
    }
    FillSolid(dc, rect, m_clrPlannerNcArea);
    lineColor = m_clrPlannerNcLine;
    return m_clrPlannerNcText;
}

void CZavuVisualManager2007::OnFillPlannerMonthCell(CDC* dc, CZavuPlannerView* view, CRect rect) {
    CanDrawStyleImages() ? FillSolid(dc, rect, m_clrPlannerNcArea)
                         : CZavuVisualManager2003::OnFillPlannerMonthCell(dc, view, rect);
}

void CZavuVisualManager2007::OnFillPlannerAllDayArea(CDC* dc, CZavuPlannerView* view, CRect rect) {
    // With hourLine set, working is not looked at, so the area has the colour of the hour lines.
    CanDrawStyleImages() ? FillSolid(dc, rect, GetPlannerHourLineColor(view, FALSE, TRUE))
                         : CZavuVisualManager2003::OnFillPlannerAllDayArea(dc, view, rect);
}

void CZavuVisualManager2007::OnDrawPlannerAllDayItemArea(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday,
                                                         BOOL selected) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawPlannerAllDayItemArea(dc, view, rect, isToday, selected);
    }
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    // The two states are independent, so an item may have both. The selection is filled first to
    // leave the border of today visible; with neither state, nothing is painted.
    if (selected) {
        FillSolid(dc, CRect(left + 1, top, right, bottom), GetPlannerSelectionColor(view));
    }
    if (isToday) {
        // Both outlines start one row above the rectangle and share that top edge, while their
        // left, right and bottom sides lie one pixel apart.
        Outline(dc, CRect(left + 1, top - 1, right - 1, bottom), m_clrPlannerTodayBorder);
        Outline(dc, CRect(left, top - 1, right, bottom + 1), m_clrPlannerTodayBorder);
    }
}
