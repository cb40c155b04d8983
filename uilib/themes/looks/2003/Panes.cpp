// Captions of panes, status bars, the outlook bar and the tasks pane.

#include "uilib/docking/autohide/AutoHideButton.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/themes/looks/2003/ThemeParts.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/BarKind.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TabShapes.h"
#include "uilib/themes/looks/TaskGroups.h"

// Paints captions, status bar parts, the outlook bar and the tasks pane, using vertical or
// horizontal gradients from the manager's colour members. Methods typically test for full colours
// or a theme handle first and otherwise pass the call to a base class. Several fills also report
// the text colour that suits them, by return value or through a reference, and the caller should
// draw its text with that. Task group captions go through a helper object that carries the drawing
// state from the background to the label and arrow.
COLORREF CZavuVisualManager2003::OnFillBarCaption(CDC* dc, CZavuBaseControlBar* bar, BOOL active, CRect caption,
                                                  CRect buttons) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnFillBarCaption(dc, bar, active, caption, buttons);
    }
    active ? FillUpwards(dc, caption, m_clrHighlightGradientDark, m_clrHighlightGradientLight)
           : FillLikeToolBar(dc, caption);
    return GlobalData().clrBarText;
}

void CZavuVisualManager2003::OnFillAutoHideButton(CDC* dc, CRect rect, CZavuAutoHideButton* autoHideButton) {
    // The null test must come first, since the code below asks the button for its state and
    // direction. A null button is left to the base class.
    if (!autoHideButton || !GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnFillAutoHideButton(dc, rect, autoHideButton);
    }
    const bool isActive = autoHideButton->IsPaneOut();
    // The gradient follows the button's direction, and a button whose pane is out takes the
    // highlight colours in place of the bar colours.
    CZavuDrawManager(*dc).FillGradient(rect, isActive ? m_clrHighlightGradientLight : m_clrBarGradientLight,
                                       isActive ? m_clrHighlightGradientDark : m_clrBarGradientDark,
                                       autoHideButton->IsHorizontal());
}

void CZavuVisualManager2003::OnFillCaptionBarBackground(CDC* dc, CZavuCaptionBar* captionBar, CRect rect,
                                                        COLORREF borderColor, BOOL flat) {
    const CZavuGlobalData& data = GlobalData();
    // A border colour given by the caller fills the whole bar. Otherwise the fill depends on
    // whether the bar uses dialog colours.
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
    // The themed drawing reports whether it did the job, and the plain bar of the base class is
    // drawn only when it did not.
    if (!DrawProgressBarThemed(dc, statusBar, rect, total, current, barColor, barEndColor, textColor, showText)) {
        CZavuVisualManager::OnDrawStatusBarProgress(dc, statusBar, rect, total, current, barColor, barEndColor,
                                                    textColor, showText);
    }
}

void CZavuVisualManager2003::OnDrawSizeGripGlyph(CDC* dc, CWnd* statusBar, CRect rect) {
    if (!m_hThemeScrollBar) {
        return CZavuVisualManager::OnDrawSizeGripGlyph(dc, statusBar, rect);
    }
    // The grip sits in the corner where lines end, so a right-to-left layout needs the
    // left-aligned variant of the theme part.
    DrawPart(m_hThemeScrollBar, dc, SBP_SIZEBOX, GlobalData().bIsRTL ? SZB_LEFTALIGN : SZB_RIGHTALIGN, rect);
}

// ---- the outlook bar ----

void CZavuVisualManager2003::OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed,
                                                     COLORREF& textColor) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnFillOutlookPageButton(dc, rect, highlighted, pressed, textColor);
    }
    // The table is indexed by pressed, then highlighted, and each entry holds the bottom colour
    // followed by the top one. A pressed button without highlight reads entry [1][0], light at the
    // bottom and dark at the top; with highlight the two change places.
    const COLORREF gradients[2][2][2] = {
        {{m_clrBarGradientDark, m_clrBarGradientLight}, {m_clrHighlightGradientDark, m_clrHighlightGradientLight}},
        {{m_clrHighlightDnGradientLight, m_clrHighlightDnGradientDark},
         {m_clrHighlightDnGradientDark, m_clrHighlightDnGradientLight}}};
    // A BOOL may hold any nonzero value for true, so comparing with FALSE turns it into an index
    // of 0 or 1 and keeps the lookup inside the table.
    const auto& [bottom, top] = gradients[pressed != FALSE][highlighted != FALSE];
    FillUpwards(dc, rect, bottom, top);
    textColor = GlobalData().clrBtnText;
}

void CZavuVisualManager2003::OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawOutlookPageButtonBorder(dc, rect, highlighted, pressed);
    }
    // The rectangle arrives by reference, so the frame is drawn from a copy and the caller's
    // rectangle keeps its value.
    CRect frame = rect;
    DrawFrame(dc, frame, GlobalData().clrBtnHilite, m_clrGripperDots);
}

