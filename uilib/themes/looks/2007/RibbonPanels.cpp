// The ribbon's panels, buttons and application menu.

#include "uilib/ribbon/bar/RibbonStatusBar.h"
#include "uilib/ribbon/edits/RibbonEdit.h"
#include "uilib/ribbon/elements/RibbonButtonsGroup.h"
#include "uilib/ribbon/elements/RibbonDefaultPanelButton.h"
#include "uilib/ribbon/galleries/RibbonPaletteIcon.h"
#include "uilib/ribbon/menu/RecentFileButton.h"
#include "uilib/ribbon/menu/RibbonMainPanel.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/themes/looks/2007/RibbonButtonState.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/RibbonFacts.h"

namespace {

using Align = CZavuToolBarImages::Align;

constexpr int kNone = SplitStates::kNone;

// Pressed counts only while the element is also hot, and hot only while it is not pressed, so the
// two are never passed as true together. A button held down after the mouse has left it, and
// without the focus, gives neither.
int ImageOf(const CZavuBaseRibbonElement& element) {
    const bool isHot = element.IsHighlighted() || element.IsFocused();
    return SkinStateOf(element.IsDisabled(), element.IsPressed() && isHot, isHot && !element.IsPressed());
}

int ContextColorOf(const CZavuBaseRibbonElement& element) {
    return element.pParentCategory ? element.pParentCategory->tab.nTabColor : 0;
}

// The skins of split buttons have these states for what is neither hot nor pressed itself, beside those that their
// drawing counts.

SplitStates GroupedSplitStates(const RibbonButtonState& is) {
    // Disabled and open are settled first and return; below them each later step overrides the
    // earlier: rest, focus, the part under the mouse, then a pressed command part. Unchecked and
    // unfocused, with the mouse on the command, the pair goes from {0, 0} to {1, 5}, and to {2, 5}
    // once pressed.
    if (is.isDisabled) {
        return is.isChecked ? SplitStates{5, 4} : SplitStates{0, 0};
    }
    if (is.IsOpen()) {
        return {is.isChecked ? 3 : 6, 3};
    }
    SplitStates states{is.isChecked ? 3 : 0, is.isChecked && is.isHot ? 5 : 0};
    if (is.isFocused) {
        states = {6, 5};
    }
    if (is.IsHalfHot()) {
        // The command part is 4 or 3 when checked and 1 or 6 when not, the first of each pair if
        // it is the hot part itself. The other part is not left at rest: with the mouse on the
        // menu of an unchecked button the pair is {6, 1}.
        states = {is.isChecked ? is.isCommandHot ? 4 : 3 : is.isCommandHot ? 1 : 6, is.isMenuHot ? 1 : 5};
    }
    if (is.isPressed && is.isCommandHot) {
        states.command = 2;
    }
    return states;
}

SplitStates OldGroupedSplitStates(const RibbonButtonState& is) {
    // The older looks light both parts together: hot is {1, 1} unchecked and {4, 1} checked,
    // whichever part is under the mouse. A press on the menu part falls back to the rest states,
    // and a disabled button looks the same checked or not.
    const int atRest = is.isChecked ? 3 : 0;
    if (is.isDisabled) {
        return {0, 0};
    }
    if (is.IsOpen()) {
        return {atRest, 3};
    }
    if (is.isPressed) {
        return is.isCommandHot ? SplitStates{2, 1} : SplitStates{atRest, 0};
    }
    return is.isHot ? SplitStates{atRest + 1, 1} : SplitStates{atRest, 0};
}

SplitStates PlainSplitStates(const RibbonButtonState& is) {
    if (is.IsOpen()) {
        return {5, 2};
    }
    // kNone leaves a part undrawn, which is the result for a button that is pressed but neither
    // checked, focused nor hot in either part. The steps override in order: checked replaces
    // focus, and a hot part replaces both, so a checked button with the mouse on its command ends
    // at {3, 4}.
    SplitStates states{kNone, kNone};
    if (is.isFocused) {
        states = {5, 4};
    }
    if (is.isChecked) {
        states = {2, 2};
    }
    if (is.isCommandHot) {
        states = {is.isPressed ? 1 : is.isChecked ? 3 : 0, 4};
    } else if (is.isMenuHot) {
        states = {is.isChecked ? 3 : 5, is.isPressed ? 4 : 0};
    }
    return states;
}

SplitStates OldPlainSplitStates(const RibbonButtonState& is) {
    // The sum in the last line relies on kNone being -1: an unchecked button is undrawn at rest
    // and gets image -1 + 1 = 0 when hot, while a checked one goes from 2 to 3.
    const int atRest = is.isChecked ? 2 : kNone;
    if (is.IsOpen()) {
        return {2, 2};
    }
    if (is.isPressed && is.isHot) {
        const int other = is.isChecked ? 2 : 0;
        return {is.isCommandHot ? 1 : other, other};
    }
    return is.isHot && !is.isPressed ? SplitStates{atRest + 1, atRest + 1} : SplitStates{atRest, atRest};
}

}  // namespace

