/*
 * Shows the first days of a week from Monday on, as many as the planner counts as working days.
 * Activation and SetDate both derive the range from a date, while paging moves the start by a full
 * week.
 */
#include "uilib/planner/views/PlannerViewWorkWeek.h"

#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"

IMPLEMENT_DYNCREATE(CZavuPlannerViewWorkWeek, CZavuPlannerViewDay)

CZavuPlannerViewWorkWeek::CZavuPlannerViewWorkWeek() {
    SetRange(0, CZavuPlannerManagerCtrl::kUsualWorkWeekDays);
}

void CZavuPlannerViewWorkWeek::OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) {
    // The date comes first, since the start of the range is computed from it.
    TakeDateFrom(former);
    SetRange(dates::Day(CalculateDateStart(m_dtDate)), planner ? planner->GetWorkWeekDays() : GetDayCount());
    ActivateOnWorkingRow(planner);
}

COleDateTime CZavuPlannerViewWorkWeek::CalculateDateStart(const COleDateTime& date) const {
    constexpr int kMonday = 2;
    return GetWeekStart(date, kMonday);
}

void CZavuPlannerViewWorkWeek::SetDate(const COleDateTime& date) {
    // Without an attached planner there is nobody to ask, so the present number of days stays.
    SetRange(dates::Day(CalculateDateStart(date)), m_bAttached ? m_pPlannerCtrl->GetWorkWeekDays() : GetDayCount());
    CZavuPlannerView::SetDate(date);
}

COleDateTime CZavuPlannerViewWorkWeek::GetNextDateStart() const {
    // Seven days, however few are shown, so a Monday leads to the next Monday.
    return dates::AddDays(m_dtDateStart, dates::kDaysPerWeek);
}

COleDateTime CZavuPlannerViewWorkWeek::GetPrevDateStart() const {
    return dates::AddDays(m_dtDateStart, -dates::kDaysPerWeek);
}
