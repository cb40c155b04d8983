#include "uilib/controls/sheets/PropertySheetCtrl.h"

#include "platform/app/controls/TabCtrl.h"
#include "platform/app/core/Handlers.h"
#include "platform/app/core/Ids.h"
#include "platform/app/core/KeyOrder.h"

IMPLEMENT_DYNAMIC(CZavuPropertySheetCtrl, CZavuPropertySheet)

BEGIN_MESSAGE_MAP(CZavuPropertySheetCtrl, CZavuPropertySheet)
ON_WM_SIZE()
ON_WM_NCLBUTTONDOWN()
END_MESSAGE_MAP()

CZavuPropertySheetCtrl::~CZavuPropertySheetCtrl() {
    m_bAutoDestroy = FALSE;
    DestroyWindow();
}

BOOL CZavuPropertySheetCtrl::OnInitDialog() {
    const BOOL result = CZavuPropertySheet::OnInitDialog();
    ModifyStyleEx(0, WS_EX_CONTROLPARENT);
    m_bAutoLayout = false;
    // The pages cover them, but the keyboard would still find them.
    for (const int id : std::initializer_list<int>{IDOK, IDCANCEL, ID_APPLY_NOW, IDHELP}) {
        CWnd* const button = IsWizard() ? nullptr : GetDlgItem(id);
        if (button) {
            button->DestroyWindow();
        }
    }
    AdjustLayout();
    return result;
}

void CZavuPropertySheetCtrl::AdjustLayout() {
    if (!GetArrangement().isLayoutReady) {
        return;
    }
    if (IsWizard() || GetNavBarWidth() > 0) {
        RepositionButtons(TRUE);
        FollowClientSize();
        return;
    }
    CWnd* tabs = GetTabControl();
    if (m_wndTab.m_hWnd) {
        m_wndTab.ShowStripButtons(FALSE);
        tabs = &m_wndTab;
    }
    CRect client;
    GetClientRect(&client);
    tabs->SetWindowPos(nullptr, 0, 0, client.Width(), client.Height(), SWP_NOZORDER | SWP_NOACTIVATE);
    // The others get their place when they become active.
    PlaceActivePage();
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN | RDW_FRAME);
}

void CZavuPropertySheetCtrl::OnSize(UINT kind, int width, int height) {
    CZavuPropertySheet::OnSize(kind, width, height);
    AdjustLayout();
}

BOOL CZavuPropertySheetCtrl::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
    if (reinterpret_cast<const NMHDR*>(lParam)->code == static_cast<UINT>(TCN_SELCHANGE)) {
        AdjustLayout();
    }
    return CZavuPropertySheet::OnNotify(wParam, lParam, result);
}

BOOL CZavuPropertySheetCtrl::PreTranslateMessage(MSG* message) {
    if (TranslateShortcut(m_hWnd, m_hAccel, message)) {
        return TRUE;
    }
    // Enter and Escape are for the buttons of the dialog around it.
    const bool isForParent =
        message->message == WM_KEYDOWN && !IsWizard() && (message->wParam == VK_RETURN || message->wParam == VK_ESCAPE);
    return isForParent ? m_Impl.PreTranslateMessage(message) : CZavuPropertySheet::PreTranslateMessage(message);
}

void CZavuPropertySheetCtrl::OnNcLButtonDown(UINT hitCode, CPoint) {
    if (m_Impl.m_bDragByClientArea && hitCode == HTCAPTION && GetParent()) {
        GetParent()->SendMessage(WM_NCLBUTTONDOWN, HTCAPTION, GetCurrentMessage()->lParam);
    } else {
        Default();
    }
}

void CZavuPropertySheetCtrl::PostNcDestroy() {
    CZavuPropertySheet::PostNcDestroy();
    if (IsModeless() && m_bAutoDestroy) {
        delete this;
    }
}
