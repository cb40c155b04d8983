// What mouse, keys and drags do in days with rows of time.

#include <algorithm>

#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/views/PlannerViewDay.h"

namespace {

using dates::kMinutesPerHour;
using dates::kSecondsPerMinute;

bool IsAboveRows(int area) {
    return area == ZAVU_PLANNER_HT_HEADER || area == ZAVU_PLANNER_HT_ALL_DAY ||
           area == ZAVU_PLANNER_HT_RESOURCE_CAPTION;
}

COleDateTime AtMinute(const COleDateTime& day, int minute) {
    return dates::At(dates::Day(day), minute * kSecondsPerMinute);
}

}  // namespace

// ---- the mouse ----

void CZavuPlannerViewDay::SelectDays(const COleDateTime& anchor, const COleDateTime& day) {
    const int from = dates::Day(anchor);
    const int to = dates::Day(day);
    from <= to ? SetSelection(dates::At(from), dates::EndOf(to)) : SetSelection(dates::EndOf(from), dates::At(to));
}

BOOL CZavuPlannerViewDay::OnLButtonDown(UINT flags, CPoint point) {
    if (!IsAboveRows(HitTest(point))) {
        return CZavuPlannerView::OnLButtonDown(flags, point);
    }
    ClearAppointmentSelection(FALSE);
    SetCurrentDay(GetDateFromPoint(point));
    SetCurrentResourceID(GetResourceFromPoint(point), FALSE, TRUE);
    SelectDays((flags & MK_SHIFT) ? m_dtSelection[0] : m_dtDate, m_dtDate);
    return TRUE;
}

BOOL CZavuPlannerViewDay::OnMouseMove(UINT flags, CPoint point) {
    if (!IsCaptured() || IsDragDrop() || IsResizing() || !IsAboveRows(HitTestArea(point))) {
        return CZavuPlannerView::OnMouseMove(flags, point);
    }
    if (const Spot spot = SpotAt(point); std::exchange(m_CaptureCurrent, spot) != spot) {
        SelectDays(m_dtCaptureAnchor, spot.date);
    }
    return TRUE;
}

BOOL CZavuPlannerViewDay::OnVScroll(UINT code, UINT position, CScrollBar* bar) {
    const bool isHeader = bar && m_bAttached && bar == m_pPlannerCtrl->GetHeaderScrollBarCtrl(SB_VERT);
    ScrollState& scroll = isHeader ? m_HeaderScroll : m_Scroll;
    const int target = std::clamp(scroll.After(code, position), 0, scroll.LastPosition());
    return std::exchange(scroll.position, target) != target && CZavuPlannerView::OnVScroll(code, position, bar);
}

void CZavuPlannerViewDay::EditAppointment(CZavuAppointment* appointment) {
    if (appointment && appointment->IsLong() && HasWindow() && !appointment->GetVisibleDrawRect().IsRectEmpty()) {
        appointment->OnEdit(m_pPlannerCtrl);
    } else {
        CZavuPlannerView::EditAppointment(appointment);
    }
}

// ---- drags ----

/// The captions count as the strip.
CZavuPlannerView::Spot CZavuPlannerViewDay::SpotAt(CPoint point) const {
    Spot spot = CZavuPlannerView::SpotAt(point);
    spot.area = point.y < m_rectView.top ? ZAVU_PLANNER_HT_ALL_DAY : ZAVU_PLANNER_HT_CLIENT;
    return spot;
}

void CZavuPlannerViewDay::AdaptDragged(std::span<const std::unique_ptr<CZavuAppointment>> dragged) const {
    const bool isInStrip = m_CaptureCurrent.area == ZAVU_PLANNER_HT_ALL_DAY;
    // What goes along with an appointment that stays in its area stays in its own. From elsewhere it isn't known which
    // one the mouse holds; bars that come to the hours together with meetings go along with these.
    const bool isInItsArea =
        IsDragDrop() ? m_CaptureStart.area == m_CaptureCurrent.area
                     : !isInStrip && !std::ranges::all_of(dragged, [](const auto& other) { return other->IsLong(); });
    for (const std::unique_ptr<CZavuAppointment>& appointment : dragged) {
        if (!isInItsArea && appointment->IsLong() != isInStrip) {
            appointment->SetAllDay(isInStrip);
            appointment->SetInterval(m_CaptureCurrent.date, m_CaptureCurrent.date);
        }
    }
}

// ---- keys ----

BOOL CZavuPlannerViewDay::OnKeyDown(UINT key, UINT, UINT) {
    if (CancelResize()) {
        return TRUE;
    }
    const bool extend = ::GetKeyState(VK_SHIFT) < 0;
    Ends ends{RowStart(m_dtSelection[0]), RowStart(m_dtSelection[1])};
    switch (key) {
        case VK_PRIOR:
        case VK_NEXT:
            ends.moving = AfterPageKey(key == VK_PRIOR, ends.moving);
            SetSelection(extend ? ends.anchor : ends.moving, ends.moving);
            return TRUE;
        case VK_HOME:
        case VK_END:
            // Days that were dragged over are ends too, but the current one is where the user is.
            ends.moving = AfterHomeOrEnd(key == VK_HOME, IsShown(m_dtDate) ? m_dtDate : ends.moving);
            SetSelection(extend ? ends.anchor : ends.moving, ends.moving);
            ScrollRowIntoView(ends.moving, key == VK_HOME ? Edge::Top : Edge::Bottom);
            return TRUE;
        case VK_LEFT:
        case VK_RIGHT:
            ShowMovedSelection(AfterSideKey(key == VK_LEFT, extend, ends));
            return TRUE;
        case VK_UP:
        case VK_DOWN:
            ShowMovedSelection(AfterVerticalKey(key == VK_UP, extend, ends));
            ScrollRowIntoView(m_dtSelection[1]);
            return TRUE;
        default:
            return FALSE;
    }
}

