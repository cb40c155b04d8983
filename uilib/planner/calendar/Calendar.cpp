/*
 * Lays out a window of whole months and translates between points, cells and days. Most option
 * setters store a value and run RecalcLayout, which measures the font, decides how many months fit
 * and updates the range of days shown. The rectangles and hit tests are computed afresh from those
 * sizes and m_nFirstMonth, so they hold only after a layout. A pop-up additionally takes its
 * owner's font, places itself and deletes its object when its window goes. Screen readers get the
 * shown days as items numbered from the first one.
 */
#include "uilib/planner/calendar/Calendar.h"

#include <algorithm>

#include "platform/base/time/Locale.h"
#include "platform/windows/accessibility/ReaderRequests.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/Messages.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/calendar/LocaleSwitcher.h"
#include "uilib/planner/calendar/res/resource.h"

namespace {

using dates::kDaysPerWeek;

constexpr int kRowsPerMonth = 8;  ///< the caption, the day names and six weeks

COleDateTime EarliestDate() {
    return {100, 1, 1, 0, 0, 0};
}

// A year short of the last one an OLE date can hold, so the days just after this limit can still
// be expressed as dates.
COleDateTime LatestDate() {
    return {9998, 12, 31, 23, 59, 59};
}

}  // namespace

IMPLEMENT_DYNAMIC(CZavuCalendar, CWnd)

BEGIN_MESSAGE_MAP(CZavuCalendar, CWnd)
ON_WM_CREATE()
ON_WM_DESTROY()
ON_WM_NCCALCSIZE()
ON_WM_NCPAINT()
ON_WM_SIZE()
ON_WM_ENABLE()
ON_MESSAGE(WM_SETFONT, OnSetFont)
ON_MESSAGE(WM_GETFONT, OnGetFont)
ON_REGISTERED_MESSAGE(ROVA_ONSETCONTROLVMMODE, OnSetVisualManagerMode)
ON_WM_ERASEBKGND()
ON_WM_PAINT()
ON_MESSAGE(WM_PRINTCLIENT, OnPrintClient)
ON_MESSAGE(WM_PRINT, OnPrint)
ON_WM_SETCURSOR()
ON_WM_LBUTTONDOWN()
ON_WM_MOUSEMOVE()
ON_WM_LBUTTONUP()
ON_WM_TIMER()
ON_WM_TIMECHANGE()
ON_WM_MOUSEWHEEL()
ON_WM_CANCELMODE()
ON_WM_CAPTURECHANGED()
ON_WM_KILLFOCUS()
ON_COMMAND(kTodayButtonId, OnToday)
ON_MESSAGE(WM_GETOBJECT, OnGetObject)
END_MESSAGE_MAP()

// ---- life ----

CZavuCalendar::CZavuCalendar()
    : m_dtMin(EarliestDate()),
      m_dtMax(LatestDate()),
      m_nToday(dates::Today()),
      m_nFirstMonth(dates::MonthOf(m_nToday)),
      m_sizeMargin(GlobalData().Scale(5), GlobalData().Scale(2)) {}

// The call is qualified because overrides in derived classes are already out of reach in a
// destructor.
CZavuCalendar::~CZavuCalendar() {
    CZavuCalendar::OnGone();
}

void CZavuCalendar::OnGone() {
    // Cleared first, so that a window destroyed from here on does not make PostNcDestroy delete
    // the object a second time.
    m_bAutoDelete = false;
    m_hwndPopupOwner = nullptr;
    SetClient(nullptr);
    CWnd::OnGone();
}

// A pop-up must be allocated with new, since PostNcDestroy deletes it. It ignores `id`, and a
// parent that is no CZavuCalendarOwner owns the window but lends it neither font nor place.
BOOL CZavuCalendar::Create(DWORD style, const RECT& rect, CWnd* parent, UINT id) {
    const CString className = GlobalData().RegisterWindowClass(u"ZAVUCalendar");
    if ((style & WS_POPUP) == 0) {
        return CWnd::Create(className, u"", style, rect, parent, id);
    }
    // This and m_hwndPopupOwner are set before CreateEx, because OnCreate runs inside that call
    // and already reads the owner.
    m_bAutoDelete = true;
    DWORD exStyle = WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_WINDOWEDGE;
    if (dynamic_cast<CZavuCalendarOwner*>(parent)) {
        m_hwndPopupOwner = parent->m_hWnd;
        exStyle |= parent->GetExStyle() & WS_EX_LAYOUTRTL;
    }
    // Owned, so that the keyboard of the window below is its own.
    return CreateEx(exStyle, className, u"", style | WS_BORDER, rect, parent, 0);
}

