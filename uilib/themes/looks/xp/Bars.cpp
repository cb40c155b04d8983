// Bars and their buttons.

#include "uilib/foundation/SavedDC.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

// Picks the ground by the kind of bar and leaves every kind without a rule here to the base look.
// Rebars and the bars on them are handed over first, before the clip is adjusted.
void CZavuVisualManagerXP::OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL) {
    if (IsReBarOrOnOne(bar)) {
        return CZavuVisualManager::OnFillBarBackground(dc, bar, client, clip, FALSE);
    }
    // An empty clip stands for the whole client area; filling it as it is would paint nothing.
    if (clip.IsRectEmpty()) {
        clip = client;
    }
    const BarKind kind = KindOfBar(bar);
    if (kind == BarKind::ColorBar && !HasDialogColors(bar)) {
        // A colour bar blends into its parent: the dialog's brush in a dialog, the light menu
        // brush in a popup menu, the bar ground anywhere else.
        CWnd* const parent = bar->GetParent();
        dc->FillRect(&clip, IsDialog(parent)      ? GetDialogBackgroundBrush(parent)
                            : IsPopupMenu(parent) ? &m_brMenuLight
                                                  : &m_brBarBkgnd);
    } else if (kind == BarKind::PopupMenuBar || kind == BarKind::RibbonPopupBar || kind == BarKind::CalendarBar) {
        dc->FillRect(&clip, &m_brMenuLight);
        // The gutter goes on top of the light fill, so these two calls cannot trade places.
        FillSolid(dc, GetGutter(bar, client), m_clrBarBkgnd);
    } else if (kind == BarKind::AutoHideDockBar) {
        dc->FillRect(&clip, &m_brTabBack);
    } else if (IsToolBar(kind) && !IsPopupBar(kind) && kind != BarKind::MenuBar && !HasBackgroundImage(bar) &&
               !HasDialogColors(bar)) {
        dc->FillRect(&clip, &m_brBarBkgnd);
    } else {
        CZavuVisualManager::OnFillBarBackground(dc, bar, client, clip, FALSE);
    }
}

// Paints the sides named in the bar's style and takes them off rect, so the caller gets back what
// is left inside. A bar with just top and bottom borders loses one line width at each of those and
// keeps its left and right edges.
void CZavuVisualManagerXP::OnDrawBarBorder(CDC* dc, CZavuBaseControlBar* bar, CRect& rect) {
    if (!bar || bar->HasDialogColors()) {
        return CZavuVisualManager::OnDrawBarBorder(dc, bar, rect);
    }
    const DWORD style = bar->GetBarStyle();
    const auto widthAt = [style](DWORD side) { return (style & side) ? LineWidth() : 0; };
    const CRect sides(widthAt(CBRS_BORDER_LEFT), widthAt(CBRS_BORDER_TOP), widthAt(CBRS_BORDER_RIGHT),
                      widthAt(CBRS_BORDER_BOTTOM));
    // The sides are measured from the outer edge, so they are filled before rect shrinks.
    FillSides(dc, rect, sides, &GlobalData().brBarFace);
    rect.DeflateRect(sides.left, sides.top, sides.right, sides.bottom);
}

void CZavuVisualManagerXP::FillWithGripperPattern(CDC* dc, const CRect& rect, bool lyingStripes, COLORREF stripes,
                                                  COLORREF ground) {
    // The pattern brushes are made on first use, and the horizontal one is checked on behalf of
    // both.
    if (!m_brGripperHorz.GetSafeHandle()) {
        CreateGrayPatternBrush();
    }
    const CZavuSavedDC saved(dc);
    // A monochrome pattern brush takes its two colours from the text and background colours of the
    // DC, so both are set before the fill.
    dc->SetTextColor(stripes);
    dc->SetBkColor(ground);
    dc->FillRect(&rect, lyingStripes ? &m_brGripperHorz : &m_brGripperVert);
}

