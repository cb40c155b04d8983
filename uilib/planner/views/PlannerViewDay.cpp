/*
 * Lays out one or several days as columns, with a strip for long appointments above rows of time
 * and a ruler at the left. The layout runs in a fixed order: AdjustLayoutRect fits the row heights
 * and the strip, AdjustScrollSizes clamps the scroll positions, AdjustRects cuts the columns, and
 * AdjustAppointments places the appointments, checks which are visible and sets the icons.
 * GetFirstVisibleRow ties these steps to scrolling, hit testing and the conversion of points to
 * times. Rows are counted from midnight, while m_Scroll.position counts from the first view hour.
 */
#include "uilib/planner/views/PlannerViewDay.h"

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/views/PlannerCaptions.h"

using dates::kMinutesPerHour;

IMPLEMENT_DYNCREATE(CZavuPlannerViewDay, CZavuPlannerView)

void CZavuPlannerViewDay::OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView* former) {
    TakeDateFrom(former);
    // The range is built from m_dtDate, so the former view's date has to be taken over first.
    SetRange(dates::Day(m_dtDate), 1);
    ActivateOnWorkingRow(planner);
}

void CZavuPlannerViewDay::OnDeactivate(CZavuPlannerManagerCtrl* planner) {
    if (HasWindow()) {
        // The scroll position is handed over in minutes, because another view may have rows of
        // another length. Row 16 of 30 minutes is stored as 480, which hourly rows read back as
        // row 8.
        m_pPlannerCtrl->SetTopMinute(GetFirstVisibleRow() * MinutesPerRow());
    }
    CZavuPlannerView::OnDeactivate(planner);
}

void CZavuPlannerViewDay::ActivateOnWorkingRow(CZavuPlannerManagerCtrl* planner) {
    // The former view is not passed on, since its date was dealt with before the range was set.
    CZavuPlannerView::OnActivate(planner, nullptr);
    if (HasWindow()) {
        // The top minute counts from midnight, the scroll position from the first view hour. With
        // 30-minute rows, minute 480 and a first view hour of 7, this gives 16 - 14 = 2.
        const int row = planner->GetTopMinute() / MinutesPerRow() - GetFirstViewHour() * RowsPerHour();
        // A top minute before the first view hour gives a negative row, which the cast to UINT
        // would turn into a huge position.
        OnVScroll(SB_THUMBPOSITION, static_cast<UINT>(std::max(row, 0)), nullptr);
    }
    if (planner) {
        const COleDateTime start = planner->GetFirstWorkingSlot(m_dtDateStart);
        // Equal ends are enough to select one full row, as SetSelection widens them.
        SetSelection(start, start);
    }
}

// ---- dates ----

COleDateTime CZavuPlannerViewDay::CalculateDateStart(const COleDateTime&) const {
    // The start moves by a single day at a time and stays put once m_dtDate is within the shown
    // days.
    return IsShown(m_dtDate) ? m_dtDateStart : dates::AddDays(m_dtDateStart, m_dtDate < m_dtDateStart ? -1 : 1);
}

void CZavuPlannerViewDay::SetDate(const COleDateTime& date) {
    SetRange(dates::Day(date), GetDayCount());
    CZavuPlannerView::SetDate(date);
}

void CZavuPlannerViewDay::SetDateInterval(const COleDateTime& start, const COleDateTime& end) {
    // An interval whose end lies before its start is ignored, and the view keeps its range.
    if (start <= end) {
        // Both ends are included, hence the 1: an interval within one day has a difference of 0
        // and shows one day. SetDate then keeps the number of days set here.
        SetRange(dates::Day(start), dates::WholeDays(start, end) + 1);
        SetDate(start);
    }
}

COleDateTime CZavuPlannerViewDay::GetNextDateStart() const {
    return dates::AddDays(m_dtDateStart, 1);
}

COleDateTime CZavuPlannerViewDay::GetPrevDateStart() const {
    return dates::AddDays(m_dtDateStart, -1);
}

COleDateTimeSpan CZavuPlannerViewDay::GetMinimumSpan() const {
    return {0, 0, MinutesPerRow(), 0};
}

