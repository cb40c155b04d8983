/*
 * Keeps the buttons and calendar bars of a command on one date. `SetDate` records it in
 * `DatesByCommand` and, if asked to notify, hands it to the command's other buttons and bars. A
 * click drops a popup that starts from the button's own date.
 */
#include "uilib/controls/pickers/dates/CalendarMenuButton.h"

#include "platform/base/objects/Archive.h"
#include "uilib/controls/pickers/dates/CalendarPopup.h"
#include "uilib/toolbars/Peers.h"

IMPLEMENT_SERIAL(CZavuCalendarMenuButton, CZavuToolbarMenuButton, VERSIONABLE_SCHEMA | 1)

void CZavuCalendarMenuButton::SetDate(const COleDateTime& date, BOOL notify) {
    DatesByCommand[nCommandId] = m_dtDate = date;
    Invalidate();
    if (!notify) {
        return;
    }
    // The others are called without `notify`; otherwise two buttons would call each other without
    // end.
    for (CZavuCalendarMenuButton* const other : ButtonsOfCommand<CZavuCalendarMenuButton>(nCommandId, this)) {
        other->SetDate(m_dtDate, FALSE);
    }
    for (CZavuCalendarBar* const bar : BarsOfCommand<CZavuCalendarBar>(nCommandId)) {
        bar->GetCalendar().SetDate(m_dtDate);
    }
}

CZavuPopupMenu* CZavuCalendarMenuButton::CreatePopupMenu() {
    return new CCalendarPopup(m_dtDate, nCommandId);
}

BOOL CZavuCalendarMenuButton::OnClick(CWnd* bar, BOOL delayed) {
    // Set just for the base class's handling of the click, so that the whole button acts like its
    // arrow; the old value is put back afterwards.
    const BOOL wasPureMenu = std::exchange(bPureMenu, TRUE);
    const BOOL isHandled = CZavuPickerMenuButton::OnClick(bar, delayed);
    bPureMenu = wasPureMenu;
    bArrowClicked = FALSE;
    return isHandled;
}

void CZavuCalendarMenuButton::CopyFrom(const CZavuToolbarButton& source) {
    CZavuPickerMenuButton::CopyFrom(source);
    if (const auto* const other = dynamic_cast<const CZavuCalendarMenuButton*>(&source)) {
        // Copying a button also makes its date the recorded one for the command.
        DatesByCommand[nCommandId] = m_dtDate = other->m_dtDate;
        m_Reserved = other->m_Reserved;
    }
}

void CZavuCalendarMenuButton::Serialize(CArchive& archive) {
    CZavuPickerMenuButton::Serialize(archive);
    for (int& number : m_Reserved) {
        archive.IsStoring() ? archive << number : archive >> number;
    }
    if (archive.IsStoring()) {
        return;
    }
    // If there are several others, the last one's date stays. With none, the button keeps the date
    // it had.
    for (const CZavuCalendarMenuButton* const other : ButtonsOfCommand<CZavuCalendarMenuButton>(nCommandId, this)) {
        m_dtDate = other->m_dtDate;
    }
}
