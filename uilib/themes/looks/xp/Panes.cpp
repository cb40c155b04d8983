// Captions of panes with their buttons, floating frames, and status bars.

#include "uilib/controls/dialogs/CaptionButton.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/panes/tasks/TasksPane.h"
#include "uilib/themes/looks/BarKind.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TaskGroups.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"

// Paints the captions, buttons and borders of panes, floating frames, status bars, caption bars
// and the tasks pane. The fill methods put down a ground and return the text colour that belongs
// on it, so the caller draws its text afterwards. Glyphs are drawn after their ground, and mostly
// get a colour chosen to suit it. Frames and bars that this look does not treat specially go to
// the base class, as do caption buttons without full colours.
COLORREF CZavuVisualManagerXP::OnFillBarCaption(CDC* dc, CZavuBaseControlBar*, BOOL active, CRect caption, CRect) {
    const CZavuGlobalData& data = GlobalData();
    if (active) {
        // Cancels the deflation in the fill below. A caption (10, 10, 100, 30) is filled
        // completely when active, with its outline one pixel further out at (9, 9, 101, 31). When
        // inactive the outline is on the caption itself and the fill is (11, 11, 99, 29).
        caption.InflateRect(1, 1);
    }
    FillSolid(dc, Deflated(caption, 1, 1), active ? data.clrActiveCaption : data.clrBarFace);
    OutlineRounded(dc, caption, active ? data.clrBarLight : data.clrBarShadow, 2);
    return active ? data.clrCaptionText : data.clrBarText;
}

void CZavuVisualManagerXP::OnDrawCaptionButton(CDC* dc, CZavuCaptionButton* captionButton, BOOL active, BOOL horizontal,
                                               BOOL maximized, BOOL disabled, int image) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManager::OnDrawCaptionButton(dc, captionButton, active, horizontal, maximized, disabled,
                                                       image);
    }
    const CRect rect = captionButton->GetRect();
    const bool isHot = captionButton->m_bHasFocus || captionButton->m_bMenuDropped;
    if (captionButton->m_bPressed || isHot) {
        // From here on the parameter means that the button is held down, no longer that the
        // caption is active. It selects the highlight colour and the glyph's default set. A button
        // that is neither pressed nor hot skips this and keeps the caller's value, so its glyph
        // follows the caption.
        active = captionButton->m_bPressed && isHot && !disabled;
        if (!disabled) {
            CZavuDrawManager(*dc).DrawRect(rect, HighlightColor(active), GlobalData().clrBarDkShadow);
        }
    }
    // An image of -1 asks the button for its own icon. If that is -1 as well, no glyph is drawn.
    if (const int glyph = image == -1 ? captionButton->GetIconID(horizontal, maximized) : image; glyph != -1) {
        // The space left over is halved to centre the glyph: a button of 18 by 18 with a glyph of
        // 9 by 9 leaves 9, which gives an offset of 4.
        const CSize room = rect.Size() - CZavuMenuImages::Size();
        OnDrawCaptionButtonGlyph(dc, captionButton, glyph, active, disabled,
                                 rect.TopLeft() + CSize(room.cx / 2, room.cy / 2));
    }
}

void CZavuVisualManagerXP::OnDrawCaptionButtonGlyph(CDC* dc, CZavuCaptionButton* captionButton, int glyph, BOOL active,
                                                    BOOL disabled, CPoint topLeft) {
    // The default, used when no case below applies. Being disabled outweighs everything else, then
    // comes the pressed or focused state, whose set must suit the highlight painted by
    // OnDrawCaptionButton, and then the button's own glyph colour.
    int colorSet = active ? CZavuMenuImages::kWhite : CZavuMenuImages::kBlack;
    if (disabled) {
        colorSet = CZavuMenuImages::kGray;
    } else if (captionButton->m_bPressed || captionButton->m_bHasFocus) {
        colorSet = CZavuMenuImages::GetSetForBackground(HighlightColor(captionButton->m_bPressed));
    } else if (captionButton->m_clrGlyph != CLR_NONE) {
        colorSet = CZavuMenuImages::GetSetForBackground(captionButton->m_clrGlyph, FALSE);
    }
    CZavuMenuImages::Draw(dc, glyph, topLeft, colorSet);
}

void CZavuVisualManagerXP::OnDrawDockingBarScrollButton(CDC* dc, CZavuDockingBarScrollButton* scrollButton) {
    const CRect rect = scrollButton->GetRect();
    // Down needs both flags, lit needs just one. A button that is pressed while it has lost the
    // focus flag keeps the highlight, but in its lighter form of not being down.
    const bool isDown = scrollButton->m_bPressed && scrollButton->m_bHasFocus;
    const bool isLit = scrollButton->m_bPressed || scrollButton->m_bHasFocus;
    isLit ? DrawHighlight(dc, rect, HighlightBrush(isDown))
          : CZavuDrawManager(*dc).DrawRect(rect, m_clrScrollButtonFace, m_clrScrollButtonBorder);
    // Names the same ground that was painted above; if one changes, the other has to follow.
    DrawGlyphOn(dc, scrollButton->GetIconID(FALSE, FALSE), rect,
                isLit ? HighlightColor(isDown) : m_clrScrollButtonFace);
}

// ---- floating frames ----

COLORREF CZavuVisualManagerXP::OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd* miniFrame, BOOL active) {
    const CZavuGlobalData& data = GlobalData();
    // The kind of content is tested before the active state, so frames with a toolbar or a tasks
    // pane look the same whether active or not.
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
    // Differs from the app bar's border in the second brush alone, which is the bar's face instead
    // of the light one.
    FillTwoToneBorder(dc, border, borderSizes, &m_brFloatToolBarBorder, &GlobalData().brBarFace);
}

