// How days with rows of time are drawn.

#include <algorithm>

#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/PlannerText.h"
#include "uilib/planner/views/AppointmentPainter.h"
#include "uilib/planner/views/PlannerCaptions.h"
#include "uilib/planner/views/PlannerViewDay.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

namespace {

int RulerMargin() {
    return GlobalData().Scale(5);
}

int DurationStripWidth() {
    return GlobalData().Scale(6);
}

/// Of the ruler's column for minutes.
int MinutesWidth(const CDC& dc) {
    constexpr int kLeast = 18;
    return std::max<int>(dc.GetTextExtent(u"000").cx, GlobalData().Scale(kLeast));
}

CString NumberOf(int hour) {
    CString number;
    number.Format(u"%d", captions::ClockHour(hour));
    return number;
}

/// At the right of an hour in the ruler. Times are written from left to right, in a mirrored ruler too.
CRect MinutesIn(const CDC& dc, const CRect& hour) {
    CRect minutes = hour;
    if (CZavuDrawManager::IsMirrored(dc)) {
        minutes.right = hour.left + MinutesWidth(dc);
    } else {
        minutes.left = hour.right - MinutesWidth(dc);
    }
    return minutes;
}

bool IsWeekend(int day) {
    return dates::Column(day, 1) >= 5;
}

}  // namespace

void CZavuPlannerViewDay::OnPaint(CDC* dc, const CRect& client) {
    if (!HasDayRects()) {
        return;
    }
    {
        const CZavuSavedDC unclipped(dc);
        dc->IntersectClipRect(&m_rectView);
        OnDrawClient(dc, m_rectView);
        OnDrawAppointmentsDuration(dc);
        OnDrawAppointments(dc, m_rectView, {});
    }
    if (const CRect strip = StripRect(); !strip.IsRectEmpty()) {
        const CZavuSavedDC unclipped(dc);
        dc->IntersectClipRect(&strip);
        OnDrawAllDayArea(dc, strip);
        OnDrawAppointments(dc, strip, {});
    }
    OnDrawTimeBar(dc, m_rectTimeBar, IsCurrentTimeVisible());
    OnDrawUpDownIcons(dc);
    DrawCaptions(dc, CRect(m_rectView.left, client.top, client.right, client.top + m_nHeaderHeight));
    UpdateToolTipsIfNeeded();
}

// ---- the grid ----

void CZavuPlannerViewDay::OnDrawClient(CDC* dc, const CRect& rect) {
    Look()->SetPlannerCellFlags(FALSE, FALSE);
    OnFillPlanner(dc, rect, FALSE);
    const COLORREF separator = Look()->GetPlannerSeparatorColor(this);
    const int strip = HasDrawFlag(ZAVU_PLANNER_DRAW_NO_DURATION_STRIP) ? 0 : DurationStripWidth();
    for (const Lane& lane : GetLanes()) {
        DrawRows(dc, lane);
        if (strip > 0) {
            dc->FillSolidRect(lane.rect.left, rect.top, strip, rect.Height(), GlobalData().clrWindow);
            dc->FillSolidRect(lane.rect.left + strip, rect.top, 1, rect.Height(), separator);
        }
        if (lane.rect.left > rect.left) {
            dc->FillSolidRect(lane.rect.left, rect.top, 1, rect.Height(), separator);
        }
    }
}

