// Bars and their buttons.

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"

namespace {

using Align = CZavuToolBarImages::Align;

// Stands for no picture at all; OnFillButtonInterior leaves the bar's ground as it is when it gets
// this.
constexpr int kNoImage = -1;

// The enum follows the order of the pictures in m_ctrlToolBarBtn, so the two must change together.
// Disabled is tested before pressed and pressed before highlighted: a button that is checked and
// pressed gets picture 2, and one that is disabled without being checked gets none.
int ToolBarImageOf(UINT style, int state) {
    enum { kCheckedDisabled, kHot, kPressed, kChecked, kCheckedHot };
    const bool isChecked = (style & TBBS_CHECKED) != 0;
    if (style & TBBS_DISABLED) {
        return isChecked ? kCheckedDisabled : kNoImage;
    }
    if (style & TBBS_PRESSED) {
        return kPressed;
    }
    if (state == CZavuVisualManager::kStateHighlighted) {
        return isChecked ? kCheckedHot : kHot;
    }
    // A checked button shows kChecked when the state passed in is kStatePressed although its style
    // lacks TBBS_PRESSED. An unchecked button in that state gets no picture.
    return isChecked && state == CZavuVisualManager::kStatePressed ? kChecked : kNoImage;
}

}  // namespace

// ---- grounds ----

void CZavuVisualManager2007::OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL nonClient) {
    // When this is false, the bar's kind is not asked for and Other takes its place, which is none
    // of the kinds named below, so the 2003 look does the fill.
    const bool isOwn = CanDrawStyleImages() && !IsReBarOrOnOne(bar) && !HasDialogColors(bar);
    const BarKind kind = isOwn ? KindOfBar(bar) : BarKind::Other;
    // A colour bar counts here only inside a dialog; elsewhere it goes on to the later tests.
    if (kind == BarKind::Calculator || (kind == BarKind::ColorBar && IsDialog(bar->GetParent()))) {
        dc->FillRect(&client, GetDialogBackgroundBrush(bar));
    } else if (kind == BarKind::MenuBar) {
        // The cast has no check of its own and relies on KindOfBar having answered MenuBar.
        const bool isHorizontal = (static_cast<CZavuToolBar*>(bar)->GetBarStyle() & CBRS_ORIENT_HORZ) != 0;
        FillThereAndBack(dc, client, isHorizontal ? m_clrMenuBarGradientDark : m_clrMenuBarGradientVertLight,
                         isHorizontal ? m_clrMenuBarGradientLight : m_clrMenuBarGradientVertDark, !isHorizontal);
    } else if (kind == BarKind::RibbonBar) {
        // Its tabs have the menu bar's colours.
        FillSolid(dc, client, m_clrMenuBarGradientDark);
    } else if (IsPopupBar(kind) && kind != BarKind::CalendarBar) {
        // A calendar bar is kept out of this branch even where IsPopupBar counts it, and ends in
        // the 2003 fill.
        FillPopupMenuBar(dc, bar, client);
    } else if ((kind == BarKind::StatusBar || kind == BarKind::RibbonStatusBar) && m_ctrlStatusBarBack.IsValid()) {
        FillStatusBar(dc, bar, client);
    } else if (kind == BarKind::OutlookToolBar) {
        m_ctrlOutlookBarBack.IsValid() ? m_ctrlOutlookBarBack.Draw(dc, client) : FillLikeToolBar(dc, client);
    } else if (kind == BarKind::ToolBox) {
        FillAcross(dc, client, m_clrToolBarGradientLight, m_clrToolBarGradientDark);
    } else {
        // Kinds whose skin is not valid arrive here too, such as a status bar without
        // m_ctrlStatusBarBack.
        CZavuVisualManager2003::OnFillBarBackground(dc, bar, client, clip, nonClient);
    }
}

// Paints in layers: the light ground over everything, then the gutter, then a line at the gutter's
// right edge. The order matters, since each layer covers part of the one before.
void CZavuVisualManager2007::FillPopupMenuBar(CDC* dc, CWnd* bar, const CRect& client) {
    dc->FillRect(&client, &m_brMenuLight);
    CRect gutter = GetGutter(bar, client);
    if (gutter.IsRectEmpty()) {
        return;
    }
    dc->FillRect(&gutter, &m_brBarBkgnd);
    constexpr int kLines = 2;
    // A gutter as high as the client area has the line inside it, a shorter one has it just
    // outside. With a right edge at 24, the line covers 22 to 24 in the first case and 24 to 26 in
    // the second.
    gutter.left = gutter.right - (gutter.Height() == client.Height() ? kLines : 0);
    gutter.right = gutter.left + kLines;
    DrawSeparatorLine(dc, gutter, FALSE);
}

