// The shape and outline of one tab in each style.

#include <algorithm>
#include <initializer_list>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/PenSelector.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"
#include "uilib/themes/looks/TabShapes.h"

namespace {

void DrawPath(CDC* dc, COLORREF color, std::initializer_list<CPoint> points) {
    const CZavuPenSelector pen(*dc, color);
    dc->Polyline(points.begin(), static_cast<int>(points.size()));
}

/// Draws the face of one tab. Each operation answers the room for its content.
class TabFace {
public:
    TabFace(CZavuVisualManager& look, CDC* dc, const CRect& rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd)
        : m_look(look),
          m_pDC(dc),
          m_rect(rect),
          m_nTab(tab),
          m_bActive(active),
          m_pTabWnd(tabWnd),
          m_bAtTop(tabWnd->GetLocation() == CZavuBaseTabWnd::LocationTop),
          m_clrTab(tabWnd->GetTabBkColor(tab)) {
        // Filled in the body because GetTabsRect hands its result back through the argument. The
        // drawing methods use it to cut off tabs that run past the strip.
        tabWnd->GetTabsRect(m_rectStrip);
    }

    CRect DrawFlat() const;
    CRect DrawRounded() const;
    /// `twoTone`: light and dark edges instead of one colour.
    CRect DrawPlain(bool fillAlways, bool twoTone) const;
    CRect DrawSlanted(bool twoTone) const;
    /// So little of it is in the strip that nothing is drawn.
    bool IsOutOfView() const;

private:
    struct Edges {
        COLORREF light, shadow, dark;
    };
    Edges GetEdges() const;
    void Fill(const CRect& rect) const;
    // True for an inactive tab with another one before it, whose end may cover this tab's left
    // slope.
    bool LiesUnderNeighbour() const { return !m_bActive && !m_pTabWnd->IsFirstTab(m_nTab); }
    /// Two pixels that open the active tab into its window.
    CRect GetJoiningBand() const;