void CZavuVisualManager2003::OnDrawOutlookBarSplitter(CDC* dc, CRect rect) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawOutlookBarSplitter(dc, rect);
    }
    constexpr int kDots = 10;
    FillUpwards(dc, rect, m_clrCaptionBarGradientDark, m_clrCaptionBarGradientLight);
    const CZavuGlobalData& data = GlobalData();
    // The pitch is the distance from one dot to the next, and a dot is half as wide. At a scale of
    // 1 and a height of 9 the pitch is 6 and a dot measures 3 by 3. The row starts 30 pixels left
    // of the centre, half of ten pitches.
    const int pitch = rect.Height() - data.Scale(3);
    const int highlight = data.Scale(1);
    CRect dot(CPoint(rect.CenterPoint().x - pitch * kDots / 2, rect.top + data.Scale(2)), CSize(pitch / 2, pitch / 2));
    for (int i = 0; i < kDots; ++i, dot.OffsetRect(pitch, 0)) {
        // The light copy is shifted down and to the right and must be painted first. The dark dot
        // then covers the overlap and leaves a light rim at its lower right.
        FillSolid(dc, dot + CSize(highlight, highlight), data.clrBtnHilite);
        FillSolid(dc, dot, m_clrGripperDots);
    }
}

void CZavuVisualManager2003::OnFillOutlookBarCaption(CDC* dc, CRect rect, COLORREF& textColor) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnFillOutlookBarCaption(dc, rect, textColor);
    }
    FillUpwards(dc, rect, m_clrCaptionBarGradientDark, m_clrCaptionBarGradientLight);
    // The text colour goes back through the reference, so the caption text should be drawn after
    // this call.
    textColor = GlobalData().clrBarHilite;
}

// ---- the tasks pane ----

void CZavuVisualManager2003::OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted,
                                                     BOOL pressed, BOOL canCollapse) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawTasksGroupCaption(dc, group, highlighted, pressed, canCollapse);
    }
    TaskGroupCaption caption(*this, dc, *group, highlighted, pressed, canCollapse);
    // Inside a toolbox the group gets a plain band with an expand box, and the method ends here
    // without the rounded shape or the arrow.
    if (caption.IsInToolBox()) {
        caption.FillToolBoxBand(m_clrToolBarGradientDark);
        caption.DrawExpandBox(CLR_NONE);
        return caption.DrawLabel(GlobalData().clrBarText);
    }
    {
        const CRect rect = group->m_rectCaption;
        const auto [left, top, right, bottom] = static_cast<RECT>(rect);
        // The polygon cuts only the top left corner, in steps from 4 pixels down the side to 4
        // pixels along the top. The top right corner stays square.
        const CPoint rounded[] = {{left, bottom},  {left, top + 4}, {left + 1, top + 2}, {left + 2, top + 1},
                                  {left + 4, top}, {right, top},    {right, bottom}};
        // The block limits the clip to the gradient. The saved context is restored at its end,
        // before the label and arrow are drawn.
        const CZavuSavedDC saved(dc);
        ClipToPolygon(dc, rounded);
        // A special group runs from dark to light and an ordinary one from light to dark, so the
        // order of the arguments matters.
        group->m_bSpecial
            ? FillAcross(dc, rect, m_clrTaskPaneGroupCaptionSpecialDark, m_clrTaskPaneGroupCaptionSpecialLight)
            : FillAcross(dc, rect, m_clrTaskPaneGroupCaptionLight, m_clrTaskPaneGroupCaptionDark);
    }
    // On a special caption the label colour is checked against the dark end of the gradient, with
    // the group border colour as the preferred choice. The same colour is passed for both states,
    // so highlighting does not change it.
    const COLORREF usual = group->m_bSpecial
                               ? ReadableOn(m_clrTaskPaneGroupCaptionSpecialDark, m_clrTaskPaneGroupBorder)
                               : m_clrTaskHotText;
    const COLORREF label = caption.TextColor(usual, usual);
    caption.DrawLabel(label);
    caption.DrawArrow(label);
}

void CZavuVisualManager2003::OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted,
                                        BOOL selected) {
    if (!task->m_bSeparator) {
        return CZavuVisualManagerXP::OnDrawTask(dc, task, imageList, highlighted, selected);
    }
    // Only separators are drawn here, as one line through the vertical middle of the task's
    // rectangle. Other tasks are left to the base class.
    const int y = task->m_rect.CenterPoint().y;
    DrawLine(dc, {task->m_rect.left, y}, {task->m_rect.right, y}, ColorOf(m_penSeparator));
}

void CZavuVisualManager2003::OnFillTasksPaneBackground(CDC* dc, CRect rect) {
    GlobalData().HasFullColors() ? FillUpwards(dc, rect, m_clrTaskPaneGradientDark, m_clrTaskPaneGradientLight)
                                 : CZavuVisualManager::OnFillTasksPaneBackground(dc, rect);
}

void CZavuVisualManager2003::OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL special) {
    if (!GlobalData().HasFullColors()) {
        CZavuVisualManagerXP::OnFillTasksGroupInterior(dc, rect, special);
    } else if (special) {
        // A special group's interior reuses the colours of its caption, so changing those members
        // changes both.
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
    // The background reaches extendUp pixels above the button: with a top of 20 and a value of 3
    // it starts at 17. The highlight, outline and glyph keep to the button itself.
    FillSolid(dc, CRect(rect.left, rect.top - extendUp, rect.right, rect.bottom), data.clrBarFace);
    if (highlighted) {
        FillSolid(dc, rect, data.HasFullColors() ? GetHotColor() : data.clrWindow);
    }
    Outline(dc, rect, highlighted ? m_clrHighlightBorder : data.clrBarShadow);
    CZavuMenuImages::DrawCentered(dc, glyph, rect);
}