// Draws a narrow strip of stripes down the middle of an ordinary bar's gripper. A docking pane has
// the pattern over its whole caption, shortened at the left and right, with the window title on
// top.
void CZavuVisualManagerXP::OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) {
    if (HasDialogColors(bar)) {
        return CZavuVisualManager::OnDrawBarGripper(dc, rect, horizontalBar, bar);
    }
    CZavuGlobalData& data = GlobalData();
    const BarKind kind = KindOfBar(bar);
    if (kind != BarKind::DockingPane) {
        // Unscaled, the strip reaches 1 pixel before the centre and 2 behind it. With the centre
        // at x = 10 it covers 9 to 12, which is 3 pixels wide, and stops 5 pixels short of both
        // ends.
        const CPoint center = rect.CenterPoint();
        const int inset = data.Scale(5);
        const int before = data.Scale(1);
        const int behind = data.Scale(2);
        const CRect strip = horizontalBar
                                ? CRect(center.x - before, rect.top + inset, center.x + behind, rect.bottom - inset)
                                : CRect(rect.left + inset, center.y - before, rect.right - inset, center.y + behind);
        return FillWithGripperPattern(dc, strip, horizontalBar, m_clrGripper,
                                      kind == BarKind::MenuBar ? data.clrBarFace : m_clrBarBkgnd);
    }
    // A pane's gripper runs along its caption, which interrupts it.
    rect.DeflateRect(data.Scale(4), 0);
    FillWithGripperPattern(dc, rect, !horizontalBar, m_clrGripper, data.clrBarFace);
    CString text;
    bar->GetWindowText(text);
    // The text is drawn opaque, so the added spaces clear a little of the pattern on both sides of
    // the title.
    text = u" " + text + u" ";
    const CZavuSavedDC saved(dc);
    dc->SetBkMode(OPAQUE);
    dc->SetBkColor(data.clrBarFace);
    dc->SelectObject(horizontalBar ? &data.fontVert : &data.fontRegular);
    // Measured after the font is selected, as the extent depends on it.
    const int height = dc->GetTextExtent(text).cy;
    if (horizontalBar) {
        // Upright text is placed from the right edge. With a width of 20 and a text height of 14,
        // left becomes right - 3; so narrow a rectangle would cut the text off, hence DT_NOCLIP
        // below.
        rect.left = rect.right - (rect.Width() - height + 1) / 2;
    } else {
        // The same centring from the top: a height of 20 and a text height of 14 move top down by
        // 2.
        rect.top += (rect.Height() - height - 1) / 2;
    }
    DrawColoredText(dc, text, rect, horizontalBar ? DT_NOCLIP : 0, data.clrBarText);
}

void CZavuVisualManagerXP::OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) {
    if (HasDialogColors(bar)) {
        return CZavuVisualManager::OnDrawSeparator(dc, bar, rect, horizontalBar);
    }
    // A horizontal bar gets an upright line, a vertical one a level line. The centre is taken
    // before the indent, and the level line uses just its y.
    const CPoint center = rect.CenterPoint();
    if (horizontalBar) {
        return DrawLine(dc, {center.x, rect.top}, {center.x, rect.bottom - 1}, ColorOf(m_penSeparator));
    }
    IndentMenuSeparator(bar, rect, GlobalData().Scale(5));
    DrawLine(dc, {rect.left, center.y}, {rect.right, center.y}, ColorOf(m_penSeparator));
}

// ---- buttons ----

CZavuPopupMenu* CZavuVisualManagerXP::GetDroppedMenu(CZavuToolbarButton* button) {
    // The cast relies on droppedFromBar having been checked first; for other buttons the result is
    // null.
    CZavuPopupMenu* const menu =
        FactsOf(button).droppedFromBar ? static_cast<CZavuToolbarMenuButton*>(button)->pOpenPopup : nullptr;
    // A menu counts as dropped once it has a window and is either visible or has its frame drawn
    // already.
    return menu && menu->m_hWnd && (menu->IsWindowVisible() || menu->bFrameDrawn) ? menu : nullptr;
}

// Stretches rect towards the open popup so that button and menu look joined. Without a popup
// window rect stays as it is.
void CZavuVisualManagerXP::ExtendDroppedButtonRect(CZavuToolbarMenuButton* menuButton, CRect& rect) {
    const CZavuPopupMenu* const menu = menuButton ? menuButton->pOpenPopup : nullptr;
    if (!menu || !menu->m_hWnd) {
        return;
    }
    CRect popup;
    menu->GetWindowRect(&popup);
    const auto* const bar = dynamic_cast<const CZavuBaseControlBar*>(menuButton->pParentWnd);
    if (bar && FactsOf(menuButton).chevron) {
        CRect place = rect;
        // The popup's rectangle is in screen coordinates, so the button's has to be converted
        // before they are compared.
        bar->ClientToScreen(&place);
        // On a mirrored bar the conversion can swap left and right, and the overlap test needs
        // them in order.
        place.NormalizeRect();
        // A chevron's menu may open away from its button. On a horizontal bar a button from 100 to
        // 120 overlaps a popup from 110 to 300 and is stretched; against one from 130 to 300 it is
        // left alone.
        const bool isBeside = bar->IsHorizontal() ? place.left < popup.right && popup.left < place.right
                                                  : place.top < popup.bottom && popup.top <= place.bottom;
        if (!isBeside) {
            return;
        }
    }
    constexpr int kGap = 4;
    // A popup narrower than the button gets a step of 1 instead of 4. Below a button 24 wide, a
    // popup of 180 adds 4 to the bottom and a popup of 20 adds 1. For menus that open sideways the
    // heights decide in the same way.
    const int across = popup.Width() < rect.Width() ? 1 : kGap;
    const int along = popup.Height() < rect.Height() ? 1 : kGap;
    const int direction = menu->dropDirection;
    rect.InflateRect(
        direction == CZavuPopupMenu::dropLeft ? along : 0, direction == CZavuPopupMenu::dropAbove ? across : 0,
        direction == CZavuPopupMenu::dropRight ? along : 0, direction == CZavuPopupMenu::dropBelow ? across : 0);
}