int CZavuCalendar::OnCreate(LPCREATESTRUCT create) {
    if (CWnd::OnCreate(create) == -1) {
        return -1;
    }
    if (m_hwndPopupOwner) {
        // Comes before the button is created and the pop-up placed: OnSetFont derives the margins
        // from this font, and PlacePopup measures with them. The handle stays the owner's;
        // OnDestroy deletes only the bold font.
        SendMessage(WM_SETFONT, static_cast<WPARAM>(::SendMessage(m_hwndPopupOwner, WM_GETFONT, 0, 0)), TRUE);
    }
    // Created empty and hidden. RecalcLayout gives it its place and shows it if there is room.
    m_btnToday.Create(LibraryString(IDS_ZAVU_TODAY), WS_CHILD, CRect(), this, kTodayButtonId);
    m_btnToday.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    constexpr UINT kEveryMinute = 60'000;
    SetTimer(kClockTimer, kEveryMinute);
    if (m_pClient) {
        m_pClient->OnCalendarCreated();
    }
    // Last, because CalcWindowSize adds room for the button only once that has a window.
    if (GetStyle() & WS_POPUP) {
        PlacePopup();
    }
    return 0;
}

// Without an owner the position given to Create is kept and only the size replaced. With one, the
// right edges line up: an owner ending at x 500 and y 300 puts a calendar 200 wide at 300, 300.
void CZavuCalendar::PlacePopup() {
    CRect place;
    GetWindowRect(&place);
    const CSize size = CalcWindowSize();
    if (m_hwndPopupOwner) {
        ::GetWindowRect(m_hwndPopupOwner, &place);
        place.MoveToXY(place.right - size.cx, place.bottom);
    }
    const CRect area = CZavuGlobalUtils::GetWorkArea(place.TopLeft());
    // The outer max wins if the work area is smaller than the calendar, which keeps the top left
    // corner visible. With the area ending at y 1040, an owner ending at 1000 and a height of 180,
    // the top moves up to 860.
    const int left = std::max(area.left, std::min(place.left, area.right - size.cx));
    const int top = std::max(area.top, std::min(place.top, area.bottom - size.cy));
    ::SetWindowPos(m_hWnd, HWND_TOP, left, top, size.cx, size.cy, SWP_SHOWWINDOW);
    SetFocus();
}

void CZavuCalendar::OnDestroy() {
    m_hwndPopupOwner = nullptr;
    if (m_pMonthList) {
        m_pMonthList->SendMessage(WM_CLOSE);
    }
    // A drag that is still going on is dropped here without being committed.
    m_Drag.reset();
    m_HeldArrow.reset();
    m_fontBold.DeleteObject();
    CWnd::OnDestroy();
}

void CZavuCalendar::PostNcDestroy() {
    // Nothing may touch the object after the delete. Only pop-ups set the flag; a child calendar
    // belongs to whoever made it.
    if (m_bAutoDelete) {
        delete this;
    }
}

void CZavuCalendar::OnNcCalcSize(BOOL validRects, NCCALCSIZE_PARAMS* params) {
    CWnd::OnNcCalcSize(validRects, params);
    // rgrc[0] is the client area once the base class has answered. A bordered window gives up one
    // more pixel on each side of it.
    if (GetStyle() & WS_BORDER) {
        ::InflateRect(&params->rgrc[0], -1, -1);
    }
}

void CZavuCalendar::OnSize(UINT type, int width, int height) {
    CWnd::OnSize(type, width, height);
    RecalcLayout();
}

void CZavuCalendar::OnEnable(BOOL enable) {
    CWnd::OnEnable(enable);
    if (m_btnToday.m_hWnd) {
        m_btnToday.EnableWindow(enable);
    }
    RedrawNow();
}