COleDateTime CZavuPlannerViewDay::RowStart(const COleDateTime& date) const {
    // Rounds down to the start of the row. With 30-minute rows, 10:47:20 is second 38840 of the
    // day; the remainder by 1800 is 1040, which leads back to 10:30:00.
    return dates::AddSeconds(date, -(dates::SecondOfDay(date) % (MinutesPerRow() * dates::kSecondsPerMinute)));
}

void CZavuPlannerViewDay::SetSelection(const COleDateTime& anchor, const COleDateTime& end, BOOL redraw) {
    if (!m_bAttached) {
        return;
    }
    // Both ends are brought into the shown range before they are rounded, so a drag or key that
    // leads outside stops at its edge.
    const COleDateTime from = RowStart(std::clamp(anchor, m_dtDateStart, m_dtDateEnd));
    const COleDateTime to = RowStart(std::clamp(end, m_dtDateStart, m_dtDateEnd));
    const int toLastSecond = MinutesPerRow() * dates::kSecondsPerMinute - 1;
    // The anchor stays the first argument even when the selection runs backwards; the later end is
    // the one stretched to its row's last second. With 30-minute rows, 9:00 to 10:00 becomes
    // 9:00:00 to 10:29:59, and 10:00 back to 9:00 becomes 10:29:59 to 9:00:00.
    CZavuPlannerView::SetSelection(from <= to ? from : dates::AddSeconds(from, toLastSecond),
                                   from <= to ? dates::AddSeconds(to, toLastSecond) : to, redraw);
}

bool CZavuPlannerViewDay::IsWholeDaySelected(int day) const {
    return IsDateInSelection(dates::At(day)) && IsDateInSelection(dates::EndOf(day));
}

// ---- the planner's settings ----

int CZavuPlannerViewDay::GetTimeScale() const {
    // Without a planner the view falls back to hourly rows and, below, to hours 0 to 23, so that
    // row arithmetic still has usable divisors and bounds.
    return m_pPlannerCtrl ? m_pPlannerCtrl->GetTimeScale() : ZAVU_PLANNER_TIME_SCALE_60;
}

int CZavuPlannerViewDay::GetFirstViewHour() const {
    return m_pPlannerCtrl ? m_pPlannerCtrl->GetFirstViewHour() : 0;
}

int CZavuPlannerViewDay::GetLastViewHour() const {
    // The last view hour is itself shown, so code that needs the end of the view adds 1 to it.
    return m_pPlannerCtrl ? m_pPlannerCtrl->GetLastViewHour() : dates::kHoursPerDay - 1;
}

int CZavuPlannerViewDay::GetWorkHourStart(BOOL own) const {
    // From here on the getters have no fallback and need a planner; GetLanes calls them only while
    // the view is attached.
    return m_pPlannerCtrl->GetWorkHourStart(own);
}

int CZavuPlannerViewDay::GetWorkMinuteStart(BOOL own) const {
    return m_pPlannerCtrl->GetWorkMinuteStart(own);
}

int CZavuPlannerViewDay::GetWorkHourEnd(BOOL own) const {
    return m_pPlannerCtrl->GetWorkHourEnd(own);
}

int CZavuPlannerViewDay::GetWorkMinuteEnd(BOOL own) const {
    return m_pPlannerCtrl->GetWorkMinuteEnd(own);
}

int CZavuPlannerViewDay::GetFirstWorkingHour() const {
    return m_pPlannerCtrl->GetFirstWorkingHour();
}

int CZavuPlannerViewDay::GetFirstWorkingMinute() const {
    return m_pPlannerCtrl->GetFirstWorkingMinute();
}

int CZavuPlannerViewDay::GetLastWorkingHour() const {
    return m_pPlannerCtrl->GetLastWorkingHour();
}

int CZavuPlannerViewDay::GetLastWorkingMinute() const {
    return m_pPlannerCtrl->GetLastWorkingMinute();
}

// ---- the layout ----

