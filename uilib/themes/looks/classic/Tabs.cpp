/*
 * Draws the strip around the tabs and what is inside each tab, along with the tab buttons and the
 * resize bar. OnDrawTabContent leads: it narrows one rectangle step by step, taking off a colour
 * band, the close button and the image, and gives the rest to the label. The text colour travels
 * in the device context, so it must be set before the plus sign or the label is drawn. While a
 * tab's content is drawn, m_nDrawingTab names that tab, so its close button can find the ground it
 * lies on. Many of the remaining methods answer fixed values.
 */
#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/tabs/BaseTabWnd.h"
#include "uilib/tabs/TabButton.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/TabShapes.h"

namespace {

bool IsAtTop(const CZavuBaseTabWnd* tabWnd) {
    return tabWnd->GetLocation() == CZavuBaseTabWnd::LocationTop;
}

/// Along the outer edge of a label-only tab. Leaves the rest in `rect`.
void DrawColorBand(CDC* dc, CRect& rect, bool atTop, COLORREF color) {
    // A sixth of the height, but no less than the scaled 3. Unscaled, a tab 24 high gets a band of
    // 4, and one 12 high gets 3 instead of 2.
    const int thickness = std::max(rect.Height() / 6, GlobalData().Scale(3));
    const int top = atTop ? rect.top : rect.bottom - thickness;
    FillSolid(dc, CRect(rect.left + 2, top, rect.right - 2, top + thickness), color);
    // The caller's rectangle loses the band, so image and label are centred in the remaining
    // height.
    rect.DeflateRect(0, atTop ? thickness : 0, 0, atTop ? 0 : thickness);
}

// An icon of the tab's own is preferred to the image list. Index -1 in the list means no image.
void DrawTabImage(CDC* dc, CPoint place, int tab, const CZavuBaseTabWnd* tabWnd) {
    if (const HICON icon = tabWnd->GetTabHicon(tab)) {
        // Size 0 makes DrawIconEx use the icon's real size, since DI_DEFAULTSIZE is not given.
        // Only tabs that scale their icons stretch them to the image size.
        const CSize size = tabWnd->m_bScaleIcons ? tabWnd->GetImageSize() : CSize(0, 0);
        ::DrawIconEx(*dc, place.x, place.y, icon, size.cx, size.cy, 0, nullptr, DI_NORMAL);
    } else if (CImageList* const images = tabWnd->GetImageList(); images && tabWnd->GetTabIcon(tab) != -1) {
        images->Draw(dc, tabWnd->GetTabIcon(tab), place, ILD_TRANSPARENT);
    }
}

// Starts from the text colour already in the device context, so it has to run after that has been
// set. Where no ground is known, the colour stays as it is.
void ChooseReadableText(CDC* dc, int tab, const CZavuBaseTabWnd* tabWnd) {
    if (const COLORREF ground = ContrastGroundOf(tabWnd, tab); ground != CLR_NONE) {
        dc->SetTextColor(ReadableOn(ground, dc->GetTextColor()));
    }
}

/// Not as a letter: in many fonts that is thinner than a pixel, and pale.
void DrawPlus(CDC* dc, const CRect& rect) {
    const int arm = GlobalData().Scale(3);
    const int thickness = GlobalData().Scale(1);
    const CPoint corner = rect.CenterPoint() - CSize(thickness / 2, thickness / 2);
    // Both bars grow from one square in the middle. Unscaled, that is 1 by 1, and the arms of 3
    // make bars of 7 by 1 and 1 by 7 that cross in the centre.
    CRect across(corner, CSize(thickness, thickness));
    CRect upright = across;
    across.InflateRect(arm, 0);
    upright.InflateRect(0, arm);
    FillSolid(dc, across, dc->GetTextColor());
    FillSolid(dc, upright, dc->GetTextColor());
}

// Draws the label shortened as the room demands: whole, with dots, as its first letter, or not at
// all. It leaves the text colour changed, so the caller has to restore the device context.
void DrawTabLabel(CDC* dc, CRect rect, int tab, const CZavuBaseTabWnd* tabWnd, UINT format) {
    CString label;
    tabWnd->GetTabLabel(tab, label);
    if (tabWnd->IsUpperCaseLabels()) {
        label.MakeUpper();
    }
    int margin = GlobalData().Scale(3);
    CRect strip;
    tabWnd->GetTabsRect(strip);
    // Applies to a tab that touches or passes an end of the strip. The margin is used up here and
    // set to 0, so that the single-letter case below cannot widen the rectangle beyond the strip.
    if (rect.left < strip.left || rect.right > strip.right - margin) {
        // The label fills what is left of the tab, and would begin on the slope of a flat neighbour.
        rect.left = std::max<int>(rect.left + (tabWnd->IsFlatTab() ? margin : 0), strip.left);
        rect.right = std::min(rect.right, strip.right - margin);
        margin = 0;
    }
    const auto fits = [&](const CString& text) { return dc->GetTextExtent(text).cx <= rect.Width(); };
    // A leading & marks the access key and is not a letter to show, so "&File" gives "&F", not a
    // lone "&".
    const CString first = label.Left(label.Find(u'&') == 0 ? 2 : 1);
    if (!fits(label) && !fits(first + u"...")) {
        // Without room for dots the first letter stands for the whole, and may reach into the margin behind it.
        label = first;
        rect.right += margin;
        // The letter is measured again in the widened rectangle. If even that is too narrow,
        // nothing is drawn rather than part of a letter.
        if (!fits(label)) {
            return;
        }
    }
    ChooseReadableText(dc, tab, tabWnd);
    dc->DrawText(label, &rect,
                 format | DT_END_ELLIPSIS | DT_SINGLELINE | DT_VCENTER | (tabWnd->IsDrawNoPrefix() ? DT_NOPREFIX : 0));
}

}  // namespace

