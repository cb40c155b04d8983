#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

BOOL CZavuVisualManager::OnFillTabWindowBackground(CDC*, CRect, CZavuBaseTabWnd*) {
    // TODO(tabs): the colour of the active tab, when it has one.
    return FALSE;
}

void CZavuVisualManager::OnEraseTabsArea(CDC* dc, CRect rect, CZavuBaseTabWnd*) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
}

void CZavuVisualManager::OnDrawTabsAreaBorder(CDC* dc, CZavuBaseTabWnd*, CRect rect, COLORREF frameColor, CPen*) {
    // TODO(tabs): the line along the tabs.
    DrawFrame(dc, rect, frameColor);
}

void CZavuVisualManager::OnDrawTabsBorderLine(CDC* dc, CZavuBaseTabWnd*, BOOL vertical, CRect rect, CBrush* brush,
                                              CPen* pen) {
    dc->FillRect(&rect, brush);
    CPen* formerPen = dc->SelectObject(pen);
    dc->MoveTo(rect.left, rect.top);
    dc->LineTo(vertical ? rect.left : rect.right, vertical ? rect.bottom : rect.top);
    dc->SelectObject(formerPen);
}

void CZavuVisualManager::OnDrawTab(CDC*, CRect, int, BOOL, CZavuBaseTabWnd*) {
    // TODO(tabs): the shape of each style.
}

void CZavuVisualManager::OnFillTab(CDC* dc, CRect rect, CBrush* brush, int, BOOL, CZavuBaseTabWnd*) {
    // TODO(tabs): nothing for labels only; the window's colour for an active slanted or rounded tab.
    dc->FillRect(&rect, brush);
}

void CZavuVisualManager::OnDrawTabContent(CDC*, CRect, int, BOOL, CZavuBaseTabWnd*, COLORREF) {
    // TODO(tabs): band, close button, icon and label.
}

BOOL CZavuVisualManager::IsColoredTab(CZavuBaseTabWnd*, int) {
    // TODO(tabs): TRUE for a label-only tab with a colour.
    return FALSE;
}

COLORREF CZavuVisualManager::GetActiveTabBackColor(CZavuBaseTabWnd*) {
    return CLR_NONE;
}

int CZavuVisualManager::GetTabsAreaIndent(CZavuBaseTabWnd*) {
    return 2;
}

void CZavuVisualManager::GetTabFrameColors(CZavuBaseTabWnd*, COLORREF& darkColor, COLORREF& textColor,
                                           COLORREF& highlightColor, COLORREF& faceColor, COLORREF& darkShadowColor,
                                           COLORREF& lightColor, CBrush*& face, CBrush*& darkShadow) {
    // TODO(tabs): the colours of tabs in dialogs, and of the slanted styles.
    CZavuGlobalData& data = GlobalData();
    darkColor = data.clrBarShadow;
    textColor = data.clrBarText;
    highlightColor = data.clrBarHilite;
    faceColor = data.clrBarFace;
    darkShadowColor = data.clrBarDkShadow;
    lightColor = data.clrBarLight;
    face = &data.brBarFace;
    darkShadow = &data.brBtnDkShadow;
}

void CZavuVisualManager::OnDrawTabButton(CDC* dc, CRect rect, CZavuBaseTabWnd*, int glyph, BOOL highlighted,
                                         BOOL pressed, BOOL) {
    CZavuGlobalData& data = GlobalData();
    if (highlighted) {
        dc->FillRect(&rect, &data.brBarFace);
    }
    CZavuMenuImages::DrawCentered(dc, glyph, rect);
    if (highlighted) {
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

void CZavuVisualManager::OnDrawTabButtonBorder(CDC*, CRect&, CZavuTabButton*, UINT, CZavuBaseTabWnd*) {
    // TODO(tabs): sunken or raised by the button's state.
}

void CZavuVisualManager::OnDrawTabResizeBar(CDC*, CZavuBaseTabWnd*, CRect, int, CRect) {
    // TODO(tabs): the line with its marker.
}

COLORREF CZavuVisualManager::GetTabResizeBarColor(CZavuBaseTabWnd*) {
    return GlobalData().clrBarShadow;
}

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

BOOL CZavuVisualManager::OnEraseMDIClientArea(CDC*, CRect) {
    return FALSE;
}
