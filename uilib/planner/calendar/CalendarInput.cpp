// The month calendar's selection and navigation, and how mouse, keys and drops change them.

#include <algorithm>
#include <vector>

#include "platform/windows/input/MousePress.h"
#include "platform/windows/input/ReadingDirection.h"
#include "uilib/foundation/Cursor.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/calendar/MonthPickerWnd.h"
#include "uilib/planner/calendar/res/resource.h"

namespace {

using dates::kDaysPerWeek;

// Identifies the timer that repeats a held arrow: PressArrow starts it, OnTimer tells it from
// kClockTimer by this number, and EndTracking stops it.
constexpr UINT_PTR kRepeatTimer = 1;
constexpr UINT kSlowRepeat = 300;
constexpr UINT kFastRepeat = 100;
// Counts timer steps, not the step made by the press itself. Ten repeats come 300 ms apart, and
// the eleventh switches the timer to 100 ms.
constexpr int kSlowSteps = 11;
// MoveSelectionIntoView takes a selection of five days from the first column on for a week, just
// like one of seven.
constexpr int kWorkDays = 5;

/// All other keys are for the program and the dialog around.
bool MovesInPlanner(WPARAM key) {
    constexpr WPARAM kKeys[] = {VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_HOME, VK_END, VK_PRIOR, VK_NEXT};
    // GetKeyState is negative while the key is down, so combinations with Ctrl are not passed on
    // to the planner.
    return ::GetKeyState(VK_CONTROL) >= 0 && std::ranges::find(kKeys, key) != std::end(kKeys);
}

}  // namespace

// ---- the selection ----

void CZavuCalendar::SelectDate(const COleDateTime& date, BOOL add, BOOL notify, BOOL redraw) {
    if (!IsAllowed(date)) {
        return;
    }
    // With single selection a wish to add becomes a replacement, so callers such as OnLButtonUp
    // may pass TRUE in either mode.
    add = add && m_bMultipleSelection;
    const bool isInView = IsShown(date) && !(m_nMonths > 0 && RectOfMonth(dates::MonthOf(date)).IsRectEmpty());
    // The date is selected already and nothing else has to go, so there is no change to report; at
    // most its month is brought into view. Without add this holds just for a sole selection, since
    // otherwise the other days must still be dropped.
    if (IsDateSelected(date) && (add || m_Selected.GetCount() == 1)) {
        if (!isInView) {
            ShowMonthOf(date);
        }
        return;
    }
    // Taken before the map is emptied, because the cell of the former day has to be redrawn as
    // well. If several days are dropped, two cells are not enough and the whole area of the months
    // is redrawn.
    const COleDateTime former = add ? COleDateTime() : GetDate();
    const bool dropsMany = !add && m_Selected.GetCount() > 1;
    if (!add) {
        m_Selected.RemoveAll();
    }
    // The map is keyed by exact DATE values, so the time of day is cut off before a day goes in.
    m_Selected[dates::Midnight(date).m_dt] = true;

    if (!isInView) {
        ShowMonthOf(date);
    } else if (redraw && dropsMany) {
        RedrawNow(&m_rectMonths);
    } else if (redraw) {
        RedrawDate(former);
        RedrawDate(date);
    }
    m_bSelectionChanged = true;
    // Comes last because the receiver may destroy the calendar; no member may be touched after it.
    if (notify) {
        OnSelectionChanged();
    }
}

// Sets the month directly instead of through Navigate, which would move the selection along with
// the view.
void CZavuCalendar::ShowMonthOf(const COleDateTime& date) {
    m_nFirstMonth = dates::MonthOf(date);
    RecalcLayout();
}

// Answers 0.0 if nothing is selected; SetSelectedDates tests for that with dates::IsSet.
COleDateTime CZavuCalendar::GetDate() const {
    return m_Selected.IsEmpty() ? 0.0 : m_Selected.PGetFirstAssoc()->key;
}

