// How the main window stays alive while it works, and how it ends.

#include <future>
#include <thread>
#include <utility>

#include "platform/app/dialogs/MessageBox.h"
#include "platform/windows/queue/OtherThreads.h"
#include "platform/windows/queue/Timer.h"
#include "shell/frame/MainFrame.h"
#include "shell/frame/WorkState.h"
#include "shell/recovery/FileManager.h"
#include "shell/recovery/LogManager.h"

bool g_bBusy = false;
bool g_bListLoading = false;
bool g_bSaving = false;
CMessageSubject g_workMessages;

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
    return frame->m_bAbort;
}

bool CMainFrame::IsStopped(int, void* context) {
    return static_cast<const CMainFrame*>(context)->m_bAbort;
}

void CMainFrame::DispatchWaiting() {
    PumpMessages(0, this);
}

void CMainFrame::RunBesideWindows(const std::function<void()>& work) {
    std::packaged_task<void()> task(work);
    std::future<void> end = task.get_future();
    const auto endsIn = [&end](std::chrono::milliseconds time) {
        return end.wait_for(time) == std::future_status::ready;
    };
    g_workMessages.Begin();
    std::thread thread([this, &task] {
        task();
        // Wakes whichever loop runs by now, that of an open menu, too.
        PostMessage(UWM_WORK_ENDED);
    });
    // Most of it takes no longer, and what the user types meanwhile is for what comes then. The same goes for the rest
    // of what was stopped. (When the whole program is to end, a message of that is always waiting.)
    constexpr std::chrono::milliseconds kMoment(30);
    while (!endsIn(kMoment)) {
        while (!PumpMessages(0, this) && !endsIn({})) {
            ::WaitMessage();
        }
    }
    thread.join();
    g_workMessages.End();
    MSG news;
    ::PeekMessage(&news, m_hWnd, UWM_WORK_ENDED, UWM_WORK_ENDED, PM_REMOVE);  // not for the work that comes next
    end.get();
}

void CMainFrame::RunInWindows(const std::function<void()>& step) const {
    windows::AskForWindow(m_hWnd, [&step] {
        step();
        return LRESULT{0};
    });
}

LRESULT CMainFrame::OnWorkEnded(WPARAM, LPARAM) {
    g_workMessages.End();
    return 0;
}

void CMainFrame::ShowWorkDialog(CDialog& dialog) {
    // The program's own loop, which does this, has no turn while work runs.
    UpdateBars();
    m_pWorkDialog = &dialog;
    dialog.CenterWindow();
    if (!IsIconic()) {
        dialog.ShowWindow(SW_SHOW);
    }
}

void CMainFrame::HideWorkDialog() {
    KillTimer(kLongLoadingTimer);
    if (CDialog* const dialog = std::exchange(m_pWorkDialog, nullptr)) {
        dialog->ShowWindow(SW_HIDE);
    }
}

CMainFrame::WorkTime::WorkTime(CMainFrame& frame) : m_frame(frame) {
    m_frame.Tree().EnableWindow(FALSE);
}

CMainFrame::WorkTime::~WorkTime() {
    m_frame.Tree().EnableWindow(TRUE);
    m_frame.HideWorkDialog();  // the keyboard goes back to the tree
}

void CMainFrame::TellLongLoading(HWND window, UINT, UINT_PTR, DWORD) {
    auto& frame = *static_cast<CMainFrame*>(FromHandlePermanent(window));
    // While a message is open, it would cover that. The timer comes again.
    if (!frame.m_pWorkDialog && !frame.m_bAbort && !frame.IsIconic() && frame.IsWindowEnabled()) {
        frame.ShowWorkDialog(frame.m_dlgProgress);
    }
}

// ---- messages of the work ----

LRESULT CMainFrame::OnAbortProcess(WPARAM, LPARAM) {
    m_bAbort = true;
    if (!g_bSaving) {  // a save notes it in its own log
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
    CFrameWndEx::OnSysCommand(command, lParam);
    if (!m_pWorkDialog || !IsWindowVisible() || IsIconic() || m_bAbort) {
        return;
    }
    // It came back with the window, unless the work has begun meanwhile.
    m_pWorkDialog->CenterWindow();
    if (!m_pWorkDialog->IsWindowVisible()) {
        m_pWorkDialog->ShowWindow(SW_SHOW);
    }
}

// ---- the end ----

bool CMainFrame::MayEnd() {
    if (g_bBusy) {
        g_workMessages.ShowMessage(u"Please stop the current process.");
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
