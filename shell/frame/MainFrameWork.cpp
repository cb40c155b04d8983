// How the main window stays alive while it works, and how it ends.

#include <utility>

#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/time/Clock.h"
#include "shell/frame/MainFrame.h"
#include "shell/frame/WorkState.h"
#include "shell/recovery/FileManager.h"
#include "shell/recovery/LogManager.h"

bool g_bBusy = false;
bool g_bListLoading = false;
bool g_bSaving = false;

bool CMainFrame::IsWorking() {
    return g_bBusy;
}

bool CMainFrame::PumpMessages(int, void* context) {
    auto* const frame = static_cast<CMainFrame*>(context);
    const windows::LoopScope loop;
    MSG message;
    while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
        if (message.message == WM_QUIT) {
            // For the program's own loop, which ends the rest.
            frame->m_bAbort = true;
            ::PostQuitMessage(static_cast<int>(message.wParam));
            return true;
        }
        if (frame->m_dlgProgress.IsDialogMessage(&message) || frame->m_dlgListFillProgress.IsDialogMessage(&message)) {
            continue;
        }
        const bool isClick = message.message == WM_LBUTTONDOWN || message.message == WM_LBUTTONDBLCLK ||
                             message.message == WM_RBUTTONDOWN || message.message == WM_RBUTTONDBLCLK;
        const bool isBar = message.hwnd == frame->m_wndMenuBar.m_hWnd || message.hwnd == frame->m_wndToolBar.m_hWnd;
        if (isClick && isBar) {
            continue;
        }
        ::TranslateMessage(&message);
        ::DispatchMessage(&message);
    }
    frame->TellLongLoading();
    return frame->m_bAbort;
}

void CMainFrame::DispatchWaiting() {
    PumpMessages(0, this);
}

void CMainFrame::ShowWorkDialog(CDialog& dialog) {
    // The program's own loop, which does this, has no turn while work runs.
    UpdateBars();
    m_pWorkDialog = &dialog;
    dialog.CenterWindow();
    dialog.ShowWindow(SW_SHOW);
}

void CMainFrame::HideWorkDialog() {
    if (CDialog* const dialog = std::exchange(m_pWorkDialog, nullptr)) {
        dialog->ShowWindow(SW_HIDE);
    }
}

void CMainFrame::TellLongLoading() {
    constexpr DWORD kPatience = 500;
    const bool isLong = g_bListLoading && ::GetTickCount() - m_nLoadingSince >= kPatience;
    if (isLong && !m_pWorkDialog && !m_bAbort && !IsIconic()) {
        ShowWorkDialog(m_dlgProgress);
    }
}

// ---- messages of the work ----

LRESULT CMainFrame::OnAbortProcess(WPARAM, LPARAM) {
    m_bAbort = true;
    if (g_bSaving && m_pSet) {
        m_pSet->parser->NoteAbort();
    } else {
        CLogManager::AppendLine(CFileManager::GetColumnInfoPath(u"ErrorLog.txt"), u"Process aborted.");
    }
    return 1;
}

LRESULT CMainFrame::OnGetTempFolder(WPARAM, LPARAM) {
    static constexpr char16_t kNone[] = u"";
    return reinterpret_cast<LRESULT>(m_pSet ? m_pSet->tempFolder.GetString() : kNone);
}

LRESULT CMainFrame::OnProgressText(WPARAM minimum, LPARAM maximum) {
    m_dlgProgress.BeginPhase(static_cast<int>(minimum), static_cast<int>(maximum));
    return 1;
}

LRESULT CMainFrame::OnProgressStep(WPARAM, LPARAM) {
    m_dlgProgress.Step();
    return 1;
}

void CMainFrame::OnUpdateIdleCommand(CCmdUI* ui) {
    ui->Enable(!g_bBusy);
}

void CMainFrame::OnSysCommand(UINT command, LPARAM lParam) {
    constexpr UINT kCommandBits = 0xFFF0;
    const bool isMinimize = (command & kCommandBits) == SC_MINIMIZE;
    if (m_pWorkDialog && isMinimize) {
        m_pWorkDialog->ShowWindow(SW_HIDE);
    }
    CFrameWndEx::OnSysCommand(command, lParam);
    if (m_pWorkDialog && !isMinimize && IsWindowVisible() && !m_bAbort) {
        ShowWorkDialog(*m_pWorkDialog);
    }
}

// ---- the end ----

bool CMainFrame::MayEnd() {
    if (g_bBusy) {
        AfxMessageBox(u"Please stop the current process.");
    }
    return !g_bBusy;
}

void CMainFrame::LeaveSets() {
    // The engine objects first: they have files open.
    ForgetSets();
    CFileManager::DeleteWorkFolder(m_strWorkFolder);
}

void CMainFrame::OnClose() {
    if (m_bClosing || !MayEnd()) {
        return;
    }
    if (AfxMessageBox(u" Please confirm if you want to close the application?", MB_YESNO) != IDYES) {
        return;
    }
    m_bClosing = true;
    ShowWorkDialog(m_dlgTempClean);
    DispatchWaiting();
    LeaveSets();
    HideWorkDialog();
    CFrameWndEx::OnClose();
}

BOOL CMainFrame::OnQueryEndSession() {
    return MayEnd() && CFrameWndEx::OnQueryEndSession();
}

void CMainFrame::OnEndSession(BOOL ending) {
    if (ending && g_bBusy) {
        // Nobody was asked. The work below this call still needs the window, which hears of the end once more after it.
        OnAbortProcess(0, 0);
        return;
    }
    if (ending) {
        LeaveSets();
    }
    CFrameWndEx::OnEndSession(ending);
}
