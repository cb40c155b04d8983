#include "uilib/ribbon/bar/RibbonMinimizeButton.h"

#include "platform/base/objects/Archive.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/bar/res/resource.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonMinimizeButton, CZavuRibbonButton)

CString CZavuRibbonMinimizeButton::GetToolTipText() const {
    const CZavuLocalResource resources;
    CString text;
    text.LoadString(pRibbonBar && pRibbonBar->IsMinimized() ? IDS_ZAVU_RESTORE_RIBBON : IDS_ZAVU_MINIMIZE_RIBBON);
    text.Remove(u'&');
    return text;
}

CSize CZavuRibbonMinimizeButton::GetRegularSize(CDC*) {
    constexpr int kMargin = 6;
    const CSize image = CZavuVisualManager::GetInstance()->GetRibbonMinimizeButtonImageSize();
    return {image.cx + 2 * Scaled(kMargin), image.cy + 2 * Scaled(kMargin)};
}

void CZavuRibbonMinimizeButton::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    look->OnFillRibbonButton(dc, this);
    look->OnDrawRibbonMinimizeButtonImage(dc, this, pRibbonBar && pRibbonBar->IsMinimized());
    look->OnDrawRibbonButtonBorder(dc, this);
}

void CZavuRibbonMinimizeButton::OnLButtonUp(CPoint) {
    if (IsPressed() && IsHighlighted() && pRibbonBar) {
        pRibbonBar->ToggleMinimize();
    }
}

BOOL CZavuRibbonMinimizeButton::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonButton::SetACCData(parent, data);
    data.name = GetToolTipText();
    return TRUE;
}