// Answers TRUE when the active tab has a colour of its own, which then becomes the ground of the
// whole window. FALSE means that there was no such colour.
BOOL CZavuVisualManager::OnFillTabWindowBackground(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd) {
    const COLORREF color = tabWnd->GetTabBkColor(tabWnd->GetActiveTab());
    FillSolid(dc, rect, color);
    return color != CLR_NONE;
}

void CZavuVisualManager::OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd*) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
}

void CZavuVisualManager::OnDrawTabsAreaBorder(CDC* dc, CZavuBaseTabWnd* tabWnd, CRect rect, COLORREF frameColor,
                                              CPen* pen) {
    dc->Draw3dRect(rect, frameColor, frameColor);
    // Overlapping slanted tabs get the frame alone, without the extra line along the edge.
    if (tabWnd->IsSlantOverlapStyle()) {
        return;
    }
    const int y = IsAtTop(tabWnd) ? rect.top : rect.bottom - 1;
    CPen* const formerPen = dc->SelectObject(pen);
    dc->MoveTo(rect.left, y);
    // Without a drawn frame the line stops earlier by the width of the tab border.
    dc->LineTo(rect.right - 1 - (tabWnd->IsDrawFrame() ? 0 : tabWnd->GetTabBorderSize()), y);
    dc->SelectObject(formerPen);
}

void CZavuVisualManager::OnDrawTabsBorderLine(CDC* dc, CZavuBaseTabWnd*, BOOL vertical, CRect rect, CBrush* brush,
                                              CPen* pen) {
    dc->FillRect(&rect, brush);
    CPen* formerPen = dc->SelectObject(pen);
    dc->MoveTo(rect.left, rect.top);
    // Both cases start in the top left corner: a vertical border gets its line down the left edge,
    // a horizontal one along the top.
    dc->LineTo(vertical ? rect.left : rect.right, vertical ? rect.bottom : rect.top);
    dc->SelectObject(formerPen);
}

// Label-only tabs are not filled, so the strip's ground shows behind them.
void CZavuVisualManager::OnFillTab(CDC* dc, CRect rect, CBrush* brush, int tab, BOOL active, CZavuBaseTabWnd* tabWnd) {
    if (tabWnd->IsLabelOnlyStyle()) {
        return;
    }
    const bool isShaped = tabWnd->IsSlantOverlapStyle() || tabWnd->IsSlantStyle() || tabWnd->IsRoundedStyle();
    // An active shaped tab without its own colour ignores the brush passed in and takes the
    // window's. For slanted tabs this matches the clrWindow band with which TabFace::DrawSlanted
    // joins the tab to its window.
    const bool isLikeWindow =
        active && isShaped && tabWnd->GetTabBkColor(tab) == CLR_NONE && !GlobalData().IsHighContrast();
    dc->FillRect(&rect, isLikeWindow ? &GlobalData().brWindow : brush);
}

