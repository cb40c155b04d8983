#include "shell/dialogs/DlgListFillProgress.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/DialogFields.h"
#include "res/resource.h"
#include "shell/dialogs/DlgProgress.h"
#include "shell/frame/WorkState.h"

IMPLEMENT_DYNAMIC(CDlgListFillProgress, CDialog)

namespace {

constexpr UINT_PTR kTidyTimer = 2;
constexpr UINT kTidyMilliseconds = 4000;

}  // namespace

BEGIN_MESSAGE_MAP(CDlgListFillProgress, CDialog)
ON_WM_TIMER()
ON_WM_SHOWWINDOW()
END_MESSAGE_MAP()

void CDlgListFillProgress::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_SAVING_CLIP, m_clip);
}

BOOL CDlgListFillProgress::OnInitDialog() {
    CDialog::OnInitDialog();
    SetTimer(kTidyTimer, kTidyMilliseconds);
    return TRUE;
}

void CDlgListFillProgress::OnShowWindow(BOOL show, UINT status) {
    CDialog::OnShowWindow(show, status);
    // To unpack the clip takes long, and the dialog is made at each start of the program.
    if (show) {
        m_clip.Open(IDC_CLIP_SAVING);
    } else {
        m_clip.Close();
    }
}

void CDlgListFillProgress::OnCancel() {
    if (ConfirmStop()) {
        EndDialog(IDCANCEL);
    }
}

void CDlgListFillProgress::OnTimer(UINT_PTR id) {
    if (g_bSaving && !GetParent()->IsWindowVisible() && IsWindowVisible()) {
        ShowWindow(SW_HIDE);
    }
    CDialog::OnTimer(id);
}
