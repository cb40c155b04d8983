// The ribbon's panels, popups and backstage view.

#include "uilib/ribbon/bar/RibbonBar.h"
#include "uilib/ribbon/menu/RecentFileButton.h"
#include "uilib/ribbon/panels/RibbonPanel.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/RibbonFacts.h"

// Returns the text colour that suits the ground it leaves behind. That is the highlight text
// colour when a collapsed panel whose button has the focus is filled with brHilite, and the bar
// text colour in the other cases, where the ground is merely tinted or left as it was.
COLORREF CZavuVisualManager::OnDrawRibbonPanel(CDC* dc, CZavuRibbonPanel* panel, CRect panelRect, CRect) {
    const CZavuGlobalData& data = GlobalData();
    COLORREF textColor = data.clrBarText;
    // Focus is tested before highlighting, so a collapsed panel with both gets the solid fill. The
    // tint in the other branch is skipped in high contrast, where the outlines alone mark the
    // panel.
    if (panel->IsCollapsed() && panel->collapsedButton.IsFocused()) {
        dc->FillRect(&panelRect, &GlobalData().brHilite);
        textColor = data.clrTextHilite;
    } else if (panel->IsHighlighted() && !data.IsHighContrast()) {
        CZavuDrawManager(*dc).HighlightRect(panelRect);
    }
    Outline(dc, panelRect, data.clrBarHilite);
    // The same rectangle moved one pixel up and left, so the dark line runs beside the light one
    // and the pair looks like an engraved groove. It is drawn second so that the dark line wins
    // where the two cross.
    Outline(dc, panelRect - CSize(1, 1), data.clrBarShadow);
    return textColor;
}

// Gets its text colour from OnFillRibbonPanelCaption, which also paints the ground. In high
// contrast that call is skipped, so nothing is filled here and the bar text colour is used on the
// existing ground.
void CZavuVisualManager::OnDrawRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect) {
    rect.DeflateRect(1, 1, 3, 1);
    const COLORREF textColor =
        GlobalData().IsHighContrast() ? GlobalData().clrBarText : OnFillRibbonPanelCaption(dc, panel, rect);
    if (panel->launchButton.HasCommand()) {
        // The name is centred in what is left of the launch button, so a long name ends in dots
        // before the button instead of running under it.
        rect.right = panel->launchButton.rect.left;
    }
    DrawColoredText(dc, panel->GetDisplayName(), rect,
                    DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS, textColor);
}

// Ground and returned text colour hang on the same IsHighlighted test and form a pair.
// OnDrawRibbonLaunchButton repeats this choice of text colour for its glyph, so a change here has
// to be made there as well.
COLORREF CZavuVisualManager::OnFillRibbonPanelCaption(CDC* dc, CZavuRibbonPanel* panel, CRect rect) {
    const CZavuGlobalData& data = GlobalData();
    FillSolid(dc, rect, panel->IsHighlighted() ? data.clrActiveCaption : data.clrInactiveCaption);
    return panel->IsHighlighted() ? data.clrCaptionText : data.clrInactiveCaptionText;
}

BOOL CZavuVisualManager::IsRibbonHighlightPanel() {
    return FALSE;
}

// Paints in the order fill, glyph, border, so that the glyph cannot cover the border. The button
// sits in the panel's caption, hence the glyph follows the caption's text colour unless the
// button's own state decides.
void CZavuVisualManager::OnDrawRibbonLaunchButton(CDC* dc, CZavuRibbonLaunchButton* launchButton,
                                                  CZavuRibbonPanel* panel) {
    const CZavuGlobalData& data = GlobalData();
    OnFillRibbonButton(dc, launchButton);
    const COLORREF captionText = data.IsHighContrast()    ? data.clrBarText
                                 : panel->IsHighlighted() ? data.clrCaptionText
                                                          : data.clrInactiveCaptionText;
    // Disabled comes first, so a disabled button stays grey even under the mouse. Black for a
    // highlighted button is not used in high contrast; there the set is derived from the bar text
    // colour, as for a button at rest.
    const int colorSet = launchButton->IsDisabled() ? CZavuMenuImages::kGray
                         : launchButton->IsHighlighted() && !data.IsHighContrast()
                             ? CZavuMenuImages::kBlack
                             : CZavuMenuImages::GetSetForBackground(captionText, FALSE);
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kLaunch, launchButton->rect, colorSet);
    OnDrawRibbonButtonBorder(dc, launchButton);
}

