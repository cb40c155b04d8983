#include "platform/app/frames/FinishTyping.h"

#include "platform/app/core/Wnd.h"
#include "platform/controls/edit/TypingInPlace.h"

namespace {

bool IsFinishedIn(HWND window) {
    for (; ::IsWindow(window); window = ::GetParent(window)) {
        if (::SendMessage(window, WM_FINISHTYPING, 0, 0) != 0) {
            return false;
        }
    }
    return true;
}

}  // namespace

BOOL FinishTyping() {
    const HWND focus = ::GetFocus();
    const HWND owner = GetKeyboardOwner();
    // A text that has only lent the keyboard, to a toolbar's box say, is still being typed.
    return IsFinishedIn(focus) && (owner == focus || IsFinishedIn(owner));
}