int CZavuPlannerViewDay::RowsPerHour() const {
    // Relies on rows of at most an hour that divide it evenly: 15 minutes give 4 rows. A longer
    // row would give 0.
    return kMinutesPerHour / MinutesPerRow();
}

int CZavuPlannerViewDay::GetFirstVisibleRow() const {
    return GetFirstViewHour() * RowsPerHour() + m_Scroll.position;
}

std::vector<CZavuPlannerViewDay::Lane> CZavuPlannerViewDay::GetLanes() const {
    std::vector<Lane> lanes;
    // A detached view has no lanes, so loops over them do nothing and the planner is not touched.
    for (int index = 0; m_bAttached && index < GetDayCount(); ++index) {
        // The rectangle may still be empty: AdjustLayoutRect counts strip rows before the columns
        // exist, and that count needs only the day and the resource.
        lanes.push_back({FirstDay() + index, HasDayRects() ? m_arDayRects[index] : CRect(),
                         m_pPlannerCtrl->GetCurrentResourceID(), true, true,
                         GetWorkHourStart() * kMinutesPerHour + GetWorkMinuteStart(),
                         GetWorkHourEnd() * kMinutesPerHour + GetWorkMinuteEnd()});
    }
    return lanes;
}

CZavuAppointments CZavuPlannerViewDay::InLane(CZavuAppointments appointments, const Lane& lane) {
    if (!lane.isShared) {
        // The list was taken by value, so this thins out a copy and leaves the caller's list whole
        // for the next lane.
        std::erase_if(appointments,
                      [&](const CZavuAppointment* other) { return other->GetResourceID() != lane.resource; });
    }
    return appointments;
}

/// Over shared lanes bars run on from day to day; the lanes of a resource are no neighbours, so each stacks its own.
int CZavuPlannerViewDay::CountStripRows() const {
    // The strip keeps room for one row even when there are no long appointments.
    int rows = 1;
    // While some are dragged there are as many as before, too: the hours must not jump under the mouse.
    for (const CZavuAppointments& shown : {Queried(), Remaining(Shown())}) {
        for (const Lane& lane : GetLanes()) {
            rows = std::max(rows, lane.isShared ? CZavuPlannerLayout::CountStripRows(shown, FirstDay(), GetDayCount())
                                                : CZavuPlannerLayout::CountStripRows(InLane(shown, lane), lane.day, 1));
        }
    }
    return rows;
}

void CZavuPlannerViewDay::AdjustLayoutRect(CDC*, const CRect& client) {
    constexpr int kRulerMargin = 5;
    m_rectTimeBar = client;
    // The ruler's width follows the row height held before the grid is fitted below. At a height
    // of 20 it is 50 pixels for hourly rows and 60 for finer ones, plus the scaled margin.
    m_rectTimeBar.right =
        client.left + GlobalData().Scale(kRulerMargin) + m_nRowHeight * (RowsPerHour() == 1 ? 5 : 6) / 2;

    // The count is remembered so that AdjustAppointments can tell when the strip needs another
    // height.
    m_nStripRows = CountStripRows();
    const CZavuPlannerLayout::TimeGrid grid = Layout().FitTimeGrid(
        client.Height(), HeaderRows(), m_nStripRows, RowCount(), m_pPlannerCtrl->IsHeaderScrollingEnabled());
    m_nRowHeight = grid.rowHeight;
    m_nHeaderHeight = grid.headerHeight;
    m_nHeaderAllDayHeight = grid.stripHeight;
    // The total is the index of the last strip row, not a count. With 6 rows of which 4 fit, it is
    // 5 and the page 4; if all fit, 0 and 1 leave nothing to scroll.
    m_HeaderScroll.total = grid.visibleStripRows < m_nStripRows ? m_nStripRows - 1 : 0;
    m_HeaderScroll.page = grid.visibleStripRows < m_nStripRows ? grid.visibleStripRows : 1;
    m_rectView.left = m_rectTimeBar.right;
    m_rectView.top += m_nHeaderHeight + m_nHeaderAllDayHeight;
    // In a very low window the headers may reach past the bottom; the rows then get a height of
    // zero, not a negative one.
    m_rectView.bottom = std::max(m_rectView.bottom, m_rectView.top);
    AdjustScrollSizes();
}

