// Buttons, fields and lists.

#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/themes/looks/xp/VisualManagerXP.h"

namespace {

/// The face of a small button at rest.
void DrawResting(CDC* dc, const CRect& rect, COLORREF face, COLORREF border) {
    CZavuDrawManager(*dc).DrawRect(rect, face, border);
}

}  // namespace

// Paints the face of a push button and changes textColor just where the fill is dark; on lighter
// fills the caller's colour is kept.
BOOL CZavuVisualManagerXP::OnDrawPushButtonFrame(CDC* dc, CRect rect, CZavuButtonState* button, COLORREF& textColor) {
    const CZavuGlobalData& data = GlobalData();
    const PushButtonFacts is = FactsOf(button);
    const bool isDown = is.pressed || is.checked;
    COLORREF fill = data.clrBarFace;
    // Keyboard focus lights a button up like the mouse does, and a checked button looks pressed. A
    // disabled button stays at rest whatever else is set.
    if (!is.disabled && (isDown || is.hot || is.focused)) {
        fill = HighlightColor(isDown);
        DrawHighlight(dc, rect, HighlightBrush(isDown));
    } else {
        DrawResting(dc, rect, fill, is.disabled ? data.clrBarShadow : data.clrBarDkShadow);
        // The default button shows a second outline one pixel inside the first. Once lit it has
        // the highlight instead.
        if (is.isDefault && !is.disabled) {
            Outline(dc, Deflated(rect, 1, 1), data.clrBarDkShadow);
        }
    }
    // The darkest channel decides: for a fill of RGB(200, 220, 240) it is 200, so the text stays;
    // for RGB(0, 80, 220) it is 0, and a colour readable on that fill is chosen.
    if (constexpr int kDark = 128; DarkestChannel(fill) <= kDark) {
        textColor = ReadableOn(fill, kWhiteColor);
    }
    return TRUE;
}

void CZavuVisualManagerXP::OnDrawControlBorderRaised(CDC* dc, CWnd*, CRect rect) {
    DrawFrame(dc, rect, GlobalData().clrBarShadow);
    DrawFrame(dc, rect, GlobalData().clrBarFace);
}

void CZavuVisualManagerXP::OnDrawControlBorderThin(CDC* dc, CWnd*, CRect rect) {
    Outline(dc, rect, GlobalData().clrBarFace);
}

// ---- edits and their buttons ----

void CZavuVisualManagerXP::OnDrawEditBorder(CDC* dc, CRect rect, BOOL, BOOL highlighted, CZavuToolbarEditBoxButton*) {
    // High contrast uses the strong border even for an edit that is not highlighted.
    const bool isStrong = highlighted || GlobalData().IsHighContrast();
    Outline(dc, rect, isStrong ? m_clrHighlightBorder : GlobalData().clrBarShadow);
}

BOOL CZavuVisualManagerXP::OnDrawBrowseButton(CDC* dc, CRect rect, CZavuControlState* edit, int state,
                                              COLORREF& textColor) {
    // Without an edit, or with one that this look does not draw, the base look takes over.
    if (!edit || !edit->IsDrawnByLook()) {
        return CZavuVisualManager::OnDrawBrowseButton(dc, rect, edit, state, textColor);
    }
    if (state == kStateNormal) {
        DrawResting(dc, rect, GlobalData().clrBarFace, GlobalData().clrBarHilite);
        return TRUE;
    }
    dc->FillRect(&rect, HighlightBrush(state == kStatePressed));
    // Grown after the fill by one pixel at the top, right and bottom, so the outline lies around
    // the fill on those sides; the left edge stays put.
    rect.InflateRect(0, 1, 1, 1);
    Outline(dc, rect, m_clrHighlightBorder);
    textColor = TextColorOnHighlight(state == kStatePressed, textColor);
    // The colour is both handed back and set on the DC, for callers that use either.
    dc->SetTextColor(textColor);
    return TRUE;
}

