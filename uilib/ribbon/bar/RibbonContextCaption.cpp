#include "uilib/ribbon/bar/RibbonContextCaption.h"

#include "platform/app/drawing/Dc.h"
#include "platform/base/objects/Archive.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonContextCaption, CZavuRibbonButton)

namespace {

constexpr int kMargin = 5;

}  // namespace

CZavuRibbonContextCaption::CZavuRibbonContextCaption(LPCTSTR name, UINT contextId, int color)
    : nContextID(contextId), nColor(color) {
    SetText(name);
}

void CZavuRibbonContextCaption::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuRibbonContextCaption*>(&source)) {
        nContextID = other->nContextID;
        nColor = other->nColor;
    }
}

int CZavuRibbonContextCaption::GetTextWidth(CDC* dc) {
    if (m_nTextWidth < 0) {
        m_nTextWidth = dc->GetTextExtent(strText).cx + 4 * Scaled(kMargin);
    }
    return m_nTextWidth;
}

void CZavuRibbonContextCaption::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const COLORREF color = look->OnDrawRibbonContextCaption(dc, this);
    const COLORREF former = color == CLR_NONE ? dc->GetTextColor() : dc->SetTextColor(color);
    CRect text = rect;
    text.DeflateRect(Scaled(kMargin), 0);
    const CWnd* const frame = pRibbonBar ? pRibbonBar->GetParent() : nullptr;
    look->OnDrawRibbonContextCategoryText(
        dc, this, strText, text, pRibbonBar && pRibbonBar->bTransparentCaption && pRibbonBar->bTransparentCaptionActive,
        frame && frame->IsZoomed());
    dc->SetTextColor(former);
}

void CZavuRibbonContextCaption::OnLButtonUp(CPoint) {
    if (IsPressed() && pRibbonBar) {
        pRibbonBar->ActivateContextCategory(nContextID);
    }
}

BOOL CZavuRibbonContextCaption::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonButton::SetACCData(parent, data);
    data.role = ROLE_SYSTEM_STATICTEXT;
    data.defaultAction = u"Switch";
    return TRUE;
}
