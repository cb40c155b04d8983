#include <algorithm>

#include "uilib/docking/Places.h"
#include "uilib/docking/bars/CaptionBar.h"
#include "uilib/docking/floating/MiniFrameWnd.h"
#include "uilib/docking/panes/DialogBar.h"
#include "uilib/docking/tree/Slider.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/BarKind.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/menus/PopupMenuBar.h"

namespace {

struct BarColors {
    COLORREF light;
    COLORREF dark;
    CBrush* face;
};

BarColors ColorsOf(const CZavuBaseControlBar* bar) {
    CZavuGlobalData& data = GlobalData();
    if (bar && bar->HasDialogColors()) {
        return {data.clrBtnHilite, data.clrBtnShadow, &data.brBtnFace};
    }
    return {data.clrBarHilite, data.clrBarShadow, &data.brBarFace};
}

/// Answers the colour of the text.
COLORREF FillCaption(CDC* dc, const CRect& rect, BOOL active) {
    const CZavuGlobalData& data = GlobalData();
    FillSolid(dc, rect, active ? data.clrActiveCaption : data.clrInactiveCaption);
    return active ? data.clrCaptionText : data.clrInactiveCaptionText;
}

}  // namespace

void CZavuVisualManager::OnFillBarBackground(CDC* dc, CWnd* bar, CRect client, CRect clip, BOOL) {
    if (IsReBarOrOnOne(bar)) {
        return DrawRebarBackgroundThemed(dc, bar, client);
    }
    const BarKind kind = KindOfBar(bar);
    if (const auto* const menu = IsPopupBar(kind) ? dynamic_cast<CZavuPopupMenuBar*>(bar) : nullptr;
        menu && menu->bPaletteItems) {
        dc->FillRect(clip.IsRectEmpty() ? &client : &clip, &GlobalData().brWindow);
        return;
    }
    if (kind == BarKind::OutlookPane && !GlobalData().IsHighContrast()) {
        FillSolid(dc, client, GlobalData().clrBtnDkShadow);
        return;
    }
    if (const auto* const band = kind == BarKind::CaptionBar ? dynamic_cast<CZavuCaptionBar*>(bar) : nullptr;
        band && !band->IsMessageBarMode() && !GlobalData().IsHighContrast()) {
        FillSolid(dc, clip.IsRectEmpty() ? client : clip,
                  band->m_clrBackground != CLR_NONE ? band->m_clrBackground : GlobalData().clrBarDkShadow);
        return;
    }
    dc->FillRect(clip.IsRectEmpty() ? &client : &clip, ColorsOf(dynamic_cast<CZavuBaseControlBar*>(bar)).face);
}

BOOL CZavuVisualManager::OnFillControlParentBackground(CWnd* control, CDC* dc, const CRect* clip) {
    auto* const bar = dynamic_cast<CZavuBaseControlBar*>(control->GetParent());
    if (!bar || (dynamic_cast<CZavuDialogBar*>(bar) && bar->IsVisualManagerStyle())) {
        return FALSE;
    }
    const CRect own = docking::ClientRectOf(control);
    const CRect whole = docking::ToClient(control, docking::ToScreen(bar, docking::ClientRectOf(bar)));
    OnFillBarBackground(dc, bar, whole, clip ? *clip : own, FALSE);
    return TRUE;
}

void CZavuVisualManager::OnDrawBarBorder(CDC* dc, CZavuBaseControlBar* bar, CRect& rect) {
    const DWORD style = bar->GetBarStyle();
    if (bar->IsFloating() || !(style & CBRS_BORDER_ANY)) {
        return;
    }
    const BarColors colors = ColorsOf(bar);
    const int line = LineWidth();
    const auto widthAt = [style, line](DWORD side) { return (style & side) ? line : 0; };
    const CRect sides(widthAt(CBRS_BORDER_LEFT), widthAt(CBRS_BORDER_TOP), widthAt(CBRS_BORDER_RIGHT),
                      widthAt(CBRS_BORDER_BOTTOM));
    const CSize size = rect.Size();
    FillSolid(dc, CRect(0, 0, sides.left, size.cy - line), colors.light);
    FillSolid(dc, CRect(0, 0, size.cx - line, sides.top), colors.light);
    FillSolid(dc, CRect(size.cx - sides.right, 0, size.cx, size.cy), colors.dark);
    FillSolid(dc, CRect(0, size.cy - sides.bottom, size.cx - line, size.cy), colors.dark);
    if (!bar->CanFloat()) {
        FillSolid(dc, CRect(0, 0, size.cx, line), colors.dark);
        FillSolid(dc, CRect(0, line, size.cx, 2 * line), colors.light);
    }
    rect.DeflateRect(sides);
}

void CZavuVisualManager::OnDrawBarGripper(CDC* dc, CRect rect, BOOL horizontalBar, CZavuBaseControlBar* bar) {
    const int thickness = GlobalData().Scale(3);
    const int pitch = GlobalData().Scale(4);
    const BarColors colors = ColorsOf(bar);
    const int lines = m_bBarLook ? 1 : 2;
    const int margin = GlobalData().Scale(m_bBarLook ? 3 : 2);
    const int length = (lines - 1) * pitch + thickness;
    if (horizontalBar) {
        rect.DeflateRect(0, margin);
        rect.left = std::min<int>(rect.CenterPoint().x - GlobalData().Scale(lines), rect.right + 1 - length);
        rect.right = rect.left + thickness;
    } else {
        rect.top += lines - 1;
        rect.DeflateRect(margin, 0);
        rect.top = std::min<int>(rect.CenterPoint().y - GlobalData().Scale(lines), rect.bottom + 1 - length);
        rect.bottom = rect.top + thickness;
    }
    for (int line = 0; line < lines; ++line) {
        CRect frame = rect;
        DrawScaledFrame(dc, frame, colors.light, colors.dark);
        if (!m_bBarLook) {
            const int corner = LineWidth();
            FillSolid(
                dc,
                CRect(horizontalBar ? CPoint(rect.left, rect.bottom - corner) : CPoint(rect.right - corner, rect.top),
                      CSize(corner, corner)),
                colors.light);
        }
        rect.OffsetRect(horizontalBar ? pitch : 0, horizontalBar ? 0 : pitch);
    }
}

