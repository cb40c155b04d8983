// Popup menus, and the lists of commands that look like them.

#include <algorithm>

#include "uilib/controls/SafeHwnd.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

/// The piece of the border that lies on the menu that adds and removes buttons.
CRect JointWithMenu(CZavuPopupMenu& menu, const CZavuPopupMenu& parent, const CRect& inside) {
    const CZavuToolbarMenuButton* const first = menu.GetMenuItem(0);
    // An empty rectangle means that there is no joint. The parent button is used here without a
    // check; OnDrawMenuBorder has made sure that it exists.
    if (!first || !parent.bQuickCustomize || !menu.pParentBtn->bQuickCustomizeItem ||
        (menu.GetExStyle() & WS_EX_LAYOUTRTL)) {
        return {};
    }
    // Both rectangles are in screen coordinates, so they can be compared; the result is built from
    // inside, in the menu's own coordinates.
    CRect own;
    CRect other;
    menu.GetWindowRect(&own);
    parent.GetWindowRect(&other);
    // A parent that starts further right means that this menu opened to its left, so the two meet
    // at the right edge. With equal left edges the left one is taken.
    const int x = other.left > own.left ? inside.right : inside.left;
    // The strip is two pixels wide, one on either side of x, and as tall as the first item. With
    // inside (1, 1, 101, 201), a first item from 1 to 23 and x = 1, it is (0, 1, 2, 23) when the
    // parent starts at or above this menu, and (0, 179, 2, 201) when it starts below.
    return other.top <= own.top ? CRect(x - 1, inside.top, x + 1, first->rect.bottom)
                                : CRect(x - 1, inside.bottom - first->rect.Height(), x + 1, inside.bottom);
}

/// The piece of the border that lies on the button of a bar.
CRect JointWithButton(const CZavuPopupMenu& menu, const CRect& inside) {
    CRect button = menu.pParentBtn->rect;
    // The button's rectangle belongs to its bar, so it goes through screen coordinates to reach
    // those of the menu.
    menu.pParentBtn->pParentWnd->ClientToScreen(&button);
    menu.ScreenToClient(&button);
    // Converting between a mirrored window and a plain one can swap left and right, and the width
    // and intersection below need ordered edges.
    button.NormalizeRect();
    // Negative amounts grow the rectangle: this takes in the border line that runs one pixel
    // outside of inside.
    const CRect outside = Deflated(inside, -1, -1);
    CRect joint = Deflated(button, 1, 1);
    switch (menu.dropDirection) {
        case CZavuPopupMenu::dropBelow:
        case CZavuPopupMenu::dropAbove:
            // Picks the one border row that faces the button. With inside (1, 1, 101, 201),
            // outside is (0, 0, 102, 202), so a menu below its button uses row 0 and one above it
            // uses row 201.
            joint.top = menu.dropDirection == CZavuPopupMenu::dropBelow ? outside.top : inside.bottom;
            joint.bottom = joint.top + 1;
            break;
        case CZavuPopupMenu::dropRight:
        case CZavuPopupMenu::dropLeft:
            // The same choice for columns: the left border when the menu opens to the right, the
            // right border when it opens to the left.
            joint.left = menu.dropDirection == CZavuPopupMenu::dropRight ? outside.left : inside.right;
            joint.right = joint.left + 1;
            break;
        default:
            return {};
    }
    const bool fits = joint.Width() <= outside.Width() && joint.Height() <= outside.Height();
    // The last intersection tests that the two really touch. A button that ends at 0 grows to 1
    // and still covers border row 0; one that ends at -5 grows to -4, and the joint comes out
    // empty. A button too large for the menu has no joint either.
    return fits ? joint & outside & Deflated(button, -1, -1) : CRect();
}

}  // namespace

// ---- the frame ----

