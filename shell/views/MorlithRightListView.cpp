#include "shell/views/MorlithRightListView.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/bars/GlobalData.h"
#include "platform/windows/accessibility/AccessibleWindows.h"
#include "platform/windows/input/HeldKeys.h"
#include "res/resource.h"
#include "shell/frame/FrameMessages.h"
#include "shell/recovery/MorlithSQLParser.h"
#include "shell/views/PaneCaption.h"
#include "uilib/foundation/GlobalData.h"

IMPLEMENT_DYNCREATE(CMorlithRightListView, CView)

namespace {

/// Both the list and the script box have it; only one of them is seen.
constexpr UINT kContentId = 300;
constexpr UINT kLossId = 301;
constexpr UINT kTableId = 302;
// At 100 %.
constexpr int kPagerHeight = 30;
constexpr int kTableHeight = 16;
constexpr int kMargin = 5;
constexpr int kPagerWidth = 560;
constexpr int kNarrowestPager = 400;

}  // namespace

BEGIN_MESSAGE_MAP(CMorlithRightListView, CView)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_SETFOCUS()
ON_WM_CTLCOLOR()
ON_MESSAGE(UWM_SHOW_LOSS, OnShowLoss)
ON_MESSAGE(UWM_GET_LIST_CTRL, OnGetListCtrl)
ON_MESSAGE(UWM_GET_SCRIPT_CTRL, OnGetScriptCtrl)
ON_MESSAGE(UWM_UPDATE_RECORD_COUNT, OnUpdateRecordCount)
ON_MESSAGE(UWM_SET_PAGE, OnSetPage)
ON_MESSAGE(UWM_ENABLE_PAGER, OnEnablePager)
ON_COMMAND(ID_PAGE_NEXT, OnPageNext)
ON_COMMAND(ID_PAGE_PREV, OnPagePrev)
ON_COMMAND(ID_STOP_PROCESS, OnStopProcess)
ON_COMMAND(ID_PAGE_RELOAD, OnPageReload)
END_MESSAGE_MAP()

int CMorlithRightListView::OnCreate(LPCREATESTRUCT create) {
    if (CView::OnCreate(create) == -1) {
        return -1;
    }
    const CRect nowhere(0, 0, 0, 0);
    constexpr DWORD kButton = WS_CHILD | WS_DISABLED | WS_TABSTOP | BS_PUSHBUTTON;
    m_btnNext.Create(u">>", kButton | WS_VISIBLE, nowhere, this, ID_PAGE_NEXT);
    m_btnPrev.Create(u"<<", kButton | WS_VISIBLE, nowhere, this, ID_PAGE_PREV);
    m_btnStop.Create(u"Stop", kButton, nowhere, this, ID_STOP_PROCESS);
    m_btnReload.Create(u"Refresh", kButton, nowhere, this, ID_PAGE_RELOAD);

    if (!m_wndList.Create(LVS_REPORT | LVS_SHOWSELALWAYS | WS_CHILD | WS_VISIBLE | WS_HSCROLL | WS_TABSTOP, nowhere,
                          this, kContentId) ||
        !m_wndScript.Create(ES_MULTILINE | ES_AUTOVSCROLL | ES_AUTOHSCROLL | ES_READONLY | WS_VSCROLL | WS_HSCROLL |
                                WS_CHILD | WS_TABSTOP,
                            nowhere, this, kContentId)) {
        return -1;
    }
    m_wndLoss.Create(this, kLossId);
    m_wndTable.Create(u"", WS_CHILD | SS_LEFTNOWORDWRAP | SS_NOPREFIX, nowhere, this, kTableId);
    m_wndTable.SetFont(&afxGlobalData.fontBold);
    m_wndList.SetWindowText(u"Records");
    windows::DescribeWith(m_wndList.m_hWnd, m_wndLoss.m_hWnd);
    m_wndList.SetExtendedStyle(LVS_EX_GRIDLINES | LVS_EX_FULLROWSELECT);
    for (CWnd* const window :
         {static_cast<CWnd*>(&m_wndList), static_cast<CWnd*>(&m_wndScript), static_cast<CWnd*>(&m_btnNext),
          static_cast<CWnd*>(&m_btnPrev), static_cast<CWnd*>(&m_btnStop), static_cast<CWnd*>(&m_btnReload)}) {
        window->SetFont(&afxGlobalData.fontRegular);
    }
    m_wndList.EnableMarkSortedColumn(TRUE, TRUE);
    return 0;
}