void CZavuCalendar::UnselectDate(const COleDateTime& date, BOOL notify, BOOL redraw) {
    if (!m_Selected.RemoveKey(date.m_dt)) {
        return;
    }
    m_bSelectionChanged = true;
    if (redraw) {
        RedrawDate(date);
    }
    if (notify) {
        OnSelectionChanged();
    }
}

void CZavuCalendar::ClearSelectedDates(BOOL notify, BOOL redraw) {
    if (m_Selected.IsEmpty()) {
        return;
    }
    m_Selected.RemoveAll();
    m_bSelectionChanged = true;
    if (redraw) {
        RedrawNow(&m_rectMonths);
    }
    if (notify) {
        OnSelectionChanged();
    }
}

// Replaces the selection, and does nothing in single selection. The values become keys as they
// are, so they should be midnights; duplicates fall together and an empty list clears the
// selection. Unlike SelectDate, it reports a change even if the days are the same as before.
void CZavuCalendar::SetSelectedDates(const CList<DATE>& days, BOOL notify, BOOL redraw) {
    if (!m_bMultipleSelection) {
        return;
    }
    m_Selected.RemoveAll();
    for (const DATE day : days) {
        m_Selected[day] = true;
    }
    m_bSelectionChanged = true;
    if (const COleDateTime first = GetDate(); dates::IsSet(first) && !IsShown(first)) {
        m_nFirstMonth = dates::MonthOf(first);
        RecalcLayout(redraw);
    } else if (redraw) {
        RedrawNow(&m_rectMonths);
    }
    if (notify) {
        OnSelectionChanged();
    }
}

// Appends to the list without emptying it first, so callers pass a fresh one.
void CZavuCalendar::GetSelectedDates(CList<DATE>& days) const {
    for (const auto* pair = m_Selected.PGetFirstAssoc(); pair; pair = m_Selected.PGetNextAssoc(pair)) {
        days.AddTail(pair->key);
    }
}

// Compares the exact value: a date with a time of day does not match the midnight that SelectDate
// stored.
BOOL CZavuCalendar::IsDateSelected(const COleDateTime& date) const {
    return m_Selected.PLookup(date.m_dt) != nullptr;
}

// Moves the selected days by the same span and holds them within the limits. Days pushed against a
// limit fall together: with 10 May as the earliest, 11, 12 and 13 May moved back by three days
// leave 10 May alone. The days are copied first, as the map is emptied before it is refilled.
void CZavuCalendar::ShiftSelection(const COleDateTimeSpan& span) {
    if (m_Selected.IsEmpty()) {
        return;
    }
    CList<DATE> days;
    GetSelectedDates(days);
    m_Selected.RemoveAll();
    const std::int64_t earliest = dates::Seconds(dates::Midnight(m_dtMin));
    for (const COleDateTime day : days) {
        const std::int64_t moved = std::max(dates::Seconds(day) + dates::Seconds(span), earliest);
        m_Selected[(moved > dates::Seconds(m_dtMax) ? dates::Midnight(m_dtMax) : dates::FromSeconds(moved)).m_dt] =
            true;
    }
    m_bSelectionChanged = true;
    if (m_hWnd) {
        // Merely invalidates, so that Navigate can paint the new months and the moved selection in
        // one go.
        InvalidateRect(&m_rectMonths);
    }
    OnSelectionChanged();
}

// Tells a parent that is a CZavuCalendarHost directly, and otherwise sends the owner a message.
// Either call returns after the receiver has acted, and by then the calendar may be destroyed, so
// callers must not use members afterwards without checking.
void CZavuCalendar::OnSelectionChanged() {
    if (!m_hWnd) {
        return;
    }
    if (auto* const host = dynamic_cast<CZavuCalendarHost*>(GetParent())) {
        host->OnSelectionChanged();
    } else if (const CWnd* const owner = GetOwner()) {
        owner->SendMessage(ROVA_CALENDAR_ON_SELCHANGED, 0, reinterpret_cast<LPARAM>(m_hWnd));
    }
}

// ---- navigation ----

