// How the library's scroll bars are drawn.

#include "uilib/controls/ranges/ScrollBar.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MenuImages.h"
#include "uilib/themes/VisualManager.h"

namespace {

/// Of bars whose owner has chosen no colours.
COLORREF UsualChannelColor() {
    return GlobalData().IsHighContrast() ? GlobalData().clrBarFace : GlobalData().clrBarLight;
}

COLORREF UsualBoxColor(BOOL highlighted, BOOL pressed) {
    if (GlobalData().IsHighContrast()) {
        // No mixture of its few colours could be told from the channel.
        return highlighted || pressed ? GlobalData().clrHilite : GlobalData().clrBarShadow;
    }
    const int faceShare = pressed ? 20 : highlighted ? 45 : 60;
    return CZavuDrawManager::MixColors(GlobalData().clrBarFace, GlobalData().clrBarShadow, faceShare);
}

COLORREF FirstSet(std::initializer_list<COLORREF> colors) {
    for (const COLORREF color : colors) {
        if (color != CLR_NONE) {
            return color;
        }
    }
    return CLR_NONE;
}

}  // namespace

void CZavuScrollBar::OnDraw(CDC* dc) {
    const bool isDisabled = IsDisabled();
    const bool isHorizontal = !IsVertical();
    const Layout layout = GetLayout();
    const auto isHot = [&](int part) { return !isDisabled && m_nHotPart == part; };
    const auto isPressed = [&](int part) { return !isDisabled && m_nPressedPart == part; };

    OnDrawButton(dc, layout.first, isHorizontal, isHot(PartFirstArrow), isPressed(PartFirstArrow), TRUE,
                 isDisabled || (m_nDisabledArrows & ESB_DISABLE_LTUP) != 0);
    OnDrawButton(dc, layout.second, isHorizontal, isHot(PartSecondArrow), isPressed(PartSecondArrow), FALSE,
                 isDisabled || (m_nDisabledArrows & ESB_DISABLE_RTDN) != 0);
    if (layout.thumb.IsRectEmpty()) {
        if (!layout.channel.IsRectEmpty()) {
            OnFillBackground(dc, layout.channel, isHorizontal, FALSE, FALSE, TRUE, isDisabled);
        }
        return;
    }
    // With the keyboard it looks as if it were under the mouse.
    const bool isLit = isHot(PartThumb) || isPressed(PartThumb) || ::GetFocus() == m_hWnd;
    OnDrawThumb(dc, layout.thumb, isHorizontal, isLit, isPressed(PartThumb), FALSE);
    const int thumb = StartOf(layout.thumb);
    const int start = StartOf(layout.channel);
    const CRect before = Piece(start, thumb);
    const CRect after = Piece(thumb + LengthOf(layout.thumb), start + LengthOf(layout.channel));
    if (!before.IsRectEmpty()) {
        OnFillBackground(dc, before, isHorizontal, isHot(PartPageBefore), isPressed(PartPageBefore), TRUE, FALSE);
    }
    if (!after.IsRectEmpty()) {
        OnFillBackground(dc, after, isHorizontal, isHot(PartPageAfter), isPressed(PartPageAfter), FALSE, FALSE);
    }
}

BOOL CZavuScrollBar::DrawByOwner(CDC* dc, int part, const CRect& rect, BOOL first, BOOL horizontal, BOOL highlighted,
                                 BOOL pressed, BOOL disabled) {
    if (m_nVisualStyle != StyleOwner) {
        return FALSE;
    }
    ZAVU_SCROLLBAR_DRAW_DATA data = {dc, this, part, rect, first, horizontal, highlighted, pressed, disabled};
    GetOwner()->SendMessage(ROVA_ON_DRAW_SCROLLBAR, static_cast<WPARAM>(GetDlgCtrlID()),
                            reinterpret_cast<LPARAM>(&data));
    return TRUE;
}

