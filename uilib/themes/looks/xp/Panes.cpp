// Captions of panes with their buttons, floating frames, and status bars.

#include "uilib/controls/dialogs/CaptionButton.h"
#include "uilib/themes/looks/BarKind.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"

COLORREF CZavuVisualManagerXP::OnFillBarCaption(CDC* dc, CZavuBaseControlBar*, BOOL active, CRect caption, CRect) {
    const CZavuGlobalData& data = GlobalData();
    if (active) {
        caption.InflateRect(1, 1);
    }
    FillSolid(dc, Deflated(caption, 1, 1), active ? data.clrActiveCaption : data.clrBarFace);
    OutlineRounded(dc, caption, active ? data.clrBarLight : data.clrBarShadow, 2);
    return active ? data.clrCaptionText : data.clrBarText;
}

void CZavuVisualManagerXP::OnDrawCaptionButtonGlyph(CDC*, CZavuCaptionButton*, int, BOOL, BOOL, CPoint) {
    // TODO(looks): with the caption buttons of panes.
}

// ---- floating frames ----

COLORREF CZavuVisualManagerXP::OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd* miniFrame, BOOL active) {
    const CZavuGlobalData& data = GlobalData();
    if (HoldsToolBar(miniFrame)) {
        dc->FillRect(&rect, &m_brFloatToolBarBorder);
        return data.clrBarHilite;
    }
    if (IsTasksPaneFrame(miniFrame)) {
        FillSolid(dc, rect, data.clrBarFace);
        return data.clrBarText;
    }
    FillSolid(dc, rect, active ? data.clrActiveCaption : data.clrInactiveCaption);
    return active ? data.clrCaptionText : data.clrInactiveCaptionText;
}

void CZavuVisualManagerXP::OnDrawMiniFrameBorder(CDC* dc, CZavuMiniFrameWnd* miniFrame, CRect border,
                                                 CRect borderSizes) {
    if (!IsTasksPaneFrame(miniFrame)) {
        return CZavuVisualManager::OnDrawMiniFrameBorder(dc, miniFrame, border, borderSizes);
    }
    FillTwoToneBorder(dc, border, borderSizes, &m_brFloatToolBarBorder, &GlobalData().brLight);
}

void CZavuVisualManagerXP::OnDrawFloatingToolbarBorder(CDC* dc, CWnd*, CRect border, CRect borderSizes) {
    FillTwoToneBorder(dc, border, borderSizes, &m_brFloatToolBarBorder, &GlobalData().brBarFace);
}

void CZavuVisualManagerXP::OnDrawAppBarBorder(CDC* dc, CZavuAppBarWnd*, CRect border, CRect borderSizes) {
    FillTwoToneBorder(dc, border, borderSizes, &m_brFloatToolBarBorder, &GlobalData().brLight);
}

// ---- status bars and caption bars ----

void CZavuVisualManagerXP::OnDrawStatusBarPaneBorder(CDC* dc, CWnd*, CRect rect, UINT, UINT style) {
    if (style & CZavuStatusBarState::kNoBorders) {
        return;
    }
    if (style & CZavuStatusBarState::kPopOut) {
        CZavuDrawManager(*dc).HighlightRect(rect);
    }
    Outline(dc, rect, m_clrPaneBorder);
}

void CZavuVisualManagerXP::OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect) {
    const COLORREF own = FactsOf(captionBar).background;
    CZavuDrawManager(*dc).DrawRect(rect, ColorOr(own, ::GetSysColor(COLOR_INFOBK)),
                                   own == CLR_NONE ? GlobalData().clrBarShadow : Scaled(own, 80));
}

COLORREF CZavuVisualManagerXP::OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                                      BOOL highlighted, BOOL disabled, BOOL hasDropDown,
                                                      BOOL isCloseButton) {
    if (!FactsOf(captionBar).isMessageBar) {
        return CZavuVisualManager::OnFillCaptionBarButton(dc, captionBar, rect, pressed, highlighted, disabled,
                                                          hasDropDown, isCloseButton);
    }
    if (disabled) {
        return CLR_NONE;
    }
    if (highlighted) {
        OnFillHighlightedItem(dc, rect, &m_brHighlight, nullptr);
        return TextColorOn(m_clrHighlight);
    }
    if (!isCloseButton) {
        dc->FillRect(&rect, &m_brMenuLight);
    }
    return GlobalData().clrBarText;
}

void CZavuVisualManagerXP::OnDrawCaptionBarButtonBorder(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                                        BOOL highlighted, BOOL disabled, BOOL hasDropDown,
                                                        BOOL isCloseButton) {
    if (!FactsOf(captionBar).isMessageBar) {
        CZavuVisualManager::OnDrawCaptionBarButtonBorder(dc, captionBar, rect, pressed, highlighted, disabled,
                                                         hasDropDown, isCloseButton);
    } else if (highlighted || !isCloseButton) {
        Outline(dc, rect, highlighted ? m_clrHighlightBorder : GlobalData().clrBarDkShadow);
    }
}

// ---- the tasks pane ----

void CZavuVisualManagerXP::OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL) {
    DrawLine(dc, rect.TopLeft(), {rect.right, rect.top}, GlobalData().clrBarShadow);
}

void CZavuVisualManagerXP::OnDrawTasksGroupAreaBorder(CDC*, CRect, BOOL, BOOL) {}

void CZavuVisualManagerXP::OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted) {
    const COLORREF window = GlobalData().clrWindow;
    FillSolid(dc, CRect(rect.left, rect.top - extendUp, rect.right, rect.bottom), window);
    if (highlighted) {
        CZavuDrawManager(*dc).DrawRect(rect, m_clrHighlight, m_clrHighlightBorder);
    }
    DrawGlyphOn(dc, glyph, rect, highlighted ? m_clrHighlight : window);
}
