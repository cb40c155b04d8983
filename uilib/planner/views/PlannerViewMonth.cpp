/*
 * Shows a run of whole weeks as a grid of day cells. The range of days is set on activation and by
 * changes of date, interval or weekend mode, with its start aligned by FirstWeekday().
 * AdjustLayoutRect then takes the header and the week bar off the view rectangle, AdjustRects
 * divides what is left into day and week rectangles, and hit testing and painting read those.
 * Rectangles are matched to days by position, counting from FirstDay(), so both must change
 * together.
 */
#include "uilib/planner/views/PlannerViewMonth.h"

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/AppointmentOrder.h"
#include "uilib/planner/views/PlannerCaptions.h"
#include "uilib/themes/VisualManager.h"

namespace {

using dates::kDaysPerWeek;

constexpr int kFewestWeeks = 2;
constexpr int kUsualWeeks = dates::kUsualWeeksOfMonth;
constexpr int kMostWeeks = 6;

}  // namespace

IMPLEMENT_DYNCREATE(CZavuPlannerViewMonth, CZavuPlannerView)

CZavuPlannerViewMonth::CZavuPlannerViewMonth() : CZavuPlannerViewWeeks(kUsualWeeks) {
    SetRange(0, kUsualWeeks * kDaysPerWeek);
}

// ---- dates ----

COleDateTime CZavuPlannerViewMonth::GetWeekStart(const COleDateTime& date, int firstDay) const {
    return ::GetWeekStart(date, IsCompressWeekend() ? std::max(firstDay, 2) : firstDay);
}

// Counts from 0 for Sunday, one less than the `firstDay` of GetWeekStart, which is why
// CalculateDateStart adds 1. While the weekend is compressed, a start on Sunday (0) becomes Monday
// (1).
int CZavuPlannerViewMonth::FirstWeekday() const {
    return std::max(CZavuPlannerManagerCtrl::GetFirstDayOfWeek(), IsCompressWeekend() ? 1 : 0);
}

COleDateTime CZavuPlannerViewMonth::CalculateDateStart(const COleDateTime& date) const {
    return GetWeekStart(dates::At(dates::FirstDayOf(dates::MonthOf(date))), FirstWeekday() + 1);
}

void CZavuPlannerViewMonth::OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) {
    // The date has to be settled first, since the first day and the number of weeks are both
    // worked out from its month.
    TakeDateFrom(former);
    const int first = dates::Day(CalculateDateStart(m_dtDate));
    SetRange(first, dates::WeeksOfMonth(dates::MonthOf(m_dtDate), first) * kDaysPerWeek);
    ActivateWithSelection(planner, former);
}

void CZavuPlannerViewMonth::SetDate(const COleDateTime& date) {
    if (!IsShown(date)) {
        // The number of days is kept, so a view that SetDateInterval cut to two weeks still has
        // two after a jump to another date.
        SetRange(dates::WeekStart(dates::Day(date), FirstWeekday()), GetDayCount());
    }
    CZavuPlannerView::SetDate(IsShown(date) ? date : m_dtDateStart);
}

void CZavuPlannerViewMonth::SetWeeks(int day, int days) {
    // A week that the user begins on Sunday is here the one from the Monday after.
    const bool skipsSunday = FirstWeekday() != CZavuPlannerManagerCtrl::GetFirstDayOfWeek();
    // Without the extra day a Sunday would fall back to the Monday six days before. Sunday the 7th
    // plus one gives the week from Monday the 8th, not from the 1st; Saturday the 13th plus one is
    // still in the week from the 8th.
    SetRange(dates::WeekStart(skipsSunday ? day + 1 : day, FirstWeekday()), days);
}

void CZavuPlannerViewMonth::SetDateInterval(const COleDateTime& start, const COleDateTime& end) {
    // Rounds up to whole weeks: 15 days give (15 + 6) / 7 = 3. The clamp then turns 1 into 2 and 8
    // into 6, so a long interval is shown only in part.
    const int weeks = (dates::WholeDays(start, end) + kDaysPerWeek - 1) / kDaysPerWeek;
    SetWeeks(dates::Day(start), std::clamp(weeks, kFewestWeeks, kMostWeeks) * kDaysPerWeek);
    // Either choice lies in the new range, so SetDate does not move it again.
    SetDate(IsShown(m_dtDate) ? m_dtDate : m_dtDateStart);
}