void CZavuVisualManager::OnDrawSeparator(CDC* dc, CZavuBaseControlBar* bar, CRect rect, BOOL horizontalBar) {
    const int line = LineWidth();
    if (horizontalBar) {
        rect.left += rect.Width() / 2 - line;
        rect.right = rect.left + 2 * line;
    } else {
        rect.top += rect.Height() / 2 - line;
        rect.bottom = rect.top + 2 * line;
    }
    const BarColors colors = ColorsOf(bar);
    DrawScaledFrame(dc, rect, colors.dark, colors.light);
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

void CZavuVisualManager::OnDrawCaptionButton(CDC* dc, CZavuCaptionButton* button, BOOL active, BOOL horizontal,
                                             BOOL maximized, BOOL disabled, int image) {
    const CZavuGlobalData& data = GlobalData();
    CRect rect = button->GetRect();
    const bool isDown = button->m_bPressed && (button->m_bHasFocus || button->m_bMenuDropped);
    int colorSet = active ? CZavuMenuImages::kWhite : CZavuMenuImages::kBlack;
    if (button->m_clrGlyph != CLR_NONE) {
        colorSet = CZavuMenuImages::GetSetForBackground(button->m_clrGlyph, FALSE);
    }
    CZavuMenuImages::DrawCentered(dc, image != -1 ? image : button->GetIconID(horizontal, maximized),
                                  rect + CSize(isDown, isDown), disabled ? CZavuMenuImages::kGray : colorSet);
    if (disabled) {
        return;
    }
    if (isDown) {
        DrawFrame(dc, rect, data.clrBarDkShadow, data.clrBarLight);
        DrawFrame(dc, rect, data.clrBarDkShadow, data.clrBarHilite);
    } else if (!m_bBarLook) {
        DrawFrame(dc, rect, data.clrBarLight, data.clrBarDkShadow);
        DrawRaised(dc, rect);
    } else if (button->m_bHasFocus || button->m_bPressed || button->m_bMenuDropped) {
        DrawRaised(dc, rect);
    }
}

void CZavuVisualManager::OnDrawDockingBarScrollButton(CDC* dc, CZavuDockingBarScrollButton* button) {
    OnDrawCaptionButton(dc, button, FALSE, FALSE, FALSE, FALSE, -1);
}

void CZavuVisualManager::OnDrawSlider(CDC* dc, CZavuSlider* slider, CRect rect, BOOL autoHide) {
    CRect fill = rect;
    fill.left = std::min(rect.left, docking::ToClient(slider, GlobalData().rectVirtualScreen).left);
    OnFillBarBackground(dc, slider, fill, rect, FALSE);
    if (const DWORD side = docking::ClientSide(slider->GetCurrentAlignment(), docking::IsMirrored(slider));
        autoHide && side) {
        FillSolid(
            dc, docking::StripAt(rect, docking::OppositeSide(side), 1),
            (side & (CBRS_ALIGN_LEFT | CBRS_ALIGN_TOP)) ? GlobalData().clrBarDkShadow : GlobalData().clrBarHilite);
    }
}

void CZavuVisualManager::OnDrawAppBarBorder(CDC* dc, CZavuAppBarWnd*, CRect border, CRect borderSizes) {
    FillSides(dc, border, borderSizes, &GlobalData().brBtnFace);
    // The light band is what the face leaves of each side.
    const int face = GlobalData().Scale(2);
    border.DeflateRect(face, face);
    borderSizes.OffsetRect(-face, -face);
    FillSides(dc, border, borderSizes, &GlobalData().brLight, 1);
}

void CZavuVisualManager::OnDrawAppBarCaption(CDC* dc, CZavuAppBarWnd*, CRect caption, const CString& text) {
    dc->FillRect(&caption, &GlobalData().brBarFace);
    const int state = dc->SaveDC();
    dc->SetBkMode(TRANSPARENT);
    dc->SelectObject(&GlobalData().fontBold);
    caption.DeflateRect(GlobalData().Scale(2), 0);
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

COLORREF CZavuVisualManager::OnFillMiniFrameCaption(CDC* dc, CRect rect, CZavuMiniFrameWnd* frame, BOOL active) {
    return FillCaption(dc, rect, active || (frame && frame->HoldsToolBar()));
}

void CZavuVisualManager::OnDrawMiniFrameBorder(CDC* dc, CZavuMiniFrameWnd* frame, CRect border, CRect borderSizes) {
    const CZavuGlobalData& data = GlobalData();
    const int drop = frame ? frame->GetDropIndication() : CZavuMiniFrameWnd::kDropNowhere;
    const bool isPlain = drop == CZavuMiniFrameWnd::kDropNowhere;
    const COLORREF mark = drop == CZavuMiniFrameWnd::kDropBeside ? RGB(127, 0, 0) : RGB(0, 0, 127);
    DrawFrame(dc, border, isPlain ? data.clrBarFace : mark, data.clrBarDkShadow);
    DrawFrame(dc, border, data.clrBarHilite, isPlain ? data.clrBarShadow : mark);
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
