#include "shell/WPSETSummary.h"

#include "res/resource.h"
#include "shell/WSBKPZedaduvo.h"

IMPLEMENT_DYNAMIC(CWPSETSummary, CWhitePage)

CWPSETSummary::CWPSETSummary() : CWhitePage(IDD_SET_SUMMARY) {}

BOOL CWPSETSummary::OnSetActive() {
    GetParentSheet()->PostMessage(PSM_SETWIZBUTTONS, 0, PSWIZB_BACK | PSWIZB_FINISH);
    CString text;
    for (const CSetName* set : *Wizard().m_pSetList) {
        if (set->m_nSelected) {
            text +=
                u"SET Name: " + set->GetBackupName() + u"\r\nSET Date: " + set->GetBackupDate() + u"\r\n\r\n\r\n\r\n";
        }
    }
    SetDlgItemText(IDC_SUMMARY, text.GetString());
    return CWhitePage::OnSetActive();
}
