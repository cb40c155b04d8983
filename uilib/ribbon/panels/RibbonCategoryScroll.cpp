#include "uilib/ribbon/panels/RibbonCategoryScroll.h"

#include "platform/base/objects/Archive.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonCategoryScroll, CZavuRibbonButton)

BOOL CZavuRibbonCategoryScroll::OnAutoRepeat() {
    return !rect.IsRectEmpty() && pParentCategory && pParentCategory->ScrollHorz(bIsLeft);
}

void CZavuRibbonCategoryScroll::CopyFrom(const CZavuBaseRibbonElement& source) {
    CZavuRibbonButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuRibbonCategoryScroll*>(&source)) {
        bIsLeft = other->bIsLeft;
    }
}

void CZavuRibbonCategoryScroll::OnDraw(CDC* dc) {
    if (!rect.IsRectEmpty()) {
        CZavuVisualManager::GetInstance()->OnDrawRibbonCategoryScroll(dc, this);
    }
}