void CZavuPlannerViewDay::DrawRows(CDC* dc, const Lane& lane) {
    const int step = MinutesPerRow();
    const int first = GetFirstVisibleRow();
    const int end = std::min(first + lane.rect.Height() / m_nRowHeight, dates::kHoursPerDay * RowsPerHour());
    const auto timeOf = [&](int row, int second) {
        return dates::At(lane.day, row * step * dates::kSecondsPerMinute + second);
    };
    // Whole days that are selected show it in the strip.
    const auto [earlier, later] = std::minmax(m_dtSelection[0], m_dtSelection[1]);
    const bool showsSelection = lane.holdsSelection && (dates::SecondOfDay(earlier) != 0 ||
                                                        dates::SecondOfDay(later) != dates::kSecondsPerDay - 1);

    ZAVU_PLANNER_INTERVAL_COLORS colors{this};
    const int kindOfDay = GetIntervalColors(lane.resource, timeOf(first, 0), timeOf(end, -1), colors);
    CRect rect(lane.rect.TopLeft(), CSize(lane.rect.Width(), m_nRowHeight - 1));
    for (int row = first; row < end; ++row, rect.OffsetRect(0, m_nRowHeight)) {
        const int kind = kindOfDay != ZAVU_PLANNER_INTERVAL_UNKNOWN
                             ? kindOfDay
                             : GetIntervalColors(lane.resource, timeOf(row, 0), timeOf(row + 1, -1), colors);
        const bool isWorkDay =
            kind == ZAVU_PLANNER_INTERVAL_WORK_DAY || (kind != ZAVU_PLANNER_INTERVAL_FREE && !IsWeekend(lane.day));
        const bool isWorking = kind == ZAVU_PLANNER_INTERVAL_WORKING ||
                               (isWorkDay && row >= lane.workStart / step && row < lane.workEnd / step);
        const COLORREF own = isWorking ? colors.clrWorking : colors.clrNonWorking;
        if (showsSelection && IsDateInSelection(timeOf(row, 0))) {
            dc->FillSolidRect(&rect, Look()->GetPlannerSelectionColor(this));
        } else if (own != CLR_DEFAULT && (isWorking || own != Look()->GetPlannerTodayColor())) {
            dc->FillSolidRect(&rect, own);
        } else if (isWorking) {
            OnFillPlanner(dc, rect, TRUE);
        }
        dc->FillSolidRect(rect.left, rect.bottom, rect.Width(), 1,
                          GetHourLineColor(isWorking, (row + 1) % RowsPerHour() == 0));
    }
}

void CZavuPlannerViewDay::OnDrawAllDayArea(CDC* dc, const CRect& rect) {
    Look()->OnFillPlannerAllDayArea(dc, this, rect);
    const int today = dates::Today();
    const std::vector<Lane> lanes = GetLanes();
    for (const Lane& lane : lanes) {
        Look()->OnDrawPlannerAllDayItemArea(dc, this, CRect(lane.rect.left, rect.top, lane.rect.right, rect.bottom - 1),
                                            lane.isShared && lane.day == today,
                                            lane.holdsSelection && IsWholeDaySelected(lane.day));
    }
    if (!lanes.empty() && !lanes[0].isShared && IsShown(dates::At(today))) {
        const CRect& box = m_arDayRects[today - FirstDay()];
        Look()->OnDrawPlannerAllDayItemArea(dc, this, CRect(box.left, rect.top, box.right, rect.bottom - 1), TRUE,
                                            FALSE);
    }
    for (const Lane& lane : lanes) {
        if (lane.rect.left > rect.left) {
            dc->FillSolidRect(lane.rect.left, rect.top, 1, rect.Height() - 1, Look()->GetPlannerSeparatorColor(this));
        }
    }
}

void CZavuPlannerViewDay::OnDrawDayCaptions(CDC* dc, const CRect& rect) {
    OnDrawHeader(dc, rect, m_arDayRects[0].Width());
    const CZavuViewFont font(dc, GetFont(TRUE));
    const int today = dates::Today();
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        const CRect caption(box.left, rect.top, box.right, rect.bottom);
        Look()->SetPlannerMonthDrawing(TRUE);
        const COLORREF color = OnDrawDayCaption(dc, caption, day == today, FALSE, FALSE);
        DrawDateCaption(dc, caption, dates::At(day++), color, DT_CENTER, FALSE);
    }
}

// ---- appointments ----

