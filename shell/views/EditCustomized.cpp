#include "shell/views/EditCustomized.h"

#include "platform/app/core/Handlers.h"

IMPLEMENT_DYNAMIC(CEditCustomized, CEdit)

BEGIN_MESSAGE_MAP(CEditCustomized, CEdit)
ON_WM_CTLCOLOR_REFLECT()
END_MESSAGE_MAP()

HBRUSH CEditCustomized::CtlColor(CDC*, UINT) {
    return ::GetSysColorBrush(COLOR_WINDOW);
}

BOOL CEditCustomized::PreTranslateMessage(MSG* message) {
    // The frame's own shortcut for copying would go to whoever is active there.
    if (message->message == WM_KEYDOWN && message->wParam == 'C' && ::GetKeyState(VK_CONTROL) < 0) {
        SendMessage(WM_COPY);
    }
    return CEdit::PreTranslateMessage(message);
}