// ---- panels ----

COLORREF CZavuVisualManager2007::OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect caption) {
    // Draws the panel's ground and returns the colour for its texts. The kinds are told apart from
    // special to plain: the application menu, then panels in the tab style, which get at most a
    // separator, then ordinary ones with their skins.
    if (!CanDrawStyleImages()) {
        return CZavuVisualManagerXP::OnDrawRibbonPanel(dc, panel, panelRect, caption);
    }
    if (const auto* const main = dynamic_cast<const CZavuRibbonMainPanel*>(panel)) {
        DrawRibbonMainPanel(dc, *main, panelRect);
        return m_textRibbonPanel.normal;
    }
    const bool isHot = panel->IsHighlighted();
    if (panel->IsMainButtonTabStyle()) {
        if (!panel->bMenuMode && !panel->IsCollapsed()) {
            const int gap = GlobalData().Scale(4);
            DrawSeparatorWithPens(dc,
                                  {panelRect.right, panelRect.top + gap, panelRect.right + 2, panelRect.bottom - gap},
                                  m_penBottomLineLight, m_penSeparatorLight, FALSE);
        }
        return m_textRibbonPanel.Of(false, isHot);
    }
    const bool isOfContext = IsPanelOfContext(*panel);
    const CZavuControlRenderer& body = isOfContext ? m_ctrlRibbonContextPanelBack_T : m_ctrlRibbonPanelBack_T;
    const CZavuControlRenderer& foot = isOfContext ? m_ctrlRibbonContextPanelBack_B : m_ctrlRibbonPanelBack_B;
    if (!panel->IsCollapsed() && caption.Height() > 0 && body.IsValid()) {
        // With a valid foot skin the body stops where the caption begins: a bottom of 90 and a
        // caption 17 high put the seam at 73. Without one, the body reaches down to the panel's
        // bottom.
        const int middle = panelRect.bottom - (foot.IsValid() ? caption.Height() : 0);
        body.Draw(dc, {panelRect.left, panelRect.top, panelRect.right, middle}, isHot ? 1 : 0);
        foot.Draw(dc, {panelRect.left, middle, panelRect.right, panelRect.bottom}, isHot ? 1 : 0);
    }
    return (isOfContext ? m_textRibbonContextPanel : m_textRibbonPanel).Of(false, isHot);
}

bool CZavuVisualManager2007::IsPanelOfContext(const CZavuRibbonPanel& panel) const {
    // A panel opened from a quick access copy counts as plain even if its category has a context
    // style. Ground and caption both ask here, which keeps their colours in agreement.
    const CZavuBaseRibbonElement* const opener = panel.GetPopupOwner();
    return panel.pParentCategory && GetContextStyle(panel.pParentCategory->tab.nTabColor) &&
           !(opener && opener->bQuickAccessCopy);
}

void CZavuVisualManager2007::DrawRibbonMainPanel(CDC* dc, const CZavuRibbonMainPanel& panel, CRect rect) {
    if (panel.IsBackstageViewPanel()) {
        const CRect menu = panel.GetMenuAreaRect();
        FillUpwards(dc, menu, m_clrToolBarGradientDark, m_clrToolBarGradientLight);
        return DrawLine(dc, {menu.right - 1, menu.top}, {menu.right - 1, menu.bottom}, m_clrToolBarBottomLine);
    }
    // The skin is drawn this much beyond the panel's rectangle on every side. In the tab style,
    // except for the 2010 style, the width comes from the skin's own left side.
    const int border = panel.IsMainButtonTabStyle() && !IsRibbon2010Style()
                           ? m_ctrlRibbonMainPanel.GetParams().m_rectSides.left
                           : GetPopupMenuBorderSize();
    rect.InflateRect(border, border);
    m_ctrlRibbonMainPanel.Draw(dc, rect);
}

