// The ribbon.

#include <algorithm>

#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/bar/RibbonContextCaption.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonProgressBar.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/ribbon/panels/RibbonTab.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/RibbonFacts.h"
#include "uilib/themes/looks/TabShapes.h"

// Draws ribbon tabs, panel and context captions, element frames, progress bars and separators, and
// chooses slider colours. Context colours come from a lookup that can yield CLR_NONE, which leads
// to the usual colours or to no fill at all. A text colour of CLR_NONE is likewise returned where
// this look sets none of its own. Where full colours or a theme are missing, the methods that
// depend on them pass the call to the XP look.
COLORREF CZavuVisualManager2003::OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active) {
    const CZavuGlobalData& data = GlobalData();
    if (!data.HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawRibbonTab(dc, tab, active);
    }
    constexpr int kLighter = 120;
    const RibbonTabFacts is = FactsOf(*tab, active);
    CRect rect = tab->rect;
    rect.top += data.Scale(3);
    if (is.compression > 0) {
        // The more the tabs are squeezed, the darker the dividing line: a compression of 40 gives
        // 80 percent of the shadow colour. From 180 upwards the lower limit of 10 percent applies,
        // which also keeps the percentage from going negative.
        const COLORREF shade = Scaled(data.clrBarShadow, std::max(10, 100 - is.compression / 2));
        FillUpwards(dc, {rect.right - 1, rect.top, rect.right, rect.bottom}, shade, Scaled(shade, kLighter));
    }
    // This exit comes after the dividing line, so idle tabs still get their separator but no
    // background or outline.
    if (!is.isActive && !is.isHot) {
        return data.clrBarText;
    }
    rect.right -= data.Scale(2);
    // Focus takes priority over the context colour. Without either, the value is CLR_NONE and the
    // choices below fall back to the bar or highlight colours.
    const COLORREF own = tab->IsFocused() ? m_clrHighlightGradientDark : GetRibbonContextColor(is.color);
    COLORREF start = data.clrBarFace;
    COLORREF finish = ColorOr(own, Scaled(start, kLighter));
    if (is.isActive && is.isHot) {
        finish = m_clrHighlightGradientLight;
    } else if (!is.isActive) {
        // Idle tabs have already left, so a tab that is not active here must be hot. It starts
        // from its own colour and fades to a version lightened to 120 percent, or uses the
        // highlight pair if it has none.
        start = ColorOr(own, m_clrHighlightGradientDark);
        finish = own == CLR_NONE ? m_clrHighlightGradientLight : Scaled(own, kLighter);
    }
    auto outline = RibbonTabOutline(rect);
    {
        // The clip to the tab's shape ends with this block, so the outline drawn afterwards is not
        // cut off by the region's edge.
        const CZavuSavedDC saved(dc);
        ClipToPolygon(dc, outline);
        FillUpwards(dc, rect, start, finish);
    }
    DrawPolyline(dc, data.clrBarShadow, outline);
    if (is.isActive && is.isHot && !tab->IsFocused()) {
        const CPoint center = rect.CenterPoint();
        for (CPoint& point : outline) {
            // Each point moves one pixel towards the centre, giving a second outline just inside
            // the first. With the centre at (50, 10), the point (0, 20) becomes (1, 19).
            point += CSize(point.x < center.x ? 1 : -1, point.y < center.y ? 1 : -1);
        }
        DrawPolyline(dc, m_clrHighlightGradientDark, outline);
    }
    return data.clrBarText;
}

COLORREF CZavuVisualManager2003::OnFillRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnFillRibbonPanelCaption(dc, panel, rect);
    }
    FillSolid(dc, rect, panel->IsHighlighted() ? Scaled(m_clrBarGradientDark, 108) : m_clrBarGradientDark);
    return GlobalData().clrBarText;
}