void CZavuPlannerViewDay::OnDrawAppointmentsDuration(CDC* dc) {
    if (HasDrawFlag(ZAVU_PLANNER_DRAW_NO_DURATION_STRIP)) {
        return;
    }
    CZavuAppointments colored = Remaining(Shown());
    std::erase_if(colored, [](const CZavuAppointment* other) { return !other->IsLong(); });
    for (const Lane& lane : GetLanes()) {
        for (const CZavuAppointment* const appointment : InLane(colored, lane)) {
            CRect strip = Layout().DurationStrip(*appointment, lane.day, FromMidnight(lane.rect), MinutesPerRow());
            if (!strip.IsRectEmpty()) {
                strip.right = strip.left + DurationStripWidth();
                strip.left += lane.rect.left > m_rectView.left ? 1 : 0;
                dc->FillSolidRect(strip & lane.rect, appointment->GetDurationColor());
            }
        }
    }
}

BYTE CZavuPlannerViewDay::OnDrawAppointments(CDC* dc, const CRect& area, const COleDateTime& date) {
    const bool isStrip = (area & m_rectView).IsRectEmpty();
    CZavuAppointments appointments = Shown();
    std::erase_if(appointments, [&](const CZavuAppointment* other) { return other->IsLong() != isStrip; });
    std::ranges::stable_partition(appointments, [](const CZavuAppointment* other) { return !other->IsSelected(); });
    return DrawAppointments(dc, appointments, area, date);
}

void CZavuPlannerViewDay::OnDrawAppointment(CDC* dc, CZavuAppointment* appointment,
                                            CZavuAppointmentDrawStructEx* piece) {
    if (dc && dc->m_hDC && appointment && piece) {
        CZavuAppointmentPainter(*dc, *this, *appointment, *piece).DrawBox(MinutesPerRow());
    }
}

void CZavuPlannerViewDay::OnDrawUpDownIcons(CDC* dc) {
    if (m_bAttached && m_nHeaderAllDayHeight >= m_pPlannerCtrl->GetImageSize().cy) {
        DrawUpDownIcons(dc, m_arHeaderUpRects, m_arHeaderDownRects);
        CZavuPlannerView::OnDrawUpDownIcons(dc);
    }
}

// ---- the ruler ----

void CZavuPlannerViewDay::OnDrawTimeLine(CDC* dc, const CRect& rect) {
    Look()->OnDrawPlannerTimeLine(dc, this, rect);
}

void CZavuPlannerViewDay::OnDrawTimeBar(CDC* dc, const CRect& rect, BOOL drawTimeLine) {
    LOGFONT large{};
    ::GetObject(GetFont(), sizeof large, &large);
    large.lfHeight *= 2;
    CFont largeFont;
    largeFont.CreateFontIndirect(&large);

    const CZavuSavedDC saved(dc);
    SelectFont(dc);
    COLORREF line = GlobalData().clrBtnShadow;
    dc->SetTextColor(Look()->OnFillPlannerTimeRuler(dc, this, rect, line));
    const int top = rect.top + m_nHeaderHeight + m_nHeaderAllDayHeight;
    dc->FillSolidRect(rect.left, top - 1, rect.Width() - RulerMargin(), 1, line);
    dc->FillSolidRect(rect.right - 1, rect.top, 1, rect.Height(), line);
    dc->IntersectClipRect(rect.left, top, rect.right - 1, rect.bottom);

    const int hourHeight = m_nRowHeight * RowsPerHour();
    const int midnight = top - GetFirstVisibleRow() * m_nRowHeight - 1;
    if (drawTimeLine) {
        const int now = midnight + ::MulDiv(dates::MinuteOfDay(m_dtCurrentTime), hourHeight, dates::kMinutesPerHour);
        OnDrawTimeLine(
            dc, CRect(rect.left + RulerMargin(), now - m_nRowHeight / (RowsPerHour() < 2 ? 4 : 2), rect.right, now));
    }
    // The first whole hour whose minutes can be seen tells the half of the day instead.
    bool isHalfNamed = IsLocale24HourTime();
    for (int hour = GetFirstViewHour(); hour <= GetLastViewHour(); ++hour) {
        const CRect cell(CPoint(rect.left + RulerMargin(), midnight + hour * hourHeight),
                         CSize(rect.Width() - 2 * RulerMargin(), hourHeight));
        if (cell.bottom < top || cell.top > rect.bottom) {
            continue;
        }
        const CRect minutes = MinutesIn(*dc, cell);
        for (int row = 1; RowsPerHour() > 2 && row < RowsPerHour(); ++row) {
            dc->FillSolidRect(minutes.left, cell.top + row * m_nRowHeight, minutes.Width(), 1, line);
        }
        dc->FillSolidRect(cell.left, cell.bottom, cell.Width(), 1, line);
        CRect label(cell.TopLeft(), CSize(cell.Width(), m_nRowHeight));
        if (CZavuDrawManager::IsMirrored(*dc) && RowsPerHour() > 1) {
            // There the number, which is twice as large, lies beside the days, where the signs for more are.
            label.right = minutes.right + 2 * dc->GetTextExtent(NumberOf(hour)).cx;
            label.bottom = cell.top + 2 * m_nRowHeight;
        }
        const bool showsMinutes = GetRoomForText(label) == label;
        const bool namesHalf = !isHalfNamed && showsMinutes && cell.top >= top - 1;
        DrawHourLabel(dc, cell, hour, showsMinutes, namesHalf, largeFont);
        isHalfNamed = isHalfNamed || namesHalf;
    }
}

