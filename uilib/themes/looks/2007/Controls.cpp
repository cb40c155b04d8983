// Buttons, fields, lists and popup windows.

#include <algorithm>

#include "uilib/controls/pickers/dates/DateTimeCtrl.h"
#include "uilib/controls/ranges/SpinButtonCtrl.h"
#include "uilib/foundation/SavedDC.h"
#include "uilib/themes/looks/2007/VisualManager2007.h"
#include "uilib/themes/looks/BarKind.h"
#include "uilib/themes/looks/Facts.h"
#include "uilib/themes/looks/Fills.h"
#include "uilib/toolbars/controls/ToolbarComboBoxButton.h"

namespace {

using Align = CZavuToolBarImages::Align;

// These are the indexes of the pictures in m_ctrlRibbonBtnPush, so their order must stay that of
// the skin.
enum PushImage { kPushNormal, kPushHot, kPushPressed, kPushChecked, kPushCheckedHot, kPushDefault, kPushDisabled };

// Disabled goes before pressed, and pressed before hot: a button that is both disabled and pressed
// gets picture 6. The checked and default pictures are chosen in DrawPushButtonSkin alone.
int PushImageOf(bool disabled, bool pressed, bool hot) {
    return disabled ? kPushDisabled : pressed ? kPushPressed : hot ? kPushHot : kPushNormal;
}

void DrawMark(CDC* dc, const CZavuControlRenderer& skin, const CRect& rect, int mark, BOOL highlighted, BOOL pressed,
              BOOL enabled) {
    // The skin holds kSkinStates pictures for each mark, one mark after the other, so mark 1
    // starts at kSkinStates. Pressed counts only together with highlighted: a box that is held
    // while the mouse is elsewhere is not drawn as pressed.
    const int image = mark * kSkinStates + SkinStateOf(!enabled, highlighted && pressed, highlighted);
    skin.FillInteriorAligned(dc, rect, Align::Center, Align::Center, image);
}

// A border of CLR_NONE means that there is no frame; the shading is drawn in both cases.
void FillShaded(CDC* dc, CRect rect, const CZavuStyleItems2007::Shades& shades) {
    if (shades.border != CLR_NONE) {
        DrawFrame(dc, rect, shades.border);
    }
    FillUpwards(dc, rect, shades.start, shades.finish);
}

/// Disabled arrows have no ground of their own in live fields, nor in those that the look draws.
bool LiesOnGroundOfField(const CZavuSpinButtonCtrl* spinCtrl) {
    if (!spinCtrl) {
        return false;
    }
    const CWnd* const buddy = spinCtrl->GetBuddy();
    // The buddy goes first. Without one, the parent is the field if it is a date control; with
    // neither, the answer is false.
    const CWnd* const field = buddy ? buddy : dynamic_cast<const CZavuDateTimeCtrl*>(spinCtrl->GetParent());
    return field && (spinCtrl->IsVisualManagerStyle() || field->IsWindowEnabled());
}

// Both ends of the ranges belong to them: 16 and 50 are extended, 17 and 49 are not. The ground
// and the text colour of calculator keys both ask here, which keeps them in step.
bool IsExtendedKey(int command) {
    return (command >= 1 && command <= 16) || (command >= 50 && command <= 59);
}

}  // namespace

// ---- buttons ----

bool CZavuVisualManager2007::DrawPushButtonSkin(CDC* dc, const CRect& rect, CZavuButtonState* button,
                                                const CZavuControlRenderer& skin) {
    const PushButtonFacts is = FactsOf(button);
    // Focus counts as hot, both for the picture and for the text colour that the caller derives
    // from the result.
    const bool isLit = is.hot || is.focused;
    int image = PushImageOf(is.disabled, is.pressed, isLit);
    // Checked and default matter only to a button that is neither disabled nor pressed, and
    // checked goes before default. At rest a checked default button gets picture 3 and a plain
    // default one 5; lit, the first gets 4 and the second keeps the hot picture.
    if (!is.disabled && !is.pressed && (is.checked || (is.isDefault && !isLit))) {
        image = !is.checked ? kPushDefault : isLit ? kPushCheckedHot : kPushChecked;
    }
    // The parent's ground has to come before the skin, or it would cover it. A button without a
    // live window goes without.
    if (CWnd* const window = button ? button->GetControlWnd() : nullptr; window && window->m_hWnd) {
        GlobalData().DrawParentBackground(window, dc, nullptr);
    }
    skin.Draw(dc, rect, image);
    return isLit;
}

