#include "shell/QuendrilApp.h"

#include <sys/prctl.h>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/app/frames/DocTemplate.h"
#include "platform/base/system/LastError.h"
#include "platform/base/system/Mutex.h"
#include "platform/controls/StandardControls.h"
#include "res/resource.h"
#include "shell/ProductLinks.h"
#include "shell/QuendrilDoc.h"
#include "shell/dialogs/AboutDlg.h"
#include "shell/frame/FrameMessages.h"
#include "shell/frame/MainFrame.h"
#include "shell/views/QuendrilView.h"

IMPLEMENT_DYNAMIC(CquendrilApp, CWinAppEx)

BEGIN_MESSAGE_MAP(CquendrilApp, CWinAppEx)
ON_COMMAND(ID_APP_ABOUT, OnAppAbout)
END_MESSAGE_MAP()

namespace {

/// Taken before anything else runs, and held until the process ends.
class SingleInstance {
public:
    SingleInstance()
        : m_hMutex(
              ::CreateMutex(nullptr, FALSE, u"Varnitek_SQL_Backup_Zedaduvo_{7D21E0F3-5B9A-4c6e-8F14-2A93C0B57E68}")),
          m_nError(::GetLastError()) {}
    ~SingleInstance() { ::CloseHandle(m_hMutex); }
    SingleInstance(const SingleInstance&) = delete;
    SingleInstance& operator=(const SingleInstance&) = delete;

    bool IsFirst() const { return m_nError != ERROR_ALREADY_EXISTS; }

private:
    HANDLE m_hMutex;
    DWORD m_nError;
};

const SingleInstance singleInstance;

}  // namespace

CquendrilApp::CquendrilApp() : CWinAppEx(kProductName) {}

BOOL CquendrilApp::InitInstance() {
    if (!singleInstance.IsFirst()) {
        AfxMessageBox(u"Varnitek SQL Backup Zedaduvo software is already running.", MB_ICONINFORMATION);
        return FALSE;
    }
    // After a crash, passwords and rows must not lie on the disk. Limits don't hold for collectors that the system
    // hands the memory to.
    ::prctl(PR_SET_DUMPABLE, 0);
    controls::RegisterStandardControls();
    CWinAppEx::InitInstance();
    SetRegistryKey(kProductName);
    LoadStdProfileSettings(4);
    InitContextMenuManager();
    InitKeyboardManager();
    InitTooltipManager();
    CMFCToolTipInfo tips;
    tips.m_bVislManagerTheme = TRUE;
    GetTooltipManager()->SetTooltipParams(AFX_TOOLTIP_TYPE_ALL, RUNTIME_CLASS(CMFCToolTipCtrl), &tips);
    AddDocTemplate(new CSingleDocTemplate(IDR_MAINFRAME, RUNTIME_CLASS(CquendrilDoc), RUNTIME_CLASS(CMainFrame),
                                          RUNTIME_CLASS(CquendrilView)));
    CCommandLineInfo commandLine;
    ParseCommandLine(commandLine);
    // A backup is no document: the wizard gets its path.
    commandLine.m_nShellCommand = CCommandLineInfo::FileNew;
    m_nCmdShow = SW_SHOWMAXIMIZED;
    if (!ProcessShellCommand(commandLine)) {
        return FALSE;
    }
    m_pMainWnd->UpdateWindow();
    m_pMainWnd->SendMessage(UWM_OPEN_BACKUP, 0, reinterpret_cast<LPARAM>(commandLine.m_strFileName.GetString()));
    return TRUE;
}

int CquendrilApp::ExitInstance() {
    if (m_pMainWnd) {
        // The session's end found the window at work. That has stopped, and it can clean up now.
        m_pMainWnd->SendMessage(WM_ENDSESSION, TRUE);
    }
    return CWinAppEx::ExitInstance();
}

void CquendrilApp::PreLoadState() {
    CString name;
    name.LoadString(IDS_EDIT_MENU);
    GetContextMenuManager()->AddMenu(name.GetString(), IDR_MENU_EDIT);
}

void CquendrilApp::OnAppAbout() {
    CAboutDlg().DoModal();
}
