/*
 * Paints the classic look of dialog and toolbar controls: borders, check and radio marks, group
 * boxes, push buttons, edits, spin buttons, the calculator and combo boxes. The usual path is to
 * fill the ground, draw the edge, then put a glyph on top, with colours and brushes from the
 * shared GlobalData(). The functions for window borders make a window DC and hand it to the
 * variants that take a DC. Brushes that are returned stay with their owner. Several hooks at the
 * end draw nothing and return FALSE.
 */
#include "platform/controls/edit/EditMessages.h"
#include "platform/windows/display/Metrics.h"
#include "uilib/docking/Places.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/images/Pixels.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"

namespace {

/// The whole window, from its own corner on.
CRect FrameOf(CWnd* window) {
    CRect rect;
    window->GetWindowRect(&rect);
    // GetWindowRect answers in screen coordinates, but a window DC starts at the window's own
    // corner. A window at (200, 100)-(300, 140) becomes (0, 0)-(100, 40).
    rect.OffsetRect(-rect.left, -rect.top);
    return rect;
}

// Nests one-pixel edges, moving inwards by one each time, so the edge grows with LineWidth(): a
// width of 2 gives two rings. The rectangle is a copy, and the caller's stays as it was.
void DrawEdgeOfButton(CDC* dc, CRect rect, bool isPressed) {
    for (int line = LineWidth(); line > 0; --line) {
        dc->DrawEdge(&rect, isPressed ? BDR_SUNKENINNER : BDR_RAISEDINNER, BF_RECT);
        rect.DeflateRect(1, 1);
    }
}

}  // namespace

void CZavuVisualManager::OnDrawControlBorder(CDC* dc, CRect rect, CWnd* window, BOOL) {
    // A null window counts as no popup. Popups get one shade all round, other windows a dark and a
    // light side, and the second frame has the window colour for both.
    const bool isPopup = window && (window->GetStyle() & WS_POPUP) != 0;
    DrawScaledFrame(dc, rect, isPopup ? GlobalData().clrBarShadow : GlobalData().clrBarDkShadow,
                    isPopup ? GlobalData().clrBarShadow : GlobalData().clrBarLight);
    DrawScaledFrame(dc, rect, GlobalData().clrWindow, GlobalData().clrWindow);
}

// The client area is taken out of the clip before the border is painted. In the other order the
// frame could cover what the control has already drawn inside.
void CZavuVisualManager::OnDrawControlBorderNC(CWnd* window) {
    CWindowDC dc(window);
    // Some borders are narrower than the frame, and what has the focus is framed anew without its inside.
    dc.ExcludeClipRect(docking::ClientRectInWindow(window));
    OnDrawControlBorder(&dc, FrameOf(window), window, FALSE);
}

void CZavuVisualManager::OnDrawControlBorderSys(CDC* dc, CRect rect, CWnd* window, BOOL) {
    // The same choice as in OnDrawControlBorder, but made with the button colours instead of the
    // bar colours.
    const bool isPopup = window && (window->GetStyle() & WS_POPUP) != 0;
    DrawScaledFrame(dc, rect, GlobalData().clrBtnShadow,
                    isPopup ? GlobalData().clrBtnShadow : GlobalData().clrBtnLight);
    DrawScaledFrame(dc, rect, GlobalData().clrWindow, GlobalData().clrWindow);
}

void CZavuVisualManager::OnDrawControlBorderRaised(CDC* dc, CWnd*, CRect rect) {
    DrawSunken(dc, rect);
    DrawFrame(dc, rect, GlobalData().clrBarFace, GlobalData().clrBarFace);
}

void CZavuVisualManager::OnDrawControlBorderThin(CDC* dc, CWnd*, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBarFace, GlobalData().clrBarShadow);
}

// Returns the height that DrawText reports. The rectangle is a copy, so with DT_CALCRECT in the
// format the caller learns the height but not the measured width. CLR_NONE is drawn as black, and
// the DC gets its former text colour back.
int CZavuVisualManager::OnDrawControlText(CDC* dc, const CString& text, CRect rect, UINT format, int,
                                          COLORREF textColor) {
    const COLORREF former = dc->SetTextColor(textColor == CLR_NONE ? RGB(0, 0, 0) : textColor);
    const int height = dc->DrawText(text, &rect, format);
    dc->SetTextColor(former);
    return height;
}