void CZavuVisualManager2007::OnDrawRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawRibbonPanelCaption(dc, panel, rect);
    }
    const CString name = panel->GetDisplayName();
    if (panel->IsMainPanel() || name.IsEmpty()) {
        return;
    }
    if (panel->launchButton.HasCommand()) {
        rect.right = panel->launchButton.rect.left;
        rect.DeflateRect(1, 1);
        rect.OffsetRect(-1, -1);
    } else {
        rect.DeflateRect(1, 1);
        // Makes the width odd: 100 is 98 after deflating and becomes 97, while 101 is 99 and
        // stays.
        rect.right -= rect.Width() % 2 == 0 ? 1 : 0;
        rect.OffsetRect(0, -1);
    }
    // The tab style is asked first, so a context panel there takes the plain panel texts; outside
    // it, or in the 2010 style, the context decides.
    const TextColors& text = panel->IsMainButtonTabStyle() && !IsRibbon2010Style() ? m_textRibbonPanel
                             : IsPanelOfContext(*panel)                            ? m_textRibbonContextPanelCaption
                                                                                   : m_textRibbonPanelCaption;
    DrawColoredText(dc, name, rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS,
                    text.Of(false, panel->IsHighlighted()));
}

void CZavuVisualManager2007::OnDrawRibbonLaunchButton(CDC* dc, CZavuRibbonLaunchButton* launchButton,
                                                      CZavuRibbonPanel* panel) {
    if (!CanDraw(m_imgRibbonBtnLaunchIcon)) {
        return CZavuVisualManager2003::OnDrawRibbonLaunchButton(dc, launchButton, panel);
    }
    CRect rect = launchButton->rect;
    if (!IsOldStyleType()) {
        rect.right -= 1;
        rect.bottom -= 1;
    }
    const int image = ImageOf(*launchButton);
    m_ctrlRibbonBtnLaunch.Draw(dc, rect, image);
    // The strip may hold fewer icons than the button has states; a state without its own icon uses
    // the first.
    m_imgRibbonBtnLaunchIcon.DrawInRect(dc, rect, image < m_imgRibbonBtnLaunchIcon.GetCount() ? image : 0,
                                        Align::Center, Align::Center);
}

// ---- the button of a collapsed panel ----

void CZavuVisualManager2007::OnDrawRibbonDefaultPanelButton(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton) {
    if (!CanDraw(m_ctrlRibbonBtnDefault)) {
        return CZavuVisualManager2003::OnDrawRibbonDefaultPanelButton(dc, panelButton);
    }
    CRect rect = panelButton->rect;
    const bool isHot = panelButton->IsHighlighted();
    // A search result is drawn as a push button and skips OnFillRibbonButton. Here hot outranks
    // pressed, unlike in ImageOf.
    if (panelButton->bSearchResult) {
        m_ctrlRibbonBtnPush.Draw(dc, rect, isHot ? kSkinHot : panelButton->IsPressed() ? kSkinPressed : kSkinNormal);
        return OnDrawRibbonDefaultPanelButtonContent(dc, panelButton);
    }
    // For a quick access copy isCollapsedPanel is false, so this fills it like an ordinary button
    // and the skins below go on top; only the panel's own button can reach FillCollapsedPanel.
    OnFillRibbonButton(dc, panelButton);
    if (panelButton->bQuickAccessCopy) {
        if (m_ctrlRibbonBtnDefaultQAT.IsValid()) {
            const int image = panelButton->IsDroppedDown() ? kSkinPressed : ImageOf(*panelButton);
            m_ctrlRibbonBtnDefaultQAT.Draw(dc, rect, image);
        } else if (m_ctrlRibbonBtnDefaultQATIcon.IsValid()) {
            const int height = m_ctrlRibbonBtnDefaultQATIcon.GetParams().m_rectImage.Height();
            rect.DeflateRect(1, 0);
            // The skin sits at the bottom at its natural height. If the button is lower than that,
            // the strip shrinks to half the button: with a skin 24 high, a button of 30 gets 24
            // and one of 22 gets 11.
            rect.top = rect.bottom - (rect.Height() < height ? rect.Height() / 2 : height);
            m_ctrlRibbonBtnDefaultQATIcon.Draw(dc, rect);
        }
    } else if (m_ctrlRibbonBtnDefaultIcon.IsValid()) {
        // The picture lies 10 pixels below the upper edge, as the screen is scaled, and so in the middle of this frame.
        const int around = GlobalData().Scale(7);
        const int top = rect.top + GlobalData().Scale(3);
        const CSize image = panelButton->GetImageSize(CZavuBaseRibbonElement::LargeImage);
        // Centres the frame around the picture. Unscaled, for a button from 0 to 60 and an image
        // 32 wide, the left edge is 30 - 16 - 7 = 7 and the right one 7 + 32 + 14 = 53, which
        // leaves 7 on either side.
        const int left = (rect.left + rect.right) / 2 - image.cx / 2 - around;
        m_ctrlRibbonBtnDefaultIcon.Draw(dc, {left, top, left + image.cx + 2 * around, top + image.cy + 2 * around});
    }
    OnDrawRibbonDefaultPanelButtonContent(dc, panelButton);
}

