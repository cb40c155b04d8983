#include "platform/app/frames/FinishTyping.h"

#include <algorithm>

#include "platform/app/core/Wnd.h"
#include "platform/windows/input/KeptFocus.h"

BOOL FinishTyping() {
    const bool isUnasked = IsInTimer();
    const auto isFinishedIn = [isUnasked](HWND window) {
        while (::IsWindow(window) && (::SendMessage(window, WM_FINISHTYPING, isUnasked, 0) == 0 || isUnasked)) {
            window = ::GetParent(window);
        }
        return !::IsWindow(window);
    };
    return std::ranges::all_of(windows::GetKeyboardOwners(), isFinishedIn);
}
