/*
 * Holds what planner views share: the tie to the planner control, the range of days, the
 * selection, fonts, layout, hit tests and drawing. OnActivate attaches the view, queries
 * appointments and lays it out; until then, and after OnDeactivate, most calls do nothing or give
 * neutral answers. AdjustLayout measures fonts, places the day boxes and then the appointments,
 * and UpdateLayoutIfNeeded repeats as much of that as has become stale. Drawing and hit tests read
 * the rectangles left by the last layout. Painting of captions and backgrounds goes to the current
 * look, and the appointments draw themselves.
 */
#include "uilib/planner/views/PlannerView.h"

#include <algorithm>

#include "uilib/foundation/GlobalData.h"
#include "uilib/planner/PlannerClockIcons.h"
#include "uilib/planner/PlannerImages.h"
#include "uilib/planner/PlannerManagerCtrl.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/model/AppointmentStorage.h"
#include "uilib/planner/model/PlannerText.h"
#include "uilib/planner/views/AppointmentPainter.h"
#include "uilib/planner/views/PlannerCaptions.h"
#include "uilib/themes/Look.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuPlannerView, CObject)

CZavuPlannerView::CZavuPlannerView() {
    // Gives the view a range of one day from the start, so that FirstDay and the clamping in
    // SetSelection have proper bounds before a date is set.
    SetRange(0, 1);
}

CZavuPlannerView::~CZavuPlannerView() = default;

// ---- its planner ----

void CZavuPlannerView::TakeDateFrom(const CZavuPlannerView* former) {
    // A former view hands its date on, even over one set here. Without it, today serves only where
    // no date is set.
    if (former) {
        m_dtDate = former->m_dtDate;
    } else if (!dates::IsSet(m_dtDate)) {
        m_dtDate = dates::At(dates::Today());
    }
}

void CZavuPlannerView::OnActivate(CZavuPlannerManagerCtrl* planner, const CZavuPlannerView*) {
    if (m_bAttached || !planner) {
        return;
    }
    m_pPlannerCtrl = planner;
    // Must be set before the calls below, since QueryAppointments and AdjustLayout return at once
    // for a view that is not attached. The query precedes the layout, which places what it found.
    m_bAttached = true;
    m_Scroll = m_HeaderScroll = {};
    UpdateResources();
    QueryAppointments();
    AdjustLayout();
}

void CZavuPlannerView::OnDeactivate(CZavuPlannerManagerCtrl*) {
    if (m_bAttached) {
        // The timer is stopped while the view still counts as attached: StopTimer asks HasWindow,
        // and would otherwise forget the number of the timer without ending it.
        StopEditTimer();
        StopTimer(FALSE);
        ClearDragAppointments();
        m_bAttached = false;
    }
}

void CZavuPlannerView::StartTimer(BOOL redraw) {
    constexpr UINT kEveryMinute = 60'000;
    // AdjustLayout comes here each time, so a running timer is left alone and its minute does not
    // start again.
    if (m_nTimerID == 0 && HasWindow()) {
        m_dtCurrentTime = COleDateTime::GetCurrentTime();
        m_nTimerID = m_pPlannerCtrl->SetTimer(kClockTimer, kEveryMinute);
    }
    if (redraw) {
        UpdateClock();
    }
}

void CZavuPlannerView::StopTimer(BOOL redraw) {
    if (std::exchange(m_nTimerID, 0) != 0 && HasWindow()) {
        m_pPlannerCtrl->KillTimer(kClockTimer);
    }
    if (redraw) {
        UpdateClock();
    }
}

void CZavuPlannerView::UpdateClock() {
    if (!HasWindow()) {
        return;
    }
    const COleDateTime now = COleDateTime::GetCurrentTime();
    // The stored time is replaced and its old value compared in one step. A new day needs a full
    // redraw, since what is marked as today changes; otherwise the clock is enough.
    const bool isNewDay = dates::Day(now) != dates::Day(std::exchange(m_dtCurrentTime, now));
    isNewDay ? Redraw() : RedrawClock();
}

bool CZavuPlannerView::HasWindow() const {
    return m_bAttached && m_pPlannerCtrl->m_hWnd;
}

void CZavuPlannerView::Redraw() {
    if (HasWindow()) {
        m_pPlannerCtrl->Redraw();
    }
}