BOOL CZavuVisualManager2007::OnDrawPushButtonFrame(CDC* dc, CRect rect, CZavuButtonState* button, COLORREF& textColor) {
    if (!CanDraw(m_ctrlRibbonBtnPush)) {
        return CZavuVisualManagerXP::OnDrawPushButtonFrame(dc, rect, button, textColor);
    }
    const bool isLit = DrawPushButtonSkin(dc, rect, button, m_ctrlRibbonBtnPush);
    const bool isDisabled = FactsOf(button).disabled;
    // Pressed alone does not change the colour: without the mouse or the focus, the text keeps
    // that of the bar.
    textColor = isDisabled || isLit ? m_textRibbonBtn.Of(isDisabled, isLit) : GlobalData().clrBarText;
    return TRUE;
}

CSize CZavuVisualManager2007::GetCheckRadioDefaultSize() {
    // One pixel is left free on each side: a picture of 13 by 13 gives a size of 15 by 15.
    return CanDraw(m_ctrlRibbonBtnCheck) ? m_ctrlRibbonBtnCheck.GetParams().m_rectImage.Size() + CSize(2, 2)
                                         : CZavuVisualManager2003::GetCheckRadioDefaultSize();
}

BOOL CZavuVisualManager2007::DrawCheckBoxThemed(CDC* dc, CRect rect, BOOL highlighted, int check, BOOL enabled,
                                                BOOL pressed) {
    if (!CanDraw(m_ctrlRibbonBtnCheck)) {
        return CZavuVisualManager2003::DrawCheckBoxThemed(dc, rect, highlighted, check, enabled, pressed);
    }
    // The check value is used as the mark without a conversion, so 2 leads to the third group of
    // pictures in the skin.
    DrawMark(dc, m_ctrlRibbonBtnCheck, rect, check, highlighted, pressed, enabled);
    return TRUE;
}

BOOL CZavuVisualManager2007::DrawRadioButtonThemed(CDC* dc, CRect rect, BOOL highlighted, BOOL checked, BOOL enabled,
                                                   BOOL pressed) {
    if (!CanDraw(m_ctrlRibbonBtnRadio)) {
        return CZavuVisualManager2003::DrawRadioButtonThemed(dc, rect, highlighted, checked, enabled, pressed);
    }
    DrawMark(dc, m_ctrlRibbonBtnRadio, rect, checked ? 1 : 0, highlighted, pressed, enabled);
    return TRUE;
}

// The caption is drawn first and its place then cut out of the clipping region, so that the frame,
// whose top runs through the middle of the caption, leaves a gap there.
void CZavuVisualManager2007::OnDrawGroupBox(CDC* dc, CZavuControlState* group, CRect rect, const CString& caption) {
    if (!CanDraw(m_ctrlRibbonBtnGroup)) {
        return CZavuVisualManager2003::OnDrawGroupBox(dc, group, rect, caption);
    }
    // An empty caption is measured as one letter, which keeps the top of the frame where it would
    // be with a caption.
    const int height = dc->GetTextExtent(caption.IsEmpty() ? CString(u"A") : caption).cy;
    // Brings back the clipping region at the end of the method, so it has to live until the frame
    // is drawn.
    const CZavuSavedDC saved(dc);
    if (!caption.IsEmpty()) {
        CRect text;  // without the sign that marks the key
        dc->DrawText(caption, &text, DT_SINGLELINE | DT_CALCRECT);
        // With a text 50 wide and 16 high, the box runs from 8 to 66 behind the left edge. The
        // text is centred in these 58 pixels, which leaves 4 on either side between it and the
        // frame.
        text = CRect(rect.left + height / 2, rect.top, rect.left + text.Width() + height / 2 * 2, rect.top + height);
        dc->DrawText(caption, &text, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOCLIP);
        dc->ExcludeClipRect(&text);
    }
    rect.top += height / 2;
    m_ctrlRibbonBtnGroup.DrawFrame(dc, rect);
}