void CZavuCalendar::GoToPrevMonth() {
    Navigate(std::max(m_nFirstMonth - 1, dates::MonthOf(m_dtMin)));
}

void CZavuCalendar::GoToNextMonth() {
    // The first month may advance as far as the month of m_dtMax; OnDrawMonth leaves months
    // outside the limits blank.
    Navigate(std::min(m_nFirstMonth + 1, dates::MonthOf(m_dtMax)));
}

// Positive steps go back, negative ones forward. The months are turned one by one, and since a
// step can move the selection and so notify the owner, the weak pointer is checked before the
// next.
void CZavuCalendar::ScrollMonths(int steps) {
    const CZavuWeakPtr self(this);
    for (int step = 0; step < std::abs(steps) && self; ++step) {
        steps < 0 ? GoToNextMonth() : GoToPrevMonth();
    }
}

void CZavuCalendar::GoToMonth(int year, int month) {
    // Blank months may stand in front, as long as one within the limits is in view.
    const int earliest =
        std::max(dates::MonthOf(m_dtMin) - std::max(m_nMonths - 1, 0), dates::MonthOf(dates::kFirstDay));
    // With March 2020 as the earliest month and three months in view, the first may be January
    // 2020, which leaves March as the last. A request for an earlier month ends at January, one
    // past m_dtMax at the month of that limit.
    const int first = std::max(earliest, std::min(dates::Month(year, month), dates::MonthOf(m_dtMax)));
    if (first != m_nFirstMonth) {
        Navigate(first);
    }
}

// Without a window just the month is stored. Otherwise the handle is kept in a local, since
// telling the owner of a moved selection may destroy the object, and painting waits until the
// selection has moved.
void CZavuCalendar::Navigate(int month) {
    m_nFirstMonth = month;
    const HWND self = m_hWnd;
    if (!self) {
        return;
    }
    RecalcLayout(FALSE);
    InvalidateRect(&m_rectMonths);
    MoveSelectionIntoView();
    ::UpdateWindow(self);  // the owner, told of the selection, may have destroyed the calendar
}

/// A day keeps its number, and a week its row.
void CZavuCalendar::MoveSelectionIntoView() {
    if (m_Selected.IsEmpty()) {
        return;
    }
    CList<DATE> days;
    GetSelectedDates(days);
    // Starts out reversed, so that the first day compared sets both ends.
    DayRange selected{dates::kLastDay, dates::kFirstDay};
    for (const COleDateTime day : days) {
        selected = {std::min(selected.first, dates::Day(day)), std::max(selected.last, dates::Day(day))};
    }
    const int length = selected.last - selected.first + 1;
    // A selection is moved as weeks if it starts in the first column and spans five days or at
    // least seven, counted from first to last with gaps included.
    const bool isWeeks = m_bWeekSelection && m_bMultipleSelection &&
                         dates::Column(selected.first, m_nFirstWeekday) == 0 &&
                         (length >= kDaysPerWeek || length == kWorkDays);
    if (!isWeeks) {
        // Otherwise the day from GetDate decides alone whether and how far to move; the other
        // selected days go the same distance.
        selected.first = selected.last = dates::Day(GetDate());
    }
    const bool isBefore = selected.first < dates::Day(m_dtFirstShown);
    if (!isBefore && selected.last <= dates::Day(m_dtLastShown)) {
        return;
    }

    // The selection goes to the nearer edge: if it lies before the view, to the first month shown,
    // otherwise to the last. With month 10 first and three in view, that is 10 or 12.
    const int month = isBefore ? m_nFirstMonth : m_nFirstMonth + m_nMonths - 1;
    const auto firstRowOf = [&](int of) { return dates::WeekStart(dates::FirstDayOf(of), m_nFirstWeekday); };
    int moved = dates::DayIn(month, dates::DayOfMonth(selected.first));
    if (isWeeks && length > kDaysPerWeek) {
        moved = firstRowOf(month);
    } else if (isWeeks) {
        // Not every month has a sixth row.
        const int lastRow = dates::WeekStart(dates::FirstDayOf(month + 1) - 1, m_nFirstWeekday);
        // With weeks from Monday, the week of 15 May 2023 starts 14 days after the first row of
        // May. June's first row starts on 29 May, so the week moves to 12 June. The sixth row of
        // July, 31 July, would land on 4 September and is held at 28 August, the last row of
        // August.
        moved = std::min(selected.first - firstRowOf(dates::MonthOf(selected.first)) + firstRowOf(month), lastRow);
    }
    ShiftSelection(COleDateTimeSpan(moved - selected.first, 0, 0, 0));
}

