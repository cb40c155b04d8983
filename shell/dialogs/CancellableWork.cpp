#include "shell/dialogs/CancellableWork.h"

#include "platform/app/core/WinThread.h"

CCancellableWork::CCancellableWork(CWnd& dialog) : m_dialog(dialog), m_hFocus(::GetFocus()) {
    const HWND cancel = ::GetDlgItem(dialog.m_hWnd, IDCANCEL);
    dialog.SendMessage(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(cancel), TRUE);
    for (HWND control = ::GetWindow(dialog.m_hWnd, GW_CHILD); control; control = ::GetWindow(control, GW_HWNDNEXT)) {
        if (control != cancel && ::IsWindowEnabled(control)) {
            ::EnableWindow(control, FALSE);
            m_disabled.push_back(control);
        }
    }
}

CCancellableWork::~CCancellableWork() {
    for (const HWND control : m_disabled) {
        ::EnableWindow(control, TRUE);
    }
    // Not by force: the user may be working with another program by now.
    m_dialog.SendMessage(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(m_hFocus), TRUE);
}

bool CCancellableWork::GoesOn() {
    const windows::LoopScope loop;
    MSG message;
    while (::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE)) {
        if (message.message == WM_QUIT) {
            // For the program's own loop, which ends the rest.
            ::PostQuitMessage(static_cast<int>(message.wParam));
            return false;
        }
        // One Enter too many was meant for the button that has begun this.
        const bool isEnter = message.message == WM_KEYDOWN && message.wParam == VK_RETURN;
        if (!isEnter && !AfxGetThread()->PreTranslateMessage(&message)) {
            ::TranslateMessage(&message);
            ::DispatchMessage(&message);
        }
    }
    return !m_bCancelled;
}