void CZavuVisualManager2007::OnDrawControlFrameExtra(CDC* dc, CZavuStatic*, CRect rect, BOOL horizontal) {
    if (CanDrawStyleImages()) {
        CPen dark(PS_SOLID, 0, GlobalData().clrBarShadow);
        CPen light(PS_SOLID, 0, GlobalData().clrBarLight);
        // Lists pass the place of a single line, above which their text ends.
        rect.right = std::max(rect.right, rect.left + 2);
        // The dark and the light line need two pixels together, so a rectangle whose bottom equals
        // its top is made 2 high.
        rect.bottom = std::max(rect.bottom, rect.top + 2);
        DrawSeparatorWithPens(dc, rect, dark, light, horizontal);
    }
}

// ---- edits and their buttons ----

void CZavuVisualManager2007::OnDrawControlBorder(CDC* dc, CRect rect, CWnd* window, BOOL onGlass) {
    // Fields in popup bars share the frame of group boxes. The other fields get frames in the bar
    // colours only while no combo box theme is open, and the 2003 look draws the rest.
    if (CanDraw(m_ctrlRibbonBtnGroup) && IsPopupBar(KindOfBar(window))) {
        m_ctrlRibbonBtnGroup.DrawFrame(dc, rect);
    } else if (CanDrawStyleImages() && !m_hThemeComboBox) {
        // With no theme of the system's to ask, the border would be the sunken one of the classic look.
        const CZavuGlobalData& data = GlobalData();
        const COLORREF border = IsDisabledWindow(window) ? data.clrBarShadow : data.clrBarDkShadow;
        DrawScaledFrame(dc, rect, border, border);
        DrawScaledFrame(dc, rect, data.clrWindow, data.clrWindow);
    } else {
        CZavuVisualManager2003::OnDrawControlBorder(dc, rect, window, onGlass);
    }
}

// An edit has nothing that drops down, so BorderOf gets false for that state.
void CZavuVisualManager2007::OnDrawEditBorder(CDC* dc, CRect rect, BOOL disabled, BOOL highlighted,
                                              CZavuToolbarEditBoxButton* editButton) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawEditBorder(dc, rect, disabled, highlighted, editButton);
    }
    // Unlike the frame of a combo box, it lies directly around the window.
    Outline(dc, rect, m_edit.BorderOf(disabled, false, highlighted));
}

BOOL CZavuVisualManager2007::OnDrawBrowseButton(CDC* dc, CRect rect, CZavuControlState* edit, int state,
                                                COLORREF& textColor) {
    // Fields that are not drawn by the look keep the 2003 button, as does a call without a field.
    if (!CanDraw(m_ctrlRibbonBtnPush) || !edit || !edit->IsDrawnByLook()) {
        return CZavuVisualManager2003::OnDrawBrowseButton(dc, rect, edit, state, textColor);
    }
    const bool isDisabled = IsDisabledWindow(edit->GetControlWnd());
    const bool isHot = state == kStateHighlighted;
    DrawFieldButton(dc, rect, PushImageOf(isDisabled, state == kStatePressed, isHot));
    // A pressed button is not hot here, so its text has the bar's colour although its picture is
    // the pressed one.
    textColor = isDisabled || isHot ? m_textRibbonBtn.Of(isDisabled, isHot) : GlobalData().clrBarText;
    return TRUE;
}

// Fills the ground before the skin, so that whatever the skin leaves uncovered has the colour of
// the field, or of a button face when disabled. The callers make sure that the skin is valid.
void CZavuVisualManager2007::DrawFieldButton(CDC* dc, const CRect& rect, int image) const {
    dc->FillRect(&rect, image == kPushDisabled ? &GlobalData().brBtnFace : &GlobalData().brWindow);
    m_ctrlRibbonBtnPush.Draw(dc, rect, image);
}