// Only a pop-up scales its margins with the font; a child keeps those from the constructor.
LRESULT CZavuCalendar::OnSetFont(WPARAM font, LPARAM redraw) {
    m_hFont = reinterpret_cast<HFONT>(font);
    m_fontBold.DeleteObject();
    if (GetStyle() & WS_POPUP) {
        CClientDC dc(this);
        CFont* const former = SelectFont(&dc);
        TEXTMETRIC metrics{};
        dc.GetTextMetrics(&metrics);
        dc.SelectObject(former);
        // Fonts that cover many scripts have a few glyphs several times as wide as any letter.
        const int widest = std::min(metrics.tmMaxCharWidth, 2 * metrics.tmHeight);
        // With a height of 15 and a widest glyph of 40, the width is capped at 30 and the margins
        // become 10 and 5. They never drop below 1.
        m_sizeMargin.SetSize(std::max(1, widest / 3), std::max(1, metrics.tmHeight / 3));
    }
    // While OnCreate passes on the owner's font there is no button yet, so the layout waits until
    // PlacePopup asks for it.
    if (m_btnToday.m_hWnd) {
        RecalcLayout(redraw != 0);
    }
    return 0;
}

LRESULT CZavuCalendar::OnGetFont(WPARAM, LPARAM) {
    return reinterpret_cast<LRESULT>(m_hFont ? m_hFont : static_cast<HFONT>(GlobalData().fontRegular));
}

LRESULT CZavuCalendar::OnSetVisualManagerMode(WPARAM enable, LPARAM) {
    EnableVisualManagerStyle(enable != 0);
    return 0;
}

void CZavuCalendar::SetClient(CZavuCalendarClient* client) {
    // The new link is in place before the former client is told, so a call back from that client
    // finds it. Setting the same client again tells nobody.
    CZavuCalendarClient* const former = std::exchange(m_pClient, client);
    if (former && former != client) {
        former->OnCalendarUnlinked();
    }
}

// ---- options ----

void CZavuCalendar::EnableTodayButton(BOOL enable) {
    m_bTodayButton = enable;
    RecalcLayout();
}

void CZavuCalendar::EnableWeekNumbers(BOOL enable) {
    m_bWeekNumbers = enable;
    RecalcLayout();
}

void CZavuCalendar::EnableMultipleSelection(BOOL enable, int maxSelected, BOOL wholeWeeks) {
    m_bMultipleSelection = enable;
    m_nMaxSelected = maxSelected;
    m_bWeekSelection = wholeWeeks;
    // A selection of several days goes entirely instead of shrinking to one, and
    // OnSelectionChanged is not called. A single selected day stays.
    if (!enable && m_Selected.GetCount() > 1) {
        m_Selected.RemoveAll();
        RedrawNow();
    }
}

void CZavuCalendar::SetFirstDayOfWeek(int weekday) {
    // Brings other numbers into the range 0 to 6 that the column arithmetic relies on; 8 becomes
    // 1.
    m_nFirstWeekday = dates::Modulo(weekday, kDaysPerWeek);
    RecalcLayout();
}

void CZavuCalendar::SetMinDate(const COleDateTime& date) {
    m_dtMin = dates::IsSet(date) ? date : EarliestDate();
    if (dates::IsSet(date)) {
        // A limit of 10 May 15:00 still admits the whole of 10 May, hence the midnight.
        m_dtFirstShown = std::max(m_dtFirstShown, dates::Midnight(m_dtMin));
        m_dtLastShown = std::max(m_dtLastShown, dates::Midnight(m_dtMin));
    }
    RedrawNow();
}

void CZavuCalendar::SetMaxDate(const COleDateTime& date) {
    m_dtMax = dates::IsSet(date) ? date : LatestDate();
    if (dates::IsSet(date)) {
        // A maximum of 1 June 00:00 becomes 31 May 23:59, so 1 June is out, while 1 June 12:00
        // keeps that day in. The very first day is left alone, as there is no day before it to
        // step back to.
        if (dates::MinuteOfDay(date) == 0 && dates::Day(date) > dates::kFirstDay) {
            m_dtMax = dates::AddSeconds(date, -dates::kSecondsPerMinute);
        }
        m_dtFirstShown = std::min(m_dtFirstShown, m_dtMax);
        m_dtLastShown = std::min(m_dtLastShown, m_dtMax);
    }
    RedrawNow();
}

