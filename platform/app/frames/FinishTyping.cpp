#include "platform/app/frames/FinishTyping.h"

#include "platform/app/core/Wnd.h"

BOOL FinishTyping() {
    for (HWND window = ::GetFocus(); ::IsWindow(window); window = ::GetParent(window)) {
        if (::SendMessage(window, WM_FINISHTYPING, 0, 0) != 0) {
            return FALSE;
        }
    }
    return TRUE;
}
