// The ribbon's caption, tabs, categories and popups.

#include <algorithm>

#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/menu/RibbonCaptionButton.h"
#include "uilib/ribbon/menu/RibbonMainButton.h"
#include "uilib/ribbon/panels/RibbonCategory.h"
#include "uilib/ribbon/popups/RibbonPanelMenu.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/RibbonFacts.h"

namespace {

using Align = CZavuToolBarImages::Align;

/// The highlight needs the mouse: a button that is held down but left is at rest.
int ImageOf(bool isPressed, bool isHot) {
    return !isHot ? kSkinNormal : isPressed ? kSkinPressed : kSkinHot;
}

}  // namespace

// ---- the caption ----

void CZavuVisualManager2007::OnDrawRibbonCaption(CDC* dc, CZavuRibbonBar* ribbonBar, CRect caption, CRect textArea) {
    CWnd* const frame = ribbonBar->GetParent();
    if (!CanDraw(m_ctrlMainBorderCaption) || !frame) {
        return CZavuVisualManager2003::OnDrawRibbonCaption(dc, ribbonBar, caption, textArea);
    }
    const BOOL active = IsWindowActive(frame);
    const CSize border = GetBordersAround(ribbonBar);
    // The background is grown by the frame's borders to the left, right and top, but not at the
    // bottom, where the rest of the ribbon follows.
    DrawRibbonCaptionBack(
        dc, {caption.left - border.cx, caption.top - border.cy, caption.right + border.cx, caption.bottom}, active);
    // A toolbar rect with left beyond right is no area but a signal: its left edge then only tells
    // where the text may start, and no band is drawn.
    if (const CRect& toolbar = ribbonBar->quickAccessToolbar.rect; toolbar.left > toolbar.right) {
        textArea.left = toolbar.left + 1;
    } else if (ribbonBar->IsQuickAccessToolbarOnTop() && !toolbar.IsRectEmpty() &&
               !(ribbonBar->dwHideFlags & CZavuRibbonBar::kFrameTooSmall)) {
        DrawQuickAccessBand(dc, *ribbonBar, textArea, active);
    }
    DrawRibbonCaptionIcon(dc, *ribbonBar, caption, textArea);
    textArea.left += GlobalData().Scale(4);
    // Centering needs the setting, and in addition either the 2010 style or a main button that is
    // not a tab.
    DrawWindowTitle(dc, frame, textArea, active,
                    m_bCaptionTextCenter && (IsRibbon2010Style() || !ribbonBar->IsMainButtonTabStyle()));
}

// Newer styles draw the skin whole. The old style fills the inside with a gradient first and then
// puts only the skin's frame around it; the inside is what the skin's sides leave over, so the two
// meet without overlapping.
void CZavuVisualManager2007::DrawRibbonCaptionBack(CDC* dc, const CRect& caption, BOOL active) const {
    const CZavuControlRenderer& skin = m_ctrlMainBorderCaption;
    if (!IsOldStyleType()) {
        return skin.Draw(dc, caption, active ? 0 : 1);
    }
    CRect inside = caption;
    const CRect sides = skin.GetParams().m_rectSides;
    inside.DeflateRect(sides.left, sides.top, sides.right, sides.bottom);
    FillThereAndBack(dc, inside, active ? m_clrAppCaptionActiveStart : m_clrAppCaptionInactiveStart,
                     active ? m_clrAppCaptionActiveFinish : m_clrAppCaptionInactiveFinish, FALSE);
    skin.DrawFrame(dc, caption, active ? 0 : 1);
}

// The old style has a band however few buttons there are, the others from two buttons on. A main
// button in tab style rules the band out, and DrawQuickAccessBand then uses separators instead.
bool CZavuVisualManager2007::HasQuickAccessBand(const CZavuRibbonBar& ribbonBar) const {
    return m_ctrlRibbonCaptionQA.IsValid() && !ribbonBar.IsMainButtonTabStyle() &&
           (ribbonBar.quickAccessToolbar.arButtons.size() >= 2 || IsOldStyleType());
}