void CZavuCalendar::EnableFillMode(BOOL enable) {
    m_bFillMode = enable;
    RecalcLayout();
}

void CZavuCalendar::EnableGradientCaption(BOOL enable) {
    m_bGradientCaption = enable;
    RedrawNow();
}

void CZavuCalendar::EnableVisualManagerStyle(BOOL enable) {
    m_bVisualManagerStyle = enable;
    // RDW_FRAME takes the border along, which a redraw of the client area alone would leave in the
    // former style.
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_UPDATENOW);
}

// Replaces the former marks. Days are tested against the range shown at this moment, so after
// OnCalendarMonthsChanged the marks have to be set again.
void CZavuCalendar::SetMarkedDates(const CArray<DATE>& days, BOOL redraw) {
    m_Marked.RemoveAll();
    for (const COleDateTime day : days) {
        if (IsShown(day)) {
            m_Marked[dates::Day(day)] = true;
        }
    }
    if (redraw) {
        RedrawNow(&m_rectMonths);
    }
}

BOOL CZavuCalendar::IsDateMarked(int year, int month, int day) const {
    const COleDateTime date(year, month, day, 0, 0, 0);
    // A day that does not exist, such as 30 February, is answered with FALSE before any lookup.
    return dates::IsValid(date) && m_Marked.PLookup(dates::Day(date));
}

void CZavuCalendar::SetDateColor(const COleDateTime& date, COLORREF color) {
    // The key is the day number, so a time of day plays no part. CLR_NONE is stored like other
    // colours and reads the same as having no entry.
    m_DayColors[dates::Day(date)] = color;
    RedrawDate(date);
}

COLORREF CZavuCalendar::GetDateColor(const COleDateTime& date) const {
    COLORREF color = CLR_NONE;
    m_DayColors.Lookup(dates::Day(date), color);
    return color;
}

// ---- the layout ----

void CZavuCalendar::RecalcLayout(BOOL redraw) {
    // Options set before the window exists are only stored; a later layout reads them.
    if (!m_hWnd) {
        return;
    }
    CRect client;
    GetClientRect(&client);
    {
        CClientDC dc(this);
        CFont* const former = SelectFont(&dc);
        m_rectMonths = client;
        // Must precede MeasureMonth, which in fill mode divides the height that the button leaves.
        m_rectMonths.bottom = PlaceTodayButton(dc, client);
        MeasureMonth(dc, client);
        // MeasureMonth leaves the small font selected, so the former one is put back here, before
        // the device context goes.
        dc.SelectObject(former);
    }
    // The months come first. If a month is 150 high and the button leaves only 140, the button is
    // hidden and the months get the full height back.
    const bool hasRoomForToday = m_bTodayButton && m_rectMonths.Height() >= m_sizeMonth.cy;
    if (!hasRoomForToday) {
        m_rectMonths.bottom = client.bottom;
    }
    m_nColumns = m_bFillMode ? 1 : std::max(1, client.Width() / m_sizeMonth.cx);
    // A client area 500 wide and 340 high with months of 160 by 150 gives 3 columns and 2 rows, so
    // 6 months. At least one is laid out, even if the window cuts it off.
    m_nMonths = m_bFillMode ? 1 : m_nColumns * std::max(1, m_rectMonths.Height() / m_sizeMonth.cy);
    if (m_btnToday.m_hWnd) {
        m_btnToday.EnableWindow(hasRoomForToday && IsWindowEnabled());
        m_btnToday.ShowWindow(hasRoomForToday ? SW_SHOWNOACTIVATE : SW_HIDE);
    }
    NameDays();

    const CSize arrow(m_sizeCell.cx, CaptionHeight());
    // The next arrow sits on the last month of the top row, not on the last month shown. This
    // needs the new m_nColumns and m_nMonths.
    const CRect lastOfRow = RectOfMonth(m_nFirstMonth + m_nColumns - 1);
    m_rectPrev = CRect(RectOfMonth(m_nFirstMonth).TopLeft(), arrow);
    m_rectNext = CRect(CPoint(lastOfRow.right - arrow.cx, lastOfRow.top), arrow);
    // Layouts also run for a new size or font, so the range is compared and the client hears only
    // of a real change.
    const std::pair shownBefore(m_dtFirstShown, m_dtLastShown);
    m_dtFirstShown = GetMonthDate(0);
    m_dtLastShown = dates::EndOf(std::min(dates::FirstDayOf(m_nFirstMonth + m_nMonths) - 1, dates::kLastDay));
    if (m_pClient && shownBefore != std::pair(m_dtFirstShown, m_dtLastShown)) {
        // Comes before the redraw, so that marks the client sets in reply are painted along with
        // the new months.
        m_pClient->OnCalendarMonthsChanged();
    }
    if (redraw) {
        RedrawNow();
    }
}

