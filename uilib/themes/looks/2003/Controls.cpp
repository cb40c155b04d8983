// Buttons, fields, lists and popup windows.

#include "uilib/themes/looks/2003/ThemeParts.h"
#include "uilib/themes/looks/2003/VisualManager2003.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"

// The theme's answer goes straight back, so FALSE leaves the drawing to the caller.
BOOL CZavuVisualManager2003::OnDrawPushButtonThemed(CDC* dc, CRect rect, CZavuButtonState* button, UINT itemState) {
    return DrawPushButtonThemed(dc, rect, button, itemState);
}

// Answers TRUE even when nothing was filled: a button that is not lit keeps the ground it lies on.
// OnDrawPushButtonBorder makes the same test, so fill and outline appear together.
BOOL CZavuVisualManager2003::OnFillPushButtonInterior(CDC* dc, CRect rect, CZavuButtonState* button) {
    if (IsLit(button)) {
        OnFillHighlightedItem(dc, rect, button->IsPushed() ? &m_brHighlightChecked : &m_brHighlight, nullptr);
    }
    return TRUE;
}

BOOL CZavuVisualManager2003::OnDrawPushButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button, UINT) {
    if (IsLit(button)) {
        Outline(dc, rect, m_clrHighlightBorder);
    }
    // TRUE again for a button that is not lit, which therefore stays without a border.
    return TRUE;
}

void CZavuVisualManager2003::OnDrawCheckBoxEx(CDC* dc, CRect rect, int check, BOOL highlighted, BOOL pressed,
                                              BOOL enabled) {
    // The theme's method takes `highlighted` before `check` and `enabled` before `pressed`, unlike
    // this one. The compiler would accept the values in the wrong order, so keep an eye on it when
    // changing either call.
    if (!DrawCheckBoxThemed(dc, rect, highlighted, check, enabled, pressed)) {
        CZavuVisualManager::OnDrawCheckBoxEx(dc, rect, check, highlighted, pressed, enabled);
    }
}

void CZavuVisualManager2003::OnDrawRadioButton(CDC* dc, CRect rect, BOOL checked, BOOL highlighted, BOOL pressed,
                                               BOOL enabled) {
    // Here too the order differs: `highlighted` comes before `checked`, and `enabled` before
    // `pressed`. The fallback takes them in the order of this method.
    if (!DrawRadioButtonThemed(dc, rect, highlighted, checked, enabled, pressed)) {
        CZavuVisualManager::OnDrawRadioButton(dc, rect, checked, highlighted, pressed, enabled);
    }
}

void CZavuVisualManager2003::OnDrawControlBorder(CDC* dc, CRect rect, CWnd* window, BOOL onGlass) {
    // CLR_NONE is passed as the fallback so that a missing colour can be told from a real one.
    // Without the theme's border colour the general look draws the border.
    const COLORREF border = GetPartColor(m_hThemeComboBox, CP_BORDER, 0, TMT_BORDERCOLOR, CLR_NONE);
    if (border == CLR_NONE) {
        return CZavuVisualManager::OnDrawControlBorder(dc, rect, window, onGlass);
    }
    DrawScaledFrame(dc, rect, border, border);
    DrawScaledFrame(dc, rect, GlobalData().clrWindow, GlobalData().clrWindow);
}

// ---- edits and their buttons ----

BOOL CZavuVisualManager2003::OnDrawBrowseButton(CDC* dc, CRect rect, CZavuControlState* edit, int state,
                                                COLORREF& textColor) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawBrowseButton(dc, rect, edit, state, textColor);
    }
    // The system's button is used only for an edit that does not draw itself in this look, and
    // only while the button theme is open. In the other cases the colours of the look apply, and
    // `state` alone decides between them.
    if (edit && !edit->IsDrawnByLook() && m_hThemeButton) {
        // Disabled is tested first, so a disabled edit shows no hot or pressed button whatever
        // `state` says.
        const int themeState = IsDisabledWindow(edit->GetControlWnd()) ? PBS_DISABLED
                               : state == kStateHighlighted            ? PBS_HOT
                               : state == kStatePressed                ? PBS_PRESSED
                                                                       : PBS_NORMAL;
        // The theme's button can leave its corners transparent, so the window's colour has to be
        // laid under it first.
        dc->FillRect(&rect, &GlobalData().brWindow);
        DrawPart(m_hThemeButton, dc, BP_PUSHBUTTON, themeState, rect);
    } else if (state == kStateNormal) {
        FillLikeToolBar(dc, rect);
    } else {
        DrawHighlight(dc, rect, HighlightBrush(state == kStatePressed));
    }
    return TRUE;
}

