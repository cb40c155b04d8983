// Captions of panes, floating frames, status and caption bars, the outlook bar and the tasks pane.

#include "uilib/docking/bars/BaseControlBar.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/BarKind.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TaskGroups.h"

using Align = CZavuToolBarImages::Align;

// Shared by OnFillBarCaption and OnFillMiniFrameCaption, so that docked and floating panes match.
// An active caption pairs its colour with a scaling by 95, an inactive one puts a scaling by 115
// before its own. Returns the text colour that goes with the fill.
COLORREF CZavuVisualManager2007::FillPaneCaption(CDC* dc, const CRect& rect, BOOL active) const {
    const CZavuGlobalData& data = GlobalData();
    active ? FillUpwards(dc, rect, data.clrActiveCaption, Scaled(data.clrActiveCaption, 95))
           : FillUpwards(dc, rect, Scaled(data.clrInactiveCaption, 115), data.clrInactiveCaption);
    return active ? data.clrCaptionText : data.clrInactiveCaptionText;
}

COLORREF CZavuVisualManager2007::OnFillBarCaption(CDC* dc, CZavuBaseControlBar* bar, BOOL active, CRect caption,
                                                  CRect buttons) {
    // A null bar is passed on to the fallback, and so is a bar with dialog colours. The test for
    // null must stand before the call on bar.
    if (!CanDrawStyleImages() || !bar || bar->HasDialogColors()) {
        return CZavuVisualManager2003::OnFillBarCaption(dc, bar, active, caption, buttons);
    }
    // The caption grows two rows downwards before it is outlined.
    caption.bottom += 2;
    Outline(dc, caption, GlobalData().clrBarFace);
    // Shrinks the left, top and right sides but not the bottom, so the gradient covers the lower
    // edge of the outline. A caption from (0, 0) to (100, 20) is outlined down to 22 and then
    // filled from (1, 1) to (99, 22).
    caption.DeflateRect(1, 1, 1, 0);
    return FillPaneCaption(dc, caption, active);
}

CBrush* CZavuVisualManager2007::GetBarSeparatorBrush(CWnd* bar, COLORREF* lineColor) {
    // Has to run first: it may write to lineColor itself, and this look's colour is meant to win.
    // The pointer may be null, in which case just the brush is returned.
    CBrush* const brush = CZavuVisualManagerXP::GetBarSeparatorBrush(bar, lineColor);
    if (CanDrawStyleImages() && lineColor) {
        *lineColor = GlobalData().clrBarDkShadow;
    }
    return brush;
}

// ---- floating frames ----

COLORREF CZavuVisualManager2007::OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd* miniFrame,
                                                        BOOL active) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManagerXP::OnFillMiniFrameCaption(dc, rect, miniFrame, active);
    }
    // Frames that hold a toolbar get one flat colour whether active or not; the other frames share
    // the gradient of docked panes.
    if (!HoldsToolBar(miniFrame)) {
        return FillPaneCaption(dc, rect, active);
    }
    dc->FillRect(&rect, &GlobalData().brInactiveCaption);
    return GlobalData().clrInactiveCaptionText;
}

void CZavuVisualManager2007::OnDrawMiniFrameBorder(CDC* dc, CZavuMiniFrameWnd* miniFrame, CRect border,
                                                   CRect borderSizes) {
    // Just the frame of a tasks pane has a border of its own here. Other floating frames keep the
    // one of the XP look.
    if (!CanDrawStyleImages() || !IsTasksPaneFrame(miniFrame)) {
        return CZavuVisualManagerXP::OnDrawMiniFrameBorder(dc, miniFrame, border, borderSizes);
    }
    FillTwoToneBorder(dc, border, borderSizes, &m_brFloatToolBarBorder, &GlobalData().brBarFace);
}

// ---- status bars ----

void CZavuVisualManager2007::OnDrawStatusBarPaneBorder(CDC* dc, CWnd* statusBar, CRect rect, UINT id, UINT style) {
    if (!CanDraw(m_imgStatusBarPaneBorder)) {
        CZavuVisualManager2003::OnDrawStatusBarPaneBorder(dc, statusBar, rect, id, style);
    } else if (!(style & CZavuStatusBarState::kStretch) || !CZavuStatusBarState::Of(statusBar).IsStretchPaneOpen()) {
        // Adding a size moves the rectangle, here one pixel to the right, without changing its
        // width. The image keeps to the far side and is stretched in height.
        m_imgStatusBarPaneBorder.DrawInRect(dc, rect + CSize(1, 0), 0, Align::Far, Align::Stretch);
    }
}

COLORREF CZavuVisualManager2007::GetStatusBarPaneTextColor(CWnd* statusBar, const CZavuPaneState& pane) {
    // Depends on the skin of the background rather than on CanDrawStyleImages() directly, as these
    // text colours are meant to be read on that background.
    if (!CanDraw(m_ctrlStatusBarBack)) {
        return CZavuVisualManager2003::GetStatusBarPaneTextColor(statusBar, pane);
    }
    // Being disabled outranks the pane's own text colour; that one in turn outranks the default of
    // the look.
    return pane.style & CZavuStatusBarState::kDisabled ? m_clrStatusBarTextDisabled
                                                       : ColorOr(pane.textColor, m_clrStatusBarText);
}