/// Answers where the room for the months ends.
int CZavuCalendar::PlaceTodayButton(CDC& dc, const CRect& client) {
    if (!m_bTodayButton || !m_btnToday.m_hWnd) {
        return client.bottom;
    }
    const auto font = static_cast<WPARAM>(SendMessage(WM_GETFONT));
    // The button follows the calendar's font, but is sent it only when it differs, not at each
    // layout.
    if (static_cast<WPARAM>(m_btnToday.SendMessage(WM_GETFONT)) != font) {
        m_btnToday.SendMessage(WM_SETFONT, font, TRUE);
    }
    const CString text = windows::TextOf(m_btnToday);
    const CSize size = dc.GetTextExtent(text) + CSize(2 * m_sizeMargin.cx, GlobalData().Scale(8));
    const int gap = GlobalData().Scale(4);
    m_btnToday.SetWindowPos(nullptr, client.CenterPoint().x - size.cx / 2,
                            client.bottom - size.cy - m_sizeMargin.cy / 2 - gap, size.cx, size.cy,
                            SWP_NOZORDER | SWP_NOACTIVATE);
    // Unscaled, with a client height of 300, text 15 high and a vertical margin of 2, the button
    // is 23 high and starts at 272, while the months end at 269.
    return client.bottom - size.cy - 2 * gap;
}

void CZavuCalendar::MeasureMonth(CDC& dc, const CRect& client) {
    CSize digit;
    // Digits may differ in width, so the widest one is taken and any two-digit day fits its cell.
    for (WCHAR character = u'0'; character <= u'9'; ++character) {
        const CSize size = dc.GetTextExtent(&character, 1);
        digit.SetSize(std::max(digit.cx, size.cx), std::max(digit.cy, size.cy));
    }
    dc.SelectObject(&GlobalData().fontSmall);
    // Measured in the small font, plus one digit of the normal one. The column is reserved even
    // when week numbers are off, so switching them on does not move the days.
    m_nWeekColumnWidth = dc.GetTextExtent(u"99").cx + digit.cx;
    m_nRightMargin = 2 * digit.cx + GlobalData().Scale(2);
    const int sides = m_nWeekColumnWidth + m_nRightMargin;

    m_sizeCell.SetSize(m_sizeMargin.cx + 2 * digit.cx, digit.cy + m_sizeMargin.cy);
    if (m_bFillMode) {
        // Cells grow to one and a half times their usual size at most. A cell of 19 could become
        // 28, but a width of 200 with gaps of 2 and sides of 30 leaves 166 / 7 = 23.
        m_sizeCell.cx = std::min(m_sizeCell.cx * 3 / 2, (client.Width() - 2 * GetGap() - sides) / kDaysPerWeek);
        m_sizeCell.cy = std::min(m_sizeCell.cy * 3 / 2, (m_rectMonths.Height() - 2 * GetGap()) / kRowsPerMonth);
        // In a tiny window the divisions above give zero or less; one pixel keeps the rectangles
        // from turning inside out.
        m_sizeCell.SetSize(std::max(m_sizeCell.cx, 1), std::max(m_sizeCell.cy, 1));
    }
    // With cells 17 high and a margin of 2 this is 142: caption and day names take 19 each, six
    // weeks take 102, and one margin remains below.
    m_sizeMonth.SetSize(kDaysPerWeek * m_sizeCell.cx + sides, 3 * m_sizeMargin.cy + kRowsPerMonth * m_sizeCell.cy);
}

