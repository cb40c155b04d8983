// Tab windows.

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/PenSelector.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabButton.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TabShapes.h"

namespace {

// A null window answers false, so callers that test this first may go on to use the pointer
// freely. The base look takes over wherever it is false.
bool HasGradients(const CZavuBaseTabWnd* tabWnd) {
    return tabWnd && GlobalData().HasFullColors() && !tabWnd->IsFlatTab() && !tabWnd->m_bPropertySheetTab;
}

// Uses the pointer without a test, so ask it only after HasGradients() has answered true, as both
// callers do.
bool IsSlanted(const CZavuBaseTabWnd* tabWnd) {
    return tabWnd->IsSlantOverlapStyle() || tabWnd->IsSlantStyle();
}

// One factor goes to red, green and blue alike, unlike Scaled(), which takes whole numbers around
// 100.
COLORREF Brightened(COLORREF color, double factor) {
    return CZavuDrawManager::ScaleColorChannels(color, factor, factor, factor);
}

}  // namespace

// Dialog tabs come first: when FillDialogTabs() reports that it has painted, nothing more may go
// over its background.
void CZavuVisualManager2003::OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) {
    if (FillDialogTabs(dc, rect, tabWnd)) {
        return;
    }
    if (!HasGradients(tabWnd)) {
        CZavuVisualManagerXP::OnEraseTabsArea(dc, rect, tabWnd);
    } else if (HasTabsAtTop(tabWnd)) {
        // FillUpwards() takes the bottom colour first. Here the light end is at the bottom, while
        // FillLikeToolBar() has it at the top, so in both cases the light end lies beside the
        // page.
        FillUpwards(dc, rect, m_clrToolBarGradientLight, m_clrToolBarGradientDark);
    } else {
        FillLikeToolBar(dc, rect);
    }
}

void CZavuVisualManager2003::OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) {
    // Label-only and rounded tabs stay with the base even when they overlap, because
    // DrawOverlappingTab() knows a single shape: a slanted left edge and an almost square right
    // one.
    const bool isOwn = tabWnd->IsSlantOverlapStyle() && GlobalData().HasFullColors() && !tabWnd->IsRoundedStyle() &&
                       !tabWnd->IsLabelOnlyStyle();
    isOwn ? DrawOverlappingTab(dc, rect, tab, active, tabWnd)
          : CZavuVisualManagerXP::OnDrawTab(dc, rect, tab, active, tabWnd);
}

// Paints the bounding box of a tab and relies on the caller's polygon clip for the slanted shape.
// CLR_NONE means that the tab has no colour of its own and takes those of toolbars.
void CZavuVisualManager2003::FillOverlappingTab(CDC* dc, const CRect& rect, COLORREF color) const {
    COLORREF lower = m_clrToolBarGradientDark;
    COLORREF upper = m_clrToolBarGradientLight;
    if (color != CLR_NONE) {
        // Without gradients the single remaining colour is the lower one, so it is brightened
        // here. With them the lower half keeps the tab's exact colour and just the upper half is
        // lighter.
        lower = m_bGradientTabs ? color : Brightened(color, 1.1);
        upper = Brightened(color, 1.22);
    }
    // Equal colours turn the three fills below into one flat area.
    if (!m_bGradientTabs) {
        upper = lower;
    }
    // The bands share their edges, so no row is left out. For a box from 0 to 20 the middle is 10:
    // the upper colour fills rows 0 to 8, the blend rows 9 to 11 and the lower colour rows 12 to
    // 19.
    const int middle = rect.CenterPoint().y;
    FillSolid(dc, CRect(rect.left, rect.top, rect.right, middle - 1), upper);
    FillUpwards(dc, CRect(rect.left, middle - 1, rect.right, middle + 2), lower, upper);
    FillSolid(dc, CRect(rect.left, middle + 2, rect.right, rect.bottom), lower);
}