CSize CZavuVisualManager::GetCheckRadioDefaultSize() {
    CSize size(0, 0);
    // The order of the tests matters: the theme handle and the function pointer have to be there
    // before the call, and the size counts only if the call succeeds and yields something other
    // than 0 by 0. One pixel is added each way, so a part of 13 by 13 gives 14 by 14. Otherwise
    // the system's menu check size is used, with the same extra pixel.
    if (m_hThemeButton && functions.GetThemePartSize &&
        functions.GetThemePartSize(m_hThemeButton, nullptr, BP_CHECKBOX, CBS_UNCHECKEDNORMAL, nullptr, TS_TRUE,
                                   &size) >= 0 &&
        size != CSize(0, 0)) {
        return size + CSize(1, 1);
    }
    return {::GetSystemMetrics(SM_CXMENUCHECK) + 1, ::GetSystemMetrics(SM_CYMENUCHECK) + 1};
}

void CZavuVisualManager::OnDrawCheckBox(CDC* dc, CRect rect, BOOL highlighted, BOOL checked, BOOL enabled) {
    // The flag is reduced to 0 or 1 because OnDrawCheckBoxEx reads 2 as a state of its own. A BOOL
    // passed on as it is could hold 2 and would come out checkered.
    OnDrawCheckBoxEx(dc, rect, checked ? 1 : 0, highlighted, FALSE, enabled);
}

// A check of 1 draws the tick and 2 the checkered fill; any other value leaves the box empty. The
// highlighted flag comes after the check here, and before it in OnDrawCheckBox.
void CZavuVisualManager::OnDrawCheckBoxEx(CDC* dc, CRect rect, int check, BOOL highlighted, BOOL, BOOL enabled) {
    const CZavuGlobalData& data = GlobalData();
    // Drawn before the rectangle shrinks, so the focus line lies on the outermost pixels and the
    // box starts inside it. DrawFocusRect works by XOR, and a second call on the same place would
    // wipe the line out.
    if (highlighted) {
        dc->DrawFocusRect(&rect);
    }
    rect.DeflateRect(1, 1);
    CZavuDrawManager(*dc).DrawRect(rect, enabled ? data.clrWindow : data.clrBarFace, CLR_NONE);
    DrawFrame(dc, rect, data.clrBarDkShadow, data.clrBarHilite);
    DrawFrame(dc, rect, data.clrBarShadow, data.clrBarLight);
    if (check == 1) {
        CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kCheck, rect, GlyphColor(!enabled));
    } else if (check == 2) {
        // A monochrome pattern brush takes its two colours from the text and background colours of
        // the DC, so both are set before the fill and put back after it.
        const COLORREF formerText = dc->SetTextColor(enabled ? data.clrWindowText : data.clrGrayedText);
        const COLORREF formerGround = dc->SetBkColor(enabled ? data.clrWindow : data.clrBarFace);
        CBrush checkered;
        CreateCheckeredBrush(checkered);
        dc->FillRect(&rect, &checkered);
        dc->SetBkColor(formerGround);
        dc->SetTextColor(formerText);
    }
}

// Here checked comes before highlighted, the reverse of OnDrawCheckBox. Both are BOOL, so the
// compiler does not notice a swap.
void CZavuVisualManager::OnDrawRadioButton(CDC* dc, CRect rect, BOOL checked, BOOL highlighted, BOOL, BOOL enabled) {
    const CZavuGlobalData& data = GlobalData();
    const COLORREF lineColor = highlighted && enabled ? data.clrBarDkShadow : data.clrBarShadow;
    rect.DeflateRect(1, 1);
    CZavuDrawManager draw(*dc);
    draw.DrawEllipse(rect, enabled ? data.clrWindow : data.clrBarFace, lineColor);
    if (checked) {
        // The dot takes the middle third or so. A width of 13 is 11 after the deflation above, the
        // inset is 11 / 3 = 3, and a dot of 5 remains. The inset comes from the width alone and is
        // used for both directions.
        const int inset = rect.Width() / 3;
        rect.DeflateRect(inset, inset);
        draw.DrawEllipse(rect, enabled ? data.clrWindowText : data.clrGrayedText, CLR_NONE);
    }
}

