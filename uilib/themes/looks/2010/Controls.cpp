// Panes, controls, the planner and the grid.

#include "uilib/controls/buttons/Button.h"
#include "uilib/controls/labels/Static.h"
#include "uilib/controls/lists/ListBox.h"
#include "uilib/themes/looks/2010/VisualManager2010.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

namespace {

using Align = CZavuToolBarImages::Align;

// A message bar without a colour of its own has CLR_NONE, which is no usable base for shades, so
// it counts as uncoloured. The fill and border methods for caption bar buttons share this test and
// so agree on which of them draws the outline.
bool IsColoredMessageBar(const CZavuCaptionBar* captionBar) {
    const CaptionBarFacts facts = FactsOf(captionBar);
    return facts.isMessageBar && facts.background != CLR_NONE;
}

}  // namespace

// ---- caption bars ----

COLORREF CZavuVisualManager2010::GetCaptionBarTextColor(CZavuCaptionBar* captionBar) {
    return CanDrawStyleImages() && FactsOf(captionBar).background != CLR_NONE
               ? GlobalData().clrBarText
               : CZavuVisualManager2007::GetCaptionBarTextColor(captionBar);
}

// With style images on, nothing is painted here and the info area keeps whatever background is
// already in dc.
void CZavuVisualManager2010::OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect) {
    if (!CanDrawStyleImages()) {
        CZavuVisualManager2007::OnDrawCaptionBarInfoArea(dc, captionBar, rect);
    }
}

// For a coloured message bar this paints the fill and the outline in one go, both in shades of the
// bar's own colour, which leaves OnDrawCaptionBarButtonBorder nothing to do.
COLORREF CZavuVisualManager2010::OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                                        BOOL highlighted, BOOL disabled, BOOL hasDropDown,
                                                        BOOL isCloseButton) {
    if (!CanDrawStyleImages() || !IsColoredMessageBar(captionBar)) {
        return CZavuVisualManager2007::OnFillCaptionBarButton(dc, captionBar, rect, pressed, highlighted, disabled,
                                                              hasDropDown, isCloseButton);
    }
    const CaptionBarFacts facts = FactsOf(captionBar);
    const COLORREF border = Scaled(facts.background, 80);
    // A close button that is not highlighted gets neither fill nor outline, even while pressed;
    // only the border shade is returned.
    if (isCloseButton && !highlighted) {
        return border;
    }
    if (pressed || highlighted) {
        // Pressed counts as down only while the button is also highlighted. With pressed TRUE and
        // highlighted FALSE the factors are 105 and 170, the same as for a button that is merely
        // hot, and not 95 and 100.
        const bool isDown = pressed && highlighted;
        FillUpwards(dc, Deflated(rect, 1, 1), Scaled(facts.background, isDown ? 95 : 105),
                    Scaled(facts.background, isDown ? 100 : 170));
    }
    OutlineRounded(dc, rect, border, 5);
    // A close button gets this far only when highlighted, and then black wins even if it is
    // disabled. CLR_NONE is the answer for an enabled ordinary button.
    return isCloseButton ? kBlackColor : disabled ? facts.text : CLR_NONE;
}

void CZavuVisualManager2010::OnDrawCaptionBarButtonBorder(CDC* dc, CZavuCaptionBar* captionBar, CRect rect,
                                                          BOOL pressed, BOOL highlighted, BOOL disabled,
                                                          BOOL hasDropDown, BOOL isCloseButton) {
    // The condition must stay the same as in OnFillCaptionBarButton: if it were looser, the base
    // border would land on top of the rounded outline drawn there, and if it were stricter, some
    // buttons would have no border at all.
    if (!CanDrawStyleImages() || !IsColoredMessageBar(captionBar)) {
        CZavuVisualManager2007::OnDrawCaptionBarButtonBorder(dc, captionBar, rect, pressed, highlighted, disabled,
                                                             hasDropDown, isCloseButton);
    }
}

// ---- the outlook bar ----

void CZavuVisualManager2010::OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed,
                                                     COLORREF& textColor) {
    if (CanDraw(m_ctrlOutlookPageButton)) {
        // The last pixel column is cut off and painted in the bar face colour, and the base class
        // then fills only what is left. With right at 100, the column from 99 to 100 is the gap
        // and the base gets a rectangle ending at 99.
        --rect.right;
        FillSolid(dc, {rect.right, rect.top, rect.right + 1, rect.bottom}, GlobalData().clrBarFace);
    }
    CZavuVisualManager2007::OnFillOutlookPageButton(dc, rect, highlighted, pressed, textColor);
}

void CZavuVisualManager2010::OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) {
    if (!CanDrawStyleImages()) {
        CZavuVisualManager2007::OnDrawOutlookPageButtonBorder(dc, rect, highlighted, pressed);
    }
}

