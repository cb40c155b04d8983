#include "uilib/controls/pickers/dates/CalendarPopup.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/pickers/dates/CalendarMenuButton.h"

IMPLEMENT_DYNAMIC(CCalendarPopup, CZavuPopupMenu)

BEGIN_MESSAGE_MAP(CCalendarPopup, CZavuPickerPopup)
ON_WM_CREATE()
END_MESSAGE_MAP()

int CCalendarPopup::OnCreate(LPCREATESTRUCT create) {
    constexpr DWORD kPlainMonth = 0x18;
    m_wndCalendarBar.SetCalendarStyle(kPlainMonth);
    return OnCreateUnlessCustomizing(create);
}

CZavuToolBar* CCalendarPopup::CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) {
    if (!dynamic_cast<CZavuCalendarMenuButton*>(pParentBtn)) {
        return nullptr;
    }
    return CreateFloatingCopy(std::make_unique<CZavuCalendarBar>(m_wndCalendarBar, pParentBtn->nCommandId, FALSE),
                              frame, id, name, CBRS_ALIGN_ANY);
}
