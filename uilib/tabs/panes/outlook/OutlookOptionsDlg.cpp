/*
 * Lists the pages of an Outlook window as rows of a check list: a row's place is the page's order,
 * its check mark the page's visibility. Each row carries the page's index in the window as item
 * data, so rows can move or be rebuilt while the window keeps its order, until OnOK hands both
 * over. Moves and resets remake rows with InsertRow and end in Select, which also sets the move
 * buttons.
 */
#include "uilib/tabs/panes/outlook/OutlookOptionsDlg.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/DialogFields.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/tabs/panes/outlook/OutlookBar.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"
#include "uilib/tabs/panes/res/resource.h"

BEGIN_MESSAGE_MAP(CZavuOutlookOptionsDlg, CZavuDialog)
ON_WM_CREATE()
ON_LBN_SELCHANGE(IDC_ZAVU_OUTLOOK_PAGES, UpdateButtons)
ON_LBN_DBLCLK(IDC_ZAVU_OUTLOOK_PAGES, OnToggle)
ON_BN_CLICKED(IDC_ZAVU_OUTLOOK_MOVE_UP, OnMoveUp)
ON_BN_CLICKED(IDC_ZAVU_OUTLOOK_MOVE_DOWN, OnMoveDown)
ON_BN_CLICKED(IDC_ZAVU_OUTLOOK_RESET, OnReset)
END_MESSAGE_MAP()

CZavuOutlookOptionsDlg::CZavuOutlookOptionsDlg(CZavuOutlookWnd* outlookWnd)
    : CZavuDialog(IDD_ZAVU_OUTLOOK_OPTIONS, outlookWnd), m_outlookWnd(*outlookWnd) {
    m_bLibraryTemplate = true;
    EnableVisualManagerStyle(GlobalData().bStdDialogsUseVisualManager, TRUE);
}

void CZavuOutlookOptionsDlg::DoDataExchange(CDataExchange* exchange) {
    CZavuDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_ZAVU_OUTLOOK_PAGES, m_wndPages);
}

int CZavuOutlookOptionsDlg::OnCreate(LPCREATESTRUCT create) {
    // Before there are controls, which take the direction over.
    if (m_outlookWnd.GetExStyle() & WS_EX_LAYOUTRTL) {
        ModifyStyleEx(0, WS_EX_LAYOUTRTL);
    }
    return CZavuDialog::OnCreate(create);
}

BOOL CZavuOutlookOptionsDlg::OnInitDialog() {
    CZavuDialog::OnInitDialog();
    for (int page = 0; page < m_outlookWnd.GetTabCount(); ++page) {
        InsertRow(page, page, m_outlookWnd.IsTabVisible(page));
    }
    Select(0);
    auto* const bar = dynamic_cast<CZavuOutlookBar*>(m_outlookWnd.GetParent());
    // A reset needs the default order that a bar keeps. Disabled as well as hidden, the button
    // cannot be reached by a mnemonic either.
    if (!bar) {
        GetDlgItem(IDC_ZAVU_OUTLOOK_RESET)->EnableWindow(FALSE);
        GetDlgItem(IDC_ZAVU_OUTLOOK_RESET)->ShowWindow(SW_HIDE);
    } else if (bar->GetDefaultTabsOrder().empty()) {
        // The order before the user's first change is what a reset returns to.
        bar->FillDefaultTabsOrder();
    }
    return TRUE;
}

void CZavuOutlookOptionsDlg::InsertRow(int row, int page, bool checked) {
    CString label;
    m_outlookWnd.GetTabLabel(page, label);
    // InsertString puts the label at exactly this row, even in a sorted list, so the data and the
    // check mark reach the same row.
    m_wndPages.InsertString(row, label);
    m_wndPages.SetItemData(row, static_cast<DWORD_PTR>(page));
    m_wndPages.SetCheck(row, checked);
}

void CZavuOutlookOptionsDlg::Select(int row) {
    m_wndPages.SetCurSel(row);
    // SetCurSel sends no LBN_SELCHANGE, so the buttons are updated by hand.
    UpdateButtons();
}

void CZavuOutlookOptionsDlg::UpdateButtons() {
    const int row = m_wndPages.GetCurSel();
    // Without a selection the row is -1 and both are off. Of 3 rows, row 0 allows only down and
    // row 2 only up.
    const std::pair<int, bool> states[] = {{IDC_ZAVU_OUTLOOK_MOVE_UP, row > 0},
                                           {IDC_ZAVU_OUTLOOK_MOVE_DOWN, row >= 0 && row < m_wndPages.GetCount() - 1}};
    for (const auto& [id, enabled] : states) {
        // A disabled button would keep the keyboard.
        if (!enabled && GetFocus() == GetDlgItem(id)) {
            GotoDlgCtrl(&m_wndPages);
        }
        GetDlgItem(id)->EnableWindow(enabled);
    }
}

void CZavuOutlookOptionsDlg::OnToggle() {
    const int row = m_wndPages.GetCurSel();
    if (row >= 0) {
        m_wndPages.SetCheck(row, !m_wndPages.GetCheck(row));
    }
}

void CZavuOutlookOptionsDlg::MoveSelection(int step) {
    const int row = m_wndPages.GetCurSel();
    if (row < 0 || row + step < 0 || row + step >= m_wndPages.GetCount()) {
        return;
    }
    const auto page = static_cast<int>(m_wndPages.GetItemData(row));
    const bool checked = m_wndPages.GetCheck(row) != 0;
    // Page and check mark are read before the row goes. The target needs no correction for the
    // gap: moving B down in A B C leaves A C, and inserting at row 2 gives A C B.
    m_wndPages.DeleteString(row);
    InsertRow(row + step, page, checked);
    Select(row + step);
}

void CZavuOutlookOptionsDlg::OnReset() {
    auto* const bar = dynamic_cast<CZavuOutlookBar*>(m_outlookWnd.GetParent());
    if (!bar) {
        return;
    }
    std::vector<int> pages;
    for (const int id : bar->GetDefaultTabsOrder()) {
        pages.push_back(m_outlookWnd.GetTabByID(id));
    }
    // One id that yields -1 gives up the reset while the list is still intact.
    if (std::ranges::count(pages, -1) > 0) {
        return;
    }
    // Pages that came later follow, or OK could not apply the order.
    for (int page = 0; page < m_outlookWnd.GetTabCount(); ++page) {
        if (std::ranges::count(pages, page) == 0) {
            pages.push_back(page);
        }
    }
    m_wndPages.ResetContent();
    for (const int page : pages) {
        InsertRow(m_wndPages.GetCount(), page, true);
    }
    Select(0);
}

// Item data are indices in the present order, so visibility is set first and the order is handed
// over last. Rows holding 2, 0, 1 make the order 2, 0, 1.
void CZavuOutlookOptionsDlg::OnOK() {
    CArray<int, int> order;
    for (int row = 0; row < m_wndPages.GetCount(); ++row) {
        const auto page = static_cast<int>(m_wndPages.GetItemData(row));
        m_outlookWnd.ShowTab(page, m_wndPages.GetCheck(row) != 0, FALSE);
        order.Add(page);
    }
    m_outlookWnd.SetTabsOrder(order);
    CZavuDialog::OnOK();
}