void CZavuVisualManager::OnDrawTabContent(CDC* dc, CRect rect, int tab, BOOL active, CZavuBaseTabWnd* tabWnd,
                                          COLORREF textColor) {
    // Names the tab for OnDrawTabButton, which has no tab parameter. The scope covers the close
    // button drawn below.
    const CZavuScopedValue drawing(m_nDrawingTab, tab);
    // Every return below relies on this to undo the changes to the text colour.
    const CZavuSavedDC saved(dc);
    const bool isSlanted = tabWnd->IsSlantOverlapStyle() || tabWnd->IsSlantStyle();
    const bool hasOwnGround = (isSlanted || tabWnd->IsRoundedStyle()) && tabWnd->GetTabBkColor(tab) != CLR_NONE;
    // A label-only tab with a colour shows it as a band, active or not. Other active tabs get a
    // mark in high contrast, or when a shaped tab has its own colour and so lacks the window's
    // ground.
    if (IsColoredTab(tabWnd, tab)) {
        DrawColorBand(dc, rect, IsAtTop(tabWnd), tabWnd->GetTabBkColor(tab));
    } else if (active && (GlobalData().IsHighContrast() || hasOwnGround)) {
        DrawActiveTabMark(dc, rect, tabWnd->GetTabBkColor(tab), IsAtTop(tabWnd));
    }
    CRect close;
    BOOL isHighlighted = FALSE;
    BOOL isPressed = FALSE;
    if (tabWnd->IsTabCloseButton() && tabWnd->GetTabCloseButton(tab, close, &isHighlighted, &isPressed) &&
        !close.IsRectEmpty()) {
        // The content ends where the close button begins, so a long label is shortened rather than
        // drawn beneath it.
        rect.right = close.left;
        OnDrawTabCloseButton(dc, close, tabWnd, isHighlighted, isPressed, FALSE);
    }
    // Sets the colour by rank: the argument, then GetTabTextColor, then what the device context
    // already holds. Flat tabs skip this and keep the caller's colour.
    if (!tabWnd->IsFlatTab()) {
        textColor = textColor == CLR_NONE ? GetTabTextColor(tabWnd, tab, active) : textColor;
        dc->SetTextColor(ColorOr(textColor, dc->GetTextColor()));
    }
    if (tabWnd->IsNewTab(tab)) {
        ChooseReadableText(dc, tab, tabWnd);
        DrawPlus(dc, rect);
        return;
    }
    if (tabWnd->IsFlatTab()) {
        DrawTabLabel(dc, rect, tab, tabWnd, DT_CENTER);
        return;
    }

    const CSize image =
        tabWnd->GetTabIcon(tab) != -1 || tabWnd->GetTabHicon(tab) ? tabWnd->GetImageSize() : CSize(0, 0);
    // Too narrow for the image and a margin on either side, the tab stays without image and label.
    // The test also holds for a tab without an image, whose width counts as 0.
    if (rect.Width() < image.cx + 2 * GlobalData().Scale(CZavuBaseTabWnd::kImageMargin)) {
        return;
    }
    DrawTabImage(dc,
                 CPoint(rect.left + GlobalData().Scale(CZavuBaseTabWnd::kImageMargin),
                        rect.top + (rect.Height() - image.cy) / 2),
                 tab, tabWnd);
    rect.left += image.cx + GlobalData().Scale(6);
    // Slanted tabs have room at the right already, so they lose the extra strip just when little
    // is left. With an image 16 wide, that is below 32 pixels.
    if (!isSlanted || (rect.Width() < 2 * image.cx && !tabWnd->IsRoundedStyle())) {
        // A label that is cut ends before the tab does.
        rect.right -= GlobalData().Scale(3);
    }
    DrawTabLabel(dc, rect, tab, tabWnd, isSlanted ? DT_CENTER : 0);
}