void CZavuVisualManager2007::OnDrawSizeGripGlyph(CDC* dc, CWnd* statusBar, CRect rect) {
    if (!CanDraw(m_imgStatusBarSizeBox)) {
        return CZavuVisualManager2003::OnDrawSizeGripGlyph(dc, statusBar, rect);
    }
    // As a piece, which turns over with the layout and so stays in its corner.
    const CSize size = m_imgStatusBarSizeBox.GetImageSize();
    // Takes the whole first image and sets it into the lower right corner: a grip of 12 by 12 in a
    // rectangle that ends at (300, 20) starts at (288, 8).
    m_imgStatusBarSizeBox.DrawPiece(dc, CRect(rect.BottomRight() - size, size), 0, CRect(CPoint(0, 0), size));
}

// ---- caption bars ----

COLORREF CZavuVisualManager2007::GetCaptionBarTextColor(CZavuCaptionBar* captionBar) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::GetCaptionBarTextColor(captionBar);
    }
    return FactsOf(captionBar).isMessageBar ? m_clrCaptionBarTextMessage : m_clrCaptionBarText;
}

void CZavuVisualManager2007::OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawCaptionBarInfoArea(dc, captionBar, rect);
    }
    // CLR_NONE means that the bar has no colour of its own. It is a marker and must not reach
    // Scaled, hence the tests before both scalings below.
    const COLORREF own = FactsOf(captionBar).background;
    FillUpwards(dc, rect, ColorOr(own, GlobalData().clrBarFace), own == CLR_NONE ? kWhiteColor : Scaled(own, 150));
    Outline(dc, rect, own == CLR_NONE ? GlobalData().clrBarDkShadow : Scaled(own, 80));
}

COLORREF CZavuVisualManager2007::OnFillCaptionBarButton(CDC* dc, CZavuCaptionBar* captionBar, CRect rect, BOOL pressed,
                                                        BOOL highlighted, BOOL disabled, BOOL hasDropDown,
                                                        BOOL isCloseButton) {
    // Runs in each case because it paints the button; the rest of the method just decides on the
    // text colour.
    const COLORREF textColor = CZavuVisualManagerXP::OnFillCaptionBarButton(dc, captionBar, rect, pressed, highlighted,
                                                                            disabled, hasDropDown, isCloseButton);
    if (!CanDrawStyleImages() || !FactsOf(captionBar).isMessageBar || highlighted) {
        return textColor;
    }
    // The cross stands on the bar's own ground.
    return isCloseButton ? textColor : m_textMenu.normal;
}

// ---- the outlook bar ----

void CZavuVisualManager2007::OnFillOutlookPageButton(CDC* dc, CRect rect, BOOL highlighted, BOOL pressed,
                                                     COLORREF& textColor) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnFillOutlookPageButton(dc, rect, highlighted, pressed, textColor);
    }
    // Gives 0 for normal, 1 for highlighted, 2 for pressed and 3 for both. The images of the skin
    // and the table of gradients share this index, so their orders must stay the same.
    const int image = (pressed ? 2 : 0) + (highlighted ? 1 : 0);
    if (m_ctrlOutlookPageButton.IsValid()) {
        m_ctrlOutlookPageButton.Draw(dc, rect, image);
    } else {
        // The pressed row without highlight names its light shade first, unlike the other three,
        // so its gradient runs the other way.
        const Shades gradients[] = {{m_clrBarGradientDark, m_clrBarGradientLight},
                                    {m_clrHighlightGradientDark, m_clrHighlightGradientLight},
                                    {m_clrHighlightCheckedGradientLight, m_clrHighlightCheckedGradientDark},
                                    {m_clrHighlightDnGradientDark, m_clrHighlightDnGradientLight}};
        FillUpwards(dc, rect, gradients[image].start, gradients[image].finish);
    }
    // Pressed is asked first, so a button that is pressed and highlighted has the pressed text on
    // ground number 3.
    textColor = pressed       ? m_clrOutlookPageTextPressed
                : highlighted ? m_clrOutlookPageTextHighlighted
                              : m_clrOutlookPageText;
}

void CZavuVisualManager2007::OnDrawOutlookPageButtonBorder(CDC* dc, CRect& rect, BOOL highlighted, BOOL pressed) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawOutlookPageButtonBorder(dc, rect, highlighted, pressed);
    }
    // rect belongs to the caller and is a reference, so the frame is drawn from a copy and the
    // caller's rectangle stays as it was.
    CRect frame = rect;
    DrawFrame(dc, frame, GlobalData().clrBtnHilite, m_clrToolBarBottomLine);
}

