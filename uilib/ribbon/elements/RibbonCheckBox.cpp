/*
 * Measures and draws a ribbon button as a check box with its text to the right.
 * GetIntermediateSize sets szMargin, which OnDraw reads again to place the box, so measuring has
 * to come before drawing. Both ask the visual manager for the size of the box, which keeps them in
 * step. Drawing on a list of commands takes its own path, with a box scaled to the line.
 */
#include "uilib/ribbon/elements/RibbonCheckBox.h"

#include <algorithm>

#include "uilib/foundation/SavedDC.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuRibbonCheckBox, CZavuRibbonButton)

BOOL CZavuRibbonCheckBox::SetACCData(CWnd* parent, CZavuAccessibilityData& data) {
    CZavuRibbonButton::SetACCData(parent, data);
    data.role = ROLE_SYSTEM_CHECKBUTTON;
    // The action names what a click would bring about, so it is the opposite of the present state.
    data.defaultAction = IsChecked() ? u"Uncheck" : u"Check";
    return TRUE;
}

CSize CZavuRibbonCheckBox::GetIntermediateSize(CDC*) {
    constexpr int kGap = 10;
    szMargin = CSize(Scaled(2), Scaled(3));
    const CSize box = CZavuVisualManager::GetInstance()->GetCheckRadioDefaultSize();
    // With Scaled leaving numbers as they are, a box of 13 by 13 and a text of 50 by 15 give 13 +
    // 50 + 2 + 10 = 75 wide and 15 + 6 = 21 high. OnDraw uses 2 + 1 + 13 + 4 + 50 = 70 of that
    // width, so 5 remain on the right.
    return CSize(box.cx + sizeText.cx + szMargin.cx + Scaled(kGap), std::max(sizeText.cy, box.cy) + 2 * szMargin.cy) +
           sizeExtra;
}

void CZavuRibbonCheckBox::OnDraw(CDC* dc) {
    if (rect.IsRectEmpty()) {
        return;
    }
    const CZavuSavedDC saved(dc);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    const CSize size = look->GetCheckRadioDefaultSize();
    const CRect box(CPoint(rect.left + szMargin.cx + Scaled(1), rect.top + (rect.Height() - size.cy) / 2), size);
    OnDrawCheckBox(dc, box);

    const COLORREF color = !IsDisabled()      ? CLR_NONE
                           : bQuickAccessCopy ? look->GetRibbonCheckBoxDisabledTextColor(TRUE)
                                              : look->GetRibbonRadioDisabledTextColor(TRUE);
    CRect text = rect;
    text.left = box.right + Scaled(4);
    DoDrawText(dc, strText, text, DT_SINGLELINE | DT_VCENTER, color);
    if (IsFocused()) {
        // The text begins 4 after the box; moved back by 2, the focus frame stands midway in that
        // gap and does not touch the first letter.
        text.OffsetRect(-Scaled(2), 0);
        text.DeflateRect(0, Scaled(2));
        dc->DrawFocusRect(&text);
    }
}

void CZavuRibbonCheckBox::OnDrawCheckBox(CDC* dc, CRect place) {
    // The value 2 is tested first, as it would otherwise be drawn as plain checked. A box that is
    // held down shows as checked before the command has changed anything.
    const int check = bChecked == 2 ? 2 : IsChecked() || LooksPressed() ? 1 : 0;
    CZavuVisualManager::GetInstance()->OnDrawCheckBoxEx(dc, place, check, LooksHighlighted(), LooksPressed(),
                                                        !IsDisabled());
}

void CZavuRibbonCheckBox::OnDrawCheckBoxOnList(CDC* dc, CRect place, BOOL selected, BOOL highlighted) {
    CZavuVisualManager::GetInstance()->OnDrawRibbonCheckBox(dc, this, place, selected, highlighted);
}

void CZavuRibbonCheckBox::OnDrawOnList(CDC* dc, const CString& text, int textOffset, CRect line, BOOL selected,
                                       BOOL highlighted) {
    // The line is drawn as enabled even when the command is disabled on the ribbon at the moment.
    const CZavuScopedValue enabled(bDisabled, FALSE);
    const int side = std::min(textOffset, line.Height());
    const CPoint corner(line.left + (textOffset - side) / 2, line.top + (line.Height() - side) / 2);
    OnDrawCheckBoxOnList(dc, {corner, CSize(side, side)}, selected, highlighted);
    line.left += textOffset;
    DrawTextOnList(dc, text, line);
}
