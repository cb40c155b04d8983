#include "uilib/planner/calendar/MonthPickerWnd.h"

#include <algorithm>

#include "platform/app/drawing/PaintDc.h"
#include "uilib/controls/SelectedFont.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/MemDC.h"
#include "uilib/planner/calendar/Calendar.h"
#include "uilib/planner/calendar/Dates.h"
#include "uilib/planner/calendar/LocaleSwitcher.h"

namespace {

constexpr UINT_PTR kScrollTimer = 1;
constexpr int kDelay = 200;
constexpr int kShortestDelay = 50;

}  // namespace

BEGIN_MESSAGE_MAP(CZavuMonthPickerWnd, CMiniFrameWnd)
ON_WM_CREATE()
ON_WM_PAINT()
ON_WM_MOUSEMOVE()
ON_WM_TIMER()
ON_WM_LBUTTONUP()
ON_WM_CANCELMODE()
END_MESSAGE_MAP()

CZavuMonthPickerWnd::CZavuMonthPickerWnd(CZavuCalendar* calendar, int monthIndex)
    : m_Calendar(*calendar),
      m_nMonthIndex(monthIndex),
      m_nTopMonth(dates::MonthOf(calendar->GetMonthDate(0)) + monthIndex - kRows / 2) {}

BOOL CZavuMonthPickerWnd::Create(CPoint center) {
    return CMiniFrameWnd::CreateEx(WS_EX_TOPMOST | WS_EX_TOOLWINDOW | WS_EX_WINDOWEDGE,
                                   AfxRegisterWndClass(0, ::LoadCursor(nullptr, IDC_ARROW)), u"",
                                   WS_POPUP | MFS_SYNCACTIVATE, CRect(center, CSize()), nullptr);
}

int CZavuMonthPickerWnd::OnCreate(LPCREATESTRUCT create) {
    if (CMiniFrameWnd::OnCreate(create) == -1) {
        return -1;
    }
    CSize size;
    {
        CClientDC dc(this);
        const CZavuSelectedFont font(&dc, m_Calendar);
        const CZavuLocaleSwitcher locale(m_Calendar.m_bKeepLocale);
        int month = 0;
        for (CString& name : m_MonthNames) {
            name = COleDateTime(2000, ++month, 1, 0, 0, 0).Format(u"%B");
            const CSize extent = dc.GetTextExtent(name);
            size.SetSize(std::max(size.cx, extent.cx), std::max(size.cy, extent.cy));
        }
        m_nRowHeight = size.cy + GlobalData().Scale(4);
        size.SetSize(size.cx + GlobalData().Scale(20) + dc.GetTextExtent(u" 9999").cx, kRows * m_nRowHeight + 2);
    }
    SetWindowPos(nullptr, create->x - size.cx / 2, create->y - size.cy / 2, size.cx, size.cy,
                 SWP_NOZORDER | SWP_NOACTIVATE);
    ShowWindow(SW_SHOW);
    m_press.Begin(*this);
    SetTimer(kScrollTimer, kDelay);
    return 0;
}

bool CZavuMonthPickerWnd::IsOffered(int row) const {
    const int month = m_nTopMonth + row;
    return row >= 0 && row < kRows && month >= dates::MonthOf(m_Calendar.GetMinDate()) &&
           month <= dates::MonthOf(m_Calendar.GetMaxDate());
}

void CZavuMonthPickerWnd::OnPaint() {
    CPaintDC target(this);
    CZavuMemDC buffer(target, this);
    CDC& dc = buffer.GetDC();
    const CZavuSelectedFont font(&dc, m_Calendar);
    const CZavuGlobalData& global = GlobalData();
    CRect client;
    GetClientRect(&client);
    dc.FillSolidRect(&client, global.clrWindow);
    dc.Draw3dRect(&client, global.clrWindowText, global.clrWindowText);
    dc.SetBkMode(TRANSPARENT);
    for (int row = 0; row < kRows; ++row) {
        if (!IsOffered(row)) {
            continue;
        }
        CRect rect(CPoint(1, 1 + row * m_nRowHeight), CSize(client.Width() - 2, m_nRowHeight));
        if (row == m_nHighlight) {
            dc.FillSolidRect(&rect, global.clrWindowText);
        }
        dc.SetTextColor(row == m_nHighlight ? global.clrWindow : global.clrWindowText);
        const int month = m_nTopMonth + row;
        CString text;
        text.Format(u"%s %04d", m_MonthNames[dates::MonthOfYear(month) - 1], dates::YearOf(month));
        dc.DrawText(text, &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    }
}

void CZavuMonthPickerWnd::OnMouseMove(UINT, CPoint point) {
    CRect client;
    GetClientRect(&client);
    const int row = client.PtInRect(point) ? (point.y - 1) / m_nRowHeight : -1;
    if (row >= 0) {
        KillTimer(kScrollTimer);
    } else if (m_nHighlight >= 0) {
        SetTimer(kScrollTimer, kDelay);
    }
    if (std::exchange(m_nHighlight, row) != row) {
        RedrawWindow();
    }
}

/// The farther the mouse is from the list, the faster it scrolls.
void CZavuMonthPickerWnd::OnTimer(UINT_PTR id) {
    if (id != kScrollTimer) {
        CMiniFrameWnd::OnTimer(id);
        return;
    }
    CRect window;
    CPoint cursor;
    GetWindowRect(&window);
    ::GetCursorPos(&cursor);
    const int distance = std::max(window.top - cursor.y, cursor.y - window.bottom);
    if (distance <= 0) {
        SetTimer(kScrollTimer, kDelay);
        return;
    }
    cursor.y < window.top ? ScrollUp() : ScrollDown();
    RedrawWindow();
    SetTimer(kScrollTimer, static_cast<UINT>(std::max(kShortestDelay, kDelay * m_nRowHeight / distance)));
}

void CZavuMonthPickerWnd::ScrollUp(BOOL limit) {
    --m_nTopMonth;
    if (limit) {
        m_nTopMonth = std::max(m_nTopMonth, dates::MonthOf(m_Calendar.GetMinDate()));
    }
}

void CZavuMonthPickerWnd::ScrollDown(BOOL limit) {
    ++m_nTopMonth;
    if (limit) {
        m_nTopMonth = std::min(m_nTopMonth, dates::MonthOf(m_Calendar.GetMaxDate()) - (kRows - 1));
    }
}

void CZavuMonthPickerWnd::OnLButtonUp(UINT, CPoint) {
    const CZavuWeakPtr calendar(&m_Calendar);
    const bool isChosen = IsOffered(m_nHighlight);
    const int first = m_nTopMonth + m_nHighlight - m_nMonthIndex;
    Close();
    if (isChosen && calendar) {
        calendar->GoToMonth(dates::YearOf(first), dates::MonthOfYear(first));
    }
}

void CZavuMonthPickerWnd::OnCancelMode() {
    Close();
}

BOOL CZavuMonthPickerWnd::PreTranslateMessage(MSG* message) {
    if (message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE) {
        Close();
        return TRUE;
    }
    return CMiniFrameWnd::PreTranslateMessage(message);
}

/// Deletes this object.
void CZavuMonthPickerWnd::Close() {
    KillTimer(kScrollTimer);
    m_press.End();
    // A calendar that is a pop-up closes when it loses the focus, so it must have it back.
    if (::GetFocus() == m_hWnd) {
        m_Calendar.SetFocus();
    }
    SendMessage(WM_CLOSE);
}
