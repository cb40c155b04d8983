// Painting the tab control, and finding the tab under a point.

#include <algorithm>

#include "platform/app/drawing/PaintDc.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/TabWnd.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

namespace {

void DrawLine(CDC* dc, CPen& pen, CPoint from, CPoint to) {
    CPen* const former = dc->SelectObject(&pen);
    dc->MoveTo(from);
    dc->LineTo(to);
    dc->SelectObject(former);
}

}  // namespace

/// The look's colours, for one painting.
struct CZavuTabWnd::Palette {
    explicit Palette(CZavuTabWnd* tabs) {
        Look()->GetTabFrameColors(tabs, dark, black, highlight, face, darkShadow, light, faceBrush, darkShadowBrush);
        darkPen.CreatePen(PS_SOLID, 1, dark);
        blackPen.CreatePen(PS_SOLID, 1, black);
        highlightPen.CreatePen(PS_SOLID, 1, highlight);
    }

    COLORREF dark = 0, black = 0, highlight = 0, face = 0, darkShadow = 0, light = 0;
    CBrush* faceBrush = nullptr;
    CBrush* darkShadowBrush = nullptr;
    CPen darkPen, blackPen, highlightPen;
};

// Nothing of one painting reaches the screen before its end, and the window around a large page is mostly a thin
// frame. So there is no buffer, whose size would be the page's.
void CZavuTabWnd::OnPaint() {
    CPaintDC dc(this);
    dc.GetClipBox(&m_rectClip);
    Draw(&dc);
    m_rectClip.SetRectEmpty();
}

LRESULT CZavuTabWnd::OnPrintClient(WPARAM dc, LPARAM parts) {
    if ((parts & PRF_CLIENT) != 0 && !GetFramedRect().IsRectEmpty()) {
        Draw(CDC::FromHandle(reinterpret_cast<HDC>(dc)));
    }
    return 0;
}

BOOL CZavuTabWnd::OnEraseBkgnd(CDC* dc) {
    if (!m_bKeepBackground && GetVisibleTabCount() == static_cast<int>(HasNewTab())) {
        CRect client;
        GetClientRect(&client);
        dc->FillRect(&client, &GlobalData().brBtnFace);
    }
    return TRUE;
}

CRect CZavuTabWnd::GetFramedRect() const {
    CRect rect;
    GetClientRect(&rect);
    if (m_nResizeMode == ResizeRightEdge) {
        rect.right -= m_rectResizeBar.Width();
    } else if (m_nResizeMode == ResizeBottomEdge) {
        rect.bottom -= m_rectResizeBar.Height();
    }
    return rect;
}

CRect CZavuTabWnd::GetStripBand() {
    CRect band = GetFramedRect();
    if (IsAtTop()) {
        band.bottom = m_rectTabArea.bottom + GetMarkerAreaHeight();
    } else {
        band.top = m_rectTabArea.top - GetMarkerAreaHeight();
    }
    return band;
}

void CZavuTabWnd::Draw(CDC* dc) {
    Palette palette(this);
    const CZavuSavedDC saved(dc);
    const CRect rect = GetFramedRect();
    dc->SelectObject(palette.faceBrush);
    dc->SelectObject(&palette.darkPen);
    if (!m_rectWndArea.IsRectEmpty()) {
        dc->ExcludeClipRect(m_rectWndArea);
    }

    const bool isFilled = Look()->OnFillTabWindowBackground(dc, rect, this);
    if (!isFilled) {
        dc->FillRect(rect, palette.faceBrush);
    }
    Look()->OnEraseTabsArea(dc, GetStripBand(), this);
    if (IsLabelOnlyStyle()) {
        CRect marker;
        if (GetTabRect(m_nActiveTab, marker) && !marker.IsRectEmpty()) {
            marker.OffsetRect(m_nMarkerOffset, 0);
        }
        Look()->OnDrawTabResizeBar(dc, this, GetStripBand(), GetMarkerAreaHeight(), marker);
    } else {
        DrawFrame(dc, rect, isFilled, palette);
    }
    DrawTabs(dc, palette);
    DrawFlatMarks(dc, palette);
    if (!m_rectResizeBar.IsRectEmpty()) {
        Look()->OnDrawTabsBorderLine(dc, this, m_nResizeMode == ResizeRightEdge, m_rectResizeBar, palette.faceBrush,
                                     &palette.darkPen);
    }
}

// ---- the frame around the window area ----

CRect CZavuTabWnd::EndAtStrip(CRect rect, int reach) const {
    if (IsAtTop()) {
        rect.top = m_rectTabArea.bottom - reach;
    } else {
        rect.bottom = m_rectTabArea.top + reach;
    }
    return rect;
}