DWORD CZavuPlannerView::GetDrawFlags() const {
    // Asks for the planner itself and not for the attachment, so the flags can still be read after
    // OnDeactivate, which keeps the pointer.
    return m_pPlannerCtrl ? m_pPlannerCtrl->GetDrawFlags() : 0;
}

BOOL CZavuPlannerView::IsReadOnly() const {
    return !m_bAttached || m_pPlannerCtrl->IsReadOnly();
}

BOOL CZavuPlannerView::IsCaptured() const {
    return m_bAttached && m_pPlannerCtrl->IsCaptured();
}

BOOL CZavuPlannerView::IsDragDrop() const {
    return m_bAttached && m_pPlannerCtrl->IsDragDrop();
}

DROPEFFECT CZavuPlannerView::GetDropEffect() const {
    return m_bAttached ? m_pPlannerCtrl->GetDropEffect() : DROPEFFECT_NONE;
}

CZavuAppointmentArray& CZavuPlannerView::GetQueryAppointments() const {
    // Callers get a reference, so there has to be an array to refer to. All views that are not
    // attached share this one, and callers must leave it empty.
    static CZavuAppointmentArray none;
    return m_bAttached ? m_pPlannerCtrl->GetQueryAppointments() : none;
}

const CZavuAppointmentList& CZavuPlannerView::GetSelectedAppointments() const {
    static const CZavuAppointmentList none;
    return m_bAttached ? m_pPlannerCtrl->GetSelectedAppointments() : none;
}

void CZavuPlannerView::SelectAppointment(CZavuAppointment* appointment, BOOL select, BOOL redraw) {
    if (m_bAttached) {
        m_pPlannerCtrl->SelectAppointment(appointment, select, redraw);
    }
}

void CZavuPlannerView::ClearAppointmentSelection(BOOL redraw) {
    if (m_bAttached) {
        m_pPlannerCtrl->ClearAppointmentSelection(redraw);
    }
}

void CZavuPlannerView::QueryAppointments() {
    if (m_bAttached) {
        m_pPlannerCtrl->QueryAppointments();
    }
}

// ---- dates ----

void CZavuPlannerView::SetRange(int firstDay, int days) {
    // The first day is moved so that the whole range stays within the calendar's limits: near the
    // end of the calendar a week begins earlier but is still seven days long.
    firstDay = std::clamp(firstDay, dates::kFirstDay, dates::kLastDay - days + 1);
    m_dtDateStart = dates::At(firstDay);
    m_dtDateEnd = dates::EndOf(firstDay + days - 1);
}

int CZavuPlannerView::FirstDay() const {
    return dates::Day(m_dtDateStart);
}

int CZavuPlannerView::GetDayCount() const {
    // The end is the end of the last day and not the midnight after it, so a range of seven days
    // holds six whole days, plus one.
    return dates::WholeDays(m_dtDateStart, m_dtDateEnd) + 1;
}

void CZavuPlannerView::SetDate(const COleDateTime& date) {
    SetCurrentDay(date);
    QueryAppointments();
    // Selects the date itself as both ends, so this has to follow SetCurrentDay. The redraw is
    // left to AdjustLayout.
    SetSelection(m_dtDate, m_dtDate, FALSE);
    AdjustLayout();
}

void CZavuPlannerView::SetCurrentDay(const COleDateTime& date) {
    m_dtDate = dates::Midnight(date);
}

void CZavuPlannerView::SetSelection(const COleDateTime& anchor, const COleDateTime& end, BOOL redraw) {
    if (dates::IsValid(anchor) && dates::IsValid(end)) {
        // The two ends are kept in the order given, so the anchor may be the later one; readers
        // sort them with minmax. If either date is invalid, the former selection stays.
        m_dtSelection[0] = std::clamp(anchor, m_dtDateStart, m_dtDateEnd);
        m_dtSelection[1] = std::clamp(end, m_dtDateStart, m_dtDateEnd);
    }
    if (redraw) {
        Redraw();
    }
}

void CZavuPlannerView::SelectInterval(const COleDateTime& start, const COleDateTime& finish) {
    // A selection includes its last second: 9:00 to 9:30 is kept as 9:00:00 to 9:29:59, which
    // keeps it out of the next row. An interval that is empty or runs backwards selects its start
    // alone.
    SetSelection(start, start < finish ? dates::AddSeconds(finish, -1) : start, FALSE);
}