// Takes the borders of the bar's parent, and when these are zero those of the top level frame,
// where g_pTopLevelFrame goes before the bar's own. Without a frame the result stays zero.
CSize CZavuVisualManager2007::GetBordersAround(const CWnd* bar) {
    const CSize border = CZavuGlobalUtils::GetSystemBorders(bar->GetParent());
    CFrameWnd* const frame = g_pTopLevelFrame ? g_pTopLevelFrame : bar->GetTopLevelFrame();
    return frame && border == CSize(0, 0) ? CZavuGlobalUtils::GetSystemBorders(frame) : border;
}

/// Its skin reaches under the frame, which draws the rest of it.
void CZavuVisualManager2007::FillStatusBar(CDC* dc, CWnd* bar, CRect client) {
    const CSize border = GetBordersAround(bar);
    const CZavuStatusBarState& state = CZavuStatusBarState::Of(bar);
    // With borders of 8, a client area of 400 by 22 at the origin becomes -8, 0, 408, 30; the
    // bottom stays at 22 when IsBottomFrame holds.
    client.InflateRect(border.cx, 0, border.cx, state.IsBottomFrame() ? 0 : border.cy);
    CRect extended;
    // Without an extended area the boundary is the right edge as widened above, so that the first
    // part takes the whole width.
    DrawStatusBarBack(dc, client, state.GetExtendedArea(extended) ? extended.left : client.right,
                      IsWindowActive(bar->GetParent()));
}

// ---- grippers and separators ----

void CZavuVisualManager2007::OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) {
    if (!CanDraw(m_imgGripper) || HasDialogColors(bar)) {
        return CZavuVisualManager2003::OnDrawBarGripper(dc, rect, horizontalBar, bar);
    }
    for (const CRect& dot : PlaceGripperDots(bar, rect, horizontalBar, m_imgGripper.GetImageSize())) {
        m_imgGripper.DrawInRect(dc, dot, 0);
    }
}

void CZavuVisualManager2007::OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) {
    // The test for a null bar has to stand before the call on it.
    if (!CanDrawStyleImages() || !bar || bar->HasDialogColors()) {
        return CZavuVisualManager2003::OnDrawSeparator(dc, bar, rect, horizontalBar);
    }
    const BarKind kind = KindOfBar(bar);
    if ((kind == BarKind::RibbonBar || (kind == BarKind::RibbonPopupBar && horizontalBar)) &&
        m_imgRibbonPanelSeparator.IsValid()) {
        // Between panels, and between the columns of a popup.
        rect.left = std::min<int>(rect.left, rect.right - m_imgRibbonPanelSeparator.GetImageSize().cx);
        // The left edge has been moved out where the rectangle was narrower than the picture: with
        // a right edge at 101 and a picture 2 wide, it lies at 99 or further left.
        m_imgRibbonPanelSeparator.DrawInRect(dc, rect, 0, Align::Center, Align::Center);
    } else if (kind == BarKind::RibbonStatusBar && m_imgStatusBarPaneBorder.IsValid()) {
        // A rectangle 12 high becomes 22 high, or 19 when IsBottomFrame holds, because the bottom
        // then grows by 2 instead of 5.
        rect.InflateRect(1, 5, 1, CZavuStatusBarState::Of(bar).IsBottomFrame() ? 2 : 5);
        m_imgStatusBarPaneBorder.DrawInRect(dc, rect, 0, Align::Far, Align::Stretch);
    } else if (IsPopupBar(kind)) {
        // The flag tells how the bar runs, and the line runs across it. So a bar that is not
        // horizontal has horizontal lines, and these are the ones that get indented.
        if (!horizontalBar) {
            IndentMenuSeparator(bar, rect, 0);
        }
        DrawPopupSeparator(dc, bar, rect, !horizontalBar);
    } else {
        // Takes a fifth off both ends of the line: one that is 100 long keeps the middle 60.
        rect.DeflateRect(horizontalBar ? 0 : rect.Width() / 5, horizontalBar ? rect.Height() / 5 : 0);
        DrawSeparatorWithPens(dc, rect, m_penBottomLineLight, m_penSeparatorLight, !horizontalBar);
    }
}

void CZavuVisualManager2007::DrawPopupSeparator(CDC* dc, CZavuBaseControlBar*, const CRect& rect, BOOL horizontal) {
    DrawSeparatorLine(dc, rect, horizontal);
}

// ---- buttons ----