void CZavuVisualManager2010::OnDrawOutlookBarFrame(CDC* dc, CRect rect) {
    CanDrawStyleImages() ? Outline(dc, rect, GlobalData().clrBarFace)
                         : CZavuVisualManager2007::OnDrawOutlookBarFrame(dc, rect);
}

// ---- controls, most of them on backstage pages ----

BOOL CZavuVisualManager2010::OnDrawPushButtonFrame(CDC* dc, CRect rect, CZavuButtonState* button, COLORREF& textColor) {
    // IsBackstageMode belongs to CZavuButton, not to the state interface, hence the cast. It gives
    // null for a null button as well as for other types, and both go to the base class.
    const auto* const own = dynamic_cast<const CZavuButton*>(button);
    if (!CanDraw(m_ctrlRibbonBsBtnPush) || !own || !own->IsBackstageMode()) {
        return CZavuVisualManager2007::OnDrawPushButtonFrame(dc, rect, button, textColor);
    }
    const bool isLit = DrawPushButtonSkin(dc, rect, button, m_ctrlRibbonBsBtnPush);
    // The caller's textColor is left as it came in when the button is enabled and not lit.
    if (const bool isDisabled = FactsOf(button).disabled; isDisabled || isLit) {
        textColor = m_textToolBarBtn.Of(isDisabled, isLit);
    }
    return TRUE;
}

void CZavuVisualManager2010::OnDrawControlFrameExtra(CDC* dc, CZavuStatic* control, CRect rect, BOOL horizontal) {
    // The null test must come first, as the next operand reads a member of control. Only the
    // picture for the requested direction has to be drawable; the other one is not asked for.
    if (!control || !control->m_bBackstageMode ||
        !CanDraw(horizontal ? m_imgRibbonBsSeparatorHorz : m_imgRibbonBsSeparatorVert)) {
        return CZavuVisualManager2007::OnDrawControlFrameExtra(dc, control, rect, horizontal);
    }
    // Only a control with a window of its own is cleared to white; for one without, the line goes
    // straight onto what dc already holds.
    if (control->m_hWnd) {
        FillSolid(dc, rect, kWhiteColor);
    }
    // The separator is one pixel thick and runs through the middle: a horizontal one in a
    // rectangle with top 10 and height 20 covers the row from 20 to 21.
    const CPoint center = rect.TopLeft() + CSize(rect.Width() / 2, rect.Height() / 2);
    if (horizontal) {
        TileSeparator(dc, CRect(rect.left, center.y, rect.right, center.y + 1));
    } else {
        m_imgRibbonBsSeparatorVert.DrawInRect(dc, CRect(center.x, rect.top, center.x + 1, rect.bottom), 0,
                                              Align::Center, Align::Stretch);
    }
}

COLORREF CZavuVisualManager2010::OnFillListBoxItem(CDC* dc, CZavuListBox* listBox, int item, CRect rect,
                                                   BOOL highlighted, BOOL selected) {
    // The base class fills the row and so has to run before the icon is drawn, or it would paint
    // over it. Its text colour is passed on unchanged.
    const COLORREF textColor =
        CZavuVisualManager2007::OnFillListBoxItem(dc, listBox, item, rect, highlighted, selected);
    if (CanDrawStyleImages() && selected && listBox && listBox->m_bBackstage && listBox->m_bTallRows) {
        m_imgRibbonBsBtnListIcon.DrawInRect(dc, Deflated(rect, 0, 1), 0, Align::Far, Align::Center);
    }
    return textColor;
}

COLORREF CZavuVisualManager2010::GetTreeControlFillColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused,
                                                         BOOL disabled) {
    // Only a row that is both selected and focused keeps the base colour. Past this point disabled
    // plays no part, so a disabled tree gets the same two colours as an enabled one.
    if (!CanDrawStyleImages() || (selected && focused)) {
        return CZavuVisualManager2007::GetTreeControlFillColor(treeCtrl, selected, focused, disabled);
    }
    // The face alone is hardly darker than the rows around it.
    constexpr int kFaceShare = 60;
    return selected ? CZavuDrawManager::MixColors(GlobalData().clrBarFace, GlobalData().clrBarShadow, kFaceShare)
                    : m_clrToolBarGradientLight;
}

CBrush* CZavuVisualManager2010::GetBarSeparatorBrush(CWnd* bar, COLORREF* lineColor) {
    CBrush* const brush = CZavuVisualManager2007::GetBarSeparatorBrush(bar, lineColor);
    // This has to follow the base call, which may write the line colour itself. Callers may pass
    // null for lineColor if they want only the brush, and the brush stays the one the base class
    // chose.
    if (CanDrawStyleImages() && lineColor) {
        *lineColor = GlobalData().clrBarShadow;
    }
    return brush;
}