BOOL CZavuPlannerView::IsDateInSelection(const COleDateTime& date) const {
    const auto [first, last] = std::minmax(m_dtSelection[0], m_dtSelection[1]);
    return first <= date && date <= last;
}

// ---- fonts ----

HFONT CZavuPlannerView::SetFont(HFONT font) {
    const HFONT former = std::exchange(m_hFont, font);
    // The bold and the turned font are derived from the one given, so they go first. Where no new
    // ones can be made they stay empty, and GetFont and GetFontVertical use the global fonts
    // instead.
    m_fontBold.DeleteObject();
    m_fontVertical.DeleteObject();
    if (LOGFONT regular{}; font && ::GetObject(font, sizeof regular, &regular)) {
        LOGFONT bold = regular;
        bold.lfWeight = FW_BOLD;
        m_fontBold.CreateFontIndirect(&bold);
        // Angles are in tenths of a degree: 900 is a quarter turn, with the text running upwards.
        regular.lfEscapement = regular.lfOrientation = 900;
        m_fontVertical.CreateFontIndirect(&regular);
    }
    if (font != former) {
        AdjustLayout();
    }
    // The view does not delete the former font; it goes back to the caller.
    return former;
}

HFONT CZavuPlannerView::GetFont(BOOL bold) const {
    if (bold && HasDrawFlag(ZAVU_PLANNER_DRAW_BOLD_CAPTIONS)) {
        return m_fontBold.m_hObject ? m_fontBold : GlobalData().fontBold;
    }
    // The type is asked, not just whether a handle is there, so a null handle or one that no
    // longer stands for a font leads to the global font.
    return ::GetObjectType(m_hFont) == OBJ_FONT ? m_hFont : static_cast<HFONT>(GlobalData().fontRegular);
}

HFONT CZavuPlannerView::GetFontVertical() const {
    return m_fontVertical.m_hObject ? m_fontVertical : GlobalData().fontVertCaption;
}

HFONT CZavuPlannerView::SelectFont(CDC* dc, BOOL bold) const {
    // Answers the font that was selected before, for the caller to put back.
    return dc ? static_cast<HFONT>(::SelectObject(dc->m_hDC, GetFont(bold))) : nullptr;
}

// ---- the layout ----

void CZavuPlannerView::AdjustLayout(BOOL redraw) {
    if (!HasWindow()) {
        return;
    }
    StartTimer(FALSE);
    // Remembers what the heights below depend on, so that UpdateLayoutIfNeeded can tell when they
    // are out of date.
    m_LookOfLayout = {GetDrawFlags(), Look()->GetPlannerRowExtraHeight()};
    {
        CClientDC dc(m_pPlannerCtrl);
        const CZavuViewFont regular(&dc, GetFont());
        // A time with a two-digit hour on both a 12-hour and a 24-hour clock, so that the width
        // serves for the others too.
        m_nTimeWidth = dc.GetTextExtent(FormatAppointmentTime(COleDateTime(2005, 1, 1, 22, 59, 0))).cx;
        SelectFont(&dc, TRUE);
        TEXTMETRIC metrics{};
        dc.GetTextMetrics(&metrics);
        // A row has to hold the tallest of a line of bold text, the clock icon and the appointment
        // images, each with some room around it.
        m_nRowHeight =
            std::max({metrics.tmHeight + GlobalData().Scale(Look()->GetPlannerRowExtraHeight() + 4),
                      GetClockIconSize().cy + GlobalData().Scale(2), GetPlannerImageSize().cy + GlobalData().Scale(2)});

        CRect client;
        m_pPlannerCtrl->GetClientRect(&client);
        // The order matters from here on. The view starts with the whole client area,
        // AdjustLayoutRect takes off what the view needs, PlaceScrollBars reads the resulting top
        // and cuts the right side, AdjustRects places the days in what is left, and the caption
        // format is measured against those days.
        m_rectView = client;
        AdjustLayoutRect(&dc, client);
        PlaceScrollBars(client);
        m_arDayRects.RemoveAll();
        ClearVisibleUpDownIcons();
        AdjustRects();
        AdjustCaptionFormat(&dc);
    }
    AdjustAppointments();
    // Setting the selection to itself clamps it to the range, which may have changed since.
    SetSelection(m_dtSelection[0], m_dtSelection[1], redraw);
}