void CZavuVisualManager2007::OnFillRibbonDefaultPanelButtonCaption(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton,
                                                                   CRect rect, BOOL selected, BOOL highlighted) {
    if (!CanDraw(m_ctrlRibbonBtnDefaultIcon)) {
        return CZavuVisualManager2003::OnFillRibbonDefaultPanelButtonCaption(dc, panelButton, rect, selected,
                                                                             highlighted);
    }
    rect.left = rect.right - m_ctrlRibbonBtnDefaultIcon.GetParams().m_rectImage.Width();
    m_ctrlRibbonBtnDefaultIcon.Draw(dc, rect);
    DrawEmbossedGlyph(dc, CZavuMenuImages::kArrowDown, rect, CZavuMenuImages::kBlack);
}

// ---- buttons ----

COLORREF CZavuVisualManager2007::OnFillRibbonButton(CDC* dc, CZavuBaseRibbonElement* element) {
    // Fills a ribbon element and returns its text colour, or CLR_NONE where it names none. Edits
    // are done first, then split buttons, grouped before plain; what is left is filled as one
    // whole, by FillCollapsedPanel or FillWholeButton. The flags are a local copy that is adjusted
    // on the way, so the order of the adjustments matters.
    if (!CanDraw(m_ctrlRibbonBtnNormal[0])) {
        return CZavuVisualManagerXP::OnFillRibbonButton(dc, element);
    }
    const auto* const button = dynamic_cast<const CZavuRibbonButton*>(element);
    RibbonButtonState is(*element);
    if (const auto* const edit = dynamic_cast<const CZavuRibbonEdit*>(element)) {
        FillSolid(dc, GetEditBox(*edit),
                  GetRibbonEditBackgroundColor(edit->pWndEdit.get(), is.isChecked || is.IsOpen() || is.isHot, FALSE,
                                               is.isDisabled));
        return CLR_NONE;
    }
    if (IsCommandOfShownPage(*element)) {
        // The command whose page is shown gets no hot look, and as it no longer counts as a menu
        // item, its check survives the next step. That is why this comes before it.
        is.isMenuItem = is.isHot = false;
    }
    // Menu items lose their checked fill unless IsMenuModeExempt spares them.
    is.isChecked = is.isChecked && !(is.isMenuItem && !element->IsMenuModeExempt());
    if (is.isSplit && button) {
        // The command skin decides for both parts. If it is not valid, a grouped button is tried
        // as a plain split one.
        if (const GroupSkins skins = GetGroupSkins(*element); is.isGrouped && skins.command->IsValid()) {
            (IsOldStyleType() ? OldGroupedSplitStates(is) : GroupedSplitStates(is))
                .Draw(dc, *button, *skins.command, *skins.menu);
            return CLR_NONE;
        }
        const auto& skins = button->bMenuOnBottom ? m_ctrlRibbonBtnMenu_V : m_ctrlRibbonBtnMenu_H;
        if (!is.isCollapsedPanel && skins[0].IsValid()) {
            // At rest or disabled, a plain split button has no fill, and only its unlit text
            // colour is returned. The functions for the plain split states do not check for
            // disabled themselves, so they rely on this test.
            if (!is.isDisabled && (is.isPressed || is.isChecked || is.isHot || is.isDropped)) {
                (IsOldStyleType() ? OldPlainSplitStates(is) : PlainSplitStates(is))
                    .Draw(dc, *button, skins[0], skins[1]);
                return CLR_NONE;
            }
            return GetRibbonButtonText(*element, is, false);
        }
    }
    // With its menu open, an enabled button shows its checked image without hot or pressed
    // variants: 2 in the plain skin, 3 in a group.
    if (is.IsOpen()) {
        is.isChecked = true;
        is.isPressed = is.isHot = false;
    }
    return is.isCollapsedPanel ? FillCollapsedPanel(dc, *element, is) : FillWholeButton(dc, *element, is);
}

