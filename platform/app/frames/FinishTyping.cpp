#include "platform/app/frames/FinishTyping.h"

#include <algorithm>

#include "platform/app/core/Wnd.h"
#include "platform/windows/input/KeptFocus.h"

BOOL FinishTyping(BOOL everywhere) {
    const HWND here = ::GetAncestor(::GetActiveWindow(), GA_ROOTOWNER);
    const auto isFinishedIn = [=](HWND window) {
        const bool isUnasked = IsInTimer() || (!everywhere && here && ::GetAncestor(window, GA_ROOTOWNER) != here);
        while (::IsWindow(window) && (::SendMessage(window, WM_FINISHTYPING, isUnasked, 0) == 0 || isUnasked)) {
            window = ::GetParent(window);
        }
        return !::IsWindow(window);
    };
    return std::ranges::all_of(windows::GetKeyboardOwners(), isFinishedIn);
}