void CZavuPlannerView::UpdateLayoutIfNeeded() {
    // A change of resources, flags or extra height calls for the whole layout; appointments that
    // are merely not placed are put into the boxes that exist.
    if (UpdateResources() || m_LookOfLayout != std::pair(GetDrawFlags(), Look()->GetPlannerRowExtraHeight())) {
        AdjustLayout(FALSE);
    } else if (!m_bPlaced) {
        AdjustAppointments();
    }
}

void CZavuPlannerView::BeginPlacing() {
    ClearVisibleUpDownIcons();
    // Marks the appointments as placed before that is done, and the tooltips as due.
    // UpdateToolTipsIfNeeded fetches those later, once for each placing.
    m_bUpdateToolTips = m_bPlaced = true;
}

void CZavuPlannerView::PlaceScrollBars(const CRect& client) {
    const bool hasBar = m_pPlannerCtrl->IsScrollBarShown();
    const bool hasHeaderBar = hasBar && m_pPlannerCtrl->IsHeaderScrollingEnabled() && IsHeaderScrollingEnabled();
    const int left = client.right - ::GetSystemMetrics(SM_CXHSCROLL);
    // The header's bar reaches from the client's top down to the view's, and the main bar takes
    // the rest. Without a header bar the split lies at the top, and the main bar has the full
    // height.
    const int split = hasHeaderBar ? m_rectView.top : client.top;
    if (hasBar) {
        m_rectView.right = std::max(left, m_rectView.left);
    }
    const auto place = [&](CScrollBar* bar, bool isShown, int top, int bottom) {
        if (bar) {
            // Hidden bars are placed as well, so one call settles position and visibility
            // together.
            bar->SetWindowPos(nullptr, left, top, client.right - left, bottom - top,
                              SWP_NOZORDER | SWP_NOACTIVATE | (isShown ? SWP_SHOWWINDOW : SWP_HIDEWINDOW));
        }
    };
    place(m_pPlannerCtrl->GetHeaderScrollBarCtrl(SB_VERT), hasHeaderBar, client.top, split);
    place(m_pPlannerCtrl->GetScrollBarCtrl(SB_VERT), hasBar, split, client.bottom);
}

void CZavuPlannerView::AdjustScrollSizes() {
    if (!HasWindow()) {
        return;
    }
    for (const auto& [bar, state] : {std::pair(m_pPlannerCtrl->GetHeaderScrollBarCtrl(SB_VERT), m_HeaderScroll),
                                     std::pair(m_pPlannerCtrl->GetScrollBarCtrl(SB_VERT), m_Scroll)}) {
        if (bar) {
            SCROLLINFO info{};
            info.cbSize = sizeof info;
            info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS;
            info.nMax = state.total;
            info.nPage = static_cast<UINT>(state.page);
            info.nPos = state.position;
            bar->SetScrollInfo(&info);
            // A bar with nothing to scroll stays in sight but is disabled, as it is in a disabled
            // window.
            bar->EnableScrollBar(state.LastPosition() > 0 && m_pPlannerCtrl->IsWindowEnabled() ? ESB_ENABLE_BOTH
                                                                                               : ESB_DISABLE_BOTH);
        }
    }
}

void CZavuPlannerView::SetDayRects(std::span<const CRect> rects) {
    // The rectangles must come in day order from FirstDay(), because GetDayRect and DayIndexAt
    // turn an index into a day.
    m_arDayRects.SetSize(std::ssize(rects));
    std::ranges::copy(rects, m_arDayRects.begin());
}

void CZavuPlannerView::AdjustCaptionFormat(CDC* dc) {
    constexpr int kMargin = 6;
    CStringArray formats;
    GetCaptionFormatStrings(formats);
    // The name of a split caption stands in the middle, and so needs free room at its right too.
    const int sixths = HasDrawFlag(ZAVU_PLANNER_DRAW_SPLIT_CAPTIONS) ? 10 : 6;
    m_strCaptionFormat = captions::ChooseFormat(
        *dc, formats, m_strCaptionFormat, FirstDay(), DayRects(),
        [&](int text, int box) { return text * sixths / 6 + GlobalData().Scale(kMargin) <= box; });
}