CZavuVisualManager2007::GroupSkins CZavuVisualManager2007::GetGroupSkins(const CZavuBaseRibbonElement& element) const {
    // Buttons that are not to be joined are treated as standing alone. NotInGroup ends in the
    // default too, so the pointers are never null, and callers have to check isGrouped themselves.
    switch (JoinsGroupedButtons() ? element.nGroupLocation : CZavuBaseRibbonElement::AloneInGroup) {
        case CZavuBaseRibbonElement::FirstInGroup:
            return {&m_ctrlRibbonBtnGroup_F, &m_ctrlRibbonBtnGroupMenu_F[0], &m_ctrlRibbonBtnGroupMenu_F[1]};
        case CZavuBaseRibbonElement::LastInGroup:
            return {&m_ctrlRibbonBtnGroup_L, &m_ctrlRibbonBtnGroupMenu_L[0], &m_ctrlRibbonBtnGroupMenu_L[1]};
        case CZavuBaseRibbonElement::InsideGroup:
            return {&m_ctrlRibbonBtnGroup_M, &m_ctrlRibbonBtnGroupMenu_M[0], &m_ctrlRibbonBtnGroupMenu_M[1]};
        default:
            // A split button on its own has both outer ends, so it pairs the command part of a
            // first button with the menu part of a last one.
            return {&m_ctrlRibbonBtnGroup_S, &m_ctrlRibbonBtnGroupMenu_F[0], &m_ctrlRibbonBtnGroupMenu_L[1]};
    }
}

COLORREF CZavuVisualManager2007::FillCollapsedPanel(CDC* dc, const CZavuBaseRibbonElement& element,
                                                    const RibbonButtonState& is) const {
    constexpr int kFocused = 3;
    const ContextCategoryStyle* const context = GetContextStyle(ContextColorOf(element));
    const CZavuControlRenderer& skin =
        context && context->ctrlBtnDefault.IsValid() ? context->ctrlBtnDefault : m_ctrlRibbonBtnDefault;
    // Pressed is asked first, so a button held down with the mouse elsewhere shows as normal even
    // if checked.
    int image = is.isPressed   ? is.isHot ? kSkinPressed : kSkinNormal
                : is.isHot     ? kSkinHot
                : is.isChecked ? kSkinPressed
                               : kSkinNormal;
    if (is.isFocused && !is.isDropped && m_ctrlRibbonBtnDefault.GetImageCount() > kFocused) {
        image = kFocused;
    }
    skin.Draw(dc, element.rect, image);
    return m_textToolBarBtn.highlighted;
}

COLORREF CZavuVisualManager2007::FillWholeButton(CDC* dc, const CZavuBaseRibbonElement& element,
                                                 const RibbonButtonState& is) const {
    if (const CZavuControlRenderer& skin = *GetGroupSkins(element).whole; is.isGrouped && skin.IsValid()) {
        // Grouped skins have images for rest too: 0, then 1 when hot and 2 when pressed, with 3
        // and 4 for checked at rest and checked hot. So there is a fill in each state, and the
        // text counts as lit even at rest.
        const int atRest = is.isChecked ? 3 : 0;
        skin.Draw(dc, element.rect, is.isDisabled ? 0 : !is.isHot ? atRest : is.isPressed ? 2 : atRest + 1);
        return GetRibbonButtonText(element, is, true);
    }
    constexpr double kBig = 1.5;
    const int smallHeight = m_ctrlRibbonBtnNormal[0].GetParams().m_rectImage.Height();
    // Taller than one and a half small images means big: with a small image of 22 that is above
    // 33. The bool then serves as the index, 0 for small and 1 for big.
    const bool isBig = element.rect.Height() > kBig * smallHeight && m_ctrlRibbonBtnNormal[1].IsValid();
    // Plain buttons have no rest image. From kNone, which is -1, hot gives 0; from checked, 2, it
    // gives 3; pressed while hot is 1 for both.
    const int atRest = is.isChecked ? 2 : kNone;
    const int image = is.isDisabled ? kNone : !is.isHot ? atRest : is.isPressed ? 1 : atRest + 1;
    if (image != kNone) {
        m_ctrlRibbonBtnNormal[isBig].Draw(dc, element.rect, image);
    }
    return GetRibbonButtonText(element, is, image != kNone);
}

