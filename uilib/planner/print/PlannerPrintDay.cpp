#include "uilib/planner/print/PlannerPrintDay.h"

#include <algorithm>

#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/PlannerText.h"
#include "uilib/planner/views/PlannerCaptions.h"
#include "uilib/planner/views/PlannerView.h"

namespace {

constexpr int kStripWidth = 6;
constexpr int kRulerMargin = 5;

}  // namespace

IMPLEMENT_DYNCREATE(CZavuPlannerPrintDay, CZavuPlannerPrint)

void CZavuPlannerPrintDay::CalculateDates(const COleDateTime& date) {
    SetRange(dates::Day(date), 1);
}

CString CZavuPlannerPrintDay::GetPageHeaderText() const {
    return FormatPlannerDate(m_dtDate, DayAndMonth(u"d", u"MMMM") + u" yyyy");
}

void CZavuPlannerPrintDay::GetCaptionFormatStrings(CStringArray& formats) const {
    captions::GetDayColumnFormats(formats, m_dwDrawFlags);
}

// ---- the layout ----

int CZavuPlannerPrintDay::RowsPerHour() const {
    return dates::kMinutesPerHour / MinutesPerRow();
}

CRect CZavuPlannerPrintDay::FromMidnight(CRect day) const {
    day.top -= GetFirstViewRow() * m_nRowHeight;
    return day;
}

void CZavuPlannerPrintDay::AdjustLayoutRect(CDC*, const CRect& rect) {
    m_rectTimeBar = rect;
    m_rectTimeBar.right = rect.left + 3 * m_nRowHeight + kRulerMargin * m_szScale.cx;
    const int bandRows =
        std::max(CZavuPlannerLayout::CountStripRows(ResetAppointments(), FirstDay(), GetViewDuration()), 1);
    const CZavuPlannerLayout::TimeGrid grid = Layout().FitTimeGrid(rect.Height(), GetViewDuration() > 1 ? 1 : 0,
                                                                   bandRows, GetViewHours() * RowsPerHour(), false);
    m_nRowHeight = grid.rowHeight;
    m_nHeaderHeight = grid.headerHeight;
    m_nAllDayHeight = grid.stripHeight;
    m_rectApps.SetRect(m_rectTimeBar.right, rect.top + m_nHeaderHeight + m_nAllDayHeight, rect.right, rect.bottom);
}

void CZavuPlannerPrintDay::AdjustRects() {
    m_arDayRects = CZavuPlannerLayout::Columns(m_rectApps, GetViewDuration());
}

void CZavuPlannerPrintDay::AdjustAppointments() {
    if (!HasDayRects()) {
        return;
    }
    const CZavuAppointments appointments = ResetAppointments();
    Layout().PlaceInStrip(appointments, FirstDay(), m_arDayRects, BandAbove(m_rectApps).top + m_szScale.cy, true);
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        Layout().PlaceInColumns(appointments, day, FromMidnight(box), MinutesPerRow());
        CheckVisibleAppointments(dates::At(day++), m_rectApps, FALSE);
    }
}

void CZavuPlannerPrintDay::CheckVisibleAppointments(const COleDateTime& date, const CRect& area, BOOL fullVisible) {
    for (CZavuAppointment* const appointment : m_arQueryApps) {
        const bool isLong = appointment->IsLong();
        Layout().CheckVisible(*appointment, date, isLong ? BandAbove(area) : area, isLong || fullVisible);
    }
}

// ---- drawing ----