// A quick access copy or a search result looks like an ordinary button, with fill and border
// around the content. In its normal place the button gets its content alone, so whatever was
// painted there before stays visible around it.
void CZavuVisualManager::OnDrawRibbonDefaultPanelButton(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton) {
    if (!panelButton->bQuickAccessCopy && !panelButton->bSearchResult) {
        return OnDrawRibbonDefaultPanelButtonContent(dc, panelButton);
    }
    OnFillRibbonButton(dc, panelButton);
    OnDrawRibbonDefaultPanelButtonContent(dc, panelButton);
    OnDrawRibbonButtonBorder(dc, panelButton);
}

// Lays out the content in one of three ways. The search result is tested first, so a button with
// both flags set is drawn as a row with image and text, not as a bare small image.
void CZavuVisualManager::OnDrawRibbonDefaultPanelButtonContent(CDC* dc, CZavuRibbonDefaultPanelButton* panelButton) {
    const int margin = GlobalData().Scale(3);
    const int aboveLargeImage = GlobalData().Scale(10);
    using Element = CZavuBaseRibbonElement;
    CRect rect = panelButton->rect;
    if (panelButton->bSearchResult) {
        rect.left += margin;
        CRect image = rect;
        // With unscaled margins of 3, a left edge at 0 and an image 16 wide, the image takes 3 to
        // 19 and the text begins at 22.
        image.right = image.left + panelButton->GetImageSize(Element::SmallImage).cx;
        panelButton->DrawImage(dc, Element::SmallImage, image);
        rect.left = image.right + margin;
        panelButton->DoDrawText(dc, panelButton->strText, rect, DT_VCENTER | DT_SINGLELINE);
    } else if (panelButton->bQuickAccessCopy) {
        panelButton->DrawImage(dc, Element::SmallImage, rect);
    } else {
        // The large image hangs at a fixed scaled distance from the top, and the rectangle is cut
        // to the image's height. DrawBottomText is given no rectangle, so this one has no
        // influence on where the text goes.
        rect.top += aboveLargeImage;
        rect.bottom = rect.top + panelButton->GetImageSize(Element::LargeImage).cy;
        panelButton->DrawImage(dc, Element::LargeImage, rect);
        panelButton->DrawBottomText(dc, FALSE);
    }
}

void CZavuVisualManager::OnFillRibbonDefaultPanelButtonCaption(CDC* dc, CZavuRibbonDefaultPanelButton*, CRect rect,
                                                               BOOL, BOOL) {
    // Keeps a square at the right end, as wide as the caption is high. A caption 100 wide and 20
    // high leaves a 20 by 20 square, which the next line shrinks to 18 by 18 for the arrow box.
    rect.left = rect.right - rect.Height();
    rect.DeflateRect(1, 1);
    CZavuDrawManager(*dc).DrawRect(rect, GlobalData().clrBarFace, GlobalData().clrBarShadow);
    DrawEmbossedGlyph(dc, CZavuMenuImages::kArrowDown, rect, CZavuMenuImages::kBlack);
}

void CZavuVisualManager::OnDrawRibbonSeparatorEx(CDC* dc, CZavuRibbonSeparator*, CRect rect) {
    DrawSunken(dc, rect);
}

// Draws along the top edge of the rectangle and ignores its height. A real colour is returned for
// black high contrast alone; otherwise the answer is CLR_NONE.
COLORREF CZavuVisualManager::OnDrawRibbonSeparatorLine(CDC* dc, CZavuBaseRibbonElement*, CRect rect) {
    DrawLine(dc, rect.TopLeft(), {rect.right, rect.top}, GlobalData().clrBarShadow);
    return GlobalData().bIsBlackHighContrast ? GlobalData().clrBtnText : CLR_NONE;
}

void CZavuVisualManager::OnFillRibbonStatusBarPane(CDC* dc, CZavuRibbonPanelMenuBar*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
}

void CZavuVisualManager::OnFillRibbonWindowArea(CDC* dc, CZavuRibbonPanelMenuBar*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brWindow);
}

void CZavuVisualManager::OnFillRibbonMainPanel(CDC* dc, CZavuRibbonMainPanel*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brWindow);
}

void CZavuVisualManager::OnDrawRibbonMainPanelFrame(CDC* dc, CZavuRibbonMainPanel*, CRect rect) {
    // The frame starts one pixel outside the rectangle passed in, so the caller's clip region must
    // leave room for it.
    rect.InflateRect(1, 1);
    DrawFrame(dc, rect, GlobalData().clrBarHilite);
    DrawFrame(dc, rect, GlobalData().clrBarShadow);
}