// Fills the shape first, then narrows the clip to spare the neighbour on the left, and then draws
// the outline, the light inner line, the joint with the page and the text. The order matters: each
// step paints over the one before it, and the narrowed clip must not apply to the fill.
void CZavuVisualManager2003::DrawOverlappingTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) {
    constexpr int kLeastShown = 10;
    const CZavuGlobalData& data = GlobalData();
    CRect strip;
    tabWnd->GetTabsRect(strip);
    // The left edge runs as far sideways as the tab is high, which makes it a slope of 45 degrees.
    const int slope = rect.Height();
    const bool isCovered = !active && !tabWnd->IsFirstTab(tab);
    // Skips a tab with too little inside the strip. With a strip ending at 200 and tabs 20 high, a
    // covered tab at 175 needs 175 + 20 + 10 = 205 and is dropped, while an active one needs 185
    // and is drawn.
    if (rect.left + (isCovered ? slope : 0) + kLeastShown > strip.right || rect.right - kLeastShown <= strip.left) {
        return;
    }
    const bool atTop = HasTabsAtTop(tabWnd);
    rect.OffsetRect(0, atTop ? 0 : -1);
    // Copied after the shift and before the rectangle is narrowed for the text, so these four keep
    // describing the whole tab.
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    CPoint outline[] = {{left, bottom}, {left + slope, top}, {right - 2, top}, {right, top + 2}, {right, bottom}};
    for (CPoint& point : outline) {
        // Cuts the shape off at the end of the strip and, for tabs at the bottom, turns it upside
        // down. With a top of 10 and a bottom of 30, a point at 12 goes to 28.
        point.SetPoint(std::min(point.x, strip.right), atTop ? point.y : top + bottom - point.y);
    }
    COLORREF color = tabWnd->GetTabBkColor(tab);
    if (active) {
        // The tab's own colour wins, then the one for active tabs, then the window's. The joint
        // further down is filled with this colour, so an active tab needs a real one.
        color = ColorOr(ColorOr(color, GetActiveTabBackColor(tabWnd)), data.clrWindow);
    }

    const CZavuSavedDC saved(dc);
    // A tab may reach beyond the strip when the tabs are scrolled. The spare pixels leave room for
    // the outline and for the joint, which lies on the row at the bottom edge.
    dc->IntersectClipRect(strip.left - 1, top - 2, strip.right + 1, bottom + 2);
    {
        // The polygon clip ends with this block. The outline runs along the polygon's edge and
        // would lose pixels under it.
        const CZavuSavedDC unclipped(dc);
        ClipToPolygon(dc, outline);
        FillOverlappingTab(dc, CRect(left, atTop ? top : top + 1, right, bottom),
                           tab == tabWnd->GetHighlightedTab() ? GetHotColor() : color);
    }
    // The foot of the slope belongs to the previous tab. With a left edge of 100 and a slope of 20
    // the excluded area ends at 110, so the outline shows from halfway up. The first displayed tab
    // has no visible neighbour there and keeps its whole edge.
    if (isCovered && tab != tabWnd->GetFirstDisplayedTab()) {
        dc->ExcludeClipRect(strip.left, strip.top - (atTop ? 0 : 2), left + slope - kLeastShown, strip.bottom + atTop);
    }
    // On an owner-drawn dialog background the light and dark lines change places.
    const bool isInverted = IsOwnerDrawDialogBackground();
    {
        const CZavuPenSelector pen(*dc, isInverted ? data.clrBarHilite : data.clrBarDkShadow);
        dc->Polyline(outline, std::size(outline));
        if (right > strip.right) {
            dc->MoveTo(strip.right, top);
            dc->LineTo(strip.right, bottom);
        }
    }
    // A light line one pixel inside the outline, along the slope and the top. Tabs at the bottom
    // go without it.
    if (m_bGradientTabs && atTop) {
        DrawPolyline(dc, isInverted ? data.clrBarDkShadow : data.clrBarHilite,
                     {{left + 1, bottom}, {left + slope, top + 1}, {std::min(right - 1, strip.right), top + 1}});
    }
    if (active) {
        // One row in the tab's colour paints over the border towards the page, so that the active
        // tab and its page look like one surface.
        const CRect joint(left + 2, atTop ? bottom : top, std::min(right + 1, strip.right), (atTop ? bottom : top) + 1);
        FillSolid(dc, joint + CSize(atTop ? 0 : -1, 0), color);
    }

    // The text starts after the slope and keeps half as much free on the right: a tab from 0 to
    // 100 that is 20 high leaves 20 to 90.
    rect.DeflateRect(slope, 0, slope / 2, 0);
    rect.right = std::min(rect.right, strip.right - 2);
    dc->SetTextColor(ColorOr(tabWnd->GetTabTextColor(tab), dc->GetTextColor()));
    OnDrawTabContent(dc, rect, tab, active, tabWnd, CLR_NONE);
}