void CZavuVisualManager::OnDrawGroupBox(CDC* dc, CZavuControlState* group, CRect rect, const CString& caption) {
    // An empty caption has no height to measure, so a letter stands in for it and the frame starts
    // equally far down with or without a caption.
    const CString sample = caption.IsEmpty() ? CString(u"A") : caption;
    const int height = dc->GetTextExtent(sample).cy;
    CRect frame = rect;
    // Half the text height down, the top line runs through the middle of the caption. With a
    // height of 16 it lies 8 below the top.
    frame.top += height / 2;
    // Saved before the caption is cut out of the clip. RestoreDC at the end lifts that cut, which
    // would otherwise hold for whatever is painted next on this DC.
    const int state = dc->SaveDC();
    if (!caption.IsEmpty()) {
        const int left = rect.left + height / 2;
        CRect text;  // without the sign that marks the key
        dc->DrawText(caption, &text, DT_SINGLELINE | DT_CALCRECT);
        // The place is wider than the text by half the text height, and centring splits this into
        // two gaps. With a height of 16 and a text 40 wide, it runs from 8 to 56 and leaves 4 free
        // on either side of the caption.
        CRect place(left, rect.top, left + text.Width() + height / 2, rect.top + height);
        dc->DrawText(caption, &place, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOCLIP);
        // The line stops at the caption.
        dc->ExcludeClipRect(&place);
    }
    // A group without a control or without a live window is drawn as enabled.
    const CWnd* window = group ? group->GetControlWnd() : nullptr;
    const bool isEnabled = !window || !window->GetSafeHwnd() || window->IsWindowEnabled();
    // If the themed part is not drawn, a plain frame takes its place. Both are drawn under the
    // same clip, so the gap at the caption is there in either case.
    if (!DrawPart(m_hThemeButton, dc, BP_GROUPBOX, isEnabled ? GBS_NORMAL : GBS_DISABLED, frame)) {
        DrawScaledFrame(dc, frame, GlobalData().clrBarDkShadow);
    }
    dc->RestoreDC(state);
}

COLORREF CZavuVisualManager::GetStaticTextColor() {
    return GlobalData().IsHighContrast() ? GlobalData().clrBarText : RGB(0, 0, 0);
}

// The button is used without a test, so it must not be null. At rest nothing is painted here;
// pushed, a dithered fill leaves a margin of one pixel.
BOOL CZavuVisualManager::OnFillPushButtonInterior(CDC* dc, CRect rect, CZavuButtonState* button) {
    if (button->IsPushed()) {
        rect.DeflateRect(1, 1);
        CZavuToolBarImages::FillDitheredRect(dc, rect);
    }
    return TRUE;
}

BOOL CZavuVisualManager::OnDrawPushButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button, UINT) {
    if (button->IsPushed()) {
        DrawSunken(dc, rect);
    } else if (button->IsHighlighted()) {
        DrawRaised(dc, rect);
    }
    return TRUE;
}

// Disabled edits are treated like those with ES_READONLY: they take the ground of the dialog
// around them, or the button face if there is no such brush. A missing control or a dead window
// gets the window brush. The handle stays with its owner and must not be deleted.
HBRUSH CZavuVisualManager::GetEditCtrlBackgroundBrush(CZavuControlState* edit) {
    CWnd* window = edit ? edit->GetControlWnd() : nullptr;
    const bool isReadOnly =
        window && window->GetSafeHwnd() && ((window->GetStyle() & ES_READONLY) != 0 || !window->IsWindowEnabled());
    if (!isReadOnly) {
        return GlobalData().brWindow;
    }
    // Reached only with a live window, since isReadOnly cannot be true without one, so asking for
    // the parent needs no test of its own.
    const CBrush* const ofDialog = GetDialogBackgroundBrush(window->GetParent());
    return ofDialog ? *ofDialog : GlobalData().brBtnFace;
}

COLORREF CZavuVisualManager::GetEditCtrlTextColor(CZavuControlState*) {
    return GlobalData().clrWindowText;
}