void CZavuVisualManagerXP::OnDrawMenuBorder(CDC* dc, CZavuPopupMenu* popupMenu, CRect rect) {
    DrawFrame(dc, rect, m_clrMenuBorder);
    Outline(dc, rect, m_clrMenuLight);
    // Painted over the left side of the light outline, so it has to come later. It stops one row
    // short and leaves the bottom line whole.
    FillSolid(dc, CRect(rect.left, rect.top, rect.left + 1, rect.bottom - 1), m_clrBarBkgnd);
    // FillMenuJoints reads the parent button and the window's position, so a menu without either
    // keeps an unbroken border.
    if (popupMenu && popupMenu->m_hWnd && popupMenu->pParentBtn) {
        FillMenuJoints(dc, *popupMenu, rect);
    }
}

void CZavuVisualManagerXP::FillMenuJoints(CDC* dc, CZavuPopupMenu& menu, const CRect& inside) {
    // A menu opened from another menu is handled here alone; the conditions about bars below do
    // not apply to it, even when its joint is empty.
    if (const CZavuPopupMenu* const parent = menu.GetParentPopupMenu()) {
        FillSolid(dc, JointWithMenu(menu, *parent, inside), m_clrBarBkgnd);
    } else if (m_bConnectMenuToParent && !CZavuToolBar::bCustomizeMode && menu.pParentBtn->IsRegularMenuButton() &&
               SafeHwnd(menu.pParentBtn->pParentWnd)) {
        // The window was checked above because JointWithButton converts coordinates through it.
        FillSolid(dc, JointWithButton(menu, inside), ColorOf(m_brMenuConnect));
    }
}

void CZavuVisualManagerXP::OnDrawMenuShadow(CDC* dc, CRect client, CRect exclude, int depth, int minBrightness,
                                            int maxBrightness, CBitmap* savedBottom, CBitmap* savedRight, BOOL isRTL) {
    const CZavuSavedDC saved(dc);
    // Keeps the shadow off the excluded area. The saved context brings the old clipping back on
    // return.
    dc->ExcludeClipRect(&exclude);
    CZavuDrawManager(*dc).DrawShadow(client, depth, minBrightness, maxBrightness, savedBottom, savedRight,
                                     m_clrShadowWindow, !isRTL);
}

void CZavuVisualManagerXP::OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active) {
    const CZavuGlobalData& data = GlobalData();
    dc->FillRect(&rect, &m_brMenuLight);
    rect.DeflateRect(1, 1);
    OnFillHighlightedItem(dc, rect, active ? &m_brHighlight : &m_brBarBkgnd, nullptr);
    // With images 16 wide and Scale(20) giving 20, the pattern is 32 wide; in a rectangle of 100
    // that leaves (100 - 32) / 2 = 34 on each side.
    const int width = std::max<int>(2 * CZavuToolBar::GetMenuImageSize().cx, data.Scale(20));
    FillWithGripperPattern(dc, Deflated(rect, (rect.Width() - width) / 2, active ? 2 : 1), true,
                           active ? data.clrBarDkShadow : data.clrBarShadow, active ? m_clrHighlight : m_clrBarBkgnd);
    if (active) {
        Outline(dc, rect, data.clrBarDkShadow);
    }
}

void CZavuVisualManagerXP::OnDrawMenuResizeBar(CDC* dc, CRect rect, int resizeFlags) {
    OnFillHighlightedItem(dc, rect, &m_brBarBkgnd, nullptr);
    OnDrawResizeGripper(dc, rect, resizeFlags, m_clrSeparator);
    // Drawn last, so that neither the fill nor the gripper covers it.
    Outline(dc, rect, m_clrMenuLight);
}

void CZavuVisualManagerXP::OnDrawMenuScrollButton(CDC* dc, CRect rect, BOOL scrollDown, BOOL highlighted, BOOL, BOOL) {
    const CZavuGlobalData& data = GlobalData();
    // Takes in the row of pixels above the button, for the fill, the glyph and the outline alike.
    --rect.top;
    FillSolid(dc, rect, data.clrBarFace);
    // The ground passed here must be the colour just filled, since the glyph is drawn to suit it.
    DrawGlyphOn(dc, scrollDown ? CZavuMenuImages::kArrowDown : CZavuMenuImages::kArrowUp, rect, data.clrBarFace);
    if (highlighted) {
        OutlineRounded(dc, Deflated(rect, 1, 1), data.clrBarShadow, 2);
    }
}