BOOL CZavuVisualManager2003::OnDrawCalculatorButton(CDC* dc, CRect rect, CZavuToolbarButton* key, int state,
                                                    int command, CZavuCalculator* calculator) {
    const CZavuGlobalData& data = GlobalData();
    if (!data.HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawCalculatorButton(dc, rect, key, state, command, calculator);
    }
    // This border stays for highlighted, pressed and ordinary keys. Only a key at rest in dialog
    // colours changes it, together with its fill, so that both come from the system's colours.
    COLORREF border = m_clrToolBarGradientDark;
    if (state != kStateNormal) {
        OnFillHighlightedItem(dc, rect, HighlightBrush(state == kStatePressed), key);
    } else if (HasDialogColors(calculator)) {
        FillUpwards(dc, rect, data.clrBtnFace, data.clrBtnHilite);
        border = data.clrBtnShadow;
    } else {
        FillLikeToolBar(dc, rect);
    }
    Outline(dc, rect, border);
    return TRUE;
}

BOOL CZavuVisualManager2003::OnDrawCalculatorDisplay(CDC* dc, CRect rect, const CString& text, BOOL memory,
                                                     CZavuCalculator* calculator) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawCalculatorDisplay(dc, rect, text, memory, calculator);
    }
    // Paints the ground and its border but no text.
    CZavuDrawManager(*dc).DrawRect(rect, GlobalData().clrWindow, m_clrToolBarGradientDark);
    return TRUE;
}

// ---- combo boxes and dates ----

void CZavuVisualManager2003::OnDrawComboBorder(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                               CZavuToolbarComboBoxButton* comboButton) {
    // In full colours there are three outcomes. An enabled combo that is open or highlighted gets
    // the highlight border; otherwise one on a toolbar gets the shadow colour, also when it is
    // disabled; the rest get no border. Both outlines lie one pixel inside the rectangle.
    if (!GlobalData().HasFullColors()) {
        CZavuVisualManagerXP::OnDrawComboBorder(dc, rect, disabled, dropped, highlighted, comboButton);
    } else if (!disabled && (dropped || highlighted)) {
        Outline(dc, Deflated(rect, 1, 1), m_clrHighlightBorder);
    } else if (IsOnToolBar(comboButton)) {
        Outline(dc, Deflated(rect, 1, 1), GlobalData().clrBarShadow);
    }
}

void CZavuVisualManager2003::OnDrawComboDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                                   CZavuToolbarComboBoxButton* comboButton) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnDrawComboDropButton(dc, rect, disabled, dropped, highlighted, comboButton);
    }
    // A missing button counts as an ordinary combo with a frame. For the edit of a ribbon,
    // CLR_NONE takes the place of the frame's colour below.
    const bool hasFrame = !comboButton || !comboButton->m_bOfRibbonEdit;
    // Disabled goes first, so a disabled combo shows no highlight even if it is reported as
    // dropped or highlighted.
    if (disabled) {
        dc->FillRect(&rect, &GlobalData().brBtnFace);
    } else if (dropped || highlighted) {
        OnFillHighlightedItem(dc, rect, HighlightBrush(dropped), nullptr);
        // Only the left edge is drawn, to part the button from the field beside it.
        DrawLine(dc, rect.TopLeft(), {rect.left, rect.bottom}, hasFrame ? m_clrHighlightBorder : CLR_NONE);
    } else {
        FillLikeToolBar(dc, rect);
        Outline(dc, rect, hasFrame ? GlobalData().clrWindow : CLR_NONE);
    }
    // Comes last because each of the fills above would cover the arrow. Only its colour depends on
    // `disabled`.
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kArrowDown, rect, GlyphColor(disabled));
}

// Passes the theme's answer on unchanged, like OnDrawComboBorderThemed below; neither draws
// anything of its own after FALSE.
BOOL CZavuVisualManager2003::OnDrawComboDropButtonThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped,
                                                         BOOL highlighted) {
    return DrawComboDropButtonThemed(dc, rect, disabled, dropped, highlighted);
}

BOOL CZavuVisualManager2003::OnDrawComboBorderThemed(CDC* dc, CRect rect, BOOL disabled, BOOL dropped,
                                                     BOOL highlighted) {
    return DrawComboBorderThemed(dc, rect, disabled, dropped, highlighted);
}

