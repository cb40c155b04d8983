#include <iterator>

#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

void CZavuVisualManager::SetMainButtonColor(COLORREF color) {
    m_clrMainButton = color;
}

BOOL CZavuVisualManager::IsRibbonExtraFlag() {
    return FALSE;
}

void CZavuVisualManager::OnDrawRibbonCaption(CDC*, CZavuRibbonBar*, CRect, CRect) {
    // TODO(ribbon): the frame's icon and title.
}

void CZavuVisualManager::OnDrawRibbonApplicationButton(CDC*, CZavuRibbonMainButton*) {
    // TODO(ribbon): the ellipse or the tab.
}

void CZavuVisualManager::OnDrawRibbonCaptionButton(CDC*, CZavuRibbonCaptionButton*) {
    // TODO(ribbon): fill, the glyph of its command, border.
}

void CZavuVisualManager::OnDrawRibbonBackstageCommand(CDC*, CZavuRibbonBar*, CRect) {}

COLORREF CZavuVisualManager::OnDrawRibbonTab(CDC*, CZavuRibbonTab*, BOOL) {
    // TODO(ribbon): the tab's fill and outline.
    return GlobalData().clrBarText;
}

COLORREF CZavuVisualManager::GetRibbonContextColor(int colorIndex) {
    constexpr struct {
        COLORREF soft;
        COLORREF plain;
    } kColors[] = {
        {RGB(255, 160, 160), RGB(255, 0, 0)},   {RGB(239, 189, 55), RGB(255, 128, 0)},
        {RGB(253, 229, 27), RGB(255, 255, 0)},  {RGB(113, 190, 89), RGB(0, 255, 0)},
        {RGB(128, 181, 196), RGB(0, 0, 255)},   {RGB(114, 163, 224), RGB(0, 0, 128)},
        {RGB(214, 178, 209), RGB(255, 0, 255)},
    };
    if (colorIndex < 1 || colorIndex > std::ssize(kColors)) {
        return CLR_NONE;
    }
    return GlobalData().HasFullColors() ? kColors[colorIndex - 1].soft : kColors[colorIndex - 1].plain;
}

COLORREF CZavuVisualManager::OnDrawRibbonContextCaption(CDC*, CZavuRibbonContextCaption*) {
    // TODO(ribbon): fill the caption with its colour.
    return GlobalData().clrBarText;
}

void CZavuVisualManager::OnDrawRibbonContextCategoryText(CDC* dc, CZavuRibbonContextCaption*, const CString& text,
                                                         CRect rect, BOOL, BOOL) {
    CString shown = text;
    if (IsRibbonTextUpperCase()) {
        shown.MakeUpper();
    }
    dc->DrawText(shown, &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void CZavuVisualManager::OnDrawRibbonCategory(CDC*, CZavuRibbonCategory*, CRect) {
    // TODO(ribbon): ground, the border with its gap under the active tab, shadow.
}

void CZavuVisualManager::OnDrawRibbonCategoryScroll(CDC*, CZavuRibbonCategoryScroll*) {
    // TODO(ribbon): the arrow button.
}

int CZavuVisualManager::GetRibbonCategoryPanelGap(CZavuRibbonCategory*) {
    // TODO(ribbon): the gaps of a category with a main panel.
    return 2;
}

CSize CZavuVisualManager::GetRibbonMinimizeButtonImageSize() {
    return CZavuMenuImages::Size();
}

void CZavuVisualManager::OnDrawRibbonMinimizeButtonImage(CDC*, CZavuBaseRibbonElement*, BOOL) {
    // TODO(ribbon): the glyph, in the colour set of the element's state.
}

void CZavuVisualManager::OnDrawRibbonKeyTip(CDC*, CZavuBaseRibbonElement*, CRect, const CString&) {
    // TODO(ribbon): ground, keys and frame.
}

COLORREF CZavuVisualManager::GetRibbonBarTextColor(CZavuRibbonStatusBar*) {
    return GlobalData().clrBarText;
}

COLORREF CZavuVisualManager::OnDrawRibbonPanel(CDC*, CZavuRibbonPanel*, CRect, CRect) {
    // TODO(ribbon): the highlight and the etched border.
    return GlobalData().clrBarText;
}

void CZavuVisualManager::OnDrawRibbonPanelCaption(CDC*, CZavuRibbonPanel*, CRect) {
    // TODO(ribbon): the band and the panel's name.
}

COLORREF CZavuVisualManager::OnFillRibbonPanelCaption(CDC* dc, CZavuRibbonPanel*, CRect rect) {
    // TODO(ribbon): the active caption's colours for a highlighted panel.
    FillSolid(dc, rect, GlobalData().clrInactiveCaption);
    return GlobalData().clrInactiveCaptionText;
}

BOOL CZavuVisualManager::IsRibbonHighlightPanel() {
    return FALSE;
}

void CZavuVisualManager::OnDrawRibbonLaunchButton(CDC*, CZavuRibbonLaunchButton*, CZavuRibbonPanel*) {
    // TODO(ribbon): fill, glyph, border.
}

void CZavuVisualManager::OnDrawRibbonDefaultPanelButton(CDC*, CZavuRibbonDefaultPanelButton*) {
    // TODO(ribbon): the button of a collapsed panel.
}

void CZavuVisualManager::OnDrawRibbonDefaultPanelButtonContent(CDC*, CZavuRibbonDefaultPanelButton*) {
    // TODO(ribbon): its image and label.
}

void CZavuVisualManager::OnFillRibbonDefaultPanelButtonCaption(CDC* dc, CZavuRibbonDefaultPanelButton*, CRect rect,
                                                               BOOL, BOOL) {
    rect.left = rect.right - rect.Height();
    rect.DeflateRect(1, 1);
    CZavuDrawManager(*dc).DrawRect(rect, GlobalData().clrBarFace, GlobalData().clrBarShadow);
    DrawEmbossedGlyph(dc, CZavuMenuImages::kArrowDown, rect, CZavuMenuImages::kBlack);
}

void CZavuVisualManager::OnDrawRibbonSeparatorEx(CDC* dc, CZavuRibbonSeparator*, CRect rect) {
    DrawSunken(dc, rect);
}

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
    rect.InflateRect(1, 1);
    DrawFrame(dc, rect, GlobalData().clrBarHilite);
    DrawFrame(dc, rect, GlobalData().clrBarShadow);
}

void CZavuVisualManager::OnDrawRibbonMainPanelRecentFrame(CDC* dc, CZavuRibbonMainPanel*, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    rect.right = rect.left + 2;
    DrawFrame(dc, rect, GlobalData().clrBtnShadow, GlobalData().clrBtnHilite);
}

COLORREF CZavuVisualManager::OnFillRecentFileButton(CDC*, CZavuRecentFileButton*, BOOL& darkPin) {
    // TODO(ribbon): the highlight of the row or of its pin.
    darkPin = TRUE;
    return CLR_NONE;
}

void CZavuVisualManager::OnDrawRecentFileButtonBorder(CDC*, CZavuRecentFileButton*) {
    // TODO(ribbon): the frame of the row or of its pin.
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

void CZavuVisualManager::OnDrawRibbonGroupSeparator(CDC*, CRect) {}

COLORREF CZavuVisualManager::GetRibbonButtonsGroupTextColor(CDC*, CZavuRibbonButtonsGroup*, CRect) {
    return CLR_NONE;
}

int CZavuVisualManager::GetRibbonPopupBorderSize(CZavuPopupMenu*) {
    return m_nMenuBorderSize;
}

BOOL CZavuVisualManager::IsRibbonBackstageOverlay() {
    return FALSE;
}