void CZavuVisualManager2007::OnDrawOutlookBarSplitter(CDC* dc, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawOutlookBarSplitter(dc, rect);
    }
    // A valid skin draws the whole splitter. Without one it is built up in order: gradient, grip,
    // then a line along the top and bottom edges.
    if (m_ctrlOutlookSplitter.IsValid()) {
        return m_ctrlOutlookSplitter.Draw(dc, rect);
    }
    FillUpwards(dc, rect, m_clrCaptionBarGradientDark, m_clrCaptionBarGradientLight);
    m_imgTear.DrawInRect(dc, rect + CSize(0, 1), 0, Align::Center, Align::Center);
    for (const int y : {rect.top, rect.bottom - 1}) {
        DrawLine(dc, {rect.left, y}, {rect.right, y}, m_clrToolBarBottomLine);
    }
}

void CZavuVisualManager2007::OnFillOutlookBarCaption(CDC* dc, CRect rect, COLORREF& textColor) {
    // Paints the caption in both looks and sets textColor, so the colour of this look has to be
    // assigned afterwards.
    CZavuVisualManager2003::OnFillOutlookBarCaption(dc, rect, textColor);
    if (CanDrawStyleImages()) {
        textColor = m_clrOutlookCaptionText;
    }
}

// ---- the tasks pane ----

void CZavuVisualManager2007::OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted,
                                                     BOOL pressed, BOOL canCollapse) {
    const TaskCaption& colors = group->m_bSpecial ? m_taskCaptionSpecial : m_taskCaption;
    const Shades& shades = highlighted ? colors.highlighted : colors.normal;
    // Colours are looked up by kind and by highlight before this test, since a start of CLR_NONE
    // marks a state without colours. One state of a group may thus be drawn here and another by
    // the fallback.
    if (!CanDrawStyleImages() || shades.start == CLR_NONE) {
        return CZavuVisualManager2003::OnDrawTasksGroupCaption(dc, group, highlighted, pressed, canCollapse);
    }
    constexpr int kIndent = 5;
    const COLORREF barText = GlobalData().clrBarText;
    // A copy of the group's rectangle: the change to bottom further down must not reach the group.
    CRect rect = group->m_rectCaption;
    TaskGroupCaption caption(*this, dc, *group, highlighted, pressed, canCollapse);
    // Groups in a toolbox leave here, with a band, a box to expand them and a label in the bar's
    // text colour, but without the arrow.
    if (caption.IsInToolBox()) {
        caption.FillToolBoxBand(m_clrToolBarGradientDark);
        caption.DrawExpandBox(CLR_NONE);
        Outline(dc, rect, m_clrTaskPaneGroupBorder);
        return caption.DrawLabel(barText);
    }
    IsOldStyleType() ? FillUpwards(dc, rect, shades.finish, shades.start)
                     : FillThereAndBack(dc, rect, shades.start, shades.finish, FALSE);
    // The outline reaches one row below the fill: a caption filled from 0 to 25 is outlined from 0
    // to 26.
    ++rect.bottom;
    Outline(dc, rect, m_clrTaskPaneGroupBorder);
    // Falls back to the bar's text colour when the caption yields no colour. The label and the
    // arrow share the result.
    const COLORREF label = ColorOr(caption.TextColor(colors.text.normal, colors.text.highlighted), barText);
    caption.DrawLabel(label, DT_END_ELLIPSIS, kIndent);
    caption.DrawArrow(label);
}

void CZavuVisualManager2007::OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted,
                                        BOOL selected) {
    // Tasks other than separators go to the 2003 look in full.
    if (!CanDrawStyleImages() || !task->m_bSeparator) {
        return CZavuVisualManager2003::OnDrawTask(dc, task, imageList, highlighted, selected);
    }
    // The line is one pixel high and lies at the middle. The division drops the half: for a task
    // from 10 to 17 it covers 13 to 14.
    const int y = task->m_rect.CenterPoint().y;
    FillThereAndBack(dc, CRect(task->m_rect.left, y, task->m_rect.right, y + 1), m_clrTaskPaneGroupAreaLight,
                     m_clrTaskPaneGroupBorder, FALSE);
}

void CZavuVisualManager2007::OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL special) {
    if (!CanDrawStyleImages() || !special || m_taskAreaSpecial.start == CLR_NONE) {
        return CZavuVisualManager2003::OnFillTasksGroupInterior(dc, rect, special);
    }
    // Without a second colour the first is used twice, which makes the area plain.
    FillUpwards(dc, rect, m_taskAreaSpecial.start, ColorOr(m_taskAreaSpecial.finish, m_taskAreaSpecial.start));
}

void CZavuVisualManager2007::OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph,
                                                         BOOL highlighted) {
    if (!CanDraw(m_ctrlTaskScrollBtn)) {
        return CZavuVisualManager2003::OnDrawTasksPaneScrollButton(dc, rect, extendUp, glyph, highlighted);
    }
    // Stretches the button by one row at the top; the glyph is centred in the taller rectangle.
    // extendUp is left to the fallback.
    --rect.top;
    m_ctrlTaskScrollBtn.Draw(dc, rect, highlighted ? kSkinHot : kSkinNormal);
    CZavuMenuImages::DrawCentered(dc, glyph, rect);
}
