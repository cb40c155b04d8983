#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

COLORREF CZavuVisualManager::GetWindowTextColorFor(BOOL, BOOL) {
    return GlobalData().clrWindowText;
}

CFont* CZavuVisualManager::GetBoldFont() {
    return &GlobalData().fontBold;
}

BOOL CZavuVisualManager::OnFillDialogBackground(CDC* dc, CWnd* window, CRect rect) {
    dc->FillRect(&rect, GetDialogBackgroundBrush(window));
    return TRUE;
}

CBrush* CZavuVisualManager::GetDialogBackgroundBrush(CWnd*) {
    return &GlobalData().brBarFace;
}

void CZavuVisualManager::OnEraseDialogBackground(CDC* dc, CWnd*, CRect rect) {
    if (GlobalData().IsHighContrast()) {
        dc->FillRect(&rect, &GlobalData().brWindow);
    } else if (IsDialogBackgroundPlain()) {
        dc->FillRect(&rect, CBrush::FromHandle(static_cast<HBRUSH>(::GetStockObject(WHITE_BRUSH))));
    } else {
        dc->FillRect(&rect, &GlobalData().brBarFace);
    }
}

void CZavuVisualManager::OnDrawDialogSizeGrip(CDC* dc, CWnd*, CRect rect) {
    OnDrawSizeGripGlyph(dc, nullptr, rect);
}

void CZavuVisualManager::OnDrawSizeGripGlyph(CDC* dc, CWnd*, CRect rect) {
    // A letter of the font of signs, which lies in the corner that the window grows towards.
    const CString grip = GlobalData().bIsRTL ? u"x" : u"o";
    CFont* formerFont = dc->SelectObject(&GlobalData().fontMarlett);
    const COLORREF formerColor = dc->SetTextColor(GlobalData().clrBarShadow);
    const int formerMode = dc->SetBkMode(TRANSPARENT);
    const UINT formerAlign = dc->SetTextAlign(TA_RIGHT | TA_BOTTOM);
    dc->ExtTextOut(rect.right, rect.bottom, ETO_CLIPPED, &rect, grip, nullptr);
    dc->SetTextAlign(formerAlign);
    dc->SetBkMode(formerMode);
    dc->SetTextColor(formerColor);
    dc->SelectObject(formerFont);
}

void CZavuVisualManager::OnFillPropertySheetHeader(CDC* dc, CZavuPropertySheet*, CRect rect, BOOL&) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
}

UINT CZavuVisualManager::GetWizardBackButtonImageId(BOOL large) {
    constexpr UINT kSmallArrows = 17110;
    constexpr UINT kLargeArrows = 17114;
    return large ? kLargeArrows : kSmallArrows;
}

BOOL CZavuVisualManager::OnSetFrameWindowRegion(CWnd*, CSize) {
    // TODO(ribbon): the rounded corners of a frame whose ribbon draws the caption; none in full-screen mode.
    return FALSE;
}

BOOL CZavuVisualManager::IsWindowActive(const CWnd* window) const {
    if (!window || !window->GetSafeHwnd()) {
        return FALSE;
    }
    const auto known = m_mapWindowActivation.find(window->GetSafeHwnd());
    return known == m_mapWindowActivation.end() || known->second;
}

CZavuRibbonBar* CZavuVisualManager::GetRibbonBarOfFrame(CWnd*) {
    // TODO(ribbon): the ribbon of a frame of the library; null stands for the main window.
    return nullptr;
}

BOOL CZavuVisualManager::IsOwnerDrawFrameCaption() {
    return FALSE;
}

void CZavuVisualManager::OnActivateApplication(CWnd*, BOOL) {}

BOOL CZavuVisualManager::OnNcActivateWindow(CWnd*, BOOL) {
    return FALSE;
}

BOOL CZavuVisualManager::OnNcPaintFrame(CWnd*, const CObList&, CRect) {
    return FALSE;
}

CSize CZavuVisualManager::GetNcCaptionButtonSize(BOOL) {
    return {};
}

BOOL CZavuVisualManager::OnNcLayoutCaptionButtons(CWnd*, const CObList&, CRect) {
    return FALSE;
}

BOOL CZavuVisualManager::IsDialogBackgroundPlain() {
    return TRUE;
}