BOOL CZavuVisualManager::OnDrawBrowseButton(CDC* dc, CRect rect, CZavuControlState*, int state, COLORREF&) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    // Grows upwards, to the right and downwards but not to the left. With a line width of 1, (80,
    // 0)-(100, 20) becomes (80, -1)-(101, 21).
    rect.InflateRect(0, LineWidth(), LineWidth(), LineWidth());
    DrawScaledFrame(dc, rect, GlobalData().clrBtnDkShadow);
    DrawEdgeOfButton(dc, rect, state == kStatePressed);
    return TRUE;
}

void CZavuVisualManager::OnDrawClearButton(CDC* dc, CZavuButtonState* button, CRect rect) {
    dc->FillRect(&rect, &GlobalData().brBtnFace);
    rect.DeflateRect(LineWidth(), LineWidth());
    // Pushed alone is not enough: the edge is sunken only while the button is highlighted as well,
    // and raised otherwise.
    DrawEdgeOfButton(dc, rect, button->IsPushed() && button->IsHighlighted());
}

// The state arrives as bits, 1 for the first button, 2 for the second and 16 for disabled.
// Disabled changes the colour of the glyphs but not the frames.
void CZavuVisualManager::OnDrawSpinButtons(CDC* dc, CRect rect, int stateBits, BOOL horizontal, CZavuSpinButtonCtrl*) {
    enum { kFirstPressed = 1, kSecondPressed = 2, kDisabled = 16 };
    const CZavuGlobalData& data = GlobalData();
    rect.DeflateRect(LineWidth(), LineWidth());
    FillSolid(dc, rect, data.clrBarFace);
    // The outer frame is drawn on a copy, because rect is still needed to divide the area between
    // the two buttons.
    CRect frame = rect;
    DrawScaledFrame(dc, frame, data.clrBarHilite);

    CRect first = rect;
    CRect second = rect;
    if (horizontal) {
        // Lying side by side, the first button is the right half and the second the left. A width
        // of 21 gives the right one 21 / 2 = 10 and the left one the remaining 11, with no gap
        // between them.
        first.left = second.right = rect.right - rect.Width() / 2;
    } else {
        first.bottom = rect.bottom - rect.Height() / 2;
        // Stacked, the second button starts a line width below the first. With a height of 21 and
        // a line width of 1, the upper one is 11 high and the lower one 9.
        second.top = rect.bottom - rect.Height() / 2 + LineWidth();
    }
    const auto drawButton = [&](CRect button, int pressedBit, int glyph) {
        // Both pressed at once means neither.
        const int pressed = stateBits & (kFirstPressed | kSecondPressed);
        // The frame has its own copy, so the glyph is centred in the whole button.
        CRect border = button;
        pressed == pressedBit ? DrawScaledFrame(dc, border, data.clrBarShadow, data.clrBarHilite)
                              : DrawScaledFrame(dc, border, data.clrBarHilite, data.clrBarShadow);
        CZavuMenuImages::DrawCentered(dc, glyph, button, GlyphColor((stateBits & kDisabled) != 0));
    };
    // Signs are not mirrored with the rest, and have to point outwards.
    const bool isMirrored = (dc->GetLayout() & LAYOUT_RTL) != 0;
    const int more = isMirrored ? CZavuMenuImages::kArrowLeft : CZavuMenuImages::kArrowRight;
    const int less = isMirrored ? CZavuMenuImages::kArrowRight : CZavuMenuImages::kArrowLeft;
    drawButton(first, kFirstPressed, horizontal ? more : CZavuMenuImages::kArrowUp);
    drawButton(second, kSecondPressed, horizontal ? less : CZavuMenuImages::kArrowDown);
}

BOOL CZavuVisualManager::OnDrawCalculatorButton(CDC* dc, CRect rect, CZavuToolbarButton*, int state, int,
                                                CZavuCalculator*) {
    if (state != 0) {
        // The text colour is set on the DC and not put back, so it still holds when the function
        // returns. State 0 leaves both the ground and the text colour alone.
        dc->SetTextColor(ColorOr(FillChecked(dc, rect), dc->GetTextColor()));
    }
    // Only state 1 looks pressed. Other states that are not 0 have the checked fill but a raised
    // edge.
    state == 1 ? DrawSunken(dc, rect) : DrawRaised(dc, rect);
    return TRUE;
}

