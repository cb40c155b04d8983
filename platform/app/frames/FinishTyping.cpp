#include "platform/app/frames/FinishTyping.h"

#include <algorithm>

#include "platform/app/frames/FrameWnd.h"

namespace {

/// `isAsked` tells of a text whether the user has to look after it when it is no value yet.
template <class Rule>
BOOL Finish(Rule isAsked) {
    const auto isFinishedIn = [&](HWND window) {
        const bool isUnasked = IsInTimer() || !isAsked(window);
        while (::IsWindow(window) && (::SendMessage(window, WM_FINISHTYPING, isUnasked, 0) == 0 || isUnasked)) {
            window = ::GetParent(window);
        }
        return !::IsWindow(window);
    };
    return std::ranges::all_of(windows::GetKeyboardOwners(), isFinishedIn);
}

/// What is typed in a document is for that one. In a pane or dialog beside it, it may be for any in the same window.
bool MayBeFor(HWND shown, HWND text) {
    const CWnd* const control = CWnd::FromHandle(text);
    const CFrameWnd* const frame = control ? control->GetParentFrame() : nullptr;
    const bool isInOther =
        frame && frame->GetActiveView() && !windows::IsIn(*frame, shown) && !windows::IsIn(shown, *frame);
    return !isInOther && ::GetAncestor(text, GA_ROOTOWNER) == ::GetAncestor(shown, GA_ROOTOWNER);
}

}  // namespace

BOOL FinishTyping(BOOL everywhere) {
    const HWND here = ::GetAncestor(::GetActiveWindow(), GA_ROOTOWNER);
    return Finish([=](HWND text) { return everywhere || !here || ::GetAncestor(text, GA_ROOTOWNER) == here; });
}

BOOL FinishTypingFor(const std::vector<HWND>& shown) {
    return Finish(
        [&](HWND text) { return std::ranges::any_of(shown, [text](HWND window) { return MayBeFor(window, text); }); });
}