COLORREF CZavuVisualManager2007::GetRibbonButtonText(const CZavuBaseRibbonElement& element, const RibbonButtonState& is,
                                                     bool isLit) const {
    // Asks looksDisabled, not isDisabled: a disabled button with a menu or the focus is still
    // filled like a live one, but its text is greyed. After that, being lit outranks the place
    // where the element stands.
    return is.looksDisabled       ? m_textRibbonBtn.disabled
           : isLit                ? m_textRibbonBtn.highlighted
           : element.pParentGroup ? CLR_NONE
           : element.bOnStatusBar ? m_clrStatusBarText
                                  : m_textRibbonBtn.normal;
}

void CZavuVisualManager2007::OnDrawRibbonButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) {
    // With the skins in use, only the box of an edit gets an outline here; other elements get no
    // border of their own.
    if (!CanDraw(m_ctrlRibbonBtnNormal[0])) {
        CZavuVisualManagerXP::OnDrawRibbonButtonBorder(dc, element);
    } else if (const auto* const edit = dynamic_cast<const CZavuRibbonEdit*>(element)) {
        const bool isDropped = edit->IsDroppedDown();
        Outline(dc, GetEditBox(*edit),
                m_ribbonEdit.BorderOf(edit->IsDisabled(), isDropped, edit->IsHighlighted() || edit->IsFocused()));
    }
}

COLORREF CZavuVisualManager2007::GetRibbonEditBackgroundColor(CZavuRibbonEditCtrl* editWnd, BOOL highlighted,
                                                              BOOL panelHighlighted, BOOL disabled) {
    return !CanDrawStyleImages()
               ? CZavuVisualManager2003::GetRibbonEditBackgroundColor(editWnd, highlighted, panelHighlighted, disabled)
           : disabled    ? m_clrRibbonEditDisabled
           : highlighted ? m_clrRibbonEditHighlighted
                         : m_clrRibbonEdit;
}

void CZavuVisualManager2007::OnDrawRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, int glyph, CRect rect) {
    // In the caption it may stand on a dark ground, as the texts there do.
    const CZavuRibbonBar* const bar = element->GetRibbonBar();
    // True only for an enabled arrow at rest; once it is hot, focused or open it is drawn the
    // usual way.
    const bool isOnCaption = bar && bar->IsQuickAccessToolbarOnTop() && element->pParentGroup &&
                             element->pParentGroup->IsQuickAccessToolbar() && !element->IsHighlighted() &&
                             !element->IsFocused() && !element->IsDroppedDown() && !element->IsDisabled();
    // The first operand also guards bar, which may be null. An arrow within the right edge of the
    // toolbar's commands lies on the band and is drawn the usual way too.
    const bool isOnBand = isOnCaption && HasQuickAccessBand(*bar) &&
                          element->rect.right <= bar->quickAccessToolbar.GetCommandsRect().right;
    if (!CanDrawStyleImages() || !isOnCaption || isOnBand) {
        return CZavuVisualManager2003::OnDrawRibbonMenuArrow(dc, element, glyph, rect);
    }
    CZavuMenuImages::DrawCentered(dc, glyph, rect,
                                  CZavuMenuImages::GetSetForBackground(m_textRibbonCategory.normal, FALSE));
}

void CZavuVisualManager2007::OnDrawDefaultRibbonImage(CDC* dc, CRect rect, BOOL disabled, BOOL pressed,
                                                      BOOL highlighted) {
    if (!CanDraw(m_imgRibbonBtnDefaultImage)) {
        return CZavuVisualManager2003::OnDrawDefaultRibbonImage(dc, rect, disabled, pressed, highlighted);
    }
    // A strip with a single image uses it for disabled elements as well; pressed and highlighted
    // make no difference here.
    m_imgRibbonBtnDefaultImage.DrawInRect(dc, rect, disabled && m_imgRibbonBtnDefaultImage.GetCount() > 1 ? 1 : 0,
                                          Align::Center, Align::Center);
}

// ---- galleries ----