COLORREF CZavuVisualManager::GetCalculatorButtonTextColor(BOOL userCommand, int command) {
    if (GlobalData().IsHighContrast()) {
        return GlobalData().clrBarText;
    }
    constexpr int kDigits = 0;
    constexpr int kDecimalPoint = 11;
    // The order decides: a user command is magenta even if its number is 0 or 11. Without that
    // flag, 0 and 11 are blue and all other commands red.
    return userCommand                                      ? RGB(255, 0, 255)
           : command == kDigits || command == kDecimalPoint ? RGB(0, 0, 255)
                                                            : RGB(255, 0, 0);
}

BOOL CZavuVisualManager::OnDrawCalculatorDisplay(CDC* dc, CRect rect, const CString&, BOOL, CZavuCalculator*) {
    dc->FillRect(&rect, &GlobalData().brWindow);
    DrawSunken(dc, rect);
    return TRUE;
}

void CZavuVisualManager::OnDrawComboBorder(CDC* dc, CRect rect, BOOL, BOOL dropped, BOOL highlighted,
                                           CZavuToolbarComboBoxButton* comboButton) {
    // At rest and outside high contrast, a combo gets a thin frame only on a toolbar, and none
    // elsewhere. High contrast skips this branch, so there the full border below is drawn at rest
    // too.
    if (!dropped && !highlighted && !GlobalData().IsHighContrast()) {
        if (IsOnToolBar(comboButton)) {
            rect.DeflateRect(1, 1);
            DrawFrame(dc, rect, GlobalData().clrBarShadow);
        }
        return;
    }
    if (m_bFlatMenuButtons) {
        rect.DeflateRect(1, 1);
        DrawFrame(dc, rect, GlobalData().clrBarDkShadow, GlobalData().clrBarDkShadow);
    } else {
        DrawSunken(dc, rect);
    }
}

void CZavuVisualManager::OnDrawComboDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                               CZavuToolbarComboBoxButton*) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
    CRect border = rect;
    DrawFrame(dc, border, GlobalData().clrBarHilite, GlobalData().clrBarHilite);
    if (dropped) {
        // The shift comes after the ground has been filled and framed, so edge and arrow move by
        // one pixel together while the ground stays in place.
        rect.OffsetRect(1, 1);
    }
    border = rect;
    if (dropped) {
        DrawSunken(dc, border);
    } else if (highlighted || GlobalData().IsHighContrast()) {
        DrawRaised(dc, border);
    }
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kArrowDown, rect, GlyphColor(disabled));
}

void CZavuVisualManager::OnFillComboBoxEdit(CDC* dc, CRect rect, BOOL disabled, BOOL, BOOL,
                                            CZavuToolbarComboBoxButton*) {
    // Disabled, it has the ground of the edits beside it.
    dc->FillRect(&rect, disabled ? GetDialogBackgroundBrush(nullptr) : &GlobalData().brWindow);
    // The extra frame belongs to the disabled field, whose ground is that of the dialog instead of
    // the window.
    if (disabled) {
        DrawFrame(dc, rect, GlobalData().clrBarHilite, GlobalData().clrBarHilite);
    }
}

COLORREF CZavuVisualManager::GetComboBoxTextColor(CZavuToolbarComboBoxButton*, BOOL disabled, BOOL, BOOL) {
    return disabled ? GlobalData().clrGrayedText : GlobalData().clrWindowText;
}

COLORREF CZavuVisualManager::OnFillComboBoxItem(CDC* dc, CZavuComboBox*, int, CRect rect, BOOL highlighted,
                                                BOOL selected) {
    dc->FillRect(&rect, selected ? &GlobalData().brHilite : &GlobalData().brWindow);
    // Drawn after the fill, which would cover it. Selection alone decides the colours, while
    // highlighting adds the focus line.
    if (highlighted) {
        dc->DrawFocusRect(&rect);
    }
    return selected ? GlobalData().clrTextHilite : GlobalData().clrWindowText;
}

void CZavuVisualManager::OnDrawEditBorder(CDC* dc, CRect rect, BOOL, BOOL highlighted, CZavuToolbarEditBoxButton*) {
    // In high contrast the field is no lighter than its bar.
    if (highlighted || GlobalData().IsHighContrast()) {
        dc->DrawEdge(&rect, EDGE_SUNKEN, BF_RECT);
    } else {
        DrawFrame(dc, rect, GlobalData().clrBarShadow, GlobalData().clrBarShadow);
    }
}