void CZavuVisualManagerXP::OnDrawAppBarBorder(CDC* dc, CZavuAppBarWnd*, CRect border, CRect borderSizes) {
    FillTwoToneBorder(dc, border, borderSizes, &m_brFloatToolBarBorder, &GlobalData().brLight);
}

// ---- status bars and caption bars ----

void CZavuVisualManagerXP::OnDrawStatusBarPaneBorder(CDC* dc, CWnd*, CRect rect, UINT, UINT style) {
    // Tested first, so this flag wins when both are set.
    if (style & CZavuStatusBarState::kNoBorders) {
        return;
    }
    if (style & CZavuStatusBarState::kPopOut) {
        CZavuDrawManager(*dc).HighlightRect(rect);
    }
    // Comes after the highlight, which would otherwise change the outline's colour.
    Outline(dc, rect, m_clrPaneBorder);
}

void CZavuVisualManagerXP::OnDrawCaptionBarInfoArea(CDC* dc, CZavuCaptionBar* captionBar, CRect rect) {
    // CLR_NONE means that the bar has no background of its own. The area then takes the system's
    // tooltip colour with the bar's shadow as border; otherwise the border is derived from the
    // bar's colour, so that the two match.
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
        // Nothing has been painted, and CLR_NONE says that there is no text colour to go with it.
        return CLR_NONE;
    }
    if (highlighted) {
        OnFillHighlightedItem(dc, rect, &m_brHighlight, nullptr);
        return TextColorOn(m_clrHighlight);
    }
    // A close button at rest gets no ground, so the bar shows through.
    // OnDrawCaptionBarButtonBorder leaves out its outline under the same condition.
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

void CZavuVisualManagerXP::OnDrawTasksGroupCaption(CDC* dc, CZavuTasksPaneGroup* group, BOOL highlighted, BOOL pressed,
                                                   BOOL canCollapse) {
    const CZavuGlobalData& data = GlobalData();
    const CRect rect = group->m_rectCaption;
    // Holds the state of this one caption; the label, the expand box and the arrow are all drawn
    // through it or chosen by it.
    TaskGroupCaption caption(*this, dc, *group, highlighted, pressed, canCollapse);
    COLORREF textColor = caption.TextColor(data.clrWindowText, data.clrWindowText);
    if (caption.IsInToolBox()) {
        // One pixel is left free at the left, the right and the bottom, but not at the top.
        FillSolid(dc, CRect(rect.left + 1, rect.top, rect.right - 1, rect.bottom - 1),
                  data.IsHighContrast() ? data.clrWindow : data.clrBarShadow);
        caption.DrawExpandBox(m_bExtendedLook ? CLR_NONE : data.clrBarFace);
        // The window colour shows up against the shadow fill. In high contrast the fill is itself
        // the window colour, so text in it would vanish, and the caption's own colour stays.
        textColor = data.IsHighContrast() ? textColor : data.clrWindow;
    }
    caption.DrawLabel(textColor, 0);

    const CSize size = CZavuMenuImages::Size();
    // A caption smaller than the glyph in either direction goes without its arrow.
    if (caption.HasArrow() && size.cx <= rect.Width() && size.cy <= rect.Height()) {
        // Sits in the bottom right corner: a caption that ends at (200, 30) with a glyph of 9 by 9
        // gives (191, 21, 200, 30).
        const CRect box(rect.BottomRight() - size, size);
        if (highlighted) {
            CZavuDrawManager(*dc).DrawRect(box, m_clrHighlight, data.clrHilite);
        }
        CZavuMenuImages::Draw(dc, caption.ArrowGlyph(), box.TopLeft());
    }
}

void CZavuVisualManagerXP::OnDrawTask(CDC* dc, CZavuTasksPaneTask* task, CImageList* imageList, BOOL highlighted,
                                      BOOL selected) {
    if (task->m_bSeparator) {
        // A separator is a single line through the middle of its rectangle, and the task drawing
        // below is skipped.
        const int y = task->m_rect.CenterPoint().y;
        return DrawLine(dc, {task->m_rect.left, y}, {task->m_rect.right, y}, GlobalData().clrBarShadow);
    }
    // Lends the task this look's hot colour for the length of the base call, unless the task has
    // one of its own. It has to be a named variable: a temporary would be gone before that call.
    const CZavuScopedValue hot(task->m_clrTextHot, ColorOr(task->m_clrTextHot, m_clrTaskHotText));
    CZavuVisualManager::OnDrawTask(dc, task, imageList, highlighted, selected);
}

void CZavuVisualManagerXP::OnFillTasksGroupInterior(CDC* dc, CRect rect, BOOL) {
    // The interior itself is not filled; a line along the top is all that is drawn.
    DrawLine(dc, rect.TopLeft(), {rect.right, rect.top}, GlobalData().clrBarShadow);
}

// The empty body replaces the base class's drawing, so the group area gets no border.
void CZavuVisualManagerXP::OnDrawTasksGroupAreaBorder(CDC*, CRect, BOOL, BOOL) {}

void CZavuVisualManagerXP::OnDrawTasksPaneScrollButton(CDC* dc, CRect rect, int extendUp, int glyph, BOOL highlighted) {
    const COLORREF window = GlobalData().clrWindow;
    // The fill alone reaches up by extendUp; the highlight and the glyph stay within the button.
    FillSolid(dc, CRect(rect.left, rect.top - extendUp, rect.right, rect.bottom), window);
    if (highlighted) {
        CZavuDrawManager(*dc).DrawRect(rect, m_clrHighlight, m_clrHighlightBorder);
    }
    DrawGlyphOn(dc, glyph, rect, highlighted ? m_clrHighlight : window);
}
