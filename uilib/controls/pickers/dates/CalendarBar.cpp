/*
 * Fills a toolbar window with one calendar and links the two. Style bits are kept in
 * `m_dwCalendarStyle` and handed to the calendar when the window is created or the style is set,
 * and the bar's size is passed down to it. A clicked day comes back through `OnSendCommand`, which
 * stores the date for the command before the command goes out, so that its handler can already
 * read it.
 */
#include "uilib/controls/pickers/dates/CalendarBar.h"

#include "platform/app/core/Handlers.h"
#include "platform/base/objects/Archive.h"
#include "uilib/controls/pickers/dates/CalendarMenuButton.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/toolbars/Peers.h"
#include "uilib/toolbars/menus/PopupMenu.h"

namespace {

constexpr UINT kCalendarId = 1;

}  // namespace

IMPLEMENT_SERIAL(CZavuCalendarBar, CZavuPopupMenuBar, 1)

BEGIN_MESSAGE_MAP(CZavuCalendarBar, CZavuPickerBar)
ON_WM_CREATE()
ON_WM_SIZE()
END_MESSAGE_MAP()

CZavuCalendarBar::CZavuCalendarBar(const COleDateTime& date, UINT command, BOOL notify)
    : CZavuPickerBar(command), m_bNotify(notify) {
    bShowTooltips = TRUE;
    // Without a set date the calendar keeps the one it starts with.
    if (dates::IsSet(date)) {
        m_wndCalendar.SetDate(date);
    }
}

// Only the date is taken from the source; the style starts again from its default, with the bit
// for multiple selection set as asked.
CZavuCalendarBar::CZavuCalendarBar(const CZavuCalendarBar& source, UINT command, BOOL multipleSelection)
    : CZavuCalendarBar(source.m_wndCalendar.GetDate(), command, TRUE) {
    SetMultipleSelection(multipleSelection);
}

// ---- the window ----

BOOL CZavuCalendarBar::Create(CWnd* parent, DWORD style, UINT id, BOOL multipleSelection) {
    SetMultipleSelection(multipleSelection);
    return CZavuToolBar::Create(parent, style, id);
}

BOOL CZavuCalendarBar::CreateControl(CWnd* parent, const CRect& place, UINT id, BOOL multipleSelection, DWORD style) {
    // Must come before `Create`, because `OnCreate` runs inside it and reads the flag to give the
    // calendar its border.
    m_bControlMode = true;
    m_wndCalendar.EnableFillMode();
    if (!Create(parent, style | CBRS_ALIGN_TOP, id, multipleSelection)) {
        return FALSE;
    }
    BecomeControl(place, id);
    return TRUE;
}

int CZavuCalendarBar::OnCreate(LPCREATESTRUCT create) {
    if (CZavuPickerBar::OnCreate(create) == -1) {
        return -1;
    }
    ApplyStyle();
    if (!m_wndCalendar.Create(WS_CHILD | WS_VISIBLE | (m_bControlMode ? WS_BORDER : 0), CRect(), this, kCalendarId)) {
        return -1;
    }
    SetBarWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    return 0;
}

void CZavuCalendarBar::OnSize(UINT kind, int width, int height) {
    CZavuToolBar::OnSize(kind, width, height);
    // There is nothing to resize until the calendar has its window.
    if (m_wndCalendar.m_hWnd) {
        m_wndCalendar.SetWindowPos(nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
}

// ---- the style ----

void CZavuCalendarBar::SetMultipleSelection(BOOL multiple) {
    // Touches one bit only: the default 0x1B becomes 0x1F with multiple selection and stays 0x1B
    // without.
    m_dwCalendarStyle = (m_dwCalendarStyle & ~kMultipleSelection) | (multiple ? kMultipleSelection : 0);
}

void CZavuCalendarBar::ApplyStyle() {
    m_wndCalendar.EnableMultipleSelection((m_dwCalendarStyle & kMultipleSelection) != 0);
    m_wndCalendar.EnableWeekNumbers((m_dwCalendarStyle & kWeekNumbers) != 0);
}

void CZavuCalendarBar::SetCalendarStyle(DWORD style, DWORD mask) {
    // Bits outside the mask keep their value: style 0 with mask `kWeekNumbers` turns 0x1B into
    // 0x19.
    m_dwCalendarStyle = (m_dwCalendarStyle & ~mask) | (style & mask);
    if ((m_dwCalendarStyle & kMultipleSelection) == 0) {
        m_wndCalendar.ClearSelectedDates();
    }
    ApplyStyle();
    m_wndCalendar.RecalcLayout();
}

// ---- what the calendar tells ----

void CZavuCalendarBar::OnSelectionChanged() {
    if (const CWnd* const owner = m_bNotify ? GetOwner() : nullptr) {
        owner->SendMessage(ROVA_CALENDAR_ON_SELCHANGED, 0, reinterpret_cast<LPARAM>(m_hWnd));
    }
}

BOOL CZavuCalendarBar::OnSendCommand(const COleDateTime& date) {
    const CZavuPopupMenu* const popup = GetPopup();
    // In a popup the button that opened it takes the date, and with TRUE passes it on to the
    // command's other buttons and bars. `InvokeCommand` may end the popup and this bar with it, so
    // no member may be used after it.
    if (auto* const opener = popup ? dynamic_cast<CZavuCalendarMenuButton*>(popup->pParentBtn) : nullptr) {
        opener->SetDate(date, TRUE);
        InvokeCommand(opener->nCommandId, opener);
        return TRUE;
    }
    // FALSE is enough here, since the loop itself reaches the command's buttons.
    for (CZavuCalendarMenuButton* const button : ButtonsOfCommand<CZavuCalendarMenuButton>(m_nCommandId)) {
        button->SetDate(date, FALSE);
    }
    // Set here as well, because the command may have no button at all whose `SetDate` would do it.
    CZavuCalendarMenuButton::DatesByCommand[m_nCommandId] = date;
    if (const CWnd* const owner = GetOwner()) {
        owner->SendMessage(WM_COMMAND, m_nCommandId);
    }
    return TRUE;
}

void CZavuCalendarBar::Serialize(CArchive& archive) {
    CZavuToolBar::Serialize(archive);
    if (archive.IsStoring()) {
        // The reading below must keep this order. Neither date nor style is written here.
        archive << m_bNotify << m_nCommandId;
        return;
    }
    archive >> m_bNotify >> m_nCommandId;
    m_wndCalendar.RecalcLayout();
}
