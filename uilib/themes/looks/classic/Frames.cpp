/*
 * Supplies what frames and dialogs need in the classic look: background brushes, the size grip,
 * the window region under a ribbon caption, and lookups for window activity and the ribbon. Dialog
 * fills go through GetDialogBackgroundBrush, while erasing chooses its own ground. The caption and
 * non-client hooks decline with FALSE or an empty size and paint nothing.
 */
#include "platform/app/core/WinApp.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/frames/FrameImpl.h"
#include "uilib/ribbon/bar/RibbonBar.h"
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
    // High contrast takes precedence over the plain ground. IsDialogBackgroundPlain below answers
    // TRUE, and with that answer the stock white brush is used; being a stock object, it needs no
    // deleting.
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
    // With this alignment the point passed to ExtTextOut is the lower right corner of the letter,
    // so the grip sits in the corner of the rectangle whatever the size of the font.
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

// Only a visible ribbon that also holds the caption gives the frame rounded corners. Full screen
// removes any region and returns FALSE; a zoomed window loses it as well but returns TRUE. A
// window that is not a frame site keeps the region it has.
BOOL CZavuVisualManager::OnSetFrameWindowRegion(CWnd* window, CSize size) {
    auto* const frame = dynamic_cast<CZavuFrameSite*>(window);
    if (frame && frame->GetFrameImpl().IsFullScreen()) {
        window->SetWindowRgn(nullptr, FALSE);
        return FALSE;
    }
    if (!frame || !frame->GetFrameImpl().GetVisibleRibbon() || !frame->GetFrameImpl().HasRibbonCaption()) {
        return FALSE;
    }
    if (window->IsZoomed()) {
        window->SetWindowRgn(nullptr, TRUE);
        return TRUE;
    }
    // Round above, square below.
    constexpr int kCorner = 10;
    CRgn region;
    // A region leaves out its right and bottom edge, hence the extra pixel. At 800 by 600 the body
    // then adds the rows from 10 to 600, which squares the lower corners again.
    region.CreateRoundRectRgn(0, 0, size.cx + 1, size.cy + 1, kCorner, kCorner);
    CRgn body;
    body.CreateRectRgn(0, kCorner, size.cx, size.cy);
    region.CombineRgn(&region, &body, RGN_OR);
    // After SetWindowRgn the system owns the region. Detach keeps the destructor of CRgn from
    // deleting a handle that is in use.
    window->SetWindowRgn(static_cast<HRGN>(region.Detach()), TRUE);
    return TRUE;
}

BOOL CZavuVisualManager::IsWindowActive(const CWnd* window) const {
    if (!window || !window->GetSafeHwnd()) {
        return FALSE;
    }
    const auto known = m_mapWindowActivation.find(window->GetSafeHwnd());
    // A window that the map does not know counts as active; only a stored FALSE makes it inactive.
    return known == m_mapWindowActivation.end() || known->second;
}

CZavuRibbonBar* CZavuVisualManager::GetRibbonBarOfFrame(CWnd* frame) {
    // A null frame means the main window. The casts turn a window that is no frame site, or a
    // ribbon of another type, into a null result, which callers have to expect.
    auto* const site = dynamic_cast<CZavuFrameSite*>(frame ? frame : AfxGetMainWnd());
    return site ? dynamic_cast<CZavuRibbonBar*>(site->GetFrameImpl().GetRibbon()) : nullptr;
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