void CZavuPlannerViewDay::AdjustScrollSizes() {
    m_Scroll.page = std::max(m_rectView.Height() / m_nRowHeight, 1);
    m_Scroll.total = RowCount() - 1;
    for (ScrollState* const state : {&m_Scroll, &m_HeaderScroll}) {
        // A larger window or coarser rows can leave an old position past the new end, so both
        // positions are clamped after their sizes are known.
        state->position = std::clamp(state->position, 0, state->LastPosition());
    }
    CZavuPlannerView::AdjustScrollSizes();
}

void CZavuPlannerViewDay::AdjustRects() {
    SetDayRects(CZavuPlannerLayout::Columns(m_rectView, GetDayCount()));
}

void CZavuPlannerViewDay::GetCaptionFormatStrings(CStringArray& formats) const {
    captions::GetDayColumnFormats(formats, GetDrawFlags());
}

CRect CZavuPlannerViewDay::FromMidnight(CRect lane) const {
    // With 30-minute rows 20 pixels high and 8:30 on top, the first visible row is 17 and midnight
    // lies 340 pixels above the lane. Adding a row number times the row height then gives its
    // place on screen.
    lane.top -= GetFirstVisibleRow() * m_nRowHeight;
    return lane;
}

void CZavuPlannerViewDay::AdjustAppointments() {
    BeginPlacing();
    if (!HasWindow() || !HasDayRects()) {
        return;
    }
    // The new count is stored before the layout starts, so that a call coming back here finds it
    // unchanged and goes on to place the appointments instead of starting over.
    if (const int rows = CountStripRows(); std::exchange(m_nStripRows, rows) != rows) {
        AdjustLayout(FALSE);
        return;
    }
    const CZavuAppointments shown = Shown();
    for (CZavuAppointment* const appointment : shown) {
        appointment->ResetDraw();
    }

    const CZavuAppointments remaining = Remaining(shown);
    const CZavuPlannerLayout layout = Layout();
    // Scrolled strip rows move the starting point upwards, possibly above the window; the
    // visibility check later sorts out what cannot be seen.
    const int stripTop = m_nHeaderHeight + 1 - layout.RowStep() * m_HeaderScroll.position;
    const bool hasLinesOnly = HasDrawFlag(ZAVU_PLANNER_DRAW_NO_DURATION_STRIP);
    for (const Lane& lane : GetLanes()) {
        CRect area = FromMidnight(lane.rect);
        area.left += hasLinesOnly && lane.rect.left > m_rectView.left ? 1 : 0;
        // What is being dragged lies over the others and does not push them aside.
        layout.PlaceInColumns(InLane(Queried(), lane), lane.day, area, MinutesPerRow());
        layout.PlaceInColumns(InLane(Dragged(), lane), lane.day, area, MinutesPerRow());
        if (!lane.isShared) {
            layout.PlaceInStrip(InLane(remaining, lane), lane.day, {&lane.rect, 1}, stripTop, false);
        } else if (lane.day == FirstDay()) {
            // Bars over shared lanes are placed once, with the first day, across all columns.
            // Doing it for each lane would place the same bar again for every day.
            layout.PlaceInStrip(remaining, lane.day, DayRects(), stripTop, true);
        }
    }
    for (int day = FirstDay(); day < FirstDay() + GetDayCount(); ++day) {
        CheckVisibleAppointments(dates::At(day), m_rectView, FALSE);
    }
    // The icons depend on where the appointments lie and what is visible, so they come last.
    CheckVisibleUpDownIcons(FALSE);
}

CRect CZavuPlannerViewDay::StripRect() const {
    return {m_rectView.left, m_rectView.top - m_nHeaderAllDayHeight, m_rectView.right, m_rectView.top};
}

