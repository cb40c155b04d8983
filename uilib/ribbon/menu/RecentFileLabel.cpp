/*
 * Draws a caption in bold, with a separator along its foot when it stands in a popup menu, and
 * gives it the height of one text line plus margins.
 */
#include "uilib/ribbon/menu/RecentFileLabel.h"

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/ribbon/popups/RibbonPanelMenuBar.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRecentFileLabel, CZavuRibbonLabel)

CZavuRecentFileLabel::CZavuRecentFileLabel(LPCTSTR text) : CZavuRibbonLabel(text) {}

CSize CZavuRecentFileLabel::GetRegularSize(CDC* dc) {
    constexpr int kMargins = 7;
    return {CZavuRibbonLabel::GetRegularSize(dc).cx, GlobalData().nTextHeightHorz + Scaled(kMargins)};
}

void CZavuRecentFileLabel::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    constexpr int kMargin = 8;
    CRect line = rect;
    line.DeflateRect(Scaled(kMargin), 0);
    {
        // The block puts the former font back before the separator is drawn.
        const CZavuSavedDC saved(dc);
        dc->SelectObject(&GlobalData().fontBold);
        // DT_NOPREFIX shows an ampersand as it is, without underlining the next letter.
        DoDrawText(dc, strText, line, DT_NOPREFIX | DT_SINGLELINE | DT_VCENTER);
    }
    if (pParentMenu) {
        const CRect separator(rect.left, rect.bottom - 2, rect.right, rect.bottom);
        CZavuVisualManager::GetInstance()->OnDrawSeparator(dc, pParentMenu, separator, FALSE);
    }
}