void CZavuVisualManager2007::OnDrawClearButton(CDC* dc, CZavuButtonState* button, CRect rect) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManagerXP::OnDrawClearButton(dc, button, rect);
    }
    FillSolid(dc, rect, m_clrRibbonEdit);
    // At rest there is the plain ground alone, and the pushed picture shows only while the button
    // is highlighted as well. The picture reaches one pixel beyond the rectangle above and below.
    if (button->IsHighlighted()) {
        m_ribbonComboBtn.skin.Draw(dc, Deflated(rect, 0, -1), SkinStateOf(false, button->IsPushed(), true));
    }
}

// Disabled arrows are made to merge with their surroundings: in the ribbon they take the flat
// colour of a disabled edit, on a field they take the brush of that field. The others are shaded
// like the button of a combo box. OnDrawSpinButtons calls this for the halves that are disabled or
// at rest.
void CZavuVisualManager2007::OnFillSpinButton(CDC* dc, CZavuSpinButtonCtrl* spinCtrl, CRect rect, BOOL disabled) {
    if (!CanDrawStyleImages()) {
        CZavuVisualManager2003::OnFillSpinButton(dc, spinCtrl, rect, disabled);
    } else if (disabled && spinCtrl && spinCtrl->IsRibbonControl()) {
        FillSolid(dc, rect, m_clrRibbonEditDisabled);
    } else if (disabled && LiesOnGroundOfField(spinCtrl)) {
        ::FillRect(*dc, &rect, GetEditCtrlBackgroundBrush(dynamic_cast<CZavuControlState*>(spinCtrl->GetBuddy())));
    } else {
        FillShaded(dc, rect, m_comboBtn.Of(disabled, false, false));
    }
}

void CZavuVisualManager2007::OnDrawSpinButtons(CDC* dc, CRect rect, int stateBits, BOOL horizontal,
                                               CZavuSpinButtonCtrl* spinCtrl) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManagerXP::OnDrawSpinButtons(dc, rect, stateBits, horizontal, spinCtrl);
    }
    // The two halves are judged apart from each other, so one can be pressed while the other is at
    // rest or disabled.
    for (const SpinHalf& half : SpinHalvesOf(*dc, rect, stateBits, horizontal)) {
        if (half.isDisabled || (!half.isPressed && !half.isHot)) {
            OnFillSpinButton(dc, spinCtrl, half.rect, half.isDisabled);
        } else {
            // Only enabled halves that are pressed or hot get here, hence the fixed values for
            // disabled and highlighted.
            FillShaded(dc, half.rect, m_comboBtn.Of(false, half.isPressed, true));
        }
        // The arrow comes last, since both ways of filling the ground would cover it.
        CZavuMenuImages::DrawCentered(dc, half.glyph, half.rect, GlyphColor(half.isDisabled));
    }
}

BOOL CZavuVisualManager2007::OnDrawCalculatorButton(CDC* dc, CRect rect, CZavuToolbarButton* key, int state,
                                                    int command, CZavuCalculator* calculator) {
    // One of the two skins is enough to stay out of the 2003 look.
    if (HasDialogColors(calculator) || (!CanDraw(m_ctrlCalculatorBtn) && !CanDraw(m_ctrlRibbonBtnPush))) {
        return CZavuVisualManager2003::OnDrawCalculatorButton(dc, rect, key, state, command, calculator);
    }
    // The push button skin knows no kinds of keys, so digits and commands look alike with it.
    if (!m_ctrlCalculatorBtn.IsValid()) {
        m_ctrlRibbonBtnPush.Draw(dc, rect, PushImageOf(false, state == kStatePressed, state == kStateHighlighted));
        return TRUE;
    }
    enum { kDigit, kExtended, kUser, kHot, kPressed };
    constexpr int kFirstUserCommand = 100;
    // Tells apart the keys at rest: 120 is a user command, 55 an extended key and 30 a digit. The
    // enum follows the order of the pictures in the skin, and pressed and hot replace the kind
    // below.
    const int atRest = command >= kFirstUserCommand ? kUser : IsExtendedKey(command) ? kExtended : kDigit;
    m_ctrlCalculatorBtn.Draw(dc, rect, state == kStatePressed ? kPressed : state == kStateHighlighted ? kHot : atRest);
    return TRUE;
}