void CZavuPlannerViewDay::CheckVisibleAppointments(const COleDateTime& date, const CRect& area, BOOL fullVisible) {
    const CRect strip(area.left, area.top - m_nHeaderAllDayHeight, area.right, area.top);
    const CZavuPlannerLayout layout = Layout();
    for (CZavuAppointment* const appointment : Shown()) {
        const bool isLong = appointment->IsLong();
        // Long appointments are checked against the strip and must fit in it fully; short ones are
        // checked against the rows, where the caller decides whether a part is enough.
        layout.CheckVisible(*appointment, date, isLong ? strip : area, isLong || fullVisible);
    }
}

// ---- the icons for what is out of sight ----

void CZavuPlannerViewDay::ClearVisibleUpDownIcons() {
    CZavuPlannerView::ClearVisibleUpDownIcons();
    m_arHeaderUpRects.clear();
    m_arHeaderDownRects.clear();
}

void CZavuPlannerViewDay::CheckVisibleUpDownIcons(BOOL) {
    // Old icons go first, so none remain when the method leaves early for lack of a planner or an
    // image.
    ClearVisibleUpDownIcons();
    if (!m_bAttached || m_pPlannerCtrl->GetImageSize() == CSize()) {
        return;
    }
    CZavuAppointments longOnes;
    CZavuAppointments shortOnes;
    for (CZavuAppointment* const appointment : Shown()) {
        (appointment->IsLong() ? longOnes : shortOnes).push_back(appointment);
    }
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        const COleDateTime date = dates::At(day++);
        const CRect strip(box.left, box.top - m_nHeaderAllDayHeight, box.right, box.top);
        if (const BYTE hidden = FindHidden(longOnes, date, strip)) {
            AddHeaderUpDownRect(hidden, strip);
        }
        if (const BYTE hidden = FindHidden(shortOnes, date, box)) {
            AddUpDownRect(hidden, box);
        }
    }
}

void CZavuPlannerViewDay::AddIcons(BYTE hidden, CRect area, std::vector<CRect>& up, std::vector<CRect>& down) const {
    const CSize size = m_pPlannerCtrl->GetImageSize();
    const bool isInDay = HasDrawFlag(ZAVU_PLANNER_DRAW_UP_DOWN_IN_DAYS);
    if (!isInDay) {
        // Outside the days the icons sit on the ruler. Its lists take one icon per direction,
        // whichever day asks first; within the days each column adds its own.
        area.SetRect(m_rectTimeBar.left, area.top + 1, m_rectTimeBar.right, area.bottom);
    } else if (HasDrawFlag(ZAVU_PLANNER_DRAW_UP_DOWN_CENTERED)) {
        // Centres the icon in the first and last row: a 16-pixel icon in a row of 24 is moved in
        // by 4.
        area.DeflateRect(0, (m_nRowHeight - size.cy) / 2);
    }
    if ((hidden & ZAVU_PLANNER_HIDDEN_ABOVE) && (isInDay || up.empty())) {
        up.emplace_back(CPoint(area.right - size.cx, area.top), size);
    }
    if ((hidden & ZAVU_PLANNER_HIDDEN_BELOW) && (isInDay || down.empty())) {
        down.emplace_back(CPoint(area.right - size.cx, area.bottom - size.cy - 1), size);
    }
}

void CZavuPlannerViewDay::AddUpDownRect(BYTE hidden, const CRect& day) {
    AddIcons(hidden, day, m_arUpRects, m_arDownRects);
}

void CZavuPlannerViewDay::AddHeaderUpDownRect(BYTE hidden, const CRect& day) {
    AddIcons(hidden, day, m_arHeaderUpRects, m_arHeaderDownRects);
}

// ---- places ----

CRect CZavuPlannerViewDay::RowRect(const CRect& lane, const COleDateTime& date) const {
    // The whole division picks the row: 9:40 is minute 580, so with 30-minute rows it falls in row
    // 19, which begins at 9:30.
    const int top = FromMidnight(lane).top + dates::MinuteOfDay(date) / MinutesPerRow() * m_nRowHeight;
    return lane.IsRectNull() ? CRect() : CRect(lane.left, top, lane.right, top + m_nRowHeight);
}

