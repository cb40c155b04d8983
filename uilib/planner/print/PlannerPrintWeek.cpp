#include "uilib/planner/print/PlannerPrintWeek.h"

#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/PlannerText.h"
#include "uilib/planner/views/PlannerCaptions.h"
#include "uilib/planner/views/PlannerViewWeek.h"

IMPLEMENT_DYNCREATE(CZavuPlannerPrintWeek, CZavuPlannerPrint)

void CZavuPlannerPrintWeek::CalculateDates(const COleDateTime& date) {
    const COleDateTime start =
        CZavuPlannerViewWeek::GetWeekStart(date, CZavuPlannerManagerCtrl::GetFirstDayOfWeek() + 1);
    SetRange(dates::Day(start), dates::kDaysPerWeek);
}

CString CZavuPlannerPrintWeek::GetPageHeaderText() const {
    const CString picture = DayAndMonth(u"d", u"MMMM") + u" yyyy";
    return FormatPlannerDate(m_dtDateStart, picture) + u" -\r" + FormatPlannerDate(m_dtDateEnd, picture);
}

void CZavuPlannerPrintWeek::GetCaptionFormatStrings(CStringArray& formats) const {
    captions::GetDiaryFormats(formats, m_dwDrawFlags);
}

void CZavuPlannerPrintWeek::AdjustRects() {
    m_arDayRects = Layout().DiaryBoxes(m_rectApps, dates::Weekday(FirstDay()));
}

void CZavuPlannerPrintWeek::OnPrint(CDC* dc, CPrintInfo* info) {
    CZavuPlannerPrint::OnPrint(dc, info);
    DrawCells(dc);
    DrawFrame(dc, Deflated(m_rectApps, -1, -1));
}

void CZavuPlannerPrintWeek::OnDrawClient(CDC* dc) {
    const CZavuViewFont font(dc, (m_dwDrawFlags & ZAVU_PLANNER_DRAW_BOLD_CAPTIONS) ? m_fontBold : m_fontRegular);
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        OnDrawCaptionDate(dc, CRect(box.TopLeft(), CSize(box.Width(), m_nRowHeight)), dates::At(day++), FALSE, TRUE,
                          &m_brGray);
    }
}
