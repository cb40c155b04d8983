/*
 * Runs the searchable tick list inside a filter popup, which is the dialog's parent window.
 * FillList builds the rows from m_Values and the search text and reads the ticks from the popup;
 * OnCheckChanged keeps the first row and the OK button in step with clicks; OnOK writes the ticks
 * back through StoreChoice and has the popup deliver the command. Ticks live in the list box
 * alone, so a new search rebuilds them and drops clicks made before it.
 */
#include "uilib/grid/filter/GridFilterListDlg.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/base/text/Characters.h"
#include "uilib/controls/dialogs/StaticLayout.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/grid/filter/BaseFilterPopupMenu.h"
#include "uilib/grid/res/resource.h"

namespace {

constexpr int kAllRow = 0;

}  // namespace

BEGIN_MESSAGE_MAP(CZavuGridFilterListDlg, CZavuDialog)
ON_EN_CHANGE(IDC_ZAVU_GRID_FILTER_SEARCH, OnSearchChanged)
ON_CONTROL(CLBN_CHKCHANGE, IDC_ZAVU_GRID_FILTER_VALUES, OnCheckChanged)
END_MESSAGE_MAP()

CZavuGridFilterListDlg::CZavuGridFilterListDlg(UINT command, const CStringList& values, CWnd* parent)
    : CZavuDialog(IDD_ZAVU_GRID_FILTER_LIST, parent), m_nCommand(command) {
    for (const CString& value : values) {
        m_Values.push_back(value);
    }
    m_bLibraryTemplate = true;
    EnableVisualManagerStyle(TRUE);
    // The popup has the grip.
    EnableLayout(TRUE, nullptr, FALSE);
}

void CZavuGridFilterListDlg::DoDataExchange(CDataExchange* exchange) {
    CZavuDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDOK, m_btnOK);
    DDX_Control(exchange, IDCANCEL, m_btnCancel);
    DDX_Control(exchange, IDC_ZAVU_GRID_FILTER_SEARCH, m_wndSearch);
    DDX_Control(exchange, IDC_ZAVU_GRID_FILTER_VALUES, m_wndValues);
    DDX_Text(exchange, IDC_ZAVU_GRID_FILTER_SEARCH, m_strSearch);
}

BOOL CZavuGridFilterListDlg::OnInitDialog() {
    using Layout = CZavuStaticLayout;
    CZavuDialog::OnInitDialog();
    if (auto* layout = dynamic_cast<Layout*>(m_Impl.GetLayout())) {
        // The first setting moves a control and the second sizes it: the search box widens, the
        // list grows both ways, and the buttons follow the lower right corner.
        layout->AddAnchor(IDC_ZAVU_GRID_FILTER_SEARCH, Layout::None, Layout::Horizontal);
        layout->AddAnchor(IDC_ZAVU_GRID_FILTER_VALUES, Layout::None, Layout::Both);
        layout->AddAnchor(IDOK, Layout::Both, Layout::None);
        layout->AddAnchor(IDCANCEL, Layout::Both, Layout::None);
    }
    m_strSelectAll = LibraryString(IDS_ZAVU_GRID_SELECT_ALL);
    m_wndSearch.EnableSearchMode(TRUE, LibraryString(IDS_ZAVU_GRID_SEARCH_PROMPT));
    FillList();
    m_wndSearch.SetFocus();
    // FALSE keeps the dialog manager from moving the focus away from the search box.
    return FALSE;
}

CZavuBaseFilterPopupMenu* CZavuGridFilterListDlg::GetPopup() const {
    return dynamic_cast<CZavuBaseFilterPopupMenu*>(GetParent());
}

// ---- the list ----

void CZavuGridFilterListDlg::FillList() {
    m_wndValues.ResetContent();
    const CZavuBaseFilterPopupMenu* popup = GetPopup();
    if (!popup) {
        return;
    }
    // During a search each row found starts ticked, whatever the popup's record says, so OK takes
    // over just what was found.
    const bool ticksAll = popup->IsAll() || !m_strSearch.IsEmpty();
    const std::u16string key = AsSought(CString(m_strSearch).Trim().View());
    int check = ticksAll ? BST_CHECKED : BST_UNCHECKED;
    m_wndValues.SetRedraw(FALSE);
    m_wndValues.AddString(u"(" + m_strSelectAll + (m_strSearch.IsEmpty() ? CString() : u": '" + m_strSearch + u"'") +
                          u")");
    for (const CString& value : m_Values) {
        if (AsSought(value.View()).find(key) == std::u16string::npos) {
            continue;
        }
        const int row = m_wndValues.AddString(value);
        if (ticksAll || popup->IsValueChecked(value)) {
            m_wndValues.SetCheck(row, BST_CHECKED, FALSE);
            // The first row starts unticked when the record is active, and the first ticked value
            // makes it indeterminate. With 2 of 5 values let through it ends indeterminate, with
            // none it stays unticked.
            check = ticksAll ? check : BST_INDETERMINATE;
        }
    }
    m_wndValues.SetCheck(kAllRow, check, FALSE);
    // When the search finds nothing, the first row is the only one and has nothing to stand for.
    m_wndValues.EnableItem(kAllRow, m_wndValues.GetCount() > 1, FALSE);
    m_wndValues.SetRedraw(TRUE);
    m_wndValues.Invalidate();
    // The first row can account for one tick at most, so a count above 1 proves that a value is
    // ticked.
    m_btnOK.EnableWindow(m_wndValues.GetCheckCount() > 1);
}