CRect CZavuPlannerViewDay::GetDayRect(const COleDateTime& date) const {
    return RowRect(CZavuPlannerView::GetDayRect(date), date);
}

CRect CZavuPlannerViewDay::GetAppointmentsRect() const {
    return {m_rectTimeBar.left, m_rectView.top, m_rectView.right, m_rectView.bottom};
}

BOOL CZavuPlannerViewDay::EnsureVisible(const CZavuAppointment* appointment, BOOL partialOK) {
    const auto pieces =
        appointment && HasWindow() ? appointment->GetDrawPieces() : std::vector<CZavuAppointmentDrawStructEx>();
    // An appointment that has not been placed has no pieces, and there is nothing to scroll to.
    if (pieces.empty()) {
        return FALSE;
    }
    const bool isLong = appointment->IsLong();
    const bool isInView = std::ranges::any_of(pieces, &CZavuAppointmentDrawStructEx::IsVisible);
    // For a long appointment its first piece decides, and without header scrolling it is accepted
    // as it is. A short one passes here only if a part is enough; otherwise ScrollIntoView works
    // out whether it has to move.
    if (isLong ? pieces[0].IsVisible() || !m_pPlannerCtrl->IsHeaderScrollingEnabled() : partialOK && isInView) {
        return TRUE;
    }
    return ScrollIntoView(pieces[0].GetRect(), isLong);
}

BOOL CZavuPlannerViewDay::ScrollIntoView(const CRect& piece, bool isInStrip) {
    const ScrollState& scroll = isInStrip ? m_HeaderScroll : m_Scroll;
    const int step = isInStrip ? Layout().RowStep() : m_nRowHeight;
    // Rounding down matters above the view: with rows of 20, a piece starting 10 pixels too high
    // gives row -1, where plain division would give 0 and no scrolling.
    const int firstRow = dates::FloorDivide(piece.top + 1 - (isInStrip ? StripRect() : m_rectView).top, step);
    // With a page of 10, a piece of 3 rows at row 9 reaches 2 rows too far, so the view moves by
    // 2. One of 12 rows at row 3 would need 5, but moves by 3 to keep its start in view. A
    // negative first row scrolls back by that much.
    const int rowsBelow = firstRow + std::max(piece.Height() / step, 1) - scroll.page;
    // Where not all of it fits, its start is shown.
    const int distance = std::min(firstRow, std::max(rowsBelow, 0));
    return distance == 0 || OnVScroll(SB_THUMBPOSITION, static_cast<UINT>(std::max(scroll.position + distance, 0)),
                                      isInStrip ? m_pPlannerCtrl->GetHeaderScrollBarCtrl(SB_VERT) : nullptr);
}

void CZavuPlannerViewDay::ShowNearestHidden(const CPoint& icon, bool isAbove) {
    const bool isInStrip = icon.y < m_rectView.top;
    const CRect area = isInStrip ? StripRect() : m_rectView;
    // On the ruler one icon stands for all days.
    const auto day =
        std::ranges::find_if(m_arDayRects, [&](const CRect& box) { return box.left <= icon.x && icon.x <= box.right; });
    // An icon outside every column searches the full width.
    const CRect columns = day == m_arDayRects.end() ? area : *day;
    CRect nearest;
    for (const CZavuAppointment* const appointment : Queried()) {
        for (const CZavuAppointmentDrawStructEx& piece : appointment->GetDrawPieces()) {
            const CRect& rect = piece.GetRect();
            const bool isHidden = !piece.IsVisible() && (isAbove ? rect.top < area.top : rect.bottom >= area.bottom);
            const bool isOfDay = rect.left < columns.right && rect.right > columns.left;
            // Nearest means the lowest top among those hidden above and the highest among those
            // below: of tops at -200 and -40, the one at -40 is chosen.
            if (appointment->IsLong() == isInStrip && isHidden && isOfDay &&
                (nearest.IsRectNull() || (isAbove ? rect.top > nearest.top : rect.top < nearest.top))) {
                nearest = rect;
            }
        }
    }
    if (!nearest.IsRectNull()) {
        ScrollIntoView(nearest, isInStrip);
    }
}

