// Help on what the user is doing, or on what the user clicks next.

#include "platform/app/frames/FrameWnd.h"

namespace {

/// The window has done something about the click itself, as a menu that opens.
constexpr LRESULT kHandledByWindow = -1;

/// Asks the window at the point, then its parents.
DWORD_PTR ContextAt(POINT screen) {
    const HWND under = ::WindowFromPoint(screen);
    for (HWND window = under; window; window = ::GetParent(window)) {
        POINT client = screen;
        ::ScreenToClient(window, &client);
        const LRESULT context = ::SendMessage(
            window, WM_HELPHITTEST, 0, MAKELPARAM(static_cast<DWORD_PTR>(client.x), static_cast<DWORD_PTR>(client.y)));
        if (context != 0) {
            return static_cast<DWORD_PTR>(context);
        }
    }
    return 0;
}

}  // namespace

BOOL CFrameWnd::CanEnterHelpMode() {
    AFX_CMDHANDLERINFO handler{};
    return !m_bHelpMode && OnCmdMsg(ID_CONTEXT_HELP, CN_COMMAND, nullptr, &handler);
}

void CFrameWnd::OnContextHelp() {
    if (!CanEnterHelpMode() || ::GetCapture()) {
        return;
    }
    const HWND handle = m_hWnd;
    m_bHelpMode = TRUE;
    SetMessageText(AFX_IDS_HELPMODEMESSAGE);
    SetCapture();
    const HCURSOR former = ::SetCursor(::LoadCursor(nullptr, IDC_HELP));
    const DWORD_PTR context = TrackHelpMode();
    ::SetCursor(former);
    if (!::IsWindow(handle)) {
        return;
    }
    ExitHelpMode();
    SetMessageText(AFX_IDS_IDLEMESSAGE);
    if (context != 0) {
        WinHelp(context == static_cast<DWORD_PTR>(kHandledByWindow) ? 0 : context);
    }
}

DWORD_PTR CFrameWnd::TrackHelpMode() {
    const HWND handle = m_hWnd;
    const windows::LoopScope loop;
    MSG message{};
    while (::GetCapture() == handle) {
        if (!::GetMessage(&message, nullptr, 0, 0)) {
            ::PostQuitMessage(static_cast<int>(message.wParam));
            break;
        }
        if (message.message == WM_LBUTTONUP) {
            return ContextAt(message.pt);
        }
        if (message.message == WM_RBUTTONUP || (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE)) {
            break;
        }
        const bool isInput = (message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST) ||
                             (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST);
        if (!isInput) {
            ::DispatchMessage(&message);
        }
    }
    return 0;
}

void CFrameWnd::ExitHelpMode() {
    if (std::exchange(m_bHelpMode, FALSE) && ::GetCapture() == m_hWnd) {
        ::ReleaseCapture();
    }
}

LRESULT CFrameWnd::OnExitHelpMode(WPARAM, LPARAM) {
    ExitHelpMode();
    return 0;
}

LRESULT CFrameWnd::OnCommandHelp(WPARAM, LPARAM context) {
    if (context == 0) {
        context = IsTracking() ? HID_BASE_COMMAND + m_nIDTracking : OnHelpHitTest(0, 0);
    }
    if (context != 0) {
        WinHelp(static_cast<DWORD_PTR>(context));
    }
    return context != 0;
}

LRESULT CFrameWnd::OnHelpHitTest(WPARAM, LPARAM) {
    return m_nIDHelp != 0 ? HID_BASE_RESOURCE + m_nIDHelp : 0;
}