COLORREF CZavuVisualManager2007::GetCalculatorButtonTextColor(BOOL userCommand, int command) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::GetCalculatorButtonTextColor(userCommand, command);
    }
    // The caller's flag decides about user commands here, not the number of the command, and it
    // goes before the extended ranges.
    return userCommand              ? m_clrCalculatorTextUser
           : IsExtendedKey(command) ? m_clrCalculatorTextExtended
                                    : m_clrCalculatorText;
}

BOOL CZavuVisualManager2007::OnDrawCalculatorDisplay(CDC* dc, CRect rect, const CString& text, BOOL memory,
                                                     CZavuCalculator* calculator) {
    if (!CanDrawStyleImages() || HasDialogColors(calculator)) {
        return CZavuVisualManager2003::OnDrawCalculatorDisplay(dc, rect, text, memory, calculator);
    }
    // The shades are given as start, finish and border. Only the ground is drawn here; the text
    // and the memory flag are not used.
    FillShaded(dc, rect, {m_clrRibbonEditHighlighted, m_clrRibbonEdit, m_ribbonEdit.border});
    return TRUE;
}

// ---- combo boxes and dates ----

void CZavuVisualManager2007::OnDrawComboBorder(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                               CZavuToolbarComboBoxButton* comboButton) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawComboBorder(dc, rect, disabled, dropped, highlighted, comboButton);
    }
    Outline(dc, Deflated(rect, 1, 1), m_combo.BorderOf(disabled, dropped, highlighted));
}

void CZavuVisualManager2007::OnDrawComboDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL dropped, BOOL highlighted,
                                                   CZavuToolbarComboBoxButton* comboButton) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::OnDrawComboDropButton(dc, rect, disabled, dropped, highlighted, comboButton);
    }
    // Without a combo button, the shades are those of an ordinary combo box.
    const DropButton& button = comboButton && comboButton->m_bOfRibbonEdit ? m_ribbonComboBtn : m_comboBtn;
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    // One pixel more at the top, right and bottom, to cover the border of the field around the
    // button: 100, 2, 112, 20 becomes 100, 1, 113, 21. The left side borders on the text and
    // stays.
    const CRect overBorder(left, top - 1, right + 1, bottom + 1);
    // A standalone combo box, or a call without a button, takes the push button skin. Next comes
    // the drop button's own skin, and shades are the last resort.
    if ((!comboButton || comboButton->m_bStandalone) && m_ctrlRibbonBtnPush.IsValid()) {
        DrawFieldButton(dc, rect, PushImageOf(disabled, dropped, highlighted));
    } else if (button.skin.IsValid()) {
        button.skin.Draw(dc, overBorder, SkinStateOf(disabled, dropped, highlighted));
    } else {
        const Shades& shades = button.Of(disabled, dropped, highlighted);
        Outline(dc, disabled ? rect : overBorder, shades.border);
        // When disabled, the outline lies on the rectangle itself, so the face shrinks by a pixel
        // at the top, right and bottom. Otherwise the outline lies outside on those sides, and the
        // left line is the one in question: dropped or highlighted, the face starts a pixel later
        // and leaves it visible, at rest the face covers it.
        const CRect face = disabled ? CRect(left, top + 1, right - 1, bottom - 1)
                                    : CRect(dropped || highlighted ? left + 1 : left, top, right, bottom);
        FillUpwards(dc, face, shades.start, shades.finish);
    }
    // Two pixels less at the bottom raise the centred arrow by one, in toolbars only.
    rect.bottom -= comboButton && !comboButton->m_bStandalone ? 2 : 0;
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kArrowDown, rect, GlyphColor(disabled));
}

void CZavuVisualManager2007::OnDrawDateTimeDropButton(CDC* dc, CRect rect, BOOL disabled, BOOL pressed,
                                                      BOOL highlighted, CZavuDateTimeCtrl* dateTimeCtrl) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManagerXP::OnDrawDateTimeDropButton(dc, rect, disabled, pressed, highlighted, dateTimeCtrl);
    }
    // A disabled arrow lies on the ground of its field, which is there already.
    if (!disabled || !dateTimeCtrl) {
        // Without a control there is no ground of a field to rely on, so a disabled arrow is
        // shaded then too.
        FillShaded(dc, rect, m_comboBtn.Of(disabled, pressed, highlighted));
    }
    CZavuMenuImages::DrawCentered(dc, CZavuMenuImages::kArrowDown, rect, GlyphColor(disabled));
}