void CZavuTabWnd::DrawFrame(CDC* dc, const CRect& rect, bool isFilled, Palette& palette) {
    const CRect frame = IsFlatTab() ? rect : EndAtStrip(rect, 0);
    if (GetTabBorderSize() == 0) {
        dc->FrameRect(EndAtStrip(rect, 1), IsFlatTab() ? palette.darkShadowBrush : palette.faceBrush);
    } else if (m_bDrawFrame) {
        CRect inside = frame;
        inside.DeflateRect(1, 1);
        if (m_bFrameEdges && !isFilled && !inside.IsRectEmpty()) {
            FillBorder(dc, inside, palette);
        }
        Look()->OnDrawTabsAreaBorder(dc, this, IsFlatTab() ? EndAtStrip(rect, 1) : frame,
                                     m_bFrameEdges ? palette.dark : palette.face,
                                     IsAtTop() ? &palette.highlightPen : &palette.blackPen);
    } else if (m_bFrameEdges) {
        DrawRaisedFrame(dc, frame, isFilled, palette);
    }

    if (m_bMDIFrameLine && IsAtTop() && (!m_bMDITabsMode || Look()->IsTabActiveBorderDrawn())) {
        const POINT line[] = {{rect.left, m_rectTabArea.bottom},
                              {rect.left, rect.top},
                              {rect.right - 1, rect.top},
                              {rect.right - 1, m_rectTabArea.bottom}};
        CPen* const former = dc->SelectObject(&palette.darkPen);
        dc->Polyline(line, std::size(line));
        dc->SelectObject(former);
    }
}

void CZavuTabWnd::FillBorder(CDC* dc, const CRect& rect, Palette& palette) {
    // The window area is clipped out, so what is filled is the ring around it.
    const CRect ring = EndAtStrip(rect, 0) & rect;
    dc->FillRect(ring, palette.faceBrush);
    if (IsFlatTab()) {
        const int y = IsAtTop() ? m_rectTabArea.bottom : m_rectTabArea.top;
        const int border = GetTabBorderSize();
        DrawLine(dc, palette.blackPen, CPoint(rect.left + border, y), CPoint(rect.right - border, y));
    }
}

void CZavuTabWnd::DrawRaisedFrame(CDC* dc, CRect rect, bool isFilled, Palette& palette) {
    dc->Draw3dRect(rect, palette.highlight, palette.darkShadow);
    rect.DeflateRect(1, 1);
    dc->Draw3dRect(rect, palette.light, palette.dark);
    rect.DeflateRect(1, 1);
    if (isFilled || rect.IsRectEmpty()) {
        return;
    }
    FillBorder(dc, rect, palette);
    // A border that is wider than usual has an inner edge, too.
    const int depth = GetTabBorderSize() - 2;
    rect.DeflateRect(depth, depth);
    if (GetTabBorderSize() > GlobalData().Scale(2) && !rect.IsRectEmpty()) {
        dc->Draw3dRect(rect, palette.darkShadow, palette.highlight);
    }
}

// ---- the tabs ----

void CZavuTabWnd::DrawTabs(CDC* dc, Palette& palette) {
    constexpr int kSmallestArea = 5;
    if (m_rectTabArea.Width() <= kSmallestArea || m_rectTabArea.Height() <= kSmallestArea) {
        return;
    }
    CRect clip = m_rectTabArea;
    clip.InflateRect(1, GetTabBorderSize());
    const CZavuSavedDC saved(dc);
    dc->IntersectClipRect(clip);
    dc->SelectObject(GetTabFont());
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(GlobalData().clrBtnText);
    if (IsFlatTab()) {
        dc->SelectObject(&palette.blackPen);
    }

    // From the last to the first, so that each covers the beginning of the next.
    for (int position = GetTabCount() - 1; position >= 0; --position) {
        m_nTabBeingDrawn = GetTabAtPosition(position);
        CZavuTabInfo* const tab = InfoOf(m_nTabBeingDrawn);
        if (m_nTabBeingDrawn == m_nActiveTab || tab->m_rect.right <= clip.left || tab->m_rect.left >= clip.right) {
            continue;
        }
        // Looks may change the clipping.
        const CZavuSavedDC beforeTab(dc);
        if (IsFlatTab()) {
            DrawFlatTab(dc, tab, FALSE);
        } else {
            Draw3DTab(dc, tab, FALSE);
        }
    }

    m_nTabBeingDrawn = m_nActiveTab;
    if (CZavuTabInfo* const tab = InfoOf(m_nActiveTab); tab && IsFlatTab()) {
        DrawActiveFlatTab(dc, tab);
    } else if (tab) {
        dc->SetTextColor(GlobalData().clrWindowText);
        if (UsesBoldFont() && (!IsMDITab() || m_bActiveInMDIGroup)) {
            dc->SelectObject(&GlobalData().fontBold);
        }
        Draw3DTab(dc, tab, TRUE);
    }
    m_nTabBeingDrawn = -1;
}