void CZavuCalendar::NameDays() {
    // Any week would do, as only the weekdays matter. Starting at the first day of the week makes
    // each name's index match its column.
    int day = dates::WeekStart(kDaysPerWeek, m_nFirstWeekday);
    for (CString& name : m_DayNames) {
        name = m_bKeepLocale ? dates::At(day).Format(u"%a").Left(1)
                             : GetUserLocale().NarrowDay(static_cast<std::size_t>(dates::Weekday(day)));
        ++day;
    }
}

CSize CZavuCalendar::CalcWindowSize() {
    // Run for its measurements: it sizes the button even when it then hides it for lack of room.
    RecalcLayout(FALSE);
    CSize size = m_sizeMonth + CSize(2 * GetGap(), 2 * GetGap());
    if (m_bTodayButton && m_btnToday.m_hWnd) {
        CRect button;
        m_btnToday.GetWindowRect(&button);
        // The 10 cover the two gaps of 4 that PlaceTodayButton takes off, so in a window of this
        // size the button is not hidden.
        size.cy += button.Height() + GlobalData().Scale(10);
    }
    return size;
}

void CZavuCalendar::RedrawNow(const CRect* rect) {
    // Setters also come here before the window exists. Without a `rect` the whole client area is
    // redrawn.
    if (m_hWnd) {
        RedrawWindow(rect);
    }
}

// ---- places ----

COleDateTime CZavuCalendar::GetMonthDate(int index) const {
    return dates::At(dates::FirstDayOf(m_nFirstMonth + index));
}

int CZavuCalendar::GetMonthIndex(int year, int month) const {
    // Month numbers run on across years, so a plain difference works: with December first, the
    // following January has index 1.
    const int index = dates::Month(year, month) - m_nFirstMonth;
    return index >= 0 && index < m_nMonths ? index : -1;
}

// Months fill the rows from left to right, and the block is centred. In a width of 500 with 3
// columns of 160 by 150, index 4 is in the second column and row, at 170, 150. A month that is not
// shown gets an empty rectangle.
CRect CZavuCalendar::RectOfMonth(int month) const {
    const int index = month - m_nFirstMonth;
    if (index < 0 || index >= m_nMonths) {
        return {};
    }
    const int left = std::max(0, (m_rectMonths.Width() - m_nColumns * m_sizeMonth.cx) / 2);
    return {CPoint(left + index % m_nColumns * m_sizeMonth.cx, index / m_nColumns * m_sizeMonth.cy), m_sizeMonth};
}

BOOL CZavuCalendar::GetMonthRect(int index, CRect& rect) const {
    rect = RectOfMonth(m_nFirstMonth + index);
    return !rect.IsRectEmpty();
}

int CZavuCalendar::GetMonthRectByMonth(int year, int month, CRect& rect) const {
    rect = RectOfMonth(dates::Month(year, month));
    return GetMonthIndex(year, month);
}

bool CZavuCalendar::IsAllowed(const COleDateTime& day) const {
    // Expects a day without a time: on the last day, a time later than the limit's own would be
    // refused.
    return day >= dates::Midnight(m_dtMin) && day <= m_dtMax;
}

bool CZavuCalendar::IsWithinLimits(int month) const {
    return month >= dates::MonthOf(m_dtMin) && month <= dates::MonthOf(m_dtMax);
}

void CZavuCalendar::GetDayRects(int index, CRect rects[kCells], int& firstColumn, int& prevMonthDays) const {
    const int month = m_nFirstMonth + index;
    const int firstOfMonth = dates::FirstDayOf(month);
    firstColumn = dates::Column(firstOfMonth, m_nFirstWeekday);
    prevMonthDays = index == 0 ? dates::LengthOf(month - 1) : 0;
    std::fill_n(rects, kCells, CRect());
    const CRect block = RectOfMonth(month);
    // The two counts are already set at this point. A month wholly outside the limits gets no
    // cells, not even for grey days that would themselves be allowed.
    if (block.IsRectEmpty() || !IsWithinLimits(month)) {
        return;
    }
    // The number of the day in cell 0. If the month starts in column 3, that is three days before
    // the 1st, and the 1st is in cell 3.
    const int firstCell = firstOfMonth - firstColumn;
    // Grey days lead only into the first month shown and trail only after the last, so no day
    // appears twice.
    const int first = index == 0 ? firstCell : firstOfMonth;
    const int last = index == m_nMonths - 1 ? firstCell + kCells - 1 : dates::FirstDayOf(month + 1) - 1;
    const CPoint origin(block.left + m_nWeekColumnWidth, block.top + 2 * CaptionHeight());
    for (int day = std::max(first, dates::Day(m_dtMin)); day <= std::min(last, dates::Day(m_dtMax)); ++day) {
        const int cell = day - firstCell;
        // Cell 10 is row 1, column 3.
        const CSize offset(cell % kDaysPerWeek * m_sizeCell.cx, cell / kDaysPerWeek * m_sizeCell.cy);
        rects[cell] = CRect(origin + offset, m_sizeCell);
    }
}

