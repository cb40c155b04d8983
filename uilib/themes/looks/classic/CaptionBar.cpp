#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

void CZavuVisualManager::OnFillCaptionBarBackground(CDC* dc, CZavuCaptionBar*, CRect rect, COLORREF borderColor,
                                                    BOOL flat) {
    FillSolid(dc, rect, borderColor == CLR_NONE ? GlobalData().clrBarFace : borderColor);
    if (!flat) {
        DrawRaised(dc, rect);
    }
}

void CZavuVisualManager::OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar*, CRect rect) {
    // TODO(frames): a bar with a background colour of its own.
    FillSolid(dc, rect, ::GetSysColor(COLOR_INFOBK));
    DrawSunken(dc, rect);
    DrawRaised(dc, rect);
}

COLORREF CZavuVisualManager::GetCaptionBarTextColor(CZavuCaptionBar*) {
    // TODO(frames): the colour of tips' texts in message-bar mode.
    return GlobalData().IsHighContrast() ? GlobalData().clrBarText : GlobalData().clrWindow;
}

COLORREF CZavuVisualManager::OnFillCaptionBarButton(CDC*, CZavuCaptionBar*, CRect, BOOL, BOOL, BOOL, BOOL, BOOL) {
    // TODO(frames): the face, in message-bar mode.
    return CLR_NONE;
}

void CZavuVisualManager::OnDrawCaptionBarButtonBorder(CDC* dc, CZavuCaptionBar*, CRect rect, BOOL pressed,
                                                      BOOL highlighted, BOOL, BOOL, BOOL) {
    // TODO(frames): always raised in message-bar mode.
    if (pressed) {
        DrawFrame(dc, rect, GlobalData().clrBarDkShadow, GlobalData().clrBarHilite);
    } else if (highlighted) {
        DrawFrame(dc, rect, GlobalData().clrBarHilite, GlobalData().clrBarDkShadow);
    }
}

void CZavuVisualManager::OnDrawCaptionBarCloseButton(CDC* dc, CZavuCaptionBar*, CRect rect, BOOL, BOOL,
                                                     COLORREF textColor) {
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kClose, rect,
                                  CZavuMenuImages::GetSetForBackground(textColor, FALSE));
}

int CZavuVisualManager::GetCaptionBarMargin() {
    return 4;
}