void CZavuPlannerPrintDay::OnPrint(CDC* dc, CPrintInfo* info) {
    CZavuPlannerPrint::OnPrint(dc, info);
    if (!HasDayRects()) {
        return;
    }
    const CZavuViewFont font(dc, m_fontRegular);
    const CRect band = BandAbove(m_rectApps);
    OnDrawClient(dc);
    OnDrawDurationBars(dc);
    OnDrawAllDayArea(dc, band);
    OnDrawAppointments(dc, m_rectApps, {});
    OnDrawTimeBar(dc, m_rectTimeBar);
    if (m_nHeaderHeight > 0) {
        OnDrawDayCaptions(dc, CRect(band.left, band.top - m_nHeaderHeight, band.right, band.top));
    }
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        DrawHiddenCount(dc, BandAbove(box), day, [](const CZavuAppointment& other) { return other.IsLong(); });
        DrawHiddenCount(dc, box, day++, [](const CZavuAppointment& other) { return !other.IsLong(); });
    }
    DrawFrame(dc, Deflated(CRect(m_rectTimeBar.TopLeft(), m_rectApps.BottomRight()), -1, -1));
}

void CZavuPlannerPrintDay::OnDrawPageHeader(CDC* dc) {
    CZavuPlannerPrint::OnDrawPageHeader(dc);
    if (m_rectPageHeader.IsRectEmpty()) {
        return;
    }
    CFont smaller;
    DeriveFont(smaller, 6, FW_NORMAL);
    CRect rect = Deflated(m_rectPageHeader, kTextIndent, 1);
    rect.top += LineHeight(dc, m_fontPageHeader);
    const CZavuViewFont font(dc, smaller);
    dc->DrawText(FormatPlannerDate(m_dtDate, u"dddd"), &rect, DT_NOPREFIX);
}

void CZavuPlannerPrintDay::OnDrawClient(CDC* dc) {
    for (const CRect& box : m_arDayRects) {
        const int stripEdge = box.left + kStripWidth * m_szScale.cx;
        for (int y = box.top + m_nRowHeight; y < box.bottom; y += m_nRowHeight) {
            DrawRule(dc, stripEdge, box.right, y - m_szScale.cy);
        }
        DrawUpright(dc, stripEdge, box.top, box.bottom);
        if (box.left > m_rectApps.left) {
            DrawUpright(dc, box.left, box.top, box.bottom);
        }
    }
}

void CZavuPlannerPrintDay::OnDrawDurationBars(CDC* dc) {
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        for (const CZavuAppointment* const appointment : m_arQueryApps) {
            if (const CRect strip = Layout().DurationStrip(*appointment, day, FromMidnight(box), MinutesPerRow()) & box;
                !strip.IsRectEmpty()) {
                dc->FillSolidRect(&strip, appointment->GetDurationColor());
            }
        }
        ++day;
    }
}

void CZavuPlannerPrintDay::OnDrawAllDayArea(CDC* dc, const CRect& rect) {
    const int bottom = rect.bottom - m_szScale.cy;
    dc->FillRect(CRect(rect.left, rect.top, rect.right, bottom), &m_brGray);
    DrawRule(dc, rect.left, rect.right, bottom);
    for (const CRect& box : m_arDayRects) {
        if (box.left > rect.left) {
            DrawUpright(dc, box.left, rect.top, bottom);
        }
    }
}

void CZavuPlannerPrintDay::OnDrawDayCaptions(CDC* dc, const CRect& rect) {
    OnDrawHeader(dc, rect, m_arDayRects[0].Width());
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        OnDrawCaptionDate(dc, CRect(box.left, rect.top, box.right, rect.bottom), dates::At(day++), TRUE, TRUE,
                          &m_brGray);
    }
}

void CZavuPlannerPrintDay::OnDrawTimeBar(CDC* dc, const CRect& rect) {
    dc->FillRect(&rect, &m_brGray);
    DrawUpright(dc, rect.right - m_szScale.cx, rect.top, rect.bottom);
    CRect cell = Deflated(rect, kRulerMargin, 0);
    cell.top = rect.top + m_nHeaderHeight + m_nAllDayHeight - m_szScale.cy;
    for (int hour = m_nFirstHour; hour <= m_nLastHour && cell.top + m_nRowHeight <= rect.bottom; ++hour) {
        cell.bottom = cell.top + RowsPerHour() * m_nRowHeight;
        DrawRule(dc, hour == m_nFirstHour ? rect.left : cell.left, cell.right, cell.top);
        dc->DrawText(captions::ForHour(hour).MakeLower(), &cell, DT_SINGLELINE | DT_VCENTER | DT_RIGHT);
        cell.top = cell.bottom;
    }
}

