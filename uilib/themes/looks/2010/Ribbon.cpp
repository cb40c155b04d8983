// The ribbon and the backstage view.

#include "uilib/ribbon/backstage/RibbonBackstageView.h"
#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/edits/RibbonEditCtrl.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/looks/2007/RibbonButtonState.h"
#include "uilib/themes/looks/2010/VisualManager2010.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/RibbonFacts.h"

namespace {

using Align = CZavuToolBarImages::Align;

// In FillBackstageCommand this value means that no picture is drawn at all; the split state
// helpers use it for halves at rest.
constexpr int kNone = SplitStates::kNone;
/// In which pictures that follow the application's colour are painted.
constexpr COLORREF kApplicationColor = RGB(0, 0, 192);

// Picks the picture for the command half and then for the menu half of a grouped split button.
// Disabled and open settle the matter at once; after that the tests run from weakest to strongest,
// each overwriting the one before, so their order is the order of precedence.
SplitStates GroupedSplitStates(const RibbonButtonState& is) {
    if (is.isDisabled) {
        return is.isChecked ? SplitStates{5, 5} : SplitStates{0, 0};
    }
    if (is.IsOpen()) {
        return {2, 3};
    }
    SplitStates states{is.isChecked ? 3 : 0, is.isChecked ? 3 : 0};
    // Focus replaces the checked pair {3, 3}, so a checked button with the focus looks like an
    // unchecked one until one of its halves is hot.
    if (is.isFocused) {
        states = {6, 6};
    }
    // Each half is decided on its own: a checked button with a hot command half gives {4, 3}, an
    // unchecked one with a hot menu half gives {6, 1}.
    if (is.IsHalfHot()) {
        states = is.isChecked ? SplitStates{is.isCommandHot ? 4 : 3, is.isMenuHot ? 4 : 3}
                              : SplitStates{is.isCommandHot ? 1 : 6, is.isMenuHot ? 1 : 6};
    }
    // Only the command half shows the press: {1, 6} becomes {2, 6}.
    if (is.isPressed && is.isCommandHot) {
        states.command = 2;
    }
    return states;
}

// Counterpart for split buttons outside a group, whose pictures are numbered differently, so
// values must not be carried over between the two functions. There is no disabled case, because
// OnFillRibbonButton does not call this for disabled elements.
SplitStates PlainSplitStates(const RibbonButtonState& is) {
    if (is.IsOpen()) {
        return {1, 2};
    }
    SplitStates states{kNone, kNone};
    if (is.isFocused) {
        states = {5, 5};
    }
    // Here checked beats focus, the reverse of GroupedSplitStates.
    if (is.isChecked) {
        states = {2, 2};
    }
    // The half that is not hot still gets a picture, so that the button reads as one piece.
    // Unchecked with a hot command half gives {0, 5}, or {1, 5} when pressed; checked gives {3,
    // 2}.
    const int otherHalf = is.isChecked ? 2 : 5;
    const int hot = is.isChecked ? 3 : 0;
    if (is.isCommandHot) {
        states = {is.isPressed ? 1 : hot, otherHalf};
    } else if (is.isMenuHot) {
        states = {otherHalf, is.isPressed ? otherHalf : hot};
    }
    return states;
}

}  // namespace

// ---- the application's colour ----

void CZavuVisualManager2010::SetMainButtonColor(COLORREF color) {
    CZavuVisualManager2007::SetMainButtonColor(color);
    // The recoloured copies still have the old colour. Clearing them makes InMainColor build new
    // ones at the next draw; without this it would find them valid and go on using them.
    for (CZavuControlRenderer* const skin :
         {&m_ctrlRibbonBtnMainColored, &m_ctrlRibbonBsBtnNormalColored, &m_ctrlRibbonBsBtnViewColored}) {
        skin->CleanUp();
    }
}

// Returns the skin itself when no application colour is set, and otherwise a recoloured copy kept
// in colored. The copy is made at first use and reused until SetMainButtonColor clears it, so each
// skin needs a colored member of its own that is on the list there. The const callers can only
// pass such members if they are mutable.
const CZavuControlRenderer& CZavuVisualManager2010::InMainColor(const CZavuControlRenderer& skin,
                                                                CZavuControlRenderer& colored) const {
    if (m_clrMainButton == CLR_NONE) {
        return skin;
    }
    if (!colored.IsValid()) {
        skin.CopyTo(colored);
        colored.GetImages().Recolor(kApplicationColor, m_clrMainButton, TRUE);
    }
    return colored;
}

