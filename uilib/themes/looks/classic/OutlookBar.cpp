#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Fills.h"

void CZavuVisualManager::OnDrawOutlookBarFrame(CDC* dc, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBarShadow);
}

void CZavuVisualManager::OnFillOutlookBarCaption(CDC* dc, CRect rect, COLORREF& textColor) {
    rect.InflateRect(1, 0);
    dc->FillRect(&rect, &GlobalData().brBarFace);
    DrawFrame(dc, rect, GlobalData().clrBarShadow);
    textColor = GlobalData().clrBarText;
}

void CZavuVisualManager::OnDrawOutlookBarSplitter(CDC* dc, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
    DrawRaised(dc, rect);
}

void CZavuVisualManager::OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL, BOOL pressed, COLORREF& textColor) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
    textColor = GlobalData().clrBarText;
    if (pressed) {
        textColor = ColorOr(FillChecked(dc, rect), textColor);
    }
}

void CZavuVisualManager::OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) {
    const CZavuGlobalData& data = GlobalData();
    if (pressed) {
        DrawFrame(dc, rect, data.clrBarDkShadow, data.clrBarFace);
        DrawSunken(dc, rect);
        return;
    }
    if (highlighted) {
        DrawFrame(dc, rect, data.clrBarFace, data.clrBarDkShadow);
    }
    DrawRaised(dc, rect);
}

BOOL CZavuVisualManager::IsOutlookBarSplitterVisible(CZavuOutlookWnd*) {
    return TRUE;
}

int CZavuVisualManager::GetOutlookBarSplitterSize() {
    return 8;
}
