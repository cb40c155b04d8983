// Popup menus.

#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/buttons/ToolbarMenuButton.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

using Align = CZavuToolBarImages::Align;

/// It, or the first of the menus that it was opened from, hangs from a toolbar or a menu bar.
bool HangsFromBar(const CZavuPopupMenu* menu) {
    // Stays null when the menu is null or has no parent button, as with one opened on its own, and
    // the answer is then false.
    const CWnd* bar = nullptr;
    // Each pass overwrites the bar found before, so the outermost button decides. For a submenu of
    // a toolbar's menu, the first pass finds the popup's bar and the second the toolbar, which is
    // kept.
    for (; menu && menu->pParentBtn; menu = menu->GetParentPopupMenu()) {
        // The cast gives null for a null parent and for a window that is not a control bar, which
        // also drops a bar found on an earlier pass.
        bar = dynamic_cast<const CZavuBaseControlBar*>(menu->pParentBtn->pParentWnd);
    }
    // A submenu of a menu without a parent button ends on the bar of that popup itself, which must
    // not count as a toolbar or menu bar.
    return bar && !IsPopupBar(KindOfBar(bar));
}

}  // namespace

// ---- the frame ----

void CZavuVisualManager2007::OnDrawMenuBorder(CDC* dc, CZavuPopupMenu* popupMenu, CRect rect) {
    // The result has three cases. No value means the menu is not handled here and goes on below; a
    // null pointer means it is handled but has no frame, so nothing is drawn; otherwise the frame
    // draws itself.
    if (const auto frame = CanDrawStyleImages() ? FindRibbonPopupFrame(popupMenu) : std::nullopt) {
        if (*frame) {
            (*frame)->DrawFrame(dc, rect);
        }
        return;
    }
    // Menus that hang from a bar keep the 2003 border even when the skin for the border can be
    // drawn.
    if (!CanDraw(m_ctrlPopupBorder) || HangsFromBar(popupMenu)) {
        return CZavuVisualManager2003::OnDrawMenuBorder(dc, popupMenu, rect);
    }
    m_ctrlPopupBorder.DrawFrame(dc, rect);
}

void CZavuVisualManager2007::OnDrawTearOffCaption(CDC* dc, CRect rect, BOOL active) {
    if (!CanDraw(m_imgTear)) {
        return CZavuVisualManager2003::OnDrawTearOffCaption(dc, rect, active);
    }
    // Painted from back to front: the ground, the highlight of an active caption, then the tear
    // image on top. Another order would hide the image.
    dc->FillRect(&rect, &m_brBarBkgnd);
    if (active) {
        m_ctrlMenuHighlighted[0].Draw(dc, rect);
    }
    m_imgTear.DrawInRect(dc, rect, 0, Align::Center, Align::Center);
}

void CZavuVisualManager2007::OnDrawMenuResizeBar(CDC* dc, CRect rect, int resizeFlags) {
    enum { kLowerCorner = 1, kUpperCorner = 3 };
    // The flags are compared as whole values, not bit by bit: 1 and 3 pick a corner grip, and a 2,
    // for example, gets the vertical one.
    const CZavuToolBarImages& grip = resizeFlags == kLowerCorner   ? m_imgPopupResizeBarIconHV
                                     : resizeFlags == kUpperCorner ? m_imgPopupResizeBarIconHVT
                                                                   : m_imgPopupResizeBarIconV;
    // Both the bar and the chosen grip must be there. If one is missing the fallback draws the
    // two, so the looks are not mixed within one bar.
    if (!CanDraw(m_ctrlPopupResizeBar) || !grip.IsValid()) {
        return CZavuVisualManager2003::OnDrawMenuResizeBar(dc, rect, resizeFlags);
    }
    m_ctrlPopupResizeBar.Draw(dc, rect);
    // Corner grips sit at the far side, low for 1 and high for 3, while the vertical grip is
    // centred.
    if (resizeFlags == kLowerCorner || resizeFlags == kUpperCorner) {
        grip.DrawInRect(dc, rect, 0, Align::Far, resizeFlags == kLowerCorner ? Align::Far : Align::Near);
    } else {
        grip.DrawInRect(dc, rect, 0, Align::Center, Align::Center);
    }
}