// ---- the mouse ----

BOOL CZavuCalendar::OnSetCursor(CWnd* window, UINT hitTest, UINT message) {
    if (!m_bWeekNumbers || !m_bMultipleSelection || !dates::IsSet(HitTestWeek(CursorIn(*this), TRUE))) {
        return CWnd::OnSetCursor(window, hitTest, message);
    }
    // The reference reaches into the global data, so the cursor is loaded once and then shared by
    // the calendars.
    HCURSOR& cursor = GlobalData().hcurCalendarHot;
    if (!cursor) {
        cursor = ::LoadCursor(ZavuModule(), MAKEINTRESOURCE(IDC_ZAVU_WEEK));
    }
    ::SetCursor(cursor);
    return TRUE;
}

void CZavuCalendar::OnLButtonDown(UINT flags, CPoint point) {
    // Cleared at the start, so that the release reports what this press has changed and nothing
    // earlier.
    m_bSelectionChanged = false;
    if (!windows::FocusByPress(*this, *this)) {
        return;
    }
    m_press.Begin(*this);
    CRect caption;
    // The arrows are tested before the caption and win where the two overlap.
    if (m_rectPrev.PtInRect(point) || m_rectNext.PtInRect(point)) {
        PressArrow(m_rectPrev.PtInRect(point) ? -1 : 1);
    } else if (const int index = HitTestMonthCaption(point, caption); index >= 0) {
        ClientToScreen(&caption);
        auto* const list = new CZavuMonthPickerWnd(this, index);
        // m_pMonthList is not set until Create returns. The flag covers that time, or OnKillFocus
        // would close the pop-up when the list takes the focus.
        m_bOpeningMonthList = true;
        m_pMonthList = list->Create(caption.CenterPoint()) ? list : nullptr;
        m_bOpeningMonthList = false;
    } else {
        PressDay(flags, point);
    }
}

void CZavuCalendar::PressArrow(int direction) {
    m_HeldArrow = HeldArrow{direction};
    SetTimer(kRepeatTimer, kSlowRepeat);
    // The first step is made at once and the timer adds the rest. It comes last because turning
    // the month may destroy the calendar.
    ScrollMonths(-direction);
}

void CZavuCalendar::PressDay(UINT flags, CPoint point) {
    const COleDateTime week = m_bWeekNumbers && m_bMultipleSelection ? HitTestWeek(point, TRUE) : COleDateTime();
    int neighbour = 0;
    const COleDateTime day = dates::IsSet(week) ? week : HitTestDay(point, neighbour);
    m_Drag.reset();
    if (!dates::IsSet(day)) {
        return;
    }
    // A press on a day of a neighbouring month turns to that month and selects the day, but starts
    // no drag, so the release does not pass it to TellChosen.
    if (neighbour != 0) {
        const CZavuWeakPtr self(this);
        ScrollMonths(-neighbour);
        if (self) {
            SelectDate(day);
        }
        return;
    }
    m_Drag = Drag{dates::Day(day), dates::Day(day), dates::IsSet(week), {}};
    if (!m_bMultipleSelection) {
        SelectDate(day);
        return;
    }
    // Without Ctrl the old selection makes way, but is kept in the drag for CancelTracking to put
    // back. With Ctrl it stays in the map and the drag will toggle days in it. Until CommitDrag,
    // the dragged range exists just in m_Drag, and DrawDays lays it over the selection.
    if ((flags & MK_CONTROL) == 0) {
        CList<DATE> selected;
        GetSelectedDates(selected);
        m_Drag->former.assign(selected.begin(), selected.end());
        m_bSelectionChanged = true;
        ClearSelectedDates(FALSE, FALSE);
    }
    RedrawNow(&m_rectMonths);
}

