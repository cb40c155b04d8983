#include "platform/app/frames/FinishTyping.h"

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"

namespace {

/// What is typed in a document is for that one. In a pane, or in a window without a document, it may be for any.
bool IsInOther(HWND text, const std::vector<HWND>& shown) {
    const CWnd* const control = CWnd::FromHandle(text);
    const CFrameWnd* const frame = control ? control->GetParentFrame() : nullptr;
    const auto isOutside = [frame](HWND window) {
        return !windows::IsIn(*frame, window) && !windows::IsIn(window, *frame);
    };
    return frame && frame->GetActiveView() && !shown.empty() && std::ranges::all_of(shown, isOutside);
}

}  // namespace

BOOL FinishTyping(BOOL everywhere, const std::vector<HWND>& shown) {
    const HWND here = ::GetAncestor(::GetActiveWindow(), GA_ROOTOWNER);
    const auto isFinishedIn = [&](HWND window) {
        const bool isElsewhere = !everywhere && here && ::GetAncestor(window, GA_ROOTOWNER) != here;
        const bool isUnasked = IsInTimer() || isElsewhere || IsInOther(window, shown);
        while (::IsWindow(window) && (::SendMessage(window, WM_FINISHTYPING, isUnasked, 0) == 0 || isUnasked)) {
            window = ::GetParent(window);
        }
        return !::IsWindow(window);
    };
    return std::ranges::all_of(windows::GetKeyboardOwners(), isFinishedIn);
}