void CZavuVisualManager2010::OnDrawRibbonApplicationButton(CDC* dc, CZavuRibbonMainButton* mainButton) {
    if (!CanDraw(m_ctrlRibbonBtnMain)) {
        return CZavuVisualManager2007::OnDrawRibbonApplicationButton(dc, mainButton);
    }
    const bool isOpen = mainButton->IsDroppedDown();
    // Focus and an open menu count as hot. An open button is then drawn pressed even when the
    // mouse is elsewhere, while a press without highlight, focus or open menu is drawn as normal.
    const bool isHot = mainButton->IsHighlighted() || mainButton->IsFocused() || isOpen;
    InMainColor(m_ctrlRibbonBtnMain, m_ctrlRibbonBtnMainColored)
        .Draw(dc, mainButton->rect,
              !isHot                              ? kSkinNormal
              : mainButton->IsPressed() || isOpen ? kSkinPressed
                                                  : kSkinHot);
}

// ---- the caption, tabs and categories ----

bool CZavuVisualManager2010::HasQuickAccessBand(const CZavuRibbonBar& ribbonBar) const {
    // A quick access toolbar with fewer than two entries gets no band.
    return m_ctrlRibbonCaptionQA.IsValid() && ribbonBar.quickAccessToolbar.arButtons.size() >= 2;
}

void CZavuVisualManager2010::DrawQuickAccessBand(CDC* dc, const CZavuRibbonBar& ribbonBar, const CRect&, BOOL active) {
    const CZavuRibbonQuickAccessToolbar& toolbar = ribbonBar.quickAccessToolbar;
    if (!HasQuickAccessBand(ribbonBar)) {
        return;
    }
    // Negative insets make the rectangle grow by one pixel on each side. Top and right are
    // replaced just below, so the growth lasts only at the left and the bottom.
    CRect band = Deflated(toolbar.rect, -1, -1);
    band.top = GetBandTop(ribbonBar, band);
    band.right = toolbar.GetCommandsRect().right + GlobalData().Scale(3);
    m_ctrlRibbonCaptionQA.Draw(dc, band, active ? 0 : 1);
}

void CZavuVisualManager2010::OnDrawRibbonBackstageCommand(CDC* dc, CZavuRibbonBar* ribbonBar, CRect rect) {
    if (CanDraw(m_ctrlMainBorderCaption)) {
        FillTabRow(dc, *ribbonBar, rect);
    }
}

/// The caption goes on behind the tabs, whose texts have its colour.
void CZavuVisualManager2010::FillTabRow(CDC* dc, const CWnd& ribbonBar, const CRect& rect) {
    // Only the lowest pixel row of the caption's interior serves as the source: with an interior
    // bottom of 30 it is the row from 29 to 30. That way the tab row carries on from where the
    // caption ends.
    CRect foot = m_ctrlMainBorderCaption.GetInteriorRect();
    foot.top = foot.bottom - 1;
    m_ctrlMainBorderCaption.GetImages().DrawPiece(dc, rect, IsWindowActive(ribbonBar.GetParent()) ? 0 : 1, foot);
}

COLORREF CZavuVisualManager2010::OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active) {
    if (!CanDraw(m_ctrlRibbonCategoryTab)) {
        return CZavuVisualManager2007::OnDrawRibbonTab(dc, tab, active);
    }
    enum { kHot, kActive, kActiveWithKeyTips };
    const RibbonTabFacts is = FactsOf(*tab, active);
    const CZavuRibbonBar* const bar = tab->GetBar();
    const auto* const context = GetContextStyle(is.color);
    // Without a valid separator skin the compression is treated as 0, so the tab is not shifted
    // either.
    const int separator = m_ctrlRibbonCategoryTabSep.IsValid() ? is.compression : 0;
    CRect rect = tab->rect;
    // The local copy reaches one pixel below the tab, over the edge of what lies beneath.
    // tab->rect itself stays unchanged and still gives the separator its bottom.
    ++rect.bottom;
    rect.left += separator > 0 ? 1 : 0;
    // The array counts from 0 and the tab colours from 1. A colour without a context style must
    // not get to the index, since 0 would become -1, so context is tested first.
    if (is.isActive && context && bar && !bar->IsMinimized()) {
        DrawTabGlow(dc, m_ctxtCategory2010[is.color - 1].ctrlTabGlow, rect);
    }
    // A tab that is not active, hot or pressed gets no skin, and the caption drawn by FillTabRow
    // shows behind its text. A context's own tab skin is preferred when it is valid.
    if (is.isActive || is.isHot || tab->IsPressed()) {
        (context && context->ctrlTab.IsValid() ? context->ctrlTab : m_ctrlRibbonCategoryTab)
            .Draw(dc, rect,
                  !is.isActive                     ? kHot
                  : bar && bar->nKeyTipsLevel >= 0 ? kActiveWithKeyTips
                                                   : kActive);
    }
    const int width = m_ctrlRibbonCategoryTabSep.GetParams().m_rectImage.Width();
    DrawTabSeparator(dc, {rect.right, rect.top, rect.right + width, tab->rect.bottom}, separator);
    return (context ? context->textTab : m_textRibbonCategory).Of(is.isActive, is.isHot);
}