CZavuAppointments CZavuPlannerView::Queried() const {
    return {GetQueryAppointments().begin(), GetQueryAppointments().end()};
}

CZavuAppointments CZavuPlannerView::Dragged() const {
    // During a drag whose capture matches this view, the copies are left out unless the effect is
    // to copy.
    const bool isAtHome = IsDragDrop() && IsCaptureMatched() && (GetDropEffect() & DROPEFFECT_COPY) == 0;
    return isAtHome ? CZavuAppointments() : CZavuAppointments(m_arDragAppointments.begin(), m_arDragAppointments.end());
}

CZavuAppointments CZavuPlannerView::Shown() const {
    CZavuAppointments all = Queried();
    std::ranges::copy(Dragged(), std::back_inserter(all));
    return all;
}

bool CZavuPlannerView::IsMovedAway(const CZavuAppointment& appointment) const {
    // The counterpart of Dragged: while a move has its target elsewhere, the selected originals
    // vanish here. The copies are also checked for, so that they do not hide themselves.
    return appointment.IsSelected() && IsDragDrop() && GetDropEffect() == DROPEFFECT_MOVE && !IsCaptureMatched() &&
           CanTransfer(appointment) && !m_arDragAppointments.Contains(&appointment);
}

CZavuAppointments CZavuPlannerView::Remaining(CZavuAppointments appointments) const {
    std::erase_if(appointments, [this](const CZavuAppointment* other) { return IsMovedAway(*other); });
    return appointments;
}

void CZavuPlannerView::CheckVisibleAppointments(const COleDateTime& date, const CRect& area, BOOL fullVisible) {
    const CZavuPlannerLayout layout = Layout();
    for (CZavuAppointment* const appointment : Shown()) {
        layout.CheckVisible(*appointment, date, area, fullVisible);
    }
}

void CZavuPlannerView::ClearVisibleUpDownIcons() {
    m_arUpRects.clear();
    m_arDownRects.clear();
}

BYTE CZavuPlannerView::FindHidden(const CZavuAppointments& appointments, const COleDateTime& date,
                                  const CRect& area) const {
    BYTE hidden = 0;
    for (const CZavuAppointment* const appointment : appointments) {
        // Relies on the marks set by CheckVisibleAppointments, so that has to run first.
        if (appointment->IsVisibleDraw(date) || !IsAppointmentInDate(appointment, date) || IsMovedAway(*appointment)) {
            continue;
        }
        const CRect rect = appointment->GetDrawRect(date);
        // An appointment that was never placed has a null rectangle, whose top of zero would pass
        // for one above the area. One that sticks out at both ends is reported as above only.
        if (rect.top < area.top && !rect.IsRectNull()) {
            hidden |= ZAVU_PLANNER_HIDDEN_ABOVE;
        } else if (rect.bottom >= area.bottom) {
            hidden |= ZAVU_PLANNER_HIDDEN_BELOW;
        }
    }
    return hidden;
}

void CZavuPlannerView::CheckVisibleUpDownIcons(BOOL fullVisible) {
    ClearVisibleUpDownIcons();
    if (!m_bAttached || m_pPlannerCtrl->GetImageSize() == CSize()) {
        return;
    }
    const CZavuAppointments shown = Shown();
    int day = FirstDay();
    for (const CRect& box : m_arDayRects) {
        // The day moves on with each box, whether or not something is hidden in it.
        if (const BYTE hidden = FindHidden(shown, dates::At(day++), box)) {
            // With `fullVisible`, only the sign for more below is asked for, whichever way the
            // appointments are hidden.
            AddUpDownRect(fullVisible ? BYTE{ZAVU_PLANNER_HIDDEN_BELOW} : hidden, box);
        }
    }
}

// ---- places ----

CRect CZavuPlannerView::GetDayRect(const COleDateTime& date) const {
    return IsShown(date) && HasDayRects() ? m_arDayRects[dates::Day(date) - FirstDay()] : CRect();
}

int CZavuPlannerView::DayIndexAt(CPoint point) const {
    for (int index = 0; index < m_arDayRects.GetSize(); ++index) {
        CRect box = m_arDayRects[index];
        // One pixel more at the right and at the bottom takes in the line between two boxes, so a
        // click on a line belongs to the box before it and does not fall between the days.
        box.InflateRect(0, 0, 1, 1);
        if (box.PtInRect(point)) {
            return index;
        }
    }
    return -1;
}