void CZavuPlannerViewMonth::SetCompressWeekend(BOOL compress) {
    const int formerWeekday = FirstWeekday();
    // The flag is stored even if the view is not attached; only the layout work is left out then.
    if (std::exchange(m_bCompressWeekend, compress) == compress || !m_bAttached) {
        return;
    }
    // The first weekday changes only if the user's week begins on Sunday. Otherwise the same days
    // stay shown and just the cells are laid out anew.
    if (FirstWeekday() == formerWeekday) {
        AdjustLayout();
        return;
    }
    SetWeeks(FirstDay(), GetDayCount());
    SetDate(m_dtDate);  // which may have lain on the Sunday that has gone
}

int CZavuPlannerViewMonth::NeighbourOf(int day, UINT arrow) const {
    const int step = arrow == VK_UP || arrow == VK_DOWN ? kDaysPerWeek : 1;
    return arrow == VK_UP || arrow == VK_LEFT ? day - step : day + step;
}

// ---- the layout ----

/// The bars first, then what is being dragged, then the rest.
CZavuAppointments CZavuPlannerViewMonth::Listed() const {
    CZavuAppointments listed = Dragged();
    const bool hasDragged = !listed.empty();
    std::ranges::copy(Queried(), std::back_inserter(listed));
    // Long ones move to the front, and the returned range begins where they end, which bounds the
    // sort below. Both groups keep their order: a dragged short D with queried L1, S1, L2 becomes
    // L1, L2, D, S1.
    const auto shortOnes = std::ranges::stable_partition(listed, &CZavuAppointment::IsLong);
    // Until something is dragged among them, those of the same time stay where the user sees them.
    std::stable_sort(listed.begin(), shortOnes.begin(),
                     [hasDragged](const CZavuAppointment* first, const CZavuAppointment* second) {
                         return hasDragged ? CompareAppointments(first, second) < 0 : IsEarlier(first, second);
                     });
    return listed;
}

void CZavuPlannerViewMonth::AdjustLayoutRect(CDC*, const CRect&) {
    m_nHeaderHeight = m_nRowHeight;
    // A width of 0 switches the bar off elsewhere too: AdjustRects makes no week rectangles,
    // HitTestArea finds no bar and OnDrawWeekBar gets an empty rectangle.
    m_nWeekBarWidth = HasDrawFlag(ZAVU_PLANNER_DRAW_WEEK_BAR) ? m_nRowHeight + GlobalData().Scale(3) : 0;
    m_rectView.DeflateRect(m_nWeekBarWidth, m_nHeaderHeight, 0, 0);
    AdjustScrollSizes();
}

void CZavuPlannerViewMonth::AdjustRects() {
    const int weeks = GetDayCount() / kDaysPerWeek;
    SetDayRects(Layout().MonthCells(m_rectView, weeks, FirstWeekday(), m_bCompressWeekend));
    m_arWeekRects.clear();
    for (int week = 0; week < weeks && m_nWeekBarWidth > 0; ++week) {
        const CRect row = CZavuPlannerLayout::WeekRow(DayRects(), week);
        // The item begins below the row's day captions and is narrower than the bar: with a row
        // height of 20, a bar of 23 and row.left at 23, it runs from 3 to 23.
        m_arWeekRects.emplace_back(row.left - m_nRowHeight, row.top + m_nRowHeight - 1, row.left, row.bottom + 1);
    }
}

void CZavuPlannerViewMonth::GetCaptionFormatStrings(CStringArray& formats) const {
    captions::GetWeekdayFormats(formats);
}

int CZavuPlannerViewMonth::GetWeekFromPoint(const CPoint& point) const {
    const auto found = std::ranges::find_if(m_arWeekRects, [&](const CRect& rect) { return rect.PtInRect(point); });
    return found == m_arWeekRects.end() ? -1 : static_cast<int>(found - m_arWeekRects.begin());
}

int CZavuPlannerViewMonth::HitTestArea(const CPoint& point) const {
    // Tested before the header and without regard to y, so the corner beside the weekday names
    // belongs to the bar.
    if (point.x >= 0 && point.x < m_nWeekBarWidth) {
        return GetWeekFromPoint(point) >= 0 ? ZAVU_PLANNER_HT_WEEK_CAPTION : ZAVU_PLANNER_HT_WEEK_BAR;
    }
    const bool isHeader = CRect(m_rectView.left, 0, m_rectView.right, m_nHeaderHeight).PtInRect(point);
    return isHeader ? ZAVU_PLANNER_HT_HEADER : CZavuPlannerViewWeeks::HitTestArea(point);
}

// ---- drawing ----