void CZavuCalendar::OnMouseMove(UINT flags, CPoint point) {
    if ((flags & MK_LBUTTON) == 0 || !m_Drag || !m_bMultipleSelection) {
        return;
    }
    const COleDateTime day = DayUnder(point, *m_Drag);
    // Beside the days the range keeps its last end, and movement within the same day costs no
    // redraw.
    if (dates::IsSet(day) && dates::Day(day) != m_Drag->end) {
        m_Drag->end = dates::Day(day);
        RedrawNow(&m_rectMonths);
    }
}

COleDateTime CZavuCalendar::DayUnder(CPoint point, const Drag& drag) const {
    return drag.byWeeks ? HitTestWeek(point, FALSE) : HitTestMonthDay(point);
}

// Answers the range with both ends included, whichever way the mouse went. Under week selection,
// ends seven or more days apart widen to full weeks: 10 to 17 May 2023 becomes 8 to 21 May if
// weeks start on Monday, while 10 to 16 May stays as it is.
CZavuCalendar::DayRange CZavuCalendar::DraggedDays(const Drag& drag) const {
    const auto [first, last] = std::minmax(drag.anchor, drag.end);
    if (drag.byWeeks || (m_bWeekSelection && last - first >= kDaysPerWeek)) {
        return {dates::WeekStart(first, m_nFirstWeekday), dates::WeekStart(last, m_nFirstWeekday) + kDaysPerWeek - 1};
    }
    return {first, last};
}

void CZavuCalendar::CommitDrag(const Drag& drag, bool toggle) {
    const DayRange range = DraggedDays(drag);
    for (int number = range.first; number <= range.last; ++number) {
        const COleDateTime day = dates::At(number);
        // Ctrl flips each day on its own, so a range across a partly selected stretch inverts it.
        // Writing to the map directly avoids the scrolling and notifying that SelectDate would do.
        if (toggle && IsDateSelected(day)) {
            m_Selected.RemoveKey(day.m_dt);
        } else if (IsAllowed(day)) {
            // A week may reach into a month that is not shown; the months stay under the mouse all the same.
            m_Selected[day.m_dt] = true;
        }
    }
    m_bSelectionChanged = true;
    RedrawNow(&m_rectMonths);
}

void CZavuCalendar::OnLButtonUp(UINT flags, CPoint point) {
    // The drag is taken out before EndTracking: should the end of the press change the capture,
    // CancelTracking then finds no drag to undo.
    const std::optional<Drag> drag = std::exchange(m_Drag, std::nullopt);
    const COleDateTime released = drag ? DayUnder(point, *drag) : COleDateTime();
    EndTracking();
    if (drag && m_bMultipleSelection) {
        CommitDrag(*drag, (flags & MK_CONTROL) != 0);
    } else if (drag) {
        SelectDate(dates::At(drag->anchor), TRUE, FALSE);
    }

    const CZavuWeakPtr self(this);
    // One message covers the whole drag. The receiver may destroy the calendar, hence the weak
    // pointer checked next.
    if (std::exchange(m_bSelectionChanged, false) && m_bMultipleSelection) {
        OnSelectionChanged();
    }
    // Whoever lets go beside the day has not chosen it.
    if (!self || !drag || drag->anchor != drag->end || !dates::IsSet(released) || dates::Day(released) != drag->end) {
        return;
    }
    TellChosen(dates::At(drag->end));
}

void CZavuCalendar::TellChosen(const COleDateTime& day) {
    if (auto* const host = dynamic_cast<CZavuCalendarHost*>(GetParent())) {
        host->OnSendCommand(day);
    } else {
        CloseAsPopup(day);
    }
}

