#include "shell/wizard/WPSETSummary.h"

#include "platform/app/core/Ids.h"
#include "res/resource.h"
#include "shell/wizard/WSBKPZedaduvo.h"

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
    // There is nothing to do but to go on.
    GetParentSheet()->PostMessage(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(Wizard().GetDlgItem(ID_WIZFINISH)->m_hWnd),
                                  TRUE);
    return CWhitePage::OnSetActive();
}