void CZavuVisualManagerXP::OnDrawClearButton(CDC* dc, CZavuButtonState* button, CRect rect) {
    // Being pushed matters just while the button is highlighted; otherwise it gets the resting
    // gradient.
    if (button->IsHighlighted()) {
        DrawHighlight(dc, rect, HighlightBrush(button->IsPushed()));
    } else {
        FillUpwards(dc, rect, GlobalData().clrBarFace, GlobalData().clrBarHilite);
    }
}

void CZavuVisualManagerXP::OnFillSpinButton(CDC* dc, CZavuSpinButtonCtrl*, CRect rect, BOOL disabled) {
    const CZavuGlobalData& data = GlobalData();
    DrawResting(dc, rect, disabled ? data.clrBtnFace : data.clrBarFace, data.clrBarHilite);
}

void CZavuVisualManagerXP::OnDrawSpinButtons(CDC* dc, CRect rect, int stateBits, BOOL horizontal,
                                             CZavuSpinButtonCtrl* spinCtrl) {
    // The two halves are painted independently, so one can be lit while the other is disabled or
    // at rest.
    for (const SpinHalf& half : SpinHalvesOf(*dc, rect, stateBits, horizontal)) {
        const bool isLit = half.isPressed || half.isHot;
        if (isLit) {
            OnFillHighlightedItem(dc, half.rect, HighlightBrush(half.isPressed), nullptr);
        } else {
            OnFillSpinButton(dc, spinCtrl, half.rect, half.isDisabled);
        }
        // The glyph is chosen for the colour painted just before, so this must follow the same
        // isLit choice as the fill.
        DrawGlyphOn(dc, half.glyph, half.rect, isLit ? HighlightColor(half.isPressed) : GlobalData().clrBarFace,
                    half.isDisabled);
        // A half that is pressed but not hot is filled without an outline.
        if (half.isHot) {
            Outline(dc, half.rect, m_clrHighlightBorder);
        }
    }
}

BOOL CZavuVisualManagerXP::OnDrawCalculatorButton(CDC* dc, CRect rect, CZavuToolbarButton*, int state, int,
                                                  CZavuCalculator*) {
    if (state != kStateNormal) {
        dc->FillRect(&rect, HighlightBrush(state == kStatePressed));
        // Set on the DC so that the label, if drawn with it afterwards, can be read on the
        // highlight. At rest the DC keeps its text colour.
        dc->SetTextColor(TextColorOnHighlight(state == kStatePressed, dc->GetTextColor()));
    }
    Outline(dc, rect, m_clrHighlightBorder);
    return TRUE;
}

BOOL CZavuVisualManagerXP::OnDrawCalculatorDisplay(CDC* dc, CRect rect, const CString&, BOOL, CZavuCalculator*) {
    DrawResting(dc, rect, GlobalData().clrWindow, m_clrHighlightBorder);
    return TRUE;
}

// ---- combo boxes and dates ----

void CZavuVisualManagerXP::OnDrawComboBorder(CDC* dc, CRect rect, BOOL, BOOL dropped, BOOL highlighted,
                                             CZavuToolbarComboBoxButton* comboButton) {
    // An idle combo box outside a tool bar gets no border here, unless high contrast is on.
    if (dropped || highlighted || GlobalData().IsHighContrast()) {
        Outline(dc, Deflated(rect, 1, 1), m_clrHighlightBorder);
    } else if (IsOnToolBar(comboButton)) {
        Outline(dc, Deflated(rect, 1, 1), GlobalData().clrBarShadow);
    }
}

void CZavuVisualManagerXP::OnDrawComboDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                                 CZavuToolbarComboBoxButton*) {
    // Follows whichever fill is painted below, because the arrow is chosen to stand out against
    // it.
    COLORREF ground = GlobalData().clrBarFace;
    if (dropped || highlighted) {
        ground = HighlightColor(dropped);
        OnFillHighlightedItem(dc, rect, HighlightBrush(dropped), nullptr);
        // Marks off the lit button from the field on its left.
        DrawLine(dc, rect.TopLeft(), {rect.left, rect.bottom}, m_clrHighlightBorder);
    } else {
        DrawResting(dc, rect, ground, GlobalData().clrBarWindow);
    }
    DrawGlyphOn(dc, CZavuMenuImages::kArrowDown, rect, ground, disabled);
}

