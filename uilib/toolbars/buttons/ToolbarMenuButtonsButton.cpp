#include "uilib/toolbars/buttons/ToolbarMenuButtonsButton.h"

#include "uilib/foundation/ScopedValue.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuToolbarMenuButtonsButton, CZavuToolbarButton)

void CZavuToolbarMenuButtonsButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuToolbarButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuToolbarMenuButtonsButton*>(&source)) {
        nSysCommand = other->nSysCommand;
        m_strName = other->m_strName;
    }
}

CSize CZavuToolbarMenuButtonsButton::OnCalculateSize(CDC*, const CSize&, BOOL) {
    return {::GetSystemMetrics(SM_CXMENUSIZE), ::GetSystemMetrics(SM_CYMENUSIZE)};
}

void CZavuToolbarMenuButtonsButton::OnDraw(CDC* dc, const CRect& place, CZavuToolBarImages*, BOOL, BOOL,
                                           BOOL highlighted, BOOL, BOOL) {
    CZavuVisualManager::GetInstance()->OnDrawMenuSystemButton(dc, place, nSysCommand, nStyle, highlighted);
}

BOOL CZavuToolbarMenuButtonsButton::FillAccessibilityData(CWnd* bar, CZavuAccessibilityData& data) {
    const CZavuScopedValue<CString> text(strText, m_strName);
    return CZavuToolbarButton::FillAccessibilityData(bar, data);
}
