#include <algorithm>

#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

namespace {

struct BarColors {
    COLORREF light;
    COLORREF dark;
    CBrush* face;
};

BarColors ColorsOf(const CZavuBaseControlBar*) {
    // TODO(docking): a bar in a dialog that does not follow the look takes the system's button colours.
    CZavuGlobalData& data = GlobalData();
    return {data.clrBarHilite, data.clrBarShadow, &data.brBarFace};
}

/// Answers the colour of the text.
COLORREF FillCaption(CDC* dc, const CRect& rect, BOOL active) {
    const CZavuGlobalData& data = GlobalData();
    FillSolid(dc, rect, active ? data.clrActiveCaption : data.clrInactiveCaption);
    return active ? data.clrCaptionText : data.clrInactiveCaptionText;
}

/// The strips inside `bounds` whose widths are the four sides of `sizes`; `inset` shortens each at both ends.
void FillSides(CDC* dc, const CRect& bounds, const CRect& sizes, CBrush* brush, int inset = 0) {
    const CRect sides[] = {
        {bounds.left, bounds.top + inset, bounds.left + sizes.left, bounds.bottom - inset},
        {bounds.left + inset, bounds.top, bounds.right - inset, bounds.top + sizes.top},
        {bounds.right - sizes.right, bounds.top + inset, bounds.right, bounds.bottom - inset},
        {bounds.left + inset, bounds.bottom - sizes.bottom, bounds.right - inset, bounds.bottom},
    };
    for (const CRect& side : sides) {
        if (!side.IsRectEmpty()) {
            dc->FillRect(&side, brush);
        }
    }
}

}  // namespace

void CZavuVisualManager::OnFillBarBackground(CDC* dc, CWnd*, CRect client, CRect clip, BOOL) {
    // TODO(docking): the face by `ColorsOf`; bars on a rebar.
    // TODO(toolbars): a popup menu bar with the window's background.
    // TODO(tabs): the outlook pane.
    // TODO(frames): the caption bar.
    dc->FillRect(clip.IsRectEmpty() ? &client : &clip, ColorsOf(nullptr).face);
}

BOOL CZavuVisualManager::OnFillControlParentBackground(CWnd*, CDC*, const CRect*) {
    // TODO(docking): paint the bar that the control lies on, unless it is a dialog bar that follows the look.
    return FALSE;
}

void CZavuVisualManager::OnDrawBarBorder(CDC*, CZavuBaseControlBar*, CRect&) {
    // TODO(docking): the sides that the bar's style names.
}

void CZavuVisualManager::OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) {
    constexpr int kThickness = 3;
    constexpr int kPitch = 4;
    const BarColors colors = ColorsOf(bar);
    const int lines = m_bBarLook ? 1 : 2;
    const int margin = m_bBarLook ? 3 : 2;
    if (horizontalBar) {
        rect.DeflateRect(0, margin);
        rect.left = rect.CenterPoint().x - lines;
        rect.right = rect.left + kThickness;
    } else {
        rect.top += lines - 1;
        rect.DeflateRect(margin, 0);
        rect.top = rect.CenterPoint().y - lines;
        rect.bottom = rect.top + kThickness;
    }
    for (int line = 0; line < lines; ++line) {
        CRect frame = rect;
        DrawFrame(dc, frame, colors.light, colors.dark);
        if (!m_bBarLook) {
            dc->SetPixel(horizontalBar ? CPoint(rect.left, rect.bottom - 1) : CPoint(rect.right - 1, rect.top),
                         colors.light);
        }
        rect.OffsetRect(horizontalBar ? kPitch : 0, horizontalBar ? 0 : kPitch);
    }
}

void CZavuVisualManager::OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) {
    if (horizontalBar) {
        rect.left += rect.Width() / 2 - 1;
        rect.right = rect.left + 2;
    } else {
        rect.top += rect.Height() / 2 - 1;
        rect.bottom = rect.top + 2;
    }
    const BarColors colors = ColorsOf(bar);
    DrawFrame(dc, rect, colors.dark, colors.light);
}

CBrush* CZavuVisualManager::GetBarSeparatorBrush(CWnd*, COLORREF* lineColor) {
    if (lineColor) {
        *lineColor = GlobalData().clrBarDkShadow;
    }
    return &m_brBarShadow;
}

void CZavuVisualManager::OnFillBarWithSeparator(CDC* dc, CWnd* window, CRect rect) {
    COLORREF lineColor = CLR_NONE;
    dc->FillRect(&rect, GetBarSeparatorBrush(window, &lineColor));
    DrawLine(dc, rect.TopLeft(), {rect.right, rect.top}, lineColor);
}

COLORREF CZavuVisualManager::OnFillBarCaption(CDC* dc, CZavuBaseControlBar*, BOOL active, CRect caption, CRect) {
    return FillCaption(dc, caption, active);
}