int CZavuPlannerViewDay::HitTest(const CPoint& point) const {
    const int area = HitTestArea(point);
    // Icons, captions and the ruler take precedence, so an appointment lying beneath them is not
    // reported.
    const bool mayHoldOne = area == ZAVU_PLANNER_HT_CLIENT || area == ZAVU_PLANNER_HT_ALL_DAY;
    const int onAppointment = mayHoldOne ? HitTestAppointment(point) : ZAVU_PLANNER_HT_NOWHERE;
    return onAppointment != ZAVU_PLANNER_HT_NOWHERE ? onAppointment : area;
}

/// One that is scrolled up goes on under the strip, where it cannot be hit.
CZavuAppointment* CZavuPlannerViewDay::GetAppointmentFromPoint(const CPoint& point) const {
    const bool isAboveRows = point.y < m_rectView.top;
    for (CZavuAppointment* const appointment : GetQueryAppointments()) {
        if (appointment->PointInDrawRect(point) && appointment->IsLong() == isAboveRows) {
            return appointment;
        }
    }
    return nullptr;
}

int CZavuPlannerViewDay::HitTestArea(const CPoint& point) const {
    const bool isOnRuler = m_rectTimeBar.PtInRect(point);
    // This rectangle starts at 0, not at the top of the rows, so that captions and strip count as
    // hits too.
    if (!isOnRuler && !CRect(m_rectView.left, 0, m_rectView.right, m_rectView.bottom).PtInRect(point)) {
        return ZAVU_PLANNER_HT_NOWHERE;
    }
    if (point.y >= m_rectView.top) {
        return HitTestIcons(point, m_arUpRects, m_arDownRects,
                            isOnRuler ? ZAVU_PLANNER_HT_TIME_BAR : ZAVU_PLANNER_HT_CLIENT);
    }
    const int area = isOnRuler                   ? ZAVU_PLANNER_HT_NOWHERE
                     : point.y < m_nHeaderHeight ? ZAVU_PLANNER_HT_HEADER
                                                 : ZAVU_PLANNER_HT_ALL_DAY;
    // The ruler's part above the rows is nowhere, except where an icon for hidden long
    // appointments lies on it.
    return HitTestIcons(point, m_arHeaderUpRects, m_arHeaderDownRects, area);
}

COleDateTime CZavuPlannerViewDay::GetDateFromPoint(const CPoint& point) const {
    int day = FirstDay();
    // Points left of the columns belong to the first day and points right of them to the last, so
    // a drag past the edge still yields a shown day.
    for (int index = 1; index < m_arDayRects.GetSize() && point.x >= m_arDayRects[index].left; ++index) {
        ++day;
    }
    if (point.y < m_rectView.top) {
        return dates::At(day);
    }
    const int lastRow = (GetLastViewHour() + 1) * RowsPerHour() - 1;
    // Below the last row the point counts as in it. With a last view hour of 17 and 30-minute rows
    // that is row 35, beginning at 17:30.
    const int row = std::min(GetFirstVisibleRow() + (point.y - m_rectView.top) / m_nRowHeight, lastRow);
    // The hours are the current day's, unless that is a weekend's which a work week lacks.
    return dates::At(m_rectTimeBar.PtInRect(point) && IsShown(m_dtDate) ? dates::Day(m_dtDate) : day,
                     row * MinutesPerRow() * dates::kSecondsPerMinute);
}

// ---- the mark of the present time ----

BOOL CZavuPlannerViewDay::IsCurrentTimeVisible() const {
    const COleDateTime now = COleDateTime::GetCurrentTime();
    return now >= dates::At(FirstDay(), GetFirstViewHour() * dates::kSecondsPerHour) &&
           now < dates::At(dates::Day(m_dtDateEnd), (GetLastViewHour() + 1) * dates::kSecondsPerHour);
}

void CZavuPlannerViewDay::RedrawClock() {
    // Only the ruler is repainted, as the mark of the present time is drawn there.
    m_pPlannerCtrl->RedrawWindow(&m_rectTimeBar);
}