BOOL CZavuCalendar::GetDayRect(int year, int month, int day, CRect& rect) const {
    const int index = GetMonthIndex(year, month);
    if (index < 0) {
        return FALSE;
    }
    CRect rects[kCells];
    int firstColumn = 0;
    int prevMonthDays = 0;
    GetDayRects(index, rects, firstColumn, prevMonthDays);
    const int cell = day + firstColumn - 1;
    if (cell < 0 || cell >= kCells) {
        return FALSE;
    }
    // TRUE says only that the cell exists. For a day cut off by the limits the rectangle is empty.
    rect = rects[cell];
    return TRUE;
}

COleDateTime CZavuCalendar::HitTestDay(CPoint point, int& neighbour, CRect* cell) const {
    neighbour = 0;
    for (int index = 0; index < m_nMonths; ++index) {
        const int month = m_nFirstMonth + index;
        if (!RectOfMonth(month).PtInRect(point)) {
            continue;
        }
        CRect rects[kCells];
        int firstColumn = 0;
        int prevMonthDays = 0;
        GetDayRects(index, rects, firstColumn, prevMonthDays);
        const CRect* const hit = std::ranges::find_if(rects, [&](const CRect& rect) { return rect.PtInRect(point); });
        // The point is in this month but on its caption, margins or an empty cell; no other month
        // can hold it.
        if (hit == std::end(rects)) {
            break;
        }
        if (cell) {
            *cell = *hit;
        }
        // Reverses the numbering of GetDayRects: in a month that starts in column 3, cell 1 is two
        // days before the 1st and `neighbour` becomes -1.
        const int day = dates::FirstDayOf(month) - firstColumn + static_cast<int>(hit - rects);
        neighbour = dates::MonthOf(day) - month;
        return dates::At(day);
    }
    return {};
}

COleDateTime CZavuCalendar::HitTestMonthDay(CPoint point) const {
    int neighbour = 0;
    const COleDateTime day = HitTestDay(point, neighbour);
    return neighbour == 0 ? day : COleDateTime();
}

COleDateTime CZavuCalendar::HitTestWeek(CPoint point, BOOL numberOnly) const {
    for (int month = m_nFirstMonth; month < m_nFirstMonth + m_nMonths; ++month) {
        CRect rows = RectOfMonth(month);
        rows.top += 2 * CaptionHeight();
        rows.bottom = rows.top + kCells / kDaysPerWeek * m_sizeCell.cy;
        if (numberOnly) {
            rows.right = rows.left + m_nWeekColumnWidth;
        }
        if (rows.PtInRect(point)) {
            const int row = (point.y - rows.top) / m_sizeCell.cy;
            const int start = dates::WeekStart(dates::FirstDayOf(month), m_nFirstWeekday) + row * kDaysPerWeek;
            // Only the sixth row is tested, because the first may rightly start in the month
            // before. A month of 30 days from column 3 ends in cell 32, so its sixth row, from
            // cell 35, answers none.
            const bool isLastRow = row == kCells / kDaysPerWeek - 1;
            return isLastRow && dates::MonthOf(start) != month ? COleDateTime() : dates::At(start);
        }
    }
    return {};
}

int CZavuCalendar::HitTestMonthCaption(CPoint point, CRect& rect) const {
    for (int index = 0; index < m_nMonths; ++index) {
        CRect caption = RectOfMonth(m_nFirstMonth + index);
        caption.bottom = caption.top + CaptionHeight();
        // Both ends lose an arrow's width and a margin, also on months that carry no arrow.
        caption.DeflateRect(m_sizeCell.cx + m_sizeMargin.cx, 0);
        if (caption.PtInRect(point)) {
            rect = caption;
            return index;
        }
    }
    return -1;
}

