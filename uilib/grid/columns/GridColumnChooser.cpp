#include "uilib/grid/columns/GridColumnChooser.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/drawing/PaintDc.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/grid/GridCtrl.h"
#include "uilib/grid/res/resource.h"
#include "uilib/grid/view/DrawingScopes.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNAMIC(CZavuGridColumnChooser, CMiniFrameWnd)

BEGIN_MESSAGE_MAP(CZavuGridColumnChooser, CMiniFrameWnd)
ON_WM_CREATE()
ON_WM_SIZE()
ON_WM_WINDOWPOSCHANGED()
ON_WM_CLOSE()
ON_WM_PAINT()
END_MESSAGE_MAP()

BOOL CZavuGridColumnChooser::Create(CZavuGridCtrl* grid, const CRect& rect, CWnd* parent) {
    m_pGrid = grid;
    m_List.SetOwnerGrid(grid);
    const CString caption = LibraryString(IDS_ZAVU_GRID_CHOOSER_CAPTION);
    const LPCTSTR windowClass =
        AfxRegisterWndClass(CS_SAVEBITS, ::LoadCursor(nullptr, IDC_ARROW), ::GetSysColorBrush(COLOR_BTNFACE));
    if (!CreateEx(parent->GetExStyle() & WS_EX_LAYOUTRTL, windowClass, caption,
                  WS_POPUP | WS_CAPTION | WS_SYSMENU | MFS_MOVEFRAME | MFS_SYNCACTIVE | MFS_BLOCKSYSMENU, rect,
                  parent)) {
        return FALSE;
    }
    TrimSystemMenu();
    CRect place(rect.TopLeft(), Measure());
    const CRect work = CZavuGlobalUtils::GetWorkArea(place.TopLeft());
    place.MoveToXY(std::max<int>(work.left, std::min<int>(place.left, work.right - place.Width())),
                   std::max<int>(work.top, std::min<int>(place.top, work.bottom - place.Height())));
    SetWindowPos(nullptr, place.left, place.top, place.Width(), place.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
    return TRUE;
}

void CZavuGridColumnChooser::TrimSystemMenu() {
    constexpr UINT kHideText = 61457;
    CMenu* menu = GetSystemMenu(FALSE);
    if (!menu) {
        return;
    }
    for (const UINT command : {SC_SIZE, SC_MINIMIZE, SC_MAXIMIZE, SC_RESTORE}) {
        menu->DeleteMenu(command, MF_BYCOMMAND);
    }
    if (CString hide; hide.LoadString(kHideText)) {
        menu->DeleteMenu(SC_CLOSE, MF_BYCOMMAND);
        menu->AppendMenu(MF_STRING, SC_CLOSE, hide);
    }
}

CSize CZavuGridColumnChooser::Measure() {
    constexpr int kPadding = 20;
    constexpr int kMostEntries = 10;
    CClientDC dc(this);
    const CZavuObjectScope font(&dc, m_pGrid->GetTextFont());
    CString caption;
    GetWindowText(caption);
    int width = dc.GetTextExtent(caption).cx + GlobalData().Scale(kPadding);
    for (int column = 0; column < m_pGrid->GetColumnCount(); ++column) {
        width = std::max<int>(width, dc.GetTextExtent(m_pGrid->GetColumnName(column)).cx);
    }
    const int entries = std::clamp(m_pGrid->GetColumnCount(), 1, kMostEntries);
    return {width + ::GetSystemMetrics(SM_CXHSCROLL) + GlobalData().Scale(kPadding),
            entries * m_List.GetEntryHeight() + GlobalData().Scale(kPadding)};
}

void CZavuGridColumnChooser::Refresh() {
    m_List.Fill();
    m_List.ShowWindow(m_List.GetCount() > 0 ? SW_SHOWNOACTIVATE : SW_HIDE);
    Invalidate();
}

void CZavuGridColumnChooser::SetThemed(BOOL themed) {
    if (std::exchange(m_List.m_bThemed, themed != FALSE) != (themed != FALSE)) {
        RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_UPDATENOW | RDW_FRAME);
    }
}

int CZavuGridColumnChooser::OnCreate(LPCREATESTRUCT create) {
    constexpr UINT kListId = 1;
    constexpr DWORD kStyle =
        WS_CHILD | WS_VSCROLL | WS_TABSTOP | LBS_NOINTEGRALHEIGHT | LBS_OWNERDRAWFIXED | LBS_HASSTRINGS;
    CRect client;
    GetClientRect(&client);
    if (CMiniFrameWnd::OnCreate(create) == -1 || !m_List.Create(kStyle, client, this, kListId)) {
        return -1;
    }
    m_List.SetItemHeight(0, static_cast<UINT>(m_List.GetEntryHeight()));
    return 0;
}

void CZavuGridColumnChooser::OnSize(UINT kind, int width, int height) {
    CMiniFrameWnd::OnSize(kind, width, height);
    if (m_List.m_hWnd) {
        m_List.SetWindowPos(nullptr, 0, 0, width, height, SWP_NOZORDER | SWP_NOACTIVATE);
    }
}

void CZavuGridColumnChooser::OnWindowPosChanged(WINDOWPOS* position) {
    CMiniFrameWnd::OnWindowPosChanged(position);
    GetWindowRect(&m_pGrid->m_ChooserState.place);
}

BOOL CZavuGridColumnChooser::PreTranslateMessage(MSG* message) {
    // During a drag Escape only ends that.
    if (message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE && m_pGrid->GetDraggedColumn() < 0) {
        SendMessage(WM_CLOSE);
        return TRUE;
    }
    return CMiniFrameWnd::PreTranslateMessage(message);
}

void CZavuGridColumnChooser::OnClose() {
    m_pGrid->ShowColumnChooser(FALSE);
    m_pGrid->OnHideColumnChooser();
}

void CZavuGridColumnChooser::OnPaint() {
    CPaintDC dc(this);
    if (m_List.GetCount() > 0) {
        return;
    }
    CRect rect;
    GetClientRect(&rect);
    CZavuVisualManager* look = CZavuVisualManager::GetInstance();
    if (m_List.m_bThemed) {
        look->OnFillGridGroupByBoxBackground(&dc, rect);
    } else {
        dc.FillRect(&rect, &GlobalData().brBtnFace);
    }
    CString text = m_pGrid->m_Options.emptyChooserText;
    if (text.IsEmpty()) {
        text = LibraryString(IDS_ZAVU_GRID_CHOOSER_EMPTY);
    }
    const CZavuObjectScope font(&dc, GlobalData().fontRegular);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(m_List.m_bThemed ? look->GetDisabledTextColor() : GlobalData().clrGrayedText);
    CRect needed = rect;
    const int height = dc.DrawText(text, &needed, DT_WORDBREAK | DT_CALCRECT);
    rect.top = std::max<int>(rect.top, rect.CenterPoint().y - height / 2);
    dc.DrawText(text, &rect, DT_CENTER | DT_WORDBREAK);
}