// ---- the planner ----

void CZavuVisualManager2010::GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) {
    CZavuVisualManager2007::GetCalendarColors(window, colors);
    // One field is replaced after the base call, and the others stay as the base class left them.
    // A disabled window keeps the base selection text too.
    if (CanDrawStyleImages() && !IsDisabledWindow(window)) {
        colors.clrSelectedText = m_textMenuBarBtn.highlighted;
    }
}

COLORREF CZavuVisualManager2010::OnDrawAppointmentSelection(CDC* dc, CZavuPlannerView* view, CRect rect, BOOL isToday,
                                                            BOOL selected, BOOL noBottomLine, BOOL stacked) {
    const PlannerFacts is = FactsOf(view);
    // Today's cells go to the base class, and so do month views while m_bPlannerMonthDrawing is
    // set.
    if (!CanDrawStyleImages() || isToday || (is.isMonth && m_bPlannerMonthDrawing)) {
        return CZavuVisualManager2007::OnDrawAppointmentSelection(dc, view, rect, isToday, selected, noBottomLine,
                                                                  stacked);
    }
    // The insets are left, top, right and bottom, and they keep the fill off the lines at the
    // cell's edges. In a day family view with isMulti set, a cell of 0, 0, 50, 20 is filled from
    // 1, 1 to 50, 20.
    rect.DeflateRect(is.isDayFamily ? 1 : 0, is.isMulti ? 1 : 0, 0, is.isMonth ? 1 : 0);
    FillSolid(dc, rect, GetPlannerHourLineColor(view, FALSE, TRUE));
    return kBlackColor;
}

void CZavuVisualManager2010::OnDrawPlannerDayCaption(CDC* dc, CZavuPlannerView* view, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2007::OnDrawPlannerDayCaption(dc, view, rect);
    }
    const PlannerFacts is = FactsOf(view);
    FillSolid(dc, rect, is.isMonth ? m_clrPlannerNcArea : GetPlannerSeparatorColor(view));
    // Only the caption that starts at the view's left edge gets this line, so it is not repeated
    // for the days further right. With isMulti set it starts one pixel lower.
    if (is.isDayFamily && is.left == rect.left) {
        DrawLine(dc, {rect.left, rect.top + (is.isMulti ? 1 : 0)}, {rect.left, rect.bottom},
                 GetPlannerHourLineColor(view, FALSE, TRUE));
    }
}

// ---- the grid ----

BOOL CZavuVisualManager2010::GetGridColors(CZavuGridCtrl* grid, ZAVU_GRID_COLOR_DATA& colors) {
    const BOOL result = CZavuVisualManager2007::GetGridColors(grid, colors);
    if (CanDrawStyleImages()) {
        // The whole selection entry is about to be overwritten with the one for selected group
        // rows, so its gradient angle is saved first and put back. If selection had 90 and the
        // group rows 0, the result has the group rows' colours at 90.
        const int angle = colors.selection.nGradientAngle;
        colors.selection = colors.selectedGroupRows;
        colors.selection.nGradientAngle = angle;
    }
    return result;
}

// Shared by the two grid fill methods below, which call it only for selected rows. The colour
// passed as otherwise, their base class result, comes back unchanged while the grid has the focus
// or style images are off.
COLORREF CZavuVisualManager2010::GetUnfocusedSelectionText(const CZavuGridCtrl* grid, COLORREF otherwise) const {
    const GridFacts facts = FactsOf(grid);
    if (!CanDrawStyleImages() || facts.hasFocus) {
        return otherwise;
    }
    return facts.isOutsideDialog ? m_textMenuBarBtn.normal : GlobalData().clrBtnText;
}

COLORREF CZavuVisualManager2010::OnFillGridItem(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected,
                                                BOOL activeItem, BOOL sortedColumn) {
    const COLORREF textColor =
        CZavuVisualManager2007::OnFillGridItem(grid, dc, rect, selected, activeItem, sortedColumn);
    // The active item keeps the base text colour even when the grid has lost the focus.
    return selected && !activeItem ? GetUnfocusedSelectionText(grid, textColor) : textColor;
}

COLORREF CZavuVisualManager2010::OnFillReportCtrlRowBackground(CZavuGridCtrl* grid, CDC* dc, CRect rect, BOOL selected,
                                                               BOOL group) {
    const COLORREF textColor = CZavuVisualManager2007::OnFillReportCtrlRowBackground(grid, dc, rect, selected, group);
    // Unlike OnFillGridItem, this method is not told which item is active, so any selected row of
    // an unfocused grid changes its text colour.
    return selected ? GetUnfocusedSelectionText(grid, textColor) : textColor;
}
