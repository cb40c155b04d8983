/*
 * Paints a slider piece by piece, and the ground of a tooltip. The channel, the thumb and the
 * tooltip first try the matching part of the visual style and fall back to plain fills and lines
 * when DrawPart fails; the slider pieces also do so without full colours. The slider methods pass
 * nothing on to one another and share just the look's colours and theme handle. Theme functions
 * are reached through pointers in `functions`, which are tested before use. Scroll bars are
 * declared not owner-drawn, and the methods for them are empty.
 */
#include <algorithm>

#include "platform/app/controls/ToolTipCtrl.h"
#include "platform/controls/ranges/TrackBarMessages.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/ToolTipParams.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"

void CZavuVisualManager::OnDrawSliderCtrlChannel(CDC* dc, CZavuSliderState* slider, BOOL vertical, CRect rect, BOOL) {
    const int line = LineWidth();
    const int thinnest = 3 * line;
    // A frame needs a line on either side and one between them. With a line width of 1, a channel
    // 2 pixels across grows to 3; the growth is a single line, to the right or to the bottom.
    if (vertical && rect.Width() < thinnest) {
        rect.right += line;
    } else if (!vertical && rect.Height() < thinnest) {
        rect.bottom += line;
    }
    if (!GlobalData().HasFullColors() ||
        !DrawPart(m_hThemeTrack, dc, vertical ? TKP_TRACKVERT : TKP_TRACK, TRS_NORMAL, rect)) {
        // Works on a copy, because `rect` is still needed unchanged below as the limit for the
        // selection.
        CRect border = rect;
        DrawScaledFrame(dc, border, GlobalData().clrBarShadow, GlobalData().clrBarHilite);
    }

    // The selection is optional: it needs a control with a live window, since the style is read
    // from it, and that style must allow a range. A null slider gets the channel alone.
    const CWnd* window = slider ? slider->GetControlWnd() : nullptr;
    if (!window || !window->GetSafeHwnd() || (window->GetStyle() & TBS_ENABLESELRANGE) == 0) {
        return;
    }
    CRect selection = slider->GetSelectionRect();
    if (selection.IsRectEmpty()) {
        return;
    }
    // Takes a line off both long sides so that the channel's frame stays visible. The next two
    // lines hold the left and right ends inside the frame too.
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
        // The themed thumb points towards the ticks. Ticks on both sides give the plain shape
        // without a point, and ticks on neither side give the same part as ticks at the bottom or
        // right.
        const bool isBoth = ticksTopLeft && ticksBottomRight;
        const int part = vertical       ? isBoth         ? TKP_THUMBVERT
                                          : ticksTopLeft ? TKP_THUMBLEFT
                                                         : TKP_THUMBRIGHT
                         : isBoth       ? TKP_THUMB
                         : ticksTopLeft ? TKP_THUMBTOP
                                        : TKP_THUMBBOTTOM;
        // The order decides between states that hold together: disabled beats pressed, and pressed
        // beats hot.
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
        // Just the width and the centre count here, as top and bottom are replaced below. A thumb
        // 12 wide becomes 10 wide and reaches 10 above and 10 below its centre, so 20 high.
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
    // Without a window to ask, the ticks count as enabled.
    const bool isEnabled = !window || !window->GetSafeHwnd() || window->IsWindowEnabled();
    // The grey of texts may be darker than that of enabled ticks.
    const COLORREF pale = CZavuDrawManager::MixColors(m_clrBarShadow, GlobalData().clrBarFace, 50);
    CZavuDrawManager(*dc).DrawRect(rect, CLR_NONE, isEnabled ? m_clrBarShadow : pale);
}

void CZavuVisualManager::OnDrawSliderCtrlArrowThumb(CDC* dc, CZavuSliderState*, CRect rect, BOOL selectionStart,
                                                    BOOL vertical, BOOL topLeft, BOOL) {
    // Swaps x and y for a vertical slider, so that the loop below can be written for a lying one.
    // Applying it twice gives the first rectangle back, so it serves for both directions.
    const auto turned = [vertical](const CRect& lying) {
        return vertical ? CRect(lying.top, lying.left, lying.bottom, lying.right) : lying;
    };
    // A triangle that stands on the line of the end which the mark is for, and is widest at the outer edge. Made of
    // strips, since a polygon lacks other pixels on each side, and all four marks are to be alike.
    const CRect mark = turned(rect);
    for (int strip = 0; strip < mark.Height(); ++strip) {
        // Each strip is shorter than the one before. For a mark 4 by 4 the strips are 4, 3, 2 and
        // 1 pixels long. An empty mark never enters the loop, so the division by its height is not
        // reached.
        const int shorter = mark.Width() * strip / mark.Height();
        const int top = topLeft ? mark.top + strip : mark.bottom - 1 - strip;
        FillSolid(dc,
                  turned(CRect(selectionStart ? mark.left + shorter : mark.left, top,
                               selectionStart ? mark.right : mark.right - shorter, top + 1)),
                  m_clrBarText);
    }
}

BOOL CZavuVisualManager::GetToolTipParams(ToolTipParams& params, UINT) {
    params = ToolTipParams();
    return TRUE;
}

void CZavuVisualManager::OnFillToolTip(CDC* dc, CToolTipCtrl*, CRect rect, COLORREF& textColor, COLORREF& borderColor) {
    if (!DrawPart(m_hThemeToolTip, dc, TTP_STANDARD, 0, rect)) {
        // The system owns this brush, so it is borrowed through a temporary object and must not be
        // deleted. On this path both colours keep the values the caller passed in.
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
    // The border depends on the theme of this very tooltip window, not on m_hThemeToolTip, so a
    // tooltip without a theme gets no extra border.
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