CRect CMorlithRightListView::PagerPart(int x, int width) const {
    CRect client;
    GetClientRect(&client);
    const int top = client.bottom - GlobalData().Scale(22);
    const int room = std::min<int>(client.Width(), GlobalData().Scale(kPagerWidth));
    return {::MulDiv(x, room, kPagerWidth), top, ::MulDiv(x + width, room, kPagerWidth), top + GlobalData().Scale(20)};
}

void CMorlithRightListView::OnSize(UINT kind, int width, int height) {
    CView::OnSize(kind, width, height);
    const int band = PaneCaptionHeight();
    PlaceContent();
    m_wndScript.MoveWindow(0, band, width, std::max(0, height - band));
    m_btnPrev.MoveWindow(PagerPart(250, 100));
    m_btnNext.MoveWindow(PagerPart(450, 100));
    m_btnStop.MoveWindow(PagerPart(600, 50));
    m_btnReload.MoveWindow(PagerPart(680, 50));
    Invalidate();
}

/// Above the count of records stands whose they are, and above that the notice of a loss. Both take their room from the
/// rows.
void CMorlithRightListView::PlaceContent() {
    CRect client;
    GetClientRect(&client);
    const int margin = GlobalData().Scale(kMargin);
    int bottom = std::max(0, client.Height() - GlobalData().Scale(kPagerHeight));
    const int table = std::min(m_wndTable.GetWindowTextLength() ? GlobalData().Scale(kTableHeight) : 0, bottom);
    bottom -= table;
    m_wndTable.MoveWindow(margin, bottom, std::max(0, client.Width() - margin), table);
    const int notice = std::min(m_wndLoss.HeightAt(client.Width()), bottom);
    bottom -= notice;
    m_wndLoss.MoveWindow(0, bottom, client.Width(), notice);
    m_wndList.MoveWindow(0, 0, client.Width(), bottom);
}

int CMorlithRightListView::SmallestWidth() {
    return GlobalData().Scale(kNarrowestPager);
}

// ---- keyboard ----

std::vector<CWnd*> CMorlithRightListView::TabStops() {
    if (m_wndList.GetStyle() & WS_VISIBLE) {
        return {&m_wndList, &m_btnPrev, &m_btnNext};
    }
    return {&m_wndScript};
}

void CMorlithRightListView::OnSetFocus(CWnd*) {
    TabStops().front()->SetFocus();
}

BOOL CMorlithRightListView::PreTranslateMessage(MSG* message) {
    const bool isOnButton = message->hwnd == m_btnPrev.m_hWnd || message->hwnd == m_btnNext.m_hWnd;
    if (isOnButton && message->message == WM_KEYDOWN && message->wParam == VK_RETURN) {
        if (!windows::IsSpent(*message)) {
            ::SendMessage(message->hwnd, BM_CLICK, 0, 0);
        }
        return TRUE;
    }
    if (isOnButton && message->message == WM_LBUTTONUP) {
        const HWND button = message->hwnd;
        ::DispatchMessage(message);
        if (::GetFocus() == button) {
            m_wndList.SetFocus();
        }
        return TRUE;
    }
    return CView::PreTranslateMessage(message);
}

// ---- picture ----

void CMorlithRightListView::OnDraw(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    DrawPaneCaption(*dc, client, u"Object Script");

    CRect strip = client;
    strip.top = strip.bottom - GlobalData().Scale(kPagerHeight + kTableHeight);
    dc->FillSolidRect(&strip, PaneBandColor());
    strip.top = strip.bottom - GlobalData().Scale(kPagerHeight);
    CFont* const former = dc->SelectObject(&afxGlobalData.fontBold);
    const auto write = [&](const CString& text, CRect place, UINT format) {
        place.top = strip.top + GlobalData().Scale(10);
        place.bottom = strip.bottom;
        dc->DrawText(text, &place, DT_SINGLELINE | DT_END_ELLIPSIS | format);
    };
    write(m_strRecords, PagerPart(5, 245), DT_LEFT);
    write(m_strPage, PagerPart(350, 100), DT_CENTER);
    dc->SelectObject(former);
}

