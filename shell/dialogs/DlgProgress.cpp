#include "shell/dialogs/DlgProgress.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/dialogs/DialogFields.h"
#include "res/resource.h"
#include "shell/frame/FrameMessages.h"
#include "shell/frame/WorkState.h"

IMPLEMENT_DYNAMIC(CDlgProgress, CDialog)

namespace {

constexpr UINT_PTR kTidyTimer = 1;
constexpr UINT kTidyMilliseconds = 4000;
constexpr LPCTSTR kReadingStructure = u"Reading Database Structure...";
constexpr LPCTSTR kReadingColumns = u"Retrieving Tables columns information";

}  // namespace

BEGIN_MESSAGE_MAP(CDlgProgress, CDialog)
ON_WM_TIMER()
END_MESSAGE_MAP()

bool ConfirmStop() {
    return g_workMessages.ShowMessage(u"Please confirm if you want to stop the current process?", MB_YESNO) == IDYES &&
           AfxGetMainWnd()->SendMessage(UWM_ABORT_PROCESS) != 0;
}

void CDlgProgress::DoDataExchange(CDataExchange* exchange) {
    CDialog::DoDataExchange(exchange);
    DDX_Control(exchange, IDC_PROGRESS_BAR, m_bar);
}

BOOL CDlgProgress::OnInitDialog() {
    CDialog::OnInitDialog();
    SetTimer(kTidyTimer, kTidyMilliseconds);
    return TRUE;
}

void CDlgProgress::Restart(LPCTSTR text) {
    m_bTextsTakeTurns = !text;
    m_bSecondText = false;
    SetDlgItemText(IDC_PROGRESS_TEXT, text ? text : kReadingStructure);
    m_bar.SetPos(0);
}

void CDlgProgress::BeginPhase(int minimum, int maximum) {
    if (m_bTextsTakeTurns) {
        SetDlgItemText(IDC_PROGRESS_TEXT, m_bSecondText ? kReadingColumns : kReadingStructure);
        m_bSecondText = !m_bSecondText;
    }
    m_bar.SetRange32(minimum, maximum);
    m_bar.SetStep(1);
    m_bar.SetPos(minimum);
}

void CDlgProgress::OnStop() {
    if (ConfirmStop()) {
        EndDialog(IDCANCEL);
    }
}

void CDlgProgress::OnTimer(UINT_PTR id) {
    // One that was left behind when the work ended.
    if (!g_bSaving && !g_bListLoading && (!GetParent()->IsWindowVisible() || !g_bBusy)) {
        ShowWindow(SW_HIDE);
    }
    CDialog::OnTimer(id);
}
