#include "uilib/controls/pickers/edits/CalculatorPopup.h"

IMPLEMENT_DYNAMIC(CZavuCalculatorPopup, CZavuPopupMenu)

CZavuToolBar* CZavuCalculatorPopup::CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) {
    auto floating = std::make_unique<CZavuCalculator>();
    floating->CopyStateFrom(m_wndCalculator);
    return CreateFloatingCopy(std::move(floating), frame, id, name, 0);
}