void CZavuVisualManager2007::DrawQuickAccessBand(CDC* dc, const CZavuRibbonBar& ribbonBar, const CRect& textArea,
                                                 BOOL active) {
    const CZavuRibbonQuickAccessToolbar& toolbar = ribbonBar.quickAccessToolbar;
    const CZavuControlRenderer& skin = m_ctrlRibbonCaptionQA;
    CRect band(toolbar.rect.left, toolbar.rect.top - 1, toolbar.GetCommandsRect().right + 1, toolbar.rect.bottom + 1);
    if (HasQuickAccessBand(ribbonBar)) {
        // The band reaches left by its corner width less a small overlap, so that the rounded end
        // lies outside the buttons. If the corner is 12 and Scale(2) gives 2, the left edge moves
        // by 10.
        band.left -= skin.GetParams().m_rectCorners.left - GlobalData().Scale(2);
        band.right += GetRibbonQATChevronExtra();
        // This has to follow the sideways changes only by habit, but it must precede Draw:
        // GetBandTop reads the band's bottom and its present top.
        band.top = GetBandTop(ribbonBar, band);
        skin.Draw(dc, band, active ? 0 : 1);
    } else if (ribbonBar.IsMainButtonTabStyle() && toolbar.arButtons.size() >= 2) {
        band.DeflateRect(0, GlobalData().Scale(4), 0, GlobalData().Scale(6));
        // One line goes just before the toolbar and one just before the title text. They are two
        // pixels wide, one for each pen.
        for (const int x : {band.left - GlobalData().Scale(2), textArea.left - GlobalData().Scale(6)}) {
            DrawSeparatorWithPens(dc, {x, band.top, x + 2, band.bottom}, m_penBottomLineLight, m_penSeparatorLight,
                                  FALSE);
        }
    }
}

/// As high as its picture, where the caption has room for that.
int CZavuVisualManager2007::GetBandTop(const CZavuRibbonBar& ribbonBar, const CRect& band) const {
    const int wanted = band.bottom - m_ctrlRibbonCaptionQA.GetParams().m_rectImage.Height();
    // The band is raised to the picture's height but never above the caption. With a bottom of 28,
    // a picture 31 high and a caption top of 0, wanted is -3 and the result is 0. A band that is
    // already higher than its picture keeps its top.
    return std::max<int>(ribbonBar.GetCaptionRect().top, std::min<int>(band.top, wanted));
}

// DrawQuickAccessBand widens the band by this same amount, so a layout that reserves it leaves
// room for the band's right end.
int CZavuVisualManager2007::GetRibbonQATChevronExtra() {
    return CanDraw(m_ctrlRibbonCaptionQA) ? m_ctrlRibbonCaptionQA.GetParams().m_rectSides.right : 0;
}

void CZavuVisualManager2007::OnDrawRibbonCaptionButton(CDC* dc, CZavuRibbonCaptionButton* captionButton) {
    if (!CanDraw(m_imgSysBtnClose[kNormalCaption])) {
        return CZavuVisualManager2003::OnDrawRibbonCaptionButton(dc, captionButton);
    }
    // Keyboard focus counts as hot, and pressed shows only while the button is hot.
    const bool isHot = captionButton->IsHighlighted() || captionButton->IsFocused();
    const BOOL isOfMDIChild = captionButton->hwndTarget != nullptr;
    const CWnd* const bar = captionButton->GetRibbonBar();
    // A button of an MDI child is drawn as active whatever the state of the frame, and so is one
    // without a ribbon bar. Otherwise the window that holds the ribbon decides.
    DrawFrameCaptionButton(dc, captionButton->rect, captionButton->GetID(),
                           !isHot                       ? kStateNormal
                           : captionButton->IsPressed() ? kStatePressed
                                                        : kStateHighlighted,
                           FALSE, isOfMDIChild || !bar || IsWindowActive(bar->GetParent()), isOfMDIChild, TRUE);
}

// ---- the application button, tabs and categories ----

void CZavuVisualManager2007::OnDrawRibbonApplicationButton(CDC* dc, CZavuRibbonMainButton* mainButton) {
    const CZavuControlRenderer& skin = mainButton->IsTabStyle() ? m_ctrlRibbonBtnGroup_S : m_ctrlRibbonBtnMain;
    if (!CanDraw(skin)) {
        return CZavuVisualManager2003::OnDrawRibbonApplicationButton(dc, mainButton);
    }
    const bool isOpen = mainButton->IsDroppedDown();
    // An open menu counts as both pressed and hot, so the button stays in its pressed picture
    // after the mouse has moved into the menu.
    const int image =
        ImageOf(mainButton->IsPressed() || isOpen, mainButton->IsHighlighted() || mainButton->IsFocused() || isOpen);
    const CRect& rect = mainButton->rect;
    if (mainButton->IsTabStyle()) {
        return skin.Draw(dc, rect, image);
    }
    const CSize size = skin.GetParams().m_rectImage.Size();
    // The picture is centered at its own size only if it fits and suits the screen's scale, either
    // because the scale is 1.0 or because the skin has been scaled. In other cases it is stretched
    // to the button.
    const Align align =
        rect.Width() >= size.cx && rect.Height() >= size.cy && (GlobalData().GetDPIScale() == 1.0 || skin.IsScaled())
            ? Align::Center
            : Align::Stretch;
    skin.FillInteriorAligned(dc, rect + CSize(1, -1), align, align, image);
}