// Works in layers: colours for all calendars first, then those for a window that follows the look,
// then those for a disabled one. In full colours the base class is not asked, so a field that no
// layer sets keeps the value the caller put in.
void CZavuVisualManager2003::GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) {
    const CZavuGlobalData& data = GlobalData();
    if (!data.HasFullColors()) {
        return CZavuVisualManagerXP::GetCalendarColors(window, colors);
    }
    colors.clrCaption = m_clrBarGradientDark;
    colors.clrCaptionText = colors.clrSelectedText = data.clrBarText;
    // One of the system's standard themes gets a fixed colour; under other themes the selection
    // follows the look's hot colour.
    colors.clrSelected = m_bIsStandardWinXPTheme ? RGB(251, 230, 148) : GetHotColor();
    colors.clrTodayFrame = RGB(187, 85, 3);
    if (FollowsLook(window)) {
        colors.clrBackground = data.clrBarFace;
        colors.clrText = data.clrBarText;
        colors.clrLine = m_clrSeparator;
    }
    // Must come last, because it replaces text and line colours set above. The grounds of caption
    // and selection stay as they are.
    if (IsDisabledWindow(window)) {
        colors.clrCaptionText = colors.clrSelectedText = colors.clrText = colors.clrTodayFrame = data.clrGrayedText;
        colors.clrLine = data.clrBtnLight;
    }
}

// ---- lists and headers ----

void CZavuVisualManager2003::OnDrawHeaderCtrlBorder(CZavuHeaderState* header, CDC* dc, CRect& rect, BOOL pressed,
                                                    BOOL highlighted) {
    // An open header theme wins even for a header that does not follow the look. Pressed goes
    // before highlighted here. Without the theme `pressed` counts only for a highlighted header,
    // so one that is pressed but not highlighted gets the plain rectangle.
    if (m_hThemeHeader) {
        DrawPart(m_hThemeHeader, dc, HP_HEADERITEM, pressed ? HIS_PRESSED : highlighted ? HIS_HOT : HIS_NORMAL, rect);
    } else if (!FollowsLook(header)) {
        CZavuVisualManager::OnDrawHeaderCtrlBorder(header, dc, rect, pressed, highlighted);
    } else if (highlighted) {
        DrawHighlight(dc, rect, HighlightBrush(pressed));
    } else {
        CZavuDrawManager(*dc).DrawRect(rect, m_clrBarBkgnd, GlobalData().clrBarShadow);
    }
}

COLORREF CZavuVisualManager2003::GetHeaderCtrlTextColor(CZavuHeaderState* header, BOOL pressed, BOOL highlighted) {
    // Repeats the conditions under which OnDrawHeaderCtrlBorder paints a highlight, and takes the
    // colour of the same state, so that the text suits the ground beneath it. Change both
    // together. CLR_NONE means that this look has no colour to offer.
    return highlighted && !m_hThemeHeader && FollowsLook(header) ? TextOnHighlight(HighlightColor(pressed)) : CLR_NONE;
}

void CZavuVisualManager2003::OnDrawHeaderCtrlSortArrow(CZavuHeaderState* header, CDC* dc, CRect rect, BOOL up) {
    // Relies on DrawPart's answer and does not test the handle first, so a theme that fails to
    // draw the arrow also leads to the general one.
    if (!DrawPart(m_hThemeHeader, dc, HP_HEADERSORTARROW, up ? HSAS_SORTEDUP : HSAS_SORTEDDOWN, rect)) {
        CZavuVisualManager::OnDrawHeaderCtrlSortArrow(header, dc, rect, up);
    }
}

void CZavuVisualManager2003::OnDrawGridExpandBox(CDC* dc, CRect rect, BOOL opened, COLORREF boxColor) {
    if (!m_hThemeTree) {
        return CZavuVisualManager::OnDrawGridExpandBox(dc, rect, opened, boxColor);
    }
    DrawPart(m_hThemeTree, dc, TVP_GLYPH, opened ? GLPS_OPENED : GLPS_CLOSED, rect);
}

COLORREF CZavuVisualManager2003::OnFillGridListSelection(CDC* dc, const CZavuListItemState* item,
                                                         CZavuListState* control, CRect rect, BOOL selected) {
    CZavuGlobalData& data = GlobalData();
    if (!HasBarColors(control) || !data.HasFullColors()) {
        return CZavuVisualManager::OnFillGridListSelection(dc, item, control, rect, selected);
    }
    // Fills the row and then returns the colour for its text. Unselected rows are filled too, in
    // the colour of bars.
    selected ? OnFillHighlightedItem(dc, rect, &m_brHighlight, nullptr) : dc->FillRect(&rect, &data.brBarFace);
    // A disabled item is grey even when selected. A null item counts as enabled.
    if (item && !item->IsItemEnabled()) {
        return data.clrGrayedText;
    }
    return selected ? GetHighlightedMenuItemTextColor(nullptr) : data.clrBarText;
}