void CZavuVisualManager2007::OnDrawRibbonGalleryButton(CDC* dc, CZavuRibbonPaletteIcon* galleryIcon) {
    const CZavuControlRenderer& skin =
        m_ctrlRibbonBtnPalette[galleryIcon->nIndex == CZavuRibbonPaletteIcon::kScrollUp ? 0
                               : galleryIcon->nIndex == CZavuRibbonPaletteIcon::kMore   ? 2
                                                                                        : 1];
    CanDraw(skin) ? skin.Draw(dc, galleryIcon->rect, ImageOf(*galleryIcon))
                  : CZavuVisualManager2003::OnDrawRibbonGalleryButton(dc, galleryIcon);
}

void CZavuVisualManager2007::OnDrawRibbonPaletteBorder(CDC* dc, CZavuRibbonPaletteButton* gallery, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawRibbonPaletteBorder(dc, gallery, rect);
    }
    rect.right -= GlobalData().Scale(5);
    CZavuDrawManager(*dc).DrawRect(rect, m_clrRibbonEdit, m_ribbonEdit.border);
}

// ---- the application menu ----

void CZavuVisualManager2007::OnFillRibbonMainPanel(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) {
    CanDrawStyleImages() ? FillSolid(dc, rect, m_clrMenuLight)
                         : CZavuVisualManagerXP::OnFillRibbonMainPanel(dc, panel, rect);
}

void CZavuVisualManager2007::OnDrawRibbonMainPanelFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) {
    if (!CanDraw(m_ctrlRibbonMainPanelBorder)) {
        CZavuVisualManager2003::OnDrawRibbonMainPanelFrame(dc, panel, rect);
    } else if (!IsOldStyleType()) {
        // Widened by the skin's own right side, so that this side falls beyond the given
        // rectangle. The older looks draw no frame at all once this skin can be drawn.
        rect.right += m_ctrlRibbonMainPanelBorder.GetParams().m_rectSides.right;
        m_ctrlRibbonMainPanelBorder.DrawFrame(dc, rect);
    }
}

void CZavuVisualManager2007::OnDrawRibbonMainPanelRecentFrame(CDC* dc, CZavuRibbonMainPanel* panel, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManagerXP::OnDrawRibbonMainPanelRecentFrame(dc, panel, rect);
    }
    // The ground is two pixels wider than asked. The separator covers its two leftmost pixels and
    // has to follow the fill, which would hide it.
    rect.right += 2;
    FillSolid(dc, rect, m_clrRibbonMainPanelBkgnd);
    DrawSeparatorLine(dc, {rect.left, rect.top, rect.left + 2, rect.bottom}, FALSE);
}

COLORREF CZavuVisualManager2007::OnFillRibbonElementAsButton(CDC* dc, CZavuBaseRibbonElement* element) {
    if (!CanDraw(m_ctrlRibbonBtnMainPanel)) {
        return CZavuVisualManager2003::OnFillRibbonElementAsButton(dc, element);
    }
    const bool isHot = element->IsHighlighted();
    m_ctrlRibbonBtnMainPanel.Draw(dc, element->rect, isHot ? 1 : 0);
    // Hot outranks disabled here: a disabled element under the mouse gets the hot text, to match
    // the hot skin.
    return m_textMenu.Of(!isHot && element->IsDisabled(), isHot);
}

void CZavuVisualManager2007::OnDrawRibbonElementAsButtonBorder(CDC* dc, CZavuBaseRibbonElement* element) {
    if (!CanDraw(m_ctrlRibbonBtnMainPanel)) {
        CZavuVisualManager2003::OnDrawRibbonElementAsButtonBorder(dc, element);
    }
}

void CZavuVisualManager2007::OnFillRibbonMenuArrow(CDC* dc, CZavuBaseRibbonElement* element, CRect rect) {
    CanDraw(m_ctrlMenuItemBack) ? m_ctrlMenuItemBack.Draw(dc, rect)
                                : CZavuVisualManagerXP::OnFillRibbonMenuArrow(dc, element, rect);
}

COLORREF CZavuVisualManager2007::OnFillRecentFileButton(CDC* dc, CZavuRecentFileButton* button, BOOL& darkPin) {
    if (!CanDraw(m_ctrlRibbonBtnNormal[0])) {
        return CZavuVisualManagerXP::OnFillRecentFileButton(dc, button, darkPin);
    }
    darkPin = TRUE;
    // The command area or the focus lights the entire row, the menu area only its own rectangle.
    // The focus is asked first, so a focused row stays lit as a whole while the mouse is on its
    // menu part.
    if (button->IsCommandAreaHighlighted() || button->IsFocused()) {
        m_ctrlRibbonBtnNormal[0].Draw(dc, button->rect);
    } else if (button->IsMenuAreaHighlighted()) {
        m_ctrlRibbonBtnNormal[0].Draw(dc, button->rectMenu);
    }
    return CLR_NONE;
}