/// It reaches up into the caption.
void CZavuVisualManager2010::DrawTabGlow(CDC* dc, const CZavuControlRenderer& glow, CRect tab) const {
    const CSize size = glow.GetParams().m_rectImage.Size();
    // A glow narrower than the tab is centred at its own width, not stretched: 40 wide on a tab
    // from 0 to 100 gives 30 to 70. A wider one is held to the width of the tab.
    if (size.cx < tab.Width()) {
        tab.left += (tab.Width() - size.cx) / 2;
        tab.right = tab.left + size.cx;
    }
    // The glow starts half its height above the tab and always keeps its full height, so how far
    // down it reaches depends on the picture and not on the tab.
    tab.top -= size.cy / 2;
    tab.bottom = tab.top + size.cy;
    glow.Draw(dc, tab);
}

COLORREF CZavuVisualManager2010::OnDrawRibbonContextCaption(CDC* dc, CZavuRibbonContextCaption* contextCaption) {
    const COLORREF textColor = CZavuVisualManager2007::OnDrawRibbonContextCaption(dc, contextCaption);
    // GetContextStyle has to accept the colour before it is used as an index, for the same reason
    // as in OnDrawRibbonTab. The separators go over all of the caption's tabs, after the base
    // class has drawn the caption.
    if (const int color = contextCaption->GetColorIndex(); CanDrawStyleImages() && GetContextStyle(color)) {
        m_ctxtCategory2010[color - 1].ctrlSeparator.Draw(dc, GetContextTabs(*contextCaption));
    }
    return textColor;
}

void CZavuVisualManager2010::OnDrawRibbonContextCategoryText(CDC* dc, CZavuRibbonContextCaption* contextCaption,
                                                             const CString& text, CRect rect, BOOL glass,
                                                             BOOL maximized) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2007::OnDrawRibbonContextCategoryText(dc, contextCaption, text, rect, glass,
                                                                       maximized);
    }
    constexpr UINT kFormat = DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS;
    // The grey copy, one pixel to the right and down, is a shadow and must be drawn before the
    // white text. Both use the same format, so they are cut off with an ellipsis at the same
    // place.
    DrawColoredText(dc, text, rect + CSize(1, 1), kFormat, RGB(100, 100, 100));
    DrawColoredText(dc, text, rect, kFormat, kWhiteColor);
}

void CZavuVisualManager2010::OnDrawRibbonCategory(CDC* dc, CZavuRibbonCategory* category, CRect rect) {
    // A category on the backstage view is left unpainted while style images are on. The order of
    // the tests matters, as pParentMenuBar may be null.
    if (!CanDrawStyleImages() || !category->pParentMenuBar || !category->pParentMenuBar->IsBackstageView()) {
        CZavuVisualManager2007::OnDrawRibbonCategory(dc, category, rect);
    }
}

int CZavuVisualManager2010::GetRibbonCategoryPanelGap(CZavuRibbonCategory* category) {
    // Panels stand side by side without a gap, except in a category with a main panel. A null
    // category also gives 0 here and does not get to the base class.
    return CanDrawStyleImages() && (!category || !category->GetMainPanel())
               ? 0
               : CZavuVisualManager2007::GetRibbonCategoryPanelGap(category);
}

CSize CZavuVisualManager2010::GetRibbonMinimizeButtonImageSize() {
    // The extra four scaled pixels go to the width only; OnDrawRibbonMinimizeButtonImage then
    // centres the picture in the element.
    return CanDraw(m_imgRibbonBtnMinimize) ? m_imgRibbonBtnMinimize.GetImageSize() + CSize(GlobalData().Scale(4), 0)
                                           : CZavuVisualManager2007::GetRibbonMinimizeButtonImageSize();
}