    // This reference and the pointers below are borrowed, so a face may live no longer than the
    // paint call that made it.
    CZavuVisualManager& m_look;
    CDC* m_pDC;
    CRect m_rect;
    int m_nTab;
    BOOL m_bActive;
    CZavuBaseTabWnd* m_pTabWnd;
    bool m_bAtTop;
    // CLR_NONE means that the tab has no colour of its own; the methods then pick a system colour
    // that fits their style.
    COLORREF m_clrTab;
    CRect m_rectStrip;
};

// Goes through the look's virtual-style hook OnFillTab, which gets the brush as a proposal and may
// paint with another one or not at all.
void TabFace::Fill(const CRect& rect) const {
    CBrush brush(m_clrTab == CLR_NONE ? GlobalData().clrBtnFace : m_clrTab);
    m_look.OnFillTab(m_pDC, rect, &brush, m_nTab, m_bActive, m_pTabWnd);
}

// An inactive tab with its own colour gets edges derived from it, given full colours. The active
// tab does not, so its outline keeps the common colours and matches the surrounding frame.
TabFace::Edges TabFace::GetEdges() const {
    const CZavuGlobalData& data = GlobalData();
    if (!m_bActive && m_clrTab != CLR_NONE && data.HasFullColors()) {
        return {CZavuDrawManager::ScaleColor(m_clrTab, 120), m_clrTab, CZavuDrawManager::ScaleColor(m_clrTab, 95)};
    }
    if (m_look.IsOwnerDrawDialogBackground()) {
        // On an owner-drawn dialog ground the roles are reversed: the dark shadow becomes the
        // light edge and the highlight the dark one.
        return {data.clrBarDkShadow, data.clrBarLight, data.clrBarHilite};
    }
    return {data.clrBarHilite, data.clrBarShadow, data.clrBarDkShadow};
}

CRect TabFace::GetJoiningBand() const {
    // The band lies outside the tab, on the side of the window. For a tab at the top with its
    // bottom at 20 it covers rows 20 and 21.
    const int top = m_bAtTop ? m_rect.bottom : m_rect.top - 2;
    return {m_rect.left, top, m_rect.right, top + 2};
}

bool TabFace::IsOutOfView() const {
    constexpr int kLeastShown = 10;
    // A slope hidden by the neighbour does not count as visible. A tab from 100 to 160 and 20 high
    // then needs the strip to reach at least 130; without the overlap, 110 is enough.
    const int covered = m_pTabWnd->IsSlantOverlapStyle() && LiesUnderNeighbour() ? m_rect.Height() : 0;
    return m_rectStrip.right < m_rect.left + covered + kLeastShown || m_rectStrip.left >= m_rect.right - kLeastShown;
}

// Draws a trapezoid with the wide side towards the window. The outline uses the pen already in the
// device context, and so does the fill with the brush unless an inactive tab has its own colour,
// so the caller must have selected both.
CRect TabFace::DrawFlat() const {
    CRect rect = m_rect;
    rect.DeflateRect(0, m_bAtTop ? 1 : 0, 0, m_bAtTop ? 0 : 1);
    const int slope = m_pTabWnd->GetTabsHeight() / 2;
    const int wide = m_bAtTop ? rect.bottom : rect.top;
    const int narrow = m_bAtTop ? rect.top : rect.bottom;
    const POINT points[] = {
        {rect.left, wide}, {rect.left + slope, narrow}, {rect.right - slope, narrow}, {rect.right, wide}};

    CBrush own;
    CBrush* former = nullptr;
    // If the brush cannot be created, the one in the device context serves instead. `own` is
    // declared outside this block because it must outlive the Polygon call.
    if (!m_bActive && m_clrTab != CLR_NONE && own.CreateSolidBrush(m_clrTab)) {
        former = m_pDC->SelectObject(&own);
    }
    m_pDC->Polygon(points, std::size(points));
    if (former) {
        m_pDC->SelectObject(former);
    }
    // The label keeps off the slopes at half their height.
    rect.DeflateRect(slope / 2 + GlobalData().Scale(3), 0);
    return rect;
}

CRect TabFace::DrawRounded() const {
    const RoundedTabOutline outline(m_rect, m_bAtTop);
    {
        const CZavuSavedDC saved(m_pDC);
        ClipToPolygon(m_pDC, outline.points);
        Fill(m_rect);
    }
    const CZavuPenSelector pen(*m_pDC, GlobalData().clrBarShadow);
    outline.Draw(m_pDC);
    return outline.content;
}

CRect TabFace::DrawPlain(bool fillAlways, bool twoTone) const {
    const auto [left, top, right, bottom] = static_cast<RECT>(m_rect);
    if (m_clrTab != CLR_NONE || fillAlways) {
        // The flag counts as 0 or 1 here: the outer row is left out of the fill, at the top for
        // tabs above the window and at the bottom for tabs below it.
        Fill(CRect(left + 1, top + m_bAtTop, std::min(right - 1, m_rectStrip.right), bottom - !m_bAtTop));
    }
    const CZavuSavedDC saved(m_pDC);
    if (m_rectStrip.right < right) {
        // A tab that runs past the strip is cut there. The two extra rows above and below keep the
        // joining band inside the clip region.
        m_pDC->IntersectClipRect(left, top - 2, m_rectStrip.right, bottom + 2);
    }
    const Edges edges = GetEdges();
    // Without two tones both sides take the middle colour, and the separate inner shadow lines
    // below are skipped.
    const COLORREF light = twoTone ? edges.light : edges.shadow;
    const COLORREF dark = twoTone ? edges.dark : edges.shadow;
    if (m_bAtTop) {
        // The right edge of an inactive tab ends one pixel earlier, so it does not cut into the
        // line between strip and window.
        const int foot = m_bActive ? bottom : bottom - 1;
        DrawPath(m_pDC, dark, {{right, foot}, {right, top + 2}, {right - 2, top}});
        DrawPath(m_pDC, light, {{right - 2, top}, {left + 2, top}, {left, top + 2}, {left, bottom}});
        if (twoTone) {
            DrawPath(m_pDC, edges.shadow, {{right - 1, foot}, {right - 1, top + 1}});
        }
    } else {
        DrawPath(m_pDC, light, {{left, top}, {left, bottom - 2}});
        DrawPath(m_pDC, dark,
                 {{left, bottom - 2}, {left + 2, bottom}, {right - 2, bottom}, {right, bottom - 2}, {right, top - 1}});
        if (twoTone) {
            DrawPath(m_pDC, edges.shadow,
                     {{left + 3, bottom - 1}, {right - 2, bottom - 1}, {right - 1, bottom - 2}, {right - 1, top - 1}});
        }
    }
    if (m_bActive) {
        // Painted after the edges, so that it covers the window's border line under the active tab
        // and the two look like one surface.
        FillSolid(m_pDC, GetJoiningBand(), m_clrTab == CLR_NONE ? GlobalData().clrBarFace : m_clrTab);
        if (!GlobalData().IsHighContrast()) {
            // There, every active tab gets it together with its label.
            DrawActiveTabMark(m_pDC, CRect(left + 2, top, right - 1, bottom), m_clrTab, m_bAtTop);
        }
    }
    return m_rect;
}

CRect TabFace::DrawSlanted(bool twoTone) const {
    const bool isOverlapping = m_pTabWnd->IsSlantOverlapStyle();
    const bool isCut = m_rect.right > m_rectStrip.right;
    const std::array<CPoint, 8> p = SlantedTabOutline(m_rect, m_bAtTop, m_rectStrip.right);
    {
        // The clip to the outline holds for the fill alone. The second saved state below starts
        // from the caller's clip region again, so the lines are not cut by the polygon.
        const CZavuSavedDC saved(m_pDC);
        ClipToPolygon(m_pDC, p);
        Fill(m_rect);
    }

    const CZavuSavedDC saved(m_pDC);
    // Keeps the lines of this tab off the tab before it. The first displayed tab is exempt because
    // nothing visible lies before it.
    if (LiesUnderNeighbour() && m_nTab != m_pTabWnd->GetFirstDisplayedTab()) {
        // The excluded area ends ten pixels short of the slope's full width. For a tab at 100 with
        // a height of 24 it reaches to 114.
        CRect covered(m_rectStrip.left, m_rectStrip.top, m_rect.left + m_rect.Height() - 10, m_rectStrip.bottom);
        const int reach = isOverlapping ? 1 : 2;
        covered.InflateRect(0, m_bAtTop ? 0 : reach, 0, m_bAtTop ? reach : 0);
        m_pDC->ExcludeClipRect(covered);
    }
    // Uses the pen in the device context, so the main outline has the colour the caller selected.
    // The paths further down add the inner edges.
    m_pDC->Polyline(p.data(), static_cast<int>(p.size()));
    // A tab cut by the strip loses its right slope and is closed with an upright line. An uncut
    // one instead blocks everything to its right, so the inner edges cannot spill over.
    if (isCut) {
        m_pDC->MoveTo(m_rectStrip.right, m_rect.top);
        m_pDC->LineTo(m_rectStrip.right, m_rect.bottom);
    } else {
        m_pDC->ExcludeClipRect(m_rect.right, m_rectStrip.top, m_rectStrip.right, m_rectStrip.bottom);
    }

    const Edges edges = GetEdges();
    if (m_bAtTop) {
        const bool hasShadow = !m_bActive && !isCut && twoTone;
        DrawPath(m_pDC, edges.light, {{p[2].x + 1, p[2].y}, {p[3].x + 1, p[3].y}, {p[3].x + 3, p[3].y}});
        DrawPath(m_pDC, edges.light, {{p[4].x - 1, p[4].y + 1}, {p[5].x + 1, p[5].y + 1}});
        if (hasShadow) {
            DrawPath(m_pDC, edges.shadow, {{p[6].x - 2, p[6].y - 1}, {p[6].x - 1, p[6].y - 1}});
        }
        DrawPath(m_pDC, hasShadow ? edges.shadow : edges.light, {{p[6].x - 1, p[6].y}, {p[7].x - 1, p[7].y}});
    } else if (!isCut) {
        DrawPath(m_pDC, edges.light, {{p[6].x - 1, p[6].y}, {p[7].x - 1, p[7].y - (m_bActive ? 1 : 0)}});
    }
    if (m_bActive) {
        CRect band = GetJoiningBand();
        // The band stays clear of the outline at the left. In the overlap style it reaches one
        // pixel further right, which is what the -1 does.
        band.DeflateRect(isOverlapping ? 2 : 3, 0, isOverlapping ? -1 : 0, 0);
        FillSolid(m_pDC, band, m_clrTab == CLR_NONE ? GlobalData().clrWindow : m_clrTab);
    }

    // The slope of an active tab reaches over the end of the one before it.
    const int margin = GlobalData().Scale(CZavuBaseTabWnd::kImageMargin);
    const bool isTight = m_bActive && !isOverlapping;
    CRect content = m_rect;
    // For a height of 20 the content starts 15 pixels in for an active tab without overlap and 20
    // otherwise, and ends 10 before the right edge.
    content.DeflateRect(isTight ? m_rect.Height() * 3 / 4 : m_rect.Height(), 0, m_rect.Height() / 2, 0);
    // Moves both ends, so room for an image is gained at the left without making the content
    // narrower.
    content.OffsetRect(isTight && m_pTabWnd->HasImage(m_nTab) ? margin : 0, 0);
    content.right = std::min<int>(content.right, m_rectStrip.right - 2);
    return content;
}

}  // namespace