COLORREF CZavuScrollBar::DrawOwnBox(CDC* dc, CRect rect, BOOL horizontal, BOOL highlighted, BOOL pressed,
                                    BOOL disabled) {
    const COLORREF usual = FirstSet({m_Colors.clrBoxFill, UsualBoxColor(highlighted, pressed)});
    COLORREF fill = usual;
    COLORREF gradient = m_Colors.clrGradient;
    COLORREF border = m_Colors.clrBoxBorder;
    if (disabled) {
        fill = FirstSet({m_Colors.clrChannelFill, UsualChannelColor()});
        gradient = border = CLR_NONE;
    } else if (pressed) {
        fill = FirstSet({m_Colors.clrBoxFillPressed, usual});
        gradient = m_Colors.clrGradientPressed;
        border = FirstSet({m_Colors.clrBoxBorderPressed, border});
    } else if (highlighted) {
        fill = FirstSet({m_Colors.clrBoxFillHot, usual});
        gradient = FirstSet({m_Colors.clrGradientHot, gradient});
    }

    CZavuDrawManager draw(*dc);
    if (gradient == CLR_NONE) {
        draw.DrawRect(rect, fill, border);
        return fill;
    }
    // Across the bar, whichever way it lies.
    if (horizontal) {
        draw.FillGradient(rect, fill, gradient, TRUE);
    } else {
        draw.FillGradient(rect, gradient, fill, FALSE);
    }
    draw.DrawRect(rect, CLR_NONE, border);
    return fill;
}

void CZavuScrollBar::OnDrawThumb(CDC* dc, CRect rect, BOOL horizontal, BOOL highlighted, BOOL pressed, BOOL disabled) {
    if (DrawByOwner(dc, ZAVU_SCROLLBAR_DRAW_DATA::Thumb, rect, FALSE, horizontal, highlighted, pressed, disabled)) {
        return;
    }
    if (m_nVisualStyle == StyleColors) {
        DrawOwnBox(dc, rect, horizontal, highlighted, pressed, disabled);
    } else {
        CZavuVisualManager::GetInstance()->OnScrollBarDrawThumb(dc, this, rect, horizontal, highlighted, pressed,
                                                                disabled);
    }
}

void CZavuScrollBar::OnDrawButton(CDC* dc, CRect rect, BOOL horizontal, BOOL highlighted, BOOL pressed, BOOL first,
                                  BOOL disabled) {
    if (DrawByOwner(dc, ZAVU_SCROLLBAR_DRAW_DATA::Button, rect, first, horizontal, highlighted, pressed, disabled)) {
        return;
    }
    if (IsMirrored()) {
        // What is drawn is the arrow on the left or on the right.
        first = !first;
    }
    if (m_nVisualStyle != StyleColors) {
        CZavuVisualManager::GetInstance()->OnScrollBarDrawButton(dc, this, rect, horizontal, highlighted, pressed,
                                                                 first, disabled);
        return;
    }
    const COLORREF fill = DrawOwnBox(dc, rect, horizontal, highlighted, pressed, disabled);
    const int glyph = horizontal ? first ? CZavuMenuImages::kMarkerLeft : CZavuMenuImages::kMarkerRight
                      : first    ? CZavuMenuImages::kLargeArrowUp
                                 : CZavuMenuImages::kLargeArrowDown;
    const int disabledSet =
        CZavuDrawManager::IsDarkColor(fill) ? CZavuMenuImages::kDarkGray : CZavuMenuImages::kLightGray;
    CZavuMenuImages::DrawCentered(dc, glyph, rect, disabled ? disabledSet : CZavuMenuImages::GetSetForBackground(fill));
}

void CZavuScrollBar::OnFillBackground(CDC* dc, CRect rect, BOOL horizontal, BOOL highlighted, BOOL pressed, BOOL first,
                                      BOOL disabled) {
    if (DrawByOwner(dc, ZAVU_SCROLLBAR_DRAW_DATA::Channel, rect, first, horizontal, highlighted, pressed, disabled)) {
        return;
    }
    if (m_nVisualStyle != StyleColors) {
        CZavuVisualManager::GetInstance()->OnScrollBarFillBackground(dc, this, rect, horizontal, highlighted, pressed,
                                                                     first, disabled);
        return;
    }
    const COLORREF fill =
        FirstSet({pressed ? m_Colors.clrChannelFillPressed : CLR_NONE, m_Colors.clrChannelFill, UsualChannelColor()});
    CZavuDrawManager(*dc).DrawRect(rect, fill, disabled ? CLR_NONE : m_Colors.clrChannelBorder);
}