// ---- the column of images ----

CRect CZavuVisualManagerXP::GetGutter(const CWnd* bar, CRect client) {
    const BarKind kind = KindOfBar(bar);
    const auto* const menuBar = dynamic_cast<const CZavuPopupMenuBar*>(bar);
    // The cast gives null for other bars, and an empty rectangle tells the caller that there is no
    // gutter.
    if (!menuBar || !menuBar->IsGutterVisible() || (kind != BarKind::PopupMenuBar && kind != BarKind::RibbonPopupBar)) {
        return {};
    }
    client.right = client.left + menuBar->GetGutterWidth();
    // One row stays free at the top and at the bottom, unless the gutter runs on through the logo.
    return Deflated(client, 0, menuBar->bGutterThroughLogo ? 0 : 1);
}

int CZavuVisualManagerXP::GetMenuImageMargin() {
    // The image column, the separator's indent and the command strip are all computed from this
    // margin, so changing it moves them together.
    return GlobalData().Scale(3);
}

CRect CZavuVisualManagerXP::GetImageColumn(CRect items) {
    // Starts one pixel before the items. With items at 1, images 16 wide and a margin of 3, the
    // column runs from 0 to 0 + 16 + 6 + 2 = 24.
    --items.left;
    items.right = items.left + CZavuToolBar::GetMenuImageSize().cx + 2 * GetMenuImageMargin() + 2;
    return items;
}

void CZavuVisualManagerXP::IndentMenuSeparator(CZavuBaseControlBar* bar, CRect& rect, int rightMargin) {
    const auto* const menuBar = dynamic_cast<const CZavuPopupMenuBar*>(bar);
    if (!menuBar || KindOfBar(bar) != BarKind::PopupMenuBar) {
        return;
    }
    CRect client;
    bar->GetClientRect(&client);
    // Further from the edge, it is in a column that is not the last.
    if (client.right - rect.right < GlobalData().Scale(50)) {
        // Only a separator near the edge is stretched to it. If Scale(50) is 50 and the client
        // area ends at 200, one that ends at 180 is moved to 200 - rightMargin, while one that
        // ends at 100 keeps its end.
        rect.right = client.right - rightMargin;
    }
    // With images 16 wide and a margin of 3 this is 20. One column moves the separator's start by
    // 20, two columns by 2 * 20 + 3 = 43, and in a menu of palette items it starts at 0. A bar
    // without a popup counts as having one column.
    const int column = CZavuToolBar::GetMenuImageSize().cx + GetMenuImageMargin() + 1;
    if (const CZavuPopupMenu* const menu = menuBar->GetPopup();
        menu && menu->gutterMode == CZavuPopupMenu::gutterTwoColumns) {
        rect.left += 2 * column + GetMenuImageMargin();
    } else {
        rect.left = menuBar->bPaletteItems ? 0 : rect.left + column;
    }
}

void CZavuVisualManagerXP::OnDrawMenuItemHighlight(CDC* dc, CRect rect) {
    FillSolid(dc, GetImageColumn(rect), m_clrMenuRarelyUsed);
}

// ---- items ----

COLORREF CZavuVisualManagerXP::OnDrawMenuLabel(CDC* dc, CRect rect) {
    dc->FillRect(&rect, &m_brBarBkgnd);
    // The whole label is filled first; then the rectangle shrinks to its last two rows for the
    // sunken line.
    rect.top = rect.bottom - 2;
    DrawSunken(dc, rect);
    return GlobalData().clrBarText;
}