COleDateTime CZavuPlannerView::GetDateFromPoint(const CPoint& point) const {
    const int index = DayIndexAt(point);
    return index < 0 ? COleDateTime() : dates::At(FirstDay() + index);
}

UINT CZavuPlannerView::GetResourceFromPoint(const CPoint&) const {
    return m_bAttached ? m_pPlannerCtrl->GetCurrentResourceID() : 0;
}

CZavuAppointment* CZavuPlannerView::GetAppointmentFromPoint(const CPoint& point) const {
    // Looks only at queried appointments, not at copies being dragged. Where rectangles overlap,
    // the first in the query's order wins.
    for (CZavuAppointment* const appointment : GetQueryAppointments()) {
        if (appointment->PointInDrawRect(point)) {
            return appointment;
        }
    }
    return nullptr;
}

int CZavuPlannerView::HitTest(const CPoint& point) const {
    const int area = HitTestArea(point);
    // Icons and whatever else the area reports go before an appointment that lies beneath them. An
    // appointment outside the view's rectangle can still be hit.
    const bool mayHoldOne = area == ZAVU_PLANNER_HT_CLIENT || area == ZAVU_PLANNER_HT_NOWHERE;
    const int onAppointment = mayHoldOne ? HitTestAppointment(point) : ZAVU_PLANNER_HT_NOWHERE;
    return onAppointment != ZAVU_PLANNER_HT_NOWHERE ? onAppointment : area;
}

int CZavuPlannerView::HitTestIcons(CPoint point, const std::vector<CRect>& up, const std::vector<CRect>& down,
                                   int otherwise) const {
    const auto holds = [&](const CRect& rect) { return rect.PtInRect(point); };
    if (HasDrawFlag(ZAVU_PLANNER_DRAW_NO_UP_DOWN)) {
        return otherwise;
    }
    return std::ranges::any_of(up, holds)     ? ZAVU_PLANNER_HT_ICON_UP
           : std::ranges::any_of(down, holds) ? ZAVU_PLANNER_HT_ICON_DOWN
                                              : otherwise;
}

CRect CZavuPlannerView::GetRoomForText(CRect rect) const {
    constexpr int kGap = 2;
    for (const std::vector<CRect>* const signs : {&m_arUpRects, &m_arDownRects}) {
        for (const CRect& sign : *signs) {
            if (HasDrawFlag(ZAVU_PLANNER_DRAW_NO_UP_DOWN) || (sign & rect).IsRectEmpty()) {
                continue;
            }
            // If at least one row fits above the sign, the text loses height, otherwise width.
            // With rows 20 high and a top of 100, a sign at 125 cuts the bottom to 125, and one at
            // 110 cuts the right side. Each cut applies before the next sign is tested.
            if (sign.top - rect.top >= m_nRowHeight) {
                rect.bottom = sign.top;
            } else {
                rect.right = std::max(sign.left - GlobalData().Scale(kGap), rect.left);
            }
        }
    }
    return rect;
}

int CZavuPlannerView::HitTestArea(const CPoint& point) const {
    return m_rectView.PtInRect(point) ? HitTestIcons(point, m_arUpRects, m_arDownRects, ZAVU_PLANNER_HT_CLIENT)
                                      : ZAVU_PLANNER_HT_NOWHERE;
}

int CZavuPlannerView::HitTestAppointment(const CPoint& point) const {
    const CZavuAppointment* const appointment = GetAppointmentFromPoint(point);
    const int code = appointment ? appointment->HitTest(point) : ZAVU_APPOINTMENT_HT_NOWHERE;
    const bool isKnown = code >= ZAVU_APPOINTMENT_HT_BODY && code <= ZAVU_APPOINTMENT_HT_RIGHT;
    // Moves an appointment's code into the planner's range by its distance from the body. This
    // needs both sets of codes to keep the same order from body to right.
    return isKnown ? code - ZAVU_APPOINTMENT_HT_BODY + ZAVU_PLANNER_HT_APPOINTMENT : ZAVU_PLANNER_HT_NOWHERE;
}