// ---- lists, trees and headers ----

COLORREF CZavuVisualManager2007::FillSkinnedItem(CDC* dc, CRect rect, int leastHeight, BOOL highlighted,
                                                 BOOL selected) const {
    const Shades& hot = m_ribbonComboBtn.highlighted;
    // Leaves a pixel free above and below, so that neighbouring items do not touch.
    rect.DeflateRect(0, 1);
    // The height is compared after the pixels above were taken off: with a least height of 20, a
    // row of 21 has 19 left and gets the plain rectangle, and a row of 22 is the first to get the
    // skin.
    if (rect.Height() >= leastHeight) {
        // Picture 0 is for highlighted alone, 1 for highlighted and selected, 2 for selected
        // alone.
        m_ctrlRibbonBtnNormal[0].Draw(dc, rect, !selected ? 0 : highlighted ? 1 : 2);
    } else {
        CZavuDrawManager(*dc).DrawRect(rect, selected ? hot.start : hot.finish,
                                       selected ? m_comboBtn.pressed.border : hot.start);
    }
    return m_textToolBarBtn.highlighted;
}

COLORREF CZavuVisualManager2007::OnFillListBoxItem(CDC* dc, CZavuListBox* listBox, int item, CRect rect,
                                                   BOOL highlighted, BOOL selected) {
    if (!CanDraw(m_ctrlRibbonBtnNormal[0]) || (!highlighted && !selected)) {
        return CZavuVisualManagerXP::OnFillListBoxItem(dc, listBox, item, rect, highlighted, selected);
    }
    // A list box row needs room for the upper and lower corners of the skin, which would otherwise
    // overlap.
    const CRect corners = m_ctrlRibbonBtnNormal[0].GetParams().m_rectCorners;
    return FillSkinnedItem(dc, rect, corners.top + corners.bottom, highlighted, selected);
}

COLORREF CZavuVisualManager2007::OnFillComboBoxItem(CDC* dc, CZavuComboBox* comboBox, int item, CRect rect,
                                                    BOOL highlighted, BOOL selected) {
    if (!CanDraw(m_ctrlRibbonBtnNormal[0]) || (!highlighted && !selected)) {
        return CZavuVisualManagerXP::OnFillComboBoxItem(dc, comboBox, item, rect, highlighted, selected);
    }
    // The skinned item starts a pixel inside the row, so the row is cleared first or old pixels
    // would stay at its edges. Unlike in a list box, the skin is used only at the full height of
    // its picture.
    dc->FillRect(&rect, &GlobalData().brWindow);
    return FillSkinnedItem(dc, rect, m_ctrlRibbonBtnNormal[0].GetParams().m_rectImage.Height(), highlighted, selected);
}

HBRUSH CZavuVisualManager2007::GetListControlFillBrush(CZavuListCtrl* listCtrl) {
    // The brush may not have been created, and the 2003 look supplies one then. This one belongs
    // to the look, so the caller must not delete it.
    return CanDrawStyleImages() && m_brBarLight.GetSafeHandle()
               ? static_cast<HBRUSH>(m_brBarLight)
               : CZavuVisualManager2003::GetListControlFillBrush(listCtrl);
}

COLORREF CZavuVisualManager2007::GetListControlTextColor(CZavuListCtrl* listCtrl) {
    return CanDrawStyleImages() ? GlobalData().clrBarText : CZavuVisualManager2003::GetListControlTextColor(listCtrl);
}

COLORREF CZavuVisualManager2007::GetTreeControlFillColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused,
                                                         BOOL disabled) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::GetTreeControlFillColor(treeCtrl, selected, focused, disabled);
    }
    // Focus makes a difference only to selected items; without it, the selection is drawn in the
    // bar's shadow colour.
    return !selected ? GlobalData().clrBarLight
           : focused ? m_ribbonComboBtn.highlighted.start
                     : GlobalData().clrBarShadow;
}