// Colors count from 1, so color 1 is entry 0 of the array. Zero and anything past kContextColors
// give null, which callers take as a tab or category without a context color.
const CZavuStyleItems2007::ContextCategoryStyle* CZavuVisualManager2007::GetContextStyle(int color) const {
    return color >= 1 && color <= kContextColors ? &m_ctxtCategory[color - 1] : nullptr;
}

COLORREF CZavuVisualManager2007::OnDrawRibbonTab(CDC* dc, CZavuRibbonTab* tab, BOOL active) {
    if (!CanDraw(m_ctrlRibbonCategoryTab)) {
        return CZavuVisualManager2003::OnDrawRibbonTab(dc, tab, active);
    }
    // Inactive tabs use the pictures 0 to 2 by way of ImageOf, active ones use 3 and 4. kOrange is
    // no picture but a context color that GetContextStyle looks up.
    enum { kActive = 3, kActiveHot = 4, kOrange = 2 };
    const RibbonTabFacts is = FactsOf(*tab, active);
    const bool isPressed = tab->IsPressed() && is.isHot;
    // An active tab that is hot and held down goes back to the plain active picture, so pressing
    // it takes the highlight away.
    const int image = is.isActive ? is.isHot && !isPressed ? kActiveHot : kActive : ImageOf(isPressed, is.isHot);
    // A tab with the focus borrows the orange style, and so does a colored tab that is active and
    // hot. This changes the text color returned below as well as the skin.
    const ContextCategoryStyle* const context =
        GetContextStyle(tab->IsFocused() || (image == kActiveHot && is.color) ? kOrange : is.color);
    const int separator = m_ctrlRibbonCategoryTabSep.IsValid() && !IsOldStyleType() ? is.compression : 0;

    CRect rect = tab->rect;
    // The tab reaches one pixel further down than its own rect; the separator takes that pixel off
    // again.
    ++rect.bottom;
    // While separators show, the leftmost pixel is left free, since the tab before draws its
    // separator just past its own right edge.
    rect.left += separator > 0 ? 1 : 0;
    (context && context->ctrlTab.IsValid() ? context->ctrlTab : m_ctrlRibbonCategoryTab).Draw(dc, rect, image);
    DrawTabSeparator(dc, {rect.right, rect.top, rect.right + 1, rect.bottom - 1}, separator);
    // The context's text colors are used even if its tab skin is not valid and the ordinary one
    // was drawn.
    return (context ? context->textTab : m_textRibbonCategory).Of(is.isActive, is.isHot);
}

void CZavuVisualManager2007::DrawTabSeparator(CDC* dc, const CRect& rect, int percent) const {
    if (percent > 0) {
        // The percentage becomes an opacity from 0 to 255: 50 gives 127, and 100 or more gives
        // 255. The limit is needed before the cast, as a larger value would wrap around in a BYTE.
        m_ctrlRibbonCategoryTabSep.Draw(dc, rect, 0, static_cast<BYTE>(std::min(255, percent * 255 / 100)));
    }
}

COLORREF CZavuVisualManager2007::OnDrawRibbonContextCaption(CDC* dc, CZavuRibbonContextCaption* contextCaption) {
    const ContextCategoryStyle* const context = GetContextStyle(contextCaption->GetColorIndex());
    if (!context || !CanDraw(context->ctrlCaption)) {
        return CZavuVisualManager2003::OnDrawRibbonContextCaption(dc, contextCaption);
    }
    context->ctrlCaption.Draw(dc, contextCaption->rect);
    // The frame goes around the tabs that belong to this caption, and is left out if they take up
    // no area.
    if (const CRect tabs = GetContextTabs(*contextCaption); !tabs.IsRectEmpty()) {
        m_ctrlRibbonContextSeparator.DrawFrame(dc, tabs);
    }
    return context->clrCaptionText;
}