// Text colour, background colour and brush have to match: text is drawn on backColor and the rest
// of the field is filled with the brush. The brush belongs to the global data, so the caller must
// not delete it.
HBRUSH CZavuVisualManager::GetToolbarComboEditColors(CZavuToolbarComboBoxButton*, COLORREF& textColor,
                                                     COLORREF& backColor) {
    textColor = GlobalData().clrWindowText;
    backColor = GlobalData().clrWindow;
    return GlobalData().brWindow;
}

void CZavuVisualManager::OnDrawDateTimeDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL,
                                                  CZavuDateTimeCtrl*) {
    dc->FillRect(&rect, &GlobalData().brBarFace);
    CRect border = rect;
    pressed ? DrawSunken(dc, border) : DrawRaised(dc, border);
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kArrowDown, rect, GlyphColor(disabled));
}

void CZavuVisualManager::OnDrawControlBorderSysNC(CWnd* window) {
    CWindowDC dc(window);
    OnDrawControlBorderSys(&dc, FrameOf(window), window, FALSE);
}

void CZavuVisualManager::OnFillControlFace(CDC* dc, CWnd*, CRect rect) {
    FillSolid(dc, rect, GlobalData().clrBarFace);
}

COLORREF CZavuVisualManager::GetPushButtonTextColor(CZavuButtonState*) {
    return GlobalData().clrWindowText;
}

// Disabled comes first and ignores hot. For other buttons the link colour is darkened if the
// dialog's ground is clearly darker than the button face, except in high contrast, where the
// colours are left as they are.
COLORREF CZavuVisualManager::GetLinkButtonTextColor(CWnd* button, BOOL hot) {
    const CZavuGlobalData& data = GlobalData();
    if (IsDisabledWindow(button)) {
        return data.clrGrayedText;
    }
    const COLORREF color = hot ? data.clrHotLightAlt : data.clrHotLight;
    // The system's colour is made for the system's dialogs, and some looks have darker ones.
    constexpr int kDarker = 16;
    constexpr double kShare = 0.15;
    const CBrush* const ground = GetDialogBackgroundBrush(button ? button->GetParent() : nullptr);
    // The ground has to be more than 16 gray levels below the button face. With a face of 240, a
    // ground of 200 counts as darker because 216 < 240, but one of 230 does not because 246 is
    // above it. Without a brush the colour stays as it is.
    const bool isDarker =
        ground && CZavuPixels::GrayOf(ColorOf(*ground)) + kDarker < CZavuPixels::GrayOf(data.clrBtnFace);
    return isDarker && !data.IsHighContrast() ? CZavuDrawManager::MakeColorDarker(color, kShare) : color;
}

// Draws nothing and says so with FALSE, as do OnDrawPushButtonFrame and the themed combo hooks
// below. The colour reference of OnDrawPushButtonFrame is left unset, so it means nothing after
// the call.
BOOL CZavuVisualManager::OnDrawPushButtonThemed(CDC*, CRect, CZavuButtonState*, UINT) {
    return FALSE;
}

BOOL CZavuVisualManager::OnDrawPushButtonFrame(CDC*, CRect, CZavuButtonState*, COLORREF&) {
    return FALSE;
}

BOOL CZavuVisualManager::IsPushButtonFocusRectDrawn(CZavuButtonState*) {
    return TRUE;
}

BOOL CZavuVisualManager::IsEmbossDisabledButtonText() {
    return !GlobalData().IsHighContrast();
}

BOOL CZavuVisualManager::IsStaticControlThemed(CZavuStatic*) {
    return FALSE;
}

void CZavuVisualManager::OnDrawControlFrameExtra(CDC*, CZavuStatic*, CRect, BOOL) {}

COLORREF CZavuVisualManager::GetCalculatorDisplayTextColor() {
    return CLR_NONE;
}

BOOL CZavuVisualManager::OnDrawComboBoxText(CDC*, CZavuComboBox*) {
    return FALSE;
}

BOOL CZavuVisualManager::OnDrawComboDropButtonThemed(CDC*, CRect, BOOL, BOOL, BOOL) {
    return FALSE;
}

BOOL CZavuVisualManager::OnDrawComboBorderThemed(CDC*, CRect, BOOL, BOOL, BOOL) {
    return FALSE;
}
