#include "shell/wizard/WPSelectSET.h"

#include "engine/DatabaseCondition.h"
#include "engine/container/BackupFile.h"
#include "platform/app/dialogs/DialogFields.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/text/HostText.h"
#include "res/resource.h"
#include "shell/wizard/WSBKPZedaduvo.h"
#include "uilib/foundation/GlobalData.h"

IMPLEMENT_DYNAMIC(CWPSelectSET, CWhitePage)

namespace {

constexpr int kColumnWidth = 120;
constexpr int kColumns = 3;

}  // namespace

CWPSelectSET::CWPSelectSET() : CWhitePage(IDD_SELECT_SET) {}

void CWPSelectSET::DoDataExchange(CDataExchange* exchange) {
    CWhitePage::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_SET_LIST, m_wndSets);
}

BOOL CWPSelectSET::OnInitDialog() {
    CWhitePage::OnInitDialog();
    int column = 0;
    for (const LPCTSTR title : {u"Backup Name", u"Backup Date", u"Backup Type"}) {
        m_wndSets.InsertColumn(column++, title, LVCFMT_LEFT, GlobalData().Scale(kColumnWidth));
    }
    m_wndSets.SetExtendedStyle(LVS_EX_GRIDLINES | LVS_EX_FULLROWSELECT);
    return TRUE;
}

BOOL CWPSelectSET::OnSetActive() {
    m_wndSets.DeleteAllItems();
    GetParentSheet()->PostMessage(PSM_SETWIZBUTTONS, 0, PSWIZB_BACK | PSWIZB_NEXT);
    const CWSBKPZedaduvo& wizard = Wizard();
    SetDlgItemText(IDC_SELECTED_FILE, wizard.GetBakFilePath().GetString());
    ShowRemark();
    int row = 0;
    for (const CSetName* set : *wizard.m_pSetList) {
        m_wndSets.InsertItem(row, set->GetBackupName().GetString());
        m_wndSets.SetItemText(row, 1, set->GetBackupDate().GetString());
        m_wndSets.SetItemText(row, 2, set->GetBackupType().GetString());
        // What was chosen before stays so when the user comes back.
        m_wndSets.SetItemState(row++, set->m_nSelected ? LVIS_SELECTED : 0, LVIS_SELECTED);
    }
    for (int column = 0; column < kColumns; ++column) {
        // At least the usual width, more where a text needs it.
        m_wndSets.SetColumnWidth(column, LVSCW_AUTOSIZE);
        m_wndSets.SetColumnWidth(column, std::max(GlobalData().Scale(kColumnWidth), m_wndSets.GetColumnWidth(column)));
    }
    // The list is what this page is about. The sheet gives the keyboard to the page's first control, after this.
    PostMessage(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(m_wndSets.m_hWnd), TRUE);
    return CWhitePage::OnSetActive();
}

void CWPSelectSET::ShowRemark() {
    const CWSBKPZedaduvo& wizard = Wizard();
    CString text;
    if (wizard.m_pFile) {
        text = FromUtf8(engine::remarkOn(wizard.m_pFile->sets(), wizard.m_bAdvancedScan));
    }
    SetDlgItemText(IDC_SETS_REMARK, text.GetString());
    // It takes the place of the list's last lines.
    CWnd& line = *GetDlgItem(IDC_SETS_REMARK);
    line.ShowWindow(text.IsEmpty() ? SW_HIDE : SW_SHOW);
    CRect list;
    CRect remark;
    m_wndSets.GetWindowRect(&list);
    line.GetWindowRect(&remark);
    const int gap = remark.Height() / 4;
    m_wndSets.SetWindowPos(nullptr, 0, 0, list.Width(), (text.IsEmpty() ? remark.bottom : remark.top - gap) - list.top,
                           SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

BOOL CWPSelectSET::OnKillActive() {
    int row = 0;
    for (CSetName* set : *Wizard().m_pSetList) {
        set->m_nSelected = (m_wndSets.GetItemState(row++, LVIS_SELECTED) & LVIS_SELECTED) != 0;
    }
    return CWhitePage::OnKillActive();
}

LRESULT CWPSelectSET::OnWizardNext() {
    if (m_wndSets.GetSelectedCount() == 0) {
        AfxMessageBox(u"Please select atleast one item to proceed.");
        return -1;
    }
    return CWhitePage::OnWizardNext();
}