COLORREF CZavuVisualManager2003::GetGridListFaceColor(CZavuListState* control) {
    // Names CZavuVisualManager outright, so no override in CZavuVisualManagerXP takes part.
    // GetGridListLineColor does the same, which keeps face and lines from one source.
    return CZavuVisualManager::GetGridListFaceColor(control);
}

COLORREF CZavuVisualManager2003::GetGridListLineColor(CZavuListState* control) {
    return CZavuVisualManager::GetGridListLineColor(control);
}

// ---- popup windows ----

void CZavuVisualManager2003::OnFillPopupAreaBackground(CDC* dc, CRect rect) {
    GlobalData().HasFullColors() ? FillUpwards(dc, rect, m_clrBarGradientDark, m_clrBarGradientLight)
                                 : CZavuVisualManagerXP::OnFillPopupAreaBackground(dc, rect);
}

void CZavuVisualManager2003::OnDrawPopupAreaBorder(CDC* dc, CRect rect) {
    // Unlike the ground, the border does not depend on full colours.
    Outline(dc, rect, m_clrHighlightBorder);
}

void CZavuVisualManager2003::OnDrawPopupAreaCaption(CDC* dc, CRect rect, CWnd*, int corner) {
    // The outline is rounded by one more than the corner it is given.
    OutlineRounded(dc, rect, m_clrHighlightBorder, corner + 1);
}

COLORREF CZavuVisualManager2003::GetPopupAreaCaptionTextColor(CWnd* window, BOOL active) {
    // In full colours an active and an inactive caption share one text colour; `active` reaches
    // only the general look.
    return GlobalData().HasFullColors() ? GlobalData().clrBarText
                                        : CZavuVisualManager::GetPopupAreaCaptionTextColor(window, active);
}

COLORREF CZavuVisualManager2003::OnErasePopupAreaButton(CDC* dc, CRect rect, CZavuButtonState* button) {
    if (!GlobalData().HasFullColors()) {
        return CZavuVisualManagerXP::OnErasePopupAreaButton(dc, rect, button);
    }
    // Three looks in turn: like a toolbar while not captured, one light colour while captured but
    // not highlighted, and the gradient with a gripper while both hold. Each returns the same text
    // colour.
    if (!button->IsCaptured()) {
        FillLikeToolBar(dc, rect);
    } else if (!button->IsHighlighted()) {
        FillSolid(dc, rect, m_clrBarGradientLight);
    } else {
        FillUpwards(dc, rect, m_clrCaptionBarGradientDark, m_clrCaptionBarGradientLight);
        const CPoint center = rect.CenterPoint();
        const auto scaled = [](int pixels) { return GlobalData().Scale(pixels); };
        // Without a bar the dots are not fitted to images and use the whole rectangle. Unscaled it
        // is 40 by 6, so with FALSE for the direction PlaceGripperDots gives 40/4 - 1 = 9 dots in
        // one row, the first 2 pixels from the left.
        OnDrawBarGripper(
            dc, CRect(center.x - scaled(20), center.y - scaled(4), center.x + scaled(20), center.y + scaled(2)), FALSE,
            nullptr);
    }
    return GlobalData().clrBarText;
}

void CZavuVisualManager2003::OnFillPopupAreaParentBackground(CDC* dc, CRect rect, CZavuButtonState* button) {
    if (!GlobalData().HasFullColors() || !IsLit(button)) {
        return CZavuVisualManagerXP::OnFillPopupAreaParentBackground(dc, rect, button);
    }
    // A pushed button counts as down only while it is also highlighted. If the highlight goes
    // while it is still pushed, the ground returns to the hot colour.
    const bool isDown = button->IsPushed() && button->IsHighlighted();
    FillSolid(dc, rect, isDown ? ColorOr(m_clrHighlightDnGradientLight, m_clrHighlightDn) : GetHotColor());
}

void CZavuVisualManager2003::OnDrawPopupAreaButtonBorder(CDC* dc, CRect rect, CZavuButtonState* button) {
    // The same test as for the ground in OnFillPopupAreaParentBackground, so a button that is not
    // lit gets neither hot ground nor outline from this look.
    if (IsLit(button)) {
        Outline(dc, rect, m_clrHighlightBorder);
    }
}