/// Without any of them, buttons are those of the 2003 look, with its frames.
bool CZavuVisualManager2007::HasButtonSkins() const {
    return CanDraw(m_ctrlToolBarBtn) && m_ctrlMenuBarBtn.IsValid() && m_ctrlMenuItemBack.IsValid() &&
           m_ctrlMenuHighlighted[0].IsValid();
}

// Sorts buttons by the place they are in: menu bar, menu, colour bar, or any other bar, and each
// place has its own skin and its own order of states. Chevrons and the page buttons of an Outlook
// bar are left to the 2003 look.
void CZavuVisualManager2007::OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    const ToolButtonFacts is = FactsOf(button);
    const bool isPageButton = !is.hasMenu && is.bar == BarKind::OutlookToolBar;
    if (!HasButtonSkins() || is.chevron || isPageButton) {
        return CZavuVisualManager2003::OnFillButtonInterior(dc, button, rect, state);
    }
    if (is.isBeingCustomized) {
        return;
    }
    // The rectangle is a copy, so making it larger affects this drawing alone. The cast relies on
    // droppedFromBar being set for menu buttons only.
    if (is.droppedFromBar) {
        ExtendDroppedButtonRect(static_cast<CZavuToolbarMenuButton*>(button), rect);
    }
    const bool isDisabled = (is.style & TBBS_DISABLED) != 0;
    const bool isChecked = (is.style & TBBS_CHECKED) != 0;
    if (is.hasMenu && is.bar == BarKind::MenuBar) {
        if (state != kStateNormal) {
            m_ctrlMenuBarBtn.Draw(dc, rect, is.droppedFromBar ? 1 : 0);
        }
    } else if (is.menuItem) {
        // Checked goes before highlighted, so a checked item under the mouse keeps the ground of a
        // checked one.
        if (isChecked) {
            ++rect.bottom;
            m_ctrlMenuItemBack.Draw(dc, rect, isDisabled ? 1 : 0);
        } else if (state != kStateNormal) {
            m_ctrlMenuHighlighted[isDisabled].Draw(dc, rect);
        }
    } else if (is.bar == BarKind::ColorBar) {
        // Here the highlight goes before the check, the other way round than in menus, unless the
        // button is disabled.
        if (state == kStateHighlighted && !isDisabled) {
            m_ctrlMenuHighlighted[0].Draw(dc, rect);
        } else if (isChecked) {
            m_ctrlMenuItemBack.Draw(dc, rect, isDisabled ? 1 : 0);
        }
    } else if (const int image = ToolBarImageOf(is.style, state); image != kNoImage) {
        m_ctrlToolBarBtn.Draw(dc, rect, image);
    }
}

// The skins drawn by OnFillButtonInterior bring their own edges, so what is left to draw here is
// the shadow of a button whose menu is open.
void CZavuVisualManager2007::OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    if (!HasButtonSkins()) {
        CZavuVisualManager2003::OnDrawButtonBorder(dc, button, rect, state);
    } else if (const CZavuPopupMenu* const menu = GetDroppedMenu(button); menu && state != kStateNormal) {
        ExtendDroppedButtonRect(static_cast<CZavuToolbarMenuButton*>(button), rect);
        DrawDroppedButtonShadow(dc, rect, *menu);
    }
}

void CZavuVisualManager2007::OnDrawMenuButtonBorder(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect arrow, int state,
                                                    BOOL horizontalBar) {
    // Takes 2 pixels off both ends of the dividing side before the 2003 look draws it: an arrow
    // part 22 high is drawn 18 high in a horizontal bar.
    if (CanDrawStyleImages()) {
        arrow.DeflateRect(horizontalBar ? 0 : 2, horizontalBar ? 2 : 0);
    }
    CZavuVisualManager2003::OnDrawMenuButtonBorder(dc, menuButton, arrow, state, horizontalBar);
}

COLORREF CZavuVisualManager2007::GetToolbarButtonTextColor(CZavuToolbarButton* button, int state) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManagerXP::GetToolbarButtonTextColor(button, state);
    }
    const ToolButtonFacts is = FactsOf(button);
    // A button whose menu is open stays lit after its state has gone back to normal. A null button
    // is judged by the state alone.
    const bool isLit = state != kStateNormal || (button && button->IsDroppedDown());
    if (is.bar != BarKind::MenuBar) {
        return m_textToolBarBtn.Of(is.looksDisabled, isLit);
    }
    // While toolbars are being customized, menu bar texts keep the normal colour whatever their
    // state.
    return CZavuToolBar::bCustomizeMode ? m_textMenuBarBtn.normal : m_textMenuBarBtn.Of(is.looksDisabled, isLit);
}