void CZavuVisualManager2010::OnDrawRibbonMinimizeButtonImage(CDC* dc, CZavuBaseRibbonElement* element,
                                                             BOOL secondImage) {
    if (!CanDraw(m_imgRibbonBtnMinimize)) {
        return CZavuVisualManager2007::OnDrawRibbonMinimizeButtonImage(dc, element, secondImage);
    }
    m_imgRibbonBtnMinimize.DrawInRect(dc, element->rect, secondImage ? 1 : 0, Align::Center, Align::Center, CRect(),
                                      element->IsDisabled() ? 128 : 255);
}

// ---- panels ----

COLORREF CZavuVisualManager2010::OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect caption) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2007::OnDrawRibbonPanel(dc, panel, panelRect, caption);
    }
    // The main panel has its own painting and leaves early, so the context, hot and option
    // handling below never applies to it.
    if (const auto* const main = dynamic_cast<const CZavuRibbonMainPanel*>(panel)) {
        if (panel->IsBackstageViewPanel()) {
            m_ctrlRibbonBsPanelBack.Draw(dc, main->GetMenuAreaRect());
        } else {
            DrawRibbonMainPanel(dc, *main, panelRect);
        }
        return m_textRibbonPanel.normal;
    }
    const bool isHot = panel->IsHighlighted();
    // Panels in menu mode, collapsed panels and those whose parent menu bar has no panel get a
    // text colour but no background.
    if (panel->bMenuMode || panel->IsCollapsed() || (panel->pParentMenuBar && !panel->pParentMenuBar->GetPanel())) {
        return m_textRibbonPanel.Of(false, isHot);
    }
    const CZavuControlRenderer* skin = &m_ctrlRibbonPanelBack;
    const bool isOfContext = IsPanelOfContext(*panel);
    // The index is valid only because IsPanelOfContext has been asked first. A context without a
    // valid panel skin keeps the ordinary one, though the text colour returned at the end is still
    // the context's.
    if (isOfContext) {
        const auto& context = m_ctxtCategory2010[panel->pParentCategory->tab.nTabColor - 1];
        skin = context.ctrlPanelBack.IsValid() ? &context.ctrlPanelBack : skin;
    }
    // An option panel gets the interior of the skin without its frame, and a separator in its
    // bottom two pixel rows in place of a border.
    if (panel->bPanelOption) {
        skin->FillInterior(dc, panelRect, isHot ? 1 : 0);
        panelRect.top = panelRect.bottom - 2;
        DrawSeparatorWithPens(dc, panelRect, m_penBottomLineLight, m_penSeparator2, TRUE);
    } else {
        skin->Draw(dc, panelRect, isHot ? 1 : 0);
    }
    return (isOfContext ? m_textRibbonContextPanel : m_textRibbonPanel).Of(false, isHot);
}

COLORREF CZavuVisualManager2010::OnFillRibbonPanelCaption(CDC*, CZavuRibbonPanel*, CRect) {
    return CanDrawStyleImages() ? m_textRibbonPanelCaption.normal : GlobalData().clrCaptionText;
}

void CZavuVisualManager2010::OnDrawRibbonGroupSeparator(CDC* dc, CRect rect) {
    // There is no base call here: without style images no separator is drawn.
    if (CanDrawStyleImages()) {
        m_ctrlRibbonBtnGroupSeparator.Draw(dc, rect);
    }
}

void CZavuVisualManager2010::OnDrawRibbonBackstageSeparator(CDC* dc, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2007::OnDrawRibbonBackstageSeparator(dc, rect);
    }
    // The gradient starts from the application's colour if one has been set and from
    // kApplicationColor if not, so it matches the recoloured buttons.
    FillAcross(dc, rect, ColorOr(m_clrMainButton, kApplicationColor), m_clrMenuLight);
    DrawLine(dc, rect.TopLeft(), {rect.right, rect.top}, GlobalData().clrBarDkShadow);
}

// ---- elements ----