void CZavuVisualManager::OnDrawBarCaptionText(CDC* dc, CZavuBaseControlBar*, BOOL, const CString& text, CRect rect) {
    dc->DrawText(text, &rect, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
}

COLORREF CZavuVisualManager::OnFillInactiveCaption(CDC* dc, CRect rect) {
    const COLORREF textColor = FillCaption(dc, rect, FALSE);
    DrawFrame(dc, rect, GlobalData().clrInactiveBorder);
    return textColor;
}

COLORREF CZavuVisualManager::GetActiveCaptionGradientColor(BOOL) {
    return GlobalData().clrActiveCaptionGradient;
}

void CZavuVisualManager::OnDrawCaptionButton(CDC*, CZavuCaptionButton*, BOOL, BOOL, BOOL, BOOL, int) {
    // TODO(docking): the button's glyph and frame.
}

void CZavuVisualManager::OnDrawDockingBarScrollButton(CDC*, CZavuDockingBarScrollButton*) {
    // TODO(docking): as a caption button.
}

void CZavuVisualManager::OnDrawSlider(CDC*, CZavuSlider*, CRect, BOOL) {
    // TODO(docking): the bar's background, and the edge line in auto-hide mode.
}

void CZavuVisualManager::OnDrawAppBarBorder(CDC* dc, CZavuAppBarWnd*, CRect border, CRect borderSizes) {
    FillSides(dc, border, borderSizes, &GlobalData().brBtnFace);
    // The light band is what two pixels of face leave of each side.
    constexpr int kFace = 2;
    border.DeflateRect(kFace, kFace);
    borderSizes.OffsetRect(-kFace, -kFace);
    FillSides(dc, border, borderSizes, &GlobalData().brLight, 1);
}

void CZavuVisualManager::OnDrawAppBarCaption(CDC* dc, CZavuAppBarWnd*, CRect caption, const CString& text) {
    dc->FillRect(&caption, &GlobalData().brBarFace);
    const int state = dc->SaveDC();
    dc->SetBkMode(TRANSPARENT);
    dc->SelectObject(&GlobalData().fontBold);
    caption.DeflateRect(2, 0);
    DrawColoredText(dc, text, caption, DT_VCENTER | DT_SINGLELINE, GlobalData().clrBarText);
    dc->RestoreDC(state);
}

void CZavuVisualManager::OnFillAutoHideButton(CDC* dc, CRect rect, CZavuAutoHideButton*) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
}

void CZavuVisualManager::OnDrawAutoHideButtonBorder(CDC* dc, CRect bounds, CRect borderSizes,
                                                    CZavuAutoHideButton* autoHideButton) {
    CBrush brush(GetAutoHideButtonBorderColor(autoHideButton));
    FillSides(dc, bounds, borderSizes, &brush);
}

COLORREF CZavuVisualManager::GetAutoHideButtonTextColor(CZavuAutoHideButton*) {
    return GlobalData().clrBarText;
}

COLORREF CZavuVisualManager::GetAutoHideButtonBorderColor(CZavuAutoHideButton*) {
    return GlobalData().clrBarShadow;
}

COLORREF CZavuVisualManager::OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd*, BOOL active) {
    // TODO(docking): a frame that holds a toolbar counts as active.
    return FillCaption(dc, rect, active);
}

void CZavuVisualManager::OnDrawMiniFrameBorder(CDC* dc, CZavuMiniFrameWnd*, CRect border, CRect borderSizes) {
    // TODO(docking): the red and the blue frame of the drop indication.
    const CZavuGlobalData& data = GlobalData();
    DrawFrame(dc, border, data.clrBarFace, data.clrBarDkShadow);
    DrawRaised(dc, border);
    border.InflateRect(4 - borderSizes.right, 4 - borderSizes.top);
    DrawFrame(dc, border, data.clrBarFace);
    DrawFrame(dc, border, data.clrBarFace);
}

void CZavuVisualManager::OnDrawFloatingToolbarBorder(CDC* dc, CWnd*, CRect border, CRect) {
    DrawFrame(dc, border, GlobalData().clrBarFace, GlobalData().clrBarDkShadow);
    DrawRaised(dc, border);
    DrawFrame(dc, border, GlobalData().clrBarFace);
}

void CZavuVisualManager::GetSmartDockingMarkerColors(COLORREF& baseColor, COLORREF& shadowColor) {
    baseColor = GlobalData().clrBarFace;
    shadowColor = GlobalData().clrBarShadow;
}

COLORREF CZavuVisualManager::GetSmartDockingHighlightColor() {
    return GlobalData().clrActiveCaption;
}

UINT CZavuVisualManager::GetSmartDockingMarkerMaskId(BOOL large) {
    constexpr UINT kSmallMask = 17111;
    constexpr UINT kLargeMask = 17115;
    return large ? kLargeMask : kSmallMask;
}

COLORREF CZavuVisualManager::GetShadowWindowColor() {
    return m_clrShadowWindow;
}

int CZavuVisualManager::GetFrameShadowParam(BOOL color) {
    return color ? m_nFrameShadowParam1 : m_nFrameShadowParam2;
}

int CZavuVisualManager::GetDockingBarCaptionExtraHeight() {
    return 0;
}

BOOL CZavuVisualManager::IsDockingCaptionUpperCase() {
    return FALSE;
}

BOOL CZavuVisualManager::IsLargeCaptionFont() {
    return FALSE;
}

CSize CZavuVisualManager::GetButtonExtraBorder() {
    return {};
}

CSize CZavuVisualManager::GetCaptionButtonExtraBorder() {
    return {};
}

int CZavuVisualManager::GetAutoHideButtonMargin() {
    return 0;
}

BOOL CZavuVisualManager::GetAutoHideButtonOption() {
    return FALSE;
}

BOOL CZavuVisualManager::IsMiniFrameCaptionBold(CZavuMiniFrameWnd*) {
    return TRUE;
}

int CZavuVisualManager::GetSmartDockingTheme() {
    return 1;
}