void CZavuPlannerViewMonth::OnPaint(CDC* dc, const CRect& client) {
    // OnDrawWeekDays relies on this, as it reads m_arDayRects[0] unchecked.
    if (!HasDayRects()) {
        return;
    }
    OnDrawWeekBar(dc, CRect(client.left, client.top, client.left + m_nWeekBarWidth, client.bottom));
    OnDrawClient(dc, m_rectView);
    OnDrawWeekDays(dc, CRect(m_rectView.left, client.top, client.right, client.top + m_nHeaderHeight));
    OnDrawAppointments(dc, {}, {});
    OnDrawUpDownIcons(dc);
    UpdateToolTipsIfNeeded();
}

void CZavuPlannerViewMonth::OnDrawClient(CDC* dc, const CRect& rect) {
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    const CZavuViewFont font(dc, GetFont(TRUE));
    const DWORD flags = GetDrawFlags();
    const int today = dates::Today();
    int day = FirstDay();
    for (const CRect& cell : m_arDayRects) {
        const bool isToday = day == today;
        const bool isSelected = IsDateInSelection(dates::At(day));
        look.SetPlannerCellFlags(isToday, isSelected);
        OnFillPlanner(dc, cell, dates::MonthOfYear(dates::MonthOf(day)) % 2 != 0);  // so months can be told apart
        const CRect caption(cell.TopLeft(), CSize(cell.Width(), isToday ? m_nRowHeight : m_nRowHeight + 1));
        look.SetPlannerMonthDrawing(FALSE);
        const COLORREF color = OnDrawDayCaption(dc, caption, isToday, isSelected, FALSE);
        OnDrawCaptionText(dc, caption, captions::ForMonthCell(*dc, day, day == FirstDay(), cell.Width(), flags), color,
                          (flags & ZAVU_PLANNER_DRAW_SPLIT_CAPTIONS) ? DT_LEFT : DT_RIGHT, isToday && isSelected);
        ++day;
    }
    DrawLinesBetweenDays(dc);
    if (m_nWeekBarWidth > 0) {
        dc->FillSolidRect(rect.left - 1, rect.top, 1, rect.Height(), look.GetPlannerSeparatorColor(this));
    }
}

void CZavuPlannerViewMonth::OnDrawHeader(CDC* dc, const CRect& rect, int cellWidth) {
    // Columns lie one pixel apart, so the step is the cell width plus 1, as in OnDrawWeekDays.
    CZavuPlannerView::OnDrawHeader(dc, rect, cellWidth + 1);
}

void CZavuPlannerViewMonth::OnDrawWeekDays(CDC* dc, const CRect& rect) {
    CRect column(rect.TopLeft(), CSize(m_arDayRects[0].Width(), rect.Height()));
    OnDrawHeader(dc, rect, column.Width());
    for (const CString& name : captions::ForWeekdays(FirstDay(), m_strCaptionFormat, m_bCompressWeekend)) {
        CZavuVisualManager::GetInstance()->SetPlannerMonthDrawing(TRUE);
        OnDrawCaptionText(dc, column, name, OnDrawDayCaption(dc, column, FALSE, FALSE, FALSE), DT_CENTER, FALSE);
        column.OffsetRect(column.Width() + 1, 0);
    }
}

void CZavuPlannerViewMonth::OnDrawWeekBar(CDC* dc, const CRect& rect) {
    if (rect.IsRectEmpty()) {
        return;
    }
    CZavuVisualManager& look = *CZavuVisualManager::GetInstance();
    look.SetPlannerMonthDrawing(FALSE);
    look.OnFillPlannerMonthCell(dc, this, rect);
    const COLORREF frame = look.GetPlannerSeparatorColor(this);
    const CZavuSavedDC saved(dc);
    ::SelectObject(*dc, GetFontVertical());
    int day = FirstDay();
    // Taken by value, because the item is deflated below while m_arWeekRects must stay intact for
    // GetWeekFromPoint.
    for (CRect item : m_arWeekRects) {
        if (!item.IsRectEmpty()) {
            dc->SetTextColor(look.OnDrawAppointmentSelection(dc, this, item, FALSE, FALSE, TRUE, FALSE));
            dc->Draw3dRect(&item, frame, frame);
            item.DeflateRect(1, 1);
            captions::DrawUpwards(*dc, captions::ForWeek(*dc, day, m_arWeekRects[0].Height()), item);
        }
        // Advances past skipped items too, so that each caption keeps to its own row.
        day += kDaysPerWeek;
    }
}
