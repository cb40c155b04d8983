/*
 * Shows one week in six boxes, with Saturday and Sunday sharing one. Activation and SetDate move
 * the range to the week of the date, AdjustRects asks the layout for the rectangles, and painting
 * walks through these and the days in step. As the weekend shares a box, a week that the user
 * begins on Sunday is taken from Monday.
 */
#include "uilib/planner/views/PlannerViewWeek.h"

#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/views/PlannerCaptions.h"
#include "uilib/themes/VisualManager.h"

using dates::kDaysPerWeek;

IMPLEMENT_DYNCREATE(CZavuPlannerViewWeek, CZavuPlannerView)

CZavuPlannerViewWeek::CZavuPlannerViewWeek() : CZavuPlannerViewWeeks(1) {
    SetRange(0, kDaysPerWeek);
}

COleDateTime CZavuPlannerViewWeek::GetWeekStart(const COleDateTime& date, int firstDay) {
    return ::GetWeekStart(date, std::max(firstDay, 2));
}

int CZavuPlannerViewWeek::FirstWeekday() const {
    // Counts from 0 for Sunday, whereas GetWeekStart counts from 1; hence the + 1 in
    // CalculateDateStart.
    return std::max(CZavuPlannerManagerCtrl::GetFirstDayOfWeek(), 1);
}

COleDateTime CZavuPlannerViewWeek::CalculateDateStart(const COleDateTime& date) const {
    return GetWeekStart(date, FirstWeekday() + 1);
}

void CZavuPlannerViewWeek::OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) {
    TakeDateFrom(former);
    SetRange(dates::Day(CalculateDateStart(m_dtDate)), kDaysPerWeek);
    ActivateWithSelection(planner, former);
}

void CZavuPlannerViewWeek::SetDate(const COleDateTime& date) {
    // The range is set first, so that it already holds the date when the base class takes it over.
    SetRange(dates::Day(CalculateDateStart(date)), kDaysPerWeek);
    CZavuPlannerView::SetDate(date);
}

/// Left and right go to the box in the other column, which from the outer side is in another week. Saturday and Sunday
/// share a box, wherever the week begins.
int CZavuPlannerViewWeek::NeighbourOf(int day, UINT arrow) const {
    constexpr int kRows = 3;
    constexpr int kBoxes = 2 * kRows;
    constexpr int kSaturday = 6;
    if (arrow == VK_UP || arrow == VK_DOWN) {
        return arrow == VK_UP ? day - 1 : day + 1;
    }
    // Days after this box's Saturday are one ahead of their box number, so 1 is taken off before
    // the step and added again after it.
    const int weekendBox = kSaturday - FirstWeekday();
    const int column = day - FirstDay();
    // In a week from Monday the weekend is box 5. Right from Thursday (3) gives 6, which is box 0
    // of the next week, a Monday; Left from Monday gives -3, which is box 3 of the week before, a
    // Thursday. Sunday (6) counts as box 5, so Left leads to Wednesday (2).
    const int box = column - (column > weekendBox ? 1 : 0) + (arrow == VK_LEFT ? -kRows : kRows);
    const int boxOfWeek = dates::Modulo(box, kBoxes);
    return FirstDay() + dates::FloorDivide(box, kBoxes) * kDaysPerWeek + boxOfWeek + (boxOfWeek > weekendBox ? 1 : 0);
}

CZavuAppointments CZavuPlannerViewWeek::Listed() const {
    CZavuAppointments listed = Dragged();
    std::ranges::copy(Queried(), std::back_inserter(listed));
    return listed;
}

void CZavuPlannerViewWeek::AdjustRects() {
    SetDayRects(Layout().DiaryBoxes(m_rectView, FirstWeekday()));
}

void CZavuPlannerViewWeek::GetCaptionFormatStrings(CStringArray& formats) const {
    captions::GetDiaryFormats(formats, GetDrawFlags());
}

void CZavuPlannerViewWeek::OnPaint(CDC* dc, const CRect& client) {
    OnDrawClient(dc, client);
    OnDrawAppointments(dc, {}, {});
    OnDrawUpDownIcons(dc);
    UpdateToolTipsIfNeeded();
}

void CZavuPlannerViewWeek::OnDrawClient(CDC* dc, const CRect&) {
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    const CZavuViewFont font(dc, GetFont(TRUE));
    const int today = dates::Today();
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        const bool isToday = day == today;
        // Moves on to the next day, so the comparison with today has to stand above it.
        const COleDateTime date = dates::At(day++);
        const bool isSelected = IsDateInSelection(date);
        look.SetPlannerCellFlags(isToday, isSelected);
        OnFillPlanner(dc, box, TRUE);
        const CRect caption(box.TopLeft(), CSize(box.Width(), m_nRowHeight));
        look.SetPlannerMonthDrawing(FALSE);
        const COLORREF color = OnDrawDayCaption(dc, caption, isToday, isSelected, FALSE);
        DrawDateCaption(dc, caption, date, color, DT_RIGHT, isToday && isSelected);
    }
    DrawLinesBetweenDays(dc);
}