// The brush matters to the base look alone. Here the colours follow from the tab's own colour, its
// state and the style of the window.
void CZavuVisualManager2003::OnFillTab(CDC* dc, CRect rect, CBrush* brush, int tab, BOOL active,
                                       CZavuBaseTabWnd* tabWnd) {
    if (!HasGradients(tabWnd) || tabWnd->IsLabelOnlyStyle()) {
        return CZavuVisualManagerXP::OnFillTab(dc, rect, brush, tab, active, tabWnd);
    }
    const COLORREF window = GlobalData().clrWindow;
    const COLORREF own = tabWnd->GetTabBkColor(tab);
    const bool fillsAll = m_bFillAllTabs || tabWnd->IsSlantStyle() || tabWnd->IsRoundedStyle();
    // Such a tab is left unpainted, and the strip behind it shows through.
    if (own == CLR_NONE && !fillsAll && !active) {
        return;
    }
    if (own == CLR_NONE && !active) {
        // No lighter than the strip, or the active tab, which is as light as a window, would be lost among them.
        return FillUpwards(dc, rect, m_clrBarGradientDark, Scaled(m_clrBarGradientDark, 105));
    }
    // From here on the tab has its own colour or is active, since the plain inactive ones have
    // returned above.
    const COLORREF color = ColorOr(own, Scaled(m_clrBarGradientDark, 105));
    // An active tab without a colour becomes a plain window area if its neighbours are filled too,
    // else it gets the shaded bar colour. One with its own colour is plain just when that colour
    // equals the window's.
    if (active && (own == CLR_NONE ? fillsAll : own == window)) {
        FillSolid(dc, rect, window);
    } else if (!m_bGradientTabs) {
        FillSolid(dc, rect, Scaled(color, 110));
    } else if (HasTabsAtTop(tabWnd)) {
        // The unscaled colour lies at the page's side and the lighter one at the outer edge. The
        // other branch mirrors this for tabs at the bottom.
        FillUpwards(dc, rect, color, Scaled(color, 120));
    } else {
        FillUpwards(dc, rect, Scaled(color, 120), color);
    }
}

BOOL CZavuVisualManager2003::OnFillTabWindowBackground(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) {
    if (!HasGradients(tabWnd)) {
        return CZavuVisualManager::OnFillTabWindowBackground(dc, rect, tabWnd);
    }
    const COLORREF own = tabWnd->GetTabBkColor(tabWnd->GetActiveTab());
    // Matches the active tab, which OnFillTab() paints in the window colour for slanted tabs
    // without a colour.
    if (own == CLR_NONE && IsSlanted(tabWnd)) {
        dc->FillRect(&rect, &GlobalData().brWindow);
        return TRUE;
    }
    constexpr double kDiagonal = 45;
    COLORREF start = ColorOr(own, m_clrBarGradientDark);
    COLORREF finish = Scaled(start, 130);
    // Swapped so that the gradient runs the other way when the tabs are at the bottom.
    if (!HasTabsAtTop(tabWnd)) {
        std::swap(start, finish);
    }
    CZavuDrawManager(*dc).FillGradientAngle(rect, start, finish, kDiagonal);
    return TRUE;
}

