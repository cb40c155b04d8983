#include "uilib/planner/print/PlannerPrintMonth.h"

#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/PlannerText.h"
#include "uilib/planner/views/PlannerCaptions.h"

using dates::kDaysPerWeek;

IMPLEMENT_DYNCREATE(CZavuPlannerPrintMonth, CZavuPlannerPrint)

COleDateTime CZavuPlannerPrintMonth::GetWeekStart(const COleDateTime& date, int firstDay) const {
    return ::GetWeekStart(date, m_bCompressWeekend ? std::max(firstDay, 2) : firstDay);
}

/// Rows that begin on Sunday have the weekend at their two ends.
bool CZavuPlannerPrintMonth::HalvesWeekend() const {
    return m_bCompressWeekend && dates::Weekday(FirstDay()) != 0;
}

/// The weeks that the planner shows days of, and for less than two the whole month.
void CZavuPlannerPrintMonth::CalculateDates(const COleDateTime& date) {
    const auto weekOf = [this](const COleDateTime& day) {
        return dates::Day(GetWeekStart(day, CZavuPlannerManagerCtrl::GetFirstDayOfWeek() + 1));
    };
    const int month = dates::MonthOf(date);
    const int firstOfMonth = weekOf(dates::At(dates::FirstDayOf(month)));
    const int first = dates::IsSet(m_dtDateStart) ? weekOf(m_dtDateStart) : 0;
    const int last = dates::IsSet(m_dtDateStart) ? weekOf(m_dtDateEnd) : 0;
    first != last ? SetRange(first, last - first + kDaysPerWeek)
                  : SetRange(firstOfMonth, dates::WeeksOfMonth(month, firstOfMonth) * kDaysPerWeek);
}

/// A month that only the first or the last week touches is not named.
CString CZavuPlannerPrintMonth::GetPageHeaderText() const {
    const auto [first, last] =
        std::minmax({dates::AddDays(m_dtDateStart, kDaysPerWeek), dates::AddDays(m_dtDateEnd, -kDaysPerWeek)});
    const CString text = FormatPlannerDate(first, u"MMMM yyyy");
    return dates::MonthOf(first) == dates::MonthOf(last) ? text
                                                         : text + u" -\r" + FormatPlannerDate(last, u"MMMM yyyy");
}

void CZavuPlannerPrintMonth::GetCaptionFormatStrings(CStringArray& formats) const {
    captions::GetWeekdayFormats(formats);
}

void CZavuPlannerPrintMonth::AdjustLayoutRect(CDC*, const CRect&) {
    m_nHeaderHeight = m_nRowHeight;
    m_nWeekBarWidth = (m_dwDrawFlags & ZAVU_PLANNER_DRAW_WEEK_BAR) ? m_nRowHeight : 0;
    m_rectApps.DeflateRect(m_nWeekBarWidth, m_nHeaderHeight, 0, 0);
}

void CZavuPlannerPrintMonth::AdjustRects() {
    m_arDayRects =
        Layout().MonthCells(m_rectApps, GetViewDuration() / kDaysPerWeek, dates::Weekday(FirstDay()), HalvesWeekend());
}

void CZavuPlannerPrintMonth::OnPrint(CDC* dc, CPrintInfo* info) {
    CZavuPlannerPrint::OnPrint(dc, info);
    if (!HasDayRects()) {
        return;
    }
    const CRect& grid = m_rectApps;
    const CRect weekdays(grid.left, grid.top - m_nHeaderHeight, grid.right, grid.top);
    OnDrawWeekBar(dc, CRect(grid.left - m_nWeekBarWidth, grid.top, grid.left, grid.bottom));
    DrawCells(dc);
    OnDrawWeekDayCaptions(dc, weekdays);
    DrawFrame(dc, Deflated(grid | weekdays, -1, -1));
}

void CZavuPlannerPrintMonth::OnDrawClient(CDC* dc) {
    const CZavuViewFont font(dc, (m_dwDrawFlags & ZAVU_PLANNER_DRAW_BOLD_CAPTIONS) ? m_fontBold : m_fontRegular);
    int day = FirstDay();
    for (const CRect& cell : m_arDayRects) {
        if (cell.Height() + 2 * m_szScale.cy >= m_nRowHeight) {
            const CRect caption(cell.TopLeft(), CSize(cell.Width(), m_nRowHeight + m_szScale.cy));
            const CString text =
                captions::ForMonthCell(*dc, day, day == FirstDay(), Deflated(cell, 2, 0).Width(), m_dwDrawFlags);
            OnDrawCaptionText(dc, caption, text, FALSE, TRUE,
                              dates::MonthOf(day) == dates::MonthOf(m_dtDate) ? &m_brGray : &m_brDarkGray);
        }
        ++day;
    }
}

void CZavuPlannerPrintMonth::OnDrawWeekDayCaptions(CDC* dc, const CRect& rect) {
    const CZavuViewFont font(dc, m_fontRegular);
    CRect column(rect.TopLeft(), CSize(m_arDayRects[0].Width(), rect.Height()));
    OnDrawHeader(dc, rect, column.Width());
    for (const CString& name : captions::ForWeekdays(FirstDay(), m_strCaptionFormat, HalvesWeekend())) {
        OnDrawCaptionText(dc, column, name, TRUE, TRUE, &m_brGray);
        column.OffsetRect(column.Width() + m_szScale.cx, 0);
    }
}

void CZavuPlannerPrintMonth::OnDrawWeekBar(CDC* dc, const CRect& rect) {
    const CZavuViewFont font(dc, m_fontVertical);
    const int length = CZavuPlannerLayout::WeekRow(m_arDayRects, 0).Height() - m_nRowHeight - m_szScale.cy;
    for (int week = 0; week < GetViewDuration() / kDaysPerWeek && !rect.IsRectEmpty() && length > 0; ++week) {
        const CRect row = CZavuPlannerLayout::WeekRow(m_arDayRects, week);
        const CRect box(rect.left - m_szScale.cx, row.top + m_nRowHeight + m_szScale.cy, rect.right - m_szScale.cx,
                        row.bottom);
        dc->FillRect(&box, &m_brGray);
        DrawFrame(dc, box, CZavuAppointmentDrawStruct::kLeading);
        captions::DrawUpwards(*dc, captions::ForWeek(*dc, FirstDay() + week * kDaysPerWeek, length),
                              Deflated(box, 1, 1));
    }
}
