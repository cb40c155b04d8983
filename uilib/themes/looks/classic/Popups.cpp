#include "uilib/foundation/PenSelector.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

void CZavuVisualManager::OnFillPopupAreaBackground(CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
}

void CZavuVisualManager::OnDrawPopupAreaBorder(CDC* dc, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBarLight, GlobalData().clrBarDkShadow);
    DrawRaised(dc, rect);
}

void CZavuVisualManager::OnDrawPopupAreaCaption(CDC* dc, CRect rect, CWnd*, int corner) {
    const auto outline = [&](COLORREF color, int size) {
        const CZavuPenSelector pen(*dc, color);
        dc->RoundRect(&rect, CPoint(size, size));
        rect.DeflateRect(1, 1);
    };
    CGdiObject* formerBrush = dc->SelectStockObject(NULL_BRUSH);
    outline(GlobalData().clrBarShadow, corner + 1);
    outline(GlobalData().clrBarLight, corner);
    dc->SelectObject(static_cast<CBrush*>(formerBrush));
}

COLORREF CZavuVisualManager::OnErasePopupAreaButton(CDC* dc, CRect rect, CZavuButtonState* button) {
    if (button->IsCaptured() && !button->IsHighlighted()) {
        OnFillPopupAreaBackground(dc, rect);
        return GlobalData().clrBarText;
    }
    dc->FillRect(&rect, &GlobalData().brActiveCaption);
    return GlobalData().clrCaptionText;
}

void CZavuVisualManager::OnFillPopupAreaParentBackground(CDC* dc, CRect, CZavuButtonState* button) {
    GlobalData().DrawParentBackground(button->GetControlWnd(), dc, nullptr);
}

void CZavuVisualManager::OnDrawPopupAreaButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button) {
    const CZavuGlobalData& data = GlobalData();
    if (!button->IsPushed() || !button->IsHighlighted()) {
        DrawFrame(dc, rect, data.clrBarLight, data.clrBarDkShadow);
        DrawRaised(dc, rect);
    } else if (data.IsHighContrast()) {
        DrawFrame(dc, rect, data.clrHilite);
    } else {
        DrawFrame(dc, rect, data.clrBarDkShadow, data.clrBarLight);
        DrawSunken(dc, rect);
    }
}

COLORREF CZavuVisualManager::GetPopupAreaCaptionTextColor(CWnd*, BOOL) {
    return GlobalData().clrCaptionText;
}

COLORREF CZavuVisualManager::GetPopupAreaLinkColor(CWnd*, BOOL hot) {
    return hot ? GlobalData().clrHotLightAlt : GlobalData().clrHotLight;
}
