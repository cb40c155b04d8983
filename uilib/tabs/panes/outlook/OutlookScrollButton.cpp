/*
 * Paints a button through the visual manager's page-button look and, after a click, passes the
 * keyboard from itself to its parent.
 */
#include "uilib/tabs/panes/outlook/OutlookScrollButton.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/themes/VisualManager.h"

BEGIN_MESSAGE_MAP(CZavuOutlookSrcrollButton, CZavuButton)
ON_WM_LBUTTONUP()
END_MESSAGE_MAP()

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

void CZavuOutlookSrcrollButton::OnLButtonUp(UINT keys, CPoint point) {
    // The click that the base class raises can run code that destroys this button, so m_hWnd is
    // read only if the button still lives.
    const CZavuWeakPtr self(this);
    CZavuButton::OnLButtonUp(keys, point);
    if (self && ::GetFocus() == m_hWnd) {
        GetParent()->SetFocus();
    }
}