BOOL CZavuVisualManager::IsColoredTab(CZavuBaseTabWnd* tabWnd, int tab) {
    return tabWnd->IsLabelOnlyStyle() && tabWnd->GetTabBkColor(tab) != CLR_NONE;
}

COLORREF CZavuVisualManager::GetActiveTabBackColor(CZavuBaseTabWnd*) {
    return CLR_NONE;
}

int CZavuVisualManager::GetTabsAreaIndent(CZavuBaseTabWnd*) {
    return 2;
}

// Answers one set of colours in button shades for a property sheet's tabs that do not follow the
// visual manager, and in bar shades otherwise. The brushes belong to the global data, so the
// caller must not delete them.
void CZavuVisualManager::GetTabFrameColors(CZavuBaseTabWnd* tabWnd, COLORREF& darkColor, COLORREF& textColor,
                                           COLORREF& highlightColor, COLORREF& faceColor, COLORREF& darkShadowColor,
                                           COLORREF& lightColor, CBrush*& face, CBrush*& darkShadow) {
    CZavuGlobalData& data = GlobalData();
    const bool isInDialog = tabWnd->m_bPropertySheetTab;
    const bool isLikeButtons = isInDialog && !tabWnd->IsVisualManagerStyle();
    // In the overlap style the active tab's colour becomes the face colour. It does not reach
    // `face`, which remains one of the two shared brushes.
    const COLORREF own = tabWnd->IsSlantOverlapStyle() ? tabWnd->GetTabBkColor(tabWnd->GetActiveTab()) : CLR_NONE;
    faceColor = own != CLR_NONE ? own : isInDialog ? data.clrBtnFace : data.clrBarFace;
    darkColor = isLikeButtons ? data.clrBtnShadow : data.clrBarShadow;
    textColor = isLikeButtons ? data.clrBtnText : data.clrBarText;
    // Reads darkColor, so it must come after that has been set. Slanted tabs get the dark colour
    // in place of a highlight.
    highlightColor = tabWnd->IsSlantStyle() ? darkColor : isLikeButtons ? data.clrBtnHilite : data.clrBarHilite;
    darkShadowColor = isLikeButtons ? data.clrBtnDkShadow : data.clrBarDkShadow;
    lightColor = isLikeButtons ? data.clrBtnLight : data.clrBarLight;
    face = isLikeButtons ? &data.brBtnFace : &data.brBarFace;
    darkShadow = &data.brBtnDkShadow;
}

void CZavuVisualManager::OnDrawTabButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, int glyph, BOOL highlighted,
                                         BOOL pressed, BOOL) {
    CZavuGlobalData& data = GlobalData();
    if (highlighted) {
        dc->FillRect(&rect, &data.brBarFace);
    }
    // A highlighted button has just been filled, so the tab's colour no longer lies behind the
    // glyph. Otherwise the glyph is chosen to stand out from the tab named by m_nDrawingTab.
    const COLORREF ground = highlighted ? CLR_NONE : ContrastGroundOf(tabWnd, m_nDrawingTab);
    CZavuMenuImages::DrawCentered(dc, glyph, rect, CZavuMenuImages::GetSetForBackground(ground));
    if (highlighted) {
        // Swapping the two colours makes the pressed button look sunken and the other raised. A
        // button that is pressed but not highlighted gets no frame.
        DrawFrame(dc, rect, pressed ? data.clrBarDkShadow : data.clrBarHilite,
                  pressed ? data.clrBarHilite : data.clrBarDkShadow);
    }
}

void CZavuVisualManager::OnDrawTabCloseButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, BOOL highlighted,
                                              BOOL pressed, BOOL disabled) {
    OnDrawTabButton(dc, rect, tabWnd, CZavuMenuImages::kClose, highlighted, pressed, disabled);
}

void CZavuVisualManager::OnDrawTabScrollButton(CDC* dc, CRect rect, CZavuBaseTabWnd* tabWnd, BOOL second,
                                               BOOL highlighted, BOOL pressed, BOOL disabled) {
    OnDrawTabButton(dc, rect, tabWnd, second ? CZavuMenuImages::kPinned : CZavuMenuImages::kUnpinned, highlighted,
                    pressed, disabled);
}

