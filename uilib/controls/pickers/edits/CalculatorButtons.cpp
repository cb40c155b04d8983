#include "uilib/controls/pickers/edits/CalculatorButtons.h"

#include "platform/base/objects/Archive.h"
#include "uilib/controls/pickers/edits/Calculator.h"
#include "uilib/foundation/AccessibilityData.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_SERIAL(CCalculatorButton, CZavuToolbarButton, 1)
IMPLEMENT_SERIAL(CCalculatorDisplay, CZavuToolbarButton, 1)

void CZavuCalculatorPiece::OnChangeParentWnd(CWnd* parent) {
    CZavuToolbarButton::OnChangeParentWnd(parent);
    m_pCalculator = dynamic_cast<CZavuCalculator*>(parent);
}

// ---- a key ----

CCalculatorButton::CCalculatorButton(int digit)
    : CZavuCalculatorPiece(CString(static_cast<WCHAR>(u'0' + digit))),
      m_nDigit(digit),
      m_nKey(static_cast<UINT>(u'0' + digit)) {}

CCalculatorButton::CCalculatorButton(LPCTSTR label, UINT command, UINT key, UINT secondKey, BOOL virtualKey,
                                     BOOL control, BOOL extraKey)
    : CZavuCalculatorPiece(label && *label ? CString(label) : CZavuCalculator::KeyLabel(command)),
      m_nCmd(command),
      m_nKey(key),
      m_nKey2(secondKey),
      m_bVirtualKey(virtualKey),
      m_bCtrl(control),
      m_bExtraKey(extraKey) {}

bool CCalculatorButton::IsPressedBy(UINT key, BOOL virtualKey) const {
    return key != 0 && (key == m_nKey || key == m_nKey2) && m_bVirtualKey == (virtualKey != FALSE) &&
           (!m_bCtrl || ::GetKeyState(VK_CONTROL) < 0);
}

void CCalculatorButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL, BOOL, BOOL highlighted, BOOL,
                               BOOL) {
    const int state = CZavuToolBar::bCustomizeMode ? kNormal
                      : IsDown()                   ? kPressed
                      : highlighted                ? kHighlighted
                                                   : kNormal;
    const auto command = static_cast<int>(m_nCmd);
    // Where it could not be read on a lit key, the look chooses another one.
    const COLORREF former =
        dc->SetTextColor(CZavuVisualManager::GetInstance()->GetCalculatorButtonTextColor(m_bExtraKey, command));
    if (m_pCalculator && m_pCalculator->DrawKey(dc, place, this, state, command)) {
        CRect label = place;
        dc->DrawText(strText, &label, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    }
    dc->SetTextColor(former);
}

// ---- the display ----

void CCalculatorDisplay::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL, BOOL, BOOL, BOOL, BOOL) {
    constexpr const WCHAR* kMemoryMark = u"M";
    if (!m_pCalculator || !m_pCalculator->DrawDisplay(dc, place, strText, m_bMemory)) {
        return;
    }
    const COLORREF color = CZavuVisualManager::GetInstance()->GetCalculatorDisplayTextColor();
    const COLORREF former = color == CLR_NONE ? dc->GetTextColor() : dc->SetTextColor(color);
    CRect area = place;
    area.DeflateRect(GlobalData().Scale(4), GlobalData().Scale(2));
    if (m_bMemory) {
        dc->DrawText(kMemoryMark, &area, DT_SINGLELINE);
        area.left += dc->GetTextExtent(kMemoryMark).cx;
    }
    dc->DrawText(strText, &area, DT_RIGHT | DT_VCENTER | DT_SINGLELINE);
    dc->SetTextColor(former);
}

BOOL CCalculatorDisplay::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    CZavuCalculatorPiece::FillAccessibilityData(bar, data);
    data.role = ROLE_SYSTEM_STATICTEXT;
    data.defaultAction.Empty();
    return TRUE;
}