void CZavuVisualManager2007::OnDrawMenuScrollButton(CDC* dc, CRect rect, BOOL scrollDown, BOOL highlighted,
                                                    BOOL pressed, BOOL disabled) {
    // The second skin is used for scrolling down if it is valid; otherwise both buttons share the
    // first. The && yields 0 or 1, which keeps the index within the pair, and the arrow below
    // still follows scrollDown.
    const CZavuControlRenderer& skin = m_ctrlMenuScrollBtn[scrollDown && m_ctrlMenuScrollBtn[1].IsValid()];
    if (!CanDraw(skin)) {
        return CZavuVisualManager2003::OnDrawMenuScrollButton(dc, rect, scrollDown, highlighted, pressed, disabled);
    }
    // Makes the button one pixel taller at the top. The arrow is centred in the enlarged
    // rectangle, so it must be placed after this step.
    --rect.top;
    skin.Draw(dc, rect, highlighted ? kSkinHot : kSkinNormal);
    CZavuMenuImages::DrawCentered(dc, scrollDown ? CZavuMenuImages::kArrowDown : CZavuMenuImages::kArrowUp, rect);
}

// ---- items ----

void CZavuVisualManager2007::OnFillMenuImageRect(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect,
                                                 COLORREF& textColor) {
    // A missing button counts as enabled and takes the first skin.
    const CZavuControlRenderer& skin = m_ctrlMenuHighlighted[menuButton && menuButton->IsDisabled()];
    if (!CanDraw(skin)) {
        return CZavuVisualManager2003::OnFillMenuImageRect(dc, menuButton, rect, textColor);
    }
    skin.Draw(dc, rect);
    // textColor is an output and is set on both paths: here through
    // GetHighlightedMenuItemTextColor, otherwise by the fallback.
    textColor = GetHighlightedMenuItemTextColor(menuButton);
}

COLORREF CZavuVisualManager2007::GetHighlightedMenuItemTextColor(CZavuToolbarMenuButton* menuButton) {
    return CanDrawStyleImages() ? m_textMenu.Of(menuButton && menuButton->IsDisabled(), true)
                                : CZavuVisualManager2003::GetHighlightedMenuItemTextColor(menuButton);
}

// In this look the highlighted argument has no effect, as the table is asked for the colour of an
// item without highlight. OnFillMenuImageRect gets the other one from
// GetHighlightedMenuItemTextColor.
COLORREF CZavuVisualManager2007::GetMenuItemTextColor(CZavuToolbarMenuButton* menuButton, BOOL highlighted,
                                                      BOOL disabled) {
    return CanDrawStyleImages() ? m_textMenu.Of(disabled, false)
                                : CZavuVisualManager2003::GetMenuItemTextColor(menuButton, highlighted, disabled);
}

void CZavuVisualManager2007::OnDrawMenuItemHighlight(CDC* dc, CRect rect) {
    // Names the XP class outright, so the 2003 version is passed over when style images can be
    // drawn.
    CanDrawStyleImages() ? CZavuVisualManagerXP::OnDrawMenuItemHighlight(dc, rect)
                         : CZavuVisualManager2003::OnDrawMenuItemHighlight(dc, rect);
}

// Fills the label and returns its text colour, which is the normal menu text where no group text
// colour is set.
COLORREF CZavuVisualManager2007::FillMenuLabel(CDC* dc, const CRect& rect) {
    dc->FillRect(&rect, m_brMenuGroupBackground.GetSafeHandle() ? &m_brMenuGroupBackground : &m_brBarBkgnd);
    return ColorOr(m_clrMenuGroupText, m_textMenu.normal);
}

COLORREF CZavuVisualManager2007::OnDrawMenuLabel(CDC* dc, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManagerXP::OnDrawMenuLabel(dc, rect);
    }
    const COLORREF textColor = FillMenuLabel(dc, rect);
    // Narrows the rectangle to its last two rows for the separator, 18 to 20 of a label from 0 to
    // 20. The fill above needs the full height, so it has to come first.
    rect.top = rect.bottom - 2;
    DrawSeparatorLine(dc, rect, TRUE);
    return textColor;
}

void CZavuVisualManager2007::OnDrawMenuCheck(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect, BOOL highlighted,
                                             BOOL radio) {
    const CZavuToolBarImages& mark = radio ? m_imgMenuItemRadio : m_imgMenuItemCheck;
    // Image 1 is for disabled items and image 0 for the rest, including a call without a button.
    CanDraw(mark) ? DrawRow(dc, mark, rect, menuButton && menuButton->IsDisabled() ? 1 : 0)
                  : CZavuVisualManager2003::OnDrawMenuCheck(dc, menuButton, rect, highlighted, radio);
}