// Picks one face by style, then draws the content in the room that face answers. Flat is tested
// first, then rounded; a label-only tab gets no face and keeps its full rectangle. A tab that is
// hardly in view returns before the text colour is touched.
void CZavuVisualManager::OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) {
    const TabFace face(*this, dc, rect, tab, active, tabWnd);
    if (tabWnd->IsFlatTab()) {
        rect = face.DrawFlat();
    } else if (tabWnd->IsRoundedStyle()) {
        rect = face.DrawRounded();
    } else if (!tabWnd->IsLabelOnlyStyle()) {
        if (face.IsOutOfView()) {
            return;
        }
        const bool isSlanted = tabWnd->IsSlantOverlapStyle() || tabWnd->IsSlantStyle();
        rect = isSlanted ? face.DrawSlanted(m_b3DTabOutline) : face.DrawPlain(m_bFillAllTabs, m_b3DTabOutline);
    }
    const COLORREF former = dc->GetTextColor();
    // The tab's own colour travels in the device context, while CLR_NONE is passed as the
    // argument. OnDrawTabContent then asks GetTabTextColor and otherwise keeps this colour.
    if (const COLORREF own = tabWnd->GetTabTextColor(tab); own != CLR_NONE) {
        dc->SetTextColor(own);
    }
    OnDrawTabContent(dc, rect, tab, active, tabWnd, CLR_NONE);
    dc->SetTextColor(former);
}
