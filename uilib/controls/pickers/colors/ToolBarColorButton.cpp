/*
 * Draws and names the pieces of a colour bar: plain cells, and rows with a text. The flags from
 * the constructors decide what a piece is, and `IsTextRow` sums up those that stand for a row.
 * Tooltips and accessibility data share `GetName`, which gives a row's text or a cell's colour
 * name. `OnDraw` works in layers: interior, border, text, and the swatch or its frame last.
 */
#include "uilib/controls/pickers/colors/ToolBarColorButton.h"

#include "platform/base/objects/Archive.h"
#include "uilib/controls/pickers/colors/ColorBar.h"
#include "uilib/foundation/AccessibilityData.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/ScopedValue.h"
#include "uilib/foundation/ToolTipManager.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/Selected.h"
#include "uilib/toolbars/commands/Labels.h"

IMPLEMENT_SERIAL(CZavuToolBarColorButton, CZavuToolbarButton, 1)

CZavuToolBarColorButton::CZavuToolBarColorButton(COLORREF color, BOOL automatic, BOOL other, LPCTSTR text,
                                                 BOOL highlighted, BOOL document, BOOL custom)
    : m_Color(color),
      m_bHighlighted(highlighted),
      m_bAutomatic(automatic),
      m_bOther(other),
      m_bDocument(document),
      m_bCustom(custom) {
    strText = text;
    bLocked = TRUE;
}

// A caption has no colour and none of the flags of a choice, so `m_bLabel` alone makes it a text
// row.
CZavuToolBarColorButton::CZavuToolBarColorButton(LPCTSTR text, BOOL document)
    : CZavuToolBarColorButton(CLR_NONE, FALSE, FALSE, text, FALSE, document) {
    m_bLabel = true;
}

void CZavuToolBarColorButton::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarButton::OnChangeParentWnd(parent);
    // Null when the new parent is no colour bar.
    m_pParentBar = dynamic_cast<CZavuColorBar*>(parent);
}

// ---- names ----

CString CZavuToolBarColorButton::NameOf(COLORREF color) {
    // A colour without an entry is spelled out: RGB(255, 128, 0) becomes "Hex={FF,80,00}".
    if (const auto named = m_ColorNames.find(color); named != m_ColorNames.end()) {
        return named->second;
    }
    CString name;
    name.Format(u"Hex={%02X,%02X,%02X}", GetRValue(color), GetGValue(color), GetBValue(color));
    return name;
}

BOOL CZavuToolBarColorButton::OnToolHitTest(const CWnd*, TOOLINFO* tool) {
    if (IsDisabled() || !CZavuToolBar::bShowTooltips || !tool) {
        return FALSE;
    }
    CZavuToolTipManager::SetToolTipText(tool, nullptr, CZavuToolBar::kToolTipType, GetName());
    return TRUE;
}

BOOL CZavuToolBarColorButton::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    CZavuToolbarButton::FillAccessibilityData(bar, data);
    data.name = WithoutMnemonics(GetName());
    data.state |= m_bHighlighted ? STATE_SYSTEM_CHECKED : 0;
    // A caption can't be chosen, so it is reported as plain text and not with the button's role.
    data.role = m_bLabel ? ROLE_SYSTEM_STATICTEXT : data.role;
    return TRUE;
}

// ---- drawing ----

void CZavuToolBarColorButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL horizontal,
                                     BOOL customizing, BOOL highlighted, BOOL drawBorder, BOOL) {
    // The chosen colour counts as checked only while it is drawn; the lasting style is not changed
    // by the choice.
    const CZavuScopedValue style(nStyle, m_bHighlighted ? nStyle | TBBS_CHECKED : nStyle);
    CRect area = place;
    area.DeflateRect(0, m_bOther ? 1 : 0);
    FillInterior(dc, area, highlighted && !m_bLabel);
    const bool hasBorder = !IsDisabled() && !m_bLabel && HasHotBorder() && drawBorder && !customizing;
    if (hasBorder && (IsDown() || ShowsHotBorder(highlighted))) {
        CZavuVisualManager::GetInstance()->OnDrawButtonBorder(dc, this, area, IsDown() ? kPressed : kHighlighted);
    }
    CRect swatch = area;
    swatch.DeflateRect(GlobalData().Scale(2), GlobalData().Scale(2));
    if (IsTextRow()) {
        DrawTextRow(dc, area, swatch, horizontal, m_bLabel ? kNormal : DrawState(highlighted));
    }
    // The automatic row gets just a frame here, since `DrawTextRow` has already drawn its colour
    // as a small square. A cell with `CLR_NONE` stays unfilled too.
    if (!m_bOther && !m_bLabel) {
        DrawSwatch(dc, swatch, !m_bAutomatic && m_Color != CLR_NONE);
    }
}

void CZavuToolBarColorButton::DrawSwatch(CDC* dc, const CRect& swatch, bool filled) const {
    const CZavuGlobalData& data = GlobalData();
    if (IsDisabled()) {
        dc->Draw3dRect(swatch, data.clrBarHilite, data.clrBarShadow);
        // The same frame one pixel further down and right, with light and shadow swapped, makes
        // the outline look engraved.
        dc->Draw3dRect(swatch + CSize(1, 1), data.clrBarShadow, data.clrBarHilite);
        return;
    }
    if (filled) {
        dc->FillSolidRect(swatch, m_Color);
    }
    dc->Draw3dRect(swatch, data.clrBarShadow, data.clrBarShadow);
}

// Both rectangles are copies, so narrowing them here leaves the frame that `OnDraw` draws
// afterwards at full size.
void CZavuToolBarColorButton::DrawTextRow(CDC* dc, CRect area, CRect swatch, BOOL horizontal, int state) {
    const CZavuGlobalData& data = GlobalData();
    if (m_bAutomatic && m_Color != CLR_NONE) {
        swatch.DeflateRect(data.Scale(3), data.Scale(3));
        // Makes a square at the left end: if 3 pixels come off each side of a 100 by 20 swatch, 94
        // by 14 remain, and the square is 14 by 14. The text then gets the space to its right.
        swatch.right = swatch.left + swatch.Height();
        DrawSwatch(dc, swatch, true);
        area.left = swatch.right + GlobalData().Scale(2);
    }
    // A caption keeps its normal colour even when it is disabled.
    dc->SetTextColor(IsDisabled() && !m_bLabel
                         ? data.clrGrayedText
                         : CZavuVisualManager::GetInstance()->GetToolbarButtonTextColor(this, state));
    const CZavuSelected upright(dc, horizontal ? nullptr : data.fontRegular.m_hObject);
    // Captions begin at the left, the other rows are centred, and a text that is too long ends in
    // an ellipsis.
    dc->DrawText(strText, &area, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | (m_bLabel ? 0 : DT_CENTER));
}
