#include "uilib/tabs/panes/outlook/OutlookScrollButton.h"

#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

CZavuOutlookSrcrollButton::CZavuOutlookSrcrollButton() {
    m_nBorderStyle = BorderSemiFlat;
    m_bDrawFocus = FALSE;
}

void CZavuOutlookSrcrollButton::OnFillBackground(CDC* dc, const CRect& rect) {
    COLORREF text = GlobalData().clrBarText;
    CZavuVisualManager::GetInstance()->OnFillOutlookPageButton(dc, rect, IsHighlighted(), IsPushed(), text);
}

void CZavuOutlookSrcrollButton::OnDrawBorder(CDC* dc, CRect& rect, UINT) {
    CZavuVisualManager::GetInstance()->OnDrawOutlookPageButtonBorder(dc, rect, IsHighlighted(), IsPushed());
}
