/*
 * Keeps a span of whole days shown in cells and moves the current day and the selection through
 * it. Page keys, and arrow keys whose target is not shown, go through OnVScroll, which shifts the
 * range, the current day and both ends of the selection by the same number of days and then
 * queries the appointments. SetSelection clamps to the range, so the range has to be set before
 * the selection. AdjustAppointments fills the cells afresh from what the derived view lists.
 */
#include "uilib/planner/views/PlannerViewWeeks.h"

#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/themes/VisualManager.h"

using dates::kDaysPerWeek;

void CZavuPlannerViewWeeks::ActivateWithSelection(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) {
    SetSelection(former ? former->GetSelectionStart() : m_dtDate, former ? former->GetSelectionEnd() : m_dtDate, FALSE);
    CZavuPlannerView::OnActivate(planner, nullptr);
}

void CZavuPlannerViewWeeks::SetSelection(const COleDateTime& anchor, const COleDateTime& end, BOOL redraw) {
    // Both ends are clamped to the shown days, then widened to whole days in the direction of the
    // selection. With days 100 to 106 shown, an anchor on 103 and an end on 98 become the end of
    // day 103 and the start of day 100, so both days are covered although the selection runs
    // backwards.
    const int lastDay = FirstDay() + GetDayCount() - 1;
    const int from = std::clamp(dates::Day(anchor), FirstDay(), lastDay);
    const int to = std::clamp(dates::Day(end), FirstDay(), lastDay);
    CZavuPlannerView::SetSelection(from <= to ? dates::At(from) : dates::EndOf(from),
                                   from <= to ? dates::EndOf(to) : dates::At(to), redraw);
}

void CZavuPlannerViewWeeks::SetDrawTimeFinish(BOOL draw) {
    if (std::exchange(m_bDrawTimeFinish, draw) != draw) {
        AdjustLayout();
    }
}

void CZavuPlannerViewWeeks::SetDrawTimeAsIcons(BOOL draw) {
    if (std::exchange(m_bDrawTimeAsIcons, draw) != draw) {
        AdjustLayout();
    }
}

// ---- the layout ----

void CZavuPlannerViewWeeks::AdjustAppointments() {
    BeginPlacing();
    if (!HasDayRects()) {
        return;
    }
    const CZavuAppointments listed = Listed();
    // The reset covers all that is listed, not just what Remaining passes on to be placed.
    for (CZavuAppointment* const appointment : listed) {
        appointment->ResetDraw();
    }
    const CSize sign = HasDrawFlag(ZAVU_PLANNER_DRAW_NO_UP_DOWN) ? CSize() : m_pPlannerCtrl->GetImageSize();
    int day = FirstDay();
    // PlaceInCells is called once, while day is still the first day; after that, day advances in
    // step with the areas, which therefore have to come in the order of the days.
    for (const CRect& area : Layout().PlaceInCells(Remaining(listed), day, DayRects(), sign)) {
        CheckVisibleAppointments(dates::At(day++), area, TRUE);
    }
    CheckVisibleUpDownIcons(TRUE);
}

void CZavuPlannerViewWeeks::AddUpDownRect(BYTE hidden, const CRect& box) {
    if (hidden != 0) {
        m_arDownRects.emplace_back(box.BottomRight() - m_pPlannerCtrl->GetImageSize(), box.BottomRight());
    }
}

void CZavuPlannerViewWeeks::DrawLinesBetweenDays(CDC* dc) {
    const COLORREF color = CZavuVisualManager::GetInstance()->GetPlannerSeparatorColor(this);
    for (const CRect& line : Layout().LinesBetween(DayRects(), m_rectView)) {
        dc->FillSolidRect(&line, color);
    }
}

int CZavuPlannerViewWeeks::HitTestArea(const CPoint& point) const {
    const int area = CZavuPlannerView::HitTestArea(point);
    // A cell is looked up just for plain client hits; other results of the base class pass
    // through. With a cell top of 40 and a row height of 20, y = 59 is the caption and y = 60 is
    // not.
    const int index = area == ZAVU_PLANNER_HT_CLIENT ? DayIndexAt(point) : -1;
    return index >= 0 && point.y < m_arDayRects[index].top + m_nRowHeight ? ZAVU_PLANNER_HT_DAY_CAPTION : area;
}

