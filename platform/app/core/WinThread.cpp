#include "platform/app/core/WinThread.h"

#include <set>
#include <string>
#include <utility>

#include "platform/app/core/Wnd.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/Exception.h"
#include "platform/base/text/HostText.h"
#include "platform/base/time/Clock.h"
#include "platform/windows/queue/Exceptions.h"

IMPLEMENT_DYNAMIC(CWinThread, CCmdTarget)

namespace {

CWinThread* programThread = nullptr;

/// The system's caret blink: comes all the time and changes nothing.
constexpr UINT kSystemTimer = 0x0118;

/// Bars and controls of the main window and of all other frames ask how their commands look now.
BOOL UpdateCommandsIn(HWND handle, LPARAM main) {
    CWnd* const window = CWnd::FromHandlePermanent(handle);
    const bool hasCommands = window && (window->IsFrameWnd() || window == reinterpret_cast<CWnd*>(main));
    if (hasCommands && window->IsWindowVisible()) {
        window->SendMessage(WM_IDLEUPDATECMDUI, TRUE);
        window->SendMessageToDescendants(WM_IDLEUPDATECMDUI, TRUE, 0, TRUE, TRUE);
    }
    return TRUE;
}

/// What no window's handler has thrown.
void TellThread(const std::exception& error, const MSG& cause) {
    if (!programThread) {
        throw;
    }
    programThread->ProcessWndProcException(error, cause);
}

}  // namespace

CWinThread* AfxGetThread() {
    return programThread;
}

CWnd* AfxGetMainWnd() {
    return programThread ? programThread->GetMainWnd() : nullptr;
}

CWinThread::CWinThread() {
    programThread = this;
    windows::SetExceptionTeller(TellThread);
}

CWinThread::~CWinThread() {
    if (programThread == this) {
        programThread = nullptr;
    }
}

int CWinThread::Run() {
    BOOL mayIdle = TRUE;
    LONG idleCount = 0;
    for (;;) {
        MSG next;
        while (mayIdle && !::PeekMessage(&next, nullptr, 0, 0, PM_NOREMOVE)) {
            const windows::HandlerScope handler;
            mayIdle = FALSE;
            try {
                mayIdle = OnIdle(idleCount++);
            } catch (const std::exception& error) {
                ProcessWndProcException(error, {nullptr, WM_ENTERIDLE, 0, 0, ::GetTickCount(), {}});
            }
        }
        do {
            if (!PumpMessage()) {
                const windows::HandlerScope handler;
                return ExitInstance();
            }
            if (IsIdleMessage(m_msgCur)) {
                mayIdle = TRUE;
                idleCount = 0;
            }
        } while (::PeekMessage(&next, nullptr, 0, 0, PM_NOREMOVE));
    }
}

int CWinThread::ExitInstance() {
    // A program that ends before its loop may have shown a message: the last one taken was a key or a click there.
    return m_msgCur.message == WM_QUIT ? static_cast<int>(m_msgCur.wParam) : 0;
}

BOOL CWinThread::PumpMessage() {
    if (!::GetMessage(&m_msgCur, nullptr, 0, 0)) {
        return FALSE;
    }
    const windows::HandlerScope handler;
    // Nested loops overwrite the member while this message is handled.
    MSG message = m_msgCur;
    try {
        if (PreTranslateMessage(&message)) {
            return TRUE;
        }
    } catch (const std::exception& error) {
        ProcessWndProcException(error, message);
        return TRUE;
    }
    ::TranslateMessage(&message);
    ::DispatchMessage(&message);
    return TRUE;
}

BOOL CWinThread::PreTranslateMessage(MSG* message) {
    CWnd* const main = GetMainWnd();
    if (CWnd::WalkPreTranslateTree(main ? main->m_hWnd : nullptr, message)) {
        return TRUE;
    }
    // Windows outside the main one leave their keys to it, so that its shortcuts work there too.
    if (!main || !::IsWindow(main->m_hWnd)) {
        return FALSE;
    }
    const HWND root = ::GetAncestor(message->hwnd, GA_ROOT);
    // A minimized frame keeps all keys from its menus, and would keep those of others, too.
    return root != main->m_hWnd && main->IsWindowEnabled() && !main->IsIconic() && main->PreTranslateMessage(message);
}

BOOL CWinThread::OnIdle(LONG count) {
    if (count == 0) {
        ::EnumWindows(UpdateCommandsIn, reinterpret_cast<LPARAM>(m_pMainWnd));
        return TRUE;
    }
    DeleteTemporaryObjects();
    return FALSE;
}

void CWinThread::DeleteTemporaryObjects() {
    CWnd::DeleteTempMap();
    CMenu::DeleteTempMap();
    CDC::DeleteTempMap();
    CGdiObject::DeleteTempMap();
}

BOOL CWinThread::IsIdleMessage(const MSG& message) {
    if (message.message == WM_MOUSEMOVE || message.message == WM_NCMOUSEMOVE) {
        // The same place again: nothing can have changed.
        if (lastMouse_ == message.pt && lastMouseMessage_ == message.message) {
            return FALSE;
        }
        lastMouse_ = message.pt;
        lastMouseMessage_ = message.message;
        return TRUE;
    }
    return message.message != WM_PAINT && message.message != kSystemTimer;
}

LRESULT CWinThread::ProcessWndProcException(const std::exception& error, const MSG& message) {
    if (message.message == WM_PAINT) {
        // Or it would be asked for again at once, without end.
        ::ValidateRect(message.hwnd, nullptr);
    }
    // Thrown after the user was told.
    if (!dynamic_cast<const CUserException*>(&error)) {
        static std::set<std::pair<UINT, std::string>> told;
        const bool isNew = told.emplace(message.message, error.what()).second;
        const bool isAskedFor = message.message == WM_COMMAND || message.message == WM_NULL;
        if (isNew || isAskedFor) {
            AfxMessageBox(
                u"Something went wrong, and what was going on was not finished:\r\n\r\n" + FromUtf8(error.what()),
                MB_OK | MB_ICONEXCLAMATION | (isAskedFor ? 0 : MB_UNASKED));
        }
    }
    return message.message == WM_CREATE ? -1 : 0;
}