void CZavuGridFilterListDlg::OnSearchChanged() {
    // A change that arrives before DoDataExchange has attached the list has nothing to fill.
    if (m_wndValues.m_hWnd) {
        m_wndSearch.GetWindowText(m_strSearch);
        FillList();
    }
}

void CZavuGridFilterListDlg::OnCheckChanged() {
    const int changed = m_wndValues.GetCurSel();
    if (changed < 0) {
        return;
    }
    const int check = m_wndValues.GetCheck(changed);
    // The loop runs only for a click on the first row, whose state is copied to all the values.
    for (int row = kAllRow + 1; changed == kAllRow && row < m_wndValues.GetCount(); ++row) {
        m_wndValues.SetCheck(row, check, FALSE);
    }
    // All that were found are not all there are.
    if (changed == kAllRow ? !m_strSearch.IsEmpty() && check == BST_CHECKED : check != m_wndValues.GetCheck(kAllRow)) {
        // Unticking one of five ticked values makes the first row indeterminate. Ticking it again
        // leaves it so, which does no harm to the result: StoreChoice counts the value rows and
        // skips this one.
        m_wndValues.SetCheck(kAllRow, BST_INDETERMINATE, FALSE);
    }
    m_wndValues.Invalidate();
    m_btnOK.EnableWindow(m_wndValues.GetCheckCount() > 1);
}

// ---- ending ----

void CZavuGridFilterListDlg::StoreChoice(CZavuBaseFilterPopupMenu& popup) const {
    std::vector<CString> ticked;
    for (int row = kAllRow + 1; row < m_wndValues.GetCount(); ++row) {
        if (m_wndValues.GetCheck(row) == BST_CHECKED) {
            m_wndValues.GetText(row, ticked.emplace_back());
        }
    }
    // SetAll also empties the stored values, so it must come before AddValue. Five ticks out of
    // five store "all" only without a search; with one, the five texts are stored by name, and a
    // text that turns up later does not pass.
    popup.SetAll(m_strSearch.IsEmpty() && ticked.size() == m_Values.size());
    if (!popup.IsAll()) {
        std::ranges::for_each(ticked, [&popup](const CString& value) { popup.AddValue(value); });
    }
}

void CZavuGridFilterListDlg::OnOK() {
    // Enter comes here also while the button is disabled.
    if (!m_btnOK.IsWindowEnabled()) {
        return;
    }
    // This only posts the close message, so the popup still exists while the lines below store the
    // choice and send the command.
    OnCancel();
    if (CZavuBaseFilterPopupMenu* popup = GetPopup()) {
        StoreChoice(*popup);
        popup->OnApply(popup->pMessageWnd ? popup->pMessageWnd.Get() : GetOwner(), m_nCommand);
    }
}

void CZavuGridFilterListDlg::OnCancel() {
    // The popup that holds the dialog is closed, in place of ending the dialog alone.
    GetParent()->PostMessage(WM_CLOSE);
}

// ---- keys ----

bool CZavuGridFilterListDlg::LeaveForMenu(WPARAM key) {
    const bool isBackTab = key == VK_TAB && ::GetKeyState(VK_SHIFT) < 0;
    // Up or Shift+Tab in the search box leaves at the top and lands on the last menu item through
    // VK_END; Down or Tab on Cancel leaves at the bottom and lands on the first through VK_HOME.
    const bool goesUp = GetFocus() == &m_wndSearch && (key == VK_UP || isBackTab);
    const bool goesDown = GetFocus() == &m_btnCancel && (key == VK_DOWN || (key == VK_TAB && !isBackTab));
    if (m_bMenuIsEmpty || !(goesUp || goesDown)) {
        return false;
    }
    GetParent()->SetFocus();
    GetParent()->PostMessage(WM_KEYDOWN, goesUp ? VK_END : VK_HOME);
    return true;
}

BOOL CZavuGridFilterListDlg::PreTranslateMessage(MSG* message) {
    // Wheel messages go to the window with the focus, often the search box, so the list gets them
    // when the pointer is over it. Their position is in screen coordinates, as WindowFromPoint
    // needs.
    if (message->message == WM_MOUSEWHEEL && ::WindowFromPoint(CPoint(message->lParam)) == m_wndValues.m_hWnd) {
        m_wndValues.SendMessage(WM_MOUSEWHEEL, message->wParam, message->lParam);
        return TRUE;
    }
    return (message->message == WM_KEYDOWN && LeaveForMenu(message->wParam)) ||
           CZavuDialog::PreTranslateMessage(message);
}
