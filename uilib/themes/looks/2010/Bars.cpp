// Bars and menus.

#include "uilib/themes/looks/2010/VisualManager2010.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/ToolBar.h"

// Paints bar backgrounds, Outlook page buttons, menu labels and popup separators in the 2010 look,
// and hands the call to CZavuVisualManager2007 when the skin or colour it needs is not there. A
// ribbon bar is filled by FillTabRow, so it shows the same caption picture as the tab row; a bar
// with a colour of its own gets a gradient and an outline derived from that colour. Popup
// separators have no such fallback: the parent window alone decides how they are drawn.
void CZavuVisualManager2010::OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient) {
    if (KindOfBar(bar) == BarKind::RibbonBar && CanDraw(m_ctrlMainBorderCaption)) {
        return FillTabRow(dc, *bar, client);
    }
    const COLORREF own = CaptionBarFactsOf(bar).background;
    if (!CanDrawStyleImages() || own == CLR_NONE) {
        return CZavuVisualManager2007::OnFillBarBackground(dc, bar, client, clip, nonClient);
    }
    FillUpwards(dc, client, own, Scaled(own, 150));
    Outline(dc, client, Scaled(own, 80));
}

void CZavuVisualManager2010::OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    const ToolButtonFacts is = FactsOf(button);
    if (is.bar != BarKind::OutlookToolBar || !CanDraw(m_ctrlOutlookPageButton)) {
        return CZavuVisualManager2007::OnFillButtonInterior(dc, button, rect, state);
    }
    enum { kHot = 1, kChecked = 3, kPressed = 4 };
    // A checked button is drawn in whatever state it is, and kChecked wins over TBBS_PRESSED. An
    // unchecked one is drawn only while highlighted, so at rest the bar's background stays
    // visible.
    if (const bool isChecked = (is.style & TBBS_CHECKED) != 0; isChecked || state == kStateHighlighted) {
        m_ctrlOutlookPageButton.Draw(dc, Deflated(rect, 0, 2),
                                     isChecked                 ? kChecked
                                     : is.style & TBBS_PRESSED ? kPressed
                                                               : kHot);
    }
}

COLORREF CZavuVisualManager2010::OnDrawMenuLabel(CDC* dc, CRect rect) {
    return CanDrawStyleImages() ? FillMenuLabel(dc, rect) : CZavuVisualManager2007::OnDrawMenuLabel(dc, rect);
}

void CZavuVisualManager2010::DrawPopupSeparator(CDC* dc, CZavuBaseControlBar* bar, const CRect& rect, BOOL horizontal) {
    IsDialog(bar->GetParent()) ? DrawSeparatorWithPens(dc, rect, m_penBottomLineLight, m_penSeparator2, horizontal)
                               : DrawMenuSeparatorLine(dc, rect, horizontal);
}