void CZavuVisualManager2007::OnDrawRibbonCategory(CDC* dc, CZavuRibbonCategory* category, CRect rect) {
    if (!CanDraw(m_ctrlRibbonCategoryBack)) {
        return CZavuVisualManager2003::OnDrawRibbonCategory(dc, category, rect);
    }
    if (category->bColumnLayout) {
        return FillUpwards(dc, rect, m_clrToolBarGradientDark, m_clrToolBarGradientLight);
    }
    const CZavuBaseRibbonElement* const opener = category->GetParentButton();
    // A category opened from a quick access copy is drawn without its context color.
    const ContextCategoryStyle* const context =
        opener && opener->bQuickAccessCopy ? nullptr : GetContextStyle(category->tab.nTabColor);
    const CZavuControlRenderer& skin =
        context && context->ctrlBack.IsValid() ? context->ctrlBack : m_ctrlRibbonCategoryBack;
    if (const CZavuRibbonPanelMenuBar* const popup = category->pParentMenuBar) {
        if (popup->GetCategory()) {
            // A negative left or top selects a plain gradient in place of the skin; other rects in
            // a category popup get the skin as usual.
            if (rect.left < 0 || rect.top < 0) {
                return FillUpwards(dc, rect, m_clrBarGradientDark, m_clrBarGradientLight);
            }
        } else if (popup->GetPanel()) {
            if (IsOldStyleType()) {
                return skin.FillInterior(dc, rect);
            }
            const CRect sides = m_ctrlRibbonBorderPanel.GetParams().m_rectSides;
            // The popup's frame takes up its sides, so the rect is grown by them and the skin's
            // outer edges fall outside the area to be filled.
            rect.InflateRect(sides.left, sides.top, sides.right, sides.bottom);
        }
    }
    skin.Draw(dc, rect);
}

void CZavuVisualManager2007::OnDrawRibbonCategoryScroll(CDC* dc, CZavuRibbonCategoryScroll* scrollArrow) {
    const CZavuControlRenderer& skin = m_ctrlRibbonCategoryBtnPage[scrollArrow->bIsLeft ? 0 : 1];
    if (!CanDraw(skin)) {
        return CZavuVisualManagerXP::OnDrawRibbonCategoryScroll(dc, scrollArrow);
    }
    const bool isPressed = scrollArrow->IsPressed();
    const bool isHot = scrollArrow->IsHighlighted();
    // Unlike ImageOf, this shows an arrow that is held down but left as hot, not as at rest.
    skin.Draw(dc, scrollArrow->rect, isPressed && isHot ? kSkinPressed : isPressed || isHot ? kSkinHot : kSkinNormal);
    CZavuMenuImages::DrawCentered(dc, ScrollGlyph(*dc, scrollArrow->bIsLeft), scrollArrow->rect);
}

// With the skins in use nothing is painted here; the color is handed back for the line.
COLORREF CZavuVisualManager2007::OnDrawRibbonSeparatorLine(CDC* dc, CZavuBaseRibbonElement* element, CRect rect) {
    return CanDrawStyleImages() ? m_textRibbonCategory.normal
                                : CZavuVisualManager2003::OnDrawRibbonSeparatorLine(dc, element, rect);
}

COLORREF CZavuVisualManager2007::GetRibbonButtonsGroupTextColor(CDC* dc, CZavuRibbonButtonsGroup* group, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::GetRibbonButtonsGroupTextColor(dc, group, rect);
    }
    const CZavuRibbonBar* const bar = group->IsQuickAccessToolbar() ? group->GetRibbonBar() : nullptr;
    // Despite returning a color, this also paints the background of the quick access toolbar. It
    // does so only when the toolbar is not on top and the frame is not too small.
    if (bar && !(bar->dwHideFlags & CZavuRibbonBar::kFrameTooSmall) && !bar->IsQuickAccessToolbarOnTop()) {
        m_ctrlRibbonPanelQAT.Draw(dc, rect);
    }
    return CLR_NONE;
}

COLORREF CZavuVisualManager2007::GetRibbonCheckBoxDisabledTextColor(BOOL disabled) {
    return CanDrawStyleImages() ? disabled ? m_textRibbonCategory.disabled : m_textRibbonCategory.normal
                                : CZavuVisualManager2003::GetRibbonCheckBoxDisabledTextColor(disabled);
}

COLORREF CZavuVisualManager2007::GetRibbonRadioDisabledTextColor(BOOL disabled) {
    return CanDrawStyleImages() ? m_textRibbonBtn.Of(disabled, false)
                                : CZavuVisualManager2003::GetRibbonRadioDisabledTextColor(disabled);
}