void CZavuPlannerPrintDay::OnDrawAppointment(CDC* dc, CZavuAppointment* appointment,
                                             CZavuAppointmentDrawStruct* piece) {
    if (!dc || !dc->m_hDC || !appointment || !piece) {
        return;
    }
    if (appointment->IsLong()) {
        DrawBar(dc, *appointment, *piece, kTextIndent);
        return;
    }
    const CRect box = piece->GetRect() & Deflated(m_rectApps, 0, -1);
    const CRect strip(box.left, box.top, std::min(box.left + kStripWidth * m_szScale.cx, box.right), box.bottom);
    const COLORREF fill = appointment->GetBackgroundColor();
    const COLORREF mark = appointment->GetDurationColor() == CLR_DEFAULT ? m_clrPen : appointment->GetDurationColor();
    dc->FillSolidRect(&box, fill == CLR_DEFAULT ? kPaper : fill);
    dc->FillRect(&strip, &m_brWhite);
    if (CZavuPlannerLayout::IsPointInTime(*appointment)) {
        const POINT corners[] = {strip.TopLeft(), {strip.right, strip.top}, {strip.right, strip.top + strip.Width()}};
        CRgn triangle;
        triangle.CreatePolygonRgn(corners, std::ssize(corners), WINDING);
        CBrush brush(mark);
        dc->FillRgn(&triangle, &brush);
    } else {
        dc->FillSolidRect(CZavuPlannerLayout::ExactSpan(*appointment, *piece, MinutesPerRow()) & strip, mark);
    }
    DrawUpright(dc, strip.right, box.top, box.bottom);
    DrawFrame(dc, box);

    const COLORREF former = dc->SetTextColor(TextColorOf(*appointment));
    DrawBoxText(
        dc, *appointment,
        CRect(strip.right + kTextIndent * m_szScale.cx, box.top + m_szScale.cy, box.right - m_szScale.cx, box.bottom));
    dc->SetTextColor(former);
}

/// The times only where the rows do not tell them; the description behind them, or below if that has more room.
void CZavuPlannerPrintDay::DrawBoxText(CDC* dc, const CZavuAppointment& appointment, CRect rest) const {
    const CString& text = appointment.GetDescription();
    if (CZavuPlannerLayout::IsOffGrid(appointment, MinutesPerRow()) && !rest.IsRectEmpty()) {
        const CString times = CZavuPlannerLayout::IsPointInTime(appointment)
                                  ? appointment.GetStartText()
                                  : appointment.GetStartText() + u"-" + appointment.GetFinishText();
        const CSize taken = dc->GetTextExtent(times + u" ");
        const int width = dc->GetTextExtent(text).cx;
        const bool goesBelow = taken.cx + width > rest.Width() && rest.Height() >= 2 * taken.cy;
        // In a narrow box the times would push the description out; the strip tells them well enough.
        if (goesBelow || taken.cx + std::min(width, taken.cx) <= rest.Width()) {
            dc->DrawText(times, &rest, DT_NOPREFIX);
            rest.DeflateRect(goesBelow ? 0 : taken.cx, goesBelow ? taken.cy : 0, 0, 0);
        }
    }
    if (!rest.IsRectEmpty()) {
        const bool hasSecondLine = rest.Height() >= 2 * dc->GetTextExtent(text).cy;
        dc->DrawText(text, &rest,
                     DT_NOPREFIX | DT_END_ELLIPSIS | (hasSecondLine ? DT_WORDBREAK | DT_WORD_ELLIPSIS : 0));
    }
}