void CZavuTabWnd::DrawActiveFlatTab(CDC* dc, CZavuTabInfo* tab) {
    dc->SelectObject(GetActiveTabBrush());
    if (!GetCustomFont()) {
        dc->SelectObject(&m_fontFlatBold);
    }
    dc->SetTextColor(GetActiveTabTextColor());
    DrawFlatTab(dc, tab, TRUE);

    // The tab opens into its window.
    const CRect& rect = tab->m_rect;
    if (rect.right > m_rectTabArea.left + 1) {
        CPen pen(PS_SOLID, 1, GetActiveTabColor());
        const int y = IsAtTop() ? rect.bottom : rect.top;
        DrawLine(dc, pen, CPoint(std::max(rect.left, m_rectTabArea.left) + 1, y), CPoint(rect.right, y));
    }
}

void CZavuTabWnd::Draw3DTab(CDC* dc, CZavuTabInfo* tab, BOOL active) {
    const bool isScrolledOff = ScrollsByTab() && tab->m_rect.left < m_rectTabArea.left;
    // Outlines and the band that joins the active tab to its window lie just outside the rectangle.
    CRect reach = tab->m_rect;
    reach.InflateRect(2, 2);
    if (!isScrolledOff && (m_rectClip.IsRectEmpty() || !(reach & m_rectClip).IsRectEmpty())) {
        CZavuTabWnd::DrawFlatTab(dc, tab, active);
    }
}

void CZavuTabWnd::DrawFlatTab(CDC* dc, CZavuTabInfo* tab, BOOL active) {
    if (tab->m_bVisible && !tab->m_rect.IsRectEmpty()) {
        Look()->OnDrawTab(dc, tab->m_rect, m_nTabBeingDrawn, active, this);
    }
}

void CZavuTabWnd::DrawFlatMarks(CDC* dc, Palette& palette) {
    if (CRect splitter = m_rectSplitter; !splitter.IsRectEmpty()) {
        dc->FillRect(splitter, palette.faceBrush);
        dc->Draw3dRect(splitter, palette.darkShadow, palette.dark);
        splitter.DeflateRect(1, 1);
        dc->Draw3dRect(splitter, palette.highlight, palette.dark);
    }
    if (IsFlatTab() && m_nScrollOffset > 0) {
        const CRect& area = m_rectTabArea;
        DrawLine(dc, palette.darkPen, CPoint(area.left - 1, IsAtTop() ? area.bottom : area.top + 1),
                 CPoint(area.left - 1, IsAtTop() ? area.top + 2 : area.bottom - 2));
    }
}

void CZavuTabWnd::OnTimer(UINT_PTR timer) {
    if (timer != kMarkerTimer) {
        CZavuBaseTabWnd::OnTimer(timer);
        return;
    }
    m_nMarkerOffset += m_nMarkerStep;
    if (m_nMarkerStep > 0 ? m_nMarkerOffset >= 0 : m_nMarkerOffset <= 0) {
        StopMarkerSlide();
    } else if (std::abs(m_nMarkerStep) > 1) {
        m_nMarkerStep += m_nMarkerStep > 0 ? -1 : 1;
    }
    RedrawNow(GetStripBand());
}

// ---- what is where ----

void CZavuTabWnd::UpdateHotTracking() {
    if (!IsFlatTab() && Look()->IsHighlightHotTabThemed()) {
        m_bHotTabHighlight = true;
    } else if (IsSlantOverlapStyle()) {
        m_bHotTabHighlight = Look()->IsHighlightHotTab();
    }
}

int CZavuTabWnd::GetTabFromPoint(CPoint point) const {
    if (!m_rectTabArea.PtInRect(point)) {
        return -1;
    }
    const CZavuTabInfo* const active = ScrollsByTab() ? InfoOf(m_nActiveTab) : nullptr;
    if (active && active->m_rect.PtInRect(point)) {
        // The active tab lies on top, but its slanted corner shows the tab before it.
        const CSize distance = point - active->m_rect.TopLeft();
        const int height = active->m_rect.Height();
        const bool isInCorner = !IsFirstTab(m_nActiveTab) && distance.cx < height &&
                                distance.cx * distance.cx + distance.cy * distance.cy < height * height / 2;
        for (int tab = m_nActiveTab - 1; isInCorner && tab >= 0; --tab) {
            if (InfoOf(tab)->m_bVisible) {
                return tab;
            }
        }
        return m_nActiveTab;
    }
    for (int position = 0; InfoOf(position); ++position) {
        const CZavuTabInfo& tab = *InfoOf(GetTabAtPosition(position));
        if (tab.m_bVisible && tab.m_rect.PtInRect(point)) {
            return GetTabAtPosition(position);
        }
    }
    return -1;
}

CWnd* CZavuTabWnd::FindTargetWnd(const CPoint& point) {
    return point.y < m_nTabsHeight || CZavuBaseTabWnd::GetTabFromPoint(point) >= 0 ? nullptr : GetParent();
}
