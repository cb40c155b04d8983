// Dialogs that hold the program until they are answered.

#include <utility>
#include <vector>

#include "platform/app/core/ObjectMap.h"
#include "platform/app/core/WinThread.h"
#include "platform/app/core/Wnd.h"
#include "platform/windows/input/Activation.h"

namespace {

bool IsFrame(HWND window) {
    const CWnd* const object = CWnd::FromHandlePermanent(window);
    return object && object->IsFrameWnd();
}

/// Menus over the window follow it. A frame tells them itself, and those over its dialogs when it has to wait with one:
/// told twice, they would take themselves for disabled by the program, and stay so.
void EnableWithMenus(HWND window, BOOL enabled) {
    const HWND root = ::GetAncestor(window, GA_ROOTOWNER);
    const bool isFrameNext = !enabled && IsFrame(root) && ::IsWindowEnabled(root);
    ::EnableWindow(window, enabled);
    if (isFrameNext || IsFrame(window)) {
        return;
    }
    std::vector<HWND> owned;
    for (HWND top = ::GetTopWindow(::GetDesktopWindow()); top; top = ::GetWindow(top, GW_HWNDNEXT)) {
        if (::GetWindow(top, GW_OWNER) == window) {
            owned.push_back(top);
        }
    }
    for (const HWND top : owned) {
        ::SendMessage(top, WM_FLOATSTATUS, enabled ? FS_ENABLE : FS_DISABLE, 0);
    }
}

/// A dialog's owner can belong to other windows, as one that shows how work goes on. They wait for the answer, too.
struct Waiting {
    const CWnd* dialog;
    HWND window;
};
std::vector<Waiting> waiting;

void LetOwnersWait(const CWnd& dialog, HWND owned) {
    for (HWND window = ::GetWindow(owned, GW_OWNER); window; window = ::GetWindow(window, GW_OWNER)) {
        if (::IsWindowEnabled(window)) {
            waiting.push_back({&dialog, window});
            EnableWithMenus(window, FALSE);
        }
    }
}

/// Answers the innermost that can be seen.
HWND EndWaitingFor(const CWnd& dialog) {
    HWND innermost = nullptr;
    for (std::size_t place = waiting.size(); place-- > 0;) {
        if (const Waiting one = waiting[place]; one.dialog == &dialog) {
            waiting.erase(waiting.begin() + static_cast<std::ptrdiff_t>(place));
            EnableWithMenus(one.window, TRUE);
            innermost = ::IsWindowVisible(one.window) ? one.window : innermost;
            place = waiting.size();  // handlers may have opened or closed others
        }
    }
    return innermost;
}

/// The dialog has only borrowed the keyboard. Whoever has another window in front by now keeps it.
void GiveKeyboardBack(HWND lender, HWND owner) {
    const HWND root = ::GetAncestor(lender, GA_ROOT);
    const bool isOwners = root == owner || ::GetLastActivePopup(root) == owner;
    if (lender && isOwners && ::GetActiveWindow() == owner && ::IsWindowVisible(lender)) {
        ::SetFocus(lender);
    }
}

}  // namespace

int CWnd::RunModalDialog(const DialogTemplate& dialog, const CWnd* wantedOwner, HINSTANCE module) {
    const windows::LoopScope loop;
    // Whatever has the mouse, an open menu for one, would keep it from the dialog.
    windows::ReleaseCaptureOf(::GetCapture());
    // The given window, or else the program's main one, or rather what lies in front of it now. Menus own no questions:
    // they may go at any time.
    const CWnd* const chosen = wantedOwner ? wantedOwner : AfxGetMainWnd();
    const HWND behind = chosen ? chosen->m_hWnd : ::GetActiveWindow();
    const HWND lender = ::GetFocus();
    const HWND owner = behind ? ::GetLastActivePopup(::GetAncestor(behind, GA_ROOT)) : nullptr;
    if (owner && owner != ::GetDesktopWindow() && ::IsWindowEnabled(owner)) {
        EnableWithMenus(owner, FALSE);
        disabledOwner_ = owner;
        LetOwnersWait(*this, owner);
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
    GiveKeyboardBack(lender, owner);
    return m_nModalResult;
}

void CWnd::ReleaseOwner() {
    const HWND owner = std::exchange(disabledOwner_, nullptr);
    if (!owner) {
        return;
    }
    const HWND outer = EndWaitingFor(*this);
    EnableWithMenus(owner, TRUE);
    const HWND active = ::GetActiveWindow();
    if (!active || active == m_hWnd) {
        // The owner may have gone before the answer, when what it belonged to could not take the keyboard yet.
        ::SetActiveWindow(outer && !::IsWindowVisible(owner) ? outer : owner);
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
    const TemporaryObjectsScope temporary;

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
                CWinThread::DeleteTemporaryObjects();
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
    // While this window can still be seen: when it goes, the desktop activates whatever can be worked with. Under a
    // question of its own the owner has to wait for the answer, too.
    if (IsWindowEnabled()) {
        ReleaseOwner();
    }
    if (m_nFlags & WF_CONTINUEMODAL) {
        m_nFlags &= ~WF_CONTINUEMODAL;
        // Wakes the loop, which only looks after a message. One to this window would go with it.
        ::PostMessage(nullptr, WM_NULL, 0, 0);
    }
}
