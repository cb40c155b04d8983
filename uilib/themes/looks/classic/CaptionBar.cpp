/*
 * Paints the caption bar in the classic look and supplies its text colour and margin. CLR_NONE
 * stands for "no colour of its own" on the way in, where a system or bar colour replaces it, and
 * on the way out of the button fill, where it means that nothing was painted. Whether the bar is
 * in message bar mode decides the text colour, the button fill and the resting button border, so
 * these three have to agree. A null bar is accepted and counts as one that is not in that mode.
 */
#include "uilib/docking/bars/CaptionBar.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

void CZavuVisualManager::OnFillCaptionBarBackground(CDC* dc, CZavuCaptionBar*, CRect rect, COLORREF borderColor,
                                                    BOOL flat) {
    FillSolid(dc, rect, borderColor == CLR_NONE ? GlobalData().clrBarFace : borderColor);
    if (!flat) {
        DrawRaised(dc, rect);
    }
}

void CZavuVisualManager::OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* bar, CRect rect) {
    // A bar with its own background gets a frame scaled from that same colour, so the two stay in
    // tune. The early return keeps the system's info colour and the edges below from being painted
    // over it.
    if (bar && bar->m_clrBackground != CLR_NONE) {
        FillSolid(dc, rect, bar->m_clrBackground);
        DrawFrame(dc, rect, CZavuDrawManager::ScaleColor(bar->m_clrBackground, 80));
        return;
    }
    FillSolid(dc, rect, ::GetSysColor(COLOR_INFOBK));
    DrawSunken(dc, rect);
    DrawRaised(dc, rect);
}

COLORREF CZavuVisualManager::GetCaptionBarTextColor(CZavuCaptionBar* bar) {
    // High contrast is tested before the mode, so the bar text colour wins there even for a
    // message bar.
    if (GlobalData().IsHighContrast()) {
        return GlobalData().clrBarText;
    }
    return bar && bar->IsMessageBarMode() ? ::GetSysColor(COLOR_INFOTEXT) : GlobalData().clrWindow;
}

COLORREF CZavuVisualManager::OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* bar, CRect rect, BOOL, BOOL,
                                                    BOOL disabled, BOOL, BOOL) {
    // Outside message bar mode the button has no ground of its own. Returning before the fill
    // leaves the pixels of the bar as they are.
    if (!bar || !bar->IsMessageBarMode()) {
        return CLR_NONE;
    }
    dc->FillRect(&rect, &GlobalData().brBarFace);
    return disabled ? GlobalData().clrGrayedText : GlobalData().clrBarText;
}

void CZavuVisualManager::OnDrawCaptionBarButtonBorder(CDC* dc, CZavuCaptionBar* bar, CRect rect, BOOL pressed,
                                                      BOOL highlighted, BOOL, BOOL, BOOL) {
    // Pressed swaps the two frame colours, which turns the raised look into a sunken one. A
    // message bar button keeps the raised frame at rest, while one on another bar has no frame
    // until it is highlighted.
    if (pressed) {
        DrawFrame(dc, rect, GlobalData().clrBarDkShadow, GlobalData().clrBarHilite);
    } else if (highlighted || (bar && bar->IsMessageBarMode())) {
        DrawFrame(dc, rect, GlobalData().clrBarHilite, GlobalData().clrBarDkShadow);
    }
}

void CZavuVisualManager::OnDrawCaptionBarCloseButton(CDC* dc, CZavuCaptionBar*, CRect rect, BOOL, BOOL,
                                                     COLORREF textColor) {
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kClose, rect,
                                  CZavuMenuImages::GetSetForBackground(textColor, FALSE));
}

int CZavuVisualManager::GetCaptionBarMargin() {
    return GlobalData().Scale(4);
}