void CZavuVisualManager::OnDrawRibbonMainPanelRecentFrame(CDC* dc, CZavuRibbonMainPanel*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    // After the fill, the rectangle is cut to a strip two pixels wide at the left. A frame of that
    // width has no inside, so its dark and light sides meet and read as a vertical groove.
    rect.right = rect.left + 2;
    DrawFrame(dc, rect, GlobalData().clrBtnShadow, GlobalData().clrBtnHilite);
}

// Lights the whole button when its command area is highlighted or it has the focus, otherwise just
// rectMenu when that area is highlighted. `darkPin` is always set, also when nothing is filled.
COLORREF CZavuVisualManager::OnFillRecentFileButton(CDC* dc, CZavuRecentFileButton* button, BOOL& darkPin) {
    const CZavuGlobalData& data = GlobalData();
    constexpr int kLight = 192;
    const bool isWholeLit = button->IsCommandAreaHighlighted() || button->IsFocused();
    darkPin = TRUE;
    if (isWholeLit || button->IsMenuAreaHighlighted()) {
        dc->FillRect(isWholeLit ? &button->rect : &button->rectMenu, &GlobalData().brHilite);
        // The pin follows the highlight's text colour, since it then lies on the highlight. White
        // text has 255 in each channel, above 192, so the pin becomes light; black text gives a
        // dark pin.
        darkPin = DarkestChannel(data.clrTextHilite) <= kLight;
    }
    // If just the menu area is lit, the file name still lies on the ordinary ground, so no
    // highlight text colour is returned for it.
    return isWholeLit ? data.clrTextHilite : CLR_NONE;
}

// Uses the same tests as OnFillRecentFileButton, so that the raised border surrounds exactly the
// area filled there. The two must be changed together.
void CZavuVisualManager::OnDrawRecentFileButtonBorder(CDC* dc, CZavuRecentFileButton* button) {
    const bool isWholeLit = button->IsCommandAreaHighlighted() || button->IsFocused();
    if (isWholeLit || button->IsMenuAreaHighlighted()) {
        CRect rect = isWholeLit ? button->rect : button->rectMenu;
        DrawRaised(dc, rect);
    }
}

int CZavuVisualManager::GetRibbonBackstageSpacing() {
    return 1;
}

void CZavuVisualManager::OnDrawRibbonBackstageSeparator(CDC* dc, CRect rect) {
    FillSolid(dc, rect, GlobalData().clrBarShadow);
}

void CZavuVisualManager::OnDrawRibbonBackstageViewPanel(CDC*, CRect) {}

BOOL CZavuVisualManager::IsRibbon2010Style() {
    return FALSE;
}

BOOL CZavuVisualManager::IsRibbonSimplifiedLook() {
    return FALSE;
}

BOOL CZavuVisualManager::IsRibbonTextUpperCase() {
    return FALSE;
}

int CZavuVisualManager::GetRibbonQATExtraWidth() {
    return 0;
}

int CZavuVisualManager::GetRibbonQATChevronExtra() {
    return 0;
}

BOOL CZavuVisualManager::IsRibbonDisabledKeyTipTranslucent() {
    return FALSE;
}

int CZavuVisualManager::GetRibbonPanelSpacing() {
    return 3;
}

int CZavuVisualManager::GetRibbonGroupExtraSpacing() {
    return 0;
}

BOOL CZavuVisualManager::IsRibbonGroupSeparatorDrawn() {
    return FALSE;
}

// Draws nothing, in keeping with IsRibbonGroupSeparatorDrawn, which answers FALSE. A look that
// overrides one of them needs to override the other.
void CZavuVisualManager::OnDrawRibbonGroupSeparator(CDC*, CRect) {}

COLORREF CZavuVisualManager::GetRibbonButtonsGroupTextColor(CDC*, CZavuRibbonButtonsGroup*, CRect) {
    return CLR_NONE;
}

// Ribbon popups use the look's common menu border, whichever popup is passed, so changing
// m_nMenuBorderSize changes them too.
int CZavuVisualManager::GetRibbonPopupBorderSize(CZavuPopupMenu*) {
    return m_nMenuBorderSize;
}

BOOL CZavuVisualManager::IsRibbonBackstageOverlay() {
    return FALSE;
}