COLORREF CZavuVisualManager2010::OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element) {
    // Edits are left to the base class even when the skins are loaded.
    if (!CanDraw(m_ctrlRibbonBtnNormal[0]) || dynamic_cast<const CZavuRibbonEdit*>(element)) {
        return CZavuVisualManager2007::OnFillRibbonButton(dc, element);
    }
    const RibbonButtonState is(*element);
    // Null for elements of other types, which is why the choice between the two menu skins below
    // tests it.
    const auto* const button = dynamic_cast<const CZavuRibbonButton*>(element);
    // A backstage command copied to the quick access toolbar is drawn there like any other ribbon
    // button.
    if (element->IsBackstageMode() && !element->bQuickAccessCopy) {
        return FillBackstageCommand(dc, *element, is);
    }
    if (is.isSplit && is.isGrouped && m_ctrlRibbonBtnGroupMenu_F[0].IsValid()) {
        GroupedSplitStates(is).Draw(dc, *button, m_ctrlRibbonBtnGroupMenu_F[0], m_ctrlRibbonBtnGroupMenu_L[1]);
        return CLR_NONE;
    }
    const auto& skins = button && button->bMenuOnBottom ? m_ctrlRibbonBtnMenu_V : m_ctrlRibbonBtnMenu_H;
    // A split button at rest or disabled falls through to the base class, as does one on a
    // collapsed panel. PlainSplitStates relies on this, having no pictures for those cases.
    if (is.isSplit && !is.isGrouped && !is.isCollapsedPanel && !is.isDisabled && skins[0].IsValid() &&
        (is.isPressed || is.isChecked || is.isHot || is.isDropped)) {
        PlainSplitStates(is).Draw(dc, *button, skins[0], skins[1]);
        return CLR_NONE;
    }
    return CZavuVisualManager2007::OnFillRibbonButton(dc, element);
}

COLORREF CZavuVisualManager2010::FillBackstageCommand(CDC* dc, const CZavuBaseRibbonElement& element,
                                                      const RibbonButtonState& is) const {
    enum { kHot, kPressed, kFocusedDisabled };
    // A command with a sub item opens a page and uses the view skin, and it stays marked for as
    // long as it is checked. Other commands show kPressed only while they are being pressed.
    const bool showsPage = element.GetBackstageSubItem() != nullptr;
    const bool isShown = showsPage && is.isChecked && !is.looksDisabled;
    const CZavuControlRenderer& skin = showsPage ? InMainColor(m_ctrlRibbonBsBtnView, m_ctrlRibbonBsBtnViewColored)
                                                 : InMainColor(m_ctrlRibbonBsBtnNormal, m_ctrlRibbonBsBtnNormalColored);
    const bool isActive = isShown || (is.isPressed && !is.looksDisabled);
    // Looking disabled outranks everything else: such a command gets a picture only when it has
    // the focus, so that keyboard users can still see where they are. Otherwise active beats hot,
    // and a command at rest gets no picture.
    const int image = is.looksDisabled ? is.isFocused ? kFocusedDisabled : kNone
                      : isActive       ? kPressed
                      : is.isHot       ? kHot
                                       : kNone;
    if (image != kNone) {
        skin.Draw(dc, element.rect, image);
    }
    // Drawn after the skin so that the mark at the far edge lies on top of it.
    if (isShown) {
        m_imgRibbonBsBtnViewIcon.DrawInRect(dc, element.rect, 0, Align::Far, Align::Center);
    }
    return is.looksDisabled ? m_textRibbonBs.disabled : m_textRibbonBs.Of(isActive, is.isHot);
}

COLORREF CZavuVisualManager2010::GetRibbonEditBackgroundColor(CZavuRibbonEditCtrl* editWnd, BOOL highlighted,
                                                              BOOL panelHighlighted, BOOL disabled) {
    // The control may be null or have no ribbon edit behind it; both cases go to the base class.
    // So do edits outside a toolbar row, while those in one get plain system colours with no
    // highlighted variant.
    const CZavuRibbonEdit* const edit = editWnd ? editWnd->pEdit.Get() : nullptr;
    if (!CanDrawStyleImages() || !edit || !edit->bToolbarRow) {
        return CZavuVisualManager2007::GetRibbonEditBackgroundColor(editWnd, highlighted, panelHighlighted, disabled);
    }
    return disabled ? GlobalData().clrBtnFace : GlobalData().clrWindow;
}

void CZavuVisualManager2010::OnDrawRibbonPaletteIconGlyph(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon, int glyph,
                                                          CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2007::OnDrawRibbonPaletteIconGlyph(dc, galleryIcon, glyph, rect);
    }
    // Disabled glyphs are a darker grey in the black style than in the others, where light grey is
    // used.
    CZavuMenuImages::DrawCentered(dc, glyph, rect,
                                  !galleryIcon->IsDisabled() ? CZavuMenuImages::kBlack
                                  : m_Style == StyleBlack    ? CZavuMenuImages::kGray
                                                             : CZavuMenuImages::kLightGray);
}