/// The frame around today follows the clock.
void CZavuCalendar::OnTimeChange() {
    // Redraws just when the day has changed, not at each tick of the clock timer.
    if (const int today = dates::Today(); std::exchange(m_nToday, today) != today) {
        RedrawNow();
    }
}

void CZavuCalendar::OnTimer(UINT_PTR id) {
    if (id == kClockTimer) {
        OnTimeChange();
        return;
    }
    // KillTimer does not remove a tick that is already queued, so the held arrow is checked as
    // well as the timer's number.
    if (id != kRepeatTimer || !m_HeldArrow) {
        CWnd::OnTimer(id);
        return;
    }
    // Off the arrow the repeat pauses without counting a step; the timer runs on, and coming back
    // resumes it.
    if (!(m_HeldArrow->direction < 0 ? m_rectPrev : m_rectNext).PtInRect(CursorIn(*this))) {
        return;
    }
    if (++m_HeldArrow->steps == kSlowSteps) {
        SetTimer(kRepeatTimer, kFastRepeat);
    }
    ScrollMonths(-m_HeldArrow->direction);
}

BOOL CZavuCalendar::OnMouseWheel(UINT, short delta, CPoint) {
    const int steps = -m_Wheel.TurnNotches(delta);
    ScrollMonths(steps);
    return steps != 0;
}

// Shared end of a release and a cancellation. It leaves m_Drag alone, which both callers have
// taken out beforehand.
void CZavuCalendar::EndTracking() {
    m_HeldArrow.reset();
    KillTimer(kRepeatTimer);
    m_press.End();
}

/// What was selected before a drag is so again.
void CZavuCalendar::CancelTracking() {
    // The drag itself never entered the map, so adding the former days back is enough. With single
    // selection there are none, and the day selected by the press stays. The exchange makes a
    // second call, as from OnCaptureChanged, harmless to the selection.
    if (const std::optional<Drag> drag = std::exchange(m_Drag, std::nullopt)) {
        for (const DATE day : drag->former) {
            m_Selected[day] = true;
        }
        m_bSelectionChanged = false;
        RedrawNow(&m_rectMonths);
    }
    EndTracking();
}

void CZavuCalendar::OnCancelMode() {
    CancelTracking();
    CWnd::OnCancelMode();
}

void CZavuCalendar::OnCaptureChanged(CWnd* next) {
    if (next != this) {
        CancelTracking();
    }
}

// ---- as a pop-up ----

/// The calendar may be gone afterwards.
void CZavuCalendar::CloseAsPopup(const COleDateTime& date) {
    // Closing takes the focus away, which would ask the owner a second time.
    const HWND window = std::exchange(m_hwndPopupOwner, nullptr);
    if (auto* const owner = dynamic_cast<CZavuCalendarOwner*>(FromHandlePermanent(window))) {
        owner->CloseCalendarPopup(date);
    }
}

bool CZavuCalendar::TakePopupKey(WPARAM key) {
    if (key == VK_ESCAPE || key == VK_RETURN) {
        CloseAsPopup(key == VK_RETURN ? GetDate() : COleDateTime());
        return true;
    }
    const UINT arrow = InReadingDirection(*this, static_cast<UINT>(key));
    const int days = arrow == VK_LEFT    ? -1
                     : arrow == VK_RIGHT ? 1
                     : arrow == VK_UP    ? -kDaysPerWeek
                     : arrow == VK_DOWN  ? kDaysPerWeek
                                         : 0;
    if (days != 0) {
        // The owner is not notified while the arrows move the day; it gets the date when Enter
        // closes the pop-up. An arrow counts as taken even if SelectDate refuses the day.
        SelectDate(dates::AddDays(GetDate(), days), FALSE, FALSE);
    }
    return days != 0;
}