void CZavuPlannerView::ScreenToClient(POINT* point) const {
    if (HasWindow()) {
        m_pPlannerCtrl->ScreenToClient(point);
    }
}

// ---- drawing ----

BYTE CZavuPlannerView::DrawAppointments(CDC* dc, const CZavuAppointments& appointments, const CRect& area,
                                        const COleDateTime& date) {
    const bool isOneDay = dates::IsSet(date);
    const bool isDragging = IsDragDrop() && GetDropEffect() != DROPEFFECT_NONE;
    for (CZavuAppointment* const appointment : appointments) {
        if ((isOneDay && !IsAppointmentInDate(appointment, date)) || IsMovedAway(*appointment)) {
            continue;
        }
        // While copies follow the mouse, it is they that look selected.
        const BOOL isSelected = appointment->IsSelected();
        // The selection is changed just for the drawing and put back right after it, so the
        // appointment's real state outlasts the drag.
        appointment->SetSelected(isSelected && (!isDragging || m_arDragAppointments.Contains(appointment)));
        appointment->OnDraw(dc, this, date);
        appointment->SetSelected(isSelected);
    }
    // Without a date there is no single box to judge by, so nothing is reported as hidden.
    return isOneDay ? FindHidden(appointments, date, area) : BYTE{0};
}

BYTE CZavuPlannerView::OnDrawAppointments(CDC* dc, const CRect& area, const COleDateTime& date) {
    return DrawAppointments(dc, Shown(), area, date);
}

void CZavuPlannerView::OnDrawAppointment(CDC* dc, CZavuAppointment* appointment, CZavuAppointmentDrawStructEx* piece) {
    if (dc && appointment && piece) {
        CZavuAppointmentPainter(*dc, *this, *appointment, *piece).DrawRow();
    }
}

void CZavuPlannerView::DrawUpDownIcons(CDC* dc, const std::vector<CRect>& up, const std::vector<CRect>& down) const {
    if (!dc || !m_bAttached || HasDrawFlag(ZAVU_PLANNER_DRAW_NO_UP_DOWN)) {
        return;
    }
    int image = 0;
    for (const std::vector<CRect>* const rects : {&up, &down}) {
        // One icon is fetched for a whole list and destroyed after it, and none for an empty list.
        if (const HICON icon = rects->empty() ? nullptr : m_pPlannerCtrl->GetImageIcon(image)) {
            for (const CRect& rect : *rects) {
                ::DrawIconEx(*dc, rect.left, rect.top, icon, rect.Width(), rect.Height(), 0, nullptr, DI_NORMAL);
            }
            ::DestroyIcon(icon);
        }
        // Counts for an empty list too, so that image 0 stays the one for up and image 1 the one
        // for down.
        ++image;
    }
}

void CZavuPlannerView::OnDrawUpDownIcons(CDC* dc) {
    // A view lower than the icon shows none.
    if (m_bAttached && m_rectView.Height() >= m_pPlannerCtrl->GetImageSize().cy) {
        DrawUpDownIcons(dc, m_arUpRects, m_arDownRects);
    }
}

void CZavuPlannerView::OnDrawHeader(CDC* dc, const CRect& rect, int cellWidth) {
    constexpr int kLeastRest = 4;
    Look()->OnDrawPlannerDayCaption(dc, this, rect);
    // A cell width of zero would keep the loop from moving on. Cells of 100 in a header 300 wide
    // get separators at 99 and 199; the one at 299 is dropped, being too close to the end.
    for (int x = rect.left + cellWidth - 1; cellWidth > 0 && x < rect.right - kLeastRest; x += cellWidth) {
        Look()->OnDrawPlannerDayCaptionBorder(dc, this, CRect(x, rect.top + 2, x + 2, rect.bottom - 2));
    }
}

COLORREF CZavuPlannerView::OnDrawDayCaption(CDC* dc, const CRect& rect, BOOL isToday, BOOL selected,
                                            BOOL noBottomLine) {
    return Look()->OnDrawAppointmentSelection(dc, this, rect, isToday, selected, noBottomLine, TRUE);
}

void CZavuPlannerView::OnDrawCaptionText(CDC* dc, const CRect& rect, const CString& text, COLORREF color, int align,
                                         BOOL highlight) {
    Look()->OnDrawPlannerCaptionText(dc, this, rect, text, color, align, highlight);
}

