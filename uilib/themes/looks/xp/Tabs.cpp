// Tab windows.

#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabButton.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TabShapes.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"

bool CZavuVisualManagerXP::FillDialogTabs(CDC* dc, const CRect& rect, CZavuBaseTabWnd* tabWnd) {
    // The result tells the caller whether the ground is done. On false it has to paint its own, as
    // OnEraseTabsArea and OnFillTabButton do with m_brTabBack.
    if (!tabWnd->m_bPropertySheetTab && !tabWnd->IsLabelOnlyStyle()) {
        return false;
    }
    // In the visual manager style the ground is that of the parent dialog, so that the tabs blend
    // into it. Otherwise one plain brush does.
    if (tabWnd->IsVisualManagerStyle()) {
        OnFillDialogBackground(dc, tabWnd->GetParent(), rect);
    } else {
        dc->FillRect(&rect, tabWnd->m_bPropertySheetTab ? &GlobalData().brBtnFace : &GlobalData().brBarFace);
    }
    return true;
}

void CZavuVisualManagerXP::OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) {
    if (tabWnd->IsFlatTab()) {
        CZavuVisualManager::OnEraseTabsArea(dc, rect, tabWnd);
    } else if (!FillDialogTabs(dc, rect, tabWnd)) {
        dc->FillRect(&rect, &m_brTabBack);
    }
}

void CZavuVisualManagerXP::OnDrawTab(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) {
    // All that follows takes a tab to be a plain rectangle, so the other shapes are left to the
    // base class.
    if (tabWnd->IsFlatTab() || tabWnd->IsLabelOnlyStyle() || HasShapedTabs(tabWnd)) {
        return CZavuVisualManager::OnDrawTab(dc, rect, tab, active, tabWnd);
    }
    COLORREF dark = 0;
    COLORREF black = 0;
    COLORREF highlight = 0;
    COLORREF unused = 0;
    CBrush* face = nullptr;
    CBrush* unusedBrush = nullptr;
    // Only three colours and the face brush are needed here. The other results go into shared
    // dummies that are not read.
    GetTabFrameColors(tabWnd, dark, black, highlight, unused, unused, unused, face, unusedBrush);

    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    // The tab before the active one has no divider, because the active tab draws its own left edge
    // there: with tab 3 active, tab 2 goes without. The divider of the active tab itself is
    // covered by its right edge below.
    if (tab + 1 != tabWnd->GetActiveTab()) {
        DrawLine(dc, {right, top + 3}, {right, bottom - 3}, dark);
    }
    if (active && HasTabsAtTop(tabWnd)) {
        // The fill goes one row past the tab on the side of the page, and no line is drawn there,
        // so that tab and page look like one sheet. For tabs at the bottom the same holds upwards,
        // hence `top - 1` below.
        OnFillTab(dc, CRect(left + 1, top, right, bottom + 1), face, tab, active, tabWnd);
        DrawLine(dc, {right, bottom}, {right, top}, black);
        DrawPolyline(dc, highlight, {{right, top}, {left, top}, {left, bottom}});
    } else if (active) {
        OnFillTab(dc, CRect(left + 1, top - 1, right, bottom), face, tab, active, tabWnd);
        DrawPolyline(dc, black, {{right, top}, {right, bottom}, {left, bottom}});
        DrawLine(dc, {left, bottom}, {left, top - 2}, highlight);
    }
    const CZavuGlobalData& data = GlobalData();
    // The mark lies on top of the fill, so it has to come after OnFillTab.
    if (active && tabWnd->m_bPropertySheetTab && !data.IsHighContrast()) {
        // In a dialog all tabs have the same ground and text.
        DrawActiveTabMark(dc, CRect(left, top, right, bottom), CLR_NONE, HasTabsAtTop(tabWnd));
    }
    const COLORREF textColor = ColorOr(tabWnd->GetTabTextColor(tab), active ? data.clrBarText : m_clrInactiveTabText);
    // On a property sheet the button text colour replaces even a colour that the tab has of its
    // own.
    OnDrawTabContent(dc, rect, tab, active, tabWnd, tabWnd->m_bPropertySheetTab ? data.clrBtnText : textColor);
}

// A tab's own colour counts only while it is inactive. An inactive tab without one is not filled
// at all, and what OnEraseTabsArea has painted shows through.
void CZavuVisualManagerXP::OnFillTab(CDC* dc, CRect rect, CBrush* brush, int tab, BOOL active,
                                     CZavuBaseTabWnd* tabWnd) {
    if (const COLORREF own = tabWnd->GetTabBkColor(tab); !active && own != CLR_NONE) {
        FillSolid(dc, rect, own);
    } else if (HasSlopedTabs(tabWnd) || tabWnd->IsLabelOnlyStyle()) {
        CZavuVisualManager::OnFillTab(dc, rect, brush, tab, active, tabWnd);
    } else if (active) {
        dc->FillRect(&rect, brush);
    }
}

void CZavuVisualManagerXP::OnDrawTabButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, int glyph, BOOL highlighted,
                                           BOOL pressed, BOOL) {
    // A button that is pressed but no longer highlighted is drawn as at rest. Its glyph then has
    // to suit the ground of the tab window and not a highlight.
    if (highlighted) {
        DrawHighlight(dc, rect, HighlightBrush(pressed));
        DrawGlyphOn(dc, glyph, rect, HighlightColor(pressed));
    } else {
        CZavuMenuImages::DrawCentered(dc, glyph, rect,
                                      CZavuMenuImages::GetSetForBackground(ContrastGroundOf(tabWnd, m_nDrawingTab)));
    }
}

void CZavuVisualManagerXP::OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton* tabButton, CZavuBaseTabWnd* tabWnd) {
    // Without a tab window the button is treated like one of flat tabs. A null `tabButton` counts
    // as not hot, and its state is asked for only after that test.
    if (!tabWnd || tabWnd->IsFlatTab()) {
        const bool isHot = tabButton && tabButton->IsHighlighted();
        OnFillHighlightedItem(dc, rect, isHot ? HighlightBrush(tabButton->IsPushed()) : &GlobalData().brBarFace,
                              nullptr);
    } else if (!FillDialogTabs(dc, rect, tabWnd)) {
        dc->FillRect(&rect, &m_brTabBack);
    }
}

void CZavuVisualManagerXP::OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT,
                                                 CZavuBaseTabWnd* tabWnd) {
    // The lines below use `tabButton` without a test of their own, so they rely on IsLit being
    // false for null.
    if (!IsLit(tabButton)) {
        return;
    }
    const COLORREF dark = GlobalData().clrBarDkShadow;
    const COLORREF light = !tabWnd || tabWnd->IsFlatTab() ? dark : m_clrGripper;
    const bool isDown = tabButton->IsPushed() && tabButton->IsHighlighted();
    CRect frame = rect;
    // The two colours change places while the button is down. On flat tabs they are the same, so
    // there the frame does not change. The copy keeps the caller's rectangle as it was.
    DrawFrame(dc, frame, isDown ? dark : light, isDown ? light : dark);
}