/// The week that holds 1 January is the first.
int CZavuCalendar::FirstWeekNumber(int month) const {
    const int newYear = dates::FirstDayOf(dates::Month(dates::YearOf(month), 1));
    // With 1 January in column 3, week 1 starts three days earlier. 1 February is 34 days after
    // that start, and 34 / 7 + 1 makes it week 5.
    return (dates::FirstDayOf(month) - dates::WeekStart(newYear, m_nFirstWeekday)) / kDaysPerWeek + 1;
}

COleDateTime CZavuCalendar::GetWeekStart(const COleDateTime& date) const {
    return dates::AddDays(date, -dates::Column(dates::Day(date), m_nFirstWeekday));
}

int CZavuCalendar::GetMaxMonthDay(int month, int year) {
    return dates::LengthOf(dates::Month(year, month));
}

COleDateTime CZavuCalendar::GetDateOnly(const COleDateTime& date) {
    return dates::Midnight(date);
}

// ---- screen readers ----

LRESULT CZavuCalendar::OnGetObject(WPARAM, LPARAM objectId) {
    if (objectId == OBJID_ALLITEMS && GlobalData().bEnableAccessibility) {
        return AnswerWithAllItems(m_hWnd);
    }
    const LRESULT answer = AnswerGetObject(objectId);
    // Zero means that the request was not one for these answers, so the default handling takes it.
    return answer ? answer : Default();
}

int CZavuCalendar::ItemCount() const {
    // Both ends count: June to August gives 92 items. Before the first layout m_nMonths is 0 and
    // there are none.
    return m_nMonths > 0 ? dates::Day(m_dtLastShown) - dates::Day(m_dtFirstShown) + 1 : 0;
}

COleDateTime CZavuCalendar::DateOfItem(int item) const {
    return dates::At(dates::Day(m_dtFirstShown) + item);
}

controls::AccessibleItem CZavuCalendar::DescribeItem(int item) {
    if (item == kSelf) {
        return {};
    }
    const COleDateTime date = DateOfItem(item);
    CRect place;
    // The answer is not needed: `place` stays empty if the day has no cell, and days beyond the
    // limits are reported as unavailable.
    GetDayRect(date.GetYear(), date.GetMonth(), date.GetDay(), place);
    return {.state = (IsAllowed(date) ? STATE_SYSTEM_FOCUSABLE | STATE_SYSTEM_SELECTABLE : STATE_SYSTEM_UNAVAILABLE) |
                     (IsDateSelected(date) ? STATE_SYSTEM_SELECTED : 0),
            .name = FormatDate(dates::Fields(date), DATE_LONGDATE),
            .action = IsAllowed(date) ? u"Select" : u"",
            .place = place};
}

/// Like a click.
void CZavuCalendar::ActOnItem(int item) {
    const COleDateTime date = item != kSelf ? DateOfItem(item) : COleDateTime();
    if (!dates::IsSet(date) || !IsAllowed(date)) {
        return;
    }
    // SelectDate notifies, and whoever hears of it may destroy the calendar, so the object is
    // touched again only if it is still there.
    const CZavuWeakPtr self(this);
    SelectDate(date);
    if (self) {
        TellChosen(date);
    }
}

/// A text that the program has given the window comes first.
HRESULT CZavuCalendar::get_accName(VARIANT child, BSTR* name) {
    const HRESULT result = CZavuWindowAnswers::get_accName(child, name);
    // S_FALSE means that no name was found. Only the window itself then falls back to a fixed one;
    // for a day the answer stands.
    if (result != S_FALSE || IsNumbered(child)) {
        return result;
    }
    *name = ::SysAllocString(u"Calendar");
    return S_OK;
}

HRESULT CZavuCalendar::get_accValue(VARIANT child, BSTR* value) {
    // Only the window itself has the date as its value. Days, a null `value` and a calendar
    // without a selection are left to the base class.
    if (!value || IsNumbered(child) || !dates::IsSet(GetDate())) {
        return CZavuWindowAnswers::get_accValue(child, value);
    }
    *value = ::SysAllocString(FormatDate(dates::Fields(GetDate()), DATE_LONGDATE));
    return S_OK;
}
