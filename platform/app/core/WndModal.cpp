// Dialogs that hold the program until they are answered.

#include <utility>

#include "platform/app/core/WinThread.h"
#include "platform/app/core/Wnd.h"

int CWnd::RunModalDialog(const DialogTemplate& dialog, const CWnd* wantedOwner, HINSTANCE module) {
    // The given window, or else the program's main one, or rather what lies in front of it now.
    const CWnd* const chosen = wantedOwner ? wantedOwner : AfxGetMainWnd();
    const HWND behind = chosen ? chosen->m_hWnd : ::GetActiveWindow();
    const HWND owner = behind ? ::GetLastActivePopup(::GetAncestor(behind, GA_ROOT)) : nullptr;
    if (owner && owner != ::GetDesktopWindow() && ::IsWindowEnabled(owner)) {
        ::EnableWindow(owner, FALSE);
        disabledOwner_ = owner;
    }

    DialogTemplate hidden = dialog;
    hidden.style &= ~WS_VISIBLE;
    m_nModalResult = -1;
    m_nFlags |= WF_CONTINUEMODAL;
    // It may end itself in its first message.
    if (CreateDlgIndirect(hidden, FromHandle(owner), module) && (m_nFlags & WF_CONTINUEMODAL)) {
        RunModalLoop(MLF_SHOWONIDLE | ((dialog.style & DS_NOIDLEMSG) ? MLF_NOIDLEMSG : 0));
    }
    m_nFlags &= ~WF_CONTINUEMODAL;
    ReleaseOwner();
    DestroyWindow();
    return m_nModalResult;
}

void CWnd::ReleaseOwner() {
    const HWND owner = std::exchange(disabledOwner_, nullptr);
    if (!owner) {
        return;
    }
    ::EnableWindow(owner, TRUE);
    const HWND active = ::GetActiveWindow();
    if (!active || active == m_hWnd) {
        ::SetActiveWindow(owner);
    }
}

bool CWnd::IsModalGoingOn() {
    // A handler may have destroyed the window without ending it.
    return ContinueModal() && ::IsWindow(m_hWnd);
}

int CWnd::RunModalLoop(DWORD flags) {
    m_nFlags |= WF_MODALLOOP | WF_CONTINUEMODAL;
    const HWND parent = ::GetParent(m_hWnd);
    BOOL showWhenIdle = (flags & MLF_SHOWONIDLE) && !(GetStyle() & WS_VISIBLE);
    BOOL mayIdle = TRUE;
    LONG idleCount = 0;
    CWinThread* const thread = AfxGetThread();

    while (IsModalGoingOn()) {
        MSG next;
        while (mayIdle && !::PeekMessage(&next, nullptr, 0, 0, PM_NOREMOVE)) {
            if (showWhenIdle) {
                ShowWindow(SW_SHOWNORMAL);
                UpdateWindow();
                showWhenIdle = FALSE;
            }
            if (!(flags & MLF_NOIDLEMSG) && parent && idleCount == 0) {
                ::SendMessage(parent, WM_ENTERIDLE, MSGF_DIALOGBOX, reinterpret_cast<LPARAM>(m_hWnd));
            }
            if ((flags & MLF_NOKICKIDLE) || !SendMessage(WM_KICKIDLE, MSGF_DIALOGBOX, idleCount++)) {
                mayIdle = FALSE;
            }
        }
        do {
            if (!thread->PumpMessage()) {
                // The program ends: the loop around this one has to know too.
                ::PostQuitMessage(static_cast<int>(thread->m_msgCur.wParam));
                m_nFlags &= ~(WF_MODALLOOP | WF_CONTINUEMODAL);
                return -1;
            }
            if (!IsModalGoingOn()) {
                break;
            }
            mayIdle = TRUE;
            idleCount = 0;
        } while (::PeekMessage(&next, nullptr, 0, 0, PM_NOREMOVE));
    }
    m_nFlags &= ~(WF_MODALLOOP | WF_CONTINUEMODAL);
    return m_nModalResult;
}

void CWnd::EndModalLoop(int result) {
    m_nModalResult = result;
    // While this window can still be seen: when it goes, the desktop activates whatever can be worked with.
    ReleaseOwner();
    if (m_nFlags & WF_CONTINUEMODAL) {
        m_nFlags &= ~WF_CONTINUEMODAL;
        // Wakes the loop, which only looks after a message.
        PostMessage(WM_NULL);
    }
}
