// Popup menus, and the lists of commands that look like them.

#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

// Paints popup menus and command lists in the colours of this look, mostly by filling a background
// or an image strip and leaving the remaining work to the base classes. Without full colours the
// fills are skipped or replaced by the base version. The extra height given to the row that shows
// all commands goes together with the circle drawn behind its glyph.
void CZavuVisualManager2003::OnDrawMenuBorder(CDC* dc, CZavuPopupMenu* popupMenu, CRect rect) {
    const BOOL connects = m_bConnectMenuToParent && !(popupMenu && FactsOf(popupMenu->pParentBtn).chevron);
    // The base border code reads the member, so the adjusted value has to stay in place until that
    // call returns. A menu opened from a chevron button is drawn unconnected, and a null menu
    // keeps the current setting.
    const CZavuScopedValue connecting(m_bConnectMenuToParent, connects);
    CZavuVisualManagerXP::OnDrawMenuBorder(dc, popupMenu, rect);
}

void CZavuVisualManager2003::OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawTearOffCaption(dc, rect, active);
    }
    dc->FillRect(&rect, &m_brMenuLight);
    rect.DeflateRect(1, 1);
    active ? OnFillHighlightedItem(dc, rect, &m_brHighlight, nullptr) : dc->FillRect(&rect, &m_brFace);
    // The gripper goes on top of the fill, and the outline of an active caption comes last so that
    // neither can cover it.
    OnDrawBarGripper(dc, rect, FALSE, nullptr);
    if (active) {
        Outline(dc, rect, m_clrMenuBorder);
    }
}

void CZavuVisualManager2003::OnDrawMenuItemHighlight(CDC* dc, CRect rect) {
    GlobalData().HasFullColors() ? FillAcross(dc, GetImageColumn(rect), m_clrMenuRarelyUsed, m_clrToolBarGradientDark)
                                 : CZavuVisualManagerXP::OnDrawMenuItemHighlight(dc, rect);
}

int CZavuVisualManager2003::GetShowAllMenuItemHeight(CDC* dc, CSize defaultSize) {
    return CZavuVisualManager::GetShowAllMenuItemHeight(dc, defaultSize) + GlobalData().Scale(4);
}

void CZavuVisualManager2003::OnDrawShowAllMenuItem(CDC* dc, CRect rect, int state) {
    if (GlobalData().HasFullColors()) {
        // The circle is as wide as the row is high and centred across it. A row 100 wide and 20
        // high gives a circle from 40 to 60, less one pixel on each side. It must be painted
        // before the base call, which draws over it.
        const CRect circle(CPoint(rect.CenterPoint().x - rect.Height() / 2, rect.top),
                           CSize(rect.Height(), rect.Height()));
        CZavuDrawManager(*dc).DrawEllipse(Deflated(circle, 1, 1), m_clrMenuLight, m_clrToolBarGradientDark);
    }
    CZavuVisualManager::OnDrawShowAllMenuItem(dc, rect, state);
}

COLORREF CZavuVisualManager2003::OnFillCommandsListBackground(CDC* dc, CRect rect, BOOL selected) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnFillCommandsListBackground(dc, rect, selected);
    }
    if (selected) {
        // A selected row is highlighted from the left edge of the device context, whatever left
        // edge the caller passed.
        rect.left = 0;
        CZavuDrawManager(*dc).DrawRect(rect, GetHotColor(), m_clrHighlightBorder);
        return TextColorOn(GetHotColor());
    }
    dc->FillRect(&rect, &m_brMenuLight);
    FillAcross(dc, GetCommandImageStrip(rect), m_clrToolBarGradientLight, m_clrToolBarGradientDark);
    return GlobalData().clrBarText;
}
