#include "platform/app/printing/PrintProgress.h"

#include "platform/controls/simple/StaticMessages.h"

namespace {

constexpr int kTitle = 100;
constexpr int kPage = 101;

}  // namespace

PrintProgress::PrintProgress(CWnd* owner, const CString& title) {
    DialogTemplate dialog;
    dialog.title = u"Printing";
    dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME;
    dialog.width = 160;
    dialog.height = 58;
    dialog.controls = {{u"Static", kTitle, {title}, WS_VISIBLE | SS_CENTER | SS_NOPREFIX, 0, 0, 7, 7, 146, 9},
                       {u"Static", kPage, {}, WS_VISIBLE | SS_CENTER, 0, 0, 7, 20, 146, 9},
                       {u"Button", IDCANCEL, {u"Cancel"}, WS_VISIBLE | WS_TABSTOP, 0, 0, 55, 37, 50, 14}};
    const BOOL isThere = CreateIndirect(dialog, owner);
    // First: who types there goes on with what comes by itself, unless his window is blocked.
    if (!owner->EnableWindow(FALSE)) {
        disabled_ = owner->m_hWnd;
    }
    if (isThere && owner->IsWindowVisible()) {
        ShowWindow(SW_SHOW);
    }
}

PrintProgress::~PrintProgress() {
    // While this window is still there, so that the keyboard goes back to the owner.
    ::EnableWindow(disabled_, TRUE);
}

bool PrintProgress::GoesOnWith(UINT page) {
    CString text;
    text.Format(u"Page %u", page);
    SetDlgItemText(kPage, text);
    const windows::LoopScope loop;
    for (MSG message; !isCancelled_ && ::PeekMessage(&message, nullptr, 0, 0, PM_REMOVE);) {
        if (message.message == WM_QUIT) {
            ::PostQuitMessage(static_cast<int>(message.wParam));
            return false;
        }
        if (!IsDialogMessage(&message)) {
            ::TranslateMessage(&message);
            ::DispatchMessage(&message);
        }
    }
    return !isCancelled_;
}
