// Captions of panes, status bars, the outlook bar and the tasks pane.

#include "uilib/themes/looks/2003/ThemeParts.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/BarKind.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

COLORREF CZavuVisualManager2003::OnFillBarCaption(CDC* dc, CZavuBaseControlBar* bar, BOOL active, CRect caption,
                                                  CRect buttons) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnFillBarCaption(dc, bar, active, caption, buttons);
    }
    active ? FillUpwards(dc, caption, m_clrHighlightGradientDark, m_clrHighlightGradientLight)
           : FillLikeToolBar(dc, caption);
    return GlobalData().clrBarText;
}

void CZavuVisualManager2003::OnFillCaptionBarBackground(CDC* dc, CZavuCaptionBar* captionBar, CRect rect,
                                                        COLORREF borderColor, BOOL flat) {
    const CZavuGlobalData& data = GlobalData();
    FillSolid(dc, rect, ColorOr(borderColor, FactsOf(captionBar).hasDialogColors ? data.clrBtnFace : data.clrBarFace));
    if (!flat) {
        DrawFrame(dc, rect, m_clrBarGradientLight, m_clrToolBarBottomLine);
    }
}

// ---- status bars ----

void CZavuVisualManager2003::OnDrawStatusBarPaneBorder(CDC* dc, CWnd* statusBar, CRect rect, UINT id, UINT style) {
    if (!m_bThemedStatusBar || !m_hThemeStatusBar) {
        CZavuVisualManagerXP::OnDrawStatusBarPaneBorder(dc, statusBar, rect, id, style);
    }
    if (!(style & CZavuStatusBarState::kNoBorders)) {
        DrawPart(m_hThemeStatusBar, dc, SP_PANE, 0, rect);
    }
}

void CZavuVisualManager2003::OnDrawStatusBarProgress(CDC* dc, CWnd* statusBar, CRect rect, int total, int current,
                                                     COLORREF barColor, COLORREF barEndColor, COLORREF textColor,
                                                     BOOL showText) {
    if (!DrawProgressBarThemed(dc, statusBar, rect, total, current, barColor, barEndColor, textColor, showText)) {
        CZavuVisualManager::OnDrawStatusBarProgress(dc, statusBar, rect, total, current, barColor, barEndColor,
                                                    textColor, showText);
    }
}

void CZavuVisualManager2003::OnDrawSizeGripGlyph(CDC* dc, CWnd* statusBar, CRect rect) {
    if (!m_hThemeScrollBar) {
        return CZavuVisualManager::OnDrawSizeGripGlyph(dc, statusBar, rect);
    }
    DrawPart(m_hThemeScrollBar, dc, SBP_SIZEBOX, GlobalData().bIsRTL ? SZB_LEFTALIGN : SZB_RIGHTALIGN, rect);
}

// ---- the outlook bar ----

void CZavuVisualManager2003::OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed,
                                                     COLORREF& textColor) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnFillOutlookPageButton(dc, rect, highlighted, pressed, textColor);
    }
    const COLORREF gradients[2][2][2] = {
        {{m_clrBarGradientDark, m_clrBarGradientLight}, {m_clrHighlightGradientDark, m_clrHighlightGradientLight}},
        {{m_clrHighlightDnGradientLight, m_clrHighlightDnGradientDark},
         {m_clrHighlightDnGradientDark, m_clrHighlightDnGradientLight}}};
    const auto& [bottom, top] = gradients[pressed != FALSE][highlighted != FALSE];
    FillUpwards(dc, rect, bottom, top);
    textColor = GlobalData().clrBtnText;
}

void CZavuVisualManager2003::OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawOutlookPageButtonBorder(dc, rect, highlighted, pressed);
    }
    CRect frame = rect;
    DrawFrame(dc, frame, GlobalData().clrBtnHilite, m_clrGripperDots);
}

void CZavuVisualManager2003::OnDrawOutlookBarSplitter(CDC* dc, CRect rect) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawOutlookBarSplitter(dc, rect);
    }
    constexpr int kDots = 10;
    FillUpwards(dc, rect, m_clrCaptionBarGradientDark, m_clrCaptionBarGradientLight);
    const int pitch = rect.Height() - 3;
    CRect dot(CPoint(rect.CenterPoint().x - pitch * kDots / 2, rect.top + 2), CSize(pitch / 2, pitch / 2));
    for (int i = 0; i < kDots; ++i, dot.OffsetRect(pitch, 0)) {
        FillSolid(dc, dot + CSize(1, 1), GlobalData().clrBtnHilite);
        FillSolid(dc, dot, m_clrGripperDots);
    }
}

void CZavuVisualManager2003::OnFillOutlookBarCaption(CDC* dc, CRect rect, COLORREF& textColor) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnFillOutlookBarCaption(dc, rect, textColor);
    }
    FillUpwards(dc, rect, m_clrCaptionBarGradientDark, m_clrCaptionBarGradientLight);
    textColor = GlobalData().clrBarHilite;
}

// ---- the tasks pane ----

void CZavuVisualManager2003::OnFillTasksPaneBackground(CDC* dc, CRect rect) {
    GlobalData().HasFullColors() ? FillUpwards(dc, rect, m_clrTaskPaneGradientDark, m_clrTaskPaneGradientLight)
                                 : CZavuVisualManager::OnFillTasksPaneBackground(dc, rect);
}

void CZavuVisualManager2003::OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL special) {
    if (!GlobalData().HasFullColors()) {
        CZavuVisualManagerXP::OnFillTasksGroupInterior(dc, rect, special);
    } else if (special) {
        FillUpwards(dc, rect, m_clrTaskPaneGroupCaptionSpecialDark, m_clrTaskPaneGroupCaptionSpecialLight);
    } else {
        FillUpwards(dc, rect, m_clrTaskPaneGroupAreaDark, m_clrTaskPaneGroupAreaLight);
    }
}

void CZavuVisualManager2003::OnDrawTasksGroupAreaBorder(CDC* dc, CRect rect, BOOL, BOOL) {
    Outline(dc, rect, m_clrTaskPaneGroupBorder);
}

void CZavuVisualManager2003::OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph,
                                                         BOOL highlighted) {
    const CZavuGlobalData& data = GlobalData();
    FillSolid(dc, CRect(rect.left, rect.top - extendUp, rect.right, rect.bottom), data.clrBarFace);
    if (highlighted) {
        FillSolid(dc, rect, data.HasFullColors() ? GetHotColor() : data.clrWindow);
    }
    Outline(dc, rect, highlighted ? m_clrHighlightBorder : data.clrBarShadow);
    CZavuMenuImages::DrawCentered(dc, glyph, rect);
}
