/*
 * Paints tool bar buttons in the base look and answers questions about their colours and images.
 * The outcome depends on the button's class and style bits, the state passed in, the flags
 * m_bFillCheckedButtons and m_bFlatMenuButtons, and whether the tool bars are being customised.
 * Fill and text colour share one test for checked buttons in high contrast, so a change to it
 * affects both. Outlook buttons are treated apart in fill, border and text, and the short getters
 * at the end return constants, a member or a global colour.
 */
#include "uilib/tabs/panes/outlook/OutlookButton.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/themes/looks/Drawing.h"
#include "uilib/toolbars/ToolBar.h"
#include "uilib/toolbars/buttons/ShowAllButton.h"

namespace {

/// On a pattern of the two extremes no text could be read, so high contrast fills it with one colour.
bool IsFilledInHighContrast(const CZavuToolbarButton* button, int state) {
    return GlobalData().IsHighContrast() && state != CZavuVisualManager::kStateHighlighted && button &&
           (button->nStyle & TBBS_CHECKED) && !(button->nStyle & TBBS_DISABLED);
}

}  // namespace

// Paints a ground for checked or indeterminate buttons and leaves the rest bare. A null button
// passes through the casts as null and ends up unfilled.
void CZavuVisualManager::OnFillButtonInterior(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    if (dynamic_cast<CZavuShowAllButton*>(button)) {
        if (state == kStateHighlighted) {
            CZavuDrawManager(*dc).HighlightRect(rect);
        }
        return;
    }
    if (dynamic_cast<CZavuOutlookButton*>(button)) {
        return;
    }
    const auto* const item = dynamic_cast<CZavuToolbarMenuButton*>(button);
    // A checked item in a menu is filled even when m_bFillCheckedButtons is off. A highlighted
    // button is not, and nothing is filled while the user customises the bars.
    if ((m_bFillCheckedButtons || (item && item->bMenuItemMode)) && !CZavuToolBar::bCustomizeMode &&
        state != kStateHighlighted && button && (button->nStyle & (TBBS_CHECKED | TBBS_INDETERMINATE))) {
        rect.DeflateRect(2, 2);
        // In high contrast a button that is merely indeterminate, or checked but disabled, stays
        // unfilled.
        if (!GlobalData().IsHighContrast() || IsFilledInHighContrast(button, state)) {
            FillChecked(dc, rect);
        }
    }
}

void CZavuVisualManager::OnDrawButtonBorder(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    const CZavuGlobalData& data = GlobalData();
    // The page of an outlook bar is itself as dark as a shadow.
    const COLORREF shadow = dynamic_cast<CZavuOutlookButton*>(button) ? data.clrBarText : data.clrBarShadow;
    // Pressed and highlighted use the same two colours in swapped order, which makes the button
    // look sunken or raised. Other states get no border.
    if (state == kStatePressed) {
        DrawFrame(dc, rect, shadow, data.clrBarHilite);
    } else if (state == kStateHighlighted) {
        DrawFrame(dc, rect, data.clrBarHilite, shadow);
    }
}

void CZavuVisualManager::OnDrawMenuButtonBorder(CDC* dc, CZavuToolbarMenuButton* button, CRect arrow, int state, BOOL) {
    // With flat menu buttons, the border is left out while the menu is open. A null button still
    // gets the ordinary one.
    if (!m_bFlatMenuButtons || !button || !button->IsDroppedDown()) {
        OnDrawButtonBorder(dc, button, arrow, state);
    }
}

int CZavuVisualManager::GetMenuButtonArrowColorSet(CZavuToolbarMenuButton* button, BOOL highlighted, UINT bits,
                                                   BOOL disabled) {
    if (disabled || !GlobalData().IsHighContrast()) {
        return GlyphColor(disabled);
    }
    // As readable as the text on the same highlight.
    const int state = highlighted ? kStateHighlighted : bits != 0 ? kStatePressed : kStateNormal;
    // Being highlighted outranks the bits, and any bit set counts as pressed. The arrow set is
    // then picked from the text colour for that state.
    return CZavuMenuImages::GetSetForBackground(GetToolbarButtonTextColor(button, state), FALSE);
}

COLORREF CZavuVisualManager::GetToolbarButtonTextColor(CZavuToolbarButton* button, int state) {
    if (dynamic_cast<CZavuOutlookButton*>(button)) {
        // Its page is dark, except in high contrast.
        const CZavuGlobalData& data = GlobalData();
        if (button->LooksDisabled(CZavuToolBar::bCustomizeMode)) {
            return data.IsHighContrast() ? data.clrGrayedText : data.clrBtnFace;
        }
        return data.IsHighContrast() ? data.clrWindowText : data.clrWindow;
    }
    // Must come before the test for a filled button, so that a button that looks disabled stays
    // grey.
    if (button && button->LooksDisabled(CZavuToolBar::bCustomizeMode)) {
        return GlobalData().clrGrayedText;
    }
    // The colour for text on a highlight is used where the checked fill lies behind it; elsewhere
    // it could be unreadable.
    if (m_bFillCheckedButtons && IsFilledInHighContrast(button, state)) {
        return GlobalData().clrTextHilite;
    }
    return state == kStateHighlighted ? CZavuToolBar::GetToolbarTextColor() : GlobalData().clrBarText;
}

BOOL CZavuVisualManager::IsButtonImageEnabled(CZavuToolbarButton* button, int) {
    // Checked and indeterminate buttons answer FALSE, whatever the state; no button at all answers
    // TRUE.
    return !button || !(button->nStyle & (TBBS_CHECKED | TBBS_INDETERMINATE));
}

void CZavuVisualManager::OnFillCustomizeMenuButton(CDC* dc, CZavuToolbarButton* button, CRect rect, int state) {
    OnFillButtonInterior(dc, button, rect, state);
}

double CZavuVisualManager::GetImageScale() {
    return m_dblImageScale;
}

COLORREF CZavuVisualManager::GetImageFaceColor() {
    return GlobalData().clrBarFace;
}

COLORREF CZavuVisualManager::GetDisabledTextColor() {
    return GlobalData().clrGrayedText;
}

COLORREF CZavuVisualManager::GetPromptTextColor() {
    return GlobalData().clrWindowTextLight;
}

BOOL CZavuVisualManager::IsToolbarLookFlat() {
    return TRUE;
}

BOOL CZavuVisualManager::IsOffsetPressedButton() {
    return TRUE;
}

COLORREF CZavuVisualManager::GetToolbarImageShadowColor() {
    return CLR_NONE;
}

BOOL CZavuVisualManager::GetImageDrawStateOption() {
    return FALSE;
}

BOOL CZavuVisualManager::IsToolbarRoundShape(CZavuToolBar*) {
    return FALSE;
}

BOOL CZavuVisualManager::IsToolbarCtlColorHandled() {
    return FALSE;
}

int CZavuVisualManager::GetToolbarSeparatorWidth() {
    return 2;
}

BOOL CZavuVisualManager::IsPropertySheetThemed() {
    return TRUE;
}