void CZavuPlannerViewDay::DrawInRuler(CDC* dc, const CString& text, CRect rect, UINT format) {
    const int gap = GlobalData().Scale(2);
    const CSize size = dc->GetTextExtent(text);
    TEXTMETRIC metrics{};
    dc->GetTextMetrics(&metrics);
    // Only its own part of the ruler: there may be another text right beside it.
    CRect ground = rect;
    if (format & DT_RIGHT) {
        ground.left = std::max<int>(rect.left, rect.right - size.cx - gap);
    } else if ((format & DT_CENTER) == 0) {
        ground.right = std::min<int>(rect.right, rect.left + size.cx + gap);
    }
    const int top = (format & DT_VCENTER) ? rect.top + (rect.Height() - size.cy) / 2 : rect.top;
    ground.top = top + metrics.tmInternalLeading - gap / 2;
    ground.bottom = top + metrics.tmAscent + gap / 2;
    COLORREF unused = 0;
    Look()->OnFillPlannerTimeRuler(dc, this, ground, unused);
    dc->DrawText(text, &rect, DT_SINGLELINE | format);
}

void CZavuPlannerViewDay::DrawHourLabel(CDC* dc, const CRect& cell, int hour, bool showsMinutes, bool namesHalfOfDay,
                                        CFont& largeFont) {
    const CString number = NumberOf(hour);
    if (RowsPerHour() == 1) {
        DrawInRuler(dc, showsMinutes ? captions::ForHour(hour) : number, GetRoomForText(cell), DT_RIGHT | DT_VCENTER);
        return;
    }
    const CRect minutes = MinutesIn(*dc, cell);
    if (showsMinutes) {
        const bool isTurn = !IsLocale24HourTime() && hour % captions::kNoon == 0;
        DrawInRuler(dc, namesHalfOfDay || isTurn ? GetTimeDesignator(hour < captions::kNoon) : CString(u"00"),
                    CRect(minutes.left, cell.top + GlobalData().Scale(2), minutes.right, cell.top + m_nRowHeight),
                    DT_CENTER | DT_NOCLIP);
    }
    const CZavuViewFont font(dc, largeFont);
    CRect rect = cell;
    if (showsMinutes && CZavuDrawManager::IsMirrored(*dc)) {
        rect.left = minutes.right;
        DrawInRuler(dc, number, rect, DT_LEFT | DT_NOCLIP);
    } else {
        rect.right -= minutes.Width();
        DrawInRuler(dc, number, rect, DT_RIGHT | DT_NOCLIP);
    }
}
