/*
 * Shows a calendar bar in a popup, with its style set before the popup's own creation work, and
 * builds a floating bar when it is torn off.
 */
#include "uilib/controls/pickers/dates/CalendarPopup.h"

#include "platform/app/core/Handlers.h"
#include "uilib/controls/pickers/dates/CalendarMenuButton.h"

IMPLEMENT_DYNAMIC(CCalendarPopup, CZavuPopupMenu)

BEGIN_MESSAGE_MAP(CCalendarPopup, CZavuPickerPopup)
ON_WM_CREATE()
END_MESSAGE_MAP()

int CCalendarPopup::OnCreate(LPCREATESTRUCT create) {
    // Contains neither `kWeekNumbers` (2) nor `kMultipleSelection` (4), so setting it also clears
    // the selected days.
    constexpr DWORD kPlainMonth = 0x18;
    m_wndCalendarBar.SetCalendarStyle(kPlainMonth);
    return OnCreateUnlessCustomizing(create);
}

CZavuToolBar* CCalendarPopup::CreateTearOffBar(CWnd* frame, UINT id, LPCTSTR name) {
    const auto* const button = dynamic_cast<CZavuCalendarMenuButton*>(pParentBtn);
    // Without a calendar button there is no command or date for a floating bar.
    if (!button) {
        return nullptr;
    }
    auto bar = std::make_unique<CZavuCalendarBar>(m_wndCalendarBar, button->nCommandId, FALSE);
    // In the popup nothing is selected.
    bar->GetCalendar().SetDate(button->GetDate());
    return CreateFloatingCopy(std::move(bar), frame, id, name, CBRS_ALIGN_ANY);
}