void CZavuVisualManager2007::OnDrawMenuSplitLine(CDC* dc, CZavuToolbarMenuButton* menuButton, CRect rect,
                                                 BOOL highlighted, BOOL disabled) {
    if (!CanDraw(m_ctrlMenuButtonBorder)) {
        CZavuVisualManager2003::OnDrawMenuSplitLine(dc, menuButton, rect, highlighted, disabled);
    } else if (highlighted) {
        // A strip two pixels wide around rect.left. With left 100, top 0 and bottom 22 it covers
        // 99 to 101 across and 1 to 21 down; the plain line below covers 99 to 100 and 4 to 18.
        m_ctrlMenuButtonBorder.Draw(dc, CRect(rect.left - 1, rect.top + 1, rect.left + 1, rect.bottom - 1));
    } else {
        FillSolid(dc, CRect(rect.left - 1, rect.top + 4, rect.left, rect.bottom - 4), GlobalData().clrBtnShadow);
    }
}

// Tests the same image as OnDrawMenuArrow, so the size that is reported belongs to the image that
// gets drawn. Keep the two tests alike.
CSize CZavuVisualManager2007::GetMenuImageSize(BOOL pinned) {
    return CanDraw(m_imgMenuItemPin) ? m_imgMenuItemPin.GetImageSize()
                                     : CZavuVisualManager2003::GetMenuImageSize(pinned);
}

void CZavuVisualManager2007::OnDrawMenuArrow(CDC* dc, CRect rect, BOOL pinned, BOOL dark, BOOL highlighted,
                                             BOOL pressed, BOOL disabled) {
    if (!CanDraw(m_imgMenuItemPin)) {
        return CZavuVisualManager2003::OnDrawMenuArrow(dc, rect, pinned, dark, highlighted, pressed, disabled);
    }
    // The second image shows the pinned state; a list with a single image uses that one for both
    // states.
    m_imgMenuItemPin.DrawInRect(dc, rect, pinned && m_imgMenuItemPin.GetCount() > 1 ? 1 : 0, Align::Center,
                                Align::Center, CRect(), disabled ? 100 : 255);
}

// Takes the height of the skin's image plus a scaled margin and leaves defaultSize to the
// fallback. OnDrawShowAllMenuItem checks the same skin, so the height and the drawing agree.
int CZavuVisualManager2007::GetShowAllMenuItemHeight(CDC* dc, CSize defaultSize) {
    return CanDraw(m_ctrlMenuItemShowAll)
               ? m_ctrlMenuItemShowAll.GetParams().m_rectImage.Height() + GlobalData().Scale(6)
               : CZavuVisualManager2003::GetShowAllMenuItemHeight(dc, defaultSize);
}

void CZavuVisualManager2007::OnDrawShowAllMenuItem(CDC* dc, CRect rect, int state) {
    if (!CanDraw(m_ctrlMenuItemShowAll)) {
        return CZavuVisualManager2003::OnDrawShowAllMenuItem(dc, rect, state);
    }
    m_ctrlMenuItemShowAll.FillInteriorAligned(dc, rect, Align::Center, Align::Center,
                                              state == kStateHighlighted ? kSkinHot : kSkinNormal);
}

void CZavuVisualManager2007::OnDrawMenuSystemButton(CDC* dc, CRect rect, UINT sysCommand, UINT style,
                                                    BOOL highlighted) {
    // Other commands draw nothing at all, not even through the fallback.
    if (sysCommand != SC_MINIMIZE && sysCommand != SC_CLOSE && sysCommand != SC_RESTORE) {
        return;
    }
    // The small close image stands for the whole small set: if it is not loaded, the normal size
    // is used for the other two commands as well.
    const bool isSmall = IsMenuBarSysButtonSmall() && m_imgSysBtnClose[kSmallCaption].IsValid();
    // The pointer is dereferenced at once, so GetCaptionGlyph has to return an image for each of
    // the three commands let through above.
    const CZavuToolBarImages& glyph = *GetCaptionGlyph(sysCommand, isSmall ? kSmallCaption : kNormalCaption);
    if (!CanDraw(glyph)) {
        return CZavuVisualManager2003::OnDrawMenuSystemButton(dc, rect, sysCommand, style, highlighted);
    }
    const bool isDisabled = (style & TBBS_DISABLED) != 0;
    // A disabled button gets no highlight even under the mouse. The pressed image shows only while
    // the button is highlighted as well.
    if (highlighted && !isDisabled) {
        m_ctrlRibbonBtnNormal[0].Draw(dc, rect, style & TBBS_PRESSED ? 1 : 0);
    }
    // The sign for a dark bar could not be seen on the highlight.
    DrawRow(dc, glyph, rect, SkinStateOf(isDisabled, false, highlighted));
}