/// Scrolls, too. Where the rows cannot go further, the selection goes to their end.
COleDateTime CZavuPlannerViewDay::AfterPageKey(bool isUp, const COleDateTime& from) {
    const int first = GetFirstViewHour() * kMinutesPerHour;
    const int last = (GetLastViewHour() + 1) * kMinutesPerHour - MinutesPerRow();
    const int page =
        OnVScroll(isUp ? SB_PAGEUP : SB_PAGEDOWN, 0, nullptr) ? m_Scroll.page * MinutesPerRow() : dates::kMinutesPerDay;
    return AtMinute(from, std::clamp(dates::MinuteOfDay(from) + (isUp ? -page : page), first, last));
}

/// The first or the last row of the day's working hours.
COleDateTime CZavuPlannerViewDay::AfterHomeOrEnd(bool isHome, const COleDateTime& day) const {
    const int lastMinute = GetLastWorkingHour() * kMinutesPerHour + GetLastWorkingMinute() - MinutesPerRow();
    return isHome ? m_pPlannerCtrl->GetFirstWorkingSlot(day) : RowStart(AtMinute(day, std::max(lastMinute, 0)));
}

/// Negative when going back.
int CZavuPlannerViewDay::DaysPerPage(bool isBack) const {
    const COleDateTime start = isBack ? GetPrevDateStart() : GetNextDateStart();
    return dates::IsValid(start) ? dates::WholeDays(m_dtDateStart, start) : 0;
}

CZavuPlannerViewDay::Ends CZavuPlannerViewDay::AfterSideKey(bool isLeft, bool extend, Ends ends) const {
    const auto [earlier, later] = std::minmax(extend ? ends.moving : ends.anchor, ends.moving);
    const bool isAtEdge = isLeft ? IsSameDay(earlier, m_dtDateStart) : IsSameDay(later, m_dtDateEnd);
    const int days = isAtEdge ? DaysPerPage(isLeft) : isLeft ? -1 : 1;
    return {dates::AddDays(ends.anchor, extend && !isAtEdge ? 0 : days), dates::AddDays(ends.moving, days)};
}

CZavuPlannerViewDay::Ends CZavuPlannerViewDay::AfterVerticalKey(bool isUp, bool extend, Ends ends) const {
    const int first = GetFirstViewHour() * kMinutesPerHour;
    const int last = (GetLastViewHour() + 1) * kMinutesPerHour - MinutesPerRow();
    const int minute = dates::MinuteOfDay(ends.moving) + (isUp ? -MinutesPerRow() : MinutesPerRow());
    const bool leavesRange = isUp ? minute < first && IsSameDay(ends.moving, m_dtDateStart)
                                  : minute > last && IsSameDay(ends.moving, m_dtDateEnd);
    if (leavesRange && GetDayCount() > 1) {
        const COleDateTime paged = dates::AddDays(ends.moving, DaysPerPage(isUp));
        return {paged, paged};
    }
    const COleDateTime moved = AtMinute(ends.moving, std::clamp(minute, first, last));
    return {extend ? ends.anchor : moved, moved};
}

/// The range follows the end that moves.
void CZavuPlannerViewDay::ShowMovedSelection(const Ends& ends) {
    if (!dates::IsValid(ends.anchor) || !dates::IsValid(ends.moving)) {
        return;
    }
    SetCurrentDay(ends.moving);
    if (!IsShown(m_dtDate)) {
        SetRange(dates::Day(CalculateDateStart(m_dtDate)), GetDayCount());
        m_dtDate = std::clamp(m_dtDate, m_dtDateStart, dates::Midnight(m_dtDateEnd));
        QueryAppointments();
        AdjustLayout(FALSE);
    }
    SetSelection(ends.anchor, ends.moving);
}

void CZavuPlannerViewDay::ScrollRowIntoView(const COleDateTime& date, Edge edge) {
    const int row = std::max(dates::MinuteOfDay(date) / MinutesPerRow() - GetFirstViewHour() * RowsPerHour(), 0);
    const int lowest = row - std::max(m_Scroll.page, 1) + 1;
    const bool isSeen = m_Scroll.position >= lowest && m_Scroll.position <= row;
    const int position = isSeen || edge == Edge::Nearest ? std::clamp(m_Scroll.position, lowest, row)
                         : edge == Edge::Top             ? row
                                                         : std::max(lowest, 0);
    OnVScroll(SB_THUMBTRACK, static_cast<UINT>(position), nullptr);
}
