#include "uilib/controls/pickers/edits/CalculatorPopup.h"

IMPLEMENT_DYNAMIC(CZavuCalculatorPopup, CZavuPopupMenu)

CWnd* CZavuCalculatorPopup::GetParentButtonRect(RECT* rect) {
    CWnd* const edit = m_parentEdit.GetParentRect(*rect);
    return edit ? edit : CZavuPickerPopup::GetParentButtonRect(rect);
}

CZavuToolBar* CZavuCalculatorPopup::CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) {
    auto floating = std::make_unique<CZavuCalculator>();
    floating->CopyStateFrom(m_wndCalculator);
    return CreateFloatingCopy(std::move(floating), frame, id, name, 0);
}
