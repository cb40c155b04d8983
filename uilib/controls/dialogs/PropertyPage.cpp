#include "uilib/controls/dialogs/PropertyPage.h"

#include "platform/app/core/Handlers.h"
#include "uilib/foundation/Messages.h"

IMPLEMENT_DYNCREATE(CZavuPropertyPage, CPropertyPage)

BEGIN_MESSAGE_MAP(CZavuPropertyPage, CPropertyPage)
ON_WM_DESTROY()
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
ON_REGISTERED_MESSAGE(ROVA_CHANGEVISUALMANAGER, OnChangeVisualManager)
END_MESSAGE_MAP()

CZavuPropertyPage::CZavuPropertyPage(UINT id, UINT captionId) : CPropertyPage(id, captionId) {}

void CZavuPropertyPage::EnableVisualManagerStyle(BOOL enable, const std::vector<UINT>* excludedIds) {
    m_Impl.EnableVisualManagerStyle(enable, FALSE, excludedIds);
}

BOOL CZavuPropertyPage::OnInitDialog() {
    const BOOL setsFocus = CPropertyPage::OnInitDialog();
    m_Impl.OnInitDialog();
    return setsFocus;
}

void CZavuPropertyPage::OnDestroy() {
    m_Impl.OnDestroy();
    CPropertyPage::OnDestroy();
}

BOOL CZavuPropertyPage::OnEraseBkgnd(CDC* dc) {
    return (IsVisualManagerStyle() && m_Impl.FillBackground(dc)) || CPropertyPage::OnEraseBkgnd(dc);
}

HBRUSH CZavuPropertyPage::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    const HBRUSH brush = IsVisualManagerStyle() ? m_Impl.OnCtlColor(dc, control, kind) : nullptr;
    return brush ? brush : CPropertyPage::OnCtlColor(dc, control, kind);
}

LRESULT CZavuPropertyPage::OnChangeVisualManager(WPARAM, LPARAM) {
    m_Impl.OnChangeVisualManager();
    return 0;
}
