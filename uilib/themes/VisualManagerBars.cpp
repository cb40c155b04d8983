/*
 * Answers bar and menu look queries from shared global colours, the menu picture size and fixed
 * margins, holding no logic beyond that.
 */
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"

// The brush is a member, so callers borrow it and must not delete it; lineColor may be null.
CBrush* CZavuVisualManager::GetBarSeparatorBrush(CWnd*, COLORREF* lineColor) {
    if (lineColor) {
        *lineColor = GlobalData().clrBarDkShadow;
    }
    return &m_brBarShadow;
}

CRect CZavuVisualManager::GetPopupMenuBorders() {
    return {2, 1, 0, 2};
}

int CZavuVisualManager::GetShowAllMenuItemHeight(CDC*, CSize) {
    constexpr int kMargins = 6;
    return CZavuMenuImages::Size().cy + kMargins;
}

void CZavuVisualManager::OnDrawShowAllMenuItem(CDC* dc, CRect rect, int) {
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kShowAll, rect);
}

COLORREF CZavuVisualManager::GetDisabledTextColor() {
    return GlobalData().clrGrayedText;
}

COLORREF CZavuVisualManager::GetPromptTextColor() {
    return GlobalData().clrWindowTextLight;
}