// ---- labels and pager ----

HBRUSH CMorlithRightListView::OnCtlColor(CDC* dc, CWnd* control, UINT kind) {
    if (control != &m_wndTable) {
        return CView::OnCtlColor(dc, control, kind);
    }
    m_brBand.DeleteObject();
    m_brBand.CreateSolidBrush(PaneBandColor());
    dc->SetBkColor(PaneBandColor());
    dc->SetTextColor(::GetSysColor(COLOR_WINDOWTEXT));
    return m_brBand;
}

LRESULT CMorlithRightListView::OnUpdateRecordCount(WPARAM clear, LPARAM table) {
    const bool hasRows = !clear && (m_wndList.GetStyle() & WS_VISIBLE);
    m_strRecords.Empty();
    if (clear) {
        OnShowLoss(0, reinterpret_cast<LPARAM>(u""));
    }
    if (hasRows) {
        const int count = m_wndList.GetItemCount();
        const int before = (m_nPage - 1) * CMorlithSQLParser::kRowsPerPage;
        m_strRecords.Format(u"%d (%d - %d) Records", count, before + (count > 0 ? 1 : 0), before + count);
    }
    m_wndTable.SetWindowText(hasRows && table ? reinterpret_cast<LPCTSTR>(table) : u"");
    m_wndTable.ShowWindow(m_wndTable.GetWindowTextLength() ? SW_SHOWNA : SW_HIDE);
    PlaceContent();
    ShowLabels();
    return 0;
}

LRESULT CMorlithRightListView::OnShowLoss(WPARAM, LPARAM text) {
    m_wndLoss.Tell(reinterpret_cast<LPCTSTR>(text));
    PlaceContent();
    ShowLabels();
    return 0;
}

LRESULT CMorlithRightListView::OnSetPage(WPARAM page, LPARAM hasNext) {
    m_btnNext.EnableWindow(hasNext != 0);
    m_btnPrev.EnableWindow(page > 1);
    if (page) {
        m_nPage = static_cast<int>(page);
    }
    m_strPage.Empty();
    if (page) {
        m_strPage.Format(u"Page %d", m_nPage);
    }
    ShowLabels();
    return 0;
}

void CMorlithRightListView::ShowLabels() {
    const CRect part = PagerPart(0, 450);
    InvalidateRect(&part);
    // For screen readers, which don't see what is drawn.
    CString name;
    for (const CString& label : {m_strRecords, m_strPage, m_wndLoss.Text()}) {
        name += name.IsEmpty() || label.IsEmpty() ? label : u", " + label;
    }
    SetWindowText(name.GetString());
}

LRESULT CMorlithRightListView::OnEnablePager(WPARAM enable, LPARAM) {
    m_btnStop.EnableWindow(enable != 0);
    if (!enable) {
        m_btnReload.EnableWindow(FALSE);
    }
    return 0;
}

void CMorlithRightListView::Turn(int direction, UINT message) {
    const HWND pressed = ::GetFocus();
    m_btnNext.EnableWindow(FALSE);
    m_btnPrev.EnableWindow(FALSE);
    // At once; the frame then tells which page it really is.
    m_strPage.Format(u"Page %d", m_nPage + direction);
    ShowLabels();
    AfxGetMainWnd()->SendMessage(message);
    // A button that is off now would keep the keyboard for nothing.
    ::SetFocus(pressed && ::IsWindowEnabled(pressed) ? pressed : m_wndList.m_hWnd);
}

void CMorlithRightListView::OnPageNext() {
    Turn(1, UWM_NEXT_PAGE);
}

void CMorlithRightListView::OnPagePrev() {
    Turn(-1, UWM_PREV_PAGE);
}

void CMorlithRightListView::OnStopProcess() {
    m_btnNext.EnableWindow(FALSE);
    m_btnPrev.EnableWindow(FALSE);
    m_btnStop.EnableWindow(FALSE);
    m_btnReload.EnableWindow(TRUE);
    AfxGetMainWnd()->SendMessage(UWM_ABORT_PROCESS);
}

void CMorlithRightListView::OnPageReload() {
    m_btnReload.EnableWindow(FALSE);
    AfxGetMainWnd()->SendMessage(UWM_RELOAD_PAGE);
}