BOOL CZavuPlannerViewWeeks::CanCaptureAppointment(int hitTest) const {
    return hitTest >= ZAVU_PLANNER_HT_APPOINTMENT_LEFT && CZavuPlannerView::CanCaptureAppointment(hitTest);
}

// ---- scrolling and keys ----

/// Time has no ends: the thumb starts in the middle, and goes back there when it runs off the bar.
void CZavuPlannerViewWeeks::AdjustScrollSizes() {
    constexpr int kPages = 50;
    // One week per page gives a total of 50 and a middle of 25; four weeks give 200 and 100. A
    // changed page size also resets the thumb, because the old position was counted on another
    // scale.
    const bool isNew = m_Scroll.page != m_nWeeksPerPage;
    m_Scroll.page = m_nWeeksPerPage;
    m_Scroll.total = kPages * m_nWeeksPerPage;
    if (isNew || m_Scroll.position < 0 || m_Scroll.position > m_Scroll.LastPosition()) {
        m_Scroll.position = m_Scroll.total / 2;
    }
    CZavuPlannerView::AdjustScrollSizes();
}

BOOL CZavuPlannerViewWeeks::OnVScroll(UINT code, UINT position, CScrollBar* bar) {
    // One step of the bar is a week: from 25 to 27 is 14 days. The edge that leads the movement is
    // tested before anything changes, so a refused scroll leaves the state as it was, and callers
    // can rely on FALSE for that.
    const int target = m_Scroll.After(code, position);
    const int days = (target - m_Scroll.position) * kDaysPerWeek;
    if (days == 0 || !dates::IsValid(dates::AddDays(days < 0 ? m_dtDateStart : m_dtDateEnd, days))) {
        return FALSE;
    }
    m_Scroll.position = target;
    m_dtDate = dates::AddDays(m_dtDate, days);
    // The range moves before the selection, which SetSelection would otherwise clamp to the days
    // that are being left.
    SetRange(FirstDay() + days, GetDayCount());
    SetSelection(dates::AddDays(m_dtSelection[0], days), dates::AddDays(m_dtSelection[1], days), FALSE);
    QueryAppointments();
    return CZavuPlannerView::OnVScroll(code, position, bar);
}

BOOL CZavuPlannerViewWeeks::OnKeyDown(UINT key, UINT, UINT) {
    if (CancelResize()) {
        return TRUE;
    }
    const bool extend = ::GetKeyState(VK_SHIFT) < 0;
    const int current = dates::Day(m_dtDate);
    const int weekStart = dates::WeekStart(current, FirstWeekday());
    switch (key) {
        case VK_PRIOR:
        case VK_NEXT:
            OnVScroll(key == VK_PRIOR ? SB_PAGEUP : SB_PAGEDOWN, 0, nullptr);
            // OnVScroll has shifted the whole selection; this narrows it to the current day.
            SetSelection(m_dtDate, m_dtDate);
            return TRUE;
        case VK_HOME:
            m_dtDate = dates::At(weekStart);
            // The old day is needed after m_dtDate has been overwritten, hence the copy in
            // current. With Shift, day 103 in a week that starts on 100 gives a selection from 100
            // to 103.
            SetSelection(m_dtDate, dates::At(extend ? current : weekStart));
            return TRUE;
        case VK_END:
            SetCurrentDay(extend ? m_dtSelection[1] : dates::At(weekStart + kDaysPerWeek - 1));
            SetSelection(m_dtDate, dates::At(weekStart + kDaysPerWeek - 1));
            return TRUE;
        case VK_LEFT:
        case VK_RIGHT:
        case VK_UP:
        case VK_DOWN:
            // The step starts from the moving end of the selection, not from m_dtDate, so that
            // repeated Shift and arrow keys carry on from where the last one stopped.
            MoveSelection(NeighbourOf(dates::Day(m_dtSelection[1]), key), extend);
            return TRUE;
        default:
            return FALSE;
    }
}

void CZavuPlannerViewWeeks::MoveSelection(int day, bool extend) {
    const COleDateTime date = dates::At(day);
    if (!IsShown(date)) {
        if (!OnVScroll(day < FirstDay() ? SB_LINEUP : SB_LINEDOWN, 0, nullptr)) {
            return;
        }
        // The scroll has shifted the anchor as well, so it no longer marks the day where the user
        // began. The selection starts anew on the target day.
        extend = false;
    }
    m_dtDate = extend ? std::min(m_dtDate, date) : date;
    SetSelection(extend ? m_dtSelection[0] : date, date);
}