void CZavuVisualManagerXP::DrawDroppedButtonShadow(CDC* dc, const CRect& rect, const CZavuPopupMenu& menu) {
    if (CZavuPopupMenu::bMenuShadows && !CZavuToolBar::bCustomizeMode && GlobalData().HasFullColors() &&
        !menu.IsRightAlign() && !(menu.GetExStyle() & WS_EX_LAYOUTRTL)) {
        CZavuDrawManager(*dc).DrawShadow(rect, m_nMenuShadowDepth, 100, 75, nullptr, nullptr, m_clrShadowWindow);
    }
}

// Gives the brush behind a button, or null where nothing is to be painted. Both the fill and the
// text colour in high contrast depend on it, so text is matched to what is really drawn.
CBrush* CZavuVisualManagerXP::GetButtonBrush(const CZavuToolbarButton* button, int state) {
    const ToolButtonFacts is = FactsOf(button);
    if (state == kStateNormal || is.isBeingCustomized || (!is.menuItem && !m_bFillCheckedButtons)) {
        return nullptr;
    }
    // Comes before the checked test, so a disabled menu button keeps the light menu ground even
    // when checked.
    if (is.hasMenu && (is.style & TBBS_DISABLED)) {
        return &m_brMenuLight;
    }
    if (is.style & TBBS_CHECKED) {
        return state == kStateHighlighted ? &m_brHighlightDn : &m_brHighlightChecked;
    }
    return is.droppedFromBar ? &m_brBarBkgnd : HighlightBrush(!is.menuItem && (is.style & TBBS_PRESSED));
}

void CZavuVisualManagerXP::OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    CBrush* const brush = GetButtonBrush(button, state);
    if (!brush) {
        return;
    }
    const ToolButtonFacts is = FactsOf(button);
    if (is.droppedFromBar) {
        // OnDrawButtonBorder stretches the rectangle in the same way, which keeps fill and border
        // together.
        ExtendDroppedButtonRect(static_cast<CZavuToolbarMenuButton*>(button), rect);
    }
    // The fill stays inside the border, except that a checked button is filled to its edge.
    if (!(is.style & TBBS_CHECKED)) {
        rect.DeflateRect(1, 1);
    }
    OnFillHighlightedItem(dc, rect, brush, button);
}

void CZavuVisualManagerXP::OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    if (state == kStateNormal) {
        return;
    }
    const CZavuPopupMenu* const menu = GetDroppedMenu(button);
    if (menu) {
        ExtendDroppedButtonRect(static_cast<CZavuToolbarMenuButton*>(button), rect);
        DrawDroppedButtonShadow(dc, rect, *menu);
    } else if (const ToolButtonFacts is = FactsOf(button); is.menuItem && (is.style & TBBS_CHECKED)) {
        // The frame of a checked menu item reaches one pixel lower than its rectangle.
        ++rect.bottom;
    }
    Outline(dc, rect, menu ? m_clrMenuBorder : m_clrHighlightBorder);
}

void CZavuVisualManagerXP::OnDrawMenuButtonBorder(CDC* dc, CZavuToolbarMenuButton*, CRect arrow, int,
                                                  BOOL horizontalBar) {
    // Draws one line between button and arrow: at the arrow's left on a horizontal bar, along its
    // top on a vertical one.
    DrawLine(dc, arrow.TopLeft(), horizontalBar ? CPoint(arrow.left, arrow.bottom) : CPoint(arrow.right, arrow.top),
             m_clrHighlightBorder);
}

COLORREF CZavuVisualManagerXP::GetToolbarButtonTextColor(CZavuToolbarButton* button, int state) {
    const CZavuGlobalData& data = GlobalData();
    const ToolButtonFacts is = FactsOf(button);
    if (!data.IsHighContrast() && is.bar == BarKind::OutlookPane) {
        return is.looksDisabled ? data.clrGrayedText : data.clrBarText;
    }
    if (!data.IsHighContrast() && state == kStateHighlighted && (is.style & (TBBS_CHECKED | TBBS_PRESSED))) {
        return ReadableOn(m_clrHighlightDn, data.clrTextHilite);
    }
    const COLORREF usual = CZavuVisualManager::GetToolbarButtonTextColor(button, state);
    // In high contrast the text is checked against the brush that really lies behind it. With no
    // brush the usual colour stands.
    const CBrush* const brush = data.IsHighContrast() ? GetButtonBrush(button, state) : nullptr;
    return brush ? ReadableOn(ColorOf(*brush), usual) : usual;
}

BOOL CZavuVisualManagerXP::IsButtonImageEnabled(CZavuToolbarButton* button, int state) {
    // Any state but the normal one answers FALSE; the base look then rules out checked and
    // indeterminate buttons.
    return state == kStateNormal && CZavuVisualManager::IsButtonImageEnabled(button, state);
}