void CZavuVisualManagerXP::OnDrawDateTimeDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL pressed, BOOL highlighted,
                                                    CZavuDateTimeCtrl*) {
    COLORREF ground = GlobalData().clrBarFace;
    if (pressed || highlighted) {
        ground = HighlightColor(pressed);
        OnFillHighlightedItem(dc, rect, HighlightBrush(pressed), nullptr);
    } else {
        DrawResting(dc, rect, ground, GlobalData().clrBarHilite);
    }
    DrawGlyphOn(dc, CZavuMenuImages::kArrowDown, rect, ground, disabled);
    // The outline comes last, over fill and glyph. A button pressed without being highlighted has
    // the fill but no outline.
    if (highlighted) {
        Outline(dc, rect, m_clrHighlightBorder);
    }
}

void CZavuVisualManagerXP::GetCalendarColors(CWnd* window, ZAVU_CALENDAR_COLORS& colors) {
    // The base look fills in the colours first; the selection is then replaced, which would be
    // lost in the opposite order.
    CZavuVisualManager::GetCalendarColors(window, colors);
    if (GlobalData().HasFullColors()) {
        colors.clrSelected = m_clrHighlight;
        // A disabled calendar keeps the text colour of the base look, although its selection
        // ground changes.
        if (!IsDisabledWindow(window)) {
            colors.clrSelectedText = ReadableOn(m_clrHighlight, GlobalData().clrBtnText);
        }
    }
}

// ---- lists ----

COLORREF CZavuVisualManagerXP::FillListItem(CDC* dc, const CRect& rect, BOOL highlighted, BOOL selected) {
    // Three cases: selected alone takes the checked brush, highlighted alone the plain highlight,
    // and both together the pressed highlight. The text colour returned is matched to that same
    // brush.
    CBrush* const brush = selected && !highlighted ? &m_brHighlightChecked : HighlightBrush(selected);
    DrawHighlight(dc, rect, brush);
    return ReadableOn(ColorOf(*brush), GlobalData().clrBtnText);
}

COLORREF CZavuVisualManagerXP::OnFillListBoxItem(CDC* dc, CZavuListBox*, int, CRect rect, BOOL highlighted,
                                                 BOOL selected) {
    // CLR_NONE tells the caller that nothing was filled and no text colour was chosen.
    return highlighted || selected ? FillListItem(dc, rect, highlighted, selected) : CLR_NONE;
}

COLORREF CZavuVisualManagerXP::OnFillComboBoxItem(CDC* dc, CZavuComboBox*, int, CRect rect, BOOL highlighted,
                                                  BOOL selected) {
    if (highlighted || selected) {
        return FillListItem(dc, rect, highlighted, selected);
    }
    // Unlike the list box, a combo box has its plain items filled here too, so a real text colour
    // is returned in every case.
    dc->FillRect(&rect, &GlobalData().brWindow);
    return GlobalData().clrWindowText;
}

COLORREF CZavuVisualManagerXP::GetGridListFaceColor(CZavuListState* control) {
    const CZavuGlobalData& data = GlobalData();
    // Lists with bar colours start from the bar face, others from the button face. Without high
    // colour the base look decides.
    return data.IsHighColor() ? Scaled(HasBarColors(control) ? data.clrBarFace : data.clrBtnFace, 94)
                              : CZavuVisualManager::GetGridListFaceColor(control);
}

COLORREF CZavuVisualManagerXP::GetGridListLineColor(CZavuListState* control) {
    // Uses the same test as the face colour, so lines and face come from one family of colours.
    return HasBarColors(control) ? GlobalData().clrBarShadow : GlobalData().clrBtnShadow;
}