void CZavuCalendar::OnKillFocus(CWnd* next) {
    CWnd::OnKillFocus(next);
    // The month list and the today button belong to the pop-up, so losing the focus to them does
    // not close it.
    if (!m_bOpeningMonthList && !m_pMonthList && next != &m_btnToday) {
        CloseAsPopup({});
    }
}

void CZavuCalendar::OnToday() {
    SetFocus();
    const COleDateTime today = dates::At(dates::Today());
    if (!IsShown(today)) {
        m_nFirstMonth = dates::MonthOf(today);
        RecalcLayout();
    }
    CloseAsPopup(today);
}

BOOL CZavuCalendar::PreTranslateMessage(MSG* message) {
    const bool isForButton = m_btnToday.m_hWnd && message->hwnd == m_btnToday.m_hWnd;
    if (message->message == WM_KEYDOWN && m_hwndPopupOwner && TakePopupKey(message->wParam)) {
        return TRUE;
    }
    // Leaves out the space and the control characters below it, such as those of Enter, Escape and
    // Tab.
    if (message->message == WM_CHAR && m_hwndPopupOwner && message->wParam > u' ') {
        // Whoever types the date instead goes on in the field.
        const HWND field = m_hwndPopupOwner;
        // Closing clears m_hwndPopupOwner and may delete the calendar, so the lines after it use
        // just the local handle and the message.
        CloseAsPopup({});
        ::SendMessage(field, WM_CHAR, message->wParam, message->lParam);
        return TRUE;
    }
    if (message->message == WM_KEYDOWN && m_pClient && m_pClient->GetKeyWindow() && MovesInPlanner(message->wParam)) {
        ::SendMessage(m_pClient->GetKeyWindow(), WM_KEYDOWN, message->wParam, message->lParam);
        return TRUE;
    }
    // Windows further up must not take a press in the pop-up for one outside of what they have open.
    if (message->message == WM_LBUTTONDOWN && m_hwndPopupOwner && (message->hwnd == m_hWnd || isForButton)) {
        ::SendMessage(message->hwnd, WM_LBUTTONDOWN, message->wParam, message->lParam);
        return TRUE;
    }
    // The press gave the button the focus, but a release beside it is no click and OnToday does
    // not run, so the focus is fetched back here.
    if (message->message == WM_LBUTTONUP && isForButton) {
        CRect button;
        m_btnToday.GetClientRect(&button);
        if (!button.PtInRect(CPoint(message->lParam))) {
            SetFocus();
        }
    }
    return CWnd::PreTranslateMessage(message);
}

// ---- appointments that are dragged here ----

DROPEFFECT CZavuCalendar::OnDragEnter(COleDataObject* data, DWORD keyState, CPoint point) {
    // Emptied without drawing: DrawDragRect inverts pixels, so erasing a frame that is no longer
    // on the screen would paint one.
    m_rectDropFrame.SetRectEmpty();
    return OnDragOver(data, keyState, point);
}

DROPEFFECT CZavuCalendar::OnDragOver(COleDataObject* data, DWORD keyState, CPoint point) {
    CRect cell;
    int neighbour = 0;
    if (!m_pClient || !m_pClient->CanDropOnCalendar(data) || !dates::IsSet(HitTestDay(point, neighbour, &cell)) ||
        neighbour != 0) {
        ShowDropFrame({});
        return DROPEFFECT_NONE;
    }
    ShowDropFrame(cell);
    return (keyState & MK_CONTROL) ? DROPEFFECT_COPY : DROPEFFECT_MOVE;
}

void CZavuCalendar::OnDragLeave() {
    ShowDropFrame({});
}

BOOL CZavuCalendar::OnDrop(COleDataObject* data, DROPEFFECT effect, CPoint point) {
    // The frame is removed before the planner acts on the drop and the picture under it can
    // change.
    OnDragLeave();
    const COleDateTime day = HitTestMonthDay(point);
    return m_pClient && (effect == DROPEFFECT_MOVE || effect == DROPEFFECT_COPY) && dates::IsSet(day) &&
           m_pClient->OnDropToCalendar(data, effect, day);
}