void CZavuVisualManager2007::OnDrawRecentFileButtonBorder(CDC* dc, CZavuRecentFileButton* button) {
    if (!CanDraw(m_ctrlRibbonBtnNormal[0])) {
        CZavuVisualManagerXP::OnDrawRecentFileButtonBorder(dc, button);
    }
}

// ---- marks in lists of commands, and the status bar ----

void CZavuVisualManager2007::OnDrawRibbonCheckBox(CDC* dc, CZavuBaseRibbonElement* element, CRect rect, BOOL selected,
                                                  BOOL highlighted) {
    // With the skin, selected and highlighted are not looked at; they only reach the fallback.
    CanDraw(m_imgMenuItemCheck)
        ? DrawRow(dc, m_imgMenuItemCheck, rect, 0)
        : CZavuVisualManager2003::OnDrawRibbonCheckBox(dc, element, rect, selected, highlighted);
}

void CZavuVisualManager2007::OnDrawRibbonRadioButton(CDC* dc, CZavuBaseRibbonElement* element, CRect rect,
                                                     BOOL selected, BOOL highlighted) {
    CanDraw(m_imgMenuItemRadio)
        ? DrawRow(dc, m_imgMenuItemRadio, rect, 0)
        : CZavuVisualManager2003::OnDrawRibbonRadioButton(dc, element, rect, selected, highlighted);
}

COLORREF CZavuVisualManager2007::GetRibbonButtonTextColor(CZavuBaseRibbonElement* element) {
    COLORREF color = CLR_NONE;
    if (CanDrawStyleImages() && !element->IsDisabled()) {
        const bool isHot = element->IsHighlighted();
        const auto* const statusBar = dynamic_cast<const CZavuRibbonStatusBar*>(element->pRibbonBar.Get());
        // The status bar's colours are used only if both are given, so that hot and normal never
        // come from different sets. Extended elements take the general ones.
        const bool isOnStatusBar = statusBar && !statusBar->IsExtendedElement(element) &&
                                   m_clrRibbonStatusbarHyperlinkActive != CLR_NONE &&
                                   m_clrRibbonStatusbarHyperlinkInactive != CLR_NONE;
        color = isOnStatusBar ? isHot ? m_clrRibbonStatusbarHyperlinkActive : m_clrRibbonStatusbarHyperlinkInactive
                : isHot       ? m_clrRibbonHyperlinkActive
                              : m_clrRibbonHyperlinkInactive;
    }
    // CLR_NONE stands for a disabled element, for a style without images and for a colour that was
    // not given; all three end in the fallback.
    return color == CLR_NONE ? CZavuVisualManager2003::GetRibbonButtonTextColor(element) : color;
}

COLORREF CZavuVisualManager2007::GetRibbonBarTextColor(CZavuRibbonStatusBar* statusBar) {
    return CanDrawStyleImages() ? m_clrStatusBarText : CZavuVisualManager2003::GetRibbonBarTextColor(statusBar);
}

COLORREF CZavuVisualManager2007::OnDrawRibbonElementFrame(CDC* dc, CZavuRibbonStatusBar* statusBar,
                                                          CZavuBaseRibbonElement* element) {
    if (!CanDraw(m_ctrlRibbonBtnStatusPane)) {
        return CZavuVisualManager2003::OnDrawRibbonElementFrame(dc, statusBar, element);
    }
    const bool isHot = element->IsHighlighted() || element->IsFocused();
    if (isHot || element->IsChecked()) {
        // Down means pressed while hot, or checked at rest. A checked pane under the mouse shows
        // image 0, and so does a checked one that is pressed but no longer hot.
        const bool isDown = element->IsPressed() ? isHot : !isHot;
        m_ctrlRibbonBtnStatusPane.Draw(dc, Deflated(element->rect, 1, 1), isDown ? 1 : 0);
    }
    if (element->IsDisabled()) {
        return statusBar && statusBar->IsExtendedElement(element) ? m_clrExtendedStatusBarTextDisabled
                                                                  : m_clrStatusBarTextDisabled;
    }
    return isHot ? m_textToolBarBtn.highlighted : m_clrStatusBarText;
}