// ---- popups and key tips ----

std::optional<const CZavuControlRenderer*> CZavuVisualManager2007::FindRibbonPopupFrame(CZavuPopupMenu* menu) const {
    const auto* const bar = menu ? dynamic_cast<const CZavuRibbonPanelMenuBar*>(menu->GetMenuBar()) : nullptr;
    if (!bar) {
        return std::nullopt;
    }
    const auto orNone = [](const CZavuControlRenderer& skin) { return skin.IsValid() ? &skin : nullptr; };
    // The main panel is asked for first, so it gets its frame even when bShowAsMenu is set.
    if (bar->IsMainPanel()) {
        return m_ctrlRibbonMainPanel.IsValid() ? &m_ctrlRibbonMainPanel : &m_ctrlPopupBorder;
    }
    if (bar->bShowAsMenu) {
        return std::nullopt;
    }
    // An old style without a valid QAT skin falls through to the tests below. In the newer styles
    // a one-row popup ends here, with or without a skin.
    if (bar->bOneRow && (m_ctrlRibbonBorderQAT.IsValid() || !IsOldStyleType())) {
        return orNone(m_ctrlRibbonBorderQAT);
    }
    if (bar->GetCategory()) {
        return IsOldStyleType() ? &m_ctrlRibbonCategoryBack : nullptr;
    }
    if (bar->bFloaty && m_ctrlRibbonBorderFloaty.IsValid()) {
        return &m_ctrlRibbonBorderFloaty;
    }
    return IsOldStyleType() ? &m_ctrlRibbonCategoryBack : orNone(m_ctrlRibbonBorderPanel);
}

int CZavuVisualManager2007::GetRibbonPopupBorderSize(CZavuPopupMenu* popupMenu) {
    const auto skin = CanDrawStyleImages() ? FindRibbonPopupFrame(popupMenu) : std::nullopt;
    if (!skin) {
        return m_nMenuBorderSize;
    }
    // The skin is told apart by its address, so FindRibbonPopupFrame must hand out the members
    // themselves and not copies.
    if (*skin == &m_ctrlRibbonMainPanel) {
        // The static cast holds because a skin was found, which takes a successful dynamic cast of
        // this same menu bar.
        const auto* const bar = static_cast<const CZavuRibbonPanelMenuBar*>(popupMenu->GetMenuBar())->GetRibbonBar();
        return bar && bar->IsMainButtonTabStyle() ? (*skin)->GetParams().m_rectSides.left : m_nMenuBorderSize;
    }
    if (*skin == &m_ctrlRibbonCategoryBack) {
        // The category back is an area skin lent out as a frame, so its sides are not used as a
        // border: a category popup gets none, another popup the menu's.
        return static_cast<const CZavuRibbonPanelMenuBar*>(popupMenu->GetMenuBar())->GetCategory() ? 0
                                                                                                   : m_nMenuBorderSize;
    }
    return *skin ? (*skin)->GetParams().m_rectSides.left : 0;
}

void CZavuVisualManager2007::OnFillRibbonStatusBarPane(CDC* dc, CZavuRibbonPanelMenuBar* panelMenuBar, CRect rect) {
    if (!CanDrawStyleImages()) {
        CZavuVisualManager2003::OnFillRibbonStatusBarPane(dc, panelMenuBar, rect);
    } else if (m_ctrlRibbonBorderQAT.IsValid()) {
        m_ctrlRibbonBorderQAT.FillInterior(dc, rect);
    } else {
        FillUpwards(dc, rect, m_clrBarGradientDark, m_clrBarGradientLight);
    }
}

void CZavuVisualManager2007::OnDrawRibbonKeyTip(CDC* dc, CZavuBaseRibbonElement* element, CRect rect,
                                                const CString& text) {
    if (!CanDraw(m_ctrlRibbonKeyTip)) {
        return CZavuVisualManager2003::OnDrawRibbonKeyTip(dc, element, rect, text);
    }
    m_ctrlRibbonKeyTip.Draw(dc, rect);
    // The text comes in as a const reference and MakeUpper changes a string in place, hence the
    // copy.
    CString keys = text;
    keys.MakeUpper();
    DrawColoredText(dc, keys, rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE,
                    element->IsDisabled() ? m_clrRibbonKeyTipTextDisabled : m_clrRibbonKeyTipText);
}