void CZavuVisualManagerXP::OnFillMenuImageRect(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect,
                                               COLORREF& textColor) {
    // A disabled item is still marked, but with the light menu brush. A null button counts as
    // enabled, here and in GetHighlightedMenuItemTextColor, so the mark and the text agree.
    DrawHighlight(dc, Deflated(rect, 1, 0), menuButton && menuButton->IsDisabled() ? &m_brMenuLight : &m_brHighlight,
                  menuButton);
    textColor = GetHighlightedMenuItemTextColor(menuButton);
}

COLORREF CZavuVisualManagerXP::GetHighlightedMenuItemTextColor(CZavuToolbarMenuButton* menuButton) {
    return menuButton && menuButton->IsDisabled() ? GlobalData().clrGrayedText : TextColorOn(m_clrHighlight);
}

void CZavuVisualManagerXP::OnDrawMenuSystemButton(CDC* dc, CRect rect, UINT sysCommand, UINT style, BOOL highlighted) {
    if (GlobalData().IsHighContrast()) {
        return CZavuVisualManager::OnDrawMenuSystemButton(dc, rect, sysCommand, style, highlighted);
    }
    // Other commands have no glyph here, so nothing at all is drawn for them.
    if (sysCommand != SC_MINIMIZE && sysCommand != SC_CLOSE && sysCommand != SC_RESTORE) {
        return;
    }
    const bool isDisabled = (style & TBBS_DISABLED) != 0;
    // Follows what really lies under the glyph: the bar's face, or the highlight once that is
    // painted. A disabled button gets no highlight, so its ground stays the face.
    COLORREF ground = GlobalData().clrBarFace;
    if (highlighted && !isDisabled) {
        DrawHighlight(dc, rect, HighlightBrush(style & TBBS_PRESSED));
        ground = HighlightColor(style & TBBS_PRESSED);
    }
    DrawGlyphOn(dc,
                sysCommand == SC_MINIMIZE ? CZavuMenuImages::kMinimize
                : sysCommand == SC_CLOSE  ? CZavuMenuImages::kClose
                                          : CZavuMenuImages::kRestore,
                rect, ground, isDisabled);
}

// ---- lists of commands ----

CRect CZavuVisualManagerXP::GetCommandImageStrip(CRect line) {
    // Counts the margin once, where GetImageColumn counts it twice: 16 + 3 + 2 = 21 pixels for
    // images 16 wide.
    line.right = line.left + CZavuToolBar::GetMenuImageSize().cx + GetMenuImageMargin() + 2;
    return line;
}

COLORREF CZavuVisualManagerXP::OnFillCommandsListBackground(CDC* dc, CRect rect, BOOL selected) {
    if (selected) {
        // The mark then begins at the window's edge and covers the image strip too; otherwise it
        // begins where the caller says.
        rect.left = m_bFillCheckedButtons ? 0 : rect.left;
        DrawHighlight(dc, rect, &m_brHighlight);
        return TextColorOn(m_clrHighlight);
    }
    dc->FillRect(&rect, &m_brMenuLight);
    // Lies over the light fill, so the order matters.
    FillSolid(dc, GetCommandImageStrip(rect), m_clrBarBkgnd);
    return GlobalData().clrBarText;
}

void CZavuVisualManagerXP::OnDrawMenuArrowOnCustomizeList(CDC* dc, CRect rect, BOOL) {
    constexpr int kLight = 128;
    rect.left = rect.right - CZavuMenuImages::Size().cx;
    DrawGlyphOn(dc, CZavuMenuImages::kLargeArrowRight, rect, m_clrHighlight);
    // A divider one pixel left of the arrow, two pixels short at the top. One dark channel is
    // enough to make it white: RGB(200, 180, 100) has 100 as its darkest, which is below 128,
    // while RGB(200, 180, 150) gives a black line.
    DrawLine(dc, {rect.left - 1, rect.top + 2}, {rect.left - 1, rect.bottom - 2},
             DarkestChannel(m_clrHighlight) >= kLight ? kBlackColor : kWhiteColor);
}