COLORREF CZavuVisualManager2007::GetTreeControlTextColor(CZavuTreeCtrl* treeCtrl, BOOL selected, BOOL focused,
                                                         BOOL disabled) {
    if (!CanDrawStyleImages()) {
        return CZavuVisualManager2003::GetTreeControlTextColor(treeCtrl, selected, focused, disabled);
    }
    // The highlighted text colour goes with the one ground that is highlighted in
    // GetTreeControlFillColor, so the two conditions have to change together.
    return selected && focused ? m_textToolBarBtn.highlighted : GlobalData().clrBarText;
}

void CZavuVisualManager2007::OnDrawHeaderCtrlBorder(CZavuHeaderState* header, CDC* dc, CRect& rect, BOOL pressed,
                                                    BOOL highlighted) {
    if (!CanDrawStyleImages() || !FollowsLook(header)) {
        return CZavuVisualManager2003::OnDrawHeaderCtrlBorder(header, dc, rect, pressed, highlighted);
    }
    const Shades& shades = pressed ? m_headerPressed : highlighted ? m_headerHighlighted : m_headerNormal;
    const auto [left, top, right, bottom] = static_cast<RECT>(rect);
    // The shades go in the other way round than for buttons, so the gradient of a header runs the
    // opposite way.
    FillUpwards(dc, rect, shades.finish, shades.start);
    // Runs down the right side and along the bottom. It ends one pixel beyond the left edge
    // because a GDI line leaves out its last point.
    DrawPolyline(dc, shades.border, {{right - 1, top}, {right - 1, bottom - 1}, {left - 1, bottom - 1}});
    // At rest there is no line on the left, so two neighbouring columns have a single line between
    // them. A pressed or highlighted column gets its own to look closed.
    if (pressed || highlighted) {
        DrawLine(dc, {left, top}, {left, bottom}, shades.border);
    }
}

COLORREF CZavuVisualManager2007::GetHeaderCtrlTextColor(CZavuHeaderState* header, BOOL pressed, BOOL highlighted) {
    if (!CanDrawStyleImages() || !FollowsLook(header)) {
        return CZavuVisualManager2003::GetHeaderCtrlTextColor(header, pressed, highlighted);
    }
    // Pressed goes before highlighted, as in OnDrawHeaderCtrlBorder, so that text and ground
    // belong to the same state.
    return pressed ? m_clrHeaderPressedText : highlighted ? m_clrHeaderHighlightedText : m_clrHeaderNormalText;
}

// ---- popup windows ----

void CZavuVisualManager2007::OnFillPopupAreaBackground(CDC* dc, CRect rect) {
    CanDrawStyleImages() ? FillUpwards(dc, rect, m_clrPopupGradientDark, m_clrPopupGradientLight)
                         : CZavuVisualManager2003::OnFillPopupAreaBackground(dc, rect);
}

COLORREF CZavuVisualManager2007::OnErasePopupAreaButton(CDC* dc, CRect rect, CZavuButtonState* button) {
    // This is a button that was pressed and that the mouse has left while still held; it gets a
    // flat ground.
    if (CanDrawStyleImages() && button->IsCaptured() && !button->IsHighlighted()) {
        FillSolid(dc, rect, m_clrPopupGradientLight);
        return m_clrOutlookCaptionText;
    }
    // The call is needed even when its colour is replaced below, because it also paints the
    // ground.
    const COLORREF textColor = CZavuVisualManager2003::OnErasePopupAreaButton(dc, rect, button);
    return CanDrawStyleImages() ? m_clrOutlookCaptionText : textColor;
}

COLORREF CZavuVisualManager2007::GetPopupAreaCaptionTextColor(CWnd* window, BOOL active) {
    // The same colour as that of the buttons in OnErasePopupAreaButton, whether the window is
    // active or not.
    return CanDrawStyleImages() ? m_clrOutlookCaptionText
                                : CZavuVisualManager2003::GetPopupAreaCaptionTextColor(window, active);
}