void CZavuVisualManager2003::GetTabFrameColors(CZavuBaseTabWnd* tabWnd, COLORREF& darkColor, COLORREF& textColor,
                                               COLORREF& highlightColor, COLORREF& faceColor, COLORREF& darkShadowColor,
                                               COLORREF& lightColor, CBrush*& face, CBrush*& darkShadow) {
    // The base fills in every output first. The early return below then leaves a complete set, and
    // both brushes keep the base's choice in either case.
    CZavuVisualManager::GetTabFrameColors(tabWnd, darkColor, textColor, highlightColor, faceColor, darkShadowColor,
                                          lightColor, face, darkShadow);
    const CZavuGlobalData& data = GlobalData();
    if (tabWnd->IsSlantOverlapStyle() || !data.HasFullColors() || tabWnd->m_bPropertySheetTab ||
        !m_bIsStandardWinXPTheme) {
        return;
    }
    // An active tab with a colour of its own keeps the face that the base chose for it.
    if (tabWnd->GetTabBkColor(tabWnd->GetActiveTab()) == CLR_NONE) {
        faceColor = data.clrWindow;
    }
    darkColor = darkShadowColor = data.clrBarShadow;
    textColor = data.clrBarDkShadow;
    highlightColor = tabWnd->IsSlantStyle() ? data.clrBarShadow : data.clrBarLight;
    lightColor = data.clrBarFace;
}

// ---- the buttons beside the tabs ----

void CZavuVisualManager2003::FillStripUnderButton(CDC* dc, const CRect& rect, CZavuTabButton* tabButton,
                                                  CZavuBaseTabWnd* tabWnd) {
    CRect tabs;
    tabWnd->GetTabsRect(tabs);
    CRect strip;
    // Takes the client area and cuts it at the inner edge of the tabs, so the strip reaches from
    // the window's edge to the page.
    tabWnd->GetClientRect(&strip);
    (HasTabsAtTop(tabWnd) ? strip.bottom : strip.top) = HasTabsAtTop(tabWnd) ? tabs.bottom : tabs.top;
    // The drawing is in the button's coordinates once the button has a window. Otherwise those of
    // the tab window hold.
    if (tabButton && tabButton->m_hWnd) {
        tabWnd->MapWindowPoints(tabButton, &strip);
    }
    // The whole strip is painted under a clip of the button's size. Filling just the button would
    // squeeze the full gradient into it and break the match with the strip around it.
    const CZavuSavedDC saved(dc);
    dc->IntersectClipRect(&rect);
    OnEraseTabsArea(dc, strip | rect, tabWnd);
}

// Plain buttons blend into the strip. Just a highlighted one beside slanted tabs gets a fill of
// its own, which differs when it is pushed.
void CZavuVisualManager2003::OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd) {
    if (!HasGradients(tabWnd)) {
        CZavuVisualManagerXP::OnFillTabButton(dc, rect, tabButton, tabWnd);
    } else if (!IsSlanted(tabWnd) || !tabButton || !tabButton->IsHighlighted()) {
        FillStripUnderButton(dc, rect, tabButton, tabWnd);
    } else if (tabButton->IsPushed()) {
        FillUpwards(dc, rect, m_clrHighlightDnGradientDark, m_clrHighlightDnGradientLight);
    } else {
        FillUpwards(dc, rect, m_clrHighlightGradientDark, m_clrHighlightGradientLight);
    }
}

void CZavuVisualManager2003::OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT,
                                                   CZavuBaseTabWnd*) {
    if (IsLit(tabButton)) {
        Outline(dc, rect, m_clrHighlightBorder);
    }
}
