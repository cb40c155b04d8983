#include <algorithm>
#include <utility>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/controls/ranges/TrackBarMessages.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/ToolTipParams.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

void CZavuVisualManager::OnDrawSliderCtrlChannel(CDC* dc, CZavuSliderState* slider, BOOL vertical, CRect rect, BOOL) {
    const int line = LineWidth();
    const int thinnest = 3 * line;
    if (vertical && rect.Width() < thinnest) {
        rect.right += line;
    } else if (!vertical && rect.Height() < thinnest) {
        rect.bottom += line;
    }
    if (!GlobalData().HasFullColors() ||
        !DrawPart(m_hThemeTrack, dc, vertical ? TKP_TRACKVERT : TKP_TRACK, TRS_NORMAL, rect)) {
        CRect border = rect;
        DrawScaledFrame(dc, border, GlobalData().clrBarShadow, GlobalData().clrBarHilite);
    }

    const CWnd* window = slider ? slider->GetControlWnd() : nullptr;
    if (!window || !window->GetSafeHwnd() || (window->GetStyle() & TBS_ENABLESELRANGE) == 0) {
        return;
    }
    CRect selection = slider->GetSelectionRect();
    if (selection.IsRectEmpty()) {
        return;
    }
    selection.DeflateRect(vertical ? line : 0, vertical ? 0 : line);
    selection.left = std::max(selection.left, rect.left + line);
    selection.right = std::min(selection.right, rect.right - line);
    dc->FillRect(&selection, &GlobalData().brHilite);
}

void CZavuVisualManager::OnDrawSliderCtrlThumb(CDC* dc, CZavuSliderState*, CRect rect, BOOL highlighted, BOOL pressed,
                                               BOOL disabled, BOOL vertical, BOOL ticksTopLeft, BOOL ticksBottomRight,
                                               BOOL) {
    const CZavuGlobalData& data = GlobalData();
    if (data.HasFullColors()) {
        const bool isBoth = ticksTopLeft && ticksBottomRight;
        const int part = vertical       ? isBoth         ? TKP_THUMBVERT
                                          : ticksTopLeft ? TKP_THUMBLEFT
                                                         : TKP_THUMBRIGHT
                         : isBoth       ? TKP_THUMB
                         : ticksTopLeft ? TKP_THUMBTOP
                                        : TKP_THUMBBOTTOM;
        const int state = disabled ? TUS_DISABLED : pressed ? TUS_PRESSED : highlighted ? TUS_HOT : TUS_NORMAL;
        if (DrawPart(m_hThemeTrack, dc, part, state, rect)) {
            return;
        }
    }
    // Twice as long as wide, across the channel.
    const CPoint center = rect.CenterPoint();
    if (vertical) {
        rect.DeflateRect(2, 1);
        const int height = rect.Height();
        rect.left = center.x - height;
        rect.right = center.x + height;
    } else {
        rect.DeflateRect(1, 2);
        const int width = rect.Width();
        rect.top = center.y - width;
        rect.bottom = center.y + width;
    }
    const bool isLit = !disabled && (highlighted || pressed);
    FillSolid(dc, rect, isLit ? data.clrBarHilite : data.clrBarFace);
    DrawScaledFrame(dc, rect, disabled ? data.clrBarShadow : data.clrBarDkShadow);
}

void CZavuVisualManager::OnDrawSliderCtrlTicks(CDC* dc, CZavuSliderState* slider, CRect rect, BOOL, BOOL, BOOL) {
    const CWnd* window = slider ? slider->GetControlWnd() : nullptr;
    const bool isEnabled = !window || !window->GetSafeHwnd() || window->IsWindowEnabled();
    // The grey of texts may be darker than that of enabled ticks.
    const COLORREF pale = CZavuDrawManager::MixColors(m_clrBarShadow, GlobalData().clrBarFace, 50);
    CZavuDrawManager(*dc).DrawRect(rect, CLR_NONE, isEnabled ? m_clrBarShadow : pale);
}

void CZavuVisualManager::OnDrawSliderCtrlArrowThumb(CDC* dc, CZavuSliderState*, CRect rect, BOOL selectionStart,
                                                    BOOL vertical, BOOL topLeft, BOOL) {
    // As if the slider lay: one side stands on the line of the end that the mark is for.
    const LONG left = vertical ? rect.top : rect.left;
    const LONG top = vertical ? rect.left : rect.top;
    const LONG right = vertical ? rect.bottom : rect.right;
    const LONG bottom = vertical ? rect.right : rect.bottom;
    POINT marks[2][2][3] = {
        {{{left, top - 1}, {right + 1, bottom}, {left, bottom}},
         {{right, top - 1}, {right, bottom}, {left - 1, bottom}}},
        {{{left, top}, {left, bottom}, {right, top}}, {{left, top}, {right, bottom}, {right, top}}},
    };
    auto& mark = marks[topLeft ? 1 : 0][selectionStart ? 1 : 0];
    if (vertical) {
        for (POINT& corner : mark) {
            std::swap(corner.x, corner.y);
        }
    }
    CBrush brush(m_clrBarText);
    CBrush* formerBrush = dc->SelectObject(&brush);
    CGdiObject* formerPen = dc->SelectStockObject(NULL_PEN);
    dc->Polygon(mark, 3);
    dc->SelectObject(static_cast<CPen*>(formerPen));
    dc->SelectObject(formerBrush);
}

BOOL CZavuVisualManager::GetToolTipParams(ToolTipParams& params, UINT) {
    params = ToolTipParams();
    return TRUE;
}

void CZavuVisualManager::OnFillToolTip(CDC* dc, CToolTipCtrl*, CRect rect, COLORREF& textColor, COLORREF& borderColor) {
    if (!DrawPart(m_hThemeToolTip, dc, TTP_STANDARD, 0, rect)) {
        dc->FillRect(&rect, CBrush::FromHandle(::GetSysColorBrush(COLOR_INFOBK)));
        return;
    }
    // A theme that has no colour of its own leaves the caller's.
    if (functions.GetThemeColor) {
        functions.GetThemeColor(m_hThemeToolTip, TTP_STANDARD, 0, TMT_TEXTCOLOR, &textColor);
        functions.GetThemeColor(m_hThemeToolTip, TTP_STANDARD, 0, TMT_EDGEDKSHADOWCOLOR, &borderColor);
    }
}

CSize CZavuVisualManager::GetToolTipBorderSize(CToolTipCtrl* toolTip) {
    const HWND window = toolTip ? toolTip->GetSafeHwnd() : nullptr;
    constexpr int kThemedBorder = 3;
    return functions.GetWindowTheme && functions.GetWindowTheme(window) ? CSize(kThemedBorder, kThemedBorder)
                                                                        : CSize(0, 0);
}

COLORREF CZavuVisualManager::GetToolTipFrameColor() {
    return GlobalData().clrBarShadow;
}

BOOL CZavuVisualManager::IsOwnerDrawScrollBar() {
    return FALSE;
}

void CZavuVisualManager::OnScrollBarFillBackground(CDC*, CZavuScrollBar*, CRect, BOOL, BOOL, BOOL, BOOL, BOOL) {}

void CZavuVisualManager::OnScrollBarDrawThumb(CDC*, CZavuScrollBar*, CRect, BOOL, BOOL, BOOL, BOOL) {}

void CZavuVisualManager::OnScrollBarDrawButton(CDC*, CZavuScrollBar*, CRect, BOOL, BOOL, BOOL, BOOL, BOOL) {}