COLORREF CZavuVisualManager2003::GetRibbonButtonsGroupTextColor(CDC* dc, CZavuRibbonButtonsGroup* group, CRect rect) {
    // Besides returning a colour, this method draws the group's outline. The empty test must stay
    // ahead of front(), which is undefined on an empty container. The first button alone decides
    // for the whole group.
    if (!group->IsQuickAccessToolbar() && !group->arButtons.empty() && group->arButtons.front()->bGroupLook) {
        OutlineRounded(dc, Deflated(rect, 1, 1), m_clrToolBarGradientDark, 2);
    }
    return CLR_NONE;
}

COLORREF CZavuVisualManager2003::OnDrawRibbonContextCaption(CDC* dc, CZavuRibbonContextCaption* contextCaption) {
    const COLORREF color = GetRibbonContextColor(contextCaption->GetColorIndex());
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawRibbonContextCaption(dc, contextCaption);
    }
    // A caption without a context colour is left unfilled, but its text still gets the bar's text
    // colour.
    if (color != CLR_NONE) {
        FillUpwards(dc, contextCaption->rect, color, GlobalData().clrBarFace);
    }
    return GlobalData().clrBarText;
}

COLORREF CZavuVisualManager2003::OnDrawRibbonElementFrame(CDC* dc, CZavuRibbonStatusBar* statusBar,
                                                          CZavuBaseRibbonElement* element) {
    if (!GlobalData().HasFullColors() || !m_hThemeStatusBar) {
        return CZavuVisualManagerXP::OnDrawRibbonElementFrame(dc, statusBar, element);
    }
    if (element->IsHighlighted()) {
        // The highlight stays one pixel inside the element, and its brush depends on whether the
        // element is pressed.
        DrawHighlight(dc, Deflated(element->rect, 1, 1), HighlightBrush(element->IsPressed()));
    }
    return CLR_NONE;
}

void CZavuVisualManager2003::GetRibbonSliderColors(const ZAVU_RIBBON_SLIDER* slider, BOOL highlighted, BOOL pressed,
                                                   BOOL disabled, COLORREF& lineColor, COLORREF& fillColor) {
    const CZavuGlobalData& data = GlobalData();
    if (!data.HasFullColors()) {
        return CZavuVisualManagerXP::GetRibbonSliderColors(slider, highlighted, pressed, disabled, lineColor,
                                                           fillColor);
    }
    lineColor = pressed || highlighted ? data.clrBarDkShadow : data.clrBtnDkShadow;
    // Pressed wins over highlighted when both are set. The disabled flag is used only by the base
    // class.
    fillColor = pressed ? m_clrHighlightDnGradientLight : highlighted ? m_clrHighlightDnGradientDark : data.clrBarFace;
}

void CZavuVisualManager2003::OnDrawRibbonProgressBar(CDC* dc, CZavuRibbonProgressBar* progressBar, CRect bar,
                                                     CRect chunk, BOOL infinite) {
    // The null test short-circuits the condition, so the bar's position and range are read only
    // when there is a bar. The base class draws when the bar is null or the themed drawing reports
    // failure.
    if (!progressBar || !DrawProgressBarPartsThemed(dc, bar, chunk, infinite, progressBar->IsDrawnVertical(),
                                                    progressBar->nPos, progressBar->nMin, progressBar->nMax)) {
        CZavuVisualManagerXP::OnDrawRibbonProgressBar(dc, progressBar, bar, chunk, infinite);
    }
}

void CZavuVisualManager2003::OnDrawRibbonSeparatorEx(CDC* dc, CZavuRibbonSeparator*, CRect rect) {
    // Two lines side by side give an engraved look. For edges at 10 and 14 the first lies at 12
    // and the light one at 13, shifted down by one pixel as well.
    const int x = (rect.left + rect.right) / 2;
    DrawLine(dc, {x, rect.top}, {x, rect.bottom - 1}, ColorOf(m_penSeparator));
    DrawLine(dc, {x + 1, rect.top + 1}, {x + 1, rect.bottom}, ColorOf(m_penSeparatorLight));
}
