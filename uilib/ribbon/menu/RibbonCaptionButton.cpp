#include "uilib/ribbon/menu/RibbonCaptionButton.h"

#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonCaptionButton, CZavuRibbonButton)

CZavuRibbonCaptionButton::CZavuRibbonCaptionButton(UINT command, HWND target) : hwndTarget(target) {
    nID = command;
}

CSize CZavuRibbonCaptionButton::GetRegularSize(CDC*) {
    return sizeExtra + CSize(::GetSystemMetrics(SM_CXMENUSIZE), ::GetSystemMetrics(SM_CYMENUSIZE));
}

void CZavuRibbonCaptionButton::OnDraw(CDC* dc) {
    CZavuVisualManager::GetInstance()->OnDrawRibbonCaptionButton(dc, this);
}

void CZavuRibbonCaptionButton::OnLButtonUp(CPoint) {
    if (!bPressed || !bHighlighted) {
        return;
    }
    CWnd* const frame = pRibbonBar ? pRibbonBar->GetParent() : nullptr;
    ::PostMessage(hwndTarget ? hwndTarget : frame ? frame->m_hWnd : nullptr, WM_SYSCOMMAND, nID, 0);
    bHighlighted = FALSE;
}