void CZavuPlannerView::OnDrawCaptionDate(CDC* dc, const CRect& rect, const COleDateTime& date, COLORREF color,
                                         int align, BOOL highlight) {
    OnDrawCaptionText(dc, rect, FormatPlannerDate(date, m_strCaptionFormat), color, align, highlight);
}

void CZavuPlannerView::DrawDateCaption(CDC* dc, const CRect& rect, const COleDateTime& date, COLORREF color, int align,
                                       BOOL highlight) {
    if (!HasDrawFlag(ZAVU_PLANNER_DRAW_SPLIT_CAPTIONS)) {
        OnDrawCaptionDate(dc, rect, date, color, align, highlight);
        return;
    }
    const CString text = FormatPlannerDate(date, m_strCaptionFormat);
    // A text like "12\nMonday" is drawn as "12" at the left and "Monday" in the middle. The
    // shortest picture has no line break and leaves the number alone. `align` counts only for
    // captions that are not split.
    const int split = text.Find(u'\n');
    OnDrawCaptionText(dc, rect, split < 0 ? text : text.Left(split), color, DT_LEFT, highlight);
    if (split >= 0) {
        OnDrawCaptionText(dc, rect, text.Mid(split + 1), color, DT_CENTER, highlight);
    }
}

void CZavuPlannerView::OnFillPlanner(CDC* dc, const CRect& rect, BOOL working) {
    Look()->OnFillPlannerHatchedArea(dc, this, rect, working);
}

COLORREF CZavuPlannerView::GetHourLineColor(BOOL working, BOOL hourLine) {
    return Look()->GetPlannerHourLineColor(this, working, hourLine);
}

int CZavuPlannerView::GetIntervalColors(UINT resource, const COleDateTime& start, const COleDateTime& end,
                                        ZAVU_PLANNER_INTERVAL_COLORS& colors) {
    // Preset, so that colours which the planner does not fill in read as default ones.
    colors.clrWorking = colors.clrNonWorking = CLR_DEFAULT;
    return m_bAttached ? m_pPlannerCtrl->GetIntervalColors(resource, start, end, colors)
                       : ZAVU_PLANNER_INTERVAL_UNKNOWN;
}

CSize CZavuPlannerView::GetClockIconSize() const {
    CZavuPlannerClockIcons* const icons = m_bAttached ? m_pPlannerCtrl->GetClockIcons() : nullptr;
    // The empty size adds nothing to the row height in AdjustLayout.
    return icons ? icons->GetImageSize() : CSize();
}

void CZavuPlannerView::DrawClockIcon(CDC* dc, const CPoint& point, const COleDateTime& time) const {
    if (CZavuPlannerClockIcons* const icons = m_bAttached ? m_pPlannerCtrl->GetClockIcons() : nullptr) {
        icons->DrawIcon(dc, point, time);
    }
}

// ---- texts ----

void CZavuPlannerView::FormatDate(const COleDateTime& date, CString& text, const CString& picture) {
    text = FormatPlannerDate(date, picture);
}

void CZavuPlannerView::AddToolTipRect(const CRect& rect) {
    if (m_bAttached) {
        m_pPlannerCtrl->AddToolTip(rect);
    }
}

void CZavuPlannerView::UpdateToolTipsIfNeeded() {
    // The request is cleared even if the view is not attached; the next placing makes a new one.
    if (std::exchange(m_bUpdateToolTips, false) && m_bAttached) {
        m_pPlannerCtrl->UpdateToolTips();
    }
}

CString CZavuPlannerView::GetToolTipText(const CPoint& point) const {
    const CZavuAppointment* const appointment = GetAppointmentFromPoint(point);
    return appointment ? appointment->GetToolTipText() : CString();
}

CString CZavuPlannerView::GetAccValue() const {
    const auto [first, last] = std::minmax(m_dtSelection[0], m_dtSelection[1]);
    // The added second turns the inclusive end back into a plain time: a selection up to 9:29:59
    // reads as ending at 9:30.
    return FormatInterval(first, dates::AddSeconds(last, 1));
}

CString CZavuPlannerView::GetAccValueOf(const CZavuAppointment& appointment) const {
    return appointment.GetAccValue();
}
