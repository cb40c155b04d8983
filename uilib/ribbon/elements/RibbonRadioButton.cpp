/*
 * Turns the ribbon's check box into a radio button for the eye and for screen readers; the state
 * itself is left to the base class.
 */
#include "uilib/ribbon/elements/RibbonRadioButton.h"

#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonRadioButton, CZavuRibbonCheckBox)

BOOL CZavuRibbonRadioButton::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonCheckBox::SetACCData(parent, data);
    data.role = ROLE_SYSTEM_RADIOBUTTON;
    return TRUE;
}

void CZavuRibbonRadioButton::OnDrawCheckBox(CDC* dc, CRect place) {
    // While it looks pressed it is drawn as checked too, whatever its state is.
    CZavuVisualManager::GetInstance()->OnDrawRadioButton(dc, place, IsChecked() || LooksPressed(), LooksHighlighted(),
                                                         LooksPressed(), !IsDisabled());
}

void CZavuRibbonRadioButton::OnDrawCheckBoxOnList(CDC* dc, CRect place, BOOL selected, BOOL highlighted) {
    CZavuVisualManager::GetInstance()->OnDrawRibbonRadioButton(dc, this, place, selected, highlighted);
}