void CZavuVisualManager::OnFillTabButton(CDC* dc, CRect rect, CZavuTabButton*, CZavuBaseTabWnd*) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
}

// Shrinks the caller's rectangle to the room for the content. The pressed state takes two more
// pixels from the left and top, which pushes the content down and right.
void CZavuVisualManager::OnDrawTabButtonBorder(CDC* dc, CRect& rect, CZavuTabButton* tabButton, UINT itemState,
                                               CZavuBaseTabWnd*) {
    const CZavuGlobalData& data = GlobalData();
    // `tabButton` may be null; then the selected bit in `itemState` decides alone. A pushed button
    // looks pressed just while it is also highlighted.
    if ((tabButton && tabButton->IsPushed() && tabButton->IsHighlighted()) || (itemState & ODS_SELECTED) != 0) {
        DrawFrame(dc, rect, data.clrBarDkShadow, data.clrBarHilite);
        rect.DeflateRect(2, 2, 0, 0);
    } else {
        DrawFrame(dc, rect, data.clrBarHilite, data.clrBarDkShadow);
    }
    rect.DeflateRect(1, 1);
}

void CZavuVisualManager::OnDrawTabResizeBar(CDC* dc, CZavuBaseTabWnd* tabWnd, CRect bar, int thickness, CRect marker) {
    const COLORREF color = GetTabResizeBarColor(tabWnd);
    const int y = IsAtTop(tabWnd) ? bar.bottom - thickness / 2 : bar.top + thickness / 2;
    // Without a marker there is no tab to point at, so the bar is one straight line.
    if (marker.IsRectEmpty()) {
        DrawLine(dc, CPoint(bar.left, y), CPoint(bar.right, y), color);
        return;
    }
    // With a thickness of 10 and the marker's middle at 50, the notch is 8 wide, runs from 46 to
    // 53, and for tabs at the top has its tip 5 above the line.
    const int width = thickness - thickness / 5;
    const int middle = marker.CenterPoint().x;
    const int left = middle - width / 2;
    const int right = left + width - 1;
    const int tip = IsAtTop(tabWnd) ? y - width / 2 - 1 : y + width / 2 + 1;
    CZavuDrawManager draw(*dc);
    draw.DrawLine(bar.left, y, left, y, color);
    // Nothing else tells the active tab, so the notch is as clear as its label.
    draw.DrawLineA(left, y, middle, tip, GlobalData().clrBarText);
    draw.DrawLineA(middle, tip, right, y, GlobalData().clrBarText);
    draw.DrawLine(right, y, bar.right, y, color);
}

COLORREF CZavuVisualManager::GetTabResizeBarColor(CZavuBaseTabWnd*) {
    return GlobalData().clrBarShadow;
}

// CLR_NONE leaves the choice to OnDrawTabContent, which then keeps the colour already in the
// device context. An override takes precedence over the tab's own colour, except on flat tabs.
COLORREF CZavuVisualManager::GetTabTextColor(CZavuBaseTabWnd*, int, BOOL) {
    return CLR_NONE;
}

BOOL CZavuVisualManager::IsHighlightHotTab() {
    return FALSE;
}

BOOL CZavuVisualManager::IsHighlightHotTabThemed() {
    return FALSE;
}

BOOL CZavuVisualManager::IsTabActiveBorderDrawn() {
    return TRUE;
}

BOOL CZavuVisualManager::IsRedrawOnTabActivation() {
    return FALSE;
}

int CZavuVisualManager::GetTabExtraHeight(CZavuBaseTabWnd*) {
    return 0;
}

int CZavuVisualManager::GetTabStripStartOffset(CZavuBaseTabWnd*) {
    return 0;
}

int CZavuVisualManager::GetTabButtonStyle(CZavuBaseTabWnd*, CZavuTabButton*) {
    return -1;
}

int CZavuVisualManager::GetMDITabsDefaultBorderWidth() {
    return -1;
}

int CZavuVisualManager::GetDockingTabsStyle(BOOL) {
    return -1;
}

BOOL CZavuVisualManager::GetDockingTabsOption() {
    return TRUE;
}

// Paints nothing and says so with FALSE.
BOOL CZavuVisualManager::OnEraseMDIClientArea(CDC*, CRect) {
    return FALSE;
}
